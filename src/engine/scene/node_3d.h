#pragma once

#include <glm/mat4x4.hpp>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

// A node with a place in space. Right-handed, +y up; its nose points along -z. Everything is relative to the nearest
// `Node3D` above.
class Node3D : public Node {
public:
    const Vec3& position() const { return _position; }
    const Quat& orientation() const { return _orientation; }
    const Vec3& scale() const { return _scale; }
    void set_position(const Vec3& position);
    void set_orientation(const Quat& orientation);
    void set_rotation_deg(const Vec3& degrees) { set_orientation(kt::rotation_deg(degrees)); }
    void set_scale(const Vec3& scale);
    void set_scale(double scale) { set_scale(Vec3(scale)); }
    // Turns the nose towards a point, both in the parent's frame; a point at its own position changes nothing.
    void look_at(const Vec3& point, const Vec3& up = UP);

    Vec3 forward() const { return _orientation * FORWARD; }
    Vec3 right() const { return _orientation * Vec3{1, 0, 0}; }

    bool visible() const { return _visible; }
    void set_visible(bool visible) { _visible = visible; }
    bool shown() const; // true when it and every `Node3D` above are visible

    glm::dmat4 local_transform() const;
    // Cached until this node or one above it moves.
    const glm::dmat4& global_transform() const;
    Vec3 global_position() const { return Vec3(global_transform()[3]); }
    Vec3 to_global(const Vec3& local) const;

    // Names for parts of a model that other code needs to find: its wheels, its door. Several may share a name.
    void mark(std::string_view mark, Node3D& part);
    std::vector<Node3D*> marked(std::string_view mark) const; // in order of marking, without those that are gone

protected:
    // The transform of this node or of one above it changed. Called once until somebody asks for it again.
    virtual void moved() {}
    // Whoever overrides these calls them too.
    void entered() override;
    void left() override;

private:
    struct Mark {
        std::string name;
        Ref<Node3D> part;
    };

    const Node3D* _find_above() const;
    void _changed();

    Vec3 _position{0};
    Quat _orientation{1, 0, 0, 0};
    Vec3 _scale{1};
    Node3D* _above = nullptr; // the nearest `Node3D` above while in the tree
    std::vector<Node3D*> _below; // the nodes whose `_above` is this one
    std::vector<Mark> _marks;
    mutable glm::dmat4 _global{1};
    mutable bool _stale = true; // `_global` is out of date, here and in all nodes below
    bool _visible = true;
    bool _linked = false; // true while `_above` is kept up to date
};

} // namespace kt
