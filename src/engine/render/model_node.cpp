#include "engine/render/model_node.h"

#include "engine/render/world_3d.h"

namespace kt {

ModelNode::ModelNode(MeshRef mesh, MaterialRef material) : mesh(std::move(mesh)), material(std::move(material)) {}

ModelNode::~ModelNode() {
    if (_world) _world->remove(*this);
}

void ModelNode::entered() {
    Node3D::entered();
    if (World3D* world = World3D::of(*this)) world->add(*this);
}

void ModelNode::left() {
    if (_world) _world->remove(*this);
    Node3D::left();
}

void override_materials(Node& root, const MaterialRef& material) {
    if (auto* model = root.as<ModelNode>()) {
        model->material = material;
        model->surfaces.clear();
    }
    for (const auto& child : root.children()) override_materials(*child, material);
}

} // namespace kt
