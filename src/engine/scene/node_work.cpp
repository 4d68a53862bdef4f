/*
 * Advances the timers, tweens and tasks of one node by one step, in that order. A tween's state
 * holds its tracks and a shared `done` flag; a task that awaits the tween waits for that flag, so
 * if both belong to one node it goes on in the same run in which the tween ends. A task's wait is
 * a small record in its promise, which is_over tests before the task is resumed.
 */
#include "engine/scene/node_work.h"

#include <algorithm>
#include <exception>

#include "engine/base/clock.h"

namespace kt {

// --- Tweens

bool TweenState::advance(double delta) {
    while (!*done) {
        if (current >= tracks.size()) {
            *done = true;
            break;
        }
        // The tracks that run now: the current one and those that start beside it.
        size_t end = current + 1;
        while (end < tracks.size() && tracks[end].beside_last) ++end;
        // Time left over goes to the next tracks. With tracks of 0.3 and 0.5 seconds, a step of
        // 0.4 ends the first and gives the second 0.1.
        double rest = delta; // the part of this step that the longest of them leaves
        bool all_over = true;
        for (size_t i = current; i < end && !*done; ++i) {
            if (tracks[i].over) continue;
            Track& track = tracks[i];
            track.spent += delta;
            const double spent = track.spent;
            const double seconds = track.seconds;
            const bool over = spent >= seconds;
            // Callbacks may add tracks, so nothing of the track is used after them.
            const auto set = track.set;
            const auto call = over ? track.call : nullptr;
            track.over = over;
            // The share is exactly 1 at the end, however far the step overshot, and a track of 0
            // seconds is never divided by.
            if (set) set(ease(track.ease, over ? 1 : spent / seconds));
            if (call) call();
            if (over)
                rest = std::min(rest, spent - seconds);
            else
                all_over = false;
        }
        if (!all_over) return true;
        current = end;
        delta = rest;
    }
    return false;
}

static TweenState::Track& add_track(TweenState& state) {
    auto& track = state.tracks.emplace_back();
    // beside() counts for one track only, so the flag is used up here.
    track.beside_last = state.next_beside;
    state.next_beside = false;
    return track;
}

Tween& Tween::value(double from, double to, double seconds, std::function<void(double)> set, Ease ease) {
    auto& track = add_track(*_state);
    track.seconds = seconds;
    track.ease = ease;
    track.set = [from, to, set = std::move(set)](double t) { set(lerp(from, to, t)); };
    return *this;
}

Tween& Tween::wait(double seconds) {
    add_track(*_state).seconds = seconds;
    return *this;
}

Tween& Tween::then(std::function<void()> call) {
    // Its length stays 0, so the track ends in the same step that reaches it.
    add_track(*_state).call = std::move(call);
    return *this;
}

Tween& Tween::beside() {
    _state->next_beside = true;
    return *this;
}

void Tween::stop() {
    if (_state) *_state->done = true;
}

// --- Tasks

void TaskPromise::_register() {
    // From here on the node's work owns the coroutine: run destroys it when it is done, or else
    // ~NodeWork does.
    _owner->_work().tasks.push_back(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

void TaskPromise::unhandled_exception() { std::terminate(); }

WaitAwaiter seconds(double game_seconds) { return {{.kind = TaskWait::SECONDS, .seconds = game_seconds}}; }
// Stored as the frame to wait for: at frame 100, a count of 3 waits until 103.
WaitAwaiter frames(int count) { return {{.kind = TaskWait::FRAMES, .frame = Clock::frame() + count}}; }

static WaitAwaiter wait_for(std::shared_ptr<bool> flag) {
    // Without a flag there is nothing to wait for, so the wait gets one that is already true.
    if (!flag) flag = std::make_shared<bool>(true);
    return {{.kind = TaskWait::FLAG, .flag = std::move(flag)}};
}
WaitAwaiter operator co_await(const Task& task) { return wait_for(task._done); }
WaitAwaiter operator co_await(const Tween& tween) { return wait_for(tween._state ? tween._state->done : nullptr); }

// --- One node's work

NodeWork::~NodeWork() {
    // Tasks of other nodes may be waiting for these tweens and would otherwise wait forever.
    for (const auto& tween : tweens) *tween->done = true;
    for (const auto task : tasks) task.destroy();
}

static bool is_over(TaskWait& wait, double delta, int64_t frame) {
    switch (wait.kind) {
    case TaskWait::NOTHING: return true;
    // Counts down in place, so it must be tested once per step.
    case TaskWait::SECONDS: return (wait.seconds -= delta) <= 0;
    case TaskWait::FRAMES: return frame >= wait.frame;
    case TaskWait::FLAG: return *wait.flag;
    }
    return true;
}

// Whatever is called may add work, remove the node or end the program's scene: the lists are walked by index, only what
// was there at the start, and nothing more runs once the node is leaving.
void NodeWork::run(Node& node, double delta, int64_t frame) {
    for (size_t i = 0, count = timers.size(); i < count && !node.is_leaving(); ++i) {
        Timer& timer = *timers[i];
        if ((timer.left -= delta) > 0) continue;
        if (timer.period > 0) {
            // The overshoot shortens the next wait: with a period of 1, 0.3 too late leaves 0.7.
            // When more than a period late, it calls once per run and drops the rest.
            timer.left = std::max(0.0, timer.left + timer.period);
            timer.call();
        } else {
            // The empty `call` marks the timer for removal below, and the local keeps the function
            // alive while it runs.
            const auto call = std::move(timer.call);
            timer.call = nullptr;
            call();
        }
    }
    std::erase_if(timers, [](const auto& timer) { return !timer->call; });

    for (size_t i = 0, count = tweens.size(); i < count && !node.is_leaving(); ++i) {
        // A copy, since a callback may add tweens and so move the list's storage.
        const auto tween = tweens[i];
        tween->advance(delta);
    }
    std::erase_if(tweens, [](const auto& tween) { return *tween->done; });

    for (size_t i = 0, count = tasks.size(); i < count && !node.is_leaving(); ++i) {
        const auto task = tasks[i];
        if (!task.done() && is_over(task.promise().wait, delta, frame)) task.resume();
    }
    // Finished tasks of a leaving node stay listed for ~NodeWork to destroy.
    if (node.is_leaving()) return;
    std::erase_if(tasks, [](auto task) {
        if (!task.done()) return false;
        task.destroy();
        return true;
    });
}

} // namespace kt
