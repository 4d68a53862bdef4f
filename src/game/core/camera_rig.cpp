#include "game/core/camera_rig.h"

#include "engine/base/random.h"
#include "engine/scene/actions.h"
#include "sim/host.h"
#include "sim/space_object.h"

namespace kt {

static constexpr double NEAREST = 6, FARTHEST = 8000;
static constexpr double STEEPEST = 1.45; // radians: it never looks straight up or down
static constexpr double FOV = 65, WARP_FOV = 90; // degrees
static constexpr double ASIDE = 0.17; // radians beside the ship: closer it hides the goal, further out panels do
static constexpr double LETS_GO = 0.3; // seconds without a push after which a hand has left it: a slow one pauses, too
static constexpr double FASTEST = 2; // radians a second that it turns by itself
static constexpr double SKIN = 5; // units above a surface: closer, and it would look through it
static constexpr double PASSING = 40; // the radius up to which ships fly through the camera

CameraRig::CameraRig() : camera(add<Camera>()) {
    camera.fov = FOV;
    set_updating();
}

void CameraRig::ready() { camera.make_current(); }

void CameraRig::rotate_by(const Vec2& pixels) {
    keep_view();
    yaw -= pixels.x * 0.006;
    pitch = std::clamp(pitch + pixels.y * 0.006, -STEEPEST, STEEPEST);
}

double CameraRig::_nearest() const {
    const auto* own = target ? target->as<SpaceObject>() : nullptr;
    return std::max(NEAREST, own ? 1.5 * own->radius : 0); // closer, and a stern would be all that one sees
}

void CameraRig::zoom(double factor) { target_dist = std::clamp(target_dist * factor, _nearest(), FARTHEST); }

void CameraRig::set_distance(double distance) { dist = target_dist = distance; }

void CameraRig::stand_beside(const Vec3& course) { yaw = std::atan2(course.x, course.z) + TAU / 4; }

double CameraRig::_angle_to(const SpaceObject& goal, const Vec3& from) const {
    const Vec3 way = goal.position() - from;
    const double half = goal.is_world() ? std::asin(std::min(1.0, goal.radius / length(way))) : 0;
    const double wanted = std::max(ASIDE, 0.8 * half); // its edge is in sight, or it would fill the picture
    const double aside = std::remainder(yaw - std::atan2(-way.x, -way.z), TAU);
    return std::copysign(wanted, aside) - aside;
}

void CameraRig::show(const SpaceObject& goal, const Vec3& from) {
    yaw += _angle_to(goal, from);
    _turn = 0;
    _kept = false;
}

void CameraRig::turn_to(const SpaceObject& goal, const Vec3& from) {
    if (_untouched <= LETS_GO) return;
    _turn = _angle_to(goal, from);
    _kept = false;
}

void CameraRig::keep_view() {
    _untouched = 0;
    _turn = 0;
    _kept = true;
}

static bool keeps_out(const SpaceObject& object) {
    if (object.kind == ObjectKind::SHIP || object.kind == ObjectKind::DRONE) return object.radius > PASSING;
    return object.kind != ObjectKind::BELT && object.kind != ObjectKind::SITE;
}

Vec3 CameraRig::_way_at(double angle) const {
    return {std::cos(pitch) * std::sin(angle), std::sin(pitch), std::cos(pitch) * std::cos(angle)};
}

double CameraRig::_room_at(double angle) const {
    const Vec3 way = _way_at(angle);
    double room = HUGE_VAL;
    for (const SpaceObject* object : _near) {
        const Vec3 here = position() - object->position();
        const double solid = object->radius + SKIN;
        if (length(here + way * target_dist) >= solid) continue;
        const double along = dot(here, way); // as far as its surface
        room = std::min(room, -along - std::sqrt(along * along - dot(here, here) + solid * solid));
    }
    return std::max(room, _nearest());
}

bool CameraRig::_is_free(double angle) const {
    static constexpr double BESIDE = 0.15; // radians: it turns away before it touches anything
    const double enough = std::min(target_dist / 2, 2 * _nearest());
    return std::min(_room_at(angle - BESIDE), _room_at(angle + BESIDE)) >= enough;
}

double CameraRig::_to_free_side(double angle) const {
    static constexpr double LEAST = 0.01; // many such turns in a row look like one
    for (double aside = LEAST; aside < TAU / 2; aside *= 1.5)
        for (const double turn : {aside, -aside})
            if (_is_free(angle + turn)) return turn;
    return 0;
}

void CameraRig::_find_room() {
    _room = HUGE_VAL;
    if (!SimHost::current()) return;
    _near.clear();
    const uint64_t passed = std::exchange(_passed, 0);
    const Vec3 eye = position() + _way_at(yaw) * target_dist;
    for (const SpaceObject* object : SimHost::current()->space_objects()) {
        const double away = distance(position(), object->position()), solid = object->radius + SKIN;
        if (away >= target_dist + solid || object == target.get() || !keeps_out(*object)) continue;
        if (away < object->radius || (object->id() == passed && distance(eye, object->position()) < solid))
            _passed = object->id();
        else
            _near.push_back(object);
    }
    _room = _room_at(yaw);

    const bool leaves = warp_fx > 0; // what is near now won't matter
    if (!target || leaves || _untouched <= LETS_GO) return;
    const double ahead = yaw + _turn;
    if (_is_free(ahead))
        _kept = false;
    else if (!_kept)
        _turn += _to_free_side(ahead);
}

void CameraRig::update(double delta) {
    const uint64_t followed = target ? target->id() : 0;
    if (_followed && followed != _followed) warp_fx = _turn = 0;
    _followed = followed;
    if (target) set_position(target->global_position());

    const bool pressed = Actions::is_down(MouseButton::LEFT) || Actions::is_down(MouseButton::RIGHT);
    if (!pressed) _untouched += delta; // a drag goes on while it rests

    const auto ease_to = [&](double& value, double goal, double rate) {
        value = lerp(value, goal, 1 - std::exp(-rate * delta));
    };
    const double turned = std::clamp(_turn * (1 - std::exp(-3 * delta)), -FASTEST * delta, FASTEST * delta);
    yaw += turned;
    _turn -= turned;
    if ((_look_in -= delta) <= 0) {
        _look_in = 0.05;
        _find_room();
    }
    ease_to(dist, std::min(target_dist, _room), 10);
    ease_to(camera.fov, lerp(FOV, WARP_FOV, warp_fx), 3);
    ease_to(_middle, middle, 3);

    Vec3 place = _way_at(yaw) * dist;
    if (warp_fx > 0.01) {
        Random& random = visual_dice();
        for (int axis = 0; axis < 3; ++axis) place[axis] += random.range(-1, 1) * dist * 0.004 * warp_fx;
    }
    camera.set_position(place);
    camera.look_at(Vec3(0));
    const double above = std::atan((2 * _middle - 1) * std::tan(radians(camera.fov) / 2));
    camera.set_orientation(camera.orientation() * glm::angleAxis(above, Vec3(1, 0, 0)));
}

} // namespace kt
