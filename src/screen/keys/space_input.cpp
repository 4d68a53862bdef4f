#include "screen/keys/space_input.h"

#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "engine/scene/input.h"
#include "engine/ui/drag_threshold.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/keys/controls.h"
#include "screen/keys/key_actions.h"
#include "screen/object_menus.h"
#include "screen/window_list.h"
#include "sim/ship.h"

namespace kt {

SpaceInput::SpaceInput(Hud& hud) : _hud(hud), _game(*hud.game) { listen(InputStage::GAME); }

void SpaceInput::input(InputEvent& event, InputStage) {
    if (event.kind == InputKind::MOUSE_BUTTON) _on_button(event);
    if (event.kind == InputKind::MOUSE_MOTION) _on_motion(event);
    if (event.kind == InputKind::KEY && event.pressed && !event.repeat && _on_key(event)) event.use();
}

void SpaceInput::_on_button(InputEvent& event) {
    bool* const down = event.button == MouseButton::LEFT    ? &_left_down
                       : event.button == MouseButton::RIGHT ? &_right_down
                                                            : nullptr;
    if (!down) {
        if (event.is_press(MouseButton::WHEEL_UP))
            _game.camera_rig->zoom_in();
        else if (event.is_press(MouseButton::WHEEL_DOWN))
            _game.camera_rig->zoom_out();
        else if (event.pressed && _on_key(event))
            event.use(); // a button that the player bound
        return;
    }
    if (event.pressed) {
        *down = true;
        _dragged = false;
        _press_pos = event.canvas;
        if (event.button == MouseButton::LEFT && event.double_click) _on_double_click(event.canvas);
        return;
    }
    const bool clicked = std::exchange(*down, false) && !_dragged;
    if (!clicked) return;
    if (event.button == MouseButton::LEFT) return _on_left_click(event.canvas, event.ctrl);
    if (SpaceObject* object = _hud.pick(event.canvas))
        open_object_menu(_hud, object, event.canvas);
    else
        open_space_menu(_hud, event.canvas);
}

void SpaceInput::_on_motion(const InputEvent& event) {
    if (!_left_down && !_right_down) return;
    if (length(event.canvas - _press_pos) > drag_threshold(event, 4)) _dragged = true;
    if (_dragged) _game.camera_rig->rotate_by(event.relative);
}

void SpaceInput::_on_left_click(const Vec2& at, bool ctrl) {
    SpaceObject* object = _hud.pick(at);
    if (!object) return;
    if (ctrl) return _game.ship_orders.lock(object);
    _game.ship_orders.select(object);
    _game.ship_orders.aim_at(object);
}

void SpaceInput::_on_double_click(const Vec2& at) {
    if (_game.can_command() && !_hud.pick(at))
        _game.ship_orders.fly_towards(_game.camera_rig->camera.ray_direction(at));
}

// ---- keys

namespace {

struct KeyAction {
    std::string_view id;
    void (*run)(SpaceGame& g, Hud& hud);
};

// Where a key is bound to several of these actions, the first one gets it.
constexpr KeyAction KEY_ACTIONS[] = {
    {"stop", [](SpaceGame& g, Hud&) { g.ship_orders.stop(); }},
    {"approach", [](SpaceGame& g, Hud&) { g.ship_orders.approach(g.ship_orders.selected); }},
    {"orbit", [](SpaceGame& g, Hud&) { g.ship_orders.orbit(g.ship_orders.selected, 50); }},
    {"keep_range", [](SpaceGame& g, Hud&) { g.ship_orders.keep_distance(g.ship_orders.selected, 250); }},
    {"warp", [](SpaceGame& g, Hud&) { g.ship_orders.warp(g.ship_orders.selected); }},
    {"action", [](SpaceGame& g, Hud&) { g.ship_orders.use(g.ship_orders.selected); }},
    {"lock", [](SpaceGame& g, Hud&) { g.ship_orders.lock(g.ship_orders.selected); }},
    {"drones_recall", [](SpaceGame& g, Hud&) { g.drones->recall(); }},
    {"drones_launch", [](SpaceGame& g, Hud&) { g.drones->launch_all(); }},
    {"drones_order", [](SpaceGame& g, Hud&) { g.drones->smart_order(); }},
    {"cycle_target", [](SpaceGame& g, Hud&) { g.ship_orders.cycle_target(); }},
    {"autopilot", [](SpaceGame& g, Hud&) { g.travel.toggle_autopilot(); }},
    {"tactical", [](SpaceGame&, Hud& hud) { hud.tactical->toggle(); }},
    {"siege", [](SpaceGame& g, Hud&) { g.ship_orders.toggle_siege(); }},
    {"undock", [](SpaceGame& g, Hud&) { g.travel.undock(); }},
    {"deselect",
     [](SpaceGame& g, Hud& hud) {
         if (!hud.close_windows()) g.ship_orders.selected = nullptr;
     }},
};

// The first one whose id suits; those of windows come last. False without any.
template <class Suits> bool run_first(Hud& hud, const Suits& suits) {
    if (const auto* action = std::ranges::find_if(KEY_ACTIONS, suits, &KeyAction::id);
        action != std::end(KEY_ACTIONS)) {
        action->run(*hud.game, hud);
        return true;
    }
    for (const WindowRow& row : window_list()) {
        if (row.action.empty() || !suits(row.action)) continue;
        hud.toggle_window(row);
        return true;
    }
    return false;
}

} // namespace

bool run_key_action(Hud& hud, std::string_view id) {
    return run_first(hud, [&](std::string_view known) { return known == id; });
}

bool SpaceInput::_on_key(const InputEvent& event) {
    const auto pressed = [&](std::string_view id) { return Controls::instance->pressed(event, id); };
    const auto number_of = [&](std::string_view series, int count) { // 0 for none of them
        for (int number = 1; number <= count; ++number)
            if (pressed(strf("%s_%d", series, number))) return number;
        return 0;
    };
    for (const Slot type : GameData::SLOT_TYPES) {
        const int number = number_of(text_of(type), 8);
        if (number == 0) continue;
        if (const int slot = _game.ship_orders.slot_of(type, number - 1); slot >= 0)
            _game.ship_orders.toggle_module(slot);
        return true;
    }
    if (const int group = number_of("group", WeaponGroups::COUNT)) {
        WeaponGroups::fire(_game, group);
        return true;
    }
    if (const int pilot = number_of("pilot", 6)) {
        _game.fleet->switch_index(pilot - 1);
        return true;
    }
    return run_first(_hud, pressed);
}

} // namespace kt
