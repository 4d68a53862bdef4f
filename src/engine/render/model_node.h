#pragma once

#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/node_3d.h"

namespace kt {

class World3D;

// A mesh with a place in space.
class ModelNode : public Node3D {
public:
    explicit ModelNode(MeshRef mesh = nullptr, MaterialRef material = nullptr);
    ~ModelNode() override;

    MeshRef mesh;
    MaterialRef material; // for all surfaces; null leaves the mesh its own
    std::vector<MaterialRef> surfaces; // per surface of a model file, before `material`; null entries change nothing
    bool casts_shadow = true; // only spot lights throw shadows

protected:
    void entered() override;
    void left() override;

private:
    friend class World3D;
    World3D* _world = nullptr;
    int _place = -1; // in the world's list
};

// Gives one material to every mesh of a subtree.
void override_materials(Node& root, const MaterialRef& material);

} // namespace kt
