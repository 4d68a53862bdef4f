/*
 * Crosses each moment of a raid with each event that can cut it short, and checks that the world
 * afterwards is as it was before. Every combination starts from the same saved game, reaches its
 * moment, lets the event happen, waits until the screen and the ship are at rest, and leaves the
 * raid if it still runs. Then the group, the arena, the sky, the ships and the orders of all
 * pilots are examined.
 */
#include "engine/base/files.h"
#include "engine/ui/color_rect.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "sim/space_sky.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// Whatever happens at whatever moment of a raid, nothing of it may be left behind.
class RaidStatesTest : public RaidTest {
protected:
    static constexpr const char* HOME = "Halcyon";
    static constexpr const char* ELSEWHERE = "Calder";
    // These hold pilot ids: beside and apart are in space in the player's system, docked is in a
    // station, and away is in space in another system.
    int beside, apart, docked, away; // fleet pilots, by where they are
    std::map<int, FleetMode> orders; // of all pilots
    std::string save;
    const Path file = user_file("kestrune_save.json");

    RaidStatesTest() {
        beside = join("Beside");
        apart = join("Apart", 60000, "wren", {"miner_1"});
        docked = fleet().add_pilot({.name = "Docked"})->id;
        away = fleet().add_pilot({.name = "Away"})->id;
        // Pilot 1 is the player's first. The modes differ on purpose, so that an order which is
        // lost or swapped shows up.
        orders = {{1, FleetMode::ASSIST},
                  {beside, FleetMode::FOLLOW},
                  {apart, FleetMode::MINE},
                  {docked, FleetMode::FOLLOW},
                  {away, FleetMode::ASSIST}};
        for (const auto& [id, mode] : orders) fleet().set_mode(id, mode);
        record(away).system = ELSEWHERE;
        record(away).docked = false;
        // Four wingmen and the player make five, one short of the six that this raid needs, so a
        // fleet pilot has to come along.
        raids().set_hire("hollow_sun", 4);
        game().save();
        // The save has to be written completely before it is read back as the starting point of
        // all combinations.
        game().save_file.finish();
        save = *read_file(file);
    }
    Fleet& fleet() { return *game().fleet; }
    // The mode of whoever is being flown is read from the game's own pilot, and that of the others
    // from their fleet records.
    FleetMode order_of(int id) { return id == game().pilot.id ? game().pilot.mode : record(id).mode; }

    // The file is replaced between closing and starting, so nothing that an earlier combination
    // saved can reach the next one.
    void load_again() {
        close();
        write_file(file, save);
        start();
    }
    // Events may start a screen change or a warp, and what they leave behind can only be judged
    // once both are over.
    void settle() {
        const auto rests = [&] {
            if (game().busy()) return false;
            return ship().nav != Nav::WARP_ALIGN && !ship().is_warping();
        };
        EXPECT_TRUE(run_until(rests, 60));
        run_for(1); // the view is uncovered again
    }

    void expect_no_trace() {
        EXPECT_EQ(raids().active, "");
        EXPECT_TRUE(raids().members().empty());
        EXPECT_FALSE(raids().fight);
        EXPECT_FALSE(raids().arena);
        const SystemDef& system = GameData::SYSTEMS[game().pilot.system];
        ASSERT_TRUE(ok(game().star_system.star));
        EXPECT_EQ(game().star_system.star->display_name, strf("%s - Star", system.id));
        // Outside a raid the sun is halfway between the star's color and white: a channel of 0.2
        // becomes 0.6.
        EXPECT_EQ(game().star_system.sky.sun.color, system.star.lerp({1, 1, 1}, 0.5));
        // Wrecks may stay behind far out, but no other object may.
        for (const SpaceObject* object : game().star_system.objects()) {
            const bool loot = object->kind == ObjectKind::WRECK;
            EXPECT_TRUE(loot || !is_far(object->position())) << object->display_name;
        }
        for (const Ship* ship : fleet().fleet_ships()) EXPECT_EQ(ship->tailwind, 1) << ship->display_name;
        for (const FleetShip* ship : fleet().live) EXPECT_FALSE(ship->steered) << ship->display_name;
        for (const auto& [id, mode] : orders) EXPECT_EQ(order_of(id), mode) << fleet().name_of(id);
    }
};

TEST_F(RaidStatesTest, NothingOfARaidIsLeftBehind) {
    const auto open = [&] { raids().enter("hollow_sun"); };
    const auto leave = [&] { raids().leave("Left"); };
    const auto fight = [&] { enter("hollow_sun"), begin<CalmFight>(); };
    using enum RaidState;
    // Entering and leaving both take effect while the screen is dark, between 0.3 and 0.8 seconds
    // after the call. At 0.3 the old state still holds, and at 0.8 the new one does, with the game
    // still busy.
    const struct {
        const char* name;
        std::function<void()> reach;
        RaidState state;
    } moments[] = {
        {"the screen darkens", [&] { open(), run_for(0.3); }, NONE},
        {"the arena appears", [&] { open(), run_for(0.8); }, INTRO},
        {"the first countdown", [&] { enter("hollow_sun"); }, INTRO},
        {"a fight", fight, FIGHT},
        {"between two fights", [&] { fight(), win_fight(); }, INTERMISSION},
        {"after the win", [&] { enter("hollow_sun"), win_raid(); }, WON},
        {"on the way out", [&] { fight(), leave(), run_for(0.3); }, FIGHT},
        {"outside again", [&] { fight(), leave(), run_for(0.8); }, NONE},
    };
    // The id is copied into the inner function, which outlives the call that makes it.
    const auto switch_to = [&](int id) { return [this, id] { fleet().switch_to(id); }; };
    const struct {
        const char* name;
        std::function<void()> happen;
    } events[] = {
        {"the player dies", [&] { ship().die(nullptr); }},
        {"a fleet pilot dies", [&] { pilot(beside).die(nullptr); }},
        {"a wingman dies",
         [&] {
             // At some of the moments nobody has been hired yet, or the wingmen are already gone.
             if (!raids().allies.empty()) raids().allies.front()->die(nullptr);
         }},
        {"the player warps out", [&] { game().ship_orders.warp(&nearest("station")); }},
        {"the player jumps", [&] { Travel::change_system(game(), ELSEWHERE, false); }},
        {"switched to one beside", switch_to(beside)},
        {"switched to one far off", switch_to(apart)},
        {"switched to one who is docked", switch_to(docked)},
        {"switched to one in another system", switch_to(away)},
        {"the raid is left", leave},
        {"the game is closed and loaded", [&] { game().save(), restart(); }},
    };
    // Eight moments and eleven events make 88 combinations.
    for (const auto& moment : moments)
        for (const auto& event : events) {
            SCOPED_TRACE(strf("%s: %s", moment.name, event.name));
            load_again();
            moment.reach();
            EXPECT_EQ(raids().state, moment.state);
            // A state of NONE is only right while a screen change is under way; otherwise the
            // moment was missed.
            EXPECT_TRUE(game().busy() || moment.state != NONE);
            event.happen();
            settle();
            // Some events, such as the death of a wingman, need not end the raid, so it is left
            // here before anything is checked.
            raids().leave();
            settle();
            expect_no_trace();
            // After a jump or a switch to the distant pilot, home has to be visited as well, since
            // the raid took place there.
            if (game().pilot.system == HOME) continue;
            visit(HOME);
            expect_no_trace();
        }
}

} // namespace kt
