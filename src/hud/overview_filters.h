#pragma once

#include "engine/scene/node.h"

namespace kt {

class Control;
class Hud;

// Which kinds of objects each tab of the overview shows, and the window in which the player chooses them.
class OverviewFilters : public Node {
public:
    explicit OverviewFilters(Hud& hud) : _hud(hud) {}

    Control* win = nullptr;
    void open() {}

private:
    Hud& _hud;
};

} // namespace kt
