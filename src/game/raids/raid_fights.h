#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "sim/space_object.h"

namespace kt {

class Fight;
class RaidBoss;
class Raids;
struct RaidDef;

// A moon full of guns. It sleeps on its orbit until the citadel needs it.
struct BastionEntry {
    enum class State : uint8_t { DORMANT, AWAKE, DEAD, CONSUMED };

    int i = 0; // its place in the tables of `RaidFights`
    Ref<SpaceObject> obj; // while it sleeps
    Ref<Node3D> model; // goes with whoever it is then
    double r = 0, orbit = 0;
    double ang = 0, y = 0; // radians, and height above the plane
    double w = 0; // radians a second
    State state = State::DORMANT;
    Ref<RaidBoss> boss; // while it is awake
    Ref<SpaceObject> corpse; // its wreck

    std::string name() const; // "Bastion IV"
    Vec3 place(const Vec3& center) const; // where it is on its orbit
};

// What stands in an arena.
struct ArenaData {
    Vec3 spot{0}; // where the bosses begin
    Vec3 entry{0}; // where the group arrives
    // Before the star only:
    Ref<SpaceObject> star, sun_obj; // `sun_obj` is the citadel as scenery
    std::vector<BastionEntry> planets; // the five fortress moons
};

// The places where raids are fought, and who waits there.
class RaidFights {
public:
    static constexpr Vec3 SOLAR_SPOT{0, 0, 3200}, STAR_OFFSET{0, 1800, -14000}; // from the centre
    static constexpr double SUN_R = 380; // the citadel's radius
    static constexpr double PLANET_ORBITS[] = {1400, 1650, 1900, 2150, 2400};
    static constexpr double PLANET_RADII[] = {120, 95, 135, 105, 125};
    static constexpr Color PLANET_COLS[] = {
        {0.75, 0.42, 0.25}, {0.45, 0.55, 0.7}, {0.62, 0.55, 0.38}, {0.5, 0.65, 0.45}, {0.7, 0.35, 0.4}};
    static constexpr Color C_SAFE{0.35, 0.75, 1.0}; // marks places that protect

    static std::unique_ptr<Fight> make(std::string_view id); // an unknown id gives the first one

    // Builds the raid's scenery under the arena's node, the same on every visit.
    static ArenaData build_arena(Raids& raids, const RaidDef& raid);
    static void tick_arena(Raids& raids, double delta);
    static SpaceObject& make_portal(Raids& raids, const Vec3& at);
};

} // namespace kt
