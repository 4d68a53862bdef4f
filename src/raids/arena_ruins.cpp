/*
 * Builds ruins that ships can fly through and sets them around an arena's center. A raid's faction
 * picks one of three kinds, each made once and then shared: a body of many parts, and lamps kept
 * as a mesh of their own so that they can be given the glowing material. `add_ruins` puts five in
 * a row along z and seven in an arc across from it. Both meshes of a piece get the same place and
 * turn, so the lamps stay on the body.
 */
#include "raids/arena_ruins.h"

#include "engine/base/random.h"
#include "engine/render/light.h"
#include "raids/raid_data.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

namespace kt {

namespace {

using M = MeshGen;

// One piece of an avenue, open along z; ships fly through at its origin.
struct Ruin {
    MeshRef body, lamps;
    Color light;
};

// ---- the hive: ribs, and eggs that cling to them

constexpr double RIB_WIDE = 430, RIB_HIGH = 470;

// From its root, deep on the right, over the way and down to a point.
Vec3 along_rib(double t) {
    // An arc of an ellipse from -58 to 98 degrees. It starts at about (228, -399) and ends at
    // (-60, 465), past the middle, so a rib and its mirror image cross at the top.
    const double angle = radians(lerp(-58, 98, t));
    return {RIB_WIDE * std::cos(angle), RIB_HIGH * std::sin(angle), 0};
}

MeshRef rib() {
    return Mesh::displaced(*Mesh::sphere(1, 12, 40), [](const Vec3& v) {
        // The sphere's height becomes the way along the rib, -1 the root and 1 the point; its x
        // and z become the cross-section.
        const double t = (v.y + 1) / 2, round = std::hypot(v.x, v.z);
        const Vec3 at = along_rib(t), ahead = normalized(along_rib(t + 0.01) - at), out = glm::cross(ahead, -FORWARD);
        // A radius of 50 at the root and less than 5 at the point, with some seven swellings of up
        // to 16 percent on the way.
        const double knots = 1 + 0.16 * std::sin(46 * t), thick = (4 + 46 * std::pow(1 - t, 0.8)) * knots;
        // Pushes each ring out to the full radius, half as far again along z. Within 0.2 of the
        // axis the push shrinks, 0.1 giving half of it, which closes the ends; on the axis itself
        // there is no direction to push.
        return round < 1e-6 ? at : at + (out * v.x + Vec3(0, 0, 1.5 * v.z)) * (thick / std::max(round, 0.2));
    });
}

Ruin hive_ribs() {
    PartKit kit;
    std::vector<MeshPart> eggs;
    Random random(3);
    const MaterialRef bone = lit_material({0.24, 0.23, 0.17}, 0.1, 0.7), skin = lit_material({0.1, 0.14, 0.08}, 0.3, 0.5);
    kit.both([&] {
        kit.add(rib(), Vec3(0), bone);
        for (int i = 0; i < 4; ++i) { // what it is grown together with
            const Vec3 at = along_rib(0.04 + 0.1 * i);
            kit.add(M::shared_rock(static_cast<uint32_t>(i)), at + Vec3(28, 0, 0), skin, {0, 50.0 * i, 0},
                    Vec3(60 - 10 * i));
        }
    });
    for (const double side : {-1.0, 1.0})
        for (int i = 0; i < 16; ++i) {
            const Vec3 at = along_rib(random.range(0, 0.55)) + random.direction() * random.range(36, 52);
            const double size = random.range(5, 13);
            eggs.push_back({.mesh = M::sphere(1), .position = {side * at.x, at.y, at.z}, .scale = Vec3(size)});
        }
    return {kit.finish(60), Mesh::merged(std::move(eggs)), {0.55, 1.0, 0.3}};
}

// ---- the cartel: walls of strongboxes, each with a door that somebody left open

Ruin vault_gate() {
    PartKit kit;
    std::vector<MeshPart> lamps;
    const MaterialRef steel = lit_material({0.2, 0.2, 0.22}, 0.8, 0.4), plate = lit_material({0.36, 0.35, 0.35}, 0.8, 0.35),
                      brass = lit_material({0.6, 0.42, 0.18}, 0.9, 0.3);
    kit.both([&] {
        kit.add(M::box(90, 900, 150), {430, 0, 0}, steel);
        // Their centers run from -407 to 407, even about the middle, and 62 high on a step of 74
        // leaves gaps of 12. They stand 7 out of the wall, whose face is at 385.
        for (int row = 0; row < 12; ++row) // strongboxes
            for (const double z : {-46.0, 0.0, 46.0}) kit.add(M::box(12, 62, 40), {384, 74.0 * row - 407, z}, plate);
        kit.add(M::box(120, 40, 180), {430, 460, 0}, plate);
        kit.add(M::box(120, 40, 180), {430, -460, 0}, plate);
    });
    kit.add(M::box(780, 70, 110), {0, 440, 0}, steel);
    kit.add(M::box(780, 70, 110), {0, -440, 0}, steel);
    // The door, swung out on its hinges.
    const Vec3 turn(0, 62, 0), hinge(470, 0, 190);
    // Takes a place measured from the door's middle to the gate, so that parts can be laid out as
    // if the door were straight.
    const auto on_door = [&](const Vec3& at) { return hinge + rotation_deg(turn) * at; };
    kit.add(M::cyl(200, 200, 46, 48), on_door({0, 0, 0}), plate, {90, turn.y, 0});
    kit.add(M::cyl(150, 150, 60, 48), on_door({0, 0, 0}), steel, {90, turn.y, 0});
    kit.add(Mesh::torus(62, 76, 32, 8), on_door({0, 0, 44}), brass, {90, turn.y, 0});
    for (int i = 0; i < 12; ++i) {
        const double angle = TAU * i / 12;
        const Vec3 way(std::cos(angle), std::sin(angle), 0);
        kit.add(M::cyl(11, 11, 60, 10), on_door(way * 205.0), brass, {0, turn.y, degrees(angle) - 90});
        // Each bar runs through the wheel's middle, so halving 0, 120 and 240 degrees gives 0, 60
        // and 120: three bars, six even spokes.
        if (i % 4 == 0) kit.add(M::cyl(5, 5, 140, 8), on_door({0, 0, 44}), brass, {0, turn.y, degrees(angle) / 2});
    }
    for (const double side : {-1.0, 1.0})
        for (int i = 0; i < 9; ++i)
            lamps.push_back({.mesh = M::box(6, 10, 6), .position = {side * 376, 100.0 * i - 400, 78}});
    return {kit.finish(60), Mesh::merged(std::move(lamps)), {1.0, 0.3, 0.2}};
}

// ---- the choir: the arches of a nave, with candles

Ruin cathedral_arch() {
    PartKit kit;
    std::vector<MeshPart> candles;
    const MaterialRef stone = lit_material({0.5, 0.46, 0.4}, 0.05, 0.9), gold = lit_material({0.75, 0.55, 0.22}, 0.9, 0.3);
    static constexpr double HALF = 380, SPRING = 120, REACH = 620; // where the arcs begin, and their radius
    static constexpr int STONES = 14;
    // An arc's center lies beyond the middle, at x -240, so it gets to x 0 where the cosine is 240
    // / 620, at about 67 degrees. The two arcs meet there in a point.
    const double tip = std::acos((REACH - HALF) / REACH);
    kit.both([&] {
        for (const Vec3 at : {Vec3(0), Vec3(22, 0, 22), Vec3(22, 0, -22), Vec3(-18, 0, 0)})
            kit.add(M::cyl(15, 15, 560, 10), {HALF + at.x, SPRING - 280, at.z}, stone);
        kit.add(M::box(90, 26, 90), {HALF, SPRING, 0}, gold);
        kit.add(M::box(100, 50, 100), {HALF, SPRING - 570, 0}, stone);
        kit.add(M::cyl(2, 26, 260, 4), {HALF + 50, SPRING + 150, 0}, stone); // a pinnacle
        for (int i = 0; i < STONES; ++i) {
            const double angle = tip * (i + 0.5) / STONES;
            const Vec3 at(HALF - REACH + REACH * std::cos(angle), SPRING + REACH * std::sin(angle), 0);
            kit.add(M::box(46, 1.1 * REACH * tip / STONES, 60), at, stone, {0, 0, degrees(angle)});
            kit.add(M::box(8, 1.1 * REACH * tip / STONES, 70), at - Vec3(24, 0, 0), gold, {0, 0, degrees(angle)});
        }
    });
    const double top = SPRING + REACH * std::sin(tip);
    kit.add(Mesh::torus(60, 72, 48, 8), {0, top - 190, 0}, gold, {90, 0, 0}); // a rose window
    kit.around(1, [&] {
        // Bars through the middle need only half a turn: 8 steps of 22.5 degrees make 16 spokes.
        for (int i = 0; i < 8; ++i) kit.add(M::box(5, 130, 5), {0, top - 190, 0}, gold, {0, 0, 22.5 * i});
    });
    for (const double side : {-1.0, 1.0})
        for (int i = 0; i < 5; ++i)
            candles.push_back({.mesh = M::cyl(1.5, 4, 18, 8), .position = {side * (HALF - 40 + 20 * i), SPRING + 24, 52}});
    return {kit.finish(60), Mesh::merged(std::move(candles)), {1.0, 0.8, 0.45}};
}

// Any faction other than the two named gets the arch. The first call builds all three kinds.
const Ruin& ruin_of(std::string_view faction) {
    static const Ruin ribs = hive_ribs(), gate = vault_gate(), arch = cathedral_arch();
    return faction == "hive" ? ribs : faction == "syndicate" ? gate : arch;
}

} // namespace

void add_ruins(Node& arena, const Vec3& center, const RaidDef& raid, Random& random) {
    const Ruin& ruin = ruin_of(raid.faction);
    const MaterialRef glow = M::glow(ruin.light, 3);
    const auto put = [&](const Vec3& at, double yaw, double lean) {
        const Vec3 turn(random.range(-lean, lean), yaw, random.range(-lean, lean));
        M::part(arena, ruin.body, center + at, turn, nullptr);
        M::part(arena, ruin.lamps, center + at, turn, glow);
    };
    for (int i = 0; i < 5; ++i) {
        // 2080, 1790, 1500, 1210 and 920; the second and fourth get a light.
        const double z = 2080 - 290 * i;
        put({0, 0, z}, 0, 4);
        if (i % 2) arena.add<Light>(Light::Kind::POINT, ruin.light, 1.5, 900).set_position(center + Vec3(0, -200, z));
    }
    for (int i = -3; i <= 3; ++i) {
        const double angle = radians(26 * i);
        // From -78 to 78 degrees on the side of negative z. The yaw turns each opening toward the
        // center.
        put(Vec3(std::sin(angle), 0, -std::cos(angle)) * 1800.0, -26 * i, 9);
    }
}

} // namespace kt
