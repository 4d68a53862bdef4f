/*
 * Works out what industry jobs and refining need, cost and give. The kind of facility scales
 * materials, time, fee and yield, and each calculation fetches its row through facility(). Jobs
 * carry their start and end as clock times, so progress is computed on demand and not counted up.
 * job_to_save and job_from_save must agree on their keys, and loading limits what a damaged save
 * can bring in.
 */
#include "data/blueprints.h"

#include <nlohmann/json.hpp>

#include "data/data.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

namespace kt {

// clang-format off
constinit const Table<MaterialDef> Industry::MATERIALS{[] { return std::vector<MaterialDef>{
    {"mat_ferrosteel", "Ferrosteel", "Ferrite", 15},
    {"mat_cobalt", "Cobalt Alloy", "Cobaltine", 40},
    {"mat_lumen", "Lumen Crystal", "Lumenite", 100},
    {"mat_void", "Void Matrix", "Voidglass", 300},
}; }};

// The mat, time, fee and refine columns are factors: mat 1.1 means 10% more materials and refine
// 0.78 a yield of 78%. The station row must stay, because facility() falls back on it.
constinit const Table<FacilityDef> Industry::FACILITIES{[] { return std::vector<FacilityDef>{
    {.id = "station", .name = "NPC station", .mat = 1.1, .time = 1.0, .fee = 0.03, .refine = 0.78, .refine_fee = 0.05,
     .slots = 2},
    {.id = "outpost", .name = "Outpost", .mat = 1.0, .time = 0.8, .fee = 0.01, .refine = 0.88, .slots = 4},
    {.id = "citadel", .name = "Citadel", .mat = 0.85, .time = 0.6, .refine = 0.96, .slots = 8},
}; }};
// clang-format on

std::string_view Industry::material_of_ore(std::string_view ore) {
    // An ore that no material is made from gives an empty id, which refine_quote tests for.
    for (const MaterialDef& material : MATERIALS)
        if (material.ore == ore) return material.id;
    return "";
}

// Materials sell at their full price, blueprints at half of theirs, rounded down.
long long Industry::sell_price(std::string_view id) {
    const MaterialDef* material = MATERIALS.find(id);
    return material ? material->price : blueprints()[id].price / 2;
}

// An unknown type counts as an NPC station, so callers get a usable row in any case.
const FacilityDef& Industry::facility(std::string_view type) {
    const FacilityDef* found = FACILITIES.find(type);
    return found ? *found : FACILITIES["station"];
}

std::string Industry::facility_summary(std::string_view type) {
    const FacilityDef& f = facility(type);
    // For an outpost: 4 job slots, materials x1.00, job time x0.80, install fee 1%, refining 88%.
    return strf("%d job slots · materials x%.2f · job time x%.2f · install fee %d%% · refining %d%%", f.slots, f.mat,
                f.time, round_half_away(f.fee * 100), round_half_away(f.refine * 100));
}

// ---- jobs

// Products such as 10 x 1.1 come out a hair above the whole number that they mean.
static constexpr double HAIR = 0.0001;

// The factor applies to all runs together and is rounded up once. 3 pieces at 0.85 need 3 for one
// run, but 26 for ten, not 30. For 10 x 1.1, taking off HAIR keeps the result at 11 instead of 12.
// Components are needed in full, whatever the facility.
ItemCounts Industry::job_mats(std::string_view bp, long long runs, std::string_view facility_type) {
    const double factor = facility(facility_type).mat;
    ItemCounts needs;
    for (const auto& [id, count] : blueprints()[bp].mats) {
        const double total = static_cast<double>(count) * static_cast<double>(runs);
        needs[id] = to_int64(is_material(id) ? std::ceil(total * factor - HAIR) : total);
    }
    return needs;
}

double Industry::job_time(std::string_view bp, long long runs, std::string_view facility_type) {
    return blueprints()[bp].time * static_cast<double>(runs) * facility(facility_type).time;
}

// A share of what the products are worth: two runs of value 5,000 at 3% cost 300.
long long Industry::job_fee(std::string_view bp, long long runs, std::string_view facility_type) {
    const double value = static_cast<double>(product_value(bp)) * static_cast<double>(runs);
    return to_int64(round_half_away(value * facility(facility_type).fee));
}

double Industry::now() { return Clock::unix_time(); }

double Industry::job_progress(const IndustryJob& job) {
    // A length of at least one second avoids dividing by zero when start and end are the same. A
    // job of 100 seconds that began 25 seconds ago gives 0.25.
    return clamp01((now() - job.start) / std::max(1.0, job.end - job.start));
}

std::string Industry::fmt_time(double seconds) {
    // Rounded up, so that 0:00 appears only once the time is over. 59.2 seconds read 1:00, 3,725
    // read 1h 02m, and negative times read 0:00.
    const long long whole = std::max(0ll, to_int64(std::ceil(seconds)));
    if (whole >= 3600) return strf("%dh %02dm", whole / 3600, whole / 60 % 60);
    return strf("%d:%02d", whole / 60, whole % 60);
}

Json Industry::job_to_save(const IndustryJob& job) {
    Json mats = Json::object();
    for (const auto& [id, count] : job.mats) mats[id] = count;
    return {{"uid", job.uid}, {"bp", job.bp},       {"runs", job.runs},     {"start", job.start}, {"end", job.end},
            {"fac", job.fac}, {"ftype", job.ftype}, {"system", job.system}, {"mats", mats}};
}

// Gives nothing for a value that is no object or names no known blueprint. Other missing fields
// get a default: one run, or an NPC station as facility.
std::optional<IndustryJob> Industry::job_from_save(const Json& saved) {
    if (!saved.is_object()) return std::nullopt;
    IndustryJob job;
    job.bp = GameData::current_item(json_text(saved, "bp"));
    // Must come before product_of below, which needs a blueprint that exists.
    if (!is_blueprint(job.bp)) return std::nullopt;
    // Damaged numbers must neither overflow later nor fill the hangar with ships for ever.
    constexpr long long MOST = 1'000'000'000'000;
    const bool makes_ships = GameData::SHIPS.has(product_of(job.bp));
    job.runs = std::clamp(json_int64(saved, "runs", 1), 1ll, makes_ships ? MAX_RUNS : MOST);
    job.uid = std::clamp(json_int64(saved, "uid"), 0ll, MOST);
    job.start = json_real(saved, "start");
    job.end = json_real(saved, "end");
    job.fac = json_text(saved, "fac");
    job.ftype = json_text(saved, "ftype", "station");
    job.system = json_text(saved, "system");
    for (const auto& [id, count] : json_object(saved, "mats").items())
        job.mats[id] = std::clamp(as_int64(count), 0ll, MOST);
    return job;
}

// ---- refining

RefineQuote Industry::refine_quote(std::string_view facility_type, std::string_view ore, long long units) {
    const FacilityDef& place = facility(facility_type);
    const MaterialDef& material = MATERIALS[material_of_ore(ore)];
    if (material.id.empty()) return {};
    // Only full batches are refined. The quote returns the units really used, so a remainder stays
    // with the player, and a negative count gives zero.
    const long long batches = std::max(0ll, units) / REFINE_BATCH;
    // HAIR is added here because the result is rounded down; job_mats rounds up and takes it off.
    const long long made = to_int64(std::floor(static_cast<double>(batches) * REFINE_YIELD * place.refine + HAIR));
    // Charged on what comes out: 88 Ferrosteel at 15 each with a fee of 5% cost 66.
    const double fee = static_cast<double>(made) * material.price * place.refine_fee;
    return {batches * REFINE_BATCH, made, to_int64(round_half_away(fee))};
}

} // namespace kt
