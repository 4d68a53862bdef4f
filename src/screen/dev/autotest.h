#pragma once

#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Hud;

// Plays the scripted run that the command line names beside "--autotest"; without a name the tour.
class Autotest : public Node {
public:
    explicit Autotest(Hud& hud) : _hud(hud) {}

    static bool knows(std::string_view run);

protected:
    void ready() override;

private:
    Hud& _hud;
};

} // namespace kt
