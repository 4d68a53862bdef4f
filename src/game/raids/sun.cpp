/*
 * Drives the citadel's fight, gives each member a place and a target, and builds the texts and
 * bars. Two marks, at 70% and 40%, wake a wave of moons; once none of a wave is awake, update()
 * clears it and charges a discharge. The number of floors left tells how far the fight has come:
 * it sets the pace of attacks and the limit for repairs. plan() goes through the situations by
 * urgency, first a discharge, then moons, then drones and the siege, and _phase_line() follows a
 * similar order, so a new stage has to be added to both.
 */
#include "game/raids/sun.h"

#include "engine/base/counted.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/raid_fights.h"
#include "game/raids/raid_models.h"
#include "game/raids/raids.h"
#include "game/star_system.h"
#include "sim/effects.h"

// The citadel, the orders for the group, and what the player reads.
namespace kt {

static constexpr double SUN_R = RaidFights::SUN_R;

void Sun::setup() {
    name = "The Sunforge";
    phase = "The Sunforge's guns come online.";
    prof = {.em = 0.4, .thermal = 0.6};
    enrage_at = 960;
    floors = {{0.7, [this] { _awaken({0, 2, 4}); }}, {0.4, [this] { _awaken({1, 3}); }}};
    // Has to be set before the boss is spawned there; _repulse() and _launch_drones() measure from
    // it too.
    spot = raids->center;

    spawn_boss("syn_overlord",
               {.name = "The Sunforge, Syndicate Citadel",
                .cls = "Pirate Citadel",
                .hp = hp_for(300),
                .shield_share = 0.35,
                .speed = 0,
                .radius = SUN_R,
                .accent = {1.0, 0.35, 0.15}},
               RaidModels::station(SUN_R, {1.0, 0.3, 0.15}), spot);
    const ArenaData& arena = raids->arena_data;
    // Taken over before the scenery vanishes, so that the citadel stands exactly as the scenery
    // did.
    main->set_orientation(arena.sun_obj->orientation());
    arena.sun_obj->vanish(); // the scenery whose place it takes
    // Three beams to the star, of 6, 9 and 12, the outer two shifted to opposite sides of the
    // middle one.
    for (const int side : {-1, 0, 1}) {
        BeamFX* tether =
            Effects::persistent_beam(&game->star_system.world, *main, *arena.star, {1.0, 0.6, 0.25}, 9 + 3 * side);
        if (!tether) continue;
        tether->dst_offset = Vec3(700, 300, 0) * static_cast<double>(side);
        nodes.emplace_back(tether);
    }
}

void Sun::update(double delta) {
    // While it is immune only weaker flares come, and none during a discharge, when everyone has
    // to reach a shadow. In the meltdown it isn't immune, so all its attacks go on through the
    // countdown.
    if (!main->is_immune())
        _attack();
    else if (!discharging() && every("shieldflare", 18, 8))
        _flare(0.35);
    for (int docked = _drones.steer(*main); docked > 0; --docked) _heal(0.04);
    for (Moon& moon : _wave) _run_moon(moon, delta);
    // Comes after the loop, which walks _wave. The charge starts before _melt_down() is asked, and
    // that keeps a second one from starting in the same update.
    if (!_wave.empty() && _awake().empty()) {
        _wave.clear();
        _charge(NOVA_FIRST);
    }
    _melt_down();
    if (discharging()) _count_down(delta);
    phase = _phase_line();
}

// ---- what the citadel does

void Sun::_attack() {
    main_attack(main, "sunbeam", 3, GUNS * _hard(), {1.0, 0.7, 0.3}, 12000);
    // Each moon reeled in adds a quarter to the damage: after two, a flare takes 0.45 * 1.5 =
    // 0.675. The two flares of the meltdown may pick the same victim.
    if (every("flare", _melting() ? 8 : _late() ? 10 : 13, 6))
        for (int i = 0; i < (_melting() ? 2 : 1); ++i) _flare(0.45);
    if (every("pulse", 26, 18)) _pulse();
    if (every("sunspots", 40, 25)) _launch_drones();
    if (_late() && every("wind", 30, 15)) _repulse();
}

void Sun::_flare(double share) {
    if (const Ship* victim = random_member())
        zone(ZoneShape::SPHERE,
             {.at = victim->position(), .r = 170, .t = 5, .pct = share * _hard(), .col = {1.0, 0.65, 0.2}});
}

// The band ends 750 from the hull, the 7.5 km of the warning. siege_place() keeps its members 950
// off, 200 beyond it.
void Sun::_pulse() {
    zone(ZoneShape::BAND,
         {.follow = main, .r = SUN_R, .r2 = SUN_R + 750, .t = 4, .pct = 0.3 * _hard(), .col = {1.0, 0.8, 0.4}});
    warn("Point-Defense Pulse", "Get more than 7.5 km off its hull!", {1.0, 0.8, 0.4}, 3);
}

void Sun::_repulse() {
    warn("Repulsor Wave", "The citadel's repulsors shove the whole grid outward.", {1.0, 0.9, 0.7}, 3);
    static constexpr double REACH = 7000;
    // Ships more than 7000 from the centre are left alone; the others are pushed straight away
    // from it.
    for (Ship* ship : members())
        if (distance(ship->position(), spot) <= REACH) shove(*ship, ship->position() - spot, 350, 2);
}

void Sun::_launch_drones() {
    for (int i = 0; i < 2; ++i) _drones.launch(spot + on_circle(dice().range(0, TAU), 2600) + Vec3(0, 260, 0));
    warn("Repair drones", "Two repair drones head for the Sunforge: each that docks repairs it 4%.",
         RepairDrones::COLOR, 3);
}

// What brought a wave of moons stays won: no repair lifts the citadel above that mark again.
void Sun::_heal(double share) {
    static constexpr double MOST[] = {0.4, 0.7, 1.0}; // by floors left
    // The small margin keeps the citadel just under the mark. With one floor left and 68% of its
    // hit points, room is 0.7 - 0.001 - 0.68 = 0.019, so a drone repairs 1.9% and not 4%.
    const double room = MOST[floors.size()] - 0.001 - main->hp_frac();
    if (room > 0) main->heal_frac(std::min(share, room));
}

// ---- orders

static Vec3 across(const Vec3& way) { return normalized(glm::cross(way, UP)); }

// Without a wreck the members fan out around +Z, with index 6 in the middle and 0.12 radians
// between neighbours. With one they line up behind it in three columns; normalizing again after
// the sideways step keeps them all at the same distance.
Vec3 Sun::siege_place(const Vec3& light, const SpaceObject* wreck, int index) {
    const double angle = 0.12 * (index - 6);
    Vec3 way(std::sin(angle), 0, std::cos(angle));
    if (wreck) {
        way = normalized(wreck->position() - light);
        way = normalized(way + across(way) * (0.08 * (index % 3 - 1)));
    }
    return light + way * (SUN_R + 950);
}

// Three depths and four columns give twelve different places. Index 5 stands 330 off the surface
// and 35 to one side.
Vec3 Sun::far_side(const Vec3& light, const SpaceObject& moon, int index) {
    const Vec3 away = normalized(moon.position() - light);
    return moon.position() + away * (moon.radius + 230 + index % 3 * 50) + across(away) * ((index % 4 - 1.5) * 70);
}

// Nobody is placed further than 0.35 wreck radii from the axis, well within the 1.15 that
// shadowed() starts from. Behind a wreck of radius 200, index 4 waits 330 from its centre and 70
// to the side.
Vec3 Sun::shelter(const Vec3& light, const SpaceObject& wreck, int index) {
    const Vec3 away = normalized(wreck.position() - light);
    return wreck.position() + away * (wreck.radius + 90 + index % 3 * 40) +
           across(away) * ((index % 5 - 2) / 2.0 * 0.35 * wreck.radius);
}

// The wreck that lasts longest, and among equals the innermost.
static const SpaceObject& best_cover(const std::vector<SpaceObject*>& wrecks, const Vec3& light) {
    return **std::ranges::min_element(wrecks, {}, [&light](const SpaceObject* wreck) {
        return std::pair(-wreck->scale().x, distance(wreck->position(), light));
    });
}

// Where capital ships wait for a discharge, in a ring around the way into the shadow: near enough to get there in time, and
// not all within one flare.
static Vec3 before_cover(const Vec3& light, const SpaceObject& wreck, int index) {
    static constexpr double AROUND = 150;
    const double angle = TAU * index / 6;
    const Vec3 side = across(normalized(wreck.position() - light));
    // Index 1 gives the middle column, straight behind the wreck. Neighbours on the ring are 150
    // apart and the next ones 260, so a flare of radius 170 centred on one ship reaches no further
    // than its two neighbours. From index 6 on the places repeat.
    return Sun::siege_place(light, &wreck, 1) + AROUND * (std::cos(angle) * side + std::sin(angle) * UP);
}

void Sun::plan(RaidPost& post, Ship& ship, int index) {
    const auto awake = _awake();
    const auto wrecks = this->wrecks();
    if (discharging()) {
        // Moons can still be awake here, since an enraged citadel discharges without waiting for
        // the wave to end.
        if (!awake.empty()) post.target = awake.front()->entry->boss;
        for (SpaceObject* wreck : wrecks) {
            // The shadow has no end: who is further out already only has to fly sideways.
            const Vec3 first = shelter(_light(), *wreck, index), out = normalized(wreck->position() - _light());
            // Moves the place outward along the shadow until it is level with the ship. One that
            // is 500 further out than the first place keeps those 500 and only closes in sideways.
            // The nearest such place among all wrecks wins.
            const Vec3 place = first + out * std::max(0.0, glm::dot(ship.position() - first, out));
            if (post.pos && distance(place, ship.position()) >= distance(*post.pos, ship.position())) continue;
            post.pos = place;
            post.cover = wreck;
            post.prio = 3;
        }
        return;
    }
    const int team = raids->team_of(ship, teams_needed());
    if (!awake.empty()) {
        // Teams count from 1. When fewer moons than teams are left, the spare teams wrap around to
        // the first ones. _phase_line() uses the same sum, so that the player reads the moon that
        // the orders mean.
        RaidBoss* moon = awake[(team - 1) % awake.size()]->entry->boss;
        post.pos = far_side(_light(), *moon, index);
        post.target = moon;
        return;
    }
    RaidBoss* drone = _drones.nearest(ship.position());
    if (drone && team == 1) post.target = drone;
    static constexpr double HEAVY = 10; // seconds of inertia
    // Asked before the menders are let go, so heavy menders wait at the cover as well.
    if (_melting() && ship.stats->inertia > HEAVY && !wrecks.empty()) {
        // They don't get out of a flare in time, and would only lose their place.
        post.pos = before_cover(_light(), best_cover(wrecks, _light()), index);
        post.prio = 2;
        return;
    }
    if (is_mender(ship)) return; // they stay with their patient
    post.pos = siege_place(_light(), wrecks.empty() ? nullptr : wrecks[index % wrecks.size()], index);
}

// Stays at two even for the last moon, and both teams then get that one.
int Sun::teams_needed() const { return _wave.empty() ? 3 : std::clamp(static_cast<int>(_awake().size()), 2, 3); }

// ---- what the player reads

std::string Sun::_phase_line() const {
    if (discharging())
        return strf("Stellar discharge in %ds: %s to hide behind", std::ceil(_nova_in),
                    counted(wrecks().size(), "wreck"));
    if (!_wave.empty()) {
        const auto awake = _awake();
        const int count = static_cast<int>(awake.size());
        std::string line = strf("Fortress moons online: %d. Tank each from its far side.", count);
        if (!ok(game->player) || awake.empty()) return line;
        const int team = raids->team_of(*game->player, teams_needed());
        return line + strf("  You: team %d, %s.", team, awake[(team - 1) % count]->entry->name());
    }
    if (_melting())
        return strf("MELTDOWN: a discharge every 75 s until the Sunforge dies (%s left)",
                    counted(wrecks().size(), "wreck"));
    if (main->is_immune()) return phase;
    if (floors.empty()) return "Burn the Sunforge.";
    // Rounded, because 100 * share may come out a hair below the whole number.
    return strf("Burn the Sunforge. Its bastions come online at %d%%.", std::lround(100 * floors.front().share));
}

std::vector<BossBar> Sun::bars() const {
    auto rows = Fight::bars();
    for (const Moon* moon : _awake()) {
        const RaidBoss& boss = *moon->entry->boss;
        // Being reeled in matters more than the link, so it hides that note.
        const std::string_view note = moon->unheld >= UNBIND ? "  REELED IN" : boss.dmg_mult < 1 ? "  (linked)" : "";
        rows.push_back(
            {boss.display_name + std::string(note), boss.hp_frac(), boss.accent.lerp({1, 1, 1}, 0.4), boss.accent});
    }
    _drones.add_bars(rows);
    return rows;
}

// Skips whatever is going on: a countdown is cut to its last moment, so the discharge still runs
// its normal course, and awake moons are killed. Their dmg_mult is reset first, as a link would
// weaken the blow.
void Sun::dev_skip() {
    if (discharging()) {
        _nova_in = 0.05;
        return;
    }
    const auto awake = _awake();
    if (awake.empty()) return Fight::dev_skip();
    for (const Moon* moon : awake) {
        moon->entry->boss->dmg_mult = 1;
        moon->entry->boss->take_damage({1e12});
    }
}

} // namespace kt
