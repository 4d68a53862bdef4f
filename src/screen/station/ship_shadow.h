#pragma once

#include "engine/render/image.h"
#include "screen/station/ship_faces.h"

namespace kt {

// The soft shadow of a model below itself, black with its strength as alpha. It covers `size` units along x and z, around
// the origin of its frame, and has +z at its lower edge.
Image shadow_from_above(const std::vector<Face>& faces, const Vec2& size);

} // namespace kt
