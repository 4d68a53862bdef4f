/*
 * Works out from the clears, the ships around the player and the credits whether a raid may be
 * entered, and how many wingmen it would hire at what price. Nothing of this is cached: each
 * question looks at the group as it is now, so an answer can change as ships come and go. The
 * lasting part goes to Json and back, held to known raids and valid ranges on the way in.
 */
#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "game/star_system.h"

// What is open, who comes along, what that costs, and what is remembered.
namespace kt {

static constexpr int MOST_CLEARS = 1'000'000;

bool Raids::is_cleared(std::string_view raid) const {
    const auto found = cleared.find(raid);
    // An entry may hold 0, as a loaded one can, so finding it isn't enough.
    return found != cleared.end() && found->second > 0;
}

Refusal Raids::open_refusal(std::string_view raid) const {
    std::vector<std::string> missing;
    for (const std::string_view id : RaidData::RAIDS[raid].after)
        if (!is_cleared(id)) missing.emplace_back(RaidData::RAIDS[id].name);
    if (missing.empty()) return {};
    // Two names read "A and B", three "A, B, C".
    return strf("Clear %s first", joined(missing, missing.size() > 2 ? ", " : " and "));
}

std::vector<Ship*> Raids::group_here() const {
    std::vector<Ship*> group;
    Ship* player = game.player;
    if (!ok(player) || game.is_docked()) return group;
    group.push_back(player);
    for (FleetShip* ship : game.fleet->live)
        if (Fight::alive(ship) && !ship->is_warping() &&
            distance(ship->position(), player->position()) < StarSystem::GRID_RANGE)
            group.push_back(ship);
    return group;
}

int Raids::hire_count(std::string_view raid) const {
    // `group_here` is empty while docked, hence at least 1.
    const int own = std::max(1, static_cast<int>(group_here().size())); // a docked player will come, too
    const int room = std::max(0, RaidData::RAIDS[raid].size - own);
    const auto wanted = hire.find(raid);
    // With a size of 5 and two own ships there is room for 3: a wish for 4 gives 3, and so does no
    // wish.
    return wanted == hire.end() ? room : std::clamp(wanted->second, 0, room);
}

long long Raids::hire_cost(std::string_view raid) const { return hire_count(raid) * RaidData::RAIDS[raid].hire; }

void Raids::set_hire(std::string_view raid, int count) {
    // Held to the raid's size and not to the room of the moment, so the wish outlasts fleet ships
    // that come and go; `hire_count` narrows it.
    hire[std::string(raid)] = std::clamp(count, 0, RaidData::RAIDS[raid].size);
    changed();
}

void Raids::follow_calls(bool on) {
    auto_self = on;
    if (!on) _calls.let_player_go();
}

Refusal Raids::enter_refusal(std::string_view id) const {
    const RaidDef* raid = RaidData::RAIDS.find(id);
    if (!raid) return "No such raid";
    if (!active.empty()) return "You are already in a raid";
    if (const Refusal no = open_refusal(id)) return no;
    if (game.is_docked()) return "Undock first: raids are entered from space";
    const Ship* player = game.player;
    if (game.busy() || !ok(player)) return "Not now";
    if (player->is_warping() || player->nav == Nav::WARP_ALIGN) return "Not while warping";
    if (player->in_siege()) return "Not while in siege mode";
    const int hired = hire_count(id);
    // `enter` takes no more than `size` ships along, so further ones don't count towards the
    // minimum.
    if (std::min(static_cast<int>(group_here().size()), raid->size) + hired < raid->min)
        return strf("Needs at least %d ships: hire wingmen or bring fleet pilots", raid->min);
    if (const long long cost = hire_cost(id); game.account.credits < cost)
        return strf("Hiring %d %s costs %s", hired, hired == 1 ? "wingman" : "wingmen", credits(cost));
    return {};
}

// ---- the save

// A raid itself isn't kept: a game that is loaded stands outside of one, with the fleet's orders as they were before.
Json Raids::to_save() const {
    Json modes = Json::object();
    // Pilots in the arena are set to HOLD, so the order to go back to is saved apart from their
    // mode. NONE is written too, and passed over when loading.
    for (const auto& pilot : game.fleet->others)
        if (pilot->before_raid) modes[std::to_string(pilot->id)] = text_of(pilot->before_raid->order);
    return {{"cleared", cleared}, {"best", best}, {"hire", hire}, {"auto", auto_self}, {"alt_modes", std::move(modes)}};
}

void Raids::from_save(const Json& saved) {
    cleared.clear();
    best.clear();
    hire.clear();
    if (!saved.is_object()) return;
    const Json &times = json_object(saved, "cleared"), &wanted = json_object(saved, "hire");
    for (const RaidDef& raid : RaidData::RAIDS) {
        const std::string id(raid.id);
        if (times.contains(id)) cleared[id] = std::clamp(json_int(times, id), 0, MOST_CLEARS);
        if (wanted.contains(id)) hire[id] = std::clamp(json_int(wanted, id), 0, raid.size);
        const double record = json_real(json_object(saved, "best"), id);
        // A record of 0 could never be beaten, so it counts as none.
        if (record > 0) best[id] = record;
    }
    auto_self = json_flag(saved, "auto");
    for (const auto& [id, mode] : json_object(saved, "alt_modes").items()) {
        // The fleet's pilots have to be there already; an id that isn't found is skipped.
        Pilot* pilot = game.fleet->find(std::atoi(id.c_str()));
        const auto before = from_text<FleetMode>(as_text(mode));
        if (pilot && before != FleetMode::NONE) pilot->mode = before;
    }
}

} // namespace kt
