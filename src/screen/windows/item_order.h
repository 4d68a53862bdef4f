#pragma once

#include <string_view>

#include "game/game.h"
#include "game/trade.h"

namespace kt {

enum class ItemSort { TYPE, NAME, QUANTITY, VALUE, VOLUME };

// The stacks whose name or id contains `filter`, in whatever case, as the player wants to see them.
Stacks sorted_stacks(const SpaceGame& game, const ItemCounts& items, ItemSort by = ItemSort::TYPE,
                     std::string_view filter = "");

template <class Items> long long value_of(const SpaceGame& game, const Items& items) { // credits at stations here
    long long value = 0;
    for (const auto& [id, count] : items) value += game.trade.market_value(id, count);
    return value;
}

} // namespace kt
