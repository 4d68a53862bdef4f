/*
 * Reckons the still light of the rooms once, in the background, and turns the result into nodes
 * for each scene that asks. `build` gathers boxes, stands, plinths and lamps into a `LitRooms`,
 * whose pieces then wait in a shared future. `prepare_rooms` only starts this, while `add_rooms`
 * starts it if need be, waits, and makes materials and meshes from it. Since the result is kept
 * for the run, what differs between stations must not go into it.
 */
#include "screen/station/station_rooms.h"

#include <future>

#include "engine/base/background.h"
#include "engine/render/image.h"
#include "engine/render/lit_rooms.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_stands.h"

namespace kt {

namespace {

struct LookRow {
    Color color;
    double metallic, roughness, tile; // metres that the plates' picture covers
    double mirror = 0;
};
// In the order of `RoomLook`.
constexpr LookRow LOOKS[] = {
    {{0.45, 0.49, 0.54}, 0.75, 0.22, 3, 0.2}, // floors
    {{0.4, 0.42, 0.45}, 0.6, 0.4, 3}, // the pad and the ways
    {{0.55, 0.61, 0.67}, 0.5, 0.5, 5}, // walls
    {{0.46, 0.51, 0.56}, 0.6, 0.45, 4}, // what stands before them
    {{0.85, 0.55, 0.16}, 0.3, 0.5, 2}, // painted to be seen
    {{0.24, 0.4, 0.5}, 0.3, 0.5, 2}, // freight
    {{0.2, 0.22, 0.25}, 0.4, 0.6, 5}, // ceilings
    {{0.5, 0.54, 0.58}, 0.5, 0.5, 2}, // kiosks
    {{0.36, 0.4, 0.45}, 0.5, 0.5, 2}, // and their backs
};
// The table's size comes from its rows, so a new look without a row of its own stops the build
// here instead of reading past the end.
static_assert(std::size(LOOKS) == static_cast<size_t>(RoomLook::COUNT));

struct Rooms {
    std::vector<LitRooms::Piece> pieces;
    TextureRef plates, bends;
};

// What is around each terminal and kiosk is a part of its own, with a lamp that changes. The first part that holds a
// place has it.
std::vector<Bounds> parts() {
    const double x = HANGAR_W / 2, c = CONC_W / 2;
    std::vector<Bounds> parts;
    // Stands come before the rooms that surround them, or the rooms would claim their air first.
    for (const StandDef& stand : station_stands()) parts.push_back(air_around(stand));
    // These meet face to face along z, at -40, -2, -1 and 17, with the doorway as a thin part of
    // its own, so the air of both rooms is covered without a gap.
    parts.insert(parts.end(), {{{-x, 0, HANGAR_Z0}, {x, HANGAR_H, -40}},
                               {{-x, 0, -40}, {x, HANGAR_H, HANGAR_Z1}},
                               {{-c, 0, HANGAR_Z1}, {c, CONC_H, HANGAR_Z1 + 1}},
                               {{-c, 0, HANGAR_Z1 + 1}, {c, CONC_H, 17}},
                               {{-c, 0, 17}, {c, CONC_H, CONC_Z1}}});
    return parts;
}

Rooms build() {
    LitRooms rooms(parts());
    StillLight& light = rooms.light;
    light.ambient = ROOM_AMBIENT;
    light.ambient_energy = ROOM_AMBIENT_ENERGY;
    const auto put = [&](const Bounds& box, RoomLook look) {
        rooms.add_box(box, static_cast<int>(look), LOOKS[static_cast<int>(look)].tile);
    };
    // Being seen and casting a shadow are independent here, and SOLID plays no part: the force
    // field leaves no trace in the light.
    for (const auto& [box, look, use] : room_boxes()) {
        if (use & RoomBox::SHOWN) put(box, look);
        if (use & RoomBox::SHADES) light.add_wall(box);
    }
    for (const StandDef& stand : station_stands()) {
        const bool kiosk = !stand.vendor.empty();
        put(stand.place.turned(STAND_DESK), kiosk ? RoomLook::KIOSK : RoomLook::TRIM);
        put(stand.place.turned(STAND_BACK), kiosk ? RoomLook::KIOSK_BACK : RoomLook::WALL);
        // Called once for each stand, in the same order in which `parts` lists their air. Keep the
        // two loops alike.
        rooms.add_changing(stand.place.in_front(-STAND_LAMP.z) + UP * STAND_LAMP.y, STAND_LIGHT);
        if (!kiosk) light.add_wall(stand.place.turned(STAND_DESK)); // those may be gone
    }
    const Vec3 plinth(PLINTH.x, 0, PLINTH.y);
    rooms.add_plinth({PAD, PAD_RADIUS, PAD_FOOT, PAD_HEIGHT}, static_cast<int>(RoomLook::DECK), 2);
    rooms.add_plinth({plinth, PLINTH_TOP, PLINTH_FOOT, PLINTH_HEIGHT}, static_cast<int>(RoomLook::TRIM), 2);
    // Two crossed boxes, 2.4 by 1.4 m and 1.4 by 2.4 m. Their corners are 1.39 m from the middle,
    // inside the plinth's top radius of 1.6, and they end 0.1 m below its top, so the plinth
    // doesn't darken itself.
    for (const double half : {1.2, 0.7}) // the shadow of a disc, nearly
        light.add_wall({plinth - Vec3(half, 0, 1.9 - half), plinth + Vec3(half, PLINTH_HEIGHT - 0.1, 1.9 - half)});
    for (const auto& lamps : {room_lamps(), room_gleams()})
        for (const StillLight::Lamp& lamp : lamps) light.add_lamp(lamp);

    const auto picture = [](std::string_view file) -> TextureRef {
        Image image = Image::load(asset_file(file));
        // A picture that can't be loaded gives a null texture, and the rooms go without it.
        return image.empty() ? nullptr : std::make_shared<Texture>(std::move(image), true);
    };
    return {rooms.build(), picture("assets/textures/hull_albedo.png"), picture("assets/textures/hull_normal.png")};
}

const std::shared_future<Rooms>& rooms() {
    // The first call starts the job, and later ones get the same future. The promise is shared
    // with the job because this function's own hold on it ends as soon as the future is made.
    static const std::shared_future<Rooms> result = [] {
        const auto promise = std::make_shared<std::promise<Rooms>>();
        in_background([promise] { promise->set_value(build()); });
        return promise->get_future().share();
    }();
    return result;
}

} // namespace

void prepare_rooms() { rooms(); }

void add_rooms(Node3D& scene, std::vector<Node3D*>& kiosks) {
    // Waits here until the job is done. The references stay valid because the static future keeps
    // the result.
    const auto& [pieces, plates, bends] = rooms().get();
    std::vector<MaterialRef> materials;
    for (const LookRow& look : LOOKS) {
        // This reference holds only until the next round, when the vector may move its contents.
        const MaterialRef& made = materials.emplace_back(lit_material(look.color, look.metallic, look.roughness));
        made->texture = plates;
        made->normal_map = bends;
        made->normal_strength = 0.8;
        made->mirror = look.mirror;
    }
    for (const auto& [geometry, look] : pieces) {
        auto& piece = scene.add<ModelNode>(Mesh::from_geometry(geometry), materials[static_cast<size_t>(look)]);
        const auto kind = static_cast<RoomLook>(look);
        // The scene owns the pieces; the caller gets plain pointers, to hide them where a station
        // has no kiosks.
        if (kind == RoomLook::KIOSK || kind == RoomLook::KIOSK_BACK) kiosks.push_back(&piece);
    }
}

} // namespace kt
