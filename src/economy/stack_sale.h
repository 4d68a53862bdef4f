#pragma once

#include <functional>
#include <string_view>

#include "windows/item_order.h"

namespace kt {

class Hud;
class SpaceGame;

// What so many units of the player's bring here. A structure of their own buys nothing but ore, if that.
long long sale_value(const SpaceGame& game, std::string_view container, std::string_view id, long long count);

// Asks whether to sell what anybody here buys of the stacks, and sells all of it at once. `done` runs after a sale.
void ask_to_sell(Hud& hud, std::string_view container, Stacks stacks, std::function<void()> done);

} // namespace kt
