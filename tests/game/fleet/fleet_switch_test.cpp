/*
 * Checks the change from one flown pilot to another. A switch exchanges who is flown, while
 * positions, ships, cargo and docked states stay with their pilots. The first two tests go over to
 * another pilot and back and compare both sides; the last one checks the refusals, which leave the
 * flown pilot as they were.
 */
#include "game/pilot.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, TheOneLeftHangsWhereTheyWereAndTheOneTakenOverIsWhereTheyWere) {
    Pilot& other = join("Mira");
    // The player's own order counts once someone else is flown: with HOLD, the ship left behind
    // must not start to follow.
    game().pilot.mode = FleetMode::HOLD;
    undock();
    run_for(3);
    game().flown().cargo_ore["Ferrite"] = 11;
    const Vec3 mine = ship().position(), theirs = flying(other).position();
    flying(other).shield = 0.3 * flying(other).max_shield;
    const std::string me = game().pilot.who.name;
    const int id = other.id, my_ship = game().pilot.ship;

    fleet().switch_to(id);
    EXPECT_EQ(ship().position(), theirs);
    EXPECT_NEAR(ship().shield, 0.3 * ship().max_shield, 0.01);
    EXPECT_EQ(game().pilot.who.name, "Mira");
    EXPECT_TRUE(game().flown().cargo_ore.empty());
    const Pilot& left = *fleet().find(1);
    EXPECT_EQ(flying(left).position(), mine);
    EXPECT_EQ(flying(left).velocity, Vec3(0));
    EXPECT_EQ(left.who.name, me);
    EXPECT_EQ(left.ship, my_ship);
    EXPECT_EQ(ship_of(left).cargo_ore.get("Ferrite"), 11);
    run_for(3);
    EXPECT_LT(distance(flying(left).position(), mine), 1) << "ordered to stay when not flown";

    // Takes the place in the roster, not the id: 1 is Mira and 0 is the first pilot, whose id is
    // 1.
    fleet().switch_index(1);
    EXPECT_EQ(last_message(), "You are already flying as Mira");
    fleet().switch_index(0);
    EXPECT_EQ(game().pilot.who.name, me);
    EXPECT_EQ(game().flown().cargo_ore.get("Ferrite"), 11);
    EXPECT_EQ(game().pilot.ship, my_ship);
}

TEST_F(FleetTest, ASwitchIsNoDocking) {
    Pilot &docked = join("Docked"), &follows = join("Follows");
    // HOLD keeps this pilot in the station when the player undocks, while the other one comes
    // along.
    fleet().set_mode(docked.id, FleetMode::HOLD);
    undock();
    const int id = docked.id;
    ship_of(docked).cargo_items["slug_iron"] = 50;
    switch_to(id);
    EXPECT_TRUE(game().is_docked());
    EXPECT_FALSE(follows.docked);
    EXPECT_FALSE(fleet().find(1)->docked);
    switch_to(1);
    EXPECT_FALSE(game().is_docked());
    EXPECT_TRUE(fleet().find(id)->docked);
    EXPECT_EQ(ship_of(*fleet().find(id)).cargo_items.get("slug_iron"), 50) << "no item moves";
}

TEST_F(FleetTest, NobodySwitchesInWarp) {
    Pilot& other = join("Mira");
    undock();
    ship().nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots while you're in warp");
    ship().nav = Nav::STOP;
    flying(other).nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Mira is in warp - switch when they land");
    // The claim lasts to the end of the test. Mira is still marked as warping, so the message also
    // shows that a busy game is checked before her warp.
    const SpaceGame::BusyClaim busy(game());
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots right now");
    EXPECT_EQ(game().pilot.id, 1);
}

} // namespace kt
