/*
 * Checks how keys, mouse buttons and pad inputs are bound to actions, saved, and shown as pictures
 * or words. ControlsTest runs a headless program with just the Controls service; restart()
 * destroys it and starts another on the same user folder, which is how the tests see what was
 * saved. Picture tests compose the expected picture and look for its texture among the draw
 * commands. Gamepad::active and the SteamDeck variable outlive a program, so tests that set them
 * also put them back.
 */
#include <functional>

#include "engine/scene/keyboard.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/view.h"
#include "game/ship_orders.h"
#include "screen/pad/gamepad.h"
#include "tests/screen/phone/phone.h"
#include "tests/screen/screen_test.h"

namespace kt {

using testing::ElementsAre;
using testing::IsEmpty;

using Names = std::vector<std::string>;

static ActionEvent mouse(MouseButton which) { return {.kind = InputKind::MOUSE_BUTTON, .button = which}; }
static ActionEvent pad(PadButton which) { return {.kind = InputKind::PAD_BUTTON, .pad_button = which}; }
// The value carries the direction of the stick: -1 and 1 on one axis are different events and can
// be bound apart.
static ActionEvent axis(PadAxis which, double way) {
    return {.kind = InputKind::PAD_AXIS, .axis = which, .value = way};
}

// A program with the player's keys and nothing else, in a user folder of its own.
class ControlsTest : public testing::Test {
protected:
    ControlsTest() { start(); }
    ~ControlsTest() override { close(); }

    void start() {
        _app.emplace(App::Options{.mode = App::Mode::HEADLESS});
        _app->services().add<Controls>();
        // One step lets the new service get going before a test asks it for anything.
        _app->step();
    }
    void close() {
        _app.reset();
        // The action table is static and would otherwise carry the bindings of this program into
        // the next one, hiding whatever the file failed to save.
        Actions::reset();
    }
    // The folder stays, so the new program reads the file of the old one. References to the old
    // Controls or its widgets dangle afterwards; fetch them again through controls() and root().
    void restart() {
        close();
        start();
    }

    Controls& controls() { return *Controls::instance; }
    Control& root() { return _app->view().root(); }
    void step() { _app->step(); }

    // A slot is one of the places for a key that an action has. Binding to a taken slot replaces
    // the key there, while another slot adds to it.
    void bind(std::string_view action, std::string_view keys, int slot = 0) {
        controls().bind(action, slot, Controls::key_event(keys));
    }
    static InputEvent press(std::string_view keys) {
        const ActionEvent key = Controls::key_event(keys);
        InputEvent event{.kind = InputKind::KEY, .pressed = true, .shift = key.shift, .ctrl = key.ctrl, .alt = key.alt};
        event.shift |= key.key == Key::SHIFT; // as keyboards report it
        // Both codes are set alike, as on a keyboard whose layout prints what the key code says.
        event.physical = event.key = key.key;
        return event;
    }
    // Whether the joined picture of these keys or buttons is on the screen.
    bool shown(const Names& names, double height) {
        // The step makes widgets take in new bindings before anything is drawn. Comparing textures
        // works because composing the same names at the same height gives the same image again, so
        // the height must be the one the widget uses.
        step();
        const TextureRef picture = controls().compose(names, height).image;
        return std::ranges::any_of(_app->view().draw().commands, [&](const auto& c) { return c.texture == picture; });
    }

private:
    // Members are destroyed in reverse order, so the folder has to stand before _app to outlast
    // the program that uses it.
    TempFolder _folder;
    std::optional<App> _app;
};

// --- Keys and actions

TEST_F(ControlsTest, AKeyCountsWithExactlyItsModifiers) {
    // A modifier too many is as wrong as one too few: Ctrl+Shift+F1 is not the Ctrl+F1 of "low_1".
    // The exceptions are actions on foot, which accept an additional Shift, as that is the key for
    // running, but no Ctrl.
    const struct {
        const char *keys, *id;
        bool triggers;
    } cases[] = {
        {"F1", "high_1", true},
        {"Shift+F1", "high_1", false},
        {"Shift+F1", "mid_1", true},
        {"Ctrl+F1", "low_1", true},
        {"F1", "low_1", false},
        {"Ctrl+Shift+F1", "low_1", false},
        {"R", "lock", true},
        {"Shift+R", "lock", false},
        {"I", "cargo", true},
        {"Shift", "run", true},
        {"Ctrl+1", "pilot_1", true},
        {"Ctrl+1", "group_1", false},
        // Who runs through a station can use what is there.
        {"Shift+E", "use", true},
        {"Shift+V", "camera_view", true},
        {"Shift+B", "walk_toggle", true},
        {"Ctrl+E", "use", false},
        {"Shift+E", "keep_range", false},
    };
    for (const auto& c : cases) EXPECT_EQ(controls().pressed(press(c.keys), c.id), c.triggers) << c.keys << " " << c.id;

    // Each change spoils an otherwise matching F1 in one way: a held key that repeats, a release,
    // and a modifier that no binding here asks for.
    const std::function<void(InputEvent&)> changes[] = {
        [](InputEvent& event) { event.repeat = true; },
        [](InputEvent& event) { event.pressed = false; },
        [](InputEvent& event) { event.meta = true; },
    };
    for (const auto& change : changes) {
        InputEvent event = press("F1");
        change(event);
        EXPECT_FALSE(controls().pressed(event, "high_1"));
    }

    // An exact binding beats the tolerance for Shift: once Shift+E belongs to the camera, running
    // and pressing E no longer uses things.
    bind("kt_camera_view", "Shift+E");
    EXPECT_FALSE(controls().pressed(press("Shift+E"), "use"));
    EXPECT_TRUE(controls().pressed(press("Shift+E"), "camera_view"));
}

TEST_F(ControlsTest, AKeyServesOneActionOfItsContext) {
    const ActionEvent q = Controls::key_event("Q"), w = Controls::key_event("W");
    // bind() returns the labels of the actions that lost the key. Q belonged to "approach", which
    // is left with no key at all, since nothing replaces a key that was taken away.
    EXPECT_THAT(controls().bind("kt_orbit", 0, q), ElementsAre("Approach"));
    EXPECT_THAT(controls().key_events("approach"), IsEmpty());
    EXPECT_THAT(controls().key_events("orbit"), ElementsAre(q));
    EXPECT_THAT(controls().key_events("walk_fwd"), ElementsAre(w)); // on foot it is another matter
    EXPECT_THAT(controls().bind("kt_orbit", 1, q), IsEmpty());
    EXPECT_THAT(controls().key_events("orbit"), ElementsAre(q)); // not twice
    // W became free in space when Q replaced it in slot 0 of "orbit". Walking uses it too, but in
    // another context, so nobody loses it and the result is empty.
    EXPECT_THAT(controls().bind("kt_orbit", 1, w), IsEmpty());
    EXPECT_THAT(controls().key_events("orbit"), ElementsAre(q, w));
    // Clearing slot 0 removes Q alone; W is then the one key left.
    controls().unbind("kt_orbit", 0);
    EXPECT_THAT(controls().key_events("orbit"), ElementsAre(w));

    EXPECT_THAT(controls().bind("gp_menu", 0, pad(PadButton::A)), ElementsAre("Confirm / lock target / slot 1"));
    EXPECT_THAT(controls().pad_events("gp_confirm"), IsEmpty());

    int changes = 0;
    // However many bindings a full reset touches, listeners hear of it once.
    controls().changed.connect(&controls(), [&] { ++changes; });
    controls().reset_all();
    EXPECT_EQ(changes, 1);
    // Key actions are stored under a name made from their id by Controls::action(), while pad
    // actions already carry their full name.
    for (const ActionDef& def : Controls::ACTIONS) EXPECT_TRUE(controls().is_default(Controls::action(def.id)));
    for (const PadActionDef& def : Controls::PAD_ACTIONS) EXPECT_TRUE(controls().is_default(def.name));
}

TEST_F(ControlsTest, MenusFollowTheButtonThatConfirms) {
    // Taking B away from "gp_back" matters here as well: if it stayed there, one press would both
    // confirm and cancel in menus.
    controls().bind("gp_confirm", 0, pad(PadButton::B)); // from "gp_back"
    const auto works = [](const char* action, PadButton button) {
        return Actions::matches({.kind = InputKind::PAD_BUTTON, .pressed = true, .pad_button = button}, action);
    };
    // The restart is the loop's step, so the first pass checks the live bindings and the second
    // those read back from the file.
    for (int start = 0; start < 2; ++start, restart()) {
        EXPECT_TRUE(works("ui_accept", PadButton::B));
        EXPECT_FALSE(works("ui_accept", PadButton::A));
        EXPECT_FALSE(works("ui_cancel", PadButton::B));
        EXPECT_TRUE(Actions::matches(press("Enter"), "ui_accept"));
    }
}

TEST_F(ScreenTest, AnyMouseButtonButTheFirstTwoCanBeBound) {
    undock();
    for (const MouseButton which : {MouseButton::MIDDLE, MouseButton::X1, MouseButton::X2}) {
        Controls::instance->bind("kt_stop", 0, mouse(which));
        // The first point is in open space, the second on the overview list, because a bound mouse
        // button has to work over a panel too.
        for (const Vec2& at : {Vec2(640, 300), hud().overview_list->canvas_rect().center()}) {
            // Flying first makes the stop visible; without it the second click would find a ship
            // that had already stopped.
            game().ship_orders.fly_towards({1, 0, 0});
            ASSERT_EQ(ship().nav, Nav::FREE);
            click(at, which);
            EXPECT_EQ(ship().nav, Nav::STOP);
        }
    }
}

// --- The file

TEST_F(ControlsTest, EveryKindOfBindingOutlivesTheProgram) {
    // The cases cover a key with two modifiers, a mouse button, a pad button and a stick axis in
    // both directions, since the file must tell all of these apart.
    const struct {
        const char* action;
        ActionEvent event;
    } cases[] = {
        {"kt_siege", Controls::key_event("Ctrl+Alt+F1")},
        {"kt_map", mouse(MouseButton::X1)},
        {"gp_prev", pad(PadButton::PADDLE_1)},
        {"gp_next", axis(PadAxis::RIGHT_Y, -1)},
        {"gp_menu", axis(PadAxis::LEFT_X, 1)},
    };
    for (const auto& c : cases) controls().bind(c.action, 0, c.event);
    // An action emptied on purpose has to be saved as empty. Were it merely left out of the file,
    // the next start would give it the default key again.
    controls().unbind("kt_stop", 0);
    restart();
    for (const auto& c : cases) EXPECT_THAT(Actions::events(c.action), ElementsAre(c.event)) << c.action;
    EXPECT_THAT(controls().key_events("stop"), IsEmpty());
    EXPECT_TRUE(controls().is_default("kt_warp"));
    // A reset must undo the saved emptiness too, which is why another restart follows before Space
    // is expected.
    controls().reset("kt_stop");
    restart();
    EXPECT_THAT(controls().key_events("stop"), ElementsAre(Controls::key_event("Space")));
}

TEST_F(ControlsTest, ASpoiltFileLeavesWhatItDoesNotSay) {
    const ActionEvent space = Controls::key_event("Space"), q = Controls::key_event("Q");
    // An empty list means no keys. In a list, bad entries are skipped and good ones kept, so the
    // third line still yields Q. A value that isn't a list, a list that never closes, or an
    // unknown action leaves the default, Space.
    const struct {
        const char* line;
        std::vector<ActionEvent> keys;
    } cases[] = {
        {"kt_stop=[]", {}},
        {"kt_stop=[{\"k\":20}]", {q}},
        {"kt_stop=[{\"k\":-5},7,{},{\"k\":\"x\"},{\"m\":99},{\"k\":20}]", {q}},
        {"kt_stop=7", {space}},
        {"kt_stop={\"k\":20}", {space}},
        {"kt_stop=[{\"k\":20}", {space}},
        {"kt_halt=[{\"k\":20}]", {space}},
    };
    for (const auto& c : cases) {
        // The file is replaced while the old program still runs, so the cases also rely on closing
        // not to write the old bindings over it.
        write_file(user_file("controls.cfg"), strf("[bind]\n%s\n", c.line));
        restart();
        EXPECT_EQ(controls().key_events("stop"), c.keys) << c.line;
    }
}

// --- Pictures and texts

TEST_F(ControlsTest, EveryTextShowsWhatIsBoundNow) {
    // Takes the picture names expected for two actions, on keys and on a pad, and checks them in a
    // button, a menu and a rich text. The widgets are built anew in each call.
    const auto check = [&](const char* approach, const char* orbit, const char* approach_pad, const char* orbit_pad) {
        auto& label = root().add<RichText>();
        label.set_size({400, 100});
        auto& button = root().add<Button>("Approach");
        controls().prompt_button(button, "approach", 15);
        auto& menu = root().add<PopupMenu>();
        controls().menu_item(menu, "Orbit {@orbit}", 1);
        // The key is drawn as a picture beside the item, so its markup must not remain in the
        // item's text.
        EXPECT_EQ(menu.item_text(0), "Orbit");
        menu.open({500, 300});
        // The button uses height 15, the menu 16 and the rich text 20. As pictures of different
        // heights are different textures, one widget can't stand in for another that shows
        // nothing.
        EXPECT_TRUE(shown({orbit}, 16)) << orbit;
        EXPECT_TRUE(shown({approach}, 15)) << approach;

        const struct {
            InputDevice device;
            std::string style;
        } pads[] = {{InputDevice::XBOX, "xbox_"}, {InputDevice::PS, "ps_"}, {InputDevice::DECK, "deck_"}};
        controls().rich(label, "{@approach} or {@orbit}", 20);
        EXPECT_TRUE(shown({approach}, 20) && shown({orbit}, 20));
        for (const auto& [device, style] : pads) {
            controls().rich(label, "{@approach} or {@orbit}", 20, device);
            EXPECT_TRUE(shown({style + approach_pad}, 20) && shown({style + orbit_pad}, 20)) << style;
            // The same label showed the key at this height a moment ago, so this proves that the
            // pad's picture replaced it.
            EXPECT_FALSE(shown({approach}, 20));
        }
        // Widgets left behind would still draw their pictures and could satisfy the next check.
        root().remove_children();
    };
    // Order is harmless here: giving W to "approach" takes it from "orbit" and frees Q, which
    // "orbit" gets next. The pad directions change places in the same way.
    const auto swap = [&](const char* approach, const char* orbit, PadButton approach_pad, PadButton orbit_pad) {
        bind("kt_approach", approach);
        bind("kt_orbit", orbit);
        controls().bind("gp_up", 0, pad(approach_pad));
        controls().bind("gp_left", 0, pad(orbit_pad));
    };
    check("key_Q", "key_W", "dpad_up", "dpad_left");
    swap("W", "Q", PadButton::LEFT, PadButton::UP);
    check("key_W", "key_Q", "dpad_left", "dpad_up");
    restart();
    // The same expectations hold before and after the restart, so live changes and saved ones are
    // both covered.
    check("key_W", "key_Q", "dpad_left", "dpad_up");
    swap("Q", "W", PadButton::UP, PadButton::LEFT);
    check("key_Q", "key_W", "dpad_up", "dpad_left");
    restart();
    check("key_Q", "key_W", "dpad_up", "dpad_left");
}

TEST_F(ControlsTest, AButtonFollowsTheKeyOfItsAction) {
    auto& button = root().add<Button>("Stop");
    controls().prompt_button(button, "stop");
    // No height was given to prompt_button(), and 18 is the one it then uses.
    EXPECT_TRUE(shown({"key_Space"}, 18));
    bind("kt_stop", "Ctrl+X");
    // A key with a modifier is one joined picture, so both names have to be passed together and in
    // this order.
    EXPECT_TRUE(shown({"key_Ctrl", "key_X"}, 18));
    Gamepad::active = true;
    step();
    EXPECT_TRUE(shown({"xbox_l3"}, 18));
    Gamepad::active = false;
    // The button goes away before the key changes once more, so a subscription that outlived it
    // would now call into a destroyed widget.
    button.remove();
    step();
    bind("kt_stop", "X"); // and nobody asks the button any more
}

TEST_F(ControlsTest, AnActionShowsAllThatTriggersItOrNothing) {
    using enum InputDevice;
    // An empty list stands for an action without a binding on that device, for touch, and for
    // unknown ids alike. Pad actions have no key, so for KEYS they show the Xbox picture instead.
    const struct {
        const char* id;
        InputDevice device;
        Names names;
    } cases[] = {
        {"stop", KEYS, {"key_Space"}},
        {"stop", TOUCH, {}},
        {"stop", XBOX, {"xbox_l3"}},
        {"cargo", KEYS, {"key_C"}},
        {"mid_1", KEYS, {"key_Shift", "key_F1"}},
        {"low_2", DECK, {"deck_lt", "deck_rt", "deck_b"}},
        {"walk_fwd", PS, {"ps_ls_up"}},
        {"keep_range", XBOX, {}},
        {"siege", KEYS, {}},
        {"gp_confirm", KEYS, {"xbox_a"}},
        {"gp_confirm", PS, {"ps_a"}},
        {"nonsense", KEYS, {}},
        {"nonsense", XBOX, {}},
    };
    for (const auto& c : cases) EXPECT_EQ(controls().glyph_names(c.id, c.device), c.names) << c.id;
    EXPECT_THAT(controls().event_glyphs(Controls::key_event("Ctrl+Alt+Shift+T")),
                ElementsAre("key_Ctrl", "key_Alt", "key_Shift", "key_T"));

    // "low_2" needs two held triggers and B. With one part unbound it can't be triggered, so
    // nothing is shown, rather than a misleading remainder.
    controls().unbind("gp_mod_high", 0);
    EXPECT_THAT(controls().glyph_names("low_2", DECK), IsEmpty());
    EXPECT_FALSE(controls().glyph("low_2", 20, DECK));
}

TEST_F(ControlsTest, AKeyShowsWhatThePlayersKeyboardPrintsOnIt) {
    // A printed letter wins over the key's own name: Q that prints A shows A. A letter outside the
    // basic set is named by its code, so Ö becomes U00D6. For &, Й or no character the key's own
    // name is used, and Ŋ ends at the picture for unknown keys.
    const struct {
        Key key;
        char32_t printed;
        const char* name;
    } cases[] = {
        {Key::Q, U'A', "key_A"},       {Key::SEMICOLON, U'Ö', "key_U00D6"}, {Key::N1, U'&', "key_1"},
        {Key::Q, U'Й', "key_Q"},       {Key::SPACE, 0, "key_Space"},        {Key::MINUS, U'-', "key_Minus"},
        {Key::Y, U'Ŋ', "key_unknown"},
    };
    for (const auto& c : cases) EXPECT_EQ(controls().key_glyph(c.key, c.printed), c.name);
}

TEST_F(ControlsTest, APadIsKnownByItsName) {
    // A name that says nothing, or no name at all, counts as an Xbox pad.
    const struct {
        const char* name;
        InputDevice style;
    } cases[] = {
        {"", InputDevice::XBOX},
        {"Some USB Gamepad", InputDevice::XBOX},
        {"DualSense Wireless Controller", InputDevice::PS},
        {"PS4 Controller", InputDevice::PS},
        {"Valve Software Steam Controller", InputDevice::DECK},
    };
    for (const auto& c : cases) EXPECT_EQ(Controls::pad_style_of(c.name), c.style) << c.name;
}

TEST_F(ControlsTest, NoKeyOrButtonLacksItsPicture) {
    const auto drawn = [](const std::string& name) {
        return std::filesystem::exists(asset_file(strf("assets/input/%s.png", name)));
    };
    // Codes without a key have an empty name and are skipped; a key that gets a name needs a
    // picture file too.
    for (int code = 1; code < 512; ++code) {
        const auto name = key_name(static_cast<Key>(code));
        EXPECT_TRUE(name.empty() || drawn(strf("key_%s", name))) << name;
    }
    for (const auto style : {InputDevice::XBOX, InputDevice::PS, InputDevice::DECK})
        for (const auto& table : {Gamepad::BUTTONS, Gamepad::AXES})
            for (const auto& action : table)
                for (const std::string& name : controls().event_glyphs(action.event, style))
                    EXPECT_TRUE(drawn(name)) << name;
}

TEST_F(ControlsTest, PicturesAreMadeOnceAndFineOnFineScreens) {
    const KeyPicture one = controls().glyph("high_1"), chord = controls().glyph("mid_1");
    EXPECT_EQ(one.size, Vec2(20, 20));
    // A chord is wider than its two keys, as something stands between them.
    EXPECT_GT(chord.size.x, 2 * one.size.x);
    // Asking twice returns the same image, on which the texture comparison in shown() depends.
    EXPECT_EQ(controls().glyph("high_1").image, one.image);
    App::instance()->view().set_scale(2);
    step();
    const KeyPicture fine = controls().glyph("high_1");
    EXPECT_EQ(fine.size, one.size);
    // The size on the screen stays 20, but at scale 2 the image has 20 * 2 = 40 rows, so it stays
    // sharp.
    EXPECT_EQ(fine.image->height(), 40);
    // A name without a picture file falls back to the unknown key, compared here by its pixels
    // because the two are composed apart.
    const Names missing{"key_nonsense"}, unknown{"key_unknown"};
    EXPECT_TRUE(std::ranges::equal(controls().compose(missing).image->image().bytes(),
                                   controls().compose(unknown).image->image().bytes()));
}

TEST_F(ControlsTest, ATextSpeaksOfWhatThePlayerHolds) {
    auto& label = root().add<Label>();
    controls().prompt_label(label, "Double-click to fit, right-click a module for more");
    EXPECT_EQ(label.text(), "Double-click to fit, right-click a module for more");
    Gamepad::active = true;
    step();
    EXPECT_EQ(label.text(), "Press X to fit, press Y on a module for more");
    controls().bind("gp_context", 0, pad(PadButton::LEFT_SHOULDER));
    // No step comes between: a changed binding reaches the label at once, while a change of device
    // is noticed in a step.
    EXPECT_EQ(label.text(), "Press X to fit, press LB on a module for more");
    // The variable makes the program take the pad for a Steam Deck's, where the left shoulder
    // button is called L1 instead of LB.
    setenv("SteamDeck", "1", 1);
    step();
    EXPECT_EQ(label.text(), "Press X to fit, press L1 on a module for more") << "as its picture says";
    unsetenv("SteamDeck");
    Gamepad::active = false;
    const Phone phone;
    step();
    EXPECT_EQ(label.text(), "Double-tap to fit, hold a module for more");
}

TEST_F(ControlsTest, AKeyThatThePlayerLacksLeavesNoGap) {
    // For keys, shown() keeps the markup so that a picture can be drawn there, and spelled()
    // writes the key's name. The last column is what spelled() gives with a pad in use.
    const struct {
        const char *text, *shown, *spelled, *by_pad;
    } cases[] = {
        {"Lock a target first {@lock}.", "Lock a target first {@lock}.", "Lock a target first R.",
         "Lock a target first A."},
        {"Switch to Ann  ({@pilot_2})", "Switch to Ann  ({@pilot_2})", "Switch to Ann  (Ctrl+2)", "Switch to Ann"},
        {"Switch (Fleet window, {@fleet}) first", "Switch (Fleet window, {@fleet}) first",
         "Switch (Fleet window, F9) first", "Switch (Fleet window) first"},
        {"{@map} {@high_1} and so on", "{@map} {@high_1} and so on", "M F1 and so on", "RT+A and so on"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(controls().shown(c.text), c.shown);
        EXPECT_EQ(controls().spelled(c.text), c.spelled);
    }
    bind("kt_fleet", "Ctrl+Shift+Y");
    EXPECT_EQ(controls().spelled("{@fleet}"), "Ctrl+Shift+Y");
    Gamepad::active = true;
    step();
    // No pad button opens pilot 2 or the fleet window, so "({@pilot_2})" vanishes with its
    // brackets and the space before them, while "(Fleet window, {@fleet})" loses just the comma
    // and the key.
    for (const auto& c : cases) EXPECT_EQ(controls().spelled(c.text), c.by_pad);
    EXPECT_EQ(controls().shown("{@map} {@high_1} and so on"), "{@high_1} and so on");
    Gamepad::active = false;
    const Phone phone;
    step();
    // Touch has no keys at all, so even actions bound on both other devices lose their markup, and
    // the full stop moves up to the word.
    EXPECT_EQ(controls().shown("Launch some first {@drones_launch}."), "Launch some first.");
    EXPECT_EQ(controls().shown("Switch to Ann  ({@pilot_2})"), "Switch to Ann");
}

TEST_F(ControlsTest, APlainTextHasNoGapsWhereKeysWere) {
    // Removing markup leaves litter that has to go as well: "Drill ({@high_1})" becomes "Drill ()"
    // and then "Drill". Brackets with words in them stay, doubled spaces shrink to one, and markup
    // that never closes is kept as ordinary text.
    const struct {
        const char *text, *plain;
    } cases[] = {
        {"Welcome back. Press {@help} for the handbook, {@controls} to rebind.",
         "Welcome back. Press for the handbook, to rebind."},
        {"Stop ship {@stop}", "Stop ship"},
        {"Activate Drill ({@high_1})", "Activate Drill"},
        {"Buy  (12 CR)", "Buy (12 CR)"},
        {"Press {@help}, or {#key_F12}.", "Press, or."},
        {"Warp to 0 m , or dock () .", "Warp to 0 m, or dock."},
        {"Never closed {@stop", "Never closed {@stop"},
        {"{@}{#}", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(Controls::plain(c.text), c.plain);
}

} // namespace kt
