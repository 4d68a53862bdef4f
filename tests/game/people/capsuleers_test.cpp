/*
 * Checks the simulated pilots who fill the galaxy without being flown on screen. One test covers
 * how their ships are fitted; the others generate the whole population, pass time over it in steps
 * of two seconds or damage its saved form, and then check with expect_sound() that each pilot is
 * still consistent.
 */
#include <nlohmann/json.hpp>

#include "game/ore_prices.h"
#include "game/people/capsuleers.h"
#include "tests/game/game_test.h"

namespace kt {

TEST(PilotShipTest, FitsFollowFromHullRoleAndTier) {
    const struct {
        std::string_view hull;
        PilotRole role;
        int tier;
        Slot slot;
        Fit fit;
    } CASES[] = {
        {"squib", PilotRole::RATTER, 0, Slot::HIGH, {"shock_s_1", "bomb_s_1"}},
        {"burro", PilotRole::HAULER, 0, Slot::HIGH, {""}},
        {"mattock", PilotRole::MINER, 1, Slot::HIGH, {"strip_miner"}},
    };
    for (const auto& [hull, role, tier, slot, expected] : CASES) {
        const auto layout = GameData::slot_layout(hull);
        const Fit fit = pilot_fit(hull, role, tier);
        ASSERT_EQ(fit.size(), layout.size());
        size_t number = 0;
        // The expected modules repeat over the slots of the given kind, so two names alternate.
        // The index moves on at those slots alone, because the test before it ends the expression
        // early at others.
        for (size_t i = 0; i < fit.size(); ++i)
            EXPECT_TRUE(layout[i] != slot || fit[i] == expected[number++ % expected.size()]) << hull << " " << fit[i];
    }
    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc) continue;
        EXPECT_TRUE(pilot_drones(hull, PilotRole::HAULER, 3).empty()) << hull.id;
        // Lists that hold modules of other slots pass over them.
        const Fit fit = pilot_fit(hull, PilotRole::RATTER, 0);
        const auto layout = GameData::slot_layout(hull);
        for (size_t i = 0; i < fit.size(); ++i)
            EXPECT_TRUE(fit[i].empty() || GameData::module_slot(fit[i]) == layout[i]) << hull.id << " " << fit[i];
    }
}

class CapsuleersTest : public GameTest {
protected:
    CapsuleersTest() {
        strangers = true;
        all().generate();
    }
    Capsuleers& all() { return *game().capsuleers; }
    // What must hold for every pilot at any time.
    void expect_sound() {
        // Holds after generating, after passing time and after loading: ids are unique and lead
        // back to their pilot, and a traveller's route begins in the system where the pilot is.
        std::set<int> ids;
        for (const auto& pilot : all().pilots) {
            SCOPED_TRACE(pilot->name);
            EXPECT_TRUE(ids.insert(pilot->id).second);
            EXPECT_EQ(all().find_pilot(pilot->id), pilot.get());
            EXPECT_FALSE(pilot->home->stations.empty());
            // The small allowance covers rounding when cargo is added up in fractions.
            EXPECT_LE(pilot->cargo, pilot->hold + 1e-6);
            // Also fails if a damaged record turned the timer into something that is not a number.
            EXPECT_LT(pilot->t, 1000);
            const bool travels = pilot->state == CapsuleerState::TRAVEL;
            EXPECT_FALSE(travels && pilot->route.empty());
            EXPECT_FALSE(travels && pilot->route.front() != pilot->system);
        }
        EXPECT_EQ(ids.size(), static_cast<size_t>(Capsuleers::COUNT));
    }
};

TEST_F(CapsuleersTest, TheGalaxyLivesOnForADay) {
    std::set<std::string> names;
    for (const auto& pilot : all().pilots) {
        EXPECT_TRUE(names.insert(pilot->name).second);
        EXPECT_FALSE(pilot->role == PilotRole::HUNTER && security_band(*pilot->home) == SecurityBand::HIGH);
    }
    expect_sound();
    std::set<CapsuleerState> states;
    long long kills = 0, losses = 0, richer = 0;
    for (int hour = 0; hour < 24; ++hour) {
        // 1800 passes of 2 seconds make an hour, so each pilot gets 43200 of them in the day.
        for (int second = 0; second < 3600; second += 2)
            for (const auto& pilot : all().pilots) all().pass_time(*pilot, 2, false);
        game().ore_prices.relax(3600);
        expect_sound();
        // Collected each hour, as a single look at the end could miss a state.
        for (const auto& pilot : all().pilots) states.insert(pilot->state);
    }
    for (const auto& pilot : all().pilots) {
        kills += pilot->kills;
        losses += pilot->losses;
        richer += pilot->tier == 3;
    }
    EXPECT_EQ(states.size(), 4u);
    EXPECT_GT(kills, losses / 2);
    EXPECT_GT(losses, 0);
    EXPECT_GT(richer, 50);
    int counted = 0;
    for (const auto& [system, count] : all().counts_by_system()) {
        counted += count;
        // Two separate ways of finding who is where have to agree for each system.
        EXPECT_EQ(all().in_system(system).size(), static_cast<size_t>(count));
    }
    EXPECT_GT(counted, Capsuleers::COUNT / 2);
}

TEST_F(CapsuleersTest, AFrameNeverCatchesUpWithMoreThanASecond) {
    CapsuleerPilot& pilot = *all().pilots[0];
    pilot.state = CapsuleerState::DOCKED;
    pilot.t = 500;
    all().run_update(3);
    // Of the 3 seconds handed in, 1 is worked off and 2 stay owing. The next call adds nothing and
    // still takes 1 of them, hence 498.
    EXPECT_EQ(pilot.t, 499);
    all().run_update(0);
    EXPECT_EQ(pilot.t, 498) << "of what was left over";
}

TEST_F(CapsuleersTest, ARichPilotClimbsOneTierAtADock) {
    CapsuleerPilot& pilot = *all().pilots[0];
    // An empty hold means there is nothing to sell, so the wallet changes by the price of the
    // climb alone.
    pilot.cargo = 0;
    for (const long long above : {0, 1}) {
        pilot.tier = 0;
        // Exactly 375000 is not enough; one credit more is. The climb then costs 250000 and leaves
        // 125001, and it goes up by one tier.
        pilot.wallet = 375'000 + above;
        all().dock(pilot);
        EXPECT_EQ(pilot.tier, above);
        EXPECT_EQ(pilot.wallet, above ? 125'001 : 375'000);
    }
}

TEST_F(CapsuleersTest, SomebodyComesOutOfEveryDamagedRecord) {
    Json saved = all().to_save();
    const std::vector<Json> odd{nullptr, -1, 1e300, "", "nowhere", Json::array(), {{"x", 1}}};
    for (int i = 0; i < 3000; ++i) {
        Json& record = dice().pick(saved["pilots"]);
        if (!record.is_object() || record.empty()) continue;
        auto field = record.begin();
        // Hits one random field of a random pilot with a value of the wrong kind or size. After
        // 3000 rounds many records are damaged in several places at once.
        std::advance(field, dice().whole(0, static_cast<int>(record.size()) - 1));
        *field = dice().pick(odd);
    }
    all().from_save(saved);
    expect_sound();
    // Damage that loading let through might show later, so each pilot lives on for 500 x 2 = 1000
    // seconds.
    for (int i = 0; i < 500; ++i)
        for (const auto& pilot : all().pilots) all().pass_time(*pilot, 2, false);
    expect_sound();
    // Even without a record to read, the full number of sound pilots has to be there.
    all().from_save(Json());
    expect_sound();
}

} // namespace kt
