/*
 * Fills its whole area with one color. Setting a different color asks for a redraw, and a color
 * whose alpha is 0 draws nothing.
 */
#pragma once

#include "engine/ui/control.h"

namespace kt {

// A plain rectangle.
class ColorRect : public Control {
public:
    explicit ColorRect(const Color& color = {}) : _color(color) {}

    const Color& color() const { return _color; }
    void set_color(const Color& color) {
        if (color == _color) return;
        _color = color;
        redraw();
    }

protected:
    void draw(Canvas& canvas) override {
        if (_color.a > 0) canvas.rect(own_rect(), _color);
    }

private:
    Color _color;
};

} // namespace kt
