/*
 * Ties a light to its 3D world: added once its node has entered, removed before it leaves, or on
 * destruction while `_world` is set.
 */
#include "engine/render/light.h"

#include "engine/render/world_3d.h"

namespace kt {

Light::Light(Kind kind, const Color& color, double energy, double range)
    : kind(kind), color(color), energy(energy), range(range) {}

Light::~Light() {
    if (_world) _world->remove(*this);
}

void Light::entered() {
    Node3D::entered();
    if (World3D* world = World3D::of(*this)) world->add(*this);
}

void Light::left() {
    if (_world) _world->remove(*this);
    Node3D::left();
}

} // namespace kt
