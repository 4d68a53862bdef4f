/*
 * Filters stacks and puts them in the order the player chose. Each stack that passes the filter
 * becomes a row with its sort keys worked out once, so that comparing rows needs no further look
 * at the game data; the sorted rows are then copied out as stacks.
 */
#include "screen/windows/item_order.h"

#include <algorithm>
#include <tuple>

#include "engine/base/text.h"
#include "game/trade.h"

namespace kt {

// Kinds in the order of this list, modules by their slot; everything else stands behind them.
static int type_rank(std::string_view id) {
    static constexpr std::string_view KIND_ORDER[] = {"ore",  "module", "ammo",     "drone",
                                                      "loot", "kit",    "material", "blueprint"};
    static constexpr int SLOTS = 4; // with NONE
    const std::string_view kind = GameData::item_kind(id);
    // An unknown kind gets the position behind the list, 8, and so the rank 32. Modules are at 1
    // and take 4 to 7 by slot, just below ammo at 8.
    const auto rank = static_cast<int>(std::ranges::find(KIND_ORDER, kind) - std::begin(KIND_ORDER));
    return rank * SLOTS + (kind == "module" ? static_cast<int>(GameData::module_slot(id)) : 0);
}

namespace {
struct Row {
    // Points into the items passed in, which must stay unchanged until the result is copied.
    const ItemCounts::Entry* stack;
    std::string name;
    int type;
    double figure; // the largest comes first
};
} // namespace

static double figure_of(const SpaceGame& game, std::string_view id, long long count, ItemSort by) {
    switch (by) {
    case ItemSort::QUANTITY: return static_cast<double>(count);
    case ItemSort::VALUE: return static_cast<double>(game.trade.market_value(id, count));
    case ItemSort::VOLUME: return GameData::item_volume(id) * static_cast<double>(count);
    case ItemSort::TYPE:
    case ItemSort::NAME: break;
    }
    return 0;
}

Stacks sorted_stacks(const SpaceGame& game, const ItemCounts& items, ItemSort by, std::string_view filter) {
    std::vector<Row> rows;
    rows.reserve(items.size());
    for (const auto& stack : items) {
        const auto& [id, count] = stack;
        std::string name = GameData::item_name(id);
        if (!filter.empty() && !contains_ignoring_case(name, filter) && !contains_ignoring_case(id, filter)) continue;
        rows.push_back({&stack, std::move(name), type_rank(id), figure_of(game, id, count, by)});
    }
    std::ranges::sort(rows, [by](const Row& a, const Row& b) {
        if (by == ItemSort::NAME)
            if (const int order = natural_compare(a.name, b.name)) return order < 0;
        // The figures are swapped between the sides, so 500 comes before 20, while type and name
        // ascend. By type or name all figures are 0 and the next keys decide.
        return std::tie(b.figure, a.type, a.name) < std::tie(a.figure, b.type, b.name);
    });
    Stacks sorted;
    sorted.reserve(rows.size());
    for (const Row& row : rows) sorted.push_back({row.stack->first, row.stack->second});
    return sorted;
}

} // namespace kt
