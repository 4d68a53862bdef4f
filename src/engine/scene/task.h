#pragma once

#include <coroutine>
#include <memory>

#include "engine/scene/node.h"

namespace kt {

// A long action that reads from top to bottom: a member function of a node that waits with `co_await` and keeps the
// game running meanwhile. Calling it is enough. It belongs to its node: paused with it, and gone with it without being
// resumed, so after each wait only the node itself is certain. Parameters are taken by value. Lambdas can't be tasks.
//
//     Task Door::open() {
//         co_await seconds(0.5);              // game time
//         co_await frames(2);
//         co_await heard(opened);             // a signal
//         co_await tween().value(...);
//         co_await other_task();
//     }
class Task {
public:
    using promise_type = class TaskPromise;

    Task() = default;
    bool done() const { return !_done || *_done; } // true also when its node is gone

private:
    friend class TaskPromise;
    friend struct WaitAwaiter operator co_await(const Task& task);
    explicit Task(std::shared_ptr<bool> done) : _done(std::move(done)) {}
    std::shared_ptr<bool> _done;
};

// What a suspended task waits for.
struct TaskWait {
    enum Kind { NOTHING, SECONDS, FRAMES, FLAG } kind = NOTHING;
    double seconds = 0;
    int64_t frame = 0;
    std::shared_ptr<bool> flag = nullptr;
};

class TaskPromise {
public:
    template <class Owner, class... Args> explicit TaskPromise(Owner& owner, const Args&...)
        : _owner(const_cast<Node*>(static_cast<const Node*>(&owner))) {
        _register();
    }
    TaskPromise(const TaskPromise&) = delete;
    ~TaskPromise() { *_done = true; }

    Task get_return_object() { return Task(_done); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() { *_done = true; }
    void unhandled_exception();

    Node& owner() const { return *_owner; }
    TaskWait wait;

private:
    void _register();

    Node* _owner;
    std::shared_ptr<bool> _done = std::make_shared<bool>(false);
};

struct WaitAwaiter {
    TaskWait wait;
    bool await_ready() const { return wait.kind == TaskWait::FLAG && *wait.flag; }
    void await_suspend(std::coroutine_handle<TaskPromise> task) { task.promise().wait = wait; }
    void await_resume() const {}
};

WaitAwaiter seconds(double game_seconds);
WaitAwaiter frames(int count);
WaitAwaiter operator co_await(const Task& task);
WaitAwaiter operator co_await(const Tween& tween);

// Waits for the next emission of a signal; the values it carries are not kept.
template <class... Args> struct SignalAwaiter {
    Signal<Args...>& signal;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<TaskPromise> task) {
        const auto flag = std::make_shared<bool>(false);
        task.promise().wait = {.kind = TaskWait::FLAG, .flag = flag};
        signal.connect_once(&task.promise().owner(), [flag](Args...) { *flag = true; });
    }
    void await_resume() const {}
};
template <class... Args> SignalAwaiter<Args...> heard(Signal<Args...>& signal) { return {signal}; }

} // namespace kt
