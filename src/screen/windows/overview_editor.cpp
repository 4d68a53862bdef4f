/*
 * Edits the tabs of the overview's filters in place. The constructor builds a list of tabs on one
 * side and the controls for a single tab on the other, and _sel says which tab those controls
 * stand for. Data runs in a circle: a control writes into _edited() and calls _filters.apply(),
 * while a change reported by _filters renews the window and refresh() copies the tabs back into
 * the controls. _filling marks that way back, so that handlers which check it don't take the
 * filling for the player's input.
 */
#include "screen/windows/overview_editor.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/check_box.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/option_list.h"
#include "engine/ui/row_list.h"
#include "engine/ui/scroll.h"
#include "game/game.h"
#include "screen/core/overview_filters.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "sim/space_object.h"

namespace kt {

static constexpr double CAPTION = 11; // font size
static constexpr double HALF = 192; // width of a column of boxes
static constexpr double CONFIRM_WITHIN = 3; // seconds
static constexpr double MOST_KM = 100000, STEP_KM = 5;
static constexpr std::string_view RESET = "Reset to defaults";

// Looked up by kind, so the texts must stay in the order of OverviewKind.
static constexpr ByEnum<OverviewKind, std::string_view> LABELS{
    {"Hostile ships", "Hostile drones / fighters", "Neutral ships", "Neutral drones", "Your fleet (alts, wingmen)",
     "Your drones / fighters", "Wrecks & containers", "Asteroids", "Asteroid belts", "Combat sites & missions",
     "Landmarks", "Stations & structures", "Stargates", "Planets", "Star", "Other"}};

// _add_kinds() puts a caption before the kind named here. The very first kind needs an entry, as
// the grid for the boxes is made only along with a caption.
static constexpr struct {
    std::string_view caption;
    OverviewKind first; // up to that of the next group
} GROUPS[] = {{"SHIPS & DRONES", OverviewKind::ENEMY_SHIP},
              {"OBJECTS", OverviewKind::WRECK},
              {"NAVIGATION", OverviewKind::STATION}};

OverviewEditor::OverviewEditor(Hud& hud) : Window(hud), _filters(*hud.overview_filters) {
    auto& columns = body.add<Row>(12);
    columns.expand = true;
    // The list comes first, since _build_editor() links it to the name field.
    _build_list(columns);
    _build_editor(columns);
    Controls::instance->prompt_label(add_label(body, "", CAPTION, C_DIM),
                                     "Changes apply at once. Open: ⚙ on the overview or right-click a tab.");
    _filters.changed.connect(this, [this] { renew(); });
    // Closing forgets the tab, so the next refresh starts from the one the overview shows. A
    // minimized window keeps its tab.
    shown_changed.connect(this, [this](bool on) {
        if (!on && !minimized()) _sel = NONE;
    });
}

void OverviewEditor::edit(int tab) {
    open();
    _select(tab < 0 ? _filters.current : tab);
}

void OverviewEditor::_build_list(Node& parent) {
    auto& column = parent.add<Column>();
    column.set_custom_minimum({160, 0});
    add_label(column, "TABS", CAPTION, C_DIM);
    _list = &column.add<RowList>();
    _list->focus_mode = FocusMode::NONE;
    _list->set_custom_minimum({0, 200});
    _list->expand = true;
    // refresh() selects a row too, and without the check that could lead back into _select() in
    // the middle of filling.
    _list->row_selected.connect(this, [this](ListRow& row) {
        if (!_filling) _select(static_cast<int>(row.value));
    });
    auto& buttons = column.add<Grid>(2);
    add_button(buttons, "Add tab", [this] { _add_tab(); }).expand = true;
    _delete = &add_costly_button(buttons, "Delete", [this] { _delete_tab(); });
    _delete->expand = true;
    _delete->once = true;
    add_button(buttons, "Move up", [this] { _move_tab(-1); });
    add_button(buttons, "Move down", [this] { _move_tab(1); });
    _reset = &add_costly_button(column, RESET, [this] { _reset_tabs(); });
}

void OverviewEditor::_build_editor(Node& parent) {
    Node& room = on_phone ? add_scroll_area(parent) : parent; // small ones are too low
    auto& column = room.add<Column>();
    column.expand = true;
    const auto named_row = [&](std::string_view name) -> Row& {
        auto& row = column.add<Row>(8);
        add_label(row, name).expand = true;
        return row;
    };
    _name = &named_row("Name").add<TextField>();
    _name->set_max_length(OverviewTab::MAX_NAME);
    _name->set_custom_minimum({200, 0});
    _list->set_neighbor(Direction::RIGHT, _name);
    // The tab gets the cleaned name while the field keeps the text as typed, because refresh()
    // leaves the field alone during editing.
    _name->changed.connect(this, [this](const std::string& text) {
        _edited().name = OverviewTab::cleaned(text);
        _filters.apply();
    });

    _add_kinds(column);
    _range = &named_row("Max range (km, 0 = none)").add<NumberBox>(0, MOST_KM, STEP_KM);
    _range->changed.connect(this, [this](double km) {
        if (_filling) return;
        _edited().range_km = km;
        _filters.apply();
    });
    // The position in the list is cast to OverviewSort, so these entries must follow the order of
    // its values.
    _order = &add_choice(named_row("Sort by"), {"Distance", "Name", "Type"}, [this](int order) {
        _edited().order = static_cast<OverviewSort>(order);
        _filters.apply();
    });
}

void OverviewEditor::_add_kinds(Node& column) {
    Grid* grid = nullptr;
    for (const OverviewKind kind : OverviewTab::all_kinds()) {
        for (const auto& [caption, first] : GROUPS) {
            if (first != kind) continue;
            add_label(column, caption, CAPTION, C_DIM);
            grid = &column.add<Grid>(2, 14);
        }
        auto& box = add_tick_box(*grid, LABELS[kind], false, [this, kind](bool on) {
            // Erasing first, for both states, keeps a kind from being in the list twice.
            std::erase(_edited().cats, kind);
            if (on) _edited().cats.push_back(kind);
            _filters.apply();
        });
        box.set_custom_minimum({HALF, 0});
        // refresh() takes the position in _boxes for the kind, so all_kinds() has to list the
        // kinds by value from 0 without gaps.
        _boxes.push_back(&box);
    }
    const auto show = [this](std::vector<OverviewKind> kinds) {
        _edited().cats = std::move(kinds);
        _filters.apply();
    };
    auto& all = column.add<Row>();
    // The buttons hold copies of show, as the local one is gone when this method returns.
    add_button(all, "Show all", [show] { show(OverviewTab::all_kinds()); });
    add_button(all, "Show none", [show] { show({}); });
}

void OverviewEditor::refresh() {
    const std::vector<OverviewTab>& tabs = _filters.tabs;
    if (_sel == NONE) _sel = _filters.current;
    // The tabs may have become fewer: with _sel at 2 and two tabs left, it becomes 1. This counts
    // on at least one tab, which _delete_tab() preserves.
    _sel = std::min(_sel, static_cast<int>(tabs.size()) - 1);
    if (!changed(_sel)) return;
    _filling = true;
    while (_list->rows().size() > tabs.size()) _list->rows().back()->remove();
    // Rows are used again rather than built anew. Surplus ones went above, so three rows for five
    // tabs means that only the last two are added.
    for (size_t i = 0; i < tabs.size(); ++i) {
        ListRow& row = i < _list->rows().size() ? *_list->rows()[i] : _list->add_row("");
        row.set_text(0, tabs[i].name);
        // The row carries the index of its tab, which the handler of the list hands to _select().
        row.value = static_cast<int64_t>(i);
    }
    _list->select(_list->rows()[_sel].get());
    const OverviewTab& tab = _edited();
    if (!_name->editing()) _name->set_text(tab.name); // or a blank between two words could never be typed
    // Set quietly because the handler of a box doesn't check _filling and would write to the tab.
    for (size_t i = 0; i < _boxes.size(); ++i) _boxes[i]->set_on_quietly(tab.ok(static_cast<OverviewKind>(i)));
    if (_range->value() != tab.range_km) _range->set_value(tab.range_km); // what is typed there stays selected
    _order->select(static_cast<int>(tab.order));
    _filling = false;
}

// ---- changes of the tabs

OverviewTab& OverviewEditor::_edited() { return _filters.tabs[_sel]; }

void OverviewEditor::_select(int tab) {
    _sel = tab;
    refresh();
}

void OverviewEditor::_add_tab() {
    std::vector<OverviewTab>& tabs = _filters.tabs;
    if (tabs.size() >= OverviewTab::MAX_TABS) return game.msg(strf("At most %d overview tabs", OverviewTab::MAX_TABS));
    // Named by the new count: with three tabs there already, this one is "Tab 4".
    tabs.push_back({.name = strf("Tab %d", tabs.size() + 1)});
    _filters.apply();
    _select(static_cast<int>(tabs.size()) - 1);
    // With the whole name selected, the player can type a new one over it at once.
    _name->grab_focus();
    _name->select_all();
}

void OverviewEditor::_delete_tab() {
    if (_filters.tabs.size() <= 1) return game.msg("The overview needs at least one tab");
    // _sel stays as it is and so stands for the tab that moved up into the gap. After the last tab
    // was deleted, refresh() moves it back by one.
    _filters.remove_tab(_sel);
    refresh();
}

void OverviewEditor::_move_tab(int by) {
    const int to = _sel + by;
    if (to < 0 || to >= static_cast<int>(_filters.tabs.size())) return;
    _filters.swap_tabs(_sel, to);
    // The selection goes along with the moved tab, so pressing again moves the same one further.
    // At either end nothing happens.
    _select(to);
}

// Takes two presses: the first only arms the button and changes its text, and a second one while
// it is armed resets the tabs. After CONFIRM_WITHIN seconds the timer disarms it.
void OverviewEditor::_reset_tabs() {
    const auto arm = [this](bool on) {
        _reset_armed = on;
        _reset->set_text(on ? Controls::instance->worded("Click again to reset") : std::string(RESET));
    };
    if (!_reset_armed) {
        arm(true);
        return after(CONFIRM_WITHIN, [arm] { arm(false); });
    }
    arm(false);
    _filters.reset();
    // The old index may mean nothing among the default tabs, so editing starts again at the first.
    _select(0);
}

} // namespace kt
