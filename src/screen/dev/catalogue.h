#pragma once

#include <string>
#include <string_view>
#include <vector>

// The catalogue as developers look through it: by kind, by name, and by what a menu's title says.
namespace kt {

struct ItemCategory {
    std::string_view key, label;
};
inline constexpr ItemCategory ITEM_CATS[] = {
    {"module", "Modules"},
    {"ammo", "Ammunition"},
    {"drone", "Drones"},
    {"loot", "Salvage & loot"},
    {"ore", "Ore"},
    {"kit", "Structure kits"},
    {"material", "Materials"},
    {"blueprint", "Blueprints (unlock)"},
    {"ship", "Ships (hangar)"},
};
std::vector<std::string_view> ids_in(std::string_view category); // components count as loot and as materials

template <class Rows> std::vector<std::string_view> ids_of(const Rows& rows) {
    std::vector<std::string_view> ids;
    for (const auto& row : rows) ids.push_back(row.id);
    return ids;
}

struct NamedId {
    std::string name;
    std::string_view id;
};
std::vector<NamedId> by_name(const std::vector<std::string_view>& ids); // sorted

// What "Mining Beam I  x3" speaks of; "" when it is no item and no hull.
std::string_view id_for_title(std::string_view title);

// Every word that commands know besides their own names.
std::vector<std::string_view> catalogue_words();

} // namespace kt
