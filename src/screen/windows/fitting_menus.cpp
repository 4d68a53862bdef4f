/*
 * Builds the context menus and the slot tooltip of the fitting window from the edited hull's bench
 * and from the stores. Each menu begins on hud.menu, gets its lines and pops up; lines that change
 * something carry a refusal, the reason why they can't be chosen now. The actions run later, so
 * they ask for the bench and the stack counts again instead of using what was read while the menu
 * was built. For the flown ship, fitted modules and hangar rows go to menus shared with other
 * screens.
 */
#include "engine/base/text.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/context_menu.h"
#include "screen/goods_menus.h"
#include "screen/hud.h"
#include "screen/module_menus.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/info_page.h"

// The context menus of slots, rows, drones and the ring. They hold ids: what they name may be gone when it is chosen.
namespace kt {

// The order in which the slot menu and the drone menu list their offers. A module with 3 in the
// hangar and 1 in the hold gets two lines, x3 and then x1.
static constexpr Store SOURCES[] = {Store::HANGAR, Store::HOLD};

std::string FittingWindow::slot_tooltip(int slot) const {
    const Workbench ship = bench();
    const std::vector<Slot> layout = GameData::slot_layout(ship.hull());
    if (slot >= std::ssize(layout)) return "";
    const Slot type = layout[slot];
    const Fit& fit = ship.fit();
    // The fit may be shorter than the hull's layout; a slot past its end reads as empty.
    const std::string id = slot < std::ssize(fit) ? fit[slot] : "";
    if (id.empty())
        return strf("Empty %s\nDrag a %s module here, or right-click to pick one", to_lower(GameData::SLOT_NAMES[type]),
                    text_of(type));
    // The passive bonuses of the whole fit go in, so the description depends on the other modules
    // as well as on the hull.
    return strf("%s  ·  %s\n%s\n\nDrag off the ring to unfit · right-click for more", GameData::item_name(id),
                GameData::SLOT_NAMES[type], GameData::module_desc(id, ship.hull(), GameData::passive_bonuses(fit)));
}

void FittingWindow::_show_info() {
    if (const ShipRecord* frigate = game.flights->entry(_flight_edit))
        hud.info_page().show_hull(frigate->type, frigate);
    else
        hud.info_page().show_active_ship();
}

// Three cases: a module on the flown ship opens the shared module menu, a module on a frigate gets
// the short menu below, and an empty slot lists what could go into it.
void FittingWindow::slot_menu(int slot) {
    const Workbench ship = bench();
    const Fit& fit = ship.fit();
    const std::string module = slot < std::ssize(fit) ? fit[slot] : "";
    // The shared menu is given a slot number and no hull, so a frigate's slot must not reach it.
    if (!module.empty() && !editing_flight()) return open_module_menu(hud, slot);
    if (!module.empty()) {
        hud.menu->begin(GameData::item_name(module));
        // The action asks for bench() again, since `ship` ends with this function.
        hud.menu->offer("Unfit", ship.change_refusal(), [this, slot] { bench().take_out(slot); });
        hud.menu->add_info([this, module] { hud.info_page().show_item(module); });
        return hud.menu->popup();
    }

    const std::vector<Slot> layout = GameData::slot_layout(ship.hull());
    if (slot >= std::ssize(layout)) return; // the press was on another ship's ring
    const Slot type = layout[slot];
    hud.menu->begin("Empty " + to_lower(GameData::SLOT_NAMES[type]));
    bool any = false;
    for (const Store source : SOURCES)
        for (const auto& [id, count] : game.stores.items(source)) {
            // Filters by this very slot on this hull, so fit_from() gets a slot that suits the
            // module.
            if (!slot_takes(ship.hull(), slot, id)) continue;
            any = true;
            hud.menu->offer(strf("Fit %s  (%s x%d)", GameData::item_name(id), text_of(source), count),
                            ship.change_refusal(), [this, source, id, slot] { fit_from(source, id, slot); });
        }
    if (!any) hud.menu->add_item(strf("No %s modules in hangar or cargo", text_of(type)), {}, false);
    hud.menu->popup();
}

// In space this window loads nothing.
static Refusal load_refusal(SpaceGame& game, Store from, std::string_view drone) {
    // Asks the bench of the flown ship even while a frigate is edited, because the drone bay is
    // the flown ship's.
    const Refusal in_space = Workbench(game).change_refusal();
    // Being in space comes before any reason that the stores have.
    return in_space ? in_space : game.stores.move_refusal(from, Store::DRONES, drone);
}

void FittingWindow::row_menu(Store store, const std::string& id) {
    // Past this line the row lies in the hold, or a frigate is being edited.
    if (store == Store::HANGAR && !editing_flight()) return open_hangar_menu(hud, id);
    const Workbench ship = bench();
    hud.menu->begin(GameData::item_name(id));
    // A drone row loads its whole stack, a module row fits one. With a free slot the module's line
    // can only be refused for the bench's general reason; without one, put_in_refusal() gives the
    // reason for this module.
    if (GameData::is_drone(id))
        hud.menu->offer("Load into drone bay", load_refusal(game, store, id),
                        [this, store, id] { load_drone(store, id, game.stores.count(store, id)); });
    else
        // One that the hull can't take is refused once it is chosen.
        hud.menu->offer(editing_flight() ? "Fit to frigate" : "Fit to ship",
                        free_slot(ship.hull(), ship.fit(), id) >= 0 ? ship.change_refusal() : ship.put_in_refusal(id),
                        [this, store, id] { fit_from(store, id); });
    if (store == Store::HOLD)
        hud.menu->add_item("Move to item hangar", [this, id] {
            // Counted when chosen, so the whole stack moves even if it has grown or shrunk since
            // the menu opened.
            game.stores.move(Store::HOLD, Store::HANGAR, id, game.stores.count(Store::HOLD, id));
        });
    hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

void FittingWindow::ship_menu() {
    const Workbench ship = bench();
    const Refusal in_space = ship.change_refusal();
    hud.menu->begin(cur_label());
    // An empty fit gives its own reason, in space too; otherwise the bench's refusal decides.
    hud.menu->offer("Unfit all modules", fitted_count(ship.fit()) > 0 ? in_space : "Nothing is fitted",
                    [this] { bench().strip(); });
    hud.menu->offer("Autofit...", in_space, [this] { autofit_open(); });
    if (editing_flight())
        hud.menu->add_item(strf("Back to your %s", GameData::item_name(game.flown().type)),
                           [this] { edit_flight(-1); });
    hud.menu->add_info([this] { _show_info(); });
    hud.menu->popup();
}

void FittingWindow::drone_menu(const std::string& drone) {
    // An empty id stands for the bay itself. A stack that is gone counts 0 as well, and both lead
    // to the loading menu further down.
    const long long aboard = drone.empty() ? 0 : game.stores.count(Store::DRONES, drone);
    if (aboard > 0) {
        hud.menu->begin(strf("%s  x%d", GameData::item_name(drone), aboard));
        const Refusal why_not = game.stores.move_refusal(Store::DRONES, Store::HANGAR, drone);
        hud.menu->offer("Unload all to item hangar", why_not,
                        [this, drone] { unload_drone(drone, game.stores.count(Store::DRONES, drone)); });
        // For a single drone this would do the same as the line above.
        if (aboard > 1) hud.menu->offer("Unload 1 to item hangar", why_not, [this, drone] { unload_drone(drone, 1); });
        hud.menu->add_info([this, drone] { hud.info_page().show_item(drone); });
        return hud.menu->popup();
    }
    hud.menu->begin("Drone bay");
    bool any = false;
    for (const Store source : SOURCES)
        for (const auto& [id, count] : game.stores.items(source)) {
            // Modules share these stores; only drones are offered here.
            if (!GameData::is_drone(id)) continue;
            any = true;
            hud.menu->offer(strf("Load %s  (%s x%d)", GameData::item_name(id), text_of(source), count),
                            load_refusal(game, source, id),
                            [this, source, id] { load_drone(source, id, game.stores.count(source, id)); });
        }
    if (!any)
        hud.menu->add_item("No drones in hangar or cargo. The Drone Depot on the trade row sells them.", {}, false);
    hud.menu->popup();
}

} // namespace kt
