/*
 * Keeps track of which hull the fitting window works on and fills the bar of flight slots that
 * chooses it. _flight_edit holds the number of a flight slot, or -1 for the flown ship; the rest
 * of the window reaches the hull through bench() and editing_flight(). Choosing a hull goes
 * through edit_flight(), which renews the window, and the bar is built afresh from the flights.
 * The menus keep slot numbers and uids and look the frigate up again once a line is chosen.
 */
#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/flow.h"
#include "game/core/figures.h"
#include "game/fitting/slots.h"
#include "game/fitting/workbench.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/ships.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/autofit_dialog.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/info_page.h"

// Which hull is edited, and the bar on which the frigates of a supercarrier are chosen.
namespace kt {

// ---- the edited hull

bool FittingWindow::editing_flight() const { return game.flights->entry(_flight_edit); }

// Takes the slot unchecked: a number without a frigate counts as the flown ship in
// editing_flight(), and refresh() sets it back to -1.
void FittingWindow::edit_flight(int slot) {
    _flight_edit = slot;
    renew();
}

// Made anew on each call, so a menu line that calls it works on the hull that is edited when the
// line is chosen.
Workbench FittingWindow::bench() const {
    return editing_flight() ? game.flights->workbench(_flight_edit) : Workbench(game);
}

std::string FittingWindow::cur_label() const {
    if (const ShipRecord* frigate = game.flights->entry(_flight_edit)) return Flights::entry_label(*frigate);
    return Ships::label(game.flown());
}

void FittingWindow::autofit_open() {
    // Created on the first call, then kept and opened again.
    if (!_autofit) _autofit = &add<AutofitDialog>(*this, hud);
    _autofit->open();
}

// ---- the bar

static std::string damage_text(const ShipRecord& frigate) {
    if (!frigate.armor && !frigate.hull) return "";
    // A part without a record counts as whole: armor 0.456 with no hull value gives "armor 46%,
    // hull 100%".
    const auto percent = [](const std::optional<double>& left) { return std::round(100 * left.value_or(1)); };
    return strf("\nDamaged: armor %d%%, hull %d%%", percent(frigate.armor), percent(frigate.hull));
}

void FittingWindow::_fill_flight_bar() {
    Flights& flights = *game.flights;
    _flight_bar->remove_children();
    _flight_bar->set_visible(flights.slots() > 0);
    if (flights.slots() <= 0) return;
    const auto choice = [&](std::string_view text, int slot, std::string_view tooltip) -> Button& {
        Button& button = add_button(*_flight_bar, text, [this, slot] { edit_flight(slot); });
        button.set_toggles(true);
        // Lit by comparing slots, with -1 for the supercarrier itself. refresh() has put a stale
        // _flight_edit back to -1 before this runs, or no button would be lit.
        button.set_on_quietly(_flight_edit == slot);
        button.set_tooltip(std::string(tooltip));
        return button;
    };
    choice(GameData::item_name(game.flown().type), -1, "Fit the supercarrier itself");
    for (int slot = 0; slot < flights.slots(); ++slot) {
        const ShipRecord* frigate = flights.entry(slot);
        Button* button;
        if (frigate) {
            const std::string label = Flights::entry_label(*frigate);
            button = &choice(strf("%d: %s", slot + 1, label), slot,
                             strf("%s (%s)%s\nClick to fit it on the ring · right-click to swap or unload", label,
                                  GameData::SHIPS[frigate->type].cls, damage_text(*frigate)));
        } else {
            // An empty slot has nothing to edit, so its button opens the load menu and isn't a
            // toggle like the others.
            button = &add_button(*_flight_bar, strf("%d: empty", slot + 1), [this, slot] { _load_menu(slot); });
            button->set_look(ColorItem::TEXT, C_DIM);
            button->set_tooltip("Empty flight slot. Click to load a frigate from your ship hangar.");
        }
        on_right_click(*button, [this, slot] { _slot_flight_menu(slot); });
    }
    // The lambda's reference is bound to the Flights object, not to the local name, so it holds
    // after this function has returned.
    if (const long long cost = flights.repair_cost(); cost > 0 && game.is_docked())
        add_costly_button(*_flight_bar, strf("Repair flight (%s)", credits(cost)),
                          [&flights] { flights.repair_all(); });
}

// ---- its menus

void FittingWindow::_load_menu(int slot) {
    hud.menu->begin(strf("Flight slot %d", slot + 1));
    const std::vector<OwnedShip*> frigates = game.flights->candidates();
    for (const OwnedShip* ship : frigates)
        hud.menu->add_item(
            strf("Load %s  (%s fitted)", Ships::label(*ship), counted(fitted_count(ship->fitting), "module")),
            [this, slot, uid = ship->uid] {
                // Load first: until the slot has a frigate, editing_flight() is false for it and a
                // refresh would fall back to the flown ship.
                game.flights->load_frigate(slot, uid);
                edit_flight(slot);
            });
    if (frigates.empty()) hud.menu->add_item("No frigates in your ship hangar. Buy one in the Shipyard.", {}, false);
    hud.menu->popup();
}

void FittingWindow::_slot_flight_menu(int slot) {
    const ShipRecord* frigate = game.flights->entry(slot);
    // Right-click is wired to empty slots too; they get the load menu.
    if (!frigate) return _load_menu(slot);
    hud.menu->begin(strf("Flight slot %d: %s", slot + 1, Flights::entry_label(*frigate)));
    hud.menu->add_item("Fit this frigate", [this, slot] { edit_flight(slot); });
    hud.menu->add_item("Unload to ship hangar", [this, slot] { game.flights->unload_frigate(slot); });
    // _flight_edit names a slot, not a frigate: if this slot is being edited, the window stays on
    // it after the swap.
    for (const OwnedShip* ship : game.flights->candidates())
        hud.menu->add_item(strf("Swap for %s", Ships::label(*ship)),
                           [this, slot, uid = ship->uid] { game.flights->load_frigate(slot, uid); });
    // Looked up again when chosen, as the record seen while the menu was built may have left the
    // slot.
    hud.menu->add_info([this, slot] {
        if (const ShipRecord* entry = game.flights->entry(slot)) hud.info_page().show_hull(entry->type, entry);
    });
    hud.menu->popup();
}

} // namespace kt
