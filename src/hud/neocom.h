#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/node.h"

namespace kt {

class Column;
class Hud;
class IndustryUI;
class MarketUI;
class Panel;
class Wallet;

// Holds the windows that open anywhere: ship tree, wallet, regional market, fitting and industry.
class Neocom : public Node {
public:
    explicit Neocom(Hud& hud) : _hud(hud) {}

    Panel* tree_win = nullptr;
    Wallet* wallet = nullptr;
    Panel* market_win = nullptr; // regional prices, without trade
    MarketUI* market_ui = nullptr;
    Panel* fitting_win = nullptr;
    IndustryUI* industry = nullptr;

    void open_tree();
    void open_wallet();
    void open_industry();
    void open_market(); // at an NPC station its own market instead
    void open_fitting(bool show = false); // without `show` it closes an open one
    void tick(); // redraws what is open and has changed
    void refresh_tree(); // at once, when it is open

protected:
    void ready() override;

private:
    // What the ship tree shows; the window is built anew when any of it changes.
    struct TreeState {
        long long credits = -1;
        size_t ships = 0, hulls = 0, licenses = 0;
        bool trades = false; // at an NPC station
        std::string system, line;
        std::map<std::string, double, std::less<>> experience;
        bool operator==(const TreeState&) const = default;
    };
    struct MarketState {
        std::string system, hull;
        size_t hulls = 0;
        bool operator==(const MarketState&) const = default;
    };
    TreeState _tree_state() const;
    void _tick_tree();
    void _tick_market();

    Hud& _hud;
    Column* _tree_box = nullptr;
    TreeState _tree;
    MarketState _market;
};

} // namespace kt
