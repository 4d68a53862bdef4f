#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/ref.h"
#include "engine/scene/signal.h"
#include "engine/scene/tween.h"

namespace kt {

class Tree;
class View;
struct InputEvent;
struct NodeWork;
enum class InputStage;

// Everything that lives in the running program: 3D objects, windows, managers. A parent owns its children; their
// order is the order of updates, of drawing and of the mouse.
//
// A node is never destroyed under someone's feet: whoever removes it, it is freed at the end of the frame. Weak
// references (`Ref`) to it are null from the moment of its removal.
class Node {
public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // --- The tree

    // Makes a child, appends it and hands it back. If this node is in the tree, the child's start-up has run.
    template <class T, class... Args> T& add(Args&&... args) {
        auto child = std::make_unique<T>(std::forward<Args>(args)...);
        T& made = *child;
        add_node(std::move(child));
        return made;
    }
    // `index` counts from the first child; below 0 appends.
    Node& add_node(std::unique_ptr<Node> child, int index = -1);
    // Leaves the tree and its parent at once; freed at the end of the frame.
    void remove();
    // Stays where it is and readable until the end of the frame, when it is freed.
    void free_later();
    void remove_children();
    // Takes it out of its parent, so that the caller can put it elsewhere.
    std::unique_ptr<Node> take();

    Node* parent() const { return _parent; }
    const std::vector<std::unique_ptr<Node>>& children() const { return _children; }
    int child_count() const { return static_cast<int>(_children.size()); }
    int index() const; // its place among its siblings, from 0
    void move_to(int index);
    void raise(); // becomes the last sibling: drawn above the others, first to get the mouse
    bool is_inside(const Node& ancestor) const; // also true for the node itself
    // The first node of this name below, at any depth.
    Node* find(std::string_view name) const;
    template <class T> T* as() { return dynamic_cast<T*>(this); }
    template <class T> const T* as() const { return dynamic_cast<const T*>(this); }

    std::string name;
    uint64_t id() const { return _id; } // above 0, never reused in a run, rising in order of creation
    bool in_tree() const { return _tree != nullptr; }
    bool is_leaving() const { return _leaving; } // true while it waits to be freed
    Tree* tree() const { return _tree; } // null outside the tree
    View* view() const; // the nearest view above, which may be this node
    virtual View* as_view() { return nullptr; }

    void join_group(std::string_view group);
    bool in_group(std::string_view group) const;

    // --- Time

    // Nodes whose `update` is to be called say so, as a rule in their constructor. Lower priorities come first; among
    // equals a parent comes before its children, an older sibling before a younger.
    void set_updating(bool on = true, int priority = 0);
    // The same for `fixed_update`, which comes 60 times a second and at most 8 times a frame.
    void set_fixed_updating(bool on = true);
    // Lives on while the game is paused, with everything below it.
    void set_always_running(bool on = true) { _when_paused = on ? WhenPaused::RUNS : WhenPaused::LIKE_PARENT; }
    // Stands still while the game is paused, with everything below it, although a node above it lives on.
    void set_pausing(bool on = true) { _when_paused = on ? WhenPaused::STOPS : WhenPaused::LIKE_PARENT; }
    bool is_running() const; // true in the tree, unless the pause holds it

    // Calls `update` out of turn, for benchmarks.
    void run_update(double delta) { update(delta); }

    // Calls once, or time and again, after `seconds` of game time. A pause holds it up; the node's end cancels it.
    void after(double seconds, std::function<void()> call);
    void every(double seconds, std::function<void()> call);
    // Calls at the end of this frame, after all updates and before layout.
    void call_later(std::function<void()> call);
    // Starts empty; add tracks at once. See tween.h.
    Tween tween();

    // --- Input

    // Whoever wants events that no control used, or wants them before everyone else, says at which stage.
    void listen(InputStage stage, bool on = true);

    NodeLife* share_life() const;

protected:
    // Called once, when the node first enters the tree; its children so far have started before it.
    virtual void ready() {}
    // Called every time it enters or leaves the tree.
    virtual void entered() {}
    virtual void left() {}
    virtual void update([[maybe_unused]] double delta) {}
    virtual void fixed_update([[maybe_unused]] double delta) {}
    virtual void input([[maybe_unused]] InputEvent& event, [[maybe_unused]] InputStage stage) {}
    virtual void child_order_changed() {} // called when a child was added, removed or moved

private:
    friend class Tree;
    friend class TaskPromise;
    friend struct NodeWork;

    enum class WhenPaused : uint8_t { LIKE_PARENT, RUNS, STOPS };

    void _enter(Tree* tree);
    void _leave();
    void _mark_leaving();
    void _end_work();
    void _count_updating(int change);
    NodeWork& _work();

    Node* _parent = nullptr;
    Tree* _tree = nullptr;
    std::vector<std::unique_ptr<Node>> _children;
    std::vector<std::string> _groups;
    std::unique_ptr<NodeWork> _running_work; // timers, tweens and tasks; most nodes have none
    mutable NodeLife* _life = nullptr;
    uint64_t _id;
    int _updating_below = 0; // how many nodes with an update this subtree has, itself included
    int _priority = 0;
    bool _updating = false;
    bool _fixed = false;
    bool _started = false;
    bool _leaving = false;
    WhenPaused _when_paused = WhenPaused::LIKE_PARENT;
    uint8_t _stages = 0; // one bit per input stage
};

} // namespace kt
