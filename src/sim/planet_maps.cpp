/*
 * Paints the two pictures of a planet from noise sampled on the unit ball, once for each pixel. A
 * painter is set up with its noises and its craters or storms, and then answers for one direction
 * at a time without changing. The first pass over the pixels takes colour, gloss, clouds and glow
 * from it and keeps the heights aside. The second turns differences between neighbouring heights
 * into slopes, so it can't begin before all rows are filled.
 */
#include "sim/planet_maps.h"

#include <glm/geometric.hpp>

#include "engine/base/random.h"
#include "engine/render/noise.h"

namespace kt {

namespace {

double smooth_step(double from, double to, double x) { return ease(Ease::SMOOTH, (x - from) / (to - from)); }

// What a solid planet is made of. Heights and latitudes run from -1 to 1.
struct Land {
    double sea = 0; // height of its surface
    bool wet = false; // seas mirror the sun; dry ones are plains
    Color deep, shore; // colours of the sea
    Color low, high, peak; // colours of the land
    Color ice;
    double frost = 1; // sine of the latitude where the ice begins
    double clouds = 0; // the share of the sky that they cover
    double cities = 0; // lights along the coasts at night
    int craters = 0;
    double cracks = 0; // how clearly they show
    Color crack;
    double glow = 0; // how brightly the cracks shine
};

// clang-format off
constexpr Land ROCKY{
    .sea = -0.25, .deep = {0.27, 0.19, 0.15}, .shore = {0.42, 0.29, 0.21},
    .low = {0.56, 0.38, 0.25}, .high = {0.66, 0.5, 0.36}, .peak = {0.8, 0.68, 0.55},
    .ice = {0.9, 0.88, 0.86}, .frost = 0.95, .clouds = 0.06,
    .craters = 260, .cracks = 0.25, .crack = {0.3, 0.2, 0.16}};
constexpr Land OCEAN{
    .sea = 0.08, .wet = true, .deep = {0.03, 0.1, 0.24}, .shore = {0.1, 0.36, 0.46},
    .low = {0.22, 0.34, 0.14}, .high = {0.5, 0.43, 0.27}, .peak = {0.52, 0.47, 0.42},
    .ice = {0.93, 0.95, 0.97}, .frost = 0.9, .clouds = 0.5, .cities = 1};
constexpr Land ICE{
    .sea = -0.15, .deep = {0.36, 0.5, 0.62}, .shore = {0.55, 0.68, 0.77},
    .low = {0.74, 0.82, 0.87}, .high = {0.86, 0.9, 0.93}, .peak = {0.97, 0.98, 1.0},
    .ice = {0.97, 0.98, 1.0}, .frost = 0.85, .clouds = 0.15,
    .craters = 60, .cracks = 0.7, .crack = {0.32, 0.38, 0.46}};
constexpr Land JUNGLE{
    .sea = -0.12, .wet = true, .deep = {0.03, 0.14, 0.16}, .shore = {0.12, 0.33, 0.27},
    .low = {0.12, 0.27, 0.09}, .high = {0.3, 0.37, 0.14}, .peak = {0.46, 0.42, 0.3},
    .ice = {0.9, 0.93, 0.9}, .frost = 0.97, .clouds = 0.62, .cities = 0.25};
// The sine of a latitude ends at 1, so a frost of 2 keeps the ice away, and no ice colour is
// given.
constexpr Land LAVA{
    .sea = -0.2, .deep = {0.1, 0.07, 0.07}, .shore = {0.16, 0.11, 0.1},
    .low = {0.2, 0.14, 0.12}, .high = {0.29, 0.2, 0.16}, .peak = {0.4, 0.3, 0.25},
    .frost = 2, .clouds = 0.12,
    .craters = 40, .cracks = 1, .crack = {1.0, 0.42, 0.08}, .glow = 1};
constexpr Land VIOLET{
    .sea = 0, .wet = true, .deep = {0.1, 0.07, 0.22}, .shore = {0.25, 0.24, 0.46},
    .low = {0.42, 0.28, 0.46}, .high = {0.62, 0.42, 0.5}, .peak = {0.82, 0.68, 0.68},
    .ice = {0.92, 0.9, 0.97}, .frost = 0.92, .clouds = 0.4, .cities = 0.5};
// clang-format on

constexpr Land NO_LAND;
// Indexed by the value of `PlanetKind`, so both orders must agree. The gas planet gets a blank
// row, since its painter reads nothing from it.
constexpr const Land* LANDS[] = {&ROCKY, &OCEAN, &NO_LAND, &ICE, &JUNGLE, &LAVA, &VIOLET}; // by kind

// A crater on a solid planet or a storm on a gas planet. The sign of the strength is the sense in
// which a storm turns; craters ignore it.
struct Spot {
    Vec3 at;
    double radius, strength;
};

struct Ground {
    Color color;
    double gloss = 0, clouds = 0, glow = 0, height = 0;
};

class Painter {
public:
    Painter(PlanetKind kind, uint32_t seed)
        : _kind(kind), _land(*LANDS[static_cast<int>(kind)]), _bend(seed, 1.1, 2), _shape(seed + 1, 1.15, 7),
          _ridges(seed + 2, 2.2, 5), _sky(seed + 3, 1.8, 6), _places(seed + 4, 9, 3) {
        // All draws come from one sequence, so another draw or another order changes every planet
        // that follows from a given seed.
        Random random(seed);
        const bool gas = kind == PlanetKind::GAS;
        for (int i = 0; i < (gas ? 14 : _land.craters); ++i) {
            const Vec3 at = random.direction(gas ? 0.3 : 0);
            // The power pushes most radii towards the small end: a draw of 0.5 makes a crater of
            // about 0.009, a draw of 1 one of 0.168.
            const double size = std::pow(random.real(), gas ? 3 : 7); // a few are large
            _spots.push_back({at, gas ? 0.05 + 0.16 * size : 0.008 + 0.16 * size, random.chance(0.5) ? 1.0 : -1.0});
        }
        _bands = random.range(4, 8);
    }

    Ground at(const Vec3& d) const { return _kind == PlanetKind::GAS ? _gas(d) : _solid(d); }

private:
    // One noise read at three distant points gives three components that look unrelated.
    Vec3 _bent(const Vec3& d) const { return {_bend.at(d), _bend.at(d + 17.3), _bend.at(d - 31.7)}; }

    double _craters(const Vec3& d) const {
        double height = 0;
        for (const Spot& spot : _spots) {
            const Vec3 away = d - spot.at;
            const double t = glm::dot(away, away) / (spot.radius * spot.radius);
            if (t > 2.2) continue;
            // A bowl with a rim that falls off outside.
            const double depth = std::min(spot.radius * 3, 0.22);
            // Bowl and slope meet at t = 1, where both give 0.6 of the depth. A radius of 0.05 has
            // depth 0.15: -0.15 in the centre and 0.09 on the rim. Overlapping craters add up.
            height += t < 1 ? depth * (1.6 * t * t - 1) : depth * 0.6 * (1 - smooth_step(1, 2.2, t));
        }
        return height;
    }

    // Winds draw them out along the latitudes and wind them up.
    double _clouds(const Vec3& d, const Vec3& bend) const {
        const Vec3 wind = Vec3(d.x, 1.8 * d.y, d.z) + 0.5 * _bent(1.7 * d + 0.6 * bend);
        // The share shifts the noise up or down: 0.5 leaves it alone, 0.06 lowers it by 0.264.
        // Below a third, the factor in the next line thins the clouds as well, down to none at 0.
        const double sky = _sky.at(wind) + 0.3 * _bend.at(2.3 * wind) + 0.6 * (_land.clouds - 0.5);
        return smooth_step(-0.1, 0.6, sky) * std::min(1.0, _land.clouds * 3);
    }

    // Along the coasts, in clusters with dark land between them.
    double _cities(const Vec3& d, double above) const {
        return _land.cities * smooth_step(0, 0.5, _places.at(d + 3.0)) * (1 - smooth_step(0.05, 0.4, above)) *
               smooth_step(-0.1, 0.5, _places.at(5.0 * d));
    }

    Ground _solid(const Vec3& d) const {
        const Land& land = _land;
        const Vec3 bend = _bent(d), p = d + 0.35 * bend;
        Ground made;
        made.height = 1.1 * _shape.at(p) + _craters(d);
        // Taken before the ridges are added, so they can't move the coast. `patches` varies the
        // borders between colours and that of the ice.
        const double above = made.height - land.sea, patches = 0.3 * _places.at(d);
        const bool sea = above <= 0;
        // Highest where the noise crosses zero, which draws thin, winding lines. Zero under wet
        // seas keeps cracks from showing through the water.
        const double ridge = sea && land.wet ? 0 : 1 - std::abs(_ridges.at(p));
        if (sea) {
            made.color = land.shore.lerp(land.deep, smooth_step(0, 0.3, -above));
            made.gloss = land.wet ? 1 : 0;
            // Water is level: without this the slopes of the sea bed would show in the relief. The
            // colour above has already used the depth.
            if (land.wet) made.height = land.sea;
        } else {
            // A full ridge rises by 0.245, one of 0.5 sinks by about 0.06. The last factor lets
            // this grow with the distance above the sea, so there is no step at the coast.
            made.height += 0.35 * (ridge * ridge * ridge - 0.3) * smooth_step(0, 0.3, above);
            const double rise = made.height - land.sea;
            made.color = land.low.lerp(land.high, smooth_step(0.02, 0.4, rise + patches + 0.3 * bend.x))
                             .lerp(land.peak, smooth_step(0.35, 0.75, rise + 0.3 * patches));
        }
        // Begins where the noise is within 0.1 of zero and is full within 0.015.
        const double crack = land.cracks * smooth_step(0.9, 0.985, ridge);
        made.color = made.color.lerp(land.crack, crack);
        if (land.glow > 0 && crack > 0) made.glow = land.glow * crack * smooth_step(-0.5, 0.2, _shape.at(p + 5.0));

        const double frost = smooth_step(land.frost, land.frost + 0.06, std::abs(d.y) + 0.1 * bend.y + 0.2 * patches);
        made.color = made.color.lerp(land.ice, frost);
        made.gloss *= 1 - frost;
        // There is one channel for light, so cities replace the glow of cracks on land without
        // ice.
        if (land.cities > 0 && !sea && frost <= 0) made.glow = _cities(d, above);
        made.clouds = _clouds(d, bend);
        return made;
    }

    // Winds blow along the latitudes; storms wind them up.
    Ground _gas(const Vec3& d) const {
        Vec3 p = d;
        double eye = 0;
        // Each storm turns the point that the storms before it have already moved, so their order
        // matters where they overlap.
        for (const Spot& spot : _spots) {
            const Vec3 away = p - spot.at;
            const Vec3 flat(away.x, away.y * 1.7, away.z); // wider than high
            const double t = glm::dot(flat, flat) / (spot.radius * spot.radius);
            if (t > 6) continue;
            // In radians: 2.6 in the centre, 0.96 at t = 1 and under 0.01 at t = 6, where the cut
            // above can't be seen.
            const double turn = spot.strength * 2.6 * std::exp(-t);
            // The axis runs through the storm's centre and that of the ball, so the point stays on
            // the ball.
            p = spot.at + glm::angleAxis(turn, spot.at) * away;
            eye = std::max(eye, std::exp(-2.5 * t) * smooth_step(0.05, 0.12, spot.radius));
        }
        const Vec3 bend = _bent(Vec3(p.x, p.y * 2.5, p.z) * 1.6);
        const double latitude = p.y + 0.035 * bend.x + 0.012 * _places.at(p);
        // Only the latitude varies here, so a band runs all around the planet; the bends in
        // `latitude` make it waver.
        const double band = _bend.at({0.3, latitude * _bands, 0.7});
        const double streaks = _sky.at({p.x * 0.9 + 0.2 * bend.y, latitude * 13, p.z * 0.9});
        const double shade = 0.5 + 0.75 * band + 0.28 * streaks;
        constexpr Color dark{0.45, 0.27, 0.17}, warm{0.72, 0.5, 0.32}, pale{0.9, 0.8, 0.66}, cold{0.66, 0.66, 0.66};
        Ground made;
        made.color = dark.lerp(warm, smooth_step(0.05, 0.4, shade)).lerp(pale, smooth_step(0.4, 0.95, shade));
        // Uses `d`, not the turned `p`, so storms don't twist the caps.
        made.color = made.color.lerp(cold, 0.7 * smooth_step(0.7, 1, std::abs(d.y))); // the poles are calm and grey
        made.color = made.color.lerp({0.78, 0.36, 0.22}, 0.8 * eye);
        made.height = 0.05 * streaks;
        return made;
    }

    PlanetKind _kind;
    const Land& _land;
    Noise _bend, _shape, _ridges, _sky, _places;
    std::vector<Spot> _spots;
    double _bands;
};

} // namespace

PlanetMaps PlanetMaps::paint(PlanetKind kind, uint32_t seed, int rows, const std::atomic<bool>& stop) {
    const int columns = 2 * rows;
    const Painter painter(kind, seed);
    PlanetMaps maps{Image(columns, rows), Image(columns, rows)};
    std::vector<float> heights(static_cast<size_t>(columns) * rows);
    for (int y = 0; y < rows; ++y) {
        // Checked once a row, in this pass only; the second pass runs to its end.
        if (stop) return {};
        // Angles are those of pixel centres, so no row lies on a pole and `across` stays above 0.
        const double polar = (y + 0.5) / rows * PI, across = std::sin(polar);
        for (int x = 0; x < columns; ++x) {
            const double turn = (x + 0.5) / columns * TAU - PI;
            const Ground ground = painter.at({across * std::cos(turn), std::cos(polar), across * std::sin(turn)});
            heights[static_cast<size_t>(y) * columns + x] = static_cast<float>(ground.height);
            maps.ground.set_pixel(x, y, ground.color.with_alpha(ground.gloss));
            // The slopes are level for now; the second pass fills them in and keeps clouds and
            // glow.
            maps.relief.set_pixel(x, y, {ground.clouds, 0.5, 0.5, ground.glow});
        }
    }
    // Columns wrap around, so x = -1 reads the last one and no seam appears. Rows stop at the
    // poles, where the difference spans one row instead of two.
    const auto height = [&](int x, int y) {
        return heights[static_cast<size_t>(std::clamp(y, 0, rows - 1)) * columns + (x + columns) % columns];
    };
    for (int y = 0; y < rows; ++y) {
        // Neighbours on both sides lie two rows apart, an angle of 2 * PI / rows, so `scale` makes
        // 0.04 of the true slope at any resolution. Columns draw together towards the poles, hence
        // the division by `across`; its floor of 0.05 limits that gain to 20.
        const double scale = rows / PI * 0.02, across = std::max(std::sin((y + 0.5) / rows * PI), 0.05);
        for (int x = 0; x < columns; ++x) {
            Color relief = maps.relief.pixel(x, y);
            relief.g = static_cast<float>(0.5 + (height(x + 1, y) - height(x - 1, y)) / across * scale);
            relief.b = static_cast<float>(0.5 + (height(x, y - 1) - height(x, y + 1)) * scale);
            maps.relief.set_pixel(x, y, relief);
        }
    }
    return maps;
}

} // namespace kt
