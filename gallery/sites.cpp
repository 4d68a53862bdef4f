#include "gallery/stage.h"
#include "world/site_beacon.h"

namespace kt {

static void draw_sites(Gallery& gallery) {
    std::vector<Exhibit> beacons;
    for (const bool danger : {false, true})
        for (const bool hidden : {false, true})
            beacons.push_back({SiteBeacon::model(hidden, 3, danger),
                               std::string(danger ? "dangerous " : "") + (hidden ? "signature" : "anomaly")});
    draw_sheet(gallery, "beacons", std::move(beacons),
               {.columns = 4, .width = 300, .height = 500, .pitch = 10, .scale = 1 / 90.0});
}

static const GalleryTopic SITES{"sites", "the beacons of combat sites", draw_sites};

} // namespace kt
