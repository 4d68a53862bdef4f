// Drones and frigates at work, as the player sees them from the usual place of the camera, and their window.

#include "game/fleet/drones.h"
#include "gallery/in_game.h"
#include "game/fleet/flights.h"
#include "game/pirates.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/windows/drones_window.h"
#include "sim/asteroid.h"
#include "sim/effects.h"

namespace kt {

namespace {

constexpr int WIDTH = 1280, HEIGHT = 800;

// In space, near a belt, in a ship of that hull that nothing hurts.
struct Scene : InGame {
    // The ship is made invulnerable and moved only after undocking and the change of hull, so that
    // both apply to the ship that is flown in the pictures.
    Scene(Gallery& gallery, std::string_view hull) : InGame(gallery, WIDTH, HEIGHT) {
        SpaceGame& g = game();
        g.travel.undock();
        fly(g, hull);
        g.player->invulnerable = true;
        g.player->set_position(g.star_system.belts[0]->position() + Vec3(0, 400, 0));
    }
    // Adds a pirate at a place relative to the player, who must therefore be in position already.
    // Its hull and the maximum are raised together, so it outlasts the drones and still counts as
    // undamaged.
    Ship& pirate(std::string_view hull, const Vec3& place) const {
        Ship& made = game().pirates.add(hull);
        made.set_position(game().player->position() + place);
        made.max_hull = made.hull = 1e9;
        return made;
    }
};

void draw_mining(Gallery& gallery) {
    const Scene scene(gallery, "mule");
    SpaceGame& g = scene.game();
    // A rock of the scene's own, at a fixed offset about 64 from the ship, so the picture doesn't
    // depend on how the belt is laid out.
    auto& rock = g.star_system.world.add<Asteroid>();
    rock.setup("Ferrite", 14, 5, 100000);
    rock.set_position(g.player->position() + Vec3(-45, 4, 45));
    g.flown().drones = {{"drone_mining_1", 5}};
    // The order is the same as in the fight below: fill the bay, launch, and only then give the
    // order to the drones that are out.
    g.drones->launch_all();
    g.drones->mine(&rock);
    scene.save("drones_mining", 8);
}

void draw_fight(Gallery& gallery) {
    const Scene scene(gallery, "rampart");
    SpaceGame& g = scene.game();
    Ship& pirate = scene.pirate("syn_marauder", {-50, 8, 130});
    g.flown().drones = {{"drone_medium_1", 3}, {"drone_light_2", 2}, {"drone_web_1", 1}};
    g.drones->launch_all();
    g.drones->engage(&pirate);
    gallery.run(7);
    // A shot is seen for a fifth of a second.
    const auto shooting = [&] {
        // Children of another type give null here, and a beam towards any other target than the
        // pirate doesn't count.
        return std::ranges::any_of(g.star_system.world.children(), [&](const auto& node) {
            const auto* beam = node->template as<BeamFX>();
            return beam && beam->dst == &pirate;
        });
    };
    while (!shooting()) gallery.run(0);
    // No more time may pass here, as the beam that ended the wait could be gone again.
    scene.save("drones_fighting", 0);
    Hud::instance->window<DronesWindow>().open();
    scene.save("drones_window_fight");
}

// Two kinds of craft meet here: the frigates stand in the hangar and are launched by flights,
// while the fighters and repair drones lie in the ship's own bay and are launched by drones.
void draw_flight(Gallery& gallery) {
    const Scene scene(gallery, "rookery");
    SpaceGame& g = scene.game();
    const std::string_view frigates[] = {"wren", "dart", "hornet", "osprey", "kestrel"};
    // The uids 900 to 904 tell the five frigates apart.
    for (int i = 0; i < 5; ++i) g.flights->hangar()[i] = {.uid = 900 + i, .type = std::string(frigates[i])};
    // Set after the loop, which replaces whole entries and would wipe it out. Only the kestrel is
    // damaged.
    g.flights->hangar()[4].armor = 0.4;
    g.flown().drones = {{"fighter_assault_1", 3}, {"fighter_lance_1", 2}, {"drone_repair_1", 4}};
    g.flights->launch_all();
    for (const double seconds : {0.1, 1.5, 4.0}) scene.save(strf("flight_after_%d_s", std::round(seconds)), seconds);
    g.drones->launch("fighter_assault_1", 2);
    Hud::instance->window<DronesWindow>().open();
    scene.save("drones_window_supercarrier");
}

// This takes a plain InGame, as the constructor of Scene would undock and move the ship to a belt.
void draw_docked(Gallery& gallery) {
    const InGame scene(gallery, WIDTH, HEIGHT);
    SpaceGame& g = scene.game();
    g.travel.dock(*g.star_system.first(ObjectKind::STATION));
    fly(g, "eyrie");
    g.flown().drones = {{"drone_light_1", 12}, {"drone_mining_2", 5}, {"fighter_interceptor_2", 8}};
    g.flights->hangar()[1] = {.uid = 900, .type = "wren", .armor = 0.5, .hull = 0.8};
    Hud::instance->window<DronesWindow>().open();
    scene.save("drones_window_docked");
}

// Each of the four makes its own scene, so none relies on what an earlier one set up.
void draw_drones(Gallery& gallery) {
    draw_mining(gallery);
    draw_fight(gallery);
    draw_flight(gallery);
    draw_docked(gallery);
}

const GalleryTopic DRONES{"drones", "drones mining and fighting, a carrier's flight, and their window", draw_drones};

} // namespace

} // namespace kt
