#pragma once

#include <vector>

#include "engine/render/environment.h"

namespace kt {

class Camera;
class Light;
class ModelNode;
class Node;
class Particles;

// A 3D scene as the renderer sees it. Models, lights, particles and cameras join the world of their view by themselves
// when they enter the tree.
class World3D {
public:
    World3D() = default;
    World3D(const World3D&) = delete;
    World3D& operator=(const World3D&) = delete;

    // The world of the nearest view above; null outside of any.
    static World3D* of(const Node& node);

    Environment environment;
    Camera* camera() const { return _camera; }

    void add(ModelNode& node);
    void add(Light& node);
    void add(Particles& node);
    void add(Camera& camera);
    void remove(ModelNode& node);
    void remove(Light& node);
    void remove(Particles& node);
    void remove(Camera& camera);
    void look_through(Camera& camera) { _camera = &camera; }

    // Those that are in the world, in no order.
    const std::vector<ModelNode*>& models() const { return _models; }
    const std::vector<Light*>& lights() const { return _lights; }
    const std::vector<Particles*>& particles() const { return _particles; }

private:
    template <class T> void _add(std::vector<T*>& list, T& node);
    template <class T> void _remove(std::vector<T*>& list, T& node);

    std::vector<ModelNode*> _models;
    std::vector<Light*> _lights;
    std::vector<Particles*> _particles;
    std::vector<Camera*> _cameras;
    Camera* _camera = nullptr;
};

} // namespace kt
