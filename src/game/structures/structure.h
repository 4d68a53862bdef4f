#pragma once

#include "data/rows.h"
#include "game/structures.h"
#include "sim/space_object.h"

namespace kt {

// One of the player's own stations, as it stands in space.
class Structure : public SpaceObject {
public:
    explicit Structure(const StructureRecord& record);

    const int uid; // of its record
    const StructureDef& type;
    double online_at; // Unix seconds, as in its record
    double reload = 0; // seconds until its battery may fire again

    double anchoring_left() const; // seconds; 0 or less once it is online
    bool is_online() const { return anchoring_left() <= 0; }
    std::string type_label() const override;
};

} // namespace kt
