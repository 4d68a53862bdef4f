/*
 * Checks how the security of a system decides the number of pirates at a belt and the tiers they
 * are drawn from, then how belts fill again after they were emptied. The second test depends on
 * timing: it empties the belts, spends time docked, and then stops just before and just after the
 * refill is due.
 */
#include "game/pirates.h"

#include "game/star_system.h"
#include "tests/game/game_test.h"

namespace kt {

// Goes by ai_anchor, not by distance, so a pirate that has left its belt to chase somebody still
// counts.
static int guards(SpaceGame& game, const SpaceObject* belt) {
    return static_cast<int>(std::ranges::count_if(game.star_system.objects(), [&](SpaceObject* object) {
        return object->as_ship() && object->as_ship()->ai_anchor == belt;
    }));
}

TEST_F(GameTest, BeltsOfLawlessSystemsHaveMorePirates) {
    const struct {
        const char* system; // from the safest to the most lawless
        int pirates;
        std::set<std::string_view> tiers; // that may come
    } cases[] = {
        {"Halcyon", 0, {"frigate"}},
        {"Aster", 0, {"frigate"}},
        {"Cinder", 1, {"frigate", "destroyer", "cruiser"}},
        {"Verin", 1, {"frigate", "boss"}}, // as safe as Cinder, but its pirates are bolder
        {"Kessel", 2, {"frigate", "destroyer", "cruiser"}},
        {"Morrow Deep", 3, {"frigate", "destroyer", "cruiser", "boss"}},
        {"Orova", 4, {"frigate", "destroyer", "cruiser", "boss"}},
        {"Norath", 6, {"frigate", "destroyer", "cruiser", "boss"}},
    };
    for (const auto& c : cases) {
        game().pilot.system = c.system;
        EXPECT_EQ(Pirates::guards_at(game().star_system.security()), c.pirates) << c.system;
        std::set<std::string_view> seen;
        // So many draws that rarer tiers turn up as well. The sets must be equal: a missing tier
        // fails just as one that shouldn't come.
        for (int i = 0; i < 1000; ++i) seen.insert(GameData::SHIPS[game().pirates.pick_hull()].tier);
        EXPECT_EQ(seen, c.tiers) << c.system;
    }
}

TEST_F(GameTest, ClearedBeltsFillAgainOutOfThePlayersSight) {
    visit("Kessel"); // two pirates at each of three belts
    ship().invulnerable = true;
    const auto& belts = game().star_system.belts;
    for (const auto& belt : belts) EXPECT_EQ(guards(game(), belt), 2);
    for (SpaceObject* object : game().star_system.objects())
        if (object->as_ship() && object != game().player) object->vanish();
    put_near(*belts[0], 4000);

    dock();
    run_for(60); // doesn't count
    undock();
    // The player waits beside the first belt, which therefore has to stay empty below.
    put_near(*belts[0], 4000);
    ship().nav = Nav::STOP;
    // Stops 0.1 seconds early, when all are still empty; the next 0.2 seconds pass the mark.
    run_for(game().pirates.refill_in - 0.1);
    for (const auto& belt : belts) EXPECT_EQ(guards(game(), belt), 0);
    run_for(0.2);
    // One pirate comes at a time: the belts out of sight have one, then two.
    const int after_40[] = {0, 1, 1}, after_85[] = {0, 2, 2};
    for (int i = 0; i < 3; ++i) EXPECT_EQ(guards(game(), belts[i]), after_40[i]);
    run_for(45);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(guards(game(), belts[i]), after_85[i]);
    // A full belt gets no third pirate, however long it waits.
    run_for(45);
    EXPECT_EQ(guards(game(), belts[1]), 2);
}

} // namespace kt
