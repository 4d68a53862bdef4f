#pragma once

#include "core/records.h"
#include "engine/ui/control.h"

namespace kt {

// A pilot's drawn face, in a frame as large as the control.
class Portrait : public Control {
public:
    explicit Portrait(const PilotLook& look = {}) : _look(look) { mouse = MouseFilter::PASS; }

    const PilotLook& look_of_pilot() const { return _look; }
    void set_pilot(const PilotLook& look) {
        if (look == _look) return;
        _look = look;
        redraw();
    }

private:
    PilotLook _look;
};

} // namespace kt
