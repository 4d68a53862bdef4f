#include "engine/app.h"
#include "engine/scene/actions.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/station/station_interior.h"
#include "screen/windows/station_panel.h"

// Mouse and keys on foot. While the pointer is captured the mouse is the pilot's eye; else it belongs to the windows and
// only what they leave comes here. Keys that would fly the ship are used up.
namespace kt {

static constexpr double CLOSEST = 1.6, FARTHEST = 9; // metres from the eye to the camera
static constexpr double LOWEST = -1.35, HIGHEST = 1.25; // radians that one can look down and up
static constexpr double DEAD_ZONE = 0.15; // of a stick
static constexpr std::string_view WALK_KEYS[] = {"walk_fwd", "walk_back", "walk_left", "walk_right", "run"};

bool StationInterior::_ui_open() const {
    return !hud.open_windows().empty() || view()->is_popup_open() || hud.console->is_open();
}

// With a pad the pointer is the pad's business, and a finger has none.
void StationInterior::_capture(bool on) {
    if (Gamepad::active || hud.on_phone) {
        _captured = false;
        return;
    }
    _captured = on;
    if (on) _want_capture = _rmb = false; // its release comes to the captured pointer
    App::instance()->capture_pointer(on);
}

void StationInterior::look(const Vec2& turn) {
    _yaw = std::remainder(_yaw - turn.x, TAU);
    _pitch = std::clamp(_pitch - turn.y, LOWEST, HIGHEST);
}

void StationInterior::_zoom(const InputEvent& wheel) {
    const double by = wheel.is_press(MouseButton::WHEEL_UP) ? 0.9 : wheel.is_press(MouseButton::WHEEL_DOWN) ? 1.1 : 1;
    _arm_len = std::clamp(_arm_len * by, CLOSEST, FARTHEST);
}

void StationInterior::input(InputEvent& event, InputStage stage) {
    if (stage == InputStage::POINTER) return _on_captured(event);
    if (event.kind == InputKind::KEY || event.is_spare_button()) return _on_key(event);
    if (active) _on_free_mouse(event);
}

void StationInterior::_on_captured(InputEvent& event) {
    if (!active || !_captured || event.is_spare_button()) return;
    if (event.kind == InputKind::MOUSE_MOTION) look(event.relative * MOUSE_SENS);
    if (event.kind == InputKind::MOUSE_BUTTON) {
        if (event.is_press(MouseButton::LEFT)) use();
        _zoom(event);
    }
    event.use();
}

void StationInterior::_on_free_mouse(InputEvent& event) {
    _zoom(event);
    if (hud.on_phone) return _on_finger(event);
    if (event.kind == InputKind::MOUSE_MOTION) {
        if (_rmb) look(event.relative * MOUSE_SENS);
        return event.use();
    }
    if (event.kind != InputKind::MOUSE_BUTTON) return;
    if (event.is_press(MouseButton::LEFT) && !_ui_open()) _capture(true);
    if (event.button == MouseButton::RIGHT) _rmb = event.pressed;
    event.use();
}

// A key that would fly the ship.
static bool is_flight_key(const InputEvent& event) {
    constexpr std::string_view CATEGORIES[] = {"Flight", "Targeting", "Modules", "Drones"};
    return std::ranges::any_of(Controls::ACTIONS, [&](const ActionDef& action) {
        return std::ranges::find(CATEGORIES, action.category) != std::end(CATEGORIES) && action.id != "undock" &&
               action.id != "deselect" && Controls::instance->pressed(event, action.id);
    });
}

void StationInterior::_on_key(InputEvent& event) {
    const bool walks = std::ranges::any_of(
        WALK_KEYS, [&](std::string_view id) { return Actions::matches(event, Controls::action(id)); });
    if (!event.pressed || event.repeat || !game.is_docked()) {
        if (active && walks) event.use();
        return;
    }
    const auto pressed = [&](std::string_view id) { return Controls::instance->pressed(event, id); };
    if (pressed("walk_toggle")) {
        toggle();
        return event.use();
    }
    if (!active) return;
    if (pressed("use")) {
        use();
    } else if (pressed("camera_view")) {
        toggle_view();
    } else if (pressed("deselect")) {
        auto* station = hud.opened<StationPanel>();
        if (_captured) {
            _capture(false);
            _want_capture = false;
        } else if (station) {
            station->close();
        } else {
            return;
        }
    } else if (!walks && !is_flight_key(event)) {
        return;
    }
    event.use();
}

// Any key or mouse button that is bound to it counts, whatever modifiers are held.
static bool is_held(std::string_view id) {
    return std::ranges::any_of(Controls::instance->key_events(id), [](const ActionEvent& event) {
        return event.kind == InputKind::KEY ? Actions::is_down(event.key) : Actions::is_down(event.button);
    });
}

// Across and along the station, in metres a second.
Vec2 StationInterior::_wanted_velocity() const {
    Vec2 move = Gamepad::active ? pad_move : Vec2(0);
    bool run = Gamepad::active && pad_run;
    if (!view()->typing()) {
        const Vec2 keys(is_held("walk_right") - is_held("walk_left"), is_held("walk_back") - is_held("walk_fwd"));
        if (keys != Vec2(0)) move = keys;
        run = run || is_held("run");
    }
    const double push = length(move);
    if (push < DEAD_ZONE) return Vec2(0);
    if (push > 1) move /= push;
    const Vec2 right(std::cos(_yaw), -std::sin(_yaw)), back(std::sin(_yaw), std::cos(_yaw));
    return (right * move.x + back * move.y) * (run ? RUN_SPEED : WALK_SPEED);
}

} // namespace kt
