#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Control;
class Hud;
class IndustryUI;
class MarketUI;
class Panel;

// Holds the windows that open anywhere: ship tree, wallet, regional market, fitting and industry.
class Neocom : public Node {
public:
    explicit Neocom(Hud& hud) : _hud(hud) {}

    Panel* tree_win = nullptr;
    Panel* wallet_win = nullptr;
    Panel* market_win = nullptr; // regional prices, without trade
    MarketUI* market_ui = nullptr;
    Panel* fitting_win = nullptr;
    IndustryUI* industry = nullptr;

    void open_tree() {}
    void open_wallet() {}
    void open_market() {} // at an NPC station its own market instead
    void open_fitting(bool /* show */ = false) {} // without `show` it closes an open one
    void mount_fitting() {} // puts the fitting screen into its window
    void open_industry() {}
    std::vector<Control*> windows() const { return {}; }
    void tick() {}

private:
    Hud& _hud;
};

} // namespace kt
