/*
 * Builds a station, gates, containers and wrecks from simple solids. The add_ and make_ functions
 * place parts in a PartKit, mostly around the origin with y up, and finish() turns the kit into
 * one mesh. The model methods wrap that mesh in a new ModelNode. Generated meshes stay in statics
 * after their first use, so later models share the geometry and differ only in their nodes and
 * attitude. Station, gate and wreck first look for a loaded model and generate one only if there
 * is none.
 */
#include "engine/base/random.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

// Stations, gates, and what drifts in space. A unit is ten metres.
namespace kt {

namespace {

using M = MeshGen;

const MaterialRef HULL = lit_material({0.48, 0.5, 0.53}, 0.8, 0.35), PALE = lit_material({0.68, 0.7, 0.72}, 0.6, 0.4);
const MaterialRef DARK = lit_material({0.2, 0.21, 0.23}, 0.6, 0.5), ORANGE = lit_material({0.75, 0.36, 0.12}, 0.3, 0.6);
const MaterialRef WARM = glow_material({1.0, 0.82, 0.55}, 1.7), COOL = glow_material({0.6, 0.85, 1.0}, 1.5);
const MaterialRef LAMP = glow_material({1.0, 0.8, 0.5}, 4), RED = glow_material({1, 0.3, 0.2}, 5);
const MaterialRef BLUE = glow_material({0.4, 0.8, 1.0}, 3), CYAN = glow_material({0.4, 0.85, 1.0}, 4);
constexpr double PLATES = 40;

// A box with bevelled edges.
MeshRef block(const Vec3& size, double bevel) {
    // A rib narrowed by `cut` still has corners cut by the full bevel, so width and height must be
    // at least four bevels. A height of 4 with a bevel of 1 is the limit: the end rib is 2 high
    // and `side` becomes 0.
    const auto rib = [&](double z, double cut) {
        const double width = size.x - 2 * cut, height = size.y - 2 * cut, flat = 1 - 2 * bevel / width;
        return Rib{
            .z = z, .width = width, .height = height, .top = flat, .bottom = flat, .side = 1 - 2 * bevel / height};
    };
    const double end = size.z / 2;
    return plated({rib(-end, bevel), rib(bevel - end, 0), rib(end - bevel, 0), rib(end, bevel)});
}

// Lit windows over the side of a box that looks along +z.
MeshRef facade(double width, double height, int columns, int rows, double share) {
    // Centred on the origin with no depth, so callers set it 0.1 in front of a wall. In the wall's
    // own plane the two would flicker.
    return windows(columns, rows, share,
                   [=](double u, double v) { return Vec3((u - 0.5) * width, (v - 0.5) * height, 0); });
}

// An open frame of four beams along x, braced crosswise.
void add_truss(PartKit& kit, double from, double to, double y, double width, int fields) {
    // From 27 to 126 with 9 fields, a field is 11 long. At width 12 each brace is then about 16.3
    // long and tilted 47.5 degrees, with the sign changing from field to field to make a zigzag.
    const double length = to - from, field = length / fields;
    for (const double side : {-0.5, 0.5}) {
        for (const double height : {-0.5, 0.5})
            kit.add(M::box(length, 1.4, 1.4), {from + length / 2, y + height * width, side * width}, PALE);
        for (int i = 0; i < fields; ++i) {
            const double brace = std::hypot(field, width), tilt = degrees(std::atan2(width, field)) * (i % 2 ? 1 : -1);
            kit.add(M::box(brace, 0.8, 0.8), {from + (i + 0.5) * field, y, side * width}, DARK, {0, 0, tilt});
        }
    }
}

// ---- station

void add_tower(PartKit& kit) {
    // The sections meet end to end: this one spans -80 to 80, the cone above starts at 80 with the
    // same radius of 22, and the one below ends at -80 with 30. Change one and its neighbours must
    // follow.
    kit.add(M::cyl(22, 30, 160, 24), {0, 0, 0}, HULL);
    kit.add(M::cyl(6, 22, 50, 24), {0, 105, 0}, DARK);
    kit.add(M::cyl(2, 2, 60, 6), {0, 155, 0}, HULL);
    kit.add(M::sphere(4), {0, 186, 0}, RED);
    kit.add(M::cyl(30, 10, 40, 24), {0, -100, 0}, DARK);

    // Flats behind lit windows, between buttresses and collars.
    kit.add(windows_around(22.3, 30.3, 156, 72, 34, 0.36), {0, 0, 0}, WARM);
    // A different grid also means a different random pattern in windows(). The extra 0.05 of
    // radius keeps these panes off the warm ones where both are lit.
    kit.add(windows_around(22.35, 30.35, 156, 71, 33, 0.08), {0, 0, 0}, COOL);
    // The hull's radius at height y is 26 - y / 20, so the collars follow its taper. At -60 the
    // hull measures 29 and the collar 31 to 32.
    for (const double y : {-78.0, -60.0, -30.0, 10.0, 50.0, 79.0})
        kit.add(M::cyl(28 - y / 20, 29 - y / 20, 5, 24), {0, y, 0}, y < 0 ? DARK : PALE);
    // The hull narrows by 8 over a height of 160, which is a slope of about 2.9 degrees. Leaning
    // the buttresses by as much keeps them along the wall.
    kit.around(6, 30, [&] { kit.add(block({5, 158, 6}, 1), {0, 0, 28}, PALE, {-2.9, 0, 0}); });
    // A promenade under glass, and another one for those who like it quiet.
    kit.add(M::cyl(30, 37, 8, 48), {0, 64, 0}, HULL);
    // The cone below the glass has radii of about 31.3 and 35.7 at the edges of this band, so the
    // panes stand 0.4 clear of it.
    kit.add(windows_around(31.7, 36.1, 5, 80, 2, 0.95), {0, 64, 0}, WARM);
    kit.add(M::cyl(23, 30, 4, 48), {0, 70, 0}, PALE);
    kit.add(M::cyl(18, 20, 5, 32), {0, 92, 0}, HULL);
    kit.add(windows_around(18.9, 19.7, 2, 48, 1, 0.9), {0, 92, 0}, COOL);
    // Dishes and masts.
    kit.around(3, [&] {
        kit.add(M::box(2, 2, 14), {0, 104, 13}, PALE, {-20, 0, 0});
        kit.add(M::cyl(9, 3, 4, 20), {0, 108, 21}, PALE, {55, 0, 0});
        kit.add(M::cyl(0.4, 0.4, 8, 6), {0, 111, 25}, DARK, {55, 0, 0});
        kit.add(M::sphere(1, 8), {0, 113.5, 28.5}, RED);
    });
    for (int i = 0; i < 5; ++i)
        kit.around(2, 36.0 * i, [&] { kit.add(M::box(26 - 4 * i, 0.8, 0.8), {0, 134.0 + 9 * i, 0}, PALE); });
    // Fuel, and the fire that it feeds.
    kit.around(8, [&] { kit.add(Mesh::capsule(4.5, 30), {0, -98, 25}, PALE); });
    kit.add(M::cyl(31, 31, 3, 24), {0, -98, 0}, ORANGE);
    kit.add(M::cyl(9, 9, 14, 16), {0, -126, 0}, HULL);
    for (const double y : {-123.0, -127.0, -131.0}) kit.add(M::cyl(9.6, 9.6, 1.2, 16), {0, y, 0}, BLUE);
}

// Houses in a circle, with lamps between them.
MeshRef make_ring() {
    PartKit kit;
    kit.add(Mesh::torus(82, 96, 64, 12), {0, 30, 0}, HULL);
    kit.around(4, [&] {
        kit.add(M::box(62, 6, 6), {55, 30, 0}, DARK);
        kit.add(M::box(62, 0.4, 1), {55, 33.2, 0}, COOL);
    });
    kit.around(24, [&] { kit.add(M::box(3, 3, 3), {97, 30, 0}, LAMP); });
    // Starting at 15 degrees puts the houses at 15, 45, 75 and so on, which leaves room for the
    // four spokes at multiples of 90.
    kit.around(12, 15, [&] {
        kit.add(block({32, 20, 17}, 2), {0, 30, 88.5}, PALE);
        kit.add(facade(26, 13, 16, 5, 0.6), {0, 30, 97.1}, WARM);
        kit.add(block({22, 4, 9}, 1), {0, 41, 88}, DARK);
        kit.add(facade(20, 7, 10, 3, 0.8), {0, 43.1, 88}, COOL, {-90, 0, 0});
        // Half a unit larger than the house on every side, so it also covers the windows behind
        // it, which stand out by only 0.1.
        kit.add(M::box(6, 21, 18), {0, 30, 88.5}, ORANGE);
    });
    return kit.finish(PLATES);
}

void add_arms(PartKit& kit) {
    const MeshRef crate = M::box(7, 3, 3);
    // The index i * 7 % 5 % 4 runs through 0, 2, 0, 1, 3 and starts again, so it needs all four
    // entries.
    const MaterialRef crates[] = {ORANGE, PALE, lit_material({0.2, 0.42, 0.5}, 0.3, 0.6), DARK};
    // Half a radian back, about -28.6 degrees, puts the arms some 60 degrees to either side of the
    // bay on +z, and the third one behind it. station_model() turns the haulers by the same
    // offset, so change both together.
    kit.around(3, degrees(-0.5), [&] {
        // The girder and the truss start inside the hull, whose radius is about 28 here, and end
        // inside the module that begins at 125. That hides their ends.
        kit.add(M::box(110, 5, 6), {80, -45, 0}, DARK);
        add_truss(kit, 27, 126, -45, 12, 9);
        kit.add(block({32, 24, 30}, 3), {141, -45, 0}, HULL);
        // Wider than the module by half a unit on both z sides and at its inner end, so only a
        // thin strip of light shows there.
        kit.add(M::box(31, 2, 31), {140, -39, 0}, LAMP);
        kit.add(facade(20, 9, 12, 4, 0.7), {157.1, -49, 0}, WARM, {0, 90, 0});
        kit.add(facade(20, 9, 12, 4, 0.7), {141, -49, 15.1}, WARM);
        kit.add(facade(20, 9, 12, 4, 0.7), {141, -49, -15.1}, WARM, {0, 180, 0});
        kit.add(M::box(6, 24.6, 30.6), {150, -45, 0}, ORANGE);
        kit.add(block({12, 9, 12}, 1.5), {141, -29, 0}, PALE);
        kit.add(facade(9, 2, 6, 1, 1), {147.1, -28, 0}, COOL, {0, 90, 0});
        kit.add(M::cyl(0.4, 0.4, 16, 6), {138, -18, 0}, PALE);
        kit.add(M::sphere(1, 8), {138, -10, 0}, RED);
        // What was unloaded today.
        for (int i = 0; i < 14; ++i)
            kit.add(crate, {60 + i / 4 * 9.0, -36.5 + 3.2 * (i % 2), i / 2 % 2 * 4.0 - 2}, crates[i * 7 % 5 % 4]);
        for (const double side : {-1.0, 1.0}) { // the clamps of a berth
            kit.add(M::box(3, 3, 14), {110, -45, side * 12}, PALE);
            kit.add(M::box(3, 3, 14), {92, -45, side * 12}, PALE);
            kit.add(M::box(21, 1, 1), {101, -43, side * 18}, CYAN);
        }
    });
}

// The side on which ships leave: a deck in blue light, with beacons that lead out of it.
void add_bay(PartKit& kit) {
    // The blue face ends at z = 32, in front of the dark frame that ends at 29. The dark bars
    // further down sit right on that face and show as outlines against the light.
    kit.add(M::box(34, 22, 6), {0, -10, 29}, BLUE);
    kit.add(M::box(42, 30, 4), {0, -10, 27}, DARK);
    kit.add(block({46, 5, 22}, 1), {0, 4, 38}, PALE);
    kit.add(block({46, 5, 34}, 1), {0, -24, 44}, PALE);
    kit.both([&] {
        kit.add(block({5, 30, 20}, 1), {20.5, -10, 37}, HULL);
        kit.add(M::box(1, 0.6, 30), {15, -21.3, 45}, LAMP);
        kit.add(M::box(3, 15, 1), {9, -14, 32.5}, DARK);
        // The rails start at z = 58, inside the lower deck that ends at 61, and carry the beacons
        // out to 98.
        kit.add(M::box(1.5, 1.5, 40), {22, -25, 78}, DARK);
        for (int i = 0; i < 4; ++i) kit.add(M::box(2, 2, 2), {22, -23.5, 66.0 + 10 * i}, CYAN);
    });
    kit.add(M::box(34, 1, 1), {0, -4, 32.5}, DARK);
    kit.add(facade(38, 2.4, 24, 1, 0.9), {0, 4, 49.1}, WARM);
}

// ---- gate

MeshRef make_gate() {
    PartKit kit;
    const auto metal = M::mat({0.4, 0.42, 0.45}, 0.85, 0.3), dark = M::mat({0.18, 0.19, 0.2}, 0.6, 0.5);
    // The torus lies flat by default, so a quarter turn about x makes its opening look along z.
    // The field in add_field() is turned likewise.
    kit.add(Mesh::torus(50, 60, 64, 10), {0, 0, 0}, metal, {90, 0, 0});
    kit.add(Mesh::torus(49.4, 50.6, 64, 6), {0, 0, 0}, CYAN, {90, 0, 0});
    // Coils that bend space.
    const MeshRef coil = plated({{.z = -9, .width = 7, .height = 13, .top = 0.6, .bottom = 0.8, .side = 0.7},
                                 {.z = -6, .width = 11, .height = 17, .top = 0.45, .bottom = 0.8, .side = 0.5},
                                 {.z = 6, .width = 11, .height = 17, .top = 0.45, .bottom = 0.8, .side = 0.5},
                                 {.z = 9, .width = 7, .height = 13, .top = 0.6, .bottom = 0.8, .side = 0.7}});
    // Coils and orange clamps take turns every 15 degrees. With x from the sine and y from the
    // cosine, the angle runs clockwise from the top, hence the turn of -angle that points each
    // part's y axis outward. A coil reaches a radius of 64.5, just short of the towers that begin
    // at 65.
    for (int i = 0; i < 24; ++i) {
        const double angle = 15.0 * i + 7.5, x = std::sin(radians(angle)), y = std::cos(radians(angle));
        if (i % 2) {
            kit.add(M::box(3, 11.5, 11.5), {55 * x, 55 * y, 0}, ORANGE, {0, 0, -angle});
            continue;
        }
        kit.add(coil, {56 * x, 56 * y, 0}, PALE, {0, 0, -angle});
        kit.add(M::box(4, 2, 8), {47.8 * x, 47.8 * y, 0}, CYAN, {0, 0, -angle});
        kit.add(M::box(2, 1, 19), {58 * x, 58 * y, 0}, CYAN, {0, 0, -angle});
    }
    // About one unit long, to be stretched by the scale where it is placed. The thin end at -z is
    // turned outward there: a length of 50 around 104 ends at 129, right below the red lamp at
    // 130.
    const MeshRef horn =
        plated({{.z = -0.5, .width = 0.1, .height = 0.1}, {.z = 0.2}, {.z = 0.5, .width = 0.5, .height = 0.5}});
    kit.both([&] {
        kit.add(block({14, 170, 14}, 2), {72, 0, 0}, dark);
        kit.add(block({12, 64, 22}, 3), {77, 0, 0}, PALE); // the crew lives here
        for (const double side : {1.0, -1.0})
            kit.add(facade(6, 50, 3, 22, 0.6), {77, 0, side * 11.1}, WARM, {0, side > 0 ? 0.0 : 180.0, 0});
        kit.add(block({30, 20, 20}, 3), {72, 85, 0}, metal);
        kit.add(block({30, 20, 20}, 3), {72, -85, 0}, metal);
        for (int i = 0; i < 5; ++i) kit.add(M::box(3, 3, 15), {72, -60.0 + 30 * i, 0}, CYAN);
        for (const double side : {-1.0, 1.0}) {
            // Horns that guide ships in, and struts that hold the ring.
            kit.add(horn, {80, side * 104, 0}, PALE, {side * 90, 0, 0}, {6, 10, 50});
            kit.add(M::sphere(1.6, 8), {80, side * 130, 0}, RED);
            // The strut runs at 45 degrees from about (40, 46), at the rim of the ring, to (72,
            // 78), inside the corner block.
            kit.add(M::box(4, 46, 4), {56, side * 62, 0}, metal, {0, 0, side * -45});
        }
    });
    // These cross the middle, so they stay out of both(), which would lay a mirrored copy on the
    // same spot.
    kit.add(M::box(160, 8, 8), {0, 85, 0}, dark);
    kit.add(M::box(160, 8, 8), {0, -85, 0}, dark);
    return kit.finish(PLATES);
}

const SurfaceShader PORTAL("portal.glsl", Blend::ADD);

void add_field(Node3D& gate, double radius) {
    static const MaterialRef light = shader_material(PORTAL, {0.3, 0.6, 1.0});
    M::part(gate, M::cyl(radius, radius, 0.5, 64), {0, 0, 0}, {90, 0, 0}, light);
}

} // namespace

MeshGen::Model MeshGen::station_model() {
    // A loaded station is returned as it is. The ring and the haulers below are added to the
    // generated one only.
    if (Model file = load_place("station")) return file;
    static const MeshRef body = [] {
        PartKit kit;
        add_tower(kit);
        add_arms(kit);
        add_bay(kit);
        return kit.finish(PLATES);
    }();
    static const MeshRef ring = make_ring();
    auto model = std::make_unique<ModelNode>(body);
    // The ring is a node of its own with a mark, so it can be found and moved apart from the body.
    model->mark(ModelMeta::RING, model->add<ModelNode>(ring));
    // Two haulers at their berths.
    for (const auto& [hull, angle] : {std::pair("packhorse", 0.0), {"ox", 120.0}}) {
        Node& ship = model->add_node(ship_model(hull));
        for (Node3D* engine : ship.as<Node3D>()->marked(ModelMeta::ENGINES)) engine->set_visible(false);
        // An angle of 0 or 120 picks the first or second arm, with the offset that add_arms()
        // uses.
        const Quat turn = rotation_deg({0, angle + degrees(-0.5), 0});
        // In the arm's own frame, 101 lies midway between the clamps at 92 and 110, and 24 is just
        // outside the guide light at 18. The quarter turn below lays the ship along the arm.
        ship.as<Node3D>()->set_position(turn * Vec3(101, -45, 24));
        ship.as<Node3D>()->set_orientation(turn * rotation_deg({0, 90, 0}));
    }
    return model;
}

MeshGen::Model MeshGen::gate_model() {
    Model model = load_glb("gate");
    if (model) {
        add_field(*model, 49);
        return model;
    }
    static const MeshRef body = make_gate();
    model = std::make_unique<ModelNode>(body);
    // The generated ring has an inner radius of 50, so the field closes the opening exactly.
    add_field(*model, 50);
    return model;
}

static MeshRef make_container() {
    PartKit kit;
    const auto steel = M::mat({0.45, 0.42, 0.35}, 0.6, 0.5), dark = M::mat({0.25, 0.24, 0.21}, 0.6, 0.5);
    const auto band = M::glow({1.0, 0.75, 0.3}, 2);
    kit.add(M::box(2.4, 2.4, 4), {0, 0, 0}, steel);
    kit.add(M::box(2.5, 0.3, 4.1), {0, 0.6, 0}, band);
    // The ribs stand 0.01 further out than the glowing band and so cross over it. i % 7 is 0 for
    // the first and the last, which makes the two end ribs dark.
    for (int i = 0; i < 8; ++i) kit.add(M::box(2.52, 2.52, 0.14), {0, 0, 0.46 * i - 1.61}, i % 7 ? steel : dark);
    kit.both([&] {
        for (const double side : {-1.0, 1.0}) {
            kit.add(M::box(0.3, 0.3, 4.2), {1.2, side * 1.2, 0}, dark);
            kit.add(M::box(0.1, 1.9, 0.1), {0.4, -0.1, side * 2.06}, dark); // bars of the doors
        }
    });
    return kit.finish(3);
}

MeshGen::Model MeshGen::container_model() {
    static const MeshRef body = make_container();
    auto model = std::make_unique<ModelNode>(body);
    const double pitch = visual_dice().range(0, 360), yaw = visual_dice().range(0, 360);
    model->set_rotation_deg({pitch, yaw, 0});
    return model;
}

// What is left of a ship: a few frames along its keel, plates that came off, and embers.
static MeshRef make_wreck(uint32_t seed) {
    PartKit kit;
    Random random(seed);
    const auto soot = M::mat({0.15, 0.13, 0.12}, 0.4, 0.8), steel = M::mat({0.34, 0.32, 0.31}, 0.5, 0.6);
    const auto ember = M::glow({1.0, 0.45, 0.15}, 3), dim = M::glow({1.0, 0.3, 0.08}, 1.1);
    // a and b are drawn in statements of their own because C++ leaves the order of constructor
    // arguments open. Drawn inside the call, the same seed could give another wreck with another
    // compiler.
    const auto anywhere = [&](double x, double y, double z) {
        const double a = random.range(-x, x), b = random.range(-y, y);
        return Vec3(a, b, random.range(-z, z));
    };
    // With `side` at 0 the two flank corners fall together, so the plate has pointed edges. It is
    // about one unit in size and gets its real measures from the scale.
    const MeshRef plate = plated({{.z = -0.5, .width = 0.5, .height = 0.6, .top = 0.7, .side = 0},
                                  {.z = 0.1, .width = 1, .height = 1, .top = 0.9, .side = 0},
                                  {.z = 0.5, .width = 0.6, .height = 0.4, .y = 0.3, .top = 0.3, .side = 0}});
    kit.add(M::box(0.5, 0.5, 7.5), {0, -1.2, 0}, steel);
    for (int i = 0; i < 5; ++i) {
        const double z = 1.5 * i - 3, lean = random.range(-14, 14), size = random.range(0.7, 1.1);
        for (const double side : {-1.0, 1.0}) {
            kit.add(M::box(1.6 * size, 0.22, 0.3), {side * 0.8 * size, -1.1, z}, soot, {0, lean, side * 12});
            if (random.chance(0.7))
                kit.add(M::box(0.22, 2.2 * size, 0.3), {side * 1.65 * size, 0.1, z}, soot, {lean, 0, side * -8});
        }
        if (random.chance(0.5)) kit.add(M::box(3.1 * size, 0.2, 0.3), {0, 1.2 * size, z}, steel, {0, 0, lean});
    }
    for (int i = 0; i < 9; ++i) {
        const Vec3 at = anywhere(3.4, 1.8, 3.6), turn = anywhere(180, 180, 180);
        const double width = random.range(1, 3), height = random.range(0.12, 0.4);
        kit.add(plate, at, i % 3 ? steel : soot, turn, {width, height, random.range(1, 3.6)});
    }
    for (const double side : {-1.0, 1.0}) { // its engines, still warm
        kit.add(M::cyl(0.6, 0.75, 1.3), {side * 0.9, -0.4, 3.6}, steel, {90 + side * 12, 0, 0});
        // The glow sits at the end of the tilted engine: half its length of 1.3 along an axis
        // tilted by 12 degrees gives 0.64 in z and 0.13 in y.
        kit.add(M::cyl(0.5, 0.5, 0.1), {side * 0.9, -0.4 - side * 0.13, 4.24}, dim, {90 + side * 12, 0, 0});
    }
    for (int i = 0; i < 6; ++i) kit.add(M::sphere(i < 3 ? 0.25 : 0.12, 12), anywhere(2, 1, 2.4), i < 3 ? ember : dim);
    return kit.finish(5);
}

MeshGen::Model MeshGen::wreck_model() {
    Model model = load_glb("wreck");
    if (!model) {
        // One slot for each value of the dice from 0 to 5, filled when first drawn. The slot's
        // number is also the seed, so a slot stands for one fixed shape.
        static MeshRef made[6];
        const int which = visual_dice().whole(0, 5);
        if (!made[which]) made[which] = make_wreck(static_cast<uint32_t>(which));
        model = std::make_unique<ModelNode>(made[which]);
    }
    const double pitch = visual_dice().range(0, 360), yaw = visual_dice().range(0, 360);
    model->set_rotation_deg({pitch, yaw, visual_dice().range(0, 360)});
    return model;
}

} // namespace kt
