/*
 * Moves the toolkit's focus through windows, HUD panels and dialogs for a pad, and turns presses
 * into focus moves, toolkit input or mouse clicks. `prepare` makes controls focusable and logs
 * each change, `enter` picks a stop and grabs the focus, and `release` undoes the log. `keep` runs
 * each frame: it carries out a delayed `enter`, finds a lost focus again and remembers where it
 * stands in the window. `press` and `steer` share the step counter and timer, so a held button
 * repeats like a held stick. Both need a focused control, as they dereference `focused()`
 * unchecked.
 */
#include "screen/pad/pad_focus.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/ui/column_list.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/core/places.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_stops.h"
#include "screen/station/station_interior.h"
#include "screen/window_list.h"

namespace kt {

static constexpr int LAID_OUT = 2; // frames until a shown window has its sizes
static constexpr double CHECK = 0.25; // seconds
// Both sides must be smaller: 300 by 80 can be a card, 950 by 80 can't.
static constexpr Vec2 LARGEST_CARD{900, 260}; // what is larger is ground, not a thing to click
// Height counts four times: a stop 100 to the side is at distance 100, one 30 below at 120, so the
// first is nearer.
static constexpr Vec2 IN_LINE{1, 4}; // what stands in the same line is nearer
static constexpr double PUSHED = 0.6, FIRST_REPEAT = 0.32, REPEAT = 0.14; // deflection, seconds
static constexpr double SCROLL_SPEED = 900; // units a second
static constexpr std::string_view VISITED_PANELS[] = {"overview", "selected", "ship", "info", "winbar", "local"};

// A control that has the focus but isn't shown counts as none, which lets `keep` look for another.
Control* PadFocus::focused() const {
    Control* focus = Gamepad::game_view().focused();
    return focus && focus->shown() ? focus : nullptr;
}

// ---- windows

bool PadFocus::_is_panel(const Control& control) const {
    return std::ranges::any_of(Gamepad::hud().places->draggables,
                               [&](const auto& entry) { return entry.second == &control; });
}

// A window whose row says that it stays can be closed only while the station interior is active.
bool PadFocus::_is_closeable(const Window& window) const {
    return window.shown() && (!window.row->stays || Gamepad::hud().interior->active);
}

// Starts with the control itself and takes the innermost hit. The top popup counts like a window,
// so a dialog can be remembered and entered again.
Control* PadFocus::_window_of(Control& control) const {
    const Control* popup = Gamepad::game_view().top_popup();
    for (Control* up = &control; up; up = up->above())
        if (up == popup || _is_panel(*up)) return up;
    return nullptr;
}

Control* PadFocus::_last_stop(const Control& window, const std::vector<Control*>& stops) const {
    const auto known = std::ranges::find(_memories, &window, [](const Memory& memory) { return memory.window.get(); });
    if (known == _memories.end()) return nullptr;
    // Tuples compare from the left and false comes before true: the same thing wins, then what is
    // useful, then the greater likeness, and distance only breaks ties. A useful stop 500 away
    // thus beats a useless one 10 away, unless that is the same thing. `stops` must not be empty,
    // as the result is dereferenced.
    return *std::ranges::min_element(stops, {}, [&](const Control* stop) {
        const KnownControl::Likeness likeness = known->thing.likeness(*stop);
        const Vec2 way = stop->canvas_rect().center() - known->at;
        return std::tuple(likeness != KnownControl::SAME, !is_useful(*stop), -likeness, length(way * IN_LINE));
    });
}

bool PadFocus::enter(Control& window) {
    if (!window.shown()) return false;
    prepare(window);
    window.settle(); // or what was made just now would have no size yet
    const std::vector<Control*> stops = pad_stops(window);
    if (stops.empty()) return false;
    Control* target = _last_stop(window, stops);
    if (!target) target = first_stop(window, stops);
    // Raised before the test for covering, since a window that comes to the front may uncover its
    // own stops.
    if (window.as<Window>()) window.raise();
    const auto is_covered = [](const Control* stop) { return Gamepad::game_view().is_covered(*stop); };
    if (is_covered(target)) { // panels of the HUD stay below the windows
        const auto seen = std::ranges::find_if_not(stops, is_covered);
        if (seen == stops.end()) return false;
        target = *seen;
    }
    target->grab_focus();
    // `_on` and `_window` change only once the focus has really arrived; a failed attempt leaves
    // them as they were.
    if (!target->has_focus()) return false;
    _on = true;
    _window = &window;
    return true;
}

void PadFocus::enter_soon(Control& window, bool anew) { _next = {&window, anew, LAID_OUT}; }

// A window comes to the front as it gets the focus. Their order is that of the first press all the same, or two of them
// would take turns for ever.
void PadFocus::next_window() {
    const Hud& hud = Gamepad::hud();
    const std::vector<Window*> open = hud.open_windows();
    std::vector<Control*> windows(open.begin(), open.end());
    for (const std::string_view key : VISITED_PANELS)
        if (const Ref<Control> panel = hud.places->draggables.get(key); panel && panel->shown())
            windows.push_back(panel);
    Control* const focus = focused();
    // Only the set of windows is compared, not their order, so raising one keeps the round.
    // Opening or closing one, or having no focus, starts it anew.
    const bool same = std::ranges::is_permutation(windows, _round, {}, {}, &Ref<Control>::get);
    if (!focus || !same) _round.assign(windows.begin(), windows.end());

    const Control* const now = focus ? _window_of(*focus) : nullptr;
    const auto at = std::ranges::find(_round, now, &Ref<Control>::get);
    // With a round of A, B, C and the focus in B, `first` is 2 and the tries are C, A, B. A window
    // outside the round starts at 0.
    const size_t count = _round.size(), first = at == _round.end() ? 0 : static_cast<size_t>(at - _round.begin()) + 1;
    for (size_t i = 0; i < count; ++i)
        if (enter(*_round[(first + i) % count])) return;
}

bool PadFocus::close_front() {
    const auto open = Gamepad::hud().open_windows();
    if (open.empty() || !_is_closeable(*open.front())) return false;
    open.front()->close();
    return true;
}

bool PadFocus::_back() {
    // `_window` and `_on` are cleared before anything closes, or `_find_lost` would bring the
    // focus back to what was just left. A panel, or a window that can't be closed, only loses the
    // focus; after closing, the next open window gets it and `enter` sets both again.
    const Ref<Control> left = std::exchange(_window, nullptr);
    Gamepad::game_view().set_focus(nullptr);
    _on = false;
    if (!left) return false;
    auto* window = left->as<Window>();
    if (!window || !_is_closeable(*window)) return true;
    window->close();
    if (const auto open = Gamepad::hud().open_windows(); !open.empty()) enter(*open.front());
    return true;
}

// ---- what can be focused

// What the toolkit works with buttons alone. A text is a stop only for scrolling.
static bool is_tool(Control& control) {
    switch (control.kind()) {
    case ControlKind::RICH_TEXT: return static_cast<RichText&>(control).bar().needed();
    case ControlKind::BUTTON:
    case ControlKind::LINK:
    case ControlKind::CHECK_BOX:
    case ControlKind::OPTION_LIST:
    case ControlKind::SLIDER:
    case ControlKind::ROW_LIST:
    case ControlKind::COLUMN_LIST:
    case ControlKind::TEXT_FIELD: return true;
    default: return false;
    }
}

// Whether everything that can be focused in a scroll area lies out of sight: no move from outside would lead there.
static bool hides_all_stops(const Scroll& scroll) {
    const Rect area = scroll.canvas_rect();
    // Content no taller than the area can't lie out of sight vertically, which spares the search
    // for stops.
    if (scroll.controls().empty() || scroll.controls().front()->size().y <= area.h) return false;
    const std::vector<Control*> stops = pad_stops(*scroll.controls().front());
    return !stops.empty() &&
           std::ranges::none_of(stops, [&](const Control* stop) { return stop->canvas_rect().overlaps(area); });
}

void PadFocus::_prepare_one(Control& control) {
    const ControlKind kind = control.kind();
    if (kind == ControlKind::SCROLL_AREA) {
        auto& scroll = static_cast<Scroll&>(control);
        const bool stop = control.focus_mode == FocusMode::ALL || hides_all_stops(scroll);
        // Nothing is logged when nothing would change; otherwise each check in `keep` would add
        // another entry. An area that has become a stop stays one until `release`, even when its
        // stops come into sight.
        if (scroll.follows_focus && stop == (control.focus_mode == FocusMode::ALL)) return;
        _changes.push_back({&control, control.focus_mode, scroll.follows_focus});
        scroll.follows_focus = true;
        if (stop) control.focus_mode = FocusMode::ALL;
        return;
    }
    // Covers controls that took the focus from the start as well as those prepared earlier, so
    // repeated calls cost little.
    if (control.focus_mode == FocusMode::ALL) return;
    const bool tool = is_tool(control);
    if (!tool) {
        // The parts of these take the focus.
        if (kind == ControlKind::NUMBER_BOX || kind == ControlKind::MENU) return;
        if (control.focus_mode != FocusMode::NONE || control.mouse == MouseFilter::IGNORE) return;
        // What is no tool needs a reaction to the pointer or to dragging to become a card.
        if (!control.takes_pointer() && !control.starts_drags()) return;
        const Vec2 size = control.size();
        if (size.x >= LARGEST_CARD.x || size.y >= LARGEST_CARD.y || _is_panel(control)) return;
    }
    _changes.push_back({&control, control.focus_mode, false});
    control.focus_mode = FocusMode::ALL;
    // A tool answers the toolkit's own press; a card knows only the mouse, so `press` clicks it.
    control.pad_clicks = !tool;
}

void PadFocus::prepare(Control& below) {
    // Hidden branches are skipped. If they are shown later, the repeated `prepare` from `keep`
    // reaches them.
    if (!below.visible()) return;
    _prepare_one(below);
    for (Control* child : below.controls()) prepare(*child);
}

void PadFocus::release() {
    if (_on && Gamepad::game()) Gamepad::game_view().set_focus(nullptr);
    // Going backwards ends with the oldest entry, which holds the first state. A scroll area may
    // be logged once for `follows_focus` and again when it becomes a stop: the second entry says
    // true, the first may say false, and that one must win.
    for (const Change& change : _changes | std::views::reverse) { // some were changed twice
        Control* control = change.control;
        if (!control) continue;
        if (control->kind() == ControlKind::SCROLL_AREA)
            static_cast<Scroll*>(control)->follows_focus = change.follows_focus;
        control->focus_mode = change.focus_mode;
        control->pad_clicks = false;
    }
    _changes.clear();
    _memories.clear();
    _on = false;
    _next = {};
    _window = _seen = nullptr;
}

void PadFocus::_forget(const Control& window) {
    std::erase_if(_memories, [&](const Memory& memory) { return memory.window == &window; });
}

void PadFocus::_remember() {
    const Control* const focus = focused();
    if (!_window || !focus) return;
    // The old entry goes first, so a window has one memory at most.
    _forget(*_window);
    _memories.push_back({_window, KnownControl(*focus), focus->canvas_rect().center()});
}

// ---- every frame

void PadFocus::keep(double delta) {
    // `enter_soon` sets 2: the first call here leaves 1, the second reaches 0 and enters. At 0
    // nothing is pending.
    if (_next.frames > 0 && --_next.frames == 0) {
        const auto next = std::exchange(_next, {});
        // Without its memory the window is entered at `first_stop` and not at the place it had
        // before.
        if (next.window && next.anew) _forget(*next.window);
        if (next.window) enter(*next.window);
    }
    // A window that was hidden loses its memory, so opened again it starts afresh.
    std::erase_if(_memories, [](const Memory& memory) { return !memory.window || !memory.window->shown(); });
    Control* const popup = Gamepad::game_view().top_popup();
    Control* const focus = focused();
    // Both ways out of this branch leave `_window` alone, so the focus can return to the window
    // below once the menu is gone.
    if (popup && popup->kind() == ControlKind::MENU) {
        _runs_in = nullptr;
        // A menu that a pad has opened is worked at once.
        if (focus && focus->kind() == ControlKind::MENU) return;
        return static_cast<PopupMenu*>(popup)->focus_item();
    }
    if (!focus) return _find_lost(); // at once, or the next press would go to the ship
    _check_in -= delta;
    // A change of focus is handled in the same frame; otherwise the window is prepared again every
    // 0.25 seconds, which catches controls that were added meanwhile.
    if (_check_in > 0 && _seen == focus) return;
    _check_in = CHECK;
    std::erase_if(_changes, [](const Change& change) { return !change.control; });
    _on = true;
    // Null for a control outside every window, panel and popup; then nothing is prepared or
    // remembered.
    if (_seen != focus) _window = _window_of(*focus);
    _seen = focus;
    if (_window) prepare(*_window);
    _remember();
}

void PadFocus::_find_lost() {
    _seen = nullptr;
    // A dialog is entered even when the focus was in no window before, as `_on` is tested only
    // below.
    if (Control* dialog = Gamepad::game_view().top_popup()) {
        enter(*dialog);
        return;
    }
    // With `_on` false the focus was given up on purpose, and the sticks keep the ship. If neither
    // the last window nor the front one can be entered, `_on` becomes false too.
    if (!_on || (_window && enter(*_window))) return;
    const auto open = Gamepad::hud().open_windows();
    _on = !open.empty() && enter(*open.front());
}

// ---- buttons

bool PadFocus::_ask_window(std::string_view action, Control& focused) const {
    // The nearest handler upwards decides alone: when it returns false, those further up aren't
    // asked.
    for (Control* up = &focused; up; up = up->above())
        if (up->on_pad_press) return up->on_pad_press(action, focused);
    return false;
}

static std::optional<Direction> direction_of(std::string_view action) {
    if (action == "gp_left") return Direction::LEFT;
    if (action == "gp_right") return Direction::RIGHT;
    if (action == "gp_up") return Direction::UP;
    return action == "gp_down" ? std::optional(Direction::DOWN) : std::nullopt;
}

// If a confirm on one control brings up another, a second quick confirm there is refused, while
// quick presses on the same control all count. A refusal leaves the noted control and time as they
// are, except for a menu, where each refused press starts the wait anew. Any other action sets the
// time far back, so the next confirm counts at once.
bool PadFocus::accept_press(std::string_view action, const Control& met) {
    if (action != "gp_confirm" && action != "gp_secondary") return _pressed_ms = Clock::LONG_AGO, true; // it moves on
    if (is_quick_after(_pressed_ms) && !_pressed.is(met)) {
        // A menu may begin with what costs: it waits until the hand has rested.
        if (met.kind() == ControlKind::MENU) _pressed_ms = Clock::ticks_msec();
        return false;
    }
    _pressed = KnownControl(met);
    _pressed_ms = Clock::ticks_msec();
    return true;
}

// The list that a control is, or in which it stands.
static Control* list_around(Control* control) {
    while (control && !control->as<ColumnList>() && control->kind() != ControlKind::SCROLL_AREA)
        control = control->above();
    return control;
}

// The row that gets a list's presses; null where none is selected, or it is folded away.
static const ListRow* pressed_row(const ColumnList& list) {
    const ListRow* row = list.selected();
    return row && list.row_rect(*row).h > 0 ? row : nullptr;
}

// The right stick may have scrolled the focus away, and a click would meet what lies there now. True when nothing was
// seen of it: then the press has shown it again, and does no more.
static bool bring_back(Control& focus) {
    bool unseen = false;
    auto* const list = focus.as<ColumnList>();
    if (const ListRow* row = list ? pressed_row(*list) : nullptr) {
        const double before = list->bar().value();
        list->scroll_to(*row);
        // A shift by a full row height means that the row was wholly out of sight. With rows of
        // 20, a shift of 12 only completes a row that was partly visible, and the press goes on.
        unseen = std::abs(list->bar().value() - before) >= list->row_rect(*row).h;
    }
    for (Control* up = focus.above(); up; up = up->above()) {
        // Read anew on each turn, because scrolling an inner area has moved the control.
        const Rect at = focus.canvas_rect();
        if (up->kind() != ControlKind::SCROLL_AREA || up->canvas_rect().contains(at.center())) continue;
        const bool hidden = !up->canvas_rect().overlaps(at);
        auto& area = static_cast<Scroll&>(*up);
        const Vec2 before = area.scroll();
        area.scroll_to(focus);
        // If the area couldn't move, showing it again has failed, and the press isn't used up for
        // that.
        unseen |= hidden && area.scroll() != before;
    }
    return unseen;
}

// The order of the tests matters: quick repeats are dropped first, then what was scrolled away is
// brought back, then the window's own handler may take the press, and only then do the general
// rules apply. A text field skips the handler.
bool PadFocus::press(std::string_view action) {
    Control& focus = *focused();
    _on = true; // the screen that gave it the focus may close with this press
    if (!accept_press(action, focus)) return true;
    const bool works = action == "gp_confirm" || action == "gp_secondary" || action == "gp_context";
    // Only these three act on the control itself; directions, pages and back needn't have it in
    // sight.
    if (works && bring_back(focus)) return true;
    const bool in_dialog = Gamepad::game_view().is_popup_open();
    if (focus.kind() != ControlKind::TEXT_FIELD && _ask_window(action, focus)) return true;
    if (const auto way = direction_of(action)) {
        // This press counts as the first step, so `steer` waits 0.32 seconds before it adds
        // another.
        _steps = 1;
        _step_in = FIRST_REPEAT;
        const bool along_list = (way == Direction::UP || way == Direction::DOWN) && !Gamepad::game_view().typing();
        _runs_in = along_list ? list_around(&focus) : nullptr;
        // False lets the toolkit make an ordinary move in that direction.
        return _leave_list(*way);
    }
    if (action == "gp_confirm") {
        _remember(); // what it does may build the window anew
        // A list chooses what stands beside it.
        if (const auto* list = focus.as<ColumnList>(); list && _enter_neighbor(*list, Direction::RIGHT)) return true;
        if (focus.pad_enters)
            _enter_card(focus);
        else if (focus.pad_clicks)
            _pad.cursor->click(focus, MouseButton::LEFT);
        // False for a tool hands the press to the toolkit, which works it; after a click here it
        // would act twice.
        return focus.pad_clicks;
    }
    // In a dialog or while typing, back is left to the toolkit.
    if (action == "gp_back") return !in_dialog && !Gamepad::game_view().typing() && _back();
    if (action == "gp_context") {
        _pad.cursor->click(focus, MouseButton::RIGHT);
    } else if (action == "gp_secondary") {
        const auto* list = focus.as<ColumnList>();
        if (list && !pressed_row(*list)) return true; // it would meet the row in the middle
        _pad.cursor->click(focus, MouseButton::LEFT, true);
    } else if (action == "gp_prev" || action == "gp_next") {
        _turn_page(action == "gp_next" ? 1 : -1);
    } else if (action == "gp_stop") {
        Gamepad::game()->ship_orders.stop();
    }
    return true;
}

void PadFocus::_enter_card(Control& card) {
    const std::vector<Control*> parts = pad_stops(card);
    // The card itself is left out, as it may be among its own stops and the focus would not move.
    const auto useful =
        std::ranges::find_if(parts, [&](const Control* part) { return part != &card && is_useful(*part); });
    if (useful != parts.end()) return (*useful)->grab_focus();
    _pad.cursor->click(card, MouseButton::RIGHT);
}

void PadFocus::_turn_page(int step) {
    Control* const focus = focused();
    TabBar* tabs = focus ? focus->as<TabBar>() : nullptr;
    if (!tabs && _window) tabs = find_tabs(*_window);
    if (!tabs) return;
    tabs->set_current(next_tab(*tabs, step));
    // The page's contents change, so the old place is forgotten and the focus waits for the
    // layout. On the tab bar itself it stays, and further presses go on turning.
    if (focus != tabs && _window) enter_soon(*_window, true);
}

// A list leads to the neighbour that it names, which the toolkit finds only where that takes the focus itself.
bool PadFocus::_leave_list(Direction way) {
    const auto* list = focused()->as<ColumnList>();
    return list && lets_out(*list, way) && _enter_neighbor(*list, way);
}

bool PadFocus::_enter_neighbor(const ColumnList& list, Direction way) {
    Control* const neighbor = list.neighbor(way);
    if (!neighbor || !neighbor->shown()) return false;
    prepare(*neighbor);
    const std::vector<Control*> stops = pad_stops(*neighbor);
    // Finds the first stop for which `costs` is false. If all of them cost, the focus stays in the
    // list.
    const auto first = std::ranges::find(stops, false, &Control::costs);
    if (first == stops.end()) return false;
    (*first)->grab_focus();
    return true;
}

// ---- sticks

static bool sets_number() {
    // The focus of a number box lies in the text field inside it, so the box is the parent of what
    // is typed in.
    const Control* field = Gamepad::game_view().typing();
    const Control* box = field ? field->above() : nullptr;
    return box && box->kind() == ControlKind::NUMBER_BOX;
}

// Whether a list has more in a direction, up or down.
static bool goes_on(Control& list, const Control& focus, Direction way) {
    if (const auto* rows = list.as<ColumnList>()) return !lets_out(*rows, way);
    const double from = focus.canvas_rect().center().y, sign = way == Direction::DOWN ? 1 : -1;
    // More than one unit keeps stops in the same line out: going down from 200, one at 230 counts,
    // one at 200.5 doesn't.
    return std::ranges::any_of(pad_stops(list),
                               [&](const Control* stop) { return (stop->canvas_rect().center().y - from) * sign > 1; });
}

void PadFocus::steer(const Vec2& left, double delta) {
    // A button that stays pressed goes on with a number, and in a list to its end.
    const bool held = _steps > 0 && length(left) < PUSHED;
    Control& focus = *focused();
    // Ends as soon as the focus has left the list in which the button was pressed.
    const bool in_list = held && _runs_in && list_around(&focus) == _runs_in;
    const Vec2 stick =
        in_list || (held && sets_number()) ? Actions::vector("gp_left", "gp_right", "gp_up", "gp_down") : left;
    // Also ends a held button's run: on release the vector is zero, and outside lists and number
    // boxes the left stick is read, which is below the limit.
    if (length(stick) < PUSHED) {
        _steps = 0;
        return;
    }
    _step_in -= delta;
    if (_steps > 0 && _step_in > 0) return;
    // A stick moves at once, again after 0.32 seconds and then every 0.14: at 0, 0.32, 0.46, 0.60,
    // 0.74 and 0.88 in the first second. After a button `_steps` is already 1, so its first repeat
    // here is followed by the short wait.
    _step_in = _steps++ == 0 ? FIRST_REPEAT : REPEAT;
    _pressed_ms = Clock::LONG_AGO;

    const bool across = std::abs(stick.x) > std::abs(stick.y);
    const Direction way =
        across ? (stick.x > 0 ? Direction::RIGHT : Direction::LEFT) : (stick.y > 0 ? Direction::DOWN : Direction::UP);
    // A held button stops at the end of its list, where a stick may go on to the neighbour.
    if (in_list ? !goes_on(*_runs_in, focus, way) : _leave_list(way)) return;
    static constexpr const char* MOVES[] = {"ui_left", "ui_right", "ui_up", "ui_down"};
    InputEvent move{.kind = InputKind::ACTION, .device = Gamepad::OWN_DEVICE, .pressed = true, .repeat = _steps > 1};
    // `MOVES` is indexed by the value of `Direction`, so both must keep the same order.
    move.text = MOVES[static_cast<size_t>(way)];
    App::instance()->send(move);
    // The release follows at once, so the action doesn't stay pressed between two steps.
    move.pressed = false;
    App::instance()->send(move);
}

static bool scroll_by(Control& control, const Vec2& by) {
    if (control.kind() == ControlKind::SCROLL_AREA) {
        auto& area = static_cast<Scroll&>(control);
        if (!area.scrolls()) return false; // such as the one around every dialog
        area.set_scroll(area.scroll() + by);
        return true;
    }
    ScrollBar* bar = nullptr;
    if (auto* list = control.as<ColumnList>()) bar = &list->bar();
    if (auto* text = control.as<RichText>()) bar = &text->bar();
    // False lets the caller go on to another control that can scroll.
    if (!bar || !bar->needed()) return false;
    bar->set_value(bar->value() + by.y);
    control.redraw();
    return true;
}

// A parent is tried before its children, and the search ends at the first that scrolls; hidden
// branches are left out.
static bool scroll_first(Control& below, const Vec2& by) {
    if (!below.visible()) return false;
    return scroll_by(below, by) ||
           std::ranges::any_of(below.controls(), [&](Control* child) { return scroll_first(*child, by); });
}

void PadFocus::scroll(const Vec2& stick, double delta) {
    if (stick == Vec2(0)) return;
    const Vec2 by = stick * SCROLL_SPEED * delta;
    // What surrounds the focus comes first, from the inside out. The window itself is left to
    // `scroll_first`, which also finds areas beside the focus.
    for (Control* up = focused(); up && up != _window; up = up->above())
        if (scroll_by(*up, by)) return;
    if (_window) scroll_first(*_window, by);
}

} // namespace kt
