/*
 * Carries out blueprint purchases, production jobs and ore refining on the state held in
 * `SpaceGame`: its unlocked blueprints, its list of jobs and its id counter. Buying, starting a
 * job and refining ask a refusal function first, then move goods and credits, and finish with
 * `changed`. `start_job` puts a job on the list; `cancel_job` and `tick` take it off and use
 * `job_loc` to find the hangar for its goods. `load_jobs` rebuilds the list and also unlocks the
 * blueprints its jobs use.
 */
#include "game/industry/industry.h"

#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/industry/structures.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"

namespace kt {

static constexpr Color FINISHED{0.5, 1.0, 0.6}; // the message about finished goods

// Tells who shows the goods, and saves. While docked the first already does the second.
static void changed(SpaceGame& g) {
    g.goods_changed();
    if (!g.is_docked()) g.save();
}

std::string Industry::facility_type(const SpaceGame& g) {
    if (!g.is_docked()) return "";
    // Null means that the place is not one of the structures, so it is treated as a plain station.
    const StructureDef* own = Structures::def_of(g.travel.docked_at);
    return std::string(own ? own->id : "station");
}

long long Industry::have(const SpaceGame& g, std::string_view id) {
    // Adds up the same two stores that `take` is given below, so an amount checked against this
    // sum can be taken in full.
    return g.stores.count(Store::HANGAR, id) + g.stores.count(Store::HOLD, id);
}

// Takes goods out of `first`, and what it lacks from `second`.
static void take(SpaceGame& g, Store first, Store second, std::string_view id, long long count) {
    // For 100 units with 70 in the first store, 70 come from there and 30 from the second. A
    // shortage in both isn't reported, so callers check with `have` beforehand.
    const long long taken = g.stores.take(first, id, count);
    g.stores.take(second, id, count - taken);
}

// ---- blueprints

bool Industry::owns(const SpaceGame& g, std::string_view bp) { return g.bp_unlocks.contains(bp); }

bool Industry::unlock(SpaceGame& g, std::string_view bp) {
    // The id is brought up to date before it is stored, and a second unlock of the same blueprint
    // returns false.
    const std::string id = GameData::current_item(bp);
    return is_blueprint(id) && g.bp_unlocks.insert(id).second;
}

std::vector<std::string> Industry::owned_list(const SpaceGame& g) {
    std::multimap<std::string, std::string> by_name;
    // Entries that are not known blueprints are left out of the list but stay in the set. The
    // multimap sorts by shown name and keeps blueprints that share one.
    for (const std::string& bp : g.bp_unlocks)
        if (is_blueprint(bp)) by_name.emplace(bp_name(bp), bp);
    std::vector<std::string> list;
    for (const auto& [name, bp] : by_name) list.push_back(bp);
    return list;
}

Refusal Industry::bp_refusal(const SpaceGame& g, std::string_view bp) {
    // Comes first because the lookups below need a known blueprint. The refusal for lack of
    // credits comes last, when the purchase is otherwise possible.
    if (!is_blueprint(bp)) return "Unknown blueprint";
    if (!g.is_docked()) return "Dock at an NPC station to buy";
    if (const Refusal no = g.trade.market_refusal()) return no;
    if (owns(g, bp)) return "You already own " + bp_name(bp);
    if (!sold_in(GameData::system_region(g.pilot.system), bp)) return bp_name(bp) + " isn't sold here";
    return g.account.refusal(blueprints()[bp].price);
}

void Industry::buy_blueprint(SpaceGame& g, std::string_view bp) {
    const BlueprintDef* blueprint = blueprints().find(bp);
    // An unknown blueprint returns silently here. For a known one the refusal decides, before
    // anything is paid.
    if (!blueprint || g.refused(bp_refusal(g, bp))) return;
    const std::string name = bp_name(bp);
    g.account.pay(blueprint->price, "Bought " + name);
    unlock(g, bp);
    g.msg(strf("Unlocked %s for good. Start jobs from the Industry window {@industry}.", name), MsgColor::TRADE);
    changed(g);
}

// Replaces blueprint items in the given stores with unlocks, and counts the copies that weren't
// needed. The refund is only reported in the result; no credits move here.
Industry::Migrated Industry::migrate_items(SpaceGame& g, const std::vector<ItemCounts*>& stores) {
    constexpr long long MOST_COPIES = 10000; // more is damage
    Migrated result;
    for (ItemCounts* store : stores) {
        for (const auto& [id, count] : *store) {
            if (!is_blueprint(id)) continue;
            // The limit is applied before the cast, so a huge count can't overflow the int.
            const int copies = static_cast<int>(std::min(count, MOST_COPIES));
            // One copy is used up if it unlocks something. Three copies of a blueprint already
            // owned are all spare, and at a price of 800 they add 3 x 400 = 1,200 to the refund.
            const int spare = unlock(g, id) ? copies - 1 : copies;
            result.unlocked += copies - spare;
            result.spare += spare;
            result.refund += spare * (blueprints()[id].price / 2);
        }
        // Waits until the loop is over, since erasing inside it would break the iteration. It goes
        // by the prefix alone, so unknown blueprints are removed too.
        store->erase_if([](const auto& item) { return item.first.starts_with("bp_"); });
    }
    return result;
}

// ---- jobs

int Industry::jobs_at(const SpaceGame& g, std::string_view facility_name) {
    // Jobs that are finished but not yet delivered are still on the list and count as well.
    return static_cast<int>(std::ranges::count(g.industry_jobs, facility_name, &IndustryJob::fac));
}

std::string Industry::job_loc(const SpaceGame& g, const IndustryJob& job) {
    // A job that names no place uses the pilot's base. One that lacks only the system is looked
    // for in the pilot's current one.
    if (job.fac.empty()) return g.pilot.base();
    return station_key(job.system.empty() ? g.pilot.system : job.system, job.fac);
}

// Returns the first obstacle found, or an empty refusal if the job can start. It changes nothing
// and doesn't limit `runs`, which `start_job` does before asking.
Refusal Industry::start_refusal(const SpaceGame& g, std::string_view bp, long long runs) {
    if (!g.is_docked()) return "Dock at a station or one of your structures";
    if (!is_blueprint(bp)) return "Unknown blueprint";
    if (!owns(g, bp)) return "Blueprint not unlocked (buy it at an NPC station)";
    const std::string place = facility_type(g);
    const int slots = facility(place).slots;
    // Slots are counted by the name of the station, while their number depends on the kind of
    // place. With 2 slots, the third job is refused.
    if (jobs_at(g, g.pilot.station) >= slots) return strf("All %d job slots here are busy", slots);
    const std::string_view product = product_of(bp);
    // The licence matters only for products that are ships.
    if (GameData::SHIPS.has(product) && !g.licenses.may_fly(product))
        return {"Locked: needs the " + GameData::license_name(GameData::ship_license(product)), Refusal::LICENSE};
    // The amounts depend on the runs and the kind of place, so `start_job` must use the same two
    // values when it takes the goods.
    for (const auto& [id, need] : job_mats(bp, runs, place))
        if (have(g, id) < need)
            return strf("Not enough %s (%s / %s)", GameData::item_name(id), GameData::fmt_num(have(g, id)),
                        GameData::fmt_num(need));
    // Credits equal to the fee are enough.
    if (g.account.credits < job_fee(bp, runs, place)) return {"Not enough credits for the install fee", Refusal::MONEY};
    return {};
}

// "5,000 x Iron Slug"
static std::string output_text(const IndustryJob& job, bool name_first) {
    // Needs a known blueprint; `deliver` makes sure of that before it calls this.
    const BlueprintDef& blueprint = Industry::blueprints()[job.bp];
    const std::string name = GameData::item_name(blueprint.product);
    const std::string count = GameData::fmt_num(blueprint.qty * job.runs);
    return name_first ? strf("%s x %s", name, count) : strf("%s x %s", count, name);
}

bool Industry::start_job(SpaceGame& g, std::string_view bp, long long runs) {
    // A request for 0 runs becomes 1, and one above the limit becomes the limit. The check and the
    // costs below all see this number.
    runs = std::clamp(runs, 1ll, static_cast<long long>(MAX_RUNS));
    if (const Refusal why = start_refusal(g, bp, runs)) {
        g.msg("Can't start job: " + why.text, MsgColor::WARNING);
        return false;
    }
    const std::string place = facility_type(g);
    const double duration = job_time(bp, runs, place);
    // What is taken is written into the job, so a cancelled job can return exactly that, whatever
    // the recipe says by then.
    IndustryJob job{.uid = g.next_job_uid++,
                    .bp = std::string(bp),
                    .runs = runs,
                    .start = now(),
                    .fac = g.pilot.station,
                    .ftype = place,
                    .system = g.pilot.system,
                    .mats = job_mats(bp, runs, place)};
    job.end = job.start + duration;
    const std::string output = output_text(job, true);
    // The hangar is used up first, and the hold covers the rest.
    for (const auto& [id, count] : job.mats) take(g, Store::HANGAR, Store::HOLD, id, count);
    const long long fee = job_fee(bp, runs, place);
    if (fee > 0) g.account.pay(fee, "Industry job fee: " + output);
    g.msg(strf("Job started at %s: %s, ready in %s", job.fac, output, fmt_time(duration)), MsgColor::INFO);
    // Moving the job empties it, so the message above has to be built before this.
    g.industry_jobs.push_back(std::move(job));
    changed(g);
    return true;
}

void Industry::cancel_job(SpaceGame& g, long long uid) {
    const auto found = std::ranges::find(g.industry_jobs, uid, &IndustryJob::uid);
    // Nothing happens for an id that isn't on the list, such as that of a job already delivered or
    // cancelled.
    if (found == g.industry_jobs.end()) return;
    // Saved from the erase that follows, because its materials and place are needed afterwards.
    const IndustryJob job = std::move(*found);
    g.industry_jobs.erase(found);
    ItemCounts& hangar = g.stores.hangar_at(job_loc(g, job));
    // Adds to what already lies in the hangar of the job's place. The fee stays paid.
    for (const auto& [id, count] : job.mats) hangar[id] += count;
    g.msg(strf("Job cancelled. The materials are back in your hangar at %s.", job.fac), MsgColor::TRADE);
    changed(g);
}

static void deliver(SpaceGame& g, const IndustryJob& job) {
    const BlueprintDef* blueprint = Industry::blueprints().find(job.bp);
    // Without a known blueprint there is nothing to deliver, and the job is dropped by `tick` all
    // the same.
    if (!blueprint) return;
    const std::string loc = Industry::job_loc(g, job);
    const long long count = blueprint->qty * job.runs;
    const bool ship = GameData::SHIPS.has(blueprint->product);
    if (ship)
        for (long long i = 0; i < count; ++i) g.ships.add(blueprint->product, {}, loc);
    else
        g.stores.hangar_at(loc)[blueprint->product] += count;
    g.msg(strf("Job complete at %s: %s delivered to your %s.", job.fac, output_text(job, false),
               ship ? "ship hangar" : "hangar"),
          FINISHED);
}

void Industry::tick(SpaceGame& g) {
    if (g.industry_jobs.empty()) return;
    const double time = now();
    // Unfinished jobs keep their order at the front, and `done` is the tail behind them. At time
    // 500, a job ending at 500 is finished and one ending at 501 is not.
    const auto done = std::ranges::stable_partition(g.industry_jobs, [&](const auto& job) { return job.end > time; });
    if (done.empty()) return;
    // The finished jobs leave the shared list before any is delivered, and `changed` then runs
    // once for the whole batch.
    const std::vector<IndustryJob> finished(done.begin(), done.end());
    g.industry_jobs.erase(done.begin(), done.end());
    for (const IndustryJob& job : finished) deliver(g, job);
    changed(g);
}

void Industry::load_jobs(SpaceGame& g, const Json& save) {
    g.industry_jobs.clear();
    constexpr long long MOST_UIDS = 1'000'000'000'000;
    // Keeps a damaged counter from starting below 1 or so high that counting on could overflow.
    // Zero must not be given out, since below it marks a job without an id.
    g.next_job_uid = std::clamp(json_int64(save, "next_job_uid", 1), 1ll, MOST_UIDS);
    for (const Json& saved : json_list(save, "industry_jobs")) {
        auto job = job_from_save(saved);
        if (!job) continue;
        unlock(g, job->bp);
        // An id that is missing or already in use is replaced, because `cancel_job` searches by
        // it. If the counter is 3 and two jobs both have 4, the first moves the counter to 5, and
        // the second becomes 5 and moves it to 6.
        if (job->uid == 0 || std::ranges::count(g.industry_jobs, job->uid, &IndustryJob::uid))
            job->uid = g.next_job_uid;
        g.next_job_uid = std::max(g.next_job_uid, job->uid + 1);
        g.industry_jobs.push_back(std::move(*job));
    }
}

// ---- refining

ItemCounts Industry::ore_on_hand(const SpaceGame& g) {
    ItemCounts ores;
    for (const OreDef& ore : GameData::ORES)
        if (const long long units = have(g, ore.id)) ores[ore.id] = units;
    return ores;
}

RefineQuote Industry::refine_quote(const SpaceGame& g, std::string_view ore, long long units) {
    const long long held = have(g, ore);
    // Negative units stand for all that is held, and larger requests are cut down: 300 asked with
    // 120 held is quoted for 120.
    return refine_quote(facility_type(g), ore, units < 0 ? held : std::min(units, held));
}

Refusal Industry::refine_refusal(const SpaceGame& g, std::string_view ore, long long units) {
    if (!g.is_docked()) return "Dock to refine ore";
    const RefineQuote quote = refine_quote(g, ore, units);
    // Zero used means less than one full batch, which is refused before the fee is looked at.
    if (quote.used == 0) return strf("Refining works in batches of %d %s", REFINE_BATCH, ore);
    if (g.account.credits < quote.fee) return {"Not enough credits for the refining fee", Refusal::MONEY};
    return {};
}

void Industry::refine(SpaceGame& g, std::string ore, long long units) {
    if (g.refused(refine_refusal(g, ore, units))) return;
    // The same quote that passed the check, as neither the ore nor the place has changed in
    // between.
    const RefineQuote quote = refine_quote(g, ore, units);
    const std::string material(material_of_ore(ore)), name = GameData::item_name(material);
    const std::string made = GameData::fmt_num(quote.made);
    const std::string refined = strf("Refined %s %s", GameData::fmt_num(quote.used), ore);
    // The hold is emptied before the hangar, the other way round than for job materials. Ore
    // beyond the full batches isn't touched.
    take(g, Store::HOLD, Store::HANGAR, ore, quote.used);
    // The result goes to the hangar even when the ore came from the hold.
    g.stores.hangar()[material] += quote.made;
    if (quote.fee > 0) g.account.pay(quote.fee, strf("Refining fee: %s x %s", made, name));
    g.msg(strf("%s into %s %s (in your hangar)", refined, made, name), FINISHED);
    changed(g);
}

void Industry::refine_all(SpaceGame& g) {
    const SpaceGame::ActionClaim claim(g);
    // Loops over a separate list, so the stores may change during refining. Ores without a full
    // batch are passed over quietly, and a refusal for one ore, such as for the fee, doesn't stop
    // the next.
    for (const auto& [ore, units] : ore_on_hand(g))
        if (refine_quote(g, ore, units).used > 0) refine(g, ore, units);
}

} // namespace kt
