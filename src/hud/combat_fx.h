#pragma once

#include "engine/ui/control.h"

namespace kt {

class Hud;

// Damage and repairs as numbers that rise from the ships they belong to.
class CombatFX : public Control {
public:
    explicit CombatFX(Hud& hud);

private:
    Hud& _hud;
};

} // namespace kt
