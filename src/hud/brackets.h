#pragma once

#include "engine/ui/control.h"

namespace kt {

class Hud;

// Frames and names over the objects in space.
class Brackets : public Control {
public:
    explicit Brackets(Hud& hud);

private:
    Hud& _hud;
};

} // namespace kt
