#pragma once

#include "engine/base/math.h"

namespace kt {

class Node;
class Random;
struct RaidDef;

// What its masters left standing in the dark, as an avenue to the middle of an arena and an apse behind it: the ribs of
// something that a hive has eaten, the strongrooms of a cartel, the arches of a cathedral.
void add_ruins(Node& arena, const Vec3& center, const RaidDef& raid, Random& random);
double ruins_radius(const RaidDef& raid); // from the middle to the apse

} // namespace kt
