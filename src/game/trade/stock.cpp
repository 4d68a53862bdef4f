/*
 * Works out how many units a station has left of an item whose supply is limited. A shelf is kept
 * as a level and the time of that level, and the regrowth since then is computed on each reading,
 * so no timer runs. The full amount follows from the item's price or kind, varied by station. A
 * shelf without an entry counts as full, which is why refilling erases entries and saving leaves
 * full ones out.
 */
#include "game/trade/stock.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/trade.h"

namespace kt {

// ---- how much a shelf holds

static constexpr int CHARGES = 20000, KITS = 3;
static constexpr int EVERYWHERE_ALIKE = 2; // shelves of that many and less don't differ between stations

struct PriceBand {
    long long below; // credits
    int units;
};
// The bands must stand in ascending order, because the first match wins. A bound belongs to the
// next band: a module of 9'999 credits gives 12 units, one of exactly 10'000 gives 6.
static int units_at(long long price, std::initializer_list<PriceBand> bands, int dearest) {
    for (const PriceBand& band : bands)
        if (price < band.below) return band.units;
    return dearest;
}

// 0 for what isn't limited.
static int usual_units(std::string_view id) {
    if (const ModuleDef* module = GameData::MODULES.find(id))
        return units_at(module->price, {{10'000, 12}, {100'000, 6}, {1'000'000, 3}}, 2);
    if (const DroneDef* drone = GameData::DRONES.find(id))
        return units_at(drone->price, {{10'000, 15}, {100'000, 8}}, 4);
    if (const HullDef* hull = GameData::SHIPS.find(id))
        return units_at(hull->price, {{1'000'000, 5}, {20'000'000, 3}, {200'000'000, 2}}, 1);
    if (GameData::is_ammo(id)) return CHARGES;
    return GameData::is_kit(id) ? KITS : 0;
}

bool Stock::limited(std::string_view id) { return usual_units(id) > 0; }

long long Stock::capacity(std::string_view station, std::string_view id) {
    const int usual = usual_units(id);
    if (usual == 0) return UNLIMITED;
    if (usual <= EVERYWHERE_ALIKE) return usual;
    // The seed comes from station and item, so the same pair gets the same factor each time and
    // nothing has to be stored. A usual 12 becomes something from 7 (12 * 0.6 = 7.2) to 19 (12 *
    // 1.6 = 19.2). Another text format here would change the capacities.
    const double factor = Random(text_hash(strf("%s|%s", station, id))).range(0.6, 1.6);
    return std::max(1ll, to_int64(round_half_away(usual * factor)));
}

// ---- what is on it now

bool Stock::_sells_here() const { return game.is_docked() && !game.trade.at_structure(); }

double Stock::_level(std::string_view station, std::string_view id, const Shelf& shelf) const {
    const auto full = static_cast<double>(capacity(station, id));
    const double passed = std::max(Clock::unix_time() - shelf.since, 0.0); // the clock may have been set back
    // Regrowth is linear and a full shelf's worth per RESTOCK_TIME: with a capacity of 12, a shelf
    // left at 2 stands at 2 + 12 * 3600 / 10800 = 6 after an hour.
    return std::min(full, shelf.units + full * passed / RESTOCK_TIME);
}

double Stock::_level(std::string_view station, std::string_view id) const {
    if (const auto at = _stations.find(station); at != _stations.end())
        if (const auto shelf = at->second.find(id); shelf != at->second.end())
            return _level(station, id, shelf->second);
    return static_cast<double>(capacity(station, id));
}

long long Stock::left(std::string_view id, std::string_view station) const {
    // Regrowth in floating point can end a hair below a whole unit; without this, floor() would
    // turn 0.99995 into 0.
    static constexpr double NEARLY = 0.0001; // of a unit is forgiven
    // A named station is looked up even while the player is in space, which nearest() relies on.
    if (!limited(id) || (station.empty() && !_sells_here())) return UNLIMITED;
    return to_int64(std::floor(_level(station.empty() ? game.pilot.station : station, id) + NEARLY));
}

// The first hit in the order of Routes::outward() wins. An item without a limit passes left() at
// any station, so for it the region alone decides.
StationKey Stock::nearest(std::string_view id) const {
    for (const SystemDef* system : Routes::outward(game.pilot.system)) {
        if (!GameData::region_sells_module(system->region, id)) continue;
        for (const std::string_view station : system->stations)
            if (station != game.pilot.station && left(id, station) > 0) return station_key(system->id, station);
    }
    return "";
}

// One unit takes RESTOCK_TIME / capacity. With a capacity of 12 and a level of 0.25 that is 0.75 *
// 10800 / 12 = 675 seconds.
double Stock::restock_in(std::string_view id, std::string_view station) const {
    if (station.empty()) station = game.pilot.station;
    const double level = _level(station, id);
    if (level >= 1) return 0;
    return std::ceil((1 - level) * RESTOCK_TIME / static_cast<double>(capacity(station, id)));
}

// Rounded up, so a wait of 61 seconds reads as 2 minutes and a short one doesn't read as 0.
long long Stock::_minutes_to_next(std::string_view id) const { return to_int64(std::ceil(restock_in(id) / 60)); }

Refusal Stock::refusal(std::string_view id, long long count) const {
    const long long units = left(id);
    if (units >= count) return {};
    if (units > 0) return strf("Only %s %s left in stock here.", thousands(units), GameData::item_name(id));
    return strf("%s is out of stock here. Next one in about %d min, or try another station.", GameData::item_name(id),
                _minutes_to_next(id));
}

std::string Stock::label(std::string_view id) const {
    const long long units = left(id);
    // Real counts stay far below this bound: the largest capacity is 20'000 * 1.6 = 32'000.
    if (units >= UNLIMITED / 2) return "";
    if (units > 0) return strf("%s in stock", thousands(units));
    return strf("OUT OF STOCK (next in %d min)", _minutes_to_next(id));
}

// ---- changes

void Stock::take(std::string_view id, long long count) {
    if (!limited(id) || !_sells_here()) return;
    const std::string& station = game.pilot.station;
    // The regrowth up to now has to be counted in before the time is reset, or it would be lost.
    // The floor of 0 also absorbs the sliver that left() forgives.
    const double rest = std::max(_level(station, id) - static_cast<double>(count), 0.0);
    _stations[station][std::string(id)] = {rest, Clock::unix_time()};
}

void Stock::refill(std::string_view id) {
    if (const auto here = _stations.find(game.pilot.station); here != _stations.end()) {
        if (id.empty())
            _stations.erase(here);
        else if (const auto shelf = here->second.find(id); shelf != here->second.end())
            here->second.erase(shelf);
    }
    game.events.station_changed();
}

// The value is stored as given, without a check of the item; _level() caps it at the capacity when
// it is read.
void Stock::set_level(std::string_view id, double units) {
    _stations[game.pilot.station][std::string(id)] = {units, Clock::unix_time()};
    game.events.station_changed();
}

// ---- the save

Json Stock::to_save() const {
    const double now = Clock::unix_time();
    Json stations = Json::object();
    for (const auto& [station, shelves] : _stations)
        for (const auto& [id, shelf] : shelves)
            if (const double level = _level(station, id, shelf); level < static_cast<double>(capacity(station, id)))
                stations[station][id] = {round_half_away(level, 2), now};
    return {{"shelves", std::move(stations)}};
}

void Stock::from_save(const Json& saved) {
    const double now = Clock::unix_time();
    _stations.clear();
    for (const auto& [station, shelves] : json_object(saved, "shelves").items()) {
        if (!shelves.is_object()) continue;
        // Entries of another shape, or for items that aren't limited, are dropped and so count as
        // full. A time in the future is pulled back to now, since the shelf would otherwise not
        // regrow until the clock had caught up.
        for (const auto& [id, shelf] : shelves.items())
            if (limited(id) && shelf.is_array() && shelf.size() == 2)
                _stations[station][id] = {std::max(as_real(shelf[0]), 0.0), std::min(as_real(shelf[1]), now)};
    }
}

} // namespace kt
