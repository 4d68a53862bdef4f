#pragma once

#include <string>

#include "engine/scene/node.h"

namespace kt {

class Hud;
class MarketUI;
class Panel;

// Holds the regional market, which opens anywhere.
class Neocom : public Node {
public:
    explicit Neocom(Hud& hud) : _hud(hud) {}

    Panel* market_win = nullptr; // regional prices, without trade
    MarketUI* market_ui = nullptr;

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

    Hud& _hud;
    MarketState _market;
};

} // namespace kt
