#include "game/structures/structure.h"

#include "data/data.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/core/figures.h"
#include "game/structures.h"

namespace kt {

Structure::Structure(const StructureRecord& record)
    : SpaceObject(record.name, ObjectKind::STATION), uid(record.uid), type(GameData::STRUCTURES[record.type]),
      online_at(record.online_at) {
    radius = type.radius;
    set_position(record.position);
}

// What has longer to go than its kind ever takes was online before the clock was set back.
double Structure::anchoring_left() const {
    const double left = online_at - Clock::unix_time();
    return left > type.anchor_time + 1 ? 0 : left;
}

std::string Structure::type_label() const {
    return is_online() ? strf("Your %s", type.name) : strf("%s (anchoring %s)", type.name, duration(anchoring_left()));
}

} // namespace kt
