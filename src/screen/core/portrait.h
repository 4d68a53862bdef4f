#pragma once

#include "engine/ui/control.h"
#include "game/core/person.h"

namespace kt {

// A pilot's drawn face, as large as the control allows.
class Portrait : public Control {
public:
    explicit Portrait(const PilotLook& look = {}, double size = 0);

    const PilotLook& pilot() const { return _pilot; }
    void set_pilot(const PilotLook& look);

protected:
    void draw(Canvas& canvas) override;

private:
    PilotLook _pilot;
};

} // namespace kt
