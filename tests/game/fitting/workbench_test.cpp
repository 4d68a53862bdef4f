/*
 * Tests the bench that changes a ship's fitting, by hand and by plan, in a running game with its
 * stores, stock and account. Modules move between the fitting and the stores, and a plan also buys
 * from the stock and pays from the account. The main rule checked is that goods are conserved:
 * what leaves one place turns up in another, and only purchases add to the total. A plan is made
 * first and carried out later, so the tests also cover what happens when the ship or the stock has
 * changed in between.
 */
#include "game/fitting/workbench.h"

#include <map>

#include "engine/base/random.h"
#include "game/account.h"
#include "game/fitting/fit_plan.h"
#include "game/fitting/slots.h"
#include "game/fleet/flights.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/trade/stock.h"
#include "tests/game/game_test.h"

namespace kt {

// The ship is empty, and so is the hangar.
class WorkbenchTest : public GameTest {
protected:
    // The order matters: stripping moves the ship's modules into the hangar, so the hangar has to
    // be cleared afterwards.
    WorkbenchTest() {
        bench().strip();
        game().stores.hangar().clear();
        game().flown().drones.clear();
    }

    int frigate = -1; // its slot, while one lies on the bench
    // The bench is made anew for each call and works on whatever is there now: the frigate if its
    // slot holds one, otherwise the ship being flown. With -1 there is no entry, so it is the
    // ship.
    Workbench bench() {
        return game().flights->entry(frigate) ? game().flights->workbench(frigate) : Workbench(game());
    }
    // This can only close the market, never open one that the supplies say is closed. A plan made
    // with false therefore costs nothing.
    FitPlan plan(bool buys = true) {
        FitSupplies supplies = bench().supplies();
        supplies.market = supplies.market && buys;
        return bench().plan(supplies);
    }

    // Everything within reach.
    std::map<std::string, long long> goods() {
        // Counts modules in the fittings of the flown ship and the flight's frigates together with
        // those in the stores, so a mere move leaves the totals as they were.
        std::map<std::string, long long> all;
        for (const Store store : {Store::HANGAR, Store::HOLD, Store::DRONES})
            for (const auto& [id, count] : game().stores.items(store)) all[id] += count;
        const auto add_fit = [&](const Fit& fit) {
            for (const std::string& module : fit)
                if (!module.empty()) ++all[module];
        };
        add_fit(game().flown().fitting);
        for (const ShipRecord& ship : game().flights->hangar()) add_fit(ship.fitting);
        return all;
    }
    void expect_legal_fit(const HullDef& hull) {
        const std::vector<Slot> layout = GameData::slot_layout(hull);
        // The loop below indexes the fitting by the layout, so it must not start if the two differ
        // in length.
        ASSERT_EQ(game().flown().fitting.size(), layout.size());
        for (size_t i = 0; i < layout.size(); ++i) {
            const std::string& module = game().flown().fitting[i];
            const bool legal = module.empty() ||
                               (GameData::module_slot(module) == layout[i] && GameData::module_fits_hull(module, hull));
            EXPECT_TRUE(legal) << module << " on " << hull.id;
        }
    }
};

// ---- by hand

TEST_F(WorkbenchTest, WhatIsReplacedGoesToTheHangar) {
    game().flown().cargo_items = {{"rail_1", 1}};
    game().stores.hangar() = {{"pulse_laser_1", 3}, {"afterburner_1", 1}, {"cap_laser_1", 1}};
    // Without a slot number a module goes into a free slot of its type. The ship has two high
    // slots, so the third laser is refused.
    for (int i = 0; i < 2; ++i) Workbench(game()).put_in(Store::HANGAR, "pulse_laser_1");
    EXPECT_EQ(ship().modules[1].id(), "pulse_laser_1");
    Workbench(game()).put_in(Store::HANGAR, "pulse_laser_1");
    EXPECT_EQ(last_message(), "No free high slot - unfit a high module first");
    Workbench(game()).put_in(Store::HANGAR, "cap_laser_1");
    EXPECT_EQ(last_message(), GameData::item_name("cap_laser_1") + ": " + to_lower(GameData::fits_label("cap_laser_1")))
        << "the hull is asked before the free slot";

    // The rail takes slot 0 and the laser there goes to the hangar. Of three lasers two were
    // fitted and one came back, which makes the 2 expected below.
    bench().put_in(Store::HOLD, "rail_1", 0);
    bench().put_in(Store::HANGAR, "afterburner_1", 1); // no place for it
    bench().put_in(Store::HOLD, "rail_1", 1); // there is none left
    EXPECT_EQ(game().flown().fitting, Fit({"rail_1", "pulse_laser_1", "", "", "", ""}));
    EXPECT_EQ(game().stores.hangar(), (ItemCounts{{"pulse_laser_1", 2}, {"afterburner_1", 1}, {"cap_laser_1", 1}}));
    EXPECT_TRUE(game().flown().cargo_items.empty());

    // With slot 1 empty, the swap of two slot types does nothing and the swap of 0 and 1 moves the
    // rail.
    Workbench(game()).take_out(1);
    bench().swap(0, 2); // of another type
    bench().swap(0, 1);
    EXPECT_EQ(game().flown().fitting, Fit({"", "rail_1", "", "", "", ""}));
    // The modules of the ship in space follow the fitting on record.
    EXPECT_EQ(ship().modules[1].id(), "rail_1");
}

TEST_F(WorkbenchTest, AFrigateOfTheFlightIsFittedLikeAShip) {
    fly("stronghold");
    game().flights->load_frigate(1, game().ships.add("wren").uid);
    game().stores.hangar() = {{"pulse_laser_1", 1}, {"cap_laser_1", 1}};
    frigate = 1;
    // The laser is fitted, but the second module is refused by the frigate's own hull, not by that
    // of its carrier.
    for (const char* module : {"pulse_laser_1", "cap_laser_1"}) bench().put_in(Store::HANGAR, module);
    EXPECT_THAT(last_message(), StartsWith(GameData::item_name("cap_laser_1"))) << "which its carrier could have";
    EXPECT_EQ(game().flights->entry(1)->fitting, Fit({"pulse_laser_1", "", "", "", "", ""}));
    EXPECT_EQ(fitted_count(game().flown().fitting), 0);
    // A plan belongs to the ship it was made for. Carrying out the frigate's plan on the carrier
    // leaves the carrier empty.
    const FitPlan for_frigate = plan(false);
    frigate = -1;
    bench().carry_out(for_frigate);
    EXPECT_EQ(fitted_count(game().flown().fitting), 0) << "another ship by now";
}

TEST_F(WorkbenchTest, InSpaceNothingChanges) {
    // One afterburner is fitted and one stays in the hangar, so the changes tried in space would
    // have something to move.
    game().stores.hangar() = {{"afterburner_1", 2}};
    Workbench(game()).put_in(Store::HANGAR, "afterburner_1");
    const FitPlan planned = plan(false);
    undock();
    const struct {
        const char* name;
        std::function<void()> change;
    } cases[] = {
        {"put in", [&] { bench().put_in(Store::HANGAR, "afterburner_1"); }},
        {"take out", [&] { bench().take_out(2); }},
        {"swap", [&] { bench().swap(2, 3); }},
        {"strip", [&] { bench().strip(); }},
        {"plan", [&] { bench().carry_out(planned); }},
    };
    for (const auto& c : cases) {
        // Old messages are dropped before each change, so the refusal that is read next must come
        // from this one.
        forget_messages();
        c.change();
        EXPECT_EQ(last_message(), "Dock to refit your ship") << c.name;
        EXPECT_EQ(game().flown().fitting[2], "afterburner_1") << c.name;
        EXPECT_EQ(fitted_count(game().flown().fitting), 1) << c.name;
    }
}

// ---- by plan

TEST_F(WorkbenchTest, EveryHullIsFittedAndPaidFor) {
    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc) continue;
        fly(hull.id);
        // The first round uses only what is at hand. The second may buy, and starts from the ship
        // as the first one left it.
        for (const bool rich : {false, true}) {
            // Without a refill the purchases for earlier hulls would empty the shelves for later
            // ones.
            game().stock->refill();
            const FitPlan planned = plan(rich);
            ASSERT_EQ(planned.slots.size(), game().flown().fitting.size());
            auto expected = goods();
            if (planned.cost > 0) { // a refused plan changes nothing at all
                const Fit before = game().flown().fitting;
                // One credit short is enough to refuse the whole plan, and then neither the
                // credits, the fitting nor the stores may change.
                game().account.credits = planned.cost - 1;
                bench().carry_out(planned);
                EXPECT_EQ(last_message(), "Not enough credits for the missing modules");
                EXPECT_EQ(game().account.credits, planned.cost - 1);
                EXPECT_EQ(game().flown().fitting, before);
                EXPECT_EQ(goods(), expected);
            }
            EXPECT_TRUE(rich || planned.cost == 0);
            // Only what is bought raises the totals. A slot filled from the stores, or left empty,
            // adds 0.
            for (const PlanSlot& slot : planned.slots) expected[std::string(slot.id)] += slot.src == PlanSlot::BUY;
            for (const PlanDrone& line : planned.drones) expected[std::string(line.id)] += line.buy;
            for (const PlanAmmo& line : planned.ammo) expected[std::string(line.id)] += line.n;
            // The additions above also create entries with 0, even one for the empty id, which the
            // count of real goods doesn't have.
            std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
            // With exactly the cost in hand, the account must end at 0.
            game().account.credits = planned.cost;
            bench().carry_out(planned);
            EXPECT_EQ(game().account.credits, 0) << hull.id;
            EXPECT_EQ(goods(), expected) << hull.id;
            expect_legal_fit(hull);
            for (size_t i = 0; i < planned.slots.size(); ++i)
                EXPECT_EQ(game().flown().fitting[i], planned.slots[i].id) << hull.id;
        }
    }
}

TEST_F(WorkbenchTest, TheSecondShipIsArmedFromWhatTheFirstOneLeft) {
    for (const std::string_view hull : {"leviathan", "stronghold", "monolith", "bastion"}) {
        // The stock is refilled for each hull but not between its two ships, so the second one
        // meets the shelves that the first one left.
        game().stock->refill();
        for (int i = 0; i < 2; ++i) {
            fly(hull);
            game().account.credits = 10'000'000;
            bench().carry_out(plan());
            EXPECT_EQ(fitted_count(game().flown().fitting), std::ssize(game().flown().fitting)) << hull;
        }
        const Fit fit = game().flown().fitting;
        // Planning again for a full ship must settle: nothing more to buy, and carrying it out
        // leaves each module in its slot.
        EXPECT_EQ(plan().n_buy, 0) << hull;
        bench().carry_out(plan());
        EXPECT_EQ(game().flown().fitting, fit) << hull;
    }
}

TEST_F(WorkbenchTest, WithoutAMarketSlotsStayEmpty) {
    game().stores.hangar() = {{"pulse_laser_1", 1}};
    bench().carry_out(plan(false));
    EXPECT_EQ(game().flown().fitting[0], "pulse_laser_1");
    EXPECT_EQ(fitted_count(game().flown().fitting), 1);
    EXPECT_EQ(last_message(), "Autofit: 1 module fitted");
}

TEST_F(WorkbenchTest, APlanTakesWhatItBuysOffTheShelves) {
    game().account.credits = 10'000'000;
    // Both high slots take this laser, which uses up the two in stock.
    game().stock->set_level("pulse_laser_1", 2);
    const FitPlan planned = plan();
    ASSERT_EQ(planned.slots[1].id, "pulse_laser_1");
    bench().carry_out(planned);
    EXPECT_EQ(game().stock->left("pulse_laser_1"), 0);
    // The purchase is one entry in the journal, with the cost as a negative amount.
    EXPECT_EQ(game().account.journal.back().what, strf("Autofit: %d items for your Settler", planned.n_buy));
    EXPECT_EQ(game().account.journal.back().amount, -planned.cost);

    // With ship and hangar empty again, the same plan would need two more lasers. The stock is
    // checked anew when a plan is carried out, so it is refused and costs nothing.
    bench().strip();
    game().stores.hangar().clear();
    const long long credits = game().account.credits;
    bench().carry_out(planned);
    EXPECT_THAT(last_message(), StartsWith("Pulse Laser I is out of stock here."));
    EXPECT_EQ(game().account.credits, credits);
}

TEST_F(WorkbenchTest, NothingIsLostOrDoubled) {
    // A fixed seed repeats the same steps in each run, so the step named in a failure can be
    // reached again.
    Random dice(7);
    for (const std::string_view hull : {"wren", "packhorse", "stronghold"}) {
        fly(hull);
        for (const std::string_view type : {"wren", "finch"}) game().ships.add(type);
        for (int slot = 0; slot < 2 && game().flights->slots() > 0; ++slot)
            game().flights->load_frigate(slot, game().flights->candidates().front()->uid);
        for (const std::string_view id : {"pulse_laser_1", "rail_1", "afterburner_1", "armor_plate_1", "cap_laser_1",
                                          "cargo_expander_1", "drone_light_1", "fighter_lance_1"})
            game().stores.add(dice.chance(0.5) ? Store::HANGAR : Store::HOLD, id, 3);
        const auto before = goods();
        for (int i = 0; i < 400; ++i) {
            // The item is picked from one store but may be asked of the other, so some requests
            // are for goods that aren't there. An empty store gives an empty id.
            const ItemCounts here = game().stores.items(dice.chance(0.5) ? Store::HANGAR : Store::HOLD);
            const std::string item = here.empty() ? "" : (here.begin() + dice.whole(0, here.size() - 1))->first;
            const Store from = dice.chance(0.5) ? Store::HANGAR : Store::HOLD;
            // Used as slots and as amounts, these include -1 and 0, so invalid requests are part
            // of the mix.
            const int a = dice.whole(-1, 9), b = dice.whole(-1, 9);
            switch (dice.whole(0, 8)) {
            case 0: bench().put_in(from, item, a); break;
            case 1: bench().put_in(from, item); break;
            case 2: bench().take_out(a); break;
            case 3: bench().strip(); break;
            case 4: bench().swap(a, b); break;
            case 5: game().stores.move(Store::DRONES, from, "drone_light_1", a); break;
            // This gives -4 to 6. Where no frigate lies in that slot, the bench falls back to the
            // flown ship.
            case 6: frigate = a - 3; break;
            // Nothing may be bought here, as a purchase would change the totals.
            case 7: bench().carry_out(plan(false)); break;
            case 8: a == b ? undock(), dock() : game().stores.move(from, Store::HOLD, item, b); break;
            }
            // Comparing after each step stops the test at the first one that loses or doubles
            // something.
            ASSERT_EQ(goods(), before) << "step " << i << " in " << hull;
        }
    }
}

} // namespace kt
