/*
 * Runs the player's fleet inside a whole game and checks both the ship records and the messages
 * the player sees. Boarding stores the flown ship's hold, armor and hull in its own record and
 * brings up those of the next one, which is why OwnedShip fields are compared alongside g.player.
 * Ships are numbered in the order they are added, with the starting Settler as #1, so the numbers
 * in the expected texts depend on the earlier add calls of the same test. References from add are
 * used after further adds, so records must keep their address as the fleet grows.
 */
#include "game/account.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "tests/game/game_test.h"
#include "tests/game/own_structure.h"

namespace kt {

static const StationKey HUB = "Halcyon|Meridian Trade Hub";

TEST_F(GameTest, EachShipKeepsItsOwnHoldAndDamage) {
    SpaceGame& g = game();
    OwnedShip &first = g.flown(), &other = g.ships.add("finch", {"miner_1"});
    // Store::HOLD means the hold of the ship being flown, so these 5 Ferrite go to the Settler and
    // the 7 added after boarding go to the Pebble.
    g.stores.add(Store::HOLD, "Ferrite", 5);
    g.player->armor = g.player->max_armor / 4;

    g.ships.board(other.uid);
    EXPECT_EQ(last_message(), strf("You board your Pebble #%d.", other.uid));
    EXPECT_EQ(g.flown().type, "finch");
    EXPECT_EQ(other.fitting, Fit({"miner_1", "", "", "", "", "", ""})) << "one entry a slot";
    EXPECT_TRUE(g.flown().cargo_ore.empty());
    g.stores.add(Store::HOLD, "Ferrite", 7);

    first.hull = 0; // a wreck still flies
    g.ships.board(first.uid);
    EXPECT_EQ(g.flown().cargo_ore, (ItemCounts{{"Ferrite", 5}}));
    EXPECT_EQ(other.cargo_ore, (ItemCounts{{"Ferrite", 7}}));
    // Armor comes back as the quarter left at the swap, while the hull of 0 in the record is
    // raised to 1 on boarding.
    EXPECT_DOUBLE_EQ(g.player->armor, g.player->max_armor / 4);
    EXPECT_EQ(g.player->hull, 1);
}

TEST_F(GameTest, AFitThatDoesNotFitGoesToTheHangar) {
    SpaceGame& g = game();
    g.stores.hangars.clear();
    // Two high, two mid and two low slots: the second laser moves up, the third has no place; no frigate takes a siege
    // module.
    fly("wren", {"", "pulse_laser_1", "pulse_laser_1", "pulse_laser_1", "no_such_module", "siege_1"});
    EXPECT_EQ(g.flown().fitting, Fit({"pulse_laser_1", "pulse_laser_1", "", "", "", ""}));
    // The unknown module id turns up in neither place: it is dropped, not handed back. The siege
    // module and the leftover laser are real items, so they must not be lost.
    EXPECT_EQ(g.stores.hangar(), (ItemCounts{{"siege_1", 1}, {"pulse_laser_1", 1}}));
}

TEST_F(GameTest, AShipHasANumberOrAName) {
    SpaceGame& g = game();
    OwnedShip& ship = g.flown();
    const struct {
        const char *typed, *label;
    } cases[] = {
        {"  Mule ", "Mule (Settler)"},
        {"{@undock}", "@undock} (Settler)"}, // no picture of a key
        {"0123456789012345678901234567890123456789", "01234567890123456789012345678901 (Settler)"},
        {"   ", "Settler #1"},
    };
    // A typed name is trimmed, loses its opening brace and is cut to 32 characters. Nothing but
    // blanks clears the name given before, and the label falls back to the number.
    for (const auto& c : cases) {
        g.ships.rename(ship.uid, c.typed);
        EXPECT_EQ(Ships::label(ship), c.label);
    }
}

TEST_F(GameTest, AHaulerCarriesParkedShips) {
    SpaceGame& g = game();
    const auto add = [&](const char* hull) { return &g.ships.add(hull); };
    OwnedShip &hauler = *add("ferry_frigate"), &cargo = *add("finch");
    OwnedShip &big = *add("mule"), &carrier = *add("rookery"), &afar = *add("finch");
    carrier.flight.resize(2);
    // Only the second of the two flight entries is taken, so the check has to look beyond the
    // empty first one.
    carrier.flight[1].uid = 77;
    afar.loc = "Calder|Calder Refinery";
    const struct {
        const OwnedShip *ship, *hauler;
        const char* refusal;
    } cases[] = {
        {&cargo, nullptr, "Pick a ship and a hauler"},
        {&cargo, &cargo, "Pick a ship and a hauler"},
        {&cargo, &big, "Sandstone #4 has no ship bays"},
        {&afar, &hauler, "Pebble #6 must be parked in this station's ship hangar (not the ship you fly)"},
        {&g.flown(), &hauler, "Settler #1 must be parked in this station's ship hangar (not the ship you fly)"},
        {&carrier, &hauler, "Unload Marlin #5's flight hangar first"},
        {&big, &hauler, "Coracle #2 only carries frigate-size ships or smaller"},
        {&cargo, &hauler, ""},
    };
    // An empty text means that loading is allowed. Asking changes nothing: cargo is still parked
    // for the loading below.
    for (const auto& c : cases) EXPECT_EQ(g.ships.bay_refusal(c.ship, c.hauler).text, c.refusal);

    // The new Pebbles become #7 and #8, since a braced list is evaluated from left to right; with
    // #3 they fill the three bays.
    for (const int uid : {cargo.uid, add("finch")->uid, add("finch")->uid})
        EXPECT_TRUE(g.ships.load_bay(uid, hauler.uid));
    EXPECT_EQ(last_message(), "Pebble #8 loaded into Coracle #2's ship bays (3/3)");
    EXPECT_FALSE(g.ships.load_bay(add("finch")->uid, hauler.uid));
    EXPECT_EQ(last_message(), "Coracle #2's 3 ship bays are full");
    EXPECT_EQ(g.ships.where(cargo), "in the ship bay of Coracle #2");
    // A hauler with ships aboard can't itself be carried, which keeps loaded bays from nesting.
    EXPECT_EQ(g.ships.bay_refusal(&hauler, add("ferry_capital")).text, "Unload Coracle #2's own ship bays first");
    g.ships.sell(hauler.uid);
    EXPECT_EQ(last_message(), "Unload Coracle #2's ship bays before selling it");

    // They travel with it, and are lost with it.
    g.ships.board(hauler.uid);
    undock();
    EXPECT_FALSE(g.ships.unload_bay(cargo.uid));
    EXPECT_EQ(last_message(), "Dock the hauler carrying Pebble #3 to unload it");
    g.star_system.enter("Calder");
    dock();
    EXPECT_TRUE(g.ships.unload_bay(cargo.uid));
    EXPECT_EQ(cargo.loc, g.pilot.here());
    // #3 was unloaded at Calder, so it outlives the hauler; #8 was still in a bay and goes with
    // it.
    g.ships.lose(hauler.uid);
    EXPECT_FALSE(g.ships.find(8));
    EXPECT_TRUE(g.ships.find(3));
}

TEST_F(GameTest, ASoldShipLeavesEverythingThatWasInIt) {
    SpaceGame& g = game();
    g.stores.hangars.clear();
    OwnedShip& carrier = g.ships.add("rookery", {"miner_1", ""});
    carrier.cargo_ore = {{"Ferrite", 3}};
    carrier.drones = {{"drone_light_1", 2}};
    carrier.flight.resize(3);
    carrier.flight[1] = {.uid = 50, .type = "finch", .name = "Kid"};
    const int uid = carrier.uid;
    g.ships.weapon_groups[uid][0] = {1, "miner_1"};

    g.ships.sell(g.pilot.ship);
    EXPECT_TRUE(g.ships.find(g.pilot.ship)) << "not the one being flown";
    // Swaps in a structure of the player's own as the docking place and keeps the real station, so
    // the same sale can be tried at both. The refused attempt must leave the ship whole for the
    // sale that follows.
    const Ref<SpaceObject> station = std::exchange(g.travel.docked_at, own_structure(g, "outpost"));
    g.ships.sell(uid);
    EXPECT_TRUE(g.ships.find(uid)) << "nobody buys at the player's own";
    g.travel.docked_at = station;
    g.ships.sell(uid);
    EXPECT_EQ(last_message(), "Sold Marlin #2 for 13,000,000 CR. Its modules and drones were moved to your hangar.");
    // The price of 13,000,000 comes on top of the 5,000 already in the account.
    EXPECT_EQ(g.account.credits, 13005000);
    // Hold, drones and fitted modules merge into one hangar, which was emptied at the start so
    // that the comparison can be exact.
    EXPECT_EQ(g.stores.hangar(), (ItemCounts{{"Ferrite", 3}, {"drone_light_1", 2}, {"miner_1", 1}}));
    EXPECT_FALSE(g.ships.find(uid) || g.ships.weapon_groups.contains(uid));
    // The ship in the flight hangar isn't sold with its carrier: it becomes a record of its own
    // under the same uid and name, parked where the sale took place.
    ASSERT_TRUE(g.ships.find(50));
    EXPECT_EQ(g.ships.find(50)->name, "Kid");
    EXPECT_EQ(g.ships.find(50)->loc, HUB);
}

TEST_F(GameTest, ThePilotMayStepOutOfTheShip) {
    SpaceGame& g = game();
    g.ships.leave();
    EXPECT_FALSE(g.ships.aboard);
    EXPECT_EQ(last_message(), "You step out of your Settler #1 onto the dock.");
    // Stepping out leaves pilot.ship as it was, so the same uid leads back aboard.
    g.ships.board(g.pilot.ship);
    EXPECT_TRUE(g.ships.aboard);
}

} // namespace kt
