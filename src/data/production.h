#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "data/table.h"

namespace kt {

class Image;

struct MaterialDef {
    std::string_view id, name;
    std::string_view ore; // refined into it
    int price = 0; // stations pay it in full
};

// A kind of place where jobs run and ore is refined.
struct FacilityDef {
    std::string_view id, name;
    double materials = 1; // factor on a job's materials, not on its components
    double time = 1; // factor on a job's duration
    double fee = 0; // share of the product's value, paid when a job starts
    double refine = 1; // share of the full yield
    double refine_fee = 0; // share of the material's value
    int slots = 0; // jobs at once in one place
};

struct BlueprintDef {
    std::string id; // "bp_" and the product's id
    std::string_view product;
    int per_run = 1; // units of the product
    double time = 0; // seconds per run
    ItemCounts materials; // per run; components stand at the end
    long long price = 0;
    long long value = 0; // of what one run makes
    bool rare = false;
};

struct RefineQuote {
    long long used = 0; // ore units, always whole batches
    long long made = 0; // material units
    long long fee = 0;
};

// The rules of manufacturing and refining: what is made of what, where, how long it takes and what it costs. Functions
// that take the id of a blueprint need one that `is_blueprint` accepts; others get an empty answer. What the player makes
// stands in `game/industry.h`.
namespace Production {

inline constexpr double MATERIAL_VOLUME = 0.05, BLUEPRINT_VOLUME = 0.1; // m3 each
inline constexpr int REFINE_BATCH = 100; // ore units
inline constexpr int REFINE_YIELD = 10; // material units per batch at full efficiency
inline constexpr int AMMO_RUN = 500;
inline constexpr int MAX_RUNS = 100;
inline constexpr double RARE_PRICE_MULT = 3;

extern const Table<MaterialDef> MATERIALS;
extern const Table<FacilityDef> FACILITIES; // "station", "outpost", "citadel"
inline constexpr std::string_view COMPONENTS[] = {"salvaged_alloy", "encrypted_databank", "navigation_relic"};

// Materials and blueprints.
inline bool is_material(std::string_view id) { return MATERIALS.has(id); }
std::string_view material_of_ore(std::string_view ore); // "" when nothing is made from it
const Table<BlueprintDef>& blueprints(); // what can be built, in the order of the catalogue
std::vector<BlueprintDef> build_blueprints();
inline bool is_blueprint(std::string_view id) { return id.starts_with("bp_") && blueprints().has(id); }
std::string blueprint_of(std::string_view product); // whether or not there is such a blueprint
std::string_view product_of(std::string_view blueprint);
long long sell_price(std::string_view id); // of a material or a blueprint
long long product_value(std::string_view blueprint);
bool sold_in(std::string_view region, std::string_view blueprint);

// Places. Every unknown type counts as an NPC station.
const FacilityDef& facility(std::string_view type);
std::string facility_summary(std::string_view type);

// What a job takes.
ItemCounts job_materials(std::string_view blueprint, long long runs, std::string_view facility_type);
double job_time(std::string_view blueprint, long long runs, std::string_view facility_type); // seconds
long long job_fee(std::string_view blueprint, long long runs, std::string_view facility_type);

// What refining up to `units` of an ore gives at a kind of place.
RefineQuote refine_quote(std::string_view facility_type, std::string_view ore, long long units);

// A drawn icon for a material or a blueprint; empty for any other id.
Image make_icon(std::string_view id);

} // namespace Production

} // namespace kt
