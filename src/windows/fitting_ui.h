#pragma once

#include "engine/ui/control.h"

namespace kt {

class Hud;

// The fitting screen: modules on a ring around the ship, and what they make of it.
class FittingUI : public Control {
public:
    // Until there is something in it, nobody offers it.
    static constexpr bool BUILT = false;
    explicit FittingUI(Hud& hud) : _hud(hud) {}

    void refresh() {}
    void edit_flight(int /* slot */) {} // puts a frigate of the flight hangar on the ring

private:
    Hud& _hud;
};

} // namespace kt
