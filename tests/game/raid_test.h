#pragma once

#include "raids/raid_data.h"
#include "raids/raids.h"
#include "tests/game/game_test.h"

namespace kt {

// A pilot with a battleship and money, in space, for whom every raid is open.
class RaidTest : public GameTest {
protected:
    RaidTest() {
        game().unlock_all_licenses();
        game().credits = 1'000'000'000;
        for (const RaidDef& raid : RaidData::RAIDS) raids().cleared[std::string(raid.id)] = 1;
        undock();
        fly("monolith", {"rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "rail_2", "mwd_1",
                         "shield_booster_1", "shield_hardener_multi_2", "shield_hardener_multi_2", "shield_booster_1"});
        forget_messages();
    }
    Raids& raids() { return *game().raids; }

    // Into the arena, where the countdown to the first fight begins.
    void enter(const std::string& raid) {
        raids().enter(raid);
        EXPECT_TRUE(run_until([&] { return raids().active == raid && !game().busy(); }, 10)) << last_message();
    }
    void begin_fight() {
        raids().skip_countdown();
        EXPECT_TRUE(run_until([&] { return raids().fight != nullptr; }, 1));
    }
    template <class T> T& fight() { return dynamic_cast<T&>(*raids().fight); }
};

} // namespace kt
