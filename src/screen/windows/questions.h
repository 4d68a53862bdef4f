#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/ref.h"
#include "game/core/records.h"

namespace kt {

class Control;
class Dialog;
class Hud;
class SpaceObject;
enum class Store : uint8_t;

// Asks with two buttons, `yes` and "Cancel". `then` runs after a yes.
Dialog& ask(Control& parent, std::string_view title, std::string_view question, std::string_view yes,
            std::function<void()> then);

// Asks whether to sell what anybody here buys of the stacks, and sells all of it at once. `done` runs after a sale.
void ask_to_sell(Hud& hud, Store from, Stacks stacks, std::function<void()> done);

void ask_to_sell_ship(Hud& hud, int uid);

// Unanchors at once what leaves nothing out of reach.
void ask_to_unanchor(Hud& hud, Ref<SpaceObject> structure);

// Spends at once what is small beside the player's credits, and asks before anything that takes more than half of them.
// `what` reads like "Buy 500 x Ferrite".
void ask_to_spend(Hud& hud, long long sum, std::string_view what, std::function<void()> spend);

} // namespace kt
