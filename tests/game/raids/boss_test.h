#pragma once

#include "game/raids/raid_boss.h"
#include "game/raids/wingman.h"
#include "sim/helm.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// A boss in its arena, from the moment when it engages.
class BossTest : public RaidTest {
protected:
    // Wingmen fight by themselves; without any, nobody does.
    void meet(const std::string& raid, int wingmen) {
        raids().set_hire(raid, wingmen);
        enter(raid);
        begin_fight();
        step(); // from now on its helpers can be seen
    }
    void meet_alone(const std::string& raid) {
        meet(raid, RaidData::RAIDS[raid].min - 1);
        for (Wingman* ally : raids().allies) ally->remove_quietly();
        step();
    }
    using RaidTest::fight;
    Fight& fight() { return *raids().fight; }
    std::string phase() { return fight().phase_text(); }

    // Far enough for the next phase, whose helpers can be seen a frame later.
    void wear_down(double share) {
        boss().take_damage({share * boss().hp_total()});
        step();
        step();
    }
    static void kill(Ship& ship) { ship.take_damage({1e12}); }
    std::vector<Ship*> helpers(std::string_view name) {
        std::vector<Ship*> found = raids().enemies();
        std::erase_if(found, [&](const Ship* ship) { return ship->display_name != name; });
        return found;
    }
    int pirates_of(std::string_view faction, std::string_view tier) {
        const auto hulls = GameData::faction_hulls(faction, tier);
        return static_cast<int>(std::ranges::count_if(raids().enemies(), [&](const Ship* ship) {
            return !ship->as<RaidBoss>() && std::ranges::find(hulls, ship->ship_id) != hulls.end();
        }));
    }

    // So much shield that no hit gets through: what it has lost tells how hard it was hit.
    static void toughen(Ship& ship) {
        ship.max_shield = ship.shield = 1e9;
        ship.bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
    }
    static double lost(Ship& ship) { // as a share, since the last time
        return 1 - std::exchange(ship.shield, ship.max_shield) / ship.max_shield;
    }

    // Until this fight is over, one way or the other, while the pilot looks after the ship. Returns the seconds it took.
    double play_fight() {
        const int place = raids().fight_i;
        double seconds = 0;
        for (; raids().fight && raids().fight_i == place && seconds < minutes(10); seconds += 0.3) {
            if (ok(game().player)) Helm::defend(ship(), {}, true);
            run_for(0.3);
        }
        return seconds;
    }
    // The player dies of what was announced like that, and is told how to do better.
    void expect_defeat(std::string_view warning) {
        const std::string_view advice = RaidData::FIGHTS[raids().raid().fights[raids().fight_i]].tip;
        EXPECT_TRUE(run_until([&] { return raids().active.empty(); }, minutes(5)));
        EXPECT_TRUE(was_told(warning));
        EXPECT_TRUE(was_told("Raid failed: your ship was destroyed"));
        EXPECT_TRUE(was_told(advice));
    }
};

} // namespace kt
