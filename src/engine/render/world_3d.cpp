/*
 * Keeps lists of the cameras, models, lights and particles in a world, as plain pointers that it
 * doesn't own. Each thing knows its world, and all but cameras also their place in the list, which
 * makes removal quick.
 */
#include "engine/render/world_3d.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/particles.h"
#include "engine/ui/view.h"

namespace kt {

World3D* World3D::of(const Node& node) {
    View* view = node.view();
    return view ? &view->world() : nullptr;
}

void World3D::add(Camera& camera) {
    camera._world = this;
    _cameras.push_back(&camera);
    // The first camera is the one in use until it is removed; then the one added last takes over.
    if (!_camera) _camera = &camera;
}

void World3D::remove(Camera& camera) {
    camera._world = nullptr;
    std::erase(_cameras, &camera);
    if (_camera == &camera) _camera = _cameras.empty() ? nullptr : _cameras.back();
}

template <class T> void World3D::_add(std::vector<T*>& list, T& node) {
    node._world = this;
    node._place = static_cast<int>(list.size());
    list.push_back(&node);
}

template <class T> void World3D::_remove(std::vector<T*>& list, T& node) {
    // The last entry fills the gap, so order isn't kept: removing B from A, B, C, D leaves A, D,
    // C. The node must be in this very list, as its place is not checked.
    list[node._place] = list.back();
    list[node._place]->_place = node._place;
    list.pop_back();
    node._world = nullptr;
}

void World3D::add(ModelNode& node) { _add(_models, node); }
void World3D::add(Light& node) { _add(_lights, node); }
void World3D::add(Particles& node) { _add(_particles, node); }
void World3D::remove(ModelNode& node) { _remove(_models, node); }
void World3D::remove(Light& node) { _remove(_lights, node); }
void World3D::remove(Particles& node) { _remove(_particles, node); }

} // namespace kt
