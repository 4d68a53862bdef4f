#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "sim/space_object.h"

namespace kt {

// A sort of landmark.
struct PoiKind {
    std::string_view id, label;
    Color color;
    std::vector<std::string_view> names; // "%s" is the system's name
    std::string_view desc;
};

// A landmark of a system, the same in every game.
struct PoiSpot {
    std::string key; // "Halcyon|0"
    const PoiKind* kind;
    std::string name;
    Vec3 pos;
    uint32_t seed; // of its model and its rocks
};

// A landmark, as it stands in space.
class Landmark : public SpaceObject {
public:
    explicit Landmark(const PoiSpot& spot);

    const PoiSpot spot;
    std::string main_ore; // of an ore pocket

    std::string type_label() const override { return std::string(spot.kind->label); }
    std::string description() const override;
};

} // namespace kt
