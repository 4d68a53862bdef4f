/*
 * Loads and saves the overview's tabs and links them with the tab bar and the editor window. A
 * choice on the bar sets current, saves and refreshes the overview; a right click opens the
 * editor. attach must come before changes of the tabs, as _fill_bar and _rename use _bar.
 */
#include "hud/overview_filters.h"

#include <nlohmann/json.hpp>

#include "engine/base/settings.h"
#include "engine/ui/column_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/tab_bar.h"
#include "hud/hud.h"
#include "hud/window_bar.h"

namespace kt {

static constexpr std::string_view FILE_NAME = "overview_filters.cfg", SECTION = "overview";
static constexpr int VERSION = 1;

void OverviewFilters::ready() {
    const Settings settings(FILE_NAME);
    tabs = OverviewTab::from_save(settings.get(SECTION, "tabs"));
    // A saved index may lie beyond the tabs: 7 with three tabs becomes 2. from_save must return at
    // least one tab.
    current = std::clamp(to_int(settings.real(SECTION, "current", 0)), 0, static_cast<int>(tabs.size()) - 1);
}

void OverviewFilters::_save() const {
    Settings settings(FILE_NAME);
    settings.set(SECTION, "version", VERSION);
    settings.set(SECTION, "tabs", OverviewTab::to_save(tabs));
    settings.set(SECTION, "current", current);
    settings.save();
}

void OverviewFilters::_filter_changed() {
    _save();
    _hud.refresh_overview();
}

void OverviewFilters::_tabs_changed() {
    _save();
    _fill_bar();
    _refresh_win();
    _hud.refresh_overview();
}

// ---- the tabs above the overview

void OverviewFilters::attach(TabBar& bar) {
    _bar = &bar;
    bar.changed.connect(this, [this](int tab) {
        // Filling the bar may report changes that the player did not make; they must not overwrite
        // current or be saved.
        if (_syncing) return;
        current = tab;
        _filter_changed();
        _hud.overview_tree->bar().set_value(0);
    });
    bar.pointer_input.connect(this, [this](InputEvent& event) {
        if (!event.is_press(MouseButton::RIGHT)) return;
        event.use();
        open(_bar->tab_at(event.position));
    });
    _fill_bar();
}

void OverviewFilters::_fill_bar() {
    _syncing = true;
    _bar->clear_tabs();
    for (const OverviewTab& tab : tabs) _bar->add_tab(tab.name);
    _bar->set_current(current);
    _syncing = false;
}

// ---- the window

void OverviewFilters::open(int tab) {
    if (!win) _build();
    // A negative tab means the current one; too high an index means the last.
    _sel = tab < 0 ? current : std::min(tab, static_cast<int>(tabs.size()) - 1);
    _hud.winbar->restore(win);
    _refresh_win();
}

void OverviewFilters::toggle() {
    if (win && win->visible()) return win->hide();
    open();
}

} // namespace kt
