/*
 * Lets the player place probes and turns their positions into estimates of where hidden sites lie.
 * `launch_probes` sets out a formation, which can be moved or narrowed, and `analyze` merely
 * starts a clock that `update` advances. When it runs out, `_finish_analysis` asks `strength_for`
 * about each hidden site not yet found, and stores a rough place or, at full strength, marks the
 * site as scanned and gives it a beacon. `scan_rows` and `signal_of` read those stored results, so
 * moving probes changes nothing there until the next analysis.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/sites/site_manager.h"
#include "sim/ship.h"

// The probes with which hidden sites are found.
namespace kt {

// Indexes into `PROBE_RANGES`: 0 is 2000 units, 7 is 256000, and probes start at 6, which is
// 128000.
static constexpr int FINEST = 0, COARSEST = static_cast<int>(std::size(SiteData::PROBE_RANGES)) - 1, LAUNCHED = 6;
static constexpr double WIDE = 1.4; // in ranges
static constexpr double FULL = 0.995; // strength from which a signal is complete
static constexpr double LEAST_ERROR = 300; // units

double SiteManager::Probe::range() const { return SiteData::PROBE_RANGES[r]; }

ModuleRef SiteManager::launcher() const {
    if (!ok(game.player)) return {};
    for (const ModuleDef* module : game.player->fit_rows())
        if (module->kind == ModuleKind::LAUNCHER) return module;
    return {};
}

// Without a ship or launcher this is 0, which brings every strength to 0. An analysis that ends in
// that state erases the estimates of sites not yet found.
double SiteManager::scan_mult() const {
    const ModuleRef fitted = launcher();
    if (!fitted) return 0;
    const double strength = fitted->scan_strength > 0 ? fitted->scan_strength : 1;
    return strength * GameData::fit_bonus(game.player->fit_rows(), Stat::SCAN_MULT) *
           SiteData::ship_scan_bonus(game.player->ship_id);
}

Refusal SiteManager::scan_refusal() const {
    if (game.is_docked()) return "You can't launch probes while docked";
    if (!ok(game.player)) return "No ship";
    return launcher() ? "" : "Fit a Core Probe Launcher (high slot) to scan. Buy one on the station Market.";
}

Vec2 SiteManager::probe_center() const {
    if (probes.empty()) return ok(game.player) ? from_above(game.player->position()) : Vec2(0);
    Vec2 sum(0);
    for (const Probe& probe : probes) sum += probe.pos;
    return sum / static_cast<double>(probes.size());
}

std::optional<Vec2> SiteManager::signal_of(const SiteRecord& site) const {
    // The estimate comes before the true place, so an unfound site isn't given away.
    if (const auto heard = results.find(site.uid); heard != results.end()) return heard->second.est;
    if (site.hidden && !beacon_of(site)) return {};
    return from_above(site.pos);
}

// ---- placing probes

void SiteManager::launch_probes() {
    // Passing this check guarantees a ship and a launcher, both of which are used below without a
    // further test.
    if (game.refused(scan_refusal())) return;
    const double count = launcher()->probes;
    probes.assign(count > 0 ? static_cast<size_t>(count) : 6, {.r = LAUNCHED});
    arrange(from_above(game.player->position()), WIDE);
    game.msg(strf("%d scan probes launched", probes.size()), MsgColor::INFO);
}

void SiteManager::recall_probes() {
    probes.clear();
    analyzing = -1;
    scan_changed();
}

void SiteManager::arrange(const Vec2& center, double spread) {
    for (size_t i = 0; i < probes.size(); ++i) {
        // The first probe stands in the centre and the others share the circle: of six, five stand
        // 72 degrees apart. The lower bound of 1 avoids dividing by zero for a lone probe.
        const double angle = TAU * (static_cast<double>(i) - 1) / std::max<double>(probes.size() - 1, 1);
        const Vec2 side = i == 0 ? Vec2(0) : Vec2(std::cos(angle), std::sin(angle));
        probes[i].pos = center + side * probes[i].range() * spread;
    }
    scan_changed();
}

void SiteManager::move_probes(const Vec2& by, int only) {
    for (int i = 0; i < std::ssize(probes); ++i)
        if (only < 0 || i == only) probes[static_cast<size_t>(i)].pos += by;
}

void SiteManager::step_range(int steps, int only) {
    if (probes.empty()) return;
    // Taken before any probe moves, since it is their mean and would shift during the loop.
    const Vec2 center = probe_center();
    for (int i = 0; i < std::ssize(probes); ++i) {
        if (only >= 0 && i != only) continue;
        Probe& probe = probes[static_cast<size_t>(i)];
        const double before = probe.range();
        probe.r = std::clamp(probe.r + steps, FINEST, COARSEST);
        // Scaling by the ratio of ranges keeps the formation's shape. From 128000 to 64000, a
        // probe 179200 from the centre ends up 89600 away, still 1.4 ranges. At either end of the
        // scale the ratio is 1 and nothing moves.
        if (only < 0) probe.pos = center + (probe.pos - center) * (probe.range() / before);
    }
    scan_changed();
}

// ---- analysing

void SiteManager::analyze() {
    if (game.refused(scan_refusal())) return;
    if (probes.empty()) return game.msg("Launch probes first", MsgColor::WARNING);
    // A second call during a run doesn't restart the clock.
    if (analyzing < 0) analyzing = 0;
}

SiteManager::Hearing SiteManager::strength_for(const Vec2& place, double sig) const {
    static constexpr double BY_PROBES[] = {0, 0.35, 0.6, 0.8, 1}; // what one, two, three and more are worth together
    const double widest = SiteData::PROBE_RANGES[COARSEST];
    size_t covering = 0;
    double total = 0, finest = widest;
    for (const Probe& probe : probes) {
        const double range = probe.range(), away = length(place - probe.pos);
        if (away > range) continue;
        ++covering;
        finest = std::min(finest, range);
        // Halving the range multiplies a probe's worth by about 1.5, and at the very edge of its
        // range 40% is left. Four probes of range 8000 right above a site give 4 * 8 = 32; times
        // 0.035 and a `sig` of 0.8, with a `scan_mult` of 1, that is a strength of about 0.9.
        total += std::pow(widest / range, 0.6) * (1 - 0.6 * (away / range) * (away / range));
    }
    if (covering == 0) return {};
    const double strength =
        clamp01(total * SiteData::SCAN_K * sig * scan_mult() * BY_PROBES[std::min<size_t>(covering, 4)]);
    return {strength > FULL ? 1 : strength, finest};
}

void SiteManager::_finish_analysis() {
    // Reset before the checks, so that the analysis also ends when they return early.
    analyzing = -1;
    if (game.is_docked() || !ok(game.player)) return;
    bool found = false;
    for (const Site& site : site_list(game.pilot.system)) {
        if (!site->hidden || site->scanned) continue;
        const Vec2 place = from_above(site->pos);
        const Hearing heard = strength_for(place, SiteData::SITES[site->type].sig);
        if (heard.strength <= 0) {
            // A signal no longer heard loses its old estimate.
            results.erase(site->uid);
        } else if (heard.strength >= 1) {
            found = site->scanned = true;
            results[site->uid] = {1, place, 0};
            make_beacon(site);
            game.msg(
                strf("Signature %s scanned down: %s. It's in your overview - warp to it!", site->sig, site_name(*site)),
                {0.6, 1.0, 0.7});
        } else {
            // At strength 0.6 and range 32000 the error is 0.4 * 32000 * 0.9 = 11520. The estimate
            // lies 30% to 100% of that away from the site, and the radius shown is 1.3 times the
            // error, 14976, so the site is inside the circle.
            const double error = (1 - heard.strength) * heard.range * 0.9, angle = dice().real() * TAU;
            const double share = dice().range(0.3, 1);
            const Vec2 side(std::cos(angle), std::sin(angle));
            results[site->uid] = {heard.strength, place + side * error * share, std::max(error * 1.3, LEAST_ERROR)};
        }
    }
    if (!found)
        game.msg(strf("Analysis complete: %s detected", counted(std::ssize(results), "signal")), MsgColor::INFO);
    scan_changed();
}

std::vector<SiteManager::ScanRow> SiteManager::scan_rows() {
    std::vector<ScanRow> rows;
    for (const Site& site : site_list(game.pilot.system)) {
        const auto known = results.find(site->uid);
        // This points into `results`, so rows mustn't be used after an entry is erased or the map
        // is cleared.
        const ScanResult* result = known == results.end() ? nullptr : &known->second;
        const bool seen = !site->hidden || site->scanned;
        rows.push_back({site, seen ? 1 : result ? result->strength : 0, result});
    }
    // Stable, so that sites of equal strength keep the order of the list and don't swap places
    // between calls.
    std::ranges::stable_sort(rows, std::greater{}, &ScanRow::strength);
    return rows;
}

} // namespace kt
