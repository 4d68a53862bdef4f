/*
 * Runs the bar that lists the game's windows and opens, restores, minimizes and closes them. tick
 * gathers entries from window_list and from the Hud's other draggable windows, rebuilds the rows
 * if their names changed, then styles them by state. Clicks and menus act through restore,
 * minimize, close or an entry's own open, and the rows follow on a later refresh. The flag
 * kt_minimized on the window tells a minimized one from a closed one, and _in_sight remembers
 * which row to scroll to.
 */
#include "hud/window_bar.h"

#include <nlohmann/json.hpp>

#include "core/game.h"
#include "engine/app.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window.h"
#include "hud/window_layout.h"
#include "hud/window_list.h"
#include "input/gamepad.h"
#include "input/pad_focus.h"
#include "windows/info_window.h"

namespace kt {

static constexpr double REFRESH = 0.2; // seconds
static constexpr double ROW_WIDTH = 104, STRIP = 3, LEAST_LIST = 120, SCROLL_BAR = 4, GAP = 3;
static constexpr int SEARCH_DEPTH = 5, TITLE_MOST = 16;
static constexpr Color OFF_TEXT{0.62, 0.7, 0.76}, ON_TEXT{0.9, 0.97, 1.0}, NOTHING{0, 0, 0, 0};

WindowBar::WindowBar(Hud& hud) : _hud(hud) {}

void WindowBar::ready() {
    collapsed = Settings("window_bar.cfg").flag("bar", "collapsed", false);
    panel = &_hud.add<Panel>(_sb({0.03, 0.05, 0.07, 0.8}, {0.35, 0.6, 0.7, 0.45}, 4));
    panel->name = "WindowBar";
    panel->set_offsets(4, 135, 4, 135);
    auto& all = panel->add<Column>(GAP);
    auto& head = all.add<Row>();
    _heading = &_label(head, "WINDOWS", 11, C_DIM);
    _heading->expand = true;
    _collapse = &_button(head, "«", [this] { toggle_collapsed(); });
    _collapse->set_font_size(12);
    _scroll = &all.add<Scroll>();
    Theme thin;
    thin.set(ControlKind::SCROLL_BAR, SizeItem::THICKNESS, SCROLL_BAR);
    _scroll->set_theme(std::move(thin));
    _list = &_scroll->add<Column>(2);
    _quit = &_button(
        all, "Quit", [] { App::instance()->ask_to_close(); }, ROW_WIDTH);
    _quit->set_font_size(12);
    _quit->set_look(ColorItem::TEXT, OFF_TEXT);
    _quit->set_tooltip("Leave the game");
    _hud._make_draggable(*panel, "winbar");
    // Comes last, since it needs the heading, list and buttons made above.
    _show_collapsed();
}

// ---- opening and closing

void WindowBar::restore(Control* win) {
    if (!win) return;
    win->kt_minimized = false;
    win->show();
    win->raise();
    _hud.refresh_service(*win);
    // The row is looked up by a later tick, because the window may not have one yet.
    _in_sight = win;
    refresh_soon();
    if (Gamepad::active) Gamepad::instance->focus->enter_soon(*win); // it may have been open, behind others
}

void WindowBar::minimize(Control* win) {
    if (!win) return;
    win->kt_minimized = true; // before it hides, so that its place is kept
    win->hide();
    _in_sight = win;
    refresh_soon();
}

void WindowBar::close(Control* win) {
    if (!win) return;
    win->kt_minimized = false;
    // Info windows are closed by the Hud, others are just hidden. With kt_minimized cleared, a
    // hidden window counts as closed.
    if (auto* page = win->as<InfoWindow>())
        _hud.info_close(*page);
    else
        win->hide();
    refresh_soon();
}

bool WindowBar::is_top(const Control& win) const {
    // open_windows must list the frontmost window first.
    const auto open = _hud.open_windows();
    return !open.empty() && open.front() == &win;
}

void WindowBar::toggle_collapsed() {
    collapsed = !collapsed;
    Settings settings("window_bar.cfg");
    settings.set("bar", "collapsed", collapsed);
    settings.save();
    _show_collapsed();
}

void WindowBar::_show_collapsed() {
    _heading->set_visible(!collapsed);
    _scroll->set_visible(!collapsed);
    _quit->set_visible(!collapsed);
    _collapse->set_text(collapsed ? " » " : "«");
    _collapse->set_tooltip(collapsed ? "Show the window bar" : "Collapse the window bar");
    // Comes after the parts are shown or hidden, so that the panel takes the size of what is left.
    panel->shrink();
}

// ---- the list

static const Label* first_title(const Control& below, int depth) {
    // Goes depth first and returns the first label with visible text. A depth of 5 reaches five
    // levels below the window: the last call has depth 1 and looks at its children without going
    // deeper.
    for (const Control* child : below.controls()) {
        if (const auto* label = child->as<Label>(); label && !trimmed(label->text()).empty()) return label;
        if (depth > 1)
            if (const Label* found = first_title(*child, depth - 1)) return found;
    }
    return nullptr;
}

// Names a window by its first label, or by its key if it has none: "win_cargo" gives the key
// "cargo", then capitalized. A title of 16 characters stays whole; one of 17 is cut to 15 and an
// ellipsis, which makes 16 again.
static std::string title_of(const Control& win, std::string_view key) {
    const Label* title = first_title(win, SEARCH_DEPTH);
    if (key.starts_with("win_")) key.remove_prefix(4);
    const std::string text = title ? trimmed(title->text()) : capitalized(key);
    return char_count(text) > TITLE_MOST ? first_chars(text, TITLE_MOST - 1) + "…" : text;
}

std::vector<WindowBarEntry> WindowBar::_entries() const {
    std::vector<WindowBarEntry> entries;
    // The callbacks keep the address of the row, so the rows of window_list must outlive the
    // entries.
    for (const WindowRow& row : window_list()) {
        if (row.name.empty() || (row.listed && !row.listed(_hud))) continue;
        entries.push_back({.name = std::string(row.name),
                           .win = _hud.panel_of(row),
                           .open = [this, &row] { _hud.toggle_window(row); },
                           .tip = row.tip_now ? row.tip_now(_hud) : std::string(row.tip)});
        // An entry with `on` is a switch: its state comes from this callback and not from a
        // window.
        if (row.is_on) entries.back().on = [this, &row] { return row.is_on(_hud); };
    }
    _add_extra(entries);
    return entries;
}

// Adds the windows that have no entry yet, while they are visible or minimized. These entries have
// no `open`, so _click turns to restore for them.
void WindowBar::_add_extra(std::vector<WindowBarEntry>& entries) const {
    std::vector<std::pair<std::string, Control*>> extra;
    for (const auto& [key, win] : _hud.draggables) {
        if (!win || WindowLayout::is_hud_key(key) || !(win->visible() || win->kt_minimized)) continue;
        if (std::ranges::find(entries, win.get(), &WindowBarEntry::win) == entries.end()) extra.emplace_back(key, win);
    }
    // A fixed order by id keeps the names in step from one tick to the next; another order would
    // count as a change and rebuild the rows.
    std::ranges::sort(extra, {}, [](const auto& entry) { return entry.second->id(); });
    for (const auto& [key, win] : extra)
        entries.push_back({.name = title_of(*win, key), .win = win, .tip = "Show / minimize this window"});
}

void WindowBar::tick(double delta) {
    // Counts down, so that the work below runs about five times a second and not in each frame.
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = REFRESH;

    std::vector<WindowBarEntry> entries = _entries();
    // Compares names, order and count. The other fields can change without new buttons, because
    // the callbacks read the entry by its index at the time of the click.
    const bool same = std::ranges::equal(
        entries, _lines, [](const WindowBarEntry& entry, const Line& line) { return entry.name == line.entry.name; });
    if (same)
        for (size_t i = 0; i < entries.size(); ++i) _lines[i].entry = std::move(entries[i]);
    else
        _rebuild(std::move(entries));
    for (Line& line : _lines) {
        if (line.entry.win) _watch(*line.entry.win);
        _style(line);
    }
    for (const auto& [key, win] : _hud.draggables) {
        if (!win || !win->visible() || WindowLayout::is_hud_key(key)) continue;
        // A window may have been shown by other means than restore, which would leave the flag set
        // and make it count as minimized once it is closed.
        win->kt_minimized = false;
        if (win->shown()) _add_minimize_button(*win);
    }
    _fit_list();
    if (same) _scroll_to_window(); // new rows have no place yet
}

// Where there are more rows than fit, a window that was just opened or minimized is found all the same.
void WindowBar::_scroll_to_window() {
    // Taken out once and cleared, so the list does not jump back while the player scrolls. After a
    // rebuild tick skips this call, and the window waits for the next refresh.
    const Ref<Control> win = std::exchange(_in_sight, nullptr);
    // Entries without a window hold null and would match a null win, hence the test of win below.
    const auto line = std::ranges::find(_lines, win.get(), [](const Line& line) { return line.entry.win; });
    if (win && line != _lines.end()) _scroll->scroll_to(*line->button);
}

void WindowBar::_rebuild(std::vector<WindowBarEntry> entries) {
    // Removing the rows takes the focused button with them, so its index is noted first and the
    // row at that index gets the focus afterwards. With the focus on row 4 and three rows left,
    // min(4, 2) picks row 2, the last.
    const Control* focused = _hud.view()->focused();
    const auto at = std::ranges::find(_lines, focused, &Line::button);
    const bool had_focus = focused && at != _lines.end();
    const size_t focus = at - _lines.begin();

    _list->remove_children();
    _lines.clear();
    for (size_t i = 0; i < entries.size(); ++i) {
        auto& row = _list->add<Row>(0);
        auto& strip = row.add<ColorRect>(NOTHING);
        strip.mouse = MouseFilter::IGNORE;
        strip.set_custom_minimum({STRIP, 0});
        // The callbacks hold the index, not the entry. Row i must therefore stay entry i, which
        // tick ensures by rebuilding when the names differ.
        Button& button = _button(
            row, entries[i].name, [this, i] { _click(i); }, ROW_WIDTH);
        button.set_text_align(Align::BEGIN);
        button.set_clip_text(!_hud.on_phone); // large text makes the bar wider there
        button.expand = true;
        button.set_font_size(12);
        button.set_look(StyleItem::PRESSED, _sb({0.25, 0.45, 0.5, 1}, {0.6, 0.9, 1, 0.8}, 3));
        button.set_look(StyleItem::FOCUS, _sb(NOTHING, {1, 0.85, 0.4, 0.9}, 3));
        _on_right_click(button, [this, i] { _open_menu(i); });
        _lines.push_back({.entry = std::move(entries[i]), .strip = &strip, .button = &button});
    }
    if (!had_focus || _lines.empty()) return;
    Button& next = *_lines[std::min(focus, _lines.size() - 1)].button;
    next.focus_mode = FocusMode::ALL;
    next.call_later([&next] { next.grab_focus(); });
}

// As long as its rows, or to the panel below. A phone's lies over the panels.
void WindowBar::_fit_list() {
    if (collapsed) return;
    // The room is what remains above the floor after the panel's top, the part above the list and
    // the Quit button with its gap. With a floor of 700, a top of 135, 30 above and 27 below, 508
    // remain: rows of 400 keep their height and rows of 600 scroll within 508. LEAST_LIST holds
    // even where less room is left.
    const double floor = _hud.on_phone ? _hud.size().y : _hud.wlay->floor_below(*panel);
    const double head = _scroll->position().y + panel->look(StyleItem::NORMAL).margin.bottom;
    const double foot = _quit->minimum_size().y + GAP;
    const double room = std::max(LEAST_LIST, floor - panel->position().y - head - foot);
    const Vec2 least = _list->minimum_size();
    const Vec2 size(least.x, std::min(least.y, room));
    // An unchanged size ends here, which spares a new layout at each refresh.
    if (size == _scroll->custom_minimum()) return;
    _scroll->set_custom_minimum(size);
    // A size stored for the bar is kept; without one the panel shrinks around the list.
    if (const auto place = _hud.placed("winbar"); !place || !place->size) panel->shrink();
}

void WindowBar::_watch(Control& win) {
    // Connects once per window; a second connection would call refresh_soon twice for one change.
    if (std::ranges::find(_watched, &win, &Ref<Control>::get) != _watched.end()) return;
    // A Ref tests false once its window is gone. Dropping these keeps the list from growing as
    // windows come and go.
    std::erase_if(_watched, [](const auto& gone) { return !gone; });
    _watched.emplace_back(&win);
    // Windows are also shown and hidden without the bar's help, and this lets the rows follow
    // soon.
    win.shown_changed.connect(this, [this](bool) { refresh_soon(); });
}

// Looks for a button marked X, × or ✕ that lies directly in a Row. The children of a node are
// checked before their own children, so a button near the top wins over a deeper one in the same
// branch.
static Button* find_close_button(const Control& below, int depth) {
    for (Control* child : below.controls()) {
        auto* button = child->as<Button>();
        if (!button || !below.as<Row>()) continue;
        const std::string text = trimmed(button->text());
        if (text == "X" || text == "×" || text == "✕") return button;
    }
    if (depth == 0) return nullptr;
    for (const Control* child : below.controls())
        if (Button* found = find_close_button(*child, depth - 1)) return found;
    return nullptr;
}

Button* WindowBar::close_button(const Control& win) { return find_close_button(win, SEARCH_DEPTH); }

void WindowBar::_add_minimize_button(Control& win) {
    if (_hud.on_phone) return; // one window fills the screen there, and is closed
    // The window is noted before the search, so one without a close button is not searched again
    // at each refresh.
    if (std::ranges::find(_searched, &win, &Ref<Control>::get) != _searched.end()) return;
    std::erase_if(_searched, [](const auto& gone) { return !gone; });
    _searched.emplace_back(&win);
    if (win.as<Window>()) return; // it has one
    const Button* close = close_button(win);
    if (!close) return;
    // The button lives inside win, in the row of the close button, so the reference to win holds
    // as long as the button can be clicked.
    Button& button = _button(*close->parent(), " _ ", [this, &win] { minimize(&win); });
    button.set_tooltip("Minimize to the window bar");
    button.align = Align(close->align);
    button.set_custom_minimum(close->custom_minimum());
    // Takes the place of the close button, which moves one on: at index 2 the new button gets 2
    // and the close button 3.
    button.move_to(close->index());
}

// ---- rows

WindowBar::State WindowBar::_state_of(const WindowBarEntry& entry) const {
    // A switch is on or off and is never minimized. For a window, being shown counts before the
    // flag, which may still be set until the next tick clears it.
    if (entry.on) return entry.on() ? State::OPEN : State::CLOSED;
    if (!entry.win) return State::CLOSED;
    return entry.win->shown() ? State::OPEN : entry.win->kt_minimized ? State::MINIMIZED : State::CLOSED;
}

void WindowBar::_style(Line& line) {
    static const FlatStyle CLOSED_STYLE = _sb({0.08, 0.13, 0.16, 0.9}, {0.3, 0.5, 0.6, 0.35}, 3),
                           OPEN_STYLE = _sb({0.12, 0.32, 0.4, 0.95}, {0.45, 0.85, 1, 0.8}, 3),
                           MINIMIZED_STYLE = _sb({0.12, 0.11, 0.06, 0.9}, {1, 0.82, 0.35, 0.6}, 3),
                           HOVER_STYLE = _sb({0.1, 0.16, 0.2, 0.92}, {0.45, 0.72, 0.82, 0.6}, 3);
    const auto& [name, win, open, tip, on] = line.entry;
    const State state = _state_of(line.entry);
    // Without `on`, the state OPEN implies that win is not null, so is_top may dereference it
    // here.
    const bool top = !on && state == State::OPEN && is_top(*win);
    // Restyles a row when something it shows has changed. The tip is compared too, since tip_now
    // can give another text later; `styled` lets a new row through the first time.
    if (line.styled && state == line.state && top == line.top && tip == line.tip) return;
    line.styled = true;
    line.state = state;
    line.top = top;
    line.tip = tip;

    const bool is_open = state == State::OPEN, minimized = state == State::MINIMIZED;
    const Color text = is_open ? ON_TEXT : minimized ? C_GOLD : OFF_TEXT;
    line.strip->set_color(is_open ? C_ACCENT : minimized ? C_GOLD : NOTHING);
    line.button->set_look(ColorItem::TEXT, text);
    line.button->set_look(ColorItem::TEXT_HOVER, text.lightened(0.15));
    // A switch keeps the closed face even when it is on; its strip and text color show the state.
    const FlatStyle& face = on ? CLOSED_STYLE : is_open ? OPEN_STYLE : minimized ? MINIMIZED_STYLE : CLOSED_STYLE;
    line.button->set_look(StyleItem::NORMAL, face);
    line.button->set_look(StyleItem::HOVER, on || state == State::CLOSED ? HOVER_STYLE : face);
    std::string_view hint = "Click to open";
    if (on)
        hint = is_open ? "On: click to turn off" : "Off: click to turn on";
    else if (is_open)
        hint = top ? "Open: click to minimize" : "Open: click to bring to front";
    else if (minimized)
        hint = "Minimized: click to restore";
    line.button->set_tooltip(strf("%s\n%s", tip, hint));
}

void WindowBar::_click(size_t index) {
    const WindowBarEntry entry = _lines[index].entry; // opening a window may rebuild the list
    // Read before anything changes: the top window is minimized, another open or minimized one is
    // brought to the front, and a closed one is opened. A closed entry without `open` can only be
    // restored.
    const State state = _state_of(entry);
    refresh_soon();
    if (entry.on) {
        entry.open();
    } else if (state == State::OPEN && is_top(*entry.win)) {
        minimize(entry.win);
    } else if (state != State::CLOSED || !entry.open) {
        restore(entry.win);
    } else {
        entry.open();
        // open() may have shown the window behind others; restore raises it and marks its row to
        // be scrolled to. If the window did not exist when the entry was copied, win is null and
        // this is skipped.
        if (entry.win && entry.win->visible()) restore(entry.win);
    }
}

void WindowBar::_open_menu(size_t index) {
    const WindowBarEntry entry = _lines[index].entry;
    const State state = _state_of(entry);
    // The window may go while the menu is open. The Ref is then null, and restore, minimize and
    // close return at once.
    const Ref<Control> win = entry.win;
    _hud._menu_begin(entry.name);
    if (entry.on) {
        _hud._menu_item(state == State::OPEN ? "Hide" : "Show", entry.open);
        return _hud._menu_popup();
    }
    if (state == State::CLOSED) {
        _hud._menu_item("Open", [this, name = entry.name] {
            // Looks the row up by name, because the list may have been rebuilt since the menu
            // opened and the index may mean another window. If the name is gone, nothing happens.
            for (size_t i = 0; i < _lines.size(); ++i)
                if (_lines[i].entry.name == name) return _click(i);
        });
    } else {
        _hud._menu_item(state == State::OPEN ? "Bring to front" : "Restore", [this, win] { restore(win); });
        _hud._menu_item(
            "Minimize", [this, win] { minimize(win); }, state == State::OPEN);
        _hud._menu_item("Close", [this, win] { close(win); });
    }
    _hud._menu_sep();
    _hud._menu_item(collapsed ? "Expand window bar" : "Collapse window bar", [this] { toggle_collapsed(); });
    _hud._menu_popup();
}

} // namespace kt
