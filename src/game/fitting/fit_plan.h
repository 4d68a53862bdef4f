#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "data/data.h"
#include "data/item_counts.h"
#include "engine/base/text.h"
#include "game/fitting/module_families.h"

// The rules of the fit planner: what a hull is for, what it wishes for, and what it gets. They know neither the game nor
// a window.
namespace kt {

// In the order in which the first of equals wins.
enum class HullRole : uint8_t { LASER, RAIL, CONDUIT, CORROSION, AOE, DRONE, MINING, HAULER, EXPLORER, TURRET, MENDER };

// What a hull is for, told from its bonuses and its class.
struct HullProfile {
    HullRole role = HullRole::TURRET;
    Layer tank = Layer::ARMOR; // the layer that it defends: shield or armor
    AoeType aoe = AoeType::NONE; // of area weapon hulls only
    std::vector<ModuleFamily> ewar; // what its bonuses call for; families may come again
    bool drone_mine = false; // its drones mine better than its beams
    bool barge = false; // as a miner it takes strip miners
    ModuleFamily remote = ModuleFamily::REMOTE_ARMOR; // the repairers that it would carry
    bool dread = false;
    bool cargo_bonus = false, warp_bonus = false, drone_bonus = false;
};
HullProfile hull_profile(const HullDef& hull);
std::string_view role_name(const HullProfile& profile); // "Pulse laser turrets"

// More than anybody buys, of everything.
inline long long full_shelves(std::string_view) { return 1 << 30; }

// What may go into a fit.
struct FitSupplies {
    using Pool = std::unordered_map<std::string, long long, TextHash, std::equal_to<>>;
    Pool owned; // everything at hand, what is fitted now included
    Fit fitted; // by slot: nothing is moved without need
    bool market = false; // whether anything can be bought
    bool tech2 = false; // also Tech II
    std::string region; // whose stations sell
    std::function<long long(std::string_view id)> in_stock = full_shelves; // units that the station has left

    long long has(std::string_view id) const;
    void add(std::string_view id, long long count) { owned[std::string(id)] += count; }
    template <class Row> long long for_sale(const Row& row) const {
        const bool sold = market && !row.npc && GameData::region_sells_module(region, row.id) &&
                          (tech2 || GameData::tier(row.id) != "II");
        return sold ? in_stock(row.id) : 0;
    }
};

struct PlanSlot {
    Slot slot = Slot::NONE;
    std::string_view id; // "" for a slot that stays empty
    enum Source { NOTHING, OWNED, BUY } src = NOTHING;
    long long price = 0; // 0 for what is owned
};
struct PlanDrone { // all of a line are owned, or all are bought
    std::string_view id;
    long long n = 0, buy = 0;
};
struct PlanAmmo {
    std::string_view id;
    long long n = 0;
    long long price = 0; // of all of them
};

// A whole fit, and what it takes to get there.
struct FitPlan {
    std::string hull;
    HullProfile profile;
    std::vector<PlanSlot> slots; // as the hull has them
    std::vector<PlanDrone> drones;
    std::vector<PlanAmmo> ammo; // to be bought
    bool flight = false; // it is for a frigate of a flight: no drones, and its pilot brings the charges
    bool market = false; // whether anything could have been bought for it
    long long cost = 0;
    long long n_buy = 0; // purchases: modules, drones, kinds of charges
};
FitPlan make_fit_plan(const HullDef& hull, const FitSupplies& supplies, bool flight = false);

ItemCounts purchases(const FitPlan& plan);

} // namespace kt
