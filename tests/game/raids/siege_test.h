#pragma once

#include "tests/game/raids/boss_test.h"

namespace kt {

// The last fights of the siege. The pilot has a full hired group and follows the calls.
class SiegeTest : public BossTest {
protected:
    // Those before it are left out.
    void reach(std::string_view id) {
        raids().auto_self = true;
        enter("hollow_sun");
        begin_fight();
        while (raids().raid().fights[raids().fight_i] != id) {
            fight().dev_win();
            step();
            begin_fight();
        }
        forget_messages();
    }
    bool win() {
        play_fight();
        return raids().state == RaidState::INTERMISSION || raids().state == RaidState::WON;
    }
    // The player flies alone, and begins there at rest.
    void leave_group_for(const Vec3& place) {
        raids().follow_calls(false);
        ship().stop();
        ship().velocity = Vec3(0);
        ship().set_position(place);
    }
    std::vector<std::string> bars() {
        std::vector<std::string> names;
        for (const BossBar& bar : fight().bars()) names.push_back(bar.name);
        return names;
    }
    // The share of a hit that gets through to it.
    static double taken(RaidBoss& boss) {
        const double before = points(boss);
        boss.take_damage({1000});
        return (before - points(boss)) / 1000;
    }
};

} // namespace kt
