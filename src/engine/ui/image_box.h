#pragma once

#include "engine/ui/control.h"

namespace kt {

enum class ImageFit {
    ASPECT, // as large as it fits, in the middle
    CENTER, // at its own size, which counts as minimum
    STRETCH, // fills the control
    FIT_WIDTH, // as wide as the control, which becomes as high as that takes
};

// Shows a picture.
class ImageBox : public Control {
public:
    explicit ImageBox(TextureRef image = nullptr, ImageFit fit = ImageFit::ASPECT);

    const TextureRef& image() const { return _image; }
    void set_fit(ImageFit fit);

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;

private:
    TextureRef _image;
    ImageFit _fit;
};

} // namespace kt
