/*
 * Gives a marked area its shape, its countdown and its effect. ZoneArea answers whether a point is
 * inside and where to fly to get out; Zone holds one and steps it. A hazard bites every half
 * second while it lasts, and another zone strikes once when its time is up. area() moves the
 * centre along with a followed object, so the area has to be read through it to be current.
 */
#include "game/raids/zone.h"

#include "engine/base/random.h"
#include "game/raids/fight.h"
#include "game/raids/zone_look.h"
#include "sim/aoe.h"
#include "sim/effects.h"

namespace kt {

static constexpr double HURT_GAP = 0.5; // seconds between two bites of a hazard
static constexpr double SHELL_WAY = 80, AXIS_WAY = 70, BALL_WAY = 60; // how far beyond the edge a ship is sent

// ---- the room it takes

static Vec3 outward(const ZoneArea& area, const Vec3& point) {
    const Vec3 offset = point - area.center;
    // At the centre no way out is better than another, so a random one is taken.
    return length(offset) > 1 ? normalized(offset) : dice().direction(1);
}

// Where a point lies beside an axis.
struct BesideAxis {
    double along, away;
    Vec3 out; // from the axis to the point

    // The projection is signed and right only if area.dir has length 1, which axis() sees to.
    BesideAxis(const ZoneArea& area, const Vec3& point) : along(glm::dot(point - area.center, area.dir)) {
        const Vec3 offset = point - area.center - area.dir * along;
        away = length(offset);
        if (away > 1) {
            out = offset / away;
            return;
        }
        // On the axis itself a level direction is picked; for an upright axis the cross product
        // vanishes, so another perpendicular has to do.
        const Vec3 level = glm::cross(area.dir, UP);
        out = length(level) > 0.01 ? normalized(level) : any_perpendicular(area.dir);
    }
};

// The pad widens the shape; with a ship's radius as the pad, a touch of the hull is enough. A band
// from 100 to 1000 with a pad of 20 holds distances from 80 to 1020.
bool ZoneArea::contains(const Vec3& point, double pad) const {
    switch (shape) {
    case ZoneShape::SPHERE: return distance(point, center) <= r + pad;
    case ZoneShape::BAND: {
        const double away = distance(point, center);
        return away >= r - pad && away <= r2 + pad;
    }
    case ZoneShape::LINE: {
        const BesideAxis at(*this, point);
        return at.along >= -pad && at.along <= r2 + pad && at.away <= r + pad;
    }
    case ZoneShape::CONE: {
        const BesideAxis at(*this, point);
        return at.along > 0 && at.along <= r2 + pad && at.away <= std::tan(half) * at.along + pad;
    }
    }
    return false;
}

Vec3 ZoneArea::exit_point(const Vec3& point, double pad) const {
    switch (shape) {
    case ZoneShape::SPHERE: return center + outward(*this, point) * (r + pad + BALL_WAY);
    case ZoneShape::BAND: {
        static constexpr double ROOMY = 200; // an inner radius beyond it leaves room for a ship
        const double away = distance(point, center);
        // The nearer edge wins if the hole is roomy. In a band from 500 to 1400, a ship at 700 is
        // 200 from the inner edge and 700 from the outer one, so with a pad of 20 it is sent in to
        // 400.
        const bool inward = r > ROOMY && away - r < r2 - away;
        return center + outward(*this, point) * (inward ? std::max(10.0, r - pad - SHELL_WAY) : r2 + pad + SHELL_WAY);
    }
    case ZoneShape::LINE: {
        const BesideAxis at(*this, point);
        return center + dir * at.along + at.out * (r + pad + AXIS_WAY);
    }
    case ZoneShape::CONE: {
        const BesideAxis at(*this, point);
        return center + dir * at.along + at.out * (std::tan(half) * std::max(at.along, 1.0) + pad + AXIS_WAY);
    }
    }
    return point;
}

// ---- its life

static Vec3 axis(const Vec3& direction) {
    const Vec3 unit = normalized(direction);
    return unit == Vec3(0) ? FORWARD : unit;
}

static ZoneLook::Mood mood_of(ZoneShape shape, const ZoneSpec& spec) {
    if (spec.hazard) return ZoneLook::Mood::LASTS;
    return spec.pct <= 0 && shape == ZoneShape::SPHERE ? ZoneLook::Mood::CALLS : ZoneLook::Mood::BURSTS;
}

// _look is built from area(), so _follow and _area have to be declared before it in the class.
Zone::Zone(Fight& fight, ZoneShape shape, const ZoneSpec& spec)
    : hazard(spec.hazard), avoid(spec.avoid), pct(spec.pct), exclude(spec.exclude),
      _fight(fight), _area{shape, spec.at.value_or(fight.spot), axis(spec.dir), spec.r, spec.r2, spec.half},
      _follow(spec.follow), _src(spec.src ? spec.src : fight.main), _col(spec.col), _t(spec.t), _t0(spec.t),
      _dps(spec.dps), _push(spec.push), _on_burst(spec.on_burst),
      _look(add<ZoneLook>(area(), mood_of(shape, spec), _col)) {}

const ZoneArea& Zone::area() {
    if (ok(_follow)) _area.center = _follow->position();
    return _area;
}

void Zone::step(double delta) {
    _t -= delta;
    _show();
    if (hazard) _tick_hazard(delta);
    if (_t > 0) return;
    // The zone is freed later, not here, so _burst may still use it.
    free_later();
    if (!hazard) _burst();
}

void Zone::_show() {
    static constexpr double HURRY = 1; // seconds before the end in which a mark flickers
    _look.place(area());
    _look.set_age(1 - _t / std::max(_t0, 0.01));
    if (!hazard && _t < HURRY) _look.set_light(1 + 0.4 * std::sin(30 * _t));
}

std::vector<Ship*> Zone::_inside() {
    std::vector<Ship*> found;
    const ZoneArea& area = this->area();
    for (Ship* ship : _fight.members())
        if (area.contains(ship->position(), ship->radius)) found.push_back(ship);
    return found;
}

void Zone::_tick_hazard(double delta) {
    _hurt_in -= delta;
    if (_hurt_in > 0) return;
    _hurt_in = HURT_GAP;
    for (Ship* ship : _inside()) _fight.hit(ship, _dps * HURT_GAP, _src);
}

void Zone::_burst() {
    const ZoneArea& area = this->area();
    // A pct of 0 hurts nobody, but the burst is still shown and _on_burst called.
    if (pct > 0)
        for (Ship* ship : _inside()) {
            if (exclude == ship) continue;
            _fight.hit(ship, pct, _src);
            // Round zones shove away from their centre, the others along their axis.
            const bool round = area.shape == ZoneShape::SPHERE || area.shape == ZoneShape::BAND;
            if (_push > 0) _fight.shove(*ship, round ? ship->position() - area.center : area.dir, _push);
        }
    _show_burst();
    if (_on_burst) _on_burst();
}

// area() is not const, so this reads _area, which _burst has just refreshed. Line and cone get six
// sparks, from a sixth of the length to its end.
void Zone::_show_burst() const {
    Node* world = parent();
    if (_area.shape == ZoneShape::SPHERE) return Aoe::shockwave_fx(world, _area.center, _area.r, _col, 0.5);
    if (_area.shape == ZoneShape::BAND) return Aoe::shockwave_fx(world, _area.center, _area.r2, _col, 0.7);
    for (int i = 1; i <= 6; ++i)
        Effects::spark(world, _area.center + _area.dir * (_area.r2 * i / 6), _col, 1.2 * std::max(_area.r, 40.0));
}

} // namespace kt
