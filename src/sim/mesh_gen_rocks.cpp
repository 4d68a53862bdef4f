/*
 * Makes rock shapes and the stone surface that goes with them. Shapes are spheres pushed in and
 * out by noise and then cut by random planes, and sixteen of them are kept for sharing. The
 * surface comes from one seamless height map, which grain() turns into a shade and a normal map
 * once and stone() then hands to each material.
 */
#include <array>

#include "engine/base/random.h"
#include "engine/render/image.h"
#include "engine/render/noise.h"
#include "sim/mesh_gen.h"

// Rocks and what they are made of.
namespace kt {

namespace {

// Must be a power of two, since & (SIZE - 1) does the wrapping: -1 becomes 255 and 256 becomes 0.
constexpr int SIZE = 256;

// Heights from 0 to 1 that go on without a seam over every edge.
class Relief {
public:
    explicit Relief(uint64_t seed) {
        Random random(seed);
        double strength = 0.5;
        // Five layers with 4, 8, 16, 32 and 64 cells, each 1.8 times weaker than the one before:
        // 0.5, 0.28, 0.15 and so on.
        for (int cells = 4; cells <= 64; cells *= 2, strength /= 1.8) _add_hills(random, cells, strength);
        for (int i = 0; i < 40; ++i) _add_crater(random);
    }
    double at(int x, int y) const { return _heights[static_cast<size_t>((y & (SIZE - 1)) * SIZE + (x & (SIZE - 1)))]; }

private:
    void _add_hills(Random& random, int cells, double strength) {
        std::vector<double> corners(static_cast<size_t>(cells * cells));
        for (double& corner : corners) corner = random.range(-1, 1);
        // The remainder joins the last cell to the first, which keeps the map seamless. With 4
        // cells, x = 255 lies in cell 3 and blends towards corner 4, which is corner 0 again.
        const auto corner = [&](int x, int y) { return corners[static_cast<size_t>(y % cells * cells + x % cells)]; };
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                const double u = x * cells / static_cast<double>(SIZE), v = y * cells / static_cast<double>(SIZE);
                const int i = static_cast<int>(u), k = static_cast<int>(v);
                const double s = ease(Ease::SMOOTH, u - i), t = ease(Ease::SMOOTH, v - k);
                const double height =
                    lerp(lerp(corner(i, k), corner(i + 1, k), s), lerp(corner(i, k + 1), corner(i + 1, k + 1), s), t);
                // Folded, so that valleys are sharp.
                _heights[static_cast<size_t>(y * SIZE + x)] += strength * std::abs(height);
            }
        }
    }

    void _add_crater(Random& random) {
        const int x = random.whole(0, SIZE - 1), y = random.whole(0, SIZE - 1);
        const double radius = random.range(3, 14);
        const int reach = static_cast<int>(radius * 1.5);
        for (int dy = -reach; dy <= reach; ++dy) {
            for (int dx = -reach; dx <= reach; ++dx) {
                // Distance in crater radii. For a radius of 10 the centre sinks by 0.18 and the
                // rim at d = 1 rises by 0.08. Beyond 1.5 the rim has faded to almost nothing, so
                // the cut leaves no visible step.
                const double d = std::hypot(dx, dy) / radius;
                if (d > 1.5) continue;
                const double rim = std::exp(-30 * (d - 1) * (d - 1)), bowl = d < 1 ? (1 - d * d) : 0;
                _heights[static_cast<size_t>(((y + dy) & (SIZE - 1)) * SIZE + ((x + dx) & (SIZE - 1)))] +=
                    radius * (0.008 * rim - 0.018 * bowl);
            }
        }
    }

    std::vector<double> _heights = std::vector<double>(SIZE * SIZE);
};

struct Grain {
    TextureRef shade, normals;
};

const Grain& grain() {
    static const Grain grain = [] {
        const Relief relief(5);
        Image shade(SIZE, SIZE), normals(SIZE, SIZE);
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                const double height = relief.at(x, y), gray = std::clamp(0.42 + 0.75 * height, 0.2, 1.0);
                // Differences across both neighbours give the slope, with the lower side as the
                // direction to lean. At the border at() wraps, so the normals have no seam either.
                const double dx = relief.at(x - 1, y) - relief.at(x + 1, y),
                             dy = relief.at(x, y - 1) - relief.at(x, y + 1);
                const Vec3 normal = normalized({dx * 7, dy * 7, 1});
                shade.set_pixel(x, y, {gray, gray, gray});
                // Moves each component from -1..1 to 0..1, so level ground is stored as (0.5, 0.5,
                // 1).
                normals.set_pixel(x, y, {normal.x / 2 + 0.5, normal.y / 2 + 0.5, normal.z / 2 + 0.5});
            }
        }
        return Grain{std::make_shared<Texture>(std::move(shade), true),
                     std::make_shared<Texture>(std::move(normals), true)};
    }();
    return grain;
}

} // namespace

MeshRef MeshGen::rock_mesh(double radius, uint32_t seed) {
    const Noise noise(seed, 1.3 / radius, 3);
    Random random(seed);
    std::array<Vec3, 12> breaks; // where pieces broke off: a plane each, as its nearest point
    for (Vec3& plane : breaks) {
        const Vec3 way = random.direction();
        plane = way * (random.range(0.72, 1.05) * radius);
    }
    return Mesh::displaced(*Mesh::sphere(radius, 32, 20), [&](const Vec3& v) {
        double height = 1 + 0.55 * noise.at(v);
        for (const Vec3& plane : breaks) {
            const double ahead = glm::dot(v, plane);
            // v * height lies on the plane when its dot product with `plane` equals the plane's
            // own square. At radius 1 a plane at 0.8 straight ahead gives 0.64 / 0.8 = 0.8. Points
            // facing away can't meet the plane, and the test also prevents a division by zero.
            if (ahead > 0) height = std::min(height, glm::dot(plane, plane) / ahead);
        }
        return v * height;
    });
}

MeshRef MeshGen::shared_rock(uint32_t seed) {
    static std::array<MeshRef, 16> rocks;
    MeshRef& rock = rocks[seed % rocks.size()];
    // Seeds 5 and 21 share a slot, and the reduced seed is what builds it, so the result doesn't
    // depend on which came first. The radius is 1, so users scale it.
    if (!rock) rock = rock_mesh(1, seed % rocks.size());
    return rock;
}

MaterialRef MeshGen::stone(const Color& color, double size) {
    const MaterialRef material = mat(color, 0.15, 0.95);
    material->texture = grain().shade;
    material->normal_map = grain().normals;
    material->tiling = 0.8 / size;
    return material;
}

} // namespace kt
