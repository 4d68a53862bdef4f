#include "game/core/camera_rig.h"

#include "engine/base/random.h"

namespace kt {

static constexpr double NEAREST = 6, FARTHEST = 8000;
static constexpr double STEEPEST = 1.45; // radians: it never looks straight up or down
static constexpr double FOV = 65, WARP_FOV = 90; // degrees

CameraRig::CameraRig() : camera(add<Camera>()) {
    camera.fov = FOV;
    set_updating();
}

void CameraRig::ready() { camera.make_current(); }

void CameraRig::rotate_by(const Vec2& pixels) {
    yaw -= pixels.x * 0.006;
    pitch = std::clamp(pitch + pixels.y * 0.006, -STEEPEST, STEEPEST);
}

void CameraRig::zoom(double factor) { target_dist = std::clamp(target_dist * factor, NEAREST, FARTHEST); }

void CameraRig::set_distance(double distance) { dist = target_dist = distance; }

void CameraRig::stand_beside(const Vec3& course) { yaw = std::atan2(course.x, course.z) + TAU / 4; }

void CameraRig::update(double delta) {
    const uint64_t followed = target ? target->id() : 0;
    if (_followed && followed != _followed) warp_fx = 0;
    _followed = followed;
    if (target) set_position(target->global_position());

    const auto ease_to = [&](double& value, double goal, double rate) {
        value = easing ? lerp(value, goal, 1 - std::exp(-rate * delta)) : goal;
    };
    ease_to(dist, target_dist, 10);
    ease_to(camera.fov, lerp(FOV, WARP_FOV, warp_fx), 3);

    Vec3 place = Vec3(std::cos(pitch) * std::sin(yaw), std::sin(pitch), std::cos(pitch) * std::cos(yaw)) * dist;
    if (warp_fx > 0.01) {
        Random& random = visual_dice();
        for (int axis = 0; axis < 3; ++axis) place[axis] += random.range(-1, 1) * dist * 0.004 * warp_fx;
    }
    camera.set_position(place);
    camera.look_at(Vec3(0));
}

} // namespace kt
