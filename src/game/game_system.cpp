/*
 * Builds the star system the player enters and answers questions about what is in it. enter_system
 * settles the old system's affairs, clears the world except for the player, and then adds star,
 * planets, stations, gates and belts from one seeded sequence. Planets come first because the
 * later steps place things around them or keep clear of them. Other code finds objects through a
 * list cached for one frame or by searching the world's children.
 */
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry/structures.h"
#include "game/missions/missions.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/raids/raids.h"
#include "game/sites/places.h"
#include "game/sites/poi.h"
#include "game/sites/site_manager.h"
#include "sim/asteroid.h"
#include "sim/mesh_gen.h"
#include "sim/nearest.h"
#include "sim/ship.h"
#include "sim/space_sky.h"

namespace kt {

static constexpr double STAR_RADIUS = 14000, STATION_RADIUS = 95, GATE_RADIUS = 75;
static constexpr double RING_TURN = 0.04; // radians a second

void SpaceGame::enter_system(const std::string& name) {
    const SystemDef* system = GameData::SYSTEMS.find(name);
    if (!system) return;
    // Drones, raids and fleet are dealt with while pilot.system still names the old system and its
    // objects are still in the world.
    drones->scoop_all("");
    raids->on_leave_system();
    fleet->on_leave_system();

    // Must be set before the belts are built, since pirates_wanted and the choice of hulls read
    // the current system.
    pilot.system = system->id;
    // Walks from the last child down, so a removal does not move the children still to be visited.
    for (int i = world->child_count(); i-- > 0;)
        if (Node& child = *world->children()[i]; &child != player) child.remove();
    belts.clear();
    spinners.clear();
    selected = nullptr;
    pending = {};
    // The cached list points to the objects just removed, so it can't serve the rest of this
    // frame.
    _drop_space_cache();

    // What the system looks like follows from its name, so every draw here belongs to the galaxy's map: none may be
    // added, left out or moved. Pirates have dice of their own.
    Random random(text_hash(system->id));
    sky->show_system(*system);
    _add_star(*system);
    const auto planets = _add_planets(*system, random);
    _add_stations(*system, planets, random);
    _add_gates(*system, planets, random);
    _add_belts(*system, planets, random);
    Structures::spawn_all(*this);

    // These managers start only now, when the objects of the new system are in place.
    for (Manager* manager : std::initializer_list<Manager*>{sites, capsuleers, missions, poi, fleet})
        manager->on_enter_system(pilot.system);
}

void SpaceGame::_add_star(const SystemDef& system) {
    SpaceObject& star = make_obj(strf("%s - Star", system.id), ObjectKind::STAR, STAR_RADIUS);
    star.add_node(MeshGen::star_model(STAR_RADIUS, system.star));
    star_node = star;
}

SpaceGame::Planets SpaceGame::_add_planets(const SystemDef& system, Random& random) {
    Planets planets;
    for (int i = 0; i < system.planets; ++i) {
        const double angle = random.real() * TAU;
        // Planet i lies between 60000 + 42000 * i and 12000 more: the third one at 144000 to
        // 156000. Neighbouring distances differ by at least 30000, well over two of the largest
        // radii.
        const double away = 60000 + 42000 * i + random.real() * 12000;
        const double radius = random.range(2500, 7500);
        const double height = random.range(-3000, 3000);
        const uint32_t seed = random.bits();
        const Color& base = MeshGen::PLANET_COLORS[random.bits() % std::size(MeshGen::PLANET_COLORS)];

        SpaceObject& planet = make_obj(strf("%s %s", system.id, roman(i + 1)), ObjectKind::PLANET, radius);
        planet.set_position({std::cos(angle) * away, height, std::sin(angle) * away});
        planet.add_node(MeshGen::planet_model(radius, seed, base));
        planets.push_back(&planet);
    }
    return planets;
}

void SpaceGame::_add_stations(const SystemDef& system, const Planets& planets, Random& random) {
    for (int i = 0; i < system.stations.size(); ++i) {
        // Steps over every other planet and wraps around: with five planets the stations go to the
        // second, fourth, first and third.
        const SpaceObject& planet = *planets[(2 * i + 1) % planets.size()];
        const Vec3 side = flat_direction(random, 0.2);
        const double turn = random.real() * TAU;

        SpaceObject& station = make_obj(system.stations[i], ObjectKind::STATION, STATION_RADIUS);
        // The side vector has length 1, so the station's centre is 9000 above the planet's
        // surface.
        station.set_position(planet.position() + side * (planet.radius + 9000));
        station.set_orientation(glm::angleAxis(turn, UP));
        MeshGen::Model model = MeshGen::station_model();
        // The rings are noted before the model is moved into the station, as the pointer is empty
        // after that.
        for (Node3D* ring : model->marked(ModelMeta::RING)) spinners.push_back({ring, RING_TURN});
        station.add_node(std::move(model));
    }
}

// Each gate lies in the direction in which the map shows its destination.
void SpaceGame::_add_gates(const SystemDef& system, const Planets& planets, Random& random) {
    for (const std::string_view link : system.links) {
        // The map is flat: its x and y become x and z in space, and the height is drawn apart.
        const Vec2 way = normalized(GameData::SYSTEMS[link].map - system.map);
        const double away = random.range(170000, 260000);
        const double height = random.range(-6000, 6000);
        SpaceObject& gate = make_obj(strf("Stargate (%s)", link), ObjectKind::GATE, GATE_RADIUS);
        gate.data.dest = link;
        gate.set_position(clear_of_planets(planets, {way.x * away, height, way.y * away}));
        gate.look_at(Vec3(0));
        gate.add_node(MeshGen::gate_model());
    }
}

void SpaceGame::_add_belts(const SystemDef& system, const Planets& planets, Random& random) {
    for (int i = 0; i < system.belts; ++i) {
        // With more belts than planets, the count starts again at the first planet.
        const SpaceObject& planet = *planets[i % planets.size()];
        const Vec3 side = flat_direction(random, 0.15);
        const double away = planet.radius + 16000 + random.real() * 6000;

        SpaceObject& belt = make_obj(strf("%s - Asteroid Belt %d", planet.display_name, i + 1), ObjectKind::BELT, 1);
        belt.set_position(planet.position() + side * away);
        belts.push_back(belt);

        for (int rocks = random.whole(14, 22); rocks > 0; --rocks) {
            const std::string_view ore = system.ores[static_cast<int>(random.bits() % system.ores.size())];
            const double size = random.range(12, 45);
            const uint32_t seed = random.bits();
            const double richness = random.range(4, 8);
            const double angle = random.real() * TAU;
            const double spread = random.range(150, 1300);
            const double height = random.range(-120, 120);

            auto& rock = world->add<Asteroid>();
            // The amount of ore grows with the square of the size: size 20 and richness 5 give
            // 2000 units.
            rock.setup(ore, size, seed, to_int64(size * size * richness));
            rock.set_position(belt.position() + Vec3(std::cos(angle) * spread, height, std::sin(angle) * spread));
        }
        // A belt starts with its full number of guards, while _respawn_pirates later adds them
        // singly.
        for (int pirates = pirates_wanted(); pirates > 0; --pirates) spawn_pirate(belt);
    }
}

// ---- what is here

const std::vector<SpaceObject*>& SpaceGame::space_objects() {
    // The list is built once per frame. An object may be removed after that and still be in it, so
    // users have to check, as nearest_pirate does with ok.
    if (_space_frame == Clock::frame()) return _space;
    _drop_space_cache();
    // The cast is unchecked: only a SpaceObject may join the "space" group.
    for (Node* node : tree()->group("space"))
        if (auto* object = static_cast<SpaceObject*>(node); !object->removed) _space.push_back(object);
    _space_frame = Clock::frame();
    return _space;
}

// The old list is parked in _walked, not freed. Moving a vector keeps its buffer, so a loop
// already running over the list can finish. Frame -1 makes the next call build a new one.
void SpaceGame::_drop_space_cache() {
    if (!_space.empty()) _walked.push_back(std::exchange(_space, {}));
    _space_frame = -1;
}

// Looks only at direct children of the world and returns the first match in their order, or null.
template <class Test> static SpaceObject* first_in(const Node3D& world, const Test& test) {
    for (const auto& child : world.children())
        if (auto* object = child->as<SpaceObject>(); object && test(*object)) return object;
    return nullptr;
}

SpaceObject* SpaceGame::find_obj(std::string_view name, ObjectKind kind) const {
    return first_in(*world, [&](const SpaceObject& object) {
        return object.kind == kind && object.display_name == name && !object.removed;
    });
}

SpaceObject* SpaceGame::first_of_kind(ObjectKind kind) const {
    return first_in(*world, [&](const SpaceObject& object) { return object.kind == kind && !object.removed; });
}

SpaceObject* SpaceGame::find_gate_to(std::string_view system) const {
    return first_in(*world, [&](const SpaceObject& object) {
        return object.kind == ObjectKind::GATE && object.data.dest == system;
    });
}

Ship* SpaceGame::nearest_pirate(const SpaceObject& from, double range) {
    SpaceObject* found = nearest(from, range, space_objects(), [](const SpaceObject* object) {
        const Ship* ship = object->as_ship();
        return ok(ship) && !ship->dead && ship->faction == ShipFaction::PIRATE;
    });
    return found ? found->as_ship() : nullptr;
}

SpaceObject& SpaceGame::make_obj(std::string_view name, ObjectKind kind, double radius) {
    return world->add<SpaceObject>(name, kind, radius);
}

double SpaceGame::sys_sec() const { return GameData::SYSTEMS[pilot.system].sec; }

// Numbers outside 1 to 10 take the nearest end, so 12 gives X.
std::string_view SpaceGame::roman(int number) {
    static constexpr std::string_view NUMBERS[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    return NUMBERS[std::clamp(number, 1, 10) - 1];
}

// A point 400 off the surface, in a fixed direction: for a station of radius 95 it is 495 from the
// centre.
Vec3 SpaceGame::beside(const SpaceObject& place) {
    return place.position() + normalized(Vec3(1, 0, 1)) * (place.radius + 400);
}

Vec3 SpaceGame::flat_direction(Random& random, double height) {
    // Each draw has its own line because C++ leaves the order of evaluating a call's arguments
    // open. Drawn inside the Vec3 call, the same seed could give another direction with another
    // compiler.
    const double x = random.range(-1, 1);
    const double y = random.range(-height, height);
    const double z = random.range(-1, 1);
    return normalized(Vec3(x, y, z));
}

} // namespace kt
