/*
 * Shows a texture in the middle of its control, at a size that the fit decides. The fit also sets
 * the minimum: its own size, a height that follows from the width, or nothing.
 */
#include "engine/ui/image_box.h"

#include <cmath>

#include "engine/render/image.h"

namespace kt {

ImageBox::ImageBox(TextureRef image, ImageFit fit) : _image(std::move(image)) {
    mouse = MouseFilter::PASS;
    set_fit(fit);
}

void ImageBox::set_fit(ImageFit fit) {
    _fit = fit;
    // Only with this fit does the minimum depend on the width given.
    _width_matters = fit == ImageFit::FIT_WIDTH;
    minimum_changed();
    redraw();
}

Vec2 ImageBox::content_minimum() const {
    if (!_image) return {0, 0};
    const Vec2 own{_image->width(), _image->height()};
    if (_fit == ImageFit::CENTER) return own;
    // A picture of 400 by 300 in a width of 200 asks for a height of 150.
    if (_fit == ImageFit::FIT_WIDTH && own.x > 0) return {0, std::round(rect().w * own.y / own.x)};
    return {0, 0};
}

void ImageBox::draw(Canvas& canvas) {
    if (!_image || _image->width() <= 0 || _image->height() <= 0) return;
    const Vec2 room = rect().size(), own{_image->width(), _image->height()};
    Vec2 size = room;
    if (_fit == ImageFit::CENTER) size = own;
    if (_fit == ImageFit::FIT_WIDTH) size.y = room.x * own.y / own.x;
    if (_fit == ImageFit::ASPECT) size = own * std::min(room.x / own.x, room.y / own.y);
    // Negative when the picture is larger than the room, so it sticks out evenly on both sides.
    const Vec2 at = glm::round((room - size) / 2.0);
    canvas.texture(_image, {at.x, at.y, size.x, size.y});
}

} // namespace kt
