/*
 * Checks the looks of skies and planets: the same input gives the same picture, another system or
 * seed a different one, and painted images from the asset folder are used where their colour fits.
 * Skies are compared by shader parameters and planets by the pixels of their maps. Tests that set
 * the asset folder set it back at the end, since it applies to the whole program.
 */
#include <gmock/gmock.h>

#include "data/data.h"
#include "engine/render/light.h"
#include "sim/mesh_gen.h"
#include "sim/planet_maps.h"
#include "sim/space_sky.h"
#include "tests/engine/base/temp_folder.h"

using namespace kt;

// A missing name gives -1 in all parts.
static glm::vec4 value(const ShaderParameters& sky, std::string_view name) {
    const auto found = std::ranges::find(sky.values(), name, &ShaderParameters::Value::name);
    return found == sky.values().end() ? glm::vec4(-1) : found->number;
}

TEST(Skies, EverySystemHasItsOwnAndKeepsIt) {
    std::set<std::vector<float>> known;
    for (const SystemDef& system : GameData::SYSTEMS) {
        const ShaderParameters sky = SpaceSky::sky_of(system)->parameters, again = SpaceSky::sky_of(system)->parameters;
        std::vector<float> look;
        for (const char* name : {"seed", "density", "wisps", "scale", "core", "accent"}) {
            EXPECT_EQ(value(sky, name), value(again, name));
            look.push_back(value(sky, name).x);
        }
        // The insert fails if an earlier system has the same six values.
        EXPECT_TRUE(known.insert(look).second) << system.id;
    }
}

TEST(Skies, APaintedOneIsChosenByTheHueOfTheSystem) {
    const TempFolder folder;
    set_asset_folder(folder.path);
    std::filesystem::create_directories(folder.path / "assets/textures/sky");
    ASSERT_TRUE(Image(4, 2, {1, 0, 0}).save_png(folder.path / "assets/textures/sky/sky_ember_1.jpg"));
    const struct {
        double hue;
        bool painted;
    } cases[] = {{34.5, true}, {35.5, false}, {339.5, false}, {340.5, true}, {200, false}};
    // The range of this sky runs from about 340 over 0 to 35 degrees, so the cases lie half a
    // degree to either side of both ends.
    for (const auto& c : cases) {
        const SystemDef system{.id = "Somewhere", .tint = Color::from_hsv(c.hue / 360, 0.7, 0.5)};
        EXPECT_EQ(value(SpaceSky::sky_of(system)->parameters, "has_pano").x, c.painted) << c.hue;
    }
    set_asset_folder({});
}

TEST(Skies, TheSunShinesFromTheStarOnWhatThePilotLooksAt) {
    SpaceSky sky;
    sky.aim(Vec3(0), {90000, 0, 0}, {90000, 10, 40});
    // The light runs from the first point to the second. The third, slightly aside, must not tilt
    // it.
    EXPECT_LT(distance(sky.sun.forward(), {1, 0, 0}), 1e-9);
    EXPECT_LT(sky.fill_light.forward().y, -0.4);
    // Straight up is tried as well, since a direction along UP leaves the usual sideways axis
    // undefined.
    sky.aim(Vec3(0), {0, 5000, 0}, Vec3(0));
    EXPECT_LT(distance(sky.sun.forward(), UP), 1e-9);
}

TEST(Planets, TheSameSeedPaintsTheSameBallWithoutASeam) {
    // The flag asks the painter to give up: with true it returns an empty map.
    const std::atomic<bool> go = false, stop = true;
    for (int i = 0; i < 7; ++i) {
        const auto kind = static_cast<PlanetKind>(i);
        const PlanetMaps maps = PlanetMaps::paint(kind, 3, 32, go), other = PlanetMaps::paint(kind, 4, 32, go);
        EXPECT_TRUE(std::ranges::equal(maps.ground.bytes(), PlanetMaps::paint(kind, 3, 32, go).ground.bytes()));
        EXPECT_FALSE(std::ranges::equal(maps.ground.bytes(), other.ground.bytes()));
        // Across the seam colours change no more than elsewhere.
        const auto change = [&](int x) {
            double sum = 0;
            for (int y = 0; y < 32; ++y)
                sum += std::abs(maps.ground.pixel(x, y).g - maps.ground.pixel((x + 1) % 64, y).g);
            return sum;
        };
        double most = 0;
        for (int x = 0; x < 63; ++x) most = std::max(most, change(x));
        EXPECT_LE(change(63), most) << i;
    }
    EXPECT_TRUE(PlanetMaps::paint(PlanetKind::OCEAN, 3, 64, stop).ground.empty());
}

TEST(Planets, TheAssetsMayPaintOneForTheNearestColour) {
    const TempFolder folder;
    set_asset_folder(folder.path);
    std::filesystem::create_directories(folder.path / "assets/textures/planets");
    ASSERT_TRUE(Image(4, 4, {0, 1, 0}).save_png(folder.path / "assets/textures/planets/planet_jungle.jpg"));
    const auto is_painted = [](const Color& base) {
        const MeshGen::Model planet = MeshGen::planet_model(1000, 9, base);
        const Material& look = *planet->children()[0]->as<ModelNode>()->material;
        return look.texture && look.tiling > 0; // laid on from all sides
    };
    // Only one painted file exists. This colour leads to it, the next one does not.
    EXPECT_TRUE(is_painted({0.32, 0.3, 0.3}));
    EXPECT_FALSE(is_painted({0.55, 0.42, 0.3}));
    set_asset_folder({});
}
