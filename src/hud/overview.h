#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// The list of what is in space around the player, in tabs that the player filters.
class Overview : public Panel {
public:
    explicit Overview(Hud& hud);

    void refresh();

private:
    Hud& _hud;
};

} // namespace kt
