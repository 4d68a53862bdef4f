#pragma once

#include "data/data.h"
#include "engine/render/camera.h"
#include "gallery/stage.h"
#include "sim/mesh_gen.h"
#include "sim/space_sky.h"

namespace kt {

// A fresh stage under a system's sky, in the light of its star, which would stand at `star`.
struct InSpace {
    InSpace(Gallery& gallery, int width, int height, std::string_view system, const Vec3& star = {1, 0.35, 0.6})
        : gallery(gallery), stage(_empty(fresh_stage(gallery, width, height))) {
        sky->show_system(GameData::SYSTEMS[system]);
        sky->aim(star * 1e6, Vec3(0), Vec3(0, 0, 1));
    }
    Node3D& put(MeshGen::Model model, const Vec3& at) const {
        auto& made = static_cast<Node3D&>(stage.add_node(std::move(model)));
        made.set_position(at);
        return made;
    }
    Image picture(double seconds = 0.1) const { // after this time
        gallery.run(seconds);
        return gallery.app.capture();
    }

    Gallery& gallery;
    Node3D& stage;
    SpaceSky* sky = &stage.add<SpaceSky>();
    Camera* camera = &stage.add<Camera>();

private:
    static Node3D& _empty(Node3D& stage) {
        stage.remove_children(); // its lights are those of a showroom
        return stage;
    }
};

// Pictures of one size in rows, from left to right.
class PictureSheet {
public:
    PictureSheet(int columns, int rows, int width, int height)
        : _columns(columns), _width(width), _height(height), _sheet(columns * width, rows * height, {0, 0, 0}) {}
    void add(const Image& picture) {
        _sheet.blend(picture, _count % _columns * _width, _count / _columns * _height);
        ++_count;
    }
    operator const Image&() const { return _sheet; }

private:
    int _columns, _width, _height, _count = 0;
    Image _sheet;
};

} // namespace kt
