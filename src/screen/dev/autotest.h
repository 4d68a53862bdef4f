#pragma once

#include "engine/scene/node.h"

namespace kt {

class SpaceGame;

// Plays the scripted run that the command line names beside "--autotest"; without a name the default tour.
class Autotest : public Node {
public:
    explicit Autotest(SpaceGame& game) : _game(game) {}

protected:
    void ready() override;

private:
    SpaceGame& _game;
};

} // namespace kt
