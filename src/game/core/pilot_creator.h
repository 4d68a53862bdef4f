#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "data/rows.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "game/core/person.h"

namespace kt {

// Where a pilot comes from, and the start that this gives.
struct Origin {
    std::string_view id, name;
    std::string_view region, system, station;
    long long credits = 0;
    ItemCounts items; // beyond `BASE_HANGAR`
    std::string_view desc;
};

// What a portrait is put together from: one option of each feature.
struct PilotFeature {
    std::string_view key, label;
    std::vector<std::string_view> options;
};

// Makes and reads the records of pilots.
class PilotCreator {
public:
    static constexpr std::string_view DEFAULT_NAME = "Capsuleer";
    static constexpr int NAME_LEAST = 2, NAME_MOST = 24;
    static const std::vector<PilotFeature> FEATURES; // in the order of a `PilotLook`
    static constexpr double ORIGIN_STANDING = 0.5; // in the region of the origin
    static const ItemCounts BASE_HANGAR; // what every new pilot finds in the hangar
    static const std::vector<Origin> ORIGINS;
    static const Fit STARTER_FIT; // of the free "wren" in which everyone begins

    static const Origin* origin(std::string_view id); // null when there is none
    static Person default_pilot(); // always the same
    static PilotLook random_look(Random& random);
    static std::string random_name();
    // The name without characters that would be markup, and no longer than `NAME_MOST`.
    static std::string clean_name(std::string_view typed);

    static Json to_save(const Person& pilot);
    static Person from_save(const Json& saved); // accepts anything
    static Json look_to_save(const PilotLook& look);
    static PilotLook look_from_save(const Json& saved, PilotLook look = {}); // a missing feature keeps its option
};

} // namespace kt
