#pragma once

#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Control;
class Hud;

// Manufacturing jobs, blueprints, refining and materials.
class IndustryUI : public Node {
public:
    // Until there is something in it, nobody offers it.
    static constexpr bool BUILT = false;
    explicit IndustryUI(Hud& hud) : _hud(hud) {}

    Control* win = nullptr;
    void open(std::string_view /* view */ = "") {} // without one it closes an open window
    void tick() {} // every 0.4 s, also while it is closed

private:
    Hud& _hud;
};

} // namespace kt
