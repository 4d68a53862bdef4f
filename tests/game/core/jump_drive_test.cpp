/*
 * Checks which hulls can jump between systems, what a jump costs and what prevents or ends it. A
 * jump starts with a spool of 10 s; when that ends, the fuel is burnt, the cooldown begins and the
 * game is busy until the ship arrives. The tests drive this with start() and the passing of
 * frames, and read the outcome from the messages, the cargo and the pilot's system.
 */
#include "game/core/jump_drive.h"

#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "tests/game/game_test.h"

namespace kt {

TEST(JumpDrive, HullsDifferInReachAndThirst) {
    const struct {
        const char* cls;
        double range;
        long long fuel; // for 1 light-year
    } cases[] = {
        {"Jump Freighter", 22, 60}, {"Supercarrier", 12, 150},    {"Siege Dreadnought", 13, 100},
        {"Freighter", 10, 120},     {"Mining Capital", 10, 120},  {"Capital Ferry", 10, 120},
        {"Fleet Carrier", 15, 90},  {"Industrial Capital", 0, 0}, {"Frigate", 0, 0},
    };
    // The first hull of each class stands for the class. A range of 0 means that it has no drive,
    // and then the list of systems in reach must be empty.
    for (const auto& c : cases) {
        const auto hull = std::ranges::find_if(GameData::SHIPS, [&](const HullDef& row) { return row.cls == c.cls; });
        ASSERT_NE(hull, GameData::SHIPS.end()) << c.cls;
        EXPECT_EQ(JumpDrive::range_ly(*hull), c.range) << c.cls;
        EXPECT_EQ(JumpDrive::fuel_for(*hull, 1), c.fuel) << c.cls;
        EXPECT_EQ(JumpDrive::in_range(*hull, "Halcyon").empty(), c.range == 0) << c.cls;
    }
    EXPECT_FALSE(JumpDrive::can_jump("no_hull"));
    for (const HullDef& hull : GameData::SHIPS) EXPECT_FALSE(hull.npc && JumpDrive::can_jump(hull)) << hull.id;
}

// A jump freighter in space, with fuel for more than one jump.
class JumpTest : public GameTest {
protected:
    // The fuel is loaded after the change of ship, because cargo belongs to the ship that is
    // flown. The messages of the preparation are dropped so that tests see only those of the
    // drive.
    JumpTest() {
        undock();
        fly("mammoth");
        game().flown().cargo_items = {{"jump_fuel", 400}};
        forget_messages();
    }
    JumpDrive& drive() { return *game().jump; }
    // The effect needs a real ship as its origin, since the refusal names who disrupts.
    void disrupt() {
        ship().apply_ewar(EwarEffect::POINT, SourceKey("pirate"), 5, 100,
                          &game().pirates.add_guard(*game().star_system.belts[0]));
    }
};

TEST_F(JumpTest, AJumpSpoolsBurnsAndCoolsDown) {
    drive().start("Lyre");
    EXPECT_EQ(last_message(), "Jump drive spooling up: Lyre in 10s (2.6 ly, 159 isotopes)");
    // The wait ends when the jump begins and not when it arrives: by then 159 of 400 isotopes are
    // gone, which leaves 241. The cost follows the exact distance, as 2.6 ly at 60 each would be
    // only 156.
    ASSERT_TRUE(run_until([&] { return game().busy(); }, 11));
    EXPECT_THAT(messages(),
                testing::ElementsAre(StartsWith("Jump drive spooling"), "Jumping in 5...", "Jumping in 3...",
                                     "Jumping in 2...", "Jumping in 1...", "Jump drive engaged: Lyre..."));
    EXPECT_EQ(game().flown().cargo_items.get("jump_fuel"), 241);
    EXPECT_NEAR(drive().cooldown, 56.45, 0.1);
    ASSERT_TRUE(run_until([&] { return !game().busy(); }, 5));
    EXPECT_EQ(game().pilot.system, "Lyre");
    const SpaceObject& planet = nearest("planet");
    EXPECT_NEAR(distance(ship().position(), planet.position()), planet.radius + 15000, 1);

    const double left = drive().cooldown;
    // The rest is rounded up, so the message doesn't speak of 0 s while the drive still cools.
    EXPECT_EQ(drive().refusal("Halcyon").text, strf("Cooling down for %ds more", std::ceil(left)));
    restart();
    EXPECT_NEAR(drive().cooldown, left, 0.2) << "it stands still while the game is closed";
}

TEST_F(JumpTest, ItSaysWhyItWillNotJump) {
    SpaceGame& g = game();
    // The changes pile up, since nothing is reset between the cases. Their order therefore also
    // checks which reason is told first: the cooldown is named although the fuel is still one
    // short.
    const struct {
        std::function<void()> change;
        const char *system, *told;
    } cases[] = {
        {[] {}, "Halcyon", "You are already in Halcyon"},
        {[] {}, "Argard", "Argard is 103.5 ly away; your range is 22.0 ly"},
        {[] {}, "Nowhere", "Nowhere is inf ly away; your range is 22.0 ly"},
        {[&] {
             // One less than the 159 that a jump to Lyre costs.
             g.flown().cargo_items = {{"jump_fuel", 158}};
         },
         "Lyre", "Need 159 Jump Fuel Isotopes in cargo (you have 158)"},
        {[&] { drive().cooldown = 0.2; }, "Lyre", "Cooling down for 1s more"},
        {[&] { disrupt(); }, "Lyre", "Disrupted by "},
        {[&] { ship().nav = Nav::WARPING; }, "Lyre", "Can't jump while in warp"},
        {[&] {
             fly("leviathan", {"siege_1"});
             g.flown().cargo_items["siege_fuel"] = 10;
             // The frame lets siege mode begin before the jump is tried.
             g.ship_orders.toggle_siege(), step();
         },
         "Lyre", "Siege mode: locked in place for "},
        {[&] { dock(); }, "Lyre", "Undock first"},
        {[&] { fly("wren"); }, "Lyre", "Only capital ships have one"},
    };
    for (const auto& c : cases) {
        c.change();
        drive().start(c.system);
        EXPECT_THAT(last_message(), StartsWith(strf("Jump drive: %s", c.told)));
        EXPECT_FALSE(drive().spooling());
    }
}

TEST_F(JumpTest, TheSpoolEndsWhenTheShipIsNoLongerFree) {
    SpaceGame& g = game();
    // Docking comes last, because a docked ship could not start the spool of another round.
    const struct {
        std::function<void()> change;
        const char* told;
    } cases[] = {
        {[&] { drive().cancel(); }, "Jump cancelled"},
        {[&] { disrupt(); }, "Jump cancelled: warp scrambled"},
        {[&] {
             g.flown().cargo_items = {{"jump_fuel", 100}};
         },
         "Jump failed: not enough Jump Fuel Isotopes"},
        {[&] { fly("mammoth"); }, "Jump cancelled: ship changed"}, // another one of the same hull
        {[&] { dock(); }, "Jump cancelled: you warped or docked"},
    };
    for (const auto& c : cases) {
        // An earlier round may have left too little fuel, a disruption or another ship, and each
        // of these would spoil the next start.
        g.flown().cargo_items = {{"jump_fuel", 400}};
        ship().ewar.clear();
        drive().start("Lyre");
        ASSERT_TRUE(drive().spooling()) << c.told;
        step();
        c.change();
        // 11 s are longer than the whole spool, so a jump that wasn't stopped would go through and
        // show up below.
        run_until([&] { return !drive().spooling(); }, 11);
        EXPECT_TRUE(was_told(c.told)) << c.told;
        // A jump that doesn't take place costs no cooldown and leaves no destination behind.
        EXPECT_EQ(drive().cooldown, 0);
        EXPECT_EQ(drive().dest, "");
    }
    EXPECT_EQ(g.pilot.system, "Halcyon");
}

} // namespace kt
