#pragma once

#include <coroutine>
#include <functional>
#include <vector>

#include "engine/scene/task.h"
#include "engine/scene/tween.h"

namespace kt {

struct TweenState {
    struct Track {
        double seconds = 0;
        std::function<void(double)> set; // called with the eased share of the track's time
        std::function<void()> call; // called at the track's end
        Ease ease = Ease::LINEAR;
        bool beside_last = false;
        double spent = 0;
        bool over = false;
    };
    std::vector<Track> tracks;
    size_t current = 0; // the first track that isn't over
    bool next_beside = false;
    std::shared_ptr<bool> done = std::make_shared<bool>(false);

    // False when it has ended.
    bool advance(double delta);
};

// What a node has under way: timers, tweens and tasks.
struct NodeWork {
    struct Timer {
        double left;
        double period; // 0 for a single call
        std::function<void()> call;
    };
    std::vector<std::unique_ptr<Timer>> timers;
    std::vector<std::shared_ptr<TweenState>> tweens;
    std::vector<std::coroutine_handle<TaskPromise>> tasks;
    bool listed = false; // in the tree's list of working nodes

    ~NodeWork();
    bool empty() const { return timers.empty() && tweens.empty() && tasks.empty(); }
    void run(Node& node, double delta, int64_t frame);
};

} // namespace kt
