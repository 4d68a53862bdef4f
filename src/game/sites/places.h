#pragma once

#include <memory>
#include <string_view>

#include "data/item_counts.h"
#include "data/rows.h"
#include "engine/base/math.h"

namespace kt {

class Node3D;
class Ship;
class SpaceGame;
class SpaceObject;
class Wreck;

// How things come to be in space that nobody flew there: out of planets, in a flash, with something left behind.

// So far from a system's centre that nobody flies there but into a raid, whose arena doesn't last.
inline bool is_far(const Vec3& place) { return length(place) > 400000; }

// A point near the place, for ships that appear there.
Vec3 beside(const SpaceObject& place);

// A pirate that appears in a flash, at a distance between these two from what it guards from now on.
Ship& warp_in(SpaceGame& game, HullRef hull, SpaceObject& anchor, double nearest, double farthest);

// Something that ships can loot.
Wreck& leave_loot(SpaceGame& game, std::string_view name, const Vec3& place, double radius, ItemCounts loot,
                  std::unique_ptr<Node3D> model);

} // namespace kt
