/*
 * Sets up a lit scene, saves it, and lays models out in a grid of labelled tiles. fresh_stage
 * clears the view and gives back a node to fill, and save_stage writes the picture and prints its
 * cost. draw_sheet uses the one to begin and the other to end. The node lasts until the next
 * fresh_stage removes it, so no reference to it should be kept beyond that.
 */
#include "gallery/stage.h"

#include <cstdio>

#include "engine/render/bounds.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"

namespace kt {

Node3D& fresh_stage(Gallery& gallery, int width, int height) {
    gallery.resize(width, height);
    View& view = gallery.app.view();
    // The old stage is found by the name given below, so both must agree. The root is emptied too,
    // because draw_sheet hangs its labels there and not on the stage.
    if (Node* old = view.find("stage")) old->remove();
    view.root().remove_children();
    auto& stage = view.add<Node3D>();
    stage.name = "stage";
    stage.add<Light>(Light::Kind::SUN, Color(1, 0.96, 0.9), 1.8).set_orientation(look_along({-0.5, -0.55, -0.65}));
    stage.add<Light>(Light::Kind::SUN, Color(0.6, 0.72, 0.95), 0.7).set_orientation(look_along({0.8, -0.2, -0.4}));
    // Replaced as a whole, so that nothing a former topic changed carries over.
    Environment& environment = view.world().environment = {};
    environment.background = {0.09, 0.11, 0.15};
    environment.ambient = {0.3, 0.33, 0.42};
    environment.ambient_energy = 0.45;
    environment.exposure = 1.1;
    environment.glow = true;
    environment.bloom = 0.05;
    return stage;
}

void save_stage(Gallery& gallery, std::string_view name) {
    gallery.save(name);
    const RenderStats& stats = Renderer::instance()->stats();
    std::printf("  %d draw calls, %d triangles\n", stats.draw_calls, stats.triangles);
}

void draw_sheet(Gallery& gallery, std::string_view name, std::vector<Exhibit> exhibits, const Sheet& sheet) {
    // Rounds up: 15 exhibits in 3 columns make 17 / 3 = 5 rows, and 16 make 6. An empty list gives
    // 0 rows and a picture without height.
    const int count = static_cast<int>(exhibits.size()), rows = (count + sheet.columns - 1) / sheet.columns;
    Node3D& stage = fresh_stage(gallery, sheet.columns * sheet.width, rows * sheet.height);
    // From so far that perspective hardly shows; a tile is 1 high.
    auto& camera = stage.add<Camera>();
    camera.fov = 4;
    // Half of the 4 degrees is 2, so at this distance the view is just as high as the rows: 5 rows
    // need 2.5 / tan(2°), about 71.6.
    camera.set_position({0, 0, rows / 2.0 / std::tan(radians(2))});
    for (int i = 0; i < count; ++i) {
        const int column = i % sheet.columns, row = i / sheet.columns;
        const double aspect = static_cast<double>(sheet.width) / sheet.height;
        auto& pivot = stage.add<Node3D>();
        pivot.set_position({(column + 0.5 - sheet.columns / 2.0) * aspect, rows / 2.0 - row - 0.5, 0});
        // The tilt is on the pivot and the turn on the model, so a model is turned first and then
        // tilted towards the viewer, whatever its yaw.
        pivot.set_rotation_deg({sheet.pitch, 0, 0});
        auto& model = static_cast<Node3D&>(pivot.add_node(std::move(exhibits[static_cast<size_t>(i)].model)));
        const Bounds bounds = model_bounds(model);
        const Vec3 size = bounds.size();
        // The tightest side decides: a model 100 long, 30 wide and 20 high gets min(0.0125, 0.042,
        // 0.031) = 0.0125.
        const double fitting = std::min({1.25 / size.z, 1.25 / size.x, 0.62 / size.y});
        model.set_scale(sheet.scale > 0 ? sheet.scale : fitting);
        model.set_orientation(rotation_deg({0, sheet.yaw, 0}) * model.orientation());
        // Brings the middle of the model onto the pivot. It reads the scale and orientation, so it
        // must follow both.
        model.set_position(model.orientation() * -bounds.center() * model.scale());
        auto& label =
            gallery.app.view().root().add<Label>(exhibits[static_cast<size_t>(i)].label, 12.0, Color(0.7, 0.75, 0.8));
        label.set_position({column * sheet.width + 8.0, row * sheet.height + 4.0});
        label.set_size({sheet.width, 18});
    }
    save_stage(gallery, name);
}

} // namespace kt
