/*
 * Follows goods between the cargo hold, the hangar, the drone bay and space. The tests write
 * counts straight into the flown ship or the hangar, call `stores`, and then compare both the
 * counts and the message the player was told. Two rules run through them: a transfer moves as much
 * as fits or is there, and a refused one leaves the goods where they were. Most of them begin
 * docked, since the hangar can't be reached from space, and undock where jettisoning or that
 * refusal is tested.
 */
#include "game/death.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/host.h"
#include "sim/wreck.h"
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, AHoldTakesWhatFits) {
    SpaceGame& g = game();
    const double room = g.stores.hold_free();
    EXPECT_EQ(room, 400);
    // 54 x 5 m3 is 270 and 1,297 x 0.1 m3 is 129.7, together 399.7 of 400 m3. On paper three more
    // units of ore fit, but in floating point the rest comes out slightly below 0.3.
    g.flown().cargo_items["pulse_laser_1"] = 54; // 5 m3 each
    g.flown().cargo_ore["Ferrite"] = 1297; // 0.1 m3 each: a hair less than 0.3 m3 is left
    EXPECT_EQ(SimHost::current()->add_ore("Ferrite", 10), 2) << "the third stays in the rock";
    // Takes back the two units just mined, so that `add` meets exactly the same free room. It
    // allows for the rounding and takes all three, which fills the hold to 1,300 units.
    g.flown().cargo_ore["Ferrite"] = 1297;
    EXPECT_EQ(g.stores.add(Store::HOLD, "Ferrite", 10), 3);
    EXPECT_EQ(g.stores.add(Store::HOLD, "Ferrite", 1), 0);
    // The hangar has no limit in volume: this ore would need 100,000 m3.
    EXPECT_EQ(g.stores.add(Store::HANGAR, "Ferrite", 1000000), 1000000);
    // Asking for more than there is yields what is there. The emptied stack must also vanish from
    // the list and not stay behind with a count of 0.
    EXPECT_EQ(g.stores.take(Store::HOLD, "pulse_laser_1", 100), 54);
    EXPECT_EQ(g.stores.items(Store::HOLD), (ItemCounts{{"Ferrite", 1300}}));
}

TEST_F(GameTest, GoodsMoveBetweenStores) {
    SpaceGame& g = game();
    g.flown().cargo_items = {{"outpost_kit", 1}, {"drone_light_1", 5}, {"fighter_lance_1", 1}};
    g.stores.hangar()["pulse_laser_1"] = 200;
    const struct {
        Store from, to;
        const char* id;
        int count;
        const char* told;
    } cases[] = {
        {Store::HOLD, Store::HOLD, "drone_light_1", 1, ""},
        {Store::HOLD, Store::DRONES, "outpost_kit", 1, "Only drones go in the drone bay"},
        {Store::HOLD, Store::DRONES, "fighter_lance_1", 1, "Capital fighters only fit carriers and supercarriers"},
        {Store::HOLD, Store::HANGAR, "outpost_kit", 1, "Anchoring kits stay in the cargo hold"},
        {Store::HOLD, Store::DRONES, "drone_light_1", 9, "Not enough drone bay space - moved 2 of 5"},
        {Store::HOLD, Store::DRONES, "drone_light_1", 1, "No room in the drone bay"},
        {Store::HANGAR, Store::HOLD, "slug_iron", 1, ""},
    };
    // The cases run in order on the same ship. The fifth asks for 9 drones, is cut to the 5 in the
    // hold and then to the 2 the bay has room for, which is why the sixth finds it full.
    for (const auto& c : cases) {
        // Without this, an expected "" would be compared with the message of the case before.
        // Moving to the same store, or moving something that isn't there, tells the player
        // nothing.
        forget_messages();
        g.stores.move(c.from, c.to, c.id, c.count);
        EXPECT_EQ(last_message(), c.told) << text_of(c.from) << " to " << text_of(c.to) << ": " << c.id;
    }
    EXPECT_EQ(g.flown().drones, (ItemCounts{{"drone_light_1", 2}}));

    // With the hold empty again, 400 m3 take 80 lasers of 5 m3, and 120 of the 200 stay in the
    // hangar.
    g.flown().cargo_items.clear();
    g.stores.move(Store::HANGAR, Store::HOLD, "pulse_laser_1", 100);
    EXPECT_EQ(last_message(), "Not enough cargo space - moved 80 of 100");
    EXPECT_EQ(g.stores.count(Store::HANGAR, "pulse_laser_1"), 120);
    undock();
    g.stores.move(Store::HANGAR, Store::HOLD, "pulse_laser_1", 1);
    EXPECT_EQ(last_message(), "You must be docked to move items to or from the hangar");
}

TEST_F(GameTest, SeveralStacksAreOneAction) {
    SpaceGame& g = game();
    g.flown().cargo_items = {{"drone_light_1", 1}, {"miner_1", 3}, {"slug_iron", 50}};
    g.stores.hangar() = {{"miner_1", 2}};
    int refreshed = 0;
    // Counts how often listeners are told to refresh: once for an action that moves something,
    // however many stacks it has, and not at all for one that moves nothing.
    g.events.goods_changed.connect(&g, [&] { ++refreshed; });
    EXPECT_FALSE(g.stores.move(Store::HOLD, Store::DRONES, {{"miner_1", 3}}));
    EXPECT_EQ(last_message(), "None of those items can go in the drone bay");
    EXPECT_EQ(refreshed, 0);
    EXPECT_TRUE(g.stores.move(Store::HOLD, Store::DRONES, {{"miner_1", 3}, {"drone_light_1", 1}}));
    EXPECT_EQ(last_message(), "1 item type can't go in the drone bay and stayed put");
    EXPECT_EQ(g.flown().drones, (ItemCounts{{"drone_light_1", 1}}));
    // The hangar has only 2 of the 3 miners asked for and no slugs. The 2 join the 3 in the hold,
    // and the 50 slugs there are neither doubled nor lost.
    EXPECT_TRUE(g.stores.merge(Store::HANGAR, Store::HOLD, {{"miner_1", 3}, {"slug_iron", 50}}));
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"miner_1", 5}, {"slug_iron", 50}}));
    EXPECT_EQ(refreshed, 2);

    g.stores.jettison({{"miner_1", 5}});
    EXPECT_EQ(g.flown().cargo_items.get("miner_1"), 5) << "not into the station";
    undock();
    g.stores.jettison({{"miner_1", 2}, {"slug_iron", 50}});
    EXPECT_EQ(last_message(), "Jettisoned 2 stacks");
    // Three miners are left after the jettison, so asking for 9 trashes those three and empties
    // the hold.
    g.stores.destroy(Store::HOLD, {{"miner_1", 9}});
    EXPECT_EQ(last_message(), "Trashed 1 stack");
    EXPECT_TRUE(g.flown().cargo_items.empty());
}

TEST_F(GameTest, JettisonedCargoFloatsBehindTheShip) {
    SpaceGame& g = game();
    g.flown().cargo_ore["Ferrite"] = 1500;
    undock();
    g.stores.jettison("Ferrite", 1200);
    step();
    EXPECT_EQ(last_message(), "Jettisoned 1,200 x Ferrite");
    EXPECT_EQ(g.flown().cargo_ore.get("Ferrite"), 300);
    Wreck& container = nearest<Wreck>();
    EXPECT_EQ(container.loot, (ItemCounts{{"Ferrite", 1200}}));
    // Measured from centre to centre, so the container lies 8 units outside the hull. The
    // tolerance covers what the ship flies during the one step.
    EXPECT_NEAR(distance(container.position(), ship().position()), ship().radius + 8, 1) << "the ship flies on";
    take_loot(g, container);
    EXPECT_EQ(g.flown().cargo_ore.get("Ferrite"), 1500);
}

TEST_F(GameTest, GoodsElsewhereAreListedByPlace) {
    SpaceGame& g = game();
    g.stores.hangar_at("Calder|Calder Refinery")["Ferrite"] = 5;
    // Merely asking for a hangar makes an entry for it. The list has to leave out such an empty
    // one, while a ship alone is enough for a place to appear, as at Zenith.
    g.stores.hangar_at("Arden|Empty");
    g.ships.add("finch", {}, "Calder|Calder Refinery");
    g.ships.add("finch", {}, "Zenith|Far");
    // Writes each place as "station:kinds of items+ships", in the order of the list. `items` is
    // null where only ships are stored, which counts as 0.
    const auto places = [&] {
        std::string text;
        for (const auto& [station, place] : g.stores.elsewhere())
            text += strf("%s:%d+%d ", station, place.items ? place.items->size() : 0, place.ships.size());
        return text;
    };
    EXPECT_EQ(places(), "Calder|Calder Refinery:1+1 Zenith|Far:0+1 ");
    // In space the last station is elsewhere, too, and stays the place for what arrives without one.
    undock();
    g.star_system.enter("Calder");
    EXPECT_EQ(places(), "Calder|Calder Refinery:1+1 Halcyon|Meridian Trade Hub:3+0 Zenith|Far:0+1 ");
    EXPECT_EQ(g.pilot.base(), "Halcyon|Meridian Trade Hub");
}

} // namespace kt
