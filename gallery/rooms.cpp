// A room that holds its own light: what shadows, a floor that mirrors, lamps and signs look like, without any game.

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/lit_rooms.h"
#include "engine/render/sign.h"
#include "engine/ui/view.h"
#include "gallery/stage.h"

namespace kt {

namespace {

// The values index the materials in draw_rooms, so their order and that array must change
// together.
enum Look { FLOOR, WALL, POST };

Bounds box(const Vec3& center, const Vec3& size) { return {center - size * 0.5, center + size * 0.5}; }

constexpr Vec3 LAMP{-7, 1.5, -1.8}; // could be put out
// The part of the hall that a reach of 5 around LAMP can touch: z runs from -1.8 - 5 = -6.8 to
// -1.8 + 5 = 3.2, and x ends at -7 + 5 = -2. On the other side the reach would end at -12, but the
// wall's face at -10 cuts it short.
constexpr Bounds LAMP_PART{{-10, 0, -6.8}, {-2, 7, 3.2}};

LitRooms hall() {
    LitRooms hall({LAMP_PART, {{-10, 0, -24}, {10, 7, -8}}, {{-10, 0, -8}, {10, 7, 8}}});
    // A solid goes in twice, as a shape to draw and as a wall for the light. With the first alone
    // it would be seen but cast no shadow, with the second alone the shadow would have no source.
    const auto put = [&](const Bounds& bounds, int look) {
        hall.add_box(bounds, look);
        hall.light.add_wall(bounds);
    };
    put({{-11, -1, -25}, {11, 0, 9}}, FLOOR);
    put({{-11, 7, -25}, {11, 8, 9}}, WALL);
    for (const double side : {-10.5, 10.5}) put(box({side, 3.5, -8}, {1, 9, 34}), WALL);
    put(box({0, 3.5, -24.5}, {22, 9, 1}), WALL);
    // Two pieces 8 wide, centred at -6 and 6, end at -2 and 2, which leaves a doorway 4 wide
    // between the two rooms.
    put(box({-6, 3.5, -9}, {8, 7, 1}), WALL);
    put(box({6, 3.5, -9}, {8, 7, 1}), WALL);
    for (const double z : {-20, -14, -3, 3})
        for (const double side : {-7, 7}) put(box({side, 3.5, z}, {1, 7, 1}), POST);
    put(box({0, 0.5, -2}, {2, 1, 2}), POST);
    hall.light.ambient = {0.5, 0.6, 0.75};
    hall.light.add_lamp({.at = {0, 6.7, -16}, .color = {1, 0.8, 0.55}, .energy = 2.2, .range = 18, .along = {5, 0, 0}});
    hall.light.add_lamp({.at = {3, 6, 1}, .color = {0.75, 0.9, 1}, .energy = 2, .range = 16});
    hall.add_changing(LAMP, 5);
    return hall;
}

void draw_rooms(Gallery& gallery) {
    Node3D& stage = fresh_stage(gallery, 1280, 800);
    // This takes away the two suns that fresh_stage has just put there, so that the hall is seen
    // by its own light.
    stage.remove_children();
    const MaterialRef looks[] = {lit_material({0.4, 0.45, 0.5}), lit_material({0.5, 0.55, 0.6}),
                                 lit_material({0.65, 0.5, 0.35})};
    looks[FLOOR]->mirror = 0.3;
    int corners = 0;
    for (auto& [geometry, look] : hall().build()) {
        // The corners are counted before the geometry is moved into its mesh on the next line.
        corners += static_cast<int>(geometry.vertices.size());
        stage.add<ModelNode>(Mesh::from_geometry(std::move(geometry)), looks[look]);
    }
    std::printf("  %d corners\n", corners);
    // A glowing bar at the x and z of the hall's long lamp, so that its light seems to come from
    // something.
    stage.add<ModelNode>(Mesh::box(10, 0.1, 0.4), glow_material({1, 0.8, 0.55}, 3)).set_position({0, 6.9, -16});
    auto& lamp = stage.add<Light>(Light::Kind::POINT, Color(0.3, 1, 0.6), 1.5, 5);
    lamp.set_position(LAMP);
    lamp.held_in = LAMP_PART;
    stage.add<ModelNode>(Mesh::sphere(0.15), glow_material({0.3, 1, 0.6}, 3)).set_position(lamp.position());
    stage.add<Sign>("STORES  ·  DECK 4", 0.6, Color(0.75, 0.9, 1)).set_position({0, 5, -8.4});
    auto& turning = stage.add<Sign>("Kedar Yards", 0.4, Color(1, 0.85, 0.5));
    turning.set_turning(true);
    turning.set_position({0, 2, -2});

    // These changes must come after fresh_stage, which resets the whole environment.
    Environment& environment = gallery.app.view().world().environment;
    environment.mirror = 0;
    environment.tone = ToneCurve::FILMIC;
    auto& camera = stage.add<Camera>();
    camera.near_plane = 0.05;
    camera.set_position({-2.5, 1.7, 7.5});
    camera.look_at({0.5, 2.2, -6});
    save_stage(gallery, "hall");
    camera.set_position({6, 3.5, -2});
    camera.look_at({-6, 0.5, -3});
    save_stage(gallery, "hall_lamp");
}

const GalleryTopic ROOMS("rooms", "a hall that holds its light, with a floor that mirrors and signs", draw_rooms);

} // namespace

} // namespace kt
