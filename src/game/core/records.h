#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "data/item_counts.h"
#include "data/rows.h"
#include "engine/base/json.h"
#include "engine/scene/ref.h"
#include "game/core/person.h"
#include "game/core/ship_record.h"

// The records of a player's state. Text keys stand only where files are read and written.
namespace kt {

struct ItemStack {
    std::string id;
    long long count;
    bool operator==(const ItemStack&) const = default;
};
using Stacks = std::vector<ItemStack>;

// A ship's weapon groups: slot to group and the module that was grouped there.
struct GroupedSlot {
    int group;
    std::string module;
};
using WeaponGroupMap = std::map<int, std::map<int, GroupedSlot>>; // by ship uid, then by slot

} // namespace kt
