/*
 * Builds mesh nodes and swaps the materials of a whole subtree.
 */
#include "engine/render/model_node.h"

namespace kt {

ModelNode::ModelNode(MeshRef mesh, MaterialRef material) : mesh(std::move(mesh)), material(std::move(material)) {}

void override_materials(Node& root, const MaterialRef& material) {
    if (auto* model = root.as<ModelNode>()) {
        model->material = material;
        // These come before `material` and would hide the new one.
        model->surfaces.clear();
    }
    for (const auto& child : root.children()) override_materials(*child, material);
}

} // namespace kt
