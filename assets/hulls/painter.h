#pragma once

#include "engine/render/image.h"

namespace kt {

class Node;

// Paints a model without a graphics card: whole, from above its bow, before nothing. The picture is square.
Image paint_model(const Node& model, int pixels);

} // namespace kt
