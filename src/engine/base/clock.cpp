/*
 * Serves time from one shared `state`, either from the machine's clocks or, between `take_over`
 * and `release`, from a fixed start plus what `advance` has added. Game seconds and the frame
 * number move by `next_frame` alone, in both cases.
 */
#include "engine/base/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <utility>

namespace kt {

namespace {

int64_t machine_usec() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return duration_cast<microseconds>(steady_clock::now() - start).count();
}

struct State {
    double game_seconds = 0;
    int64_t frame = 0;
    int64_t frame_began = 0, last_frame_began = 0; // milliseconds
    int64_t ticks_offset = 0; // keeps the ticks rising when the clocks are handed back
    bool taken_over = false;
    int64_t ticks_at_take_over = 0;
    double date_at_take_over = 0;
    double advanced = 0;
};

State state;

// Starts the machine's clock before main, so that the ticks count from there.
[[maybe_unused]] const int64_t started = machine_usec();

} // namespace

double Clock::game_seconds() { return state.game_seconds; }
int64_t Clock::frame() { return state.frame; }
int64_t Clock::last_frame_msec() { return state.last_frame_began; }
int64_t Clock::ticks_msec() { return ticks_usec() / 1000; }

int64_t Clock::ticks_usec() {
    // The sum is rounded, not each step: 60 steps of 1/60 s make 1,000,000, where rounded ones
    // would make 1,000,020.
    if (state.taken_over) return state.ticks_at_take_over + std::llround(state.advanced * 1e6);
    return machine_usec() + state.ticks_offset;
}

double Clock::unix_time() {
    if (state.taken_over) return state.date_at_take_over + state.advanced;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

Clock::LocalTime Clock::local_time(double unix_time) {
    // Rounds down before 1970 as well: -0.5 belongs to second -1, where a bare cast would give 0.
    const auto seconds = static_cast<std::time_t>(std::floor(unix_time));
    std::tm parts{};
    localtime_r(&seconds, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec};
}

void Clock::take_over(double unix_time) {
    // On a full second, so that what blinks or counts milliseconds does so alike in every run.
    constexpr int64_t SECOND = 1'000'000;
    // 2.3 s becomes 3 s, and so does 2 s sharp. Read before `advanced` is cleared, as the clocks
    // may be taken over already.
    state.ticks_at_take_over = (ticks_usec() / SECOND + 1) * SECOND;
    state.date_at_take_over = unix_time;
    state.advanced = 0;
    state.taken_over = true;
}

void Clock::advance(double seconds) { state.advanced += seconds; }

void Clock::release() {
    if (!state.taken_over) return;
    // Must come while `taken_over` still holds: with the ticks at 5 s and the machine at 2 s, the
    // offset is 3 s and the ticks go on from 5.
    state.ticks_offset = ticks_usec() - machine_usec();
    state.taken_over = false;
}

// With frames begun at 100 and 116 ms, the second call leaves 100 as the last one.
void Clock::begin_frame() { state.last_frame_began = std::exchange(state.frame_began, ticks_msec()); }

void Clock::next_frame(double game_delta) {
    state.game_seconds += game_delta;
    ++state.frame;
}

} // namespace kt
