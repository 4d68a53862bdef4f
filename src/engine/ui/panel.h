#pragma once

#include "engine/ui/control.h"

namespace kt {

// Paints a style; every child fills the rectangle inside the style's margins.
class Panel : public Control {
public:
    Panel();
    explicit Panel(const FlatStyle& style);

    void set_style(const FlatStyle& style) { set_look(StyleItem::NORMAL, style); }

    ControlKind kind() const override { return ControlKind::PANEL; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
};

} // namespace kt
