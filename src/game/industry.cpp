/*
 * Handles the player's blueprints, timed production jobs and ore refining. Buying, starting a job
 * and refining first ask a refusal method that changes nothing, and then move goods and credits
 * and save. `start_job` adds to `jobs`, while `cancel_job` and `deliver_finished` remove from it
 * and send goods to the hangar that `place_of` finds. A job is finished once the wall clock
 * reaches its end, so one that ran out while the game was closed is delivered by the next
 * `deliver_finished`. Loading rebuilds blueprints, jobs and the id counter together.
 */
#include "game/industry.h"

#include <nlohmann/json.hpp>

#include "data/production.h"
#include "engine/base/clock.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/core/saved_records.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/travel.h"

namespace kt {

static constexpr Color FINISHED{0.5, 1.0, 0.6}; // the message about finished goods
static constexpr long long MOST = 1'000'000'000'000; // of anything in a saved job; more is damage

// The divisor is at least 1, so a job whose start and end are equal doesn't divide by zero. With
// start 100, end 300 and the clock at 150 this gives 50 / 200 = 0.25; past the end it stays at 1.
double IndustryJob::progress() const { return clamp01((Clock::unix_time() - start) / std::max(1.0, end - start)); }

std::string Industry::facility_type() const {
    if (!_game.is_docked()) return "";
    // Null means that the place is not one of the structures, and it then counts as a plain
    // station.
    const StructureDef* own = Structures::type_of(_game.travel.docked_at);
    return std::string(own ? own->id : "station");
}

// ---- blueprints

bool Industry::unlock(std::string_view blueprint) {
    // Ids are brought up to date before they are stored, so an outdated id and its current one
    // count as the same blueprint. The result is true just for a blueprint that was newly added.
    const std::string id = GameData::current_item(blueprint);
    return Production::is_blueprint(id) && blueprints.insert(id).second;
}

std::vector<std::string> Industry::blueprints_by_name() const {
    // Sorts by the shown name instead of the id. A multimap, so that two blueprints with the same
    // name both stay in the list.
    std::multimap<std::string, std::string> by_name;
    for (const std::string& blueprint : blueprints) by_name.emplace(GameData::item_name(blueprint), blueprint);
    std::vector<std::string> list;
    for (const auto& [name, blueprint] : by_name) list.push_back(blueprint);
    return list;
}

Refusal Industry::buy_refusal(std::string_view blueprint) const {
    // Must come first: the name, region and price lookups below need a known blueprint. The price
    // is checked last, so a lack of credits is reported only when nothing else stands in the way.
    if (!Production::is_blueprint(blueprint)) return "Unknown blueprint";
    if (!_game.is_docked()) return "Dock at an NPC station to buy";
    if (const Refusal no = _game.trade.market_refusal()) return no;
    if (owns(blueprint)) return "You already own " + GameData::item_name(blueprint);
    if (!Production::sold_in(GameData::system_region(_game.pilot.system), blueprint))
        return GameData::item_name(blueprint) + " isn't sold here";
    return _game.account.refusal(Production::blueprints()[blueprint].price);
}

void Industry::buy_blueprint(std::string_view blueprint) {
    const BlueprintDef* found = Production::blueprints().find(blueprint);
    // An unknown blueprint ends here without a message, before the refusal is even asked for.
    if (!found || _game.refused(buy_refusal(blueprint))) return;
    const std::string name = GameData::item_name(blueprint);
    _game.account.pay(found->price, "Bought " + name);
    unlock(blueprint);
    _game.msg(strf("Unlocked %s for good. Start jobs from the Industry window {@industry}.", name), MsgColor::TRADE);
    _game.save_goods();
}

// Turns blueprint items into unlocks. The first copy of one not yet owned unlocks it, and the
// others are refunded at half price: three copies at a price of 1,000 give one unlock, two spare
// and a refund of 1,000. The sum is returned, not paid.
Industry::Collected Industry::collect_blueprints(const std::vector<ItemCounts*>& stores) {
    constexpr long long MOST_COPIES = 10000; // more is damage
    Collected result;
    for (ItemCounts* store : stores) {
        for (const auto& [id, count] : *store) {
            if (!Production::is_blueprint(id)) continue;
            // Limits the count before it is narrowed to int, so 20,000 copies are treated as
            // 10,000.
            const int copies = static_cast<int>(std::min(count, MOST_COPIES));
            const int spare = unlock(id) ? copies - 1 : copies;
            result.unlocked += copies - spare;
            result.spare += spare;
            result.refund += spare * (Production::blueprints()[id].price / 2);
        }
        // Erased after the loop, because removing entries inside it would break the iteration. The
        // test is the prefix, so ids that `is_blueprint` rejected go too, without a refund.
        store->erase_if([](const auto& item) { return item.first.starts_with("bp_"); });
    }
    return result;
}

// ---- jobs

int Industry::jobs_at(std::string_view place) const {
    // A job that has run out still holds its slot until `deliver_finished` removes it.
    return static_cast<int>(std::ranges::count(jobs, place, &IndustryJob::place));
}

// Where it delivers: its place, or the default one for a job that names none.
static StationKey place_of(const SpaceGame& g, const IndustryJob& job) {
    if (job.place.empty()) return g.pilot.base();
    // A job with a place but no system is taken to be in the system where the pilot is now.
    return station_key(job.system.empty() ? g.pilot.system : job.system, job.place);
}

// Gives the first reason that applies, or an empty refusal. `runs` is used as it comes;
// `start_job` limits it before asking.
Refusal Industry::start_refusal(std::string_view blueprint, long long runs) const {
    if (!_game.is_docked()) return "Dock at a station or one of your structures";
    if (!Production::is_blueprint(blueprint)) return "Unknown blueprint";
    if (!owns(blueprint)) return "Blueprint not unlocked (buy it at an NPC station)";
    const std::string facility = facility_type();
    const int slots = Production::facility(facility).slots;
    // With 3 slots a job may start while 2 are running, and the next is refused at 3.
    if (jobs_at(_game.pilot.station) >= slots) return strf("All %d job slots here are busy", slots);
    const std::string_view product = Production::product_of(blueprint);
    // Just products that are ships need a licence. The refusal carries its kind as well as its
    // text, as the one about money does.
    if (GameData::SHIPS.has(product) && !_game.licenses.may_fly(product))
        return {"Locked: needs the " + GameData::license_name(GameData::ship_license(product)), Refusal::LICENSE};
    // `start_job` asks for the same list with the same arguments, so what is checked here is what
    // is taken there.
    for (const auto& [id, need] : Production::job_materials(blueprint, runs, facility))
        if (_game.stores.on_hand(id) < need)
            return strf("Not enough %s (%s / %s)", GameData::item_name(id), thousands(_game.stores.on_hand(id)),
                        thousands(need));
    if (_game.account.credits < Production::job_fee(blueprint, runs, facility))
        return {"Not enough credits for the install fee", Refusal::MONEY};
    return {};
}

// "5,000 x Iron Slug"
static std::string output_text(const IndustryJob& job, bool name_first) {
    // The blueprint must exist, as it is looked up without a check. 50 runs of 100 each make the
    // 5,000 of the example.
    const BlueprintDef& blueprint = Production::blueprints()[job.blueprint];
    const std::string name = GameData::item_name(blueprint.product);
    const std::string count = thousands(blueprint.per_run * job.runs);
    return name_first ? strf("%s x %s", name, count) : strf("%s x %s", count, name);
}

bool Industry::start_job(std::string_view blueprint, long long runs) {
    // Limited before the check, so the refusal, the materials, the time and the fee all use the
    // same number. Zero or negative runs become 1.
    runs = std::clamp(runs, 1ll, static_cast<long long>(Production::MAX_RUNS));
    const Refusal refusal = start_refusal(blueprint, runs);
    if (refusal) {
        _game.msg("Can't start job: " + refusal.text, MsgColor::WARNING);
        return false;
    }
    const std::string facility = facility_type();
    const double seconds = Production::job_time(blueprint, runs, facility);
    // The job keeps its own list of materials, so that cancelling returns what was taken even if
    // the recipe has changed since.
    IndustryJob job{.uid = _next_uid++,
                    .blueprint = std::string(blueprint),
                    .runs = runs,
                    .start = Clock::unix_time(),
                    .place = _game.pilot.station,
                    .facility = facility,
                    .system = _game.pilot.system,
                    .materials = Production::job_materials(blueprint, runs, facility)};
    // Worked out from the stored start, so the job's length doesn't depend on a second reading of
    // the clock.
    job.end = job.start + seconds;
    const std::string output = output_text(job, true);
    for (const auto& [id, count] : job.materials) _game.stores.take(Store::HANGAR, Store::HOLD, id, count);
    const long long fee = Production::job_fee(blueprint, runs, facility);
    if (fee > 0) _game.account.pay(fee, "Industry job fee: " + output);
    _game.msg(strf("Job started at %s: %s, ready in %s", job.place, output, duration(seconds)), MsgColor::INFO);
    // Moved into the list after the loop over its materials and the message, since both still read
    // it.
    jobs.push_back(std::move(job));
    _game.save_goods();
    return true;
}

void Industry::cancel_job(long long uid) {
    const auto found = std::ranges::find(jobs, uid, &IndustryJob::uid);
    // An unknown id does nothing, so cancelling the same job twice can't return its materials
    // twice.
    if (found == jobs.end()) return;
    // Taken out of the list before the erase, which would destroy it while its place and materials
    // are still needed.
    const IndustryJob job = std::move(*found);
    jobs.erase(found);
    const StationKey place = place_of(_game, job);
    ItemCounts& hangar = _game.stores.hangar_at(place);
    // Only the materials come back; the install fee is not returned. They go to the job's own
    // place, not to wherever the player is now.
    for (const auto& [id, count] : job.materials) hangar[id] += count;
    const std::string way_back = _game.structures.way_back(place);
    _game.msg(way_back.empty() ? strf("Job cancelled. The materials are back in your hangar at %s.", station_of(place))
                               : strf("Job cancelled. What it took %s.", way_back),
              MsgColor::TRADE);
    _game.save_goods();
}

static void deliver(SpaceGame& g, const IndustryJob& job) {
    const BlueprintDef* blueprint = Production::blueprints().find(job.blueprint);
    // A job whose blueprint is no longer known delivers nothing.
    if (!blueprint) return;
    const StationKey loc = place_of(g, job);
    const long long count = blueprint->per_run * job.runs;
    const bool ship = GameData::SHIPS.has(blueprint->product);
    if (ship)
        for (long long i = 0; i < count; ++i) g.ships.add(blueprint->product, {}, loc);
    else
        g.stores.hangar_at(loc)[blueprint->product] += count;
    const std::string output = output_text(job, false), way_back = g.structures.way_back(loc);
    g.msg(way_back.empty() ? strf("Job complete at %s: %s delivered to your %s.", station_of(loc), output,
                                  ship ? "ship hangar" : "hangar")
                           : strf("Job complete: %s. What it made %s.", output, way_back),
          FINISHED);
}

void Industry::deliver_finished() {
    if (jobs.empty()) return;
    const double time = Clock::unix_time();
    // Moves the unfinished jobs to the front in their old order and returns the finished rest.
    // With ends 90, 200 and 100 at time 100, the job ending at 200 stays and the other two are
    // delivered, since an end equal to the time counts as finished.
    const auto done = std::ranges::stable_partition(jobs, [&](const auto& job) { return job.end > time; });
    if (done.empty()) return;
    // Copied and erased first, so `jobs` no longer holds them when delivery begins. One save after
    // the loop covers them all.
    const std::vector<IndustryJob> finished(done.begin(), done.end());
    jobs.erase(done.begin(), done.end());
    for (const IndustryJob& job : finished) deliver(_game, job);
    _game.save_goods();
}

// ---- refining

ItemCounts Industry::ore_on_hand() const {
    ItemCounts ores;
    for (const OreDef& ore : GameData::ORES)
        if (const long long units = _game.stores.on_hand(ore.id)) ores[ore.id] = units;
    return ores;
}

RefineQuote Industry::refine_quote(std::string_view ore, long long units) const {
    const long long held = _game.stores.on_hand(ore);
    // A request is cut to what is there: 400 asked with 250 held is quoted as 250, and -1 as the
    // whole 250.
    return Production::refine_quote(facility_type(), ore, units < 0 ? held : std::min(units, held));
}

Refusal Industry::refine_refusal(std::string_view ore, long long units) const {
    if (!_game.is_docked()) return "Dock to refine ore";
    const RefineQuote quote = refine_quote(ore, units);
    // The quote tells how much ore would really be used. Zero means that there isn't enough for a
    // single batch.
    if (quote.used == 0) return strf("Refining works in batches of %d %s", Production::REFINE_BATCH, ore);
    if (_game.account.credits < quote.fee) return {"Not enough credits for the refining fee", Refusal::MONEY};
    return {};
}

void Industry::refine(std::string ore, long long units) {
    if (_game.refused(refine_refusal(ore, units))) return;
    // Nothing has changed since the refusal was checked, so this is the same quote that passed.
    const RefineQuote quote = refine_quote(ore, units);
    const std::string material(Production::material_of_ore(ore)), name = GameData::item_name(material);
    const std::string made = thousands(quote.made);
    const std::string refined = strf("Refined %s %s", thousands(quote.used), ore);
    // Names the hold first, the reverse of what jobs do with materials. Only the amount used is
    // taken, so the remainder of a batch stays where it is.
    _game.stores.take(Store::HOLD, Store::HANGAR, ore, quote.used);
    _game.stores.hangar()[material] += quote.made;
    if (quote.fee > 0) _game.account.pay(quote.fee, strf("Refining fee: %s x %s", made, name));
    _game.msg(strf("%s into %s %s (in your hangar)", refined, made, name), FINISHED);
    _game.save_goods();
}

void Industry::refine_all() {
    const SpaceGame::ActionClaim claim(_game);
    // Walks a list of its own, so `refine` can change the stores meanwhile. Ores short of a batch
    // are skipped instead of bringing a refusal each. Every ore pays its own fee, so credits may
    // run out partway and later ores be refused.
    for (const auto& [ore, units] : ore_on_hand())
        if (refine_quote(ore, units).used > 0) refine(ore, units);
}

// ---- the save file

static Json job_to_save(const IndustryJob& job) {
    // These keys are the ones `job_from_save` reads; a change to one needs the same change there,
    // and old saves would lose the value.
    return {{"uid", job.uid},        {"bp", job.blueprint},  {"runs", job.runs},
            {"start", job.start},    {"end", job.end},       {"fac", job.place},
            {"ftype", job.facility}, {"system", job.system}, {"mats", to_save(job.materials)}};
}

// Nothing when the blueprint no longer exists. A retired hull's blueprint becomes its successor's.
static std::optional<IndustryJob> job_from_save(const Json& saved) {
    if (!saved.is_object()) return std::nullopt;
    IndustryJob job;
    job.blueprint = GameData::current_item(json_text(saved, "bp"));
    // Checked before the product is looked up below, which needs a known blueprint.
    if (!Production::is_blueprint(job.blueprint)) return std::nullopt;
    // Damaged numbers must neither overflow later nor fill the hangar with ships for ever.
    const bool makes_ships = GameData::SHIPS.has(Production::product_of(job.blueprint));
    // Jobs that make ships get the much tighter limit of a normal start, as each unit becomes a
    // separate ship. Saved runs of 0 become 1.
    job.runs = std::clamp(json_int64(saved, "runs", 1), 1ll, makes_ships ? Production::MAX_RUNS : MOST);
    // A missing or negative id becomes 0, which `from_save` takes as a sign to give out a new one.
    job.uid = std::clamp(json_int64(saved, "uid"), 0ll, MOST);
    job.start = json_real(saved, "start");
    job.end = json_real(saved, "end");
    job.place = json_text(saved, "fac");
    job.facility = json_text(saved, "ftype", "station");
    job.system = json_text(saved, "system");
    for (const auto& [id, count] : json_object(saved, "mats").items())
        job.materials[id] = std::clamp(as_int64(count), 0ll, MOST);
    return job;
}

void Industry::to_save(Json& save) const {
    Json& saved = save["industry_jobs"] = Json::array();
    for (const IndustryJob& job : jobs) saved.push_back(job_to_save(job));
    // Saved as well, so that numbering goes on from here after loading instead of starting again
    // at 1.
    save["next_job_uid"] = _next_uid;
    save["bp_unlocks"] = blueprints;
}

void Industry::from_save(const Json& save) {
    blueprints.clear();
    // Goes through `unlock`, so unknown ids are dropped and outdated ones replaced by their
    // current form.
    for (const Json& blueprint : json_list(save, "bp_unlocks")) unlock(as_text(blueprint));
    jobs.clear();
    _next_uid = std::clamp(json_int64(save, "next_job_uid", 1), 1ll, MOST);
    for (const Json& saved : json_list(save, "industry_jobs")) {
        auto job = job_from_save(saved);
        if (!job) continue;
        // Makes sure that the player owns the blueprint of a running job, even if the saved list
        // lacks it.
        unlock(job->blueprint);
        // Keeps ids unique, as `cancel_job` finds jobs by them. With the counter at 5 and two
        // saved jobs numbered 7, the first keeps 7 and moves the counter to 8; the second becomes
        // 8 and the counter 9.
        if (job->uid == 0 || std::ranges::count(jobs, job->uid, &IndustryJob::uid)) job->uid = _next_uid;
        _next_uid = std::max(_next_uid, job->uid + 1);
        jobs.push_back(std::move(*job));
    }
}

} // namespace kt
