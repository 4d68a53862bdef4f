/*
 * Tests the fight in the raid "choir", whose boss is repaired by three frigates and marks a ship
 * for a hymn that kills it unless others stand close. Most tests wait for the mark, place the
 * group during the countdown and measure the shield lost when it ends.
 */
#include "game/raids/cantor.h"

#include "tests/game/raids/boss_test.h"

namespace kt {
namespace {

class CantorTest : public BossTest {
protected:
    std::vector<Ship*> choir() { return helpers("Choir Frigate"); }
    // Starts from half each time, so there is room to heal and calls don't affect each other. At
    // 0.015 a second it ends at 0.65.
    double healed_in_a_second() {
        boss().set_hp_frac(0.5);
        run_for(10);
        return (boss().hp_frac() - 0.5) / 10;
    }
    void wait_for_hymn() {
        EXPECT_TRUE(run_until([&] { return fight<Cantor>().marked != nullptr; }, 30));
        step();
    }
};

TEST_F(CantorTest, TheChoirRepairsTheCathedralAndComesBack) {
    meet_alone("choir");
    ship().invulnerable = true;
    EXPECT_EQ(phase(), "3 choir frigates repairing the cathedral");
    EXPECT_NEAR(healed_in_a_second(), 0.015, 0.002);
    // The list is made anew by each call, so the first entry is another frigate every time.
    kill(*choir()[0]);
    kill(*choir()[0]);
    step();
    EXPECT_EQ(phase(), "1 choir frigate repairing the cathedral");
    kill(*choir()[0]);
    step();
    EXPECT_NEAR(healed_in_a_second(), 0, 0.001);
    forget_messages();
    run_for(50);
    EXPECT_TRUE(was_told("The choir sings"));
    EXPECT_EQ(choir().size(), 3);
    forget_messages();
    run_for(50);
    EXPECT_FALSE(was_told("The choir sings")) << "nobody was missing";
}

TEST_F(CantorTest, TheHymnKillsOneShipOrHurtsFour) {
    meet("choir", 5);
    // Four together share the hymn and live; with one, the marked ship dies and the others lose
    // nothing. That round comes last because it costs a ship.
    for (const int together : {4, 1}) {
        SCOPED_TRACE(together);
        wait_for_hymn();
        for (Ship* ship : raids().members()) ship->invulnerable = true; // all live to hear it
        fight<Cantor>().marked = raids().allies.front(); // the player's death would end the raid
        // Nearly the whole countdown of six seconds; the 0.3 seconds below pass its end, so nobody
        // has time to fly out of place.
        run_for(5.8);
        std::vector<Ship*> group = raids().members();
        // A Ref turns null when its ship is gone, which tells below whether it lived.
        const Ref<Ship> marked = fight<Cantor>().marked;
        // The marked ship comes first, at distance 0. With four together the next stand 50, 100
        // and 150 from it, the fifth 4000.
        std::iter_swap(group.begin(), std::ranges::find(group, marked.get()));
        for (int i = 0; i < std::ssize(group); ++i) {
            group[i]->set_position(boss().position() + Vec3(i < together ? 50 * i : 1000 * i, 0, 2000));
            // Without modules, no hardener or booster changes what is lost.
            group[i]->set_fit({});
            group[i]->invulnerable = false;
            toughen(*group[i]);
        }
        run_for(0.3);
        EXPECT_EQ(marked != nullptr, together == 4);
        // When the marked ship has died, the first pointer mustn't be used any more.
        for (int i = marked ? 0 : 1; i < std::ssize(group); ++i)
            EXPECT_NEAR(lost(*group[i]), i < together ? 0.3 : 0, 0.04) << i;
    }
}

TEST_F(CantorTest, EverybodyFliesToTheMarkedShip) {
    meet("choir", 7);
    wait_for_hymn();
    Ship& marked = *fight<Cantor>().marked;
    EXPECT_EQ(phase(), "Hymn of Unity in 6s: stack!");
    EXPECT_TRUE(was_told(strf("HYMN OF UNITY: Everyone stack on %s!", raids().member_name(marked))));
    int i = 0;
    for (Ship* member : raids().members()) {
        const RaidPost post = fight().post_for(*member, i++);
        EXPECT_EQ(post.pos, marked.position()) << "where the marked ship waits";
        EXPECT_EQ(post.target->display_name, "Choir Frigate") << "who shoots the cathedral feeds its menders";
    }
}

TEST_F(CantorTest, IsLostByWhoHearsTheHymnAlone) {
    meet_alone("choir");
    expect_defeat("HYMN OF UNITY: Everyone stack on");
}

} // namespace
} // namespace kt
