#pragma once

#include <vector>

#include "engine/render/mesh.h"
#include "engine/render/world_node.h"

namespace kt {

// A mesh with a place in space.
class ModelNode : public WorldNode<ModelNode> {
public:
    explicit ModelNode(MeshRef mesh = nullptr, MaterialRef material = nullptr);

    MeshRef mesh;
    MaterialRef material; // covers all surfaces; null leaves the mesh its own
    std::vector<MaterialRef> surfaces; // one for each surface of a model file, before `material`; null changes nothing
    bool casts_shadow = true; // only spot lights throw shadows
};

// Gives one material to every mesh of a subtree.
void override_materials(Node& root, const MaterialRef& material);

} // namespace kt
