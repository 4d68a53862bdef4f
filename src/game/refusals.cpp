#include "game/core/refusals.h"

#include <cmath>
#include <optional>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry/industry.h"
#include "game/industry/structures.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/trade/stock.h"
#include "sim/ship.h"

namespace kt {

static constexpr const char* BUSY = "Not now: wait until you have arrived";

bool SpaceGame::refused(const Refusal& no) {
    if (no) msg(no.text, no.kind == Refusal::OTHER ? MsgColor::WARNING : MsgColor::ERROR);
    return static_cast<bool>(no);
}

// ---- trade

Refusal market_refusal(const SpaceGame& g) {
    return g.at_structure() ? "There is no market at your structure. Trade at an NPC station." : "";
}

// Nothing for what no station sells by the piece.
static std::optional<long long> price_of(std::string_view id) {
    std::optional<long long> price;
    const auto in = [&](const auto& table) {
        if (const auto* row = table.find(id)) price = row->price;
        return price.has_value();
    };
    in(GameData::MODULES) || in(GameData::AMMO) || in(GameData::DRONES) || in(GameData::SHIPS) || in(GameData::KITS);
    return price;
}

Refusal buy_refusal(const SpaceGame& g, std::string_view id, long long count) {
    if (Industry::is_blueprint(id)) return Industry::bp_refusal(g, id);
    const auto price = price_of(id);
    if (!price || count <= 0) return "Nothing to buy";
    if (!g.is_docked()) return "Dock at an NPC station to buy";
    if (const Refusal no = market_refusal(g)) return no;
    if (const HullDef* hull = GameData::SHIPS.find(id); hull && !g.licenses.may_fly(id))
        return {strf("Locked: the %s needs the %s (Ship tree: buy it, or earn it flying that line)", hull->name,
                     GameData::license_name(GameData::ship_license(id))),
                Refusal::LICENSE};
    if (const Refusal no = g.stock->refusal(id, count)) return no;
    if (*price > 0 && count > g.account.credits / *price) return {"Not enough credits", Refusal::MONEY};
    if (const KitDef* kit = GameData::KITS.find(id); kit && SpaceGame::units_in(g.cargo_free(), kit->volume) < count)
        return strf("A %s needs %s m3 of free cargo. Fly a hauler.", kit->name,
                    GameData::fmt_num(to_int64(kit->volume)));
    return {};
}

Refusal sell_refusal(const SpaceGame& g, std::string_view id) {
    if (!g.is_docked()) return "You can only sell items while docked";
    if (!GameData::ORES.has(id)) return market_refusal(g);
    return g.ore_rate() > 0 ? "" : "This structure has no ore buyer";
}

Refusal sell_ore_refusal(const SpaceGame& g) {
    if (!g.is_docked()) return "You can only sell items while docked";
    if (g.ore_rate() <= 0) return "This structure has no ore buyer";
    return g.ore_value() > 0 ? "" : "No ore to sell";
}

// ---- the flown ship while docked

Refusal refit_refusal(const SpaceGame& g) { return g.is_docked() ? "" : "Dock to refit your ship"; }

Refusal fit_refusal(const SpaceGame& g, std::string_view module) {
    if (const Refusal no = refit_refusal(g)) return no;
    return slot_refusal(g.flown().type, g.flown().fitting, module);
}

Refusal repair_refusal(const SpaceGame& g) {
    if (!g.is_docked()) return "Dock to repair your ship";
    const long long cost = g.repair_cost();
    if (cost <= 0) return "Your ship is in perfect condition";
    return g.account.refusal(cost);
}

// ---- owned ships

// What keeps the pilot from doing anything with a ship in the hangar here.
static Refusal hangar_refusal(const SpaceGame& g, int uid) {
    if (!g.is_docked()) return "Dock to change ships";
    if (g.busy()) return BUSY;
    if (const std::string pilot = g.fleet->flown_by(uid); !pilot.empty())
        return strf("%s is flying that ship. Switch to them (Fleet window, F9) to change ships.", pilot);
    const OwnedShip* ship = g.ships.find(uid);
    if (!ship) return "You no longer have that ship";
    if (!g.ships.is_here(*ship))
        return strf("%s isn't in this station's ship hangar: it's %s", Ships::label(*ship), g.ships.where(*ship));
    return {};
}

Refusal board_refusal(const SpaceGame& g, int uid) {
    if (uid == g.pilot.ship && g.ships.aboard) return "You are aboard";
    return hangar_refusal(g, uid);
}

Refusal sell_ship_refusal(const SpaceGame& g, int uid) {
    if (uid == g.pilot.ship) return "You fly this ship: board another one to sell it";
    if (const Refusal no = market_refusal(g)) return no;
    if (const Refusal no = hangar_refusal(g, uid)) return no;
    if (g.ships.carried_by(uid).empty()) return {};
    return strf("Unload %s's ship bays before selling it", Ships::label(*g.ships.find(uid)));
}

Refusal unload_bay_refusal(const SpaceGame& g, int uid) {
    const OwnedShip* ship = g.ships.find(uid);
    if (!ship || !ship->bay) return "It is in no ship bay";
    const OwnedShip* hauler = g.ships.find(ship->bay);
    if (g.is_docked() && (!hauler || g.ships.is_here(*hauler))) return {};
    return strf("Dock the hauler carrying %s to unload it", Ships::label(*ship));
}

// ---- goods

static Refusal bay_refusal(const SpaceGame& g, std::string_view drone) {
    if (!GameData::drone_fits_hull(drone, g.flown().type))
        return "Capital fighters only fit carriers and supercarriers";
    if (g.drones->room_for(drone) > 0) return {};
    return GameData::drone_bay(g.flown().type) > 0
               ? "No room in the drone bay"
               : strf("Your %s has no drone bay", GameData::item_name(g.flown().type));
}

Refusal move_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id) {
    const bool loads_drone = from != to && to == "drones" && GameData::is_drone(id);
    if (const Refusal no = loads_drone ? bay_refusal(g, id) : "") return no;
    return place_refusal(g, from, to, id);
}

Refusal place_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id) {
    if (from == to) return "It is there already";
    if ((from == "drones" || to == "drones") && !GameData::is_drone(id)) return "Only drones go in the drone bay";
    if (!g.is_docked() && (from == "hangar" || to == "hangar"))
        return "You must be docked to move items to or from the hangar";
    if (to == "hangar" && GameData::is_kit(id)) return "Anchoring kits stay in the cargo hold";
    return {};
}

Refusal jettison_refusal(const SpaceGame& g) {
    return g.is_docked() || !ok(g.player) ? "Cargo can only be jettisoned in space" : "";
}

} // namespace kt
