#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

enum class InputStage;

// The running tree of nodes and its frame. One frame, in this order: input, updates, then timers, tweens and tasks, the
// calls left for its end, layout, drawing, freeing.
class Tree {
public:
    Tree();
    ~Tree();

    Node& root() { return *_root; }
    // What is running now; services beside it outlive it.
    Node* scene() const { return _scene; }
    // Replaces the scene at the end of the frame. The maker is kept for `reload_scene`. The old one is gone before the
    // new one is made.
    void change_scene(std::function<std::unique_ptr<Node>()> make);
    void reload_scene();
    Node* scene_parent = nullptr; // the node that scenes are put below; the root when null

    bool paused = false;
    double time_scale = 1; // 0.05 to 20
    // How far time has come from the last fixed step to the next one, 0 to 1. What moves in fixed steps looks smooth at
    // any frame rate when its `update` shows it that far between its last two places.
    double between_steps() const;

    // A copy, so that the group may change while it is walked.
    std::vector<Node*> group(std::string_view name) const;
    Signal<Node&> node_entered;
    Signal<Node&> node_left;

    // The frame's steps, called by the app in this order. `real_delta` is unscaled.
    void update(double real_delta);
    void finish_frame(); // after drawing: a new scene takes its place, and the removed nodes are freed

    // Runs an event through every listener of a stage, until it is used.
    void send_input(InputEvent& event, InputStage stage);

private:
    friend class Node;
    friend class TaskPromise;

    void _update_nodes(double delta);
    void _fixed_updates(double delta);
    void _run_work(double delta);
    void _run_later();
    void _rebuild_order();
    void _collect(Node& node);
    void _join(Node& node, std::string_view group);
    void _quit(Node& node, std::string_view group);
    void _add_listener(Node& node);
    void _forget(Node& node);
    Node& _scene_parent();
    void _swap_scene();
    void _free_removed();

    std::unique_ptr<Node> _root;
    Node* _scene = nullptr;
    std::function<std::unique_ptr<Node>()> _make_scene;
    bool _scene_due = false;

    std::vector<Node*> _order; // nodes with an update, in the order of their calls
    bool _order_stale = true;
    std::vector<Node*> _fixed;
    double _fixed_rest = 0;
    std::vector<Node*> _working; // nodes with timers, tweens or tasks
    std::vector<std::pair<Ref<Node>, std::function<void()>>> _later;
    std::vector<Node*> _listeners; // nodes that listen to some stage, in the order of their turns
    bool _listeners_stale = false;
    struct Group {
        std::string name;
        std::vector<Node*> nodes;
    };
    std::vector<Group> _groups;
    std::vector<Node*> _marked; // nodes to be freed that still stand in their place
    std::vector<std::unique_ptr<Node>> _removed;
};

} // namespace kt
