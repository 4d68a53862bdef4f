/*
 * Threads take work from one queue, first come first served. It is held from the start, so early
 * work waits until `hold(false)`. One mutex guards queue, count and flags; workers and `hold` wait
 * on the same condition, hence `notify_all`.
 */
#include "engine/base/background.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace kt {

namespace {

class Workers {
public:
    Workers() {
        // One core is left to the game and one to the driver.
        const int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 2, 1, 6);
        // 8 hardware threads give 6 workers, 4 give 2; an unknown number, reported as 0, gives 1.
        for (int i = 0; i < count; ++i) _threads.emplace_back([this] { _run(); });
    }
    ~Workers() {
        {
            const std::lock_guard lock(_mutex);
            _over = true;
        }
        _changed.notify_all();
        for (std::thread& thread : _threads) thread.join();
    }

    void add(std::function<void()> work) {
        {
            const std::lock_guard lock(_mutex);
            _waiting.push_back(std::move(work));
        }
        _changed.notify_all();
    }

    // Holding returns once no work is running. Called from within a piece of work, it would wait
    // for itself for ever.
    void hold(bool on) {
        std::unique_lock lock(_mutex);
        _held = on;
        _changed.notify_all();
        if (on) _changed.wait(lock, [this] { return _working == 0; });
    }

private:
    void _run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _changed.wait(lock, [this] { return _over || (!_held && !_waiting.empty()); });
            // What still waits in the queue is dropped.
            if (_over) return;
            ++_working;
            {
                // Its block ends before the count falls, so whatever the work captured is gone,
                // too, when `hold` returns.
                const auto work = std::move(_waiting.front());
                _waiting.pop_front();
                lock.unlock();
                work();
            }
            lock.lock();
            if (--_working == 0) _changed.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _waiting;
    std::vector<std::thread> _threads;
    int _working = 0;
    bool _held = true, _over = false;
};

Workers& workers() {
    static Workers made;
    return made;
}

} // namespace

void in_background(std::function<void()> work) { workers().add(std::move(work)); }
void hold_background(bool on) { workers().hold(on); }

} // namespace kt
