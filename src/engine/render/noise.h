#pragma once

#include <cstdint>

#include "engine/base/math.h"

namespace kt {

// Smooth 3D noise: the same seed always gives the same. Sampled on directions from a centre it has no seams.
class Noise {
public:
    // `frequency` is the number of lumps a unit; each further octave is twice as fine and half as strong.
    explicit Noise(uint32_t seed, double frequency = 1, int octaves = 1)
        : _seed(seed), _frequency(frequency), _octaves(octaves) {}

    double at(const Vec3& point) const; // from -1 to 1

private:
    uint32_t _seed;
    double _frequency;
    int _octaves;
};

} // namespace kt
