#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/blueprints.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;

// What the player does with the rules of industry: blueprints, jobs and refining. Materials come from the hangar and the
// hold of the place where the player is docked.
namespace Industry {

std::string facility_type(const SpaceGame& g); // "" in space
int jobs_at(const SpaceGame& g, std::string_view facility_name);
bool owns(const SpaceGame& g, std::string_view bp);
bool unlock(SpaceGame& g, std::string_view bp); // false when unknown or unlocked before
std::vector<std::string> owned_list(const SpaceGame& g); // sorted by name
// Units in the hangar and the cargo hold.
long long have(const SpaceGame& g, std::string_view id);

Refusal start_refusal(const SpaceGame& g, std::string_view bp, long long runs);
bool start_job(SpaceGame& g, std::string_view bp, long long runs);
void cancel_job(SpaceGame& g, long long uid);
void tick(SpaceGame& g); // delivers what is finished
// Where it delivers: its facility, or the default place for a job that names none.
std::string job_loc(const SpaceGame& g, const IndustryJob& job);
void load_jobs(SpaceGame& g, const Json& save);

Refusal bp_refusal(const SpaceGame& g, std::string_view bp); // to buy it here
void buy_blueprint(SpaceGame& g, std::string_view bp);

struct Migrated {
    int unlocked = 0, spare = 0;
    long long refund = 0;
};
// Blueprints that lie in stores as items become unlocks; spare copies are refunded by the caller.
Migrated migrate_items(SpaceGame& g, const std::vector<ItemCounts*>& stores);

// Refining, here and with what is held. Negative `units` are all of them.
ItemCounts ore_on_hand(const SpaceGame& g);
RefineQuote refine_quote(const SpaceGame& g, std::string_view ore, long long units = -1);
Refusal refine_refusal(const SpaceGame& g, std::string_view ore, long long units = -1);
void refine(SpaceGame& g, std::string ore, long long units = -1);
void refine_all(SpaceGame& g);

} // namespace Industry

} // namespace kt
