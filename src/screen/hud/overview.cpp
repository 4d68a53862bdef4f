/*
 * Lists the objects around the player in filtered tabs and turns clicks on rows into ship orders
 * or menus. `ready` builds the tabs, list and hint and connects them, so it must run before
 * `refresh`. Each `refresh` collects what the current tab lets through, sorts and cuts it, then
 * writes it into the rows that already exist. Tabs and rows are also selected by the code itself;
 * `_refreshing` is set meanwhile, so that the handlers don't take this for a choice of the player.
 */
#include "screen/hud/overview.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/tab_bar.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/raids/raids.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/core/overview_filters.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/object_menus.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/overview_editor.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

static constexpr double SMALL_TEXT = 11;

Overview::Overview(Hud& hud) : _hud(hud), _filters(*hud.overview_filters) {
    // Hangs on the right edge over the full height: 380 wide, 10 from the side, with 172 left free
    // above and 165 below.
    set_anchors(1, 0, 1, 1);
    set_offsets(-390, 172, -10, -165);
}

static SpaceObject* object_of(const ListRow& row) { return row.object ? row.object->as<SpaceObject>() : nullptr; }

// A pad selects without entering the list, where the shoulders turn the tabs.
static std::string how_to_use(bool has_focus) {
    const Controls& controls = *Controls::instance;
    if (!Gamepad::active) return controls.worded("Double-click: approach/warp · Right-click: menu");
    std::vector<std::string> uses{has_focus ? controls.button_use({"gp_confirm"}, "approach/warp")
                                            : controls.button_use({"gp_prev", "gp_next"}, "select"),
                                  controls.button_use({"gp_context"}, "menu")};
    // A use may come back as an empty text; it is dropped, or a stray dot would be left between
    // the others.
    std::erase(uses, "");
    return joined(uses, " · ");
}

void Overview::ready() {
    auto& all = add<Column>();
    auto& head = all.add<Row>();
    add_label(head, "OVERVIEW", SMALL_TEXT, C_ACCENT).expand = true;
    auto& filters = add_button(head, "⚙", [this] { _hud.window<OverviewEditor>().toggle(); });
    filters.set_font_size(SMALL_TEXT);
    filters.set_tooltip("Overview filters: edit, add or remove tabs (or right-click a tab)");
    _tabs = &add_tab_bar(all);
    _tabs->changed.connect(this, [this](int tab) {
        // `_show_tabs` sets the current tab too, and that must not apply the filters again.
        if (_refreshing) return;
        _filters.current = tab;
        _filters.apply();
        // The rows of another tab are read from the top.
        _list->bar().set_value(0);
    });
    _tabs->pointer_input.connect(this, [this](InputEvent& event) {
        if (!event.is_press(MouseButton::RIGHT)) return;
        event.use();
        _hud.window<OverviewEditor>().edit(_tabs->tab_at(event.position));
    });

    // The HUD gets the same pointer, so the list can be reached from outside this panel.
    _list = _hud.overview_list = &all.add<ColumnList>(3);
    _list->expand = true;
    _list->focus_mode = FocusMode::NONE;
    _list->set_column(0, {.title = "Distance", .least = 64});
    _list->set_column(1, {.title = "Name", .expand = 3, .clips = true});
    _list->set_column(2, {.title = "Type", .expand = 2, .clips = true});
    _list->row_selected.connect(this, [this](ListRow& row) {
        // `refresh` selects a row each time, or none. Without this check that would replace or
        // clear the player's selected object.
        if (!_refreshing) _hud.game->ship_orders.select(object_of(row));
    });
    _list->row_activated.connect(this, [this](ListRow& row) { _on_activated(object_of(row)); });
    _list->row_pressed.connect(this, [this](ListRow& row, const Vec2& at, MouseButton button) {
        if (button == MouseButton::RIGHT) open_object_menu(_hud, object_of(row), _list->to_canvas(at));
    });
    _hint = &add_label(all, "", SMALL_TEXT, C_DIM);

    _hud.places->make_draggable(*this, "overview");
    // Tabs come before rows, so that both show the changed filters at once.
    _filters.changed.connect(this, [this] {
        _show_tabs();
        refresh();
    });
    // Fills the tabs for the first time, without waiting for a change of the filters.
    _show_tabs();
}

void Overview::_show_tabs() {
    const int count = static_cast<int>(_filters.tabs.size());
    _refreshing = true;
    // With too many tabs all are cleared and added anew; with too few only the missing ones are
    // added. From 5 to 3 clears 5 and adds 3, from 2 to 3 adds one. Titles are set for all of them
    // afterwards, which also covers renamed tabs.
    if (_tabs->tab_count() > count) _tabs->clear_tabs();
    while (_tabs->tab_count() < count) _tabs->add_tab("");
    for (int i = 0; i < count; ++i) _tabs->set_title(i, _filters.tabs[i].name);
    _tabs->set_current(_filters.current);
    _refreshing = false;
}

void Overview::_on_activated(SpaceObject* object) {
    SpaceGame& game = *_hud.game;
    // The row may outlast its object, or have none, and the player's ship may be gone.
    if (!ok(object) || !ok(game.player)) return;
    // Exactly at the least warp distance the ship still approaches.
    if (game.player->surface_distance_to(*object) > Ship::MIN_WARP)
        game.ship_orders.warp(object);
    else
        game.ship_orders.approach(object);
}

// ---- the rows

bool Overview::is_in_sight(const SpaceObject& object, double distance) {
    const bool is_small = object.kind == ObjectKind::ASTEROID || object.kind == ObjectKind::SHIP ||
                          object.kind == ObjectKind::DRONE || object.kind == ObjectKind::WRECK;
    return !is_small || distance <= StarSystem::GRID_RANGE;
}

void Overview::_find() {
    // Emptied before the checks, so that in a station or without a ship the list ends up empty.
    _found.clear();
    SpaceGame& game = *_hud.game;
    if (game.is_docked() || !ok(game.player)) return;
    const OverviewTab& tab = _filters.tab();
    for (SpaceObject* object : game.star_system.objects()) {
        if (object == game.player || !ok(object)) continue;
        const double distance = game.player->surface_distance_to(*object);
        // Sight is checked besides the tab's own range, so a tab with a longer range still can't
        // list small objects beyond the grid.
        if (!is_in_sight(*object, distance) || !tab.in_range(distance)) continue;
        if (tab.ok(overview_kind(*object, _hud.is_enemy(*object)))) _found.push_back({distance, object});
    }
    // Sorted before the cut, so what drops out is the end of the tab's order: of 100 found, the
    // first 80 stay.
    tab.sort(_found);
    if (_found.size() > MOST_ROWS) _found.resize(MOST_ROWS);
}

// The player's own side is green: "Drone (yours)" says it twice.
static std::string type_of(const SpaceObject& object) {
    const OverviewKind kind = overview_kind(object, false);
    const std::string type = object.type_label();
    const bool ours = kind == OverviewKind::FRIENDLY_SHIP || kind == OverviewKind::FRIENDLY_DRONE;
    // Cuts from the first " (" on: "Drone (yours)" becomes "Drone". A label without one stays
    // whole, as `substr` then runs to the end.
    return ours ? type.substr(0, type.find(" (")) : type;
}

void Overview::_show(ListRow& row, const OverviewEntry& entry, const SpaceObject* next_gate) {
    const SpaceObject& object = *entry.object;
    // Needs no check: `_find` leaves no entries without a living player ship, and only its entries
    // are shown.
    const Ship& player = *_hud.game->player;
    // "[T*] " marks the active target and "[T] " the other locked ones; an active target that
    // isn't locked gets no mark.
    const std::string_view mark = !player.is_locked(&object) ? "" : player.active_target == &object ? "[T*] " : "[T] ";
    row.object = entry.object;
    row.set_text(0, GameData::fmt_dist(entry.distance));
    row.set_text(1, std::string(mark) + object.display_name);
    row.set_text(2, type_of(object));
    row.set_color(&object == next_gate ? ROUTE : _hud.obj_color(object));
}

void Overview::refresh() {
    _find();
    const SpaceGame& game = *_hud.game;
    const bool warping = ok(game.player) && game.player->is_warping();
    // The exchange stores the new state and gives the old one, so this holds for a single refresh,
    // the first after a warp has ended.
    const bool arrived = std::exchange(_warping, warping) && !warping;
    std::string where = game.is_docked() ? "" : game.pilot.system + game.raids->active;
    // Another system, a raid or a station scrolls the list to the top in any order. The end of a
    // warp does so only when sorted by distance, since elsewhere the nearest objects needn't stand
    // first.
    if (where != _where || (arrived && _filters.tab().order == OverviewSort::DISTANCE)) {
        _where = std::move(where);
        _list->bar().set_value(0); // what is near there comes first
    }
    _refreshing = true;
    // A reference to the list's own rows, not a copy: its size falls with each removal, which ends
    // the loop, and grows with each row added further down.
    const auto& rows = _list->rows();
    while (rows.size() > _found.size()) rows.back()->remove();
    const SpaceObject* next_gate = _found.empty() ? nullptr : _hud.game->travel.next_gate();
    ListRow* selected = nullptr;
    for (size_t i = 0; i < _found.size(); ++i) {
        ListRow& row = i < rows.size() ? *rows[i] : _list->add_row();
        _show(row, _found[i], next_gate);
        if (_found[i].object == _hud.game->ship_orders.selected) selected = &row;
    }
    // Null if the selected object isn't listed: the list then marks no row, while the ship's
    // selection stays, as `_refreshing` is still set.
    _list->select(selected);
    _refreshing = false;
    // The order of the cases matters: a docked player is told to undock before a missing ship
    // blanks the line, and the tab is blamed only when neither applies.
    _hint->set_text(!_found.empty()          ? how_to_use(_list->has_focus())
                    : _hud.game->is_docked() ? "Undock to see what is in space"
                    : !ok(_hud.game->player) ? ""
                                             : "Nothing here for this tab · ⚙ changes what it lists");
}

} // namespace kt
