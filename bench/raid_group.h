#pragma once

#include <string>

#include "bench/headless_game.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/charges.h"
#include "game/people/capsuleers.h"
#include "game/raids/fight.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/helm.h"
#include "sim/ship.h"
#include "tests/game/raids/begin_raids.h"
#include "tests/game/screen_frames.h"

namespace kt {

// A lone player in a battleship, alone in the galaxy, for whom every raid is open and all wingmen are paid for.
struct RaidGroup : HeadlessGame {
    Raids& raids = *game->raids;
    ScreenFrames frames;

    explicit RaidGroup(uint64_t seed = 0) : frames(seed) {
        game->capsuleers->clear();
        begin_raids(*game);
        game->star_system.enter("Calder");
        game->stores.add(Store::HOLD, "slug_tungsten", 100'000);
        game->charges.load("slug_tungsten");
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

    // A frame without layout and picture. Returns the seconds that it lasted.
    double step() {
        const double frame = frames.next();
        Clock::advance(frame);
        app.tree().update(frame);
        app.tree().finish_frame();
        return frame;
    }
};

} // namespace kt
