#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// The cockpit: the ship's gauge, its modules, speed and autopilot.
class ShipPanel : public Panel {
public:
    explicit ShipPanel(Hud& hud);

    void refresh();

private:
    Hud& _hud;
};

} // namespace kt
