#pragma once

#include "sim/ship.h"

namespace kt {

// Corrosion launchers. Their canisters never miss, hurt little, and leave a stack of damage over time.
class Corrosion {
public:
    // False when it couldn't be launched. The charge has been taken from the hold already; null for none.
    static bool fire(Ship& ship, const ModuleState& module, Ship& target, AmmoRef charge);
};

// A canister in flight. Without its target it vanishes.
class Canister : public Node3D {
public:
    Canister();

    Ref<Ship> shooter, target;
    SourceKey key{0, 0}; // names the launcher
    double dmg = 0; // damage of the impact
    double dot = 0; // damage a second for each stack
    int stacks = 10; // one launcher builds no more
    double dot_time = 6; // seconds that the stacks last
    DamageProfile profile;
    double speed = 120; // units a second
    double life = 6; // seconds until it fizzles out
    Color color{0.75, 1.0, 0.2};
    double size = 1; // drawn scale
    const ModuleDef* weapon = nullptr;
    bool done = false;

    void update(double delta) override;

protected:
    void ready() override;

private:
    void _impact();
};

} // namespace kt
