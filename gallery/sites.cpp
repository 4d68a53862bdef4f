/*
 * Pictures the things a pilot finds in space: the probe scanner at work, the landmarks, and the
 * beacons of sites. The scanner and the visits run in a real game, moving the ship and letting
 * time pass before they save, while the bare models go through draw_sheet. draw_sites calls the
 * parts one after another.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "gallery/stage.h"
#include "game/core/camera_rig.h"
#include "game/sites/poi.h"
#include "game/sites/site_beacon.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/windows/probe_map.h"
#include "screen/windows/probe_scanner.h"

namespace kt {

static void draw_scanner(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.travel.undock();
        fly(game, "wren", {"probe_launcher_2", "", "", "", "scan_rig_1", ""}).set_position({40000, 0, 20000});
        gallery.run(0.5);
        auto& scanner = in.hud().window<ProbeScanner>();
        scanner.open();
        game.sites->launch_probes();
        game.sites->analyze();
        gallery.run(3);
        // The probes are moved and their range stepped after the first analysis has had its 3
        // seconds. The second analysis then works with the new arrangement, and the map is fitted
        // after that.
        game.sites->arrange({20000, 10000}, 0.5);
        game.sites->step_range(-1);
        game.sites->analyze();
        scanner.map->fit();
        in.save(strf("scanner_%s", name), 3);
    }
}

static void draw_landmarks(Gallery& gallery) {
    std::vector<Exhibit> landmarks;
    for (const PoiKind& kind : Poi::KINDS) {
        // A new generator with the same seed for each kind, so that a model doesn't change when
        // kinds are added or reordered before it.
        Random random(5);
        landmarks.push_back({Poi::model(kind.id, random), std::string(kind.label)});
    }
    draw_sheet(gallery, "landmarks", std::move(landmarks), {.columns = 3, .width = 600, .height = 450, .pitch = 12});
}

// Each sort once in its place, as seen by a ship that has just come out of warp.
static void draw_visits(Gallery& gallery) {
    const InGame in(gallery, 1280, 800);
    SpaceGame& game = in.game();
    game.travel.undock();
    std::set<std::string> seen;
    for (const SystemDef& system : GameData::SYSTEMS) {
        if (seen.size() == static_cast<size_t>(Poi::KINDS.size())) break;
        // The layout is asked before the system is entered, so a system without a new kind is
        // passed over and costs no change of system.
        if (std::ranges::none_of(Poi::layout(system.id),
                                 [&](const auto& spot) { return !seen.contains(std::string(spot.kind->id)); }))
            continue;
        game.star_system.enter(system.id);
        for (const Ref<Landmark>& landmark : game.poi->here) {
            const std::string kind(landmark->spot.kind->id);
            if (!seen.insert(kind).second) continue;
            // The direction from the system's origin to the landmark, which must not lie at the
            // origin itself. The ship stops 250 short of its edge: for one 10000 out with a radius
            // of 300, that is at 9450.
            const Vec3 side = normalized(landmark->position());
            game.player->set_position(landmark->position() - side * (landmark->radius + 250));
            game.player->set_orientation(look_along(side));
            // The reverse of the ship's heading puts the camera behind it, and 0.3 radians, about
            // 17 degrees, turn it aside so that the ship doesn't hide the landmark.
            game.camera_rig->yaw = std::atan2(-side.x, -side.z) + 0.3;
            game.camera_rig->pitch = 0.15;
            game.camera_rig->set_distance(60);
            in.save("at_" + kind, 9); // when its messages are gone
        }
    }
}

static void draw_sites(Gallery& gallery) {
    draw_scanner(gallery);
    draw_landmarks(gallery);
    draw_visits(gallery);
    std::vector<Exhibit> beacons;
    for (const bool danger : {false, true})
        for (const bool hidden : {false, true})
            beacons.push_back({SiteBeacon::model(hidden, 3, danger),
                               std::string(danger ? "dangerous " : "") + (hidden ? "signature" : "anomaly")});
    // One scale for the four, with 90 units to the height of a tile, so that their sizes can be
    // compared.
    draw_sheet(gallery, "beacons", std::move(beacons),
               {.columns = 4, .width = 300, .height = 500, .pitch = 10, .scale = 1 / 90.0});
}

static const GalleryTopic SITES{"sites", "the probe scanner, landmarks and the beacons of combat sites", draw_sites};

} // namespace kt
