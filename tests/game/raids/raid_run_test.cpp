/*
 * Plays two raids through, one after the other: hiring, fighting, looting and flying home through
 * the portal. The player's ship follows the raid's calls by itself, while fight_on() renews its
 * defences every 0.3 seconds until the raid is won. The second raid starts with the ships and
 * money that the first one left.
 */
#include "game/account.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "sim/helm.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// Raids as they are played, from the hiring to the way home.
class RaidRunTest : public RaidTest {
protected:
    // Follows the calls, and sees to the ship's defences.
    void fight_on() {
        // Ten minutes is the limit. The assertion inside only returns from this function, so the
        // caller has to check the state again.
        for (double rest = minutes(10); rest > 0 && raids().state != RaidState::WON; rest -= 0.3) {
            Helm::defend(ship(), {}, true);
            run_for(0.3);
            ASSERT_FALSE(raids().active.empty()) << last_message();
        }
    }
};

TEST_F(RaidRunTest, ALonePlayerWithHiredWingmenBeatsTheFirstTwo) {
    const int tom = join("Tom", 200, "monolith", game().flown().fitting); // who comes home, too
    game().fleet->set_mode(tom, FleetMode::ASSIST);
    raids().follow_calls(true);
    for (const char* id : {"brood", "vault"}) {
        SCOPED_TRACE(id);
        const RaidDef& raid = RaidData::RAIDS[id];
        const Vec3 from = ship().position();
        const long long before = game().account.credits;
        enter(id);
        // The player and the fleet pilot take two of the places, so a raid for four ships hires
        // two.
        EXPECT_EQ(game().account.credits, before - (raid.size - 2) * raid.hire);
        fight_on();
        ASSERT_EQ(raids().state, RaidState::WON);
        EXPECT_GE(game().account.credits, before - (raid.size - 2) * raid.hire + raid.reward);

        game().ship_orders.use(game().star_system.find(strf("%s Raid Cache", raid.name), ObjectKind::WRECK));
        const std::string trophy(raid.loot[0]);
        EXPECT_TRUE(run_until([&] { return game().flown().cargo_items.get(trophy) > 0; }, 120));
        game().ship_orders.approach(raids().exit_portal);
        ASSERT_TRUE(run_until([&] { return raids().active.empty() && !game().busy(); }, 120));
        EXPECT_LT(distance(ship().position(), from), 100);
        EXPECT_LT(distance(pilot(tom).position(), from), 1000);
        EXPECT_EQ(record(tom).mode, FleetMode::ASSIST);
    }
}

} // namespace kt
