#pragma once

#include <optional>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/ui/panel.h"

namespace kt {

class Button;
class Column;
class EscortRow;
class FlightSection;
class Label;
class SpaceGame;

// The DRONES window: what is in space and does what, what waits in the bay, and the flight of a supercarrier.
class DronesWindow : public Panel {
public:
    explicit DronesWindow(SpaceGame& game);

    void refresh(); // at once; a hidden one does it when it is shown

protected:
    void update(double delta) override;

private:
    // What the lists are made of: they are built again when it changes.
    struct Content {
        ItemCounts bay;
        std::string hull;
        bool docked;
        std::vector<uint64_t> out;
        bool operator==(const Content&) const = default;
    };
    void _add_buttons(Column& body);
    void _list_space();
    void _list_bay();

    SpaceGame& _game;
    Label* _head;
    Column *_space, *_bay;
    FlightSection* _flight;
    std::vector<Button*> _orders; // of no use while docked
    Button* _mode;
    std::vector<EscortRow*> _rows;
    std::optional<Content> _shown;
    double _refresh_in = 0; // seconds
};

} // namespace kt
