/*
 * Turns raw input into named actions that the game can ask about at any time. track() takes each
 * event, notes the keys and buttons that are down, and records for each action which of its
 * bindings are pushed and how far; strength(), held() and vector() work from that record.
 * matches() judges a single event by the bindings alone and leaves the record untouched. The state
 * is static and shared by the whole program, with no locking.
 */
#include "engine/scene/actions.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

namespace kt {

struct Action {
    double dead_zone = 0.5;
    std::vector<ActionEvent> events;
    // Kept apart from the player's pushes, so that release() doesn't end a key that is still held.
    double pressed_by_program = 0;
    // How far each of its events is pushed now, by device.
    std::map<std::pair<int, size_t>, double> pushed;
};

// Made at first use, so static initialisers elsewhere may add actions. std::less<> lets a
// string_view be looked up without building a string, and a map's entries stay in place while
// others are added.
static std::map<std::string, Action, std::less<>>& all() {
    static std::map<std::string, Action, std::less<>> actions;
    return actions;
}

static Action* find(std::string_view name) {
    const auto at = all().find(name);
    return at == all().end() ? nullptr : &at->second;
}

static std::set<Key>& keys_down() {
    static std::set<Key> keys;
    return keys;
}

static uint32_t buttons_down = 0;

void Actions::add(std::string_view action, double dead_zone) {
    if (!find(action)) all().emplace(action, Action{.dead_zone = dead_zone});
}

bool Actions::has(std::string_view action) { return find(action) != nullptr; }

const std::vector<ActionEvent>& Actions::events(std::string_view action) {
    static const std::vector<ActionEvent> NONE;
    const Action* found = find(action);
    return found ? found->events : NONE;
}

void Actions::set_events(std::string_view action, std::vector<ActionEvent> events) {
    Action* found = find(action);
    if (!found) return;
    found->events = std::move(events);
    // The record refers to bindings by index, and the old indexes would now mean other events. A
    // key still held counts again from its next press event.
    found->pushed.clear();
}

void Actions::add_event(std::string_view action, const ActionEvent& event) {
    if (Action* found = find(action)) found->events.push_back(event);
}

// Unless exact, only missing modifiers refuse: a binding of Ctrl+S accepts Ctrl+Shift+S. A binding
// can't ask for Meta, so with exact a held Meta refuses it.
static bool same_modifiers(const InputEvent& event, const ActionEvent& bound, bool exact) {
    // A modifier key sets its own flag: that one says nothing.
    const auto fits = [&](bool now, bool wanted, Key own) {
        if (event.kind == InputKind::KEY && bound.key == own) return true;
        return exact ? now == wanted : now || !wanted;
    };
    return fits(event.shift, bound.shift, Key::SHIFT) && fits(event.ctrl, bound.ctrl, Key::CTRL) &&
           fits(event.alt, bound.alt, Key::ALT) && fits(event.meta, false, Key::META);
}

static bool event_matches(const InputEvent& event, const ActionEvent& bound, bool exact) {
    if (event.kind != bound.kind) return false;
    switch (event.kind) {
    case InputKind::KEY: // a key that is neither known here nor there is no match
        return event.physical == bound.key && bound.key != Key::NONE && same_modifiers(event, bound, exact);
    case InputKind::MOUSE_BUTTON: return event.button == bound.button && same_modifiers(event, bound, exact);
    case InputKind::PAD_BUTTON: return event.pad_button == bound.pad_button;
    // Equal signs give a product above 0: -0.3 fits a binding of -1 but not one of 1, and a
    // centred axis fits neither.
    case InputKind::PAD_AXIS: return event.axis == bound.axis && event.value * bound.value > 0;
    default: return false;
    }
}

bool Actions::matches(const InputEvent& event, std::string_view action, bool exact) {
    if (event.kind == InputKind::ACTION) return event.text == action;
    const Action* found = find(action);
    return found && std::ranges::any_of(found->events, [&](const auto& e) { return event_matches(event, e, exact); });
}

// The strongest source counts, not the sum, so two keys for one action push no further than one.
// The dead zone is not yet applied.
static double push_of(const Action& action) {
    double most = action.pressed_by_program;
    for (const auto& [source, strength] : action.pushed) most = std::max(most, strength);
    return most;
}

// Stretches what lies past the dead zone to 0..1, so that there is no jump at its edge: 0.6 with a
// dead zone of 0.2 gives 0.4 / 0.8 = 0.5.
static double beyond(double push, double dead_zone) {
    return push <= dead_zone ? 0 : std::min(1.0, (push - dead_zone) / (1 - dead_zone));
}

double Actions::strength(std::string_view action) {
    const Action* found = find(action);
    if (!found) return 0;
    const double push = push_of(*found);
    // A full push skips the dead zone, so a key works even where that is 1.
    return push >= 1 ? 1 : beyond(push, found->dead_zone);
}

bool Actions::held(std::string_view action) { return strength(action) > 0; }

Vec2 Actions::vector(std::string_view left, std::string_view right, std::string_view up, std::string_view down) {
    const auto push = [](std::string_view action) {
        const Action* found = find(action);
        return found ? push_of(*found) : 0;
    };
    // Takes raw pushes, since the dead zone applies to the stick's length: 0.4 right and 0.3 down
    // are 0.5 long and give nothing at a dead zone of 0.5. Two keys at once are 1.41 long and get
    // cut to 1. The dead zone of `left` counts for all four.
    const Vec2 stick{push(right) - push(left), push(down) - push(up)};
    const Action* first = find(left);
    const double far = length(stick);
    return normalized(stick) * beyond(far, first ? first->dead_zone : 0.5);
}

void Actions::press(std::string_view action, double strength) {
    if (Action* found = find(action)) found->pressed_by_program = strength;
}

void Actions::release(std::string_view action) { press(action, 0); }

bool Actions::is_down(Key physical) { return keys_down().contains(physical); }

bool Actions::is_down(MouseButton button) { return buttons_down & 1u << static_cast<int>(button); }

void Actions::track(const InputEvent& event) {
    if (event.kind == InputKind::KEY) {
        if (event.pressed)
            keys_down().insert(event.physical);
        else
            keys_down().erase(event.physical);
    }
    if (event.kind == InputKind::MOUSE_BUTTON) {
        const uint32_t bit = 1u << static_cast<int>(event.button);
        buttons_down = event.pressed ? buttons_down | bit : buttons_down & ~bit;
    }
    for (auto& [name, action] : all()) {
        for (size_t i = 0; i < action.events.size(); ++i) {
            const ActionEvent& bound = action.events[i];
            if (event.kind != bound.kind) continue;
            // With the device in the key, letting go on one pad doesn't end the same push on
            // another.
            const std::pair source{event.device, i};
            if (event.kind == InputKind::PAD_AXIS) {
                if (event.axis != bound.axis) continue;
                // Positive when the axis is pushed the binding's way: -0.7 gives 0.7 for a binding
                // of -1. For the opposite binding it is negative and ends any push left there,
                // even if the axis never reported 0.
                const double push = event.value * (bound.value < 0 ? -1 : 1);
                if (push > 0)
                    action.pushed[source] = push;
                else
                    action.pushed.erase(source);
            } else if (event.pressed) {
                if (event_matches(event, bound, false)) action.pushed[source] = 1;
            } else {
                // Modifiers may have been let go before: the key alone ends it.
                const bool same = event.kind == InputKind::KEY            ? event.physical == bound.key
                                  : event.kind == InputKind::MOUSE_BUTTON ? event.button == bound.button
                                                                          : event.pad_button == bound.pad_button;
                if (same) action.pushed.erase(source);
            }
        }
    }
}

// Bindings stay. Clearing the program's own pushes too means that a press() has to be made again.
void Actions::release_all() {
    keys_down().clear();
    buttons_down = 0;
    for (auto& [name, action] : all()) {
        action.pushed.clear();
        action.pressed_by_program = 0;
    }
}

void Actions::reset() {
    all().clear();
    keys_down().clear();
    buttons_down = 0;
}

} // namespace kt
