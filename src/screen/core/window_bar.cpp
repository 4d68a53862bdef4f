/*
 * Shows the game's windows as a column of buttons that open, raise, minimize and close them.
 * Several times a second `tick` collects the entries afresh, updates the lines in place or
 * rebuilds them when the names differ, then styles them and fits the list to the free height. What
 * a row shows is asked of its window each time, so the windows needn't report every change. Clicks
 * and menus find their entry by its index in `_lines`, which has to match the order of the
 * buttons. `ready` makes the controls and has to run before all of this.
 */
#include "screen/core/window_bar.h"

#include <nlohmann/json.hpp>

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
#include "game/game.h"
#include "screen/context_menu.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/window_layout.h"
#include "screen/window_list.h"

namespace kt {

static constexpr std::string_view FILE_NAME = "window_bar.cfg", SECTION = "bar", COLLAPSED = "collapsed";
static constexpr double REFRESH = 0.2; // seconds
static constexpr double ROW_WIDTH = 104, STRIP = 3, LEAST_LIST = 120, SCROLL_BAR = 4, GAP = 3;
static constexpr int TITLE_MOST = 16;
static constexpr Color OFF_TEXT{0.62, 0.7, 0.76}, ON_TEXT{0.9, 0.97, 1.0}, NOTHING{0, 0, 0, 0};

WindowBar::WindowBar(Hud& hud) : _hud(hud) {}

void WindowBar::ready() {
    // Unfolded when nothing has been saved yet. It is read first, since `_show_collapsed` needs it
    // at the end.
    collapsed = Settings(FILE_NAME).flag(SECTION, COLLAPSED, false);
    // The panel is a child of the HUD, not of this node.
    panel = &_hud.add<Panel>(framed({0.03, 0.05, 0.07, 0.8}, {0.35, 0.6, 0.7, 0.45}, 4));
    panel->name = "WindowBar";
    panel->set_layer(HudLayer::WINDOWS);
    panel->set_offsets(4, 135, 4, 135);
    auto& all = panel->add<Column>(GAP);
    auto& head = all.add<Row>();
    _heading = &add_label(head, "WINDOWS", 11, C_DIM);
    _heading->expand = true;
    _collapse = &add_button(head, "«", [this] { toggle_collapsed(); });
    _collapse->set_font_size(12);
    _scroll = &all.add<Scroll>();
    Theme thin;
    thin.set(ControlKind::SCROLL_BAR, SizeItem::THICKNESS, SCROLL_BAR);
    _scroll->set_theme(std::move(thin));
    _list = &_scroll->add<Column>(2);
    _quit = &add_costly_button(
        all, "Quit", [] { App::instance()->ask_to_close(); }, ROW_WIDTH);
    _quit->set_font_size(12);
    _quit->set_look(ColorItem::TEXT, OFF_TEXT);
    _quit->set_tooltip("Leave the game");
    // Comes after the offsets, because the anchoring at this moment becomes the panel's home.
    _hud.places->make_draggable(*panel, "winbar");
    _show_collapsed();
}

void WindowBar::toggle_collapsed() {
    collapsed = !collapsed;
    Settings settings(FILE_NAME);
    settings.set(SECTION, COLLAPSED, collapsed);
    settings.save();
    _show_collapsed();
}

void WindowBar::_show_collapsed() {
    _heading->set_visible(!collapsed);
    _scroll->set_visible(!collapsed);
    _quit->set_visible(!collapsed && !_hud.on_phone); // a phone has it in a sheet: a thumb would hit it here
    _collapse->set_text(collapsed ? " » " : "«");
    _collapse->set_tooltip(collapsed ? "Show the window bar" : "Collapse the window bar");
    // Hidden parts leave the panel too large, so it is brought down to what is left.
    panel->shrink();
    if (!collapsed) panel->raise(); // whoever unfolds it wants to see it
    // While collapsed the list isn't fitted, so its height may be out of date when it unfolds.
    refresh_soon();
}

// ---- the list

// What the bar calls a window that isn't in the list.
static std::string short_heading(const Window& window) {
    const std::string text = trimmed(window.heading());
    // The ellipsis counts towards the limit: a heading of 20 characters keeps 15 and the "…", 16
    // in all.
    return char_count(text) > TITLE_MOST ? first_chars(text, TITLE_MOST - 1) + "…" : text;
}

// Rows of the window list come first, in its order, and then windows outside it that are open or
// minimized. `window` is null for a row that makes none or whose window hasn't been made yet.
std::vector<WindowBarEntry> WindowBar::entries() const {
    std::vector<WindowBarEntry> entries;
    for (const WindowRow& row : window_list())
        if (row.is_listed(_hud))
            entries.push_back({std::string(row.name), &row, row.make ? _hud.made(row) : nullptr,
                               row.tip_now ? row.tip_now(_hud) : std::string(row.tip)});
    for (Window* window : _hud.windows()) {
        const bool listed = std::ranges::any_of(entries, [&](const auto& entry) { return entry.window == window; });
        // A window outside the list leaves the bar as soon as it is closed, but stays while
        // minimized, or there would be no way back to it from here.
        if (!listed && (window->visible() || window->minimized()))
            entries.push_back({short_heading(*window), window->row, window, "Show / minimize this window"});
    }
    return entries;
}

// Counts down between refreshes: at 60 frames a second the work is done about every twelfth frame.
void WindowBar::tick(double delta) {
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = REFRESH;

    std::vector<WindowBarEntry> entries = this->entries();
    // Only names and their order decide. If they are the same, the buttons stay, and with them the
    // focus and a press under way; a new window pointer or tip is just copied into the line.
    const bool same = std::ranges::equal(
        entries, _lines, [](const WindowBarEntry& entry, const Line& line) { return entry.name == line.entry.name; });
    if (same)
        for (size_t i = 0; i < entries.size(); ++i) _lines[i].entry = std::move(entries[i]);
    else
        _rebuild(std::move(entries));
    for (Line& line : _lines) _style(line);
    // `_fit_list` stands first so that it also runs after a rebuild. `_pointed_at` is kept until a
    // refresh in which neither the rows nor the height changed.
    if (_fit_list() && same) _scroll_to_window(); // new rows have no place yet
}

// Where there are more rows than fit, a window that was just minimized is found all the same.
void WindowBar::_scroll_to_window() {
    // Taken out at once, so that the list scrolls only one time and the player can scroll away
    // afterwards.
    const Ref<Window> window = std::exchange(_pointed_at, nullptr);
    const auto line = std::ranges::find_if(_lines, [&](const Line& line) { return line.entry.window == window; });
    // `window` is tested as well: a null one would match the first row whose window hasn't been
    // made.
    if (window && line != _lines.end()) _scroll->scroll_to(*line->button);
}

// Only notes the window; `tick` scrolls to it once its row is in place.
void WindowBar::point_at(Window& window) {
    _pointed_at = &window;
    refresh_soon();
}

// Makes all rows anew and hands the keyboard focus on to the row at the same position.
void WindowBar::_rebuild(std::vector<WindowBarEntry> entries) {
    const Control* focused = _hud.view()->focused();
    const auto at = std::ranges::find(_lines, focused, &Line::button);
    const bool had_focus = focused && at != _lines.end();
    // Worked out before the lines are cleared, as `at` points into them. It is used only if a row
    // had the focus.
    const size_t focus = at - _lines.begin();

    // Another first name means that the rows of a station have come or gone.
    const bool docks = !_lines.empty() && _lines.front().entry.name != entries.front().name;
    if (docks) _scroll->set_scroll({0, 0}); // the station comes first
    _list->remove_children();
    _lines.clear();
    for (size_t i = 0; i < entries.size(); ++i) {
        auto& row = _list->add<Row>(0);
        auto& strip = row.add<ColorRect>(NOTHING);
        strip.mouse = MouseFilter::IGNORE;
        strip.set_custom_minimum({STRIP, 0});
        // The button remembers its index, not its entry. That holds because buttons and lines are
        // made together, in the same order, and an update in place keeps every index.
        Button& button = add_button(
            row, entries[i].name, [this, i] { _click(i); }, ROW_WIDTH);
        button.set_text_align(Align::BEGIN);
        button.set_clip_text(!_hud.on_phone); // large text makes the bar wider there
        button.expand = true;
        button.set_font_size(12);
        button.set_look(StyleItem::PRESSED, framed({0.25, 0.45, 0.5, 1}, {0.6, 0.9, 1, 0.8}, 3));
        button.set_look(StyleItem::FOCUS, framed(NOTHING, {1, 0.85, 0.4, 0.9}, 3));
        on_right_click(button, [this, i] { _open_menu(i); });
        _lines.push_back({.entry = std::move(entries[i]), .strip = &strip, .button = &button});
    }
    if (!had_focus || _lines.empty()) return;
    // With fewer rows than before the last one takes over: index 4 of five rows becomes 2 when
    // three are left.
    Button& next = *_lines[std::min(focus, _lines.size() - 1)].button;
    // `add_button` has turned focus off, so it has to be allowed before it can be grabbed.
    next.focus_mode = FocusMode::ALL;
    next.call_later([&next] { next.grab_focus(); });
}

// As long as its rows, or to the panel below. A phone's lies over the panels.
bool WindowBar::_fit_list() {
    // True means that the size stays as it was and rows can be scrolled to.
    if (collapsed) return true;
    const double floor = _hud.on_phone ? _hud.size().y : _hud.window_layout->floor_below(*panel);
    const double head = _heading->above()->minimum_size().y + GAP + panel->look(StyleItem::NORMAL).margin.bottom;
    const double foot = _quit->visible() ? _quit->minimum_size().y + GAP : 0;
    // With the floor at 700, the panel at 135, and 30 each for head and foot, 505 are left: 600 of
    // rows are cut to that and scroll, 200 are shown whole. When space is short the list still
    // gets LEAST_LIST, even if it then passes the floor.
    const double room = std::max(LEAST_LIST, floor - panel->position().y - head - foot);
    const Vec2 least = _list->minimum_size();
    const Vec2 size(least.x, std::min(least.y, room));
    if (size == _scroll->custom_minimum()) return true;
    _scroll->set_custom_minimum(size);
    // A size that the player gave the panel is left alone.
    if (const auto place = _hud.places->placed("winbar"); !place || !place->size) panel->shrink();
    return false;
}

// ---- rows

WindowBar::State WindowBar::_state_of(const WindowBarEntry& entry) const {
    // A row with `is_on` is a switch: its own answer counts, whatever its window does, and it is
    // never minimized.
    if (entry.row->is_on) return entry.row->is_on(_hud) ? State::OPEN : State::CLOSED;
    if (!entry.window) return State::CLOSED;
    return entry.window->shown() ? State::OPEN : entry.window->minimized() ? State::MINIMIZED : State::CLOSED;
}

bool WindowBar::_is_top(const Window& window) const {
    const auto open = _hud.open_windows();
    // The first of the open windows is the one in front.
    return !open.empty() && open.front() == &window;
}

void WindowBar::_style(Line& line) {
    static const FlatStyle CLOSED_STYLE = framed({0.08, 0.13, 0.16, 0.9}, {0.3, 0.5, 0.6, 0.35}, 3),
                           OPEN_STYLE = framed({0.12, 0.32, 0.4, 0.95}, {0.45, 0.85, 1, 0.8}, 3),
                           MINIMIZED_STYLE = framed({0.12, 0.11, 0.06, 0.9}, {1, 0.82, 0.35, 0.6}, 3),
                           HOVER_STYLE = framed({0.1, 0.16, 0.2, 0.92}, {0.45, 0.72, 0.82, 0.6}, 3);
    const auto& [name, row, window, tip] = line.entry;
    const bool is_switch = row->is_on;
    const State state = _state_of(line.entry);
    const bool top = window && state == State::OPEN && _is_top(*window);
    // Most refreshes end here, since nothing visible has changed. `styled` lets a new line through
    // once, even if its state happens to equal the initial one.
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
    // A switch keeps the closed face even when it is on; its strip and text colour tell the
    // difference.
    const FlatStyle& face = is_switch   ? CLOSED_STYLE
                            : is_open   ? OPEN_STYLE
                            : minimized ? MINIMIZED_STYLE
                                        : CLOSED_STYLE;
    line.button->set_look(StyleItem::NORMAL, face);
    // Only switches and closed rows light up under the mouse; open and minimized ones keep the
    // face that tells their state.
    line.button->set_look(StyleItem::HOVER, is_switch || state == State::CLOSED ? HOVER_STYLE : face);
    std::string_view hint = "Click to open";
    if (is_switch)
        hint = is_open ? "On: click to turn off" : "Off: click to turn on";
    else if (is_open)
        hint = top ? "Open: click to minimize" : "Open: click to bring to front";
    else if (minimized)
        hint = "Minimized: click to restore";
    line.button->set_tooltip(strf("%s\n%s", tip, hint));
}

// Just closed, and nobody can open it from here: a page, or a window of the station that the ship has left.
bool WindowBar::_is_gone(const WindowBarEntry& entry) const {
    // A row can be older than the state of its window, by up to one REFRESH, so this is asked at
    // the moment of the click.
    return _state_of(entry) == State::CLOSED && !entry.row->is_listed(_hud);
}

// A window behind others comes to the front with the first click and is minimized by the second.
// One that was never made is made by `_hud.window`. The refresh is asked for even if the row is
// gone, so that it disappears soon.
void WindowBar::_click(size_t index) {
    const WindowBarEntry& entry = _lines[index].entry;
    refresh_soon();
    if (_is_gone(entry)) return;
    if (entry.row->is_on)
        _hud.toggle_window(*entry.row);
    else if (entry.window && entry.window->shown() && _is_top(*entry.window))
        entry.window->minimize();
    else
        (entry.window ? *entry.window : _hud.window(*entry.row)).open();
}

void WindowBar::_open_menu(size_t index) {
    const WindowBarEntry& entry = _lines[index].entry;
    if (_is_gone(entry)) return;
    const State state = _state_of(entry);
    const WindowRow* row = entry.row;
    // The menu outlives this call, and the lines may be rebuilt meanwhile, so its items hold the
    // row and the window themselves, not the index or the entry.
    const Ref<Window> window = entry.window;
    _hud.menu->begin(entry.name);
    if (row->is_on) {
        _hud.menu->add_item(state == State::OPEN ? "Hide" : "Show", [this, row] { _hud.toggle_window(*row); });
        return _hud.menu->popup();
    }
    // Goes through the row, because a closed window may not have been made yet.
    if (state == State::CLOSED) {
        _hud.menu->add_item("Open", [this, row] { _hud.window(*row).open(); });
    } else {
        const auto item = [&](std::string_view text, void (Window::*run)(), bool enabled = true) {
            // `window` is tested when the item is chosen, since it may be gone by then. Through
            // the member pointer a window's own `close` is called where it overrides it.
            const auto press = [window, run] {
                if (window) (window->*run)();
            };
            _hud.menu->add_item(text, press, enabled);
        };
        item(state == State::OPEN ? "Bring to front" : "Restore", &Window::open);
        // Greyed out for a window that is minimized already.
        item("Minimize", &Window::minimize, state == State::OPEN);
        item("Close", &Window::close);
    }
    _hud.menu->add_separator();
    _hud.menu->add_item(collapsed ? "Expand window bar" : "Collapse window bar", [this] { toggle_collapsed(); });
    _hud.menu->popup();
}

} // namespace kt
