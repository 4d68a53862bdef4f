#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, TheOneLeftHangsWhereTheyWereAndTheOneTakenOverIsWhereTheyWere) {
    AltRecord& other = join("Mira");
    fleet().active_mode = FleetMode::HOLD;
    undock();
    run_for(3);
    game().cargo_ore["Ferrite"] = 11;
    const Vec3 mine = ship().position(), theirs = flying(other).position();
    flying(other).shield = 0.3 * flying(other).max_shield;
    const std::string me = game().pilot.name;
    const int id = other.id, my_ship = game().active_ship;

    fleet().switch_to(id);
    EXPECT_EQ(ship().position(), theirs);
    EXPECT_NEAR(ship().shield, 0.3 * ship().max_shield, 0.01);
    EXPECT_EQ(game().pilot.name, "Mira");
    EXPECT_TRUE(game().cargo_ore.empty());
    const AltRecord& left = *fleet().find(1);
    EXPECT_EQ(flying(left).position(), mine);
    EXPECT_EQ(flying(left).velocity, Vec3(0));
    EXPECT_EQ(left.pilot.name, me);
    EXPECT_EQ(left.ship, my_ship);
    EXPECT_EQ(left.cargo_ore.get("Ferrite"), 11);
    run_for(3);
    EXPECT_LT(distance(flying(left).position(), mine), 1) << "ordered to stay when not flown";

    fleet().switch_index(1);
    EXPECT_EQ(last_message(), "You are already flying as Mira");
    fleet().switch_index(0);
    EXPECT_EQ(game().pilot.name, me);
    EXPECT_EQ(game().cargo_ore.get("Ferrite"), 11);
    EXPECT_EQ(game().active_ship, my_ship);
}

TEST_F(FleetTest, ASwitchIsNoDocking) {
    AltRecord &docked = join("Docked"), &follows = join("Follows");
    fleet().set_mode(docked.id, FleetMode::HOLD);
    undock();
    const int id = docked.id;
    docked.cargo_items["slug_iron"] = 50;
    switch_to(id);
    EXPECT_TRUE(game().docked);
    EXPECT_FALSE(follows.docked);
    EXPECT_FALSE(fleet().find(1)->docked);
    switch_to(1);
    EXPECT_FALSE(game().docked);
    EXPECT_TRUE(fleet().find(id)->docked);
    EXPECT_EQ(fleet().find(id)->cargo_items.get("slug_iron"), 50) << "no item moves";
}

TEST_F(FleetTest, NobodySwitchesInWarp) {
    AltRecord& other = join("Mira");
    undock();
    ship().nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots while you're in warp");
    ship().nav = Nav::STOP;
    flying(other).nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Mira is in warp - switch when they land");
    const SpaceGame::BusyClaim busy(game());
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots right now");
    EXPECT_EQ(fleet().active_id, 1);
}

} // namespace kt
