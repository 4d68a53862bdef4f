/*
 * Finds the controls in a window that the focus can stop at, and chooses the one to begin with.
 * pad_stops lists them depth first, and first_stop walks that list with ever weaker demands. The
 * remaining functions step between tabs and decide when a list gives up the focus.
 */
#include "screen/pad/pad_stops.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/tab_bar.h"

namespace kt {

static void collect(Control& below, std::vector<Control*>& stops) {
    // A hidden or fully transparent control takes everything inside it out of the list, while a
    // disabled or tiny one drops out alone and its children are still visited.
    if (!below.visible() || below.opacity() <= 0) return;
    if (below.focus_mode == FocusMode::ALL && !below.disabled()) {
        const Vec2 size = below.size();
        if (size.x > 2 && size.y > 2) stops.push_back(&below);
    }
    for (Control* child : below.controls()) collect(*child, stops);
}

std::vector<Control*> pad_stops(Control& below) {
    std::vector<Control*> stops;
    collect(below, stops);
    return stops;
}

static bool leaves(const Control& control) {
    static constexpr std::string_view LEAVING[] = {"X", "_", "UNDOCK", "«", "»", "Your orders"};
    const auto* button = control.as<Button>();
    // Recognized by the exact label, apart from surrounding blanks, so a button renamed elsewhere
    // must be renamed in this list too.
    return button && std::ranges::find(LEAVING, trimmed(button->text())) != std::end(LEAVING);
}

// What stands beside the buttons that close a window, or turn it to its first page, belongs to its frame.
bool is_useful(const Control& stop) {
    // The row includes the stop itself, so a closing button rules itself out along with its
    // neighbours.
    const Control* row = stop.above();
    return stop.kind() != ControlKind::TEXT_FIELD && !stop.costs &&
           (!row || std::ranges::none_of(row->controls(), [](const Control* part) { return leaves(*part); }));
}

Control* first_stop(Control& window, std::span<Control* const> stops) {
    if (stops.empty()) return nullptr;
    // What the tabs choose from stands behind them.
    const auto bar = std::ranges::find(stops, find_tabs(window));
    // Without tabs among the stops, the search starts at the front.
    const auto behind = bar == stops.end() ? stops.begin() : bar + 1;
    for (auto stop = behind; stop != stops.end(); ++stop)
        if (is_useful(**stop)) return *stop;
    // Nothing useful behind the tabs: now those before them and the bar itself count as well.
    for (Control* stop : stops)
        if (is_useful(*stop)) return stop;
    // The last resort is a stop that at least doesn't leave, and failing that the first one, so a
    // list with stops never gives null.
    const auto staying = std::ranges::find_if(stops, [](const Control* stop) { return !leaves(*stop); });
    return staying == stops.end() ? stops.front() : *staying;
}

TabBar* find_tabs(Control& below) {
    std::vector<Control*> row{&below};
    // Breadth first, so a bar higher up wins over a nested one. The index stays valid while the
    // vector grows, which an iterator would not.
    for (size_t i = 0; i < row.size(); ++i) {
        if (!row[i]->visible()) continue;
        if (row[i]->kind() == ControlKind::TAB_BAR) return row[i]->as<TabBar>();
        row.insert(row.end(), row[i]->controls().begin(), row[i]->controls().end());
    }
    return nullptr;
}

int next_tab(const TabBar& bar, int step) {
    const int count = bar.tab_count();
    int tab = bar.current();
    for (int tries = 0; tries < count; ++tries) {
        // Adding count keeps the sum from going negative: with four tabs, -1 from tab 0 gives 3.
        // The last try comes back to the current tab.
        tab = (tab + step + count) % count;
        if (!bar.tab(tab).disabled) return tab;
    }
    return bar.current();
}

bool lets_out(const ColumnList& list, Direction way) {
    const ListRow* row = list.selected();
    switch (way) {
    case Direction::UP: return !row || !list.next_row(row, -1);
    case Direction::DOWN: return !list.next_row(row, 1);
    // Left stays in the list while there is a parent to go to or an open row to fold; right,
    // below, while there is a folded row to open.
    case Direction::LEFT: return !row || (!row->parent() && (row->rows().empty() || row->collapsed()));
    case Direction::RIGHT: return !row || row->rows().empty() || !row->collapsed();
    }
    return true;
}

} // namespace kt
