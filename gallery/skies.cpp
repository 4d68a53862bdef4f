// What is behind everything: the skies of several systems, planets of every kind, stars.

#include "gallery/in_space.h"

namespace kt {

namespace {

// Neighbours in the core, then systems from far apart; each seen in two directions.
void draw_systems(Gallery& gallery) {
    PictureSheet sheet(4, 4, 640, 400);
    for (const char* id : {"Halcyon", "Solace", "Lyre", "Aster", "Calder", "Kiln", "Dusk", "Cinder"}) {
        const InSpace space(gallery, 640, 400, id);
        for (const double yaw : {20.0, 200.0}) {
            space.camera->set_rotation_deg({10, yaw, 0});
            sheet.add(space.picture());
        }
    }
    gallery.save("skies", sheet);
}

// Each kind twice: as it hangs in the sky, and half in the dark.
void draw_planets(Gallery& gallery) {
    PictureSheet sheet(4, 4, 640, 480);
    uint32_t seed = 5;
    for (const Color& color : MeshGen::PLANET_COLORS) {
        for (const Vec3& star : {Vec3(0.5, 0.3, 0.9), Vec3(1, 0.2, -0.25)}) {
            const InSpace space(gallery, 640, 480, "Halcyon", star);
            space.camera->fov = 42;
            space.put(MeshGen::planet_model(5000, seed += 77, color), {0, 0, -16500});
            sheet.add(space.picture());
        }
    }
    gallery.save("planets", sheet);
}

void draw_stars(Gallery& gallery) {
    PictureSheet sheet(3, 2, 640, 480);
    for (const double distance : {110000.0, 38000.0}) {
        for (const char* id : {"Halcyon", "Blackwake", "Oros"}) {
            const InSpace space(gallery, 640, 480, id);
            space.put(MeshGen::star_model(14000, GameData::SYSTEMS[id].star), {0, 0, -distance});
            sheet.add(space.picture());
        }
    }
    gallery.save("stars", sheet);
}

// What a pilot sees at a station above a planet.
void draw_view(Gallery& gallery) {
    const InSpace space(gallery, 1920, 1080, "Solace", {1, 0.25, 0.15});
    space.camera->set_rotation_deg({0, -35, 0});
    space.put(MeshGen::planet_model(7000, 12, MeshGen::PLANET_COLORS[1]), {8000, -3600, -13500});
    space.put(MeshGen::planet_model(6000, 4, MeshGen::PLANET_COLORS[2]), {-4000, 12000, -48000});
    gallery.save("planet_near", space.picture());
}

void draw_skies(Gallery& gallery) {
    draw_systems(gallery);
    draw_planets(gallery);
    draw_stars(gallery);
    draw_view(gallery);
}

const GalleryTopic SKIES("skies", "the skies of several systems, planets and stars", draw_skies);

} // namespace

} // namespace kt
