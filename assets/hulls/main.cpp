// Draws a picture of every hull for the lists of the game: `draw_hulls FOLDER`. The build runs it.

#include <cstdio>

#include "assets/hulls/painter.h"
#include "data/data.h"
#include "sim/mesh_gen.h"

using namespace kt;

int main(int count, char** arguments) {
    if (count != 2) return std::puts("draw_hulls FOLDER"), 1;
    const Path folder = arguments[1];
    std::filesystem::create_directories(folder);
    for (const HullDef& hull : GameData::SHIPS) {
        const Path file = folder / (GameData::icon_file(hull.id) + ".png");
        if (paint_model(*MeshGen::ship_model(hull), 128).save_png(file)) continue;
        std::fprintf(stderr, "%s can't be written\n", file.c_str());
        return 1;
    }
}
