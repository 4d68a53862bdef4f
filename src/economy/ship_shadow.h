#pragma once

#include "engine/render/image.h"

namespace kt {

class Node3D;

// The soft shadow of a model below itself, black with its strength as alpha. Its square is `size` units wide, around the
// origin of the model's parent, and has +z at its lower edge.
Image shadow_from_above(const Node3D& model, double size);

} // namespace kt
