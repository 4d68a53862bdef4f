/*
 * Pays for kills, fills and empties wrecks, and carries the player through their own death.
 * on_ship_died is the entry: the player's end starts a task that waits, covers the screen and
 * calls wake_up, while any other kill is first credited to somebody. Only a kill credited to the
 * player brings a bounty, license progress and a wreck. What leave_wreck puts into a wreck,
 * take_loot later moves to the hold. Order matters in the player's death, because payout and
 * losses are read from the old ship before it is given up.
 */
#include "game/death.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/station_key.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"
#include "sim/wreck.h"

namespace kt {

// ---- loot

void take_loot(SpaceGame& game, Wreck& wreck) {
    std::vector<std::string> got;
    for (auto& [id, count] : wreck.loot) {
        // The hold may take less than offered. `count` is a reference into the wreck, so the rest
        // stays there: of 10 units with 6 taken, 4 remain for a later visit.
        const long long taken = game.stores.add(Store::HOLD, id, count);
        if (taken <= 0) continue;
        count -= taken;
        const std::string item = GameData::item_name(id);
        got.push_back(strf("%s x %s", thousands(taken), item));
        const Rarity rarity = GameData::rarity(id);
        if (rarity == Rarity::FACTION || rarity == Rarity::OFFICER)
            game.msg(strf("Rare %s module looted: %s!", to_lower(GameData::RARITIES[rarity].name), item),
                     GameData::rarity_color(id));
    }
    // Used-up entries go only after the loop, since erasing inside it would upset the iteration.
    wreck.loot.erase_if([](const auto& item) { return item.second <= 0; });
    game.events.goods_changed();
    if (got.empty())
        game.msg("Nothing looted (cargo full?)", MsgColor::WARNING);
    else
        game.msg(strf("Looted: %s", joined(got, ", ")), {0.9, 0.8, 0.5});
    if (wreck.loot.empty()) wreck.vanish();
}

// The combat site with whose wave a pirate came; null for all others.
static const SiteKind* guarded_site(const Ship& pirate) {
    const auto* beacon = pirate.ai_anchor ? pirate.ai_anchor->as<SiteBeacon>() : nullptr;
    return beacon ? &SiteData::SITES[beacon->site->type] : nullptr;
}

void leave_wreck(SpaceGame& game, const Ship& ship) {
    const HullDef& hull = *ship.stats;
    ItemCounts loot{{"salvaged_alloy", dice().whole(1, 3)}};
    if (dice().chance(0.5)) ++loot[hull.loot];
    if (dice().chance(0.3)) ++loot[dice().pick(SiteData::common_drops(game.pilot.system))];
    for (const std::string_view id : hull.boss_loot) ++loot[id];
    // Rare modules need all of these: a boss-tier pirate, an anchor that is a site beacon, and a
    // site that counts as danger.
    if (const SiteKind* site = guarded_site(ship); site && SiteData::is_danger(*site) && hull.tier == "boss") {
        for (const std::string& id : SiteData::rare_rolls(site->level, 1, {std::string(hull.faction)}, dice(),
                                                          SiteData::BOSS_RARE_FACTION, SiteData::BOSS_RARE_OFFICER))
            ++loot[id];
    }

    leave_loot(game, strf("%s Wreck", hull.name), ship.position(), 8, std::move(loot), MeshGen::wreck_model());
}

// ---- the player's own end

long long insurance(std::string_view hull) {
    constexpr double SHARE = 0.4; // of the price
    // A hull priced at 50,000 brings 20,000 credits.
    return to_int64(SHARE * GameData::SHIPS[hull].price);
}

std::string also_lost(const SpaceGame& game, int ship) {
    // Carried ships come first, and flight frigates are named only when there are none.
    if (const auto carried = std::ssize(game.ships.carried_by(ship)); carried > 0)
        return strf(" Also lost: %s in its bays.", counted(carried, "ship"));
    const OwnedShip* lost = game.ships.find(ship);
    const int frigates = lost ? Flights::stored_count(*lost) : 0;
    return frigates > 0 ? strf(" Also lost: %s.", counted(frigates, "flight frigate")) : "";
}

static void wake_up(SpaceGame& game, int lost_ship) {
    // Has to be read first: flown() gives the starter ship once pilot.ship is changed below.
    const long long payout = insurance(game.flown().type);
    if (game.pilot.system != game.pilot.home_system) game.star_system.enter(game.pilot.home_system);
    SpaceObject* station = game.star_system.find(game.pilot.home_station, ObjectKind::STATION);
    if (!station) station = game.star_system.first(ObjectKind::STATION);
    if (!station) {
        game.star_system.enter("Halcyon");
        station = game.star_system.first(ObjectKind::STATION);
    }
    // The new ship is flown before the old one is given up, so pilot.ship does not name a lost
    // ship in between.
    game.pilot.ship = game.ships.add_starter(station_key(game.pilot.system, station->display_name)).uid;
    game.ships.lose(lost_ship);
    game.ships.make_body();
    game.travel.dock(*station, false);
    game.travel.renew_route();
    game.msg(strf("You wake up in a fresh %s at %s.", GameData::SHIPS[game.flown().type].name, game.pilot.station),
             MsgColor::INFO);
    if (payout > 0) {
        game.account.receive(payout, "Insurance payout");
        game.msg(strf("Insurance payout: +%s CR", thousands(payout)), MsgColor::TRADE);
    }
}

static Task destroy_player(SpaceGame& game) {
    {
        // Both claims last until the end of this block, through the waits, so they still hold
        // while wake_up swaps ship and system.
        const SpaceGame::BusyClaim claim(game);
        const SpaceGame::ActionClaim until_awake(game); // a game closed before that goes on where it was last saved
        const int lost_ship = game.pilot.ship;
        game.drones->lose_all();
        game.travel.autopilot = false;
        game.ship_orders.pending = {};
        game.flown().cargo_ore.clear();
        game.flown().cargo_items.clear();
        game.camera_rig->target = nullptr;
        game.msg("Your ship has been destroyed!" + also_lost(game, lost_ship), {1.0, 0.3, 0.25});
        co_await seconds(2.5);
        co_await game.cover(1, 0.6);
        wake_up(game, lost_ship);
    }
    // Outside the block, so the claims are already released while the cover lifts.
    co_await game.cover(0, 0.8);
}

// ---- kills

void on_ship_died(SpaceGame& game, Ship& ship, Ship* killer) {
    if (game.player == &ship) {
        // The task runs on by itself. Nothing here waits for it, and no killer is paid for the
        // player.
        destroy_player(game);
        return;
    }
    killer = credit_for(game, killer);
    if (!killer) return;
    if (killer->faction == ShipFaction::CAPSULEER) game.capsuleers->on_pirate_killed(*killer, ship);
    if (killer != game.player) return;
    const std::string_view victim = ship.stats->name; // in space a pirate's name tells its electronic warfare, too
    game.account.receive(ship.bounty, strf("Bounty: %s", victim));
    game.licenses.earn(ship.bounty, "from bounties");
    game.msg(strf("%s destroyed. Bounty +%s CR", victim, thousands(ship.bounty)), MsgColor::TRADE);
    leave_wreck(game, ship);
}

// A drone hands the kill to its controller first, so a drone of a fleet ship leads to the player
// in two steps. When ok(game.player) fails, the fleet ship keeps the credit.
Ship* credit_for(const SpaceGame& game, Ship* killer) {
    if (killer && killer->kind == ObjectKind::DRONE) killer = killer->controller();
    return killer && game.fleet->is_fleet_ship(*killer) && ok(game.player) ? game.player.get() : killer;
}

} // namespace kt
