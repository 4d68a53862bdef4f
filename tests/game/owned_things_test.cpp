/*
 * Plays a thousand random actions on a rich player's fleet and checks after each that no hull,
 * module, drone or good has been doubled or lost. owned() adds up everything the player has; the
 * test keeps its own expected totals and changes them solely in the steps that destroy or sell
 * something. All other steps, restarts included, may move things about but must leave the totals
 * as they were.
 */
#include "data/production.h"
#include "game/account.h"
#include "game/fitting/workbench.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ships.h"
#include "game/stores.h"
#include "tests/game/game_test.h"

namespace kt {

// All hulls, modules, drones and goods that the player has, wherever they are.
static ItemCounts owned(const SpaceGame& g) {
    // Each place has to be counted once. A place left out would look like a loss as soon as a step
    // moved something there.
    ItemCounts all;
    const auto add = [&](const ItemCounts& items) {
        for (const auto& [id, count] : items) all[id] += count;
    };
    const auto add_ship = [&](const ShipRecord& ship) {
        ++all[ship.type];
        for (const std::string& id : ship.fitting)
            if (!id.empty()) ++all[id];
        // Drones of the flown ship may be out in space, so its bay alone would count too few.
        add(&ship == &g.flown() ? g.drones->with_launched() : ship.drones);
        add(ship.cargo_ore);
        add(ship.cargo_items);
    };
    for (const auto& ship : g.ships) {
        add_ship(*ship);
        // A uid of 0 marks an empty flight slot. The frigates in the others are records inside
        // their carrier and are counted from there.
        for (const ShipRecord& frigate : ship->flight)
            if (frigate.uid) add_ship(frigate);
    }
    for (const auto& [loc, items] : g.stores.hangars) add(items);
    // Materials of a running job have left the hangar but come back when it is cancelled, so they
    // still count.
    for (const IndustryJob& job : g.industry.jobs) add(job.materials);
    // Drops the zeros, so that an entry of 0 and a missing one compare as equal.
    all.erase_if([](const auto& item) { return item.second == 0; });
    return all;
}

// A job that finished would turn counted materials into a product, and the totals would no longer
// match.
static constexpr std::string_view LONG_JOB = "bp_monolith"; // it outlasts the test

TEST_F(GameTest, AThousandStepsNeitherDoubleNorLoseAnything) {
    // The fixed seed repeats the same choices on each run, so the step number in a failure message
    // can be found again.
    Random random(23);
    // Lives outside the block because a restart lies ahead: the uid stays valid then, while the
    // reference g must not be used any longer.
    int ferry = 0;
    {
        SpaceGame& g = game();
        for (const char* hull : {"rookery", "eyrie", "bastion"}) g.ships.add(hull, {"miner_1"});
        for (int i = 0; i < 12; ++i) {
            OwnedShip& frigate = g.ships.add(i % 2 ? "wren" : "finch", {"pulse_laser_1", "miner_1", "siege_1"});
            frigate.drones = {{"drone_light_1", 2}};
            frigate.cargo_ore = {{"Ferrite", i}};
        }
        g.stores.hangar() = {
            {"drone_light_1", 30}, {"drone_mining_1", 20}, {"drone_repair_1", 9}, {"fighter_assault_1", 12}};
        ferry = g.ships.add("ferry_cruiser").uid;
        g.fleet->add_pilot({.name = "Second"});
        g.industry.unlock(LONG_JOB);
        // Materials for two runs, the most that the step starting a job asks for.
        for (const auto& [id, number] : Production::job_materials(LONG_JOB, 2, "station"))
            g.stores.hangar()[id] = number;
        g.account.credits = 1'000'000'000;
        g.licenses.grant_all();
    }
    std::map<std::string, long long> expected;
    const auto count = [&] {
        std::map<std::string, long long> all;
        for (const auto& [id, number] : owned(game())) all[id] = number;
        return all;
    };
    // Taken after the setup, so the test rests on what the ships really got and not on what was
    // asked for.
    expected = count();

    struct Step {
        const char* name;
        std::function<void()> run;
    };
    // May name a slot that is empty or that the flown ship lacks; the calls have to cope with that
    // without changing the totals.
    const auto slot = [&] { return random.whole(0, 6); };
    const auto item = [&] {
        static const std::vector<const char*> DRONES{"drone_light_1", "drone_mining_1", "drone_repair_1",
                                                     "fighter_assault_1"};
        return random.pick(DRONES);
    };
    const auto any_ship = [&] { return game().ships.begin()[random.whole(0, game().ships.count() - 1)]->uid; };
    // The pick is even, so an action listed twice comes up twice as often. Each step calls game()
    // anew, since a restart may have come before it.
    const std::vector<Step> steps{
        {"load frigate", [&] { game().flights->load_frigate(slot(), any_ship()); }},
        {"load frigate", [&] { game().flights->load_frigate(slot(), any_ship()); }},
        {"unload frigate", [&] { game().flights->unload_frigate(slot()); }},
        {"load drones", [&] { game().stores.move(Store::HANGAR, Store::DRONES, item(), random.whole(1, 6)); }},
        {"unload drones", [&] { game().stores.move(Store::DRONES, Store::HANGAR, item(), random.whole(1, 6)); }},
        {"to the hold", [&] { game().stores.move(Store::DRONES, Store::HOLD, item(), random.whole(1, 3)); }},
        {"launch", [&] { game().drones->launch_all(); }},
        {"launch", [&] { game().drones->launch(item(), 2); }},
        {"launch frigate", [&] { game().flights->launch(slot()); }},
        {"recall", [&] { game().drones->recall(); }},
        {"scoop", [&] { game().drones->scoop_all("test"); }},
        {"time", [&] { run_for(random.range(0, 6)); }},
        {"fit",
         [&] {
             if (const int i = slot(); game().flights->entry(i)) game().flights->fit_of(i);
         }},
        {"undock", [&] { undock(); }},
        {"dock",
         [&] {
             if (!game().is_docked()) dock();
         }},
        {"board", [&] { game().ships.board(any_ship()); }},
        {"fit a module",
         [&] { Workbench(game()).put_in(Store::HANGAR, random.chance(0.5) ? "miner_1" : "pulse_laser_1"); }},
        {"take one out", [&] { Workbench(game()).take_out(slot()); }},
        {"into a ship bay", [&] { game().ships.load_bay(any_ship(), ferry); }},
        {"out of a ship bay", [&] { game().ships.unload_bay(any_ship()); }},
        {"another pilot", [&] { game().fleet->switch_index(random.whole(0, 1)); }},
        {"start a job", [&] { game().industry.start_job(LONG_JOB, random.whole(1, 2)); }},
        {"cancel a job",
         [&] {
             if (!game().industry.jobs.empty()) game().industry.cancel_job(game().industry.jobs.front().uid);
         }},
        {"restart", [&] { game().save(), restart(); }},
        {"shoot a drone",
         [&] {
             if (game().drones->live().empty()) return;
             Drone& drone = *random.pick(game().drones->live());
             // Booked before the damage, while the drone can still be asked for its id.
             --expected[drone.drone_id];
             drone.take_damage({1e9});
         }},
        {"shoot a frigate",
         [&] {
             // Skips four of five chances, so that the frigates are not used up early in the run.
             if (game().flights->live().empty() || random.chance(0.8)) return;
             FlightFrigate& frigate = *random.pick(game().flights->live());
             // A copy, because the slot's own record may change once the frigate is shot.
             const ShipRecord lost = *game().flights->entry(frigate.slot);
             // The frigate takes everything aboard with it: hull, modules, drones, ore and items.
             --expected[lost.type];
             for (const std::string& id : lost.fitting) --expected[id];
             for (const ItemCounts* aboard : {&lost.drones, &lost.cargo_ore, &lost.cargo_items})
                 for (const auto& [id, number] : *aboard) expected[id] -= number;
             frigate.take_damage({1e9});
         }},
        {"sell",
         [&] {
             const int uid = any_ship();
             // Copied first, since the record is gone after a sale.
             const std::string hull = game().ships.find(uid)->type;
             if (random.chance(0.8)) return;
             game().ships.sell(uid);
             // The game may refuse the sale, and then nothing changes. If it goes through, the
             // hull alone leaves; modules, drones and cargo must still be found with the player.
             if (!game().ships.find(uid)) --expected[hull];
         }},
    };
    for (int i = 0; i < 1000; ++i) {
        const Step& step = random.pick(steps);
        step.run();
        // Empty fitting slots of a shot frigate were booked under an empty id, which owned() does
        // not count.
        expected.erase("");
        std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
        ASSERT_EQ(count(), expected) << "after step " << i << ": " << step.name;
    }
    // Guards against a run that ended with hardly a ship left to act on.
    EXPECT_GT(game().ships.count(), 1u);
}

} // namespace kt
