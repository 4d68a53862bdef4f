#include "engine/render/noise.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace kt {

namespace {

uint32_t mixed(uint32_t x) {
    x ^= x >> 16;
    x *= 0x7feb352dU;
    x ^= x >> 15;
    x *= 0x846ca68bU;
    return x ^ (x >> 16);
}

// The slope of the noise at a corner of the lattice, along one of its twelve edges. A table, since the processor can't
// guess which one comes next.
constexpr struct {
    double x, y, z;
} SLOPES[16] = {
    {-1, -1, 0}, {1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}, {1, 0, 1},
    {-1, -1, 0}, {-1, 1, 0}, {1, -1, 0}, {1, 1, 0}, {0, -1, -1}, {0, 1, -1}, {0, -1, 1}, {0, 1, 1},
};

double octave(uint32_t seed, const Vec3& point) {
    const Vec3 cell = glm::floor(point), in = point - cell;
    const Vec3 t = in * in * in * (in * (in * 6.0 - 15.0) + 10.0);
    const auto x = static_cast<uint32_t>(to_int(cell.x)), y = static_cast<uint32_t>(to_int(cell.y)),
               z = static_cast<uint32_t>(to_int(cell.z));
    // Corners share what they can of their hashes: these are most of the work.
    const auto edge = [&](uint32_t layer, uint32_t dy, uint32_t dz) {
        const uint32_t row = mixed(y + dy + layer);
        const auto corner = [&](uint32_t dx) {
            const auto& slope = SLOPES[mixed(seed + mixed(x + dx + row)) % 16];
            return slope.x * (in.x - dx) + slope.y * (in.y - dy) + slope.z * (in.z - dz);
        };
        return lerp(corner(0), corner(1), t.x);
    };
    const auto face = [&](uint32_t dz) {
        const uint32_t layer = mixed(z + dz);
        return lerp(edge(layer, 0, dz), edge(layer, 1, dz), t.y);
    };
    return lerp(face(0), face(1), t.z);
}

} // namespace

double Noise::at(const Vec3& point) const {
    double sum = 0, strength = 1, total = 0;
    Vec3 where = point * _frequency;
    for (int i = 0; i < _octaves; ++i) {
        sum += octave(_seed + static_cast<uint32_t>(i) * 0x9e3779b9U, where) * strength;
        total += strength;
        strength *= 0.5;
        where *= 2.0;
    }
    // A single octave seldom leaves two thirds of its range; this spreads it.
    return total > 0 ? std::clamp(sum / total * 1.4, -1.0, 1.0) : 0;
}

} // namespace kt
