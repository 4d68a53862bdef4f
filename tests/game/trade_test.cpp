/*
 * Drives the station's trade commands and checks where goods end up, what they cost and what the
 * player is told. Purchases and sales go through g.trade, which changes the account, the ship's
 * hold and the hangar together, so the tests compare all of these with the last message and the
 * journal. A new game starts with 5,000 credits, on which several of the sums rest. Which station
 * or structure the pilot is docked at decides whether there is a market and what ore brings.
 */
#include "game/account.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "tests/game/game_test.h"
#include "tests/game/own_structure.h"

namespace kt {

TEST_F(GameTest, BoughtGoodsArriveWhereTheyFit) {
    SpaceGame& g = game();
    g.account.credits = 10000000;
    g.trade.buy_module("miner_1");
    EXPECT_EQ(last_message(), "Purchased Mining Beam I - it's in your hangar (Fitting window)");
    // Two, because a new pilot already has one in the hangar.
    EXPECT_EQ(g.stores.count(Store::HANGAR, "miner_1"), 2);

    g.flown().cargo_items["pulse_laser_1"] = 79;
    g.flown().cargo_ore["Ferrite"] = 10; // 4 m3 are left
    // 400 slugs fill the 4 m3 that are left, at 0.01 m3 each, and the other 600 of the 1,000 go to
    // the hangar.
    g.trade.buy_ammo("slug_iron");
    EXPECT_EQ(last_message(), "Purchased 1,000 x Iron Slug - in your cargo hold and hangar");
    EXPECT_EQ(g.stores.count(Store::HOLD, "slug_iron"), 400);
    EXPECT_EQ(g.stores.count(Store::HANGAR, "slug_iron"), 600);

    g.trade.buy_drone("drone_light_1", 3, true);
    EXPECT_EQ(last_message(), "Purchased 3 x Light Scout Drone I - 2 in the drone bay, the rest in your hangar");
    g.trade.buy_kit("outpost_kit");
    EXPECT_EQ(last_message(), "An Outpost Anchoring Kit needs 1,000 m3 of free cargo. Fly a hauler.");
    // Module, ammo and drones are paid for. The refused kit costs nothing and writes nothing to
    // the journal, whose last entry is still the drones.
    EXPECT_EQ(g.account.credits, 10000000 - 1500 - 10000 - 9000);
    EXPECT_EQ(g.account.journal.back().what, "Bought 3 x Light Scout Drone I");
}

TEST_F(GameTest, AHullNeedsItsLicenceAndThenItsPrice) {
    SpaceGame& g = game();
    // The 5,000 credits at the start wouldn't pay for a finch either, so this shows that the
    // licence is asked for before the price.
    g.trade.buy_ship("mule");
    EXPECT_EQ(last_message(),
              "Locked: the Sandstone needs the Prospector Line Cruiser license (Ship tree: buy it, or earn "
              "it flying that line)");
    g.trade.buy_ship("finch");
    EXPECT_EQ(last_message(), "Not enough credits");
    // Exactly two hulls at 8,000. The first is boarded at once; the second is bought with false
    // and stays in the hangar, so the pilot remains in ship 2.
    g.account.credits = 16000;
    g.trade.buy_ship("finch");
    EXPECT_EQ(last_message(), "You board your Pebble #2.");
    g.trade.buy_ship("finch", false);
    EXPECT_EQ(last_message(), "Purchased Pebble #3 - it's in your ship hangar (Shipyard window)");
    EXPECT_EQ(g.pilot.ship, 2);
    EXPECT_EQ(g.account.credits, 0);
}

TEST_F(GameTest, AKitIsBoughtIntoTheHoldAndSoldFromThere) {
    SpaceGame& g = game();
    // The kit goes nowhere but into the hold and needs 1,000 m3 there, so a ship with that much
    // room is flown.
    fly("ox");
    g.account.credits = GameData::KITS["outpost_kit"].price;
    g.trade.buy_kit("outpost_kit");
    EXPECT_EQ(g.account.credits, 0);
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"outpost_kit", 1}}));
    // The second sale finds no kit and must pay nothing. The entry has to vanish as well, since a
    // count of 0 left behind would keep cargo_items from being empty.
    for (int i = 0; i < 2; ++i) g.trade.sell_kit("outpost_kit");
    EXPECT_EQ(g.account.credits, GameData::sell_price("outpost_kit")) << "once";
    EXPECT_TRUE(g.flown().cargo_items.empty());
}

TEST_F(GameTest, NothingIsBoughtInNegativeOrEndlessAmounts) {
    SpaceGame& g = game();
    // The largest count would overflow once multiplied by a price, so it has to be turned down
    // before any sum is made with it.
    for (const long long count : {0ll, -5ll, std::numeric_limits<long long>::max()})
        g.trade.buy_ammo("slug_iron", count);
    g.trade.buy_module("no_such_module");
    EXPECT_EQ(g.account.credits, 5000);
    EXPECT_TRUE(g.flown().cargo_items.empty());
}

TEST_F(GameTest, StationsBuyOreAndPayLessForTheNext) {
    SpaceGame& g = game();
    g.flown().cargo_ore = {{"Ferrite", 1001}, {"Cobaltine", 10}};
    g.trade.sell_all_ore();
    // 1001 x 1.5 is 1501.5, cut to 1501, and the Cobaltine adds 40. The whole lot is paid at the
    // price before the sale; only afterwards does the price drop.
    EXPECT_EQ(g.account.credits, 5000 + 1501 + 40);
    EXPECT_LT(g.trade.ore_price("Ferrite"), 1.5);
    g.trade.sell_all_ore();
    EXPECT_EQ(last_message(), "No ore to sell");
}

TEST_F(GameTest, OnesOwnStructureBuysOreOrNothing) {
    SpaceGame& g = game();
    g.flown().cargo_ore = {{"Ferrite", 1001}, {"Cobaltine", 10}};
    g.account.credits = 0;
    g.travel.docked_at = own_structure(g, "citadel");
    g.trade.sell_all_ore();
    // 1501.5 x 0.9 is 1351.35, cut to 1351, and 40 x 0.9 is 36.
    EXPECT_EQ(g.account.credits, 1351 + 36) << "nine tenths, each ore cut to whole credits";
    g.trade.buy_module("miner_1");
    EXPECT_EQ(last_message(), "There is no market at your structure. Trade at an NPC station.");
    g.travel.docked_at = own_structure(g, "outpost");
    // The plus turns each lambda into a plain function pointer. Without it the two would have
    // different types and couldn't share one list.
    for (const auto& sell : {+[](SpaceGame& g) { g.trade.sell_all_ore(); },
                             +[](SpaceGame& g) { g.trade.sell_stack(Store::HOLD, "Ferrite", 1); }}) {
        // Both commands answer with the same text, so the first answer mustn't stand in for the
        // second. The hold is already empty here, which shows that the buyer is checked before the
        // ore.
        forget_messages();
        sell(g);
        EXPECT_EQ(last_message(), "This structure has no ore buyer");
    }
}

TEST_F(GameTest, ASaleIsRoundedDownOnce) {
    const SpaceGame& g = game();
    // 3 x 1.5 is 4.5, cut to 4. Rounding each unit down first would give only 3. A value too large
    // for the type stops at its maximum instead of wrapping round.
    EXPECT_EQ(g.trade.sale_value("Ferrite", 3), 4);
    EXPECT_EQ(g.trade.sale_value("cap_charge", 3), 36);
    EXPECT_EQ(g.trade.sale_value("hive_heart", 1ll << 60), std::numeric_limits<long long>::max());
}

TEST_F(GameTest, OneSaleHasOneMessageHoweverManyStacksAreSold) {
    SpaceGame& g = game();
    g.flown().cargo_ore["Ferrite"] = 10;
    g.trade.sell_stack(Store::HOLD, "Ferrite", 99);
    EXPECT_EQ(last_message(), "Sold 10 x Ferrite for 15 CR");
    EXPECT_EQ(g.account.journal.back().what, "Sold 10 x Ferrite");
    g.stores.hangar()["miner_1"] = 3;
    g.trade.sell_item("miner_1");
    EXPECT_EQ(g.stores.hangar().get("miner_1"), 2);
    forget_messages();
    Stacks stacks;
    // Copied out before selling, because the sale removes entries from the very hangar this loop
    // walks through.
    for (const auto& [id, count] : g.stores.hangar()) stacks.push_back({id, count});
    const long long before = g.account.credits;
    g.trade.sell_stacks(Store::HANGAR, stacks);
    EXPECT_TRUE(g.stores.hangar().empty());
    EXPECT_THAT(messages(), testing::ElementsAre(strf("Sold %d stacks for %s CR", stacks.size(),
                                                      thousands(g.account.credits - before))));
}

TEST_F(GameTest, ARepairCostsWhatIsMissing) {
    SpaceGame& g = game();
    // A missing shield alone is no reason for a repair. Once armor or hull is damaged, the shield
    // is filled along with them: the 25.5 points missing there cost 51 CR, and 5,000 - 51 leaves
    // 4,949.
    g.player->shield = 1;
    g.trade.repair();
    EXPECT_EQ(g.player->shield, 1) << "nothing to pay for";
    g.player->armor -= 20;
    g.player->hull -= 5.5;
    g.trade.repair();
    EXPECT_EQ(last_message(), "Ship repaired for 51 CR");
    EXPECT_EQ(g.account.credits, 4949);
    EXPECT_EQ(g.player->shield, g.player->max_shield);
}

} // namespace kt
