/*
 * Steps the fight at a combat site from one wave to the next, driven by _update_site. Once the
 * player is out of warp and within range, a wave is spawned into `live`; later updates prune the
 * ships that are gone, and an emptied wave advances `site->wave` and starts a pause. After the
 * last wave the same update goes on to complete(), which takes the site off its system's list and
 * leaves the loot. The uid of the site ties its beacon, ships and pause together.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/sites/site_manager.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

// The fight at a combat site.
namespace kt {

static constexpr double WAVE_DELAY = 4, BEACON_STAYS = 90; // seconds

void SiteManager::_update_site(int uid) {
    const Ref<SiteBeacon> beacon = _beacons[uid];
    if (!ok(beacon)) {
        _beacons.erase(uid);
        return;
    }
    const Site site = _find(uid);
    if (!site || _wave_stands(site)) return;
    const SiteKind& kind = SiteData::SITES[site->type];
    if (site->wave >= std::ssize(kind.waves)) return complete(site);
    const Ship& player = *game.player;
    if (player.is_warping() || distance(player.position(), beacon->position()) > ENGAGE_RANGE) return;
    // The first wave has no entry here, so it comes as soon as the player is in range.
    if (const auto wait = _wave_wait.find(uid); wait != _wave_wait.end() && wait->second > 0) return;
    _wave_wait.erase(uid);
    _announce(*site);
    _spawn_wave(site, *beacon);
}

// Asking also moves the fight on, and true covers the pause that has just begun. With 3 waves,
// clearing index 1 sets 2 and waits 4 seconds; clearing index 2 sets 3 and returns false, so the
// caller can complete the site.
bool SiteManager::_wave_stands(const Site& site) {
    const auto wave = live.find(site->uid);
    if (wave == live.end()) return false;
    std::erase_if(wave->second, [](const Ref<Ship>& ship) { return !ok(ship); });
    if (!wave->second.empty()) return true;
    live.erase(wave);
    ++site->wave;
    if (site->wave < std::ssize(SiteData::SITES[site->type].waves)) {
        _wave_wait[site->uid] = WAVE_DELAY;
        game.msg("Wave cleared. More hostiles inbound...", MsgColor::WARNING);
        return true;
    }
    return false;
}

void SiteManager::_announce(const SiteRecord& site) {
    if (std::ranges::find(_announced, site.uid) != _announced.end()) return;
    _announced.push_back(site.uid);
    const SiteKind& kind = SiteData::SITES[site.type];
    game.msg(strf("Entering %s (%s). Hostiles on grid!", site_name(site), SiteData::level_label(kind)),
             MsgColor::ERROR);
    if (SiteData::is_danger(kind))
        game.msg(
            strf("Warning: a %d-wave pirate coalition holds this site. Expect heavy resistance.", kind.waves.size()),
            {1.0, 0.25, 0.2});
}

void SiteManager::_spawn_wave(const Site& site, SiteBeacon& beacon) {
    const SiteKind& kind = SiteData::SITES[site->type];
    std::vector<Ref<Ship>>& wave = live[site->uid];
    // The index must be below the number of waves, which _update_site checks before it comes here.
    for (const WaveEntry& entry : kind.waves[static_cast<size_t>(site->wave)])
        for (int i = 0; i < entry.count; ++i) {
            const std::string faction = SiteData::ally_faction(site->faction, site->allies, entry.ally);
            wave.emplace_back(warp_in(game, SiteData::pick_ship(faction, entry.tier, dice()), beacon, 450, 1400));
        }
    game.msg(strf("Wave %d/%d: %s warped in", site->wave + 1, kind.waves.size(), counted(std::ssize(wave), "hostile")),
             MsgColor::ERROR);
}

void SiteManager::complete(const Site& site) {
    // The record is still read after it has left the list, so callers must pass a handle of their
    // own, not a reference to the list's element.
    std::erase(site_list(game.pilot.system), site);
    results.erase(site->uid);
    live.erase(site->uid);
    const std::string name = site_name(*site);
    if (SiteBeacon* beacon = beacon_of(*site)) {
        auto model = MeshGen::wreck_model();
        model->set_scale(1.8);
        leave_loot(
            game, name + " Cache", beacon->position() + Vec3(60, 0, 0), 10,
            SiteData::roll_cache(SiteData::SITES[site->type], site->faction, game.pilot.system, dice(), site->allies),
            std::move(model));
        beacon->display_name = name + " (cleared)";
        beacon->after(BEACON_STAYS, [beacon] { beacon->vanish(); });
    }
    game.msg(strf("%s cleared! A loot cache has been left near the beacon.", name), MsgColor::TRADE);
    scan_changed();
}

} // namespace kt
