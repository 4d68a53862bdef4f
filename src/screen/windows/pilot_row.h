#pragma once

#include <string>
#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Button;
class FleetWindow;
class Hud;
class Label;
class OptionList;
class Row;
class SpaceGame;
struct Pilot;

// A pilot in the FLEET window: who they are, where they are, how they fare, and their orders.
class PilotRow : public Panel {
public:
    PilotRow(FleetWindow& window, Hud& hud, int id);

    void refresh(); // what changes all the time

private:
    void _add_title(Row& line, FleetWindow& window);
    void _add_orders(Row& line);
    std::string _place(const Pilot& pilot) const;
    std::string _condition(const Pilot& pilot) const;

    SpaceGame& _game;
    int _id;
    bool _flown;
    Label *_where, *_hold;
    std::vector<Button*> _modes;
    OptionList* _focus;
};

} // namespace kt
