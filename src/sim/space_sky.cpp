/*
 * Derives a system's backdrop from its id and tint, and turns two lights to suit the view.
 * `sky_of` draws every choice from hashes of the id, so equal input gives an equal sky.
 * `show_system` keeps the result in `_sky` and hands it to the world if there is one; `entered`
 * hands it over otherwise, so the two may come in either order. `aim` then needs fresh positions
 * whenever the camera or its focus moves.
 */
#include "sim/space_sky.h"

#include <array>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/render/world_3d.h"

namespace kt {

namespace {

// Degrees; 0 for a grey.
double hue_of(const Color& color) {
    const double most = std::max({color.r, color.g, color.b}), span = most - std::min({color.r, color.g, color.b});
    if (span <= 0) return 0;
    // Counts in sixths of the colour circle from the strongest channel: (0.2, 0.4, 0.8) has span
    // 0.6 and gives -0.2 / 0.6 + 4 = 3.67, so 220 degrees. Reds that lean to blue come out
    // negative, which is why 360 is added before the `fmod`.
    const double sixth = most == color.r   ? (color.g - color.b) / span
                         : most == color.g ? (color.b - color.r) / span + 2
                                           : (color.r - color.g) / span + 4;
    return std::fmod(sixth * 60 + 360, 360);
}

std::string_view family_of(double hue) {
    if (hue < 35 || hue >= 340) return "ember";
    return hue < 75 ? "gold" : hue < 150 ? "green" : hue < 195 ? "teal" : hue < 240 ? "blue" : "violet";
}

constexpr std::array<double, 7> ACCENTS{16, 32, 188, 208, 255, 280, 340}; // hues

// A painted sky, where the assets hold one for colours like these.
TextureRef panorama(std::string_view family, uint32_t choice) {
    // The hash picks which variant is tried first; the other one stands in if that doesn't load.
    for (const uint32_t variant : {choice % 2, 1 - choice % 2}) {
        const Path file = asset_file(strf("assets/textures/sky/sky_%s_%d.jpg", family, static_cast<int>(variant)));
        if (TextureRef picture = Texture::load(file, true)) return picture;
    }
    return nullptr;
}

} // namespace

SpaceSky::SpaceSky()
    : sun(add<Light>(Light::Kind::SUN, Color(1, 1, 1), 1.8)),
      fill_light(add<Light>(Light::Kind::SUN, Color(0.6, 0.72, 0.95), 0.7)) {}

void SpaceSky::entered() {
    Node3D::entered();
    World3D* world = World3D::of(*this);
    if (!world) return;
    world->environment = {.sky = _sky,
                          .ambient = {0.3, 0.33, 0.42},
                          .ambient_energy = 0.45,
                          .tone = ToneCurve::ACES,
                          .exposure = 1.1,
                          .glow = true,
                          .glow_threshold = 1,
                          .glow_intensity = 0.8,
                          .bloom = 0.05};
}

void SpaceSky::show_system(const SystemDef& system) {
    _sky = sky_of(system);
    if (World3D* world = World3D::of(*this)) world->environment.sky = _sky;
    // Halfway to white, so that a strongly coloured star still leaves the ships' own colours
    // visible: (1, 0.4, 0.2) becomes (1, 0.7, 0.6).
    sun.color = system.star.lerp({1, 1, 1}, 0.5);
}

std::shared_ptr<Sky> SpaceSky::sky_of(const SystemDef& system) {
    const Color& tint = system.tint;
    const uint32_t choice = text_hash(strf("%ssky", system.id));
    const double value = std::max({tint.r, tint.g, tint.b}), hue = hue_of(tint);
    const TextureRef painted = panorama(family_of(hue), choice);

    auto made = std::make_shared<Sky>(Sky{.far_shader = "nebula.glsl", .fine_shader = "stars.glsl"});
    ShaderParameters& sky = made->parameters;
    sky.set("tint", tint);
    sky.set("seed", text_hash(system.id) % 1000 / 10.0);
    sky.set("has_pano", painted ? 1.0 : 0.0);
    if (painted) sky.set("pano", painted);
    sky.set("pano_yaw", choice % 997 / 997.0);
    // A tint whose strongest channel is 0.5 gives 0.42; very dark and very bright ones stop at
    // 0.22 and 0.45.
    sky.set("pano_gain", std::clamp(0.12 + 0.6 * value, 0.22, 0.45));

    // Neighbours share their region's colour; what their clouds are like is their own.
    Random random(choice);
    double other = 0; // never green or olive: gas in those colours looks ill
    // Draws again until the accent is at least 30 degrees from the tint, measured the short way
    // round: for hue 350, accent 16 is just 26 away and is refused. The accents are spread widely
    // enough that some always pass. The draws share one generator, so a new one in between changes
    // all that follow.
    do other = random.pick(ACCENTS);
    while (std::abs(std::remainder(other - hue, 360)) < 30);
    sky.set("accent", Color::from_hsv(other / 360, random.range(0.5, 0.75), 0.95));
    sky.set("density", random.range(0.25, 1));
    sky.set("wisps", random.range(0, 1));
    sky.set("scale", random.range(0.9, 2));
    const Vec3 core = random.direction(0.5);
    sky.set("core", core);
    return made;
}

void SpaceSky::aim(const Vec3& star, const Vec3& focus, const Vec3& eye) {
    // Within about 11 degrees of the vertical, UP would be nearly parallel to the way and leave
    // the roll undefined, so FORWARD takes its place.
    const auto along = [](const Vec3& way) { return look_along(way, std::abs(way.y) >= 0.98 ? FORWARD : UP); };
    // When the focus is at the star itself there is no direction to normalize.
    sun.set_orientation(along(distance(star, focus) < 1 ? FORWARD : normalized(focus - star)));
    fill_light.set_orientation(along(normalized(normalized(focus - eye) + Vec3(0, -0.4, 0))));
}

} // namespace kt
