#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Control;
class Hud;

// The galaxy: where everything is, and the way there.
class StarMap : public Node {
public:
    explicit StarMap(Hud& hud) : _hud(hud) {}

    Control* win = nullptr;
    void toggle() {}
    void show_system(std::string_view /* system */) {}
    // The system with a station that is the fewest jumps away; "" when none can be reached.
    std::string nearest_in_region(std::string_view /* region */) const { return ""; }
    void refresh() {}
    void tick() {} // every 0.4 s while it is open

private:
    Hud& _hud;
};

} // namespace kt
