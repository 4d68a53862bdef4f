#pragma once

#include "game/raids/fight.h"

namespace kt {

// Drones on their way to a boss. Each that arrives repairs it.
class RepairDrones {
public:
    RepairDrones(Fight& fight, double radius) : _fight(fight), _radius(radius) {}

    static constexpr Color COLOR{1.0, 0.9, 0.5};

    void launch(const Vec3& at);
    int steer(RaidBoss& boss); // returns how many have arrived
    size_t count() const { return Fight::live(_drones).size(); }
    RaidBoss* nearest(const Vec3& from) const; // null when none is on its way
    void add_bars(std::vector<BossBar>& rows) const;

private:
    Fight& _fight;
    double _radius;
    std::vector<Ref<RaidBoss>> _drones;
};

} // namespace kt
