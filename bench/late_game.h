#pragma once

#include "bench/headless_game.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade/order_market.h"

namespace kt {

// A game after some hundred hours: ships and goods all over the galaxy, 360 NPC pilots, and as many
// order books as a save may hold. It has more than a megabyte.
struct LateGame : HeadlessGame {
    LateGame() {
        for (const SystemDef& system : GameData::SYSTEMS)
            for (const std::string_view station : system.stations) {
                const StationKey loc = station_key(system.id, station);
                for (int i = 0; i < 20; ++i) game->stores.hangar_at(loc)[GameData::MODULES.rows()[i * 7].id] = i + 1;
                game->ships.add("mule", Fit(12, "miner_1"), loc);
            }
        for (int i = 0; i < Account::MOST_ENTRIES; ++i) game->account.receive(i, "Sold 1,000 x Ferrite");
        _open_books();
        for (const SystemDef& system : GameData::SYSTEMS) game->star_system.enter(system.id); // and its sites
        game->save();
        game->save_file.finish();
    }

private:
    // As many as a save may hold: those with an order of the player, and the ones looked up last.
    void _open_books() const {
        game->stores.hangar()["Ferrite"] = 1'000'000;
        int rest = OrderMarket::MAX_PLAYER_ORDERS + OrderMarket::MAX_BOOKS;
        for (const SystemDef& system : GameData::SYSTEMS)
            for (const std::string_view station : system.stations) {
                if (rest-- <= 0) return;
                OrderBook& book = *game->order_market->book(station, system.id);
                if (rest >= OrderMarket::MAX_BOOKS)
                    book.orders.push_back(
                        {.uid = 1'000'000 + rest, .good = book.items[0], .price = 100, .qty = 1, .qty0 = 1});
            }
    }
};

} // namespace kt
