/*
 * Puts together the station's scene and keeps it moving: rooms, glows, lamps, stands, signs,
 * hologram, beacon, the parked ship and the pilot. The constructor makes what stays the same at
 * every station; `show_station`, `show_ship` and `show_beacon` then fill in what differs.
 * `place_pilot` moves the figure and also fades lamps by where it stands, and `animate` moves what
 * floats or turns. Lamps, stands and their stored energies are matched by position in their lists,
 * so the order in which they are added counts.
 */
#include "screen/station/station_scene.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/sign.h"
#include "game/pilot.h"
#include "screen/station/pilot_figure.h"
#include "screen/station/ship_shadow.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_rooms.h"
#include "screen/station/station_stands.h"
#include "sim/mesh_gen.h"

namespace kt {

namespace {

const SurfaceShader SCREEN("screen.glsl"), HOLOGRAM("hologram.glsl", Blend::ADD), HAZE("haze.glsl", Blend::ADD),
    PANE("pane.glsl", Blend::MIX, Faces::BOTH);
constexpr double SCREEN_CALM = 1.4, SCREEN_BRIGHT = 3;
constexpr double SHIP_CLEARANCE = 1.6; // metres between the floor and the ship's lowest point
constexpr double PARKED_YAW = 148; // degrees: its bow greets whoever comes from the concourse
constexpr Color CYAN{0.35, 0.8, 1.0}, PALE{0.75, 0.9, 1.0};

// A round spot that is darkest in its middle.
TextureRef soft_spot() {
    constexpr int SIZE = 64;
    Image image(SIZE, SIZE);
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            // Distance from the middle as a share of half the width. Corners come to about 1.39,
            // which the clamp turns into no shade at all, so the quad's square outline doesn't
            // show.
            const double away = std::hypot(x + 0.5 - SIZE / 2.0, y + 0.5 - SIZE / 2.0) / (SIZE / 2.0);
            image.set_pixel(x, y, {0, 0, 0, std::pow(clamp01(1 - away), 1.5)});
        }
    return std::make_shared<Texture>(std::move(image));
}

// Lies on the floor and darkens it.
ModelNode& add_shade(Node3D& to, const Vec2& size, TextureRef picture, double strength) {
    const auto look = sprite_material(Color(1, 1, 1, strength), 1, std::move(picture), Blend::MIX);
    // Without this the quad would turn to the camera instead of lying on the floor, where the
    // rotation below puts it.
    look->faces_camera = false;
    auto& shade = to.add<ModelNode>(Mesh::quad(size.x, size.y), look);
    shade.set_rotation_deg({-90, 0, 0});
    return shade;
}

// Scales a model and puts the middle of its box at its parent's origin.
void fit_model(Node3D& model, double size) {
    const Bounds bounds = model_bounds(model);
    const Vec3 sides = bounds.size();
    const double largest = std::max({sides.x, sides.y, sides.z});
    // A model without extent stays as it is, instead of being scaled by a division by zero.
    if (largest <= 0) return;
    model.set_scale(size / largest);
    // The offset is scaled too, because a node's scale acts before its position. With a largest
    // side of 40 and a size of 20 the scale is 0.5, and a box centred at z = 4 needs a shift of
    // -2.
    model.set_position(-bounds.center() * (size / largest));
}

// Burnt-out plugs cover the nozzles, which glow by themselves.
void put_out(Node3D& ship) {
    const auto soot = lit_material({0.09, 0.09, 0.1}, 0.4, 0.7);
    for (Node3D* engine : ship.marked(ModelMeta::ENGINES)) {
        override_materials(*engine, soot);
        // Flattens each engine along its own z, on top of the scale it already has.
        engine->set_scale(engine->scale() * Vec3(1, 1, 0.175));
    }
    for (Node3D* plume : ship.marked(ModelMeta::PLUME)) plume->set_visible(false);
}

} // namespace

StationScene::StationScene(bool fine) : pilot(add<PilotFigure>()), camera(add<Camera>()), _fine(fine) {
    name = "station";
    camera.fov = 70;
    camera.near_plane = 0.05;
    camera.far_plane = 3000;
    // Without a renderer this also spares the wait for the rooms' light.
    if (Renderer::instance()) add_rooms(*this, _kiosks); // nobody else sees them
    _add_glows();
    _add_lamps();
    _add_stands();
    _add_signs();
    _add_hologram();
    _add_beacon();
    if (fine) _add_haze();
    _ship_holder = &add<Node3D>();
    _footprint = &add_shade(*this, {1.1, 1.1}, soft_spot(), 0.75);
}

void StationScene::entered() {
    Node3D::entered();
    World3D* world = World3D::of(*this);
    // Outside a world there is nothing to set up. `show_station` may have been called before, so
    // its sky is taken from `_sky` here.
    if (!world) return;
    world->environment = {.background = {0.01, 0.015, 0.03},
                          .sky = _sky,
                          .ambient = ROOM_AMBIENT,
                          .ambient_energy = ROOM_AMBIENT_ENERGY,
                          .tone = ToneCurve::FILMIC,
                          .glow = true,
                          .glow_threshold = 1.1,
                          .glow_intensity = _fine ? 0.9 : 0.7,
                          .bloom = 0.05,
                          .mirror = 0,
                          .fog_density = 0.0025,
                          .fog = {0.25, 0.35, 0.45}};
}

Sign& StationScene::_sign(const Vec3& at, double yaw, std::string_view text, double size, const Color& color) {
    auto& sign = add<Sign>(text, size, color);
    sign.material->energy = 1.5;
    sign.set_position(at);
    sign.set_rotation_deg({0, yaw, 0});
    return sign;
}

// One mesh for each room: they never change.
void StationScene::_add_glows() {
    std::vector<MeshPart> hangar, concourse;
    for (const auto& [at, size, color, energy] : room_glows())
        (at.z < DOOR.y ? hangar : concourse)
            .push_back({Mesh::box(size.x, size.y, size.z), at, {}, glow_material(color, energy)});
    // Flattened to a quarter of its height and laid just above the pad's top at 0.3. The ring of
    // lamps in `room_gleams` has the same middle radius, 16.4.
    hangar.push_back(
        {Mesh::torus(16.2, 16.6, 100, 4), PAD + UP * 0.32, {}, glow_material({1.0, 0.65, 0.2}, 2.4), {1, 0.25, 1}});
    add<ModelNode>(Mesh::merged(std::move(hangar)));
    add<ModelNode>(Mesh::merged(std::move(concourse)));

    const auto clear = [&](const Vec3& at, const Vec2& size, const Color& color) {
        add<ModelNode>(Mesh::quad(size.x, size.y), shader_material(PANE, color)).set_position(at);
    };
    clear({0, HANGAR_H / 2, HANGAR_Z0 - 0.5}, {HANGAR_W, HANGAR_H}, {0.35, 0.65, 1.0, 0.08});
    // Fills the openings that the plan leaves in the bulkhead: x from 3.5 to 13.5 and heights from
    // 1.3 to 5.7.
    for (const double side : {-1, 1}) clear({side * 8.5, 3.5, DOOR.y}, {10, 4.4}, {0.4, 0.7, 0.85, 0.03});
}

void StationScene::_add_lamps() {
    for (const auto& lamp : room_lamps()) {
        const bool spot = lamp.axis != Vec3(0);
        auto& light = add<Light>(spot ? Light::Kind::SPOT : Light::Kind::POINT, lamp.color, lamp.energy, lamp.range);
        light.cone = lamp.cone;
        light.set_position(lamp.at);
        // `look_at` wants a point, not a direction, hence the sum.
        if (spot) light.look_at(lamp.at + lamp.axis);
        (lamp.at.z < DOOR.y ? _hangar_lamps : _concourse_lamps).push_back(&light);
    }
    // `place_pilot` overwrites the lamps' energies at each call, so the full ones are kept here:
    // first all of the hangar's, then all of the concourse's, in the order in which it reads them.
    for (const auto* lamps : {&_hangar_lamps, &_concourse_lamps})
        for (const Light* lamp : *lamps) _lamp_energy.push_back(lamp->energy);
}

void StationScene::_add_stands() {
    const auto dark = lit_material({0.08, 0.09, 0.11}, 0.5, 0.4);
    for (const StandDef& stand : station_stands()) {
        auto& root = add<Node3D>();
        root.set_position({stand.place.at.x, 0, stand.place.at.y});
        root.set_rotation_deg({0, stand.place.yaw, 0});

        auto& panel = root.add<Node3D>();
        panel.set_position({0, 1.38, -0.12});
        panel.set_rotation_deg({20, 180, 0});
        // The casing's front lies at 0.025 and the screen at 0.03, so the two don't fight for the
        // same depth.
        panel.add<ModelNode>(Mesh::box(1.28, 0.83, 0.06), dark).set_position({0, 0, -0.005});
        const auto screen = shader_material(SCREEN, stand.color);
        screen->parameters.set("strength", SCREEN_CALM);
        // A different seed for each screen, so that they don't all run alike.
        screen->parameters.set("seed", visual_dice().range(0, 100));
        panel.add<ModelNode>(Mesh::quad(1.2, 0.75), screen).set_position({0, 0, 0.03});

        root.add<ModelNode>(Mesh::box(1.6, 0.05, 0.14), glow_material(stand.color, 2.5)).set_position({0, 2.62, 0.38});
        const auto add_title = [&](double yaw) {
            auto& title = root.add<Sign>(stand.title, 0.44, stand.color.lightened(0.3));
            title.material->energy = 1.5;
            title.set_position({0, 2.95, 0.3});
            title.set_rotation_deg({0, yaw, 0});
        };
        add_title(180);
        if (stand.vendor.empty() && stand.place.at.y < DOOR.y) add_title(0); // no wall behind it
        auto& lamp = root.add<Light>(Light::Kind::POINT, stand.color, STAND_CALM, STAND_LIGHT);
        lamp.set_position(STAND_LAMP);
        // Keeps the lamp to the same air that is the stand's own part in the still light, so its
        // glow doesn't reach through the walls around it.
        lamp.held_in = air_around(stand);
        // In the order of `station_stands`, which makes a stand's number there the index for
        // `highlight`.
        _stands.push_back({&root, screen, &lamp});
        if (stand.vendor.empty()) continue;
        _kiosks.push_back(&root);
        const Vec3 mat = stand.place.in_front(1.6);
        add<ModelNode>(Mesh::box(2.2, 0.03, 1.4), glow_material(stand.color.darkened(0.55), 1))
            .set_position(mat + UP * 0.015);
    }
}

void StationScene::_add_signs() {
    for (const double side : {-20.5, 20.5}) _sign({side, 4.6, HANGAR_Z1 - 0.3}, 180, "TRADE ROW", 0.48, PALE);
    _sign({0, 4.3, HANGAR_Z1 - 0.1}, 180, "CONCOURSE", 0.6, PALE);
    _sign({0, 4.3, HANGAR_Z1 + 1.1}, 0, "HANGAR BAY  ·  DOCK 1", 0.5, PALE);
    // Paint, worn by feet and landing gear.
    const auto stencil = [&](const Vec3& at, double yaw, std::string_view text, double size, double pitch = -90) {
        auto& mark = add<Sign>(text, size, Color(0.8, 0.6, 0.25, 0.45), false);
        mark.set_position(at);
        // The pitch comes first and lays the letters flat, then the yaw turns them about the
        // vertical. The other way round they would tip out of the floor. With a pitch of 0 they
        // stand upright, as on the bulkhead.
        mark.set_orientation(rotation_deg({0, yaw, 0}) * rotation_deg({pitch, 0, 0}));
    };
    stencil(PAD + Vec3(0, PAD_HEIGHT + 0.02, 12), 0, "01", 6);
    stencil({0, 13, HANGAR_Z1 - 0.02}, 180, "01", 7, 0);
    for (const double side : {-1, 1}) stencil({side * 26, 0.02, -38}, side * 90, "KEEP CLEAR", 2.2);
    _station_name = &_sign({PLINTH.x, 4.6, PLINTH.y}, 0, "", 0.56, PALE);
    _station_name->set_turning(true);
}

void StationScene::_add_hologram() {
    auto& holder = add<Node3D>();
    holder.set_position({PLINTH.x, 2.6, PLINTH.y});
    auto& station = static_cast<Node3D&>(holder.add_node(MeshGen::station_model()));
    // Scale and shift go to the model and the turning in `animate` to its holder, so it spins
    // about its own middle.
    fit_model(station, 2.6);
    override_materials(station, shader_material(HOLOGRAM, CYAN.with_alpha(0.55)));
    _hologram = &holder;
}

void StationScene::_add_beacon() {
    _beacon = &add<Node3D>();
    _beacon->set_visible(false);
    auto& beam = _beacon->add<ModelNode>(Mesh::cylinder(0.25, 0.55, 5, 24), additive_material({0.45, 0.85, 1, 0.22}));
    beam.set_position({0, 2.55, 0}); // its foot above the mats
    _gem = &_beacon->add<ModelNode>(Mesh::prism(0.6, 0.7, 0.6), glow_material({0.55, 0.9, 1}, 2.4));
}

// The spot lights in the hangar's air.
void StationScene::_add_haze() {
    for (const auto& lamp : room_lamps()) {
        if (lamp.axis == Vec3(0)) continue;
        // The cone is drawn at 0.8 of the lamp's angle: 25.6 degrees over 23 m give a radius of
        // about 11. It ends some 9 m above the floor.
        const double length = 23, radius = std::tan(radians(lamp.cone * 0.8)) * length;
        const auto look = shader_material(HAZE, Color(0.4, 0.46, 0.54));
        look->parameters.set("size", length);
        auto& cone = add<ModelNode>(Mesh::cylinder(0.3, radius, length, 48), look);
        const Vec3 way = normalized(lamp.axis);
        // A cylinder is placed by its middle, so it moves half its length along the beam; the
        // quarter turn below lays its axis along the beam.
        cone.set_position(lamp.at + way * (length / 2));
        cone.set_orientation(look_along(way) * rotation_deg({90, 0, 0}));
    }
}

void StationScene::show_station(std::string_view station, bool has_kiosks, std::shared_ptr<Sky> sky) {
    _station_name->set_text(station);
    for (Node3D* part : _kiosks) part->set_visible(has_kiosks);
    _sky = std::move(sky);
    // Before the scene is in a world only `_sky` is set, and `entered` passes it on.
    if (World3D* world = World3D::of(*this)) world->environment.sky = _sky;
}

// Grows with the hull, within what the pad can show: a radius of 10 gives 20.5 m, while 1 stops at
// 11 and 30 at 34.
double StationScene::ship_length(const HullDef& hull) { return std::clamp(9 + 1.15 * hull.radius, 11.0, 34.0); }

void StationScene::show_ship(HullRef hull) {
    // The old shadow is a child of the holder and goes with it. Its pointer has to be cleared
    // before the early return, because `animate` still looks at it when no ship is there.
    _ship_holder->remove_children();
    _ship_shadow = nullptr;
    _ship_faces.clear();
    if (!hull) return;
    auto& holder = _ship_holder->add<Node3D>();
    auto& ship = static_cast<Node3D&>(holder.add_node(MeshGen::ship_model(hull)));
    put_out(ship);
    const double length = ship_length(*hull);
    fit_model(ship, length);
    const Quat turn = rotation_deg({0, PARKED_YAW, 0});
    ship.set_orientation(turn * ship.orientation());
    // `fit_model` has shifted the model to centre its box, so the shift must turn along with the
    // model; turning only the orientation would swing the ship off the pad's middle.
    ship.set_position(turn * ship.position());
    // Lifts the lowest point to 1.6 m: if it lies 3 m below the holder's origin, the holder goes
    // to 4.6. This has to follow the turning and precede the light, which is reckoned for the
    // holder's final place.
    holder.set_position(PAD + UP * (SHIP_CLEARANCE - model_bounds(holder).min.y));
    StillLight light;
    light.ambient = ROOM_AMBIENT;
    light.ambient_energy = ROOM_AMBIENT_ENERGY;
    for (const StillLight::Lamp& lamp : room_lamps()) light.add_lamp(lamp);
    light.hold(ship, holder.local_transform()); // without a shine: whole plates would flash in the spot lights
    // A quarter of the length is added in all, half of it at each end: 2.5 m beyond either side
    // for a ship of 20 m.
    const Vec3 sides = model_bounds(holder).size() + length * 0.25; // its edges are soft
    const Vec2 size(sides.x, sides.z);
    _ship_faces = model_faces(ship);
    const auto shadow = std::make_shared<Texture>(shadow_from_above(_ship_faces, size));
    _ship_shadow = &add_shade(*_ship_holder, size, shadow, 0.7);
    _ship_shadow->set_position(PAD + UP * (PAD_HEIGHT + 0.01));
    // Moved into the station's frame only now: the shadow's picture is centred on the holder, so
    // it had to be drawn from the faces as they were. `_on_tap` style checks against the ship need
    // the station's frame.
    for (Face& face : _ship_faces)
        for (Vec3& corner : face) corner += holder.position();
}

void StationScene::highlight(size_t stand, bool on) {
    // `stand` is an index into the list made by `_add_stands` and isn't checked.
    _stands[stand].screen->parameters.set("strength", on ? SCREEN_BRIGHT : SCREEN_CALM);
    _stands[stand].lamp->energy = on ? STAND_BRIGHT : STAND_CALM;
}

void StationScene::show_beacon(const Vec3* at) {
    // Null hides the beacon and leaves it where it was.
    _beacon->set_visible(at);
    if (at) _beacon->set_position(*at);
}

void StationScene::place_pilot(const Vec3& feet, double yaw) {
    pilot.set_position(feet);
    // `yaw` comes in radians and the node wants degrees.
    pilot.set_rotation_deg({0, degrees(yaw), 0});
    _footprint->set_visible(pilot.visible());
    _footprint->set_position(feet + UP * 0.045); // above the mats, too
    // Lamps shine through walls, so those of the other room fade while the pilot is in the doorway.
    const double inside = clamp01((feet.z - DOOR.y + 1.5) / 3); // the concourse
    // Runs on through both loops, since the stored energies of the concourse follow those of the
    // hangar.
    size_t number = 0;
    for (Light* lamp : _hangar_lamps)
        lamp->energy = _lamp_energy[number++] * (lamp->global_position().z > -12 ? 1 - inside : 1);
    for (Light* lamp : _concourse_lamps) lamp->energy = _lamp_energy[number++] * inside;
}

void StationScene::animate(double delta) {
    const auto now = static_cast<double>(Clock::ticks_msec());
    // Turns by 0.25 radians a second, in steps of `delta`, so the pace doesn't hang on the frame
    // rate.
    _hologram->set_orientation(rotation_deg({0, degrees(0.25 * delta), 0}) * _hologram->orientation());
    // Taken from the clock and not added up, so the ship can't drift: 0.15 m up and down, once in
    // about 9 seconds.
    const Vec3 bob = UP * (0.15 * std::sin(0.0007 * now));
    _ship_holder->set_position(bob);
    // The shadow hangs on the same holder as the ship, so the bob is taken off again to keep it on
    // the pad.
    if (_ship_shadow) _ship_shadow->set_position(PAD + UP * (PAD_HEIGHT + 0.01) - bob);
    // Only the beacon's gem is moved below; whatever should move at all times belongs above this
    // line.
    if (!_beacon->visible()) return;
    _gem->set_position({0, 5.6 + 0.15 * std::sin(0.004 * now), 0});
    // First turned upside down, then spun about the vertical. The remainder keeps the angle within
    // one turn however long the clock has run.
    _gem->set_orientation(rotation_deg({0, degrees(std::fmod(0.002 * now, TAU)), 0}) * rotation_deg({180, 0, 0}));
}

} // namespace kt
