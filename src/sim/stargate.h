#pragma once

#include "engine/base/text.h"
#include "sim/space_object.h"

namespace kt {

// The way to a neighbouring star system.
class Stargate : public SpaceObject {
public:
    explicit Stargate(std::string_view destination)
        : SpaceObject(strf("Stargate (%s)", destination), ObjectKind::GATE, 75), destination(destination) {}

    const std::string destination;
};

} // namespace kt
