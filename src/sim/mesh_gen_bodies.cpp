/*
 * Gives a hull its visible shape. `build_body` picks a builder by the style in the hull's spec,
 * and that builder adds painted parts to the HullBuilder and leaves placement values such as
 * `top`, `deck` and `eng_w` in it. Counts in the spec (pods, tanks, bays, rings, racks) set how
 * many parts are repeated, the family chooses ornaments, and the rank often decides between a
 * glass canopy and rows of lights. The shapes at the top are made once in unit size and stretched
 * anew for each use.
 */
#include "engine/render/noise.h"
#include "sim/mesh_gen_hulls.h"

namespace kt {

// Built on the first call and shared from then on, so a change here shows on every hull that uses
// it. Its sections run from the bow at z -0.5 to the stern at 0.5; the size comes from the caller.
const MeshRef& nacelle_shape() {
    static const MeshRef shape = plated({{.z = -0.5, .width = 0.55, .height = 0.5, .y = -0.05, .top = 0.8, .side = 0.3},
                                         {.z = -0.3, .width = 0.9, .height = 0.85, .side = 0.4},
                                         {.z = 0.3, .side = 0.4},
                                         {.z = 0.5, .width = 0.8, .height = 0.8, .side = 0.4}});
    return shape;
}

// Almost a point at the bow, with a width of 0.04, that opens in one straight run to the stern.
const MeshRef& arrow_shape() {
    static const MeshRef shape = plated({{.z = -0.5, .width = 0.04, .height = 0.4, .top = 1, .bottom = 1},
                                         {.z = 0.5, .top = 0.9, .bottom = 1, .side = 0}});
    return shape;
}

// Thickest at z -0.2 and down to 0.4 of that at the rear, while the width hardly changes: the
// profile of an aerofoil.
const MeshRef& wing_shape() {
    static const MeshRef shape =
        plated({{.z = -0.5, .width = 0.86, .height = 0.25, .top = 1, .bottom = 1},
                {.z = -0.2, .width = 1, .height = 1, .top = 0.94, .bottom = 0.94, .side = 0.2},
                {.z = 0.5, .width = 1, .height = 0.4, .top = 0.94, .bottom = 0.94, .side = 0.2}});
    return shape;
}

// The first two sections both have their lower edge at -0.5 (-0.45 - 0.05 and -0.05 - 0.45), where
// the fin meets the hull. The last one is lifted to -0.25, which sweeps the tip backwards.
const MeshRef& fin_shape() {
    static const MeshRef shape = plated({{.z = -0.5, .width = 0.2, .height = 0.1, .y = -0.45, .top = 1, .bottom = 1},
                                         {.z = 0.1, .width = 1, .height = 0.9, .y = -0.05, .top = 0.5, .side = 0},
                                         {.z = 0.5, .width = 0.3, .height = 0.75, .y = 0.125, .top = 0.5, .side = 0}});
    return shape;
}

// Each `y` is chosen so that `y` less half the height is -0.5, as in -0.2 - 0.3. That keeps the
// underside flat on the hull; change a height and its `y` has to follow.
const MeshRef& canopy_shape() {
    static const MeshRef shape = plated({{.z = -0.5, .width = 0.3, .height = 0.1, .y = -0.45, .side = 0},
                                         {.z = 0, .width = 1, .height = 1, .top = 0.5, .side = 0},
                                         {.z = 0.5, .width = 0.7, .height = 0.6, .y = -0.2, .top = 0.5, .side = 0}});
    return shape;
}

const MeshRef& blade_shape() {
    static const MeshRef shape =
        plated({{.z = -0.5, .width = 0.1, .height = 0.06, .side = 0},
                {.z = 0.15, .width = 1, .height = 1, .top = 0.1, .bottom = 0.1, .side = 0},
                {.z = 0.5, .width = 0.3, .height = 0.5, .top = 0.1, .bottom = 0.1, .side = 0}});
    return shape;
}

namespace {

using enum Paint;

// Lit windows under a roof.
void bridge(HullBuilder& b, const Vec3& size, const Vec3& at) {
    // The roof's lower edge lies 0.17 of the height above the middle of this block and its upper
    // edge above the block's top, so the lit part shows below the eaves.
    b.block(size, at, ACCENT);
    b.block({size.x * 1.3, size.y * 0.5, size.z * 1.3}, at + Vec3(0, size.y * 0.42, size.z * 0.05), LIGHT);
}

void wedge(HullBuilder& b) {
    b.bow({0.6, 1, 0.6}, {0, 0, -0.2}, HULL);
    b.block({0.45, 0.9, 0.45}, {0, 0, 0.27}, HULL);
    // Slightly larger than the hull block it runs around, 0.456 against 0.45. With equal sizes the
    // faces would coincide and flicker. The trim bands of the other bodies follow the same rule.
    b.block({0.456, 0.91, 0.05}, {0, 0, 0.16}, TRIM);
    b.both([&] { b.box({0.04, 0.02, 0.3}, {0.08, 0.45, 0.3}, TRIM); });
    b.block({0.22, 0.45, 0.55}, {0, 0.55, 0.05}, DARK);
    bridge(b, {0.12, 0.2, 0.12}, {0, 0.85, -0.05});
    b.top = (b.spec.turrets > 4 ? 0.47 : 0.78) * b.H; // two rows stand beside the upper deck, one on it
    b.deck = {0, 0.78, 0.3};

    b.both([&] {
        b.put(nacelle_shape(), {0.17, 0.66, 0.52}, {0.26, -0.05, 0.2}, LIGHT);
        b.put(arrow_shape(), {0.16, 0.1, 0.34}, {0.13, 0.42, -0.16}, TRIM, {0, 10, 0});
    });
    b.put(arrow_shape(), {0.3, 0.3, 0.5}, {0, -0.48, 0}, DARK);
    b.clutter({0.26, 0.27, 0.2}, 0.1, 0.4);
    b.clutter({0.16, 0.43, 0.3}, 0.08, 0.26);
    // Low ranks show a cockpit, higher ones rows of windows, which makes the larger hull look
    // larger. Several builders below end with the same choice.
    if (b.rank < 2)
        b.put(canopy_shape(), {0.15, 0.3, 0.22}, {0, 0.42, -0.27}, GLASS);
    else
        b.lights(0.35, 0, 0.2, 0.3);
}

void dart(HullBuilder& b) {
    b.bow({0.28, 1, 0.75}, {0, 0, -0.12}, HULL);
    b.block({0.2, 0.8, 0.3}, {0, 0, 0.35}, HULL);
    b.block({0.205, 0.82, 0.05}, {0, 0, 0.26}, TRIM);
    b.block({0.1, 0.25, 0.15}, {0, 0.45, -0.05}, ACCENT);
    b.eng_w = 0.25 * b.W;
    b.deck = {0, 0.4, 0.3};

    b.put(arrow_shape(), {0.62, 0.3, 0.62}, {0, -0.12, 0.06}, LIGHT);
    b.put(fin_shape(), {0.04, 0.9, 0.3}, {0, 0.75, 0.3}, TRIM);
    b.both([&] { b.put(nacelle_shape(), {0.1, 0.7, 0.36}, {0.14, -0.05, 0.26}, DARK); });
    if (b.rank < 2) b.put(canopy_shape(), {0.11, 0.4, 0.2}, {0, 0.4, -0.2}, GLASS);
    if (b.family == "solar" && b.is("Eclipse")) { // a crescent
        // Made on the spot and not kept in a static like the shared shapes, as this branch alone
        // uses it.
        const MeshRef horn = plated({{.z = -0.5, .width = 0.05, .height = 0.2, .top = 1, .bottom = 1},
                                     {.z = 0.1, .width = 0.7, .height = 1, .top = 0.8, .bottom = 0.8, .side = 0},
                                     {.z = 0.5, .width = 1, .height = 0.5, .top = 0.8, .bottom = 0.8, .side = 0}});
        b.both([&] { b.put(horn, {0.14, 0.3, 0.62}, {0.47, -0.08, -0.08}, HULL, {0, 12, 0}); });
    }
}

void block(HullBuilder& b) {
    b.block({0.6, 1, 0.7}, {0, 0, 0.12}, HULL);
    b.bow({0.6, 1, 0.3}, {0, 0, -0.38}, HULL);
    b.block({0.605, 1.008, 0.035}, {0, 0, -0.17}, TRIM);
    b.block({0.35, 0.5, 0.32}, {0, 0.72, 0.1}, DARK);
    bridge(b, {0.2, 0.18, 0.08}, {0, 1.02, 0.02});
    // `last` is the index of the rearmost row when pods are placed in pairs.
    const int pods = b.spec.pods, last = (pods - 1) / 2;
    for (int i = 0; i < pods; ++i) {
        // Even pods go to the left, odd ones to the right, and `i / 2` is a whole-number row. Four
        // pods stand at z -0.12 and 0.32, two of each. The lower bound of 1 avoids dividing by
        // zero when there is a single row, which then stays at -0.12.
        const double s = i % 2 ? 1 : -1, z = lerp(-0.12, 0.32, i / 2 / std::max(1.0, static_cast<double>(last)));
        b.block({0.2, 0.65, 0.28}, {s * 0.4, -0.1, z}, DARK);
        b.box({0.02, 0.1, 0.24}, {s * 0.51, 0.05, z}, ACCENT);
    }
    b.deck = {0, 0.9, 0.2};
    b.chin = {0.16, -0.2, -0.4};
    b.clutter({0.1, 0.96, 0.16}, 0.12, 0.16);
    b.clutter({0.24, 0.49, 0.14}, 0.06, 0.6);
    // This clutter sits at the height of the pods' upper faces, -0.1 + 0.325, so it needs a pod on
    // both sides to stand on.
    if (pods > 1) b.clutter({0.4, 0.22, 0.1}, 0.12, 0.56);

    if (b.family == "ironclad") {
        // Plates that overlap like an armadillo's, or a shell with emitters.
        if (b.is("Shield")) {
            b.ball({0.62, 0.7, 0.62}, {0, 0.28, 0.14}, LIGHT);
            b.both([&] { b.ball({0.13, 0.26, 0.13}, {0.2, 0.44, -0.12}, HOT); });
        } else {
            // Laid from stern to bow, each plate smaller than the one behind it: the width goes
            // from 0.66 at z 0.4 down to 0.57 at -0.11.
            for (int i = 0; i < 4; ++i)
                b.block({0.66 - 0.03 * i, 1.14 - 0.05 * i, 0.13}, {0, 0.03, 0.4 - 0.17 * i}, i % 2 ? LIGHT : HULL);
            b.put(blade_shape(), {0.07, 0.6, 0.26}, {0, 0.2, -0.5}, LIGHT);
        }
    } else if (b.family == "furnace") {
        b.both([&] {
            const double height = 0.5;
            // Sizes are shares of the hull, which differ between x and z. The factor `b.W / b.L`
            // evens that out and keeps the chimney round.
            b.put(tower(0.36, 0.5, 1, 8), {0.15, height, 0.15 * b.W / b.L}, {0.17, 0.7, 0.36}, DARK);
            // The glow caps the chimney: that one ends at 0.7 + 0.25 = 0.95, and this disc reaches
            // from 0.94 to 0.98.
            b.put(tower(0.3, 0.3, 1, 8), {0.15, 0.04, 0.15 * b.W / b.L}, {0.17, 0.71 + height / 2, 0.36}, HOT);
        });
    } else if (b.family == "longshot") {
        b.both([&] { // sawn-off barrels
            b.rod(0.1, 0.3, {0.13, 0.1, -0.42}, DARK);
            b.rod(0.13, 0.06, {0.13, 0.1, -0.55}, TRIM);
        });
    } else {
        b.put(arrow_shape(), {0.34, 0.16, 0.34}, {0, 0.5, -0.26}, TRIM);
    }
    // The vents share a fixed stretch, so more of them get thinner: two lie at z -0.2 and -0.1.
    // With none the loop body, and its division, never runs.
    for (int i = 0; i < b.spec.vents; ++i)
        b.box({0.42, 0.06, 0.25 / b.spec.vents}, {0, 0.49, lerp(-0.25, -0.05, (i + 0.5) / b.spec.vents)}, HOT);
    if (b.rank < 2)
        b.put(canopy_shape(), {0.2, 0.3, 0.16}, {0, 0.45, -0.3}, GLASS);
    else
        b.lights(0.302, 0.22, 0.12, 0.6);
}

void spine(HullBuilder& b) {
    b.block({0.2, 0.35, 0.85}, {0, 0, 0}, DARK);
    b.block({0.65, 0.8, 0.16}, {0, 0, -0.36}, HULL);
    b.bow({0.65, 0.8, 0.12}, {0, 0, -0.5}, HULL);
    b.block({0.5, 1, 0.26}, {0, 0, 0.3}, HULL);
    b.block({0.506, 1.01, 0.03}, {0, 0, 0.24}, TRIM);
    b.block({0.656, 0.81, 0.02}, {0, 0, -0.32}, TRIM);
    b.clutter({0.14, 0.49, 0.33}, 0.14, 0.18);
    b.clutter({0.17, 0.39, -0.35}, 0.16, 0.1);
    bridge(b, {0.25, 0.3, 0.1}, {0, 0.6, 0.25});
    b.top = 0.2 * b.H;
    b.deck = {0, 0.75, 0.34};
    // Made in real measures and not in shares, as `put_round` is given no size to stretch it to.
    const MeshRef ring = Mesh::cylinder(0.22 * b.W, 0.22 * b.W, 0.05 * b.L, 16);
    for (int i = 0; i < b.spec.pods; ++i) {
        // The turn by 90 degrees lays the cylinder's axis along the hull. Two rings stand at z
        // -0.135 and 0.035.
        b.put_round(ring, {0, 0, lerp(-0.22, 0.12, (i + 0.5) / b.spec.pods)}, HULL, {90, 0, 0});
    }

    const double round = b.W / b.H;
    if (b.spec.tanks > 0) { // what it brews shines through
        for (int i = 0; i < b.spec.tanks; ++i) {
            // `(tanks + 1) / 2` rounds up to the number of rows. Three tanks make two rows, with a
            // pair at z -0.135 and the odd one at 0.035 on the left.
            const double s = i % 2 ? 1 : -1, z = lerp(-0.22, 0.12, (i / 2 + 0.5) / ((b.spec.tanks + 1) / 2));
            // Rows are 0.34 / rows apart, and this limit keeps a tank at most 0.3 / rows deep, so
            // neighbours never touch: with two rows 0.15 against 0.17.
            const double size = std::min(0.36, 0.3 * b.L / b.W / ((b.spec.tanks + 1) / 2));
            b.ball({size, size * round, size * b.W / b.L}, {s * 0.24, 0.02, z}, ACCENT);
            b.hoop(size * 1.06, size * 1.06 * round, {s * 0.24, 0.02, z}, DARK, 0.08);
        }
        b.ball({0.8, 0.7, 0.26}, {0, 0.3, -0.33}, HULL); // a cap
    } else {
        b.both([&] { // rails
            b.rod(0.07, 0.8, {0.2, 0, -0.14}, DARK);
            b.block({0.1, 0.5, 0.05}, {0.2, 0, -0.1}, LIGHT);
            b.block({0.1, 0.5, 0.05}, {0.2, 0, 0.08}, LIGHT);
            b.rod(0.1, 0.05, {0.2, 0, -0.56}, TRIM);
        });
    }
    b.both([&] { b.put(nacelle_shape(), {0.2, 0.7, 0.3}, {0.3, 0, 0.32}, LIGHT); });
    if (b.rank < 2)
        b.put(canopy_shape(), {0.26, 0.36, 0.14}, {0, 0.36, -0.4}, GLASS);
    else
        b.lights(0.326, 0, -0.36, 0.12);
}

void hauler(HullBuilder& b) {
    // Both special cases leave before any part is added. The family is asked first, so a hull of
    // the hive that also has ship bays still becomes a creature.
    if (b.family == "hive") return build_creature(b);
    if (b.hull.ship_bays > 0) return build_ferry(b);
    b.block({0.6, 0.7, 0.14}, {0, 0, -0.42}, HULL);
    b.block({0.35, 0.2, 0.05}, {0, 0.2, -0.495}, ACCENT);
    b.block({0.15, 0.15, 0.8}, {0, 0, 0}, DARK);
    // At least one, since the lengths below divide by it.
    const int pods = std::max(b.spec.pods, 1);
    // A tenth of each share stays free, which leaves gaps where the dark keel shows. Four pods are
    // 0.126 long each.
    const double length = 0.56 / pods * 0.9;
    for (int i = 0; i < pods; ++i) {
        const double z = lerp(-0.3, 0.28, (i + 0.5) / pods);
        // Odd containers are painted as hull. For the freight family the even ones alternate, so
        // the row reads dark, hull, trim, hull.
        b.block({1, 1, length}, {0, 0, z}, i % 2 ? HULL : b.family == "freight" && i % 4 == 2 ? TRIM : DARK);
        b.box({1.01, 0.06, 0.56 / pods * 0.7}, {0, 0.3, z}, ACCENT);
    }
    b.block({0.7, 0.6, 0.12}, {0, 0, 0.42}, HULL);
    b.clutter({0.17, 0.29, 0.42}, 0.28, 0.1);
    b.eng_w = 0.5 * b.W;
    b.deck = {0, 0.35, -0.4};
    b.block({0.4, 0.3, 0.1}, {0, 0.42, -0.41}, LIGHT);
    b.both([&] { b.box({0.06, 0.06, 0.8}, {0.42, 0.5, 0}, LIGHT); });
    if (b.is("Armored") || b.is("Fortified")) b.both([&] { b.block({0.1, 0.8, 0.56}, {0.54, -0.05, 0}, LIGHT); });
}

void barge(HullBuilder& b) {
    b.block({0.5, 0.6, 0.35}, {0, 0, -0.25}, HULL);
    b.block({1, 1, 0.45}, {0, 0.15, 0.2}, DARK);
    b.block({1.02, 0.08, 0.4}, {0, 0.67, 0.2}, HULL);
    b.block({0.2, 0.3, 0.3}, {0, 0, -0.06}, DARK);
    b.block({0.506, 0.61, 0.03}, {0, 0, -0.2}, TRIM);
    b.clutter({0.42, 0.7, 0.2}, 0.08, 0.36);
    b.clutter({0.12, 0.29, -0.18}, 0.2, 0.14);
    bridge(b, {0.25, 0.3, 0.12}, {0, 0.4, -0.33});
    b.eng_w = 0.6 * b.W;
    b.both([&] {
        // The factor `b.W / b.H` makes the cross-section of the arm square, whatever the hull's
        // proportions.
        b.box({0.08, 0.08 * b.W / b.H, 0.4}, {0.32, -0.4, -0.3}, HULL);
        b.put_round(Mesh::sphere(0.07 * b.W), {0.32, -0.4, -0.51}, DRILL);
    });
    b.deck = {0, 0.7, 0.38};

    // An open hold with what was dug today.
    b.box({0.72, 0.05, 0.26}, {0, 0.71, 0.16}, DARK);
    // One lump serves all barges. The noise has fixed arguments, so it looks the same in each run,
    // and the pile gets its variety from sizes and turns.
    static const MeshRef LUMP =
        Mesh::displaced(*Mesh::sphere(0.5, 8, 5), [](const Vec3& v) { return v * (1 + 0.6 * Noise(2, 2.6).at(v)); });
    for (int i = 0; i < 10; ++i) {
        // `i * 5 % 3` runs 0, 2, 1 and repeats, so sizes go 0.2, 0.32, 0.26 without a random
        // generator.
        const double size = 0.2 + 0.06 * (i * 5 % 3);
        // Two rows of five: x runs from -0.3 to 0.3, and the first five lie further forward.
        // Height and depth are corrected by the hull's proportions so the lumps don't look
        // squashed.
        b.put(LUMP, {size, size * b.W / b.H * 0.8, size * b.W / b.L}, {(i % 5 - 2.0) * 0.15, 0.74, i < 5 ? 0.1 : 0.22},
              ORE, {i * 70.0, i * 40.0, 0});
    }
    b.both([&] { // a crane over it
        b.block({0.06, 0.5, 0.05}, {0.44, 0.9, 0.16}, LIGHT);
        b.block({0.08, 0.5, 0.42}, {0.53, 0.1, 0.2}, HULL);
        b.put(nacelle_shape(), {0.2, 0.5, 0.3}, {0.3, -0.1, -0.2}, DARK);
    });
    // The beam that joins the two posts: half its width is 0.47, exactly the outer face of a post
    // at 0.44 that is 0.06 wide.
    b.block({0.94, 0.08, 0.06}, {0, 1.12, 0.16}, LIGHT);
    if (b.rank < 2)
        b.put(canopy_shape(), {0.3, 0.3, 0.12}, {0, 0.3, -0.41}, GLASS);
    else
        b.lights(0.582, 0.15, 0.2, 0.36);
}

void carrier(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.4, .height = 0.5, .bottom = 0.5},
                  {.z = -0.32, .width = 0.72, .height = 0.85, .bottom = 0.5, .side = 0.3},
                  {.z = 0.25, .width = 0.82, .height = 1, .bottom = 0.5, .side = 0.3},
                  {.z = 0.5, .width = 0.6, .height = 0.7, .bottom = 0.6}}),
          {1, 0.9, 1}, {0, -0.05, 0}, HULL);
    // The flight deck with its lights, and a hangar that opens to the bow.
    b.block({0.46, 0.14, 0.92}, {0, 0.4, -0.02}, DARK);
    b.clutter({0.3, 0.37, 0.04}, 0.1, 0.7);
    b.both([&] { b.box({0.012, 0.03, 0.8}, {0.17, 0.475, -0.02}, ACCENT); });
    b.block({0.44, 0.16, 0.14}, {0, 0.24, -0.47}, LIGHT);
    b.block({0.44, 0.16, 0.14}, {0, -0.27, -0.47}, LIGHT);
    // Fills the opening between the two slabs above, so the bow seems lit from within.
    b.box({0.32, 0.34, 0.02}, {0, -0.01, -0.5}, ACCENT);
    const int bays = b.spec.bays, rows = (bays + 1) / 2;
    for (int i = 0; i < bays; ++i) {
        // Bays alternate between the sides, the right one first. Length is capped at 0.2 so that a
        // few bays don't become long slabs; five bays make three rows of about 0.187 each.
        const double s = i % 2 ? -1 : 1, length = std::min(0.2, 0.56 / rows),
                     z = lerp(-0.26, 0.32, (i / 2 + 0.5) / rows);
        b.block({0.16, 0.5, length * 0.86}, {s * 0.41, -0.02, z}, LIGHT);
        b.box({0.02, 0.24, length * 0.6}, {s * 0.485, -0.02, z}, ACCENT);
    }
    if (b.rank < 2)
        b.put(canopy_shape(), {0.22, 0.4, 0.2}, {0, 0.5, -0.26}, GLASS);
    else {
        // The tower stands to the right of the flight deck, which has to stay clear for the parked
        // frigates.
        b.block({0.12, 0.7, 0.18}, {0.3, 0.75, 0.12}, HULL);
        bridge(b, {0.14, 0.16, 0.1}, {0.3, 1.08, 0.08});
        b.lights(0.385, 0.22, 0.02, 0.62);
    }
    b.top = 0.47 * b.H;
    // To the left, away from the tower that higher ranks carry at 0.3.
    b.deck = {-0.3, 0.4, 0.3};
    for (int i = 0; i < b.hull.flight; ++i) { // frigates that wait for their turn
        // Pairs that queue from the stern forwards: four frigates stand two at z 0.36 and two at
        // 0.275. Hull and canopy share the point, so they move together.
        const Vec3 at(i % 2 ? 0.09 : -0.09, 0.5, 0.36 - 0.085 * (i / 2));
        b.put(arrow_shape(), {0.1, 0.06, 0.06}, at, LIGHT);
        b.put(canopy_shape(), {0.03, 0.09, 0.04}, at, TRIM);
    }

    if (b.family == "solar") {
        b.both([&] {
            b.put(arrow_shape(), {0.5, 0.1, 0.6}, {0.36, -0.05, 0.16}, TRIM, {0, -12, 0});
            b.put(fin_shape(), {0.035, 0.8, 0.18}, {0.34, 0.6, 0.4}, TRIM, {0, 0, -22});
        });
    } else if (b.family == "longshot") {
        b.both([&] {
            b.rod(0.07, 0.7, {0.2, -0.42, -0.24}, DARK);
            b.rod(0.1, 0.05, {0.2, -0.42, -0.56}, TRIM);
        });
        // Turned by 180 degrees, so this fin hangs below the keel.
        b.put(fin_shape(), {0.035, 0.9, 0.16}, {0, -0.8, 0.38}, TRIM, {0, 0, 180});
    } else if (b.family == "ironclad") {
        b.both([&] {
            for (int i = 0; i < 4; ++i)
                b.block({0.08, 0.8 - 0.06 * i, 0.2}, {0.47, -0.05, -0.26 + 0.2 * i}, i % 2 ? LIGHT : HULL);
        });
        b.put(blade_shape(), {0.1, 0.9, 0.2}, {0, -0.1, -0.54}, LIGHT);
    } else if (b.family == "frontier") {
        b.both([&] { b.put(nacelle_shape(), {0.2, 0.5, 0.46}, {0.46, -0.2, 0.22}, TRIM); });
        b.block({0.1, 0.5, 0.14}, {-0.3, 0.66, 0.2}, HULL);
    } else { // fins like a fish
        b.put(fin_shape(), {0.035, 0.9, 0.2}, {0, 0.8, 0.4}, TRIM);
        b.both([&] { b.put(arrow_shape(), {0.3, 0.12, 0.24}, {0.42, -0.15, 0.36}, DARK, {0, -14, 0}); });
    }
}

void bomber(HullBuilder& b) {
    // Factors that turn a share of x into the same length in y and in z. Parts that must look
    // round are multiplied by them.
    const double round = b.W / b.H, square = b.W / b.L;
    b.put(plated({{.z = -0.5, .width = 0.5, .height = 0.5},
                  {.z = -0.25, .width = 0.9, .height = 0.9},
                  {.z = 0.3},
                  {.z = 0.5, .width = 0.8, .height = 0.7}}),
          {0.5, 0.9, 0.84}, {0, -0.05, 0.08}, HULL);
    b.top = 0.4 * b.H;
    b.deck = {0, 0.4, 0.3};
    b.block({0.5, 0.9, 0.03}, {0, -0.05, 0.2}, TRIM);
    b.clutter({0.14, 0.38, 0.3}, 0.14, 0.22);
    // Racks decide between two quite different ships. `rings` is used by both: as hoops around the
    // barrel here, as concentric rings in the other branch.
    if (b.spec.racks > 0) {
        // A mortar with hoops, and bombs under its wings.
        b.rod(0.24, 0.62, {0, 0.3, -0.2}, DARK);
        // The barrel ends at -0.2 - 0.31 = -0.51, so this thin disc lies across its mouth and just
        // shows.
        b.rod(0.17, 0.01, {0, 0.3, -0.512}, HOT);
        for (int i = 0; i < b.spec.rings; ++i) b.rod(0.32, 0.06, {0, 0.3, -0.46 + 0.13 * i}, TRIM);
        // The upper edge of the barrel: its centre at 0.3 plus half of its thickness of 0.24,
        // converted to a share of the height. It replaces the value set above for the bare hull.
        b.top = (0.3 + 0.12 * round) * b.H;
        b.both([&] {
            b.block({0.36, 0.16, 0.34}, {0.34, 0.02, 0.14}, LIGHT);
            b.block({0.05, 0.5, 0.26}, {0.5, 0, 0.16}, DARK);
            for (int i = 0; i < b.spec.racks; ++i) {
                // Bombs are 0.24 / racks apart and at most 0.22 / racks thick, so they hang side
                // by side without touching. Two sit at x 0.28 and 0.4.
                const double x = 0.22 + 0.24 * (i + 0.5) / b.spec.racks, size = std::min(0.11, 0.22 / b.spec.racks);
                b.rod(size, 0.24, {x, -0.22, 0.1}, DARK, 0.8);
                b.ball({size * 0.8, size * round * 0.8, size * square * 1.4}, {x, -0.22, -0.02}, ACCENT);
            }
        });
    } else {
        // A gong: what stands around it hears it.
        for (int i = 0; i < b.spec.rings; ++i) {
            // Each ring is 0.17 smaller and 0.12 higher than the one before, which stacks them
            // into a cone. Thick trim and thin glowing rings take turns.
            const double size = 1 - 0.17 * i;
            b.flat_hoop(size, size * square, {0, 0.05 + 0.12 * i, 0}, i % 2 ? HOT : TRIM, i % 2 ? 0.02 : 0.05);
        }
        b.flat_hoop(0.9, 0.9 * square, {0, 0.05, 0}, HOT, 0.012);
        b.box({0.94, 0.12, 0.06}, {0, 0.05, 0}, DARK);
        b.both([&] { b.box({0.94, 0.1, 0.05}, {0, 0.05, 0}, DARK, {0, 45, 0}); });
        b.ball({0.34, 0.34 * round, 0.34 * square}, {0, 0.3, 0}, LIGHT);
    }
    if (b.rank < 2)
        b.put(canopy_shape(), {0.2, 0.3, 0.18}, {0, 0.1, -0.34}, GLASS);
    else
        b.lights(0.252, -0.05, 0.12, 0.4);
}

// A cross whose arms are equally long.
void cross(HullBuilder& b, double size, const Vec3& at) {
    // Width is 0.32 of the length in both bars. The correction sits on z in each of them: on the
    // thickness here, on the length in the next.
    b.box({size, 0.04, size * 0.32 * b.W / b.L}, at, ACCENT);
    b.box({size * 0.32, 0.04, size * b.W / b.L}, at, ACCENT);
}

void mender(HullBuilder& b) {
    b.ball({0.52, 0.84, 0.9}, {0, 0, -0.04}, HULL);
    b.block({0.4, 0.7, 0.3}, {0, 0, 0.32}, HULL);
    b.block({0.26, 0.3, 0.4}, {0, 0.32, 0.14}, LIGHT);
    b.block({0.406, 0.71, 0.03}, {0, 0, 0.38}, TRIM);
    cross(b, 0.2, {0, 0.47, 0.14});
    for (int i = 0; i < b.spec.rings; ++i) {
        // A single ring goes to the middle, as `rings - 1` would be a division by zero. Three
        // stand at -0.2, 0.03 and 0.26.
        const double z = b.spec.rings == 1 ? 0 : lerp(-0.2, 0.26, static_cast<double>(i) / (b.spec.rings - 1));
        b.hoop(1, 1.3, {0, 0, z}, LIGHT, 0.05);
        b.hoop(0.91, 1.19, {0, 0, z}, ACCENT, 0.015);
        // These two bars are the spokes that tie the ring to the hull, which is only about half as
        // wide.
        b.box({0.94, 0.1, 0.03}, {0, 0, z}, DARK);
        b.box({0.05, 1.22, 0.03}, {0, 0, z}, DARK);
    }
    b.both([&] { // the arms that mend
        b.rod(0.05, 0.36, {0.24, -0.1, -0.34}, DARK);
        b.ball({0.1, 0.1 * b.W / b.H, 0.1 * b.W / b.L}, {0.24, -0.1, -0.52}, HOT);
        b.put(nacelle_shape(), {0.16, 0.5, 0.34}, {0.26, 0, 0.3}, DARK);
    });
    b.deck = {0, 0.45, 0.34};
    if (b.rank < 2)
        b.put(canopy_shape(), {0.24, 0.36, 0.2}, {0, 0.3, -0.26}, GLASS);
    else
        b.lights(0.262, 0, -0.04, 0.3);
}

void grove(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.3, .height = 0.3},
                  {.z = -0.1, .width = 0.7, .height = 0.7},
                  {.z = 0.25},
                  {.z = 0.5, .width = 0.7, .height = 0.7}}),
          {0.36, 0.7, 0.9}, {0, 0, 0.04}, HULL);
    // Leaves around a bud.
    const MeshRef leaf = plated({{.z = -0.5, .width = 0.04, .height = 0.03, .y = 0.46, .side = 0},
                                 {.z = -0.15, .width = 0.8, .height = 0.08, .y = 0.42, .top = 0.2, .side = 0},
                                 {.z = 0.15, .width = 1, .height = 0.1, .y = 0.32, .top = 0.2, .side = 0},
                                 {.z = 0.5, .width = 0.25, .height = 0.06, .y = 0.14, .top = 0.4, .side = 0}});
    // The leaves stand at 30, 90, 150 degrees and so on, counted from straight up, which is why x
    // takes the sine and y the cosine.
    for (int i = 0; i < 6; ++i) {
        const double angle = 60.0 * i + 30, x = std::sin(radians(angle)), y = std::cos(radians(angle));
        // Distance to an ellipse with half axes `b.W` and `b.H` in the leaf's direction, plus a
        // tenth. At 90 degrees it is 1.1 times `b.W`, and the leaf's tip at 0.46 of that just
        // reaches the hull's side. Without it the leaves of a flat hull would stick out sideways
        // or fall short.
        const double reach = 1 / std::hypot(x / b.W, y / b.H) * 1.1;
        // `reach` is a length, so it is divided by `b.H` to become the share that `put` expects.
        // The negative angle turns the leaf's y axis towards (x, y).
        b.put(leaf, {0.36, reach / b.H, 0.74}, {0, 0, -0.06}, i % 2 ? LIGHT : TRIM, {0, 0, -angle});
    }
    b.ball({0.2, 0.2 * b.W / b.H, 0.24 * b.W / b.L}, {0, 0, -0.44}, HOT);
    for (int i = 0; i < b.spec.rings; ++i)
        b.hoop(0.62 - 0.05 * i, 1.0 - 0.08 * i, {0, 0, 0.16 + 0.09 * i}, ACCENT, 0.025);
    b.top = 0.35 * b.H;
    b.deck = {0, 0.3, 0.36};
}

void kindle(HullBuilder& b) {
    const double round = b.W / b.H;
    // A lantern: a flame between bars.
    b.ball({0.5, 0.5 * round, 0.34}, {0, 0, -0.14}, HOT);
    b.both([&] {
        // The bars run from the front plate at z -0.36 to the rear one at 0.1 and sink into both,
        // so the lantern has no open joints.
        b.block({0.12, 0.12, 0.5}, {0.36, 0.32, -0.12}, DARK);
        b.block({0.12, 0.12, 0.5}, {0.36, -0.32, -0.12}, DARK);
        b.put(nacelle_shape(), {0.24, 0.8, 0.32}, {0.4, 0, 0.32}, LIGHT);
    });
    b.block({0.94, 0.9, 0.06}, {0, 0, -0.36}, HULL);
    b.block({0.94, 0.9, 0.06}, {0, 0, 0.1}, HULL);
    b.bow({0.8, 0.76, 0.14}, {0, 0, -0.44}, HULL);
    b.block({0.7, 0.9, 0.36}, {0, 0, 0.3}, HULL);
    b.clutter({0.24, 0.44, 0.3}, 0.14, 0.3);
    b.block({0.3, 0.3, 0.26}, {0, 0.55, 0.28}, DARK);
    bridge(b, {0.2, 0.16, 0.08}, {0, 0.74, 0.22});
    // The hoops are spread between the two plates, where the flame is seen through them: two of
    // them at z -0.215 and -0.045.
    for (int i = 0; i < b.spec.rings; ++i)
        b.hoop(1.06, 1.06, {0, 0, lerp(-0.3, 0.04, (i + 0.5) / b.spec.rings)}, TRIM, 0.05);
    b.top = 0.5 * b.H;
    b.deck = {0, 0.7, 0.36};
    if (b.rank > 1) b.lights(0.352, 0.1, 0.28, 0.26);
}

void raider(HullBuilder& b) {
    // Built from three other ships.
    b.put(plated({{.z = -0.5, .width = 0.7, .height = 0.6, .top = 0.9, .bottom = 0.8, .side = 0.6},
                  {.z = -0.3, .width = 0.9, .height = 0.9, .top = 0.9, .bottom = 0.8, .side = 0.6},
                  {.z = 0.5, .top = 0.8, .bottom = 0.9, .side = 0.7}}),
          {0.46, 0.9, 0.86}, {-0.1, 0, 0.03}, HULL);
    // Placed without `both`, as are the other parts here. The hull sits left of the middle and
    // this pod right of it, which makes the ship lopsided.
    b.put(nacelle_shape(), {0.32, 0.86, 0.66}, {0.32, -0.08, 0.12}, DARK);
    // Two struts bridge the gap between hull and pod; without them the pod would seem to float.
    b.block({0.26, 0.16, 0.1}, {0.16, 0, -0.04}, LIGHT);
    b.block({0.26, 0.16, 0.1}, {0.16, 0, 0.28}, LIGHT);
    b.rod(0.07, 0.62, {-0.42, -0.12, -0.1}, DARK);
    b.block({0.2, 0.14, 0.12}, {-0.36, -0.1, 0.08}, TRIM);
    b.block({0.54, 0.8, 0.05}, {-0.1, -0.05, -0.44}, LIGHT);
    b.clutter({0.1, 0.43, 0.1}, 0.16, 0.6);
    b.block({0.2, 0.36, 0.2}, {-0.18, 0.52, 0.2}, DARK);
    bridge(b, {0.16, 0.16, 0.1}, {-0.18, 0.74, 0.14});
    b.box({0.2, 0.04, 0.16}, {0, 0.46, -0.16}, TRIM, {0, 8, 0});
    b.box({0.15, 0.04, 0.12}, {-0.2, 0.46, -0.26}, LIGHT, {0, -6, 0});
    b.box({0.02, 0.3, 0.2}, {0.485, 0, 0.12}, TRIM, {4, 0, 0});
    if (b.spec.armor) {
        b.block({0.08, 0.8, 0.5}, {-0.38, 0.05, 0.14}, LIGHT);
        b.block({0.4, 0.1, 0.4}, {-0.06, 0.48, 0.2}, HULL);
    }
    b.deck = {0.05, 0.45, 0.3};
}

} // namespace

void build_body(HullBuilder& b) {
    static constexpr struct {
        std::string_view style;
        void (*build)(HullBuilder&);
    } BODIES[] = {{"wedge", wedge},   {"dart", dart},   {"block", block},     {"spine", spine},
                  {"hauler", hauler}, {"barge", barge}, {"carrier", carrier}, {"bomber", bomber},
                  {"mender", mender}, {"grove", grove}, {"kindle", kindle},   {"raider", raider}};
    // Styles are compared as exact text, so a new body needs its row in the table above.
    for (const auto& body : BODIES)
        if (body.style == b.spec.style) return body.build(b);
    // A style that no row names still gets a body, the wedge.
    wedge(b);
}

} // namespace kt
