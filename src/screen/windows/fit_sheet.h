#pragma once

#include <string>
#include <vector>

#include "data/data.h"

namespace kt {

class SpaceGame;

// A line in the list of what a ship can do with its fit.
struct StatRow {
    enum Kind { VALUE, SECTION, RESISTS } kind = VALUE;
    std::string label, value;
    Color color;
    std::string tooltip;
    ResistTable resists;
};
// Everything about the flown ship, or about the frigate in a slot of its flight hangar.
std::vector<StatRow> fit_sheet(SpaceGame& game, int flight_slot = -1);

// From red where a layer resists nothing to green from 70 %.
Color resist_color(double resist);

// What a carrier lends the frigates of its flight, with this text between two of them; "" when it lends nothing.
std::string wing_bonus_desc(HullRef carrier, std::string_view between = " · ");

} // namespace kt
