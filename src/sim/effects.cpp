/*
 * Builds the short-lived sights of a fight from camera-facing sprites, particle bursts, shader
 * bubbles and a light, and hangs them under a node of the scene. `spark`, `explosion` and `impact`
 * ask `in_sight` first, so a null parent or a far place costs nothing but the check. They then add
 * nodes, start tweens on them and leave a callback behind that removes them, so callers keep no
 * handle. `impact` draws shield hits as a bubble on the ship and other hits as sparks beside it,
 * with `spark` for the flash. Textures are shared through the cache in `fx_tex`.
 */
#include "sim/effects.h"

#include <map>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "engine/render/world_3d.h"
#include "sim/ship.h"

namespace kt {

namespace {

const SurfaceShader FIREBALL("fireball.glsl", Blend::MIX, Faces::BOTH), FLARE("flare.glsl", Blend::ADD, Faces::BOTH);
const SurfaceShader RING("shock_ring.glsl", Blend::ADD, Faces::BOTH), SHIELD("shield.glsl", Blend::ADD);
const SurfaceShader WARP("warp.glsl", Blend::ADD, Faces::BOTH);

// Without a camera everything is seen from where it is.
Vec3 eye_of(const Node& node, const Vec3& position) {
    // A camera that is missing makes the eye and the position equal. `in_sight` then measures a
    // distance of 0 and lets every effect with a parent through.
    const World3D* world = World3D::of(node);
    return world && world->camera() ? world->camera()->global_position() : position;
}

// A picture that always faces the camera: one from the assets, or else the shader's.
struct Sprite {
    // Must stay ahead of `look`: members are initialised in the order of their declaration, and
    // `look` is read from this node. The parent owns the node, so a Sprite is a mere handle that
    // may go out of scope while its tweens run.
    ModelNode& node;
    Material& look;

    Sprite(Node& parent, const Vec3& position, std::string_view picture, const SurfaceShader& shader,
           const Color& color, double energy, double size)
        : node(parent.add<ModelNode>(Mesh::quad(), _look(picture, shader))), look(*node.material) {
        look.color = color;
        look.energy = energy;
        look.parameters.set("seed", visual_dice().range(0, 100));
        node.set_position(position);
        node.set_scale(size);
        node.casts_shadow = false;
    }
    // Captures the node itself and not `this`, as the Sprite is gone before the tween takes its
    // first step. The node has to outlive the tween.
    auto grow() const {
        return [&node = node](double size) { node.set_scale(size); };
    }
    // Holds the material by its reference-counted handle. It overwrites the alpha, so the alpha
    // passed to the constructor only counts until the first step.
    auto fade() const {
        return [look = node.material](double alpha) { look->color.a = static_cast<float>(alpha); };
    }
    auto burn() const {
        return [look = node.material](double burnt) { look->parameters.set("burnt", burnt); };
    }

private:
    static MaterialRef _look(std::string_view picture, const SurfaceShader& shader) {
        // A painted picture takes the blend mode of the shader it replaces, so glows still add up
        // and smoke still covers. Colour and energy are placeholders here, which the constructor
        // sets.
        if (TextureRef painted = Effects::fx_tex(picture))
            return sprite_material({}, 1, std::move(painted), shader.blend);
        MaterialRef look = shader_material(shader);
        look->faces_camera = true;
        return look;
    }
};

// The parent owns the result. Callers set speed, spread and colours through the reference right
// after this, and must see to its removal themselves.
Particles& burst(Node& parent, const Vec3& position, MeshRef mesh, const Color& color, int count, double lifetime) {
    auto particles = std::make_unique<Particles>(std::move(mesh), Effects::additive(color, 4), count, lifetime);
    particles->one_shot = true;
    particles->explosiveness = 1;
    particles->aligned = true;
    particles->set_position(position);
    return static_cast<Particles&>(parent.add_node(std::move(particles)));
}

// Streaks that fly past the ship, inside of a tube of light that comes and goes with them.
class WarpTunnel : public Particles {
public:
    // The cylinder is 2 high, so the scale makes it 4800 long, and the turn lays it along z. Its
    // offset of 300 cancels the -300 that `warp_tunnel` gives the emitter, which centres the tube
    // on the ship.
    WarpTunnel()
        : Particles(Mesh::box(0.08, 14, 0.08), Effects::additive({0.6, 0.8, 1.0}, 1.3), 200, 0.5),
          _tube(add<ModelNode>(Mesh::cylinder(1, 1, 2, 48), shader_material(WARP, {0.45, 0.7, 1.0}))) {
        _tube.set_rotation_deg({90, 0, 0});
        _tube.set_scale({260, 2400, 260});
        _tube.set_position({0, 0, 300});
        _tube.casts_shadow = false;
    }

protected:
    void update(double delta) override {
        Particles::update(delta);
        // Follows `emitting` at 1.5 a second, so the tube needs two thirds of a second to appear
        // or to vanish.
        _strength = move_toward(_strength, emitting ? 1 : 0, 1.5 * delta);
        _tube.material->parameters.set("fade", _strength);
    }

private:
    ModelNode& _tube;
    double _strength = 0;
};

} // namespace

MaterialRef Effects::additive(const Color& color, double energy) { return additive_material(color, energy); }

MaterialRef Effects::wave(const Color& color, double energy) {
    MaterialRef look = shader_material(RING, color);
    look->energy = energy;
    look->parameters.set("seed", visual_dice().range(0, 100));
    return look;
}

MeshRef Effects::unit_sphere(int segments, int rings) { return Mesh::sphere(1, segments, rings); }

TextureRef Effects::fx_tex(std::string_view name) {
    // The transparent comparison lets `find` take a string_view without building a string for each
    // lookup.
    static std::map<std::string, TextureRef, std::less<>> known;
    const auto found = known.find(name);
    if (found != known.end()) return found->second;
    // A failed load is stored as well, so a missing picture is looked for on the disk once and not
    // with each effect.
    return known[std::string(name)] = Texture::load(asset_file(strf("assets/textures/fx/fx_%s.png", name)));
}

bool Effects::in_sight(const Node* parent, const Vec3& position) {
    return parent && distance(eye_of(*parent, position), position) < FARTHEST;
}

void Effects::spark(Node* parent, const Vec3& position, const Color& color, double size) {
    if (!in_sight(parent, position)) return;
    const Sprite flare(*parent, position, "flare", FLARE, color.lerp({1, 1, 1}, 0.3), 3.5, 0.6 * size);
    // For a size of 2 the flare grows from 1.2 to 4 while it fades beside that. The callback
    // captures the node, since `flare` ends with this call.
    flare.node.tween()
        .value(0.6 * size, 2 * size, 0.25, flare.grow())
        .beside()
        .value(1, 0, 0.3, flare.fade())
        .then([&node = flare.node] { node.remove(); });
}

void Effects::explosion(Node* parent, const Vec3& position, double size) {
    if (!in_sight(parent, position)) return;
    auto& root = parent->add<Node3D>();
    root.set_position(position);
    // One removal takes all the parts along. It has to outlast the slowest of them, the smoke,
    // which grows for 3.2 seconds.
    root.after(3.6, [&root] { root.remove(); });

    // The smoke stands behind the fire, whatever its size.
    const Vec3 behind = 0.2 * size * normalized(position - eye_of(root, position));
    // Starts with an alpha of 0; the fade below brings it in over 0.4 seconds, so the fire is seen
    // before its smoke.
    const Sprite smoke(root, behind, "smoke_0", FIREBALL, {0.3, 0.27, 0.26, 0}, 3, 0.6 * size);
    smoke.node.tween().value(0.75, 1, 2, smoke.burn());
    smoke.node.tween().value(0.6 * size, 2.2 * size, 3.2, smoke.grow(), Ease::OUT_CUBIC);
    smoke.node.tween().value(0, 0.7, 0.4, smoke.fade()).value(0.7, 0, 2.6, smoke.fade());

    // The second ball starts 0.12 seconds later, grows to 1.45 times the size instead of 1, and
    // takes 1.3 seconds instead of 0.9.
    for (int i = 0; i < 2; ++i) {
        const Sprite fire(root, Vec3(0), i ? "fireball_1" : "fireball_0", FIREBALL, {0.3, 0.27, 0.26}, 1, 0.25 * size);
        fire.node.tween().wait(0.12 * i).value(0.25 * size, (1 + 0.45 * i) * size, 0.9 + 0.4 * i, fire.grow(),
                                               Ease::OUT_EXPO);
        fire.node.tween().wait(0.2 + 0.12 * i).value(1, 0, 1.0 + 0.4 * i, fire.fade());
        fire.node.tween().value(0, 1, 1.2 + 0.4 * i, fire.burn());
    }

    // Flash and ring use the opposite offset to the smoke, which puts them between the fire and
    // the camera.
    const Sprite flash(root, -behind, "flare", FLARE, {1, 0.9, 0.75}, 4, 1.2 * size);
    flash.node.tween().value(1.2 * size, 3 * size, 0.2, flash.grow()).beside().value(1, 0, 0.35, flash.fade());
    const Sprite ring(root, -behind, "ring", RING, {1, 0.7, 0.4}, 1.6, 0.3 * size);
    ring.node.tween()
        .value(0.3 * size, 2.6 * size, 0.8, ring.grow(), Ease::OUT_QUAD)
        .beside()
        .value(1, 0, 0.8, ring.fade());

    // Lengths, speeds and damping all grow with `size`, so a large explosion throws its debris in
    // the same pattern as a small one.
    Particles& debris =
        burst(root, Vec3(0), Mesh::box(0.012 * size, 0.16 * size, 0.012 * size), {1, 0.65, 0.3}, 40, 1.6);
    debris.explosiveness = 0.95;
    debris.emission_radius = 0.15 * size;
    debris.speed_min = 1.2 * size, debris.speed_max = 2.4 * size;
    debris.damping_min = 0.5 * size, debris.damping_max = size;
    debris.scale_min = 0.5, debris.scale_max = 1.2;
    debris.colors[0] = {1, 1, 1}, debris.colors[1] = {1, 0.6, 0.25, 0.9}, debris.colors[2] = {0.6, 0.15, 0.05, 0};

    auto& light = root.add<Light>(Light::Kind::POINT, Color(1, 0.6, 0.3), 8, 10 * size);
    light.tween().value(8, 0, 1, [&light](double energy) { light.energy = energy; });
}

void Effects::impact(Node* parent, Ship& ship, double radius, Layer layer, const Vec3& direction, bool heavy) {
    // A direction of length 1 puts the hit at 0.85 of the radius, a little inside the ship's
    // bounds.
    const Vec3 center = ship.global_position(), hit = center + direction * (0.85 * radius);
    if (!in_sight(parent, hit)) return;
    const Color color = LAYER_FX[layer];
    if (layer == Layer::SHIELD) {
        // A child of the ship, so the bubble moves along with it, while sparks and smoke stay
        // where the hit was.
        auto& shield = ship.add<ModelNode>(unit_sphere(32, 16), shader_material(SHIELD, color));
        shield.casts_shadow = false;
        shield.set_scale(1.35 * radius);
        shield.material->energy = heavy ? 1.4 : 1;
        ShaderParameters& look = shield.material->parameters;
        look.set("hit_direction", direction);
        shield.tween().value(0, 1, 0.5, [&look](double t) { look.set("t", t); }).then([&shield] { shield.remove(); });
        return;
    }
    const bool deep = layer == Layer::HULL;
    Particles& sparks =
        burst(*parent, hit, Mesh::box(0.06, 0.9, 0.06), {1, 0.8, 0.5}, deep ? 20 : 14, deep ? 0.7 : 0.45);
    // With a radius of 20 the scale is 5, so the speeds of 8 to 18 below become 40 to 90 units a
    // second.
    sparks.set_scale(0.25 * radius);
    sparks.direction = direction;
    sparks.spread = 55;
    // In units of the emitter, which is a quarter of the ship.
    sparks.speed_min = 8, sparks.speed_max = 18;
    sparks.damping_min = 12, sparks.damping_max = 20;
    sparks.scale_min = 0.6, sparks.scale_max = 1.3;
    sparks.colors[0] = {1, 1, 0.9}, sparks.colors[1] = color;
    sparks.colors[2] = {color.r * 0.5, color.g * 0.3, color.b * 0.2, 0};
    // Longer than the 0.7 seconds that the sparks of a hull hit live.
    sparks.after(1, [&sparks] { sparks.remove(); });
    spark(parent, hit, color, (deep ? 0.55 : 0.35) * radius);
    if (!deep) return;

    const Sprite smoke(*parent, hit, "smoke_0", FIREBALL, {0.25, 0.22, 0.2, 0}, 3, 0.3 * radius);
    smoke.look.parameters.set("burnt", 0.8);
    smoke.node.tween().value(0.3 * radius, 1.1 * radius, 1.4, smoke.grow()).then([&node = smoke.node] {
        node.remove();
    });
    smoke.node.tween().value(0, 0.55, 0.15, smoke.fade()).wait(0.2).value(0.55, 0, 1.2, smoke.fade());
}

// The streaks start 300 ahead and fly aft. At 900 to 1400 units a second they cover 450 to 700 in
// their half second, enough to pass the ship.
std::unique_ptr<Particles> Effects::warp_tunnel() {
    auto tunnel = std::make_unique<WarpTunnel>();
    tunnel->emitting = false;
    tunnel->in_own_frame = true;
    tunnel->aligned = true;
    tunnel->emission_radius = 90;
    tunnel->direction = -FORWARD;
    tunnel->spread = 2;
    tunnel->speed_min = 900, tunnel->speed_max = 1400;
    tunnel->set_position({0, 0, -300});
    return tunnel;
}

} // namespace kt
