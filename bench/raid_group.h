#pragma once

#include <string>

#include "bench/in_game.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "raids/fight.h"
#include "raids/raid_data.h"
#include "raids/raids.h"
#include "sim/helm.h"
#include "sim/ship.h"
#include "world/capsuleers.h"

namespace kt {

// A lone player in a battleship, alone in the galaxy, for whom every raid is open and all wingmen are paid for.
struct RaidGroup : InGame {
    Raids& raids = *game->raids;

    RaidGroup() {
        game->capsuleers->clear();
        game->unlock_all_licenses();
        game->credits = 1'000'000'000;
        for (const RaidDef& raid : RaidData::RAIDS) raids.cleared[std::string(raid.id)] = 1;
        game->undock();
        game->enter_system("Calder");
        game->_load_active(game->add_ship_instance("monolith", SHIP));
        game->create_player_ship();
        game->inv_add("cargo", "slug_tungsten", 100'000);
        raids.follow_calls(true);
    }

    // Straight into a fight, wherever its raid has it.
    void begin_fight(std::string_view fight) {
        const auto raid = std::ranges::find_if(RaidData::RAIDS, [&](const RaidDef& raid) {
            return std::ranges::find(raid.fights, fight) != raid.fights.end();
        });
        enter(std::string(raid->id));
        raids.fight_i = static_cast<int>(std::ranges::find(raid->fights, fight) - raid->fights.begin()) - 1;
        raids.skip_countdown();
        while (!raids.fight) step();
    }
    void enter(const std::string& raid) {
        raids.enter(raid);
        while (game->busy()) step();
    }

    // A frame without layout and picture.
    void step() {
        Clock::advance(FRAME);
        app.tree().update(FRAME);
        app.tree().finish_frame();
    }
    static constexpr double FRAME = 1.0 / 30;

private:
    inline static const Fit SHIP{"rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "rail_2",
                                 "mwd_1",
                                 "shield_booster_1",
                                 "shield_hardener_multi_2",
                                 "shield_hardener_multi_2",
                                 "shield_booster_1"};
};

} // namespace kt
