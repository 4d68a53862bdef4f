/*
 * Fills a raid's arena with scenery and keeps it moving. build_arena seeds one Random from the
 * raid's name and hands it through the builders, so the order of draws is part of the layout: one
 * more draw early on changes what comes after it. The builders return the boss's spot, the entry
 * and what moves in ArenaData, which tick_arena reads on later frames.
 */
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/render/light.h"
#include "game/game.h"
#include "game/raids/arena_ruins.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_fights.h"
#include "game/raids/raid_models.h"
#include "game/raids/raids.h"
#include "game/raids/scenery.h"
#include "sim/mesh_gen.h"

// The scenery of the arenas. All of it hangs below the arena's node: nobody else's pilots look for destinations there.
namespace kt {

using M = MeshGen;

std::string BastionEntry::name() const { return strf("Bastion %s", roman(i + 1)); }

Vec3 BastionEntry::place(const Vec3& center) const { return center + Fight::on_circle(ang, orbit) + UP * y; }

// Written as a plain list in the calls: {40, 2800, 3000, 80, 10, 45} is 40 rocks between 2800 and
// 3000 from the middle, up to 80 above or below the plane, with radii from 10 to 45.
struct RockBelt {
    int count;
    double nearest, farthest, height; // from the middle, and from the plane to either side
    double smallest, largest;
};

// The draws stand in statements of their own, because C++ leaves open the order in which function
// arguments are evaluated, and the same seed must give the same belt.
static void add_rocks(Node& arena, const Vec3& center, const RockBelt& belt, Random& random) {
    const MaterialRef stone = M::stone({0.3, 0.28, 0.27});
    for (int i = 0; i < belt.count; ++i) {
        const double angle = random.real() * TAU, away = random.range(belt.nearest, belt.farthest);
        const double height = random.range(-belt.height, belt.height);
        const double radius = random.range(belt.smallest, belt.largest);
        const uint32_t seed = random.bits();
        const double pitch = random.range(-90, 90), yaw = random.range(-90, 90);
        M::part(arena, M::shared_rock(seed), center + Fight::on_circle(angle, away) + UP * height, {pitch, yaw, 0},
                stone, Vec3(radius));
    }
}

// ---- before the star

static Scenery& add_object(Node& arena, std::string_view name, ObjectKind kind, double radius, const Vec3& at,
                           M::Model model) {
    auto& object = arena.add<Scenery>(name, kind, radius);
    object.set_position(at);
    object.add_node(std::move(model));
    return object;
}

// The light hangs below the arena and not below the citadel, so it stays in place while tick_arena
// turns the citadel.
static SpaceObject& add_citadel(Node& arena, const Vec3& center) {
    Scenery& citadel = add_object(arena, "The Sunforge", ObjectKind::SITE, RaidFights::SUN_R, center,
                                  RaidModels::station(RaidFights::SUN_R, {1.0, 0.3, 0.15}));
    citadel.label = "Pirate Citadel (shielded)";
    citadel.text = "A citadel that pirates hung in front of a star: it drinks the fire through its tethers, and "
                   "three captains who never lost a ship hold the approach.";
    // Behind it, so that it stands dark before the star.
    arena.add<Light>(Light::Kind::POINT, Color(1.0, 0.7, 0.45), 1.2, 12000)
        .set_position(center + Vec3(0, 0, -2 * RaidFights::SUN_R));
    return citadel;
}

static BastionEntry add_bastion(Node& arena, const Vec3& center, int i, Random& random) {
    BastionEntry moon{.i = i, .r = RaidFights::PLANET_RADII[i], .orbit = RaidFights::PLANET_ORBITS[i]};
    const uint32_t seed = random.bits();
    // The five moons stand 72 degrees apart, give or take 0.3 radians each; two neighbours keep at
    // least 1.26 - 0.6 = 0.66 radians between them.
    moon.ang = TAU * i / 5 + random.range(-0.3, 0.3);
    moon.y = random.range(-120, 120);
    // Radians a second: a moon needs 420 to 700 seconds for a full circle.
    moon.w = TAU / random.range(420, 700);
    M::Model model = RaidModels::bastion(moon.r, seed, RaidFights::PLANET_COLS[i]);
    // Must come before the model is moved into the object in the next statement.
    moon.model = *model;
    Scenery& object = add_object(arena, moon.name(), ObjectKind::PLANET, moon.r, moon.place(center), std::move(model));
    object.label = "Fortress Moon (offline)";
    object.text = "A dead moon, dug full of guns and shield generators, that the citadel can wake and haul into "
                  "the fight on a tether.";
    moon.obj = object;
    return moon;
}

static ArenaData build_solar(Node& arena, const Vec3& center, Random& random) {
    ArenaData data;
    static constexpr double STAR_R = 2600;
    data.star = add_object(arena, "The Hollow Sun", ObjectKind::STAR, STAR_R, center + RaidFights::STAR_OFFSET,
                           M::star_model(STAR_R, {1.0, 0.55, 0.2}));
    data.sun_obj = add_citadel(arena, center);
    for (int i = 0; i < 5; ++i) data.planets.push_back(add_bastion(arena, center, i, random));
    data.spot = center + RaidFights::SOLAR_SPOT;
    data.entry = data.spot + Vec3(0, 0, 800);
    add_rocks(arena, center, {40, 2800, 3000, 80, 10, 45}, random);
    return data;
}

// ---- in the dark

// A column with a light on top, which shows where the middle is.
static void add_spire(Node& arena, const Vec3& at, const Color& color) {
    M::part(arena, M::cyl(6, 40, 420, 8), at, Vec3(0), M::mat({0.18, 0.18, 0.2}, 0.7, 0.4));
    for (int i = 0; i < 5; ++i) {
        // The rings hug the column: its radius falls from 40 at y = -210 to 6 at y = 210, so the
        // lowest ring, at y = -170, gets 36.8 + 2.5 = 39.3.
        const double y = 75 * i - 170, radius = lerp(40, 6, (y + 210) / 420) + 2.5;
        M::part(arena, M::cyl(radius, radius + 1, 5, 8), at + Vec3(0, y, 0), Vec3(0), M::glow(color, 1.2));
    }
    M::part(arena, M::sphere(22, 24), at + Vec3(0, 230, 0), Vec3(0), M::glow(color, 4));
    arena.add<Light>(Light::Kind::POINT, color, 0.8, 5000).set_position(at + Vec3(0, 230, 0));
}

static ArenaData build_deep(Node& arena, const Vec3& center, const RaidDef& raid, Random& random) {
    M::Model moon = M::moon_model(1100, random.bits(), {0.32, 0.3, 0.3});
    moon->set_position(center + Vec3(-3200, -900, -2800));
    arena.add_node(std::move(moon));
    add_spire(arena, center + Vec3(0, -260, 0), raid.color);
    // For a ruin of size 1 this is 1900 + 600 = 2500, for 1.6 it is 3640. It has to stay below the
    // belt's farthest 4800, and both lie beyond the entry at 2400.
    const double behind = ruins_radius(raid) + 600; // or they would hide the ruins
    add_rocks(arena, center, {60, behind, 4800, 500, 12, 70}, random);
    add_ruins(arena, center, raid, random);
    return {.spot = center, .entry = center + Vec3(0, 0, 2400)};
}

ArenaData RaidFights::build_arena(Raids& raids, const RaidDef& raid) {
    Random random(text_hash(raid.name));
    return raid.arena == "solar" ? build_solar(*raids.arena, raids.center, random)
                                 : build_deep(*raids.arena, raids.center, raid, random);
}

// ---- every frame

static void turn(Node3D* node, double angle) {
    // The new rotation is multiplied from the left, so it goes around the parent's UP, even for a
    // node that is tilted.
    if (node) node->set_orientation(glm::angleAxis(angle, UP) * node->orientation());
}

void RaidFights::tick_arena(Raids& raids, double delta) {
    for (BastionEntry& moon : raids.arena_data.planets) {
        // Outside DORMANT the angle stands still and the object is left where it is.
        if (moon.state != BastionEntry::State::DORMANT) continue;
        moon.ang += moon.w * delta;
        // The model hangs below the object, so this check also guards the turn of the model.
        if (!ok(moon.obj)) continue;
        moon.obj->set_position(moon.place(raids.center));
        turn(moon.model, 0.05 * delta);
    }
    if (ok(raids.arena_data.sun_obj)) turn(raids.arena_data.sun_obj, 0.02 * delta);
}

// ---- the way home

SpaceObject& RaidFights::make_portal(Raids& raids, const Vec3& at) {
    Scenery& portal = add_object(*raids.arena, "Raid Exit Conduit", ObjectKind::SITE, 60, at, RaidModels::conduit());
    portal.label = "Exit Conduit";
    portal.text = "Fly into the conduit to leave the raid arena.";
    return portal;
}

} // namespace kt
