#pragma once

#include <atomic>

#include "engine/render/image.h"

namespace kt {

// In the order of `MeshGen::PLANET_COLORS`.
enum class PlanetKind : uint8_t { ROCKY, OCEAN, GAS, ICE, JUNGLE, LAVA, VIOLET };

// The pictures from which `planet.glsl` draws a planet: longitude by latitude, the north pole in the top row. They come
// from noise on the ball itself and have no seam.
struct PlanetMaps {
    Image ground; // colours; the alpha tells how much it mirrors the sun
    Image relief; // red: clouds; green and blue: slopes to the east and to the north, 0.5 is level; alpha: night glow

    // Takes half a second for 512 rows, so it belongs on another thread. Empty when `stop` is set meanwhile.
    static PlanetMaps paint(PlanetKind kind, uint32_t seed, int rows, const std::atomic<bool>& stop);
};

} // namespace kt
