/*
 * Runs the frame of a node tree. `update` moves the clock, then runs node updates, fixed steps,
 * running work and the calls left for later; `finish_frame` then swaps the scene and frees what
 * was removed. The lists hold plain pointers, which `_forget` takes out again. Update order and
 * listeners are marked stale on a change and sorted at their next use. Callbacks may change the
 * tree, so loops walk copies or check a node again before calling it.
 */
#include "engine/scene/tree.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/input.h"
#include "engine/scene/node_work.h"

namespace kt {

static constexpr double FIXED_STEP = 1.0 / 60;
static constexpr int MOST_FIXED_STEPS = 8;
static constexpr int MOST_LATER_ROUNDS = 100; // calls that leave further calls for the same frame

Tree::Tree() : _root(std::make_unique<Node>()) {
    _root->name = "root";
    _root->_enter(this);
}

Tree::~Tree() {
    // The nodes are taken down here and not left to the member destructors: `_root` is declared
    // first and so dies last, after the lists that `_forget` touches.
    _later.clear();
    _root->remove_children();
    _free_removed();
    _root->_leave();
}

void Tree::change_scene(std::function<std::unique_ptr<Node>()> make) {
    _make_scene = std::move(make);
    _scene_due = true;
}

void Tree::reload_scene() { _scene_due = _make_scene != nullptr; }

void Tree::_swap_scene() {
    if (!_scene_due) return;
    // Cleared before making, so that a request from the new scene's maker stays due for the next
    // frame.
    _scene_due = false;
    if (_scene) _scene->remove();
    _free_removed(); // its end must be over before the next one begins: both may claim the same class-wide place
    const auto make = _make_scene; // a scene may ask for the next one while it is made
    std::unique_ptr<Node> made = make();
    _scene = made.get();
    _scene_parent().add_node(std::move(made));
}

Node& Tree::_scene_parent() { return scene_parent ? *scene_parent : *_root; }

std::vector<Node*> Tree::group(std::string_view name) const {
    for (const Group& group : _groups)
        if (group.name == name) return group.nodes;
    return {};
}

void Tree::_join(Node& node, std::string_view name) {
    for (Group& group : _groups)
        if (group.name == name) return group.nodes.push_back(&node);
    _groups.push_back({std::string(name), {&node}});
}

void Tree::_quit(Node& node, std::string_view name) {
    for (Group& group : _groups)
        if (group.name == name) std::erase(group.nodes, &node);
}

void Tree::_add_listener(Node& node) {
    _listeners.push_back(&node);
    _listeners_stale = true;
}

// The node's own fields tell which lists hold it. `_order` is only marked stale: `_update_nodes`
// may be walking it by index, and erasing an entry would make it skip a node.
void Tree::_forget(Node& node) {
    if (node._updating_below) _order_stale = true;
    for (const auto& group : node._groups) _quit(node, group);
    if (node._stages) std::erase(_listeners, &node);
    if (node._fixed) std::erase(_fixed, &node);
    if (node._leaving) std::erase(_marked, &node);
    if (_scene == &node) _scene = nullptr;
    if (node._running_work && node._running_work->listed) {
        node._running_work->listed = false;
        std::erase(_working, &node);
    }
}

void Tree::update(double real_delta) {
    const double delta = real_delta * time_scale;
    // The clock stands still in a pause, yet the steps below get the full delta for nodes that
    // still run: 0.016 at a time scale of 0.5 gives them 0.008.
    Clock::next_frame(paused ? 0 : delta);
    _update_nodes(delta);
    _fixed_updates(delta);
    _run_work(delta);
    _run_later();
}

void Tree::finish_frame() {
    _swap_scene();
    _free_removed();
}

void Tree::_update_nodes(double delta) {
    if (_order_stale) _rebuild_order();
    // Removed nodes live until the end of the frame, so the list may hold some; nodes that enter meanwhile are in the
    // next frame's list.
    for (size_t i = 0; i < _order.size(); ++i) {
        Node& node = *_order[i];
        if (node._updating && !node._leaving && node._tree && (!paused || node.is_running())) node.update(delta);
    }
}

void Tree::_rebuild_order() {
    _order_stale = false;
    _order.clear();
    _collect(*_root);
    // Lower priorities go first and equal ones keep tree order: A 0, B 0, C -1 become C, A, B.
    const auto before = [](const Node* a, const Node* b) { return a->_priority < b->_priority; };
    if (!std::ranges::is_sorted(_order, before)) std::ranges::stable_sort(_order, before);
}

void Tree::_collect(Node& node) {
    if (node._updating) _order.push_back(&node);
    // `_updating_below` counts the node itself too. With 3 on an updating node, 2 are left to
    // find; once a child accounts for both, the remaining siblings aren't visited.
    int below = node._updating_below - (node._updating ? 1 : 0);
    for (auto child = node._children.begin(); below > 0 && child != node._children.end(); ++child) {
        if ((*child)->_updating_below == 0) continue;
        below -= (*child)->_updating_below;
        _collect(**child);
    }
}

double Tree::between_steps() const { return std::min(1.0, _fixed_rest / FIXED_STEP); }

void Tree::_fixed_updates(double delta) {
    if (_fixed.empty()) return;
    // A delta of 0.04 gives two steps and leaves about 0.0067 for the next frame.
    _fixed_rest += delta;
    for (int step = 0; _fixed_rest >= FIXED_STEP; ++step) {
        if (step == MOST_FIXED_STEPS) {
            _fixed_rest = 0; // a long frame isn't made up for
            break;
        }
        _fixed_rest -= FIXED_STEP;
        // Copied for each step, since `fixed_update` may add or remove nodes; a newcomer takes
        // part from the next step.
        const auto nodes = _fixed;
        for (Node* node : nodes)
            if (node->is_running() && !node->_leaving) node->fixed_update(FIXED_STEP);
    }
}

void Tree::_run_work(double delta) {
    const auto working = _working;
    for (Node* node : working) {
        if (!node->is_running() || node->_leaving) continue;
        NodeWork& work = *node->_running_work;
        work.run(*node, delta, Clock::frame());
        // Checked after the run, which may have added work or led `_forget` to unlist the node
        // already.
        if (work.empty() && work.listed) {
            work.listed = false;
            std::erase(_working, node);
        }
    }
}

void Tree::_run_later() {
    for (int round = 0; !_later.empty() && round < MOST_LATER_ROUNDS; ++round) {
        // Calls left by these calls gather in the emptied list and run in the next round; after
        // the last round they wait for the next frame.
        const auto calls = std::exchange(_later, {});
        for (const auto& [node, call] : calls)
            if (node) call();
    }
}

void Tree::_free_removed() {
    for (int round = 0; !(_marked.empty() && _removed.empty()) && round < MOST_LATER_ROUNDS; ++round) {
        for (Node* node : std::exchange(_marked, {}))
            if (node->_parent) _removed.push_back(node->take());
        const auto removed = std::exchange(_removed, {}); // a destructor may remove more
        // The work of all nodes in this round ends before the first of them is destroyed, at the
        // end of the loop body.
        for (const auto& node : removed) node->_end_work();
    }
}

// A node's depth-first place, children before parents and later siblings first.
static bool heard_before(const Node* a, const Node* b) {
    const auto depth = [](const Node* node) {
        int depth = 0;
        for (; node; node = node->parent()) ++depth;
        return depth;
    };
    // The deeper node is lifted to the other's depth, then both climb until they share a parent. A
    // node compared with itself gives false, as sorting requires.
    int depth_a = depth(a), depth_b = depth(b);
    const Node *up_a = a, *up_b = b;
    for (; depth_a > depth_b; --depth_a) up_a = up_a->parent();
    for (; depth_b > depth_a; --depth_b) up_b = up_b->parent();
    if (up_a == up_b) return up_a != a; // one is above the other: the lower one first
    while (up_a->parent() != up_b->parent()) up_a = up_a->parent(), up_b = up_b->parent();
    return up_a->index() > up_b->index();
}

void Tree::send_input(InputEvent& event, InputStage stage) {
    if (std::exchange(_listeners_stale, false)) std::ranges::sort(_listeners, heard_before);
    const uint8_t bit = 1u << static_cast<int>(stage);
    std::vector<Node*> heard; // a copy: who hears it may change the list
    for (Node* node : _listeners)
        if (node->_stages & bit) heard.push_back(node);
    for (Node* node : heard) {
        if (event.used) return;
        if ((node->_stages & bit) && !node->_leaving && node->is_running()) node->input(event, stage);
    }
}

} // namespace kt
