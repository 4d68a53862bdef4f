#pragma once

#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/render/world_node.h"

namespace kt {

// A cloud of small meshes that fly apart. Nothing pulls them down. Set the fields, then add it to the tree.
class Particles : public WorldNode<Particles> {
public:
    Particles(MeshRef mesh, MaterialRef material, int count, double lifetime);

    MeshRef mesh;
    MaterialRef material; // tinted by the particle's colour
    int count; // how many are alive at once; a burst has no more
    double lifetime; // how many seconds each particle lives
    bool one_shot = false; // a single burst, else they follow each other for ever
    double explosiveness = 0; // 1 starts all at once, 0 spreads them over the lifetime
    bool emitting = true; // when off, those in the air finish their flight
    bool in_own_frame = false; // they travel with the emitter, else they stay behind
    double emission_radius = 0; // the radius of the ball that they start in
    Vec3 direction{0, 0, -1}; // where they fly, in the emitter's frame
    double spread = 180; // how many degrees they stray from `direction`
    double speed_min = 1, speed_max = 1;
    double damping_min = 0, damping_max = 0; // speed lost a second
    double scale_min = 1, scale_max = 1;
    Color colors[3]; // the colours at birth, half-way and at the end
    bool aligned = false; // their long axis (y) lies along their motion

    struct Particle {
        Vec3 position, velocity;
        double damping, scale, age;
    };
    const std::vector<Particle>& alive() const { return _particles; }
    Color color_at(double share_of_life) const;
    Bounds reach() const; // the box around all of them, in the frame that they fly in

    void advance(double delta); // called every frame while in the tree

protected:
    void update(double delta) override { advance(delta); }

private:
    void _emit();

    std::vector<Particle> _particles;
    double _time = 0;
    int _emitted = 0;
};

} // namespace kt
