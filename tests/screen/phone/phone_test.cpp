/*
 * Starts the whole game on a simulated phone and checks layout, touch and texts. A few tests of
 * plain rules come first; the others share PhoneTest, whose member makes the device a phone before
 * turn_on() starts the game at a given size in pixels. Touches go to the app as finger and mouse
 * events, and results are read from the game, the HUD or the painted texts. HUD places are in
 * canvas units and touches in pixels, with on_glass() between them. Saved settings outlive a
 * restart, so a test that wants a fresh phone deletes phone.cfg first.
 */
#include "engine/base/files.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/industry.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/sites/site_manager.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/context_menu.h"
#include "screen/core/places.h"
#include "screen/core/window_bar.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/module_button.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/self_effects.h"
#include "screen/hud/ship_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/object_menus.h"
#include "screen/phone/phone_bar.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/phone/phone_windows.h"
#include "screen/station/station_interior.h"
#include "screen/window_layout.h"
#include "screen/window_list.h"
#include "screen/windows/compare_window.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/handbook.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/ship_preview_window.h"
#include "screen/windows/star_map.h"
#include "screen/windows/star_map_canvas.h"
#include "screen/windows/station_panel.h"
#include "screen/windows/wallet.h"
#include "screen/windows/weapon_groups_window.h"
#include "sim/ship.h"
#include "sim/wreck.h"
#include "tests/engine/ui/find.h"
#include "tests/screen/phone/phone.h"
#include "tests/screen/screen_test.h"

namespace kt {

// ---- rules

TEST(PhoneLayout, LeavesTheGameWhatNotchAndBarLeave) {
    // On a screen 540 wide the bar takes 100 pixels, so 960 leaves 860, and a row of modules takes
    // 66 more, which leaves 794. At 1080 everything doubles: 2400 less the notch of 90 and 2 x 166
    // is 1978. A paused game gives up nothing to the bar, so 2400 - 90 = 2310 remain.
    const struct {
        Vec2 screen;
        double inset;
        bool paused, modules;
        Rect game;
    } cases[] = {
        {{540, 960}, 0, false, false, {0, 0, 540, 860}},
        {{540, 960}, 0, false, true, {0, 0, 540, 794}},
        {{1080, 2400}, 90, false, true, {0, 90, 1080, 1978}},
        {{1080, 2400}, 90, true, true, {0, 90, 1080, 2310}},
    };
    for (const auto& c : cases) {
        const PhoneLayout layout(c.screen, c.inset, c.paused, c.modules);
        EXPECT_EQ(layout.game, c.game);
        // The header is given in layout units and layout.pixels turns them into pixels of the
        // screen, so it begins exactly where the notch ends.
        EXPECT_EQ(layout.header.y * layout.pixels, c.inset);
        EXPECT_GT(layout.overview_button.y * layout.pixels, c.inset);
    }
}

TEST(PhoneBar, SpeaksBriefly) {
    // The speed halves down to a quarter and then starts over at 1. A value that is no step, such
    // as 0.26 or 0.75, also leads back to 1, and so does 0.
    for (const auto& [now, next] :
         std::vector<std::pair<double, double>>{{1, 0.5}, {0.5, 0.25}, {0.26, 1}, {0.75, 1}, {0, 1}})
        EXPECT_EQ(next_speed(now), next) << now;
    EXPECT_EQ(short_count(999), "999");
    EXPECT_EQ(short_count(1500), "1k");
    EXPECT_EQ(window_title("win_SHIP TREE"), "Ship Tree");
    EXPECT_EQ(window_title("inventory"), "Inventory");
}

TEST(PhoneSettings, SuitTheScreenAndSurviveDamage) {
    const TempFolder folder;
    // The scale is the width divided by 720: 1080 gives 1.5 and 540 gives 0.75. 2400 would give
    // 3.33 and is held at 3, and a width of 0 falls back to 1.5. There is no file yet, so load()
    // says false and the width decides.
    for (const auto& [width, scale] :
         std::vector<std::pair<double, double>>{{1080, 1.5}, {540, 0.75}, {2400, 3}, {0, 1.5}}) {
        PhoneSettings settings;
        EXPECT_FALSE(settings.load(width));
        EXPECT_EQ(settings.scale, scale) << width;
    }
    // What is written wins between 0.75 and 3, so 0 and 99 end at the bounds. Text instead of a
    // number counts as absent, and the width of 1080 gives 1.5 again. In the list of hidden panels
    // the number is dropped and the name beside it kept; one bad value doesn't cost the others.
    const struct {
        std::string_view written;
        double scale;
    } files[] = {{"scale=0", 0.75}, {"scale=\"large\"", 1.5}, {"scale=99", 3}, {"scale=1.2", 1.2}};
    for (const auto& [written, scale] : files) {
        write_file(user_file("phone.cfg"), strf("[ui]\n%s\nhidden_panels=[\"zoom\", 7]\n", written));
        PhoneSettings settings;
        EXPECT_TRUE(settings.load(1080));
        EXPECT_EQ(settings.scale, scale) << written;
        EXPECT_EQ(settings.hidden, PhoneSettings::Names{"zoom"});
    }
}

// ---- a game in one hand

class PhoneTest : public ScreenTest {
protected:
    // A member is built before the constructor's body runs and destroyed before the base class is,
    // so the game starts on a phone and the device is handed back while ScreenTest still stands.
    Phone phone;

    PhoneTest() { turn_on({1080, 2400}); }
    // Also called in the middle of a test, as the next start of the game. The size has to be set
    // first, because without saved settings the scale comes from the width. The shell and the HUD
    // are new afterwards: fetch them again instead of keeping references from before.
    void turn_on(const Vec2& screen) {
        app().view().set_pixel_size(to_int(screen.x), to_int(screen.y));
        start_whole_game(app());
        step();
        begin(game());
        game().capsuleers->clear();
        run_for(1.5);
    }
    PhoneShell& shell() { return *app().tree().scene()->as<PhoneShell>(); }
    // On another phone, up to the countdown to its first fight.
    void enter_raid(const char* raid, const Vec2& screen) {
        // Without the saved file the scale and panels are those of a first start on this screen.
        // The credits cover the way in, and the raid is then still in its countdown, which tests
        // end with skip_countdown().
        remove_file(user_file("phone.cfg"));
        turn_on(screen);
        undock();
        game().account.credits = 10'000'000;
        game().raids->enter(raid);
        run_for(3);
    }

    // A finger on the glass; the first one is a mouse as well, whose events come before its own or after them.
    void touch(int finger, InputKind kind, const Vec2& at, bool down = true) {
        // Every finger sends its own event; finger 0 adds a mouse motion and, when it goes down or
        // up, a mouse button, all marked as by_finger. mouse_first swaps the two kinds, since a
        // tap must not count twice or get lost in either order. The step at the end lets the game
        // act on one touch before the next arrives.
        const InputEvent own{.kind = kind, .pressed = down, .canvas = at, .touch = finger};
        InputEvent mouse{.kind = InputKind::MOUSE_MOTION, .by_finger = true, .canvas = at};
        mouse.relative = at - _last;
        if (!mouse_first) app().send(own);
        if (finger == 0) {
            _last = at;
            // Sent for a press as well, so that the pointer is at the place before the button goes
            // down there.
            app().send(mouse);
            if (kind == InputKind::TOUCH) {
                mouse.kind = InputKind::MOUSE_BUTTON;
                mouse.button = MouseButton::LEFT;
                mouse.pressed = down;
                app().send(mouse);
            }
        }
        if (mouse_first) app().send(own);
        step();
    }
    void tap(const Vec2& at, double seconds = 0) {
        touch(0, InputKind::TOUCH, at);
        run_for(seconds);
        touch(0, InputKind::TOUCH, at, false);
        run_for(0.5); // so that two taps are no double tap
    }
    // 0.6 seconds are enough to count as a long press, which is what opens menus; a tap with the
    // usual 0 lets go without such a wait.
    void hold(const Vec2& at) { tap(at, 0.6); }
    void drag(const Vec2& from, const Vec2& by) {
        touch(0, InputKind::TOUCH, from);
        touch(0, InputKind::TOUCH_MOTION, from + by);
        touch(0, InputKind::TOUCH, from + by, false);
    }
    void double_tap(const Vec2& at) {
        for (const bool down : {true, false, true, false}) touch(0, InputKind::TOUCH, at, down);
    }
    void tap_row(SpaceObject& object) { // of the overview
        // Gives the list time to take in what has changed around the ship. The row is found by its
        // object, so equal names don't matter, and its rectangle goes from the list to the canvas
        // and on to the glass.
        run_for(0.5);
        ColumnList& list = *Hud::instance->overview_list;
        const auto row = std::ranges::find(list.rows(), &object, [](const auto& each) { return each->object.get(); });
        ASSERT_NE(row, list.rows().end()) << object.display_name;
        tap(on_glass(list, list.to_canvas(list.row_rect(**row).center())));
    }
    Vec2 place_of(const Control& control) { return on_glass(control, control.canvas_rect().center()); }
    // Goes through the view of the control itself, so it works for the HUD in the box as well as
    // for the shell around it.
    Vec2 on_glass(const Control& of, const Vec2& canvas) { return of.view()->to_window(canvas); }
    Rect on_glass(const Control& control) {
        const Rect area = control.canvas_rect();
        const Vec2 from = on_glass(control, area.position()), to = on_glass(control, {area.right(), area.bottom()});
        return {from.x, from.y, to.x - from.x, to.y - from.y};
    }
    void tap(std::string_view text) {
        // The search covers the shell and the game inside it. A missing button fails the test and
        // leaves this helper, but the calling test goes on.
        Button* button = find_shown<Button>(shell(), text);
        ASSERT_TRUE(button) << text;
        tap(place_of(*button));
    }
    // Of words that the game shows, whatever they stand on.
    Vec2 place_of(std::string_view words) {
        // Searched from the back, where the texts painted last and so lying on top are. A text is
        // placed by its lower left end, so the tap goes 4 units to the right and a third of its
        // size up, into the letters: 5 units up for a size of 15.
        const std::vector<Canvas::Text> texts = shell().box->inner().texts();
        const auto found = std::ranges::find_if(
            texts.rbegin(), texts.rend(), [&](const auto& shown) { return trimmed(shown.text).starts_with(words); });
        // The comma records the failure first and then returns a place all the same, so the test
        // goes on with a tap in the corner.
        if (found == texts.rend()) return ADD_FAILURE() << words, Vec2(0);
        return on_glass(*Hud::instance, found->at + Vec2(4, -found->size / 3));
    }
    void tap_words(std::string_view words) { tap(place_of(words)); }
    void choose(std::string_view text) { // from the open menu
        PopupMenu& menu = *Hud::instance->menu;
        for (int i = 0; i < menu.item_count(); ++i)
            if (menu.item_text(i).starts_with(text))
                return tap(on_glass(menu, menu.to_canvas(menu.item_rect(i).center())));
        FAIL() << "The menu has no " << text;
    }
    void go_back() { key(Key::BACK); }

    // Those too that the game makes only when they are first opened.
    void make_windows() {
        // Opens all that the list offers except rows with is_on, and then three more windows that
        // are called for one by one. In the end they are closed by the phone's own button, so
        // callers begin with a clear screen and the windows made.
        Hud& hud = *Hud::instance;
        for (const WindowBarEntry& entry : hud.window_bar->entries())
            if (!entry.row->is_on) hud.window(*entry.row).open();
        hud.info_page().show_item("miner_1");
        hud.window<ShipPreviewWindow>().show_hull("wren");
        hud.window<CompareWindow>().toggle();
        run_for(0.5);
        tap("Windows");
        tap("Close windows");
    }
    std::vector<Ref<Window>> windows() { // that fill the screen
        // Holds Refs, because a window may go away while the caller opens and closes the others;
        // windows that stay beside the game are left out.
        std::vector<Ref<Window>> all;
        for (Window* window : Hud::instance->windows())
            if (!window->row->stays) all.emplace_back(window);
        return all;
    }
    void check_windows(std::string_view where) {
        for (const Ref<Window>& window : windows()) {
            window->open();
            run_for(0.5); // windows fill themselves within that time
            if (!window || !window->visible()) continue;
            SCOPED_TRACE(strf("%s %s on %d pixels", window->row->title, where, app().view().pixel_width()));
            check_window(*window);
            tap("Close");
            EXPECT_FALSE(window && window->visible());
        }
    }
    void check_window(Control& panel) {
        const Rect seen = on_glass(panel), room = shell().layout().game;
        EXPECT_GE(seen.y, on_glass(*shell().windows).bottom());
        EXPECT_GE(seen.x, 0);
        EXPECT_LE(seen.right(), room.right() + 0.5);
        EXPECT_LE(seen.bottom(), room.bottom() + 0.5);
        EXPECT_GE(panel.size().x + 0.5, panel.minimum_size().x) << "nothing is cut";
        EXPECT_EQ(panel.scale(), 1) << "nor smaller than elsewhere";
        // Looks at every text in the game's view, not just the panel's. Words for mouse and
        // keyboard show that a hint hasn't been put for thumbs.
        for (const auto& shown : shell().box->inner().texts())
            for (const std::string_view word : {"Click ", "-click", "Wheel", "Ctrl", "hover"})
                EXPECT_EQ(shown.text.find(word), std::string::npos) << shown.text;

        std::vector<Button*> buttons;
        find_buttons(panel, buttons);
        if (buttons.empty()) return;
        // The first and the last button stand for the whole window. What lies in a scrolled area
        // is brought into sight first, through every Scroll around it, and the step lets the new
        // places take effect before they are read.
        for (Button* button : {buttons.front(), buttons.back()}) {
            SCOPED_TRACE(button->text());
            for (Control* above = button->above(); above != &panel; above = above->above())
                if (auto* scroll = above->as<Scroll>()) scroll->scroll_to(*button);
            step();
            // Asked twice: in the game's view the button itself has to be on top, and in the app's
            // view the box, since a bar or header over that place would catch the finger before
            // the game does.
            EXPECT_EQ(button->view()->control_at(button->canvas_rect().center()), button);
            EXPECT_EQ(app().view().control_at(place_of(*button)), shell().box) << "the bar is above it";
            EXPECT_TRUE(room.contains(place_of(*button)));
            // Pixels become millimetres by 68 / width: with 1080 pixels across, a height of 96 is
            // 6.04 and passes, 95 is 5.98 and fails.
            EXPECT_GT(on_glass(*button).h * 68 / room.w, 6) << "millimetres on a phone of 68";
        }
    }
    // What a finger taps below `control` and would miss: smaller than 44 units of a screen 540 wide, in either way.
    void find_small(Control& control, std::set<std::string>& found) {
        static constexpr struct {
            std::string_view name, why;
        } EXEMPT[] = {
            {"Close", "the bar, the sheets and the header are laid out around their buttons"},
            {"Windows", "as above"},
            {"Actions", "as above"},
            {"m/s", "as above"},
            {"Hide overview", "as above"},
            {"slot ", "the ring has room for eight of a kind"},
            {"overview", "its rows are closer, to show what is near"},
        };
        if (!control.shown()) return;
        const auto* button = control.as<Button>();
        const std::string name = &control == Hud::instance->overview_list ? "overview"
                                 : button                                 ? trimmed(button->text())
                                                                          : control.name;
        // How many units of the 540 wide screen one unit of the control is. At 1.5 pixels a unit
        // on 1080 pixels that is 0.75, so a control has to be 59 high to reach 44.
        const double unit = on_glass(control).w / control.size().x * PhoneLayout::WIDTH / app().view().pixel_width();
        const auto check = [&](const Vec2& size) {
            const bool exempt =
                std::ranges::any_of(EXEMPT, [&](const auto& e) { return name.find(e.name) != name.npos; });
            // 43.9 instead of 44 forgives rounding, and sizes of 0 are left out because nothing is
            // there to be hit.
            if (!exempt && size.x > 0 && size.y > 0 && std::min(size.x, size.y) * unit < 43.9)
                found.insert(strf("%s: %d x %d", name, size.x * unit, size.y * unit));
        };
        if (const auto* tabs = control.as<TabBar>()) {
            std::map<int, double> widths;
            // The bar is asked at every unit from left to right which tab is there, and the
            // answers are counted: a tab that answers 60 times is 60 wide. -1 stands for no tab
            // and is thrown away.
            for (double x = 0; x < tabs->size().x; ++x) ++widths[tabs->tab_at({x, 1})];
            widths.erase(-1);
            for (const auto& [tab, width] : widths) check({width, tabs->size().y});
        } else if (const auto* list = control.as<ColumnList>()) {
            if (!list->rows().empty()) check(list->row_rect(*list->rows().front()).size());
        } else if (const auto* menu = control.as<PopupMenu>()) {
            check(menu->item_rect(1).size());
        } else if (control.takes_pointer() && control.mouse != MouseFilter::IGNORE) {
            check(control.size());
        }
        for (Control* child : control.controls()) find_small(*child, found);
    }
    static void find_buttons(Node& below, std::vector<Button*>& found) {
        // Depth first and in the order of the tree, which is why callers may take front() and
        // back() for the first and last button. It goes through nodes, so buttons below something
        // that is no control are found, too.
        if (auto* button = below.as<Button>(); button && button->shown()) found.push_back(button);
        for (const auto& child : below.children()) find_buttons(*child, found);
    }

    bool mouse_first = false;

private:
    Vec2 _last{0};
};

TEST_F(PhoneTest, APilotIsMadeMinesAndSellsWithOneThumb) {
    open_pilot_screen(*Hud::instance);
    run_for(0.5);
    tap("Random");
    tap("Begin");
    ASSERT_FALSE(app().tree().paused);
    EXPECT_FALSE(game().pilot.who.name.empty());
    go_back(); // from the handbook that welcomes them

    tap("Fly");
    tap("Undock");
    ASSERT_FALSE(game().is_docked());
    EXPECT_FALSE(shell().sheets->open()) << "it closes after a command";

    SpaceObject& rock = nearest("asteroid");
    tap_row(rock);
    EXPECT_EQ(game().ship_orders.selected, &rock);
    tap("Fly");
    tap("Warp to");
    // Both conditions are needed: the ship also stands still before it sets off, and it is near
    // before it has stopped.
    ASSERT_TRUE(run_until([&] { return ship().surface_distance_to(rock) < 100 && ship().nav == Nav::STOP; }));
    tap("Combat");
    tap("Lock target");
    EXPECT_TRUE(shell().sheets->open()) << "it stays for the next command";
    EXPECT_FALSE(app().view().focused()) << "a keyboard still works the game";
    tap("Fly");
    tap("Approach");
    ASSERT_TRUE(run_until([&] { return ship().is_locked(&rock); }, 20));
    // The beam is in the second high slot. Its button is found by the tooltip among the children
    // two levels below PhoneModules.
    const int miner = game().ship_orders.slot_of(Slot::HIGH, 1);
    const auto& modules = *shell().find("PhoneModules");
    for (const auto& button : modules.children().front()->children().front()->children())
        if (button->as<Button>()->tooltip() == "Mining Beam I") tap(place_of(*button->as<Button>()));
    EXPECT_TRUE(ship().modules[miner].active);
    ASSERT_TRUE(run_until([&] { return !game().flown().cargo_ore.empty(); }, minutes(2)));

    SpaceObject& station = nearest("station");
    tap_words("Travel"); // a tab of the overview
    tap_row(station);
    tap("Fly");
    tap("Warp to");
    ASSERT_TRUE(run_until([&] { return ship().surface_distance_to(station) < 100 && ship().nav == Nav::STOP; }));
    tap("Hide overview");
    const Camera& camera = game().camera_rig->camera;
    const auto seen = [&] { return camera.to_canvas(station.global_position()); };
    // The station may be behind the camera, where a place on the canvas means nothing, or too
    // close to an edge. Each drag of 200 pixels turns the view until the station is at least 150
    // units inside, and 50 turns are the limit.
    for (int i = 0; i < 50; ++i) { // the player looks around
        if (!camera.is_behind(station.global_position()) && Hud::instance->own_rect().grown(-150).contains(seen()))
            break;
        drag(on_glass(*Hud::instance, Hud::instance->size() * Vec2(0.3, 0.7)), {200, 0});
    }
    run_for(0.5);
    hold(on_glass(*Hud::instance, seen()));
    EXPECT_EQ(phone.buzzes, 1);
    choose("Dock");
    ASSERT_TRUE(run_until([&] { return game().is_docked(); }, minutes(2)));

    tap("Windows");
    tap("Cargo");
    const long long poor = game().account.credits;
    tap("Sell all ore");
    EXPECT_GT(game().account.credits, poor);
    go_back();
    EXPECT_FALSE(Hud::instance->window<InventoryWindow>().visible());
}

TEST_F(PhoneTest, AThumbWalksToTheKioskAndBuysThere) {
    game().account.credits = 1'000'000;
    const std::string price = strf("%s CR", thousands(GameData::MODULES["shield_booster_1"].price));
    tap_words("Buy, sell, compare");
    tap_words("Search items");
    type("Shield Booster I");
    run_for(0.3);
    tap_words(price);
    EXPECT_EQ(Hud::instance->interior->waypoint, "outfitter");
    EXPECT_TRUE(find_shown<Label>(shell(), "Waypoint: OUTFITTER")) << "the window covers the messages";
    go_back();
    tap_words("Walk station");
    ASSERT_TRUE(Hud::instance->interior->active);
    tap_words("Walk to OUTFITTER");
    // Nothing is tapped on arrival: the market opens by itself once the walker is there, so the
    // wait is for the window and not for a place.
    ASSERT_TRUE(run_until([&] { return Hud::instance->window<StationMarket>().visible(); }, 20));
    EXPECT_TRUE(Hud::instance->interior->at_vendor("module"));
    EXPECT_FALSE(was_told("Arrived at")) << "nobody has to tap a kiosk that has opened";
    run_for(0.3);
    EXPECT_FALSE(find_shown<Button>(shell(), "Station window")) << "it would look out below the market's header";
    tap("Buy");
    EXPECT_TRUE(game().stores.hangar().has("shield_booster_1"));
    go_back();
    run_for(0.3);
    EXPECT_TRUE(find_shown<Button>(shell(), "Station window"));
    go_back();
    EXPECT_FALSE(Hud::instance->interior->active);
    EXPECT_TRUE(Hud::instance->opened<StationPanel>());
}

TEST_F(PhoneTest, OnFootATapGoesThereAndADragLooksAround) {
    tap_words("Walk station");
    StationInterior& walk = *Hud::instance->interior;
    const Vec2 start = walk.place();
    const auto at = [&](double across, double down) {
        return on_glass(*Hud::instance, Hud::instance->size() * Vec2(across, down));
    };
    tap(at(0.6, 0.75));
    run_for(2);
    EXPECT_GT(length(walk.place() - start), 0.5);
    EXPECT_LT(length(walk.place() - start), 5);

    const Vec2 there = walk.place();
    const Vec3 eye = walk.camera_place();
    touch(0, InputKind::TOUCH, at(0.5, 0.5));
    // One second is longer than a long press takes. The finger then moves, so it has to become a
    // look around, with neither a menu nor a step.
    run_for(1);
    touch(0, InputKind::TOUCH_MOTION, at(0.9, 0.5));
    touch(0, InputKind::TOUCH, at(0.9, 0.5), false);
    run_for(1);
    EXPECT_GT(distance(walk.camera_place(), eye), 0.5);
    EXPECT_NEAR(length(walk.place() - there), 0, 0.05) << "however long the finger rested first";
    EXPECT_FALSE(Hud::instance->menu->visible());

    // From the walker's eyes to the camera. The second finger goes from a tenth of the width away
    // from the first to four tenths, and spreading has to shorten this distance.
    const auto away = [&] { return distance(walk.camera_place(), Vec3(there.x, StationInterior::EYE, there.y)); };
    const double before = away();
    touch(0, InputKind::TOUCH, at(0.5, 0.5));
    touch(1, InputKind::TOUCH, at(0.6, 0.5));
    touch(1, InputKind::TOUCH_MOTION, at(0.9, 0.5));
    for (const int finger : {0, 1}) touch(finger, InputKind::TOUCH, at(0.5, 0.5), false);
    run_for(1);
    EXPECT_LT(away(), before - 0.3) << "two fingers bring it nearer";
    EXPECT_NEAR(length(walk.place() - there), 0, 0.05);
}

TEST_F(PhoneTest, ATapOnTheFloorLeavesTheKioskBehindAlone) {
    StationInterior& walk = *Hud::instance->interior;
    const StationMarket& market = Hud::instance->window<StationMarket>();
    walk.waypoint_to("module", "miner_1");
    tap_words("Walk station");
    tap_words("Walk to OUTFITTER");
    ASSERT_TRUE(run_until([&] { return market.visible(); }, 20));
    go_back();
    const Vec2 there = walk.place();
    // The camera stands behind the walker, so the way from the walker to it points away from the
    // kiosk in front. Without the turn the tap could fall on the kiosk and open the market again.
    const Vec3 behind = walk.camera_place() - Vec3(there.x, 0, there.y);
    walk.look({std::atan2(behind.x, behind.z), 0}); // away from the kiosk
    run_for(1);
    tap(on_glass(*Hud::instance, Hud::instance->size() * Vec2(0.6, 0.8)));
    run_for(2);
    EXPECT_GT(length(walk.place() - there), 0.5);
    EXPECT_FALSE(market.visible());
}

TEST_F(PhoneTest, AKioskShowsWhichGoodsItHas) {
    Hud::instance->interior->open_vendor("munitions");
    step();
    EXPECT_TRUE(shell().box->inner().shows_text("Ammunition  (")) << "their category is in sight";
}

TEST_F(PhoneTest, AThumbFoldsACategory) {
    Hud::instance->open_service("Market");
    run_for(0.5);
    // Both places are left of the name and not on it: after the first tap the ore hold isn't
    // listed, after the second it is.
    for (const double left : {80, 30}) { // pixels from its name
        tap(place_of("Your items") - Vec2(left, 0));
        EXPECT_EQ(shell().box->inner().shows_text("Ore hold"), left == 30);
    }
}

TEST_F(PhoneTest, TheFirstDroneInItsBayMovesNothing) {
    remove_file(user_file("phone.cfg")); // another phone
    turn_on({750, 1334});
    game().flown().drones.clear();
    game().stores.hangar() = {{"drone_light_1", 2}};
    Hud::instance->open_service("Fitting");
    run_for(0.5);
    // The bay was emptied above, so the double tap puts the first drone in. The place of the text
    // is read before and after and has to be exactly the same.
    const Vec2 drone = place_of("Light Scout Drone I");
    double_tap(drone);
    run_for(0.5);
    EXPECT_EQ(game().flown().drones["drone_light_1"], 1);
    EXPECT_EQ(place_of("Light Scout Drone I"), drone) << "the next tap meets it, too";
}

TEST_F(PhoneTest, AFullShipTellsAThumbHowToMakeRoom) {
    game().stores.hangar() = {{"miner_1", 1}};
    Hud::instance->open_service("Fitting");
    run_for(0.5);
    const Vec2 miner = place_of("Mining Beam I");
    double_tap(miner);
    EXPECT_EQ(last_message(), "No free high slot - hold a fitted high module to unfit it");
}

TEST_F(PhoneTest, ALongPressIsARightClickAndItsReleaseNothing) {
    undock();
    for (const bool first : {false, true}) {
        mouse_first = first;
        SpaceObject& station = nearest("station");
        game().ship_orders.select(nullptr);
        run_for(1);
        const Vec2 bottom = on_glass(*Hud::instance, Hud::instance->size() * Vec2(0.5, 0.7));
        hold(place_of(*Hud::instance->overview_list));
        EXPECT_TRUE(Hud::instance->menu->visible()) << "over a row of the overview";
        go_back();
        EXPECT_FALSE(Hud::instance->menu->visible());

        game().ship_orders.select(&station);
        const double yaw = game().camera_rig->yaw;
        touch(0, InputKind::TOUCH, bottom);
        // A move of 40 pixels settles that this is a turn, so resting for a second afterwards must
        // not open a menu any more.
        touch(0, InputKind::TOUCH_MOTION, bottom + Vec2(40, 0));
        EXPECT_NE(game().camera_rig->yaw, yaw) << "a finger that moves turns the camera";
        run_for(1);
        touch(0, InputKind::TOUCH, bottom, false);
        EXPECT_FALSE(Hud::instance->menu->visible());
    }
}

TEST_F(PhoneTest, TwoFingersZoomAndNeitherTurnNorClick) {
    undock();
    CameraRig& rig = *game().camera_rig;
    const Vec2 middle = on_glass(*Hud::instance, Hud::instance->size() * Vec2(0.5, 0.75));
    const double yaw = rig.yaw, dist = rig.target_dist;
    const Ref<SpaceObject> selected = game().ship_orders.selected;
    touch(0, InputKind::TOUCH, middle);
    // The fingers are 100 pixels apart and then 200, so the distance of the camera is divided by
    // 200 / 100 = 2.
    touch(1, InputKind::TOUCH, middle + Vec2(100, 0));
    touch(0, InputKind::TOUCH_MOTION, middle - Vec2(100, 0));
    EXPECT_NEAR(rig.target_dist, dist / 2, 1e-6);
    touch(1, InputKind::TOUCH, middle, false);
    // One finger of the two is still down. Its move and its release belong to the zoom that has
    // ended, so they must neither turn the camera nor select anything.
    touch(0, InputKind::TOUCH_MOTION, middle + Vec2(0, 90));
    touch(0, InputKind::TOUCH, middle, false);
    EXPECT_EQ(rig.yaw, yaw);
    EXPECT_EQ(game().ship_orders.selected, selected);
    touch(0, InputKind::TOUCH, middle);
    touch(0, InputKind::TOUCH_MOTION, middle + Vec2(50, 0));
    EXPECT_NE(rig.yaw, yaw) << "one finger turns again";
    touch(0, InputKind::TOUCH, middle, false);

    const double space = rig.target_dist;
    Hud::instance->window<StarMap>().toggle();
    run_for(0.5);
    const StarMapCanvas& map = *Hud::instance->window<StarMap>().canvas;
    const double zoom = map.zoom;
    touch(0, InputKind::TOUCH, place_of(map));
    touch(1, InputKind::TOUCH, place_of(map) + Vec2(100, 0));
    // The gap doubles from 100 to 200 pixels again. The check asks for a zoom of more than 1.5
    // times, and the camera's distance has to stay as it was.
    touch(1, InputKind::TOUCH_MOTION, place_of(map) + Vec2(200, 0));
    step();
    EXPECT_GT(map.zoom, zoom * 1.5) << "the map under the fingers, not the space behind it";
    EXPECT_EQ(rig.target_dist, space);
}

TEST_F(PhoneTest, ASwipeScrollsAndIsNoTap) {
    Hud::instance->open_service("Market");
    run_for(0.5);
    const auto goods = [&] { return on_glass(*Hud::instance, Hud::instance->size() * Vec2(0.3, 0.7)); };
    // The swipe starts on goods. If its release counted as a tap, a waypoint would be set, as the
    // tap after it shows.
    drag(goods(), {0, -300});
    EXPECT_EQ(Hud::instance->interior->waypoint, "");
    tap(goods());
    EXPECT_NE(Hud::instance->interior->waypoint, "") << "a tap leads to the kiosk";
    go_back();

    undock();
    SpaceObject& station = nearest("station");
    game().ship_orders.select(&station);
    ColumnList& list = *Hud::instance->overview_list;
    // Up first and then down again by the same 200 pixels: the list leaves its top and is back at
    // 0, and the selected station stays selected although a row was under the finger.
    for (const double way : {-200.0, 200.0}) {
        drag(place_of(list), {0, way});
        EXPECT_EQ(game().ship_orders.selected, &station);
        EXPECT_EQ(list.bar().value() > 0, way < 0);
    }
    drag(place_of(list), {0, -200});
    dock();
    undock();
    EXPECT_EQ(list.bar().value(), 0) << "who comes back sees what is near";
}

TEST_F(PhoneTest, TapsChooseSeveralItemsAndCloseFirstClosesTheQuestion) {
    Hud::instance->open_service("Market");
    run_for(0.5);
    tap_words("Your items");
    for (const char* item : {"Mining Beam I", "Afterburner I", "Cargo Expander I", "Afterburner I"}) tap_words(item);
    tap_words("Sell selected");
    const View& inside = shell().box->inner();
    ASSERT_TRUE(inside.is_popup_open());
    EXPECT_TRUE(find_shown<Label>(*Hud::instance, "Sell 2 stacks for 1,750 CR?"));
    tap("Close");
    EXPECT_FALSE(inside.is_popup_open());
    EXPECT_TRUE(Hud::instance->window<StationMarket>().visible());
    tap("Close");
    EXPECT_FALSE(Hud::instance->window<StationMarket>().visible());
}

TEST_F(PhoneTest, GoodsAndTheOrdersForOneOfThemTakeTurns) {
    Hud::instance->open_service("Market orders");
    run_for(0.5);
    // Counts the goods of this station whose names are on the screen, so it tells how much of the
    // list is really seen. Opening one item turns more than 12 into 1, the item itself.
    const auto goods_seen = [&] {
        return std::ranges::count_if(game().order_market->here()->items, [&](const TradeGood* good) {
            return shell().box->inner().shows_text(GameData::item_name(good->id));
        });
    };
    EXPECT_GT(goods_seen(), 12) << "not half a window of them";
    tap_words("Afterburner I");
    EXPECT_TRUE(find_shown<Label>(*Hud::instance, "PLACE YOUR OWN ORDER"));
    EXPECT_EQ(goods_seen(), 1);
    tap("All items");
    EXPECT_GT(goods_seen(), 12);
}

TEST_F(PhoneTest, AGreyButtonSaysWhyWhenItIsTapped) {
    Hud::instance->open_service("Fitting");
    run_for(0.5);
    tap("Autofit");
    const Button* buy = find_shown<Button>(*Hud::instance, "Buy & fit");
    ASSERT_TRUE(buy && buy->disabled());
    EXPECT_GE(buy->look(SizeItem::FONT), 15) << "legible";
    // A thumb can't hover, so the tap has to bring the button's tooltip, which holds the reason,
    // into the header of the windows.
    tap(place_of(*buy));
    EXPECT_TRUE(find_shown<Label>(*shell().windows, buy->tooltip()));
}

TEST_F(PhoneTest, AGreyEntryOfAMenuSaysWhyWhenItIsTapped) {
    game().account.credits = 0;
    Hud::instance->open_service("Shipyard");
    run_for(0.5);
    tap_words("Pebble");
    choose("Buy into ship hangar");
    EXPECT_TRUE(find_shown<Label>(*shell().windows, "Not enough credits"));
    EXPECT_TRUE(Hud::instance->menu->visible());
}

TEST_F(PhoneTest, WhatTheFirstOfTwoQuickTapsMadeGreyNeedsNoReason) {
    game().industry.unlock("bp_slug_iron");
    game().stores.hangar() = {{"mat_ferrosteel", 165}, {"mat_cobalt", 21}}; // for one run
    Hud::instance->window<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS);
    run_for(0.5);
    const Button* start = find_shown<Button>(*Hud::instance, "Start job");
    ASSERT_TRUE(start);
    const Vec2 at = place_of(*start);
    // The first tap uses up the materials and the button turns grey under the second. That one
    // must not put a refusal over Job started; a tap half a second later is a new one and does get
    // the reason.
    double_tap(at);
    run_for(0.5);
    EXPECT_THAT(last_message(), StartsWith("Job started"));
    tap(at);
    EXPECT_THAT(last_message(), StartsWith("Not enough"));
}

TEST_F(PhoneTest, AGreyButtonKnowsTheNumberThatWasJustTyped) {
    game().industry.unlock("bp_slug_iron");
    game().stores.hangar() = {{"mat_ferrosteel", 165}, {"mat_cobalt", 21}}; // for one run
    Hud::instance->window<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS);
    run_for(0.5);
    // One run takes 165, so 2 runs need 330 and 3 need 495. The second case starts from the 2 that
    // the first has left, so their order matters. The tap follows the typing at once, and the
    // reason must already count with the new number.
    const struct {
        bool mouse_first;
        const char *shown, *typed, *needs;
    } cases[] = {{false, "runs 1", "2", "(165 / 330)"}, {true, "runs 2", "3", "(165 / 495)"}};
    for (const auto& c : cases) {
        mouse_first = c.mouse_first;
        tap_words(c.shown);
        type(c.typed);
        tap("Start job");
        EXPECT_THAT(last_message(), testing::EndsWith(c.needs));
    }
}

TEST_F(PhoneTest, AThumbReturnsFromTheShipTree) {
    Hud::instance->open_service("Shipyard");
    run_for(0.5);
    tap_words("Ship tree");
    EXPECT_FALSE(find_shown<Label>(*Hud::instance, "YOUR SHIPS HERE"));
    tap_words("Ships & sales");
    EXPECT_TRUE(find_shown<Label>(*Hud::instance, "YOUR SHIPS HERE"));
}

TEST_F(PhoneTest, WhatIsComparedKeepsItsWholeName) {
    auto& comparison = Hud::instance->window<CompareWindow>();
    for (const char* id : {"stampede", "shield_hardener_2", "remote_shield_m_2"}) comparison.put(ItemSubject{id});
    comparison.open();
    run_for(0.5);
    std::vector<Button*> buttons;
    find_buttons(comparison, buttons);
    // Each line is measured with the font size that the button really uses, so a name that fits
    // through smaller letters or a line break passes and one wider than its button fails.
    for (const Button* button : buttons)
        for (const TextLine& line : break_lines(Font::regular(), button->text(), button->look(SizeItem::FONT)))
            EXPECT_LE(line.width, button->size().x) << button->text();
}

TEST_F(PhoneTest, AButtonThatDoesNothingSaysWhy) {
    // Messages are forgotten first, since several calls expect the same reason and an old one
    // would do for a new. The sheet is closed afterwards so that the next call opens it anew.
    const auto expect = [&](std::initializer_list<std::string_view> taps, std::string_view why) {
        forget_messages();
        for (const std::string_view text : taps) tap(text);
        EXPECT_EQ(last_message(), why) << *(taps.end() - 1);
        shell().sheets->close();
    };
    expect({"Fly", "Approach"}, "Undock first");
    expect({"Fly", "Dock / Jump"}, "Undock first");
    expect({"Combat", "Next target"}, "Undock first");
    expect({"Actions"}, "Undock first");
    undock();
    expect({"Fly", "Undock"}, "You are in space");
    expect({"Fly", "Warp to"}, "Select something in space or in the overview first");
    expect({"Combat", "Recall drones"}, "No drones in space");
    expect({"Combat", "Next target"}, "Lock a target first {@lock}");
    EXPECT_TRUE(shell().box->inner().shows_text("Lock a target first"));
}

TEST_F(PhoneTest, AFingerOpensTheMenusOfShipAndModules) {
    undock();
    fly("wren", {"rail_1", "rail_1", "shield_booster_1"});
    game().flown().cargo_items = {{"outpost_kit", 1}, {"slug_iron", 50}};
    run_for(0.5);
    const PopupMenu& menu = *Hud::instance->menu;
    const auto offers = [&](std::string_view entry) {
        for (int i = 0; menu.visible() && i < menu.item_count(); ++i)
            if (menu.item_text(i).starts_with(entry)) return true;
        return false;
    };
    const Rect bar = on_glass(*shell().bar);
    for (const bool order : {false, true}) {
        mouse_first = order;
        // A tenth across the bar and 40 pixels down. The menu has to open upwards and end at the
        // bar's top, with one pixel for rounding.
        hold({bar.x + 0.1 * bar.w, bar.y + 40}); // the gauges
        EXPECT_TRUE(offers("Can't anchor Outpost"));
        EXPECT_LE(on_glass(menu).bottom(), bar.y + 1);
        go_back();
    }

    std::vector<Button*> modules;
    find_buttons(*shell().bar->modules, modules);
    hold(place_of(*modules.front()));
    EXPECT_TRUE(offers("Activate group") && offers("Loaded: Iron Slug"));
    go_back();
    hold(place_of(*modules.back()));
    choose("Activate");
    EXPECT_TRUE(ship().modules[2].active);
    hold(place_of(*find_shown<Button>(shell(), "Fly")));
    EXPECT_TRUE(shell().sheets->open()) << "what has no menu is pressed slowly";
}

TEST_F(PhoneTest, WhoWarpsFromTheScannerSeesWhereTo) {
    undock();
    tap("Windows");
    tap("Scanner");
    const auto& sites = game().sites->site_list(game().pilot.system);
    tap_words((*std::ranges::find(sites, false, [](const auto& site) { return site->hidden; }))->sig);
    EXPECT_TRUE(Hud::instance->opened<ProbeScanner>());
    tap("Warp To");
    EXPECT_FALSE(Hud::instance->opened<ProbeScanner>());
}

TEST_F(PhoneTest, WhoWarpsToAMissionSeesWhereTo) {
    const auto offers = game().missions->offers_here();
    game().missions->accept(*std::ranges::find(offers, MissionType::COMBAT, &Mission::type));
    undock();
    Hud::instance->window<MissionWindow>().open();
    run_for(0.5);
    tap("Warp to site");
    EXPECT_EQ(ship().nav, Nav::WARP_ALIGN);
    EXPECT_FALSE(Hud::instance->opened<MissionWindow>());
}

TEST_F(PhoneTest, TheBarNamesTheStationAndMeasuresLikeTheOverview) {
    run_for(0.5);
    EXPECT_TRUE(find_shown<Label>(*shell().bar, "Meridian Trade Hub"));
    undock();
    SpaceObject& rock = nearest("asteroid");
    // 12 units away have to read as 120 m below: one unit is 10 m.
    put_near(rock, 12);
    tap_row(rock);
    run_for(0.5);
    EXPECT_TRUE(find_shown<Label>(*shell().bar, rock.display_name + "  ·  120 m"));
}

TEST_F(PhoneTest, TheButtonThatDocksSaysWhenItLoots) {
    undock();
    auto& wreck = game().star_system.world.add<Wreck>("Old wreck", 5, ItemCounts{{"Ferrite", 20}});
    put_near(wreck, 5);
    game().ship_orders.select(&wreck);
    tap("Fly");
    tap("Loot");
    EXPECT_TRUE(run_until([&] { return !game().flown().cargo_ore.empty(); }, 20));
    game().ship_orders.select(&nearest("station"));
    tap("Fly");
    EXPECT_TRUE(find_shown<Button>(shell(), "Dock / Jump"));
}

TEST_F(PhoneTest, NoSheetLiesOnTheServicesOfAStation) {
    undock();
    tap("Combat");
    dock();
    EXPECT_FALSE(shell().sheets->open());
}

TEST_F(PhoneTest, AMessageIsOnlyAsWideAsItsText) {
    Hud& hud = *Hud::instance;
    hud.window_bar->toggle_collapsed(); // it leaves little room beside it
    run_for(0.3);
    game().msg("Objective complete: Silence the Freebooters. Return to Solace Academy for your reward.");
    run_for(0.3);
    const Control& plate = *hud.feed->controls().back();
    // The plate is as wide as the feed while the text needs all of that room. Folding the window
    // bar widens the feed, and then the same text has to leave some of it free.
    const auto fills = [&] { return plate.size().x == hud.feed->size().x; };
    EXPECT_TRUE(fills());
    EXPECT_LE(on_glass(plate).right(), 1080);
    hud.window_bar->toggle_collapsed();
    run_for(0.3);
    EXPECT_FALSE(fills());
}

static const Control* first_tile(const Control& below) {
    if (below.starts_drags()) return &below;
    for (const Control* control : below.controls())
        if (const Control* found = first_tile(*control)) return found;
    return nullptr;
}

TEST_F(PhoneTest, ADroneInItsBayIsSeenWhole) {
    game().flown().drones = {{"drone_light_1", 2}};
    tap("Windows");
    tap("Cargo");
    const Control* tile = first_tile(Hud::instance->window<InventoryWindow>());
    ASSERT_TRUE(tile);
    // Goes up to the nearest control that takes drops, which is the bay around the tile; there has
    // to be one above it.
    const Control* bay = tile->above();
    while (!bay->can_drop) bay = bay->above();
    EXPECT_LE(tile->canvas_rect().bottom(), bay->canvas_rect().bottom());
}

TEST_F(PhoneTest, NothingHidesTheShipInARaidNorTheListBehindASheet) {
    for (const Vec2 screen : {Vec2(540, 960), Vec2(1080, 2400)}) {
        remove_file(user_file("phone.cfg"));
        turn_on(screen);
        undock();
        const Hud& hud = *Hud::instance;
        ship().set_position(nearest("asteroid").position() + Vec3(0, 0, 50));
        game().ship_orders.lock(&nearest("asteroid"));
        tap("Windows");
        tap("DPS meter");
        // The checks are repeated for every sheet, since each has to leave the HUD enough room.
        // Six messages fill the feed, and its lines count only while their tint isn't fully
        // transparent.
        for (const PhoneSheets::Tab& tab : PhoneSheets::TABS) {
            shell().sheets->toggle(tab.id);
            for (const char* text : {"Locked", "Orbiting", "Reloading", "Warp scrambled", "Out of range", "Stopped"})
                game().msg(text);
            run_for(0.5);
            EXPECT_FALSE(hud.target_strip->rect().overlaps(hud.overview->rect())) << tab.id << screen.x;
            for (const Control* line : hud.feed->controls())
                EXPECT_FALSE(line->tint().a > 0 && line->canvas_rect().overlaps(hud.overview->rect()))
                    << tab.id << screen.x;
            EXPECT_FALSE(hud.window_layout->area_of("dps_meter").overlaps(hud.target_strip->rect())) << tab.id;
        }
        shell().sheets->close();
        hud.dps_meter->set_enabled(true);
        run_for(0.5);
        EXPECT_FALSE((*hud.places->draggables.find("dps_meter"))->rect().overlaps(hud.target_strip->rect()))
            << screen.x;
        hud.dps_meter->set_enabled(false);
        game().account.credits = 1'000'000;
        game().raids->enter("brood");
        run_for(3);
        const Rect raid = Hud::instance->raid_frame->rect();
        EXPECT_TRUE(Hud::instance->raid_frame->shown());
        EXPECT_GE(raid.y, hud.overview->rect().bottom());
        EXPECT_LT(raid.bottom(), hud.size().y * 0.47);
        // The ship and the middle of the raid have to appear in the gap between the raid's frame
        // above and the targets below, so the view has to allow for the panels on either screen.
        for (const Vec3& seen : {ship().position(), game().raids->center}) {
            const Vec2 at = game().camera_rig->camera.to_canvas(seen);
            EXPECT_GT(at.y, raid.bottom()) << screen.x;
            EXPECT_LT(at.y, hud.target_strip->rect().y) << screen.x;
        }
    }
}

TEST_F(PhoneTest, WhoLeftBeforeMakingAPilotFindsATidyScreen) {
    remove_file(user_file("phone.cfg"));
    // The first start ends where pilots are made. The one after it still has to tidy the screen,
    // so the first must not have used that up.
    start_whole_game(app());
    run_for(1.5); // on the screen where pilots are made
    turn_on({1080, 2400}); // the next start
    EXPECT_TRUE(shell().settings.hidden.contains("local"));
    EXPECT_TRUE(Hud::instance->window_bar->collapsed);
}

TEST_F(PhoneTest, WhatActsOnTheShipIsSeenAboveTheOrders) {
    undock();
    game().ship_orders.lock(&nearest("station"));
    Ship& foe = game().pirates.add(game().pirates.pick_hull());
    foe.set_position(ship().position() + Vec3(0, 0, 900));
    // The effect gives the strip of effects something to show, and five targets make the strip of
    // targets two rows high. From top to bottom the order has to be messages, effects, targets and
    // then the sheet.
    ship().apply_ewar(EwarEffect::SCRAM, SourceKey(foe.id(), 1), 5, 30, &foe);
    for (int i = 0; i < 5; ++i) ship().locked.emplace_back(&foe); // two rows
    game().msg("Sidestep the flak cone");
    run_for(0.5);
    for (const bool with_sheet : {false, true}) {
        if (with_sheet) shell().sheets->toggle("combat");
        step(); // all of them move at once
        const Hud& hud = *Hud::instance;
        EXPECT_GT(hud.self_effects->rect().h, 0);
        EXPECT_LE(hud.self_effects->rect().bottom(), hud.target_strip->rect().y);
        EXPECT_LE(hud.feed->rect().bottom(), hud.self_effects->rect().y);
        if (with_sheet) {
            EXPECT_LE(on_glass(*hud.self_effects).bottom(), on_glass(*shell().sheets).y);
        }
    }
}

TEST_F(PhoneTest, TheShipIsSeenBelowThePanelsThatThePlayerWants) {
    remove_file(user_file("phone.cfg")); // another phone
    turn_on({750, 1334});
    undock();
    for (const std::string_view panel : {"info", "selected"}) shell().toggle_panel(panel);
    // Hiding the overview changes the free room, and the 3 seconds let the view settle again. The
    // ship then has to be more than 30 units below both panels.
    for (const bool with_overview : {true, false}) {
        if (!with_overview) shell().toggle_panel("overview");
        run_for(3);
        const Vec2 at = game().camera_rig->camera.to_canvas(ship().position());
        for (const std::string_view panel : {"info", "selected"})
            EXPECT_GT(at.y, Hud::instance->window_layout->area_of(panel).bottom() + 30) << panel << with_overview;
    }
}

TEST_F(PhoneTest, TheStationIsSeenAboveItsPanel) {
    for (const Vec2 screen : {Vec2(540, 960), Vec2(1080, 2400)}) {
        turn_on(screen);
        run_for(2);
        const Camera& camera = game().camera_rig->camera;
        const SpaceObject& station = *game().travel.docked_at;
        // The radius as seen on the screen: units of the world times pixels for each at the
        // camera's distance. With the panel's top at 600, the centre has to be at 300 and this
        // radius below 300, so the whole station fits above.
        const double half =
            station.radius * camera.pixels_per_unit(distance(camera.global_position(), station.position()));
        const double panel = Hud::instance->window<StationPanel>().rect().y;
        EXPECT_NEAR(camera.to_canvas(station.position()).y, panel / 2, 2) << screen.x;
        EXPECT_LT(half, panel / 2) << screen.x;
    }
}

TEST_F(PhoneTest, NothingCoversTheWarningOfADangerZone) {
    remove_file(user_file("phone.cfg")); // another phone
    turn_on({750, 1334});
    undock();
    for (const std::string_view panel : {"info", "selected"}) shell().toggle_panel(panel);
    Hud& hud = *Hud::instance;
    hud.dps_meter->set_enabled(true);
    game().account.credits = 1'000'000;
    game().raids->enter("brood");
    run_for(3);
    game().raids->skip_countdown();
    run_for(0.5);
    game().raids->fight->zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 20, .hazard = true});
    for (int i = 0; i < 8; ++i)
        game().msg(strf("Brood Sovereign, Hive Mothership spits at pilot number %d of your group", i));
    run_for(1);
    const Label* warning = find_shown<Label>(*hud.raid_frame, "Your ship is in a danger zone");
    ASSERT_TRUE(warning);
    std::vector<const Control*> others{hud.dps_meter->panel, hud.location, hud.selection, hud.overview};
    for (const Control* line : hud.feed->controls())
        if (line->tint().a > 0) others.push_back(line);
    // Four panels are in the list from the start, so more than 4 proves that a message is still
    // visible and the loop compares something.
    EXPECT_GT(others.size(), 4) << "the newest message is seen, too";
    for (const Control* other : others) EXPECT_FALSE(other->canvas_rect().overlaps(warning->canvas_rect()));
}

TEST_F(PhoneTest, WhatARaidSaysIsReadWithLargeTextsAndAboveASheet) {
    enter_raid("vault", {750, 1334});
    game().raids->skip_countdown();
    run_for(1);
    const Hud& hud = *Hud::instance;
    // Puts the same long words into banner and feed at once and asks that the banner stays within
    // the sides and that the news keeps off the banner and the frame. Targets and sheet count only
    // while they are shown.
    const auto check = [&](std::string_view when) {
        constexpr std::string_view WARNING = "Fly out of the marks, all of you, and fly out of them now.";
        game().raids->show_banner("Artillery", WARNING);
        game().msg(WARNING);
        run_for(0.5);
        const Rect banner = hud.raid_banner->canvas_rect(), news = hud.feed->controls().back()->canvas_rect();
        EXPECT_GE(banner.x, 0) << when;
        EXPECT_LE(banner.right(), hud.size().x) << when;
        EXPECT_FALSE(news.overlaps(banner)) << when;
        EXPECT_FALSE(news.overlaps(hud.raid_frame->canvas_rect())) << when;
        EXPECT_FALSE(hud.target_strip->shown() && banner.overlaps(hud.target_strip->canvas_rect())) << when;
        EXPECT_FALSE(shell().sheets->shown() && on_glass(*hud.raid_banner).bottom() > on_glass(*shell().sheets).y)
            << when;
    };
    const double usual = shell().settings.scale;
    for (const double scale : {1.2, 1.35, 1.8}) {
        shell().set_ui_scale(scale);
        check(strf("texts of %.2f", scale));
    }
    shell().set_ui_scale(usual);
    shell().sheets->toggle("combat");
    check("sheet");
    game().ship_orders.lock(game().raids->members()[1]);
    run_for(5);
    ASSERT_TRUE(hud.target_strip->shown());
    check("sheet and targets");
}

TEST_F(PhoneTest, WhoIsInDangerReadsThatAlsoWithALargeInterfaceASheetAndATarget) {
    enter_raid("choir", {750, 1334});
    game().raids->skip_countdown();
    run_for(1);
    Fight& fight = *game().raids->fight;
    fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 60, .hazard = true});
    ship().locked.emplace_back(game().raids->members()[1]);
    shell().sheets->toggle("combat");
    const Hud& hud = *Hud::instance;
    const double usual = shell().settings.scale;
    // Factors of the usual scale for this screen. In each round the warning of the zone, the
    // banner, the newest message and a target are wanted at once, and none of the others may lie
    // on the warning.
    for (const double scale : {1.0, 1.2, 1.35, 1.6}) {
        shell().set_ui_scale(scale * usual);
        fight.warn("Artillery", "Fly out of the marks, all of you.");
        game().msg("Salvo Nine hits you");
        run_for(0.5);
        const Label* danger = find_shown<Label>(*hud.raid_frame, "Your ship is in a danger zone: fly out of it!");
        ASSERT_TRUE(danger && hud.target_strip->shown()) << scale;
        const Control& news = *hud.feed->controls().back();
        for (const Control* other : std::initializer_list<const Control*>{hud.raid_banner, hud.target_strip, &news})
            EXPECT_FALSE(other->tint().a > 0 && other->canvas_rect().overlaps(danger->canvas_rect())) << scale;
        EXPECT_FALSE(news.canvas_rect().overlaps(hud.raid_banner->canvas_rect())) << scale;
        EXPECT_LE(on_glass(*hud.raid_banner).bottom(), on_glass(*shell().sheets).y) << scale;
    }
}

TEST_F(PhoneTest, OnlyTheNewestMessageStandsBetweenAWarningAndTheShip) {
    enter_raid("vault", {750, 1334});
    shell().sheets->toggle("combat");
    game().raids->skip_countdown();
    run_for(0.5);
    for (const char* text : {"Locked", "Orbiting", "Artillery"}) game().msg(text);
    run_for(0.5);
    ASSERT_TRUE(Hud::instance->raid_banner->shown());
    const std::vector<Control*> lines = Hud::instance->feed->controls();
    // The newest line is fully seen and the others are gone within the half second: with a sheet
    // open there is no room for more between the warning and the ship.
    for (const Control* line : lines) EXPECT_EQ(line->tint().a, line == lines.back() ? 1 : 0);
}

TEST_F(PhoneTest, WhatARaidHasPaidIsReadBesideItsLastBanner) {
    enter_raid("choir", {750, 1334});
    game().raids->skip_countdown();
    run_for(0.5);
    // Ends the fight as won, so the last banner and the message of the victory are up together.
    // The tint belongs to the plate around the label, which is why above() is asked.
    game().raids->fight->dev_win();
    for (const bool with_sheet : {false, true}) {
        if (with_sheet) shell().sheets->toggle("combat");
        run_for(0.5);
        ASSERT_TRUE(Hud::instance->raid_banner->shown());
        const Label* paid = find_shown<Label>(*Hud::instance->feed, "Cantor Prime, Covenant Cathedral defeated!");
        ASSERT_TRUE(paid);
        EXPECT_EQ(paid->above()->tint().a, 1) << with_sheet;
    }
}

TEST_F(PhoneTest, ARaidShowsItsGroupWhereTheListCanMakeRoom) {
    enter_raid("choir", {1080, 2400});
    const Hud& hud = *Hud::instance;
    for (const bool fights : {false, true}) {
        if (fights) game().raids->skip_countdown();
        run_for(1);
        EXPECT_TRUE(find_shown<Label>(*hud.raid_frame, game().raids->member_name(ship()))) << fights;
        EXPECT_GE(hud.raid_frame->rect().y, hud.overview->rect().bottom()) << fights;
    }
}

TEST_F(PhoneTest, EveryControlKeepsItsNameWithALargeInterface) {
    turn_on({540, 960});
    // The usual scale for 540 pixels is 0.75, so this is 0.3 larger and leaves less width for the
    // names.
    shell().set_ui_scale(1.05);
    Hud::instance->window<ControlsWindow>().open();
    run_for(0.5);
    for (const char* name : {"Stop ship", "Approach", "Orbit (500 m)", "Autopilot on / off"})
        EXPECT_TRUE(shell().box->inner().shows_text(name)) << name;
}

TEST_F(PhoneTest, EverythingStaysOnTheScreenWhateverItsSize) {
    for (const Vec2 screen : {Vec2(540, 960), Vec2(750, 1334), Vec2(1080, 2400), Vec2(1440, 2560)}) {
        remove_file(user_file("phone.cfg"));
        turn_on(screen);
        for (const std::string_view panel : {"info", "selected", "zoom", "local"}) shell().toggle_panel(panel);
        // Steps of 0.15 around the usual scale of the screen. On 540 pixels, 6 steps give 0.75 +
        // 0.9 = 1.65, while -3 would give 0.3 and is held at 0.75.
        for (const double steps : {0, 1, 3, 6, -3}) {
            shell().set_ui_scale(PhoneSettings::scale_for(screen.x) + 0.15 * steps);
            for (const bool docked : {true, false}) {
                docked ? dock() : undock();
                run_for(0.5);
                for (const auto& [key, panel] : Hud::instance->places->draggables) {
                    if (!panel || !panel->shown()) continue;
                    const Rect seen = on_glass(*panel), room = shell().layout().game;
                    const Rect most = room.grown(0.5);
                    EXPECT_TRUE(most.contains(seen.position()) && most.contains({seen.right(), seen.bottom()}))
                        << key << " at " << shell().settings.scale << " on " << screen.x;
                }
            }
        }
    }
}

TEST_F(PhoneTest, AThumbHitsWhateverIsTapped) {
    std::set<std::string> small;
    const auto look = [&] {
        run_for(0.5);
        find_small(*Hud::instance, small);
        find_small(shell(), small);
    };
    make_windows();
    for (const Ref<Window>& window : windows()) {
        window->open();
        look();
        // Checked and emptied for each window, so the title in the message is that of the window
        // at fault. Sheets, panels and the menu are gathered and checked together at the end.
        EXPECT_THAT(small, testing::IsEmpty()) << window->row->title;
        small.clear();
        window->close();
    }
    for (const PhoneSheets::Tab& tab : PhoneSheets::TABS) {
        shell().sheets->toggle(tab.id);
        look();
    }
    shell().sheets->close();
    undock();
    for (const std::string_view panel : {"info", "selected", "zoom", "local"}) shell().toggle_panel(panel);
    SpaceObject& rock = nearest("asteroid");
    ship().set_position(rock.position() + Vec3(0, 0, 50));
    game().ship_orders.lock(&rock);
    game().ship_orders.select(&rock);
    look();
    open_object_menu(*Hud::instance, &rock);
    look();
    go_back();
    tap("Windows");
    tap("All windows");
    look();
    EXPECT_THAT(small, testing::IsEmpty());
}

TEST_F(PhoneTest, AThumbOpensAndClosesEveryWindow) {
    WindowBar& bar = *Hud::instance->window_bar;
    for (const bool docked : {true, false}) {
        if (!docked) undock();
        for (const WindowBarEntry& entry : bar.entries()) {
            if (entry.row->stays || entry.row->is_on) continue;
            SCOPED_TRACE(entry.name);
            tap("Windows");
            tap("All windows");
            const Button* row = find_shown<Button>(*bar.panel, entry.name);
            ASSERT_TRUE(row);
            const Rect list = on_glass(*bar.panel);
            // The row may be above or below what is seen of the list. Drags by a quarter of its
            // height bring it in, first downwards and then upwards until it is 200 pixels clear of
            // the lower end; five in each direction are the limit.
            for (int i = 0; i < 5 && on_glass(*row).y < list.y; ++i) drag(list.center(), Vec2(0, list.h / 4));
            for (int i = 0; i < 5 && on_glass(*row).bottom() > list.bottom() - 200; ++i)
                drag(list.center(), Vec2(0, -list.h / 4));
            tap(place_of(*row));
            const Window* window = Hud::instance->made(*entry.row);
            ASSERT_TRUE(window && window->visible());
            tap("Close");
            EXPECT_FALSE(window->visible());
        }
    }
}

TEST_F(PhoneTest, NothingLiesOnTheScreenWherePilotsAreMade) {
    undock();
    for (const bool with_window : {false, true}) {
        if (with_window) Hud::instance->window<StarMap>().open();
        open_pilot_screen(*Hud::instance, true);
        run_for(0.1);
        const Label* title = find_shown<Label>(shell(), "EDIT PILOT");
        ASSERT_TRUE(title);
        EXPECT_EQ(app().view().control_at(place_of(*title)), shell().box);
        EXPECT_FALSE(find_shown<Button>(shell(), "Hide overview"));
        tap("Cancel");
        EXPECT_EQ(shell().windows->visible(), with_window);
    }
}

TEST_F(PhoneTest, MessagesTakeThePlaceOfAWindowsTitle) {
    tap("More");
    tap("Help");
    EXPECT_FALSE(shell().sheets->open()) << "the handbook isn't hidden behind it";
    const Label& title = *find_shown<Label>(*shell().windows, "Pilot's Handbook");
    game().msg("Cargo hold is full");
    step();
    const Label* news = find_shown<Label>(*shell().windows, "Cargo hold is full");
    ASSERT_TRUE(news);
    EXPECT_FALSE(title.shown());
    EXPECT_LE(on_glass(*news).bottom(), on_glass(Hud::instance->window<Handbook>()).y);
    run_for(5);
    EXPECT_TRUE(title.shown());
    game().msg("Docked");
    step();
    EXPECT_TRUE(news->shown() && news->opacity() == 1) << "although the last one has faded";
}

TEST_F(PhoneTest, EveryWindowFillsTheScreenAndSuitsThumbs) {
    // Read through top_inset(), so it counts from the next turn_on() in the loop; the start in the
    // constructor had no notch.
    phone.notch = 90;
    for (const Vec2 screen : {Vec2(1080, 2400), Vec2(750, 1334)}) {
        remove_file(user_file("phone.cfg")); // another phone
        turn_on(screen);
        make_windows();
        check_windows("docked");
        undock();
        check_windows("in space");
    }
}

TEST_F(PhoneTest, TheHandbookSpeaksToAThumb) {
    const std::string page = Handbook::page();
    // Parts of words, so that Click and click are both found. A brace would be a placeholder that
    // nobody has filled in.
    for (const char* word : {"{", "lick", "mouse", "key"}) EXPECT_EQ(page.find(word), page.npos) << word;
    EXPECT_NE(page.find("Fly > Approach"), page.npos);
}

TEST_F(PhoneTest, BackClosesWhatLiesOnTop) {
    undock();
    game().ship_orders.select(&nearest("station"));
    Hud::instance->window<StarMap>().toggle();
    Hud::instance->window<InventoryWindow>().toggle();
    run_for(0.3);
    tap("More");
    open_object_menu(*Hud::instance, game().ship_orders.selected, Vec2(100, 300));
    const auto state = [&] {
        return std::tuple(Hud::instance->menu->visible(), shell().sheets->open() != nullptr,
                          Hud::instance->window<InventoryWindow>().visible(), shell().windows->visible(),
                          ok(game().ship_orders.selected));
    };
    // Each row is the state before a press of back, and each press takes away one thing from the
    // top: menu, sheet, cargo, star map and at last the selection. The fourth value is the header,
    // which stays as long as one window is open.
    const std::tuple<bool, bool, bool, bool, bool> steps[] = {
        {true, true, true, true, true},    {false, true, true, true, true},    {false, false, true, true, true},
        {false, false, false, true, true}, {false, false, false, false, true}, {false, false, false, false, false}};
    for (const auto& expected : steps) {
        EXPECT_EQ(state(), expected);
        go_back();
        step();
    }
    const ConsoleWindow& console = *Hud::instance->console->window;
    tap("DEV");
    EXPECT_TRUE(console.is_open());
    go_back();
    EXPECT_FALSE(console.is_open());
}

TEST_F(PhoneTest, NoSheetLiesOnAQuestion) {
    undock();
    tap("More");
    tap("Quit");
    EXPECT_TRUE(shell().box->inner().is_popup_open());
    EXPECT_FALSE(shell().sheets->open());
    tap("Fly");
    EXPECT_FALSE(shell().sheets->open()) << "the question waits for its answer";
}

TEST_F(PhoneTest, ATapBesideTheListOfWindowsFoldsIt) {
    const Wallet& wallet = Hud::instance->window<Wallet>();
    Hud::instance->window<Wallet>().open();
    run_for(0.5);
    const WindowBar& bar = *Hud::instance->window_bar;
    const auto unfold = [&] {
        tap("Windows");
        tap("All windows");
        // On the glass the box is on top at the middle of the list, so nothing of the shell covers
        // it; inside the box it is the list itself, above the wallet.
        EXPECT_EQ(app().view().control_at(place_of(*bar.panel)), shell().box);
        EXPECT_TRUE(shell().box->inner().control_at(bar.panel->canvas_rect().center())->is_inside(*bar.panel));
    };
    for (const bool first : {false, true}) {
        mouse_first = first;
        unfold();
        // 200 units beside the middle of the wallet, so the tap falls next to the list. It has to
        // fold the list and leave the wallet open, in either order of events.
        tap(on_glass(wallet, wallet.canvas_rect().center() + Vec2(200, 0)));
        EXPECT_TRUE(bar.collapsed);
        EXPECT_TRUE(wallet.visible());
    }
    unfold();
    EXPECT_FALSE(find_shown<Button>(*bar.panel, "Quit")) << "a thumb would hit it instead of the last window";
    tap("Close");
    EXPECT_TRUE(bar.collapsed && wallet.visible()) << "what lies on top goes first";
    const Vec2 corner = bar.panel->canvas_rect().center();
    EXPECT_FALSE(shell().box->inner().control_at(corner)->is_inside(*bar.panel)) << "it lies on the window";
}

TEST_F(PhoneTest, HiddenPanelsStayHiddenAndSizesAreKept) {
    Hud* hud = Hud::instance;
    EXPECT_TRUE(hud->window_bar->collapsed) << "a first start is tidied up";
    EXPECT_FALSE(hud->overview->visible()) << "docked";
    const Control& local = **hud->places->draggables.find("local");
    EXPECT_FALSE(local.visible());
    tap("More");
    tap("Local pilots");
    EXPECT_TRUE(local.visible());
    tap("Local pilots");
    EXPECT_FALSE(local.visible());
    undock();
    EXPECT_TRUE(hud->overview->visible());
    EXPECT_FALSE(hud->ship_panel->visible());
    tap("Hide overview");
    dock();
    undock();
    EXPECT_FALSE(hud->overview->visible());
    // Twenty steps of 0.15 are 3, more than the whole range, so both loops run into the bounds: 3
    // at the top and 0.75 at the bottom.
    for (int i = 0; i < 20; ++i) shell().set_ui_scale(shell().settings.scale + 0.15);
    EXPECT_EQ(shell().settings.scale, 3);
    for (int i = 0; i < 20; ++i) shell().set_ui_scale(shell().settings.scale - 0.15);
    EXPECT_EQ(shell().settings.scale, 0.75);
    // A view without any pixels must neither stop a step nor spoil the settings: 0.75 is still
    // there after the next start.
    app().view().set_pixel_size(0, 0);
    step();
    game().save();
    turn_on({1080, 2400});
    EXPECT_EQ(shell().settings.scale, 0.75);
    EXPECT_FALSE(Hud::instance->overview->visible());
    EXPECT_FALSE((*Hud::instance->places->draggables.find("local"))->visible());
    // 1080 pixels at a scale of 0.75 are 1440 units, and 2400 are 3200.
    EXPECT_EQ(Hud::instance->size().x, 1440);
    open_character_select(*Hud::instance);
    step();
    EXPECT_EQ(Hud::instance->size().y, 3200) << "a paused game has the whole screen";
}

TEST_F(PhoneTest, RepeatedWeaponsAreGroupedOnce) {
    undock();
    fly("wren", {"pulse_laser_1", "pulse_laser_1", "shield_booster_1"});
    run_for(0.5);
    // Group 1 has been made without a command and holds the two lasers, not the booster in slot 2.
    // The ship is noted by its key, so the phone does this once and respects what the player
    // changes.
    EXPECT_EQ(WeaponGroups::slots_in(game(), 1), (std::vector{0, 1}));
    EXPECT_TRUE(shell().settings.grouped.contains(PhoneModules::ship_key(game())));
    EXPECT_EQ(PhoneModules::ship_key(game()), "2");
    tap("Combat");
    tap("Ungroup weapons");
    run_for(0.5);
    EXPECT_FALSE(WeaponGroups::any_groups(game()));
    for (const bool docked : {false, true}) {
        if (docked) dock();
        fly("wren", {"pulse_laser_1", "pulse_laser_1"});
        // A group made by hand and cleared again must stay cleared, in space and after a stay in
        // the station. The half seconds give the phone the chance to group once more.
        WeaponGroups::group_all(game()); // by hand, before the phone does
        Hud::instance->window<WeaponGroupsWindow>().open();
        run_for(0.5);
        tap("Clear");
        if (docked) undock();
        run_for(0.5);
        EXPECT_FALSE(WeaponGroups::any_groups(game())) << docked;
        tap("Close");
    }
    // Every fly() has made a ship with the next number: 2 above, then 3 and 4 in the loop.
    EXPECT_EQ(PhoneModules::ship_key(game()), "4");
    game().save_file.character = "c2";
    EXPECT_EQ(PhoneModules::ship_key(game()), "c2:4") << "every character numbers their ships anew";
}

} // namespace kt
