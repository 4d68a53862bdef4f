#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class Button;
class Fleet;
class PilotRow;

// A row for each of the player's pilots, by their numbers.
class FleetWindow : public Window {
public:
    explicit FleetWindow(Hud& hud);

    void refresh() override;

    void ask_retire(int id); // opens the window: the player has to confirm it there
    int retiring() const { return _retiring; } // who waits for that; 0 for nobody

private:
    void _rebuild();
    void _add_pilot();

    Fleet& _fleet;
    Label* _summary;
    Button* _add;
    Column* _list;
    std::vector<PilotRow*> _rows;
    int _retiring = 0;
};

} // namespace kt
