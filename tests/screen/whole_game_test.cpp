#include "screen/dev/dev_console.h"
#include "tests/screen/screen_test.h"

namespace kt {

// From the first launch to the second ship, by nothing but a player's commands; a pirate alone is kept from winning too
// early.
TEST_F(ScreenTest, APilotMinesTradesTravelsFightsDiesAndComesBack) {
    const auto weapon = [&] { return game().slot_index(Slot::HIGH, 0); };
    const auto miner = [&] { return game().slot_index(Slot::HIGH, 1); };
    const auto at_rest = [&] { return game().pending.type == PendingAction::NONE && !game().busy(); };

    // A hold full of ore.
    undock();
    game().cmd_warp(game().belts[0]);
    ASSERT_TRUE(run_until([&] { return ship().nav == Nav::STOP; }));
    while (game().cargo_free() > GameData::item_volume("Ferrite")) {
        SpaceObject& rock = nearest("asteroid");
        fly_to(rock);
        ASSERT_TRUE(lock(rock));
        game().toggle_module(miner());
        ASSERT_TRUE(run_until([&] { return !ship().modules[miner()].active; }, minutes(20)));
    }
    EXPECT_THAT(last_message(), StartsWith("Cargo hold is full"));

    // It buys a module.
    game().cmd_action(&nearest("station"));
    ASSERT_TRUE(run_until([&] { return game().docked; }));
    const long long poor = game().credits;
    game().sell_all_ore();
    EXPECT_GT(game().credits, poor);
    game().buy_module("shield_booster_1");
    game().fit_module("shield_booster_1");
    EXPECT_EQ(game().fitting[game().slot_index(Slot::MID, 0)], "shield_booster_1");

    // Three jumps to where pirates are.
    game().set_destination("Brannoch");
    ASSERT_EQ(game().route.size(), 4u);
    undock();
    game().toggle_autopilot();
    ASSERT_TRUE(run_until([&] { return game().current_system == "Brannoch" && !game().busy(); }, minutes(15)));
    EXPECT_TRUE(was_told("You have arrived at your destination"));
    EXPECT_FALSE(game().autopilot);

    // One of them less.
    hud().console->run("god on");
    game().cmd_warp(game().belts[0]);
    ASSERT_TRUE(run_until([&] { return ship().nav == Nav::STOP; }));
    const long long before = game().credits;
    const auto pirate = [&]() -> SpaceObject* {
        for (SpaceObject* object : game().space_objects())
            if (object->as_ship() && object->as_ship()->faction == ShipFaction::PIRATE &&
                ship().surface_distance_to(*object) < ship().lock_range())
                return object;
        return nullptr;
    };
    ASSERT_TRUE(run_until(pirate, minutes(2)));
    const Ref<SpaceObject> enemy = pirate();
    game().cmd_orbit(enemy, 60);
    ASSERT_TRUE(lock(*enemy));
    ASSERT_TRUE(run_until(
        [&] { // it keeps its distance, and the laser stops out of range
            if (!ship().modules[weapon()].active) game().toggle_module(weapon());
            return !ok(enemy);
        },
        minutes(15)));
    EXPECT_GT(game().credits, before);
    game().cmd_action(&nearest("wreck"));
    ASSERT_TRUE(run_until(at_rest));
    EXPECT_TRUE(was_told("Looted: "));
    EXPECT_GE(game().cargo_items.get("salvaged_alloy"), 1);

    // And one ship less.
    const int lost = game().active_ship;
    hud().console->run("god off");
    step();
    ship().take_damage(1e9, nullptr);
    ASSERT_TRUE(run_until([&] { return game().docked && !game().busy(); }, 20));
    EXPECT_EQ(game().current_system, "Halcyon");
    EXPECT_EQ(game().find_ship(lost), nullptr);
    EXPECT_TRUE(was_told("You wake up in a fresh Settler at Meridian Trade Hub."));
    EXPECT_TRUE(game().cargo_items.empty());

    // All as it was left.
    const auto state = [&] {
        const SpaceGame& g = game();
        return std::tuple(g.credits, g.wallet_log.size(), g.ships.size(), g.active_ship, g.fitting, g.hangars,
                          g.license_xp, g.current_system, g.docked_station_name, g.home_station, g.destination);
    };
    const auto left = state();
    restart();
    EXPECT_EQ(state(), left);
    EXPECT_EQ(ship().hull, ship().max_hull);
}

} // namespace kt
