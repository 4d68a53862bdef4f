/*
 * Builds a popup menu afresh at each opening, with entries for windows, for the ship or the
 * station, and for options, and runs what is chosen. An entry's id is its index in _actions, so
 * menu and vector are emptied together and filled together through _add. The labels show states as
 * they were at opening, while the stored functions ask the game and the HUD again when they run.
 * open_windows can also be called directly and goes past the menu to the window bar.
 */
#include "screen/pad/pad_menu.h"

#include <algorithm>
#include <cmath>

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/travel.h"
#include "screen/core/places.h"
#include "screen/core/window_bar.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/pad/screen_fit.h"
#include "screen/station/station_interior.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/info_page.h"
#include "sim/ship.h"

namespace kt {

static SpaceGame& game() { return *Gamepad::game(); }
static Hud& hud() { return Gamepad::hud(); }

static const char* on_off(bool on) { return on ? "on" : "off"; }

// The table comes first and the category second: "undock" gives "{@gp_menu} Undock", while an
// action that is not in the table but has the category "Windows" gives "{@gp_menu} Windows". An
// unknown action has no definition and gives an empty text.
std::string PadMenu::way_to(std::string_view action) {
    static constexpr struct {
        std::string_view action, entry;
    } ENTRIES[] = {
        {"autopilot", "Autopilot"},
        {"undock", "Undock"},
        {"drones_launch", "Drones: launch all"},
        {"drones_order", "Drones: engage / mine"},
        {"drones_recall", "Drones: return all"},
        {"drones_window", "Windows"},
        {"fleet", "Windows"},
        {"controls", "Controls"},
    };
    const auto* known = std::ranges::find(ENTRIES, action, [](const auto& entry) { return entry.action; });
    if (known != std::end(ENTRIES)) return strf("{@gp_menu} %s", known->entry);
    const ActionDef* window = Controls::definition(action);
    return window && window->category == "Windows" ? "{@gp_menu} Windows" : "";
}

void PadMenu::open() {
    // The handler is connected where the menu is made, so one choice runs one action however often
    // the menu is opened.
    if (!_menu) {
        _menu = &hud().add<PopupMenu>();
        _menu->chosen.connect(this, [this](int id) {
            // This has to be a copy: open() clears _actions, which would destroy a function held
            // by reference in the middle of its own call.
            const auto run = _actions[static_cast<size_t>(id)]; // which may open this menu again
            run();
        });
    }
    // The ids start at 0 again, so entries left over in either of the two would run the wrong
    // action.
    _menu->clear_items();
    _actions.clear();
    _add_windows();
    _menu->add_separator("Ship");
    game().is_docked() ? _add_station() : _add_flight();
    _add_options();
    _menu->open_centered();
    _menu->focus_item();
}

void PadMenu::_add(std::string_view text, std::function<void()> run) {
    // The id is the size before push_back: with three actions stored the new entry gets id 3,
    // which is where its function lands. Swapping the two lines would shift every id by one.
    Controls::instance->menu_item(*_menu, text, static_cast<int>(_actions.size()));
    _actions.push_back(std::move(run));
}

void PadMenu::_add_windows() {
    _menu->add_separator("Windows");
    _add("{@gp_windows} Windows... (also cycles to them)", [this] { open_windows(); });
    if (!ok(game().ship_orders.selected)) return;
    _add(strf("Show info: %s", game().ship_orders.selected->display_name), [] {
        // The selection may have changed or gone while the menu was open, so it is checked again,
        // and the page shows what is selected now, not what the label named.
        if (ok(game().ship_orders.selected)) hud().info_page().show_object(*game().ship_orders.selected);
    });
}

void PadMenu::_add_station() {
    const StationInterior& interior = *hud().interior;
    if (interior.active) {
        _add("{@gp_back} Station window", [] { hud().interior->leave(); });
        _add(strf("{@gp_secondary} Camera: %s", interior.first_person ? "first person" : "third person"),
             [] { hud().interior->toggle_view(); });
    } else {
        _add("Walk the station", [] { hud().interior->enter(); });
    }
    if (game().ships.aboard)
        _add("Leave ship", [] { game().ships.leave(); });
    else
        _add("Board ship", [] { game().ships.board_flown(); });
    _add("Undock", [] { game().travel.undock(); });
}

void PadMenu::_add_flight() {
    _add(strf("Autopilot: %s", on_off(game().travel.autopilot)), [] { game().travel.toggle_autopilot(); });
    _add("Drones: launch all", [] { game().drones->launch_all(); });
    _add("Drones: engage / mine", [] { game().drones->smart_order(); });
    _add("Drones: return all", [] { game().drones->recall(); });
    if (game().flights->slots() > 0) {
        _add("Flight: launch", [] { game().flights->launch_all(); });
        // The enemy is looked up at the moment of choice, not when the menu is built.
        _add("Flight: attack target", [] { game().flights->engage(game().drones->enemy_meant()); });
        _add("Flight: guard me", [] { game().flights->idle(); });
        _add("Flight: recall", [] { game().flights->recall(); });
    }
    // What follows reads the player's ship, so without one the siege entries are left out.
    if (!ok(game().player)) return;
    const Ship& ship = *game().player;
    const ModuleState* running = ship.siege_module();
    if (running) {
        const char* end = running->stopping ? " - ending" : " - end after this cycle";
        // Rounded up, so 12.3 seconds read as 13 and a cycle with 0.2 seconds to go doesn't read
        // as 0.
        _add(strf("Siege mode: %ds left%s", std::ceil(ship.siege_left()), end),
             [] { game().ship_orders.toggle_siege(); });
    } else if (ship.has_module({ModuleKind::SIEGE})) {
        _add("Siege mode: enter {@siege}", [] { game().ship_orders.toggle_siege(); });
    }
}

void PadMenu::_add_options() {
    _menu->add_separator("Options");
    _add(strf("{@tactical} Tactical overlay: %s", on_off(hud().tactical->enabled)), [] { hud().tactical->toggle(); });
    _add(strf("{@dps} DPS meter: %s", on_off(hud().dps_meter->enabled)), [] { hud().dps_meter->toggle(); });
    _add(strf("{@gp_cursor} Virtual cursor: %s", on_off(_pad.cursor->is_on())),
         [this] { _pad.cursor->set_on(!_pad.cursor->is_on()); });
    // 1.15 * 100 comes out slightly below 115 in floating point; rounding keeps the label from
    // saying 114.
    _add(strf("Text size: %d%%", std::round(_pad.fit->text_scale() * 100)), [this] { _pad.fit->next_text_scale(); });
    _add("Reset window layout", [] { hud().places->reset(); });
    _add("Controls (rebind buttons)...", [] { hud().window<ControlsWindow>().open(); });
    _add("Quit", [] { App::instance()->ask_to_close(); });
}

void PadMenu::open_windows() {
    WindowBar& bar = *hud().window_bar;
    // The call is a toggle, so without the test it would fold up a bar that is already open.
    if (bar.collapsed) bar.toggle_collapsed();
    bar.refresh_soon();
    bar.tick(0);
    _pad.focus->enter_soon(*bar.panel, true);
}

} // namespace kt
