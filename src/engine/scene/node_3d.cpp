/*
 * Places nodes in space and works out their global transforms only when asked. A setter that
 * changes a value calls _changed, which marks this node and the linked ones below as stale;
 * global_transform then recomputes from the top down and clears the marks. The links between
 * nearest `Node3D`s exist only in the tree, made by entered and cut by left.
 */
#include "engine/scene/node_3d.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

namespace kt {

void Node3D::set_position(const Vec3& position) {
    if (position == _position) return;
    _position = position;
    _changed();
}

void Node3D::set_orientation(const Quat& orientation) {
    if (orientation == _orientation) return;
    _orientation = orientation;
    _changed();
}

void Node3D::set_scale(const Vec3& scale) {
    if (scale == _scale) return;
    _scale = scale;
    _changed();
}

void Node3D::look_at(const Vec3& point, const Vec3& up) {
    if (point != _position) set_orientation(look_along(point - _position, up));
}

bool Node3D::shown() const {
    for (const Node3D* node = this; node; node = node->_find_above())
        if (!node->_visible) return false;
    return true;
}

glm::dmat4 Node3D::local_transform() const {
    const glm::dmat3 turn = glm::mat3_cast(_orientation);
    // Scales first, then turns, then moves. With scale 2, no turn and position (10, 0, 0), the
    // point (1, 0, 0) lands on (12, 0, 0).
    return {{turn[0] * _scale.x, 0}, {turn[1] * _scale.y, 0}, {turn[2] * _scale.z, 0}, {_position, 1}};
}

const glm::dmat4& Node3D::global_transform() const {
    // Out of the tree nobody tells a node that one above it moved.
    if (!_stale && _linked) return _global;
    const Node3D* above = _find_above();
    _global = above ? above->global_transform() * local_transform() : local_transform();
    _stale = false;
    return _global;
}

Vec3 Node3D::to_global(const Vec3& local) const { return Vec3(global_transform() * glm::dvec4(local, 1)); }

void Node3D::mark(std::string_view mark, Node3D& part) { _marks.push_back({std::string(mark), part}); }

std::vector<Node3D*> Node3D::marked(std::string_view mark) const {
    std::vector<Node3D*> found;
    for (const Mark& each : _marks)
        if (each.name == mark && each.part) found.push_back(each.part.get());
    return found;
}

void Node3D::entered() {
    // Must come before _linked is set, since _find_above then returns the stored link instead of
    // climbing.
    _above = const_cast<Node3D*>(_find_above());
    _linked = true;
    if (_above) _above->_below.push_back(this);
    _stale = false; // so that what is below hears of it
    _changed();
}

void Node3D::left() {
    if (_above) std::erase(_above->_below, this);
    _above = nullptr;
    _linked = false;
}

const Node3D* Node3D::_find_above() const {
    if (_linked) return _above;
    for (const Node* node = parent(); node; node = node->parent())
        if (const auto* above = node->as<Node3D>()) return above;
    return nullptr;
}

void Node3D::_changed() {
    // A stale node has only stale ones linked below it, because global_transform freshens those
    // above before it clears a mark. So the walk can stop here, and moved() isn't repeated.
    if (_stale) return;
    _stale = true;
    moved();
    for (Node3D* node : _below) node->_changed();
}

} // namespace kt
