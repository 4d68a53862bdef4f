/*
 * Makes the missions that a station offers and works out their pay. offers() seeds one generator
 * from the station, the system, the period and the salt, so the same input gives the same list
 * again. draw_offer() settles level and type, lets draw_fight(), draw_delivery() or draw_ore()
 * fill in the details, and prices the result through base_reward() and reward(). All of them draw
 * from that one generator, so each draw shifts those after it.
 */
#include "game/missions/mission_data.h"

#include <algorithm>

#include "data/data.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/sites/site_data.h"

namespace kt {

static constexpr double TIGHT = 0.001; // security is compared with this much room
static constexpr double RISE = 0.35; // the chance of a lower level to become the highest
static constexpr double NEXT_DOOR = 0.6; // the chance of a fight in a neighbouring system, from level 2 on
static constexpr double ROUGH = 0.7; // below this security a force may be larger
static constexpr double ORE_PAY = 1.5; // times the ore's price
static constexpr double STANDING_PAY = 0.03; // more for each point of standing

struct JumpRange {
    int least, most;
};
static constexpr ByLevel<JumpRange> COURIER_JUMPS{{{1, 2}, {2, 3}, {3, 5}}};

static constexpr FixedList<std::string_view, 6> COMBAT_NAMES{
    "Clear the %s Raiders", "Break the %s Blockade", "Hunt the %s Strike Group",
    "Purge the %s Outpost", "Ambush the %s Convoy",  "Silence the %s Listening Post",
};
static constexpr FixedList<std::string_view, 6> COURIER_NAMES{
    "Sealed Medical Supplies", "Diplomatic Pouch",  "Encrypted Data Cores",
    "Prototype Components",    "Refugee Manifests", "Survey Charts",
};
static constexpr FixedList<std::string_view, 3> MINING_NAMES{"Ore Requisition: %s", "Refinery Shortfall: %s",
                                                             "Construction Order: %s"};

int MissionData::max_level(double standing) {
    // Level 1 is open at any standing. A standing of 1 gives level 2, 2.9 still gives 2, and 3
    // gives 3. The test of `level` must come first, because LEVEL_STANDING has no fourth value to
    // read.
    int level = 1;
    while (level < 3 && standing >= LEVEL_STANDING[level + 1]) ++level;
    return level;
}

bool MissionData::is_highsec(std::string_view system) {
    const SystemDef* found = GameData::SYSTEMS.find(system);
    // The margin lets a stored 0.4995 pass as 0.5. Unknown systems count as unsafe.
    return found && found->sec >= HIGHSEC - TIGHT;
}

int MissionData::force_size(const Mission& mission) {
    int ships = 0;
    for (const ForceEntry& entry : mission.force) ships += entry.count;
    return ships;
}

std::string_view MissionData::region(const Mission& mission) { return GameData::system_region(mission.system); }

// ---- pay

double MissionData::security_mult(double security) { return 1 + 2 * (1 - std::clamp(security, 0.5, 1.0)); }

long long MissionData::reward(double base, double security, double standing) {
    // A negative standing doesn't lower the pay; it is treated as zero.
    const double liked = 1 + STANDING_PAY * std::clamp(standing, 0.0, STANDING_MAX);
    // Rounded to whole hundreds. A base of 22000 at security 0.9 and standing 1 gives 22000 * 1.2
    // * 1.03 = 27192, which pays 27200.
    return 100 * to_int64(round_half_away(base * security_mult(security) * liked / 100));
}

// A fight pays by level alone, so the extra ships of a rough system add nothing here. A courier
// run of level 2 over 3 jumps has a base of 22000 + 3 * 14000 = 64000.
double MissionData::base_reward(const Mission& mission) {
    const int level = mission.level;
    switch (mission.type) {
    case MissionType::COMBAT: return COMBAT_BASE[level];
    case MissionType::COURIER: return COURIER_BASE[level] + COURIER_PER_JUMP[level] * mission.jumps;
    case MissionType::MINING: return MINING_BASE[level] + mission.units * GameData::ORES[mission.ore].price * ORE_PAY;
    case MissionType::NONE: break;
    }
    return 0;
}

int MissionData::ore_units(int level, std::string_view ore, double share) {
    // Amounts are whole tens. For level 1 and an ore of 1 m3 a unit, the usual amount is 150, and
    // a share of 0.8 makes it 120. The floor of 10 keeps an order from being empty when the ore is
    // bulky.
    const double usual = 10 * round_half_away(MINING_VOLUME[level] / GameData::item_volume(ore) / 10);
    return std::max(10 * to_int(usual * share / 10), 10);
}

// ---- offers. Their draws belong to the offers: none may be added, left out or moved.

std::vector<MissionData::Destination> MissionData::destinations(std::string_view system) {
    std::vector<Destination> found;
    // Serves as the queue of a breadth-first search and as the list of systems already seen.
    // Systems are therefore first met by the fewest safe jumps, and the result is ordered by
    // distance.
    std::vector<std::pair<const SystemDef*, int>> reached{{GameData::SYSTEMS.find(system), 0}};
    if (!reached[0].first) return found;
    for (size_t i = 0; i < reached.size(); ++i) {
        // The pair is copied, because emplace_back() below may move the vector's contents while
        // the loop still uses it.
        const auto [from, jumps] = reached[i];
        // The autopilot takes the shortest way, whoever waits there.
        if (jumps > 0 && std::ranges::all_of(Routes::find(system, from->id), is_highsec))
            for (const std::string_view station : from->stations) found.push_back({station, from->id, jumps});
        if (jumps == FARTHEST) continue;
        for (const std::string_view link : from->links) {
            const SystemDef* next = GameData::SYSTEMS.find(link);
            if (is_highsec(link) &&
                std::ranges::find(reached, next, [](const auto& r) { return r.first; }) == reached.end())
                reached.emplace_back(next, jumps + 1);
        }
    }
    return found;
}

static void draw_fight(Mission& offer, Random& random) {
    const SystemDef& home = GameData::SYSTEMS[offer.system];
    offer.target_sys = home.id;
    // Level 1 stays at home and skips this draw altogether.
    if (offer.level > 1 && random.chance(NEXT_DOOR)) {
        std::vector<std::string_view> near;
        // Without a safe neighbour the fight stays in the agent's own system.
        std::ranges::copy_if(home.links, std::back_inserter(near), MissionData::is_highsec);
        if (!near.empty()) offer.target_sys = random.pick(near);
    }
    const bool rough = GameData::SYSTEMS[offer.target_sys].sec < ROUGH - TIGHT;
    offer.faction = GameData::system_faction(offer.target_sys);
    // Each entry is a copy, so the extra ship doesn't change the table. In a rough system the 3
    // frigates and 2 destroyers of level 2 can grow to 4 and 3.
    for (ForceEntry entry : MissionData::COMBAT_FORCES[offer.level]) {
        if (rough && random.chance(0.5)) ++entry.count;
        offer.force.push_back(entry);
    }
    // Counted after the extra ships have joined.
    offer.left = MissionData::force_size(offer);
    const double angle = random.real() * TAU;
    const double away = random.range(40000, 150000);
    offer.title = strf(random.pick(COMBAT_NAMES), SiteData::faction_name(offer.faction));
    // Drawn after the title; swapping the two would change both for the same seed.
    const double height = random.range(-3000, 3000);
    // A point on a ring around the system's origin, 40000 to 150000 out and at most 3000 above or
    // below its plane.
    offer.pos = {std::cos(angle) * away, height, std::sin(angle) * away};
}

static bool draw_delivery(Mission& offer, Random& random) {
    std::vector<MissionData::Destination> all = MissionData::destinations(offer.system), near;
    // Leaves before any draw, so a failed delivery takes no numbers from the offers after it.
    if (all.empty()) return false;
    const auto [least, most] = COURIER_JUMPS[offer.level];
    std::ranges::copy_if(all, std::back_inserter(near),
                         [&](const auto& to) { return to.jumps >= least && to.jumps <= most; });
    // When no station lies in the level's range, any reachable one will do: a level 3 package may
    // then travel a single jump.
    const MissionData::Destination& to = random.pick(near.empty() ? all : near);
    offer.dest_station = to.station;
    offer.dest_sys = to.system;
    offer.jumps = to.jumps;
    offer.title = random.pick(COURIER_NAMES);
    return true;
}

static void draw_ore(Mission& offer, Random& random) {
    const auto& here = GameData::SYSTEMS[offer.system].ores;
    std::vector<const OreDef*> ores; // the cheapest first, as in the table
    for (const OreDef& ore : GameData::ORES)
        if (here.has(ore.id)) ores.push_back(&ore);
    if (ores.empty()) ores.push_back(GameData::ORES.find("Ferrite"));
    // Level 2 wants the second or third cheapest ore found here. Where there are fewer, the index
    // stops at the dearest.
    const int wanted = offer.level - 1 + random.whole(0, 1);
    offer.ore = ores[static_cast<size_t>(std::min(wanted, static_cast<int>(ores.size()) - 1))]->id;
    offer.units = MissionData::ore_units(offer.level, offer.ore, random.range(0.8, 1.2));
    offer.title = strf(random.pick(MINING_NAMES), offer.ore);
}

// Of the type NONE when the agent has nothing after all.
static Mission draw_offer(std::string_view station, std::string_view system, double standing, Random& random) {
    const int top = MissionData::max_level(standing);
    Mission offer;
    offer.station = station;
    offer.system = system;
    // Levels above the top are cut down to it, which makes the top more likely. With a top of 2, a
    // draw of 2 or 3 gives level 2, and a draw of 1 still has the chance RISE to become 2.
    offer.level = std::min(random.whole(1, 3), top);
    if (offer.level < top && random.chance(RISE)) offer.level = top;
    // Relies on COMBAT, COURIER and MINING being the values 0 to 2 of the enum.
    offer.type = static_cast<MissionType>(random.whole(0, 2));
    if (offer.type == MissionType::COMBAT) draw_fight(offer, random);
    if (offer.type == MissionType::COURIER && !draw_delivery(offer, random)) return {};
    if (offer.type == MissionType::MINING) draw_ore(offer, random);
    // A fight is paid by the security of the system where it takes place, other missions by that
    // of the agent's.
    const std::string_view risk = offer.type == MissionType::COMBAT ? offer.target_sys : system;
    offer.reward = MissionData::reward(MissionData::base_reward(offer), GameData::SYSTEMS[risk].sec, standing);
    return offer;
}

std::vector<Mission> MissionData::offers(std::string_view station, std::string_view system, long long period, int salt,
                                         double standing) {
    // The standing is left out of the seed; it acts only through the highest level and the pay.
    Random random(text_hash(strf("%s|%s|%d|%d", station, system, period, salt)));
    std::vector<Mission> list;
    for (int i = 0; i < OFFERS; ++i) {
        Mission offer = draw_offer(station, system, standing, random);
        if (offer.type == MissionType::NONE) continue;
        // Uses the number of the draw, not the place in the list. If draw 1 comes to nothing, the
        // keys end in 0, 2 and 3, and the station has three offers.
        offer.key = strf("%s|%d|%d", station, period, i);
        list.push_back(std::move(offer));
    }
    return list;
}

} // namespace kt
