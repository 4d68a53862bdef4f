/*
 * Lists the living members anew on each call, and answers from that list who belongs and who flies
 * in which team. The order is the player, `alts_in`, then `allies`; the split into teams depends
 * on it, so a death can move ships that have no choice of their own. Choices are kept under the
 * text of `member_key` and not with the ship.
 */
#include "engine/base/text.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/raids/raid_teams.h"
#include "game/raids/raids.h"
#include "game/raids/wingman.h"
#include "game/star_system.h"

// Who flies in the group, in which team, and against whom.
namespace kt {

std::vector<Ship*> Raids::members() const {
    std::vector<Ship*> group;
    if (active.empty()) return group;
    const auto join = [&group](Ship* ship) {
        if (Fight::alive(ship)) group.push_back(ship);
    };
    join(game.player);
    for (FleetShip* ship : alts_in) join(ship);
    for (Wingman* ship : allies) join(ship);
    return group;
}

bool Raids::is_member(const SpaceObject* object) const {
    const std::vector<Ship*> group = members();
    return std::ranges::find(group, object) != group.end();
}

std::string Raids::member_key(const Ship& ship) const {
    if (game.player == &ship) return "you";
    if (const auto* alt = ship.as<FleetShip>()) return strf("alt:%d", alt->pilot_id);
    const auto found = std::ranges::find(allies, &ship);
    // The place among all the hired, not among the living, so that a death leaves the other keys
    // as they were.
    return strf("ally:%d", found == allies.end() ? -1 : found - allies.begin());
}

std::string Raids::member_name(const Ship& ship) const {
    if (game.player == &ship) return strf("%s (you)", game.pilot.who.name.empty() ? "You" : game.pilot.who.name);
    if (const auto* alt = ship.as<FleetShip>()) return game.fleet->name_of(alt->pilot_id);
    if (const auto* ally = ship.as<Wingman>()) return ally->given_name();
    return ship.display_name;
}

void Raids::on_ally_died(const Wingman& ally) {
    game.msg(strf("Raid wingman %s was destroyed.", member_name(ally)), {1.0, 0.45, 0.35});
}

// ---- teams

int Raids::chosen_team(const Ship& ship) const {
    // Without any choices the key needn't be built.
    const auto found = teams.empty() ? teams.end() : teams.find(member_key(ship));
    return found == teams.end() ? 0 : found->second;
}

void Raids::choose_team(const Ship& ship, int team) { teams[member_key(ship)] = team; }

int Raids::_chosen_team(const Ship& ship, int among) const {
    const int team = chosen_team(ship);
    // A choice of team 3 counts as none where only two exist. It stays stored for a fight with
    // more, and `split_into_teams` gets no number beyond its list.
    return team <= among ? team : 0;
}

int Raids::_team(const Ship& ship, int chosen, int among) const {
    const std::vector<Ship*> group = members();
    const auto place = std::ranges::find(group, &ship) - group.begin();
    // Also keeps `place` within the list for the lookup below.
    if (among <= 1 || place == std::ssize(group)) return 1;
    std::vector<TeamWish> wishes;
    for (const Ship* member : group) {
        const auto* ally = member->as<Wingman>();
        // Only this ship's wish is replaced: `auto_team` asks with 0 while the others keep theirs.
        // Healers are found among the hired only.
        wishes.push_back({ally && ally->is_healer(), member == &ship ? chosen : _chosen_team(*member, among)});
    }
    return split_into_teams(wishes, among)[place];
}

int Raids::team_of(const Ship& ship, int among) const { return _team(ship, _chosen_team(ship, among), among); }
int Raids::auto_team(const Ship& ship, int among) const { return _team(ship, 0, among); }

// ---- the enemy

bool Raids::is_enemy(const SpaceObject* object) const {
    const Ship* ship = object ? object->as_ship() : nullptr;
    return Fight::alive(ship) && ship->faction == ShipFaction::PIRATE;
}

std::vector<Ship*> Raids::enemies() const {
    std::vector<Ship*> found;
    if (!arena) return found;
    for (SpaceObject* object : game.star_system.objects())
        if (is_enemy(object) && distance(object->position(), center) < ARENA_LEAVE) found.push_back(object->as_ship());
    return found;
}

Ship* Raids::nearest_enemy(const Vec3& from, double range) const {
    Ship* nearest = nullptr;
    for (Ship* ship : enemies()) {
        const double away = distance(ship->position(), from) - ship->radius;
        if (away >= range) continue;
        // The range shrinks to the best so far. A ship 500 away with a radius of 80 counts as 420,
        // and the next has to be nearer than that.
        range = away;
        nearest = ship;
    }
    return nearest;
}

} // namespace kt
