#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/input.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/station/station_interior.h"
#include "screen/station/station_scene.h"
#include "screen/station/station_stands.h"

// On foot with one finger: a tap goes there, on a terminal or kiosk it also uses it, and a drag looks around.
namespace kt {

static constexpr double REACH = 100; // metres that one can point
static constexpr double THUMB = 0.3; // metres around a terminal that count as it
static constexpr double THERE = 0.3; // metres to a corner of the way, or its end
static constexpr double SLOW_DOWN = 3; // metres before the end

void StationInterior::_on_finger(InputEvent& event) {
    event.use();
    if (event.kind == InputKind::MOUSE_MOTION) {
        if (!_finger) return;
        _finger_moved |= length(event.canvas - _finger_at) > drag_threshold(event);
        if (_finger_moved) look(-event.relative * MOUSE_SENS); // the station follows the finger
    } else if (event.is_press(MouseButton::LEFT)) {
        _finger = true;
        _finger_moved = false;
        _finger_at = event.canvas;
    } else if (event.is_release(MouseButton::LEFT) && std::exchange(_finger, false) && !_finger_moved) {
        _on_tap(event.canvas);
    }
}

void StationInterior::_on_tap(const Vec2& at) {
    const Vec3 eye = camera_place(), sight = _scene->camera.ray_direction(at, view()->canvas_size()) * REACH;
    double seen = 1; // the share of it that is free
    for (const RoomBox& box : room_boxes())
        if (box.use & RoomBox::SHADES) seen = std::min(seen, box.box.free_share(eye, sight));
    for (const Bounds& part : _ship_parts) seen = std::min(seen, part.free_share(eye, sight));
    int stand = -1;
    for (size_t i = 0; i < _terminals.size(); ++i) {
        if (!_is_open(_terminals[i])) continue;
        const Bounds solid = station_stands()[i].place.turned(STAND_SOLID), around = solid.grown(THUMB);
        // Beside one, the camera itself stands in what only counts for a thumb.
        const double to = (around.distance_to(eye) > 0 ? around : solid).free_share(eye, sight);
        if (to < seen) seen = to, stand = static_cast<int>(i);
    }
    if (stand >= 0) return _go_to_use(stand);
    const Vec3 there = eye + sight * seen;
    _way = _body.way_to({there.x, std::max(there.z, HANGAR_Z0 + 1)}); // not into space
    _to_use = -1;
}

void StationInterior::_go_to_use(int terminal) {
    const Vec3& spot = _terminals[static_cast<size_t>(terminal)].pos;
    _way = _body.way_to({spot.x, spot.z});
    _to_use = terminal;
}

void StationInterior::_on_prompt() {
    if (waypoint.empty()) return use();
    const auto kiosk = std::ranges::find(_terminals, waypoint, &InteriorTerminal::vendor);
    _go_to_use(static_cast<int>(kiosk - _terminals.begin()));
}

// ---- on the way

void StationInterior::_stop_going() {
    _way.clear();
    _to_use = -1;
}

Vec2 StationInterior::_velocity_on_way() const {
    if (_way.empty()) return Vec2(0);
    const Vec2 ahead = _way.front() - _body.at;
    const bool far = _way.size() > 1 || length(ahead) > SLOW_DOWN;
    return length(ahead) > 0 ? normalized(ahead) * (far ? RUN_SPEED : WALK_SPEED) : Vec2(0);
}

void StationInterior::_follow_way(double delta) {
    if (_way.empty()) return;
    const Vec2 ahead = _way.front() - _body.at;
    if (length(ahead) > THERE) {
        const double off = std::remainder(std::atan2(-ahead.x, -ahead.y) - _yaw, TAU);
        if (!_finger && length(ahead) > 1) _yaw += off * (1 - std::exp(-3 * delta));
        return;
    }
    _way.erase(_way.begin());
    if (_way.empty() && std::exchange(_to_use, -1) == _near) use();
}

} // namespace kt
