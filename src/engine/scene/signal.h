#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/ref.h"

namespace kt {

// An event that others listen to. Listeners are called in the order in which they connected; each belongs to a node
// and goes with it. A listener may free the emitter, disconnect anyone, or emit again.
template <class... Args> class Signal {
public:
    using Listener = std::function<void(Args...)>;

    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    template <class Owner> void connect(Owner* owner, Listener listener) {
        _slots.push_back(std::make_unique<Slot>(Ref<const Node>(owner), std::move(listener), false));
    }
    // Hears the next emission only.
    template <class Owner> void connect_once(Owner* owner, Listener listener) {
        _slots.push_back(std::make_unique<Slot>(Ref<const Node>(owner), std::move(listener), true));
    }
    void disconnect(const Node* owner) {
        for (auto& slot : _slots)
            if (slot->owner == owner) slot->owner = nullptr;
        _tidy();
    }
    int listeners() const {
        int count = 0;
        for (const auto& slot : _slots) count += slot->owner ? 1 : 0;
        return count;
    }

    void emit(Args... args) {
        if (_slots.empty()) return;
        ++_emitting;
        const size_t count = _slots.size(); // who connects meanwhile hears the next emission
        for (size_t i = 0; i < count; ++i) {
            Slot& slot = *_slots[i];
            if (!slot.owner) continue;
            if (slot.once) slot.owner = nullptr;
            slot.call(args...);
        }
        --_emitting;
        _tidy();
    }
    void operator()(Args... args) { emit(args...); }

private:
    struct Slot {
        Ref<const Node> owner;
        Listener call;
        bool once;
    };

    void _tidy() {
        if (_emitting == 0) std::erase_if(_slots, [](const auto& slot) { return !slot->owner; });
    }

    std::vector<std::unique_ptr<Slot>> _slots;
    int _emitting = 0;
};

} // namespace kt
