#pragma once

#include "engine/ui/control.h"

namespace kt {

// Every child fills the rectangle inside fixed margins.
class Margin : public Control {
public:
    explicit Margin(const Sides& sides = 0);

    LayoutValue<Sides> sides;

    ControlKind kind() const override { return ControlKind::BOX; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
};

} // namespace kt
