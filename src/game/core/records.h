#pragma once

#include <map>
#include <string>
#include <vector>

// Records of a player's state that several classes share.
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
