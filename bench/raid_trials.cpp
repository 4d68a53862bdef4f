#include "bench/raid_trials.h"

#include <cstdio>
#include <map>

#include "bench/raid_group.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"

namespace kt {

namespace {

constexpr int THINK_GAP = 9; // frames
constexpr double LONGEST = 40 * 60; // seconds after which nobody is thought to win any more

struct Trial {
    std::string why; // it was lost; "" when it was won
    double seconds = 0;
    int lost = 0; // wingmen
};

// What "Follow raid calls" leaves to the player: defences, and the drive to get out of danger.
void fly(Ship& ship) {
    Helm::defend(ship, {}, true);
    const bool far =
        ship.nav == Nav::APPROACH && ok(ship.nav_target) && ship.surface_distance_to(*ship.nav_target) > 50;
    for (ModuleState& module : ship.modules) {
        if (module.kind != ModuleKind::PROP || module.active == far) continue;
        if (far)
            ship.switch_on(module);
        else
            ship.switch_off(module);
    }
}

// A fight alone, or a whole raid, in a group of so many ships.
Trial play(const std::string& id, int ships, int seed) {
    RaidGroup group;
    Raids& raids = group.raids;
    dice().seed(seed);
    for (const RaidDef& raid : RaidData::RAIDS) raids.set_hire(raid.id, ships - 1);
    const bool whole = RaidData::RAIDS.has(id);
    if (whole)
        group.enter(id);
    else
        group.begin_fight(id);

    Trial trial;
    std::string scene;
    while (!raids.active.empty() && raids.state != RaidState::WON && (whole || raids.fight)) {
        if (raids.fight) scene = strf("%s (%s)", raids.fight->title(), raids.fight->phase_text());
        if (trial.seconds > LONGEST) {
            trial.why = "no end: " + scene;
            return trial;
        }
        trial.lost = static_cast<int>(std::ranges::count_if(raids.allies, [](const auto& ally) { return !ally; }));
        if (ok(group.game->player)) fly(*group.game->player);
        for (int i = 0; i < THINK_GAP; ++i) group.step();
        trial.seconds += THINK_GAP * RaidGroup::FRAME;
    }
    if (raids.active.empty()) trial.why = scene;
    return trial;
}

void try_often(const std::string& what, int count) {
    const size_t colon = what.find(':');
    const std::string id = what.substr(0, colon);
    const int ships = colon == std::string::npos ? RaidData::MAX_SIZE : std::atoi(what.c_str() + colon + 1);
    int won = 0, lost = 0;
    double seconds = 0;
    std::map<std::string, int> reasons;
    for (int seed = 1; seed <= count; ++seed) {
        const Trial trial = play(id, ships, seed);
        if (trial.why.empty()) {
            ++won;
            seconds += trial.seconds;
            lost += trial.lost;
        } else {
            ++reasons[trial.why];
        }
    }
    std::printf("%-12s won %3d of %d", what.c_str(), won, count);
    if (won > 0) std::printf("  %5.1f min  %4.1f wingmen lost", seconds / won / 60, double(lost) / won);
    std::printf("\n");
    for (const auto& [why, times] : reasons) std::printf("%16d x %s\n", times, why.c_str());
    std::fflush(stdout);
}

} // namespace

int try_raids(std::span<char*> words) {
    const int count = words.empty() ? 20 : std::atoi(words[0]);
    std::vector<std::string> ids;
    for (size_t i = 1; i < words.size(); ++i) ids.emplace_back(words[i]);
    if (ids.empty()) {
        for (const FightDef& fight : RaidData::FIGHTS) ids.emplace_back(fight.id);
        ids.insert(ids.end(), {"hollow_sun", "hollow_sun:6"});
    }
    Clock::take_over(1.8e9);
    for (const std::string& id : ids) try_often(id, count);
    return 0;
}

} // namespace kt
