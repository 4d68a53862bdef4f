#pragma once

#include "engine/ui/control.h"

namespace kt {

// Its children stand in its middle, at their minimum size.
class Center : public Control {
public:
    Center();

    ControlKind kind() const override { return ControlKind::BOX; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
};

} // namespace kt
