#pragma once

#include <string>
#include <vector>

#include "engine/scene/node_3d.h"
#include "gallery/gallery.h"

namespace kt {

// An empty picture of this size, with good light from two sides; what was there before is gone.
Node3D& fresh_stage(Gallery& gallery, int width, int height);
// Saves what stands on the stage, and says what it cost to draw.
void save_stage(Gallery& gallery, std::string_view name);

struct Exhibit {
    std::unique_ptr<Node3D> model;
    std::string label;
};
struct Sheet {
    int columns = 6, width = 300, height = 210; // of a tile, in pixels
    double pitch = 24, yaw = 145; // degrees by which each model is turned
    double scale = 0; // tiles a unit; 0 fits each model into its tile
};
// Models beside each other, all seen from the same side.
void draw_sheet(Gallery& gallery, std::string_view name, std::vector<Exhibit> exhibits, const Sheet& sheet);

} // namespace kt
