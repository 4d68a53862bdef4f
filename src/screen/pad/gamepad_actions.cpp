/*
 * Fills two tables, one of buttons and one of stick and trigger directions, that give each
 * physical input an action name, and registers these names with the engine. Code that asks for a
 * name needn't know which button or axis triggers it. `make_actions` walks both tables and can run
 * again without harm.
 */
#include "screen/pad/gamepad.h"

// How buttons and sticks are called by those who use them.
namespace kt {

static constexpr ActionEvent button(PadButton which) { return {.kind = InputKind::PAD_BUTTON, .pad_button = which}; }

// An axis serves two actions, told apart by the sign: `LEFT_X` with -1 is `gp_fly_left`, with 1
// `gp_fly_right`.
static constexpr ActionEvent push(PadAxis axis, double way) {
    return {.kind = InputKind::PAD_AXIS, .axis = axis, .value = way};
}

static constexpr double STICK = 0.18, TRIGGER = 0.3; // dead zones

// No dead zone is given here, so each button keeps the default of 0.5.
static constexpr Gamepad::PadAction BUTTON_TABLE[] = {
    {"gp_confirm", button(PadButton::A)},
    {"gp_back", button(PadButton::B)},
    {"gp_secondary", button(PadButton::X)},
    {"gp_context", button(PadButton::Y)},
    {"gp_prev", button(PadButton::LEFT_SHOULDER)},
    {"gp_next", button(PadButton::RIGHT_SHOULDER)},
    {"gp_stop", button(PadButton::LEFT_STICK)},
    {"gp_cursor", button(PadButton::RIGHT_STICK)},
    {"gp_menu", button(PadButton::START)},
    {"gp_windows", button(PadButton::BACK)},
    {"gp_up", button(PadButton::UP)},
    {"gp_down", button(PadButton::DOWN)},
    {"gp_left", button(PadButton::LEFT)},
    {"gp_right", button(PadButton::RIGHT)},
};

// clang-format off
static constexpr Gamepad::PadAction AXIS_TABLE[] = {
    {"gp_fly_left", push(PadAxis::LEFT_X, -1), STICK},
    {"gp_fly_right", push(PadAxis::LEFT_X, 1), STICK},
    {"gp_fly_up", push(PadAxis::LEFT_Y, -1), STICK},
    {"gp_fly_down", push(PadAxis::LEFT_Y, 1), STICK},
    {"gp_look_left", push(PadAxis::RIGHT_X, -1), STICK},
    {"gp_look_right", push(PadAxis::RIGHT_X, 1), STICK},
    {"gp_look_up", push(PadAxis::RIGHT_Y, -1), STICK},
    {"gp_look_down", push(PadAxis::RIGHT_Y, 1), STICK},
    {"gp_mod_high", push(PadAxis::RIGHT_TRIGGER, 1), TRIGGER},
    {"gp_mod_mid", push(PadAxis::LEFT_TRIGGER, 1), TRIGGER},
};
// clang-format on

constinit const std::span<const Gamepad::PadAction> Gamepad::BUTTONS = BUTTON_TABLE;
constinit const std::span<const Gamepad::PadAction> Gamepad::AXES = AXIS_TABLE;

void Gamepad::make_actions() {
    for (const auto& table : {BUTTONS, AXES}) {
        for (const PadAction& action : table) {
            // An action that exists keeps its events and dead zone, so a button chosen before this
            // call isn't overwritten.
            if (Actions::has(action.name)) continue;
            Actions::add(action.name, action.dead_zone);
            Actions::add_event(action.name, action.event);
        }
    }
}

} // namespace kt
