#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/vocab.h"
#include "engine/base/math.h"

namespace kt {

enum class MissionType : uint8_t { COMBAT, COURIER, MINING, NONE };
template <> struct Words<MissionType> { static constexpr std::string_view LIST[] = {"combat", "courier", "mining"}; };

// Pirates of one size: two of "destroyer".
struct ForceEntry {
    std::string_view tier;
    int count = 0;
};

// A mission, as an agent offers it and as the player has taken it.
struct Mission {
    MissionType type = MissionType::NONE;
    int level = 1; // 1 to 3
    std::string station, system; // the agent's, who also pays there
    std::string title;
    long long reward = 0; // credits
    bool done = false; // nothing is left but to be paid
    std::string key; // of an offer: station, half hour and place in the list
    int uid = 0; // of a mission taken

    // Combat: a force that waits at a beacon.
    std::string target_sys, faction;
    std::vector<ForceEntry> force;
    int left = 0; // ships of the force still to destroy: always the first ones
    Vec3 pos{0};

    // Courier: a package for another station.
    std::string dest_station, dest_sys;
    int jumps = 0;

    // Mining: ore for the agent.
    std::string ore;
    int units = 0;
};

} // namespace kt
