#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "gallery/stage.h"
#include "sim/ship.h"
#include "world/probe_map.h"
#include "world/probe_scanner.h"
#include "world/site_beacon.h"

namespace kt {

static void draw_scanner(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.undock();
        game._load_active(game.add_ship_instance("wren", {"probe_launcher_2", "", "", "", "scan_rig_1", ""}));
        game.create_player_ship();
        game.player->set_position({40000, 0, 20000});
        gallery.run(0.5);
        game.scanner->toggle();
        game.sites->launch_probes();
        game.sites->analyze();
        gallery.run(3);
        game.sites->arrange({20000, 10000}, 0.5);
        game.sites->step_range(-1);
        game.sites->analyze();
        game.scanner->map->fit();
        in.save(strf("scanner_%s", name), 3);
    }
}

static void draw_sites(Gallery& gallery) {
    draw_scanner(gallery);
    std::vector<Exhibit> beacons;
    for (const bool danger : {false, true})
        for (const bool hidden : {false, true})
            beacons.push_back({SiteBeacon::model(hidden, 3, danger),
                               std::string(danger ? "dangerous " : "") + (hidden ? "signature" : "anomaly")});
    draw_sheet(gallery, "beacons", std::move(beacons),
               {.columns = 4, .width = 300, .height = 500, .pitch = 10, .scale = 1 / 90.0});
}

static const GalleryTopic SITES{"sites", "the probe scanner and the beacons of combat sites", draw_sites};

} // namespace kt
