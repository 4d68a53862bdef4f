/*
 * Keeps goods as counts per item id, in the flown ship's record and in one hangar per station, and
 * moves them between these. A move adds to the destination first and then removes only what was
 * accepted, so nothing is lost when room runs out. Moving or jettisoning several stacks runs the
 * single steps inside bulk(), whose claim delays the notice of the change until all are done.
 * inv_add and inv_remove tell nobody, so their callers have to report the change.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/core/refusals.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry/industry.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

// The hold, the hangar and the drone bay, and what moves between them.
namespace kt {

// ---- places

ItemCounts& SpaceGame::hangar_at(std::string_view loc) {
    // The key is built only for a station that has no hangar yet; it then gets an empty one.
    const auto found = hangars.find(loc);
    return found == hangars.end() ? hangars[StationKey(loc)] : found->second;
}

void SpaceGame::_sync_hangar() {
    hangar_loc = pilot.base();
    // The result isn't used: the call makes sure that the base has a hangar.
    hangar_at(hangar_loc);
}

std::vector<ElsewhereEntry> SpaceGame::elsewhere() {
    // Static because the returned entries point to it after the function has ended.
    static const ItemCounts NOTHING;
    // Gathers hangars and parked ships under one key, so a station that has both gives one entry.
    // The list comes out in key order.
    std::map<StationKey, ElsewhereEntry> places;
    const StationKey here = pilot.docked ? pilot.here() : "";
    // The entries point into `hangars` instead of copying, so they hold only as long as those
    // hangars do.
    for (const auto& [loc, items] : hangars)
        if (loc != here && !items.empty()) places[loc].items = &items;
    for (const auto& ship : ships) {
        const StationKey loc = ship->uid == pilot.ship ? "" : ships.place_of(*ship);
        if (!loc.empty() && loc != here) places[loc].ships.push_back(ship.get());
    }
    std::vector<ElsewhereEntry> list;
    // A station with ships but no goods points to NOTHING, which spares callers a null check.
    for (auto& [loc, place] : places)
        list.push_back({loc, place.items ? place.items : &NOTHING, std::move(place.ships)});
    return list;
}

void SpaceGame::unload_hold(const Pilot& docked) {
    ItemCounts& hangar = hangar_at(docked.here());
    // Only `cargo_items` is emptied: ore and kits stay aboard. The lambda credits the hangar and
    // then returns true to have the entry erased.
    ships.find(docked.ship)->cargo_items.erase_if([&](const auto& item) {
        if (GameData::is_kit(item.first)) return false;
        hangar[item.first] += item.second;
        return true;
    });
}

OwnedShip& SpaceGame::flown() const { return *ships.find(pilot.ship); }

// ---- containers

long long SpaceGame::units_in(double room, double volume) {
    constexpr double HAIR = 0.0001; // the last unit fits although the division says 2.9999
    // In floating point 0.3 / 0.1 comes out just under 3 and would be rounded down to 2; with HAIR
    // added it gives 3. An overfull hold has negative room, which counts as 0.
    return std::max(0LL, to_int64(std::floor(room / volume + HAIR)));
}

double SpaceGame::volume_of(const ItemCounts& items) {
    double volume = 0;
    for (const auto& [id, count] : items) volume += static_cast<double>(count) * GameData::item_volume(id);
    return volume;
}

double SpaceGame::cargo_capacity() const { return GameData::cargo_hold(flown().type, flown().fitting); }

double SpaceGame::cargo_used() const { return volume_of(flown().cargo_ore) + volume_of(flown().cargo_items); }

std::string_view SpaceGame::container_name(std::string_view container) {
    if (container == "cargo") return "cargo hold";
    if (container == "drones") return "drone bay";
    return container == "hangar" ? "item hangar" : container;
}

// Where a container keeps an item.
static ItemCounts& store_of(SpaceGame& game, std::string_view container, std::string_view id) {
    if (container == "drones") return game.flown().drones;
    // The hold is two maps, and the id decides which. Reading only one of them misses part of the
    // cargo.
    if (container == "cargo") return GameData::ORES.has(id) ? game.flown().cargo_ore : game.flown().cargo_items;
    return game.hangar();
}
// Lets the const readers share the choice above; the const result keeps them from writing.
static const ItemCounts& store_of(const SpaceGame& game, std::string_view container, std::string_view id) {
    return store_of(const_cast<SpaceGame&>(game), container, id);
}

ItemCounts SpaceGame::inv_items(std::string_view container) const {
    ItemCounts items = store_of(*this, container, "");
    // The copy has only the other cargo so far, so the ore is added to it.
    if (container == "cargo")
        for (const auto& [ore, units] : flown().cargo_ore) items[ore] += units;
    return items;
}

long long SpaceGame::inv_count(std::string_view container, std::string_view id) const {
    return store_of(*this, container, id).get(id);
}

// Returns how many were accepted, which may be fewer than asked: with 10 offered and room for 4 in
// the hold, it adds 4 and returns 4. Callers must take no more than that from the source.
long long SpaceGame::inv_add(std::string_view container, std::string_view id, long long count) {
    if (count <= 0) return 0;
    // A blueprint is unlocked instead of stored and needs no room. It counts as fully accepted, so
    // a move still removes it from where it was.
    if (Industry::is_blueprint(id)) {
        Industry::unlock(*this, id);
        return count;
    }
    if (container == "drones") count = std::min(count, drones->room_for(id));
    if (container == "cargo") count = std::min(count, units_in(cargo_free(), GameData::item_volume(id)));
    // Tested again because the limits may have left nothing; going on would create an entry with a
    // count of 0.
    if (count <= 0) return 0;
    store_of(*this, container, id)[id] += count;
    return count;
}

long long SpaceGame::inv_remove(std::string_view container, std::string_view id, long long count) {
    ItemCounts& store = store_of(*this, container, id);
    long long* held = store.find(id);
    if (!held || count <= 0) return 0;
    // Asking for more than is there removes what there is, and the result says how much that was.
    count = std::min(count, *held);
    *held -= count;
    // An entry at zero is erased, so that empty() on a store means it holds nothing.
    if (*held <= 0) store.erase(id);
    return count;
}

long long SpaceGame::add_ore(std::string_view ore, long long units) {
    const long long taken = std::min(units, to_int64(std::floor(cargo_free() / GameData::item_volume(ore))));
    if (taken <= 0) return 0;
    flown().cargo_ore[ore] += taken;
    return taken;
}

// ---- moving

void SpaceGame::move_item(std::string_view from, std::string_view to, std::string id, long long count) {
    if (from == to || refused(move_refusal(*this, from, to, id))) return;
    count = std::min(count, inv_count(from, id));
    if (count <= 0) return;
    // With 10 asked for, 6 held and room for 4, `count` is 6 and `moved` is 4: two stay behind and
    // the message says 4 of 6.
    const long long moved = inv_add(to, id, count);
    inv_remove(from, id, moved);
    if (moved < count)
        msg(strf("Not enough %s space - moved %d of %d", to == "drones" ? "drone bay" : "cargo", moved, count),
            MsgColor::WARNING);
    _inventory_changed();
}

// `id` is a copy, so it can still be used after inv_remove has erased the entry it may have come
// from.
void SpaceGame::jettison(std::string id, long long count) {
    if (jettison_refusal(*this)) return;
    count = inv_remove("cargo", id, count);
    if (count <= 0) return;
    const Vec3 behind = player->position() - player->forward() * (player->radius + 8);
    leave_loot(*this, "Jettisoned Container", behind, 4, {{id, count}}, MeshGen::container_model());
    // Within bulk() the single messages are left out; jettison_stacks sums them up in one.
    if (!_bulk) msg(strf("Jettisoned %s x %s", GameData::fmt_num(count), GameData::item_name(id)));
    _inventory_changed();
}

bool SpaceGame::move_stacks(std::string_view from, std::string_view to, const Stacks& stacks) {
    Stacks going;
    // Sorts out beforehand what can't go there at all, so those items share one message. True
    // means that something was allowed to go, not that all of it fitted.
    std::ranges::copy_if(stacks, std::back_inserter(going),
                         [&](const ItemStack& stack) { return !place_refusal(*this, from, to, stack.id); });
    if (going.empty()) {
        msg(strf("None of those items can go in the %s", container_name(to)), MsgColor::WARNING);
        return false;
    }
    bulk([&] {
        for (const auto& [id, count] : going) move_item(from, to, id, count);
    });
    if (const size_t left = stacks.size() - going.size())
        msg(strf("%s can't go in the %s and stayed put", counted(left, "item type"), container_name(to)),
            MsgColor::WARNING);
    return true;
}

bool SpaceGame::merge_stacks(std::string_view from, std::string_view to, const Stacks& stacks) {
    Stacks there;
    // The counts in `stacks` are ignored in favour of what is there now: a stack listed as 5 moves
    // 12 if 12 are held. Items that are gone are skipped.
    for (const ItemStack& stack : stacks)
        if (const long long count = inv_count(from, stack.id)) there.push_back({stack.id, count});
    return move_stacks(from, to, there);
}

void SpaceGame::jettison_stacks(const Stacks& stacks) {
    if (jettison_refusal(*this)) return;
    bulk([&] {
        for (const auto& [id, count] : stacks) jettison(id, count);
    });
    msg(strf("Jettisoned %s", counted(stacks.size(), "stack")));
}

void SpaceGame::destroy_stacks(std::string_view container, const Stacks& stacks) {
    for (const auto& [id, count] : stacks) inv_remove(container, id, count);
    _inventory_changed();
    msg(strf("Trashed %s", counted(stacks.size(), "stack")), MsgColor::WARNING);
}

void SpaceGame::bulk(const std::function<void()>& actions) {
    // Declared first so that it ends last: _inventory_changed() below then only marks a refresh as
    // due, and the claim's end sends a single one.
    const ActionClaim claim(*this);
    // The old value is put back afterwards, so a bulk inside another doesn't bring the single
    // messages back for the rest of the outer one.
    const bool inside_another = std::exchange(_bulk, true);
    actions();
    _bulk = inside_another;
    _inventory_changed();
}

void SpaceGame::_end_action() {
    if (--_actions > 0) return;
    if (!in_tree()) return; // closed in the middle of an action: half of it isn't saved
    // Both marks are cleared before anyone is told, so an action begun by a listener starts with
    // its own.
    const bool refresh = std::exchange(_refresh_due, false), unsaved = std::exchange(_save_due, false);
    if (refresh) _inventory_changed();
    if (unsaved && !(refresh && pilot.docked)) save(); // else it has just been saved
}

void SpaceGame::_inventory_changed() {
    if (_actions > 0) {
        _refresh_due = true;
        return;
    }
    ships.note_damage();
    events.goods_changed();
    if (pilot.docked) _station_changed();
}

} // namespace kt
