#pragma once

#include "sim/space_object.h"

namespace kt {

struct Mission;

// Marks the fight of a combat mission in space.
class MissionBeacon : public SpaceObject {
public:
    explicit MissionBeacon(const Mission& mission);

    const int mission_uid;
};

} // namespace kt
