/*
 * Puts the game into an inner view above the phone's own interface and steers both. ready() loads
 * the settings, builds the interface and then adds the game; lay_out() turns the window's pixels
 * into places for the parts and runs again when the window's size, the UI scale, the pause or the
 * module strip changes. update() does the quick work each frame and the slower refreshes about
 * every quarter of a second. The set of hidden panels is shared by the HUD, the sheets and the
 * overview button, so toggle_panel() updates them together and saves.
 */
#include "screen/phone/phone_shell.h"

#include <cmath>

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/game.h"
#include "screen/core/places.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"
#include "screen/keys/key_actions.h"
#include "screen/phone/phone_bar.h"
#include "screen/phone/phone_device.h"
#include "screen/phone/phone_hud.h"
#include "screen/phone/phone_look.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_news.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_touch.h"
#include "screen/phone/phone_windows.h"
#include "screen/station/station_interior.h"
#include "screen/whole_game.h"

namespace kt {

static constexpr int AFTER_THE_GAME = 100; // priority of its update
static constexpr double REFRESH = 0.25; // seconds between the slow parts
static constexpr double FIRST_LOOK = 1; // seconds until a new player's screen is tidied up
static constexpr double SCALE_STEP = 0.05;

bool PhoneShell::wanted() {
    const App* app = App::instance();
    return PhoneDevice::current().is_phone() || (app && app->has_argument("--phone"));
}

PhoneShell::PhoneShell() : _layout({PhoneLayout::WIDTH, PhoneLayout::WIDTH}, 0, false, false) {
    name = "PhoneShell";
    mouse = MouseFilter::IGNORE;
    fill_parent();
    // update() has to go on during a pause, or it would never see its end.
    set_always_running();
    set_updating(true, AFTER_THE_GAME);
    listen(InputStage::SHELL);
}

PhoneShell::~PhoneShell() = default;

Hud* PhoneShell::hud() const { return inner_game ? Hud::instance : nullptr; }

void PhoneShell::ready() {
    PhoneDevice::current().turn_upright();
    view()->set_scale(1);
    view()->shows_world = false;
    // Needed before the first lay_out(), which takes the scale from the settings.
    const bool known = settings.load(view()->pixel_width());

    auto& behind = add<ColorRect>(PHONE_BEHIND);
    behind.fill_parent();
    behind.mouse = MouseFilter::IGNORE;
    box = &add<ViewBox>();
    box->all_buttons = true; // the inner view has maps, menus and dialogs of its own
    View& inside = box->inner();
    inside.give_own_world();
    inside.samples = view()->samples;
    // lay_out() reaches into bar, sheets and windows, so they have to exist first. PhoneHud
    // doesn't yet: it gets its place from the second call below.
    _add_interface();
    lay_out();
    view()->size_changed.connect(this, [this] { lay_out(); });

    auto game = whole_game();
    game->set_pausing();
    // Taken before the move, which leaves `game` empty.
    inner_game = game.get();
    inside.add_node(std::move(game));
    windows->news->follow(*inner_game);
    inner_game->events.docked.connect(this, [this](bool docked) {
        if (docked) sheets->close(); // it would lie on the station's services
    });
    _adapted = &add<PhoneHud>(*this);
    add<PhoneTouch>(*this);
    lay_out();
    if (known) return;
    settings.save();
    // Not in the game's time, which waits for a new pilot: whoever leaves before that is known at the next start.
    after(FIRST_LOOK, [this] { _adapted->tidy_up(); });
}

void PhoneShell::_add_interface() {
    _interface = &add<Control>();
    _interface->mouse = MouseFilter::IGNORE;
    _interface->set_theme(phone_theme());
    _overview_button = &phone_button(
        *_interface, "", [this] { toggle_panel("overview"); }, PhoneLayout::OVERVIEW_BUTTON);
    _overview_button->set_font_size(13);
    _overview_button->hide();
    windows = &_interface->add<PhoneWindows>(*this);
    sheets = &_interface->add<PhoneSheets>(*this);
    bar = &_interface->add<PhoneBar>(*this);
}

// ---- where things stand

static void put(Control& control, const Rect& area) {
    control.set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, area.right(), area.bottom()}});
}

void PhoneShell::lay_out() {
    const Vec2 screen(view()->pixel_width(), view()->pixel_height());
    // A window without a size keeps the last layout.
    if (screen.x <= 0 || screen.y <= 0) return;
    _layout = PhoneLayout(screen, PhoneDevice::current().top_inset(), _paused, bar->modules->visible());
    // The layout's game area is in pixels, the controls of this view count in units: with 2 pixels
    // to a unit, a game 1080 wide takes 540.
    const double unit = view()->pixels_per_unit();
    box->inner().set_scale(settings.scale);
    put(*box, {_layout.game.x / unit, _layout.game.y / unit, _layout.game.w / unit, _layout.game.h / unit});
    // Inside the interface the screen is PhoneLayout::WIDTH units across, so the places below need
    // no division.
    _interface->set_scale(_layout.pixels / unit);
    put(*_interface, {0, 0, PhoneLayout::WIDTH, _layout.height});
    put(*bar, {0, _layout.height - _layout.bar, PhoneLayout::WIDTH, _layout.bar});
    put(*_overview_button, _layout.overview_button);
    put(*windows, _layout.header);
    sheets->fit();
    if (_adapted) _adapted->place();
}

void PhoneShell::put_on_bar(Control& panel) const {
    // With a height of 800, a bar of 100 and content of 250 the panel reaches from 450 to 700, and
    // grows upwards if its content does.
    const double bottom = _layout.height - _layout.bar, top = bottom - panel.minimum_size().y;
    panel.set_anchor_spec({.anchors = 0, .offsets = {0, top, PhoneLayout::WIDTH, bottom}, .grow_y = Grow::BEGIN});
}

void PhoneShell::set_ui_scale(double scale) {
    // 1.65 / 0.05 rounds to 33 steps, shown as 165%. From the largest scale, 3, another step up is
    // cut back to 3.
    const double snapped = std::round(scale / SCALE_STEP) * SCALE_STEP;
    settings.scale = std::clamp(snapped, PhoneSettings::SMALLEST, PhoneSettings::LARGEST);
    lay_out();
    settings.save();
    inner_game->msg(strf("UI size %d%%", std::lround(settings.scale * 100)));
}

// ---- what the player wants to see

void PhoneShell::toggle_panel(std::string_view key) {
    const auto hidden = settings.hidden.find(key);
    if (hidden == settings.hidden.end()) {
        settings.hidden.emplace(key);
    } else {
        settings.hidden.erase(hidden);
        // A key without a draggable panel is left to apply_panels().
        if (const Ref<Control> panel = hud()->places->draggables.get(key)) panel->show();
    }
    _adapted->apply_panels();
    settings.save();
    sheets->refresh();
    _show_overview_button();
}

void PhoneShell::_show_overview_button() {
    _overview_button->set_text(settings.hidden.contains("overview") ? "Overview" : "Hide overview");
    // Hidden in a station, and while a window, a covering screen or the console is open.
    _overview_button->set_visible(!inner_game->is_docked() && !windows->visible() && !is_covered() &&
                                  !hud()->console->window->is_open());
}

void PhoneShell::light_tab() { bar->light_tab(sheets->open() ? sheets->open()->id : ""); }

bool PhoneShell::is_covered() const {
    // Only the topmost popup counts, and only if it is exactly as large as the HUD; a smaller menu
    // or dialog covers nothing.
    const Control* popup = box->inner().top_popup();
    return popup && popup->size() == hud()->size();
}

// ---- back

void PhoneShell::go_back() {
    View& inside = box->inner();
    if (inside.is_popup_open()) {
        // The inner view gets an Escape key of its own, so a popup reacts as it does to a
        // keyboard. Each branch returns: one press takes back one thing.
        InputEvent escape{.kind = InputKind::KEY, .pressed = true, .physical = Key::ESCAPE, .key = Key::ESCAPE};
        return inside.dispatch(escape);
    }
    if (sheets->open()) return sheets->close();
    if (ConsoleWindow& console = *hud()->console->window; console.is_open()) return console.toggle();
    if (windows->close_top()) return;
    if (hud()->interior->active) return hud()->interior->leave();
    run_key_action(*hud(), "deselect");
}

void PhoneShell::input(InputEvent& event, InputStage) {
    if (!event.is_key(Key::BACK)) return;
    event.use();
    go_back();
}

// ---- the frame

void PhoneShell::update(double delta) {
    // PhoneLayout is told of the pause, so the layout is made anew at both ends of it.
    if (tree()->paused != _paused) {
        _paused = tree()->paused;
        _interface->set_visible(!_paused);
        lay_out();
    }
    _adapted->apply_panels();
    // Comes before the overview button, which asks whether the windows are visible.
    windows->refresh();
    if (sheets->open() && box->inner().is_popup_open()) sheets->close(); // it would lie on the menu or the question
    _show_overview_button();
    bar->refresh_pictures();
    // It starts at 0, so the first frame does the slow parts too.
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = REFRESH;
    // This may call lay_out(), when the strip appears or goes.
    bar->modules->refresh();
    bar->refresh_texts();
    sheets->refresh();
}

} // namespace kt
