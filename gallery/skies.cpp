// What is behind everything: the skies of several systems, planets of every kind, stars.

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "engine/ui/view.h"
#include "gallery/stage.h"
#include "sim/mesh_gen.h"
#include "sim/space_sky.h"

namespace kt {

namespace {

// A system without anything in it; its star would stand at `star`.
struct Space {
    Space(Gallery& gallery, int width, int height, const char* system, const Vec3& star = {1, 0.35, 0.6})
        : gallery(gallery), stage(fresh_stage(gallery, width, height)), sky(stage.add<SpaceSky>()),
          camera(stage.add<Camera>()) {
        for (const auto& child : stage.children())
            if (auto* light = child->as<Light>()) light->energy = 0;
        sky.show_system(GameData::SYSTEMS[system]);
        sky.aim(star * 1e6, Vec3(0), Vec3(0, 0, 1));
        sky.fill_light.energy = 0.2;
    }
    Node3D& put(MeshGen::Model model, const Vec3& at) {
        auto& made = static_cast<Node3D&>(stage.add_node(std::move(model)));
        made.set_position(at);
        return made;
    }
    Image picture() {
        gallery.run(0.1);
        return gallery.app.capture();
    }

    Gallery& gallery;
    Node3D& stage;
    SpaceSky& sky;
    Camera& camera;
};

void put_beside(Image& sheet, const Image& picture, int place, int columns) {
    sheet.blend(picture, place % columns * picture.width(), place / columns * picture.height());
}

// Neighbours in the core, then systems from far apart; each seen in two directions.
void draw_systems(Gallery& gallery) {
    Image sheet(2560, 1600);
    int place = 0;
    for (const char* id : {"Halcyon", "Solace", "Lyre", "Aster", "Calder", "Kiln", "Dusk", "Cinder"}) {
        Space space(gallery, 640, 400, id);
        for (const double yaw : {20.0, 200.0}) {
            space.camera.set_rotation_deg({10, yaw, 0});
            put_beside(sheet, space.picture(), place++, 4);
        }
    }
    gallery.save("skies", sheet);
}

// Each kind twice: as it hangs in the sky, and half in the dark.
void draw_planets(Gallery& gallery) {
    Image sheet(4 * 640, 4 * 480);
    int place = 0;
    for (const Color& color : MeshGen::PLANET_COLORS) {
        for (const Vec3& star : {Vec3(0.5, 0.3, 0.9), Vec3(1, 0.2, -0.25)}) {
            Space space(gallery, 640, 480, "Halcyon", star);
            space.camera.fov = 42;
            space.put(MeshGen::planet_model(5000, static_cast<uint32_t>(place * 77 + 5), color), {0, 0, -16500});
            put_beside(sheet, space.picture(), place++, 4);
        }
    }
    gallery.save("planets", sheet);
}

void draw_stars(Gallery& gallery) {
    Image sheet(3 * 640, 2 * 480);
    int place = 0;
    for (const double distance : {110000.0, 38000.0}) {
        for (const char* id : {"Halcyon", "Calder", "Dusk"}) {
            Space space(gallery, 640, 480, id);
            space.put(MeshGen::star_model(14000, GameData::SYSTEMS[id].star), {0, 0, -distance});
            put_beside(sheet, space.picture(), place++, 3);
        }
    }
    gallery.save("stars", sheet);
}

// What a pilot sees at a station above a planet.
void draw_view(Gallery& gallery) {
    Space space(gallery, 1920, 1080, "Solace", {1, 0.25, 0.15});
    space.camera.set_rotation_deg({0, -35, 0});
    space.put(MeshGen::planet_model(7000, 12, MeshGen::PLANET_COLORS[1]), {8000, -3600, -13500});
    space.put(MeshGen::planet_model(4000, 3, MeshGen::PLANET_COLORS[2]), {-2000, 22000, -72000});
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
