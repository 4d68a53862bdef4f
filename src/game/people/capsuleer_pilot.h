#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "engine/scene/ref.h"

namespace kt {

class CapsuleerShip;
class Random;

enum class PilotRole : uint8_t { MINER, HAULER, RATTER, HUNTER, EXPLORER, NONE };
template <> struct Words<PilotRole> {
    static constexpr std::string_view LIST[] = {"miner", "hauler", "ratter", "hunter", "explorer"};
};
enum class CapsuleerState : uint8_t { DOCKED, TRAVEL, WORK, DEAD, NONE };
template <> struct Words<CapsuleerState> {
    static constexpr std::string_view LIST[] = {"docked", "travel", "work", "dead"};
};
enum class PilotPlan : uint8_t { WORK, DOCK, NONE }; // what a journey ends in
template <> struct Words<PilotPlan> { static constexpr std::string_view LIST[] = {"work", "dock"}; };

inline constexpr double UNSAFE_SEC = 0.45; // security below which pilots kill each other, and hunters the player

// How safe a pilot likes it: by the security of its home.
enum class SecurityBand : uint8_t { HIGH, LOW, LAWLESS };
inline SecurityBand security_band(const SystemDef& system) {
    return system.sec >= UNSAFE_SEC ? SecurityBand::HIGH : system.sec > 0 ? SecurityBand::LOW : SecurityBand::LAWLESS;
}

struct PilotCorp {
    std::string_view id, name; // its ticker, as in "[KIT]"
};

// An NPC pilot, wherever it is. What it flies follows from role and tier.
struct CapsuleerPilot {
    int id = 0;
    std::string name;
    const PilotCorp* corp = nullptr;
    PilotRole role = PilotRole::RATTER;
    int tier = 0; // wealth and hull size, 0 to 3
    static constexpr long long TIER_VALUES[] = {30'000, 250'000, 1'200'000, 5'000'000}; // credits
    const SystemDef* home = nullptr;
    const SystemDef* system = nullptr;

    CapsuleerState state = CapsuleerState::DOCKED;
    double t = 0; // seconds left in this state, or until the next jump
    std::vector<const SystemDef*> route; // the present system first; empty while docked or dead
    PilotPlan next = PilotPlan::NONE;
    Ref<CapsuleerShip> live; // its ship in the player's system; null while nobody sees it

    double cargo = 0; // m3 of `ore`
    const OreDef* ore = nullptr;
    long long wallet = 0;
    int kills = 0, losses = 0;

    const HullDef* ship = nullptr;
    Fit fit;
    std::vector<std::string> drones;
    double hold = 0; // m3
    double mining = 0; // m3 a second

    bool hunts() const { return role == PilotRole::HUNTER && system->sec < UNSAFE_SEC; } // here
    void refit(Random& random); // a new ship
    void equip(); // the one it has
};

// What a pilot of this role and tier puts into a hull.
Fit pilot_fit(HullRef hull, PilotRole role, int tier);
std::vector<std::string> pilot_drones(HullRef hull, PilotRole role, int tier);

} // namespace kt
