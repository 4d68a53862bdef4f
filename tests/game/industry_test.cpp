/*
 * Runs industry jobs from the install fee to the delivery, and covers blueprints, refining and the
 * loading of saved jobs. A job takes its materials and fee at once, is tied to the station where
 * it started, and finishes by the clock, even while the program is closed. Most expected numbers
 * follow from the stock that the fixture lays out, so a change there moves them too. Tests that
 * restart the program must ask for game() again afterwards.
 */
#include <nlohmann/json.hpp>

#include "data/production.h"
#include "game/account.h"
#include "game/industry.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "tests/game/game_test.h"

namespace kt {

// A station's key is its system and its name with a bar between. The game starts docked here, so
// hangar() means this hangar until the pilot moves.
static const StationKey HUB = "Halcyon|Meridian Trade Hub";

// Docked in Halcyon with the blueprint of iron slugs and materials for ten runs of it: 1,650 Ferrosteel and 209 Cobalt.
class JobTest : public GameTest {
protected:
    // Ten runs need 1,650 Ferrosteel, and the hangar has just 1,600, so a job must also draw on
    // the 60 in the hold.
    JobTest() {
        SpaceGame& g = game();
        g.account.credits = 100000;
        g.industry.unlock("bp_slug_iron");
        g.stores.hangars = {{HUB, {{"mat_ferrosteel", 1600}, {"mat_cobalt", 300}}}};
        g.flown().cargo_items = {{"mat_ferrosteel", 60}};
    }
};

TEST_F(JobTest, AJobTakesMaterialsAndDeliversWhereItRan) {
    SpaceGame& g = game();
    EXPECT_TRUE(g.industry.start_job("bp_slug_iron", 10));
    EXPECT_EQ(last_message(), "Job started at Meridian Trade Hub: Iron Slug x 5,000, ready in 28:20");
    // The fee is 150 a run, 1,500 for ten.
    EXPECT_EQ(g.account.credits, 98500);
    EXPECT_EQ(g.account.journal.back().what, "Industry job fee: Iron Slug x 5,000");
    // The hangar is used up first: its 1,600 Ferrosteel go, then 50 from the hold, which leaves 10
    // there. Of the Cobalt, 300 - 209 = 91 remain.
    EXPECT_EQ(g.stores.hangar(), (ItemCounts{{"mat_cobalt", 91}}));
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"mat_ferrosteel", 10}}));

    // It goes on while the game is closed.
    close();
    // 28:20 is 1,700 seconds, so this is one second past the end. The clock moves while no program
    // runs, and the next start must notice it.
    Clock::advance(1701);
    start();
    step();
    EXPECT_TRUE(was_told("Job complete at Meridian Trade Hub: 5,000 x Iron Slug delivered to your hangar."));
    EXPECT_EQ(game().stores.hangar_at(HUB).get("slug_iron"), 5000);
    // The delivery must have been saved together with the end of the job, or this start would
    // deliver again.
    restart();
    EXPECT_EQ(game().stores.hangar_at(HUB).get("slug_iron"), 5000) << "once";
}

TEST_F(JobTest, ACancelledJobGivesItsMaterialsBackWhereItRan) {
    SpaceGame& g = game();
    g.industry.start_job("bp_slug_iron", 0); // counts as one run
    const ItemCounts taken = g.industry.jobs.at(0).materials;
    // Cobalt is rounded for the whole job, not for each run: one run takes 21, but ten take 209
    // and not 210.
    EXPECT_EQ(taken, (ItemCounts{{"mat_ferrosteel", 165}, {"mat_cobalt", 21}}));
    g.star_system.enter("Calder");
    dock();
    // The first job of a new game has the number 1. It is cancelled from another system, and its
    // materials still go to the hub.
    g.industry.cancel_job(1);
    EXPECT_EQ(last_message(), "Job cancelled. The materials are back in your hangar at Meridian Trade Hub.");
    EXPECT_EQ(g.stores.hangar_at(HUB), (ItemCounts{{"mat_ferrosteel", 1600}, {"mat_cobalt", 300}}));
    EXPECT_EQ(g.account.credits, 100000 - 150) << "the fee is gone";
}

TEST_F(JobTest, AJobThatCannotStartSaysWhy) {
    SpaceGame& g = game();
    // The cases remove one obstacle after another, so they also fix the order of the checks.
    const auto refusal = [&](std::string_view blueprint, int runs) {
        return g.industry.start_refusal(blueprint, runs);
    };
    EXPECT_EQ(refusal("bp_wren", 1).text, "Unknown blueprint");
    EXPECT_EQ(refusal("bp_mule", 1).text, "Blueprint not unlocked (buy it at an NPC station)");
    g.industry.unlock("bp_mule");
    EXPECT_EQ(refusal("bp_mule", 1).text, "Locked: needs the Prospector Line Cruiser license");
    // The stock counts hangar and hold together, 1,600 + 60, against 11 * 165 = 1,815.
    EXPECT_EQ(refusal("bp_slug_iron", 11).text, "Not enough Ferrosteel (1,660 / 1,815)");
    g.account.credits = 100;
    EXPECT_EQ(refusal("bp_slug_iron", 1).text, "Not enough credits for the install fee");
    // Exactly two fees of 150. The third job lacks both a slot and the money, and the answer names
    // the slots, so those are checked first.
    g.account.credits = 300;
    g.industry.start_job("bp_slug_iron", 1);
    g.industry.start_job("bp_slug_iron", 1);
    EXPECT_FALSE(g.industry.start_job("bp_slug_iron", 1));
    EXPECT_EQ(last_message(), "Can't start job: All 2 job slots here are busy");
    undock();
    // The slots are still full and the credits gone, but being away from a station is told before
    // either.
    EXPECT_EQ(refusal("bp_slug_iron", 1).text, "Dock at a station or one of your structures");
    visit("Calder");
    dock();
    // Slots are counted for each station, while the materials left at the hub don't count here.
    EXPECT_THAT(refusal("bp_slug_iron", 1).text, StartsWith("Not enough Ferrosteel")) << "here the slots are free";
}

TEST_F(JobTest, HullsAreBuiltIntoTheShipHangar) {
    SpaceGame& g = game();
    g.industry.unlock("bp_finch");
    g.industry.start_job("bp_finch", 3);
    g.star_system.enter("Calder");
    // The job runs on at the hub while the pilot is in Calder.
    run_for(631);
    EXPECT_TRUE(was_told("Job complete at Meridian Trade Hub: 3 x Pebble delivered to your ship hangar."));
    // The ship of the start and the three new ones. The last one added lies at the hub, not where
    // the pilot is.
    ASSERT_EQ(g.ships.count(), 4u);
    EXPECT_EQ((*std::prev(g.ships.end()))->loc, HUB);
}

TEST_F(GameTest, JobsComeBackFromASave) {
    Industry& industry = game().industry;
    const Json job{
        {"uid", 7},           {"bp", "bp_slug_iron"},    {"runs", 10},
        {"start", 1000.5},    {"end", 2700.5},           {"fac", "Rook's Rest Black Market"},
        {"ftype", "outpost"}, {"system", "Rook's Rest"}, {"mats", {{"mat_ferrosteel", 1650}, {"mat_cobalt", 209}}}};
    // The save lists no owned blueprints and no next number. The job itself makes its blueprint
    // owned, and the next number follows the highest in use: 7 gives 8.
    industry.from_save({{"industry_jobs", Json::array({job})}});
    EXPECT_TRUE(industry.owns("bp_slug_iron"));
    Json save;
    industry.to_save(save);
    EXPECT_EQ(save["industry_jobs"], Json::array({job}));
    EXPECT_EQ(save["next_job_uid"], 8);
}

TEST_F(GameTest, DamagedJobsAreMendedOrDropped) {
    Industry& industry = game().industry;
    const Json numbered{{"uid", 7}, {"bp", "bp_miner_1"}}, unnumbered{{"bp", "bp_miner_1"}},
        unknown{{"bp", "bp_nosuch"}};
    const Json huge{{"bp", "bp_cicada"}, {"runs", 1e30}, {"mats", {{"mat_void", -4}}}}; // of a hull that was replaced
    // The text and the unknown blueprint are dropped. The first 7 is kept, and the job without a
    // number, the second 7 and the huge one get 8, 9 and 10, although the saved next number is 0.
    industry.from_save(
        {{"next_job_uid", 0}, {"industry_jobs", {"text", unknown, numbered, unnumbered, numbered, huge}}});
    std::vector<long long> numbers;
    for (const IndustryJob& job : industry.jobs) numbers.push_back(job.uid);
    ASSERT_THAT(numbers, testing::ElementsAre(7, 8, 9, 10)) << "each has its own";
    // Missing runs become 1 and a missing facility type "station". Runs beyond the limit are cut
    // to it, and a negative amount of material counts as none.
    EXPECT_EQ(industry.jobs[0].runs, 1);
    EXPECT_EQ(industry.jobs[0].facility, "station");
    EXPECT_EQ(industry.jobs[3].blueprint, "bp_heron");
    EXPECT_EQ(industry.jobs[3].runs, Production::MAX_RUNS);
    EXPECT_EQ(industry.jobs[3].materials.get("mat_void"), 0);
}

TEST_F(GameTest, BlueprintsAreBoughtOnce) {
    SpaceGame& g = game();
    // The exact price, so the next purchases are made with nothing. Owning the blueprint, or its
    // not being sold here, is told before the lack of credits.
    g.account.credits = 25000;
    g.industry.buy_blueprint("bp_slug_iron");
    EXPECT_EQ(last_message(),
              "Unlocked Iron Slug Blueprint for good. Start jobs from the Industry window {@industry}.");
    EXPECT_EQ(g.account.credits, 0);
    g.industry.buy_blueprint("bp_slug_iron");
    EXPECT_EQ(last_message(), "You already own Iron Slug Blueprint");
    g.industry.buy_blueprint("bp_miner_1");
    EXPECT_EQ(last_message(), "Not enough credits");
    g.industry.buy_blueprint("bp_siege_2");
    EXPECT_THAT(last_message(), EndsWith(" isn't sold here"));
    // One that enters any container is unlocked instead.
    EXPECT_EQ(g.stores.add(Store::HOLD, "bp_miner_1", 2), 2);
    EXPECT_TRUE(g.flown().cargo_items.empty());
    EXPECT_THAT(g.industry.blueprints_by_name(), testing::ElementsAre("bp_slug_iron", "bp_miner_1"));
}

TEST_F(GameTest, OreIsRefinedInBatches) {
    SpaceGame& g = game();
    // 250 in all make two batches of 100. The hold gives its 150 and the hangar 50, which leaves
    // 50 there.
    g.flown().cargo_ore["Ferrite"] = 150;
    g.stores.hangar()["Ferrite"] = 100;
    g.industry.refine("Ferrite");
    // The yield is rounded down for the whole amount: 200 give 15, while 100 alone give 7, as
    // below.
    EXPECT_EQ(last_message(), "Refined 200 Ferrite into 15 Ferrosteel (in your hangar)");
    EXPECT_EQ(g.flown().cargo_ore.size(), 0) << "the hold first";
    EXPECT_EQ(g.stores.hangar().get("Ferrite"), 50);
    EXPECT_EQ(g.stores.hangar().get("mat_ferrosteel"), 15);
    EXPECT_EQ(g.account.credits, 4989);
    g.industry.refine("Ferrite");
    EXPECT_EQ(last_message(), "Refining works in batches of 100 Ferrite");

    // Each ore is refused on its own.
    g.flown().cargo_ore = {{"Ferrite", 100}, {"Voidglass", 1000}};
    // Enough for the fee on one batch of Ferrite, but not for the one on the Voidglass after it.
    g.account.credits = 10;
    forget_messages();
    g.industry.refine_all();
    EXPECT_THAT(messages(), testing::ElementsAre("Refined 100 Ferrite into 7 Ferrosteel (in your hangar)",
                                                 "Not enough credits for the refining fee"));
    undock();
    g.industry.refine("Voidglass");
    EXPECT_EQ(last_message(), "Dock to refine ore");
}

} // namespace kt
