// Everything short-lived, each effect at several moments, and a fight with all of them.

#include "sim/effects.h"
#include "engine/base/random.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "gallery/in_space.h"
#include "sim/aoe.h"
#include "sim/corrosion.h"

namespace kt {

namespace {

// The size of one tile in the sheet of moments. The other pictures bring their own sizes.
constexpr int WIDTH = 480, HEIGHT = 360;

// Puts up a ship as a mere prop. Its updating is switched off, so it keeps the place and the turn
// given here while the effects around it play.
Ship& add_ship(Node& stage, std::string_view hull, const Vec3& at, const Vec3& turn = Vec3(0)) {
    auto& ship = stage.add<Ship>();
    ship.setup(HullRef(hull), ShipFaction::PLAYER, {});
    ship.set_updating(false);
    ship.set_position(at);
    ship.set_rotation_deg(turn);
    return ship;
}

// One effect for the sheet: how to start it, and when and from how far to look at it.
struct Moments {
    const char* name;
    std::string_view hull; // what it happens to
    double away; // of the camera, in radii of the hull
    // In seconds since the start and in rising order, because draw_moments() lets only the
    // difference between two neighbours pass. Each effect has seven, to fill its share of the
    // sheet.
    std::vector<double> times;
    // A plain function pointer, so the lambdas can't capture anything. They take what they need
    // from the ship: its parent, its radius and its place.
    void (*start)(Ship& ship);
};

const Moments EFFECTS[] = {
    {"explosion",
     "dart",
     16,
     {0.05, 0.15, 0.3, 0.6, 1, 1.6, 2.4},
     [](Ship& ship) {
         // The ship is hidden rather than removed, as the next line still needs its parent and
         // radius.
         ship.set_visible(false);
         Effects::explosion(ship.parent(), Vec3(0), 3 * ship.radius);
     }},
    {"shield hit",
     "dart",
     6,
     {0.03, 0.08, 0.15, 0.22, 0.3, 0.38, 0.45},
     [](Ship& ship) {
         // The direction points from the struck ship to where the shot came from, as in
         // draw_fight(). Here that is the side facing the camera, so the hit isn't hidden behind
         // the hull.
         Effects::impact(ship.parent(), ship, ship.radius, Layer::SHIELD, normalized(Vec3(1, 0.4, 0.7)));
     }},
    {"armor hit",
     "dart",
     6,
     {0.03, 0.08, 0.15, 0.22, 0.3, 0.4, 0.5},
     [](Ship& ship) {
         Effects::impact(ship.parent(), ship, ship.radius, Layer::ARMOR, normalized(Vec3(1, 0.4, 0.7)));
     }},
    {"hull hit",
     "dart",
     6,
     {0.03, 0.08, 0.15, 0.3, 0.5, 0.8, 1.1},
     [](Ship& ship) { Effects::impact(ship.parent(), ship, ship.radius, Layer::HULL, normalized(Vec3(1, 0.4, 0.7))); }},
    {"shockwave",
     "dart",
     30,
     {0.03, 0.08, 0.15, 0.25, 0.35, 0.45, 0.6},
     [](Ship& ship) {
         Aoe::shockwave_fx(ship.parent(), Vec3(0), 10 * ship.radius, {1, 0.7, 0.25});
     }},
    {"bomb",
     "dart",
     50,
     {0.05, 0.12, 0.2, 0.35, 0.6, 1, 1.8},
     [](Ship& ship) {
         ship.set_visible(false);
         Aoe::burst_fx(ship.parent(), Vec3(0), 20 * ship.radius, {1, 0.45, 0.2});
     }},
};

void draw_moments(Gallery& gallery) {
    // Seven moments of six effects make 42 tiles. Another effect or moment needs a larger sheet.
    PictureSheet sheet(7, 6, WIDTH, HEIGHT);
    for (const Moments& effect : EFFECTS) {
        // Each effect gets a new space, so that nothing left over from the one before is in its
        // pictures.
        const InSpace space(gallery, WIDTH, HEIGHT, "Solace");
        Ship& ship = add_ship(space.stage, effect.hull, Vec3(0), {0, 50, 0});
        // Distance and effects both go by the radius of the hull, which keeps the framing the same
        // for a hull of another size: the explosion of 3 radii is seen from 16 radii away.
        space.camera->set_position(normalized(Vec3(0.2, 0.35, 1)) * effect.away * ship.radius);
        space.camera->look_at(Vec3(0));
        effect.start(ship);
        double now = 0;
        for (const double time : effect.times) {
            // Time runs on from picture to picture, so only the step since the last one is passed:
            // for the explosion 0.05, 0.1, 0.15, 0.3 and so on.
            sheet.add(space.picture(time - now));
            now = time;
        }
        std::printf("  %s: %d draw calls\n", effect.name, Renderer::instance()->stats().draw_calls);
    }
    gallery.save("effects", sheet);
}

// A laser, a stronger one, a mining beam and what electronic warfare looks like.
void draw_beams(Gallery& gallery) {
    const InSpace space(gallery, 1600, 900, "Halcyon");
    space.camera->set_position({0, 14, 46});
    space.camera->look_at({0, 0, -10});
    const struct {
        Color color;
        double width;
        // Chooses a persistent beam instead of a flash of 0.25 s.
        bool lasting;
    } beams[] = {{{1, 0.35, 0.2}, 0.3, false},
                 {Color(1, 0.35, 0.2).lerp({1, 0.95, 0.8}, 0.7), 0.55, false},
                 {{0.4, 1, 0.55}, 0.2, true},
                 {{0.7, 0.4, 1}, 0.08, true}};
    // The four pairs start at x = -30, -12, 6 and 24. Each target is offset from its source in the
    // same way, so the beams run parallel and don't cross.
    double x = -30;
    for (const auto& beam : beams) {
        Ship& from = add_ship(space.stage, "wren", {x, -2, 16}, {0, -8, 0});
        Ship& to = add_ship(space.stage, "dart", {x + 14, 4, -60}, {0, 120, 0});
        if (beam.lasting)
            Effects::persistent_beam(&space.stage, from, to, beam.color, beam.width);
        else
            Effects::beam_flash(&space.stage, from, to, Vec3(0), beam.color, beam.width, 0.25);
        x += 18;
    }
    // Early enough to catch the flashes, which last 0.25 s.
    gallery.save("beams", space.picture(0.04));
}

void draw_warp(Gallery& gallery) {
    const InSpace space(gallery, 1600, 900, "Solace");
    Ship& ship = add_ship(space.stage, "dart", Vec3(0));
    // The cast holds only as long as warp_tunnel() makes Particles, since static_cast doesn't
    // check it at run time.
    auto& tunnel = static_cast<Particles&>(ship.add_node(Effects::warp_tunnel()));
    tunnel.emitting = true;
    space.camera->fov = 90;
    space.camera->set_position({6, 5, 24});
    space.camera->look_at({0, 0, -20});
    // The tunnel has only just begun to emit, so it gets a whole second to fill.
    gallery.save("warp", space.picture(1));
}

void draw_fight(Gallery& gallery) {
    const InSpace space(gallery, 1920, 1080, "Solace", {1, 0.5, 0.7});
    Node3D& stage = space.stage;
    space.put(MeshGen::planet_model(7000, 12, MeshGen::PLANET_COLORS[1]), {-9000, -5000, -17000});
    space.camera->set_position({-34, 16, 62});
    space.camera->look_at({8, 3, -20});
    Ship& ours = add_ship(stage, "pyre", {-12, -6, 10}, {4, -62, 12});
    Ship& wing = add_ship(stage, "dart", {-46, 12, -8}, {0, -60, 20});
    Ship& near = add_ship(stage, "cutter", {46, 12, -34}, {5, 60, -20});
    Ship& far = add_ship(stage, "enforcer", {20, -14, -80}, {0, 100, 8});
    Effects::explosion(&stage, {26, 26, -90}, 24);
    // The explosion gets a head start that the beams of 0.25 s wouldn't survive. In the picture it
    // is about 0.43 s old and the beams are 0.08 s old.
    gallery.run(0.35);
    Effects::beam_flash(&stage, ours, near, Vec3(0), {1, 0.45, 0.2}, 0.5, 0.25);
    Effects::beam_flash(&stage, wing, far, Vec3(0), {0.4, 0.8, 1}, 0.3, 0.25);
    // Of the three beams only this one is given a point other than Vec3(0), and no impact for it
    // follows below.
    Effects::beam_flash(&stage, far, ours, Vec3(9, 14, 3), {1, 0.3, 0.25}, 0.3, 0.25);
    Effects::impact(&stage, near, near.radius, Layer::SHIELD, normalized(ours.position() - near.position()), true);
    Effects::impact(&stage, far, far.radius, Layer::HULL, normalized(wing.position() - far.position()));
    gallery.save("fight", space.picture(0.08));
}

void draw_effects(Gallery& gallery) {
    draw_moments(gallery);
    draw_beams(gallery);
    draw_warp(gallery);
    draw_fight(gallery);
}

const GalleryTopic TOPIC("effects", "explosions, hits, beams, the warp and a fight", draw_effects);

} // namespace

} // namespace kt
