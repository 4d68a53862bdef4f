#pragma once

#include <memory>
#include <optional>

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "game/core/records.h"
#include "game/core/ship_record.h"

// The records of a player's state as they stand in save files. Reading accepts anything: it mends what it can and drops
// the rest.
namespace kt {

inline constexpr long long MOST_UNITS = 1'000'000'000; // of an item in one place; more is damage

Json to_save(const ItemCounts& items);
ItemCounts items_from_save(const Json& saved); // renamed ids are translated; only counts above 0
Fit fit_from_save(const Json& saved); // unknown modules leave their slots empty

Json to_save(const OwnedShip& ship);
std::unique_ptr<OwnedShip> ship_from_save(const Json& saved); // null when no player can fly such a hull

Json place_to_save(const Vec3& place);
std::optional<Vec3> place_from_save(const Json& saved); // none unless there are three numbers

Json to_save(const WeaponGroupMap& groups);
WeaponGroupMap groups_from_save(const Json& saved);

} // namespace kt
