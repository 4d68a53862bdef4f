/*
 * Runs a boss that chases its target while timers bring frigates and acid, and that sets out pods
 * at 60% and at 30% of its hit points. A clutch starts the countdown in hatch_t, and from then on
 * each update goes through _ripen(). That ends in one of two ways: every pod is dead and the shell
 * fades, or time runs out and _hatch() replaces the remaining pods with cruisers. Both ways set
 * hatch_t back to -1 and let go of the shell, so that the next clutch makes a new one.
 */
#include "game/raids/sovereign.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_models.h"
#include "game/star_system.h"
#include "sim/aoe.h"

namespace kt {

static const SurfaceShader SAC("brood_sac.glsl", Blend::ADD, Faces::BOTH);
static constexpr double RIPE = 30; // seconds until the pods hatch
static constexpr Color C_BROOD{0.5, 1.0, 0.3}, C_POD{0.8, 1.0, 0.4}, C_YOLK{0.7, 1.0, 0.3};
static constexpr std::string_view ADVICE = "Kill the hatchery pods before they launch. Keep out of the acid clouds.";

void Sovereign::setup() {
    name = RaidData::fight_name("sovereign");
    phase = ADVICE;
    prof = {.thermal = 0.6, .explosive = 0.4};
    enrage_at = 480;
    floors = {{0.6, [this] { _clutch(); }}, {0.3, [this] { _clutch(); }}};
    spawn_boss("hive_mother",
               {.name = name,
                .cls = "Hive Mothership",
                .hp = hp_for(150),
                .speed = 7,
                .radius = 50,
                .resist = 0.25,
                .accent = C_BROOD},
               RaidModels::hull("hive_mother", 50, C_BROOD), spot)
        .add<Glare>(Color(0.35, 1.0, 0.25), 420);
}

void Sovereign::update(double delta) {
    main_attack(main, "spit", 3, GUNS, C_BROOD);
    chase(main, fixate(*main), 260);
    if (every("brood", 30, 12)) _swarm();
    if (every("acid", 14, 8)) _spit_acid();
    if (hatch_t >= 0) _ripen(delta);
}

void Sovereign::_swarm() {
    const auto hulls = GameData::faction_hulls("hive", "frigate");
    // Without hulls to pick from, neither ships nor a warning appear.
    if (hulls.empty()) return;
    for (int i = 0; i < 3; ++i) {
        const std::string_view hull = dice().pick(hulls);
        spawn_pirate(hull, main->position() + on_circle(dice().range(0, TAU), 500) + 50.0 * UP);
    }
    warn("Brood swarm", "Hive frigates launch from the mothership's bays.", {0.6, 1.0, 0.4}, 3);
}

// The two clouds are drawn separately, so both may land on the same member. Each stays where that
// ship was at the time.
void Sovereign::_spit_acid() {
    for (int i = 0; i < 2; ++i)
        if (const Ship* ship = random_member())
            zone(ZoneShape::SPHERE,
                 {.at = ship->position(), .r = 160, .t = 18, .dps = 0.05, .hazard = true, .col = {0.55, 1.0, 0.25}});
}

// ---- the pods

void Sovereign::_clutch() {
    const BossSpec pod{.name = "Hatchery Pod",
                       .cls = "Hatchery Pod",
                       .hp = hp_for(7),
                       .speed = 0,
                       .radius = 16,
                       .resist = 0,
                       .accent = C_POD};
    // The pods stand a quarter turn apart. At their largest they reach 520 + 16 * 2.35, about 558,
    // which keeps them inside the shell of 580.
    for (int i = 0; i < 4; ++i)
        eggs.emplace_back(spawn_add("hive_mother", pod, RaidModels::orb(16, C_YOLK, 2),
                                    main->position() + on_circle(i * TAU / 4, 520)));
    // If an earlier clutch is still out, its shell is used again, and the line below that sets
    // hatch_t gives the old pods the full 30 s as well.
    if (!_sac) nodes.emplace_back(*(_sac = game->star_system.world.add<Shell>(SAC, Color(0.2, 0.95, 0.4), 580)));
    _sac->set_position(main->position());
    hatch_t = RIPE;
    warn("Hatchery pods!", "Four hatchery pods launch cruisers in 30 s: kill them.", C_POD, 5);
}

void Sovereign::_ripen(double delta) {
    // The dead go first, so killing the last pod in the very update in which time runs out still
    // prevents the hatching.
    drop_dead(eggs);
    if (eggs.empty()) {
        hatch_t = -1;
        std::exchange(_sac, nullptr)->fade();
        phase = "Hatchery pods destroyed.";
        return;
    }
    hatch_t -= delta;
    if (hatch_t <= 0) return _hatch();
    _beat(delta);
    phase = strf("Hatchery pods launch in %ds (%d left)", std::ceil(hatch_t), eggs.size());
}

// They swell, and what is inside stirs faster and faster.
void Sovereign::_beat(double delta) {
    const double ripe = 1 - hatch_t / RIPE;
    // Beats are summed up, not worked out from the time, because the rate changes and the pulse
    // would jump. With 15 s left, ripe is 0.5: 1.85 beats a second, and a size between 1.6 and
    // 1.75.
    _beats += delta * lerp(0.7, 3, ripe);
    const double size = lerp(1, 2.2, ripe) + 0.15 * std::pow(std::abs(std::sin(PI * _beats)), 6);
    for (RaidBoss* pod : live(eggs)) pod->model->set_scale(size);
    _sac->set("beats", _beats);
}

void Sovereign::_hatch() {
    const auto hulls = GameData::faction_hulls("hive", "cruiser");
    for (RaidBoss* pod : live(eggs)) {
        // Four surviving pods make eight cruisers. With no hulls known the pods still vanish, but
        // nothing comes out.
        for (int i = 0; i < 2 && !hulls.empty(); ++i) {
            const std::string_view hull = dice().pick(hulls);
            // Drawn in two steps because C++ leaves the order of evaluation open among a call's
            // arguments.
            const double x = dice().range(-60, 60), z = dice().range(-60, 60);
            spawn_pirate(hull, pod->position() + Vec3(x, 0, z));
        }
        Aoe::shockwave_fx(&game->star_system.world, pod->position(), 140, C_YOLK);
        vanish(*pod);
    }
    std::exchange(_sac, nullptr)->burst();
    eggs.clear();
    hatch_t = -1;
    phase = ADVICE;
    warn("The pods launched", "Hive cruisers join the fight.", {1.0, 0.45, 0.3}, 4);
}

// ---- the group

void Sovereign::plan(RaidPost& post, Ship&, int index) { share_out(post, eggs, index); }

std::vector<BossBar> Sovereign::bars() const {
    auto rows = Fight::bars();
    add_bars(rows, eggs, {0.8, 1.0, 0.5}, C_YOLK);
    return rows;
}

} // namespace kt
