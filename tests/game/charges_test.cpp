/*
 * Checks which charge a weapon takes from the ship's hold, and what becomes of charges in hold and
 * hangar when the pilot restarts, docks and undocks. The hints about missing charges are compared
 * word for word.
 */
#include "game/charges.h"

#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/stores.h"
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, WeaponsTakeTheChosenChargeWhileItLasts) {
    SpaceGame& g = game();
    g.flown().cargo_items = {{"slug_tungsten", 1}, {"slug_iron", 5}};
    g.stores.hangar()["slug_sabot"] = 5;
    const auto next = [&] { return std::string(g.charges.next(WeaponType::RAIL)->id); };
    EXPECT_EQ(next(), "slug_iron") << "first in the catalogue";
    g.charges.load("slug_tungsten");
    EXPECT_EQ(last_message(), "Tungsten Slug loaded");
    EXPECT_EQ(g.charges.take(WeaponType::RAIL)->id, "slug_tungsten");
    EXPECT_EQ(next(), "slug_iron");
    // Just the iron in the hold counts; the five sabots in the hangar don't.
    EXPECT_EQ(g.charges.left(WeaponType::RAIL), 5);
    g.flown().cargo_items["slug_tungsten"] = 1;
    EXPECT_EQ(next(), "slug_tungsten") << "the choice is remembered";
    EXPECT_FALSE(g.charges.next(WeaponType::BOMB));
}

TEST_F(GameTest, ChargesInTheHoldStayThereUntilTheShipDocksAnew) {
    fly("wren", {"rail_1"});
    game().stores.hangar()["slug_iron"] = 730;
    game().stores.move(Store::HANGAR, Store::HOLD, "slug_iron", 729);
    restart();
    EXPECT_EQ(game().stores.count(Store::HOLD, "slug_iron"), 729);
    undock();
    EXPECT_FALSE(was_told("No charges aboard"));

    // Docking puts the 729 back with the one left in the hangar, so the hold is empty at the next
    // undocking.
    dock();
    undock();
    const std::string there = "Your hangar at Meridian Trade Hub has 730x Iron Slug.";
    EXPECT_EQ(last_message(), "No charges aboard for your Rail Driver I. " + there);
    Ship& pirate = game().pirates.add("fb_skiff");
    pirate.set_position(ship().position() + Vec3(100, 0, 0));
    // The target is set directly, without the time that a lock would take.
    ship().locked.emplace_back(&pirate);
    ship().active_target = &pirate;
    game().ship_orders.toggle_module(0);
    EXPECT_EQ(last_message(), "No rail ammo in your cargo hold. " + there);
    // With none in the hangar either, the hint turns to the market.
    game().stores.hangar().erase("slug_iron");
    game().ship_orders.toggle_module(0);
    EXPECT_EQ(last_message(), "No rail ammo in your cargo hold. Buy rail slugs at a station market.");
}

} // namespace kt
