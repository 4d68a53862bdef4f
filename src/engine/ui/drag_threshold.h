#pragma once

#include "engine/base/clock.h"
#include "engine/scene/input.h"

namespace kt {

inline constexpr int64_t DOUBLE_CLICK_MS = 400; // at most, between two presses that belong together

// How far apart they may be, in canvas units. A finger never meets a point twice.
inline double double_click_reach(bool by_finger) { return by_finger ? 40 : 5; }

// Whether a press that arrives now may belong to one at `press_ms`. After a slow frame it was made earlier than it seems.
inline bool is_quick_after(int64_t press_ms) { return Clock::last_frame_msec() - press_ms <= DOUBLE_CLICK_MS; }

// So far the pointer may move, in canvas units, before a click becomes a drag. A finger rolls while it rests.
inline double drag_threshold(const InputEvent& event, double of_mouse = 5) { return event.by_finger ? 10 : of_mouse; }

// For what acts as soon as it is pressed. A finger may have come to scroll, so it counts when it is lifted where it was.
inline bool is_click(const InputEvent& event, MouseButton which) {
    if (!event.by_finger || which != MouseButton::LEFT) return event.is_press(which);
    return event.is_release(which) && length(event.relative) <= drag_threshold(event);
}

} // namespace kt
