#pragma once

#include "engine/render/image.h"

namespace kt {

class Node3D;

// The soft shadow of a model below itself, black with its strength as alpha. It covers `size` units along x and z, around
// the origin of the model's parent, and has +z at its lower edge.
Image shadow_from_above(const Node3D& model, const Vec2& size);

} // namespace kt
