// The walk through a station: its rooms by themselves with ships of several sizes, and what a pilot sees on the way.

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "gallery/in_game.h"
#include "gallery/stage.h"
#include "screen/station/pilot_figure.h"
#include "screen/station/station_interior.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_scene.h"
#include "sim/mesh_gen.h"
#include "sim/space_sky.h"

namespace kt {

namespace {

// One picture of the rooms: the ship on show, where the camera stands and aims, and where the
// pilot stands. The y of pilot is a z in the world, since the height comes from the ground there.
struct Look {
    const char* name;
    const char* hull;
    Vec3 eye, at;
    Vec2 pilot;
    double yaw; // degrees
};

constexpr Look LOOKS[] = {
    {"doorway_frigate", "wren", {0.6, 2.3, -4}, {0, 3.2, -38}, {-0.1, -8}, 0},
    {"doorway_cruiser", "bastion", {0.6, 2.3, -4}, {0, 3.6, -38}, {-0.1, -8}, 0},
    {"doorway_capital", "leviathan", {0.6, 2.3, -4}, {0, 4.4, -38}, {-0.1, -8}, 0},
    {"beside_the_ship", "pyre", {15.5, 2.3, -23.5}, {-3, 5.4, -50}, {12.2, -28}, 62},
    {"hologram", "wren", {-5, 2, 25}, {1, 2.6, 12}, {-3.4, 21.5}, -30},
    {"from_space", "pyre", {10, 3, -69}, {-2, 4.5, -20}, {7.6, -65}, 150},
};

// With everything that a good graphics card draws, and as phones have it.
void draw_rooms(Gallery& gallery) {
    // Both passes save the same views, the second with _plain after the name, as in hologram and
    // hologram_plain.
    for (const bool fine : {true, false}) {
        // The stage just made is taken away at once, and the StationScene steps in under the same
        // name.
        fresh_stage(gallery, 1280, 800).remove();
        auto& scene = gallery.app.view().add<StationScene>(fine);
        scene.name = "stage";
        gallery.app.view().samples = fine ? 4 : 1;
        scene.show_station("Meridian Trade Hub", true, SpaceSky::sky_of(GameData::SYSTEMS["Halcyon"]));
        for (const Look& look : LOOKS) {
            scene.show_ship(look.hull);
            scene.place_pilot({look.pilot.x, ground_height(look.pilot), look.pilot.y}, radians(look.yaw));
            scene.camera.set_position(look.eye);
            scene.camera.look_at(look.at);
            scene.animate(0.5);
            save_stage(gallery, strf("%s%s", look.name, fine ? "" : "_plain"));
        }
        scene.remove();
    }
}

// Presses the key, lets the game run for that many seconds, then sends the release. Without the
// release the key would still count as down in the steps that follow.
void hold(const InGame& in, Key key, double seconds) {
    InputEvent event{.kind = InputKind::KEY, .pressed = true, .physical = key, .key = key};
    in.gallery.app.send(event);
    in.gallery.run(seconds);
    event.pressed = false;
    in.gallery.app.send(event);
}

// One continuous walk for each window size. Every step starts where the last one left the pilot,
// so a changed time or turn shifts all the later pictures.
void draw_steps(Gallery& gallery) {
    for (const auto& [width, height, size] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        StationInterior& walk = *in.hud().interior;
        const auto save = [&](std::string_view name) { in.save(strf("walk_%s_%s", name, size)); };
        walk.enter();
        save("first_look");
        walk.waypoint_to("module", "miner_1");
        save("waypoint");
        walk.look({2, 0});
        save("waypoint_behind");
        // Takes back the turn of 2 made for the picture before, so that W leads into the hangar.
        walk.look({-2, 0});
        hold(in, Key::W, 2.6);
        save("hangar");
        hold(in, Key::A, 4.88);
        walk.look({2.6, 0.05});
        save("kiosk");
        walk.look({0.54, 0});
        walk.toggle_view();
        save("kiosk_first_person");
        walk.open_service("Station");
        save("station_window");
        walk.toggle_view();
    }
}

void draw_walk(Gallery& gallery) {
    draw_rooms(gallery);
    draw_steps(gallery);
}

const GalleryTopic WALK("walk", "a pilot on foot in a station", draw_walk);

} // namespace

} // namespace kt
