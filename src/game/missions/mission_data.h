#pragma once

#include "data/table.h"
#include "game/missions/mission.h"

namespace kt {

// A value for each level of missions, from 1 to 3.
template <class T> struct ByLevel {
    T values[3];
    constexpr const T& operator[](int level) const { return values[level - 1]; }
};

// What agents offer, and what they pay for it.
class MissionData {
public:
    static constexpr double HIGHSEC = 0.5; // the least security of a system with agents
    static constexpr int OFFERS = 4; // of a station at a time
    static constexpr int OFFER_PERIOD = 1800; // seconds until a station has others
    static constexpr int FARTHEST = 5; // jumps that a package may travel

    // Standings go from -10 to 10.
    static constexpr double STANDING_MAX = 10, ABANDON_LOSS = 0.25, FAIL_LOSS = 0.15;
    static constexpr ByLevel<double> STANDING_GAIN{{0.15, 0.3, 0.5}}, LEVEL_STANDING{{-STANDING_MAX, 1, 3}};
    static int max_level(double standing); // the highest that is offered

    static constexpr ByLevel<FixedList<ForceEntry, 3>> COMBAT_FORCES{
        {{{"frigate", 3}}, {{"frigate", 3}, {"destroyer", 2}}, {{"destroyer", 2}, {"cruiser", 2}, {"frigate", 2}}}};
    static constexpr ByLevel<int> COMBAT_BASE{{22000, 85000, 240000}};
    static constexpr ByLevel<int> COURIER_BASE{{9000, 22000, 50000}}, COURIER_PER_JUMP{{7000, 14000, 26000}};
    static constexpr ByLevel<int> MINING_BASE{{8000, 26000, 70000}};
    static constexpr ByLevel<int> MINING_VOLUME{{150, 450, 1200}}; // m3

    static bool is_highsec(std::string_view system);

    // `period` counts half hours since 1970. Within one, a station's offers change only with the highest level that the
    // player is offered, and their pay with the standing.
    static std::vector<Mission> offers(std::string_view station, std::string_view system, long long period, int salt,
                                       double standing);

    struct Destination {
        std::string_view station, system;
        int jumps;
    };
    static std::vector<Destination> destinations(std::string_view system); // by safe ways only, the nearest first

    // ---- pay
    static double security_mult(double security); // 2 where it is least, 1 where it is highest
    static long long reward(double base, double security, double standing);
    static double base_reward(const Mission& mission); // before both factors
    static int ore_units(int level, std::string_view ore, double share); // `share` of the usual amount

    static int force_size(const Mission& mission);
    static std::string_view region(const Mission& mission); // whose agents think better or worse of the player
};

} // namespace kt
