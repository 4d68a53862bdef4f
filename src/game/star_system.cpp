/*
 * Builds a star system around the player and answers what is in it. enter() lets the managers
 * leave, clears the world, then places star, planets, stations, gates and belts in that order,
 * because the later ones are placed by the planets, and finally lets the managers enter.
 * Afterwards objects() serves a list cached for the frame, while the find functions search the
 * world's children directly. update() frees the lists dropped since its last call, turns the
 * spinning parts and aims the sky.
 */
#include "game/star_system.h"

#include <ranges>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "game/core/camera_rig.h"
#include "game/core/manager.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/structures.h"
#include "sim/asteroid.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"
#include "sim/space_sky.h"
#include "sim/stargate.h"

namespace kt {

static constexpr double STAR_RADIUS = 14000, STATION_RADIUS = 95;
// A full turn takes about 157 seconds (6.283 / 0.04).
static constexpr double RING_TURN = 0.04; // radians a second

StarSystem::StarSystem(SpaceGame& game) : sky(game.add<SpaceSky>()), world(game.add<Node3D>()), _game(game) {
    world.name = "World";
}

static std::vector<Manager*> managers(const SpaceGame& game) {
    std::vector<Manager*> found;
    for (const auto& child : game.children())
        if (auto* manager = child->as<Manager>()) found.push_back(manager);
    return found;
}

void StarSystem::enter(std::string_view name) {
    const SystemDef* system = GameData::SYSTEMS.find(name);
    if (!system) return;
    const auto managers = kt::managers(_game);
    // Managers leave in the reverse of the order in which they enter. This runs before anything is
    // cleared and before the pilot's system changes, so they still find the old system in place.
    for (Manager* manager : managers | std::views::reverse) manager->on_leave_system();
    _clear();
    // From here on only `system->id` is used, since `name` could view text owned by an object that
    // _clear() has just removed, such as a gate's destination.
    _game.pilot.system = system->id;

    // What the system looks like follows from its name, so every draw here belongs to the galaxy's map: none may be
    // added, left out or moved. Pirates have dice of their own.
    Random random(text_hash(system->id));
    sky.show_system(*system);
    _add_star(*system);
    const auto planets = _add_planets(*system, random);
    _add_stations(*system, planets, random);
    _add_gates(*system, random);
    _add_belts(*system, planets, random);
    _game.structures.spawn_all();
    for (Manager* manager : managers) manager->on_enter_system(_game.pilot.system);
}

void StarSystem::_clear() {
    // Counting down from the end stays valid whether or not remove() shortens the list of children
    // at once.
    for (int i = world.child_count(); i-- > 0;)
        if (Node& child = *world.children()[i]; &child != _game.player) child.remove();
    belts.clear();
    _spinners.clear();
    _drop_list();
    _game.ship_orders.drop();
}

void StarSystem::_add_star(const SystemDef& system) {
    star = add(strf("%s - Star", system.id), ObjectKind::STAR, STAR_RADIUS);
    star->add_node(MeshGen::star_model(STAR_RADIUS, system.star));
}

StarSystem::Planets StarSystem::_add_planets(const SystemDef& system, Random& random) {
    Planets planets;
    for (int i = 0; i < system.planets; ++i) {
        // Each draw is a statement of its own: C++ leaves the order in which function arguments
        // are evaluated open, so draws made inside a call could come out in another order.
        const double angle = random.real() * TAU;
        // The orbits can't overlap: the first planet lies 60000 to 72000 out, the second 102000 to
        // 114000, and no radius exceeds 7500.
        const double away = 60000 + 42000 * i + random.real() * 12000;
        const double radius = random.range(2500, 7500);
        const double height = random.range(-3000, 3000);
        const uint32_t seed = random.bits();
        const Color& base = MeshGen::PLANET_COLORS[random.bits() % std::size(MeshGen::PLANET_COLORS)];

        SpaceObject& planet = add(strf("%s %s", system.id, roman(i + 1)), ObjectKind::PLANET, radius);
        planet.set_position({std::cos(angle) * away, height, std::sin(angle) * away});
        planet.add_node(MeshGen::planet_model(radius, seed, base));
        planets.push_back(&planet);
    }
    return planets;
}

void StarSystem::_add_stations(const SystemDef& system, const Planets& planets, Random& random) {
    for (int i = 0; i < system.stations.size(); ++i) {
        // Stations take every second planet and wrap round: with 5 planets the first three go to
        // indices 1, 3 and 0. A system with stations or belts needs at least one planet, as the
        // modulo divides by their number.
        const SpaceObject& planet = *planets[(2 * i + 1) % planets.size()];
        const Vec3 side = random.flat_direction(0.2);
        const double turn = random.real() * TAU;

        SpaceObject& station = add(system.stations[i], ObjectKind::STATION, STATION_RADIUS);
        station.set_position(planet.position() + side * (planet.radius + 9000));
        station.set_orientation(glm::angleAxis(turn, UP));
        MeshGen::Model model = MeshGen::station_model();
        // The rings have to be collected before the model is moved into the station, because this
        // handle is given away there.
        for (Node3D* ring : model->marked(ModelMeta::RING)) spin(*ring, RING_TURN);
        station.add_node(std::move(model));
    }
}

// Each gate lies in the direction in which the map shows its destination.
void StarSystem::_add_gates(const SystemDef& system, Random& random) {
    for (const std::string_view link : system.links) {
        const Vec2 way = normalized(GameData::SYSTEMS[link].map - system.map);
        const double away = random.range(170000, 260000);
        const double height = random.range(-6000, 6000);
        auto& gate = world.add<Stargate>(link);
        // Planets must exist by now. The fourth one orbits at 186000 to 198000, inside the range
        // of 170000 to 260000 used for gates, so a gate may have to give way. It is turned towards
        // the star only after it has its final place.
        gate.set_position(clear_of_planets({way.x * away, height, way.y * away}));
        gate.look_at(Vec3(0));
        gate.add_node(MeshGen::gate_model());
    }
}

void StarSystem::_add_belts(const SystemDef& system, const Planets& planets, Random& random) {
    for (int i = 0; i < system.belts; ++i) {
        const SpaceObject& planet = *planets[i % planets.size()];
        const Vec3 side = random.flat_direction(0.15);
        // Belts lie 16000 to 22000 beyond the planet's surface, further than the 9000 used for
        // stations.
        const double away = planet.radius + 16000 + random.real() * 6000;

        SpaceObject& belt = add(strf("%s - Asteroid Belt %d", planet.display_name, i + 1), ObjectKind::BELT, 1);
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

            auto& rock = world.add<Asteroid>();
            // The last value grows with the square of the size: size 12 at richness 4 gives 576,
            // size 45 at richness 8 gives 16200.
            rock.setup(ore, size, seed, to_int64(size * size * richness));
            rock.set_position(belt.position() + Vec3(std::cos(angle) * spread, height, std::sin(angle) * spread));
        }
        for (int guards = Pirates::guards_at(system.sec); guards > 0; --guards) _game.pirates.add_guard(belt);
    }
}

// ---- what is here

double StarSystem::security() const { return GameData::SYSTEMS[_game.pilot.system].sec; }

const std::vector<SpaceObject*>& StarSystem::objects() {
    // The list is rebuilt at most once a frame unless something leaves space; the next call then
    // collects it anew, even within the same frame.
    if (_listed == Clock::frame()) return _objects;
    _drop_list();
    for (Node* node : world.tree()->group("space"))
        if (auto* object = static_cast<SpaceObject*>(node); !object->removed) _objects.push_back(object);
    _listed = Clock::frame();
    return _objects;
}

void StarSystem::on_node_left(const Node& node) {
    if (_listed >= 0 && node.in_group("space")) _drop_list();
}

// Moving a vector keeps its buffer, so a loop already running over `_objects` goes on over the old
// elements, which now belong to `_walked`. Clearing the list in place would cut the ground from
// under that loop.
void StarSystem::_drop_list() {
    if (!_objects.empty()) _walked.push_back(std::exchange(_objects, {}));
    _listed = -1;
}

// Searches the direct children of the world in their order, not the cached list, so an object
// added in this frame is found too.
template <class Test> static SpaceObject* first_in(const Node3D& world, const Test& test) {
    for (const auto& child : world.children())
        if (auto* object = child->as<SpaceObject>(); object && test(*object)) return object;
    return nullptr;
}

SpaceObject* StarSystem::find(std::string_view name, ObjectKind kind) const {
    return first_in(world, [&](const SpaceObject& object) {
        return object.kind == kind && object.display_name == name && !object.removed;
    });
}

SpaceObject* StarSystem::first(ObjectKind kind) const {
    return first_in(world, [&](const SpaceObject& object) { return object.kind == kind && !object.removed; });
}

Stargate* StarSystem::gate_to(std::string_view system) const {
    for (const auto& child : world.children())
        if (auto* gate = child->as<Stargate>(); gate && gate->destination == system) return gate;
    return nullptr;
}

// Pushes the place away from the origin by twice the room a planet needs. For a radius of 5000 the
// room is 7000, so a place nearer than that moves 14000 outwards, enough to leave that planet's
// sphere from any point inside it.
Vec3 StarSystem::clear_of_planets(Vec3 place) const {
    static constexpr double GAP = 2000;
    for (const auto& child : world.children()) { // with those made in this frame
        const auto* planet = child->as<SpaceObject>();
        if (!ok(planet) || planet->kind != ObjectKind::PLANET) continue;
        if (const double room = planet->radius + GAP; distance(place, planet->position()) < room)
            place += normalized(place) * (2 * room);
    }
    return place;
}

// ---- what comes here

SpaceObject& StarSystem::add(std::string_view name, ObjectKind kind, double radius) {
    return world.add<SpaceObject>(name, kind, radius);
}

void StarSystem::spin(Node3D& part, double rate) { _spinners.push_back({part, rate}); }

void StarSystem::update(double delta) {
    // This frees the lists that earlier walks may have been using, so update() must not be called
    // from within a loop over objects().
    _walked.clear();
    // A part that is gone is skipped, and its entry stays until the next _clear(). Multiplying the
    // turn on the right applies it in the part's own frame, so a tilted ring still turns about its
    // own axis.
    for (const auto& [part, rate] : _spinners)
        if (part) part->set_orientation(part->orientation() * glm::angleAxis(rate * delta, UP));
    if (star) sky.aim(star->position(), _game.camera_rig->position(), _game.camera_rig->camera.global_position());
}

} // namespace kt
