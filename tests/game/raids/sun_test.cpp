/*
 * Tests the shadow geometry on bare objects, then the citadel fight built on it: moons wake, are
 * destroyed, and their wrecks shelter ships from the discharge that follows. The fixture first
 * wins its way to this fight, and its helpers move it on by skipping: once moons are awake, one
 * more skip turns them into wrecks and starts the charge. Tests that need a wreck must go through
 * that order, as they take the front of the wreck list. The later ones set the player alone near a
 * wreck and check where an approach order takes the ship.
 */
#include "game/raids/sun.h"

#include "engine/ui/label.h"
#include "tests/game/raids/siege_test.h"

namespace kt {
namespace {

TEST(Shadow, ReachesFromTheWreckAwayFromTheLight) {
    const Vec3 light(0);
    SpaceObject wreck("Wreck", ObjectKind::PLANET, 100), ship("Ship", ObjectKind::SHIP, 20);
    wreck.set_position({0, 0, 2000});
    // The shadow widens like a cone and the whole hull must fit in it. At 2500 from the light, a
    // wreck of radius 100 at 2000 casts 100 * 2500 / 2000 = 125, less 20 for the ship leaves 105:
    // 104 is safe and 106 is not. It begins level with the wreck's centre, so 1999 is still
    // exposed.
    const struct {
        Vec3 place;
        bool safe;
    } cases[] = {
        {{0, 0, 1999}, false},   {{0, 0, 2000}, true},     {{0, 0, 30000}, true},  {{104, 0, 2500}, true},
        {{106, 0, 2500}, false}, {{0, -106, 2500}, false}, {{0, 0, -2500}, false},
    };
    for (const auto& c : cases) {
        ship.set_position(c.place);
        EXPECT_EQ(Sun::shadowed(light, wreck, ship), c.safe) << c.place.x << " " << c.place.z;
    }
    for (int index = 0; index < 12; ++index) {
        ship.set_position(Sun::shelter(light, wreck, index));
        EXPECT_TRUE(Sun::shadowed(light, wreck, ship)) << index;
    }
}

class SunTest : public SiegeTest {
protected:
    SunTest() { reach("sun"); }
    Sun& sun() { return fight<Sun>(); }
    // An entry counts only while it has a boss, so the list is empty before a wave wakes and again
    // after it is destroyed. That lets wake_moons() be called once more to reach the next wave,
    // and makes it do nothing while moons are awake.
    std::vector<RaidBoss*> moons() {
        std::vector<RaidBoss*> awake;
        for (const BastionEntry& moon : raids().arena_data.planets)
            if (moon.boss) awake.push_back(moon.boss);
        return awake;
    }
    void wake_moons() {
        while (moons().empty()) sun().dev_skip(), step();
    }
    // The moons are destroyed, and the citadel charges. Returns the first wreck.
    SpaceObject& begin_discharge() {
        wake_moons();
        sun().dev_skip();
        step();
        return *sun().wrecks().front();
    }
    // The player flies alone, between the wreck and the citadel.
    void leave_group_before(const SpaceObject& wreck) {
        // This is the lit side, 300 beyond the wreck's surface, so the ship starts exposed and has
        // to get past the wreck to be sheltered.
        leave_group_for(wreck.position() + normalized(sun().spot - wreck.position()) * (wreck.radius + 300));
    }
    // A failed ASSERT leaves only this helper, and the calling test goes on. In the second wait
    // the fight is checked first, because sun() can't be asked once the fight is gone.
    void discharge() {
        ASSERT_TRUE(run_until([&] { return sun().discharging(); }, 80));
        ASSERT_TRUE(run_until([&] { return !raids().fight || !sun().discharging(); }, 36));
    }
};

TEST_F(SunTest, AGroupThatFollowsTheCallsWins) {
    EXPECT_TRUE(win()) << last_message();
    EXPECT_EQ(raids().state, RaidState::WON);
    EXPECT_FALSE(was_told("ENRAGED"));
}

TEST_F(SunTest, MoonsThatNobodyHoldsLeaveNoShelter) {
    wake_moons();
    EXPECT_THAT(phase(), StartsWith("Fortress moons online: 3. Tank each from its far side.  You: team "));
    const double beaten = sun().main->hp_frac();
    const auto put_moons = [&](const Vec3& at) {
        for (RaidBoss* moon : moons()) moon->set_position(sun().spot + at);
    };
    put_moons({20000, 0, 0}); // further away than anybody gets in time
    // The reeling starts about 50 s after the moons wake: 49 s is too early, 51 s is enough.
    run_for(49);
    EXPECT_FALSE(was_told("Bastion I is being reeled in!"));
    run_for(2);
    EXPECT_TRUE(was_told("Bastion I is being reeled in! Nobody holds it: the citadel's tractor drags it home."));
    EXPECT_THAT(bars(), testing::ElementsAre("The Sunforge, Syndicate Citadel", "Bastion I  REELED IN",
                                             "Bastion III  REELED IN", "Bastion V  REELED IN"));
    // Set down close to the citadel, the moons arrive within the next 2 s instead of being dragged
    // the whole way.
    put_moons({600, 0, 0});
    run_for(2);
    EXPECT_TRUE(was_told("Bastion I was reeled in: The Sunforge strips it for repairs and overcharges its guns 25% "
                         "(x3). No wreck is left."));
    EXPECT_LE(sun().main->hp_frac(), beaten) << "what was won stays won";
    EXPECT_TRUE(was_told("STELLAR DISCHARGE: No bastion wrecks left. Nothing will survive this."));
    run_for(35);
    EXPECT_TRUE(was_told("Raid failed: your ship was destroyed."));
}

TEST_F(SunTest, ThePhaseNamesTheTeamThatTheGroupsListShows) {
    wake_moons();
    // Each round ends by killing a moon, which can change how many teams are needed. The step at
    // the top lets the fight take that in before the phase text is compared with team_of().
    for (; !moons().empty(); kill(*moons().front())) {
        step();
        const int listed = raids().team_of(ship(), sun().teams_needed());
        EXPECT_THAT(phase(), HasSubstr(strf("You: team %d, ", listed))) << moons().size();
    }
}

TEST_F(SunTest, MoonsThatAreCloseShareTheirShields) {
    wake_moons();
    RaidBoss &one = *moons()[0], &other = *moons()[1], &third = *moons()[2];
    third.set_position(one.position() + Vec3(0, 9000, 0));
    // The gap counts from surface to surface, so both radii are added to it. The link ends between
    // 1190 and 1210: a linked moon takes a quarter of its usual 0.75, which is 0.1875. The third
    // moon stands far off to keep it out of the pair.
    for (const auto& [apart, loss] : {std::pair(1190.0, 0.25 * 0.75), {1210.0, 0.75}}) {
        other.set_position(one.position() + Vec3(0, one.radius + other.radius + apart, 0));
        step();
        EXPECT_NEAR(taken(one), loss, 0.001);
    }
    EXPECT_TRUE(was_told("LINKED GRID"));
}

// The first wave leaves 3 wrecks and the second adds 2, making 5. The first three have then served
// in discharges one to three and vanish after the third, which leaves 2. Those two serve in
// discharges two to four, which leaves 0.
TEST_F(SunTest, EachWreckSheltersFromThreeDischarges) {
    for (Ship* ship : raids().members()) ship->invulnerable = true;
    for (const int wrecks : {3, 5}) {
        wake_moons();
        sun().dev_skip();
        EXPECT_EQ(sun().wrecks().size(), wrecks);
        EXPECT_TRUE(sun().main->is_immune());
        discharge();
        EXPECT_EQ(sun().wrecks().size(), wrecks);
        EXPECT_FALSE(sun().main->is_immune()) << "its shield goes down with the discharge";
    }
    // Keeps the citadel alive through the last two discharges, which the group's fire could
    // otherwise cut short.
    sun().main->invulnerable = true;
    EXPECT_THAT(phase(), StartsWith("MELTDOWN"));
    for (const int wrecks : {2, 0}) {
        discharge();
        EXPECT_EQ(sun().wrecks().size(), wrecks);
    }
}

TEST_F(SunTest, WhoIsFurtherOutThanAWreckOnlyFliesSidewaysIntoItsShadow) {
    const SpaceObject& wreck = begin_discharge();
    const Vec3 out = normalized(wreck.position() - sun().spot);
    // The ship is 1500 further out than the wreck and 300 off the axis. A post less than 400 away
    // means a short move sideways, not a flight back to the wreck.
    ship().set_position(wreck.position() + 1500.0 * out + 300.0 * UP);
    const auto place = sun().post_for(ship(), 0).pos;
    ASSERT_TRUE(place);
    EXPECT_LT(distance(*place, ship().position()), 400);
    ship().set_position(*place);
    EXPECT_TRUE(sun().sheltered(ship()));
}

TEST_F(SunTest, WhoApproachesAWreckBeforeADischargeHidesBehindTheNearest) {
    // In the first round the discharge is already charging and the order names the last wreck, yet
    // the ship must hide behind the near one. In the second the order names the near wreck while
    // moons are still awake, and the discharge begins only after the ship is on its way.
    for (const bool foresees_it : {false, true}) {
        wake_moons();
        if (!foresees_it) sun().dev_skip(), step();
        SpaceObject& wreck = *sun().wrecks().front();
        leave_group_before(wreck);
        game().ship_orders.approach(foresees_it ? &wreck : sun().wrecks().back());
        step();
        if (foresees_it) sun().dev_skip();
        run_for(34);
        EXPECT_TRUE(sun().sheltered(ship())) << foresees_it;
        run_for(3);
        EXPECT_FALSE(sun().discharging());
        ASSERT_FALSE(raids().active.empty()) << last_message();
        EXPECT_EQ(ship().nav_target, &wreck) << "there it hides from the next one, too";
    }
}

TEST_F(SunTest, WhoSteersOnTheWayIntoAShadowHasThrottleAndDriveBack) {
    SpaceObject& wreck = begin_discharge();
    const ModuleState& drive = *std::ranges::find(ship().modules, ModuleKind::PROP, &ModuleState::kind);
    for (const bool drove : {false, true}) {
        leave_group_before(wreck);
        // Toggled only when it differs, so that each round starts with the drive in the state
        // under test.
        if (drive.active != drove) game().ship_orders.toggle_module(drive.idx);
        game().ship_orders.approach(&wreck);
        ASSERT_TRUE(run_until([&] { return ship().speed_fraction < 0.5; }, 15)) << "it brakes";
        EXPECT_TRUE(drive.active);
        game().ship_orders.fly_towards(UP);
        step();
        EXPECT_EQ(ship().nav, Nav::FREE);
        EXPECT_EQ(ship().speed_fraction, 1);
        // The approach has the drive running in both rounds, so the round that began with it off
        // is the one that shows it being put back.
        EXPECT_EQ(drive.active, drove);
    }
}

TEST_F(SunTest, WhoApproachesAWreckAgainIsNotThrownOutOfIt) {
    SpaceObject& wreck = begin_discharge();
    leave_group_before(wreck);
    game().ship_orders.approach(&wreck);
    // Waits until the ship is well inside the wreck's radius. Ordering the approach again there
    // must not set it back outside: in one frame it may move no further than its top speed allows,
    // with 10% to spare.
    ASSERT_TRUE(run_until([&] { return distance(ship().position(), wreck.position()) < 0.5 * wreck.radius; }, 15));
    const Vec3 before = ship().position();
    game().ship_orders.approach(&wreck);
    const double frame = step();
    EXPECT_LT(distance(ship().position(), before), 1.1 * frame * ship().max_speed());
}

TEST_F(SunTest, ADischargeKillsWhoIsBesideTheShadow) {
    wake_moons();
    sun().dev_skip();
    const SpaceObject& wreck = *sun().wrecks().front();
    std::string told;
    raids().banner_shown.connect(&raids(), [&](const Raids::Banner& banner) { told = banner.sub; });
    const auto advice = [&] {
        step();
        return told;
    };
    leave_group_for(Sun::shelter(sun().spot, wreck, 2));
    EXPECT_EQ(advice(), "Get behind a shattered bastion  ·  You are IN SHADOW");
    // 300 sideways is enough to leave the shadow, and the following 36 s outlast the charge.
    ship().set_position(ship().position() + Vec3(0, 300, 0));
    EXPECT_EQ(advice(), "Get behind a shattered bastion  ·  You are EXPOSED, your drive is off");
    run_for(36);
    EXPECT_TRUE(was_told("Raid failed: your ship was destroyed."));
}

} // namespace
} // namespace kt
