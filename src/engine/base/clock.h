#pragma once

#include <cstdint>
#include <string>

namespace kt {

// Every clock of the game. They follow the machine until someone steps them: a test, or an offscreen run, in which a
// frame is always the same length for all of them.
class Clock {
public:
    static double game_seconds(); // scaled, and standing still while the game is paused
    static int64_t ticks_msec(); // real time since the start of the run
    static int64_t ticks_usec();
    static constexpr int64_t LONG_AGO = -1000; // milliseconds before the program started
    static double unix_time(); // with its fraction
    static int64_t frame(); // number of the current frame
    // When the last frame began, by `ticks_msec`. What the player does now may be that old: it waited for the frame's end.
    static int64_t last_frame_msec();
    struct LocalTime {
        int year, month, day, hour, minute, second;
    };
    static LocalTime local_time(double unix_time);

    // From now on the clocks move only by `advance`, from this date on.
    static void take_over(double unix_time);
    static void advance(double seconds);
    static void release(); // they follow the machine again

private:
    friend class App;
    friend class Tree;
    static void begin_frame();
    static void next_frame(double game_delta);
};

} // namespace kt
