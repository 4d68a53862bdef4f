#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"
#include "engine/render/model_node.h"

namespace kt {

// A model read from a glTF file in its binary form: nodes with their names and transforms, meshes with a surface for
// each material, and the materials with their names, looks and pictures. A material that glows has the colour of its
// glow.
class ModelFile {
public:
    // Null when the file is missing or broken, even in part.
    static std::shared_ptr<const ModelFile> load(const Path& file);
    static std::shared_ptr<const ModelFile> from_bytes(std::string_view bytes);

    // A tree of its own for every use, under a root without a name; meshes and materials are shared.
    std::unique_ptr<Node3D> make() const;

private:
    struct Part {
        std::string name;
        int parent = -1; // the number of the part above, which is earlier in the list
        Vec3 position{0};
        Quat orientation{1, 0, 0, 0};
        Vec3 scale{1};
        MeshRef mesh;
    };
    std::vector<Part> _parts;
};

} // namespace kt
