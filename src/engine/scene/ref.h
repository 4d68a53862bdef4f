#pragma once

#include <cstdint>
#include <type_traits>

namespace kt {

class Node;

// What is left of a node once it is gone: held by the node and by every weak reference to it.
struct NodeLife {
    Node* node;
    uint32_t holders;

    static void release(NodeLife* life); // called by each holder once; the last one deletes it
};

template <class Derived, class Base>
concept KindOf = std::is_convertible_v<Derived*, Base*>;

// A weak reference to a node: null once the node is freed or waiting to be freed. Whether it is in the tree is another
// question.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* node) : _node(node), _life(node ? node->share_life() : nullptr) {}
    Ref(T& node) : Ref(&node) {}
    Ref(const Ref& other) : _node(other._node), _life(other._life) {
        if (_life) ++_life->holders;
    }
    Ref(Ref&& other) noexcept : _node(other._node), _life(other._life) { other._life = nullptr; }
    template <KindOf<T> U> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    ~Ref() { _drop(); }
    Ref& operator=(Ref other) noexcept {
        std::swap(_node, other._node);
        std::swap(_life, other._life);
        return *this;
    }

    T* get() const { return _life && _life->node ? _node : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    operator T*() const { return get(); }
    bool operator==(const Ref& other) const { return get() == other.get(); }
    template <class U> bool operator==(U* other) const { return get() == other; }
    bool operator==(std::nullptr_t) const { return get() == nullptr; }

private:
    void _drop() {
        if (_life) NodeLife::release(_life);
        _life = nullptr;
    }

    T* _node = nullptr;
    NodeLife* _life = nullptr;
};

} // namespace kt
