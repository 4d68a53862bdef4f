/*
 * Builds the card of one pilot in the fleet and keeps its changing texts up to date. The
 * constructor lays out portrait, title, status lines and orders, and remembers the widgets that
 * refresh() later writes to. Presses go by the pilot's id to Fleet or to the window, and refresh()
 * reads the result back from the Pilot. Name, frame and the buttons of the title are settled on
 * construction, so a change in who is flown, docked or about to retire shows only in a newly built
 * row.
 */
#include "screen/windows/pilot_row.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_orders.h"
#include "game/fleet/fleet_ship.h"
#include "game/fleet/pilot_files.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/pilot_menus.h"
#include "screen/windows/fleet_window.h"

namespace kt {

PilotRow::PilotRow(FleetWindow& window, Hud& hud, int id)
    : Panel(id == hud.game->pilot.id ? framed({0.1, 0.12, 0.13, 0.95}, C_GOLD.with_alpha(0.8))
                                     : framed({0.05, 0.07, 0.09, 0.9}, {0.35, 0.6, 0.7, 0.25})),
      _game(*hud.game), _id(id), _flown(id == hud.game->pilot.id) {
    name = strf("pilot %d", id);
    auto& line = add<Row>(10);
    line.add<Portrait>(_game.fleet->pilot(id).who.look, 64).align = Align::CENTER;
    auto& lines = line.add<Column>(3);
    lines.expand = true;
    _add_title(lines.add<Row>(4), window);
    _where = &add_label(lines, "", 12);
    _where->set_overflow(Overflow::ELLIPSIS);
    _hold = &add_label(lines, "", 12, C_DIM);
    _add_orders(lines.add<Row>(4));
    on_card_click(*this, [&hud, id] { open_pilot_menu(hud, id); });
    // Has to come last, as it writes to the labels, mode buttons and focus list made above.
    refresh();
}

// The name, and what can be done with the pilot.
void PilotRow::_add_title(Row& line, FleetWindow& window) {
    Fleet& fleet = *_game.fleet;
    const Pilot& pilot = fleet.pilot(_id);
    const std::string name = fleet.name_of(_id);
    Label& title = add_label(line, strf("%d.  %s%s", fleet.number_of(_id), name, _flown ? "   ·   YOU" : ""), 15,
                             _flown ? C_GOLD : Color(1, 1, 1));
    title.expand = true;
    title.set_overflow(Overflow::ELLIPSIS);

    // Makes a button that calls a method of its owner with this pilot's id. The owner may be the
    // fleet or the window. It is held by reference and must outlive the button.
    const auto button = [&](std::string_view text, const std::string& tip, auto& owner, auto press) -> Button& {
        Button& made = add_button(line, text, [&owner, press, id = _id] { (owner.*press)(id); });
        made.set_font_size(12);
        made.set_tooltip(tip);
        return made;
    };
    if (!_flown) {
        button("Switch", strf("Take control of %s ({@pilot_%d})", name, fleet.number_of(_id)), fleet,
               &Fleet::switch_to);
        // Undocking is offered only for a pilot docked in the same system as the one being flown.
        if (pilot.docked && pilot.system == _game.pilot.system)
            button("Undock", strf("Send %s out of %s", name, pilot.station), fleet, &Fleet::undock);
    }
    button("Export",
           strf("Save this pilot and their ship's fitting to a pilot file in %s", PilotFiles::folder().string()), fleet,
           &Fleet::export_pilot);
    // Only a docked pilot who isn't flown can be retired.
    if (_flown || !pilot.docked) return;
    // Retiring takes two steps. "Retire" only asks the window, and once retiring() names this
    // pilot, a row built then has "Confirm" in its place, which calls Fleet::retire().
    if (window.retiring() == _id)
        button("Confirm", strf("%s leaves your fleet", name), fleet, &Fleet::retire).costs = true;
    else
        button("Retire",
               "Remove this pilot. Their ship stays in your ship hangar, their cargo goes to the item hangar.", window,
               &FleetWindow::ask_retire)
            .costs = true;
}

void PilotRow::_add_orders(Row& line) {
    add_label(line, _flown ? "When not flown:" : "Order:", 12, C_DIM);
    // One button for each mode, in the order of the enum: refresh() compares the position in
    // _modes with the pilot's mode.
    for (size_t i = 0; i < count_of<FleetMode>(); ++i) {
        const auto mode = static_cast<FleetMode>(i);
        Button& button = add_button(line, MODES[mode].label, [this, mode] { _game.fleet->set_mode(_id, mode); });
        button.set_toggles(true);
        button.set_font_size(12);
        button.set_tooltip(std::string(MODES[mode].tip));
        _modes.push_back(&button);
    }
    Label& label = add_label(line, "Assist focus:", 12, C_DIM);
    label.expand = true;
    label.set_text_align(Align::END);
    _focus =
        &add_choice(line, {}, [this](int choice) { _game.fleet->set_focus(_id, static_cast<FleetFocus>(choice)); });
    _focus->set_font_size(12);
    // The entries must follow the order of FleetFocus, because the handler casts the chosen
    // position to it and refresh() selects by the same number.
    for (const OrderText& focus : FOCUS) _focus->add_entry(std::string(focus.label), std::string(focus.tip));
}

// ---- what changes

std::string PilotRow::_place(const Pilot& pilot) const {
    if (pilot.docked) return strf("Docked at %s (%s)", pilot.station, pilot.system);
    const FleetShip* ship = _game.fleet->ship_of(_id);
    // Without a ship in the fleet there is no distance to tell, so the system has to do.
    if (!ship) return "In space, " + pilot.system;
    // Stays "here" when the ship isn't in warp and there is no distance to give, as while the
    // player is docked.
    std::string place = "here";
    if (ship->is_warping())
        place = "in warp";
    else if (!_game.is_docked() && ok(_game.player))
        place = GameData::fmt_dist(ship->surface_distance_to(*_game.player)) + " from you";
    return strf("In space, %s · %s", pilot.system, place);
}

std::string PilotRow::_condition(const Pilot& pilot) const {
    const FleetShip* ship = _game.fleet->ship_of(_id);
    // The ship in space has the live values. Without one, those kept with the pilot count, and if
    // there are none either, the text is empty.
    const auto left = ship ? ShipShares::of(*ship) : pilot.condition;
    // The shares are fractions: a shield of 0.5 reads "S 50%".
    return left ? strf("  S %.0f%%  A %.0f%%  H %.0f%%", 100 * left->shield, 100 * left->armor, 100 * left->hull) : "";
}

void PilotRow::refresh() {
    const Fleet& fleet = *_game.fleet;
    const Pilot& pilot = fleet.pilot(_id);
    // The fleet can answer with a pilot other than the one asked for, whose data must not appear
    // in this row.
    if (pilot.id != _id) return; // its row goes at once
    _where->set_text(strf("%s  ·  %s%s", Ships::label(fleet.ship(pilot)), _place(pilot), _condition(pilot)));
    // Rounds to whole m3 first, so 1234.6 is shown as 1235.
    const auto m3 = [](double volume) { return thousands(to_int64(std::round(volume))); };
    _hold->set_text(strf("Cargo %s / %s m3", m3(fleet.cargo_used(pilot)), m3(fleet.cargo_cap(pilot))));

    const auto mode = static_cast<size_t>(pilot.mode);
    // Turns on the button of the current mode and all others off, quietly, so that showing an
    // order doesn't give it again.
    for (size_t i = 0; i < _modes.size(); ++i) _modes[i]->set_on_quietly(i == mode);
    // Selects only on a difference, which leaves the list alone in the frequent refreshes where
    // nothing changed.
    if (const int focus = static_cast<int>(pilot.focus); _focus->selected() != focus) _focus->select(focus);
    _focus->set_tooltip(std::string(FOCUS[pilot.focus].tip));
}

} // namespace kt
