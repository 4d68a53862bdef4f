#pragma once

#include <functional>
#include <memory>

#include "engine/base/math.h"

namespace kt {

struct TweenState;

// A change over time, bound to the node that made it. Each track waits for the one before; `beside()` lets the next one
// start together with it. Copies are handles to the same tween. `co_await` waits for its end, however it comes.
//
//     node.tween().value(1, 0, 0.45, [this](double a) { set_alpha(a); }, Ease::OUT_CUBIC).then([this] { remove(); });
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<TweenState> state) : _state(std::move(state)) {}

    Tween& value(double from, double to, double seconds, std::function<void(double)> set, Ease ease = Ease::LINEAR);
    Tween& wait(double seconds);
    Tween& then(std::function<void()> call); // a track without length
    Tween& beside();

    void stop(); // leaves everything as it is now; who waits for it goes on

private:
    friend struct WaitAwaiter operator co_await(const Tween& tween);
    std::shared_ptr<TweenState> _state;
};

} // namespace kt
