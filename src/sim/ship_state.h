#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "engine/base/random.h"
#include "engine/scene/ref.h"

// The records that a ship is made of.
namespace kt {

class BeamFX;
class Ship;
class SpaceObject;

// The side that a ship fights for. Drones and flights take their owner's.
enum class ShipFaction : uint8_t { PLAYER, PIRATE, CAPSULEER, RAID_DORMANT, NONE };
template <> struct Words<ShipFaction> {
    static constexpr std::string_view LIST[] = {"player", "pirate", "capsuleer", "raid_dormant"};
};

// How a ship steers.
enum class Nav : uint8_t { STOP, FREE, APPROACH, ORBIT, KEEP_RANGE, WARP_ALIGN, WARPING };

// A slot of a ship with what is fitted in it.
struct ModuleState {
    const ModuleDef* row = nullptr; // null: an empty slot
    ModuleKind kind = ModuleKind::NONE;
    int idx = 0; // the slot's place in the fit
    bool active = false; // it is switched on
    bool started = false; // this cycle is paid for and runs
    bool stopping = false; // siege mode ends with this cycle
    double timer = 0; // seconds left in the cycle
    Ref<SpaceObject> target; // fixed when it is switched on
    Ref<BeamFX> beam;
    double ramp = 0; // the fraction that a ramping module adds to its work
    uint64_t ramp_tgt = 0; // id of the ship on which the ramp was built up
    double idle = 0; // seconds that a ramping module has been off
    double ready_at = 0; // the game second at which a micro jump drive is charged again

    std::string_view id() const { return row ? row->id : std::string_view(); }
    bool running(ModuleKind which) const { return active && started && kind == which; }
    bool needs_target() const { return row && row->aims_at() != AimsAt::NOTHING; }
};

struct PendingLock {
    Ref<SpaceObject> object;
    double progress = 0; // 0 to 1
};

// Names one source of something that lasts on a ship. The same source refreshes its entry, another one adds its own.
struct SourceKey {
    uint64_t source = 0;
    int slot = -1;

    SourceKey(uint64_t ship_id, int slot) : source(ship_id), slot(slot) {}
    explicit SourceKey(uint64_t drone_id) : source(drone_id) {}
    explicit SourceKey(std::string_view name) : source(text_hash(name)), slot(-2) {} // of no ship
    bool operator==(const SourceKey&) const = default;
};

struct EwarEntry {
    EwarEffect effect;
    SourceKey key;
    double strength = 0;
    double t = 0; // seconds left
    Ref<Ship> src;
};

// One row of what acts on a ship, as windows list it.
struct EwarSummary {
    EwarEffect effect;
    double total;
    std::vector<std::string> sources;
};

struct CorrosionStack {
    SourceKey key;
    int n = 0; // stacks
    double waited = 0; // seconds since the last tick
    double t = 0; // seconds left
    double dps = 0; // damage a second for each stack
    DamageProfile profile;
    Ref<Ship> src;
};

struct RegenStack {
    SourceKey key;
    int n = 0; // stacks
    double waited = 0; // seconds since the last tick
    double t = 0; // seconds left
    double hps = 0; // shield a second for each stack
    Ref<Ship> src;
};

} // namespace kt
