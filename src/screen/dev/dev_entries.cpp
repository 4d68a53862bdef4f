/*
 * Fills menus with cheats for NPC pilots, missions, mission offers, market orders and trade goods.
 * An entry runs some time after its menu was built, so it keeps an id or a copy and looks its
 * subject up again, and does nothing to one that is gone. Two helpers add what several menus
 * share: rerolls and standing for missions and offers, and whole order books for orders and goods.
 * Changes to offers and standing end with a call that announces them, changes to orders with one
 * that shows and saves them.
 */
#include "screen/dev/dev_entries.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/json_record.h"
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "game/game.h"
#include "game/missions/missions.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/trade/order_market.h"
#include "game/travel.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "sim/ship.h"

namespace kt {

// ---- NPC pilots

void add_pilot_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, int id) {
    // This pointer serves only while the menu is built. The entries below keep the id, since the
    // pilot may no longer be there when one is picked.
    const CapsuleerPilot* pilot = game.capsuleers->find_pilot(id);
    if (!pilot) return;
    const std::string system(pilot->system->id);
    dev.add_entry(
        menu, strf("Teleport to %s's system (%s)", pilot->name, system),
        [&dev, system] { dev.console->run("goto " + system); }, system != game.pilot.system);
    dev.add_entry(menu, "Give pilot 10M CR", [&dev, &game, id] {
        CapsuleerPilot* rich = game.capsuleers->find_pilot(id);
        if (!rich) return;
        rich->wallet += 10'000'000;
        dev.console->print_ok(strf("%s's wallet: %s", rich->name, thousands(rich->wallet)));
    });
    dev.add_entry(menu, "Print pilot record to console", [&dev, &game, id] { print_pilot(dev, game, id); });
}

void print_pilot(DevMenu& dev, const SpaceGame& game, int id) {
    // The whole list of pilots is written as for a save and then searched, so the record shows
    // what a save would hold. An unknown id prints nothing. The text is escaped because the
    // brackets of JSON lists would be read as markup.
    const Json saved = game.capsuleers->to_save();
    for (const Json& record : json_list(saved, "pilots"))
        if (json_int(record, "id") == id) dev.console->print_ok(RichText::escape(json_to_text(record)));
}

// ---- missions

// What is the same for offers and for missions under way.
static void add_agent_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, std::string_view system) {
    Missions& missions = *game.missions;
    // A copy that the entries can keep, since the mission or offer that named the system may be
    // gone before they run.
    const std::string region(GameData::system_region(system));
    dev.add_entry(menu, "Reroll station offers", [&dev, &missions] {
        ++missions.offer_salt;
        missions.changed();
        dev.console->print_ok("Mission offers rerolled");
    });
    for (const double more : {1.0, 3.0})
        dev.add_entry(menu, strf("Standing +%.0f (%s)", more, GameData::region_name(region)),
                      [&dev, &missions, region, more] {
                          missions.add_standing(region, more);
                          missions.changed();
                          dev.console->print_ok(strf("Standing %.2f", missions.get_standing(region)));
                      });
    dev.add_entry(
        menu, "Reset standing",
        [&missions, region] {
            // The region's record is removed rather than set to zero, and the entry is enabled
            // only where there is one.
            missions.standing.erase(region);
            missions.changed();
        },
        missions.standing.contains(region));
}

void teleport_to_fight(DevConsole& console, SpaceGame& game, int uid) {
    const Missions& missions = *game.missions;
    const Mission* mission = missions.mission(uid);
    if (!mission || mission->type != MissionType::COMBAT) return;
    // The order matters: the ship leaves its station, then changes system if it has to, and only
    // then is the beacon looked up, as it is wanted in the system where the ship has arrived. The
    // jump may also have failed, so beacon and ship are both tested before anything moves.
    game.travel.undock();
    if (game.pilot.system != mission->target_sys) console.run("goto " + mission->target_sys);
    const SpaceObject* beacon = missions.beacon_of(uid);
    if (!beacon || !ok(game.player)) return;
    game.travel.calm_ship();
    // Half the range puts the ship beside the beacon, not on top of it, and still well within the
    // distance for engaging.
    game.player->set_position(beacon->position() + Vec3(Missions::ENGAGE_RANGE / 2, 0, 0));
}

void add_mission_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, int uid) {
    Missions& missions = *game.missions;
    const Mission* mission = missions.mission(uid);
    if (!mission) return;
    // Enabled only while something still stands against turning the mission in; once nothing does,
    // there is no objective left to complete.
    dev.add_entry(
        menu, "Complete objective", [&missions, uid] { missions.dev_finish(uid); },
        static_cast<bool>(missions.turn_in_refusal(*mission)));
    dev.add_entry(menu, "Complete and collect reward now", [&missions, uid] { missions.dev_turn_in(uid); });
    if (mission->type == MissionType::COMBAT)
        dev.add_entry(menu, "Teleport to the mission beacon",
                      [&dev, &game, uid] { teleport_to_fight(*dev.console, game, uid); });
    add_agent_cheats(menu, dev, game, mission->system);
}

void add_offer_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, const Mission& offer) {
    Missions& missions = *game.missions;
    // The offer is captured as a copy, because a reroll may replace the list it came from. The
    // entry relies on `accept` putting the new mission last among the active ones; if it refuses,
    // nothing is turned in.
    dev.add_entry(
        menu, "Accept and complete now",
        [&missions, offer] {
            if (missions.accept(offer)) missions.dev_turn_in(missions.active.back().uid);
        },
        std::ssize(missions.active) < Missions::MAX_ACTIVE);
    add_agent_cheats(menu, dev, game, offer.system);
}

// ---- the order market

static void add_book_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, const std::string& station) {
    OrderMarket& orders = *game.order_market;
    menu.add_separator();
    dev.add_entry(menu, "Simulate 1 hour of trading", [&dev, &orders] {
        // One time for all books, so that they end at the same moment. Setting a book back by 3600
        // seconds adds an hour to what it had yet to catch up on: one last brought up to date five
        // minutes ago now has 65 minutes to go.
        const double now = Clock::unix_time();
        for (auto& [name, book] : orders.books) {
            book->t -= 3600;
            orders.simulate(name, *book, now);
        }
        orders.show_and_save();
        dev.console->print_ok("Simulated an hour of trading");
    });
    dev.add_entry(
        menu, "Reseed this station's book",
        [&dev, &orders, &game, station] {
            // The player may have left since the menu was opened, and `here` would then mean
            // another book or none.
            if (!orders.here() || game.pilot.station != station) return;
            // The player's orders must be copied out before the book is erased, which destroys
            // them with it. The next call of `here` makes a fresh book, and they are added to that
            // one.
            std::vector<MarketOrder> own = orders.here()->orders;
            std::erase_if(own, [](const MarketOrder& order) { return !order.own(); });
            orders.books.erase(station);
            OrderBook& made = *orders.here();
            made.orders.insert(made.orders.end(), own.begin(), own.end());
            orders.show_and_save();
            dev.console->print_ok("Order book reseeded");
        },
        orders.here() && game.pilot.station == station);
}

void add_order_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, long long uid) {
    OrderMarket& orders = *game.order_market;
    const OrderMarket::Place at = orders.find(uid);
    if (!at) return;
    // Wraps a change to one order: it is found anew by its uid when the entry is picked, as
    // trading may have moved or removed it. The market is shown and saved even if it was gone.
    const auto change = [&](std::string_view text, auto act) {
        dev.add_entry(menu, text, [&orders, uid, act] {
            if (const OrderMarket::Place found = orders.find(uid)) act(orders, found);
            orders.show_and_save();
        });
    };
    if (at.order->own()) {
        change("Fill my order now", [](OrderMarket& all, const OrderMarket::Place& found) {
            // The units are read before the quantity is set to zero, so an order with 500 left
            // makes a fill of 500 units with nothing remaining. The book gives up those units
            // first, then the player's side is settled.
            OrderBook::Fill fill{*found.order, found.order->qty};
            fill.order.qty = 0;
            found.book->take(fill.order.uid, fill.units);
            all.fill_player(*found.station, *found.book, fill);
        });
    } else {
        change("Expire this NPC order", [](OrderMarket&, const OrderMarket::Place& found) {
            found.book->take(found.order->uid, found.order->qty);
        });
        change("Quantity x10", [](OrderMarket&, const OrderMarket::Place& found) {
            // The original quantity is raised along with the current one if need be, so that it is
            // never the smaller of the two: 40 left of 100 becomes 400 of 400, but 5 left of 100
            // becomes 50 of 100.
            found.order->qty = std::min(found.order->qty * 10, OrderBook::MOST_UNITS);
            found.order->qty0 = std::max(found.order->qty0, found.order->qty);
        });
    }
    add_book_cheats(menu, dev, game, *at.station);
}

void add_goods_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, const std::string& item) {
    OrderMarket& orders = *game.order_market;
    // Points into the fixed table of goods, so the entries may keep it. Orders point into the same
    // table, which is why comparing addresses is enough to find those for this item.
    const TradeGood* good = OrderBook::GOODS.find(item);
    if (!good || !orders.here()) return;
    const auto change = [&](std::string_view text, auto act) {
        dev.add_entry(menu, text, [&orders, act] {
            // Asked again at the click: without a book here by then, nothing is changed.
            if (OrderBook* book = orders.here()) act(*book);
            orders.show_and_save();
        });
    };
    change("Add NPC sell order", [&orders, good](OrderBook& book) { orders.npc_order(book, *good, Side::SELL); });
    change("Add NPC buy order", [&orders, good](OrderBook& book) { orders.npc_order(book, *good, Side::BUY); });
    change("Remove all NPC orders for this item", [good](OrderBook& book) {
        std::erase_if(book.orders, [&](const MarketOrder& order) { return order.good == good && !order.own(); });
    });
    add_book_cheats(menu, dev, game, game.pilot.station);
}

} // namespace kt
