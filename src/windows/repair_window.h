#pragma once

#include "engine/scene/node.h"

namespace kt {

class Column;
class Hud;
class Panel;

// What the flown ship has lost, and what it costs to mend.
class RepairWindow : public Node {
public:
    explicit RepairWindow(Hud& hud);

    Panel* win;
    void refresh(); // writes it anew when it is open

private:
    Hud& _hud;
    Column* _page;
};

} // namespace kt
