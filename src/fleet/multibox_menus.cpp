/*
 * Opens the fleet's windows and fills the menus of its pilots. pilot_menu() begins a menu of its
 * own, while context_items() adds to one that is already open; both get the shared entries from
 * _pilot_items(). The entries keep a pilot's id and not its record, and look things up again when
 * chosen.
 */
#include "core/game.h"
#include "engine/base/text.h"
#include "engine/ui/control.h"
#include "fleet/add_pilot_window.h"
#include "fleet/alt_record.h"
#include "fleet/alt_ship.h"
#include "fleet/fleet_window.h"
#include "fleet/multibox.h"
#include "hud/hud.h"
#include "input/controls.h"
#include "windows/info_window.h"

// The windows of the fleet, and the menus of its pilots.
namespace kt {

void Multibox::open() { _window->open(); }

void Multibox::toggle() {
    if (win->visible())
        win->hide();
    else
        open();
}

void Multibox::open_add() {
    if (!game.refused(join_refusal())) _add_window->open();
}

void Multibox::ask_retire(int id) {
    // Set before the window opens, so that the refresh in open() can already take it into account.
    _retiring = id;
    open();
}

// A choice of orders, the one that holds now marked.
template <class E, class Choose>
static void add_choices(Hud& hud, std::string_view title, const ByEnum<E, OrderText>& texts, E now, Choose choose) {
    PopupMenu& menu = hud._menu_sub(strf("%s: %s", title, texts[now].label));
    for (size_t i = 0; i < count_of<E>(); ++i) {
        // With the second of three orders in force, that one gets the dot and false as its last
        // argument, the others four spaces and true. The choice is copied, as the loop is over
        // when an entry is picked.
        const E choice = static_cast<E>(i);
        hud._menu_sub_item(
            menu, strf("%s%s", choice == now ? "● " : "    ", texts[choice].label),
            [choose, choice] { choose(choice); }, choice != now);
    }
}

void Multibox::_pilot_items(int id) {
    Hud& hud = *game.hud;
    // Null for the flown pilot, who has no record here: the switch and undock entries then drop
    // out, and the orders come from active_mode and active_focus.
    const AltRecord* pilot = find(id);
    if (pilot) {
        const std::string key = Controls::instance->has_keys() ? strf("  (Ctrl+%d)", number_of(id)) : "";
        hud._menu_item(strf("Switch to %s%s", pilot_name(*pilot), key), [this, id] { switch_to(id); });
        if (pilot->docked && pilot->system == game.current_system)
            hud._menu_item("Undock from " + pilot->station, [this, id] { undock(id); });
    }
    add_choices(hud, pilot ? "Order" : "When not flown", MODES, pilot ? pilot->mode : active_mode,
                [this, id](FleetMode mode) { set_mode(id, mode); });
    add_choices(hud, "Assist focus", FOCUS, pilot ? pilot->focus : active_focus,
                [this, id](FleetFocus focus) { set_focus(id, focus); });
    if (!any_live()) return;
    PopupMenu& all = hud._menu_sub("Order all in space here");
    for (size_t i = 0; i < count_of<FleetMode>(); ++i) {
        const auto mode = static_cast<FleetMode>(i);
        hud._menu_sub_item(all, MODES[mode].label, [this, mode] { order_all(mode); });
    }
}

void Multibox::pilot_menu(int id) {
    const AltRecord* pilot = find(id);
    // An id that is neither on record nor the flown pilot's opens no menu at all.
    if (!pilot && id != active_id) return;
    Hud& hud = *game.hud;
    hud._menu_begin(name_of(id));
    _pilot_items(id);
    hud._menu_sep();
    hud._menu_item("Export pilot file", [this, id] { export_pilot(id); });
    // Only a docked pilot other than the flown one can be retired.
    if (pilot && pilot->docked) hud._menu_item("Retire pilot...", [this, id] { ask_retire(id); });
    // The ship's entry appears only if that ship is still found. Capturing hud by reference is
    // fine here, as it refers to the game's own Hud and not to a local object.
    if (const int ship = pilot ? pilot->ship : game.active_ship; game.find_ship(ship))
        hud._menu_info([&hud, ship] { hud.info_panel().show_owned_ship(ship); });
    hud._menu_popup();
}

void Multibox::context_items(SpaceObject& object) {
    const auto* ship = object.as<AltShip>();
    // Another pilot's ship gets that pilot's entries and the window entry; the flown ship gets the
    // window entry alone, and only if there are other pilots. Anything else adds nothing.
    if (ship && find(ship->pilot_id))
        _pilot_items(ship->pilot_id);
    else if (&object != game.player || alts.empty())
        return;
    game.hud->_menu_item("Open Fleet window (F9)", [this] { open(); });
    game.hud->_menu_sep();
}

} // namespace kt
