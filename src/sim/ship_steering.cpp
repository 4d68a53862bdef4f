/*
 * Moves a ship and runs its whole step in time. update() steers first, then handles locks,
 * modules, lasting effects and recharge, and lets pirates think at the end. Steering turns the nav
 * mode into a wanted velocity, which the real one follows with a lag set by the hull's inertia. A
 * warp goes from command_warp() through aligning to _start_warp(), is flown along a fixed line by
 * _fly_warp(), and ends in _leave_warp(), whether it arrives or is broken off.
 */
#include <glm/geometric.hpp>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

static constexpr double SHIELD_REGEN_TIME = 160; // seconds from empty to full
static constexpr double ALIGNED = 0.97; // cosine between course and heading at which a warp starts
static constexpr double LOWEST_ORBIT = 1000; // above planets and stars: on the ground the ship would be buried in it
static constexpr double LANDING_SPEED = 0.3; // of the top speed, when the ship comes out of a warp

// Ships that the player doesn't fly have no host here, so they are always in play.
bool Ship::out_of_play() const {
    const SimHost* host = players_host();
    return host && (host->is_docked() || host->busy());
}

void Ship::update(double delta) {
    if (dead) return;
    if (const SimHost* host = players_host(); host && host->is_docked()) return;
    _update_nav(delta);
    _update_locks(delta);
    _update_modules(delta);
    if (dead) return; // the ship's own blast may have killed it
    _update_siege_fx();
    _tick_ewar(delta);
    _tick_corrosion(delta);
    // Corrosion may have killed the ship, and a dead one must not be mended below.
    if (dead) return;
    _tick_regen(delta);
    _regenerate_shield(delta);
    cap = std::min(max_cap, cap + _cap_regen_rate * bonus[Stat::CAP_REGEN_MULT] * delta);
    // Steering is done for this step, so a course chosen here is flown from the next update on.
    if (faction == ShipFaction::PIRATE) _fly_as_pirate(delta);
    _update_engines();
}

void Ship::_regenerate_shield(double delta) {
    // With a maximum of 800 and no bonus this is 5 a second.
    shield = std::min(max_shield, shield + max_shield / SHIELD_REGEN_TIME * bonus[Stat::SHIELD_REGEN_MULT] * delta);
}

// ---- what it looks like under way

void Ship::_update_engines() {
    if (engines.empty()) return;
    const double ratio = nav == Nav::WARPING ? 4 : std::min(length(velocity) / std::max(stats->speed, 1.0), 3.0);
    // Gives 0.35 at rest, 1 at the hull's base speed, at most 1.6 above it, and 1.9 in warp.
    const double glow = 0.35 + 0.65 * std::min(ratio, 1.0) + 0.3 * std::max(ratio - 1, 0.0);
    if (std::abs(glow - _eng_k) < 0.005) return;
    _eng_k = glow;
    const double girth = 0.85 + 0.15 * std::min(glow, 1.0);
    for (const Engine& engine : engines)
        if (engine.node)
            engine.node->set_scale(engine.plume ? Vec3(girth, girth, 0.2 + 0.9 * glow) : Vec3(glow, glow, 2 * glow));
}

void Ship::_update_siege_fx() {
    if (!in_siege()) {
        if (_siege_fx) _siege_fx->remove();
        return;
    }
    if (!_siege_fx) {
        auto& ring = add<ModelNode>(Mesh::torus(1.25 * radius, 1.4 * radius), Effects::additive({1.0, 0.55, 0.2}, 1.6));
        ring.casts_shadow = false;
        _siege_fx = &ring;
    }
    const double time = Clock::game_seconds();
    const double pulse = 1 + 0.04 * std::sin(4 * time);
    _siege_fx->set_orientation(glm::angleAxis(std::fmod(0.6 * time, TAU), UP));
    _siege_fx->set_scale({pulse, 1, pulse});
}

// ---- steering

void Ship::stop() {
    // A warp isn't ended this way; abort_warp() does that.
    if (nav == Nav::WARPING) return;
    nav = Nav::STOP;
    nav_target = nullptr;
}

void Ship::_place(const Vec3& position, const Vec3& heading, double delta) {
    set_position(position);
    const double size = length(heading);
    // Without a heading the ship keeps the way it faces, so one that has come to rest doesn't
    // spin.
    if (size < 0.001) return;
    const Vec3 nose = heading / size;
    if (glm::dot(nose, forward()) > 1 - 1e-12) return;
    // Near the vertical, UP would be almost parallel to the nose and give no usable roll.
    const Vec3 up = std::abs(nose.y) > 0.98 ? FORWARD : UP;
    // Turns by a part of what is left: 5% in a step of 0.02 s.
    set_orientation(slerp(orientation(), look_along(nose, up), clamp01(delta * 2.5)));
}

void Ship::_update_nav(double delta) {
    if (_in_warp && nav != Nav::WARPING) abort_warp(); // somebody gave it another course
    if (nav == Nav::WARPING) return _fly_warp(delta);
    if (in_siege()) {
        velocity = Vec3(0);
        nav = Nav::STOP;
        nav_target = nullptr;
        return;
    }
    const bool follows = nav == Nav::APPROACH || nav == Nav::ORBIT || nav == Nav::KEEP_RANGE;
    if (follows && !ok(nav_target)) stop();
    if (nav == Nav::WARP_ALIGN && !ok(warp_target)) nav = Nav::STOP;
    // Safe to ask only because the line above has dropped the mode if the target is gone.
    if (nav == Nav::WARP_ALIGN && _is_past_landing()) { // a heavy one may be there before it is fast enough to warp
        nav = warp_land > 0 ? Nav::KEEP_RANGE : Nav::APPROACH;
        nav_target = warp_target;
        nav_range = warp_land;
    }

    const double top_speed = max_speed();
    const Vec3 wanted = _wanted_velocity(top_speed);
    // A warp needs three quarters of the top speed and a course within about 14 degrees of the
    // wanted one.
    if (nav == Nav::WARP_ALIGN && length(velocity) >= 0.75 * top_speed &&
        glm::dot(normalized(velocity), normalized(wanted)) > ALIGNED) {
        // A blocked ship goes on aligning, so it warps as soon as the block ends.
        if (!warp_blocked()) return _start_warp();
        _note_jammed();
    }

    // The exponential makes the lag independent of the step: after as many seconds as the inertia,
    // 63% of the difference is gone.
    velocity += (wanted - velocity) * (1 - std::exp(-delta / std::max(stats->inertia, 0.001)));
    Vec3 place = position() + velocity * delta;
    if (ok(nav_target) && nav_target->solid) { // the one thing it doesn't fly through
        const Vec3 center = nav_target->global_position();
        const double apart = distance(center, place), touching = radius + nav_target->radius;
        // Puts the ship back on the surface along the line from the center. At the center itself
        // there is no such line.
        if (apart < touching && apart > 0.001) place = center + (place - center) * (touching / apart);
    }
    _place(place, length(velocity) > 0.3 ? velocity : Vec3(0), delta);
}

Vec3 Ship::_wanted_velocity(double top_speed) const {
    const double speed = top_speed * speed_fraction;
    if (nav == Nav::FREE) return free_dir * speed;
    // Aligning takes the full top speed, whatever speed_fraction says, or a slow ship would stay
    // below what a warp needs.
    if (nav == Nav::WARP_ALIGN) return normalized(warp_dest_point() - position()) * top_speed;
    if (nav == Nav::STOP || nav == Nav::WARPING || !nav_target) return Vec3(0);

    const Vec3 way = nav_target->global_position() - position();
    const double apart = length(way), touching = radius + nav_target->radius;
    if (nav != Nav::ORBIT) {
        if (apart < 0.001) return Vec3(0);
        const double stop_at = nav == Nav::APPROACH ? 5 : nav_range;
        const Ship* ship = nav_target->as_ship();
        const double closing = glm::dot(velocity - (ship ? ship->velocity : Vec3(0)), way / apart);
        const double drift = std::max(0.0, closing) * stats->inertia; // how far it still comes without thrust
        // Brakes early by the distance it would still coast. With a gap of 500, closing at 40, an
        // inertia of 3 and a stop at 50, the rest is 500 - 120 - 50 = 330, so it wants 198, or its
        // speed if that is less. The result is never negative: a ship that is too close doesn't
        // back off.
        const double rest = std::max(0.0, apart - touching) - drift - stop_at;
        return way / apart * std::clamp(rest * 0.6, 0.0, speed);
    }
    const Vec3 radial = apart > 0.001 ? way / apart : FORWARD;
    Vec3 tangent = glm::cross(radial, UP);
    // Straight above or below the target the first cross product vanishes, so another axis is
    // used.
    if (length(tangent) < 0.1) tangent = glm::cross(radial, Vec3(1, 0, 0));
    // Positive is too far out and steers inward. For an orbit of 500, 100 too far gives 0.2, hence
    // 0.5 of radial pull beside a tangent of 1.
    const double error = (apart - nav_range - touching) / std::max(nav_range, 20.0);
    return normalized(normalized(tangent) + radial * std::clamp(error * 2.5, -1.5, 1.5)) * speed;
}

// ---- warp

Refusal Ship::warp_refusal(const SpaceObject& object) const {
    if (in_siege()) return strf("Siege mode: locked in place for %ds more", std::ceil(siege_left()));
    if (surface_distance_to(object) < MIN_WARP)
        return strf("Too close to warp (minimum %s)", GameData::fmt_dist(MIN_WARP));
    if (warp_blocked())
        return strf("Your warp drive is disrupted by %s",
                    joined(ewar_sources({EwarEffect::SCRAM, EwarEffect::POINT}), ", "));
    return {};
}

bool Ship::command_warp(SpaceObject& object, double land) {
    // A refusal leaves the present course as it was.
    if (nav == Nav::WARPING || warp_refusal(object)) return false;
    warp_target = &object;
    warp_land = object.is_world() ? std::max(land, LOWEST_ORBIT) : land;
    nav_target = nullptr;
    nav = Nav::WARP_ALIGN;
    return true;
}

Vec3 Ship::warp_dest_point() const {
    if (!ok(warp_target)) return position() + velocity;
    const Vec3 target = warp_target->global_position();
    const double apart = distance(target, position());
    // The landing point lies on the near side, so the line of flight ends before the target.
    const Vec3 side = apart < 0.01 ? FORWARD : (position() - target) / apart;
    // Coasting from the landing speed covers speed times inertia: with a top speed of 200 and an
    // inertia of 4 that is 0.3 * 200 * 4 = 240.
    const double glide = LANDING_SPEED * max_speed() * stats->inertia; // or it would come to rest inside a rock
    return target + side * (warp_target->radius + radius + warp_land + glide);
}

// warp_target must stand, as it is used here without a check.
bool Ship::_is_past_landing() const {
    static constexpr double CLOSE = 100;
    const Vec3 target = warp_target->global_position();
    return distance(position(), target) < distance(warp_dest_point(), target) + CLOSE;
}

void Ship::_start_warp() {
    for (ModuleState& module : modules) switch_off(module); // the landing depends on the speed without them
    warp_from = position();
    warp_to = warp_dest_point();
    const double boost = std::max(bonus[Stat::WARP_MULT] * hull_bonus(Bonus::WARP), 0.01);
    // A distance of 490000 has the root 700 and takes 10 s, or 5 s with a boost of 2. The limits
    // hold before the boost, so a strong one can go below 3 s.
    warp_dur = std::clamp(std::sqrt(distance(warp_from, warp_to)) / 70, 3.0, 12.0) / boost;
    warp_t = 0;
    nav = Nav::WARPING;
    // Remembers the warp even if nav is changed from outside, which is how _update_nav() notices
    // that it has to be broken off.
    _in_warp = true;
    unlock_all();
    SimHost* host = SimHost::current();
    if (host && !drones_out.empty()) host->npc_recall(*this);
    if (host && is_player) host->on_player_warp(true);
}

void Ship::_fly_warp(double delta) {
    _in_warp = true;
    warp_t += delta / warp_dur;
    const Vec3 course = normalized(warp_to - warp_from);
    const Vec3 place = lerp(warp_from, warp_to, ease(Ease::SMOOTH, warp_t));
    // Taken from the way covered in this step, so that others who read velocity see the real
    // motion.
    velocity = (place - position()) / std::max(delta, 0.0001);
    _place(place, course, delta);
    if (warp_t < 1) return;
    // The last step may overshoot, so the ship is put on the exact point.
    set_position(warp_to);
    _leave_warp(course * (LANDING_SPEED * max_speed()));
}

void Ship::abort_warp() {
    if (_in_warp) _leave_warp(Vec3(0));
}

void Ship::_leave_warp(const Vec3& speed) {
    _in_warp = false;
    velocity = speed;
    // If another course broke off the warp, nav and warp_target may already belong to that course
    // and are left alone.
    if (nav == Nav::WARPING) {
        nav = Nav::STOP;
        warp_target = nullptr;
    }
    if (SimHost* host = players_host()) host->on_player_warp(false);
}

} // namespace kt
