/*
 * Checks what follows when a ship is destroyed, be it a pirate or the pilot's own. A pirate's end
 * pays its bounty to whoever is credited and leaves a wreck that can be looted. The pilot's end
 * keeps the game busy for about three seconds, then the pilot wakes docked at home with the
 * insurance paid. The tests cause the damage directly, let that time pass and look at messages,
 * credits, ships and place.
 */
#include "tests/game/game_test.h"

#include "game/account.h"
#include "game/death.h"
#include "game/fleet/flights.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/asteroid.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

namespace kt {

// Each call of pirate() adds a new ship, so a test can destroy several in a row. die() names no
// source for its damage, so nobody is credited.
struct KillTest : GameTest {
    KillTest() { visit("Kessel"); }
    Ship& pirate() { return game().pirates.add_guard(*game().star_system.belts[0]); }
    Wreck& wreck(const ItemCounts& loot) { return game().star_system.world.add<Wreck>("Wreck", 8, loot); }
    void die() { ship().take_damage({1e9}); }
};

TEST_F(KillTest, AKillPaysItsBountyAndLeavesAWreck) {
    SpaceGame& g = game();
    Ship& victim = pirate();
    // Bounty, name and place are read before the damage, as the ship is gone afterwards.
    const int bounty = victim.bounty;
    const std::string name(victim.stats->name);
    // The shown name is changed on purpose: the message, the journal and the wreck have to use the
    // plain name of the type.
    victim.display_name = GameData::npc_ewar_name(victim.stats, {"npc_web"});
    const Vec3 place = victim.position();
    forget_messages();
    victim.take_damage({1e9, &ship()});
    EXPECT_EQ(last_message(), strf("%s destroyed. Bounty +%s CR", name, thousands(bounty)));
    EXPECT_EQ(g.account.credits, 5000 + bounty);
    EXPECT_EQ(g.account.journal.back().what, "Bounty: " + name);
    EXPECT_EQ(g.licenses.experience.begin()->second, bounty);
    step();
    const Wreck& left = nearest<Wreck>();
    EXPECT_EQ(left.display_name, name + " Wreck");
    EXPECT_EQ(left.position(), place);
    EXPECT_GE(left.loot.get("salvaged_alloy"), 1);
}

TEST_F(KillTest, WhatADroneKillsItsOwnerKilled) {
    // credit_for() asks a drone for its controller, so the owner set here decides who gets the
    // bounty.
    struct Drone : Ship {
        Ref<Ship> owner;
        Ship* controller() override { return owner; }
    };
    auto& drone = game().star_system.world.add<Drone>();
    drone.kind = ObjectKind::DRONE;
    drone.owner = game().player;
    EXPECT_EQ(credit_for(game(), &drone), &ship());
    pirate().take_damage({1e9, &drone});
    EXPECT_GT(game().account.credits, 5000);

    // Without an owner nobody is credited, and such a kill brings neither bounty nor message. The
    // same holds for damage without a source.
    drone.owner = nullptr;
    EXPECT_EQ(credit_for(game(), &drone), nullptr);
    forget_messages();
    pirate().take_damage({1e9, &drone});
    pirate().take_damage({1e9});
    EXPECT_THAT(messages(), testing::IsEmpty());
}

TEST_F(KillTest, WrecksKeepWhatDoesNotFit) {
    SpaceGame& g = game();
    // This many items fill the hold exactly. The blueprint goes to the industry instead and takes
    // no room, so exactly 4 pieces of alloy stay in the wreck.
    const auto room = static_cast<long long>(g.stores.hold_free() / GameData::ITEM_VOLUME);
    Wreck& found = wreck({{"bp_miner_1", 1}, {"salvaged_alloy", room + 4}});
    take_loot(g, found);
    EXPECT_EQ(last_message(),
              strf("Looted: 1 x %s, %s x Salvaged Alloy", GameData::item_name("bp_miner_1"), thousands(room)));
    EXPECT_TRUE(g.industry.blueprints.contains("bp_miner_1"));
    take_loot(g, found);
    EXPECT_EQ(last_message(), "Nothing looted (cargo full?)");
    EXPECT_EQ(found.loot, (ItemCounts{{"salvaged_alloy", 4}}));

    // With room again, using the wreck from nearby takes the rest, and an emptied wreck
    // disappears.
    g.flown().cargo_items.clear();
    put_near(found, 100);
    g.ship_orders.use(&found);
    step();
    EXPECT_EQ(last_message(), "Looted: 4 x Salvaged Alloy");
    EXPECT_FALSE(ok(game().star_system.find("Wreck", ObjectKind::WRECK)));

    take_loot(g, wreck({{GameData::rare_modules(Rarity::OFFICER)[0].data(), 1}}));
    EXPECT_TRUE(was_told("Rare officer module looted: "));
}

TEST_F(KillTest, ADeadPilotWakesAtHomeInsured) {
    SpaceGame& g = game();
    // The pilot docks in Kessel and later loses the ship in Dusk, but wakes at the station in
    // Kessel.
    dock();
    g.travel.set_destination("Kessel");
    OwnedShip& hauler = g.ships.add("ferry_frigate");
    // The finch lies in the bay of the hauler, so it is lost along with it and counted in the
    // message.
    g.ships.load_bay(g.ships.add("finch").uid, hauler.uid);
    g.ships.board(hauler.uid);
    g.travel.set_destination("Calder");
    visit("Dusk");
    g.travel.renew_route();
    g.flown().cargo_ore = {{"Ferrite", 5}};
    g.flown().cargo_items = {{"salvaged_alloy", 3}};
    g.travel.autopilot = true;
    const auto price = GameData::SHIPS["ferry_frigate"].price;

    die();
    EXPECT_EQ(last_message(), "Your ship has been destroyed! Also lost: 1 ship in its bays.");
    EXPECT_TRUE(g.busy());
    EXPECT_FALSE(g.travel.autopilot);
    g.save(); // would keep a ship that is lost
    // A dead pilot can't travel: after 3 s the system is still Dusk, and the waking comes within
    // the next 0.2 s.
    Travel::change_system(g, "Kessel", true);
    run_for(3);
    EXPECT_EQ(g.pilot.system, "Dusk");
    run_for(0.2);
    EXPECT_EQ(last_message(), strf("Insurance payout: +%s CR", thousands(price * 4 / 10)));
    // The payout and the new ship must already be in the save, or closing the game now would cost
    // the pilot both.
    close(); // at the first moment awake
    start();

    SpaceGame& after = game();
    EXPECT_EQ(after.account.credits, 5000 + price * 4 / 10);
    EXPECT_EQ(after.pilot.system, "Kessel");
    EXPECT_EQ(after.pilot.station, "Kessel Free Port");
    EXPECT_EQ(after.ships.count(), 2u) << "the first ship and the new one";
    EXPECT_EQ(after.flown().type, "wren");
    EXPECT_TRUE(after.flown().cargo_ore.empty());
    EXPECT_FALSE(after.stores.hangar().has("salvaged_alloy"));
    // The destination outlives the ship, but the route now starts where the pilot has woken.
    EXPECT_EQ(after.travel.route, (std::vector<std::string>{"Kessel", "Calder"}));
}

TEST_F(KillTest, ASupercarrierTakesItsFlightAlong) {
    fly("eyrie");
    // One frigate stays in the hangar and one is launched, and both count as lost.
    for (const int slot : {0, 2}) game().flights->hangar()[slot] = {.uid = 70 + slot, .type = "wren"};
    game().flights->launch(2);
    die();
    EXPECT_EQ(last_message(), "Your ship has been destroyed! Also lost: 2 flight frigates.");
}

TEST_F(KillTest, AHomeThatIsGoneIsReplaced) {
    const struct {
        const char *system, *station, *wakes_at;
    } cases[] = {
        {"Kessel", "Lost Outpost", "Kessel Free Port"},
        {"Dusk", "Lost Outpost", "Meridian Trade Hub"}, // no other station there
    };
    // Waking takes a little over 3 s, so 4.2 s are enough for it. The pilot is docked then and has
    // to undock before the next round can end a ship in space.
    for (const auto& c : cases) {
        game().pilot.home_system = c.system;
        game().pilot.home_station = c.station;
        game().pilot.destination = GameData::SYSTEMS.find("Kessel")->id;
        die();
        run_for(4.2);
        EXPECT_EQ(game().pilot.station, c.wakes_at);
        EXPECT_FALSE(game().busy());
        undock();
    }
}

TEST_F(KillTest, AJumpOfALostShipLeadsNowhere) {
    SpaceGame& g = game();
    g.travel.jump(nearest<Stargate>());
    run_for(0.2);
    ship().die(nullptr); // nothing harms a ship in a jump, but a script may end it
    // The jump must not go through after the ship is gone: the pilot stays in Kessel and the game
    // stays busy until the waking at home.
    run_for(1.5);
    EXPECT_EQ(g.pilot.system, "Kessel");
    EXPECT_TRUE(g.busy());
    run_for(3);
    EXPECT_TRUE(g.is_docked());
    EXPECT_FALSE(g.busy());
    EXPECT_EQ(g.pilot.system, "Halcyon");
    EXPECT_FALSE(was_told("Entered"));
}

} // namespace kt
