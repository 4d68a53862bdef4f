/*
 * Decides whether the player is using a gamepad and sends its buttons and sticks to the menu,
 * cursor, focus or ship. Each event first goes through _follow_device, which switches the pad on
 * or off; buttons, and axes pushed far enough, then become named actions for _press and _release.
 * Sticks as directions are read in update() on each frame instead. Popups come before the cursor,
 * the cursor before the focused window, and the ship gets what is left.
 */
#include "screen/pad/gamepad.h"

#include <algorithm>

#include "engine/app.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/pad/pad_menu.h"
#include "screen/pad/pad_screen.h"
#include "screen/pad/pad_ship.h"
#include "screen/pad/screen_fit.h"
#include "screen/station/station_interior.h"

namespace kt {

static constexpr double PUSHED = 0.4; // a stick at rest is never quite still
static constexpr double PRESSED = 0.6; // so far an axis does what a button would
static constexpr double MOVED = 4; // units: a knock against the table moves a mouse, too

Gamepad* Gamepad::instance = nullptr;

Gamepad::Gamepad(bool handheld) {
    instance = this;
    active = false;
    make_actions();
    set_always_running(); // also where players choose who they are, which pauses the game
    set_updating();
    listen(InputStage::PAD);
    fit = &add<ScreenFit>(*this, handheld);
    ship = &add<PadShip>();
    focus = &add<PadFocus>(*this);
    cursor = &add<PadCursor>(*this);
    menu = &add<PadMenu>(*this);
    screen = &add<PadScreen>(*this);
}

Gamepad::~Gamepad() {
    active = false;
    instance = nullptr;
}

SpaceGame* Gamepad::game() {
    const Hud* hud = Hud::instance;
    return hud && hud->in_tree() ? hud->game : nullptr;
}

// This and game_view() dereference without a check, so call them only after game() has returned
// something.
Hud& Gamepad::hud() { return *Hud::instance; }
View& Gamepad::game_view() { return *hud().view(); }

void Gamepad::set_active(bool on) {
    if (on == active) return;
    active = on;
    App::instance()->show_pointer(!on);
    if (on) {
        App::instance()->capture_pointer(false);
        // The cursor takes over the pointer's place before the pointer is hidden, so pointing goes
        // on from where the mouse was.
        cursor->start_at_pointer();
        cursor->hide_pointer();
    } else {
        cursor->set_on(false);
        focus->release();
        ship->release();
        // update() returns early while the pad is inactive, so a pushed stick would otherwise
        // leave its last value here and the pilot would walk on.
        if (game()) hud().interior->pad_move = hud().interior->pad_look = Vec2(0);
    }
    screen->refresh();
}

void Gamepad::_follow_device(const InputEvent& event) {
    // Events with a negative device number count as the game's own and do not switch the pad off.
    const bool by_game = event.device < 0;
    switch (event.kind) {
    case InputKind::PAD_BUTTON: return set_active(true);
    case InputKind::PAD_AXIS:
        if (std::abs(event.value) > PUSHED) set_active(true);
        return;
    case InputKind::KEY:
        // A handheld's keyboard on the screen types with keys.
        if (event.pressed && !by_game && !(game() && game_view().typing())) set_active(false);
        return;
    case InputKind::MOUSE_BUTTON:
        if (event.pressed && !by_game) set_active(false);
        return;
    case InputKind::MOUSE_MOTION:
        if (!by_game && length(event.relative) > MOVED) set_active(false);
        return;
    default: return;
    }
}

const Gamepad::PadAction* Gamepad::_action_of(const InputEvent& event) {
    const auto action =
        std::ranges::find_if(BUTTONS, [&](const PadAction& known) { return Actions::matches(event, known.name); });
    return action == BUTTONS.end() ? nullptr : &*action;
}

void Gamepad::input(InputEvent& event, InputStage) {
    // Runs before the check for a game, so the change between mouse and pad also works where there
    // is none.
    _follow_device(event);
    if (!game()) return;
    if (event.kind == InputKind::PAD_AXIS) return _follow_axis(event);
    const PadAction* action = event.kind == InputKind::PAD_BUTTON ? _action_of(event) : nullptr;
    if (!action) return;
    if (event.pressed ? _press(action->name) : _release(action->name)) event.use();
}

// What lists and menus make of a button by themselves.
static void pass_on(std::string_view action) {
    const auto known = std::ranges::find(Controls::UI_SYNC, action, &std::pair<const char*, const char*>::second);
    if (known == std::end(Controls::UI_SYNC)) return;
    InputEvent event{.kind = InputKind::ACTION, .device = Gamepad::OWN_DEVICE};
    event.text = known->first;
    // The press is followed at once by its release, so no list takes the action for held down.
    for (const bool pressed : {true, false}) {
        event.pressed = pressed;
        App::instance()->send(event);
    }
}

// A trigger, or a way of a stick, works like the button in whose place the player has put it. A pull is many events, and
// one press.
void Gamepad::_follow_axis(InputEvent event) {
    double& before = _pushed[event.axis];
    // The gap between the two limits keeps a trembling stick from pressing again and again. Values
    // of 0.3, 0.5, 0.7, 0.5 and 0.3 give one press at 0.7 and one release at the last 0.3; both
    // 0.5s change nothing.
    if (std::abs(event.value) > PUSHED && std::abs(event.value) < PRESSED) return; // between the two it stays
    const double way = std::abs(event.value) <= PUSHED ? 0 : event.value < 0 ? -1 : 1;
    if (way == before) return;
    // On release the event gets the earlier direction back, since a value of zero would not tell
    // which way was let go. The event is a copy, so the caller's stays as it was.
    event.value = way ? way : before;
    before = way;
    const PadAction* action = _action_of(event);
    if (!action) return;
    if (!way)
        _release(action->name);
    else if (!_press(action->name))
        pass_on(action->name);
}

bool Gamepad::_press(std::string_view action) {
    if (Control* const popup = game_view().top_popup()) {
        // Note the negation: when accept_press() returns true the press is reported as unused, so
        // a button's event travels on to the menu and an axis goes through pass_on().
        if (popup->kind() == ControlKind::MENU) return !focus->accept_press(action, *popup);
        // Any other popup also ends the search here, so no press reaches the cursor or the ship
        // behind it.
        return focus->focused() && focus->press(action);
    }
    if (ship->press_chord(action)) return true;
    if (action == "gp_menu") return menu->open(), true;
    if (action == "gp_cursor") return cursor->set_on(!cursor->is_on()), true;
    if (action == "gp_windows") return focus->next_window(), true;
    if (cursor->press(action)) return true;
    if (focus->focused()) return focus->press(action);
    // The last in line: the press counts as used whatever the ship makes of it.
    return ship->press(action), true;
}

bool Gamepad::_release(std::string_view action) {
    return action == "gp_confirm" ? cursor->let_go() : ship->release_shoulder(action);
}

void Gamepad::update(double delta) {
    if (!game()) return;
    // Done even while the pad is inactive, unlike everything after the next check.
    fit->follow_windows();
    if (!active) return;
    focus->keep(delta);
    _use_sticks(delta);
    screen->refresh();
}

void Gamepad::_use_sticks(double delta) {
    const Vec2 left = Actions::vector("gp_fly_left", "gp_fly_right", "gp_fly_up", "gp_fly_down");
    const Vec2 right = Actions::vector("gp_look_left", "gp_look_right", "gp_look_up", "gp_look_down");
    const Control* popup = game_view().top_popup();
    const bool in_menu = popup && popup->kind() == ControlKind::MENU;
    const bool points = cursor->is_on() && !popup;

    StationInterior& interior = *hud().interior;
    const bool walks = interior.active && !popup && !points && !focus->focused();
    // Written on each frame, also when not walking, so that opening a popup or turning the cursor
    // on stops the pilot at once.
    interior.pad_move = walks ? left : Vec2(0);
    interior.pad_look = walks ? right : Vec2(0);
    if (walks) return;

    if (points)
        cursor->steer(right, delta);
    else if (focus->focused())
        focus->scroll(right, delta);
    else if (!popup)
        ship->look(right, delta);

    // While the cursor is on, the right stick moves it and the left one still flies the ship, even
    // if a window has the focus. With a menu open, neither branch runs.
    if (focus->focused() && !points && !in_menu)
        focus->steer(left, delta);
    else if (!popup)
        ship->steer(left, delta);
}

} // namespace kt
