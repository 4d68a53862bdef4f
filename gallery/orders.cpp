/*
 * Pictures the order window with an ore, with the market's first item and with the player's own
 * orders.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/windows/orders_window.h"

namespace kt {

static void draw_orders(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        // Money and goods are put there before the orders: 100,000 of 125,000 Ferrite and 35 of 40
        // alloys are offered, and the purchase comes to 3 times 1,234,500, or 3,703,500.
        game.account.credits = 40'000'000;
        game.stores.hangar()["Ferrite"] = 125'000;
        game.stores.hangar()["salvaged_alloy"] = 40;
        OrderMarket& orders = *game.order_market;
        auto& window = in.hud().window<OrdersWindow>();
        window.show_item("Ferrite");
        in.save(strf("orders_ore_%s", name));
        // Needs a market here with at least one item.
        window.show_item(orders.here()->items.front()->id);
        in.save(strf("orders_module_%s", name));
        orders.place("Ferrite", Side::SELL, 512, 100'000);
        orders.place("salvaged_alloy", Side::SELL, 90'000, 35);
        orders.place(orders.here()->items.front()->id, Side::BUY, 1'234'500, 3);
        window.show_item("");
        in.save(strf("orders_own_%s", name));
    }
}

static const GalleryTopic ORDERS{"orders", "the order market with an item and with the player's orders", draw_orders};

} // namespace kt
