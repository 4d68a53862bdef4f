/*
 * Adds the parts that set a hull apart, on top of what the builder already holds. NPC hulls are
 * dressed by family and go no further; others get equipment according to what b.is finds. The deck
 * and chin points must be set before build_extras runs, as the tools are mounted on them.
 */
#include "sim/mesh_gen_hulls.h"

// What tells hulls of one style apart: the tools of their trade, and the tastes of their pirates.
namespace kt {

namespace {

using enum Paint;

void dish(HullBuilder& b) {
    // The smaller limit wins, so the dish suits narrow and flat hulls alike: W 30 and H 10 give
    // min(12, 8) = 8. Both values are in hull units and are divided back into shares for
    // positions.
    const double size = std::min(0.4 * b.W, 0.8 * b.H), stand = 0.25 * b.H;
    b.box({0.03, stand / b.H, 0.03 * b.W / b.L}, b.deck + Vec3(0, stand / 2 / b.H, 0), DARK);
    const Vec3 at = b.deck + Vec3(0, stand / b.H, 0);
    b.put_round(Mesh::cylinder(size / 2, size / 8, size / 5, 16), at, LIGHT, {-55, 0, 0});
    b.put_round(Mesh::sphere(size / 10, 8, 5), at + Vec3(0, 0.25 * size / b.H, -0.2 * size / b.L), HOT);
}

void masts(HullBuilder& b) {
    const double height = 0.7;
    // Boxes are placed by their centre, so half the height is added to stand the mast on the deck.
    b.box({0.025, height, 0.015}, b.deck + Vec3(0, height / 2, 0), LIGHT);
    b.box({0.16, 0.03, 0.012}, b.deck + Vec3(0, height * 0.7, 0), LIGHT);
    b.ball({0.035, 0.035 * b.W / b.H, 0.035 * b.W / b.L}, b.deck + Vec3(0, height, 0), HOT);
    b.both([&] { b.box({0.018, height * 0.7, 0.01}, b.deck + Vec3(0.07, height * 0.35, 0.05), DARK); });
}

void lenses(HullBuilder& b) {
    const double round = b.W / b.H;
    b.both([&] {
        b.rod(0.06, 0.3, b.chin, DARK, 0.8);
        // The barrel's front is 0.15 ahead of the chin, and the lens at 0.155 bulges out of it.
        b.ball({0.045, 0.045 * round, 0.03}, b.chin - Vec3(0, 0, 0.155), HOT);
    });
}

void rails(HullBuilder& b) {
    b.both([&] {
        b.rod(0.035, 0.46, b.chin, DARK);
        // The collar reaches 0.245 ahead of the chin, just past the barrel's end at 0.23.
        b.rod(0.05, 0.05, b.chin - Vec3(0, 0, 0.22), TRIM);
    });
}

void syndicate(HullBuilder& b) {
    b.both([&] { // knives
        b.put(blade_shape(), {0.06, 0.7, 0.56}, {0.33, -0.08, -0.2}, TRIM, {0, 3, 0});
        b.put(fin_shape(), {0.04, 0.8, 0.26}, {0.2, 0.6, 0.34}, DARK, {0, 0, -24});
    });
    b.box({0.3, 0.05, 0.02}, {0, 0.1, -0.36}, HOT);
}

void freebooters(HullBuilder& b) {
    b.box({0.014, 1, 0.012}, b.deck + Vec3(0, 0.5, 0), DARK);
    // The flag spans z 0.01 to 0.17 from the pole, so it trails towards the stern.
    b.box({0.01, 0.42, 0.16}, b.deck + Vec3(0, 0.72, 0.09), TRIM); // their flag
    b.box({0.22, 0.05, 0.14}, {0.12, 0.5, -0.08}, LIGHT, {0, 9, 0});
}

void hive(HullBuilder& b) {
    b.both([&] {
        b.put(blade_shape(), {0.1, 0.3, 0.42}, {0.2, -0.12, -0.44}, DARK, {0, 14, 0}); // jaws
        for (int i = 0; i < 3; ++i) // legs
            b.put(blade_shape(), {0.07, 0.16, 0.42}, {0.5, -0.2, 0.22 * i - 0.14}, DARK, {20, 50.0 - 70 * i, 0});
        b.ball({0.09, 0.09 * b.W / b.H, 0.06}, {0.13, 0.22, -0.4}, HOT); // eyes
    });
}

void covenant(HullBuilder& b) {
    b.put(blade_shape(), {0.06, 1.5, 0.3}, {0, 0.5, 0.24}, LIGHT);
    b.put(blade_shape(), {0.06, 1.1, 0.3}, {0, -0.45, 0.26}, LIGHT);
    b.hoop(1.1, 1.1 * b.W / b.H, {0, 0, 0.3}, ACCENT, 0.018);
    b.rod(0.05, 0.3, {0, 0, -0.56}, TRIM, 0.05);
}

} // namespace

void build_extras(HullBuilder& b) {
    if (b.hull.npc) {
        if (b.family == "syndicate")
            syndicate(b);
        else if (b.family == "freebooters")
            freebooters(b);
        else if (b.family == "hive" && b.spec.style != "hauler") // those have a face already
            hive(b);
        else if (b.family == "covenant")
            covenant(b);
        // Leaves before the checks below, so an NPC hull never gets the trade tools, even if its
        // family matched nothing.
        return;
    }
    // These checks are independent: a hull that passes several gets each set, and the dish and
    // masts then share one deck point.
    if (b.is("Expl") || b.is("Exped") || b.is("Recon") || b.is("Spotter")) dish(b);
    if (b.is("Command") || b.is("Fleet")) masts(b);
    if (b.is("Laser") || b.is("Beam")) lenses(b);
    // Hulls of the spine and block styles get no rails here, even when they pass the check.
    if (b.is("Rail") && b.spec.style != "spine" && b.spec.style != "block") rails(b);
}

} // namespace kt
