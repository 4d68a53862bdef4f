#pragma once

#include <string>
#include <string_view>

#include "data/table.h"
#include "engine/base/math.h"

namespace kt {

struct RaidDef {
    std::string_view id, name;
    int level = 0;
    int size = 0, min = 1; // ships in the group, hired ones included
    std::string_view faction; // whose modules drop; "" for those of every faction
    FixedList<std::string_view, 3> after; // raids that have to be cleared first
    FixedList<std::string_view, 4> fights; // in the order in which they are fought
    long long hire = 0; // credits for each wingman
    long long reward = 0; // credits
    int faction_rares = 0, officer_rares = 0; // modules in the cache
    FixedList<std::string_view, 4> loot; // trophies, one of each
    std::string_view arena; // "deep" or "solar"
    Color color;
    std::string_view desc;
};

struct FightDef {
    std::string_view id, name;
    std::string_view tip; // one sentence on how it is won
};

// How a hired ship is fitted. Each list is laid onto the hull's slots of its type, over again where there are more.
struct WingmanLoadout {
    std::string_view id, name;
    std::string_view hull;
    FixedList<std::string_view, 8> high, mid, low;
};

// What raids there are, who is fought in them, and who can be hired for them.
class RaidData {
public:
    static constexpr int MAX_LEVEL = 10, MAX_SIZE = 12;
    static constexpr int TEAMS = 3; // to which members can be sent by hand

    static const Table<RaidDef> RAIDS; // in the order in which they are shown
    static const Table<FightDef> FIGHTS;
    static const Table<WingmanLoadout> WINGMEN;
    static const FixedList<std::string_view, 12> WINGMAN_NAMES;

    static std::string fight_name(std::string_view id); // an unknown id gives itself, in capitalised words
};

} // namespace kt
