#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/vocab.h"
#include "engine/base/json.h"

namespace kt {

class SpaceObject;

// What the overview tells apart, in the order of the filters.
// clang-format off
enum class OverviewKind : uint8_t {
    ENEMY_SHIP, ENEMY_DRONE, NEUTRAL_SHIP, NEUTRAL_DRONE, FRIENDLY_SHIP, FRIENDLY_DRONE, WRECK, ASTEROID, BELT, SITE,
    LANDMARK, STATION, GATE, PLANET, STAR, OTHER, NONE
};
template <> struct Words<OverviewKind> {
    static constexpr std::string_view LIST[] = {
        "enemy_ship", "enemy_drone", "neutral_ship", "neutral_drone", "friendly_ship", "friendly_drone", "wreck",
        "asteroid", "belt", "site", "landmark", "station", "gate", "planet", "star", "other"
    };
};
// clang-format on

enum class OverviewSort : uint8_t { DISTANCE, NAME, TYPE, NONE };
template <> struct Words<OverviewSort> { static constexpr std::string_view LIST[] = {"dist", "name", "type"}; };

// `enemy`: the object is a ship that counts as one.
OverviewKind overview_kind(const SpaceObject& object, bool enemy);

struct OverviewEntry {
    double distance; // units between the surfaces
    SpaceObject* object;
};

// A tab of the overview: which objects it lists, how far away, and in what order.
struct OverviewTab {
    static constexpr int MAX_NAME = 16; // characters
    static constexpr int MAX_TABS = 12;

    std::string name;
    std::vector<OverviewKind> cats; // in the order in which the player added them
    double range_km = 0; // 0 lists them at any distance
    OverviewSort order = OverviewSort::DISTANCE;

    bool ok(OverviewKind kind) const;
    bool in_range(double distance) const;
    void sort(std::vector<OverviewEntry>& entries) const; // equal names and types by distance

    static std::vector<OverviewKind> all_kinds();
    static std::vector<OverviewTab> defaults();
    static std::string cleaned(std::string_view name); // one that can be shown

    static Json to_save(const std::vector<OverviewTab>& tabs);
    static std::vector<OverviewTab> from_save(const Json& saved); // the defaults when there is none that can be used
};

} // namespace kt
