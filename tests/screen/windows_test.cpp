/*
 * Tests how the windows and panels of the screen share their room: where they open, how they are
 * dragged, resized, stacked, minimized and closed, and what of this is saved in ui_layout.json.
 * Most tests act through the pointer and keys, let some frames run so that the layout can settle,
 * and then compare rectangles. Docking and undocking matter throughout, as they change which
 * panels must stay in sight. Places measured before a restart are compared with windows fetched
 * anew after it. The last tests work out placement from bare rectangles.
 */
#include <nlohmann/json.hpp>

#include "engine/base/files.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "game/fleet/fleet.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "screen/context_menu.h"
#include "screen/core/placement.h"
#include "screen/core/places.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/core/window_bar.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/ship_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/window_layout.h"
#include "screen/window_list.h"
#include "screen/windows/fleet_window.h"
#include "screen/windows/handbook.h"
#include "screen/windows/info_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/orders_window.h"
#include "screen/windows/station_panel.h"
#include "tests/screen/blank_window.h"
#include "tests/screen/screen_test.h"

namespace kt {

using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;

class WindowsTest : public ScreenTest {
protected:
    // NUMBER tells blank windows apart, so a test that needs two at once opens them with different
    // numbers. The frames run afterwards give the window time to reach its place before its
    // rectangle is read.
    template <int NUMBER = 0> Window& open(std::string_view title, double width = 300, double height = 200) {
        Window& win = blank_window<NUMBER>(hud(), title, width, height);
        win.open();
        run_for(0.3);
        return win;
    }
    // The list of open windows begins with the one in front.
    bool is_top(const Window& window) { return hud().open_windows().front() == &window; }
    // Reads what is on disk, not what the screen remembers. A file that is missing is parsed as
    // empty text.
    Json layout() {
        Json saved;
        parse_json(read_file(user_file("ui_layout.json")).value_or(""), saved);
        return saved;
    }
};

TEST_F(WindowsTest, AWindowStaysWhereItWasPut) {
    Window* win = &open("NOTES");
    for (const Vec2& at : {Vec2(100, 15), Vec2(2, 100)}) { // its face and its edge
        move(win->position() + at);
        press();
        // A press that wanders by a pixel or two is still a click. If it counted as a drag, the
        // layout file would be written.
        move(win->position() + at + Vec2(1, 2)); // nobody's hand is quite still
        release();
    }
    EXPECT_FALSE(file_exists(user_file("ui_layout.json"))) << "a click moves nothing";

    const Vec2 before = win->position();
    drag(before + Vec2(100, 15), before + Vec2(160, 55));
    EXPECT_EQ(win->position(), before + Vec2(60, 40));
    drag(win->position() + Vec2(2, 100), win->position() + Vec2(-48, 100)); // by the left edge
    // The first drag added (60, 40). The left edge then goes from 2 to -48, that is 50 to the
    // left: x ends at 60 - 50 = 10, and the width grows from 300 to 350 while the right edge
    // stays.
    EXPECT_EQ(win->rect(), Rect(before.x + 10, before.y + 40, 350, 200));
    const Rect put = win->rect();

    restart();
    run_for(0.3);
    // The window is asked for again, as the pointer from before the restart must not be used any
    // more.
    win = &open("NOTES");
    EXPECT_EQ(win->rect(), put);
    hud().places->reset();
    EXPECT_FALSE(file_exists(user_file("ui_layout.json")));
    EXPECT_EQ(last_message(), "Window layout reset");
    run_for(0.2);
    EXPECT_NE(win->rect(), put);
}

TEST_F(WindowsTest, AWindowReturnsToItsPlaceWithTheLargeScreen) {
    const Window& win = open("NOTES");
    drag(win.position() + Vec2(100, 15), {1200, 700});
    const Rect put = win.rect();
    app().view().set_pixel_size(1000, 620);
    run_for(0.3);
    // A rectangle that equals its own intersection with the screen lies wholly on it. The other
    // tests use the same comparison.
    EXPECT_EQ(hud().own_rect().intersection(win.rect()), win.rect());
    app().view().set_pixel_size(1280, 800);
    run_for(0.3);
    // Being pushed inwards by the small screen must not replace the place the player chose.
    EXPECT_EQ(win.rect(), put);
}

TEST_F(WindowsTest, AFurtherPageThatGrowsStaysOnTheScreen) {
    undock();
    for (const char* kind : {"gate", "station"}) hud().info_page().show_object(nearest(kind)), run_for(0.3);
    InfoWindow& page = *hud().info_windows().back();
    // The page will be 10 lower than the screen is high, so it would still fit if it began at 10
    // or above. Only from further down does its growth force it to move.
    ASSERT_GT(page.position().y, 10);
    page.set_custom_minimum({0, hud().size().y - 10});
    run_for(0.3);
    EXPECT_EQ(hud().own_rect().intersection(page.rect()), page.rect());
}

TEST_F(WindowsTest, AClickAnywhereInAWindowBringsItToTheFront) {
    Window &back = open<0>("A"), &front = open<1>("B");
    ASSERT_LT(back.index(), front.index());
    // The button fills the window and takes the click itself, yet the window has to come forward.
    back.add<Button>("All over it");
    click(back.position() + Vec2(20, 12));
    EXPECT_GT(back.index(), front.index());
}

TEST_F(WindowsTest, PanelsStayBehindWindowsAndWindowsBehindMessages) {
    undock();
    game().msg("Rail off");
    const Window& win = open("NOTES");
    // Clicking is what brings a window to the front; the panel must not get past the window by it.
    click(hud().ship_panel->position() + Vec2(20, 7.5));
    // The position among the HUD's controls stands for the height: what comes later in the list
    // lies above.
    const auto height = [&](const Control& part) { return std::ranges::find(hud().controls(), &part); };
    EXPECT_LT(height(*hud().ship_panel), height(win));
    EXPECT_LT(height(win), height(*hud().feed));
}

// Some of them find their own places, and must not do so under the hand.
TEST_F(WindowsTest, PanelsGoWhereTheyAreDragged) {
    undock();
    hud().dps_meter->set_enabled(true);
    for (const std::string_view key : {"info", "selected", "ship", "zoom", "winbar", "local", "dps_meter"}) {
        run_for(0.5); // they make room for what moved last
        Control& panel = **hud().places->draggables.find(key);
        const Vec2 from = panel.position(), face(7.5);
        // Leads each panel towards the middle, so that no edge of the screen stops it: one at
        // (900, 500) goes by (-40, -60), one at (10, 10) by (40, 60).
        const Vec2 way(from.x > 640 ? -40 : 40, from.y > 400 ? -60 : 60);
        // Without this the press could land on something that covers the panel.
        panel.raise();
        move(from + face);
        press();
        for (double part = 0; part <= 1; part += 0.05) move(from + face + way * part);
        // Adding 0.05 again and again is not exact and may miss 1, so the last step goes to the
        // end itself.
        move(from + face + way);
        release();
        EXPECT_LT(distance(panel.position(), from + way), 0.1) << key;
    }
}

TEST_F(WindowsTest, AMovedPanelPushesNothingOffTheScreen) {
    // Run after the drag and again after a restart, since a saved layout is applied to panels that
    // are built anew. A window of 900 must still get its full width, so the moved panels may not
    // squeeze the room for windows either.
    const auto look = [&](std::string_view when) {
        run_for(1);
        for (const std::string_view key : {"info", "winbar", "local"}) {
            const Rect area = hud().window_layout->area_of(key);
            EXPECT_EQ(hud().own_rect().intersection(area), area) << key << when;
        }
        EXPECT_FALSE(hud().window_layout->area_of("info").overlaps(hud().window_layout->area_of("local"))) << when;
        EXPECT_EQ(hud().own_rect().intersection(hud().feed->rect()), hud().feed->rect()) << when;
        Window& wide = open("WIDE", 900);
        EXPECT_EQ(wide.size().x, 900) << when;
        wide.close();
    };
    const struct {
        std::string_view key;
        Vec2 from, by; // `from` its upper left corner, or below 0 from its foot
    } moves[] = {{"winbar", {40, 12}, {1150, 0}}, {"info", {200, 12}, {0, 520}}, {"info", {200, -2}, {0, 600}}};
    for (const auto& [key, from, by] : moves) {
        // Each case begins with the standard layout in space; otherwise the drag before it would
        // decide where this one starts.
        hud().places->reset();
        if (game().is_docked()) undock();
        run_for(1);
        const Rect area = hud().window_layout->area_of(key);
        // With `from` at {200, -2} the drag takes hold 2 above the lower edge, with {200, 12} it
        // does so 12 below the upper one.
        const Vec2 at(area.x + from.x, from.y < 0 ? area.bottom() + from.y : area.y + from.y);
        drag(at, at + by);
        look(" after a drag");
        restart();
        look(" after a restart");
    }
}

TEST_F(WindowsTest, TheStationStandsWhereItDidAfterADeath) {
    const auto place = [&] { return hud().window<StationPanel>().position(); };
    run_for(1);
    const Vec2 before = place();
    undock();
    run_for(1);
    ship().die(nullptr);
    // Death brings the pilot back to a station after a while, so the test waits for that, for 10
    // seconds at most.
    ASSERT_TRUE(run_until([&] { return game().is_docked(); }, 10));
    run_for(1);
    EXPECT_EQ(place(), before);
}

TEST_F(WindowsTest, NoPanelFollowsTheMouseAfterATapOnACardInIt) {
    const Control& panel = *hud().location;
    const Vec2 before = panel.position(), portrait = before + Vec2(25);
    // Makes sure that the tap really meets the portrait and not the bare panel around it.
    ASSERT_TRUE(app().view().control_at(portrait)->as<Portrait>());
    finger = true;
    click(portrait);
    EXPECT_FALSE(hud().places->is_dragged(panel));
    finger = false;
    key(Key::ESCAPE); // from the screen that it has opened
    // The pointer now moves with nothing pressed, first a little and then by 20. If the tap had
    // left a drag behind, the panel would come along.
    for (const double x : {0.0, 5.0, 20.0}) move(portrait + Vec2(x, 0));
    EXPECT_EQ(panel.position(), before);
}

TEST_F(WindowsTest, ADamagedLayoutHurtsNobodyAndIsKept) {
    // Each entry is broken in its own way: a text for a number, too few numbers, values far
    // outside the screen, a key that no window here uses, and a number in place of a list.
    write_file(user_file("ui_layout.json"),
               R"({"win_A": ["x", 5], "win_B": [1], "win_C": [90000, -5, 1e9, 3], "gone": [1, 2], "win_D": 7})");
    restart();
    run_for(0.3);
    for (const std::string_view title : {"A", "B", "D"}) EXPECT_FALSE(hud().places->placed(strf("win_%s", title)));
    // This entry does consist of four numbers, so it is only required that the window ends up
    // wholly on the screen.
    const Window& far = open<0>("C");
    EXPECT_EQ(far.rect().intersection(hud().own_rect()), far.rect());
    Window& win = open<1>("A");
    drag(win.position() + Vec2(100, 15), win.position() + Vec2(130, 15));
    // Dragging A writes the file again. Entries that could not be used or belong to nobody must
    // come through that unchanged.
    EXPECT_EQ(layout()["gone"], Json({1, 2}));
    EXPECT_EQ(layout()["win_D"], 7);
    EXPECT_TRUE(hud().places->placed("win_A"));
}

TEST_F(WindowsTest, AWindowThatClosesUnderTheHandIsLetGo) {
    Window& win = open("NOTES");
    move(win.position() + Vec2(100, 15));
    press();
    move(win.position() + Vec2(120, 15));
    // Hidden while the button is still down, and the button isn't released afterwards. The drag
    // has to end with the hiding, or the window would jump to the pointer when it moves again.
    win.hide();
    EXPECT_FALSE(hud().places->is_dragged(win));
    win.show();
    const Vec2 at = win.position();
    move(at + Vec2(300, 100));
    EXPECT_EQ(win.position(), at);
}

TEST_F(WindowsTest, WindowsOpenBesideEachOther) {
    undock();
    const Window& first = open<0>("FIRST", 240, 160);
    const Window& second = open<1>("SECOND", 240, 160);
    const Rect covered = first.rect().intersection(second.rect());
    // The area is compared, not the sides, so windows that share just an edge pass.
    EXPECT_EQ(covered.w * covered.h, 0);
    for (const Window* win : {&first, &second}) {
        EXPECT_EQ(hud().own_rect().intersection(win->rect()), win->rect());
        // A point in the middle of the screen, grown by 50, gives the square from (590, 350) to
        // (690, 450).
        EXPECT_FALSE(win->rect().overlaps(Rect{640, 400}.grown(50))) << "there flies the player's ship";
    }
}

TEST_F(WindowsTest, AWindowOpensWhereItDidHoweverMuchIsSaid) {
    run_for(10); // until the first ones are gone
    // At 640 of the screen's height the window leaves little room for messages, so a place that
    // depended on their number would show here.
    Window& win = open("NOTES", 600, 640);
    const Vec2 at = win.position();
    for (const int lines : {1, 8}) {
        win.close();
        for (int i = 0; i < lines; ++i)
            game().msg(strf("Rail %d off: the target is out of its range, and far behind you", i));
        EXPECT_EQ(open("NOTES", 600, 640).position(), at);
    }
}

TEST_F(WindowsTest, WindowsInSpaceLeaveInstrumentsAndNewsInSight) {
    undock();
    for (const auto& [width, height] : {std::pair(1280, 800), std::pair(1366, 768), std::pair(1920, 1080)}) {
        app().view().set_pixel_size(width, height);
        run_for(0.2);
        // The newest message stands at the foot of the feed, so its lowest 18 pixels are what has
        // to stay readable. Older lines may be covered.
        const Rect feed = hud().feed->rect(), newest{feed.x, feed.bottom() - 18, 300, 18};
        for (const WindowRow& row : window_list()) {
            // Rows that make no window, or that are not on offer in space, have nothing to be
            // opened here.
            if (!row.make || !row.is_listed(hud())) continue;
            Window& win = hud().window(row);
            win.open();
            run_for(0.1);
            for (const Rect& needed : {hud().ship_panel->rect(), newest})
                EXPECT_FALSE(win.rect().overlaps(needed)) << row.title << " on " << width;
            const bool helps_to_choose = row.title == "INVENTORY"; // it is opened between two wrecks
            EXPECT_FALSE(helps_to_choose && win.rect().overlaps(hud().overview->rect())) << width;
            // Closed before the next one opens, so that each window is judged alone and not by how
            // it avoids its predecessor.
            win.close();
        }
    }
}

TEST_F(WindowsTest, WindowsThatComeAlongFromTheStationLeaveTheOverviewFree) {
    for (const auto& [width, height] : {std::pair(1280, 800), std::pair(1366, 749), std::pair(1440, 900)}) {
        app().view().set_pixel_size(width, height);
        // Each round ends in space, but the windows have to be opened at the station for this
        // test.
        if (!game().is_docked()) dock();
        hud().close_windows();
        hud().window<Handbook>().open(); // whose first steps lead to the missions, and then to the overview
        hud().window<MissionWindow>().open();
        run_for(0.3);
        undock();
        run_for(0.3);
        // The windows stay open while the ship undocks, so the layout has to move them out of the
        // way by itself.
        for (const Window* window : hud().open_windows())
            EXPECT_FALSE(window->rect().overlaps(hud().overview->rect())) << window->row->title << " on " << width;
    }
}

// It was opened before there were any.
TEST_F(WindowsTest, AWindowFromTheStationLeavesRoomForTheCardsOfTargets) {
    Window* const opened[] = {&hud().window<Handbook>(), &hud().window<MissionWindow>()};
    for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1280, 800), std::pair(1366, 768)})
        for (Window* window : opened) {
            app().view().set_pixel_size(width, height);
            if (!game().is_docked()) dock();
            hud().close_windows();
            window->open();
            run_for(0.3);
            undock();
            run_for(0.3);
            // Two locked targets make the strip of cards appear, after the window has already
            // found its place in space.
            ship().locked = {&nearest("station"), &nearest("gate")};
            run_for(0.3);
            // Against a hidden strip the comparison below would say nothing.
            ASSERT_TRUE(hud().target_strip->visible());
            EXPECT_FALSE(window->rect().overlaps(hud().target_strip->rect())) << window->key << " on " << height;
            EXPECT_FALSE(window->rect().overlaps(hud().ship_panel->rect())) << window->key << " on " << height;
        }
}

TEST_F(WindowsTest, WhoDocksWithTheInventoryOpenSeesTheStation) {
    for (const auto& [width, height] : {std::pair(1280, 800), std::pair(1366, 768)})
        for (const bool held : {false, true}) {
            app().view().set_pixel_size(width, height);
            undock();
            auto& inventory = hud().window<InventoryWindow>();
            inventory.open();
            run_for(0.3);
            const double before = inventory.size().x;
            // In the second case the player holds the window by its title while the ship docks. It
            // is only let go after that, and has to find its place then.
            if (held) move(inventory.position() + Vec2(100, 15)), press();
            dock();
            run_for(0.5);
            if (held) release(), run_for(0.5);
            // The width is the sign that the window has taken on its form for the station, which
            // is the harder one to fit beside the panel.
            EXPECT_GT(inventory.size().x, before) << "it shows the hangar, too";
            EXPECT_FALSE(inventory.rect().overlaps(hud().window<StationPanel>().rect())) << width << held;
            inventory.close();
        }
}

TEST_F(WindowsTest, TheStationsPanelIsWhereItWasAlsoForWhoLookedIntoTheHoldMeanwhile) {
    for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1366, 768)}) {
        // Each size starts with a new screen, so the place noted below owes nothing to the
        // inventory. The panel is therefore fetched after this line.
        restart();
        app().view().set_pixel_size(width, height);
        run_for(0.5);
        const auto& panel = hud().window<StationPanel>();
        const Rect place = panel.rect();
        // The inventory is once closed before docking and once left open; in neither case may it
        // push the station's panel from its place.
        for (const bool still_open : {false, true}) {
            undock();
            hud().window<InventoryWindow>().open();
            run_for(0.3);
            if (!still_open) hud().window<InventoryWindow>().close();
            dock();
            run_for(0.5);
            EXPECT_EQ(panel.rect(), place) << width << still_open;
        }
    }
}

TEST_F(WindowsTest, WindowsDontChangePlacesWhicheverIsInFront) {
    app().view().set_pixel_size(1280, 720);
    Window* const windows[] = {&hud().window<InventoryWindow>(), &hud().window<FleetWindow>()};
    for (Window* window : windows) window->open(), run_for(0.3);
    std::vector<double> places;
    for (int i = 0; i < 3; ++i) {
        undock();
        windows[i % 2]->raise();
        dock();
        run_for(0.3);
        // Each round adds two numbers, so even indices belong to the inventory and odd ones to the
        // fleet window. Entry 4 is compared with entry 0, entry 5 with entry 1.
        for (const Window* window : windows) places.push_back(window->rect().x);
    }
    for (size_t i = 2; i < places.size(); ++i) EXPECT_EQ(places[i], places[i % 2]) << i;
}

TEST_F(WindowsTest, WindowsStayWhereTheyAreWhenAnotherPilotIsFlownInSpace) {
    game().fleet->add_pilot({.name = "Mira"});
    // Both pilots are brought into space first. The change between them then brings no docking
    // with it, which would be a reason to lay the windows out anew.
    undock();
    key(Key::N2, false, true);
    undock();
    hud().window<InventoryWindow>().open();
    hud().window<MissionWindow>().open(); // beside it, on the overview
    run_for(0.3);
    const Rect place = hud().window<MissionWindow>().rect();
    key(Key::N1, false, true);
    run_for(0.3);
    // Shows that the key did change the pilot; otherwise the unmoved window would prove nothing.
    EXPECT_NE(game().pilot.who.name, "Mira");
    EXPECT_EQ(hud().window<MissionWindow>().rect(), place);
}

// It is filled after it was shown.
TEST_F(WindowsTest, AWindowOpensWhereItWillOpenTheNextTime) {
    app().view().set_pixel_size(1366, 749);
    undock();
    run_for(0.3);
    std::vector<Rect> places;
    for (int i = 0; i < 2; ++i) {
        auto& inventory = hud().window<InventoryWindow>();
        inventory.open();
        run_for(0.3);
        places.push_back(inventory.rect());
        inventory.close();
    }
    // The second opening finds a window that already has its contents. Equal places mean that the
    // first one, too, was placed by its final size.
    EXPECT_EQ(places.front(), places.back());
    EXPECT_FALSE(places.front().overlaps(hud().location->rect()));
}

TEST_F(WindowsTest, DockedWindowsOnALowScreenLeaveTheStationAndNewsInSight) {
    for (const auto& [width, height] : {std::pair(1280, 680), std::pair(1113, 696), std::pair(1280, 720),
                                        std::pair(1280, 800), std::pair(1366, 768)}) {
        app().view().set_pixel_size(width, height);
        run_for(0.2);
        EXPECT_NEAR(hud().window<StationPanel>().position().y, hud().ship_panel->position().y, 4)
            << "or the gauges' frame looks out from behind it";
        const Rect feed = hud().feed->rect(), newest{feed.x, feed.bottom() - 18, 300, 18};
        for (const WindowRow& row : window_list()) {
            // Windows that stay, such as those that remain beside the others, are not tried in
            // turn.
            if (!row.make || !row.is_listed(hud()) || row.stays) continue;
            Window& win = hud().window(row);
            win.open();
            run_for(0.1);
            // A window is only held to this if its least height fits above the newest message.
            // With that message at 650, one that needs 700 is excused.
            const bool fits = Surroundings::MARGIN + win.minimum_size().y <= newest.y;
            for (const Rect& needed : {hud().window<StationPanel>().rect(), newest})
                EXPECT_FALSE(fits && win.rect().overlaps(needed)) << row.title << " on " << height;
            win.close();
        }
    }
}

TEST_F(WindowsTest, TheBarOpensRaisesMinimizesAndRestores) {
    app().view().set_pixel_size(1920, 1080); // every row of the bar is in sight
    Window& first = open<0>("FIRST");
    Window& second = open<1>("SECOND");
    // The title stands both in the bar and on the window, so only texts left of x = 130 count. The
    // click goes a little to the right of the text's origin and above it, and a missing row is
    // reported as a failure.
    const auto press_row = [&](std::string_view name) {
        run_for(0.3);
        for (const auto& text : app().view().texts())
            if (text.text == name && text.at.x < 130) return click(text.at + Vec2(3, -3));
        ADD_FAILURE() << name << " isn't in the bar";
    };
    EXPECT_TRUE(is_top(second));
    press_row("FIRST");
    EXPECT_TRUE(is_top(first)) << "an open window that is covered comes to the front";
    const Vec2 at = first.position();
    // The same row does something else now, because the window is already in front: it minimizes
    // it. The next press brings it back.
    press_row("FIRST");
    EXPECT_TRUE(!first.visible() && first.minimized());
    press_row("FIRST");
    EXPECT_TRUE(first.visible() && !first.minimized());
    EXPECT_EQ(first.position(), at) << "a restored window keeps its place";
}

TEST_F(WindowsTest, WhatWasMinimizedAtAStationComesBackBesideTheOverview) {
    app().view().set_pixel_size(1366, 768);
    auto& window = hud().window<InventoryWindow>();
    window.open();
    run_for(0.3);
    window.minimize();
    undock();
    run_for(0.3);
    // Its place was found beside the station's panel. In space it has to be looked for again, or
    // the window could come back on top of the overview.
    window.open();
    run_for(0.3);
    EXPECT_FALSE(window.rect().overlaps(hud().overview->rect()));
}

TEST_F(WindowsTest, TheBarListsWhatCanBeOpenedHere) {
    const auto rows = [&] {
        std::vector<std::string> names;
        for (const WindowBarEntry& entry : hud().window_bar->entries()) names.push_back(entry.name);
        return names;
    };
    // The services are on offer only while docked and the meter only in space, whereas weapon
    // groups and overview filters are found in both lists.
    EXPECT_THAT(rows(), IsSupersetOf({"Station", "Shipyard", "Repair", "Weapon groups", "Overview filters"}));
    EXPECT_THAT(rows(), Not(Contains("DPS meter")));
    undock();
    EXPECT_THAT(rows(), IsSupersetOf({"DPS meter", "Weapon groups", "Overview filters"}));
    for (const char* service : {"Station", "Shipyard", "Repair"}) EXPECT_THAT(rows(), Not(Contains(service)));
}

TEST_F(WindowsTest, TheBarOfALowScreenBeginsWithTheStation) {
    app().view().set_pixel_size(1366, 768);
    // Feels its way down the bar in steps of 5 and gives the text of the first whole row. A row
    // whose middle lies above the point where it is first met has its upper part scrolled out of
    // sight, so it is passed over.
    const auto first_row = [&]() -> std::string {
        run_for(1);
        const Rect bar = hud().window_bar->panel->canvas_rect();
        for (double y = bar.y; y < bar.bottom(); y += 5) {
            const Control* at = app().view().control_at({bar.x + 30, y});
            const auto* row = at ? at->as<Button>() : nullptr;
            if (row && row->canvas_rect().center().y > y) return row->text(); // not cut
        }
        return "";
    };
    auto& handbook = hud().window<Handbook>();
    handbook.open();
    EXPECT_EQ(first_row(), "Station") << "a window that opened can be seen without its row";
    handbook.minimize();
    // A minimized window can only be reached through its row, so the bar scrolls to it and the
    // station's row leaves the top.
    EXPECT_NE(first_row(), "Station") << "the row in which it waits is the last but two";
    undock();
    run_for(1);
    dock();
    EXPECT_EQ(first_row(), "Station");
}

TEST_F(WindowsTest, EscapeClosesWindowsAndThenSelectsNothing) {
    undock();
    SpaceObject& gate = nearest("gate");
    const auto show_page = [&]() -> InfoWindow& {
        hud().info_page().show_object(gate);
        run_for(0.3);
        return *hud().info_windows().back();
    };
    game().ship_orders.select(&gate);
    show_page();
    hud().window<InventoryWindow>().toggle();
    hud().window<MissionWindow>().open();
    hud().window<OrdersWindow>().open();
    key(Key::ESCAPE);
    EXPECT_TRUE(hud().open_windows().empty());
    // One press closes all open windows but leaves the selection alone; it takes a further press,
    // with nothing open, to clear that.
    EXPECT_EQ(game().ship_orders.selected, &gate);
    show_page().minimize();
    key(Key::ESCAPE);
    EXPECT_FALSE(game().ship_orders.selected) << "what waits in the bar isn't open";
    EXPECT_EQ(hud().info_windows().size(), 1);
}

TEST_F(WindowsTest, APageClosedInTheBarLeavesNothingBehind) {
    undock();
    const auto show = [&](std::string_view item) -> InfoWindow& {
        hud().info_page().show_item(item);
        run_for(0.5);
        return *hud().info_windows().back();
    };
    const Vec2 home = show("Ferrite").position();
    // The waiting time grows by a thirtieth of a second each round, from none to six, so the
    // clicks meet the bar at different moments of its refreshing.
    for (int frames = 0; frames < 7; ++frames) { // the bar lists its rows anew every few of them
        InfoWindow& page = show("Ferrite");
        page.minimize();
        run_for(frames / 30.0);
        const Vec2 row = place_of("Ferrite", hud().window_bar->panel);
        click(row, MouseButton::RIGHT);
        // Both points are worked out before the first press, while the menu is still open. The
        // second click then follows at once on the row that has just lost its page, and must not
        // bring the page back.
        for (const Vec2 at : {place_of("Close", hud().menu), row}) move(at), press(), release();
        EXPECT_TRUE(hud().info_windows().empty());
        hud().close_windows(); // the row may be another's by now
    }
    EXPECT_EQ(show("Ferrite").position(), home) << "only what is minimized comes back to its place";

    InfoWindow& further = show("Cobaltine");
    hud().info_windows().front()->close();
    // With the first page gone its home is free, and laying out the open windows again moves the
    // remaining page there.
    hud().window_layout->relayout_open();
    run_for(0.5);
    EXPECT_EQ(further.position(), home);
}

TEST_F(WindowsTest, OneMenuServesAll) {
    int chosen = 0;
    Hud& hud = this->hud();
    // The title alone doesn't count as an entry.
    hud.menu->begin("Nothing");
    hud.menu->popup(Vec2(300, 300));
    EXPECT_FALSE(hud.menu->visible()) << "a menu without entries doesn't open";

    hud.menu->begin();
    hud.menu->add_separator();
    // The part in braces is not shown: the entry's text is just "Stop ship". Its action fills the
    // same menu again while the click on it is still being handled.
    hud.menu->add_item("Stop ship {@stop}", [&] {
        chosen = 1;
        hud.menu->begin("Next");
        hud.menu->add_item("More", [&] { chosen = 2; });
        hud.menu->popup(Vec2(300, 300));
    });
    hud.menu->add_separator();
    hud.menu->add_separator();
    PopupMenu& more = hud.menu->add_submenu("More");
    hud.menu->add_item(more, "Deep", [&] { chosen = 3; });
    hud.menu->add_separator();
    hud.menu->popup(Vec2(300, 300));
    // Of seven additions three remain: the entry, one separator and the submenu. The leading and
    // the closing separator go, and the pair in the middle becomes one.
    ASSERT_EQ(hud.menu->item_count(), 3) << "no separator is first, doubled or last";
    EXPECT_EQ(hud.menu->item_text(0), "Stop ship");
    click(hud.menu->position() + hud.menu->item_rect(0).center());
    EXPECT_EQ(chosen, 1);
    ASSERT_TRUE(hud.menu->visible()) << "an entry may begin the next menu";
    // Here the title "Next" takes index 0, so the entry is at 1.
    click(hud.menu->position() + hud.menu->item_rect(1).center());
    EXPECT_EQ(chosen, 2);
}

TEST(Placement, AWindowKeepsItsHomeOrGoesWhereItCoversLeast) {
    Surroundings around{.screen = {1280, 800}};
    around.measure_free({}, {}, {});
    const Vec2 size(300, 200), home = around.home(window_row("win_WALLET")->home, size);
    // The upper right corner with a margin of 8: 1280 - 300 - 8 = 972.
    EXPECT_EQ(home, Vec2(972, 8));
    EXPECT_EQ(around.best(home, size), home);
    around.obstacles.push_back({{972, 8, 300, 200}, 4});
    // The obstacle ends at 8 + 200 = 208, and a gap of 6 gives 214.
    EXPECT_EQ(around.best(home, size), Vec2(972, 214)) << "below its neighbour, with a gap";
}

TEST(Placement, AFreeCornerCoversNothing) {
    const Vec2 size(220, 76), screen(1280, 800);
    // The lower right corner: 1280 - 220 - 10 = 1050 and 800 - 76 - 8 = 716.
    EXPECT_EQ(free_corner(size, screen, {}), Vec2(1050, 716));
    const Rect panel{900, 700, 380, 100};
    // The panel begins at 700, so the box moves up above it: 700 - 76 - 6 = 618.
    EXPECT_EQ(free_corner(size, screen, std::span(&panel, 1)), Vec2(1050, 618));
    const Rect all{0, 0, 1280, 800};
    // Where nothing is free there is no answer, instead of a corner that covers something.
    EXPECT_EQ(free_corner(size, screen, std::span(&all, 1)), std::nullopt);
}

} // namespace kt
