#pragma once

#include <string>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Button;
class Column;
class Label;
class Panel;
class PilotRow;
class SpaceGame;

// The FLEET window: a row for each of the player's pilots, by their numbers.
class FleetWindow : public Node {
public:
    explicit FleetWindow(SpaceGame& game);

    Panel* win;
    void open();
    void refresh(); // at once
    void changed(); // at the end of this frame

private:
    // What decides which rows and buttons there are.
    struct Content {
        struct Pilot {
            int id;
            std::string name, station; // a station only while docked
            bool here;
            bool operator==(const Pilot&) const = default;
        };
        int flown = 0, retiring = 0;
        std::vector<Pilot> pilots;
        bool operator==(const Content&) const = default;
    };
    Content _now() const;
    void _rebuild();

    SpaceGame& _game;
    Label* _head;
    Button* _add;
    Column* _list;
    std::vector<PilotRow*> _rows;
    Content _shown;
    bool _due = false;
};

} // namespace kt
