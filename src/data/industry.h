#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/table.h"
#include "engine/base/json.h"
#include "engine/base/ordered_map.h"

namespace kt {

class Image;
class SpaceGame;

struct MaterialDef {
    std::string_view id, name;
    std::string_view ore; // refined into it
    int price = 0; // stations pay it in full
};

// A kind of place where jobs run and ore is refined.
struct FacilityDef {
    std::string_view id, name;
    double mat = 1; // factor on a job's materials, not on its components
    double time = 1; // factor on a job's duration
    double fee = 0; // share of the product's value, paid when a job starts
    double refine = 1; // share of the full yield
    double refine_fee = 0; // share of the material's value
    int slots = 0; // jobs at once in one place
};

struct BlueprintDef {
    std::string id; // "bp_" and the product's id
    std::string_view product;
    int qty = 1; // made per run
    double time = 0; // seconds per run
    ItemCounts mats; // per run: materials, then components
    long long price = 0;
    long long value = 0; // of what one run makes
    bool rare = false;
};

// A running job. Its clock is the wall clock, so it goes on while the game is closed.
struct IndustryJob {
    long long uid = 0;
    std::string bp;
    long long runs = 1;
    double start = 0, end = 0; // Unix seconds
    std::string fac; // name of the station or structure, by which its job slots are counted
    std::string ftype = "station";
    std::string system;
    ItemCounts mats; // taken at the start; a cancelled job gives them back
};

struct RefineQuote {
    long long used = 0; // ore units, always whole batches
    long long made = 0; // material units
    long long fee = 0;
};

// Manufacturing and refining: what is made of what, where, how long it takes and what it costs. Functions that take a
// blueprint id need one that `is_blueprint` accepts; others get an empty answer.
class Industry {
public:
    static constexpr double MAT_VOLUME = 0.05, BP_VOLUME = 0.1; // m3 each
    static constexpr int REFINE_BATCH = 100; // ore units
    static constexpr int REFINE_YIELD = 10; // material units per batch at full efficiency
    static constexpr int AMMO_RUN = 500;
    static constexpr int MAX_RUNS = 100;
    static constexpr double RARE_PRICE_MULT = 3;

    static const Table<MaterialDef> MATERIALS;
    static const Table<FacilityDef> FACILITIES; // "station", "outpost", "citadel"
    static constexpr std::string_view COMPONENTS[] = {"salvaged_alloy", "encrypted_databank", "navigation_relic"};

    // Materials and blueprints.
    static bool is_material(std::string_view id) { return MATERIALS.has(id); }
    static std::string_view material_of_ore(std::string_view ore); // "" when nothing is made from it
    static const Table<BlueprintDef>& blueprints(); // what can be built, in the order of the catalogue
    static std::vector<BlueprintDef> _build_blueprints();
    static bool is_blueprint(std::string_view id) { return id.starts_with("bp_") && blueprints().has(id); }
    static std::string bp_of(std::string_view product); // whether or not there is such a blueprint
    static std::string_view product_of(std::string_view bp);
    static std::string bp_name(std::string_view bp);
    static long long sell_price(std::string_view id); // of a material or a blueprint
    static long long product_value(std::string_view bp);
    static bool sold_in(std::string_view region, std::string_view bp);

    // Places. Every unknown type counts as an NPC station.
    static const FacilityDef& facility(std::string_view type);
    static std::string facility_summary(std::string_view type);

    // What a job takes.
    static ItemCounts job_mats(std::string_view bp, long long runs, std::string_view facility_type);
    static double job_time(std::string_view bp, long long runs, std::string_view facility_type);
    static long long job_fee(std::string_view bp, long long runs, std::string_view facility_type);
    static double job_progress(const IndustryJob& job); // from 0 to 1
    static double now(); // Unix seconds
    static std::string fmt_time(double seconds); // "1:45", from an hour up "2h 05m"

    static Json job_to_save(const IndustryJob& job);
    // Nothing when the blueprint no longer exists. A retired hull's blueprint becomes its successor's.
    static std::optional<IndustryJob> job_from_save(const Json& saved);

    // What refining up to `units` of an ore gives at a kind of place.
    static RefineQuote refine_quote(std::string_view facility_type, std::string_view ore, long long units);

    // A drawn icon for a material or a blueprint; empty for any other id.
    static Image make_icon(std::string_view id);

    // What follows acts on the running game.

    static std::string facility_type(const SpaceGame& g); // "" in space
    static int jobs_at(const SpaceGame& g, std::string_view facility_name);
    static bool owns(const SpaceGame& g, std::string_view bp);
    static bool unlock(SpaceGame& g, std::string_view bp); // false when unknown or unlocked before
    static std::vector<std::string> owned_list(const SpaceGame& g); // sorted by name
    // Units in the hangar and the cargo hold.
    static long long have(const SpaceGame& g, std::string_view id);

    static std::string start_refusal(const SpaceGame& g, std::string_view bp, long long runs);
    static bool start_job(SpaceGame& g, std::string_view bp, long long runs);
    static void cancel_job(SpaceGame& g, long long uid);
    static void tick(SpaceGame& g); // delivers what is finished
    // Where it delivers: its facility, or the default place for a job that names none.
    static std::string job_loc(const SpaceGame& g, const IndustryJob& job);
    static void load_jobs(SpaceGame& g, const Json& save);
    static void buy_blueprint(SpaceGame& g, std::string_view bp);

    struct Migrated {
        int unlocked = 0, spare = 0;
        long long refund = 0;
    };
    // Blueprints that lie in stores as items become unlocks; spare copies are refunded by the caller.
    static Migrated migrate_items(SpaceGame& g, const std::vector<ItemCounts*>& stores);

    static ItemCounts ore_on_hand(const SpaceGame& g);
    static RefineQuote refine_quote(const SpaceGame& g, std::string_view ore, long long units);
    static void refine(SpaceGame& g, std::string_view ore, long long units = -1); // all that is held by default
    static void refine_all(SpaceGame& g);
};

} // namespace kt
