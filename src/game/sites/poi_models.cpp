/*
 * Builds what a landmark looks like. Poi::model branches on the kind and returns a new node;
 * derelicts, relays and ruins get their mesh through one_of, which picks one of four variants and
 * keeps it for later calls. The make functions collect boxes, tubes and hull sections in a PartKit
 * and finish them into one mesh. A graveyard is put together from separate wrecks instead, and the
 * monument has a single mesh. Since shapes come from a seeded generator, the number and order of
 * random draws are part of the look: one draw more changes whatever follows it.
 */
#include "engine/base/random.h"
#include "game/sites/poi.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

// What landmarks look like; the same numbers give the same one. A unit is ten metres.
namespace kt {

using M = MeshGen;

static const MaterialRef SOOT = lit_material({0.13, 0.12, 0.12}, 0.4, 0.8),
                         RUST = lit_material({0.3, 0.2, 0.14}, 0.3, 0.9),
                         STEEL = lit_material({0.34, 0.34, 0.36}, 0.7, 0.5),
                         PALE = lit_material({0.62, 0.62, 0.6}, 0.5, 0.5);
static const MaterialRef EMBER = glow_material({1.0, 0.42, 0.12}, 4), LAMP = glow_material({1.0, 0.8, 0.5}, 2);

// Up to x, y and z away from the middle, to either side. Right and up are drawn in statements of
// their own, which keeps the order of the draws plain: x, then y, then z. It serves for angles as
// well as for places.
static Vec3 anywhere(Random& random, double x, double y, double z) {
    const double right = random.range(-x, x), up = random.range(-y, y);
    return {right, up, random.range(-z, z)};
}

// ---- derelict: a capital ship, broken behind the bridge

static MeshRef make_derelict(Random& random) {
    // The bow ends at z -3 and the stern begins at 30, which leaves a gap of 33 units for the
    // frames.
    PartKit kit;
    // Bow and stern still have their skin; between them stand bare frames around the fire that is left.
    kit.add(plated({{.z = -110, .width = 8, .height = 3},
                    {.z = -88, .width = 38, .height = 11, .top = 0.8},
                    {.z = -30, .width = 64, .height = 17, .top = 0.85},
                    {.z = -8, .width = 60, .height = 15, .top = 0.8},
                    {.z = -3, .width = 40, .height = 5, .y = -3}}),
            {0, 0, 0}, SOOT);
    kit.add(plated({{.z = 30, .width = 44, .height = 6, .y = -3},
                    {.z = 36, .width = 66, .height = 17, .top = 0.85},
                    {.z = 92, .width = 70, .height = 18, .top = 0.9},
                    {.z = 110, .width = 56, .height = 13, .top = 0.8}}),
            {0, 0, 0}, STEEL, {0, 3, 2});
    // Being 52 long around z 14, these beams run from -12 to 40 and so reach into both halves of
    // the hull. Shorter than the gap, they would leave bow and stern unconnected.
    for (const double side : {-1.0, 0.0, 1.0}) kit.add(M::box(3, 2.4, 52), {18 * side, -5, 14}, RUST);
    for (int i = 0; i < 5; ++i) {
        // Frames stand at -1, 7, 15, 23 and 31, the last one just inside the stern. The lean is
        // shared by the parts of a frame, so that they look bent by the same blow.
        const double z = -1 + 8.0 * i, lean = random.range(-9, 9);
        kit.add(M::box(58, 1.6, 1.4), {0, -7, z}, SOOT, {0, lean, 0});
        // Posts stand at 29 to either side, the ends of the crossbeam of 58.
        for (const double side : {-1.0, 1.0})
            if (random.chance(0.75)) kit.add(M::box(1.8, 15, 1.4), {side * 29, 0, z}, RUST, {lean, 0, side * -7});
        if (random.chance(0.5)) kit.add(M::box(34, 1.4, 1.4), {random.range(-9, 9), 7, z}, SOOT, {0, lean, lean});
    }
    // The superstructure; somewhere in it a lamp still burns.
    kit.add(plated({{.z = -30, .width = 16, .height = 26, .top = 0.6},
                    {.z = -12, .width = 30, .height = 40, .top = 0.6},
                    {.z = 30, .width = 26, .height = 34, .top = 0.7}}),
            {0, 22, 66}, SOOT);
    // Parts in here are placed at positive x; the other side comes from both().
    kit.both([&] {
        kit.add(windows(30, 5, 0.12, [](double u, double v) { return Vec3((u - 0.5) * 38, (v - 0.5) * 12, 0); }),
                {14.9, 22, 74}, LAMP, {0, 88, 0});
        kit.add(M::box(6, 3, 44), {24, 10, 72}, RUST);
        for (const double z : {-70.0, -46.0, -22.0, 48.0, 70.0, 92.0}) { // its guns, as the last salvo left them
            kit.add(tower(4, 5.5, 4, 8), {17, 9, z}, STEEL);
            // A barrel of 15 whose middle is 9 ahead of the turret reaches from 1.5 to 16.5 in
            // front of it. Three in ten turrets have lost theirs.
            if (random.chance(0.7)) kit.add(M::box(1, 1, 15), {17, 10.5, z - 9}, SOOT, {random.range(-12, 12), 0, 0});
        }
        for (int i = 0; i < 9; ++i) { // plates that still hold, over ones that burned
            // The first five plates lie on the bow at z -84 to -20 and widen with the hull from 10
            // to 22; the other four lie on the stern at 44 to 92, each 24 wide. No plate covers
            // the gap. Half the width plus 1 puts the inner edge at x 1 whatever the width, and
            // the first three sit 1.5 lower because the bow is flatter there.
            const double z = i < 5 ? -84.0 + 16 * i : 44.0 + 16 * (i - 5), width = i < 5 ? 10.0 + 3 * i : 24;
            kit.add(M::box(width, 1, 13), {width / 2 + 1, 7.8 - (i < 3 ? 1.5 : 0), z}, i % 3 ? STEEL : PALE);
        }
    });
    kit.add(M::box(1.2, 26, 1.2), {-6, 50, 74}, STEEL, {12, 0, 24});
    kit.add(M::box(14, 1.2, 1.2), {-9, 56, 75}, STEEL, {12, 0, 24});
    kit.both([&] { // engines that will not start again
        kit.add(M::cyl(18, 14, 50, 20), {20, 0, 118}, STEEL, {90, 0, 0});
        kit.add(M::cyl(16, 16, 1, 20), {20, 0, 143.1}, SOOT, {90, 0, 0});
        kit.add(M::cyl(19, 19, 4, 20), {20, 0, 134}, RUST, {90, 0, 0});
    });
    // About one unit in size, so that the scale given below is the size of the fragment and one
    // mesh serves for six of them.
    const MeshRef plate = plated({{.z = -0.5, .width = 0.5, .height = 0.7, .side = 0},
                                  {.z = 0.1, .width = 1, .height = 1, .top = 0.9, .side = 0},
                                  {.z = 0.5, .width = 0.7, .height = 0.4, .top = 0.4, .side = 0}});
    for (int i = 0; i < 6; ++i) {
        const Vec3 at = anywhere(random, 150, 60, 200), turn = anywhere(random, 180, 180, 180);
        const double width = random.range(8, 30), height = random.range(2, 6);
        kit.add(plate, at, i % 2 ? SOOT : STEEL, turn, {width, height, random.range(8, 40)});
    }
    // The offset moves the embers into the gap: z 0 to 28, y -6 to 0.
    for (int i = 0; i < 4; ++i) kit.add(M::sphere(1.6, 8), anywhere(random, 22, 3, 14) + Vec3(0, -3, 14), EMBER);
    return kit.finish(22);
}

// ---- relay

static MeshRef make_relay(Random& random) {
    // KINDS is defined in another file, and C++ doesn't fix the order in which files set up their
    // statics. Reading the colour inside the function avoids depending on it.
    const MaterialRef light = glow_material(Poi::KINDS["relay"].color, 5);
    PartKit kit;
    kit.add(tower(3, 6, 120, 6), {0, 0, 0}, STEEL);
    kit.add(M::box(40, 4, 40), {0, -60, 0}, PALE);
    kit.add(M::box(30, 6, 30), {0, -64, 0}, SOOT);
    kit.around(4, 45, [&] { kit.add(M::box(1.6, 40, 1.6), {0, -42, 12}, RUST, {-28, 0, 0}); });
    for (int i = 0; i < 3; ++i) {
        kit.add(M::box(60, 1.6, 1.6), {0, -24.0 + 26 * i, 0}, PALE, {0, 60.0 * i, 0});
        for (const double end : {-29.0, 29.0}) {
            const double turn = radians(60.0 * i);
            // The ends of the turned crossbar, worked out by hand because the parts on them stay
            // upright. The minus before the sine matches a turn about the y axis: for i = 1 and
            // end 29 the tip is at 14.5, 2, -25.1.
            const Vec3 tip{std::cos(turn) * end, -24.0 + 26 * i, -std::sin(turn) * end};
            kit.add(M::box(2.4, 9, 2.4), tip, STEEL);
            if (random.chance(0.6)) kit.add(M::sphere(0.9, 8), tip + Vec3(0, 5.4, 0), light);
        }
    }
    // The dish hangs askew: it has listened to the same spot of sky for a long time.
    kit.add(M::sphere(26, 32), {0, 44, 12}, PALE, {70, 0, 0}, {1, 0.25, 1});
    // From 24.6 to 26.4, the ring encloses the dish's edge at 26. It needs the same centre and
    // tilt as the dish, or the edge shows beside it.
    kit.add(Mesh::torus(24.6, 26.4, 48, 6), {0, 44, 12}, STEEL, {70, 0, 0});
    kit.add(M::cyl(0.7, 1.2, 22, 8), {0, 48, 24}, SOOT, {70, 0, 0});
    // Sits at the far end of the arm: half of its 22 units at a tilt of 70 degrees is about 3.8 up
    // and 10.3 forward from its middle.
    kit.add(M::sphere(1.6, 12), {0, 51.6, 34}, light);
    kit.add(M::sphere(4, 16), {0, 64, 0}, light);
    // Two panels for its power, one of them torn.
    const MaterialRef cells = lit_material({0.06, 0.1, 0.2}, 0.6, 0.25);
    kit.both([&] { kit.add(M::box(34, 0.8, 14), {26, -52, 0}, cells, {0, 0, 6}); });
    return kit.finish(12);
}

// ---- ruins

static MeshRef make_ruins(Random& random) {
    const Color violet = Poi::KINDS["ruins"].color;
    // The script is dimmer than the lamps. Its lines differ in length but start at the same edge:
    // the shift of (length - 9) / 2 keeps the left end at -4.5, for a length of 1 as for one of 9.
    const MaterialRef light = glow_material(violet, 4), script = glow_material(violet, 1.6);
    static const MaterialRef STONE = M::stone({0.36, 0.33, 0.4}, 30);
    PartKit kit;
    kit.add(M::sphere(16, 32), {0, 0, 0}, light);
    for (const double tilt : {0.0, 62.0, -62.0}) kit.add(Mesh::torus(24, 25, 64, 6), {0, 0, 0}, STONE, {tilt, 30, 0});
    for (int i = 0; i < 8; ++i) {
        const double angle = TAU * i / 8, height = random.range(50, 110);
        // This yaw points the stone's own z axis away from the centre: at angle 0 it is 90, which
        // turns z to x. The broad sides then face the light and the space outside.
        const double lean = random.range(-12, 12), tilt = random.range(-12, 12), yaw = 90 - degrees(angle);
        const Quat turn = rotation_deg({lean, yaw, tilt});
        const Vec3 foot{std::cos(angle) * 170, random.range(-12, 12), std::sin(angle) * 170};
        // Places a part in the stone's own frame. The offset is turned by the same angles as the
        // part; with only one of the two turned, caps and lamps would come loose from a leaning
        // stone. Its origin is the middle of the stone, so the bottom is at -height / 2.
        const auto on = [&](const MeshRef& mesh, const Vec3& at, const MaterialRef& paint) {
            kit.add(mesh, foot + turn * at, paint, {lean, yaw, tilt});
        };
        on(M::box(14, height, 10), {0, 0, 0}, STONE);
        on(M::box(17, 5, 13), {0, -height / 2, 0}, STONE);
        on(M::box(14.6, 2, 10.6), {0, height / 2 - 4, 0}, light);
        on(M::prism(14, 6, 10), {0, height / 2 + 3, 0}, STONE);
        // Lines of a script on the sides that face the light.
        for (double y = height / 2 - 12; y > -height / 2 + 8; y -= 5)
            if (const double length = random.range(1, 9); random.chance(0.7))
                for (const double face : {-5.1, 5.1}) on(M::box(length, 0.7, 0.3), {(length - 9) / 2, y, face}, script);
    }
    return kit.finish(30);
}

// ---- monument: upright, so that ships fly through it

static MeshRef make_monument() {
    const MaterialRef light = glow_material(Poi::KINDS["monument"].color, 3);
    PartKit kit;
    kit.add(Mesh::torus(230, 262, 128, 6), {0, 0, 0}, STEEL);
    // Around a circle of radius 234, 48 plates are 30.6 apart; at 31 wide they close the ring
    // without gaps.
    kit.around(48, [&] {
        kit.add(M::box(31, 20, 8), {0, 0, 234}, PALE);
        kit.add(M::box(3, 26, 26), {16, 0, 246}, SOOT);
    });
    for (const double side : {-1.0, 1.0}) kit.add(Mesh::torus(238, 244, 128, 6), {0, 13 * side, 0}, light);
    kit.around(6, [&] {
        kit.add(M::box(30, 70, 30), {0, 0, 250}, STEEL);
        // Narrower but 4 taller than the block around it, so it shows for 2 units at the top and
        // at the bottom.
        kit.add(M::box(22, 74, 22), {0, 0, 250}, RUST);
        kit.add(M::box(31, 3, 31), {0, 24, 250}, light);
        kit.add(M::box(31, 3, 31), {0, -24, 250}, light);
        kit.add(tower(1, 3, 40, 4), {0, 0, 280}, PALE, {90, 0, 0});
    });
    return kit.finish(40);
}

// Of each sort the galaxy has a few, seen from many sides: made once, they cost no time when a system is entered.
static MeshRef one_of(MeshRef (*make)(Random&), Random& random) {
    // Keyed by the function and the variant, and kept until the program ends, so nodes share these
    // meshes.
    static std::map<std::pair<MeshRef (*)(Random&), int>, MeshRef> made;
    const int number = random.whole(0, 3);
    MeshRef& mesh = made[{make, number}];
    if (!mesh) {
        // The parts come from a generator of their own, seeded with the number. The caller's
        // generator thus gives exactly one draw here, whether the mesh is new or known, and what
        // it yields next doesn't depend on which landmarks were seen before.
        Random parts(static_cast<uint64_t>(number));
        mesh = make(parts);
    }
    return mesh;
}

// The caller owns the node, while the mesh in it may be shared. Only the derelict is tipped to the
// side; relays and ruins turn about the vertical alone and stay upright.
std::unique_ptr<Node3D> Poi::model(std::string_view kind, Random& random) {
    auto root = std::make_unique<ModelNode>();
    if (kind == "derelict") {
        root->mesh = one_of(make_derelict, random);
        root->set_rotation_deg({random.range(-14, 14), random.range(0, 360), random.range(-20, 20)});
    } else if (kind == "graveyard") {
        for (int i = 0; i < 7; ++i) {
            auto wreck = M::wreck_model();
            wreck->set_position(anywhere(random, 500, 80, 500));
            wreck->set_scale(random.range(3, 7));
            root->add_node(std::move(wreck));
        }
    } else if (kind == "relay") {
        root->mesh = one_of(make_relay, random);
        root->set_rotation_deg({0, random.range(0, 360), 0});
    } else if (kind == "ruins") {
        root->mesh = one_of(make_ruins, random);
        root->set_rotation_deg({0, random.range(0, 360), 0});
    } else if (kind == "monument") {
        static const MeshRef RING = make_monument();
        root->mesh = RING;
        // The ring is built lying flat, and 90 degrees stand it up. Half a turn is enough for its
        // heading, as it looks the same from behind.
        root->set_rotation_deg({90, random.range(0, 180), 0});
    } else {
        // Ore pockets end up here, and so does any kind not named above: a small glowing ball.
        root->mesh = M::sphere(3, 24);
        root->material = glow_material(KINDS["ore_pocket"].color, 4);
    }
    return root;
}

} // namespace kt
