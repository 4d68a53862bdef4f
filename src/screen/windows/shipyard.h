#pragma once

#include <string_view>

#include "screen/core/window.h"

namespace kt {

class Scroll;
class TabBar;
struct OwnedShip;

// The player's ships at this station and elsewhere, and the hulls that the region's shipyards sell.
class Shipyard : public Window {
public:
    explicit Shipyard(Hud& hud);
    void refresh() override;
    void close() override;

private:
    void _add_ships_here();
    void _add_ship(const OwnedShip& ship);
    void _add_bays(const OwnedShip& hauler);
    void _add_ships_elsewhere();
    void _add_sales();
    void _add_hull(std::string_view hull);
    void _buy_menu(std::string_view hull);
    // A row of the list that stands for one of the player's ships, with its menu.
    Row& _ship_row(const OwnedShip& ship, std::string_view text, const Color& color, double icon = 32);

    TabBar* _views; // the list, and the tree of all hulls
    Label* _legend; // of the tree
    Scroll* _scroll;
    Column* _list;
};

} // namespace kt
