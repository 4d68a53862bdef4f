#pragma once

#include "engine/scene/node.h"

namespace kt {

class Hud;
class SpaceGame;

// What shows the running game beside the HUD's panels and windows: the walk, the meters, the console. Each is made once,
// in `whole_game`.
class ScreenPart : public Node {
public:
    explicit ScreenPart(Hud& hud);

protected:
    Hud& hud;
    SpaceGame& game;
};

} // namespace kt
