/*
 * Keeps a list of combat sites for each visited system, refills it over time, gives visible sites
 * a beacon in space, and writes the lists to the save and back. The lists last from one visit to
 * the next, while beacons, waves in progress, probes and scan results belong to a single visit and
 * are cleared on entering a system. The uid of a site ties all of these together, so no two sites
 * may share one. Entering a system fills the list first and then places the beacons; after that,
 * `update` drives the refills, the waves and the running analysis.
 */
#include "game/sites/site_manager.h"

#include "engine/base/json_record.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/star_system.h"
#include "sim/ship.h"

namespace kt {

static constexpr double TOP_UP_GAP = 120, UPDATE_GAP = 0.5; // seconds
static constexpr double NEAREST = 45000, FARTHEST = 210000; // from the sun
// Caps the numbers read from a save, so that counting on from them can't overflow an `int`:
// 1,000,000,001 is still far below 2,147,483,647.
static constexpr int MOST_UIDS = 1'000'000'000;

SiteManager::SiteManager(SpaceGame& game) : Manager(game), _topup(TOP_UP_GAP) { set_updating(); }

// The reference stays good while lists for other systems are added, since a `std::map` doesn't
// move its entries; `from_save` clears them all.
std::vector<SiteManager::Site>& SiteManager::site_list(const std::string& system) { return _systems[system]; }

std::string SiteManager::site_name(const SiteRecord& site) {
    return SiteData::site_name(SiteData::SITES[site.type], site.faction, site.allies);
}

SiteManager::Site SiteManager::_find(int uid) {
    for (const Site& site : site_list(game.pilot.system))
        if (site->uid == uid) return site;
    return nullptr;
}

// ---- new sites

void SiteManager::_top_up(const std::string& system) {
    std::vector<Site>& sites = site_list(system);
    for (const bool hidden : {false, true}) {
        // A hidden site that has been scanned still counts as hidden, so finding one doesn't make
        // room for another.
        const auto there = std::ranges::count_if(sites, [&](const Site& site) { return site->hidden == hidden; });
        // With 3 wanted and 1 there, it draws twice; with too many there, none are removed. The
        // count falls even when no kind is allowed, which ends the loop.
        for (auto missing = SiteData::site_count(system, hidden) - there; missing > 0; --missing)
            if (const SiteKind* kind = SiteData::pick_site(system, hidden, dice()))
                sites.push_back(_new_site(system, *kind));
    }
}

SiteManager::Site SiteManager::_new_site(const std::string& system, const SiteKind& kind) {
    const double angle = dice().real() * TAU, away = dice().range(NEAREST, FARTHEST);
    auto site = std::make_shared<SiteRecord>();
    for (int i = 0; i < 3; ++i) site->sig += static_cast<char>('A' + dice().whole(0, 25));
    site->sig += strf("-%03d", dice().whole(0, 999));
    site->faction = GameData::system_faction(system);
    // The home faction has to be set before this, as the allies are picked to go with it.
    site->allies = SiteData::pick_allies(kind, site->faction, dice());
    const double height = dice().range(-4000, 4000);
    site->uid = _next_uid++;
    site->type = kind.id;
    site->hidden = kind.hidden;
    // The place is kept clear of the planets of the loaded star system, so `system` must be that
    // one. The height goes into y; x and z span the plane that probes search.
    site->pos = game.star_system.clear_of_planets({std::cos(angle) * away, height, std::sin(angle) * away});
    return site;
}

// ---- beacons

void SiteManager::on_enter_system(const std::string& system) {
    // Old beacons are forgotten before new ones are placed, because `make_beacon` returns a
    // standing one instead of adding another.
    _beacons.clear();
    live.clear();
    _wave_wait.clear();
    _announced.clear();
    probes.clear();
    results.clear();
    analyzing = -1;
    _top_up(system);
    _add_beacons();
    scan_changed();
}

// What hides gets one once it is found.
void SiteManager::_add_beacons() {
    for (const Site& site : site_list(game.pilot.system))
        if (!site->hidden || site->scanned) make_beacon(site);
}

SiteBeacon* SiteManager::beacon_of(const SiteRecord& site) const {
    const auto known = _beacons.find(site.uid);
    // An entry may outlast its beacon, so the reference is checked before use.
    return known != _beacons.end() && ok(known->second) ? known->second.get() : nullptr;
}

SiteBeacon& SiteManager::make_beacon(const Site& site) {
    // This makes repeated calls harmless, and `_add_beacons` relies on it when it goes through the
    // whole list after each refill.
    if (SiteBeacon* standing = beacon_of(*site)) return *standing;
    auto& beacon = game.star_system.world.add<SiteBeacon>(site);
    _beacons[site->uid] = &beacon;
    return beacon;
}

void SiteManager::warp_to_site(const SiteRecord& site) {
    SiteBeacon* beacon = beacon_of(site);
    if (!beacon) return;
    game.ship_orders.select(beacon);
    game.ship_orders.warp(beacon);
}

void SiteManager::update(double delta) {
    // This runs ahead of the return below, so an analysis counts on while the player is docked;
    // `_finish_analysis` then ends it without results.
    if (analyzing >= 0) {
        analyzing += delta;
        if (analyzing >= ANALYZE_TIME) _finish_analysis();
    }
    if (game.busy() || game.is_docked() || !ok(game.player)) return;
    for (auto& [uid, left] : _wave_wait) left -= delta;
    _topup -= delta;
    if (_topup <= 0) {
        _topup = TOP_UP_GAP;
        const size_t known = site_list(game.pilot.system).size();
        _top_up(game.pilot.system);
        _add_beacons();
        if (site_list(game.pilot.system).size() > known) scan_changed();
    }
    _tick -= delta;
    if (_tick > 0) return;
    _tick = UPDATE_GAP;
    // The uids are copied first, so that `_update_site` may add or drop beacons without upsetting
    // the loop.
    std::vector<int> known;
    for (const auto& [uid, beacon] : _beacons) known.push_back(uid);
    for (const int uid : known) _update_site(uid);
}

// ---- the save file

Json SiteManager::to_save() const {
    Json systems = Json::object();
    for (const auto& [system, sites] : _systems) {
        Json list = Json::array();
        for (const Site& site : sites)
            list.push_back(json_record("uid", site->uid, "type", site->type, "faction", site->faction, "allies",
                                       site->allies, "hidden", site->hidden, "scanned", site->scanned, "wave",
                                       site->wave, "sig", site->sig, "pos",
                                       Json::array({site->pos.x, site->pos.y, site->pos.z})));
        systems[system] = std::move(list);
    }
    return {{"next_uid", _next_uid}, {"systems", std::move(systems)}};
}

void SiteManager::from_save(const Json& saved) {
    _systems.clear();
    if (!saved.is_object()) return;
    _next_uid = std::clamp(json_int(saved, "next_uid", 1), 1, MOST_UIDS);
    std::set<int> taken;
    for (const auto& [system, list] : json_object(saved, "systems").items()) {
        if (!GameData::SYSTEMS.has(system) || !list.is_array()) continue;
        std::vector<Site>& sites = _systems[system];
        for (const Json& entry : list)
            if (Site site = _site_from_save(entry, system)) sites.push_back(std::move(site));
        // Raised above each loaded uid, whatever the save says: with uids 4 and 9 and a saved
        // `next_uid` of 3, it ends at 10. The pass below can then hand out fresh numbers.
        for (const Site& site : sites) _next_uid = std::max(_next_uid, site->uid + 1);
    }
    // Two sites of one number would share a beacon.
    for (auto& [system, sites] : _systems)
        for (const Site& site : sites)
            if (!taken.insert(site->uid).second) taken.insert(site->uid = _next_uid++);
}

// Null for a record that can't be a site.
SiteManager::Site SiteManager::_site_from_save(const Json& saved, const std::string& system) {
    const SiteKind* kind = SiteData::SITES.find(json_text(saved, "type"));
    const Json& pos = json_list(saved, "pos");
    if (!kind || pos.size() != 3 || !std::ranges::all_of(pos, [](const Json& part) { return part.is_number(); }))
        return nullptr;
    auto site = std::make_shared<SiteRecord>();
    site->pos = {as_real(pos[0]), as_real(pos[1]), as_real(pos[2])};
    // Written as a negation so that NaN, which fails every comparison, is refused along with
    // places 420000 or more from the sun.
    if (!(length(site->pos) < 2 * FARTHEST)) return nullptr; // planets push some out a little
    site->uid = std::clamp(json_int(saved, "uid"), 0, MOST_UIDS);
    site->type = kind->id;
    // Taken from the kind and not from the save, so a change to the table reaches old sites too.
    site->hidden = kind->hidden;
    site->scanned = json_flag(saved, "scanned");
    // A value equal to the number of waves means that all are beaten. For a kind with two waves, a
    // saved 5 becomes 2.
    site->wave = std::clamp(json_int(saved, "wave"), 0, static_cast<int>(kind->waves.size()));
    site->sig = json_text(saved, "sig",
                          "??"
                          "?-000");
    site->faction = json_text(saved, "faction");
    if (!GameData::FACTIONS.has(site->faction)) site->faction = GameData::system_faction(system);
    for (const Json& ally : json_list(saved, "allies"))
        if (const std::string id = as_text(ally); GameData::FACTIONS.has(id) && id != site->faction)
            site->allies.push_back(id);
    // When too few valid allies are left, the whole list is picked anew instead of being filled
    // up.
    if (std::ssize(site->allies) < kind->allies) site->allies = SiteData::pick_allies(*kind, site->faction, dice());
    return site;
}

} // namespace kt
