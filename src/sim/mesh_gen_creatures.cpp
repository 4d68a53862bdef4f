/*
 * Shapes five large creatures by sending primitives to a HullBuilder, with build_creature choosing
 * the body by hull id. Sizes and positions are mostly shares of the hull's width, height and
 * length, with the head towards negative z and y upwards. Small helpers place round sacs, eye
 * clusters and jointed legs, and the bodies share them. Each body ends by setting b.top, which is
 * in hull units and not a share, so it is multiplied by b.H.
 */
#include "sim/mesh_gen_hulls.h"

namespace kt {

namespace {

using enum Paint;

// A ball as wide as this share of the hull, whatever the hull's shape.
void sac(HullBuilder& b, double size, const Vec3& at, Paint paint) {
    // Dividing by H and L cancels the stretch of those axes. With W 20, H 10 and L 40, a size of
    // 0.1 becomes 0.1, 0.2 and 0.05, which is 2 units along each axis.
    b.ball({size, size * b.W / b.H, size * b.W / b.L}, at, paint);
}

// Three eyes a side.
void eyes(HullBuilder& b, double size, const Vec3& at) {
    b.both([&] {
        // The balls stay round, but the offsets between them are plain shares, so the cluster
        // spreads with the hull's proportions. The two smaller eyes sit slightly further back.
        sac(b, size, at, HOT);
        sac(b, 0.7 * size, at + Vec3(0.7 * size, 0.5 * size, 0.02), HOT);
        sac(b, 0.6 * size, at + Vec3(0.2 * size, 0.9 * size, 0.03), HOT);
    });
}

// A leg with a knee.
void leg(HullBuilder& b, const Vec3& hip, const Vec3& knee, const Vec3& foot, double thickness) {
    b.both([&] {
        // Both limbs use the same knee point, so moving it bends the leg without opening a gap.
        b.limb(hip, knee, thickness, DARK, 0.7);
        b.limb(knee, foot, 0.8 * thickness, LIGHT, 0.08);
    });
}

// A beetle: two wing cases, and light in the gap between them.
void guardian(HullBuilder& b) {
    b.ball({0.9, 0.7, 0.9}, {0, -0.12, 0.02}, DARK);
    // The strip's top is 0.36 + 0.2 / 2 = 0.46, the same share that b.top uses below. At that
    // height the rounded cases have curved away to about x 0.08 on each side, so a strip 0.05 wide
    // still shows.
    b.box({0.05, 0.2, 0.62}, {0, 0.36, 0.1}, HOT);
    b.both([&] {
        b.ball({0.66, 1.16, 0.8}, {0.3, 0.02, 0.08}, HULL);
        b.limb({0.3, 0.54, -0.2}, {0.36, 0.56, 0.3}, 0.08, TRIM, 0.4);
        b.limb({0.56, 0.3, -0.14}, {0.6, 0.3, 0.34}, 0.08, TRIM, 0.4);
    });
    b.ball({0.5, 0.6, 0.24}, {0, -0.08, -0.36}, LIGHT);
    b.limb({0, 0.1, -0.4}, {0, 0.44, -0.62}, 0.2, LIGHT, 0.7); // a horn that forks
    // The prongs start at y 0.42, a little below the horn's end at 0.44, which buries their roots
    // in it.
    b.both([&] { b.limb({0.02, 0.42, -0.6}, {0.26, 0.9, -0.74}, 0.14, LIGHT); });
    eyes(b, 0.1, {0.16, -0.02, -0.46});
    for (const double z : {-0.2, 0.04, 0.28}) leg(b, {0.4, -0.2, z}, {0.82, -0.2, z - 0.04}, {0.9, -0.7, z}, 0.1);
    b.top = 0.46 * b.H;
}

// A spider that carries its young.
void brood_warden(HullBuilder& b) {
    b.ball({0.5, 0.56, 0.4}, {0, -0.08, -0.2}, HULL);
    b.ball({0.8, 1.0, 0.56}, {0, 0.12, 0.2}, HULL);
    for (int i = 0; i < 11; ++i) { // eggs on its back
        // Turning 137.5 degrees per egg keeps neighbours from lining up, and the square root
        // spreads them evenly by area instead of crowding the middle. The half keeps out between
        // about 0.21 and 0.98.
        const double angle = radians(i * 137.5), out = std::sqrt((i + 0.5) / 11);
        const double x = 0.34 * out * std::cos(angle), z = 0.2 * out * std::sin(angle);
        // Follows the curve of the abdomen, whose centre is at y 0.12 and half height is 0.5. The
        // first egg sits near y 0.61 and the last near 0.41. As out stays below 1, the root never
        // gets a negative number.
        sac(b, 0.17, {x, 0.12 + 0.5 * std::sqrt(1 - 0.7 * out * out), 0.2 + z}, i % 3 ? ACCENT : HOT);
    }
    eyes(b, 0.07, {0.08, 0.06, -0.38});
    b.both([&] { b.limb({0.12, -0.2, -0.36}, {0.06, -0.4, -0.54}, 0.1, LIGHT, 0.05); }); // fangs
    const Vec3 feet[] = {{0.86, -0.9, -0.62}, {1.12, -0.9, -0.28}, {1.12, -0.9, 0.16}, {0.9, -0.9, 0.52}};
    for (int i = 0; i < 4; ++i) {
        const double z = -0.28 + 0.06 * i;
        // The knee is derived from the foot: 0.72 of its x, and 0.6 of the way from hip to foot in
        // z. For the first leg that gives x 0.62 and z -0.48. At y 0.86 the knees arch above the
        // abdomen, whose top is at 0.62.
        leg(b, {0.2, 0, z}, {0.72 * feet[i].x, 0.86, lerp(z, feet[i].z, 0.6)}, feet[i], 0.08);
    }
    b.top = 0.16 * b.H;
}

// A queen: a crown, and behind it a body that never stops laying.
void mother(HullBuilder& b) {
    // The rings swell to size 1 at z 0.15 and shrink again. Their centres are 0.12 to 0.15 apart
    // and each is 0.24 long, so they overlap into one body; wider spacing needs longer rings.
    const struct {
        double z, size, y;
    } rings[] = {{-0.14, 0.62, 0.02}, {0.0, 0.84, -0.05}, {0.15, 1, -0.12}, {0.3, 0.9, -0.1}, {0.42, 0.64, -0.04}};
    for (const auto& ring : rings) {
        b.ball({ring.size, 1.2 * ring.size, 0.24}, {0, ring.y, ring.z}, HULL);
        b.both([&] {
            sac(b, 0.2 * ring.size, {0.45 * ring.size, ring.y - 0.16, ring.z}, ACCENT);
            sac(b, 0.16 * ring.size, {0.46 * ring.size, ring.y + 0.16, ring.z}, ACCENT);
            // Offsets scale with the ring to keep the sac on its skin: 0.26 / 0.5 and 0.5 / 0.6,
            // squared and added, give about 0.96, where 1 is the surface.
            sac(b, 0.18 * ring.size, {0.26 * ring.size, ring.y - 0.5 * ring.size, ring.z}, HOT);
        });
    }
    b.ball({0.4, 0.5, 0.3}, {0, 0.12, -0.3}, LIGHT);
    b.ball({0.34, 0.44, 0.16}, {0, 0.2, -0.44}, HULL);
    eyes(b, 0.07, {0.09, 0.2, -0.51});
    for (int i = 0; i < 4; ++i) // the crown
        b.both([&] {
            const double out = 0.08 + 0.2 * i;
            // Prongs fan out from the middle and get lower: the first pair ends at x 0.1 and y
            // 1.34, the last at x 0.88 and y 0.74.
            b.limb({0.04 + 0.03 * i, 0.3, -0.4}, {out * 1.3, 1.34 - 0.2 * i, -0.3 + 0.015 * i}, 0.07,
                   i % 2 ? TRIM : LIGHT);
        });
    leg(b, {0.16, 0, -0.34}, {0.5, 0.1, -0.46}, {0.36, -0.5, -0.66}, 0.08);
    leg(b, {0.16, 0, -0.26}, {0.76, 0.1, -0.32}, {0.84, -0.7, -0.46}, 0.08);
    b.top = 0.5 * b.H;
}

// A scorpion.
void colossus(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.5, .height = 0.5},
                  {.z = -0.2, .width = 0.95, .height = 0.95, .side = 0.2},
                  {.z = 0.2, .side = 0.2},
                  {.z = 0.5, .width = 0.5, .height = 0.6}}),
          {0.66, 0.62, 0.84}, {0, -0.1, 0.06}, HULL);
    // Plates are 0.2 long at steps of 0.13, so each covers 0.07 of the next. The middle one is
    // widest at 0.6, and the end ones are 0.54.
    for (int i = 0; i < 5; ++i) // plates that overlap
        b.put(arrow_shape(), {0.6 - 0.03 * std::abs(i - 2), 0.16, 0.2}, {0, 0.2, -0.22 + 0.13 * i},
              i % 2 ? LIGHT : DARK);
    eyes(b, 0.06, {0.1, 0.0, -0.36});
    b.both([&] {
        // An arm, and two fingers that close on a ship.
        b.limb({0.24, -0.1, -0.24}, {0.78, 0.04, -0.3}, 0.13, DARK, 1);
        b.limb({0.78, 0.04, -0.28}, {0.74, -0.04, -0.5}, 0.15, DARK, 1.2);
        b.ball({0.36, 0.44, 0.2}, {0.72, -0.04, -0.54}, HULL);
        b.limb({0.82, -0.04, -0.58}, {0.56, -0.04, -0.82}, 0.17, LIGHT, 0.06);
        b.limb({0.6, -0.04, -0.58}, {0.46, -0.04, -0.77}, 0.12, LIGHT, 0.06);
        sac(b, 0.1, {0.72, 0.18, -0.54}, ACCENT);
    });
    for (const double z : {-0.08, 0.1, 0.28})
        leg(b, {0.28, -0.16, z}, {0.78, 0.16, z + 0.03}, {0.94, -0.8, z + 0.06}, 0.08);
    // The tail stands over its back.
    const Vec3 tail[] = {{0, 0, 0.42}, {0, 0.62, 0.54}, {0, 1.3, 0.5}, {0, 1.76, 0.34}, {0, 1.88, 0.14}};
    // Four limbs join five points, thinning from 0.2 to 0.14. A sac at the end of each hides the
    // kink where the next one turns.
    for (int i = 0; i < 4; ++i) {
        b.limb(tail[i], tail[i + 1], 0.2 - 0.02 * i, i % 2 ? LIGHT : HULL, 0.8);
        sac(b, 0.18 - 0.02 * i, tail[i + 1], DARK);
    }
    sac(b, 0.2, tail[4], ACCENT);
    b.limb(tail[4], {0, 1.5, -0.04}, 0.13, HOT, 0.05);
    b.top = 0.26 * b.H;
}

// A worm that is mostly mouth.
void devourer(HullBuilder& b) {
    for (int i = 0; i < 7; ++i) {
        const double size = lerp(1.12, 0.5, i / 6.0), z = lerp(-0.26, 0.42, i / 6.0);
        // Both radii come from H, so the worm stays round however wide the hull is. The rings are
        // 0.13 long at steps of about 0.113, which leaves no gaps.
        b.put_round(Mesh::cylinder(0.44 * size * b.H * 1.2, 0.5 * size * b.H * 1.2, 0.13 * b.L, 14), {0, 0, z},
                    i % 2 ? DARK : HULL, {-90, 0, 0});
        if (i % 2) continue;
        for (int k = 0; k < 5; ++k) { // spines
            // Angles count from straight up and run from -72 to 72 degrees, which keeps the belly
            // bare. The reach is in hull units, so the next line divides it by W and H to get
            // shares.
            const double angle = radians(-72 + 36 * k), reach = 0.56 * size * b.H;
            const Vec3 out(std::sin(angle) * reach / b.W, std::cos(angle) * reach / b.H, 0);
            b.limb(out + Vec3(0, 0, z), out * 1.5 + Vec3(0, 0, z + 0.1), 0.06, LIGHT, 0.05);
        }
    }
    const double lip = 0.72 * b.H;
    b.put_round(Mesh::torus(0.72 * lip, 1.08 * lip, 28, 8), {0, 0, -0.34}, LIGHT, {90, 0, 0});
    // The glowing disc is slightly wider than the ring's opening, 0.74 against 0.72 of the lip, so
    // no gap shows around the throat.
    b.put_round(Mesh::cylinder(0.74 * lip, 0.74 * lip, 0.02 * b.L, 20), {0, 0, -0.335}, HOT, {90, 0, 0});
    for (int i = 0; i < 12; ++i) { // two rows of teeth
        // Even teeth flare outwards to 1.05 of the lip and reach z -0.6; odd ones lean in to 0.5
        // and stop at -0.46. Both rows are rooted at 0.92, within the ring.
        const double angle = TAU * i / 12;
        const Vec3 out(std::sin(angle) * lip / b.W, std::cos(angle) * lip / b.H, 0);
        b.limb(out * 0.92 + Vec3(0, 0, -0.36), out * (i % 2 ? 0.5 : 1.05) - Vec3(0, 0, i % 2 ? 0.46 : 0.6),
               i % 2 ? 0.08 : 0.11, i % 2 ? TRIM : LIGHT, 0.04);
    }
    b.top = 0.5 * b.H;
    b.eng_w = 0.4 * b.W;
}

} // namespace

void build_creature(HullBuilder& b) {
    // The ids must match the hull definitions exactly. A new creature needs its row here as well
    // as its function.
    static constexpr struct {
        std::string_view id;
        void (*build)(HullBuilder&);
    } BODIES[] = {{"hive_guardian", guardian},
                  {"hive_brood", brood_warden},
                  {"hive_mother", mother},
                  {"hive_colossus", colossus},
                  {"hive_devourer", devourer}};
    for (const auto& body : BODIES)
        if (body.id == b.hull.id) return body.build(b);
    // An unknown id gets the queen's body instead of an error, so a misspelt row shows up as the
    // wrong creature.
    mother(b);
}

} // namespace kt
