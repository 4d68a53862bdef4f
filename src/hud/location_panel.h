#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// Where the player is: the pilot, the star system and the way to the destination.
class LocationPanel : public Panel {
public:
    explicit LocationPanel(Hud& hud);

    void refresh();

private:
    Hud& _hud;
};

} // namespace kt
