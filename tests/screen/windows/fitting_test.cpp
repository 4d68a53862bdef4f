#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/flights.h"
#include "game/fleet/multibox.h"
#include "game/trade/stock.h"
#include "screen/windows/autofit.h"
#include "screen/windows/fit_stats.h"
#include "screen/windows/fitting_ring.h"
#include "screen/windows/item_drag.h"
#include "tests/screen/screen_test.h"

namespace kt {

class FittingTest : public ScreenTest {
protected:
    FittingTest() {
        game().hangar().clear();
        game().drone_bay.clear();
        game().fitting.assign(6, ""); // two slots of each type
        screen()._apply();
        screen().open();
        run_for(0.5);
    }

    FittingWindow& screen() { return hud().window<FittingWindow>(); }
    Vec2 slot(int number) {
        return static_cast<Control*>(screen().find(strf("slot %d", number)))->canvas_rect().center();
    }
    Vec2 beside_slots() { return static_cast<Control*>(screen().find("slot 0")->parent())->canvas_rect().center(); }
    Vec2 row(std::string_view text) { // of the browser
        step();
        for (const Canvas::Text& shown : app().view().texts())
            if (shown.text == text && shown.at.x < screen().canvas_rect().x + 240) return shown.at + Vec2(4, -3);
        throw std::runtime_error(strf("no row %s", text));
    }
    std::string figure(std::string_view label, int flight_slot = -1) {
        for (const StatRow& row : fit_sheet(game(), flight_slot))
            if (row.label == label) return row.value;
        return "";
    }
    void have(std::string_view id, long long count = 1) {
        game().inv_add("hangar", id, count);
        game()._station_changed();
    }
};

TEST_F(FittingTest, ALaserFromTheMarketRaisesTheDamage) {
    EXPECT_EQ(figure("Damage per second"), "0.0");
    game().buy_module("pulse_laser_1");
    EXPECT_TRUE(screen().shown());
    drag(row("Pulse Laser I"), slot(1));
    EXPECT_EQ(game().fitting[1], "pulse_laser_1");
    EXPECT_GT(std::stod(figure("Damage per second")), 1);
    EXPECT_EQ(ship().modules[1].id(), "pulse_laser_1");

    drag(slot(1), slot(0)); // another place of the same type
    EXPECT_EQ(game().fitting[0], "pulse_laser_1");
    drag(slot(0), beside_slots()); // let go between the slots it stays
    EXPECT_EQ(game().fitting[0], "pulse_laser_1");
    drag(slot(0), slot(2)); // no place for it: off the ring
    step();
    EXPECT_EQ(game().fitting[0], "");
    EXPECT_EQ(game().hangar().get("pulse_laser_1"), 1);
}

TEST_F(FittingTest, ADragThatIsBrokenOffChangesNothing) {
    have("pulse_laser_1");
    screen().fit_from("hangar", "pulse_laser_1");
    step();
    move(slot(0));
    press();
    move(slot(0) + Vec2(0, -300));
    key(Key::ESCAPE);
    release();
    step();
    EXPECT_EQ(game().fitting[0], "pulse_laser_1");
}

TEST_F(FittingTest, AStackFromAnotherWindowLightsItsSlotsAndGivesOneModule) {
    game().cargo_items = {{"rail_1", 5}, {"slug_iron", 9}};
    move(beside_slots());
    app().view().start_drag(
        std::make_unique<ItemDrag>("cargo", std::vector<ItemDrag::Stack>{{"rail_1", 5}, {"slug_iron", 9}}));
    EXPECT_EQ(screen().drag_type, Slot::HIGH);
    release();
    EXPECT_EQ(screen().drag_type, Slot::NONE);
    EXPECT_EQ(game().fitting[0], "rail_1");
    EXPECT_EQ(game().cargo_items, (ItemCounts{{"rail_1", 4}, {"slug_iron", 9}}));
}

TEST_F(FittingTest, WhatIsReplacedGoesToTheHangar) {
    game().cargo_items = {{"rail_1", 1}};
    have("pulse_laser_1", 2);
    for (int i = 0; i < 2; ++i) screen().fit_from("hangar", "pulse_laser_1");
    screen().fit_from("cargo", "rail_1");
    EXPECT_EQ(last_message(), "No free high slot - drop it on a fitted high module to swap");
    screen().fit_from("cargo", "rail_1", 0);
    EXPECT_EQ(game().fitting[0], "rail_1");
    EXPECT_EQ(game().hangar(), (ItemCounts{{"pulse_laser_1", 1}}));
    EXPECT_EQ(game().cargo_items, ItemCounts{});

    have("cap_laser_1");
    screen().fit_from("hangar", "cap_laser_1");
    EXPECT_EQ(last_message(), GameData::item_name("cap_laser_1") + ": " + to_lower(GameData::fits_label("cap_laser_1")))
        << "the hull is asked before the free slot";
    screen()._unfit_all();
    EXPECT_EQ(SpaceGame::fitted_count(game().fitting), 0);
}

TEST_F(FittingTest, DronesGoInAndOutByHand) {
    have("drone_light_1", 2);
    const Vec2 drone = row(GameData::item_name("drone_light_1"));
    move(drone);
    press(MouseButton::LEFT, true);
    release();
    EXPECT_EQ(game().drone_bay.get("drone_light_1"), 1);
    drag(row("x1"), row("MODULES") + Vec2(20, 150)); // the row's count, which is no chip
    EXPECT_EQ(game().drone_bay.get("drone_light_1"), 1);
    screen().unload_drone("drone_light_1", 1, "cargo");
    EXPECT_EQ(game().cargo_items.get("drone_light_1"), 1);
}

TEST_F(FittingTest, InSpaceTheScreenIsLocked) {
    have("afterburner_1", 2);
    screen().fit_from("hangar", "afterburner_1");
    const std::string speed = figure("Max speed"), fast = figure("With propulsion");
    undock();
    screen().open();
    run_for(0.5);
    drag(slot(2), slot(2) + Vec2(0, -400));
    step();
    forget_messages();
    screen().unfit(2);
    screen().fit_from("hangar", "afterburner_1");
    screen()._unfit_all();
    EXPECT_EQ(game().fitting[2], "afterburner_1");
    EXPECT_TRUE(messages().empty());

    game().toggle_module(2);
    run_for(2);
    ASSERT_TRUE(ship().modules[2].active);
    EXPECT_EQ(figure("Max speed"), speed) << "what runs isn't counted twice";
    EXPECT_EQ(figure("With propulsion"), fast);
}

TEST_F(FittingTest, InSpaceTheRingIsThatOfWhoeverFlies) {
    fly("stronghold");
    const FlightEntry frigate{.type = "wren"};
    const int before = game().multibox->active_id;
    const int mira = game().multibox->add_pilot({.name = "Mira"}, &frigate)->id;
    undock();
    screen().open();
    ASSERT_TRUE(screen().find("slot 21"));
    game().multibox->switch_to(mira);
    step();
    EXPECT_TRUE(screen().find("slot 5"));
    EXPECT_FALSE(screen().find("slot 6")) << "the new ship has none";

    screen().minimize();
    game().multibox->switch_to(before);
    screen().open();
    step();
    EXPECT_TRUE(screen().find("slot 21"));
}

TEST_F(FittingTest, AFrigateOfTheFlightTakesTheRing) {
    fly("stronghold");
    const int frigate = game().add_ship_instance("wren").uid;
    game().flights->load_frigate(1, frigate);
    have("pulse_laser_1");
    screen().edit_flight(1);
    EXPECT_EQ(screen().cur_hull(), "wren");
    step();
    EXPECT_TRUE(app().view().shows_text("flight slot 2 of your"));
    drag(row("Pulse Laser I"), slot(1));
    EXPECT_EQ(game().flights->hangar()[1].fitting[1], "pulse_laser_1");
    EXPECT_EQ(SpaceGame::fitted_count(game().fitting), 0);
    EXPECT_GT(std::stod(figure("Damage per second", 1)), 1) << "it needs no ammunition";
    EXPECT_EQ(figure("Cargo hold", 1), "");

    game().flights->unload_frigate(1);
    step();
    EXPECT_EQ(screen().cur_hull(), "stronghold");
    EXPECT_FALSE(app().view().shows_text("flight slot 2 of your"));
}

TEST_F(FittingTest, TheBestDronesAreCounted) {
    const ItemCounts bay{{"drone_mining_1", 2}, {"drone_light_1", 3}};
    const auto chosen = best_drones(bay, 10, 5);
    EXPECT_EQ(std::ranges::count(chosen, DroneRole::COMBAT, &DroneDef::role), 2);
    EXPECT_EQ(chosen.size(), 2) << "mining drones stay in when others fight";
}

TEST(SlotRing, SlotsCloseUpAndShrinkBeforeTheyTouch) {
    const SlotRing ring({330, 330});
    EXPECT_EQ(ring.radius, 139);
    const struct {
        int slots;
        double step, size;
    } cases[] = {{1, 0, 40}, {6, 18.96, 40}, {7, 16.84, 35.85}, {8, 14.43, 30.02}, {9, 12.63, 26}};
    for (const auto& c : cases) {
        EXPECT_NEAR(ring.span(c.slots).step, c.step, 0.01);
        EXPECT_NEAR(ring.span(c.slots).size, c.size, 0.01);
    }
}

// ---- the planner

class PlannerTest : public FittingTest {
protected:
    Autofit& planner = screen().add<Autofit>(screen(), game());

    ItemCounts goods() { // everything within reach, in table order
        ItemCounts all;
        const auto add = [&](const ItemCounts& items) {
            for (const auto& [id, count] : items) all[id] += count;
        };
        for (const std::string_view container : {"hangar", "cargo", "drones"}) add(game().inv_items(container));
        add_fit(all, game().fitting);
        for (const FlightEntry& frigate : game().flights->hangar()) add_fit(all, frigate.fitting);
        return all;
    }
    static void add_fit(ItemCounts& all, const Fit& fit) {
        for (const std::string& module : fit)
            if (!module.empty()) ++all[module];
    }
    static std::map<std::string, long long> sorted(const ItemCounts& items) { return {items.begin(), items.end()}; }
    void expect_legal_fit(const HullDef& hull) {
        const std::vector<Slot> layout = GameData::slot_layout(hull);
        ASSERT_EQ(game().fitting.size(), layout.size());
        for (size_t i = 0; i < layout.size(); ++i) {
            const std::string& module = game().fitting[i];
            const bool legal = module.empty() ||
                               (GameData::module_slot(module) == layout[i] && GameData::module_fits_hull(module, hull));
            EXPECT_TRUE(legal) << module << " on " << hull.id;
        }
    }
};

TEST_F(PlannerTest, EveryHullIsFittedAndPaidFor) {
    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc) continue;
        fly(hull.id);
        for (const bool rich : {false, true}) {
            planner.owned_only = !rich;
            FitPlan plan = planner.make_plan();
            ASSERT_EQ(plan.slots.size(), game().fitting.size());
            game().stock->refill();
            game().credits = plan.cost;
            if (!planner.apply_refusal(plan, true)
                     .empty()) { // what is more than a shelf holds was bought the day before
                for (const PlanSlot& slot : plan.slots)
                    if (slot.src == PlanSlot::BUY) game().inv_add("hangar", slot.id, 1);
                for (const PlanDrone& line : plan.drones) game().inv_add("hangar", line.id, line.buy);
                plan = planner.make_plan();
            }
            auto expected = sorted(goods());
            if (plan.cost > 0) { // a refused plan changes nothing at all
                const Fit before = game().fitting;
                game().credits = plan.cost - 1;
                planner.apply(plan, true);
                EXPECT_EQ(last_message(), "Not enough credits for the missing modules");
                EXPECT_EQ(game().credits, plan.cost - 1);
                EXPECT_EQ(game().fitting, before);
                EXPECT_EQ(sorted(goods()), expected);
            }
            EXPECT_TRUE(rich || plan.cost == 0);
            for (const PlanSlot& slot : plan.slots) expected[std::string(slot.id)] += slot.src == PlanSlot::BUY;
            for (const PlanDrone& line : plan.drones) expected[std::string(line.id)] += line.buy;
            for (const PlanAmmo& line : plan.ammo) expected[std::string(line.id)] += line.n;
            std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
            game().credits = plan.cost;
            planner.apply(plan, true);
            EXPECT_EQ(game().credits, 0) << hull.id;
            EXPECT_EQ(sorted(goods()), expected) << hull.id;
            expect_legal_fit(hull);
            for (size_t i = 0; i < plan.slots.size(); ++i) EXPECT_EQ(game().fitting[i], plan.slots[i].id) << hull.id;
        }
    }
}

TEST_F(PlannerTest, NothingIsLostOrDoubled) {
    Random dice(7);
    planner.owned_only = true;
    for (const std::string_view hull : {"wren", "packhorse", "stronghold"}) {
        fly(hull);
        for (const std::string_view frigate : {"wren", "finch"}) game().add_ship_instance(frigate);
        for (int slot = 0; slot < 2 && game().flights->slots() > 0; ++slot)
            game().flights->load_frigate(slot, game().flights->candidates().front()->uid);
        for (const std::string_view id : {"pulse_laser_1", "rail_1", "afterburner_1", "armor_plate_1", "cap_laser_1",
                                          "cargo_expander_1", "drone_light_1", "fighter_lance_1"})
            game().inv_add(dice.chance(0.5) ? "hangar" : "cargo", id, 3);
        const auto before = sorted(goods());
        for (int i = 0; i < 400; ++i) {
            const ItemCounts here = game().inv_items(dice.chance(0.5) ? "hangar" : "cargo");
            const std::string item = here.empty() ? "" : (here.begin() + dice.whole(0, here.size() - 1))->first;
            const std::string_view from = dice.chance(0.5) ? "hangar" : "cargo";
            const int a = dice.whole(-1, 9), b = dice.whole(-1, 9);
            switch (dice.whole(0, 7)) {
            case 0: screen().fit_from(from, item, a); break;
            case 1: screen().fit_from(from, item); break;
            case 2: screen().unfit(a); break;
            case 3: screen()._unfit_all(); break;
            case 4: screen().unload_drone("drone_light_1", a, from); break;
            case 5: screen().edit_flight(a - 3); break;
            case 6: planner.apply(planner.make_plan(), dice.chance(0.5)); break;
            case 7: a == b ? undock(), dock() : game().move_item(from, "cargo", item, b); break;
            }
            ASSERT_EQ(sorted(goods()), before) << "step " << i << " in " << hull;
        }
    }
}

TEST_F(PlannerTest, WithoutPurchasesTheirSlotsStayEmpty) {
    have("pulse_laser_1");
    const FitPlan plan = planner.make_plan();
    ASSERT_GT(plan.cost, 0);
    planner.apply(plan, false);
    EXPECT_EQ(game().fitting[0], "pulse_laser_1");
    EXPECT_EQ(SpaceGame::fitted_count(game().fitting), 1);
    EXPECT_EQ(last_message(), "Autofit: 1 module fitted");
    undock();
    planner.apply(plan, false);
    EXPECT_EQ(last_message(), "Dock to refit your ship");
}

TEST_F(FittingTest, TheDialogNamesWhatIsOutOfStockAndOffersTheRest) {
    game().credits = 10'000'000;
    game().hangar().clear();
    fly("wren");
    game().stock->set_level("pulse_laser_1", 1);
    game().stock->set_level("drone_light_1", 0);
    screen().autofit_open();
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("out of stock here"));
    key(Key::ENTER);
    EXPECT_THAT(last_message(), StartsWith("Autofit: "));
    EXPECT_EQ(std::ranges::count(game().fitting, "pulse_laser_1"), 1);
    EXPECT_EQ(game().stock->left("pulse_laser_1"), 0);
    EXPECT_GE(game().credits, 0);
}

TEST_F(FittingTest, TheDialogSaysWhatIsMissing) {
    game().credits = 10;
    screen().autofit_open();
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("Buy & fit ("));
    EXPECT_TRUE(app().view().shows_text("Fit owned only"));
    key(Key::ENTER);
    EXPECT_EQ(game().credits, 10) << "the button is grey";
    key(Key::ESCAPE);
    game().credits = 10'000'000;
    screen().autofit_open();
    run_for(0.3);
    key(Key::ENTER);
    EXPECT_THAT(last_message(), StartsWith("Autofit: 6 modules fitted · bought "));
    EXPECT_LT(game().credits, 10'000'000);
}

} // namespace kt
