#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/production.h"
#include "engine/base/json.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;

// A running job. Its clock is the wall clock, so it goes on while the game is closed.
struct IndustryJob {
    long long uid = 0;
    std::string blueprint;
    long long runs = 1;
    double start = 0, end = 0; // Unix seconds
    std::string place; // name of the station or structure, by which its job slots are counted
    std::string facility = "station"; // the kind of place
    std::string system;
    ItemCounts materials; // taken at the start; a cancelled job gives them back

    double progress() const; // from 0 to 1
};

// What the player makes: blueprints, jobs and refining. The rules stand in `data/production.h`. Materials come from the
// hangar and the hold of the place where the player is docked.
class Industry {
public:
    explicit Industry(SpaceGame& game) : _game(game) {}

    std::string facility_type() const; // the kind of place where the player is docked; "" in space

    // ---- blueprints. Whoever owns one can run as many jobs with it as there are slots.
    std::set<std::string, std::less<>> blueprints; // those of the player
    std::vector<std::string> blueprints_by_name() const;
    bool owns(std::string_view blueprint) const { return blueprints.contains(blueprint); }
    bool unlock(std::string_view blueprint); // false when unknown or owned before
    Refusal buy_refusal(std::string_view blueprint) const;
    void buy_blueprint(std::string_view blueprint);

    struct Collected {
        int unlocked = 0, spare = 0;
        long long refund = 0; // for the spare ones, paid by the caller
    };
    Collected collect_blueprints(const std::vector<ItemCounts*>& stores); // that lie there as items

    // ---- jobs
    std::vector<IndustryJob> jobs;
    int jobs_at(std::string_view place) const;
    Refusal start_refusal(std::string_view blueprint, long long runs) const;
    bool start_job(std::string_view blueprint, long long runs);
    void cancel_job(long long uid);
    void deliver_finished();

    // ---- refining, here and with what is on hand. Negative `units` are all of them.
    ItemCounts ore_on_hand() const;
    RefineQuote refine_quote(std::string_view ore, long long units = -1) const;
    Refusal refine_refusal(std::string_view ore, long long units = -1) const;
    void refine(std::string ore, long long units = -1);
    void refine_all();

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    SpaceGame& _game;
    long long _next_uid = 1;
};

} // namespace kt
