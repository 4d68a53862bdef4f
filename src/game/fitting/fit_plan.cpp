/*
 * Chooses modules, drones and charges for a hull from what the player owns and what is on sale.
 * Each slot type gets a list of wished families, and plan_slots walks the slots, letting
 * FitPlanner pick the best module of the next family. The planner keeps count of units left and of
 * family groups used, so a pick changes what later ones can get. Afterwards modules are swapped
 * back to where they are fitted, and slots still empty keep their old module if possible. Charges
 * follow from the finished slots, and add_up sums the parts last.
 */
#include "game/fitting/fit_plan.h"

#include <array>
#include <optional>

namespace kt {

using F = ModuleFamily;
using Families = std::vector<F>;

static constexpr int SIEGE_FUEL = 100; // blocks bought at once

long long FitSupplies::has(std::string_view id) const {
    const auto found = owned.find(id);
    return found == owned.end() ? 0 : found->second;
}

// ---- wishes: for each slot type the families that take turns in it

using WantLists = std::array<Families, 3>; // by slot type

static void append(Families& list, const Families& more) { list.insert(list.end(), more.begin(), more.end()); }

static Families high_wants(const HullDef& hull, const HullProfile& profile, F weapon) {
    Families list;
    if (profile.dread) list.push_back(F::SIEGE);
    switch (profile.role) {
    case HullRole::HAULER: // among them expedition ships, which aren't industrial and shoot
        if (hull.category != HullCategory::INDUSTRIAL) append(list, {weapon, F::W_ANY});
        break;
    case HullRole::MINING: list.push_back(profile.barge ? F::STRIP : F::MINER); break;
    case HullRole::AOE: {
        // Each served slot uses up one entry, so eight copies hold W_ANY back until eight area
        // weapons are placed, unless these run out before.
        Families weapons(8, profile.aoe == AoeType::SHOCK ? F::AOE_SHOCK : F::AOE_BOMB);
        // Makes the third high slot a shock weapon, if one is to be had: bomb, bomb, shock, then
        // bombs again.
        if (profile.aoe == AoeType::BOMB && hull.high >= 3) weapons.insert(weapons.begin() + 2, F::AOE_SHOCK);
        append(list, weapons);
        list.push_back(F::W_ANY);
        break;
    }
    case HullRole::DRONE: append(list, {F::DRONE_LINK, weapon, F::W_ANY}); break;
    case HullRole::EXPLORER: append(list, {F::PROBE, weapon, F::W_ANY}); break;
    case HullRole::MENDER:
        // With four high slots that is three remote repairers, and the weapon added below gets the
        // fourth. A single high slot still goes to a repairer.
        append(list, Families(static_cast<size_t>(std::max(1, hull.high - 1)), profile.remote));
        [[fallthrough]];
    case HullRole::LASER:
    case HullRole::RAIL:
    case HullRole::CONDUIT:
    case HullRole::CORROSION:
    case HullRole::TURRET: append(list, {weapon, F::W_ANY}); break;
    }
    return list;
}

// Earlier entries are served first: a shield turret hull without ewar and with four mid slots gets
// PROP, BOOSTER, S_HARD and S_HARD, if all are to be had.
static Families mid_wants(const HullProfile& profile) {
    static const Families SHIELD{F::BOOSTER,    F::S_HARD, F::S_HARD, F::TCOMP, F::S_AMP, F::S_AMP, F::BOOSTER,
                                 F::CAPBOOSTER, F::S_HARD, F::S_AMP,  F::WEB,   F::PAINT, F::SCRAM, F::MJD};
    static const Families ARMOR{F::REPAIRER, F::TCOMP, F::REPAIRER, F::CAPBOOSTER, F::WEB,  F::TCOMP,
                                F::SCRAM,    F::PAINT, F::POINT,    F::TDISRUPT,   F::DAMP, F::MJD};
    static const Families WORKER_SHIELD{F::BOOSTER, F::S_HARD, F::S_HARD, F::BOOSTER, F::S_AMP,
                                        F::S_AMP,   F::S_HARD, F::S_AMP,  F::S_HARD,  F::S_AMP};
    static const Families WORKER_ARMOR{F::REPAIRER, F::REPAIRER, F::S_HARD, F::S_HARD,
                                       F::S_AMP,    F::S_AMP,    F::S_HARD, F::S_AMP};
    const bool shield = profile.tank == Layer::SHIELD;
    const bool worker = profile.role == HullRole::MINING || profile.role == HullRole::HAULER;
    Families list;
    if (profile.role == HullRole::DRONE) list.push_back(F::OMNI);
    list.push_back(worker ? F::PROP_AB : F::PROP);
    // Goes before the tank, so that a hull with few slots spends them on its bonuses.
    append(list, profile.ewar);
    if (profile.role == HullRole::EXPLORER) append(list, {shield ? F::BOOSTER : F::REPAIRER, F::SENSOR});
    append(list, worker ? (shield ? WORKER_SHIELD : WORKER_ARMOR) : (shield ? SHIELD : ARMOR));
    return list;
}

// Where a family stands in its list decides how many slots a hull needs to get it. In the two
// lists at the end `amp` stands first, fourth and seventh: three low slots bring one, four bring
// two.
static Families low_wants(const HullProfile& profile) {
    const bool shield = profile.tank == Layer::SHIELD;
    Families list;
    switch (profile.role) {
    case HullRole::EXPLORER: return {F::SCAN, F::WARP, F::CAP_RECH, F::DMG_AMP, F::DC};
    case HullRole::DRONE:
        return shield ? Families{F::DRONE_AMP, F::DC,        F::DRONE_AMP, F::EXTENDER,
                                 F::DRONE_AMP, F::DRONE_DUR, F::EXTENDER,  F::DRONE_AMP}
                      : Families{F::DRONE_AMP, F::DC,        F::DRONE_AMP, F::PLATE,
                                 F::DRONE_AMP, F::DRONE_DUR, F::A_HARD,    F::DRONE_AMP};
    case HullRole::MINING:
        if (profile.drone_bonus) list.push_back(F::DRONE_AMP);
        append(list, profile.drone_mine
                         ? Families{F::DRONE_MINE, F::DRONE_MINE, F::MINE_UPG, F::CARGO, F::MINE_UPG, F::DC}
                         : Families{F::MINE_UPG, F::MINE_UPG, F::CARGO, F::MINE_UPG, F::DC, F::CARGO});
        return list;
    case HullRole::HAULER:
        if (profile.drone_bonus) list.push_back(F::DRONE_AMP);
        if (profile.warp_bonus) list.push_back(F::WARP);
        append(list, profile.cargo_bonus ? Families{F::CARGO} : Families{F::PLATE, F::DC, F::BULKHEAD, F::CARGO});
        return list;
    case HullRole::LASER:
    case HullRole::RAIL:
    case HullRole::CONDUIT:
    case HullRole::CORROSION:
    case HullRole::AOE:
    case HullRole::TURRET:
    case HullRole::MENDER: break;
    }
    const F amp = profile.role == HullRole::AOE ? F::AOE_AMP : F::DMG_AMP;
    if (shield) return {amp, F::DC, F::EXTENDER, amp, F::EXTENDER, F::TENH, amp, F::CAP_RECH, F::RELAY};
    return {amp, F::DC, F::PLATE, amp, F::A_HARD, F::A_MEMB, amp, F::PLATE, F::TENH};
}

// What is better than an empty slot when nothing of its list is to be had.
static Families makeshifts(Slot type, const Families& wanted) {
    if (type == Slot::MID) return {F::S_AMP, F::S_HARD, F::CAPBOOSTER, F::MJD};
    if (type == Slot::LOW)
        return {F::DC,       F::PLATE,   F::EXTENDER, F::A_HARD, F::A_MEMB, F::TENH,
                F::CAP_RECH, F::CAP_BAT, F::RELAY,    F::SENSOR, F::WARP,   F::BULKHEAD};
    // W_ANY in the wishes marks a hull that shoots. Miners and industrial haulers have none, so
    // their high slots take no makeshift.
    const bool shoots = std::ranges::find(wanted, F::W_ANY) != wanted.end();
    return shoots ? Families{F::W_ANY, F::NOS, F::NEUT} : Families{};
}

// ---- modules

// One plan in the making.
class FitPlanner {
public:
    // Copies the counts of owned and sold units into offers, which pick and keep then use up; the
    // supplies stay as they are. The hull is held by reference and has to outlive the planner.
    // Modules that are neither owned nor on sale get no offer, so no later search meets them.
    FitPlanner(const HullDef& hull, const FitSupplies& supplies) : _hull(hull) {
        for (const ModuleDef& module : GameData::MODULES) {
            if (!GameData::module_fits_hull(module, hull)) continue;
            const Offer offer{&module, GameData::module_slot(module), supplies.has(module.id),
                              supplies.for_sale(module)};
            if (offer.owned > 0 || offer.for_sale > 0) _offers.push_back(offer);
        }
    }

    WantLists wants(const HullProfile& profile) {
        return {high_wants(_hull, profile, _main_weapon(profile.role)), mid_wants(profile), low_wants(profile)};
    }

    // The best module of the family for one more slot of that type. What the player owns goes first, but for a weapon or
    // tool that is less than half as good as one on sale. Without `buys` it is theirs, or none.
    std::optional<PlanSlot> pick(F family, Slot slot, bool buys = true) {
        int& used = _used[static_cast<size_t>(family_group(family))];
        if (used >= family_max(family_group(family))) return {};
        Offer *own = nullptr, *buy = nullptr;
        const auto better = [&](Offer& offer, Offer* best) {
            return !best || _value(family, offer) > _value(family, *best);
        };
        for (Offer& offer : _offers) {
            if (offer.slot != slot || !in_family(family, *offer.module)) continue;
            if (offer.owned > 0 && better(offer, own)) own = &offer;
            if (buys && offer.for_sale > 0 && better(offer, buy)) buy = &offer;
        }
        // With a value of 10 for the owned one, 21 on sale wins and 20 does not. Other families
        // are ranked by price, which is no reason to replace something owned.
        if (own && buy && is_stat_family(family) && _value(family, *buy) > 2 * _value(family, *own)) own = nullptr;
        if (!own && !buy) return {};
        ++used;
        if (!own) {
            --buy->for_sale;
            return PlanSlot{slot, buy->module->id, PlanSlot::BUY, buy->module->price};
        }
        --own->owned;
        return PlanSlot{slot, own->module->id, PlanSlot::OWNED, 0};
    }

    // What is fitted there now, unless the plan has it elsewhere.
    std::optional<PlanSlot> keep(std::string_view fitted, Slot slot) {
        const auto offer = std::ranges::find(_offers, fitted, [](const Offer& offer) { return offer.module->id; });
        // Owned counts include the fitted modules, so when none is left, the picks have already
        // taken them for other slots.
        if (offer == _offers.end() || offer->slot != slot || offer->owned <= 0) return {};
        --offer->owned;
        return PlanSlot{slot, offer->module->id, PlanSlot::OWNED, 0};
    }

private:
    struct Offer {
        const ModuleDef* module;
        Slot slot;
        long long owned, for_sale; // units that no slot has yet
        double performance = -1; // on this hull; below 0 until somebody asks
    };

    double _value(F family, Offer& offer) const {
        if (!is_stat_family(family)) return offer.module->price;
        // Worked out on first use and kept, because pick compares the same offers slot after slot.
        if (offer.performance < 0) offer.performance = family_value(family, *offer.module, _hull);
        return offer.performance;
    }

    double _best(F family) {
        double best = -1;
        for (Offer& offer : _offers)
            if (in_family(family, *offer.module)) best = std::max(best, _value(family, offer));
        return best;
    }

    F _main_weapon(HullRole role) {
        switch (role) {
        case HullRole::LASER: return F::W_LASER;
        case HullRole::RAIL: return F::W_RAIL;
        case HullRole::CONDUIT: return F::W_CONDUIT;
        case HullRole::CORROSION: return F::W_CORROSION;
        case HullRole::AOE:
        case HullRole::DRONE:
        case HullRole::MINING:
        case HullRole::HAULER:
        case HullRole::EXPLORER:
        case HullRole::TURRET:
        case HullRole::MENDER: break;
        }
        // A family without offers counts as -1 and so loses to one that has some. A tie, also with
        // neither on offer, goes to W_LASER.
        return _best(F::W_LASER) >= _best(F::W_RAIL) ? F::W_LASER : F::W_RAIL;
    }

    const HullDef& _hull;
    std::vector<Offer> _offers; // in the order of the catalogue: the earlier wins a tie
    std::array<int, static_cast<size_t>(F::COUNT)> _used{}; // by group
};

// Modules that are fitted now stay in their slots, as far as the plan has them in others of that type.
static void leave_in_place(std::vector<PlanSlot>& slots, const Fit& fitted) {
    const size_t count = std::min(slots.size(), fitted.size());
    // Example: A and B are fitted, the plan has B and A. Slot 0 looks for A, finds it in slot 1,
    // where B is fitted, and the two entries swap. An entry that already sits where its module is
    // fitted is passed over, so no swap breaks an earlier match.
    for (size_t i = 0; i < count; ++i)
        for (size_t other = 0; other < count && slots[i].id != fitted[i]; ++other)
            if (slots[other].slot == slots[i].slot && slots[other].src == PlanSlot::OWNED &&
                slots[other].id == fitted[i] && fitted[other] != fitted[i])
                std::swap(slots[i], slots[other]);
}

// The families of a slot type take turns: the next slot begins with the one after the family that served.
static std::vector<PlanSlot> plan_slots(const HullDef& hull, const HullProfile& profile, const FitSupplies& supplies) {
    FitPlanner planner(hull, supplies);
    const WantLists wants = planner.wants(profile);
    std::array<size_t, 3> cursors{};
    std::vector<PlanSlot> slots;
    for (const Slot type : GameData::slot_layout(hull)) {
        const Families& list = wants[static_cast<size_t>(type)];
        size_t& cursor = cursors[static_cast<size_t>(type)];
        std::optional<PlanSlot> choice;
        for (size_t tried = 0; tried < list.size() && !choice; ++tried) {
            // Goes once round the list from the cursor: with three families and the cursor at 2 it
            // tries 2, 0, 1. The cursor may stand just past the end, which the modulo brings back
            // to 0.
            const size_t at = (cursor + tried) % list.size();
            // W_ANY takes only owned modules here. When {W_LASER, W_ANY} finds no owned weapon on
            // its second turn, the search goes round to W_LASER, which may be bought.
            choice = planner.pick(list[at], type, list[at] != F::W_ANY);
            if (choice) cursor = at + 1;
        }
        if (!choice)
            for (const F family : makeshifts(type, list))
                if ((choice = planner.pick(family, type))) break;
        // An empty slot still gets an entry, as the indexes have to match those of the fitted
        // modules.
        slots.push_back(choice.value_or(PlanSlot{.slot = type}));
    }
    // Has to run before the loop below: a swap can move an empty entry to another index, and keep
    // asks for the module fitted at that index.
    leave_in_place(slots, supplies.fitted);
    for (size_t i = 0; i < std::min(slots.size(), supplies.fitted.size()); ++i)
        if (slots[i].src == PlanSlot::NOTHING)
            slots[i] = planner.keep(supplies.fitted[i], slots[i].slot).value_or(slots[i]);
    return slots;
}

// ---- drones and charges

static std::vector<DroneSize> drone_sizes(const HullDef& hull, DroneRole role) {
    if (role == DroneRole::MINING) return {DroneSize::LIGHT, DroneSize::MEDIUM, DroneSize::HEAVY};
    // Bandwidth for each drone when the full number flies: 125 for 5 drones gives 25, which allows
    // heavy ones, 50 gives 10 for medium, and 25 gives 5 for light only. plan_drones has ruled out
    // a maximum of 0 before this division.
    const double each = GameData::drone_bandwidth(hull) / GameData::max_drones(hull);
    std::vector<DroneSize> sizes;
    if (each >= 25 && GameData::fighter_ok(hull)) sizes.push_back(DroneSize::FIGHTER);
    if (each >= 25) sizes.push_back(DroneSize::HEAVY);
    if (each >= 10) sizes.push_back(DroneSize::MEDIUM);
    sizes.push_back(DroneSize::LIGHT);
    return sizes;
}

// The dearest first.
static std::vector<const DroneDef*> drones_of(DroneRole role, DroneSize size, const FitSupplies& supplies) {
    std::vector<const DroneDef*> drones;
    for (const DroneDef& drone : GameData::DRONES)
        if (drone.role == role && drone.size == size && !drone.npc &&
            (supplies.has(drone.id) > 0 || supplies.for_sale(drone) > 0))
            drones.push_back(&drone);
    std::ranges::stable_sort(drones, std::greater(), &DroneDef::price);
    return drones;
}

// As many as fly together, of the first size that there is. Where that runs out, the next one goes on.
static std::vector<PlanDrone> plan_drones(const HullDef& hull, HullRole role, const FitSupplies& supplies) {
    const double bandwidth = GameData::drone_bandwidth(hull), bay = GameData::drone_bay(hull);
    long long most = GameData::max_drones(hull), planned = 0;
    if (bandwidth < 5 || bay < 5 || most <= 0) return {};
    const DroneRole work = role == HullRole::MINING ? DroneRole::MINING : DroneRole::COMBAT;
    std::vector<PlanDrone> lines;
    const auto add = [&](const DroneDef& drone, long long units, bool owned) {
        // `most` can fall below `planned` when a later size is heavier. Then this is negative and
        // nothing is added.
        const long long n = std::min(most - planned, units);
        if (n <= 0) return;
        lines.push_back({drone.id, n, owned ? 0 : n});
        planned += n;
    };
    for (const DroneSize size : drone_sizes(hull, work)) {
        const auto drones = drones_of(work, size, supplies);
        // Each drone of the size lowers the limit, as if all were like the most demanding one, so
        // mixed lines still fit. Bandwidth 50 and bay 30, with a drone that takes 10 of each, give
        // min(5, 5, 3) = 3. The lower limit also stays for later sizes.
        for (const DroneDef* drone : drones)
            most = std::min({most, to_int64(bandwidth / drone->bandwidth), to_int64(bay / drone->volume)});
        // Owned units go before bought ones within a size only: a drone on sale of an earlier size
        // comes before an owned one of a later size.
        for (const DroneDef* drone : drones) add(*drone, supplies.has(drone->id), true);
        for (const DroneDef* drone : drones) add(*drone, supplies.for_sale(*drone), false);
    }
    return lines;
}

static std::vector<PlanAmmo> plan_ammo(const std::vector<PlanSlot>& slots, const FitSupplies& supplies) {
    std::vector<PlanAmmo> lines;
    if (!supplies.market) return lines;
    // NONE counts as seen from the start, so modules without charges are skipped by the same test
    // that skips a repeated type.
    std::vector<WeaponType> seen{WeaponType::NONE};
    for (const PlanSlot& slot : slots) {
        const WeaponType type = GameData::weapon_ammo_type(slot.id);
        if (std::ranges::find(seen, type) != seen.end()) continue;
        seen.push_back(type);
        std::vector<std::string_view> charges = GameData::ammo_of_type(type);
        // A single unit of any charge of this type is enough for nothing to be bought.
        if (std::ranges::any_of(charges, [&](std::string_view id) { return supplies.has(id) > 0; })) continue;
        std::erase_if(charges, [&](std::string_view id) { return supplies.in_stock(id) <= 0; });
        if (charges.empty()) continue;
        const auto price = [](std::string_view id) { return GameData::AMMO[id].price; };
        const std::string_view cheapest = *std::ranges::min_element(charges, {}, price);
        const long long wanted = type == WeaponType::SIEGE ? SIEGE_FUEL : GameData::AMMO_BATCH;
        // With 100 wanted, 40 left and a price of 5, the line is 40 units for 200.
        const long long n = std::min(wanted, supplies.in_stock(cheapest));
        lines.push_back({cheapest, n, price(cheapest) * n});
    }
    return lines;
}

// ---- the plan

static void add_up(FitPlan& plan) {
    // Two bought modules, three bought drones and one line of charges make n_buy 6, however many
    // charges the line holds. Owned slots have price 0 and add nothing.
    plan.cost = plan.n_buy = 0;
    for (const PlanSlot& slot : plan.slots) {
        plan.cost += slot.price;
        plan.n_buy += slot.src == PlanSlot::BUY;
    }
    for (const PlanDrone& line : plan.drones) {
        plan.cost += line.buy * GameData::DRONES[line.id].price;
        plan.n_buy += line.buy;
    }
    for (const PlanAmmo& line : plan.ammo) plan.cost += line.price;
    plan.n_buy += std::ssize(plan.ammo);
}

FitPlan make_fit_plan(const HullDef& hull, const FitSupplies& supplies, bool flight) {
    FitPlan plan;
    plan.hull = hull.id;
    plan.profile = hull_profile(hull);
    plan.flight = flight;
    plan.market = supplies.market;
    plan.slots = plan_slots(hull, plan.profile, supplies);
    if (!flight) {
        plan.drones = plan_drones(hull, plan.profile.role, supplies);
        plan.ammo = plan_ammo(plan.slots, supplies);
    }
    add_up(plan);
    return plan;
}

// Merges by id, so two slots with the same bought module give a count of 2. Charges go in by units
// here, unlike in n_buy.
ItemCounts purchases(const FitPlan& plan) {
    ItemCounts bought;
    for (const PlanSlot& slot : plan.slots)
        if (slot.src == PlanSlot::BUY) ++bought[slot.id];
    for (const PlanDrone& line : plan.drones)
        if (line.buy > 0) bought[line.id] += line.buy;
    for (const PlanAmmo& line : plan.ammo) bought[line.id] += line.n;
    return bought;
}

} // namespace kt
