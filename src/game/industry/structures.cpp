/*
 * Puts up, takes down and runs the player's structures. Each has a record in g.structures, which
 * outlasts the visit to a system, and an object in the world of the current system; the two share
 * a uid. anchor() adds both, unanchor() removes both, and spawn_all() makes the objects again from
 * the records. Both changes ask their refusal method first and save the game last. tick() counts
 * down each battery's reload and lets shoot() do the damage and pay the bounty.
 */
#include "game/industry/structures.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/death.h"
#include "game/fleet/fleet.h"
#include "game/flight_orders.h"
#include "game/game.h"
#include "game/industry/structure.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

namespace kt {

static constexpr double RING_TURN = 0.06; // radians a second
static constexpr double LOOK_AGAIN = 0.5; // seconds between two searches of a battery without a target

double Structures::now() { return Clock::unix_time(); }

const StructureDef* Structures::def_of(const SpaceObject* object) {
    const auto* structure = ok(object) ? object->as<Structure>() : nullptr;
    return structure ? &structure->type : nullptr;
}

std::string Structures::fmt_time(double seconds) {
    // 104.2 seconds become 105 and read "1:45". Rounding up keeps 0:00 from showing while a part
    // of a second is left, and the lower bound turns negative times into 0:00.
    const long long left = std::max(0LL, to_int64(std::ceil(seconds)));
    return strf("%d:%02d", left / 60, left % 60);
}

// ---- up and down

Refusal Structures::anchor_refusal(SpaceGame& g, std::string_view kit) {
    if (!g.can_command()) return "You must be in space";
    // This also guards anchor(), which looks the kit up in GameData::KITS as soon as the refusal
    // is empty.
    if (!GameData::is_kit(kit) || g.flown().cargo_items.get(kit) <= 0) return "No kit in cargo";
    if (!GameData::can_anchor_in(g.pilot.system)) return strf("only in %s space", GameData::ANCHOR_SPACE_LABEL);
    if (g.player->is_warping()) return "not while in warp";
    if (is_far(g.player->position())) return "the stellar currents would carry it away"; // arenas don't last
    for (const SpaceObject* object : g.star_system.objects()) {
        const bool in_the_way = object->kind == ObjectKind::STATION || object->kind == ObjectKind::GATE;
        // Measured from the ship to the object's centre, so the size of a large station doesn't
        // count here.
        if (in_the_way && distance(object->position(), g.player->position()) < CLEARANCE)
            return strf("too close to %s (need %s)", object->display_name, GameData::fmt_dist(CLEARANCE));
    }
    return {};
}

void Structures::anchor(SpaceGame& g, std::string_view kit) {
    if (const Refusal why = anchor_refusal(g, kit))
        return g.msg(strf("Can't anchor here: %s", why.text), MsgColor::WARNING);
    const StructureDef& def = GameData::STRUCTURES[GameData::KITS[kit].structure];
    g.stores.take(Store::HOLD, kit, 1);

    // Only the horizontal part of the nose counts, so the structure ends up at the ship's own
    // height. When the ship points almost straight up or down, that part is too short to normalise
    // and FORWARD takes its place.
    const Vec3 nose = g.player->forward(), level(nose.x, 0, nose.z);
    const Vec3 way = length(level) > 0.01 ? normalized(level) : FORWARD;
    // The uid is also part of the name. That keeps two structures of one type in one system apart,
    // which matters because leave_station() and the home station go by name.
    const int uid = g.next_structure_uid++;
    // Both radii plus 250 leave a gap of 250 between the hulls: with radii of 600 and 40 the
    // centre lies 890 ahead of the ship.
    const StructureRecord& record = g.structures.emplace_back(
        StructureRecord{.uid = uid,
                        .type = std::string(def.id),
                        .system = g.pilot.system,
                        .name = strf("%s %s #%d", g.pilot.system, def.name, uid),
                        .position = g.player->position() + way * (def.radius + g.player->radius + 250),
                        .online_at = now() + def.anchor_time});
    spawn(g, record);
    g.msg(strf("Anchoring %s. It comes online in %s.", record.name, fmt_time(def.anchor_time)), MsgColor::TRADE);
    g.save();
}

Refusal Structures::unanchor_refusal(SpaceGame& g, const SpaceObject* object) {
    const StructureDef* def = def_of(object);
    if (!def || !g.can_command()) return "not available";
    if (g.player->surface_distance_to(*object) > FlightOrders::ACTION_RANGE)
        return strf("get within %s", GameData::fmt_dist(FlightOrders::ACTION_RANGE));
    // The kit goes back into the hold, so its whole volume must be free beforehand.
    const double volume = GameData::item_volume(def->kit);
    return g.stores.hold_free() < volume ? strf("needs %s m3 of cargo", thousands(to_int64(volume))) : "";
}

void Structures::unanchor(SpaceGame& g, SpaceObject* object) {
    if (const Refusal why = unanchor_refusal(g, object))
        return g.msg(strf("Can't unanchor: %s", why.text), MsgColor::WARNING);
    const auto& structure = *object->as<Structure>();
    // A copy, since the name is still needed for the last message, after the object has vanished.
    const std::string place = structure.display_name;
    g.fleet->leave_station(g.pilot.system, place);
    std::erase_if(g.structures, [&](const StructureRecord& record) { return record.uid == structure.uid; });
    g.stores.add(Store::HOLD, structure.type.kit, 1);
    // Without this the pilot's home would go on naming a station that is gone.
    if (g.pilot.home_station == place) {
        g.pilot.home_station = "Meridian Trade Hub";
        g.pilot.home_system = "Halcyon";
        g.msg(strf("Your home station is back at %s in %s.", g.pilot.home_station, g.pilot.home_system),
              MsgColor::INFO);
    }
    // Flight orders hold a plain pointer, which must not outlive the object.
    if (g.flight_orders.selected == object) g.flight_orders.selected = nullptr;
    // Comes after the last use of `structure`, which refers to this same object.
    object->vanish();
    g.msg(strf("%s unanchored. The kit is in your cargo hold.", place), MsgColor::TRADE);
    g.save();
}

Refusal Structures::dock_refusal(const SpaceObject& object) {
    const auto* structure = object.as<Structure>();
    if (!structure || structure->is_online()) return {};
    return strf("%s is still anchoring (%s left)", object.display_name, fmt_time(structure->anchoring_left()));
}

// ---- in space

void Structures::spawn_all(SpaceGame& g) {
    for (const StructureRecord& record : g.structures)
        if (record.system == g.pilot.system) spawn(g, record);
}

Structure& Structures::spawn(SpaceGame& g, const StructureRecord& record) {
    auto& structure = g.star_system.world.add<Structure>(record);
    MeshGen::Model model = model_for(record.type);
    // The rings have to be found before the model is moved into the structure. Their pointers stay
    // good afterwards, as the move hands over ownership and leaves the nodes where they are.
    for (Node3D* ring : model->marked(ModelMeta::RING)) g.star_system.spin(*ring, RING_TURN);
    structure.add_node(std::move(model));
    return structure;
}

static void shoot(SpaceGame& g, Structure& structure, Ship& target) {
    const StructureDef::Defense& battery = structure.type.defense;
    Effects::beam_flash(&g.star_system.world, structure, target, Vec3(0), battery.color, 1.2, 0.3);
    Effects::spark(&g.star_system.world, target.position(), battery.color, target.radius);
    // A battery with 100 damage deals between 80 and 120.
    const double luck = dice().range(0.8, 1.2);
    // The flag is static, shared by all ships, so it is up for this one call only and doesn't mark
    // later damage from other sources.
    Ship::dmg_by_structure = true;
    target.take_damage(battery.damage * luck, nullptr, battery.dmg);
    Ship::dmg_by_structure = false;
    if (!target.dead || target.kind == ObjectKind::DRONE) return; // drones pay nothing and leave nothing
    g.account.receive(target.bounty, strf("Bounty (structure defenses): %s", target.plain_name()));
    g.msg(strf("%s's defenses destroyed %s. Bounty +%s CR", structure.display_name, target.display_name,
               thousands(target.bounty)),
          MsgColor::TRADE);
    leave_wreck(g, target);
}

void Structures::tick(SpaceGame& g, double delta) {
    for (SpaceObject* object : g.star_system.objects()) {
        auto* structure = object->kind == ObjectKind::STATION ? object->as<Structure>() : nullptr;
        if (!structure) continue;
        const StructureDef::Defense& battery = structure->type.defense;
        // A structure that is still anchoring skips the countdown as well, so its reload stands
        // still until it is online.
        if (battery.damage <= 0 || !structure->is_online()) continue;
        double& wait = structure->reload;
        wait -= delta;
        if (wait > 0) continue;
        Ship* target = g.pirates.nearest(*structure, battery.range);
        // The wait is set anew, not added to, so a long frame still gives one shot at most.
        // Without a target the next search comes after half a second instead of on every tick.
        wait = target ? battery.cycle : LOOK_AGAIN;
        if (target) shoot(g, *structure, *target);
    }
}

} // namespace kt
