/*
 * Checks the fleet as a whole: orders to all, ships that are in use, damaged saves, and long runs
 * of switching, travelling, fighting and reloading. The long tests compare a state before and
 * after, either as text from picture_of() or as running totals of ships and ore. Pilots are looked
 * up again by id after a restart, since loading builds the game anew. Fields that a test sets by
 * hand take effect in space once the fleet enters the system.
 */
#include "game/fleet/fleet.h"

#include <nlohmann/json.hpp>

#include "game/account.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"
#include "sim/stargate.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, OneOrderReachesAllWhoAreInSpaceHere) {
    const Pilot &out = join("Out"), &docked = join("Docked");
    fleet().set_mode(docked.id, FleetMode::HOLD);
    undock();
    // Reaches only those in space here, so the docked pilot keeps HOLD.
    fleet().order_all(FleetMode::ASSIST);
    EXPECT_EQ(last_message(), "Fleet: Assist");
    EXPECT_EQ(out.mode, FleetMode::ASSIST);
    EXPECT_EQ(docked.mode, FleetMode::HOLD);
}

TEST_F(FleetTest, NobodyTakesTheShipThatAnotherPilotFlies) {
    fly("rookery"); // which carries frigates
    Pilot& pilot = join("Mira", "wren");
    // The hauler is a third ship that nobody flies, so that loading the pilot's ship into a bay
    // can be tried as well.
    const int ship = pilot.ship, hauler = game().ships.add("ferry_frigate").uid;
    const std::function<void()> attempts[] = {
        [&] { game().ships.board(ship); },
        [&] { game().ships.sell(ship); },
        [&] { game().ships.load_bay(ship, hauler); },
        [&] { game().flights->load_frigate(0, ship); },
    };
    for (const auto& attempt : attempts) {
        attempt();
        // On failure the difference of the two pointers prints the index of the attempt, counted
        // from 0.
        ASSERT_TRUE(game().ships.find(ship)) << &attempt - attempts;
        EXPECT_NE(game().pilot.ship, ship);
        // A bay of 0 means that the ship is in no other ship's bay.
        EXPECT_EQ(game().ships.find(ship)->bay, 0);
    }
}

TEST_F(FleetTest, DamagedRecordsAreMended) {
    const int mine = game().pilot.ship, theirs = join("Theirs").ship;
    // The list holds one entry that is no object, an id that appears twice, the player's own ship,
    // another ship given twice and unknown places. Its seven objects are more than the five places
    // beside the player.
    Json saved;
    parse_json(strf(R"({"active_id": 3, "next_id": -5, "active_mode": "sleep", "active_pos": [1, 2], "alts": [
        {"id": 3, "ship": %d, "system": "Nowhere", "station": "Lost", "home_system": "Gone", "docked": false},
        7, {"id": 4, "ship": %d, "system": "Halcyon", "docked": false, "pos": [1e99, "x", 5], "hp": [9, -1, 0.5, 1]},
        {"id": 4, "ship": %d, "focus": 8, "cargo_ore": {"Ferrite": -3, "Cobaltine": 2}}, {}, {}, {}, {}]})",
                    mine, theirs, theirs),
               saved);
    fleet().from_save(saved);
    EXPECT_EQ(fleet().count(), Fleet::MAX_PILOTS);
    EXPECT_EQ(game().pilot.mode, FleetMode::FOLLOW);
    // Two numbers make no position, so none is kept.
    EXPECT_FALSE(game().pilot.place);
    // Both sets start with the player's values, so a pilot who shares an id or ship with the
    // player fails just like two pilots who share one.
    std::set<int> ids{game().pilot.id}, ships{mine};
    for (const auto& pilot : fleet().others) {
        EXPECT_TRUE(ids.insert(pilot->id).second);
        EXPECT_TRUE(ships.insert(pilot->ship).second);
        EXPECT_TRUE(game().ships.find(pilot->ship));
    }
    // The bare 7 is skipped, so the second pilot comes from the entry after it, and the third from
    // the one that repeats its id and ship.
    const Pilot &first = *fleet().others[0], &second = *fleet().others[1], &third = *fleet().others[2];
    EXPECT_TRUE(first.docked);
    EXPECT_EQ(first.system, "Halcyon");
    EXPECT_EQ(second.ship, theirs);
    // Out of range values are clamped: a shield share of 9 becomes 1, and the coordinate 1e99 ends
    // at 1e7 or less.
    EXPECT_EQ(second.condition->shield, 1);
    EXPECT_LE(second.place->x, 1e7);
    // The third pilot gets a ship of their own but keeps their ore, without the negative amount.
    EXPECT_EQ(ship_of(third).cargo_ore, (ItemCounts{{"Cobaltine", 2}}));
}

// What a fleet is, in words.
static std::string picture_of(SpaceGame& game, bool with_places = true) {
    Fleet& fleet = *game.fleet;
    std::string text;
    for (const int id : fleet.roster()) {
        const Pilot& pilot = fleet.pilot(id);
        Vec3 at(0);
        // The flown pilot's position comes from the live ship, the others' from their record.
        // Anyone undocked must therefore have a place when places are asked for. Docked pilots
        // show zeros.
        if (with_places && !pilot.docked) at = id == game.pilot.id ? game.player->position() : *pilot.place;
        text += strf("%d %s ship %d %s %s docked %d home %s to %s mode %d ore %d at %.0f %.0f %.0f\n", id,
                     fleet.name_of(id), pilot.ship, pilot.system, pilot.station, pilot.docked, pilot.home_station,
                     pilot.destination, pilot.mode, fleet.ship(pilot).cargo_ore.get("Ferrite"), at.x, at.y, at.z);
    }
    return text;
}

TEST_F(FleetTest, SixPilotsInSixPlacesAreAllAsBeforeAfterAllWereFlown) {
    const std::pair<const char*, bool> places[] = {
        {"Halcyon", false}, {"Morrow Deep", false}, {"Halcyon", true}, {"Morrow Deep", false}, {"Halcyon", false}};
    int number = 0;
    for (const auto& [system, docked] : places) {
        Pilot& pilot = join(strf("Pilot %d", ++number));
        pilot.mode = FleetMode::HOLD;
        ship_of(pilot).cargo_ore["Ferrite"] = number;
        pilot.system = system;
        pilot.docked = docked;
        if (!docked) pilot.place = Vec3(1000 * number, 200000, 0);
        // The destination is always the other system, so a destination mixed up between pilots
        // would show in the text.
        pilot.destination = "Halcyon" == pilot.system ? "Morrow Deep" : "Halcyon";
    }
    fleet().on_enter_system("Halcyon");
    const std::string before = picture_of(game());
    // Ends with 1, the pilot flown at the start, because the text depends on who is flown. By then
    // each of the six has been taken over once.
    for (const int id : {2, 3, 4, 5, 6, 1}) fleet().switch_to(id);
    EXPECT_EQ(picture_of(game()), before);
    step();
    game().save();
    restart();
    EXPECT_EQ(picture_of(game()), before);
}

TEST_F(FleetTest, AnEveningWithTwoFriends) {
    const auto close_and_load = [&] {
        game().save();
        // Positions are left out, as they needn't come back the same for ships that follow the
        // player.
        const std::string before = picture_of(game(), false);
        restart();
        EXPECT_EQ(picture_of(game(), false), before);
    };
    const Fit fit{"pulse_laser_1", "miner_1"};
    // Keeps ids rather than references, because each restart() replaces the pilots.
    const int me = game().pilot.id, mira = join("Mira", "wren", fit).id, clone = join("Capsuleer II", "wren", fit).id;
    fleet().set_mode(mira, FleetMode::ASSIST);
    fleet().set_mode(clone, FleetMode::ASSIST);
    undock();
    close_and_load();
    ASSERT_EQ(fleet().live.size(), 2u);

    std::string from;
    for (int jumps = 0; jumps < 3; ++jumps) {
        // The first jump takes the nearest gate. Later ones take the first gate that doesn't lead
        // to the system they came from, and only a dead end falls back to the nearest.
        Stargate* gate = from.empty() ? &nearest<Stargate>() : nullptr;
        for (const auto& node : game().star_system.world.children()) // onwards, never back
            if (auto* other = node->as<Stargate>(); other && !gate && other->destination != from) gate = other;
        if (!gate) gate = &nearest<Stargate>();
        // Set only after the gate is chosen: until here it names the previous system, from now on
        // the one being left, which the wait below compares with.
        from = game().pilot.system;
        game().ship_orders.warp(gate);
        run_until([&] { return ship().nav == Nav::STOP; }, minutes(3));
        // Followers may land after the player, and one still in warp could miss the jump.
        run_until([&] { return flying(*fleet().find(mira)).nav != Nav::WARPING; }, 30);
        run_until([&] { return flying(*fleet().find(clone)).nav != Nav::WARPING; }, 30);
        game().travel.jump(*gate);
        ASSERT_TRUE(run_until([&] { return game().pilot.system != from && !game().busy(); }, 10));
        ASSERT_EQ(fleet().live.size(), 2u) << "after jump " << jumps + 1;
    }
    close_and_load();

    Ship& enemy = pirate(80, "syn_prowler");
    ship().take_damage({1, &enemy});
    const long long credits = game().account.credits;
    // The Ref becomes empty when the ship is removed, whereas a plain reference would dangle.
    // Either an empty Ref or a dead ship ends the wait.
    ASSERT_TRUE(run_until([&, seen = Ref(enemy)] { return !seen || seen->dead; }, minutes(5)));
    EXPECT_GT(game().account.credits, credits) << "their kill is the player's";

    fleet().set_mode(mira, FleetMode::MINE);
    SpaceObject& rock = nearest("asteroid");
    flying(*fleet().find(mira)).set_position(rock.position() + Vec3(rock.radius + 200, 0, 0));
    ASSERT_TRUE(run_until([&] { return !ship_of(*fleet().find(mira)).cargo_ore.empty(); }, minutes(3)));
    close_and_load();

    switch_to(mira);
    EXPECT_FALSE(game().flown().cargo_ore.empty());
    dock();
    game().trade.sell_all_ore();
    EXPECT_TRUE(game().flown().cargo_ore.empty());
    close_and_load();
    switch_to(me);
    EXPECT_FALSE(game().is_docked());

    flying(*fleet().find(clone)).take_damage({1e9, &pirate(50)});
    step();
    EXPECT_TRUE(fleet().find(clone)->docked);
    EXPECT_EQ(fleet().find(clone)->system, "Halcyon");
    close_and_load();
}

// Whatever the player does, in any order: nobody and nothing is doubled or lost.
TEST_F(FleetTest, AThousandStepsKeepTheFleetWhole) {
    // A fixed seed makes a failing run repeat with the same acts.
    Random random(5);
    // The amounts that should exist. Acts that create or destroy something adjust them, and after
    // each step the real totals must match.
    long long ore = 0;
    size_t owned = game().ships.count();
    // Counts hangars and ships alike, so ore that moves between them at docking or retiring leaves
    // the sum unchanged.
    const auto all_ore = [&] {
        long long sum = 0;
        for (const auto& [loc, items] : game().stores.hangars) sum += items.get("Ferrite");
        for (const auto& ship : game().ships) sum += ship->cargo_ore.get("Ferrite");
        return sum;
    };
    for (int i = 0; i < 1000; ++i) {
        const std::vector<int> ids = fleet().roster();
        const int id = ids[random.whole(0, static_cast<int>(ids.size()) - 1)];
        Pilot* pilot = fleet().find(id);
        const int act = random.whole(0, 11);
        switch (act) {
        case 0:
        case 1: fleet().switch_to(id); break;
        case 2:
            if (game().is_docked())
                game().travel.undock();
            else if (game().star_system.first(ObjectKind::STATION))
                dock();
            break;
        case 3:
            if (!game().is_docked()) {
                // Copied, because the gate it belongs to goes away when the new system is entered.
                const std::string to = nearest<Stargate>().destination;
                fleet().jump_followers(to, game().pilot.system);
                game().star_system.enter(to);
            }
            break;
        case 4: fleet().set_mode(id, static_cast<FleetMode>(random.whole(0, 3))); break;
        case 5:
            if (!fleet().is_full()) join(strf("Pilot %d", i)), ++owned;
            break;
        case 6:
            // One more ship whether the copy is paid for or replaced by a free one. A full fleet
            // gives null and adds nothing.
            if (fleet().add_with_ship({.name = strf("Clone %d", i)}, fleet().active_ship_spec(), "Clone")) ++owned;
            break;
        case 7:
            if (pilot && pilot->docked) fleet().retire(id);
            break;
        case 8: fleet().undock(id); break;
        case 9:
            if (FleetShip* ship = fleet().ship_of(id)) {
                // The ore is read before the ship dies, as its record goes with it. The number of
                // owned ships stays the same, because the pilot gets a fresh ship for the lost
                // one.
                ore -= ship_of(*pilot).cargo_ore.get("Ferrite");
                ship->die(nullptr);
            }
            break;
        // Uses pilot(id), which also serves the flown pilot, rather than the result of find(),
        // which may be null.
        case 10: ship_of(fleet().pilot(id)).cargo_ore["Ferrite"] += 10, ore += 10; break;
        case 11:
            if (i % 5 > 0) break;
            game().save();
            restart();
            break;
        }
        step();
        // A set drops duplicates, so its size equals the number of pilots only when no two of them
        // share a ship.
        std::set<int> flown{game().pilot.ship};
        for (const auto& other : fleet().others) flown.insert(other->ship);
        ASSERT_EQ(flown.size(), fleet().others.size() + 1) << "two in one ship after act " << act;
        for (const int uid : flown) ASSERT_TRUE(game().ships.find(uid)) << "act " << act;
        ASSERT_EQ(game().ships.count(), owned) << "act " << act;
        ASSERT_EQ(all_ore(), ore) << "act " << act;
        ASSERT_TRUE(ok(game().player)) << "act " << act;
        ASSERT_LE(fleet().count(), Fleet::MAX_PILOTS);
    }
}

} // namespace kt
