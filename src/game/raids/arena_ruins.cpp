/*
 * Models ruins out of simple shapes and sets them up in an arena. Each of the three sets is a
 * Ruin, built on first use and kept in a function's static, so later arenas share its meshes.
 * ruin_of picks the set by faction; ruins_radius and add_ruins both go through it and so agree on
 * the size. In the pieces, what stands inside kit.both is written for the right side and serves
 * both.
 */
#include "game/raids/arena_ruins.h"

#include "engine/base/random.h"
#include "engine/render/light.h"
#include "game/raids/raid_data.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

namespace kt {

namespace {

using M = MeshGen;

// Pieces open along z; ships fly through at their origin.
struct Ruin {
    MeshRef gate; // over the way
    MeshRef end; // behind the boss
    Color light;
    double size = 1; // of the end, and of the circle on which it stands
};

constexpr double PLATES = 60; // size of the pattern on metal

// ---- the hive: ribs, and the eggs that cling to them

// From its root, deep on the right, over the way and down to a point.
Vec3 along_rib(double t) {
    // `t` from 0 to 1 runs from -62 to 100 degrees: the curve starts at (202, -415), is widest at
    // x = 430 near t = 0.38, and ends at (-75, 463), past the middle.
    const double angle = radians(lerp(-62, 100, t));
    return {430 * std::cos(angle), 470 * std::sin(angle), 0};
}

MeshRef rib() {
    // Bends a unit sphere into the rib: a vertex's y becomes `t` along the curve, its x and z the
    // cross-section.
    return Mesh::displaced(*Mesh::sphere(1, 12, 72), [](const Vec3& v) {
        const double t = (v.y + 1) / 2, round = std::hypot(v.x, v.z);
        const Vec3 at = along_rib(t), ahead = normalized(along_rib(t + 0.01) - at), out = glm::cross(ahead, -FORWARD);
        const double root = std::sqrt(std::min(1.0, 12 * t)), knots = 1 + 0.09 * std::sin(52 * t);
        // Dividing by `round` undoes the sphere's own taper, so the thickness follows this formula
        // alone: 3 + 30 * 0.57 = 20 at t = 0.5, before the knots. The 0.1 prevents a division by
        // zero at the poles, where the ends close.
        const double thick = root * knots * (3 + 30 * std::pow(1 - t, 0.8)) / std::max(round, 0.1);
        return at + (out * v.x + Vec3(0, 0, 1.6 * v.z)) * thick;
    });
}

MeshRef egg_ribs() {
    PartKit kit;
    Random random(3);
    const MaterialRef bone = M::stone({0.42, 0.38, 0.3}, 90), resin = lit_material({0.1, 0.14, 0.06}, 0, 0.9),
                      egg = lit_material({0.16, 0.42, 0.05}, 0, 0.3);
    egg->emission = 2.5;
    kit.both([&] {
        kit.add(rib(), Vec3(0), bone);
        for (int i = 0; i < 5; ++i) { // what grows on them
            // Five clumps from t = 0.02 to 0.46, shrinking from 60 to 28, and pushed 4 percent
            // outwards, away from the ships' way.
            const Vec3 at = along_rib(0.02 + 0.11 * i);
            const double size = 60 - 8 * i;
            kit.add(M::sphere(1, 28), at * 1.04, resin, {0, 50.0 * i, 20}, Vec3(0.8, 1.2, 0.95) * size);
            for (int k = 0; k < 8; ++k) {
                Vec3 way = random.direction();
                way.z = std::abs(way.z); // towards those who come
                kit.add(M::sphere(1, 16), at * 1.04 + way * size, egg, {}, Vec3(random.range(0.1, 0.27) * size));
            }
        }
    });
    return kit.finish(PLATES);
}

const Ruin& hive() {
    static const MeshRef ribs = egg_ribs();
    static const Ruin made{ribs, ribs, {0.55, 1.0, 0.3}};
    return made;
}

// ---- the cartel: walls of strongboxes, and the doors behind which the rest lies

const MaterialRef STEEL = lit_material({0.1, 0.1, 0.11}, 0.7, 0.45), PLATE = lit_material({0.2, 0.19, 0.19}, 0.8, 0.4),
                  BRASS = lit_material({0.5, 0.33, 0.13}, 0.9, 0.3), ALARM = glow_material({1.0, 0.3, 0.2}, 3);

// The opening is 770 wide, between post faces at x = 385 and -385, and 810 high, between beam
// faces at y = 405 and -405. Gate and door are fitted to these numbers.
void add_vault_frame(PartKit& kit) {
    kit.both([&] {
        kit.add(M::box(90, 900, 150), {430, 0, 0}, STEEL);
        kit.add(M::box(120, 40, 180), {430, 460, 0}, PLATE);
        kit.add(M::box(120, 40, 180), {430, -460, 0}, PLATE);
        for (int i = 0; i < 9; ++i) kit.add(M::box(6, 10, 6), {386, 100.0 * i - 400, 78}, ALARM);
    });
    kit.add(M::box(780, 70, 110), {0, 440, 0}, STEEL);
    kit.add(M::box(780, 70, 110), {0, -440, 0}, STEEL);
}

MeshRef vault_gate() {
    PartKit kit;
    add_vault_frame(kit);
    kit.both([&] {
        for (int row = 0; row < 12; ++row)
            for (const double z : {-46.0, 0.0, 46.0}) {
                kit.add(M::box(12, 62, 40), {384, 74.0 * row - 407, z}, PLATE);
                kit.add(M::box(6, 5, 14), {376, 74.0 * row - 392, z}, BRASS);
            }
    });
    return kit.finish(PLATES);
}

MeshRef vault_door() {
    PartKit kit;
    add_vault_frame(kit);
    kit.add(M::box(780, 820, 40), {0, 0, -30}, STEEL);
    // Cylinders and rings stand along y until the 90 degrees around x lay their axis along z. The
    // discs and the hub reach forward to 35, 55 and 105, so each shows in front of the last.
    kit.add(M::cyl(360, 360, 70, 64), Vec3(0), PLATE, {90, 0, 0});
    kit.add(M::cyl(250, 270, 90, 64), {0, 0, 10}, STEEL, {90, 0, 0});
    kit.add(Mesh::torus(296, 304, 96, 6), {0, 0, 36}, ALARM, {90, 0, 0});
    kit.add(Mesh::torus(118, 140, 48, 10), {0, 0, 84}, BRASS, {90, 0, 0});
    kit.add(M::cyl(34, 34, 70, 16), {0, 0, 70}, BRASS, {90, 0, 0});
    for (int i = 0; i < 16; ++i) {
        const double angle = TAU * i / 16;
        const Vec3 way(std::cos(angle), std::sin(angle), 0);
        kit.add(M::cyl(14, 14, 70, 12), way * 375.0 + Vec3(0, 0, 20), BRASS, {0, 0, degrees(angle) - 90}); // bolts
        if (i < 3) kit.add(M::cyl(7, 7, 260, 8), {0, 0, 84}, BRASS, {0, 0, 60.0 * i});
    }
    return kit.finish(PLATES);
}

// ---- the choir: the arches of a nave, with candles, and windows for those who have no sun

// Just smooth enough to be plated: the seams of the plates are those of its blocks.
const MaterialRef STONE = lit_material({0.46, 0.44, 0.41}, 0, 0.84), GOLD = lit_material({0.55, 0.42, 0.2}, 0.9, 0.12),
                  CANDLE = glow_material({1.0, 0.8, 0.45}, 3);
constexpr double SPRING = 120, SPAN = 380, ARC = 620; // height at which the arcs begin, half their span, their radius

void add_arch(PartKit& kit) {
    static constexpr int STONES = 14;
    // The arc is centred at x = 380 - 620 = -240 and meets its mirror image at x = 0, after 67
    // degrees. A stone's share of it is 52 long; the extra tenth gives 57 and closes the gaps on
    // the outer side, where the share is 54.
    const double tip = std::acos((ARC - SPAN) / ARC), length = 1.1 * ARC * tip / STONES;
    kit.both([&] {
        for (const Vec3 at : {Vec3(0), Vec3(24, 0, 24), Vec3(24, 0, -24), Vec3(-20, 0, 0)})
            kit.add(tower(14, 17, 560, 8), {SPAN + at.x, SPRING - 280, at.z}, STONE);
        kit.add(M::box(96, 20, 96), {SPAN, SPRING, 0}, GOLD);
        kit.add(M::box(110, 50, 110), {SPAN, SPRING - 570, 0}, STONE);
        kit.add(tower(1, 26, 300, 8), {SPAN + 46, SPRING + 150, 0}, STONE); // a pinnacle
        for (int i = 0; i < STONES; ++i) {
            const double angle = tip * (i + 0.5) / STONES;
            const Vec3 at(SPAN - ARC + ARC * std::cos(angle), SPRING + ARC * std::sin(angle), 0);
            kit.add(M::box(50, length, 60), at, STONE, {0, 0, degrees(angle)});
            kit.add(M::box(6, length, 68), at - Vec3(26, 0, 0), GOLD, {0, 0, degrees(angle)});
        }
        for (int i = 0; i < 5; ++i) kit.add(M::cyl(1.5, 4, 20, 8), {SPAN - 36.0 + 18 * i, SPRING + 20, 44}, CANDLE);
    });
}

MeshRef rose_window() {
    PartKit kit;
    add_arch(kit);
    static constexpr Color PANES[] = {{0.9, 0.25, 0.2}, {0.25, 0.4, 0.95}, {0.95, 0.7, 0.25}};
    const Vec3 middle(0, 210, 0);
    kit.add(Mesh::torus(222, 244, 96, 8), middle, GOLD, {90, 0, 0});
    kit.add(Mesh::torus(112, 124, 64, 8), middle, GOLD, {90, 0, 0});
    kit.add(M::cyl(40, 40, 6, 24), middle, M::glow(PANES[2], 1.4), {90, 0, 0});
    for (int i = 0; i < 12; ++i) {
        const double angle = 30 * i;
        const Vec3 way(-std::sin(radians(angle)), std::cos(radians(angle)), 0);
        // Flattened to a tenth along z, the cones become panes. These fill 47 to 109 from the
        // middle and the next ones 130 to 214, in the gaps between hub, inner ring and outer ring.
        kit.add(M::cyl(26, 12, 62, 8), middle + way * 78.0, M::glow(PANES[i % 2], 0.9), {0, 0, angle}, {1, 1, 0.1});
        kit.add(M::cyl(44, 26, 84, 8), middle + way * 172.0, M::glow(PANES[(i + 1) % 3], 0.9), {0, 0, angle},
                {1, 1, 0.1});
        // Half a step, 15 degrees, puts the bars between the panes; they run from 28 to 232, from
        // the hub to the outer ring.
        kit.add(M::box(7, 204, 12), middle + rotation_deg({0, 0, 15}) * way * 130.0, GOLD, {0, 0, angle + 15});
    }
    return kit.finish(PLATES);
}

MeshRef arch() {
    PartKit kit;
    add_arch(kit);
    return kit.finish(PLATES);
}

const Ruin& vaults() {
    static const Ruin made{vault_gate(), vault_door(), {1.0, 0.3, 0.2}, 1.6}; // ships circle inside
    return made;
}

const Ruin& nave() {
    static const Ruin made{arch(), rose_window(), {1.0, 0.8, 0.45}};
    return made;
}

const Ruin& ruin_of(const RaidDef& raid) {
    return raid.faction == "hive" ? hive() : raid.faction == "syndicate" ? vaults() : nave();
}

} // namespace

double ruins_radius(const RaidDef& raid) { return 1900 * ruin_of(raid).size; }

void add_ruins(Node& arena, const Vec3& center, const RaidDef& raid, Random& random) {
    const Ruin& ruin = ruin_of(raid);
    const auto put = [&](const MeshRef& piece, const Vec3& at, double yaw, double lean, double size) {
        const double pitch = random.range(-lean, lean);
        M::part(arena, piece, center + at, {pitch, yaw, random.range(-lean, lean)}, nullptr, Vec3(size));
    };
    for (int i = 0; i < 5; ++i) {
        // Gates stand at z = 2080 down to 920, which leaves the middle free.
        const double z = 2080 - 290 * i;
        put(ruin.gate, {0, 0, z}, 0, 4, 1);
        if (i % 2) arena.add<Light>(Light::Kind::POINT, ruin.light, 1.5, 900).set_position(center + Vec3(0, -200, z));
    }
    for (int i = -3; i <= 3; ++i) {
        const double angle = radians(26 * i);
        // The yaw opposes the angle so that a piece faces the middle: with size 1 and i = 1 it
        // stands at (833, 0, -1708), turned by -26 degrees. Radius and piece grow by the same
        // size, so neighbours stay equally close for their width.
        put(ruin.end, Vec3(std::sin(angle), 0, -std::cos(angle)) * ruins_radius(raid), -26 * i, 5, ruin.size);
    }
}

} // namespace kt
