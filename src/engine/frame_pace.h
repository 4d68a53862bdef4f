#pragma once

#include <algorithm>
#include <cstdint>

namespace kt {

// Keeps frames to the rate of a display that doesn't make the game wait by itself, as in virtual machines.
class FramePace {
public:
    // Microseconds to wait after a frame that ended at `now`. The rate is in whole frames a second: a display of 59.94
    // calls itself 59.
    int64_t wait(int64_t now, int rate) {
        const int64_t frame = 1'000'000 / (rate + 1);
        _due = std::max(_due + frame, now);
        return std::max<int64_t>(_due - now - QUEUE * frame, 0);
    }

private:
    static constexpr int QUEUE = 3; // frames that a driver takes at once before it makes the game wait

    int64_t _due = 0; // when the display has shown all frames so far
};

} // namespace kt
