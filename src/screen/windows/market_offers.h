#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "screen/windows/goods_row.h"
#include "screen/windows/market_list.h"
#include "sim/refusal.h"

namespace kt {

class Hud;

// Something that a row of the market lets the player do, as a button or as an entry of its menu.
struct MarketOffer {
    std::string text;
    std::function<void()> run;
    Refusal why_not;
    double width = 0; // the least of its button
    bool buys = false; // which can be done at the kiosk alone
    std::string tip;
    bool costs = true; // as a button: see `Control::costs`
};
struct MarketOffers {
    std::vector<MarketOffer> buttons, menu;
};

// What a station lets the player do with it. The actions may run later, when the entry is gone.
MarketOffers market_offers(Hud& hud, const MarketEntry& entry);
// Buttons that buy lead to the kiosk instead, and so does one entry of the menu in place of all that do.
void send_to_kiosk(MarketOffers& offers, std::string_view kiosk, const std::function<void()>& lead);

// What the row says, without the shelf.
GoodsText market_text(const SpaceGame& game, const MarketEntry& entry, std::string_view region);

} // namespace kt
