
#include "game/account.h"
#include "game/fitting/workbench.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"
#include "tests/game/game_test.h"

namespace kt {

// What a grey button says is what the command would say, and neither changes anything.
TEST_F(GameTest, ButtonsAndCommandsRefuseAlike) {
    SpaceGame& g = game();
    g.account.credits = 100;
    g.player->hull -= 100;
    g.stores.hangar()["siege_1"] = 1;
    g.flown().cargo_items["outpost_kit"] = 1;
    const int afar = g.ships.add("finch", {}, "Calder|Calder Refinery").uid;
    const int carried = g.ships.add("finch").uid;
    g.ships.find(carried)->bay = afar;
    const struct {
        Refusal why;
        std::function<void()> command;
        const char* text;
    } docked[] = {
        {g.trade.buy_refusal("miner_1"), [&] { g.trade.buy_module("miner_1"); }, "Not enough credits"},
        {g.trade.buy_refusal("slug_iron", 1000), [&] { g.trade.buy_ammo("slug_iron"); }, "Not enough credits"},
        {g.trade.buy_refusal("mule"), [&] { g.trade.buy_ship("mule"); }, "Locked: the Sandstone"},
        {g.licenses.buy_refusal("prospector:2"), [&] { g.licenses.buy("prospector:2"); }, "Not enough credits for the"},
        {g.trade.buy_refusal("bp_miner_1"), [&] { g.industry.buy_blueprint("bp_miner_1"); }, "Not enough"},
        {g.industry.refine_refusal("Ferrite"), [&] { g.industry.refine("Ferrite"); }, "Refining works in batches"},
        {g.trade.sell_ore_refusal(), [&] { g.trade.sell_all_ore(); }, "No ore to sell"},
        {Workbench(g).put_in_refusal("siege_1"), [&] { Workbench(g).put_in(Store::HANGAR, "siege_1"); },
         "Siege Module I: dreadnoughts only"},
        {Workbench(g).put_in_refusal("miner_1"), [&] { Workbench(g).put_in(Store::HANGAR, "miner_1"); },
         "No free high slot"},
        {g.trade.repair_refusal(), [&] { g.trade.repair(); }, "Not enough credits"},
        {g.ships.board_refusal(afar), [&] { g.ships.board(afar); }, "Pebble #2 isn't in this station's ship hangar"},
        {g.ships.sell_refusal(afar), [&] { g.ships.sell(afar); }, "Pebble #2 isn't in this station's ship hangar"},
        {g.ships.unload_bay_refusal(carried), [&] { g.ships.unload_bay(carried); },
         "Dock the hauler carrying Pebble #3"},
        {g.stores.move_refusal(Store::HOLD, Store::HANGAR, "outpost_kit"),
         [&] { g.stores.move(Store::HOLD, Store::HANGAR, "outpost_kit", 1); }, "Anchoring kits stay"},
    };
    const auto agree = [&](const auto& cases) {
        for (const auto& c : cases) {
            forget_messages();
            c.command();
            EXPECT_THAT(c.why.text, StartsWith(c.text));
            EXPECT_EQ(last_message(), c.why.text);
        }
    };
    agree(docked);
    EXPECT_FALSE(g.travel.undock_refusal());
    EXPECT_EQ(g.ship_orders.steer_refusal().text, "Undock first");
    EXPECT_EQ(g.account.credits, 100);

    undock();
    SpaceObject &station = nearest("station"), &star = nearest("star");
    const struct {
        Refusal why;
        std::function<void()> command;
        const char* text;
    } in_space[] = {
        {g.trade.buy_refusal("miner_1"), [&] { g.trade.buy_module("miner_1"); }, "Dock at an NPC station"},
        {g.trade.sell_refusal("siege_1"), [&] { g.trade.sell_item("siege_1"); },
         "You can only sell items while docked"},
        {Workbench(g).change_refusal(), [&] { Workbench(g).take_out(0); }, "Dock to refit your ship"},
        {g.trade.repair_refusal(), [&] { g.trade.repair(); }, "Dock to repair your ship"},
        {g.ship_orders.warp_refusal(station), [&] { g.ship_orders.warp(&station); }, "Too close to warp"},
        {g.ship_orders.use_refusal(star), [&] { g.ship_orders.use(&star); }, "Nothing to do with that object"},
    };
    agree(in_space);
    EXPECT_FALSE(g.ship_orders.steer_refusal());
    EXPECT_FALSE(g.stores.jettison_refusal());
}

TEST_F(GameTest, AStackIsSoldByTheNameThatItHoldsItself) {
    SpaceGame& g = game();
    g.stores.hangar() = {{"shield_hardener_multi_1", 1}};
    Workbench(g).put_in(Store::HANGAR, g.stores.hangar().begin()->first);
    EXPECT_EQ(g.flown().fitting[2], "shield_hardener_multi_1");
    Workbench(g).take_out(2);
    g.trade.sell_item(g.stores.hangar().begin()->first);
    EXPECT_THAT(last_message(), StartsWith("Sold 1 x Multispectrum"));
}

} // namespace kt
