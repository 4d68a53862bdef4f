/*
 * Builds the space object that stands for one stored structure record, and words its label from
 * the seconds left until it comes online.
 */
#include "game/industry/structure.h"

#include "data/data.h"
#include "engine/base/text.h"
#include "game/industry/structures.h"

namespace kt {

Structure::Structure(const StructureRecord& record)
    : SpaceObject(record.name, ObjectKind::STATION), uid(record.uid), type(GameData::STRUCTURES[record.type]),
      online_at(record.online_at) {
    radius = type.radius;
    set_position(record.position);
}

// Turns negative once the moment has passed; fmt_time shows that as 0:00.
double Structure::anchoring_left() const { return online_at - Structures::now(); }

std::string Structure::type_label() const {
    return is_online() ? strf("Your %s", type.name)
                       : strf("%s (anchoring %s)", type.name, Structures::fmt_time(anchoring_left()));
}

} // namespace kt
