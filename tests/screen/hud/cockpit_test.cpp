/*
 * Tests the instruments that a ship is flown with. The gauge and the location text are tested
 * alone, with readings and times made up for them. CockpitTest sits in a running game instead: it
 * clicks what the panels show, then reads the outcome from the ship, the panels or the last
 * message. Its helpers look a button up by key or words when it is needed, since another ship or a
 * weapon group changes which buttons the bar has.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/account.h"
#include "game/core/weapon_groups.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/goods_menus.h"
#include "screen/hud.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/module_bar.h"
#include "screen/hud/module_button.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/ship_gauge.h"
#include "screen/hud/ship_panel.h"
#include "screen/ship_menus.h"
#include "screen/windows/weapon_groups_window.h"
#include "sim/stargate.h"
#include "tests/engine/ui/find.h"
#include "tests/screen/screen_test.h"

namespace kt {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

TEST(ShipGauge, KeepsWhatWasJustLostInSight) {
    DamageGhost shield;
    shield.update(0.8, 1000);
    EXPECT_EQ(shield.reaches(), 0.8);
    EXPECT_EQ(shield.since_hit(1000), DamageGhost::SHAKE) << "the first look is no hit";
    // The hit takes the shield from 0.8 to 0.5, and 399 later the ghost still stands at 0.8. At
    // 2650 it has gone half of the way, 0.8 less 0.15, and by 4000 it has caught up.
    shield.update(0.5, 2000);
    shield.update(0.5, 2399);
    EXPECT_EQ(shield.reaches(), 0.8);
    shield.update(0.5, 2650);
    EXPECT_NEAR(shield.reaches(), 0.65, 1e-9);
    shield.update(0.4, 2650);
    EXPECT_NEAR(shield.reaches(), 0.65, 1e-9) << "the next hit begins where the ghost was";
    shield.update(0.4, 4000);
    EXPECT_EQ(shield.reaches(), 0.4);
    shield.update(0.9, 4100);
    EXPECT_EQ(shield.reaches(), 0.9) << "what comes back has no ghost";
    // The last hit was 1450 ago, yet the answer is SHAKE again, the same as when there was no hit.
    EXPECT_EQ(shield.since_hit(4100), DamageGhost::SHAKE);
}

TEST(ShipGauge, SoundsTheAlarmBelowAThirdOfTheHull) {
    // Draws on a canvas of its own and collects the words, so the gauge can be read without a
    // game.
    const auto shown = [](const GaugeReading& reading) {
        Canvas canvas;
        draw_gauge(canvas, {340, 128}, reading);
        std::vector<std::string> texts;
        for (const Canvas::Text& text : canvas.texts()) texts.push_back(text.text);
        return texts;
    };
    GaugeReading reading{.max_cap = 0, .hold = 0}; // a ship without either
    // This layer is the hull. The limit is 0.35, and 0.35 itself still counts as sound.
    reading.layers[2].share = 0.35;
    EXPECT_THAT(shown(reading), Contains("SYSTEMS NOMINAL"));
    reading.layers[2].share = 0.349;
    EXPECT_THAT(shown(reading), Contains("HULL CRITICAL"));
    EXPECT_THAT(shown(reading), Not(Contains("SYSTEMS NOMINAL")));
}

TEST(LocationPanel, TellsTheWay) {
    const struct {
        size_t jumps;
        bool autopilot, docked;
        const char* end;
    } cases[] = {
        {0, false, false, "m3\n"},
        {0, false, true, "Docked[/color]"},
        {1, false, true, "1 jump to Aster[/color]"},
        {2, true, false, "2 jumps to Aster[/color]  [color=#7fd0f0]AUTOPILOT[/color]"},
    };
    for (const auto& c : cases) {
        const LocationReading reading{.system = "Halcyon",
                                      .destination = "Aster",
                                      .jumps = c.jumps,
                                      .autopilot = c.autopilot,
                                      .docked = c.docked};
        EXPECT_THAT(reading.text(), EndsWith(c.end));
    }
}

class CockpitTest : public ScreenTest {
protected:
    ShipPanel& panel() { return *Hud::instance->ship_panel; }
    ModuleButton& button(std::string_view key) {
        const auto& buttons = panel().modules->buttons();
        const auto found = std::ranges::find(buttons, key, &ModuleButton::key);
        // Ends the test with the missing key in its message, where a null would have to be checked
        // at each use.
        if (found == buttons.end()) throw std::runtime_error(strf("no button %s", key));
        return **found;
    }
    std::vector<std::string> keys() {
        std::vector<std::string> keys;
        for (const ModuleButton* button : panel().modules->buttons()) keys.push_back(button->key());
        return keys;
    }
    void click_on(std::string_view text, Control& below) {
        const Button* button = find_shown<Button>(below, text);
        // A failed ASSERT leaves just this helper, and the test goes on behind the call.
        ASSERT_TRUE(button) << text;
        click(*button);
    }
};

TEST_F(CockpitTest, IsFlownWithTheMouse) {
    click(*panel().gauge, MouseButton::RIGHT);
    choose("Undock");
    ASSERT_FALSE(game().is_docked());

    const Rect slider = panel().speed->canvas_rect();
    // The middle of the slider stands for half speed. The tolerance allows for a click that does
    // not hit it exactly.
    click(slider.center());
    EXPECT_NEAR(ship().speed_fraction, 0.5, 0.03);
    click(*panel().gauge, MouseButton::RIGHT);
    choose("Full speed");
    EXPECT_EQ(panel().speed->value(), 100);
    click_on("Stop", panel());
    EXPECT_EQ(ship().nav, Nav::STOP);

    game().ship_orders.select(&nearest("gate"));
    // The selection panel needs a step to show the gate before its buttons can be clicked.
    step();
    click_on("Set Dest.", *Hud::instance->selection);
    EXPECT_EQ(game().pilot.destination, nearest<Stargate>().destination);
    click_on("Warp To", *Hud::instance->selection);
    run_for(0.1);
    EXPECT_EQ(hud().status_label->text(), "ALIGNING TO WARP");
}

TEST_F(CockpitTest, NumbersThatChangeDontMoveTheCommandsBelow) {
    undock();
    Ship& other = game().pirates.add("rowan"); // a class with a long name
    other.faction = ShipFaction::NONE;
    other.set_position(ship().position() + Vec3(600, 0, 0));
    // Gives the place of the Orbit button once the selection is shown. The health is set on the
    // other ship even when something else is selected.
    const auto place = [&](SpaceObject& selected, double health) {
        other.shield = health * other.max_shield;
        other.armor = health * other.max_armor;
        other.hull = health * other.max_hull;
        game().ship_orders.select(&selected);
        step(), step();
        return find_shown<Button>(*Hud::instance->selection, "Orbit")->canvas_rect();
    };
    // With little health the numbers are short and fit on one line; at full health they need a
    // second, which pushes the button down. Going back to short numbers must keep that room for
    // the same ship, and another selection gives it up.
    const Rect damaged = place(other, 0.05), sound = place(other, 1);
    EXPECT_GT(sound.y, damaged.y) << "below a second line";
    EXPECT_EQ(place(other, 0.05), sound);
    EXPECT_EQ(place(nearest("station"), 0.05), damaged) << "one that needs a single line";
}

// A stopped ship keeps its throttle, and the slider stands there already.
TEST_F(CockpitTest, TheSliderStartsAShipAtTheSpeedWhereItStands) {
    undock();
    const Rect slider = panel().speed->canvas_rect();
    // Two ways to press the slider at its right end, where it stands already: with the mouse and
    // with the pad.
    const std::function<void()> presses[] = {
        [&] {
            click({slider.right() - 4, slider.center().y});
        },
        [&] {
            while (panel().speed->focus_mode != FocusMode::ALL) pad(PadButton::BACK);
            // The slider takes the focus only after the Back presses above have let it.
            panel().speed->grab_focus();
            pad(PadButton::RIGHT);
        },
    };
    for (const auto& press : presses) {
        // An order followed by a stop leaves the ship at rest with the slider at 100. The press
        // then changes no value, so a slider that heard only changes would not start the ship.
        game().ship_orders.approach(&nearest("gate"));
        game().ship_orders.stop();
        step();
        ASSERT_EQ(panel().speed->value(), 100);
        press();
        EXPECT_EQ(ship().nav, Nav::FREE);
        EXPECT_EQ(ship().speed_fraction, 1);
        // The same press must not take away an order that the ship is following.
        game().ship_orders.approach(&nearest("gate"));
        press();
        EXPECT_EQ(ship().nav, Nav::APPROACH) << "it has its order";
    }
}

TEST_F(CockpitTest, TheMiningLaserIsSwitchedOnTheBar) {
    fly("mule", {"miner_1"});
    undock();
    // The rock has to be near for the lock, and the laser is switched on with that lock.
    put_near(nearest("asteroid"), 20);
    ASSERT_TRUE(lock(nearest("asteroid")));
    click(button("high_1"));
    EXPECT_TRUE(ship().modules[0].active);
    click(button("high_1"), MouseButton::RIGHT);
    choose("Deactivate");
    EXPECT_FALSE(ship().modules[0].active);
}

TEST_F(CockpitTest, TwoGunsFireWithOneKey) {
    fly("mule", {"pulse_laser_1", "miner_1", "pulse_laser_1"});
    undock();
    // The empty middle slots have keys as well.
    EXPECT_THAT(keys(), ElementsAre("high_1", "high_2", "high_3", "mid_1", "mid_2", "mid_3"));
    click(*panel().modules->controls().front()->controls().front(), MouseButton::RIGHT); // "HIGH"
    auto* groups = hud().opened<WeaponGroupsWindow>();
    ASSERT_TRUE(groups);
    click_on("All weapons: 1", *groups);
    // The lasers in high_1 and high_3 become group_1. The miner between them is not part of the
    // group and keeps its own key.
    EXPECT_THAT(keys(), ElementsAre("group_1", "high_2", "mid_1", "mid_2", "mid_3"));

    Ship& pirate = game().pirates.add(GameData::faction_hulls("syndicate", "frigate").front());
    // The target has to outlive the shots, or the guns might stop before they are counted.
    pirate.invulnerable = true;
    put_near(pirate, 20);
    ASSERT_TRUE(lock(pirate));
    // Places 0 and 2 hold the lasers and 1 the miner, so the sum is 2 when both guns fire.
    const auto firing = [&] { return ship().modules[0].active + ship().modules[2].active; };
    key(Key::N1);
    EXPECT_EQ(firing(), 2) << last_message();
    click(button("group_1"));
    EXPECT_EQ(firing(), 0);
}

TEST_F(CockpitTest, ASiegeShowsItsTimeClearOfItsFuel) {
    fly("leviathan", {"siege_1"});
    game().flown().cargo_items = {{"siege_fuel", 290}};
    undock();
    game().ship_orders.toggle_module(0);
    run_for(1.5);
    // The same number may stand elsewhere on the screen, so only text that begins within the
    // button counts.
    const auto drawn = [&](std::string_view text) {
        for (const Canvas::Text& shown : app().view().texts())
            if (shown.text == text && button("high_1").canvas_rect().contains(shown.at)) return shown;
        throw std::runtime_error(strf("no %s on the button", text));
    };
    // After 1.5 seconds the button shows 59, and 280 of the 290 fuel are left, so the start has
    // used 10. The right end of the time must lie left of where the fuel begins.
    const Canvas::Text time = drawn("59");
    EXPECT_LT(time.at.x + Font::regular().width(time.text, time.size), drawn("280").at.x);
}

TEST_F(CockpitTest, PassiveModulesTakeAKeyButNoButton) {
    // The list fills one high, two middle and three low slots in that order. The expander in low_1
    // is passive and low_2 is empty, so neither gets a button, yet the hardener stays low_3 and
    // does not move up.
    fly("ox", {"", "", "", "cargo_expander_1", "", "armor_hardener_em_1"});
    EXPECT_THAT(keys(), ElementsAre("high_1", "mid_1", "mid_2", "low_3"));
    EXPECT_TRUE(button("mid_1").disabled()) << "nothing is fitted there";
}

TEST_F(CockpitTest, MenusOfOwnedThingsOfferWhatWorks) {
    SpaceGame& g = game();
    open_owned_ship_menu(*Hud::instance, g.pilot.ship);
    choose("Leave ship");
    EXPECT_FALSE(g.ships.aboard);
    open_owned_ship_menu(*Hud::instance, g.pilot.ship);
    choose("Board");
    EXPECT_TRUE(g.ships.aboard);

    fly("mule");
    g.account.credits = 1'000'000;
    g.stores.hangar()["miner_1"] = 1;
    open_purchase_menu(*Hud::instance, "miner_1");
    // The menu was opened while there was money, so its entry can still be chosen. The purchase
    // must check the credits again at that moment.
    g.account.credits = 0;
    choose("Buy and fit");
    EXPECT_EQ(last_message(), "Not enough credits");
    EXPECT_EQ(g.flown().fitting[0], "") << "the spare one stays in the hangar";
    g.account.credits = 1'000'000;
    open_purchase_menu(*Hud::instance, "miner_1");
    choose("Buy and fit");
    EXPECT_EQ(last_message(), "Purchased Mining Beam I");
    EXPECT_EQ(g.flown().fitting[0], "miner_1");
}

} // namespace kt
