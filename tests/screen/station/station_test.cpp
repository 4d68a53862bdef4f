/*
 * Plays a docked pilot through the station's windows: clicks go to texts and buttons found among
 * the controls on the screen, and the tests then compare the game's state with what is shown. The
 * fixture adds a search for buttons that can be tied to one row of a list and scrolls until the
 * button can be clicked. The search itself neither waits nor moves anything, so time has to pass
 * between a change and a look at it. One test reads the handbook's text and checks it against the
 * key bindings instead.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "game/account.h"
#include "game/missions/missions.h"
#include "game/ships.h"
#include "game/structures.h"
#include "game/structures/structure.h"
#include "game/travel.h"
#include "screen/core/window_bar.h"
#include "screen/hud/ship_panel.h"
#include "screen/windows/handbook.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/repair_window.h"
#include "screen/windows/ship_tree_window.h"
#include "screen/windows/shipyard.h"
#include "screen/windows/station_panel.h"
#include "tests/screen/screen_test.h"

namespace kt {

class StationTest : public ScreenTest {
protected:
    // Goes down through the parts, so a row says whatever a label deep inside it says, and so does
    // the list around the row. Visibility isn't checked here.
    static bool says(const Control* control, std::string_view what) {
        const auto* label = control->as<Label>();
        return (label && trimmed(label->text()).starts_with(what)) ||
               std::ranges::any_of(control->controls(), [&](const Control* part) { return says(part, what); });
    }
    // The button that reads like that; with `beside` in the row whose text begins so.
    static Button* find_button(const Control& below, std::string_view text, std::string_view beside = "") {
        // Only direct children of a control that says `beside` may match. A list says "Pebble" as
        // soon as one of its rows does, but the button in the row of "Messenger" is judged by its
        // own row and passed over.
        const bool here = beside.empty() || says(&below, beside);
        for (Control* child : below.controls()) {
            // Leaves out everything below a hidden control too, such as a page that isn't shown.
            if (!child->visible()) continue;
            // A beginning is enough: "Sell" also finds "Sell 4,000 CR". The first match in the
            // order of the controls wins.
            if (auto* button = child->as<Button>(); button && here && trimmed(button->text()).starts_with(text))
                return button;
            if (Button* found = find_button(*child, text, beside)) return found;
        }
        return nullptr;
    }
    // The same, with the wheel turned until it is in view.
    Button& reach(Control& window, std::string_view text, std::string_view beside = "") {
        // Lets the window follow the last click before its controls are searched.
        run_for(0.1);
        Button* button = find_button(window, text, beside);
        // Callers get a reference, so a missing button has to end the test here, with both texts
        // in the message.
        if (!button) throw std::runtime_error(strf("no button '%s' beside '%s'", text, beside));
        const Vec2 middle = window.canvas_rect().center();
        // The wheel acts where the pointer is, so it has to be over the window first.
        move(middle);
        for (int turns = 0; turns < 200; ++turns) {
            // Read anew after every turn, because scrolling moves the button.
            const Vec2 at = button->canvas_rect().center();
            // Asks what a click there would hit: a button that is scrolled out or covered has a
            // place too, but isn't what is found at it.
            if (app().view().control_at(at) == button) break;
            // y grows downwards: with the middle at 300, a button at 100 lies above it and needs
            // the wheel up.
            turn_wheel(at.y < middle.y ? MouseButton::WHEEL_UP : MouseButton::WHEEL_DOWN);
        }
        return *button;
    }
    void press_button(Control& window, std::string_view text, std::string_view beside = "") {
        click(reach(window, text, beside));
    }
    // A tile of the station, or a row of the window bar.
    void press_text(std::string_view text) { click(place_of(text)); }
};

// The pilot begins with one ship, buys a Pebble ("finch") and a Messenger ("dart"), which makes
// three, and sells the Pebble, which leaves two. Each step needs the state left by the one before.
TEST_F(StationTest, ADockedPilotBuysBoardsSellsRepairsAndLeaves) {
    game().account.receive(30'000, "Found on the dock");
    EXPECT_TRUE(shows("Meridian Trade Hub  ·  Halcyon") && shows("high-sec") && shows("1 ship here"));
    press_text("SHIPYARD");
    Control& yard = hud().window<Shipyard>();
    press_button(yard, "Buy", "Pebble");
    EXPECT_EQ(game().flown().type, "finch") << "a bought ship is boarded";
    press_button(yard, "Leave ship");
    EXPECT_FALSE(game().ships.aboard);
    // `reach` is used for its scrolling: the row has to be in view before a point 120 to the left
    // of the button can be clicked.
    const Button& buy = reach(yard, "Buy", "Messenger");
    click(buy.canvas_rect().center() - Vec2(120, 0), MouseButton::RIGHT); // on the row beside it
    choose("Buy into ship hangar");
    // The ship that was left is still the flown one, so buying into the hangar must not change the
    // type.
    EXPECT_EQ(game().flown().type, "finch");
    // The "#" picks the row of a ship that is owned; the one for sale has the bare name.
    press_button(yard, "Board", "Messenger #");
    EXPECT_TRUE(game().ships.aboard && game().flown().type == "dart");
    press_button(yard, "Sell 4,000 CR", "Pebble #");
    EXPECT_EQ(game().ships.count(), 3u) << "it asks first";
    // Searched within the popup only, because the yard behind it has texts that begin with "Sell"
    // as well.
    click(place_of("Sell", app().view().top_popup()));
    press_button(yard, "X");
    EXPECT_TRUE(shows("2 ships here"));

    press_text("Wallet");
    for (const char* line : {"Bought ship: Pebble", "Sold ship: Pebble", "+4,000", "-8,000"}) EXPECT_TRUE(shows(line));
    press_text("Wallet");

    // Damage and missing charge give the repair something to restore, in two values that are
    // checked apart.
    ship().armor /= 2;
    ship().cap /= 2;
    press_text("REPAIR");
    press_button(hud().window<RepairWindow>(), "Repair all damage");
    EXPECT_EQ(ship().armor, ship().max_armor);
    EXPECT_EQ(ship().cap, ship().max_cap);
    EXPECT_TRUE(shows("Your ship is in perfect condition.") && shows("Ship is sound"));

    press_button(hud().window<StationPanel>(), "UNDOCK");
    EXPECT_FALSE(game().is_docked());
}

// Leaving the ship changes what the yard has to show, and that must not throw the list back to its
// top.
TEST_F(StationTest, TheShipyardStaysWhereItWasScrolledTo) {
    game().account.receive(100'000, "Found on the dock");
    press_text("SHIPYARD");
    auto& yard = hud().window<Shipyard>();
    press_button(yard, "Buy", "Messenger");
    // The row's height on the canvas stands for the scroll position: it would move if the list
    // jumped.
    const double before = find_button(yard, "Buy", "Messenger")->canvas_rect().y;
    game().ships.leave();
    run_for(0.1);
    EXPECT_EQ(find_button(yard, "Buy", "Messenger")->canvas_rect().y, before);
    Button* locked = find_button(yard, "Locked");
    ASSERT_TRUE(locked);
    EXPECT_TRUE(locked->disabled());
    EXPECT_THAT(locked->tooltip(), StartsWith("Needs the "));
}

static double scrolled(const Control& from) { // all areas below it, together
    const auto* area = from.as<Scroll>();
    double down = area ? area->scroll().y : 0;
    // One sum for the whole window, so a test needn't know which of the areas took the wheel.
    for (const Control* child : from.controls()) down += scrolled(*child);
    return down;
}

TEST_F(StationTest, PagesWithHullsBeginAtTheirTop) {
    // Each call leaves its page scrolled down, so the next page would begin too low if it took
    // over the position.
    const auto scroll = [&](Control& window) {
        run_for(0.1);
        EXPECT_EQ(scrolled(window), 0);
        move(window.canvas_rect().center());
        turn_wheel(MouseButton::WHEEL_DOWN);
        EXPECT_GT(scrolled(window), 0);
    };
    auto& yard = hud().window<Shipyard>();
    auto& tree = hud().window<ShipTreeWindow>();
    // The second round goes back by the other link, so both pages of the yard are entered by a
    // click after the one before was scrolled.
    for (const char* other : {"Ship tree", "Ships & sales"}) {
        yard.open();
        scroll(yard);
        click(place_of(other, &yard));
        scroll(yard);
        yard.close();
        tree.open();
        scroll(tree);
        tree.close();
    }
}

// Both windows are minimized and a menu of the window bar is open at the moment of undocking: none
// of it may be left in space, neither row nor menu.
TEST_F(StationTest, NothingOfTheStationFollowsIntoSpace) {
    auto& yard = hud().window<Shipyard>();
    auto& station = hud().window<StationPanel>();
    yard.open();
    yard.minimize();
    press_button(station, "_");
    EXPECT_TRUE(station.minimized());
    press_text("Station");
    EXPECT_TRUE(station.visible());
    station.minimize();
    click(place_of("Shipyard", hud().window_bar->panel), MouseButton::RIGHT);
    ASSERT_TRUE(offers("Restore"));
    undock();
    EXPECT_FALSE(offers("Restore"));
    for (const WindowBarEntry& row : hud().window_bar->entries())
        EXPECT_TRUE(row.window != &station && row.window != &yard) << row.name;
    // Asking for a service in space must not open its window either.
    hud().open_service("Repair");
    EXPECT_FALSE(hud().opened<RepairWindow>());
    dock();
    // It was minimized before the undocking, yet docking shows it again.
    EXPECT_TRUE(station.visible());
}

TEST_F(StationTest, WindowsThatStayOpenMakeWayForTheShipsPanel) {
    hud().window<MissionWindow>().open();
    run_for(0.2);
    undock();
    run_for(0.2);
    ASSERT_TRUE(hud().window<MissionWindow>().visible());
    EXPECT_EQ(hud().window<MissionWindow>().rect().intersection(hud().ship_panel->rect()).h, 0);
}

TEST_F(StationTest, APlayersOwnStationSellsNothing) {
    visit("Morrow Deep");
    // The record comes first, since the station to dock at is spawned from it.
    game().structures.records.push_back({.uid = 1, .type = "outpost", .system = "Morrow Deep", .name = "Home"});
    game().travel.dock(game().structures.spawn(game().structures.records.back()));
    // Gives the yard a ship to board, the one thing that must still be possible here.
    game().ships.add("finch");
    auto& yard = hud().window<Shipyard>();
    yard.open();
    EXPECT_TRUE(shows("No shipyard here. Buy ships at an NPC station.") && shows("null-sec"));
    EXPECT_TRUE(find_button(yard, "Board", "Pebble #"));
    for (const char* text : {"Sell", "Buy", "Locked"}) EXPECT_FALSE(find_button(yard, text));
}

TEST_F(StationTest, TheHandbookNamesKeysThatExistAndFollowsThem) {
    const std::string text = strf("%s%s", Handbook::TEXT, Handbook::WITH_MOUSE_AND_KEYS);
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        // Skips the brace and the sign after it. In "{@walk_toggle}" the braces are at 0 and 13,
        // so the name starts at 2 and has 13 - 0 - 2 = 11 letters. With "@" it names an action,
        // otherwise a key.
        const std::string name = text.substr(at + 2, text.find('}', at) - at - 2);
        if (text[at + 1] == '@')
            EXPECT_TRUE(Controls::definition(name)) << name;
        else
            EXPECT_TRUE(Controls::instance->compose(std::span(&name, 1))) << name;
    }

    hud().window<Handbook>().toggle();
    const auto place = [&] {
        run_for(0.1);
        for (const auto& drawn : app().view().texts())
            if (drawn.text.find("stops the ship") != text.npos) return drawn.at.x;
        return -1.0;
    };
    // The picture of the key pushes the words after it to the right, so their x tells whether it
    // is drawn.
    const double behind_key = place();
    Controls::instance->unbind("kt_stop", 0);
    EXPECT_LT(place(), behind_key) << "without a key there is no picture before the words";
}

} // namespace kt
