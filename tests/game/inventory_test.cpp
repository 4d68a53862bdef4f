/*
 * Checks how goods move between the cargo hold, the drone bay, the hangar and open space. Each
 * test sets the counts of the flown ship or the hangar directly, calls the game's transfer
 * functions and compares the counts and the last message. The ship starts docked; tests call
 * undock() where a rule turns on it, since hangar moves need a dock and jettisoning needs open
 * space.
 */
#include "game/account.h"
#include "game/death.h"
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, AHoldTakesWhatFits) {
    SpaceGame& g = game();
    const double room = g.cargo_free();
    EXPECT_EQ(room, 400);
    // 79 x 5 = 395 m3 and 47 x 0.1 = 4.7 m3 fill 399.7 of the 400 m3, so exactly 3 more units fit,
    // and rounding must not cost one of them.
    g.flown().cargo_items["pulse_laser_1"] = 79; // 5 m3 each
    g.flown().cargo_ore["Ferrite"] = 47; // 0.1 m3 each: 0.3 m3 are left, or a hair less
    // Both calls draw on the same room, so the sum is 3 whichever of them runs first.
    EXPECT_EQ(g.add_ore("Ferrite", 10) + g.inv_add("cargo", "Ferrite", 10), 3);
    EXPECT_EQ(g.inv_add("cargo", "Ferrite", 1), 0);
    EXPECT_EQ(g.inv_add("hangar", "Ferrite", 1000000), 1000000);
    EXPECT_EQ(g.inv_remove("cargo", "pulse_laser_1", 100), 79);
    EXPECT_EQ(g.inv_items("cargo"), (ItemCounts{{"Ferrite", 50}}));
}

TEST_F(GameTest, ItemsMoveBetweenContainers) {
    SpaceGame& g = game();
    g.flown().cargo_items = {{"outpost_kit", 1}, {"drone_light_1", 5}, {"fighter_lance_1", 1}};
    g.hangar()["pulse_laser_1"] = 200;
    const struct {
        const char *from, *to, *id;
        int count;
        const char* told;
    } cases[] = {
        {"cargo", "cargo", "drone_light_1", 1, ""},
        {"cargo", "drones", "outpost_kit", 1, "Only drones go in the drone bay"},
        {"cargo", "drones", "fighter_lance_1", 1, "Capital fighters only fit carriers and supercarriers"},
        {"cargo", "hangar", "outpost_kit", 1, "Anchoring kits stay in the cargo hold"},
        {"cargo", "drones", "drone_light_1", 9, "Not enough drone bay space - moved 2 of 5"},
        {"cargo", "drones", "drone_light_1", 1, "No room in the drone bay"},
        {"hangar", "cargo", "slug_iron", 1, ""},
    };
    // The rows share one ship and build on each other: 9 drones are cut to the 5 held, 2 of them
    // fit, and the next row therefore finds the bay full. An empty text means that nothing was
    // said.
    for (const auto& c : cases) {
        forget_messages();
        g.move_item(c.from, c.to, c.id, c.count);
        EXPECT_EQ(last_message(), c.told) << c.from << " to " << c.to << ": " << c.id;
    }
    EXPECT_EQ(g.flown().drones, (ItemCounts{{"drone_light_1", 2}}));

    g.flown().cargo_items.clear();
    // The emptied hold takes 400 / 5 = 80 lasers, so 120 of the 200 stay behind.
    g.move_item("hangar", "cargo", "pulse_laser_1", 100);
    EXPECT_EQ(last_message(), "Not enough cargo space - moved 80 of 100");
    EXPECT_EQ(g.inv_count("hangar", "pulse_laser_1"), 120);
    undock();
    g.move_item("hangar", "cargo", "pulse_laser_1", 1);
    EXPECT_EQ(last_message(), "You must be docked to move items to or from the hangar");
}

TEST_F(GameTest, SeveralStacksAreOneAction) {
    SpaceGame& g = game();
    g.flown().cargo_items = {{"drone_light_1", 1}, {"miner_1", 3}, {"slug_iron", 50}};
    g.hangar() = {{"miner_1", 2}};
    int refreshed = 0;
    g.events.goods_changed.connect(&g, [&] { ++refreshed; });
    // When no stack can go, the call returns false and raises no event; when some can, it returns
    // true and raises one event for the whole list.
    EXPECT_FALSE(g.move_stacks("cargo", "drones", {{"miner_1", 3}}));
    EXPECT_EQ(last_message(), "None of those items can go in the drone bay");
    EXPECT_EQ(refreshed, 0);
    EXPECT_TRUE(g.move_stacks("cargo", "drones", {{"miner_1", 3}, {"drone_light_1", 1}}));
    EXPECT_EQ(last_message(), "1 item type can't go in the drone bay and stayed put");
    EXPECT_EQ(g.flown().drones, (ItemCounts{{"drone_light_1", 1}}));
    EXPECT_TRUE(g.merge_stacks("hangar", "cargo", {{"miner_1", 3}, {"slug_iron", 50}}));
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"miner_1", 5}, {"slug_iron", 50}}));
    EXPECT_EQ(refreshed, 2);

    g.jettison_stacks({{"miner_1", 5}});
    EXPECT_EQ(g.flown().cargo_items.get("miner_1"), 5) << "not into the station";
    undock();
    g.jettison_stacks({{"miner_1", 2}, {"slug_iron", 50}});
    EXPECT_EQ(last_message(), "Jettisoned 2 stacks");
    // 5 - 2 = 3 are left, so asking for 9 trashes those 3 and empties the hold.
    g.destroy_stacks("cargo", {{"miner_1", 9}});
    EXPECT_EQ(last_message(), "Trashed 1 stack");
    EXPECT_TRUE(g.flown().cargo_items.empty());
}

TEST_F(GameTest, JettisonedCargoFloatsBehindTheShip) {
    SpaceGame& g = game();
    g.flown().cargo_ore["Ferrite"] = 1500;
    undock();
    g.jettison("Ferrite", 1200);
    step();
    EXPECT_EQ(last_message(), "Jettisoned 1,200 x Ferrite");
    EXPECT_EQ(g.flown().cargo_ore.get("Ferrite"), 300);
    Wreck& container = nearest<Wreck>();
    EXPECT_EQ(container.loot, (ItemCounts{{"Ferrite", 1200}}));
    EXPECT_NEAR(distance(container.position(), ship().position()), ship().radius + 8, 1) << "the ship flies on";
    take_loot(g, container);
    EXPECT_EQ(g.flown().cargo_ore.get("Ferrite"), 1500);
}

} // namespace kt
