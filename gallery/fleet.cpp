// The player's pilots: their windows, and their ships around the player's.

#include "game/fleet/fleet.h"
#include "engine/ui/popup_menu.h"
#include "gallery/in_game.h"
#include "game/core/camera_rig.h"
#include "game/core/pilot_creator.h"
#include "game/fleet/fleet_ship.h"
#include "game/fleet/pilot_files.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/pilot_menus.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/fleet_window.h"
#include "sim/ship.h"

namespace kt {

namespace {

constexpr int WIDTH = 1280, HEIGHT = 800;

// Six pilots with six faces, in space at a belt.
struct Squadron : InGame {
    // Gets the game ready in a fixed order: the pilots join while docked, then everybody undocks,
    // and only then are the ships moved, since the loop over live needs them in space.
    explicit Squadron(Gallery& gallery) : InGame(gallery, WIDTH, HEIGHT) {
        SpaceGame& g = game();
        const std::string_view hulls[] = {"hornet", "mule", "osprey", "bastion", "wren"};
        // The fixed seed gives the pilots the same looks in the same order on each run. The
        // player's look is drawn first, so another draw before it would change all the faces.
        Random random(7);
        g.pilot.who = {"Mara Quell", PilotCreator::random_look(random), "core", 1};
        for (const std::string_view hull : hulls) {
            // The record lives for one pass only, and add_pilot gets its address just for that
            // call. The mule carries a miner beside its laser; the other hulls carry two lasers.
            const ShipRecord ship{.type = std::string(hull),
                                  .fitting = {"pulse_laser_1", hull == "mule" ? "miner_1" : "pulse_laser_1"}};
            const PilotLook look = PilotCreator::random_look(random);
            fleet().add_pilot({PilotCreator::random_name(), look, "core", 2}, &ship);
        }
        g.pilot_changed();
        g.travel.undock();
        gallery.run(0.2);
        // Here the player can't be hurt, while the others get a hull of 1e6 below, so the fight
        // can damage them and still leave them all in the picture.
        g.player->invulnerable = true;
        g.player->set_position(g.star_system.belts[0]->position() + Vec3(0, 300, 0));
        for (FleetShip* ship : fleet().live) {
            ship->set_position(g.player->position() + dice().direction() * 80.0);
            ship->max_hull = ship->hull = 1e6;
        }
    }
    Fleet& fleet() const { return *game().fleet; }
};

// Goes from rest to align to warp, and leaves the squadron on its way to the gate. draw_windows
// takes over from there.
void draw_space(Gallery& gallery, const Squadron& scene) {
    SpaceGame& g = scene.game();
    g.ship_orders.stop();
    g.camera_rig->set_distance(150);
    scene.save("fleet_around_its_leader", 12);
    g.ship_orders.warp(g.star_system.first(ObjectKind::GATE));
    scene.save("fleet_aligns", 4);
    // Waits in half seconds, at most 20 of them, so 10 seconds, and stops as soon as the player is
    // in warp. The picture then comes half a second into it.
    for (int i = 0; i < 20 && !g.player->is_warping(); ++i) gallery.run(0.5);
    scene.save("fleet_warps", 0.5);
}

void draw_windows(Gallery& gallery, const Squadron& scene) {
    SpaceGame& g = scene.game();
    // Lets the warp end first, as ships that still align or fly in warp couldn't take part in the
    // fight. It gives up after 200 steps of half a second, or 100 seconds.
    for (int i = 0; i < 200 && !std::ranges::all_of(scene.fleet().fleet_ships(),
                                                    [](const Ship* ship) {
                                                        return ship->nav != Nav::WARP_ALIGN && !ship->is_warping();
                                                    });
         ++i)
        gallery.run(0.5);
    for (const auto& pilot : scene.fleet().others) pilot->mode = FleetMode::ASSIST, pilot->focus = FleetFocus::CLOSEST;
    for (int i = 0; i < 3; ++i) {
        // The three pirates stand at x offsets of 100, 140 and 180 from the player. A hull of 1e9
        // keeps them alive through the six seconds of fight, and naming the player as aggressor
        // gives them a target.
        Ship& pirate = g.pirates.add("syn_marauder");
        pirate.set_position(g.player->position() + Vec3(100 + 40 * i, 10 * i, 120));
        pirate.max_hull = pirate.hull = 1e9;
        pirate.aggressor = g.player;
    }
    gallery.run(6);
    auto& window = scene.hud().window<FleetWindow>();
    window.open();
    scene.save("fleet_window_fight");
    window.close();

    scene.fleet().export_pilot(1);
    SpaceObject& station = *g.star_system.first(ObjectKind::STATION);
    // The ships are brought to the station before the player docks, so they needn't fly there from
    // the belt.
    for (FleetShip* ship : scene.fleet().live) ship->set_position(station.position() + Vec3(0, 500, 0));
    g.travel.dock(station);
    gallery.run(0.3);
    window.open();
    scene.save("fleet_window_docked");
    open_pilot_menu(scene.hud(), scene.fleet().others.front()->id);
    scene.save("fleet_pilot_menu");
    scene.hud().menu->close();
    window.close();
    // Pilots leave from the back of the list until three are left, so the window for adding one
    // has places to offer. Each is marked as docked by hand before it retires.
    while (scene.fleet().count() > 3) {
        Pilot& last = *scene.fleet().others.back();
        last.docked = true;
        scene.fleet().retire(last.id);
    }
    // Saving is brought to its end before the list of pilot files is read for the last picture.
    g.save_file.finish();
    auto& adding = scene.hud().window<AddPilotWindow>();
    adding.open();
    scene.save("fleet_add_choices");
    adding.show_files(PilotFiles::known());
    scene.save("fleet_add_from_files");
    adding.close();
}

// The order matters: both halves use the same squadron, and the second begins with the warp that
// the first started.
void draw_fleet(Gallery& gallery) {
    const Squadron scene(gallery);
    draw_space(gallery, scene);
    draw_windows(gallery, scene);
}

const GalleryTopic FLEET{"fleet", "the player's other pilots, in space and in their windows", draw_fleet};

} // namespace

} // namespace kt
