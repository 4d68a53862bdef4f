#pragma once

#include "engine/ui/control.h"
#include "engine/ui/view.h"

namespace kt {

// Shows an inner view, which has as many pixels as the box covers, and hands it the mouse and, while no control of the
// outer view has the focus, the keys. What the inner view doesn't use goes on to the game, on the inner canvas.
class ViewBox : public Control {
public:
    ViewBox();

    View& inner() const { return *_inner; }
    const TextureRef& texture() const { return _texture; }
    // Between points of the box and of the inner canvas. A box without size has none: (0, 0).
    Vec2 to_inner(const Vec2& local) const;
    Vec2 from_inner(const Vec2& canvas) const { return canvas * size() / _inner->canvas_size(); }

protected:
    void entered() override;
    void left() override;
    void on_size() override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    // That of the inner view, unless the box has one of its own.
    Cursor cursor_at(const Vec2&) const override { return cursor == Cursor::ARROW ? _inner->cursor() : cursor; }
    void on_hover(bool on) override;

private:
    friend class View;

    View* _inner;
    TextureRef _texture;
};

} // namespace kt
