/*
 * Brings a game to the point where raids can be entered, in one call: it grants the licenses and
 * money, marks each raid as cleared once, undocks, and then changes the ship and loads slugs.
 */
#pragma once

#include "game/account.h"
#include "game/licenses.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "game/stores.h"
#include "game/travel.h"
#include "tests/game/fly.h"

namespace kt {

// Into space with a battleship, ammunition and money; every raid is open.
inline void begin_raids(SpaceGame& game) {
    game.licenses.grant_all();
    game.account.credits = 1'000'000'000;
    for (const RaidDef& raid : RaidData::RAIDS) game.raids->cleared[std::string(raid.id)] = 1;
    game.travel.undock();
    fly(game, "monolith",
        {"rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "mwd_1", "shield_booster_1",
         "shield_hardener_multi_2", "shield_hardener_multi_2", "shield_booster_1"});
    game.stores.add(Store::HOLD, "slug_iron", 10'000);
}

} // namespace kt
