/*
 * Prepares a running game for raids by skipping what a pilot would have to earn first: licences,
 * money, cleared raids and a fitted ship with ammunition.
 */
#pragma once

#include "core/game.h"
#include "raids/raid_data.h"
#include "raids/raids.h"
#include "sim/ship.h"

namespace kt {

// Into space with a battleship, ammunition and money; every raid is open.
inline void begin_raids(SpaceGame& game) {
    game.unlock_all_licenses();
    game.credits = 1'000'000'000;
    for (const RaidDef& raid : RaidData::RAIDS) game.raids->cleared[std::string(raid.id)] = 1;
    game.undock();
    // Read before the new ship replaces the undocked one, as it has to appear in the same place.
    const Vec3 place = game.player->position();
    game._load_active(game.add_ship_instance(
        "monolith", {"rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "mwd_1",
                     "shield_booster_1", "shield_hardener_multi_2", "shield_hardener_multi_2", "shield_booster_1"}));
    game.create_player_ship();
    game.player->set_position(place);
    game.inv_add("cargo", "slug_iron", 10'000);
}

} // namespace kt
