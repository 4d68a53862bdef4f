/*
 * Builds the bodies of ships that carry other ships, from a round boat to an ark. build_ferry
 * picks one body function by the hull's bay size, and that function adds its parts, small ships
 * among them, to the HullBuilder it is given. Most sizes are shares of the hull's W, H and L;
 * wheels and other true circles are made in units and go through put_round. Bodies may also set
 * deck and eng_w for the steps that come after, add_engines among them, so the body has to come
 * first.
 */
#include <array>

#include "sim/mesh_gen_hulls.h"

namespace kt {

namespace {

using enum Paint;

// A ship on its way to somewhere else, as long as this share of the ferry.
void passenger(HullBuilder& b, double length, const Vec3& at, double turn = 0) {
    // Made at the first call and shared by all hulls after it. That works because it knows nothing
    // of the hull: sizes come in only with scale.
    static const MeshRef BODY = plated({{.z = -0.5, .width = 0.08, .height = 0.3, .y = -0.2},
                                        {.z = 0.05, .width = 0.5, .height = 0.9},
                                        {.z = 0.3, .width = 0.6, .height = 1},
                                        {.z = 0.5, .width = 0.4, .height = 0.7}});
    const double size = length * b.L;
    // put multiplies by W, H and L, so dividing by W and H keeps the ship's proportions whatever
    // the ferry's are. On a ferry 20 long, a length of 0.3 gives 6 by 3.3 by 1.56 units.
    const Vec3 scale(0.55 * size / b.W, 0.26 * size / b.H, length);
    b.put(BODY, scale, at, LIGHT, {0, turn, 0});
    b.put(arrow_shape(), scale * Vec3(1, 0.2, 0.5), at + Vec3(0, 0, 0.16 * length), TRIM, {0, turn, 0});
    b.put(canopy_shape(), scale * Vec3(0.3, 0.4, 0.3), at + Vec3(0, 0.5 * scale.y, 0), GLASS, {0, turn, 0});
}

// A long cabin with a row of windows, and a roof that juts out.
void cabin(HullBuilder& b, const Vec3& size, const Vec3& at, Paint paint = LIGHT) {
    b.box(size, at, paint);
    // Centred 0.55 of the height up and 0.1 thick, the roof starts at 0.5, right on top of the
    // walls.
    b.box({size.x * 1.08, 0.1 * size.y, size.z * 1.04}, at + Vec3(0, 0.55 * size.y, 0), DARK);
    // The windows stand 0.004 outside the wall, since level with it they would fight for the same
    // depth.
    b.lights(size.x / 2 + 0.004, at.y + 0.08 * size.y, at.z, size.z * 0.92);
}

// As round as it is long, with three seats.
void coracle(HullBuilder& b) {
    // Taken from the length alone and kept in units; as shares of W and L the circle would become
    // an oval.
    const double radius = 0.34 * b.L;
    const Vec3 middle(0, -0.1, -0.13);
    b.put_round(Mesh::cylinder(radius, 0.62 * radius, 0.7 * b.H, 20), middle, HULL);
    // The hull is 0.7 high around -0.1 and ends at 0.25. The deck closes it, reaching from 0.24 to
    // 0.28.
    b.put_round(Mesh::cylinder(0.9 * radius, 0.9 * radius, 0.04 * b.H, 20), middle + Vec3(0, 0.36, 0), DARK);
    b.put_round(Mesh::torus(0.9 * radius, 1.06 * radius, 28, 6), middle + Vec3(0, 0.36, 0), TRIM);
    b.put_round(Mesh::torus(0.97 * radius, 1.07 * radius, 28, 6), middle + Vec3(0, 0.14, 0), ACCENT);
    // The last term is 0 for the outer two, at z -0.12, and moves the middle one forward to -0.17.
    for (const double side : {-1, 0, 1}) passenger(b, 0.34, {side * 0.6, 0.44, -0.12 - 0.05 * (1 - std::abs(side))});
    b.block({0.9, 0.8, 0.36}, {0, 0, 0.3}, HULL);
    b.block({0.5, 0.5, 0.14}, {0, 0.5, 0.22}, LIGHT);
    b.block({0.42, 0.2, 0.02}, {0, 0.56, 0.145}, ACCENT);
    b.clutter({0.2, 0.4, 0.36}, 0.2, 0.14);
}

// Narrow, pointed at both ends, with its oars out.
void wherry(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.04, .height = 0.5, .y = 0.75, .bottom = 0.4},
                  {.z = -0.36, .width = 0.4, .height = 0.9, .y = 0.12, .top = 1, .bottom = 0.4, .side = 0.2},
                  {.z = -0.1, .width = 0.66, .height = 0.9, .top = 1, .bottom = 0.5, .side = 0.2},
                  {.z = 0.24, .width = 0.66, .height = 0.9, .top = 1, .bottom = 0.5, .side = 0.2},
                  {.z = 0.5, .width = 0.4, .height = 0.9, .y = 0.06, .top = 1, .bottom = 0.5, .side = 0.2}}),
          {1, 1, 1}, {0, -0.1, 0}, HULL);
    b.box({0.5, 0.04, 0.62}, {0, 0.36, 0.04}, DARK);
    b.both([&] { b.box({0.05, 0.16, 0.64}, {0.31, 0.36, 0.04}, TRIM); });
    // Places 0.24 apart leave a gap of 0.03 between ships 0.21 long.
    for (const double z : {-0.18, 0.06, 0.3}) {
        passenger(b, 0.21, {0, 0.52, z});
        b.both([&] {
            b.limb({0.32, 0.36, z}, {1.15, -0.3, z + 0.1}, 0.05, DARK, 0.7);
            b.box({0.34, 0.05, 0.035}, {1.2, -0.34, z + 0.11}, ACCENT, {0, -20, -20});
        });
    }
    b.put(fin_shape(), {0.05, 0.9, 0.12}, {0, 0.7, 0.44}, TRIM);
    // Replaces the 0.55 of W that the builder starts with, before add_engines reads it.
    b.eng_w = 0.3 * b.W;
}

// Two floats and a deck over them.
void pontoon(HullBuilder& b) {
    const MeshRef hull = plated({{.z = -0.5, .width = 0.1, .height = 0.3, .y = 0.2},
                                 {.z = -0.34, .width = 0.8, .height = 0.9, .top = 0.9, .bottom = 0.5},
                                 {.z = 0.42, .top = 0.9, .bottom = 0.5},
                                 {.z = 0.5, .width = 0.8, .height = 0.8}});
    b.both([&] {
        b.put(hull, {0.36, 0.8, 1}, {0.56, -0.25, 0}, HULL);
        b.box({0.02, 0.06, 0.7}, {0.742, -0.16, 0.04}, ACCENT);
        for (const double z : {-0.24, 0.02, 0.28}) b.limb({0.56, 0.06, z}, {0.3, 0.34, z}, 0.08, DARK, 1);
    });
    b.box({1.3, 0.1, 0.76}, {0, 0.36, 0.02}, DARK);
    b.both([&] {
        b.box({0.03, 0.2, 0.76}, {0.66, 0.5, 0.02}, TRIM);
        // These lines lie on the deck, whose top is at 0.41, about halfway between the ships at 0
        // and 0.43.
        b.box({0.012, 0.02, 0.7}, {0.225, 0.42, 0}, ACCENT);
    });
    for (const double side : {-1, 0, 1}) passenger(b, 0.36, {side * 0.43, 0.62, 0.02 - 0.06 * (1 - std::abs(side))});
    // The bridge stands over the deck like a gate.
    b.both([&] { b.box({0.07, 1, 0.07}, {0.6, 0.9, 0.3}, HULL); });
    // The posts reach up to 1.4 and this beam down to 1.29, so they end inside it.
    b.block({1.3, 0.34, 0.12}, {0, 1.46, 0.3}, LIGHT);
    b.block({1.1, 0.14, 0.02}, {0, 1.48, 0.235}, ACCENT);
    b.block({0.5, 0.5, 0.24}, {0, 0.05, 0.36}, HULL);
    b.deck = {0, 1.62, 0.3};
    // Two engines end up at half of this to each side, 0.575 of W, close to the floats at 0.56.
    b.eng_w = 1.15 * b.W;
}

// Two decks between two wheels.
void paddleboat(HullBuilder& b) {
    b.bow({0.6, 0.6, 0.3}, {0, -0.2, -0.36}, HULL);
    b.block({0.6, 0.6, 0.74}, {0, -0.2, 0.13}, HULL);
    cabin(b, {0.52, 0.36, 0.62}, {0, 0.28, 0.08});
    cabin(b, {0.4, 0.3, 0.42}, {0, 0.64, 0.1}, HULL);
    const double radius = 0.95 * b.H, rim = 0.1 * b.H, width = 0.2 * b.W;
    // The one radius as a share of H and as a share of L. Places need both, or the boards would
    // run along an oval.
    const double round = radius / b.H, along = radius / b.L;
    b.both([&] {
        const Vec3 hub(0.52, 0.05, 0.06);
        // The rims stand 0.1 of W to either side of the hub, at the ends of boards that are 0.2 of
        // W wide.
        for (const double side : {-0.5, 0.5})
            b.put_round(Mesh::torus(radius - rim, radius, 28, 6), hub + Vec3(side * 0.2, 0, 0), TRIM, {0, 0, 90});
        b.put_round(Mesh::cylinder(0.22 * radius, 0.22 * radius, 1.4 * width), hub, ACCENT, {0, 0, 90});
        for (int i = 0; i < 12; ++i) {
            const double angle = TAU * i / 12;
            // Angle 0 points up and 90 degrees to the rear. Boards and spokes turn about x by the
            // same angle, which keeps their height along the radius.
            const Vec3 out(0, std::cos(angle) * round, std::sin(angle) * along);
            b.put_round(Mesh::box(width, 0.3 * radius, 0.05 * radius), hub + out * 0.86, LIGHT, {degrees(angle), 0, 0});
            // Each second board gets a spoke, six in all. Centred at 0.46 and one radius long, it
            // ends at 0.96, within the board, which covers 0.71 to 1.01.
            if (i % 2 == 0)
                b.put_round(Mesh::box(0.5 * width, radius, 0.05 * radius), hub + out * 0.46, DARK,
                            {degrees(angle), 0, 0});
        }
        b.limb({0.16, 0.7, -0.18}, {0.18, 1.5, -0.16}, 0.07, DARK, 0.9);
        b.box({0.1, 0.08, 0.03}, {0.18, 1.52, -0.16}, HOT);
    });
    for (const double z : {-0.14, 0.08, 0.3}) passenger(b, 0.2, {0, 0.98, z});
    b.deck = {0, 0.8, 0.28};
    b.eng_w = 0.5 * b.W;
}

// A liner with three funnels.
void steamer(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.03, .height = 0.9, .y = 0.1, .bottom = 1, .side = 0.6},
                  {.z = -0.26, .width = 0.74, .height = 0.84, .top = 1, .bottom = 0.5, .side = 0.6},
                  {.z = 0.36, .width = 0.86, .height = 0.8, .top = 1, .bottom = 0.5, .side = 0.6},
                  {.z = 0.5, .width = 0.6, .height = 0.7, .y = 0.05, .top = 1, .bottom = 0.7, .side = 0.6}}),
          {0.8, 1, 1}, {0, -0.2, 0}, HULL);
    b.lights(0.345, -0.06, 0.1, 0.6);
    b.both([&] { b.box({0.02, 0.05, 0.74}, {0.34, 0.16, 0.06}, ACCENT); });
    cabin(b, {0.5, 0.26, 0.64}, {0, 0.34, 0.06});
    cabin(b, {0.4, 0.22, 0.5}, {0, 0.6, 0.07});
    b.block({0.44, 0.26, 0.07}, {0, 0.84, -0.15}, LIGHT);
    b.block({0.4, 0.1, 0.02}, {0, 0.86, -0.185}, ACCENT);
    for (const double z : {-0.04, 0.1, 0.24}) {
        const Vec3 foot(0, 0.7, z), head(0, 1.6, z + 0.05);
        b.limb(foot, head, 0.2, TRIM, 0.9);
        // Up here the funnel has thinned from 0.2 to about 0.18, so a band that starts at 0.21
        // stands out all around.
        b.limb(lerp(foot, head, 0.76), lerp(foot, head, 0.92), 0.21, DARK, 0.98);
        b.box({0.14, 0.02, 0.03}, head, HOT);
    }
    // What it carries hangs from its flanks, and one stands on the fore deck.
    b.both([&] {
        passenger(b, 0.26, {0.62, 0.2, 0.06});
        for (const double z : {-0.02, 0.14}) b.limb({0.3, 0.46, z}, {0.62, 0.34, z}, 0.05, DARK, 0.8);
    });
    passenger(b, 0.18, {0, 0.32, -0.32});
    b.eng_w = 0.5 * b.W;
    b.deck = {0, 0.7, 0.34};
}

// A house on a boat, for whatever comes two by two.
void ark(HullBuilder& b) {
    b.put(plated({{.z = -0.5, .width = 0.08, .height = 0.5, .y = 0.62, .bottom = 0.2, .side = 0.2},
                  {.z = -0.36, .width = 0.62, .height = 0.9, .y = 0.16, .top = 1, .bottom = 0.3, .side = 0.2},
                  {.z = -0.12, .width = 1, .height = 1, .top = 1, .bottom = 0.45, .side = 0.25},
                  {.z = 0.2, .width = 1, .height = 1, .top = 1, .bottom = 0.45, .side = 0.25},
                  {.z = 0.42, .width = 0.8, .height = 0.94, .y = 0.1, .top = 1, .bottom = 0.5, .side = 0.25},
                  {.z = 0.5, .width = 0.6, .height = 0.9, .y = 0.2, .top = 1, .bottom = 0.7, .side = 0.25}}),
          {1.1, 1.1, 1}, {0, -0.2, 0}, HULL);
    // Planks.
    for (int i = 0; i < 7; ++i) b.block({1.13, 0.5, 0.02}, {0, 0.06, -0.16 + 0.07 * i}, i % 3 == 1 ? TRIM : DARK);
    // The planks are 1.13 wide and end at 0.565, so windows at 0.566 just clear them.
    b.lights(0.566, 0.18, 0.05, 0.4);
    cabin(b, {0.7, 0.56, 0.5}, {0, 0.56, 0.06});
    // It starts at 0.87, inside the cabin's flat roof, and ends at 1.23, where the beam lies on
    // its ridge.
    b.put(Mesh::prism(1, 1, 1), {0.86, 0.36, 0.56}, {0, 1.05, 0.06}, DARK);
    b.both([&] { b.box({0.03, 0.05, 0.57}, {0.42, 0.88, 0.06}, TRIM); });
    b.box({0.05, 0.05, 0.58}, {0, 1.23, 0.06}, ACCENT);
    // Its gate, and those who look out of it.
    b.box({0.4, 0.3, 0.01}, {0, 0.52, -0.192}, ACCENT);
    b.both([&] { passenger(b, 0.15, {0.16, 0.5, -0.27}); });
    passenger(b, 0.15, {0, 0.5, 0.39});
    b.limb({0, 0.3, 0.44}, {0, 1.5, 0.46}, 0.04, DARK, 0.5);
    b.eng_w = 0.62 * b.W;
    b.deck = {0.3, 0.36, 0.4};
}

} // namespace

void build_ferry(HullBuilder& b) {
    // By the size of the ships it takes.
    static constexpr std::array BODIES{coracle, wherry, pontoon, paddleboat, steamer, ark};
    // bay_size is the index as it stands and must be from 0 to 5, since operator[] need not check
    // it. A new size needs its body at the matching place in the list.
    BODIES[static_cast<size_t>(b.hull.bay_size)](b);
}

} // namespace kt
