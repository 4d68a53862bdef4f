/*
 * Checks the landmarks of a system from their placement to their payout. Poi::layout needs only
 * the system id, so the fixture can choose a destination before travelling; after the visit the
 * landmarks themselves stand in poi().here. Coming close brings the discovery and the loot, and
 * two records keyed by landmark outlast a restart: found, for discoveries, and used, the time from
 * which the loot's cooldown runs. Clock::advance moves time for the cooldown, run_for for the
 * approach.
 */
#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "game/pilot.h"
#include "game/sites/poi.h"
#include "game/star_system.h"
#include "sim/asteroid.h"
#include "sim/wreck.h"
#include "tests/game/game_test.h"

namespace kt {

TEST(PoiLayoutTest, FollowsTheSecurityAndRepeatsNoKind) {
    std::set<std::string> names;
    for (const SystemDef& system : GameData::SYSTEMS) {
        const auto spots = Poi::layout(system.id);
        // The least count follows security: 4 at 0 or below, 3 under 0.5 and 2 from there up, with
        // room for one more. A system at 0.3 therefore has 3 or 4 landmarks.
        const int least = system.sec <= 0 ? 4 : system.sec < 0.5 ? 3 : 2;
        EXPECT_GE(std::ssize(spots), least) << system.id;
        EXPECT_LE(std::ssize(spots), least + 1) << system.id;
        std::set<std::string_view> kinds;
        for (const PoiSpot& spot : spots) kinds.insert(spot.kind->id), names.insert(spot.name);
        // A repeated kind would go into the set only once and leave it smaller than the list of
        // spots.
        EXPECT_EQ(kinds.size(), spots.size()) << system.id;
        EXPECT_FALSE(system.sec >= 0.7 && kinds.contains("ruins")) << system.id;
        // A second call has to place the last spot exactly as the first did, or a landmark would
        // move between visits.
        EXPECT_EQ(Poi::layout(system.id).back().pos, spots.back().pos);
    }
    EXPECT_TRUE(names.contains(Poi::layout("Halcyon")[0].name));
}

class PoiTest : public GameTest {
protected:
    Poi& poi() { return *game().poi; }
    // Travels to the first system that has one and lies within these security levels.
    Landmark& go_to(std::string_view kind, double least = -1, double most = 1) {
        for (const SystemDef& system : GameData::SYSTEMS) {
            if (system.sec < least || system.sec > most) continue;
            const auto spots = Poi::layout(system.id);
            // The layout is consulted first, so only a system that has the kind costs a visit.
            // Both security limits are inclusive.
            if (std::ranges::none_of(spots, [&](const auto& spot) { return spot.kind->id == kind; })) continue;
            visit(std::string(system.id));
            for (const Ref<Landmark>& landmark : poi().here)
                if (landmark->spot.kind->id == kind) return *landmark;
        }
        // Callers get a reference and can't test for failure, so the lack of a match ends the test
        // here.
        throw std::runtime_error("no such landmark");
    }
    // Backs off to 2000 for a second before closing to 100, so that a ship already beside the
    // landmark makes a new approach too. Messages are dropped in between, which leaves was_told
    // with only what the close approach brought.
    void come_by(SpaceObject& landmark) {
        put_near(landmark, 2000);
        run_for(1);
        forget_messages();
        put_near(landmark, 100);
        run_for(1);
    }
    // A result of 0 stands both for no wreck of that name and for an empty one.
    long long found_in(std::string_view name) {
        SpaceObject* left = game().star_system.find(name, ObjectKind::WRECK);
        return left ? left->as<Wreck>()->loot.size() : 0;
    }
};

TEST_F(PoiTest, EachKindPaysForItsDiscoveryAndHoldsItsOwn) {
    ship().invulnerable = true;
    const struct {
        std::string_view kind, last_words;
        bool loot; // that runs out
    } CASES[] = {{"derelict", "Salvage pulled from ", true}, {"graveyard", "The graveyard's wrecks can be ", true},
                 {"relay", "Data sold to brokers: +", true}, {"ruins", "A relic cache lies among the monol", true},
                 {"ore_pocket", "Discovered ", false},       {"monument", "", false}};
    for (const auto& [kind, last_words, loot] : CASES) {
        SCOPED_TRACE(kind);
        SpaceObject& landmark = go_to(kind);
        game().player->invulnerable = true;
        const std::string name = landmark.display_name;
        come_by(landmark);
        EXPECT_TRUE(was_told("Discovered " + name));
        // Empty last_words mean a landmark that just speaks under its own name, so the check falls
        // back to the name and a colon.
        EXPECT_TRUE(was_told(last_words.empty() ? name + ": " : last_words));
        come_by(landmark);
        EXPECT_FALSE(was_told("Discovered ")) << "only once";
        // The flag is compared both ways: the ore pocket and the monument must not claim to be
        // picked clean.
        EXPECT_EQ(was_told(name + " has been picked clean. Check back in 180 min."), loot);
    }
}

TEST_F(PoiTest, LootComesBackAfterThreeHoursWithTheGameClosed) {
    Landmark& derelict = go_to("derelict");
    const std::string key = derelict.spot.key, salvage = derelict.display_name + " Salvage";
    come_by(derelict);
    EXPECT_GT(found_in(salvage), 0);
    run_for(1);
    const std::string system = game().pilot.system;
    restart();
    EXPECT_TRUE(poi().found.contains(key));
    // 180 minutes are 10,800 seconds and the restart uses up few of them, so more than 10,000 must
    // be left if the stamp was saved.
    EXPECT_GT(poi().cooldown_left(key), 10000);
    Clock::advance(Poi::COOLDOWN);
    EXPECT_EQ(poi().cooldown_left(key), 0);
    // Uncapped, a stamp a million seconds ahead would lock the loot for 1,010,800 seconds.
    poi().used[key] = to_int64(Clock::unix_time() + 1e6);
    EXPECT_EQ(poi().cooldown_left(key), Poi::COOLDOWN) << "a clock that was set back locks nothing for longer";
    // Loading must also pull a future stamp back. Otherwise it would still lie 989,200 seconds
    // ahead after the advance of 10,800, and the capped wait would not have shrunk at all.
    poi().from_save(poi().to_save());
    Clock::advance(Poi::COOLDOWN);
    EXPECT_EQ(poi().cooldown_left(key), 0) << "from the next start on";
    // Null, a number and fields of the wrong shape load as an empty state, and what was held
    // before must not linger.
    for (const Json& odd : {Json(), Json(3), Json{{"used", {1, 2}}, {"found", {{"x", 1}}}}}) {
        poi().from_save(odd);
        EXPECT_TRUE(poi().used.empty() && poi().found.empty());
    }
}

TEST_F(PoiTest, PirateGuardsWaitAtRuinsWithoutLaw) {
    SpaceObject& ruins = go_to("ruins", -0.01, 0.01);
    game().player->invulnerable = true;
    // Guards are tied to the ruins through ai_anchor, which tells them from other ships around.
    // None exist until the player comes by.
    const auto pirates = [&] {
        return std::ranges::count_if(game().star_system.objects(), [&](SpaceObject* object) {
            return object->as_ship() && object->as_ship()->ai_anchor == &ruins;
        });
    };
    EXPECT_EQ(pirates(), 0);
    come_by(ruins);
    EXPECT_TRUE(was_told("Relic guardians warp in"));
    EXPECT_EQ(pirates(), 4);
}

TEST_F(PoiTest, AnOrePocketIsTheSameOnEveryVisitAndOfRicherOre) {
    SpaceObject& pocket = go_to("ore_pocket", 0.5);
    const auto rocks = [&](const SpaceObject& around) {
        std::vector<std::pair<std::string, long long>> found;
        for (SpaceObject* object : game().star_system.objects())
            if (auto* rock = object->as<Asteroid>(); rock && around.surface_distance_to(*rock) < 1000)
                found.emplace_back(rock->ore, rock->amount);
        return found;
    };
    // Name and system are copied before leaving, because the second visit has to look up a new
    // object by the same name.
    const std::string system = game().pilot.system, name = pocket.display_name;
    const auto before = rocks(pocket);
    EXPECT_GE(before.size(), 8u);
    visit("Halcyon");
    visit(system);
    EXPECT_EQ(rocks(*game().star_system.find(name, ObjectKind::SITE)), before);
    const auto& belt = GameData::SYSTEMS[system].ores;
    // Richer means that at least one rock bears an ore which the system's own belts don't list.
    EXPECT_TRUE(std::ranges::any_of(before, [&](const auto& rock) { return !belt.has(rock.first); }));
}

} // namespace kt
