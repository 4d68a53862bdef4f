#include "game/raids/raid_calls.h"

#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/raids/raids.h"
#include "game/raids/wingman.h"
#include "game/star_system.h"
#include "sim/helm.h"

namespace kt {

static constexpr double CALL_GAP = 0.3; // seconds

void RaidCalls::update(double delta) {
    _call_in -= delta;
    if (_call_in <= 0) {
        _call_in = CALL_GAP;
        _call();
    }
    if (!_raids.fight) _give_back_drive();
    for (Ship* ship : _raids.members()) {
        if (ship->as<Wingman>()) continue;
        const auto post = _posts.find(ship->id());
        if (post == _posts.end()) continue;
        if (!ship->is_player || _raids.auto_self || _takes_cover(*ship, post->second)) _obey(*ship, post->second);
    }
}

static bool runs_drive(const Ship& ship) {
    return std::ranges::any_of(
        ship.modules, [](const ModuleState& module) { return module.kind == ModuleKind::PROP && module.active; });
}

// Whoever approaches a cover means the place behind it: an ordinary approach ends before it, and too late. Any other order
// holds at once.
bool RaidCalls::_takes_cover(Ship& ship, const RaidPost& post) {
    const bool hides = is_sent(ship);
    const auto approaches_cover = [&] {
        return ship.nav == Nav::APPROACH && _raids.fight && _raids.fight->is_cover(ship.nav_target);
    };
    if (post.cover && (hides || approaches_cover())) {
        _hideout = {post.cover, _hideout ? _hideout->drove : runs_drive(ship)};
        return true;
    }
    const auto left = std::exchange(_hideout, std::nullopt);
    if (!left) return false;
    ship.speed_fraction = 1;
    Helm::drive(ship, left->drove);
    // It waits there for the next time, which might catch it on the way to another cover.
    if (hides) ship.nav_target = left->cover;
    return false;
}

void RaidCalls::_call() {
    _posts.clear();
    int index = 0;
    for (Ship* ship : _raids.members()) {
        const RaidPost& post = _posts[ship->id()] =
            _raids.fight ? _raids.fight->post_for(*ship, index) : _idle_post(*ship, index);
        ++index;
        if (auto* ally = ship->as<Wingman>())
            ally->post = post;
        else if (ship->is_player && _raids.auto_self && _raids.is_enemy(post.target) &&
                 !Fight::is_mender(*ship)) // who needs all locks for their patients
            Helm::attack(*ship, *post.target, {ModuleKind::WEAPON}, [](const SpaceObject&) { return true; });
    }
}

// Each returns to a place of their own. Whoever is let go in full flight would drift on, after a win into the exit
// conduit behind the entry.
RaidPost RaidCalls::_idle_post(const Ship& ship, int index) const {
    static constexpr double CLOSE_ENOUGH = 400, SLOW = 3;
    const Vec3 place = _raids.around_entry(index, 80);
    const bool arrives = is_sent(ship) && length(ship.velocity) > SLOW;
    const auto is_within = [&](const Ship* other) { return other != &ship && ship.surface_distance_to(*other) == 0; };
    RaidPost post;
    if (arrives || distance(ship.position(), place) > CLOSE_ENOUGH || std::ranges::any_of(_raids.members(), is_within))
        post.pos = place;
    return post;
}

// Whether its guns reach the target, and it is quick enough to get out of danger without a drive. With one they would only
// miss.
static bool rests_drive(const Ship& ship, const Ship& target) {
    static constexpr double QUICK = 60; // most battlecruisers and whatever is smaller, in a raid's tailwind
    return ship.stats->speed * ship.tailwind > QUICK && ship.surface_distance_to(target) < ship.weapon_reach();
}

void RaidCalls::_obey(Ship& ship, const RaidPost& post) {
    static constexpr double AMONG_WINGMEN = 2000; // where they circle a target; further out nobody helps
    // A player may always warp out, and between fights go for the loot or anywhere else.
    const bool leaves = ship.nav == Nav::WARP_ALIGN || ship.is_warping();
    const bool has_plans = leaves || (!_raids.fight && ship.nav != Nav::STOP && !is_sent(ship));
    if (ship.is_player && has_plans) return;
    if (auto* alt = ship.as<FleetShip>()) {
        alt->steered = post.pos.has_value();
        alt->called = post.target;
    }
    if (post.pos) return steer(ship, post);
    release(ship);
    if (!ok(post.target)) return;
    Helm::drive(ship, !rests_drive(ship, *post.target));
    if (!ship.is_player) return;
    _drives = true;
    if (!(ship.nav == Nav::ORBIT && ship.nav_target == post.target))
        Helm::orbit(ship, *post.target, std::clamp(0.6 * ship.weapon_reach(), 60.0, AMONG_WINGMEN));
}

// ---- steering

// A place in space to fly to. Nobody sees it.
class RaidMarker : public SpaceObject {
public:
    RaidMarker() : SpaceObject("Raid position", ObjectKind::OBJECT, 1) {}

protected:
    void entered() override { Node3D::entered(); }
};

bool RaidCalls::is_sent(const Ship& ship) {
    return ship.nav == Nav::APPROACH && ok(ship.nav_target) && ship.nav_target->as<RaidMarker>();
}

void RaidCalls::release(Ship& ship) {
    if (!is_sent(ship)) return;
    ship.stop();
    ship.speed_fraction = 1;
    Helm::drive(ship, false);
}

// The velocity to ask of its engines to come to rest at a place as soon as it can. Left to an ordinary approach, a heavy
// ship brakes so early that it needs half a minute for the last stretch.
static Vec3 course_to(const Ship& ship, const Vec3& place) {
    const Vec3 way = place - ship.position();
    const double away = length(way), top = ship.max_speed(), inertia = std::max(ship.stats->inertia, 1.0);
    const double speed = std::min({top, std::sqrt(top / inertia * away), 0.5 * away});
    const Vec3 wanted = away > 1 ? way * (speed / away) : Vec3(0);
    return ship.velocity + (wanted - ship.velocity) * inertia; // also against the speed it has, to either side
}

void RaidCalls::steer(Ship& ship, const RaidPost& post) {
    static constexpr double FAR = 300; // from where on a drive is worth it
    static constexpr double AHEAD = 1e5; // the marker shows a course: nobody brakes for it
    if (!ok(&ship) || ship.is_warping() || ship.in_siege()) return;
    const Vec3& to = *post.pos;
    Ref<SpaceObject>& marker = _markers[ship.id()];
    if (!marker) marker = _raids.game.star_system.world.add<RaidMarker>();
    // Out of danger any way is good: no engine works against the speed that it has.
    const double top = ship.max_speed();
    const bool flees = _raids.fight && _raids.fight->danger(ship, Fight::CLEARANCE);
    const Vec3 course = flees ? normalized(to - ship.position()) * top : course_to(ship, to);
    marker->set_position(ship.position() + normalized(course) * AHEAD);
    if (ship.nav != Nav::APPROACH || ship.nav_target != marker) {
        ship.nav = Nav::APPROACH;
        ship.nav_target = marker;
    }
    ship.speed_fraction = std::min(1.0, length(course) / std::max(top, 0.1));
    // What the drive has sped up, only the drive can brake. A heavy ship that must not be late needs it to the last. The
    // player's rests only where it waits: who is slow is hit.
    const bool too_fast = length(ship.velocity) > ship.stats->speed * ship.tailwind;
    const double near = post.prio < 3 && !ship.is_player ? FAR : 50 + ship.radius;
    Helm::drive(ship, too_fast || distance(ship.position(), to) > near);
}

void RaidCalls::_give_back_drive() {
    if (std::exchange(_drives, false) && ok(_raids.game.player)) Helm::drive(*_raids.game.player, false);
}

void RaidCalls::let_player_go() {
    _give_back_drive();
    _hideout.reset();
    if (ok(_raids.game.player)) release(*_raids.game.player);
}

void RaidCalls::end() {
    let_player_go();
    for (FleetShip* ship : _raids.game.fleet->live) {
        if (!ok(ship)) continue;
        ship->steered = false;
        ship->called = nullptr;
    }
    for (const auto& [ship, marker] : _markers)
        if (marker) marker->vanish();
    _markers.clear();
    _posts.clear();
}

} // namespace kt
