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

// The slope of the noise at a corner of the lattice, along one of its twelve edges, times the way from there.
double slope(uint32_t seed, int x, int y, int z, const Vec3& away) {
    const uint32_t hash = mixed(
        seed + mixed(static_cast<uint32_t>(x) + mixed(static_cast<uint32_t>(y) + mixed(static_cast<uint32_t>(z)))));
    const double a = hash & 8 ? away.y : away.x, b = hash & 4 ? away.z : hash & 8 ? away.x : away.y;
    return (hash & 1 ? a : -a) + (hash & 2 ? b : -b);
}

double octave(uint32_t seed, const Vec3& point) {
    const Vec3 cell = glm::floor(point), in = point - cell;
    const Vec3 t = in * in * in * (in * (in * 6.0 - 15.0) + 10.0);
    const int x = to_int(cell.x), y = to_int(cell.y), z = to_int(cell.z);
    const auto corner = [&](int dx, int dy, int dz) {
        return slope(seed, x + dx, y + dy, z + dz, in - Vec3(dx, dy, dz));
    };
    const auto edge = [&](int dy, int dz) { return lerp(corner(0, dy, dz), corner(1, dy, dz), t.x); };
    return lerp(lerp(edge(0, 0), edge(1, 0), t.y), lerp(edge(0, 1), edge(1, 1), t.y), t.z);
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
