#pragma once

#include <memory>
#include <string_view>

#include "data/vocab.h"
#include "engine/render/model_node.h"

namespace kt {

class Particles;
class Ship;

// A beam between two objects: a flash that fades, or one that pulses while a module runs. It goes when one of its ends
// leaves the scene.
class BeamFX : public ModelNode {
public:
    BeamFX();

    Ref<Node3D> src, dst;
    Vec3 dst_offset{0}; // a shot that misses ends beside its target
    double life = 0.3, max_life = 0.3; // seconds of a flash
    bool persistent = false; // until its owner removes it
    MaterialRef bmat, gmat; // the core's material and that of the glow around it
    double t = 0; // seconds since it was made

    void update(double delta) override;

private:
    struct Seen {
        double thickness = 1, strength = 1; // shares of what it is close by
    };
    Seen _seen(const Vec3& from, const Vec3& to) const;
};

// Everything short-lived that is seen in space. It draws from its own random generator and changes nothing in the
// simulation. Without a parent, or far from the camera, no effect is made.
class Effects {
public:
    static constexpr ByEnum<Layer, Color> LAYER_FX{{{0.4, 0.75, 1.0}, {1.0, 0.62, 0.25}, {1.0, 0.32, 0.22}}};

    static constexpr double FARTHEST = 30000; // from the camera
    static bool in_sight(const Node* parent, const Vec3& position);

    static MaterialRef additive(const Color& color, double energy); // lower its colour's alpha to fade it
    static MaterialRef wave(const Color& color, double energy); // draws a ring of burning dust on a square
    static MeshRef unit_sphere(int segments = 8, int rings = 4); // radius 1
    static TextureRef fx_tex(std::string_view name); // null where the assets have none: a shader draws it then

    // ---- beams (beam_fx.cpp)
    // Stretches a mesh of height 1 along y from `a` to `b`; hidden where they coincide.
    static void place_beam(Node3D& mesh, const Vec3& a, const Vec3& b);
    // Null where no beam is made.
    static BeamFX* make_beam(Node* parent, Node3D& src, Node3D& dst, const Color& color, double width);
    static BeamFX* persistent_beam(Node* parent, Node3D& src, Node3D& dst, const Color& color, double width);
    static void beam_flash(Node* parent, Node3D& src, Node3D& dst, const Vec3& offset, const Color& color, double width,
                           double life);

    // ---- flashes (effects.cpp)
    static void spark(Node* parent, const Vec3& position, const Color& color, double size);
    static void explosion(Node* parent, const Vec3& position, double size);
    // A hit on one layer. `direction` leads from the ship to where it came from.
    static void impact(Node* parent, Ship& ship, double radius, Layer layer, const Vec3& direction, bool heavy = false);

    // The streaks of the player's warp, not yet emitting.
    static std::unique_ptr<Particles> warp_tunnel();
};

} // namespace kt
