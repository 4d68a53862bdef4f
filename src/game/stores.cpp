/*
 * Keeps count of the player's goods and moves them between the flown ship's hold, its drone bay
 * and the station hangars. shelf() maps a store to the item counts behind it, and count(), add()
 * and take() work on those without telling anyone. The player's actions are built on top: they ask
 * for a refusal first, then move, jettison or destroy through the same few calls, and report the
 * change. Saving writes each hangar that isn't empty under its station, and loading gathers goods
 * from unknown places under one key.
 */
#include "game/stores.h"

#include <nlohmann/json.hpp>

#include "data/production.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/core/saved_records.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

namespace kt {

// In doubles 0.3 / 0.1 comes out just below 3, and the floor alone would give 2. An overloaded
// hold has negative room and yields 0. The volume must be above zero.
long long how_many_fit(double room, double volume) {
    constexpr double HAIR = 0.0001; // the last unit fits although the division says 2.9999
    return std::max(0LL, to_int64(std::floor(room / volume + HAIR)));
}

// ---- places

ItemCounts& Stores::hangar_at(std::string_view station) {
    // References into a std::map stay valid while other stations are added, so a hangar may be
    // held while another is made.
    const auto found = hangars.find(station);
    return found == hangars.end() ? hangars[StationKey(station)] : found->second;
}

ItemCounts& Stores::hangar() { return hangar_at(_game.pilot.base()); }

// The result points into `hangars` and the ships themselves, so it is good only until either
// changes.
std::map<StationKey, Stores::Place> Stores::elsewhere() const {
    std::map<StationKey, Place> places;
    const StationKey here = _game.pilot.docked ? _game.pilot.here() : "";
    for (const auto& [station, items] : hangars)
        if (station != here && !items.empty()) places[station].items = &items;
    for (const auto& ship : _game.ships) {
        // The flown ship counts as having no place, and ships without one are left out.
        const StationKey station = ship->uid == _game.pilot.ship ? "" : _game.ships.place_of(*ship);
        if (!station.empty() && station != here) places[station].ships.push_back(ship.get());
    }
    return places;
}

double Stores::hold_size() const { return GameData::cargo_hold(_game.flown().type, _game.flown().fitting); }

// Drones take nothing from the hold; their bay has its own limit.
double Stores::hold_used() const { return volume_of(_game.flown().cargo_ore) + volume_of(_game.flown().cargo_items); }

// ---- one store

// Where it keeps such an item.
static ItemCounts& shelf(SpaceGame& game, Store store, std::string_view id) {
    if (store == Store::DRONES) return game.flown().drones;
    if (store == Store::HOLD) return GameData::ORES.has(id) ? game.flown().cargo_ore : game.flown().cargo_items;
    return game.stores.hangar();
}

ItemCounts Stores::items(Store store) const {
    ItemCounts items = shelf(_game, store, "");
    if (store == Store::HOLD)
        for (const auto& [ore, units] : _game.flown().cargo_ore) items[ore] += units;
    return items;
}

long long Stores::count(Store store, std::string_view id) const { return shelf(_game, store, id).get(id); }

// The hangar has no limit, while the hold and the drone bay cut the count down to what fits: with
// 25 m3 free and 10 m3 a unit, 2 of 5 go in. A blueprint is reported as fully added although no
// store holds it.
long long Stores::add(Store to, std::string_view id, long long count) {
    if (count <= 0) return 0;
    if (Production::is_blueprint(id)) {
        _game.industry.unlock(id);
        return count;
    }
    if (to == Store::DRONES) count = std::min(count, _game.drones->room_for(id));
    if (to == Store::HOLD) count = std::min(count, how_many_fit(hold_free(), GameData::item_volume(id)));
    // Checked again after the limits, since indexing the shelf would otherwise leave an entry with
    // zero units.
    if (count <= 0) return 0;
    shelf(_game, to, id)[id] += count;
    return count;
}

long long Stores::take(Store from, std::string_view id, long long count) {
    ItemCounts& items = shelf(_game, from, id);
    long long* held = items.find(id);
    if (!held || count <= 0) return 0;
    count = std::min(count, *held);
    *held -= count;
    // An empty stack loses its entry, so presence means at least one unit. `id` may view the key
    // erased here and must not be read afterwards.
    if (*held <= 0) items.erase(id);
    return count;
}

// The second store supplies only what the first lacked: of 10 wanted with 7 in the first, at most
// 3 come from the second.
long long Stores::take(Store first, Store second, std::string_view id, long long count) {
    const long long taken = take(first, id, count);
    return taken + take(second, id, count - taken);
}

// Works on the ship and station of the pilot passed in, who need not be the one flying now. That
// ship must exist. Only `cargo_items` is walked, which is why ore stays aboard.
bool Stores::unload(const Pilot& docked) {
    ItemCounts &hold = _game.ships.find(docked.ship)->cargo_items, &hangar = hangar_at(docked.here());
    const int held = hold.size();
    hold.erase_if([&](const auto& item) {
        if (GameData::is_kit(item.first)) return false;
        hangar[item.first] += item.second;
        return true;
    });
    return hold.size() < held;
}

// ---- moving

Refusal Stores::place_refusal(Store from, Store to, std::string_view id) const {
    const auto either = [&](Store store) { return from == store || to == store; };
    if (from == to) return "It is there already";
    if (either(Store::DRONES) && !GameData::is_drone(id)) return "Only drones go in the drone bay";
    if (either(Store::HANGAR) && !_game.is_docked()) return "You must be docked to move items to or from the hangar";
    if (to == Store::HANGAR && GameData::is_kit(id)) return "Anchoring kits stay in the cargo hold";
    return {};
}

static Refusal bay_refusal(const SpaceGame& game, std::string_view drone) {
    const std::string& hull = game.flown().type;
    if (!GameData::drone_fits_hull(drone, hull)) return "Capital fighters only fit carriers and supercarriers";
    if (game.drones->room_for(drone) > 0) return {};
    return GameData::drone_bay(hull) > 0 ? "No room in the drone bay"
                                         : strf("Your %s has no drone bay", GameData::item_name(hull));
}

// For a drone on its way to the bay, hull and room are checked before the place, so a capital
// fighter on the wrong hull is refused for that even when the player isn't docked. Other items get
// the reason from place_refusal().
Refusal Stores::move_refusal(Store from, Store to, std::string_view id) const {
    const bool loads_drone = from != to && to == Store::DRONES && GameData::is_drone(id);
    if (const Refusal no = loads_drone ? bay_refusal(_game, id) : "") return no;
    return place_refusal(from, to, id);
}

void Stores::move(Store from, Store to, std::string id, long long count) {
    if (from == to || _game.refused(move_refusal(from, to, id))) return;
    // Without this limit add() would create units that the source never had.
    count = std::min(count, this->count(from, id));
    if (count <= 0) return;
    // Adding comes first because only add() knows how much fits. If 6 of 10 go in, 6 are taken and
    // 4 stay where they were.
    const long long moved = add(to, id, count);
    take(from, id, moved);
    if (moved < count)
        _game.msg(
            strf("Not enough %s space - moved %d of %d", to == Store::DRONES ? "drone bay" : "cargo", moved, count),
            MsgColor::WARNING);
    _game.goods_changed();
}

bool Stores::move(Store from, Store to, const Stacks& stacks) {
    Stacks going;
    // Only the place is checked here. Room and hull are left to the single moves below, since each
    // stack changes the room for the next.
    std::ranges::copy_if(stacks, std::back_inserter(going),
                         [&](const ItemStack& stack) { return !place_refusal(from, to, stack.id); });
    if (going.empty()) {
        _game.msg(strf("None of those items can go in the %s", STORE_NAMES[to]), MsgColor::WARNING);
        return false;
    }
    {
        const SpaceGame::ActionClaim claim(_game);
        for (const auto& [id, count] : going) move(from, to, id, count);
    }
    if (const size_t left = stacks.size() - going.size())
        _game.msg(strf("%s can't go in the %s and stayed put", counted(left, "item type"), STORE_NAMES[to]),
                  MsgColor::WARNING);
    return true;
}

// The counts passed in are ignored: each stack is replaced by all that the source holds of it, and
// items it lacks drop out.
bool Stores::merge(Store from, Store to, const Stacks& stacks) {
    Stacks there;
    for (const ItemStack& stack : stacks)
        if (const long long held = count(from, stack.id)) there.push_back({stack.id, held});
    return move(from, to, there);
}

// ---- getting rid of goods

Refusal Stores::jettison_refusal() const {
    return _game.is_docked() || !ok(_game.player) ? "Cargo can only be jettisoned in space" : "";
}

// Needs a player ship in space, which both callers make sure of through jettison_refusal(). The
// container appears behind the hull: with a radius of 20 it lies 28 from the ship's centre. `id`
// is used after take(), so it must not refer to a key in the hold.
long long Stores::_throw_out(const std::string& id, long long count) {
    count = take(Store::HOLD, id, count);
    const Ship& ship = *_game.player;
    const Vec3 behind = ship.position() - ship.forward() * (ship.radius + 8);
    if (count > 0) leave_loot(_game, "Jettisoned Container", behind, 4, {{id, count}}, MeshGen::container_model());
    return count;
}

void Stores::jettison(std::string id, long long count) {
    if (jettison_refusal()) return;
    count = _throw_out(id, count);
    if (count <= 0) return;
    _game.msg(strf("Jettisoned %s x %s", thousands(count), GameData::item_name(id)));
    _game.goods_changed();
}

void Stores::jettison(const Stacks& stacks) {
    if (jettison_refusal()) return;
    for (const auto& [id, count] : stacks) _throw_out(id, count);
    _game.goods_changed();
    _game.msg(strf("Jettisoned %s", counted(stacks.size(), "stack")));
}

void Stores::destroy(Store from, const Stacks& stacks) {
    // The counting does the work: the predicate runs once for each stack and takes it out. A stack
    // of which only part was left still counts as gone.
    const auto gone =
        std::ranges::count_if(stacks, [&](const auto& stack) { return take(from, stack.id, stack.count) > 0; });
    if (gone == 0) return _game.msg("Nothing was trashed: it lies elsewhere by now", MsgColor::WARNING);
    _game.goods_changed();
    _game.msg(strf("Trashed %s", counted(gone, "stack")), MsgColor::WARNING);
}

// ---- files

void Stores::to_save(Json& save) const {
    save["hangar"] = kt::to_save(items(Store::HANGAR)); // for programs that know one hangar only
    // Written even when every hangar is empty, so that from_save() finds an object here and
    // doesn't fall back to the single hangar.
    Json& list = save["hangars"] = Json::object();
    for (const auto& [station, items] : hangars)
        if (!items.empty()) list[station] = kt::to_save(items);
}

void Stores::from_save(const Json& save) {
    hangars.clear();
    const Json& places = json_at(save, "hangars");
    if (!places.is_object())
        hangars[""] = items_from_save(json_at(save, "hangar")); // from before every station had one
    for (const auto& [station, items] : json_object(save, "hangars").items()) {
        ItemCounts& hangar = hangars[GameData::SYSTEMS.has(system_of(station)) ? station : ""];
        // Several unknown places can share the "" entry, so counts are added up, not assigned: 5
        // units from one and 7 from another make 12.
        for (const auto& [id, count] : items_from_save(items)) hangar[id] += count;
    }
}

} // namespace kt
