/*
 * Builds and takes apart the ownership tree of nodes and keeps a Tree's own lists in step with it.
 * add_node and take change the parent's children and counts; if the parent is in a tree, _enter
 * and _leave walk the subtree and sign its nodes up or off. Groups, input stages and update
 * settings are stored in the node, so they can be made outside a tree and take effect on entry.
 * remove and free_later first mark the subtree as leaving, which empties weak references to it.
 */
#include "engine/scene/node.h"

#include <algorithm>
#include <cassert>

#include "engine/scene/node_count.h"
#include "engine/scene/node_work.h"
#include "engine/scene/tree.h"

namespace kt {

static uint64_t last_id = 0;

static int living = 0;

int living_nodes() { return living; }

Node::Node() : _id(++last_id) { ++living; }

Node::~Node() {
    --living;
    if (!_life) return;
    _life->node = nullptr;
    NodeLife::release(_life);
}

void NodeLife::release(NodeLife* life) {
    if (--life->holders == 0) delete life;
}

// The node itself holds one share of the block, so after the first reference `holders` is 2. A
// leaving node hands out none, so a reference made to it now is null from the start.
NodeLife* Node::share_life() const {
    if (_leaving) return nullptr;
    if (!_life) _life = new NodeLife{const_cast<Node*>(this), 1};
    ++_life->holders;
    return _life;
}

Node& Node::add_node(std::unique_ptr<Node> child, int index) {
    assert(child && !child->_parent);
    Node& node = *child;
    const auto at = index < 0 || index >= child_count() ? _children.end() : _children.begin() + index;
    _children.insert(at, std::move(child));
    node._parent = this;
    if (node._updating_below) _count_updating(node._updating_below);
    child_order_changed();
    if (_tree) node._enter(_tree);
    return node;
}

std::unique_ptr<Node> Node::take() {
    assert(_parent);
    // Runs while the parent link still stands, so left() can look upwards. The place is looked up
    // only afterwards, as left() may have moved siblings.
    if (_tree) _leave();
    Node& parent = *_parent;
    const auto at = parent._children.begin() + index();
    std::unique_ptr<Node> self = std::move(*at);
    parent._children.erase(at);
    if (_updating_below) parent._count_updating(-_updating_below);
    _parent = nullptr;
    parent.child_order_changed();
    return self;
}

void Node::remove() {
    // Kept here because take() clears _tree. Without a tree, `self` frees the node when this
    // returns.
    Tree* tree = _tree;
    _mark_leaving();
    if (!_parent) return; // its owner frees it
    std::unique_ptr<Node> self = take();
    if (tree) tree->_removed.push_back(std::move(self));
}

void Node::free_later() {
    if (!_tree) return remove();
    if (_leaving) return;
    _tree->_marked.push_back(this);
    _mark_leaving();
}

void Node::remove_children() {
    while (!_children.empty()) _children.back()->remove();
}

// Tasks may hold guards that touch their node's members, so they end while the node is still whole.
void Node::_end_work() {
    _running_work.reset();
    for (const auto& child : _children) child->_end_work();
}

void Node::_mark_leaving() {
    if (_leaving) return;
    _leaving = true;
    if (_life) _life->node = nullptr;
    for (const auto& child : _children) child->_mark_leaving();
}

int Node::index() const {
    if (!_parent) return 0;
    const auto& siblings = _parent->_children;
    // Whoever asks is most often among the last.
    for (int i = static_cast<int>(siblings.size()) - 1; i >= 0; --i)
        if (siblings[i].get() == this) return i;
    return -1;
}

void Node::move_to(int index) {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    const int from = this->index();
    const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from == to) return;
    const auto begin = siblings.begin();
    // With A B C D, moving 1 to 3 gives A C D B, and moving 3 to 1 gives A D B C: the nodes
    // between shift by one and keep their order.
    if (from < to)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    if (_tree) _tree->_listeners_stale = true;
    if (_tree && _updating_below) _tree->_order_stale = true;
    _parent->child_order_changed();
}

void Node::raise() {
    if (_parent) move_to(_parent->child_count() - 1);
}

bool Node::is_inside(const Node& ancestor) const {
    for (const Node* node = this; node; node = node->_parent)
        if (node == &ancestor) return true;
    return false;
}

Node* Node::find(std::string_view name) const {
    for (const auto& child : _children) {
        if (child->name == name) return child.get();
        if (Node* found = child->find(name)) return found;
    }
    return nullptr;
}

View* Node::view() const {
    for (const Node* node = this; node; node = node->_parent)
        if (View* view = const_cast<Node*>(node)->as_view()) return view;
    return nullptr;
}

void Node::_enter(Tree* tree) {
    _tree = tree;
    if (_updating_below) tree->_order_stale = true;
    for (const auto& group : _groups) tree->_join(*this, group);
    if (_stages) tree->_add_listener(*this);
    if (_fixed) tree->_fixed.push_back(this);
    if (_running_work && !_running_work->empty()) _work(); // puts it back on the tree's list
    // Only the topmost leaving node is listed, as it owns those below.
    if (_leaving && !(_parent && _parent->_leaving)) tree->_marked.push_back(this); // moved before it was freed
    entered();
    if (_tree) tree->node_entered.emit(*this);
    // Children added by entered() have entered already and are skipped. Callbacks may also add
    // children or take this node out again, hence the index and the test of _tree at each step.
    for (size_t i = 0; i < _children.size() && _tree; ++i)
        if (!_children[i]->_tree) _children[i]->_enter(tree);
    if (!_started && _tree) {
        _started = true;
        ready();
    }
}

// Children go first, from last to first. left() and the listeners of node_left still find _tree
// set; _forget runs after it is cleared.
void Node::_leave() {
    for (size_t i = _children.size(); i-- > 0;)
        if (i < _children.size() && _children[i]->_tree) _children[i]->_leave();
    left();
    Tree* tree = _tree;
    tree->node_left.emit(*this);
    _tree = nullptr;
    tree->_forget(*this);
}

// Adding a subtree with 3 updating nodes raises the count by 3 here and in each node above.
// move_to reads it to leave the update order alone when nothing in the moved subtree updates.
void Node::_count_updating(int change) {
    for (Node* node = this; node; node = node->_parent) node->_updating_below += change;
    if (_tree) _tree->_order_stale = true;
}

void Node::set_updating(bool on, int priority) {
    if (_updating == on && _priority == priority) return;
    _priority = priority;
    if (_updating != on) {
        _updating = on;
        _count_updating(on ? 1 : -1);
    } else if (_tree) {
        _tree->_order_stale = true;
    }
}

void Node::set_fixed_updating(bool on) {
    if (_fixed == on) return;
    _fixed = on;
    if (!_tree) return;
    if (on)
        _tree->_fixed.push_back(this);
    else
        std::erase(_tree->_fixed, this);
}

bool Node::is_running() const {
    if (!_tree) return false;
    if (!_tree->paused) return true;
    // The nearest node with a setting of its own decides. If there is none up to the root, the
    // pause holds this node.
    const Node* node = this;
    while (node && node->_when_paused == WhenPaused::LIKE_PARENT) node = node->_parent;
    return node && node->_when_paused == WhenPaused::RUNS;
}

void Node::join_group(std::string_view group) {
    if (in_group(group)) return;
    _groups.emplace_back(group);
    if (_tree) _tree->_join(*this, group);
}

bool Node::in_group(std::string_view group) const { return std::ranges::find(_groups, group) != _groups.end(); }

void Node::listen(InputStage stage, bool on) {
    const uint8_t before = _stages;
    const uint8_t bit = 1u << static_cast<int>(stage);
    _stages = on ? before | bit : before & ~bit;
    // The tree lists a node once however many stages it hears, so only the step from no stages to
    // some, or back, changes the list.
    if (!_tree || (before != 0) == (_stages != 0)) return;
    if (on)
        _tree->_add_listener(*this);
    else
        std::erase(_tree->_listeners, this);
}

NodeWork& Node::_work() {
    if (!_running_work) _running_work = std::make_unique<NodeWork>();
    // Outside a tree the work stays unlisted until _enter calls this again; the flag keeps a node
    // from being listed twice.
    if (_tree && !_running_work->listed) {
        _running_work->listed = true;
        _tree->_working.push_back(this);
    }
    return *_running_work;
}

void Node::after(double seconds, std::function<void()> call) {
    _work().timers.push_back(std::make_unique<NodeWork::Timer>(seconds, 0.0, std::move(call)));
}

void Node::every(double seconds, std::function<void()> call) {
    _work().timers.push_back(std::make_unique<NodeWork::Timer>(seconds, seconds, std::move(call)));
}

void Node::call_later(std::function<void()> call) {
    if (_tree)
        _tree->_later.emplace_back(Ref<Node>(this), std::move(call));
    else
        after(0, std::move(call));
}

Tween Node::tween() {
    auto state = std::make_shared<TweenState>();
    _work().tweens.push_back(state);
    return Tween(std::move(state));
}

} // namespace kt
