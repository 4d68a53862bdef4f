#pragma once

#include "sim/space_object.h"

namespace kt {

// What stands in an arena and is no ship.
class Scenery : public SpaceObject {
public:
    using SpaceObject::SpaceObject;

    std::string label, text; // what windows call it instead of its kind, and what they tell of it

    std::string type_label() const override { return label.empty() ? SpaceObject::type_label() : label; }
    std::string description() const override { return text; }
};

} // namespace kt
