/*
 * Adds the flight to menus and to the info page of a hull. wing_menu builds and shows a menu of
 * its own for one slot, while ship_menu_items and context_items only add to one that is already
 * begun. What can be chosen is settled as the menu is built, but the commands run later, so the
 * items capture slots and Refs and look up the rest when they are picked. info_section works from
 * a hull and, if there is one, a ship, and is the only part that also describes carriers other
 * than the active one.
 */
#include "engine/base/text.h"
#include "game/core/game.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/fleet/wingman.h"
#include "screen/hud/hud.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/info_page.h"

// What the flight adds to menus and to the pages of hulls.
namespace kt {

void Flights::wing_menu(int slot) {
    if (!entry(slot)) return;
    Hud& hud = *game.hud;
    const Ref<Wingman> wing = wing_of(slot);
    hud._menu_begin(strf("Flight %d: %s", slot + 1, entry_label(*entry(slot))));
    if (wing) {
        // Picked once, as the menu opens: choosing another target afterwards doesn't change whom
        // this item attacks.
        const Ref<SpaceObject> target = game.drones->_order_target();
        const Ship* enemy = game.drones->enemy(target);
        // The last argument tells whether the item can be used, so without an enemy the attack is
        // listed but not available.
        hud._menu_item(
            strf("Attack %s", enemy ? enemy->display_name : "target"), [this, target, wing] { engage(target, {wing}); },
            enemy);
        hud._menu_item("Guard me (orbit)", [this, wing] { idle({wing}); });
        hud._menu_item("Return to flight deck", [this, wing] { recall({wing}); });
    } else {
        hud._menu_item(
            "Launch", [this, slot] { launch(slot); }, !game.docked);
    }
    if (game.docked) {
        hud._menu_item("Fit this frigate", [this, slot] { open_fitting(slot); });
        hud._menu_item("Unload to ship hangar", [this, slot] { unload_frigate(slot); });
    }
    // Decided on the click: a wing that is still there shows its live page, otherwise the slot's
    // record is shown, and a slot emptied meanwhile shows nothing.
    hud._menu_info([this, slot, wing] {
        if (ok(wing))
            game.hud->info_page().show_object(*wing);
        else if (const FlightEntry* frigate = entry(slot))
            game.hud->info_page().show_hull(frigate->type, frigate);
    });
    hud._menu_popup();
}

void Flights::ship_menu_items() {
    if (slots() == 0) return;
    Hud& hud = *game.hud;
    const int out = static_cast<int>(live().size());
    hud._menu_sep();
    // Frigates keep their slots while they are out, so the two counts can be compared: with 3
    // stored and 1 out there is something to launch, with 3 out there isn't.
    hud._menu_item(
        "Launch flight {@drones_launch}", [this] { launch_all(); }, stored_count() > out);
    hud._menu_item(
        "Recall flight {@drones_recall}", [this] { recall(); }, out > 0);
}

void Flights::context_items(SpaceObject& object) {
    if (live().empty() || !game.drones->enemy(&object)) return;
    game.hud->_menu_sep();
    // Holds a Ref and not the parameter itself, since the item may be picked long after this call
    // has returned.
    game.hud->_menu_item("Flight: attack {@drones_order}",
                         [this, target = Ref<SpaceObject>(object)] { engage(target); });
}

void Flights::open_fitting(int slot) {
    auto& fitting = game.hud->window<FittingWindow>();
    fitting.edit_flight(slot);
    fitting.open();
}

// ---- the page of a hull

static std::string wing_bonuses(HullRef hull) {
    // Bonuses of 0 are left out. With none left the text is empty, and info_section then skips the
    // row.
    std::vector<std::string> parts;
    for (const Bonus key : {Bonus::WING_DAMAGE, Bonus::WING_HP, Bonus::WING_SPEED})
        if (const double percent = GameData::hull_pct(hull, key); percent != 0)
            parts.push_back(strf("+%d%% %s", std::round(percent), GameData::HULL_BONUS_LABELS[key]));
    return joined(parts, ", ");
}

static std::string contents(const FlightEntry& frigate, bool out) {
    std::vector<std::string> modules;
    for (const std::string& id : frigate.fitting)
        if (!id.empty()) modules.push_back(GameData::item_name(id));
    std::string text = modules.empty() ? "nothing fitted" : joined(modules, ", ");
    // A share without a value counts as 100%. With armor at 0.5 and no value for the hull, the
    // text gets "(armor 50%, hull 100%)"; with neither set, damage isn't mentioned.
    const auto percent = [](std::optional<double> share) { return std::round(100 * share.value_or(1)); };
    if (frigate.armor || frigate.hull)
        text += strf("  (armor %d%%, hull %d%%)", percent(frigate.armor), percent(frigate.hull));
    return out ? text + "  [in space]" : text;
}

// `ship` may be null, for a hull that is only being looked at: the page then has the general rows
// and no slots.
void Flights::info_section(InfoPage& page, HullRef hull, const ShipInstance* ship) const {
    const int slots = GameData::flight_slots(hull);
    if (slots == 0) return;
    page.section("Flight hangar");
    page.table(2);
    page.row("Frigate slots", std::to_string(slots));
    page.row("Takes", "Any frigate hull you own (Frigates category)");
    page.row("Flight control range", GameData::fmt_dist(GameData::flight_range(hull)));
    if (const std::string bonuses = wing_bonuses(hull); !bonuses.empty()) page.row("Wing bonuses", bonuses);
    const int stored = ship ? static_cast<int>(ship->flight.size()) : 0;
    // The list can be shorter than the slot count, as it is grown elsewhere, or longer. With 3
    // slots and 1 record, slots 2 and 3 are shown as empty, and the test against `stored` keeps
    // them from being read.
    for (int slot = 0; ship && slot < std::max(slots, stored); ++slot) {
        if (slot >= stored || !ship->flight[slot].uid) {
            page.row(strf("Slot %d", slot + 1), colored("empty", PageColor::DIM));
            continue;
        }
        const FlightEntry& frigate = ship->flight[slot];
        // wing_of knows only the slots of the active ship. Without the uid test, slot 2 of a
        // parked carrier would read as in space whenever slot 2 of the flown one is out.
        page.row(strf("Slot %d: %s", slot + 1, entry_label(frigate)),
                 contents(frigate, ship->uid == game.active_ship && wing_of(slot)));
    }
}

} // namespace kt
