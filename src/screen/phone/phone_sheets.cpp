/*
 * Builds the sheets from one table and runs what their buttons stand for. ready() makes a column
 * for each tab and fills it with the rows of BUTTONS that carry the tab's id; toggle() then only
 * switches which column is visible. A tap runs the row's own function, or else asks refusal_of()
 * and hands the action to the code behind the keys, so that a button and its key do the same.
 * _open, a pointer into TABS, is the state that the shell reads to light the tab on the bar.
 */
#include "screen/phone/phone_sheets.h"

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/core/widgets.h"
#include "screen/core/window_bar.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/keys/key_actions.h"
#include "screen/phone/phone_device.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_look.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_shell.h"
#include "screen/phone/phone_windows.h"
#include "screen/window_list.h"
#include "screen/windows/combat_log_window.h"

namespace kt {

namespace {

// It does what the key of `action` does, or has a way of its own.
struct SheetButton {
    // `sheet` is the id of a tab. A row with `run` has an empty action, and no refusal is asked
    // for it.
    std::string_view sheet, label, action;
    void (*run)(PhoneShell& shell) = nullptr;
};

// It says so: in a station the modules have no buttons that would show it.
void group_weapons(PhoneShell& shell) {
    SpaceGame& game = *shell.inner_game;
    WeaponGroups::group_by_type(game);
    game.msg(WeaponGroups::any_groups(game) ? "Weapons of the same kind share a button" : "No weapons fitted");
}

void ungroup_weapons(PhoneShell& shell) {
    // Marking the ship as done keeps PhoneModules from grouping the doubles again at its next
    // refresh, once no groups are left.
    shell.settings.grouped.insert(PhoneModules::ship_key(*shell.inner_game));
    shell.settings.save();
    WeaponGroups::clear(*shell.inner_game);
    shell.inner_game->msg("Each weapon has its own button");
}

// Three of the shell's steps of 0.05, so the rounding there keeps it whole: 1.5 becomes 1.65.
constexpr double UI_STEP = 0.15;

// Shared by the table and refresh(), which puts it back after "Loot".
constexpr std::string_view DOCK = "Dock / Jump"; // which also loots

// The order within a sheet is the order in its grid, three to a row. way_to() takes the first row
// with an action, so "stop" and "map", which stand twice, lead to the Fly sheet.
constexpr SheetButton BUTTONS[] = {
    {"fly", "Approach", "approach"},
    {"fly", "Orbit", "orbit"},
    {"fly", "Keep at range", "keep_range"},
    {"fly", "Warp to", "warp"},
    {"fly", DOCK, "action"},
    {"fly", "Stop", "stop"},
    {"fly", "Autopilot", "autopilot"},
    {"fly", "Star map", "map"},
    {"fly", "Undock", "undock"},
    {"combat", "Lock target", "lock"},
    {"combat", "Next target", "cycle_target"},
    {"combat", "Stop", "stop"},
    {"combat", "Drones attack", "drones_order"},
    {"combat", "Launch drones", "drones_launch"},
    {"combat", "Recall drones", "drones_recall"},
    {"combat", "Group weapons", "", group_weapons},
    {"combat", "Ungroup weapons", "", ungroup_weapons},
    {"windows", "Cargo", "cargo"},
    {"windows", "Star map", "map"},
    {"windows", "Ship tree", "ship_tree"},
    {"windows", "Wallet", "wallet"},
    {"windows", "Industry", "industry"},
    {"windows", "Drones", "drones_window"},
    {"windows", "Scanner", "scanner"},
    {"windows", "Fleet", "fleet"},
    {"windows", "All windows", "", [](PhoneShell& shell) { shell.hud()->window_bar->toggle_collapsed(); }},
    {"windows", "Tactical", "tactical"},
    {"windows", "DPS meter", "dps"},
    {"windows", "Combat log", "", [](PhoneShell& shell) { shell.hud()->window<CombatLogWindow>().toggle(); }},
    {"windows", "Close windows", "", [](PhoneShell& shell) { shell.windows->close_all(); }},
    {"more", "Zoom in", "", [](PhoneShell& shell) { shell.inner_game->camera_rig->zoom(0.8); }},
    {"more", "Zoom out", "", [](PhoneShell& shell) { shell.inner_game->camera_rig->zoom(1.25); }},
    {"more", "Keyboard", "", [](PhoneShell&) { PhoneDevice::current().toggle_keyboard(); }},
    {"more", "Bigger UI", "", [](PhoneShell& shell) { shell.set_ui_scale(shell.settings.scale + UI_STEP); }},
    {"more", "Smaller UI", "", [](PhoneShell& shell) { shell.set_ui_scale(shell.settings.scale - UI_STEP); }},
    {"more", "Help", "help"},
    {"more", "Characters", "", [](PhoneShell& shell) { open_character_select(*shell.hud()); }},
    {"more", "Quit", "", [](PhoneShell&) { App::instance()->ask_to_close(); }},
};

constexpr struct {
    std::string_view key, label;
} HUD_PANELS[] = {
    {"info", "Pilot & wallet"}, {"selected", "Selected item"}, {"zoom", "Zoom buttons"}, {"local", "Local pilots"}};

// A key that can't do anything now may stay silent. Whoever taps a button learns why.
Refusal refusal_of(const SpaceGame& game, const SheetButton& button) {
    // Undocking has a check of its own, made before the one for orders to the ship.
    if (button.action == "undock") return game.travel.undock_refusal();
    // The autopilot, the star map and the buttons of the last two sheets aren't held back by the
    // check for orders.
    const bool anywhere = button.run || button.action == "autopilot" || button.action == "map";
    if (anywhere || (button.sheet != "fly" && button.sheet != "combat")) return {};
    if (const Refusal no = game.ship_orders.command_refusal()) return no;
    // Drones and flights both count: one live of either is enough for a recall.
    const bool none_out = game.drones->live().empty() && game.flights->live().empty();
    return button.action == "drones_recall" && none_out ? "No drones in space" : "";
}

constexpr int COLUMNS = 3;
constexpr double GAP = 6;

} // namespace

PhoneSheets::PhoneSheets(PhoneShell& shell) : _shell(shell) {
    FlatStyle style = phone_panel(PHONE_SHEET, 10);
    style.radius = {14, 14, 0, 0};
    set_style(style);
    hide();
}

void PhoneSheets::ready() {
    auto& all = add<Column>(8);
    auto& head = all.add<Row>();
    _title = &head.add<Label>("", 13, PHONE_HEADING);
    _title->expand = true;
    Button& close_button = phone_button(head, "Close", [this] { close(); }, {84, 34});
    close_button.expand = false;
    close_button.set_font_size(13);
    // _sheets[i] belongs to TABS[i]. The buttons for the HUD's panels go below those of the last,
    // "more".
    for (size_t i = 0; i < TABS.size(); ++i) {
        _sheets[i] = &all.add<Column>(8);
        _add_buttons(*_sheets[i], TABS[i].id);
    }
    _add_panel_buttons(*_sheets.back());
}

void PhoneSheets::_add_buttons(Column& sheet, std::string_view id) {
    auto& grid = sheet.add<Grid>(COLUMNS, GAP, GAP);
    for (const SheetButton& entry : BUTTONS) {
        if (entry.sheet != id) continue;
        // `entry` lies in the static table, so the reference outlives this loop. A sheet that
        // doesn't stay closes even when the action was refused.
        Button& button = phone_button(grid, entry.label, [this, &entry] {
            if (entry.run)
                entry.run(_shell);
            else if (!_shell.inner_game->refused(refusal_of(*_shell.inner_game, entry)))
                run_key_action(*_shell.hud(), entry.action);
            close_unless_staying();
        });
        // Kept because refresh() changes its text and greys it.
        if (entry.action == "action") _dock = &button;
        if (entry.label == "Keyboard" && !PhoneDevice::current().has_keyboard())
            set_refusal(button, "This device has no keyboard on its screen");
    }
}

void PhoneSheets::_add_panel_buttons(Column& sheet) {
    sheet.add<Label>("HUD PANELS  ·  lit = shown", 12, PHONE_HEADING);
    auto& grid = sheet.add<Grid>(COLUMNS, GAP, GAP);
    for (const auto& [key, label] : HUD_PANELS) {
        Button& button = phone_button(grid, label, [this, key = key] { _shell.toggle_panel(key); });
        button.set_toggles(true);
        button.set_look(ColorItem::TEXT_PRESSED, PHONE_ACTIVE);
        _panels[key] = &button;
    }
}

// "lock" gives "Combat > Lock target". An action that has no sheet button but stands in
// window_list() leads through "All windows" instead.
std::string PhoneSheets::way_to(std::string_view action) {
    const auto* button = std::ranges::find(BUTTONS, action, &SheetButton::action);
    if (button != std::end(BUTTONS))
        return strf("%s > %s", std::ranges::find(TABS, button->sheet, &Tab::id)->label, button->label);
    const auto windows = window_list();
    const auto window = std::ranges::find(windows, action, &WindowRow::action);
    return window == windows.end() ? "" : strf("Windows > All windows > %s", window->name);
}

// ---- opening and closing

void PhoneSheets::toggle(std::string_view id) {
    if (_open && _open->id == id) return close();
    View& game = _shell.box->inner();
    // An open menu of the game has to go first, or the shell's next update would close the new
    // sheet because of it.
    if (Control* menu = game.top_popup(); menu && menu->kind() == ControlKind::MENU) game.close_popup(*menu);
    // `id` must be that of a tab, since the entry found is read just below.
    _open = std::ranges::find(TABS, id, &Tab::id);
    for (size_t i = 0; i < TABS.size(); ++i) _sheets[i]->set_visible(&TABS[i] == _open);
    _title->set_text(to_upper(_open->label));
    // The visible column and the button texts are settled before fit(), which measures the sheet's
    // minimum height.
    refresh();
    show();
    fit();
    _shell.light_tab();
}

void PhoneSheets::close() {
    // Cleared first: light_tab() asks open() which tab to light.
    _open = nullptr;
    hide();
    _shell.light_tab();
}

void PhoneSheets::close_unless_staying() {
    // Fly and Windows close here; Combat and More stay, for several taps in a row.
    if (_open && !_open->stays_open) close();
}

void PhoneSheets::fit() { _shell.put_on_bar(*this); }

void PhoneSheets::refresh() {
    const SpaceGame& game = *_shell.inner_game;
    const SpaceObject* selected = game.ship_orders.selected;
    _dock->set_text(ok(selected) && selected->kind == ObjectKind::WRECK ? "Loot" : DOCK);
    // Grey only while docked. In space the reason comes from refusal_of() at the tap.
    set_refusal(*_dock, game.is_docked() ? game.ship_orders.command_refusal() : Refusal());
    for (const auto& [key, button] : _panels) button->set_on_quietly(!_shell.settings.hidden.contains(key));
}

} // namespace kt
