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

static constexpr Store SOURCES[] = {Store::HANGAR, Store::HOLD};

std::string FittingWindow::slot_tooltip(int slot) const {
    const Workbench ship = bench();
    const std::vector<Slot> layout = GameData::slot_layout(ship.hull());
    if (slot >= std::ssize(layout)) return "";
    const Slot type = layout[slot];
    const Fit& fit = ship.fit();
    const std::string id = slot < std::ssize(fit) ? fit[slot] : "";
    if (id.empty())
        return strf("Empty %s\nDrag a %s module here, or right-click to pick one", to_lower(GameData::SLOT_NAMES[type]),
                    text_of(type));
    return strf("%s  ·  %s\n%s\n\nDrag off the ring to unfit · right-click for more", GameData::item_name(id),
                GameData::SLOT_NAMES[type], GameData::module_desc(id, ship.hull(), GameData::passive_bonuses(fit)));
}

void FittingWindow::_show_info() {
    if (const ShipRecord* frigate = game.flights->entry(_flight_edit))
        hud.info_page().show_hull(frigate->type, frigate);
    else
        hud.info_page().show_active_ship();
}

void FittingWindow::slot_menu(int slot) {
    const Workbench ship = bench();
    const Fit& fit = ship.fit();
    const std::string module = slot < std::ssize(fit) ? fit[slot] : "";
    if (!module.empty() && !editing_flight()) return open_module_menu(hud, slot);
    if (!module.empty()) {
        hud.menu->begin(GameData::item_name(module));
        hud.menu->add_item(
            "Unfit", [this, slot] { bench().take_out(slot); }, game.is_docked());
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
            if (!slot_takes(ship.hull(), slot, id)) continue;
            any = true;
            hud.menu->add_item(
                strf("Fit %s  (%s x%d)", GameData::item_name(id), text_of(source), count),
                [this, source, id, slot] { fit_from(source, id, slot); }, game.is_docked());
        }
    if (!any) hud.menu->add_item(strf("No %s modules in hangar or cargo", text_of(type)), {}, false);
    hud.menu->popup();
}

void FittingWindow::row_menu(Store store, const std::string& id) {
    if (store == Store::HANGAR && !editing_flight()) return open_hangar_menu(hud, id);
    const Workbench ship = bench();
    hud.menu->begin(GameData::item_name(id));
    if (GameData::is_drone(id))
        hud.menu->add_item(
            "Load into drone bay", [this, store, id] { load_drone(store, id, game.stores.count(store, id)); },
            game.is_docked() && game.drones->room_for(id) >= 1);
    else
        hud.menu->add_item(
            editing_flight() ? "Fit to frigate" : "Fit to ship", [this, store, id] { fit_from(store, id); },
            game.is_docked() && free_slot(ship.hull(), ship.fit(), id) >= 0);
    if (store == Store::HOLD)
        hud.menu->add_item("Move to item hangar", [this, id] {
            game.stores.move(Store::HOLD, Store::HANGAR, id, game.stores.count(Store::HOLD, id));
        });
    hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

void FittingWindow::ship_menu() {
    hud.menu->begin(cur_label());
    hud.menu->add_item(
        "Unfit all modules", [this] { bench().strip(); }, game.is_docked() && fitted_count(bench().fit()) > 0);
    hud.menu->add_item(
        "Autofit...", [this] { autofit_open(); }, game.is_docked());
    if (editing_flight())
        hud.menu->add_item(strf("Back to your %s", GameData::item_name(game.flown().type)),
                           [this] { edit_flight(-1); });
    hud.menu->add_info([this] { _show_info(); });
    hud.menu->popup();
}

void FittingWindow::drone_menu(const std::string& drone) {
    const long long aboard = drone.empty() ? 0 : game.stores.count(Store::DRONES, drone);
    if (aboard > 0) {
        hud.menu->begin(strf("%s  x%d", GameData::item_name(drone), aboard));
        hud.menu->add_item(
            "Unload all to item hangar",
            [this, drone] { unload_drone(drone, game.stores.count(Store::DRONES, drone)); }, game.is_docked());
        if (aboard > 1)
            hud.menu->add_item(
                "Unload 1 to item hangar", [this, drone] { unload_drone(drone, 1); }, game.is_docked());
        hud.menu->add_info([this, drone] { hud.info_page().show_item(drone); });
        return hud.menu->popup();
    }
    hud.menu->begin("Drone bay");
    bool any = false;
    for (const Store source : SOURCES)
        for (const auto& [id, count] : game.stores.items(source)) {
            if (!GameData::is_drone(id)) continue;
            any = true;
            hud.menu->add_item(
                strf("Load %s  (%s x%d)", GameData::item_name(id), text_of(source), count),
                [this, source, id] { load_drone(source, id, game.stores.count(source, id)); },
                game.is_docked() && game.drones->room_for(id) >= 1);
        }
    if (!any)
        hud.menu->add_item("No drones in hangar or cargo. The Drone Depot on the trade row sells them.", {}, false);
    hud.menu->popup();
}

} // namespace kt
