#pragma once

#include <string>

#include "engine/ui/panel.h"

namespace kt {

class Hud;
class Label;
class Portrait;
class RichText;

// What the panel tells besides the pilot.
struct LocationReading {
    std::string system;
    long long credits = 0;
    long long cargo = 0, hold = 0; // whole m3
    std::string destination; // "" without a route
    size_t jumps = 0; // to the destination
    bool autopilot = false, docked = false;
    bool operator==(const LocationReading&) const = default;

    std::string text() const; // with markup
};

// Where the player is: the pilot, the star system and the way to the destination.
class LocationPanel : public Panel {
public:
    explicit LocationPanel(Hud& hud) : _hud(hud) {}

    void refresh(); // each frame
    void show_pilot(); // after a change of the pilot's name or look

protected:
    void ready() override;

private:
    void _add_pilot(Node& parent);
    void _open_pilot_menu();

    Hud& _hud;
    Portrait* _portrait = nullptr;
    Label* _name = nullptr;
    RichText* _text = nullptr;
    LocationReading _shown;
};

} // namespace kt
