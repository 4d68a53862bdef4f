/*
 * The landmark keeps its own copy of the spot, so the list that it came from may go.
 */
#include "game/sites/landmark.h"

#include "engine/base/text.h"

namespace kt {

Landmark::Landmark(const PoiSpot& spot)
    : SpaceObject(spot.name, ObjectKind::SITE, spot.kind->id == "ore_pocket" ? 30 : 60), spot(spot) {}

std::string Landmark::description() const {
    return main_ore.empty() ? std::string(spot.kind->desc) : strf("%s Mostly %s.", spot.kind->desc, main_ore);
}

} // namespace kt
