/*
 * Wakes dormant moons of the arena as bosses, drives each through its fight and brings it to one
 * of two ends. _awaken fills _wave, and _run_moon then decides per tick whether a moon fights on
 * or goes to _reel_in. State and boss live in the BastionEntry that _wave points to, so the arena
 * data shows the same. A moon that reaches the citadel heals it and raises _fury, while one that
 * is shot down leaves a wreck through boss_died. Neither end takes the moon out of _wave, so
 * whoever walks that list has to test the entry first.
 */
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_fights.h"
#include "game/raids/raids.h"
#include "game/raids/scenery.h"
#include "game/raids/sun.h"
#include "game/star_system.h"
#include "sim/aoe.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"

// The fortress moons: how they wake, fight, are reeled in or leave a wreck.
namespace kt {

static constexpr double WRECK_SIZE = 1.25; // the debris reaches further than the moon did

// ---- waking

void Sun::_awaken(std::initializer_list<int> moons) {
    main->dmg_mult = 0;
    // The moons are gathered first because each one's health depends on how many wake together:
    // three share 55 as about 18.3 each, two as 27.5. A listed moon that is not DORMANT is passed
    // over and does not count.
    std::vector<BastionEntry*> sleeping;
    for (BastionEntry& entry : raids->arena_data.planets)
        if (entry.state == BastionEntry::State::DORMANT && std::ranges::find(moons, entry.i) != moons.end())
            sleeping.push_back(&entry);
    for (BastionEntry* entry : sleeping) _wake(*entry, static_cast<int>(sleeping.size()));
    warn("BASTIONS ONLINE",
         strf("The Sunforge raises its shield and tractors %d fortress moons in. Split up: every moon needs its own "
              "team, or the citadel reels it in.",
              _wave.size()),
         {1.0, 0.6, 0.25}, 6);
}

// It keeps its looks: the model moves from the scenery to the ship.
void Sun::_wake(BastionEntry& entry, int together) {
    const Color& color = RaidFights::PLANET_COLS[entry.i];
    const Vec3 at = entry.obj->position();
    const Quat facing = entry.model->orientation();
    // release() yields a plain pointer for the downcast, and the new unique_ptr owns it within the
    // same statement. The cast is unchecked, so the model has to be a Node3D.
    std::unique_ptr<Node3D> model(static_cast<Node3D*>(entry.model->take().release()));
    model->add<Glare>(C_FIRE, 9 * entry.r);
    entry.obj->vanish();
    RaidBoss& boss = spawn_add("hive_colossus",
                               {.name = entry.name(),
                                .cls = "Fortress Moon",
                                .hp = hp_for(55.0 / together),
                                .speed = 14,
                                .radius = entry.r,
                                .resist = 0.25,
                                .accent = color},
                               std::move(model), at);
    entry.state = BastionEntry::State::AWAKE;
    entry.boss = boss;
    // The first heave comes after 14 to 20 seconds and the first rain after 7 to 12, drawn per
    // moon so that a wave does not strike in step.
    const double first_heave = 14 + dice().range(0, 6), first_rain = 7 + dice().range(0, 5);
    _wave.push_back({&entry, t, facing, first_heave, first_rain});
    Aoe::shockwave_fx(&game->star_system.world, at, 3 * entry.r, color, 0.8);
}

std::vector<const Sun::Moon*> Sun::_awake() const {
    std::vector<const Moon*> awake;
    for (const Moon& moon : _wave)
        if (moon.entry->state == BastionEntry::State::AWAKE && alive(moon.entry->boss)) awake.push_back(&moon);
    return awake;
}

// ---- fighting

void Sun::_run_moon(Moon& moon, double delta) {
    if (!alive(moon.entry->boss)) return;
    RaidBoss& boss = *moon.entry->boss;
    // The boss may turn, but the moon keeps its look: multiplied by the boss's own orientation,
    // this local one gives moon.facing again.
    boss.model->set_orientation(glm::inverse(boss.orientation()) * moon.facing);
    // This return comes before the reset below, so once the count has reached UNBIND, a team that
    // comes back no longer stops the pull.
    if (moon.unheld >= UNBIND) return _reel_in(moon, delta);
    // Neglect has to be unbroken: a single tick with a holder sets the count to 0. The warning
    // shows in the tick that crosses UNBIND, and the next one leaves above.
    if (t - moon.born <= GRACE || _is_held(boss))
        moon.unheld = 0;
    else if ((moon.unheld += delta) >= UNBIND)
        warn(strf("%s is being reeled in!", boss.display_name), "Nobody holds it: the citadel's tractor drags it home.",
             {1.0, 0.35, 0.2});

    static constexpr double SEEN = 6000, CLOSE = 650;
    Ship* victim = nearest_member(boss.position(), SEEN);
    // A team moves its moon by staying more than 650 off its surface: the moon follows the nearest
    // member, and stops when that one is close or nobody is within 6000.
    if (victim && boss.surface_distance_to(*victim) > CLOSE) {
        boss.nav = Nav::APPROACH;
        boss.nav_target = victim;
    } else {
        boss.stop();
    }

    const bool linked = _is_linked(boss);
    boss.dmg_mult = linked ? 0.25 : 1;
    if (linked && every("syz", 6, 0, &boss))
        warn("LINKED GRID",
             "Two fortress moons are sharing shields: 75% less damage and they hit harder. Pull them apart!",
             {1.0, 0.75, 0.4}, 3);
    _bombard(moon, boss, victim, linked ? 1.5 * _hard() : _hard());
}

bool Sun::_is_held(const RaidBoss& boss) const { return nearest_member(boss.position(), TETHER + boss.radius); }

// Both radii are added, so the gap is taken between the hulls and the answer is the same from
// either moon. One that is being reeled in stays AWAKE until it is consumed and can still link.
bool Sun::_is_linked(const RaidBoss& boss) const {
    return std::ranges::any_of(_awake(), [&](const Moon* moon) {
        const RaidBoss& other = *moon->entry->boss;
        return &other != &boss && distance(other.position(), boss.position()) < SYZYGY + boss.radius + other.radius;
    });
}

// The boss is part of each timer's key, so every moon attacks on its own clock. Strength scales
// the hits: for a linked moon with _hard() at 1, the rain's 0.35 becomes 0.525.
void Sun::_bombard(const Moon& moon, RaidBoss& boss, Ship* victim, double strength) {
    if (victim && every("magma", 4, 2, &boss)) {
        beam(&boss, victim, {1.0, 0.45, 0.15}, 3, 0.4);
        hit(victim, 0.035 * strength, &boss);
    }
    if (every("heave", 24, moon.first_heave, &boss))
        zone(ZoneShape::BAND, {.follow = &boss,
                               .r = boss.radius,
                               .r2 = boss.radius + 900,
                               .t = 3,
                               .pct = 0.08 * strength,
                               .avoid = false,
                               .push = 450,
                               .col = {0.9, 0.6, 0.35},
                               .src = &boss});
    if (!every("rain", 15, moon.first_rain, &boss)) return;
    // Each round draws anew, so both marks can fall on one ship. They stay where that ship was,
    // which leaves 5 seconds to fly out.
    for (int i = 0; i < 2; ++i)
        if (const Ship* below = random_member_near(boss.position(), 3000))
            zone(ZoneShape::SPHERE, {.at = below->position(),
                                     .r = 140,
                                     .t = 5,
                                     .pct = 0.35 * strength,
                                     .col = {1.0, 0.4, 0.1},
                                     .src = &boss});
}

// ---- how one ends

void Sun::_reel_in(Moon& moon, double delta) {
    static constexpr double SPEED = 150;
    RaidBoss& boss = *moon.entry->boss;
    boss.stop();
    if (every("tractor", 0.8, 0, &boss)) beam(main, &boss, {1.0, 0.6, 0.25}, 14, 1.2);
    const Vec3 way = spot - boss.position();
    // The step is cut to the way that is left, so a long tick cannot carry the moon past the spot:
    // with a delta of 0.1 it moves 15, or 4 if only 4 remain.
    boss.set_position(boss.position() + normalized(way) * std::min(SPEED * delta, length(way)));
    if (distance(boss.position(), spot) <= main->radius + boss.radius) _consume(moon);
}

void Sun::_consume(Moon& moon) {
    // Held by reference, since the entry's boss is cleared while the explosion, the text and
    // vanish still need the ship. With that link gone boss_died can no longer match this moon, so
    // no wreck is left.
    RaidBoss& boss = *moon.entry->boss;
    ++_fury;
    moon.entry->state = BastionEntry::State::CONSUMED;
    moon.entry->boss = nullptr;
    _heal(0.1);
    Effects::explosion(&game->star_system.world, boss.position(), 3 * boss.radius);
    warn(strf("%s was reeled in", boss.display_name),
         strf("The Sunforge strips it for repairs and overcharges its guns 25%% (x%d). No wreck is left.", _fury),
         {1.0, 0.3, 0.15}, 5);
    vanish(boss);
}

void Sun::boss_died(RaidBoss& boss) {
    if (main == &boss) return _hide_shadows();
    // Ended moons have a null boss and cannot match. An add that is no moon is left alone.
    const auto moon = std::ranges::find(_wave, &boss, [](const Moon& moon) { return moon.entry->boss.get(); });
    if (moon == _wave.end()) return;
    moon->entry->state = BastionEntry::State::DEAD;
    moon->entry->boss = nullptr;
    _leave_wreck(*moon->entry, boss.position());
    warn(strf("%s shatters", boss.display_name), "Its wreck will shield you from the stellar discharge.",
         {1.0, 0.85, 0.5}, 3);
}

static std::unique_ptr<Node3D> wreck_model(const BastionEntry& moon) {
    // Seeded by the moon's index, so the same moon leaves the same wreck each time. An extra draw
    // would change the parts made after it.
    Random random(991 + moon.i);
    const Color& color = RaidFights::PLANET_COLS[moon.i];
    const double r = moon.r;
    const MaterialRef stone = MeshGen::stone(color.darkened(0.65), r), ember = MeshGen::glow({1.0, 0.35, 0.1}, 2.5);
    auto root = std::make_unique<Node3D>();
    const uint32_t seed = random.bits();
    MeshGen::part(*root, MeshGen::rock_mesh(0.95 * r, seed), Vec3(0), Vec3(0), stone);
    for (int i = 0; i < 18; ++i) {
        const Vec3 way = random.direction();
        const double away = random.range(0.9, 1.3) * r, size = random.range(0.08, 0.25) * r;
        const double pitch = random.range(0, 360), turn = random.range(0, 360);
        MeshGen::part(*root, MeshGen::shared_rock(i), way * away, {pitch, turn, 0}, stone, Vec3(size));
    }
    for (int i = 0; i < 6; ++i)
        MeshGen::part(*root, MeshGen::sphere(0.05 * r), random.direction() * (0.9 * r), Vec3(0), ember);
    root->add<Glare>(RaidFights::C_SAFE, 7 * r); // found from afar, also before a discharge
    return root;
}

void Sun::_leave_wreck(BastionEntry& entry, const Vec3& at) {
    auto& wreck =
        raids->arena->add<Scenery>(strf("Wreck of %s", entry.name()), ObjectKind::PLANET, WRECK_SIZE * entry.r);
    wreck.label = "Shattered Bastion";
    wreck.text = "What is left of a fortress moon. When the citadel discharges, hide behind it: on the side that "
                 "faces away from the citadel.";
    wreck.solid = false; // the way into its shadow leads through it
    wreck.set_position(at);
    wreck.add_node(wreck_model(entry));
    nodes.emplace_back(wreck);
    entry.corpse = wreck;
    // A moon may die while a discharge runs. By now its wreck has its place and entry.corpse is
    // set.
    if (discharging()) _show_shadows();
}

} // namespace kt
