/*
 * Gives NPC pilots in the player's system a ship in the world and takes it away again. The record
 * outlives the ship: its live field points to the ship while there is one, and _live lists the
 * records that have one, so both must change together. spawn() sets the pair, while despawn(), a
 * death, a change of system and the brain loop clear it. What a ship earns or loses is booked on
 * the record, from which the pilot's life goes on.
 */
#include <algorithm>

#include "engine/base/text.h"
#include "game/death.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/people/capsuleer_ship.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "sim/mesh_gen.h"
#include "sim/nearest.h"
#include "sim/sides.h"
#include "sim/stargate.h"

// The ships of NPC pilots in the player's system: how they come, go and end.
namespace kt {

// Beyond this number spawn() does nothing, and the pilot goes on as a mere record that pass_time()
// moves.
static constexpr size_t MAX_LIVE = 24;

void Capsuleers::on_enter_system(const std::string& system) {
    for (CapsuleerPilot* pilot : _live) pilot->live = nullptr; // the old system is gone, with their ships
    _live.clear();
    if (!initialized) return;
    // Docked and dead pilots get no ship. Travellers are put at a random object, since no gate is
    // known for them here.
    for (CapsuleerPilot* pilot : in_system(system)) {
        if (pilot->state == CapsuleerState::TRAVEL) spawn(*pilot, Entry::TRANSIT);
        if (pilot->state == CapsuleerState::WORK) spawn(*pilot, Entry::WORK);
    }
    local_changed();
}

// Null when nothing fits, so callers need a fallback or must bear a null anchor.
SpaceObject* Capsuleers::random_object(std::initializer_list<ObjectKind> kinds) const {
    std::vector<SpaceObject*> found;
    for (const auto& child : game.star_system.world.children()) // with those made in this frame
        if (auto* object = child->as<SpaceObject>();
            ok(object) && std::ranges::find(kinds, object->kind) != std::end(kinds) && !is_far(object->position()))
            found.push_back(object);
    return found.empty() ? nullptr : dice().pick(found);
}

void Capsuleers::spawn(CapsuleerPilot& pilot, Entry how, const SystemDef* from) {
    using enum ObjectKind;
    if (pilot.live || _live.size() >= MAX_LIVE) return;
    auto& ship = game.star_system.world.add<CapsuleerShip>(game, pilot);
    ship.setup(pilot.ship, ShipFaction::CAPSULEER, pilot.fit);
    ship.display_name = pilot.name;
    ship.npc_drone_bay = pilot.drones;
    ship.bounty = 0;
    ship.died.connect(this, [this](Ship& lost, Ship* killer) { _on_ship_died(lost, killer); });
    // Record and list are filled in before a place is sought, so the return for want of a place
    // still leaves a ship that despawn() can find.
    pilot.live = ship;
    _live.push_back(&pilot);

    SpaceObject* place = nullptr;
    if (how == Entry::UNDOCK) place = game.star_system.first(STATION);
    if (how == Entry::GATE && from) place = game.star_system.gate_to(from->id);
    // The brain keeps the same object as its anchor, so the ship starts where it will work. A null
    // anchor falls through to the gate or planet below.
    if (how == Entry::WORK) place = ship.brain.anchor = ship.brain.pick_anchor();
    if (how == Entry::TRANSIT) place = random_object({GATE, BELT, PLANET});
    if (!place) place = random_object({GATE, PLANET});
    if (!place) return;
    // The kind is tested again because an undocking pilot in a system without a station has been
    // given a gate or planet by the fallback.
    if (how == Entry::UNDOCK && place->kind == STATION) {
        const Vec3 out = -place->forward();
        // With a radius of 400 the ship starts 460 units from the station's middle, on the side
        // opposite to its forward axis, and already moves outwards.
        ship.set_position(place->position() + out * (place->radius + 60));
        ship.set_orientation(look_along(out));
        ship.velocity = out * ship.max_speed() * 0.8;
        return;
    }
    const Vec3 side = dice().flat_direction(0.2);
    ship.set_position(place->position() + side * (place->radius + dice().range(120, 600)));
}

void Capsuleers::despawn(CapsuleerPilot& pilot) {
    // List and pointer are cleared before the ship is tested, so a record whose ship is already
    // gone is tidied up as well.
    std::erase(_live, &pilot);
    Ship* ship = pilot.live;
    pilot.live = nullptr;
    if (!ok(ship)) return;
    // The recall needs the ship, so it comes before the removal.
    if (!ship->npc_drone_bay.empty()) game.drones->npc_recall(*ship);
    ship->remove_quietly();
}

void Capsuleers::_run_brains(double seconds) {
    // This walks a copy because the loop erases from _live, and so does _on_ship_died() if a ship
    // ends during a thought.
    for (CapsuleerPilot* pilot : std::vector(_live)) {
        CapsuleerShip* ship = pilot->live;
        // A ship that vanished without a death counts as no loss. The state stays as it was, and
        // with live null pass_time() takes the pilot over again.
        if (!ok(ship)) {
            std::erase(_live, pilot);
            pilot->live = nullptr;
            continue;
        }
        ship->brain.think(seconds);
    }
}

std::vector<Ship*> Capsuleers::live_ships() const {
    std::vector<Ship*> ships;
    for (const CapsuleerPilot* pilot : _live)
        if (Ship* ship = pilot->live; ok(ship)) ships.push_back(ship);
    return ships;
}

Ship* Capsuleers::nearest_live(const Ship& from, double range) const {
    return nearest(from, range, live_ships(), [](const Ship*) { return true; });
}

// The quarrels of the fleet's pilots are the player's, too. Whom only a blast of theirs has met is left alone until they
// shoot back.
static bool is_fought(const Fleet& fleet, const Ship& ship) {
    const Ship* attacker = ship.aggressor;
    if (!attacker || attacker->faction != ShipFaction::PLAYER) return false;
    if (commander_of(*attacker).is_player) return true;
    // An aggressor from the player's side who is not under the player's own command is not enough.
    // Either this ship aims at that side, or one of the fleet's pilots has it as active target.
    const Ship* aims_at = ship.active_target ? ship.active_target->as_ship() : nullptr;
    return (aims_at && aims_at->faction == ShipFaction::PLAYER) ||
           std::ranges::any_of(fleet.live,
                               [&](const FleetShip* pilot) { return ok(pilot) && pilot->active_target == &ship; });
}

bool Capsuleers::is_hostile(const Ship& ship) const {
    const auto* flown = ship.as<CapsuleerShip>();
    // Pilots that hunt count as hostile before a shot has fallen; the others need a fight first.
    return flown && (is_fought(*game.fleet, ship) || flown->brain.pilot.hunts());
}

// ---- what their ships do

void Capsuleers::on_mined(Ship& ship, std::string_view ore, long long units) {
    CapsuleerPilot* pilot = pilot_of(ship);
    if (!pilot) return;
    pilot->ore = GameData::ORES.find(ore);
    // Cargo is a volume, not a count: 100 units of an ore with volume 0.5 add 50. dock() divides
    // by the volume again when it sells.
    if (pilot->ore) pilot->cargo += static_cast<double>(units) * pilot->ore->volume;
}

void Capsuleers::on_pirate_killed(Ship& killer, Ship& victim) {
    CapsuleerPilot* pilot = pilot_of(killer);
    if (!pilot) return;
    pilot->wallet += victim.bounty;
    ++pilot->kills;
}

void Capsuleers::_on_ship_died(Ship& ship, Ship* killer) {
    CapsuleerPilot* pilot = pilot_of(ship);
    if (!pilot) return;
    const Ship* winner = credit_for(game, killer);
    std::erase(_live, pilot);
    pilot->live = nullptr;
    const std::string wreck = strf("%s's %s", pilot->name, pilot->ship->name);
    ItemCounts loot{{"salvaged_alloy", dice().whole(1, 4)}};
    // Empty entries are empty slots. Each fitted module has its own draw, so of eight modules 3.6
    // survive on average, and equal ones add up in the count.
    for (const std::string& module : pilot->fit)
        if (!module.empty() && dice().chance(0.45)) ++loot[module];
    leave_loot(game, wreck + " Wreck", ship.position(), 8, std::move(loot), MeshGen::wreck_model());
    // Only a winner with a pilot record gains a kill here. The hull and fit stay on the record
    // until the refit after death.
    lose_ship(*pilot, winner ? pilot_of(*winner) : nullptr);
    if (winner && winner == game.player)
        game.msg(strf("%s destroyed. Check the wreck for loot.", wreck), MsgColor::TRADE);
}

} // namespace kt
