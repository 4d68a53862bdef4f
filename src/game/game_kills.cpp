/*
 * Settles what a ship's death means. A kill is credited to whoever stands behind the killer, and
 * only one credited to the player pays a bounty, earns licence progress and leaves a wreck, from
 * which loot() fills the hold. The player's own death is a coroutine: it empties the hold, covers
 * the view and wakes the pilot at a station in a starter ship, with claims held so that no order
 * or save comes in between.
 */
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/station_key.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/star_system.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"
#include "sim/wreck.h"

// What dies, what it leaves, and what that pays.
namespace kt {

// ---- loot

void SpaceGame::loot(Wreck& wreck) {
    std::vector<std::string> got;
    for (auto& [id, count] : wreck.loot) {
        // The hold takes what fits and the rest stays in the wreck: of 10 units with room for 6, 4
        // are left for another visit.
        const long long taken = inv_add("cargo", id, count);
        if (taken <= 0) continue;
        count -= taken;
        const std::string item = GameData::item_name(id);
        got.push_back(strf("%s x %s", thousands(taken), item));
        const Rarity rarity = GameData::rarity(id);
        if (rarity == Rarity::FACTION || rarity == Rarity::OFFICER)
            msg(strf("Rare %s module looted: %s!", to_lower(GameData::RARITIES[rarity].name), item),
                GameData::rarity_color(id));
    }
    // Done after the loop, since erasing an entry while the loop stands on it would break the
    // iteration.
    wreck.loot.erase_if([](const auto& item) { return item.second <= 0; });
    events.goods_changed();
    if (got.empty())
        msg("Nothing looted (cargo full?)", MsgColor::WARNING);
    else
        msg(strf("Looted: %s", joined(got, ", ")), {0.9, 0.8, 0.5});
    if (wreck.loot.empty()) wreck.vanish();
}

// The combat site with whose wave a pirate came; null for all others.
static const SiteKind* guarded_site(const Ship& pirate) {
    const auto* beacon = pirate.ai_anchor ? pirate.ai_anchor->as<SiteBeacon>() : nullptr;
    return beacon ? &SiteData::SITES[beacon->site->type] : nullptr;
}

void SpaceGame::spawn_wreck(const Ship& ship) {
    const HullDef& hull = *ship.stats;
    // The alloy and the boss loot are certain, the other two depend on the dice. Hits on the same
    // id add up: if a boss's list names `hull.loot` and that roll succeeds too, the wreck holds
    // two.
    ItemCounts loot{{"salvaged_alloy", dice().whole(1, 3)}};
    if (dice().chance(0.5)) ++loot[hull.loot];
    if (dice().chance(0.3)) ++loot[dice().pick(SiteData::common_drops(pilot.system))];
    for (const std::string_view id : hull.boss_loot) ++loot[id];
    // `site` is tested first because it is null for a pirate from elsewhere. The rare rolls need
    // both a dangerous site and a boss.
    if (const SiteKind* site = guarded_site(ship); site && SiteData::is_danger(*site) && hull.tier == "boss") {
        for (const std::string& id : SiteData::rare_rolls(site->level, 1, {std::string(hull.faction)}, dice(),
                                                          SiteData::BOSS_RARE_FACTION, SiteData::BOSS_RARE_OFFICER))
            ++loot[id];
    }

    leave_loot(*this, ship.plain_name() + " Wreck", ship.position(), 8, std::move(loot), MeshGen::wreck_model());
}

// ---- kills

void SpaceGame::on_ship_died(Ship& ship, Ship* killer) {
    // Comes before any credit, so the player's own ship pays nobody and leaves no wreck here.
    if (player == &ship) {
        _player_destroyed();
        return;
    }
    killer = credit_for(killer);
    if (!killer) return;
    // Comes before the check for the player, which would otherwise return before another pilot's
    // kill is reported.
    if (killer->faction == ShipFaction::CAPSULEER) capsuleers->on_pirate_killed(*killer, ship);
    if (killer != player) return;
    const std::string victim = ship.plain_name();
    account.receive(ship.bounty, strf("Bounty: %s", victim));
    licenses.earn(ship.bounty, "from bounties");
    msg(strf("%s destroyed. Bounty +%s CR", victim, thousands(ship.bounty)), MsgColor::TRADE);
    spawn_wreck(ship);
}

// Goes from drone to controller and from fleet ship to player, in this order, so a drone of a
// fleet ship also counts for the player. Null when there is no killer or the drone has no
// controller.
Ship* SpaceGame::credit_for(Ship* killer) const {
    if (killer && killer->kind == ObjectKind::DRONE) killer = killer->controller();
    return killer && fleet->is_fleet_ship(*killer) && ok(player) ? player.get() : killer;
}

// ---- the player's own end

long long SpaceGame::insurance(std::string_view hull) {
    constexpr double SHARE = 0.4; // of the price
    // A hull priced at 250000 pays 100000.
    return to_int64(SHARE * GameData::SHIPS[hull].price);
}

Task SpaceGame::_player_destroyed() {
    {
        // Both claims live in the coroutine and stay held across each co_await in this block. They
        // end before the view clears, so by then the player can give orders again and the delayed
        // save has been let through.
        const BusyClaim claim(*this);
        const ActionClaim until_awake(*this); // a game closed before that goes on where it was last saved
        // Noted now because _wake_up gives `pilot.ship` a new value before the old record is
        // removed.
        const int lost_ship = pilot.ship;
        drones->lose_all();
        autopilot = false;
        pending = {};
        flown().cargo_ore.clear();
        flown().cargo_items.clear();
        camera_rig->target = nullptr;
        msg("Your ship has been destroyed!", {1.0, 0.3, 0.25});
        co_await seconds(2.5);
        co_await cover(1, 0.6);
        _wake_up(lost_ship);
    }
    co_await cover(0, 0.8);
}

void SpaceGame::_wake_up(int lost_ship) {
    // Worked out first, while flown() is still the lost ship; further down it would give the
    // starter ship's value.
    const long long payout = insurance(flown().type);
    if (pilot.system != pilot.home_system) star_system.enter(pilot.home_system);
    SpaceObject* station = star_system.find(pilot.home_station, ObjectKind::STATION);
    // If the home station isn't found, the first one in the home system serves, and if there is
    // none, the first one in Halcyon.
    if (!station) station = star_system.first(ObjectKind::STATION);
    if (!station) {
        star_system.enter("Halcyon");
        station = star_system.first(ObjectKind::STATION);
    }
    // The pilot gets the new ship before the old one is removed, because flown() needs a record to
    // point to. The body is made from there on, and only then can it dock.
    pilot.ship = _add_starter_ship(station_key(pilot.system, station->display_name)).uid;
    ships.lose(lost_ship);
    ships.make_body();
    dock(*station, false);
    _renew_route();
    msg(strf("You wake up in a fresh %s at %s.", GameData::SHIPS[flown().type].name, pilot.station), MsgColor::INFO);
    if (payout > 0) {
        account.receive(payout, "Insurance payout");
        msg(strf("Insurance payout: +%s CR", thousands(payout)), MsgColor::TRADE);
    }
}

} // namespace kt
