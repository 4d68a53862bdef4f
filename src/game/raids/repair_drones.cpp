/*
 * Sends repair drones towards a boss and counts those that dock, while the caller of steer() turns
 * that count into actual repairs.
 */
#include "game/raids/repair_drones.h"

#include "game/raids/raid_models.h"

namespace kt {

void RepairDrones::launch(const Vec3& at) {
    _drones.emplace_back(_fight.spawn_add("hive_colossus",
                                          {.name = "Repair Drone",
                                           .cls = "Repair Drone",
                                           .hp = _fight.hp_for(4),
                                           .speed = 7,
                                           .radius = _radius,
                                           .resist = 0,
                                           .accent = COLOR},
                                          RaidModels::drone(_radius, COLOR), at));
}

// Measures from centre to centre, so a boss of radius 50 is reached at 90. A drone that docks
// vanishes and counts once; the list is cleared of the dead only after the loop, not while it is
// being walked.
int RepairDrones::steer(RaidBoss& boss) {
    static constexpr double DOCKED = 40; // from the boss's surface
    int arrived = 0;
    for (RaidBoss* drone : Fight::live(_drones)) {
        _fight.chase(drone, &boss, 0);
        if (distance(drone->position(), boss.position()) > boss.radius + DOCKED) continue;
        _fight.vanish(*drone);
        ++arrived;
    }
    Fight::drop_dead(_drones);
    return arrived;
}

RaidBoss* RepairDrones::nearest(const Vec3& from) const {
    const auto drones = Fight::live(_drones);
    // The live drones are kept in a local, since the iterator found here points into them.
    const auto found =
        std::ranges::min_element(drones, {}, [&](const RaidBoss* drone) { return distance(drone->position(), from); });
    return found == drones.end() ? nullptr : *found;
}

void RepairDrones::add_bars(std::vector<BossBar>& rows) const {
    Fight::add_bars(rows, _drones, {1.0, 0.95, 0.7}, COLOR);
}

} // namespace kt
