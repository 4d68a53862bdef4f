/*
 * Makes the model of a drone, from a ready-made file if one loads and otherwise from primitives.
 * In the second case build picks a body function by model name, lets it fill a HullBuilder, then
 * adds the eye, nozzle and engine glow that the bodies have in common. The finished shape is kept
 * per drone id and turned into a model on request. Marks that depend on the owner go on
 * afterwards, so they stay out of the kept shape. Bodies work in shares of the hull, with the nose
 * towards negative z.
 */
#include <unordered_map>

#include "engine/base/text.h"
#include "sim/mesh_gen_hulls.h"

// Drones and fighters: small hulls with one engine and one eye.
namespace kt {

namespace {

using enum Paint;

void gun(HullBuilder& b, const Vec3& at, double thickness, double length) {
    b.rod(thickness, length, at, DARK);
    // The glowing muzzle is centred on the barrel's front end: a gun at z -0.2 with length 0.4 has
    // it at -0.4. Being narrower than the barrel, it leaves a dark rim.
    b.rod(thickness * 0.7, 0.02, at - Vec3(0, 0, length / 2), HOT);
}

void wings(HullBuilder& b, double length, double sweep, double height = 0) {
    b.both([&] {
        b.put(wing_shape(), {0.4, 0.12, length}, {0.28, height, 0.1}, HULL, {0, -sweep, 0});
        // Swept wings carry their tips further back, so the tip strips follow by 0.004 per degree:
        // a sweep of 20 puts them at z 0.18. The accent strip must use the same shift to stay on
        // the trim.
        b.box({0.03, 0.16, length * 0.8}, {0.47, height, 0.1 + 0.004 * sweep}, TRIM);
        b.box({0.035, 0.05, length * 0.6}, {0.47, height, 0.1 + 0.004 * sweep}, ACCENT);
    });
}

void light(HullBuilder& b) {
    b.bow({0.4, 0.7, 0.9}, {0, 0, -0.02}, HULL);
    wings(b, 0.5, 20);
    b.both([&] { gun(b, {0.24, -0.1, -0.2}, 0.05, 0.4); });
}

void medium(HullBuilder& b) {
    // Bow and block have the same cross-section and meet at z -0.05, so resize or move them
    // together.
    b.bow({0.5, 0.9, 0.4}, {0, 0, -0.25}, HULL);
    b.block({0.5, 0.9, 0.5}, {0, 0, 0.2}, HULL);
    b.block({0.26, 0.3, 0.4}, {0, 0.5, 0.16}, TRIM);
    b.both([&] {
        b.put(nacelle_shape(), {0.24, 0.6, 0.6}, {0.36, -0.05, 0.1}, LIGHT);
        gun(b, {0.36, -0.1, -0.32}, 0.07, 0.4);
    });
}

void heavy(HullBuilder& b) {
    b.block({0.6, 0.9, 0.8}, {0, -0.1, 0.05}, HULL);
    b.both([&] {
        b.block({0.2, 0.7, 0.6}, {0.38, -0.1, 0.1}, LIGHT);
        // The pod's outer face is at 0.38 + 0.1 = 0.48, and the strip reaches 0.495, so it stands
        // out instead of sinking into the pod.
        b.box({0.02, 0.1, 0.4}, {0.485, 0, 0.1}, ACCENT);
    });
    gun(b, {0, 0.44, -0.1}, 0.24, 0.7); // a mortar
    // The collar ends at z -0.43, just behind the muzzle at -0.45, and leaves the glow in view.
    b.rod(0.3, 0.1, {0, 0.44, -0.38}, TRIM);
}

void mining(HullBuilder& b) {
    b.ball({0.56, 0.86, 0.8}, {0, 0, 0.05}, HULL);
    b.block({0.5, 0.5, 0.3}, {0, 0.3, 0.24}, TRIM); // what it carries home
    b.both([&] { // claws around a drill
        b.put(blade_shape(), {0.1, 0.3, 0.5}, {0.26, -0.05, -0.4}, LIGHT, {0, -16, 0});
        b.put(nacelle_shape(), {0.16, 0.5, 0.5}, {0.32, -0.1, 0.16}, DARK);
    });
    b.rod(0.13, 0.3, {0, -0.16, -0.5}, DRILL, 0.1);
}

void ewar(HullBuilder& b) {
    b.ball({0.46, 0.76, 0.9}, {0, 0, 0}, HULL);
    // The W / H factor makes the hoop a circle in hull units. For these hulls it is 2.1 / 0.9, so
    // 0.96 of the width becomes about 2.24 of the height.
    b.hoop(0.96, 0.96 * b.W / b.H, {0, 0, -0.06}, LIGHT, 0.05);
    b.hoop(0.88, 0.88 * b.W / b.H, {0, 0, -0.06}, ACCENT, 0.02);
    b.both([&] { b.box({0.3, 0.1, 0.06}, {0.32, 0, -0.06}, DARK); });
}

void repair(HullBuilder& b) {
    b.ball({0.5, 0.9, 0.84}, {0, 0, 0.04}, LIGHT);
    // The bars of the cross come out nearly equal only because width and length are close, 2.1 and
    // 2 radii.
    b.box({0.24, 0.04, 0.08}, {0, 0.46, 0.04}, ACCENT);
    b.box({0.08, 0.04, 0.24}, {0, 0.46, 0.04}, ACCENT);
    b.both([&] { // arms with a torch each
        b.rod(0.06, 0.6, {0.3, -0.1, -0.24}, DARK);
        b.ball({0.1, 0.1 * b.W / b.H, 0.1}, {0.3, -0.1, -0.55}, HOT);
        b.put(nacelle_shape(), {0.16, 0.5, 0.44}, {0.32, -0.05, 0.2}, TRIM);
    });
}

void hive(HullBuilder& b) {
    b.ball({0.44, 0.8, 0.6}, {0, 0, 0.16}, HULL);
    b.ball({0.34, 0.6, 0.4}, {0, 0.05, -0.26}, DARK);
    b.both([&] {
        b.put(blade_shape(), {0.34, 0.06, 0.7}, {0.28, 0.28, 0.2}, TRIM, {0, 32, 0}); // wings
        // The legs fan out from front to back, with turns of 50, -10 and -70 degrees. Writing 50.0
        // makes the value a double, since braces refuse to narrow an int variable.
        for (int i = 0; i < 3; ++i)
            b.put(blade_shape(), {0.05, 0.2, 0.4}, {0.3, -0.24, 0.2 * i - 0.2}, DARK, {20, 50.0 - 60 * i, 0});
    });
}

// The common base of the four fighter bodies, which call it first and add wings or weapons. It has
// no row of its own in the table.
void fighter(HullBuilder& b) {
    b.bow({0.3, 0.8, 0.6}, {0, 0, -0.2}, HULL);
    b.block({0.3, 0.8, 0.46}, {0, 0, 0.26}, HULL);
    b.put(canopy_shape(), {0.14, 0.4, 0.26}, {0, 0.4, 0}, GLASS);
    b.both([&] { b.put(nacelle_shape(), {0.15, 0.6, 0.5}, {0.2, -0.05, 0.2}, LIGHT); });
}

void assault(HullBuilder& b) {
    fighter(b);
    wings(b, 0.5, 10, -0.1);
    b.both([&] {
        gun(b, {0.3, -0.2, -0.1}, 0.05, 0.6);
        gun(b, {0.42, -0.2, 0}, 0.05, 0.5);
    });
}

void lance(HullBuilder& b) {
    fighter(b);
    wings(b, 0.4, 30);
    gun(b, {0, -0.4, -0.14}, 0.11, 1.1);
    // The rings sit on the barrel at z 0.1, -0.1 and -0.3; the barrel itself runs from 0.41 to
    // -0.69.
    for (int i = 0; i < 3; ++i) b.rod(0.17, 0.05, {0, -0.4, 0.1 - 0.2 * i}, TRIM);
}

void torpedo(HullBuilder& b) {
    fighter(b);
    wings(b, 0.56, 4, 0.05);
    b.both([&] {
        for (const double x : {0.24, 0.4}) {
            // The casing ends at 0.04 - 0.28 = -0.24, exactly where the warhead begins, so a
            // change of length must move the other part too.
            b.rod(0.1, 0.56, {x, -0.3, 0.04}, LIGHT);
            b.rod(0.1, 0.12, {x, -0.3, -0.3}, ACCENT, 0.2);
        }
    });
}

void interceptor(HullBuilder& b) {
    fighter(b);
    b.both([&] { // four blades, crossed
        // The sign flips the height and the roll together, which makes the blades cross instead of
        // lying parallel.
        for (const double side : {1.0, -1.0}) {
            b.put(arrow_shape(), {0.46, 0.1, 0.44}, {0.28, side * 0.3, 0.2}, TRIM, {0, -24, side * 26});
            gun(b, {0.42, side * 0.52, 0.16}, 0.05, 0.6);
        }
    });
}

HullShape build(const DroneDef& drone) {
    static constexpr struct {
        std::string_view model;
        void (*build)(HullBuilder&);
    } BODIES[] = {{"light", light},
                  {"medium", medium},
                  {"heavy", heavy},
                  {"mining", mining},
                  {"ewar", ewar},
                  {"repair", repair},
                  {"hive", hive},
                  {"fighter_assault", assault},
                  {"fighter_lance", lance},
                  {"fighter_torpedo", torpedo},
                  {"fighter_interceptor", interceptor}};
    const double r = drone.radius;
    const HullDef hull{.id = drone.id,
                       .radius = r,
                       .color = {0.5, 0.53, 0.56},
                       .accent = drone.color,
                       .engine = drone.color,
                       .model = {.style = "drone", .len = 2 * r, .w = 2.1 * r, .h = 0.9 * r}};
    HullBuilder b(hull);
    // Looks up by model, not id, so several drones can share a body. An unknown model falls back
    // to the light one.
    const auto* body = std::ranges::find(BODIES, drone.model, [](const auto& known) { return known.model; });
    (body == std::end(BODIES) ? light : body->build)(b);
    // Eye and nozzle are sized by the radius alone and look alike on each body. Positions are
    // shares, hence the division by H and L.
    b.put_round(MeshGen::sphere(0.22 * r, 16), {0, 0.2 * r / b.H, -0.65 * r / b.L}, HOT);
    b.put_round(MeshGen::cyl(0.2 * r, 0.26 * r, 0.4 * r), {0, 0, 0.35}, DARK, {90, 0, 0});
    HullShape shape = b.finish();
    shape.glow = MeshGen::sphere(0.2 * r, 14);
    shape.glow_paint = MeshGen::glow(drone.color, 4);
    // Engine positions are in hull units, not shares. The nozzle is centred at 0.35 of a length of
    // 2 radii and spans 0.5 to 0.9 radii, so 0.85 lies just inside its rear end.
    shape.engines = {{0, 0, 0.85 * r}};
    return shape;
}

} // namespace

MeshGen::Model MeshGen::drone_model(DroneRef drone, ShipFaction owner) {
    Model model = load_glb(strf("drone_%s", drone->model));
    if (!model) {
        static std::unordered_map<std::string, HullShape> built;
        // Keyed by id, not model, because radius and colour are built into the shape. The lookup
        // inserts an empty entry, and a missing body then tells that it has yet to be built.
        HullShape& shape = built[std::string(drone->id)];
        if (!shape.body) shape = build(*drone);
        model = shape.make();
    }
    // A pirate with a drone that anybody could buy.
    if (owner == ShipFaction::PIRATE && !drone->npc)
        part(*model, sphere(0.18 * drone->radius, 12), {0, 0.45 * drone->radius, 0}, {}, glow({1, 0.25, 0.15}, 4));
    return model;
}

} // namespace kt
