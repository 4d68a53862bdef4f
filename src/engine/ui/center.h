#pragma once

#include "engine/ui/control.h"

namespace kt {

// Its children stand in its middle at their minimum size, or fill it if they expand. What needs more room than there is
// is drawn smaller.
class Center : public Control {
public:
    Center();

    ControlKind kind() const override { return ControlKind::BOX; }

protected:
    void arrange() override;
};

} // namespace kt
