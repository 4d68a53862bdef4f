/*
 * Plays three long careers from start to finish: a miner who trades, fights and dies, a courier
 * who turns to manufacturing, and a fleet that wins a raid. Each goes through many systems of the
 * game in turn, and a later stage needs what an earlier one earned, so steps can't be reordered
 * freely. Waiting is done with run_until under a limit, and ASSERT ends the test at the first
 * stage that fails. The fixture's helpers combine an order with the wait for its result and return
 * whether it came about.
 */
#include "data/production.h"
#include "game/account.h"
#include "game/fitting/workbench.h"
#include "game/fleet/fleet.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/order_market.h"
#include "game/travel.h"
#include "sim/helm.h"
#include "tests/game/game_test.h"
#include "tests/game/raids/begin_raids.h"

namespace kt {

// Lives of pilots, led by nothing but a player's commands.
class WholeLifeTest : public GameTest {
protected:
    // Turns the number of a high slot, counted from 0, into its index among all the ship's
    // modules.
    int high(int number) { return game().ship_orders.slot_of(Slot::HIGH, number); }
    bool warp_to(SpaceObject* place) {
        game().ship_orders.warp(place);
        // The ship's course goes back to STOP when the warp has ended, which is what is waited
        // for.
        return run_until([&] { return ship().nav == Nav::STOP; });
    }
    // Through as many gates as it takes.
    bool travel(const std::string& system) {
        // Comes before the check below, so the ship is in space afterwards even if it was in the
        // right system all along. Callers go on to dock_at and rely on that.
        if (game().is_docked()) undock();
        // Needed because choosing the current system as a destination clears it, and there would
        // be no route for the autopilot.
        if (game().pilot.system == system) return true;
        game().travel.set_destination(system);
        // This is a toggle, so the autopilot must be off beforehand. Arriving switches it off,
        // which lets travel be called again and again.
        game().travel.toggle_autopilot();
        return run_until([&] { return game().pilot.system == system && !game().busy(); }, minutes(30));
    }
    bool dock_at(const std::string& station) {
        // Looks only in the current system, so travel has to come first.
        game().ship_orders.use(game().star_system.find(station, ObjectKind::STATION));
        return run_until([&] { return game().is_docked(); });
    }
};

// A pirate alone is kept from winning too early.
TEST_F(WholeLifeTest, APilotMinesTradesTravelsFightsDiesAndComesBack) {
    // A hold full of ore.
    undock();
    ASSERT_TRUE(warp_to(game().star_system.belts[0]));
    // Goes from rock to rock until not even one more unit of Ferrite fits. The limit of ten keeps
    // a miner that brings in nothing from looping forever.
    for (int rocks = 0; game().stores.hold_free() > GameData::item_volume("Ferrite"); ++rocks) {
        ASSERT_LT(rocks, 10) << last_message();
        SpaceObject& rock = nearest("asteroid");
        fly_to(rock);
        ASSERT_TRUE(lock(rock));
        game().ship_orders.toggle_module(high(1));
        // Nobody switches the module off here. It stops by itself, and the loop then decides from
        // the free room whether another rock is needed.
        ASSERT_TRUE(run_until([&] { return !ship().modules[high(1)].active; }, minutes(20)));
    }
    EXPECT_THAT(last_message(), StartsWith("Cargo hold is full"));

    // It buys a module.
    ASSERT_TRUE(dock_at("Meridian Trade Hub"));
    const long long poor = game().account.credits;
    game().trade.sell_all_ore();
    EXPECT_GT(game().account.credits, poor);
    game().trade.buy_module("shield_booster_1");
    Workbench(game()).put_in(Store::HANGAR, "shield_booster_1");
    EXPECT_EQ(game().flown().fitting[game().ship_orders.slot_of(Slot::MID, 0)], "shield_booster_1");

    // Three jumps to where pirates are.
    ASSERT_TRUE(travel("Brannoch"));
    EXPECT_TRUE(was_told("You have arrived at your destination"));
    EXPECT_FALSE(game().travel.autopilot);

    // One of them less.
    ship().invulnerable = true;
    ASSERT_TRUE(warp_to(game().star_system.belts[0]));
    const long long before = game().account.credits;
    const auto pirate = [&] { return game().pirates.nearest(ship(), ship().lock_range()); };
    ASSERT_TRUE(run_until(pirate, minutes(2)));
    // Held as a Ref, so that ok can still be asked about the ship after it has been destroyed.
    const Ref<Ship> enemy = pirate();
    game().ship_orders.orbit(enemy, 60);
    ASSERT_TRUE(lock(*enemy));
    ASSERT_TRUE(run_until(
        [&] { // it keeps its distance, and the laser stops out of range
            if (!ship().modules[high(0)].active) game().ship_orders.toggle_module(high(0));
            return !ok(enemy);
        },
        minutes(15)));
    EXPECT_GT(game().account.credits, before);
    game().ship_orders.use(&nearest("wreck"));
    // The order to use the wreck stays pending during the flight there, so NONE means that it has
    // been carried out.
    ASSERT_TRUE(run_until([&] { return game().ship_orders.pending.type == PendingAction::NONE && !game().busy(); }));
    EXPECT_TRUE(was_told("Looted: "));
    EXPECT_GE(game().flown().cargo_items.get("salvaged_alloy"), 1);

    // And one ship less.
    const int lost = game().pilot.ship;
    // Has to be lifted again before the blow, or the ship would survive it.
    ship().invulnerable = false;
    ship().take_damage({1e9});
    ASSERT_TRUE(run_until([&] { return game().is_docked() && !game().busy(); }, 20));
    // The last dock was at Meridian Trade Hub. Brannoch was only visited in space and so never
    // became home.
    EXPECT_EQ(game().pilot.system, "Halcyon");
    EXPECT_EQ(game().ships.find(lost), nullptr);
    EXPECT_TRUE(was_told("You wake up in a fresh Settler at Meridian Trade Hub."));
    EXPECT_TRUE(game().flown().cargo_items.empty());

    // All as it was left.
    const auto state = [&] {
        // Fetches the game anew on each call, since the restart lies between the two. The tuple
        // holds copies, so left keeps the old values to compare with.
        const SpaceGame& g = game();
        return std::tuple(g.account.credits, g.account.journal.size(), g.ships.count(), g.pilot.ship, g.flown().fitting,
                          g.stores.hangars, g.licenses.experience, g.pilot.system, g.pilot.station,
                          g.pilot.home_station, g.pilot.destination);
    };
    const auto left = state();
    restart();
    EXPECT_EQ(state(), left);
    EXPECT_EQ(ship().hull, ship().max_hull);
}

TEST_F(WholeLifeTest, ACourierBecomesAManufacturer) {
    const std::string home = game().pilot.station;
    Missions& missions = *game().missions;

    // Packages pay for a blueprint.
    const long long enough = 2 * Production::blueprints()["bp_slug_iron"].price;
    // Each look either delivers one package or lets time pass for new offers, and both count
    // towards the twenty. The next look is made at whatever station the last delivery ended.
    for (int looks = 0; game().account.credits < enough; ++looks) {
        ASSERT_LT(looks, 20) << game().account.credits;
        // A list of its own, so offer still points at the mission after it has been accepted and
        // delivered.
        const std::vector<Mission> offers = missions.offers_here();
        const auto offer = std::ranges::find(offers, MissionType::COURIER, &Mission::type);
        if (offer == offers.end()) {
            Clock::advance(MissionData::OFFER_PERIOD);
            continue;
        }
        ASSERT_TRUE(missions.accept(*offer));
        const long long before = game().account.credits;
        ASSERT_TRUE(travel(offer->dest_sys)) << offer->dest_sys;
        ASSERT_TRUE(dock_at(offer->dest_station)) << offer->dest_station;
        // Being docked isn't enough: the reward is paid in the step that follows.
        step();
        EXPECT_EQ(game().account.credits, before + offer->reward);
    }
    ASSERT_TRUE(travel("Halcyon"));
    ASSERT_TRUE(dock_at(home));
    game().industry.buy_blueprint("bp_slug_iron");

    // What it takes comes from other traders, and what is made goes to them.
    OrderMarket& orders = *game().order_market;
    const auto& book = *orders.here();
    // One offer may cover only a part of what is missing, so the best one is looked up afresh each
    // time and asked for the rest. Every purchase must bring at least one unit, which also makes
    // sure that the loop ends.
    for (const auto& [id, units] : Production::job_materials("bp_slug_iron", 1, "station"))
        while (game().stores.on_hand(id) < units) {
            const MarketOrder* offer = book.best(OrderBook::GOODS[id], Side::SELL);
            ASSERT_TRUE(offer && orders.buy_from(offer->uid, units - game().stores.on_hand(id)) > 0) << id;
        }
    ASSERT_TRUE(game().industry.start_job("bp_slug_iron", 1)) << last_message();
    ASSERT_TRUE(run_until([&] { return game().stores.on_hand("slug_iron") == Production::AMMO_RUN; }));

    const TradeGood& slug = OrderBook::GOODS["slug_iron"];
    // Order prices are whole hundredths of a credit, so 1.5 would be 150. The balance is read
    // before the order is placed, so that the fee is part of the sum checked at the end.
    const long long price = std::llround(100 * slug.price), before = game().account.credits;
    ASSERT_GT(orders.place(slug.id, Side::SELL, price, Production::AMMO_RUN), 0) << last_message();
    // Goes hour by hour for at most a day. Advancing the clock alone doesn't trade, so the game
    // then runs for a little over one step of the market.
    for (int hours = 0; hours < 24 && !orders.player_orders().empty(); ++hours) {
        Clock::advance(3600);
        run_for(OrderMarket::SIM_STEP + 1);
    }
    EXPECT_TRUE(orders.player_orders().empty());
    EXPECT_EQ(game().account.credits,
              before + OrderBook::total(price, Production::AMMO_RUN) - OrderBook::fee(price, Production::AMMO_RUN));
}

// By somebody who has earned a battleship, and fits it like those for hire.
TEST_F(WholeLifeTest, AFleetWinsARaidWithOneHiredMender) {
    begin_raids(game());
    Fit fit = game().flown().fitting;
    // The low slots come last in a fitting, so the size less the first low index is their number.
    // It must equal the wingman's list, or the copy below would run past the end or leave old
    // modules in place.
    ASSERT_EQ(fit.size() - game().ship_orders.slot_of(Slot::LOW, 0), RaidData::WINGMEN["vanguard"].low.size());
    std::ranges::copy(RaidData::WINGMEN["vanguard"].low, fit.begin() + game().ship_orders.slot_of(Slot::LOW, 0));
    fly(game().flown().type, fit);
    Fleet& fleet = *game().fleet;
    for (int i = 0; i < 2; ++i) {
        // Each clone flies a copy of the player's ship, so the fitting above has to be finished
        // first.
        const Pilot* pilot = fleet.add_with_ship({.name = fleet.next_clone()}, fleet.active_ship_spec(), "Clone");
        fleet.undock(pilot->id);
    }
    step();

    Raids& raids = *game().raids;
    const RaidDef& raid = RaidData::RAIDS["brood"];
    const long long before = game().account.credits;
    // Forgets earlier wins, so is_cleared at the end can only be true through this fight.
    raids.cleared.clear();
    raids.follow_calls(true);
    raids.enter(std::string(raid.id));
    ASSERT_TRUE(run_until([&] { return raids.active == raid.id && !game().busy(); }, 10)) << last_message();
    EXPECT_EQ(game().account.credits, before - raid.hire);
    // An empty active means that the raid ended some other way. The loop stops then too, and the
    // check after it tells the two apart.
    const auto is_over = [&] { return raids.state == RaidState::WON || raids.active.empty(); };
    // Ten minutes at most, in slices of the gap between two decisions of the helm. If the player's
    // ship is lost, the steering is skipped but the fight goes on without it.
    for (double rest = minutes(10); rest > 0 && !is_over(); rest -= Helm::THINK_GAP) {
        if (ok(game().player)) Helm::defend(ship(), {}, true);
        run_for(Helm::THINK_GAP);
    }
    ASSERT_TRUE(raids.is_cleared(raid.id)) << last_message();
    // At least the reward, since other income during the fight may come on top.
    EXPECT_GE(game().account.credits, before - raid.hire + raid.reward);

    raids.leave();
    ASSERT_TRUE(run_until([&] { return raids.active.empty() && !game().busy(); }, 10));
    // Counts the two clones; the player isn't among them.
    EXPECT_EQ(fleet.live.size(), 2u) << "all come home";
}

} // namespace kt
