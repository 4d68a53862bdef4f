/*
 * Builds the models of raid bosses, their helpers and the portal from simple shapes and from
 * existing ship, station and moon models. Each builder returns a fresh root node that the caller
 * owns, with shared meshes scaled by `r` and painted in the colour asked for. Finished models of
 * unknown size go through `fitted` first. Parts meant to turn are marked as `RING` on the root,
 * where whoever moves them can find them. The bastion's guns are made anew for each seed, and the
 * conduit has a fixed size.
 */
#include "game/raids/raid_models.h"

#include "data/data.h"
#include "engine/base/random.h"
#include "engine/render/light.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

// Parts that don't move by themselves are one mesh, made once for a radius of 1.
namespace kt {

static const SurfaceShader HALO("halo.glsl", Blend::ADD), PORTAL("portal.glsl", Blend::ADD);
static constexpr Vec3 UPRIGHT{90, 0, 0}; // of a ring that lies flat

using M = MeshGen;

static const MaterialRef DARK = lit_material({0.05, 0.05, 0.06}, 0, 0.9),
                         METAL = lit_material({0.42, 0.44, 0.48}, 0.8, 0.35);

// The rotation that turns a part's height outwards.
static Vec3 outward(const Vec3& way) { return {90 - degrees(std::asin(way.y)), degrees(std::atan2(way.x, way.z)), 0}; }

// Without paint the mesh has to bring its own materials, as those from a `PartKit` do.
static ModelNode& add(Node& root, const MeshRef& mesh, double size, MaterialRef paint = nullptr,
                      const Vec3& at = Vec3(0), const Vec3& turn = Vec3(0)) {
    return M::part(root, mesh, at, turn, std::move(paint), Vec3(size));
}

static Light& add_light(Node& root, const Color& color, double energy, double range) {
    return root.add<Light>(Light::Kind::POINT, color, energy, range);
}

static void add_halo(Node& root, double r, const Color& color, double energy) {
    auto& ball = root.add<ModelNode>(Mesh::sphere(1, 32, 16), shader_material(HALO, color));
    ball.material->energy = energy;
    // The ball encloses the model and would otherwise throw its shadow on it.
    ball.casts_shadow = false;
    ball.set_scale(r);
}

RaidModels::Model RaidModels::fitted(Model model, double r) {
    auto root = std::make_unique<Node3D>();
    // Callers look for marks on the root they get, so the rings are marked again there. This has
    // to happen before the model is moved away below.
    for (Node3D* ring : model->marked(ModelMeta::RING)) root->mark(ModelMeta::RING, *ring);
    Node3D& inner = static_cast<Node3D&>(root->add_node(std::move(model)));
    const Bounds bounds = model_bounds(*root);
    const Vec3 size = bounds.empty() ? Vec3(0) : bounds.size();
    // The longest side becomes 2.2 times `r`: at a radius of 40, a model 22 long is scaled by 88 /
    // 22 = 4. An empty or tiny one keeps its scale, which avoids a division by zero.
    const double largest = std::max({size.x, size.y, size.z}), factor = largest > 0.01 ? 2.2 * r / largest : 1;
    // Puts the middle of the bounds at the origin. With the middle at 3 and a factor of 4, the
    // model moves by -12, just where scaling would have carried it to 12.
    inner.set_position((inner.position() - bounds.center()) * factor);
    inner.set_scale(inner.scale() * factor);
    return root;
}

RaidModels::Model RaidModels::hull(HullRef hull, double r, const Color& color) {
    Model ship = M::ship_model(hull);
    // Has to come before `fitted`, whose new root takes over only the ring marks.
    for (Node3D* engine : ship->marked(ModelMeta::ENGINES)) override_materials(*engine, M::glow(color, 3));
    Model root = fitted(std::move(ship), r);
    add_halo(*root, 1.5 * r, color, 0.25);
    add_light(*root, color, 1.2, 6 * r).set_position({0, 1.1 * r, -0.3 * r}); // where it falls on the deck
    return root;
}

// Eight spikes around the waist, leaning up and down in turn.
static void around_waist(const std::function<void(const Vec3& way)>& build) {
    for (int i = 0; i < 8; ++i) {
        const double angle = TAU * i / 8;
        // Before normalising, 0.15 up or down for 1 outwards is a lean of about 8.5 degrees.
        build(normalized(Vec3(std::cos(angle), i % 2 ? -0.15 : 0.15, std::sin(angle))));
    }
}

RaidModels::Model RaidModels::station(double r, const Color& color) {
    // Made at the first call and shared by all stations after it, so nothing in it may depend on
    // `r` or `color`. The tinted lamps are a separate mesh for that reason.
    static const MeshRef spikes = [] {
        PartKit kit;
        around_waist([&](const Vec3& way) {
            kit.add(M::cyl(0.03, 0.1, 0.7, 8), way * 0.95, DARK, outward(way));
            kit.add(M::box(0.05, 0.5, 0.05), way * 0.37, DARK, outward(way));
        });
        kit.around(8, 22.5, [&] { // a crown, and its reflection below
            kit.add(M::cyl(0.01, 0.09, 1.1, 4), {0.36, 0.62, 0}, DARK, {0, 0, -7});
            kit.add(M::cyl(0.09, 0.01, 0.7, 4), {0.36, -0.42, 0}, DARK, {0, 0, 7});
        });
        return kit.finish(0.4);
    }();
    static const MeshRef lamps = [] {
        std::vector<MeshPart> parts;
        // A spike is 0.7 long around 0.95 and so ends at 1.3, where its lamp sits.
        around_waist([&](const Vec3& way) { parts.push_back({.mesh = M::sphere(0.05, 20), .position = way * 1.3}); });
        return Mesh::merged(std::move(parts));
    }();
    static const MeshRef clamps = [] { // they hold the ring together
        PartKit kit;
        kit.around(24, [&] { kit.add(M::box(0.12, 0.05, 0.09), {1.4, 0, 0}, DARK); });
        kit.around(8, [&] { kit.add(M::box(0.16, 0.08, 0.2), {1.4, 0, 0}, DARK); });
        return kit.finish(0.3);
    }();
    auto root = std::make_unique<Node3D>();
    root->add_node(fitted(M::station_model(), r));
    add(*root, spikes, r);
    add(*root, lamps, r, M::glow(color, 3));
    // The golden torus hangs below the clamps, so both turn as one when the marked ring is moved.
    // It gets its size from them as well: its own scale only flattens it and must not contain `r`
    // again. The clamps sit at 1.4, midway between its edges of 1.35 and 1.45.
    ModelNode& ring = add(*root, clamps, r, nullptr, Vec3(0), {12, 0, 0});
    const MaterialRef gold = M::glow(color.lerp({1, 0.8, 0.4}, 0.4), 1.6);
    M::part(ring, Mesh::torus(1.35, 1.45, 96, 8), Vec3(0), Vec3(0), gold, {1, 0.3, 1});
    root->mark(ModelMeta::RING, ring);
    add_light(*root, color, 2, 8 * r).set_position({0, 1.8 * r, 0});
    return root;
}

RaidModels::Model RaidModels::orb(double r, const Color& color, double energy) {
    static const MeshRef husk = [] { // ribs around what grows inside
        PartKit kit;
        const auto skin = lit_material(Color(0.12, 0.15, 0.07), 0.2, 0.5);
        // Six hoops 30 degrees apart are enough, since each runs down both sides: the seventh, at
        // 180, would lie on the first.
        for (int i = 0; i < 6; ++i) kit.add(Mesh::torus(0.95, 1.06, 48, 8), Vec3(0), skin, {90, 30.0 * i, 0});
        // The lower cap is turned over, so that both point outwards with their narrow end.
        for (const double side : {-1.0, 1.0})
            kit.add(M::cyl(0.1, 0.45, 0.3, 12), {0, side * 1.05, 0}, skin, {side < 0 ? 180.0 : 0.0, 0, 0});
        return kit.finish(0.5);
    }();
    auto root = std::make_unique<Node3D>();
    const MaterialRef core = M::stone(color);
    core->emission = energy;
    add(*root, M::sphere(0.98, 32), r, core);
    add(*root, husk, r);
    add_halo(*root, 1.8 * r, color, 0.3 * energy);
    return root;
}

RaidModels::Model RaidModels::pylon(double r, const Color& color) {
    static const MeshRef column = [] {
        PartKit kit;
        kit.add(M::cyl(0.25, 0.6, 3, 12), Vec3(0), METAL);
        return kit.finish(1.5);
    }();
    auto root = std::make_unique<Node3D>();
    const MaterialRef light = M::glow(color, 3);
    // The column is 3 high around the origin and ends at 1.5. The ball of 0.55 around 1.7
    // therefore reaches down over its tip and leaves no gap.
    const Vec3 top(0, 1.7 * r, 0);
    add(*root, column, r);
    add(*root, M::sphere(0.55, 24), r, light, top);
    root->mark(ModelMeta::RING, add(*root, Mesh::torus(0.8, 0.95, 48, 8), r, light, top, UPRIGHT));
    return root;
}

RaidModels::Model RaidModels::bastion(double r, uint32_t seed, const Color& base) {
    static constexpr int TURRETS = 14;
    PartKit guns;
    std::vector<MeshPart> lamps;
    // The seed settles both the turrets' places and the moon below them, so the same seed gives
    // the same bastion again.
    Random random(seed);
    for (int i = 0; i < TURRETS; ++i) {
        const Vec3 way = random.direction(), turn = outward(way);
        guns.add(M::cyl(0.05, 0.08, 0.08, 8), way * 1.0, METAL, turn);
        guns.add(M::box(0.08, 0.06, 0.08), way * 1.06, DARK, turn);
        guns.add(M::box(0.03, 0.22, 0.03), way * 1.05, DARK, turn);
        // The barrel is 0.22 long around 1.05 and ends at 1.16, so the lamp sits on its muzzle.
        lamps.push_back({.mesh = M::sphere(0.025), .position = way * 1.17});
    }
    Model root = M::moon_model(r, seed, base);
    add(*root, guns.finish(0.2), r);
    add(*root, Mesh::merged(std::move(lamps)), r, M::glow({1, 0.25, 0.15}, 4));
    add_halo(*root, 1.2 * r, base, 0.2); // they are told apart by colour, also from their night side
    return root;
}

RaidModels::Model RaidModels::drone(double r, const Color& color) {
    Model root = fitted(M::drone_model(GameData::DRONES.find("npc_raider_drone"), ShipFaction::PIRATE), r);
    add_halo(*root, 1.3 * r, color, 0.4);
    return root;
}

// Sizes here are final, not for a radius of 1. The shining disc has the radius of the torus's
// inner edge, 52, and fills the opening. Frame and disc take the same turn, which keeps them in
// one plane; change it for both or neither.
RaidModels::Model RaidModels::conduit() {
    static const MeshRef frame = [] {
        PartKit kit;
        // The glow can be part of the shared mesh because its colour is fixed, unlike in the
        // models that are tinted by a parameter.
        kit.add(Mesh::torus(52, 60, 96, 12), Vec3(0), M::glow({0.4, 0.8, 1.0}, 3));
        kit.around(12, [&] {
            kit.add(M::box(13, 11, 8), {57, 0, 0}, METAL);
            kit.add(M::box(16, 5, 4), {60, 0, 0}, DARK);
        });
        return kit.finish(12);
    }();
    auto root = std::make_unique<Node3D>();
    M::part(*root, frame, Vec3(0), UPRIGHT, nullptr);
    M::part(*root, M::cyl(52, 52, 0.5, 64), Vec3(0), UPRIGHT, shader_material(PORTAL, {0.3, 0.6, 1.0}));
    add_halo(*root, 30, {0.3, 0.6, 1.0}, 0.6);
    return root;
}

} // namespace kt
