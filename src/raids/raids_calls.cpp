/*
 * Decides who is in the raid group, which team each is on and where each should fly. `_direct`
 * runs the orders: every 0.3 seconds `_call` asks the fight, or the idle rule between fights, for
 * a post for each member, and the posts are obeyed on every turn of `_direct`. Wingmen are only
 * handed their post; the other ships go through `_obey` and `steer`, which moves a marker for the
 * ship to approach. The order of members counts: it gives the place passed on for a post and the
 * index into the team lists.
 */
#include "core/game.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "fleet/alt_ship.h"
#include "fleet/multibox.h"
#include "raids/raid_ally.h"
#include "raids/raids.h"
#include "sim/helm.h"

// Who belongs to the group, and where the raid wants each of them.
namespace kt {

static constexpr double CALL_GAP = 0.3; // seconds
static constexpr double AMONG_WINGMEN = 2000; // where they circle a target; further out nobody helps

// ---- the group

const std::vector<Ship*>& Raids::members() const {
    // The list holds for one frame: who joins later in it waits for the next. A death within the
    // frame starts a new list, while the old one stays in `_groups` until the frame is over.
    if (_groups_frame != Clock::frame()) _groups.clear();
    _groups_frame = Clock::frame();
    if (!_groups.empty() && std::ranges::all_of(_groups.back(), [](const Ship* ship) { return Fight::alive(ship); }))
        return _groups.back();
    std::vector<Ship*>& group = _groups.emplace_back();
    if (active.empty()) return group;
    const auto join = [&group](Ship* ship) {
        if (Fight::alive(ship)) group.push_back(ship);
    };
    join(game.player);
    for (AltShip* ship : alts_in) join(ship);
    for (RaidAlly* ship : allies) join(ship);
    return group;
}

bool Raids::is_member(const SpaceObject* object) const {
    return object && std::ranges::find(members(), object) != members().end();
}

bool Raids::is_enemy(const SpaceObject* object) const {
    const Ship* ship = object ? object->as_ship() : nullptr;
    return Fight::alive(ship) && ship->faction == ShipFaction::PIRATE && ship->lockable;
}

std::vector<Ship*> Raids::enemies() const {
    std::vector<Ship*> found;
    if (!arena) return found;
    for (SpaceObject* object : game.space_objects())
        if (is_enemy(object) && distance(object->position(), center) < ARENA_LEAVE) found.push_back(object->as_ship());
    return found;
}

Ship* Raids::nearest_enemy(const Vec3& from, double range) const {
    Ship* nearest = nullptr;
    for (Ship* ship : enemies()) {
        // Measured to the hull: a ship 500 away with a radius of 80 counts as 420. `range` shrinks
        // with each find, so the nearest is left at the end, or null if none was within the first
        // `range`.
        const double away = distance(ship->position(), from) - ship->radius;
        if (away >= range) continue;
        range = away;
        nearest = ship;
    }
    return nearest;
}

std::string Raids::member_key(const Ship& ship) const {
    if (game.player == &ship) return "you";
    if (const auto* alt = ship.as<AltShip>()) return strf("alt:%d", alt->pilot_id);
    const auto found = std::ranges::find(allies, &ship);
    // The number is the place in `allies`, so a chosen team belongs to the place and not to the
    // ship.
    return strf("ally:%d", found == allies.end() ? -1 : found - allies.begin());
}

std::string Raids::member_name(const Ship& ship) const {
    if (game.player == &ship) return strf("%s (you)", game.pilot.name.empty() ? "You" : game.pilot.name);
    if (const auto* alt = ship.as<AltShip>()) return game.multibox->name_of(alt->pilot_id);
    if (const auto* ally = ship.as<RaidAlly>()) return ally->given_name();
    return ship.display_name;
}

// ---- teams

std::vector<int> Raids::split(const std::vector<TeamWish>& group, int among) {
    // Teams count from 1; a `chosen` of 0 is no wish. Wishes are counted first, then healers take
    // the smallest team before the others do, the lower number on a tie. Say two teams, one ship
    // set on 1, a healer and another without a wish: the sizes are 1 and 0, so the healer goes to
    // 2 and the other to 1.
    std::vector<int> teams(group.size(), 1), sizes(static_cast<size_t>(among) + 1);
    for (const TeamWish& ship : group)
        if (ship.chosen) ++sizes[ship.chosen];
    for (const bool healers : {true, false})
        for (size_t i = 0; i < group.size(); ++i) {
            if (group[i].heals != healers) continue;
            teams[i] = group[i].chosen;
            if (teams[i]) continue;
            teams[i] = static_cast<int>(std::min_element(sizes.begin() + 1, sizes.end()) - sizes.begin());
            ++sizes[teams[i]];
        }
    return teams;
}

int Raids::_chosen_team(const Ship& ship, int among) const {
    const auto found = teams.empty() ? teams.end() : teams.find(member_key(ship));
    // A wish for team 3 counts as none while there are only 2, but stays stored.
    return found != teams.end() && found->second <= among ? found->second : 0;
}

std::vector<Raids::TeamWish> Raids::_wishes(int among) const {
    std::vector<TeamWish> group;
    for (const Ship* ship : members()) {
        const auto* ally = ship->as<RaidAlly>();
        group.push_back({ally && ally->is_healer(), _chosen_team(*ship, among)});
    }
    return group;
}

int Raids::team_of(const Ship& ship, int among) const {
    const auto place = std::ranges::find(members(), &ship) - members().begin();
    // For a ship outside the group `place` is past the end, so membership is asked before it is
    // used.
    return among > 1 && is_member(&ship) ? split(_wishes(among), among)[place] : 1;
}

int Raids::auto_team(const Ship& ship, int among) const {
    if (among <= 1 || !is_member(&ship)) return 1;
    std::vector<TeamWish> group = _wishes(among);
    const auto place = std::ranges::find(members(), &ship) - members().begin();
    // Drops only this ship's wish; those of the others still count, so the answer is where it
    // would land by itself.
    group[place].chosen = 0;
    return split(group, among)[place];
}

// ---- calls

// A place in space to fly to. Nobody sees it.
class RaidMarker : public SpaceObject {
public:
    RaidMarker() : SpaceObject("Raid position", ObjectKind::OBJECT, 1) {}

protected:
    // Goes straight to `Node3D`, past what `SpaceObject` does as it enters.
    void entered() override { Node3D::entered(); }
};

static bool is_sent(const Ship& ship) { return ok(ship.nav_target) && ship.nav_target->as<RaidMarker>(); }

void Raids::_direct(double delta) {
    _call_in -= delta;
    if (_call_in <= 0) {
        _call_in = CALL_GAP;
        _call();
    }
    for (Ship* ship : members()) {
        if (ship->as<RaidAlly>() || (ship->is_player && !auto_self)) continue;
        // A ship that joined since the last call has no post yet and keeps its course until the
        // next one.
        if (const auto post = _posts.find(ship->id()); post != _posts.end()) _obey(*ship, post->second);
    }
}

void Raids::_call() {
    for (AltShip* ship : game.multibox->live) // who had to stay behind doesn't set out after the player
        if (ok(ship)) ship->on_its_own = true;
    _posts.clear();
    int index = 0;
    for (Ship* ship : members()) {
        const int place = index++;
        const RaidPost& post = _posts[ship->id()] = fight ? fight->post_for(*ship, place) : _idle_post(*ship, place);
        if (auto* ally = ship->as<RaidAlly>())
            ally->post = post;
        else if (ship->is_player && auto_self)
            _aim(*ship, post.target);
    }
}

RaidPost Raids::_idle_post(const Ship& ship, int index) const {
    static constexpr double CLOSE_ENOUGH = 400;
    const Vec3 place = _around_entry(index, 80);
    RaidPost post;
    // Within 400 the post has no place, so ships that drift a little aren't sent back.
    if (distance(ship.position(), place) > CLOSE_ENOUGH) post.pos = place;
    return post;
}

void Raids::_aim(Ship& player, Ship* target) {
    if (is_enemy(target)) Helm::attack(player, *target, {ModuleKind::WEAPON}, [](const SpaceObject&) { return true; });
}

void Raids::_obey(Ship& ship, const RaidPost& post) {
    // A player may always warp out, and between fights go for the loot or anywhere else.
    const bool has_plans = ship.nav == Nav::WARP_ALIGN || (!fight && ship.nav != Nav::STOP && !is_sent(ship));
    if (ship.is_player && has_plans) return;
    if (auto* alt = ship.as<AltShip>()) {
        alt->steered = post.pos.has_value();
        alt->called = post.target;
    }
    // A place goes before a target. The player orbits a target at 0.6 of the weapons' reach, held
    // between 60 and 2000: a reach of 1000 gives 600. An orbit already running around it is left
    // alone, as this is asked again and again.
    if (post.pos)
        steer(ship, *post.pos);
    else if (ship.is_player && ok(post.target) && !(ship.nav == Nav::ORBIT && ship.nav_target == post.target))
        Helm::orbit(ship, *post.target, std::clamp(0.6 * ship.weapon_reach(), 60.0, AMONG_WINGMEN));
}

void Raids::steer(Ship& ship, const Vec3& to) {
    static constexpr double FAR = 600; // from where on a drive is worth it
    if (!ok(&ship) || ship.is_warping() || ship.in_siege()) return;
    // One marker for each ship, moved rather than made anew, so a changed place needs no new
    // approach.
    Ref<SpaceObject>& marker = _markers[ship.id()];
    if (!marker) marker = game.world->add<RaidMarker>();
    marker->set_position(to);
    if (ship.nav != Nav::APPROACH || ship.nav_target != marker) {
        ship.nav = Nav::APPROACH;
        ship.nav_target = marker;
    }
    ship.speed_fraction = 1;
    if (auto* ally = ship.as<RaidAlly>()) ally->steer_prop(distance(ship.position(), to) > FAR);
}

void Raids::follow_calls(bool on) {
    auto_self = on;
    // Stops only a ship on its way to a marker; whatever else it is doing goes on.
    if (!on && ok(game.player) && is_sent(*game.player)) game.player->stop();
}

void Raids::on_ally_died(const RaidAlly& ally) {
    game.msg(strf("Raid wingman %s was destroyed.", member_name(ally)), {1.0, 0.45, 0.35});
}

} // namespace kt
