/*
 * Lets ships fight for minutes of game time and checks the outcome instead of single rules. The
 * hunt is a scripted duel in which each step waits for a condition with a time limit before the
 * next order is given, and its combat log is compared between two runs. The long battle feeds
 * every hull into a Battle, disturbs random ships with random events and looks for numbers that
 * are no longer finite. Both take their results from a CombatNotes that has to exist before the
 * first shot.
 */
#include <set>

#include "battle.h"
#include "sim_test.h"

using namespace kt;
using testing::Contains;

// A frigate hunts another one down, which gets away once.
static void play_a_hunt(std::vector<std::string>& told) {
    FakeGame game;
    CombatNotes notes;
    auto& refuge = game.world.add<SpaceObject>("Refuge", ObjectKind::BELT, 1);
    refuge.set_position({0, 0, 60000});
    // The order of the modules matters: attack(4) switches on the first four, and the scrambler
    // and the web in places 4 and 5 join in only with attack(6).
    Ship& hunter =
        game.ship("dirk", ShipFaction::PLAYER,
                  {"conduit_s_2", "conduit_s_2", "corrosion_s_2", "ecm_2", "warp_scrambler_1", "stasis_web_1"});
    Ref<Ship> prey = game.ship("magpie", ShipFaction::CAPSULEER, {"rail_1", "armor_rep_1"}, {1500, 0, 0});
    // Closes in and locks before switching anything on. The modules must be off when it is called,
    // since toggling a running one would stop it. A false result from toggle_module means there
    // was no objection.
    const auto attack = [&](int modules) {
        hunter.nav = Nav::ORBIT;
        hunter.nav_target = prey;
        hunter.nav_range = 100;
        hunter.start_lock(prey);
        ASSERT_TRUE(
            game.run_until(60, [&] { return hunter.is_locked(prey) && hunter.surface_distance_to(*prey) < 250; }));
        for (int i = 0; i < modules; ++i) EXPECT_FALSE(hunter.toggle_module(i));
    };
    const auto fires_back = [&] {
        prey->start_lock(&hunter);
        ASSERT_TRUE(game.run_until(5, [&] { return prey->is_locked(&hunter); }));
        EXPECT_FALSE(prey->toggle_module(0));
    };

    fires_back();
    ASSERT_TRUE(game.run_until(30, [&] { return hunter.shield < 0.99 * hunter.max_shield; }));
    attack(4); // without its scrambler

    // The jammer breaks the prey's lock, and the gun that depended on the lock stops with it.
    ASSERT_TRUE(game.run_until(30, [&] { return prey->has_ewar(EwarEffect::JAM); }));
    EXPECT_FALSE(prey->is_locked(&hunter));
    EXPECT_FALSE(prey->modules[0].active);
    // Both build up over time on one target: the ramp of the first conduit and the corrosion
    // stacks. Losing the lock sets the ramp back to 0 further down.
    ASSERT_TRUE(game.run_until(30, [&] { return hunter.module_ramp(0) > 0.5 && prey->corrosion_stacks(&hunter) > 2; }));
    ASSERT_TRUE(game.run_until(60, [&] { return prey->armor < 0.7 * prey->max_armor; }));
    // Taken right before the repairer starts. One frame must be enough to show a gain, even under
    // fire.
    const double armor = prey->armor;
    prey->toggle_module(1);
    game.frame();
    EXPECT_GT(prey->armor, armor);

    // Possible only because the scrambler is still off; in the second attack warp_blocked() turns
    // true.
    ASSERT_TRUE(prey->command_warp(refuge, 100));
    ASSERT_TRUE(game.run_until(20, [&] { return prey->is_warping(); }));
    ASSERT_TRUE(game.run_until(5, [&] { return !hunter.is_locked(prey); }));
    EXPECT_EQ(hunter.module_ramp(0), 0);
    ASSERT_TRUE(game.run_until(20, [&] { return !prey->is_warping(); }));
    EXPECT_GT(prey->hull, 0);

    ASSERT_TRUE(hunter.command_warp(refuge, 100));
    ASSERT_TRUE(game.run_until(60, [&] { return hunter.is_warping(); }));
    ASSERT_TRUE(game.run_until(20, [&] { return !hunter.is_warping(); }));
    // All six modules start at once now, so the hunter begins with a full capacitor.
    hunter.cap = hunter.max_cap;
    attack(6);
    game.run(1);
    EXPECT_TRUE(prey->warp_blocked());
    // The Ref turns null once the prey is gone, which is how the end of the hunt is seen.
    ASSERT_TRUE(game.run_until(200, [&] { return !prey; }));
    EXPECT_EQ(notes.deaths, 1);
    EXPECT_THAT(notes.lines, Contains("died Mica by Shrike"));
    told = notes.lines;
}

// Each run has its own FakeGame, so a difference in the lines means that something outside it, or
// an order that isn't fixed, took part in the fight.
TEST(Hunt, GoesFromApproachToDeathAndAgainTheSameWay) {
    std::vector<std::string> once, again;
    play_a_hunt(once);
    play_a_hunt(again);
    EXPECT_EQ(once, again);
}

// Gathers what the simulation computes for a ship into one list. isfinite refuses NaN as well as
// both infinities.
static bool all_finite(const Ship& ship) {
    std::vector<double> numbers = {ship.shield,      ship.armor,        ship.hull,           ship.cap,
                                   ship.max_shield,  ship.max_armor,    ship.max_hull,       ship.max_cap,
                                   ship.max_speed(), ship.lock_range(), ship.weapon_reach(), ship.corrosion_dps(),
                                   ship.warp_t,      ship.warp_dur,     ship.nav_range,      ship.orientation().w};
    for (const Vec3& v : {ship.position(), ship.velocity, ship.forward()})
        numbers.insert(numbers.end(), {v.x, v.y, v.z});
    for (const ModuleState& module : ship.modules)
        numbers.insert(numbers.end(), {module.timer, module.ramp, module.idle});
    for (const EwarEntry& entry : ship.ewar) numbers.insert(numbers.end(), {entry.strength, entry.t});
    return std::ranges::all_of(numbers, [](double number) { return std::isfinite(number); });
}

// Every hull, modules of every kind, and whatever may happen to a ship meanwhile.
TEST(LongBattle, EndsWithFiniteNumbersEverywhere) {
    Battle battle;
    CombatNotes notes;
    FakeGame& game = battle.game;
    auto& refuge = game.world.add<SpaceObject>("Refuge", ObjectKind::BELT, 1);
    refuge.set_position({0, 0, 60000});
    auto& rock = game.rock(Vec3(0), 1'000'000);
    // A million of the first ammunition of each type, so that no weapon falls silent for want of
    // charges.
    for (const WeaponType type :
         {WeaponType::RAIL, WeaponType::CORROSION, WeaponType::BOMB, WeaponType::SIEGE, WeaponType::CAPBOOSTER})
        game.charges[type] = {std::string(GameData::ammo_of_type(type)[0]), 1'000'000};

    std::set<ModuleKind> ran;
    auto hull = GameData::SHIPS.begin();
    // Steps average about 0.05 seconds, which makes some ten minutes of game time. The uneven
    // steps are intended to hit timers at odd moments.
    for (int frame = 0; frame < 12000; ++frame) {
        if (hull != GameData::SHIPS.end() && frame % 40 == 0) {
            // A new hull every 40 frames, alternating sides: frame 0 brings a capsuleer, frame 40
            // a pirate, frame 80 a capsuleer again. The list of hulls is used up once.
            Ship& next = battle.join(*hull++, frame % 80 ? ShipFaction::PIRATE : ShipFaction::CAPSULEER,
                                     dice().direction() * 600.0);
            // The first capsuleer becomes the player in frame 0. Should there be no player later,
            // the next one to join takes over.
            if (!game.player && next.faction != ShipFaction::PIRATE) {
                next.is_player = true;
                next.faction = ShipFaction::PLAYER;
                game.player = next;
            }
        }
        battle.frame(dice().range(0.001, 0.1));
        // Everybody may be dead or removed, and then there is nothing to pick from.
        if (battle.ships.empty()) continue;
        Ship& ship = *dice().pick(battle.ships);
        ASSERT_TRUE(all_finite(ship)) << ship.display_name;
        for (const ModuleState& module : ship.modules)
            if (module.started) ran.insert(module.kind);
        // Only six of some 400 results do anything, so roughly one frame in 67 brings an event and
        // the fights have time to develop.
        switch (dice().whole(0, 400)) {
        case 0: ship.command_warp(refuge); break;
        case 1: ship.nav = Nav::STOP; break;
        case 2:
            // The simple pilots lock nothing but pirates, so mining only happens if a ship is
            // given a miner and a lock on the rock here.
            ship.set_fit({"miner_1"});
            game.lock(ship, rock);
            ship.toggle_module(0);
            break;
        // The index may lie beyond the ship's last module, and toggle_module has to cope with
        // that.
        case 3: ship.toggle_module(dice().whole(0, 20)); break;
        case 4: ship.remove_quietly(); break;
        case 5: game.jumping = !game.jumping; break;
        default: break;
        }
    }
    EXPECT_TRUE(std::isfinite(notes.damage_done));
    EXPECT_GT(notes.deaths, 50);
    EXPECT_EQ(ran.size(), count_of<ModuleKind>() - 1); // all but the passive ones
}
