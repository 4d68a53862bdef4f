/*
 * Merges the base and outer rows into the two tables that the game reads, and answers from them
 * who owns a system and which regions sell a ship or module. Rows are laid over each other by id,
 * then stock is copied to the outer regions and missing links back are added. The sales questions
 * all go through one index of bit masks, built from the finished region table at the first
 * question, in which bit n stands for the region in row n.
 */
#include <algorithm>
#include <array>
#include <cstdint>
#include <unordered_map>

#include "data/data.h"
#include "galaxy/galaxy_rows.h"

namespace kt {

// Puts a row at the end, or in the place of the one with its id.
template <class Row> static void put(std::vector<Row>& rows, Row row) {
    // A replaced row keeps its old place, so the numbers of the rows around it do not shift.
    const auto same = std::find_if(rows.begin(), rows.end(), [&](const Row& old) { return old.id == row.id; });
    if (same == rows.end())
        rows.push_back(std::move(row));
    else
        *same = std::move(row);
}

static std::vector<RegionDef> merged_regions() {
    const std::vector<RegionDef>& base = base_regions();
    std::vector<RegionDef> merged = base;
    for (RegionDef region : GalaxyExt::regions()) {
        // The three lists are filled alike through member pointers. Sources "a" with {x, y} and
        // "b" with {y, z} give {x, y, z}.
        for (const auto list : {&RegionDef::ships, &RegionDef::modules, &RegionDef::drops}) {
            std::vector<std::string_view> stock;
            for (const std::string_view from : region.stock_from) {
                const auto source = std::ranges::find(base, from, &RegionDef::id);
                if (source == base.end()) continue;
                for (const std::string_view id : (*source).*list)
                    if (!std::ranges::count(stock, id)) stock.push_back(id);
            }
            // Whatever the row itself had in this list is lost, even when no source was found.
            region.*list = std::move(stock);
        }
        put(merged, std::move(region));
    }
    return merged;
}

static std::vector<SystemDef> merged_systems() {
    std::vector<SystemDef> merged(base_systems().begin(), base_systems().end());
    for (const SystemDef& system : GalaxyExt::systems()) put(merged, system);
    // This needs a second pass: only when all rows are in can a link to a later outer system be
    // found. Each link gets its way back unless the other side already has it, and a link to an
    // unknown system is passed over.
    for (const SystemDef& system : GalaxyExt::systems())
        for (const std::string_view link : system.links) {
            const auto other = std::ranges::find(merged, link, &SystemDef::id);
            if (other != merged.end() && !other->links.has(system.id)) other->links.push_back(system.id);
        }
    return merged;
}

// `constinit` demands a table that is ready before any code runs, so it can only hold the function
// here; the merge runs later.
constinit const Table<RegionDef> GameData::REGIONS{merged_regions};
constinit const Table<SystemDef> GameData::SYSTEMS{merged_systems};

std::string_view GameData::system_region(std::string_view system) { return SYSTEMS[system].region; }

std::string_view GameData::region_name(std::string_view region) {
    const RegionDef* row = REGIONS.find(region);
    return row ? row->name : "Unknown space";
}

std::string_view GameData::system_faction(std::string_view system) {
    const SystemDef& row = SYSTEMS[system];
    return row.faction.empty() ? REGIONS[row.region].faction : row.faction;
}

// ---- what the stations of a region sell

// For each id on sale, the regions that list it: one bit each, in table order.
static uint64_t sellers(GameData::Stock list, std::string_view id) {
    using Sellers = std::unordered_map<std::string_view, uint64_t>;
    // The array is indexed by the value of `Stock`, so ships must stay 0 and modules 1.
    static const auto BY_ID = [] {
        std::array<Sellers, 2> all;
        uint64_t bit = 1;
        for (const RegionDef& region : GameData::REGIONS) {
            for (const std::string_view ship : region.ships) all[0][ship] |= bit;
            for (const std::string_view module : region.modules) all[1][module] |= bit;
            // The mask has 64 bits, which is the most regions that this can tell apart.
            bit <<= 1;
        }
        return all;
    }();
    const Sellers& by_id = BY_ID[static_cast<size_t>(list)];
    const auto found = by_id.find(id);
    return found == by_id.end() ? 0 : found->second;
}

// What no region lists is sold in all.
static bool sells(std::string_view region, GameData::Stock list, std::string_view id) {
    const uint64_t regions = sellers(list, id);
    if (!regions) return true;
    const int number = GameData::REGIONS.index_of(region);
    // An id listed by rows 0 and 2 has the mask 101 in binary: row 2 gives 1, row 1 gives 0. An
    // unknown region sells only what no region lists.
    return number >= 0 && regions >> number & 1;
}

bool GameData::region_sells_ship(std::string_view region, std::string_view hull) {
    return sells(region, Stock::SHIPS, hull);
}

bool GameData::region_sells_module(std::string_view region, std::string_view id) {
    return sells(region, Stock::MODULES, id);
}

// Walks the table and the mask in step. An id that no region lists gives an empty result here,
// though `sells` says yes to it everywhere.
std::vector<std::string_view> GameData::regions_selling(Stock list, std::string_view id) {
    std::vector<std::string_view> names;
    uint64_t regions = sellers(list, id);
    for (const RegionDef& region : REGIONS) {
        if (regions & 1) names.push_back(region.name);
        regions >>= 1;
    }
    return names;
}

} // namespace kt
