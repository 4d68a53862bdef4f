#pragma once

#include <string>

#include "engine/scene/node.h"

namespace kt {

class Hud;
class IndustryUI;
class MarketUI;
class Panel;

// Holds the windows that open anywhere: regional market and industry.
class Neocom : public Node {
public:
    explicit Neocom(Hud& hud) : _hud(hud) {}

    Panel* market_win = nullptr; // regional prices, without trade
    MarketUI* market_ui = nullptr;
    IndustryUI* industry = nullptr;

    void open_industry();
    void open_market(); // at an NPC station its own market instead
    void tick(); // redraws what is open and has changed

protected:
    void ready() override;

private:
    struct MarketState {
        std::string system, hull;
        size_t hulls = 0;
        bool operator==(const MarketState&) const = default;
    };
    void _tick_market();

    Hud& _hud;
    MarketState _market;
};

} // namespace kt
