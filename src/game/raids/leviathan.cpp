/*
 * Runs a boss fight around a sweeping beam. _stage goes from NONE to ANNOUNCED to RUNNING and
 * back, with _left as the clock of the current step, and _sweep() makes every change of it.
 * Outside a sweep the carrier chases and fires flak cones; during one it stands still and plan()
 * calls the whole group under its hull. Two hit point floors add repair drones, which are steered
 * in every stage, and a faster pace.
 */
#include "game/raids/leviathan.h"

#include "engine/base/counted.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_models.h"
#include "game/raids/raids.h"
#include "game/star_system.h"
#include "sim/effects.h"

namespace kt {

static constexpr double WARNING = 4, TURN = 10; // seconds before a sweep, and of one
static constexpr Color C_CARRIER{1.0, 0.6, 0.2}, C_FLAK{1.0, 0.75, 0.3};

void Leviathan::setup() {
    name = RaidData::fight_name("leviathan");
    prof = {.thermal = 0.7, .explosive = 0.3};
    floors = {{0.5, [this] { _wisps(); }}, {0.25, [this] { _frenzy(); }}};
    spawn_boss("hive_colossus",
               {.name = name,
                .cls = "Hive Dread-Carrier",
                .hp = hp_for(180),
                .speed = 6,
                .radius = 90,
                .resist = 0.3,
                .accent = C_CARRIER},
               RaidModels::hull("hive_colossus", 90, {1.0, 0.55, 0.15}), spot);
}

void Leviathan::update(double delta) {
    main_attack(main, "bite", 2.5, GUNS, C_CARRIER);
    // Goes before the check of _stage, so in the frame that announces a sweep the chase is already
    // left out and can't undo the stop().
    _sweep(delta);
    if (_stage == Sweep::NONE) {
        chase(main, fixate(*main), 250);
        _aim_flak();
    }
    _steer_drones();
    phase = _phase_line();
}

// ---- the broadside sweep

void Leviathan::_sweep(double delta) {
    if (_stage == Sweep::NONE) {
        // At pace 1 sweeps start 26 s apart, in a frenzy 18.2 s. One takes 14 s whatever the pace,
        // so it is over before the next is due.
        if (every("sweep", 26, 14)) _announce_sweep();
        return;
    }
    _left -= delta;
    if (_stage == Sweep::RUNNING) _turn_beam(delta);
    if (_left > 0) return;
    if (_stage == Sweep::ANNOUNCED)
        _begin_sweep();
    else
        _end_sweep();
}

void Leviathan::_announce_sweep() {
    _stage = Sweep::ANNOUNCED;
    _left = WARNING;
    main->stop();
    // Only shows the band, as its pct is 0: the damage comes from _turn_beam(). It lasts through
    // the warning and the turn.
    _ring = zone(ZoneShape::BAND,
                 {.follow = main, .r = main->radius + HUG, .r2 = main->radius + REACH, .t = WARNING + TURN, .pct = 0});
    warn("BROADSIDE SWEEP", "Its beam array rakes the grid: get under its hull (inside 3 km) or out past 35 km!",
         C_CARRIER);
}

void Leviathan::_begin_sweep() {
    _stage = Sweep::RUNNING;
    _left = TURN;
    _bearing = dice().range(0, TAU);
    _swept.clear();
    // Listed in nodes as well, so that both ends go with the fight if it is over in the middle of
    // a sweep.
    for (Ref<Node3D>* end : {&_beam_begin, &_beam_end})
        nodes.emplace_back(*end = game->star_system.world.add<Node3D>());
    _place_beam();
    _beam_begin->add<Glare>(C_CARRIER, 700).material->energy = 3;
    Effects::persistent_beam(&game->star_system.world, *_beam_begin, *_beam_end, C_CARRIER, 45);
}

void Leviathan::_turn_beam(double delta) {
    _bearing += TAU / TURN * delta;
    _place_beam();
    for (Ship* ship : members()) {
        if (!is_swept(ship->position() - main->position(), main->radius, _bearing)) continue;
        // The beam turns 36 degrees a second and is 28 wide, so it lies on a resting ship for
        // about 0.8 s, which is many frames. The set makes that one hit per sweep.
        if (_swept.insert(ship->id()).second) hit(ship, 0.3, main);
    }
}

void Leviathan::_place_beam() {
    _beam_begin->set_position(main->position() + on_circle(_bearing, main->radius + HUG));
    _beam_end->set_position(main->position() + on_circle(_bearing, main->radius + REACH));
}

void Leviathan::_end_sweep() {
    _stage = Sweep::NONE;
    for (const auto& end : {_beam_begin, _beam_end})
        if (end) end->remove();
    // The ring's own time runs out at about this moment, so it may be gone already.
    if (_ring) _ring->remove();
}

// Distance counts from the hull and includes height, while the bearing looks at x and z alone. The
// remainder closes the circle: a ship at 1 degree and a beam at 359 are 2 apart, not 358.
bool Leviathan::is_swept(const Vec3& offset, double carrier_radius, double bearing) {
    static constexpr double HALF_WIDTH = radians(14);
    const double away = length(offset) - carrier_radius;
    return away >= HUG && away <= REACH &&
           std::abs(std::remainder(std::atan2(offset.z, offset.x) - bearing, TAU)) < HALF_WIDTH;
}

// ---- flak and repair drones

void Leviathan::_aim_flak() {
    if (!every("cme", 20, 8)) return;
    const Ship* victim = random_member();
    if (!victim) return;
    zone(ZoneShape::CONE, {.at = main->position(),
                           .dir = victim->position() - main->position(),
                           .r2 = 4000,
                           .half = radians(25),
                           .t = 5,
                           .pct = 0.45,
                           .push = 500,
                           .col = C_FLAK});
    warn("Flak Cone", strf("Its forward batteries aim at %s: get out of the cone.", raids->member_name(*victim)),
         C_FLAK, 3);
}

void Leviathan::_wisps() {
    for (int k = 0; k < 6; ++k) _drones.launch(main->position() + on_circle(radians(60 * k), 2500) + Vec3(0, 375, 0));
    warn("Repair drones", "Six repair drones head for the carrier: each that arrives repairs it 5%.",
         RepairDrones::COLOR);
}

void Leviathan::_steer_drones() {
    // steer() is called once, and its result is counted down: if two arrive in the same frame, the
    // carrier gets 10% back.
    for (int arrived = _drones.steer(*main); arrived > 0; --arrived) {
        main->heal_frac(0.05);
        Effects::spark(&game->star_system.world, main->position(), RepairDrones::COLOR, main->radius);
    }
}

void Leviathan::_frenzy() {
    _frenzied = true;
    pace = 0.7;
    warn("HIVE FRENZY", "The carrier overclocks: its attacks come 30% sooner.", {1.0, 0.4, 0.15});
}

// ---- orders and what the player reads

Vec3 Leviathan::below_hull(const Vec3& carrier, double carrier_radius, const Vec3& ship, double radius) {
    // The nearest point to the ship that leaves 150 between the hulls: with radii of 90 and 10 it
    // is 250 from the centre. 150 plus the ship's radius has to stay below HUG, or the beam
    // reaches it there.
    const Vec3 out = ship - carrier;
    return carrier + (length(out) < 1 ? Vec3(0, 0, 1) : normalized(out)) * (carrier_radius + 150 + radius);
}

void Leviathan::plan(RaidPost& post, Ship& ship, int index) {
    if (index % 2 == 0)
        if (RaidBoss* drone = _drones.nearest(ship.position())) post.target = drone;
    if (_stage == Sweep::NONE) return;
    // Replaces the whole post, so a drone picked above is dropped until the sweep is over.
    post = {.pos = below_hull(main->position(), main->radius, ship.position(), ship.radius), .target = main, .prio = 2};
}

std::string Leviathan::_phase_line() const {
    if (_stage == Sweep::ANNOUNCED) return strf("Broadside Sweep in %ds: get under its hull!", std::ceil(_left));
    if (_stage == Sweep::RUNNING) return "Broadside Sweep!";
    if (const size_t drones = _drones.count())
        return strf("%s heading for the carrier", counted(drones, "repair drone"));
    return _frenzied ? "HIVE FRENZY" : "Sidestep the flak cone.";
}

std::vector<BossBar> Leviathan::bars() const {
    auto rows = Fight::bars();
    _drones.add_bars(rows);
    return rows;
}

} // namespace kt
