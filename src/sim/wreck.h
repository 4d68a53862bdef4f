#pragma once

#include "data/item_counts.h"
#include "sim/space_object.h"

namespace kt {

// A wreck or a container: something that ships can loot.
class Wreck : public SpaceObject {
public:
    Wreck(std::string_view name, double radius, ItemCounts loot)
        : SpaceObject(name, ObjectKind::WRECK, radius), loot(std::move(loot)) {}

    ItemCounts loot;
};

} // namespace kt
