/*
 * Builds the ship and module tables from rows that are spread over several lists. Each builder
 * merges its lists into one vector in a set order, and a Table gets the builder as a function to
 * call. The find_row overloads then look an id up in the table that fits the row type.
 */
#include "data/data.h"
#include "data/row_tables.h"

namespace kt {

// The rows of all files, in the given order; rows that it doesn't name follow it.
template <class Row> static std::vector<Row> in_order(std::span<const std::string_view> order,
                                                      std::initializer_list<std::span<const Row>> files) {
    std::unordered_map<std::string_view, const Row*> rows;
    for (const auto file : files)
        for (const Row& row : file) rows.emplace(row.id, &row);
    std::vector<Row> sorted;
    sorted.reserve(rows.size());
    for (const std::string_view id : order) {
        const auto found = rows.find(id);
        if (found == rows.end()) continue;
        sorted.push_back(*found->second);
        // What stays in the map after this loop is what the order didn't name.
        rows.erase(found);
    }
    for (const auto file : files)
        for (const Row& row : file)
            if (rows.contains(row.id)) sorted.push_back(row);
    return sorted;
}

static std::vector<HullDef> build_ships() {
    auto ships = in_order<HullDef>(HULL_ORDER, {frigate_rows(), destroyer_rows(), cruiser_rows(), battlecruiser_rows(),
                                                battleship_rows(), capital_rows(), industrial_rows()});
    // Added after the sorting, so these stand behind the others whatever HULL_ORDER says, but
    // before the loop that fills in categories.
    ships.insert(ships.end(), npc_hull_rows().begin(), npc_hull_rows().end());
    for (HullDef& ship : ships)
        if (ship.category == HullCategory::OTHER) ship.category = GameData::category_of_class(ship.cls);
    return ships;
}

static std::vector<ModuleDef> build_modules() {
    return in_order<ModuleDef>(MODULE_ORDER, {weapon_rows(), defense_rows(), remote_rows(), support_rows()});
}

// No builder runs at this point: it isn't constexpr, so constinit stores just its address.
constinit const Table<HullDef> GameData::SHIPS{build_ships};
constinit const Table<ModuleDef> GameData::MODULES{build_modules};

// The unnamed pointer is never read; its type picks the overload.
const HullDef* find_row(std::string_view id, const HullDef*) { return GameData::SHIPS.find(id); }
const ModuleDef* find_row(std::string_view id, const ModuleDef*) { return GameData::MODULES.find(id); }
const AmmoDef* find_row(std::string_view id, const AmmoDef*) { return GameData::AMMO.find(id); }

} // namespace kt
