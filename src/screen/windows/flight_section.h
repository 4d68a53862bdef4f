#pragma once

#include <vector>

#include "engine/ui/box.h"

namespace kt {

class EscortRow;
class Flights;
class Hud;
class SpaceGame;

// The flight of a supercarrier in the DRONES window, slot by slot. Other ships don't show it.
class FlightSection : public Column {
public:
    explicit FlightSection(Hud& hud);

    void refresh();

private:
    struct Line {
        std::string item, name, status;
        uint64_t out; // id of the frigate in space
        bool operator==(const Line&) const = default;
    };
    // What it was built from: it is built again when that changes.
    struct Content {
        std::string carrier;
        std::vector<Line> lines;
        bool docked;
        long long repair_cost;
        bool operator==(const Content&) const = default;
    };
    void _build();
    void _add_slot(int slot, const Line& line);

    Hud& _hud;
    SpaceGame& _game;
    Flights& _flights;
    std::vector<EscortRow*> _rows;
    Content _shown{};
};

} // namespace kt
