/*
 * Puts an inner view on the outer canvas as a texture and carries pointer events into it. From
 * `entered` to `left` the box stands in the outer view's `_boxes`, through which keys and aborted
 * drags reach the inner view. Pointer events go in as copies, and the outer event then learns
 * whether they were used.
 */
#include "engine/ui/view_box.h"

#include "engine/render/image.h"

namespace kt {

ViewBox::ViewBox() : _inner(&add<View>()), _texture(std::make_shared<Texture>(1, 1)) { mouse = MouseFilter::PASS; }

void ViewBox::entered() {
    Control::entered();
    if (view()) view()->_boxes.push_back(this);
    on_size();
}

void ViewBox::left() {
    if (view()) std::erase(view()->_boxes, this);
    Control::left();
}

void ViewBox::on_size() {
    const double pixels = view() ? view()->pixels_per_unit() : 1;
    const Vec2 size = this->size() * pixels;
    _inner->set_pixel_size(static_cast<int>(std::lround(size.x)), static_cast<int>(std::lround(size.y)));
    _texture->set_size(_inner->pixel_width(), _inner->pixel_height());
}

Vec2 ViewBox::to_inner(const Vec2& local) const {
    const Vec2 size = this->size();
    // No origin is added, so motions convert like points: 50 units in a box 200 wide are 100 on a
    // canvas of 400.
    return size.x > 0 && size.y > 0 ? local * _inner->canvas_size() / size : Vec2{0};
}

void ViewBox::control_input(InputEvent& event) {
    const bool at_pointer = event.kind == InputKind::MOUSE_BUTTON || event.kind == InputKind::MOUSE_MOTION;
    if (!at_pointer || size().x <= 0 || size().y <= 0) return;
    InputEvent inside = event;
    inside.canvas = to_inner(event.position);
    inside.relative = to_inner(event.relative);
    inside.double_click = false; // what both presses met is known inside
    _inner->dispatch(inside);
    event.double_click = inside.double_click;
    if (inside.used) return event.use();
    // The game behind the inner view hears of it on the inner canvas.
    view()->_for_game = {this, inside.canvas, inside.relative};
}

void ViewBox::on_hover(bool on) {
    if (on) return;
    // `_update_hover` takes an x below 0 for no pointer, so the inner hover ends when it next
    // runs.
    _inner->_pointer = {-1, -1};
    _inner->_hover_due = true;
}

void ViewBox::draw(Canvas& canvas) { canvas.texture(_texture, own_rect()); }

} // namespace kt
