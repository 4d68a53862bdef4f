/*
 * Keeps the player's anchored structures as records for all systems and puts an object in space
 * for those of the current one. Anchoring takes a kit from the hold, adds a record and spawns its
 * object; unanchoring erases the record, returns the kit and lets the object vanish. Only the
 * records are saved and the objects are made from them, so a lasting change has to reach the
 * record. An object finds its record by uid, while the things left inside are looked up by system
 * and name. Batteries run on a timer in the object, which starts at 0 whenever it is spawned.
 */
#include "game/structures.h"

#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/figures.h"
#include "game/core/saved_records.h"
#include "game/death.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures/structure.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

namespace kt {

static constexpr double RING_TURN = 0.06; // radians a second
static constexpr double LOOK_AGAIN = 0.5; // seconds between two searches of a battery without a target

const StructureDef* Structures::type_of(const SpaceObject* object) {
    const auto* structure = ok(object) ? object->as<Structure>() : nullptr;
    return structure ? &structure->type : nullptr;
}

// Looks among the fixed stations first, then among the player's records. A structure that is still
// anchoring counts too, since online_at isn't asked. A system that the game data doesn't know
// gives false.
bool Structures::stands(const StationKey& place) const {
    const SystemDef* system = GameData::SYSTEMS.find(system_of(place));
    if (!system) return false;
    const std::string_view name = station_of(place);
    return system->stations.has(name) || std::ranges::any_of(records, [&](const StructureRecord& own) {
               return own.system == system->id && own.name == name;
           });
}

// ---- up and down

Refusal Structures::anchor_refusal(std::string_view kit) const {
    // Asked before the rest because the checks below use the flown ship and the player's position.
    if (!_game.can_command()) return "You must be in space";
    if (!GameData::is_kit(kit) || _game.flown().cargo_items.get(kit) <= 0) return "No kit in cargo";
    if (!GameData::can_anchor_in(_game.pilot.system)) return strf("only in %s space", GameData::ANCHOR_SPACE_LABEL);
    if (_game.player->is_warping()) return "not while in warp";
    if (is_far(_game.player->position())) return "the stellar currents would carry it away"; // arenas don't last
    // Structures are of kind STATION as well, so the player's own ones also keep new ones at a
    // distance. It is measured from the ship, not from the spot ahead of it where the structure
    // will stand.
    for (const SpaceObject* object : _game.star_system.objects()) {
        const bool in_the_way = object->kind == ObjectKind::STATION || object->kind == ObjectKind::GATE;
        if (in_the_way && distance(object->position(), _game.player->position()) < CLEARANCE)
            return strf("less than %s from %s", GameData::fmt_dist(CLEARANCE), object->display_name);
    }
    return {};
}

void Structures::anchor(std::string_view kit) {
    if (const Refusal why = anchor_refusal(kit))
        return _game.msg(strf("Can't anchor here: %s", why.text), MsgColor::WARNING);
    const StructureDef& def = GameData::STRUCTURES[GameData::KITS[kit].structure];
    _game.stores.take(Store::HOLD, kit, 1);

    // The nose is flattened to the horizontal, so the structure appears level with the ship: (0.6,
    // 0.8, 0) becomes (1, 0, 0). A ship that points straight up or down leaves almost no length to
    // normalize, and FORWARD stands in.
    const Vec3 nose = _game.player->forward(), level(nose.x, 0, nose.z);
    const Vec3 way = length(level) > 0.01 ? normalized(level) : FORWARD;
    const int uid = _next_uid++;
    // The uid is part of the name, which keeps two structures of one type in one system apart for
    // lookups by name. Both radii are added to the distance, so 250 remain between the hulls: with
    // radii of 300 and 20 the centre is 570 ahead. The reference is good only until records
    // changes.
    const StructureRecord& record = records.emplace_back(
        StructureRecord{.uid = uid,
                        .type = std::string(def.id),
                        .system = _game.pilot.system,
                        .name = strf("%s %s #%d", _game.pilot.system, def.name, uid),
                        .position = _game.player->position() + way * (def.radius + _game.player->radius + 250),
                        .online_at = Clock::unix_time() + def.anchor_time});
    _game.camera_rig->turn_to(spawn(record), _game.player->position());
    _game.msg(strf("Anchoring %s. It comes online in %s.", record.name, duration(def.anchor_time)), MsgColor::TRADE);
    _game.save();
}

// type_of gives null for a missing or vanished object, so the lines after the first test have a
// real structure to measure. The kit must fit into the hold, because unanchor puts it there
// without asking again. An empty text means no refusal.
Refusal Structures::unanchor_refusal(const SpaceObject* object) const {
    const StructureDef* def = type_of(object);
    if (!def || !_game.can_command()) return "not available";
    if (_game.player->surface_distance_to(*object) > ShipOrders::ACTION_RANGE)
        return strf("get within %s", GameData::fmt_dist(ShipOrders::ACTION_RANGE));
    const double volume = GameData::item_volume(def->kit);
    return _game.stores.hold_free() < volume ? strf("needs %s m3 of cargo", thousands(to_int64(volume))) : "";
}

// What the player has in it, as they read it; "" for nothing. Whoever flies a ship leaves with it.
static std::string left_inside(const SpaceGame& game, const std::string& structure) {
    // Held in a variable because found points into it.
    const auto places = game.stores.elsewhere();
    const auto found = places.find(station_key(game.pilot.system, structure));
    const Stores::Place inside = found == places.end() ? Stores::Place() : found->second;
    std::vector<std::string> left;
    if (inside.items) left.push_back(counted(inside.items->size(), "item type"));
    const auto parked =
        std::ranges::count_if(inside.ships, [&](const auto* ship) { return !game.fleet->pilot_of(ship->uid); });
    if (parked) left.push_back(counted(parked, "ship"));
    if (const int jobs = game.industry.jobs_at(structure)) left.push_back(counted(jobs, "job"));
    return joined(left, ", ");
}

// Counts fixed stations and the player's structures together. The result depends on when it is
// asked: before unanchoring, the structure itself is still among the records; afterwards it isn't.
static auto docks_in(std::string_view system, const Structures& own) {
    return GameData::SYSTEMS[system].stations.size() +
           std::ranges::count(own.records, system, &StructureRecord::system);
}

std::string Structures::unanchor_warning(const SpaceObject& structure) const {
    // The structure still counts here, so more than 1 means there is another place to dock. With
    // one outpost in a system without stations the count is 1, and the warning is due.
    const std::string left = docks_in(_game.pilot.system, *this) > 1 ? "" : left_inside(_game, structure.display_name);
    if (left.empty()) return "";
    return strf("What you have there (%s) will be out of reach until a structure of yours stands in %s again.", left,
                _game.pilot.system);
}

// Must be asked after the record is erased, or stands() is still true and the text stays empty. By
// then a count above 0 means that another dock is left in the system.
std::string Structures::way_back(const StationKey& place) const {
    if (stands(place)) return "";
    const std::string_view system = system_of(place);
    return strf(docks_in(system, *this) > 0 ? "comes to the station where you next dock in %s"
                                            : "waits until a structure of yours stands in %s again",
                system);
}

void Structures::unanchor(SpaceObject* object) {
    if (const Refusal why = unanchor_refusal(object))
        return _game.msg(strf("Can't unanchor: %s", why.text), MsgColor::WARNING);
    const auto& structure = *object->as<Structure>();
    // A copy, since the name is still needed for messages after the object has vanished.
    const std::string place = structure.display_name;
    _game.fleet->leave_station(_game.pilot.system, place);
    std::erase_if(records, [&](const StructureRecord& record) { return record.uid == structure.uid; });
    _game.stores.add(Store::HOLD, structure.type.kit, 1);
    // Home can't stay at a place that is gone, so it goes back to the one a new pilot starts with.
    if (_game.pilot.home_station == place) {
        _game.pilot.home_station = Pilot().home_station;
        _game.pilot.home_system = Pilot().home_system;
        _game.msg(strf("Your home station is back at %s in %s.", _game.pilot.home_station, _game.pilot.home_system),
                  MsgColor::INFO);
    }
    // Cleared before the object vanishes, so that the selection doesn't go on pointing at it.
    if (_game.ship_orders.selected == object) _game.ship_orders.selected = nullptr;
    object->vanish();
    _game.msg(strf("%s unanchored. The kit is in your cargo hold.", place), MsgColor::TRADE);
    if (const std::string left = left_inside(_game, place); !left.empty())
        _game.msg(strf("What you had there (%s) %s.", left, way_back(station_key(_game.pilot.system, place))),
                  MsgColor::INFO);
    _game.save();
}

Refusal Structures::dock_refusal(const SpaceObject& object) {
    const auto* structure = object.as<Structure>();
    if (!structure || structure->is_online()) return {};
    return strf("%s is still anchoring (%s left)", object.display_name, duration(structure->anchoring_left()));
}

// ---- in space

void Structures::spawn_all() {
    // Doesn't look for objects that are already there, so a second call in the same system would
    // add each structure again.
    for (const StructureRecord& record : records)
        if (record.system == _game.pilot.system) spawn(record);
}

Structure& Structures::spawn(const StructureRecord& record) {
    auto& structure = _game.star_system.world.add<Structure>(record);
    MeshGen::Model model = model_for(record.type);
    // The rings are sought before the model is moved into the structure, because the move leaves
    // this pointer empty.
    for (Node3D* ring : model->marked(ModelMeta::RING)) _game.star_system.spin(*ring, RING_TURN);
    structure.add_node(std::move(model));
    return structure;
}

// Fires one shot, with the damage varied by a fifth either way: a battery of 100 deals 80 to 120.
// Whether it was a kill is read from the target right after the hit, and the bounty is paid here.
static void shoot(SpaceGame& g, Structure& structure, Ship& target) {
    const StructureDef::Defense& battery = structure.type.defense;
    Effects::beam_flash(&g.star_system.world, structure, target, Vec3(0), battery.color, 1.2, 0.3);
    Effects::spark(&g.star_system.world, target.position(), battery.color, target.radius);
    const double luck = dice().range(0.8, 1.2);
    target.take_damage({.amount = battery.damage * luck, .profile = battery.dmg, .by_structure = true});
    if (!target.dead || target.kind == ObjectKind::DRONE) return; // drones pay nothing and leave nothing
    g.account.receive(target.bounty, strf("Bounty (structure defenses): %s", target.stats->name));
    g.msg(strf("%s's defenses destroyed %s. Bounty +%s CR", structure.display_name, target.display_name,
               thousands(target.bounty)),
          MsgColor::TRADE);
    leave_wreck(g, target);
}

void Structures::update(double delta) {
    for (SpaceObject* object : _game.star_system.objects()) {
        auto* structure = object->kind == ObjectKind::STATION ? object->as<Structure>() : nullptr;
        if (!structure) continue;
        const StructureDef::Defense& battery = structure->type.defense;
        // Types without a battery have a damage of 0. While a structure is anchoring, its timer
        // stands still.
        if (battery.damage <= 0 || !structure->is_online()) continue;
        double& wait = structure->reload;
        wait -= delta;
        if (wait > 0) continue;
        Ship* target = _game.pirates.nearest(*structure, battery.range);
        // The timer is set anew rather than added to, so a long frame yields one shot and not
        // several. With a cycle of 4, a timer at 0.01 and a delta of 0.5 it drops to -0.49, fires
        // and is 4 again. Without a target the short wait saves a search in every frame.
        wait = target ? battery.cycle : LOOK_AGAIN;
        if (target) shoot(_game, *structure, *target);
    }
}

// ---- the save file

static Json record_to_save(const StructureRecord& structure) {
    return {{"uid", structure.uid},
            {"type", structure.type},
            {"system", structure.system},
            {"name", structure.name},
            {"pos", place_to_save(structure.position)},
            {"online_at", structure.online_at}};
}

static std::optional<StructureRecord> record_from_save(const Json& saved) {
    const auto position = place_from_save(json_at(saved, "pos"));
    StructureRecord structure{.uid = json_int(saved, "uid"),
                              .type = json_text(saved, "type"),
                              .system = json_text(saved, "system"),
                              .name = json_text(saved, "name", "Structure"),
                              .online_at = json_real(saved, "online_at")};
    // Other code looks up type and system in the game data without testing them, so a record that
    // names an unknown one is dropped here, as is one without a readable position.
    if (!GameData::STRUCTURES.has(structure.type) || !GameData::SYSTEMS.has(structure.system) || !position)
        return std::nullopt;
    structure.position = *position;
    return structure;
}

void Structures::to_save(Json& save) const {
    Json& saved = save["structures"] = Json::array();
    for (const StructureRecord& record : records) saved.push_back(record_to_save(record));
    // Saved as well, so that the numbers of structures taken down aren't given out again after
    // loading.
    save["next_structure_uid"] = _next_uid;
}

// Replaces all records but makes no objects; that is left to spawn_all. Bad records are left out
// and the others kept.
void Structures::from_save(const Json& save) {
    constexpr int MOST_UIDS = 1'000'000'000; // more is damage
    records.clear();
    _next_uid = std::clamp(json_int(save, "next_structure_uid"), 1, MOST_UIDS);
    for (const Json& saved : json_list(save, "structures")) {
        auto record = record_from_save(saved);
        if (!record) continue;
        // A uid that is missing, negative or already taken is replaced by the next free one. With
        // the counter at 3 and two records of uid 5, the first moves the counter to 6, and the
        // second becomes 6 and moves it to 7.
        if (record->uid <= 0 || std::ranges::count(records, record->uid, &StructureRecord::uid))
            record->uid = _next_uid;
        // The limit also keeps the + 1 from overflowing when a damaged file holds the greatest
        // int.
        if (record->uid < MOST_UIDS) _next_uid = std::max(_next_uid, record->uid + 1);
        records.push_back(std::move(*record));
    }
}

} // namespace kt
