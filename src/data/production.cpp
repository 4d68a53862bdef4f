/*
 * Quotes what manufacturing and refining take and give. The job and refining functions look up the
 * facility and apply its factors to the numbers of a blueprint or an ore. Sums stay in floating
 * point until the end and are rounded once for the whole order: materials up, refined units down,
 * fees to the nearest whole.
 */
#include "data/production.h"

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

// clang-format off
constinit const Table<MaterialDef> Production::MATERIALS{[] { return std::vector<MaterialDef>{
    {"mat_ferrosteel", "Ferrosteel", "Ferrite", 15},
    {"mat_cobalt", "Cobalt Alloy", "Cobaltine", 40},
    {"mat_lumen", "Lumen Crystal", "Lumenite", 100},
    {"mat_void", "Void Matrix", "Voidglass", 300},
}; }};

// Fields left out keep the defaults of FacilityDef, so outposts and citadels refine without a fee
// and citadels start jobs for free. The "station" row has to stay, as facility() falls back on it.
constinit const Table<FacilityDef> Production::FACILITIES{[] { return std::vector<FacilityDef>{
    {.id = "station", .name = "NPC station", .materials = 1.1, .time = 1.0, .fee = 0.03, .refine = 0.78,
     .refine_fee = 0.05, .slots = 2},
    {.id = "outpost", .name = "Outpost", .materials = 1.0, .time = 0.8, .fee = 0.01, .refine = 0.88, .slots = 4},
    {.id = "citadel", .name = "Citadel", .materials = 0.85, .time = 0.6, .refine = 0.96, .slots = 8},
}; }};
// clang-format on

std::string_view Production::material_of_ore(std::string_view ore) {
    for (const MaterialDef& material : MATERIALS)
        if (material.ore == ore) return material.id;
    return "";
}

// An id that is not a material is taken for a blueprint, which sells for half its price, rounded
// down: 101 gives 50.
long long Production::sell_price(std::string_view id) {
    const MaterialDef* material = MATERIALS.find(id);
    return material ? material->price : blueprints()[id].price / 2;
}

const FacilityDef& Production::facility(std::string_view type) {
    const FacilityDef* found = FACILITIES.find(type);
    return found ? *found : FACILITIES["station"];
}

std::string Production::facility_summary(std::string_view type) {
    const FacilityDef& f = facility(type);
    return strf("%d job slots · materials x%.2f · job time x%.2f · install fee %d%% · refining %d%%", f.slots,
                f.materials, f.time, round_half_away(f.fee * 100), round_half_away(f.refine * 100));
}

// ---- jobs

// Products such as 10 x 1.1 come out a hair above the whole number that they mean.
static constexpr double HAIR = 0.0001;

// The facility's factor and the rounding apply to the whole job, so long jobs waste less. At a
// station, one unit per run needs ceil(11) = 11 for ten runs, but 2 for a single run. Components
// are not scaled and need exactly count times runs.
ItemCounts Production::job_materials(std::string_view blueprint, long long runs, std::string_view facility_type) {
    const double factor = facility(facility_type).materials;
    ItemCounts needs;
    for (const auto& [id, count] : blueprints()[blueprint].materials) {
        const double total = static_cast<double>(count) * static_cast<double>(runs);
        // 100 x 1.1 comes out slightly above 110 in floating point, and without HAIR the ceiling
        // would ask for 111.
        needs[id] = to_int64(is_material(id) ? std::ceil(total * factor - HAIR) : total);
    }
    return needs;
}

double Production::job_time(std::string_view blueprint, long long runs, std::string_view facility_type) {
    return blueprints()[blueprint].time * static_cast<double>(runs) * facility(facility_type).time;
}

// Takes the fee from the value of all that the job makes: 5 runs worth 1000 each cost 150 at a
// station's 0.03.
long long Production::job_fee(std::string_view blueprint, long long runs, std::string_view facility_type) {
    const double value = static_cast<double>(product_value(blueprint)) * static_cast<double>(runs);
    return to_int64(round_half_away(value * facility(facility_type).fee));
}

// ---- refining

RefineQuote Production::refine_quote(std::string_view facility_type, std::string_view ore, long long units) {
    const FacilityDef& place = facility(facility_type);
    const MaterialDef& material = MATERIALS[material_of_ore(ore)];
    if (material.id.empty()) return {};
    // A negative amount counts as none, and the division drops an unfinished batch: 250 units make
    // 2 batches, and the quote reports 200 as used.
    const long long batches = std::max(0ll, units) / REFINE_BATCH;
    // Those 2 batches at a station give 2 x 10 x 0.78 = 15.6, so 15 units. HAIR is added here
    // because a product just below a whole number would otherwise lose a unit.
    const long long made = to_int64(std::floor(static_cast<double>(batches) * REFINE_YIELD * place.refine + HAIR));
    // Charged on the units made, not on the ore: 15 Ferrosteel at 15 each and a share of 0.05 come
    // to 11.25, so 11.
    const double fee = static_cast<double>(made) * material.price * place.refine_fee;
    return {batches * REFINE_BATCH, made, to_int64(round_half_away(fee))};
}

} // namespace kt
