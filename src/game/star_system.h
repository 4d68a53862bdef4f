#pragma once

#include <string_view>
#include <vector>

#include "sim/space_object.h"

namespace kt {

class Random;
class SpaceGame;
class SpaceSky;
class Stargate;
struct SystemDef;

// The star system around the player: its sky, everything in space there, and how it comes to be there. Its pirates stand
// in `pirates.h`.
class StarSystem {
public:
    explicit StarSystem(SpaceGame& game);

    static constexpr double GRID_RANGE = 30000; // beyond it, small objects are left out of lists

    SpaceSky& sky;
    Node3D& world; // parent of everything in space
    Ref<SpaceObject> star; // it lights the ships
    std::vector<Ref<SpaceObject>> belts;

    // Builds that system around the player's ship, which alone is left of the one before. An unknown name changes nothing.
    void enter(std::string_view name);
    double security() const;

    // ---- what is here
    // Everything in space; what has just appeared may be missing until the next frame. Walk it, don't keep it.
    const std::vector<SpaceObject*>& objects();
    SpaceObject* find(std::string_view name, ObjectKind kind) const;
    SpaceObject* first(ObjectKind kind) const;
    Stargate* gate_to(std::string_view system) const;
    // The place itself, or one further out where a planet is in the way.
    Vec3 clear_of_planets(Vec3 place) const;

    // ---- what comes here
    SpaceObject& add(std::string_view name, ObjectKind kind, double radius); // at the origin
    void spin(Node3D& part, double rate); // about its own vertical axis, in radians a second

    // ---- called by the game
    void update(double delta);
    void on_node_left(const Node& node); // whatever has left the tree

private:
    void _clear();
    void _add_star(const SystemDef& system);
    using Planets = std::vector<const SpaceObject*>;
    Planets _add_planets(const SystemDef& system, Random& random);
    void _add_stations(const SystemDef& system, const Planets& planets, Random& random);
    void _add_gates(const SystemDef& system, Random& random);
    void _add_belts(const SystemDef& system, const Planets& planets, Random& random);
    void _drop_list(); // those who walk it now keep it

    struct Spinner {
        Ref<Node3D> part;
        double rate;
    };
    SpaceGame& _game;
    std::vector<Spinner> _spinners;
    std::vector<SpaceObject*> _objects;
    std::vector<std::vector<SpaceObject*>> _walked; // dropped in this frame, but somebody may still walk them
    int64_t _listed = -1; // the frame of `_objects`
};

} // namespace kt
