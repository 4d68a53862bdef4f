#include "bench/raid_trials.h"

#include <cstdio>
#include <map>

#include "bench/raid_group.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/charges.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/pilot.h"
#include "game/raids/raid_data.h"
#include "game/raids/wingman.h"
#include "game/star_system.h"

namespace kt {

namespace {

constexpr double LONGEST = 40 * 60; // seconds after which nobody is thought to win any more

// Who sets out for what, as the words after "--raids" name them. First a raid like "choir" or a fight alone like "cantor",
// then in any order:
//   :6              in a group of six ships
//   +2              two of them fleet pilots
//   @bastion        player and pilots in that hull
//   =pulse_laser_2  with these guns
//   -               without a drive
//   !               player and wingmen hear no call
struct Group {
    static constexpr std::string_view MARKS = ":+@=-!";

    std::string id;
    int ships = RaidData::MAX_SIZE, pilots = 0;
    std::string hull = "monolith", gun;
    bool has_drive = true, deaf = false;

    explicit Group(const std::string& words) {
        size_t at = std::min(words.find_first_of(MARKS), words.size());
        id = words.substr(0, at);
        while (at < words.size()) {
            const size_t next = std::min(words.find_first_of(MARKS, at + 1), words.size());
            const std::string value = words.substr(at + 1, next - at - 1);
            switch (words[at]) {
            case ':': ships = std::atoi(value.c_str()); break;
            case '+': pilots = std::atoi(value.c_str()); break;
            case '@': hull = value; break;
            case '=': gun = value; break;
            case '-': has_drive = false; break;
            default: deaf = true;
            }
            at = next;
        }
    }
};

// The modules of hired vanguards, as far as the hull has room for them.
Fit fit_for(const Group& plan) {
    const WingmanLoadout& pools = RaidData::WINGMEN["vanguard"];
    int next[count_of<Slot>()] = {};
    Fit fit;
    for (const Slot type : GameData::slot_layout(GameData::SHIPS[plan.hull])) {
        const auto& pool = type == Slot::HIGH ? pools.high : type == Slot::MID ? pools.mid : pools.low;
        std::string_view id = pool[next[static_cast<size_t>(type)]++ % pool.size()];
        if (type == Slot::HIGH && !plan.gun.empty()) id = plan.gun;
        if (!plan.has_drive && GameData::MODULES[id].kind == ModuleKind::PROP) id = "";
        fit.emplace_back(id);
    }
    return fit;
}

void gather(RaidGroup& group, const Group& plan) {
    SpaceGame& game = *group.game;
    game.star_system.enter("Halcyon"); // where the pilots are
    group.step();
    const Fit fit = fit_for(plan);
    fly(game, plan.hull, fit);
    game.charges.load("slug_tungsten");
    for (int i = 0; i < plan.pilots; ++i) {
        const ShipRecord ship{.type = plan.hull, .fitting = fit};
        const int id = game.fleet->add_pilot({.name = strf("Pilot %d", i + 1)}, &ship)->id;
        game.fleet->undock(id);
        game.fleet->ship_of(id)->set_position(game.player->position() + Vec3(300 + 100 * i, 0, 0));
    }
    for (const RaidDef& raid : RaidData::RAIDS) group.raids.set_hire(raid.id, plan.ships - 1 - plan.pilots);
    group.step();
}

struct Trial {
    std::string why; // it was lost; "" when it was won
    double seconds = 0;
    int lost = 0; // wingmen and pilots
};

// Everybody circles the boss and shoots it, whatever else is asked for.
void ignore_calls(RaidGroup& group) {
    Raids& raids = group.raids;
    Ship* boss = raids.fight ? raids.fight->main.get() : nullptr;
    if (!Fight::alive(boss)) return;
    for (Wingman* ally : raids.allies)
        if (Fight::alive(ally)) ally->post = {.target = boss};
    Ship* player = group.game->player;
    if (!ok(player) || player->dead) return;
    Helm::close_in(*player, *boss, player->weapon_reach(), 60, 2000);
    Helm::attack(*player, *boss, {ModuleKind::WEAPON});
}

// A fight alone, or a whole raid.
Trial play(const Group& plan, int seed) {
    dice().seed(seed);
    RaidGroup group(seed);
    Raids& raids = group.raids;
    gather(group, plan);
    raids.follow_calls(!plan.deaf);
    dice().seed(seed);
    const bool whole = RaidData::RAIDS.has(plan.id);
    if (whole)
        group.enter(plan.id);
    else
        group.begin_fight(plan.id);

    Trial trial;
    std::string scene;
    while (!raids.active.empty() && raids.state != RaidState::WON && (whole || raids.fight)) {
        if (raids.fight) scene = strf("%s (%s)", raids.fight->title(), raids.fight->phase_text());
        if (trial.seconds > LONGEST) {
            trial.why = "no end: " + scene;
            return trial;
        }
        trial.lost = static_cast<int>(std::ranges::count_if(raids.allies, [](const auto& ally) { return !ally; }) +
                                      std::ranges::count_if(raids.alts_in, [](const auto& pilot) { return !pilot; }));
        if (Ship* player = group.game->player; ok(player)) Helm::defend(*player, {}, true); // the calls see to the rest
        for (const double next_look = trial.seconds + Helm::THINK_GAP; trial.seconds < next_look;) {
            if (plan.deaf) ignore_calls(group);
            trial.seconds += group.step();
        }
    }
    if (raids.active.empty()) trial.why = scene;
    return trial;
}

void try_often(const std::string& what, int count, int before) {
    int won = 0, lost = 0;
    double seconds = 0;
    std::map<std::string, int> reasons;
    for (int seed = before + 1; seed <= before + count; ++seed) {
        const Trial trial = play(Group(what), seed);
        if (trial.why.empty()) {
            ++won;
            seconds += trial.seconds;
            lost += trial.lost;
        } else {
            ++reasons[trial.why];
        }
    }
    std::printf("%-22s won %3d of %d", what.c_str(), won, count);
    if (won > 0) std::printf("  %5.1f min  %4.1f ships lost", seconds / won / 60, double(lost) / won);
    std::printf("\n");
    for (const auto& [why, times] : reasons) std::printf("%26d x %s\n", times, why.c_str());
    std::fflush(stdout);
}

// Each fight in each size of hull, with and without fleet pilots, and without ears. Then the longest raid as a whole.
std::vector<std::string> all_groups() {
    std::vector<std::string> groups;
    for (const FightDef& fight : RaidData::FIGHTS)
        for (const char* hull : {"wren", "lancer", "bastion", "rampart", "monolith", "leviathan", "aviary", "eyrie"})
            for (const char* who : {"", "+2", "+5", "!"}) groups.push_back(strf("%s@%s%s", fight.id, hull, who));
    for (const char* who : {"", ":6", "+5"}) groups.push_back(strf("hollow_sun%s", who));
    return groups;
}

} // namespace

int try_raids(std::span<char*> words) {
    int count = 20, before = 0;
    if (!words.empty()) std::sscanf(words[0], "%d+%d", &count, &before);
    std::vector<std::string> groups;
    for (size_t i = 1; i < words.size(); ++i) groups.emplace_back(words[i]);
    if (groups.empty()) groups = all_groups();
    Clock::take_over(1.8e9);
    for (const std::string& group : groups) try_often(group, count, before);
    return 0;
}

} // namespace kt
