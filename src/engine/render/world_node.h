#pragma once

#include "engine/render/world_3d.h"
#include "engine/scene/node_3d.h"

namespace kt {

// A node that the world of its view knows while it is in the tree. `T` is the class that derives from it.
template <class T> class WorldNode : public Node3D {
protected:
    void entered() override {
        Node3D::entered();
        if (World3D* world = World3D::of(*this)) world->add(static_cast<T&>(*this));
    }
    void left() override {
        if (_world) _world->remove(static_cast<T&>(*this));
        Node3D::left();
    }

    World3D* _world = nullptr;

private:
    friend class World3D;
    int _place = -1; // its place in the world's list
};

} // namespace kt
