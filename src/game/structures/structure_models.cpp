/*
 * Makes the models of the player's structures: a tower with a ring around it, and for a citadel
 * also four armed arms and a larger scale. A model file for the type comes first; the shapes here
 * are used when none loads. The meshes are built once and shared, while each call returns a node
 * tree of its own. The ring is a separate node under the body, marked so that Structures::spawn
 * can set it turning.
 */
#include "game/structures.h"

#include <cmath>

#include "engine/base/text.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

// Towers of dark bronze with a slow ring: nobody takes them for a trader's station.
namespace kt {

using M = MeshGen;

static const MaterialRef HULL = lit_material({0.42, 0.4, 0.36}, 0.85, 0.35),
                         DARK = lit_material({0.16, 0.16, 0.17}, 0.6, 0.5);
static const MaterialRef GOLD = glow_material({1.0, 0.75, 0.3}, 4), TEAL = glow_material({0.3, 1.0, 0.85}, 3),
                         WARM = glow_material({1.0, 0.82, 0.55}, 1.7), EMBER = glow_material({1.0, 0.35, 0.25}, 4);
static constexpr double PLATES = 40;

// The pieces are stacked by their centres: the middle one is 60 high and ends at 30, where the
// upper one, 22 high and centred at 41, begins with the same width of 14.
static void add_tower(PartKit& kit) {
    kit.add(tower(14, 18, 60), {0, 0, 0}, HULL);
    kit.add(tower(4, 14, 22), {0, 41, 0}, DARK);
    kit.add(tower(14, 4, 22), {0, -41, 0}, DARK);
    kit.add(M::cyl(1, 1, 40, 5), {0, 70, 0}, HULL);
    kit.add(M::sphere(2.5), {0, 91, 0}, GOLD);
    kit.add(tower(18.5, 18.5, 3), {0, 10, 0}, TEAL);
    kit.add(M::box(16, 10, 3), {0, -8, 16.5}, TEAL);

    // Lit windows, and collars between the decks.
    const MeshRef wall = windows(11, 22, 0.3, [](double u, double v) {
        const double edge =
            lerp(18, 14, v); // the length of a side, which is also its distance from the middle of the tower
        // In a hexagon the middle of a side is cos(30°) times the corner distance from the centre:
        // 18 gives 15.59 at the foot. The extra 0.1 keeps the windows just in front of the wall.
        return Vec3((u - 0.5) * edge * 0.85, (v - 0.5) * 56, edge * std::cos(PI / 6) + 0.1);
    });
    kit.around(6, [&] { kit.add(wall, {0, 0, 0}, WARM); });
    // The tower narrows by 4 over its height of 60, which is 1/15 per unit. The same slope keeps
    // the upper edge of each collar 1.3 outside the wall.
    for (const double y : {-29.0, -17.0, 22.0, 29.0}) kit.add(tower(17.3 - y / 15, 17.6 - y / 15, 2), {0, y, 0}, DARK);
    kit.add(M::box(21, 2, 7), {0, -2, 18}, DARK); // the dock's roof and sill
    kit.add(M::box(21, 2, 11), {0, -14, 19}, DARK);
    for (const double y : {58.0, 66.0, 74.0}) kit.add(M::box(9 - (y - 58) / 4, 0.6, 0.6), {0, y, 0}, HULL);
}

static void add_battery(PartKit& kit) {
    // Turned by 45 degrees, the arms leave the dock on the +z side free.
    kit.around(4, 45, [&] {
        kit.add(M::box(35, 6, 8), {30, -20, 0}, DARK);
        kit.add(tower(4, 7, 40), {48, -10, 0}, HULL);
        kit.add(tower(5.5, 5.5, 2), {48, 4, 0}, DARK);
        kit.add(M::sphere(4), {48, 12, 0}, EMBER);
        for (const double side : {-1.0, 1.0}) {
            kit.add(M::box(30, 0.6, 0.6), {29, -16.8, side * 3}, GOLD);
            kit.add(M::cyl(0.7, 1, 16, 8), {56, 12, side * 2.2}, DARK, {0, 0, -90}); // the guns
        }
    });
}

static MeshRef make_ring() {
    PartKit kit;
    kit.add(Mesh::torus(34, 40, 48, 8), {0, 0, 0}, HULL);
    // The spokes reach from 14, at the tower's wall, to 38, inside the ring.
    kit.around(3, [&] { kit.add(M::box(24, 3, 3), {26, 0, 0}, DARK); });
    kit.around(12, [&] { kit.add(M::box(2, 2, 2), {41, 0, 0}, GOLD); });
    // Half a step of 30 degrees puts these blocks between the lights. The lights end at 42, and
    // the battery towers come in to 42.5, so anything wider would strike them as the ring turns.
    kit.around(12, 15, [&] { kit.add(M::box(7, 7.4, 5), {37, 0, 0}, DARK); });
    return kit.finish(PLATES);
}

std::unique_ptr<Node3D> Structures::model_for(std::string_view type) {
    if (MeshGen::Model file = M::load_place(strf("structure_%s", type))) return file;
    const auto make_body = [](bool armed) {
        PartKit kit;
        add_tower(kit);
        if (armed) add_battery(kit);
        return kit.finish(PLATES);
    };
    static const MeshRef outpost = make_body(false), citadel = make_body(true), ring = make_ring();
    const bool is_citadel = type == "citadel";
    auto model = std::make_unique<Node3D>();
    auto& body = model->add<ModelNode>(is_citadel ? citadel : outpost);
    // The ring is a child of the body and grows with it. Any type but "citadel" gets the outpost's
    // shape.
    body.set_scale(is_citadel ? 2.2 : 1);
    model->mark(ModelMeta::RING, body.add<ModelNode>(ring));
    return model;
}

} // namespace kt
