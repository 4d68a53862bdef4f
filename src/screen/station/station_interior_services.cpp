/*
 * Opens the windows behind terminals and kiosks, and leads the player to the kiosk that sells an
 * item. Windows are opened through _open(), which also stops the pilot in front of the terminal.
 * waypoint_to() stores the kiosk and the item; the beacon, the marker and the route are worked out
 * from that key. While the pilot walks, _follow_waypoint() checks in each frame whether they have
 * arrived and then clears it.
 */
#include "engine/base/text.h"
#include "game/game.h"
#include "game/missions/missions.h"
#include "game/ships.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/station/station_interior.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_scene.h"
#include "screen/station/station_stands.h"
#include "screen/station/walk_overlay.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/star_map.h"

namespace kt {

// ---- what terminals do

void StationInterior::use() {
    // _near keeps its last value after a walk, so it counts only while the pilot is on foot.
    if (const InteriorTerminal* near = active ? near_terminal() : nullptr) near->act();
}

// Whoever uses a terminal sees a window, or hears why there is none.
void StationInterior::_open(const std::function<void()>& open) {
    open();
    if (hud.open_windows().empty()) return game.msg("This terminal is out of service", MsgColor::INFO);
    _place_at(_body.at); // who runs by would be out of reach before they have read anything
    // Makes fixed_update() ignore the keys that are still held from walking up, until they are
    // released or the window closes.
    _stands = true;
}

void StationInterior::open_service(std::string_view title) {
    _open([&] { hud.open_service(title); });
}

void StationInterior::open_vendor(std::string_view key) {
    const VendorRow* vendor = find_vendor(key);
    if (!vendor) return;
    _open([&] {
        auto& market = hud.window<StationMarket>();
        // Another kiosk than last time clears the search text. The same one keeps it, and so does
        // the one a waypoint led to, since waypoint_to() has already stored its key here.
        if (std::exchange(_searched_for, key) != key) market.search->set_text("");
        market.show_category(vendor->category);
        market.open();
    });
}

void StationInterior::open_inventory() {
    _open([this] { hud.window<InventoryWindow>().open(); });
}

void StationInterior::open_missions() {
    _open([this] { hud.window<MissionWindow>().open(); });
}

void StationInterior::open_map() {
    _open([this] { hud.window<StarMap>().open(); });
}

// Needs no _open(), as no window is expected from it.
void StationInterior::board_or_leave() {
    if (game.ships.aboard)
        game.ships.leave();
    else
        game.ships.board_flown();
}

// The walk isn't ended here: the fleet's signal or update() does that when the ship goes.
void StationInterior::undock() { game.travel.undock(); }

// ---- the way to a kiosk

bool StationInterior::at_vendor(std::string_view kind) const {
    const InteriorTerminal* near = active ? near_terminal() : nullptr;
    // Terminals have no vendor key and must not match a kind, hence the check for an empty one.
    return near && !near->vendor.empty() && near->vendor == vendor_for(kind);
}

void StationInterior::waypoint_to(std::string_view kind, std::string_view id) {
    const VendorRow* vendor = find_vendor(vendor_for(kind));
    if (!vendor || !game.is_docked() || game.trade.at_structure()) return;
    if (at_vendor(kind)) return game.msg(strf("You're at the %s: buy it here.", vendor->title), MsgColor::INFO);
    // Has to be set before the beacon and the route below, which both read it.
    waypoint = _searched_for = vendor->key;
    waypoint_item = id;
    _update_beacon();
    const std::string what = strf("Waypoint: %s for %s", vendor->title, GameData::item_name(id));
    if (active)
        game.msg(strf("%s, %d m. Close the window and follow the marker.", what, std::lround(waypoint_route().length)),
                 MsgColor::INFO);
    else
        game.msg(strf("%s. Walk the station ({@%s}) to follow it.", what, Gamepad::active ? "gp_menu" : "walk_toggle"),
                 MsgColor::INFO);
}

void StationInterior::clear_waypoint() {
    if (waypoint.empty()) return;
    waypoint.clear();
    waypoint_item.clear();
    // Comes after the key is cleared, because an empty key is what hides the beacon.
    _update_beacon();
    _show_market_rows(); // one of them was marked
}

Vec2 StationInterior::_vendor_spot(std::string_view key) const {
    const VendorRow* vendor = find_vendor(key);
    // An unknown or empty key gives the origin, so callers check the waypoint before they rely on
    // the spot.
    return vendor ? vendor->at - Vec2(0, STAND_SPOT) : Vec2(0); // they face the hangar
}

StationInterior::Route StationInterior::waypoint_route() const {
    const Vec2 spot = _vendor_spot(waypoint), at = _body.at;
    // Whoever stands in the doorway is sent straight on; by the comparison of sides alone they
    // could be led to the door they are in.
    const bool in_doorway = std::abs(at.x) < 2.5 && std::abs(at.y - DOOR.y) < 1.5;
    if (in_doorway || (at.y > DOOR.y) == (spot.y > DOOR.y)) return {spot, length(spot - at), false};
    // Two straight legs, without regard to what stands in between. A pilot 5 m from the door with
    // the kiosk 12 m behind it gets 17 m, and the door as the next point.
    return {DOOR, length(DOOR - at) + length(spot - DOOR), true};
}

void StationInterior::_update_beacon() {
    if (!_scene) return;
    const Vec2 spot = _vendor_spot(waypoint);
    const Vec3 at(spot.x, 0, spot.y);
    // Points to a local variable, so it is valid just for the length of this call.
    _scene->show_beacon(waypoint.empty() ? nullptr : &at);
    _overlay->redraw_marker();
}

void StationInterior::_follow_waypoint() {
    if (waypoint.empty()) return;
    // The same range as for using a terminal, so on arrival the kiosk can be used.
    if (length(_vendor_spot(waypoint) - _body.at) < USE_RANGE) {
        const bool opens = _to_use >= 0 && _terminals[static_cast<size_t>(_to_use)].vendor == waypoint; // by itself
        if (!opens)
            game.msg(strf("Arrived at %s: %s to buy", find_vendor(waypoint)->title,
                          hud.on_phone ? "tap the kiosk" : "{@use}"),
                     MsgColor::INFO);
        // Must follow the message, which still looks up the title by the waypoint.
        clear_waypoint();
    }
    _overlay->redraw_marker();
}

} // namespace kt
