/*
 * Runs the drones of ships that the player doesn't fly. Their bay is a plain list of ids that
 * launching leaves as it is, and drones_out holds those in space, so what is missing is the
 * difference between the two. The npc_ calls can be repeated: they launch what is absent and order
 * just those drones that do something else.
 */
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "sim/asteroid.h"

// The drones of pirates and NPC pilots. Such a ship lists all that it owns, out or not.
namespace kt {

static constexpr int MOST_OUT = GameData::DRONE_MAX + 5;

void Drones::_launch_missing(Ship& owner, std::initializer_list<DroneRole> roles) {
    const auto& owned = owner.npc_drone_bay;
    auto& out = owner.drones_out;
    std::erase_if(out, [](const auto& drone) { return !ok(drone); });
    if (std::ssize(out) >= std::min<long>(std::ssize(owned), MOST_OUT)) return;
    for (const std::string& id : owned) {
        const DroneDef* drone = GameData::DRONES.find(id);
        if (!drone || std::ranges::find(roles, drone->role) == roles.end()) continue;
        // Owning 5 of a kind with 2 out launches 3. The list names a kind once per drone, and at
        // its next mention the difference is already 0.
        auto missing = std::ranges::count(owned, id) -
                       std::ranges::count_if(out, [&](const auto& launched) { return launched->ship_id == id; });
        for (; missing > 0 && std::ssize(out) < MOST_OUT; --missing) out.emplace_back(_spawn(*drone, owner));
    }
}

void Drones::_send(Ship& owner, std::initializer_list<DroneRole> roles, DroneOrder order, SpaceObject& target) {
    for (const auto& ship : owner.drones_out) {
        auto* drone = ship->as<Drone>();
        // A drone that already has this order and target isn't commanded again.
        if (drone && std::ranges::find(roles, drone->role()) != roles.end() &&
            (drone->order != order || drone->target != &target))
            drone->command(order, &target);
    }
}

void Drones::npc_launch(Ship& owner, Ship& target) {
    if (owner.npc_drone_bay.empty() || !ok(&target) || owner.is_warping()) return;
    _launch_missing(owner, {DroneRole::COMBAT, DroneRole::EWAR, DroneRole::REPAIR});
    _send(owner, {DroneRole::COMBAT, DroneRole::EWAR}, DroneOrder::ENGAGE, target);
}

void Drones::npc_mine(Ship& owner, SpaceObject& rock) {
    if (owner.npc_drone_bay.empty() || !ok(&rock) || owner.is_warping()) return;
    _launch_missing(owner, {DroneRole::MINING});
    _send(owner, {DroneRole::MINING}, DroneOrder::MINE, rock);
}

void Drones::npc_recall(Ship& owner) {
    // The owner's list is emptied first, so nothing that happens on removal can disturb this loop.
    for (const auto& drone : std::exchange(owner.drones_out, {}))
        if (ok(drone)) drone->remove_quietly();
}

void Drones::_forget(Drone& drone, bool destroyed) {
    Ship* owner = drone.owner_ship;
    if (!ok(owner) || owner->is_player) return;
    std::erase(owner->drones_out, &drone);
    auto& owned = owner->npc_drone_bay;
    // A drone that came home or went adrift stays owned and can be launched again; a destroyed one
    // costs a single entry.
    if (!destroyed) return;
    if (const auto one = std::ranges::find(owned, drone.drone_id); one != owned.end()) owned.erase(one);
}

} // namespace kt
