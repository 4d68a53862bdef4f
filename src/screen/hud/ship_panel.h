#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Button;
class Hud;
class ModuleBar;
class ShipGauge;
class Slider;

// The cockpit: the ship's gauge, its modules, speed and autopilot.
class ShipPanel : public Panel {
public:
    explicit ShipPanel(Hud& hud) : _hud(hud) {}

    ShipGauge* gauge = nullptr;
    ModuleBar* modules = nullptr;
    Slider* speed = nullptr; // the throttle in percent
    Button* autopilot = nullptr;

    void refresh(); // each frame

protected:
    void ready() override;

private:
    void _add_speed_row(Node& parent);

    Hud& _hud;
    Control* _commands = nullptr; // modules, speed and autopilot
};

} // namespace kt
