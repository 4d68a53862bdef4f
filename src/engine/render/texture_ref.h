#pragma once

#include <memory>

namespace kt {

class Texture;

// How pictures are passed and kept. Who makes or reads one includes image.h.
using TextureRef = std::shared_ptr<Texture>;

} // namespace kt
