#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/input.h"

namespace kt {

// One way to trigger an action: a key with its modifiers, a mouse button, a pad button, or a pad axis pushed one way.
struct ActionEvent {
    InputKind kind = InputKind::KEY;
    Key key = Key::NONE;
    bool shift = false, ctrl = false, alt = false;
    MouseButton button = MouseButton::NONE;
    PadButton pad_button = PadButton::NONE;
    PadAxis axis = PadAxis::NONE;
    double value = 1; // which way an axis is pushed: 1 or -1

    bool operator==(const ActionEvent&) const = default;
};

// The named actions and the events that trigger them.
class Actions {
public:
    static void add(std::string_view action, double dead_zone = 0.5); // leaves an action that exists as it is
    static bool has(std::string_view action);
    static const std::vector<ActionEvent>& events(std::string_view action);
    static void set_events(std::string_view action, std::vector<ActionEvent> events);
    static void add_event(std::string_view action, const ActionEvent& event);

    // Whether the event belongs to the action, pressed or released. Modifiers beyond the binding's own don't matter
    // unless `exact`; the modifier that a modifier key sets itself never does.
    static bool matches(const InputEvent& event, std::string_view action, bool exact = false);
    // How far an action is pushed: 0 within the dead zone, up to 1.
    static double strength(std::string_view action);
    static bool held(std::string_view action);
    // Four actions as one stick, with a circular dead zone.
    static Vec2 vector(std::string_view left, std::string_view right, std::string_view up, std::string_view down);
    // Pushes an action and lets it go, as the player would.
    static void press(std::string_view action, double strength = 1);
    static void release(std::string_view action);

    static bool is_down(Key physical);
    static bool is_down(MouseButton button);

    // Called by the app for every event before anyone hears it.
    static void track(const InputEvent& event);
    static void release_all(); // for a window that lost the focus: nobody tells it of releases
    static void reset(); // forgets every action, for tests
};

} // namespace kt
