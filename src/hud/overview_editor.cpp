/*
 * Builds the window that edits the overview's tabs, with the list of tabs beside the settings of
 * the selected one, and applies what the player does there. The callbacks change tabs[_sel], then
 * save and refresh through _filter_changed, or through _tabs_changed when tabs are added, deleted,
 * moved or reset. _refresh_win goes the other way and copies the tabs into the widgets, with
 * _loading set meanwhile. The widgets exist once _build has run, which happens on the first
 * opening.
 */
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/check_box.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/option_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/row_list.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "hud/hud.h"
#include "hud/overview_filters.h"
#include "hud/widgets.h"
#include "input/controls.h"
#include "input/phone_shell.h"

// The window OVERVIEW FILTERS.
namespace kt {

static constexpr double CAPTION = 11; // font size
static constexpr double HALF = 192; // width of a column of boxes
static constexpr double CONFIRM_WITHIN = 3; // seconds
static constexpr double MOST_KM = 100000, STEP_KM = 5;
static constexpr std::string_view RESET = "Reset to defaults";

// Looked up by kind, so the texts must stand in the order of OverviewKind.
static constexpr ByEnum<OverviewKind, std::string_view> LABELS{
    {"Hostile ships", "Hostile drones / fighters", "Neutral ships", "Neutral drones", "Your fleet (alts, wingmen)",
     "Your drones / fighters", "Wrecks & containers", "Asteroids", "Asteroid belts", "Combat sites & missions",
     "Landmarks", "Stations & structures", "Stargates", "Planets", "Star", "Other"}};

static constexpr struct {
    std::string_view caption;
    OverviewKind first; // up to that of the next group
} GROUPS[] = {{"SHIPS & DRONES", OverviewKind::ENEMY_SHIP},
              {"OBJECTS", OverviewKind::WRECK},
              {"NAVIGATION", OverviewKind::STATION}};

// The list must be built before the editor, which links _list to the name field as its neighbor on
// the right.
void OverviewFilters::_build() {
    const HudWindow window = _hud._window("OVERVIEW FILTERS", 600, 500);
    win = window.win;
    auto& columns = window.body->add<Row>(12);
    columns.expand = true;
    _build_list(columns);
    _build_editor(columns);
    Controls::instance->prompt_label(_label(*window.body, "", CAPTION, C_DIM),
                                     "Changes apply at once. Open: ⚙ on the overview or right-click a tab.");
}

void OverviewFilters::_build_list(Node& parent) {
    auto& column = parent.add<Column>();
    column.set_custom_minimum({160, 0});
    _label(column, "TABS", CAPTION, C_DIM);
    _list = &column.add<RowList>();
    _list->set_custom_minimum({0, 200});
    _list->expand = true;
    // row.value is the index of the tab, written by _refresh_win. Without the test of _loading,
    // the select call in _refresh_win could lead back into _refresh_win.
    _list->row_selected.connect(this, [this](ListRow& row) {
        if (_loading) return;
        _sel = static_cast<int>(row.value);
        _refresh_win();
    });
    auto& buttons = column.add<Grid>(2);
    _button(buttons, "Add tab", [this] { _add_tab(); }).expand = true;
    _button(buttons, "Delete", [this] { _delete_tab(); }).expand = true;
    _button(buttons, "Move up", [this] { _move_tab(-1); });
    _button(buttons, "Move down", [this] { _move_tab(1); });
    _reset = &_button(column, RESET, [this] { _reset_tabs(); });
}

void OverviewFilters::_build_editor(Node& parent) {
    Node& room = PhoneShell::wanted() ? _scroll_area(parent) : parent; // small ones are too low
    auto& column = room.add<Column>();
    column.expand = true;
    const auto named_row = [&](std::string_view name) -> Row& {
        auto& row = column.add<Row>(8);
        _label(row, name).expand = true;
        return row;
    };
    _name = &named_row("Name").add<TextField>();
    _name->set_max_length(OverviewTab::MAX_NAME);
    _name->set_custom_minimum({200, 0});
    _list->set_neighbor(Direction::RIGHT, _name);
    _name->changed.connect(this, [this](const std::string& text) { _rename(text); });

    _add_kinds(column);
    _range = &named_row("Max range (km, 0 = none)").add<NumberBox>(0, MOST_KM, STEP_KM);
    // While the editor is being filled, a new value comes from the tab itself and must not be
    // written back and saved.
    _range->changed.connect(this, [this](double km) {
        if (_loading) return;
        _edited().range_km = km;
        _filter_changed();
    });
    _order = &named_row("Sort by").add<OptionList>(std::vector<std::string>{"Distance", "Name", "Type"});
    _order->chosen.connect(this, [this](int order) {
        _edited().order = static_cast<OverviewSort>(order);
        _filter_changed();
    });
}

// Makes a check box per kind and starts a new caption and grid at the first kind of a group.
// WRECK, for example, opens OBJECTS, and the kinds after it land in that grid until STATION opens
// NAVIGATION. The first kind of all_kinds() must open a group, as grid is null until then.
void OverviewFilters::_add_kinds(Node& column) {
    Grid* grid = nullptr;
    for (const OverviewKind kind : OverviewTab::all_kinds()) {
        for (const auto& [caption, first] : GROUPS) {
            if (first != kind) continue;
            _label(column, caption, CAPTION, C_DIM);
            grid = &column.add<Grid>(2, 14);
        }
        auto& box = grid->add<CheckBox>(LABELS[kind]);
        box.set_custom_minimum({HALF, 0});
        box.toggled.connect(this, [this, kind](bool on) {
            // Erasing first keeps a kind from standing in cats twice, whatever the box reported
            // before.
            std::erase(_edited().cats, kind);
            if (on) _edited().cats.push_back(kind);
            _filter_changed();
        });
        _boxes.push_back(&box);
    }
    // Sets many kinds in one go, so the boxes have to be brought in line by _refresh_win; a click
    // on a single box needs no such step.
    const auto show = [this](std::vector<OverviewKind> kinds) {
        _edited().cats = std::move(kinds);
        _refresh_win();
        _filter_changed();
    };
    auto& all = column.add<Row>();
    _button(all, "Show all", [show] { show(OverviewTab::all_kinds()); });
    _button(all, "Show none", [show] { show({}); });
}

// Fits the list to the tabs by removing surplus rows and adding lacking ones, then copies the
// edited tab into the fields. Rows that remain are reused: with 5 rows and 3 tabs two go, and the
// other three get new text and index.
void OverviewFilters::_refresh_win() {
    if (!win) return;
    _loading = true;
    // Brings _sel back into range after a deletion: with _sel 2 and two tabs left it becomes 1.
    // There must be a tab, since clamp needs an upper bound of at least 0.
    _sel = std::clamp(_sel, 0, static_cast<int>(tabs.size()) - 1);
    while (_list->rows().size() > tabs.size()) _list->rows().back()->remove();
    for (size_t i = 0; i < tabs.size(); ++i) {
        ListRow& row = i < _list->rows().size() ? *_list->rows()[i] : _list->add_row("");
        row.set_text(0, tabs[i].name);
        row.value = static_cast<int64_t>(i);
    }
    _list->select(_list->rows()[_sel].get());
    const OverviewTab& tab = _edited();
    // Stored names are cleaned, so the field may differ from them; here it takes the stored name.
    // Equal text is left alone.
    if (_name->text() != tab.name) _name->set_text(tab.name);
    // Box i stands for the kind of value i, so all_kinds() must follow the order of the enum.
    // Setting them quietly keeps the toggled callbacks from changing the tab.
    for (size_t i = 0; i < _boxes.size(); ++i) _boxes[i]->set_on_quietly(tab.ok(static_cast<OverviewKind>(i)));
    _range->set_value(tab.range_km);
    _order->select(static_cast<int>(tab.order));
    _loading = false;
}

// ---- changes of the tabs

// The field keeps what is typed, or a blank between two words could never be typed.
void OverviewFilters::_rename(std::string_view name) {
    // The name is stored cleaned and copied to the list and the bar in place. The overview is not
    // refreshed, because a name filters nothing.
    _edited().name = OverviewTab::cleaned(name);
    _list->rows()[_sel]->set_text(0, _edited().name);
    _bar->set_title(_sel, _edited().name);
    _save();
}

void OverviewFilters::_add_tab() {
    if (tabs.size() >= OverviewTab::MAX_TABS) return _hud.msg(strf("At most %d overview tabs", OverviewTab::MAX_TABS));
    // The number is the new count: after three tabs comes "Tab 4". Tabs are told apart by index,
    // so equal names do no harm.
    tabs.push_back({.name = strf("Tab %d", tabs.size() + 1)});
    _sel = static_cast<int>(tabs.size()) - 1;
    // Fills the name field first, so that the selection below covers the new name and typing
    // replaces it. The overview goes on showing its current tab.
    _tabs_changed();
    _name->grab_focus();
    _name->select_all();
}

void OverviewFilters::_delete_tab() {
    if (tabs.size() <= 1) return _hud.msg("The overview needs at least one tab");
    tabs.erase(tabs.begin() + _sel);
    // Keeps current on the same tab when an earlier one goes: current 2 with tab 0 deleted becomes
    // 1. If the shown tab itself goes, its successor moves into its index, or, if it was the last,
    // the one before it is shown. _sel is clamped later, in _refresh_win.
    if (current > _sel || current >= static_cast<int>(tabs.size())) current = std::max(0, current - 1);
    _tabs_changed();
}

void OverviewFilters::_move_tab(int by) {
    const int to = _sel + by;
    if (to < 0 || to >= static_cast<int>(tabs.size())) return;
    std::swap(tabs[_sel], tabs[to]);
    // The overview must stay on its tab through the swap. Moving tab 1 to 2 while 2 is shown sets
    // current to 1, where the shown tab now lies.
    if (current == _sel)
        current = to;
    else if (current == to)
        current = _sel;
    _sel = to;
    _tabs_changed();
}

void OverviewFilters::_reset_tabs() {
    const auto arm = [this](bool on) {
        _reset_armed = on;
        _reset->set_text(on ? Controls::instance->worded("Click again to reset") : std::string(RESET));
    };
    // The first click arms the button and changes its text; a click while it is armed resets the
    // tabs. The timer disarms it after CONFIRM_WITHIN.
    if (!_reset_armed) {
        arm(true);
        return after(CONFIRM_WITHIN, [arm] { arm(false); });
    }
    arm(false);
    tabs = OverviewTab::defaults();
    current = _sel = 0;
    _tabs_changed();
}

} // namespace kt
