#pragma once

#include <array>
#include <vector>

#include "engine/render/bounds.h"

namespace kt {

// The triangles of a model as they stand in the frame of its parent, from all parts that are more than light.
using Face = std::array<Vec3, 3>;
std::vector<Face> model_faces(const Node& model);

// What stands in the way: a box around all that lies lower than `below` in each cell of the floor. `cell` is its size
// across and along.
std::vector<Bounds> boxes_around(const std::vector<Face>& faces, const Vec2& cell, double below);

} // namespace kt
