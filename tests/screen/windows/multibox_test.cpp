/*
 * Plays a fleet of pilots through whole scenes and checks that ships, cargo, places and orders
 * stay right while the player docks, jumps, fights, switches pilots, saves and loads. A pilot who
 * isn't flown is a record, joined by a live ship while in space in the player's system. The flown
 * pilot has no record: their state lies in the game itself, so a switch trades the one for the
 * other. Tests that go on after such a switch or after restart() therefore keep ids and copies and
 * look the records up again.
 */
#include "game/fleet/multibox.h"

#include <nlohmann/json.hpp>

#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/alt_ship.h"
#include "game/fleet/pilot_files.h"
#include "game/industry/structures.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/fleet_window.h"
#include "screen/windows/pilot_screen.h"
#include "sim/asteroid.h"
#include "tests/engine/base/failing_disk.h"
#include "tests/game/fleet/fleet_test.h"
#include "tests/screen/screen_test.h"

namespace kt {

// Wraps the fixture of the fleet tests so that it also has a screen to click on, and adds short
// ways to the fleet, its window and the live ships.
class MultiboxTest : public OnScreen<FleetTest> {
protected:
    Multibox& fleet() { return *game().multibox; }
    FleetWindow& window() { return hud().window<FleetWindow>(); }
    // Without a hull no ship is handed over and add_pilot() finds one itself. The fleet must have
    // room, because add_pilot() returns null when it is full and the result is used unchecked. The
    // fleet holds its records by pointer, so tests can keep a reference while more pilots join.
    AltRecord& join(std::string_view name, std::string_view hull = "", const Fit& fit = {}) {
        const FlightEntry ship{.type = std::string(hull), .fitting = fit};
        return *fleet().add_pilot({.name = std::string(name)}, hull.empty() ? nullptr : &ship);
    }
    // Throws where ship_of() gives null, so a pilot who is docked or in another system ends the
    // test with their name instead of a crash. Call it anew after docking, a jump or a switch,
    // since live ships come and go with these.
    AltShip& flying(const AltRecord& pilot) {
        AltShip* ship = fleet().ship_of(pilot.id);
        if (!ship) throw std::runtime_error(pilot.pilot.name + " isn't in space here");
        return *ship;
    }
    // The button with that text, or the one after so many others of it.
    static Button* labelled(const Control& below, std::string_view text, int skipped = 0) {
        std::vector<Button*> found;
        // A lambda can't name itself, so it is handed in as its own first argument. It goes depth
        // first and notes a button before its children, which fixes the order that skipped counts
        // in.
        const auto look = [&](auto& again, const Control& in) -> void {
            for (Control* child : in.controls()) {
                if (auto* button = child->as<Button>(); button && button->text() == text) found.push_back(button);
                again(again, *child);
            }
        };
        look(look, below);
        // Too few matches give null, which lets a test check that a button is gone. With skipped =
        // 1 the second match is returned.
        return skipped < static_cast<int>(found.size()) ? found[skipped] : nullptr;
    }
    // The step lets the game take in the switch. Tests that compare exact places call
    // fleet().switch_to() directly, so that nobody moves in between.
    void switch_to(int id) {
        fleet().switch_to(id);
        step();
    }
};

// One trip with three pilots: Near comes along, Waits is on hold, and Far is kept back first by
// distance and then by a scrambler.
TEST_F(MultiboxTest, FollowersDockUndockAndPassGatesWithThePlayer) {
    const AltRecord &near = join("Near"), &waits = join("Waits"), &far = join("Far");
    fleet().set_mode(waits.id, FleetMode::HOLD);
    undock();
    // Two of three, because a pilot on hold stays docked until undocked by an order of their own.
    EXPECT_TRUE(was_told("2 fleet pilots undocked with you"));
    EXPECT_TRUE(waits.docked);
    fleet().undock(waits.id);
    step();

    SpaceObject& station = nearest("station");
    // Ten beyond the grid range, so Far follows but is out of reach when the player docks.
    flying(far).set_position(station.position() + Vec3(SpaceGame::GRID_RANGE + 10, 0, 0));
    dock();
    step();
    EXPECT_TRUE(near.docked);
    EXPECT_FALSE(far.docked) << "out of reach";
    EXPECT_FALSE(waits.docked) << "ordered to stay";

    undock();
    SpaceObject& gate = nearest("gate");
    put_near(gate, 50);
    // Near and Far are about equally close to the gate, so the scrambler alone decides who stays
    // behind.
    flying(near).set_position(gate.position() + Vec3(500, 0, 0));
    flying(far).set_position(gate.position() + Vec3(600, 0, 0));
    flying(far).apply_ewar(EwarEffect::SCRAM, SourceKey("test"), 5, 60, &pirate(900));
    const std::string from = game().current_system;
    game().do_jump(gate);
    ASSERT_TRUE(run_until([&] { return game().current_system != from && !game().busy(); }, 10));
    EXPECT_TRUE(was_told("Far is warp disrupted and stays behind in " + from));
    EXPECT_TRUE(was_told("1 fleet pilot jump with you"));
    EXPECT_EQ(near.system, game().current_system);
    EXPECT_LT(flying(near).surface_distance_to(*game().find_gate_to(from)), 700);
    // Near alone has a live ship here. Far lives on as a record in the system that was left.
    EXPECT_EQ(fleet().live.size(), 1u);
    EXPECT_EQ(far.system, from);

    const std::string here = game().current_system;
    // A jump drive takes no one along, not even Near, who followed through the gate a moment ago.
    game().change_system("Lyre", "drive");
    ASSERT_TRUE(run_until([&] { return !game().busy(); }, 10));
    EXPECT_TRUE(was_told("Fleet pilots can't follow a jump drive; they stay in " + here));
    EXPECT_EQ(near.system, here);
}

// Covers a jump on autopilot and a docking, each at the end of a warp with a bastion among the
// followers. Waits is on hold and must neither come along nor keep the others from going.
TEST_F(MultiboxTest, NobodyIsLeftBehindForLandingLater) {
    const AltRecord &slow = join("Slow", "bastion"), &waits = join("Waits");
    fleet().set_mode(waits.id, FleetMode::HOLD);
    undock();
    fleet().undock(waits.id);
    game().set_destination(std::string(nearest("gate").data.dest));
    const std::string to = game().destination;
    game().toggle_autopilot();
    ASSERT_TRUE(run_until([&] { return game().current_system == to && !game().busy(); }, minutes(3)));
    EXPECT_EQ(slow.system, to);
    EXPECT_NE(waits.system, to);

    run_for(5);
    // From here the player is on the way to a station, and Slow must be docked one step after the
    // player is.
    game().cmd_action(&nearest("station"));
    ASSERT_TRUE(run_until([&] { return game().docked; }, minutes(3)));
    step();
    EXPECT_TRUE(slow.docked);
}

TEST_F(MultiboxTest, OneOrderReachesAllWhoAreInSpaceHere) {
    const AltRecord &out = join("Out"), &docked = join("Docked");
    // On hold, this pilot stays in the station when the player undocks, and so is out of reach of
    // the order to all.
    fleet().set_mode(docked.id, FleetMode::HOLD);
    undock();
    fleet().order_all(FleetMode::ASSIST);
    EXPECT_EQ(last_message(), "Fleet: Assist");
    EXPECT_EQ(out.mode, FleetMode::ASSIST);
    EXPECT_EQ(docked.mode, FleetMode::HOLD);
}

TEST_F(MultiboxTest, DockingFillsShieldsAndEmptiesTheHoldButForOre) {
    AltRecord& pilot = join("Mira");
    undock();
    pilot.cargo_ore["Ferrite"] = 7;
    pilot.cargo_items["salvaged_alloy"] = 3;
    AltShip& ship = flying(pilot);
    // These are shares of the maximum from 0 to 1. Docking fills shield and capacitor up to 1,
    // while armor at 0.5 and hull at 0.6 must come back unrepaired.
    ShipShares{.shield = 0.1, .armor = 0.5, .hull = 0.6, .cap = 0.2}.apply_to(ship);
    dock();
    step();
    ASSERT_TRUE(pilot.docked);
    EXPECT_EQ(pilot.hp->shield, 1);
    EXPECT_EQ(pilot.hp->cap, 1);
    EXPECT_NEAR(pilot.hp->armor, 0.5, 0.01);
    EXPECT_NEAR(pilot.hp->hull, 0.6, 0.01);
    // Ore stays aboard, while the three alloys move from the hold to the hangar.
    EXPECT_EQ(pilot.cargo_ore.get("Ferrite"), 7);
    EXPECT_TRUE(pilot.cargo_items.empty());
    EXPECT_EQ(game().hangar().get("salvaged_alloy"), 3);
}

// ---- turning into another

TEST_F(MultiboxTest, TheOneLeftHangsWhereTheyWereAndTheOneTakenOverIsWhereTheyWere) {
    AltRecord& other = join("Mira");
    // This is the mode of the flown pilot. It takes effect once someone else is flown, so the ship
    // left behind stays where it is.
    fleet().active_mode = FleetMode::HOLD;
    undock();
    run_for(3);
    game().cargo_ore["Ferrite"] = 11;
    // Copies, because the switch changes what ship() and flying() lead to. Mira's record gives way
    // to one for the pilot left behind, so only her id is used afterwards.
    const Vec3 mine = ship().position(), theirs = flying(other).position();
    flying(other).shield = 0.3 * flying(other).max_shield;
    const std::string me = game().pilot.name;
    const int id = other.id, my_ship = game().active_ship;

    fleet().switch_to(id);
    EXPECT_EQ(ship().position(), theirs);
    // The share is what must carry over: 30 percent of the shield before is 30 percent after.
    EXPECT_NEAR(ship().shield, 0.3 * ship().max_shield, 0.01);
    EXPECT_EQ(game().pilot.name, "Mira");
    EXPECT_TRUE(game().cargo_ore.empty());
    // The first pilot has id 1 and gets a record only now, as they were flown until the switch.
    const AltRecord& left = *fleet().find(1);
    EXPECT_EQ(flying(left).position(), mine);
    EXPECT_EQ(flying(left).velocity, Vec3(0));
    EXPECT_EQ(left.pilot.name, me);
    EXPECT_EQ(left.ship, my_ship);
    EXPECT_EQ(left.cargo_ore.get("Ferrite"), 11);
    run_for(3);
    EXPECT_LT(distance(flying(left).position(), mine), 1) << "ordered to stay when not flown";

    // Indexes count from 0 in the roster while ids start at 1, so index 1 is Mira and index 0 the
    // first pilot.
    fleet().switch_index(1);
    EXPECT_EQ(last_message(), "You are already flying as Mira");
    fleet().switch_index(0);
    EXPECT_EQ(game().pilot.name, me);
    EXPECT_EQ(game().cargo_ore.get("Ferrite"), 11);
    EXPECT_EQ(game().active_ship, my_ship);
}

// The player gets from space into a station and back by switching alone. If that counted as
// docking, Follows would come in too and the 50 slug_iron would land in the hangar.
TEST_F(MultiboxTest, ASwitchIsNoDocking) {
    AltRecord &docked = join("Docked"), &follows = join("Follows");
    fleet().set_mode(docked.id, FleetMode::HOLD);
    undock();
    // Kept because the record goes away while this pilot is flown; find() must fetch the new one
    // after switching back.
    const int id = docked.id;
    docked.cargo_items["slug_iron"] = 50;
    switch_to(id);
    EXPECT_TRUE(game().docked);
    EXPECT_FALSE(follows.docked);
    EXPECT_FALSE(fleet().find(1)->docked);
    switch_to(1);
    EXPECT_FALSE(game().docked);
    EXPECT_TRUE(fleet().find(id)->docked);
    EXPECT_EQ(fleet().find(id)->cargo_items.get("slug_iron"), 50) << "no item moves";
}

TEST_F(MultiboxTest, NobodySwitchesInWarp) {
    AltRecord& other = join("Mira");
    undock();
    ship().nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots while you're in warp");
    // The player's own warp ends first, so the next refusal can only be due to Mira's.
    ship().nav = Nav::STOP;
    flying(other).nav = Nav::WARPING;
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Mira is in warp - switch when they land");
    // Mira is still in warp here, so the new message shows that a busy game is checked before her
    // warp. The claim lasts until the end of the test.
    const SpaceGame::BusyClaim busy(game());
    fleet().switch_to(other.id);
    EXPECT_EQ(last_message(), "Can't switch pilots right now");
    EXPECT_EQ(fleet().active_id, 1);
}

TEST_F(MultiboxTest, NobodyTakesTheShipThatAnotherPilotFlies) {
    fly("rookery"); // which carries frigates
    AltRecord& pilot = join("Mira", "wren");
    const int ship = pilot.ship, hauler = game().add_ship_instance("ferry_frigate").uid;
    // Four ways to lose a ship to someone else: boarding it, selling it, and loading it as cargo
    // or as a frigate. They all run on the same ship, so each refusal must leave it owned, not
    // boarded and with its bay at 0.
    const std::function<void()> attempts[] = {
        [&] { game().board_ship(ship); },
        [&] { game().sell_ship(ship); },
        [&] { game().load_ship_bay(ship, hauler); },
        [&] { game().flights->load_frigate(0, ship); },
    };
    for (const auto& attempt : attempts) {
        attempt();
        // The difference of the two addresses is the index of the attempt that failed.
        ASSERT_TRUE(game().find_ship(ship)) << &attempt - attempts;
        EXPECT_NE(game().active_ship, ship);
        EXPECT_EQ(game().find_ship(ship)->bay, 0);
    }
}

// What a fleet is, in words.
static std::string picture_of(SpaceGame& game, bool with_places = true) {
    Multibox& fleet = *game.multibox;
    std::string text;
    // For the flown pilot find() gives null, and the same facts are read from the game instead.
    // One line per pilot in the same form lets a text from before a switch be compared with one
    // from after it.
    for (const int id : fleet.roster()) {
        const AltRecord* alt = fleet.find(id);
        const auto& ore = alt ? alt->cargo_ore : game.cargo_ore;
        // A docked player and a record without a place both read as 0 0 0. Without places all
        // pilots do, so that flight in space doesn't count as a difference.
        Vec3 at(0);
        if (with_places) at = alt ? alt->pos.value_or(at) : game.docked ? at : game.player->position();
        // Places are rounded to whole units, so tiny rounding in a save doesn't show.
        text += strf("%d %s ship %d %s %s docked %d home %s to %s mode %d ore %d at %.0f %.0f %.0f\n", id,
                     fleet.name_of(id), alt ? alt->ship : game.active_ship, alt ? alt->system : game.current_system,
                     alt ? alt->station : game.docked_station_name, alt ? alt->docked : game.docked,
                     alt ? alt->home_station : game.home_station, alt ? alt->destination : game.destination,
                     alt ? alt->mode : fleet.active_mode, ore.get("Ferrite"), at.x, at.y, at.z);
    }
    return text;
}

TEST_F(MultiboxTest, SixPilotsInSixPlacesAreAllAsBeforeAfterAllWereFlown) {
    const std::pair<const char*, bool> places[] = {
        {"Halcyon", false}, {"Morrow Deep", false}, {"Halcyon", true}, {"Morrow Deep", false}, {"Halcyon", false}};
    int number = 0;
    for (const auto& [system, docked] : places) {
        AltRecord& pilot = join(strf("Pilot %d", ++number));
        pilot.mode = FleetMode::HOLD;
        // The ore is the pilot's number, so cargo that ends up with the wrong pilot shows in the
        // picture.
        pilot.cargo_ore["Ferrite"] = number;
        pilot.system = system;
        pilot.docked = docked;
        if (!docked) pilot.pos = Vec3(1000 * number, 200000, 0);
        pilot.destination = "Halcyon" == pilot.system ? "Morrow Deep" : "Halcyon";
    }
    // The records were edited by hand, so the live ships in Halcyon have to be brought in line
    // with them before the picture is taken.
    fleet().on_enter_system("Halcyon");
    const std::string before = picture_of(game());
    // Ends with 1, because the picture from before has the first pilot flown. On the way each of
    // the others is flown once, docked or in space, in either system.
    for (const int id : {2, 3, 4, 5, 6, 1}) fleet().switch_to(id);
    EXPECT_EQ(picture_of(game()), before);
    step();
    game().save_game();
    restart();
    EXPECT_EQ(picture_of(game()), before);
}

TEST_F(MultiboxTest, AnEveningWithTwoFriends) {
    // Saves, loads and compares all but the places. Any difference is something that the save file
    // has lost or changed.
    const auto close_and_load = [&] {
        game().save_game();
        const std::string before = picture_of(game(), false);
        restart();
        EXPECT_EQ(picture_of(game(), false), before);
    };
    const Fit fit{"pulse_laser_1", "miner_1"};
    // Ids rather than references, since each close_and_load() puts new records in place of the
    // old.
    const int me = fleet().active_id, mira = join("Mira", "wren", fit).id, clone = join("Capsuleer II", "wren", fit).id;
    fleet().set_mode(mira, FleetMode::ASSIST);
    fleet().set_mode(clone, FleetMode::ASSIST);
    undock();
    close_and_load();
    ASSERT_EQ(fleet().live.size(), 2u);

    std::string from;
    for (int jumps = 0; jumps < 3; ++jumps) {
        // On the first round from is empty and the nearest gate will do. Later it still names the
        // system just left, so coming from A into B, a gate to A is passed over.
        SpaceObject* gate = from.empty() ? &nearest("gate") : nullptr;
        for (const auto& node : game().world->children()) // onwards, never back
            if (auto* other = node->as<SpaceObject>();
                other && other->kind == ObjectKind::GATE && !gate && other->data.dest != from)
                gate = other;
        // In a dead end no gate leads onwards, so the way goes through the nearest one after all.
        if (!gate) gate = &nearest("gate");
        from = game().current_system;
        game().cmd_warp(gate);
        // These waits aren't asserted themselves. A follower who is still in warp and misses the
        // jump shows up below as a missing live ship.
        run_until([&] { return ship().nav == Nav::STOP; }, minutes(3));
        run_until([&] { return flying(*fleet().find(mira)).nav != Nav::WARPING; }, 30);
        run_until([&] { return flying(*fleet().find(clone)).nav != Nav::WARPING; }, 30);
        game().do_jump(*gate);
        ASSERT_TRUE(run_until([&] { return game().current_system != from && !game().busy(); }, 10));
        ASSERT_EQ(fleet().live.size(), 2u) << "after jump " << jumps + 1;
    }
    close_and_load();

    Ship& enemy = pirate(80, "syn_prowler");
    // One point of damage makes the pirate a foe to the assistants. The test never orders the
    // player to shoot, so the kill is left to them.
    ship().take_damage(1, &enemy);
    const long long credits = game().credits;
    // The Ref turns empty once the ship is gone, so a deleted enemy isn't touched.
    ASSERT_TRUE(run_until([&, seen = Ref(enemy)] { return !seen || seen->dead; }, minutes(5)));
    EXPECT_GT(game().credits, credits) << "their kill is the player's";

    fleet().set_mode(mira, FleetMode::MINE);
    SpaceObject& rock = nearest("asteroid");
    // The place counts from the center of the rock, so its radius is added to get 200 above the
    // surface.
    flying(*fleet().find(mira)).set_position(rock.position() + Vec3(rock.radius + 200, 0, 0));
    ASSERT_TRUE(run_until([&] { return !fleet().find(mira)->cargo_ore.empty(); }, minutes(3)));
    close_and_load();

    switch_to(mira);
    EXPECT_FALSE(game().cargo_ore.empty());
    dock();
    game().sell_all_ore();
    EXPECT_TRUE(game().cargo_ore.empty());
    close_and_load();
    switch_to(me);
    EXPECT_FALSE(game().docked);

    // Far more damage than a ship can take, so the clone is lost at once and must wake up docked
    // in Halcyon.
    flying(*fleet().find(clone)).take_damage(1e9, &pirate(50));
    step();
    EXPECT_TRUE(fleet().find(clone)->docked);
    EXPECT_EQ(fleet().find(clone)->system, "Halcyon");
    close_and_load();
}

// Whatever the player does, in any order: nobody and nothing is doubled or lost.
TEST_F(MultiboxTest, AThousandStepsKeepTheFleetWhole) {
    // The fixed seed makes the same choices in each run, so a failure can be repeated.
    Random random(5);
    // The totals that the game must match after each step. Act 9 takes away the ore of the lost
    // ship and act 10 adds 10. The number of ships grows by one with each pilot added in acts 5
    // and 6; a lost ship is replaced, so it doesn't count down.
    long long ore = 0;
    size_t owned = game().ships.size();
    // Ore may lie in the flown hold, the hangars, the holds of owned ships or those of other
    // pilots. If a move copied it, the sum would be too high; if it dropped it, too low.
    const auto all_ore = [&] {
        long long sum = game().cargo_ore.get("Ferrite");
        for (const auto& [loc, items] : game().hangars) sum += items.get("Ferrite");
        for (const auto& ship : game().ships) sum += ship->cargo_ore.get("Ferrite");
        for (const auto& pilot : fleet().alts) sum += pilot->cargo_ore.get("Ferrite");
        return sum;
    };
    for (int i = 0; i < 1000; ++i) {
        const std::vector<int> ids = fleet().roster();
        const int id = ids[random.whole(0, static_cast<int>(ids.size()) - 1)];
        // Null when the id is that of the flown pilot, which the acts below have to allow for.
        AltRecord* pilot = fleet().find(id);
        const int act = random.whole(0, 11);
        switch (act) {
        case 0:
        case 1: fleet().switch_to(id); break;
        case 2:
            if (game().docked)
                game().undock();
            else if (game().first_of_kind(ObjectKind::STATION))
                dock();
            break;
        case 3:
            if (!game().docked) {
                SpaceObject& gate = nearest("gate");
                // The followers go first, while current_system still names the system being left.
                fleet().jump_followers(gate.data.dest, game().current_system);
                game().enter_system(std::string(gate.data.dest));
            }
            break;
        case 4: fleet().set_mode(id, static_cast<FleetMode>(random.whole(0, 3))); break;
        case 5:
            // join() can't cope with a full fleet, so the room is checked beforehand.
            if (!fleet().is_full()) join(strf("Pilot %d", i)), ++owned;
            break;
        case 6:
            // A refusal comes back as null and adds no ship. A pilot who gets a free ship for want
            // of credits still adds one.
            if (fleet().add_with_ship({.name = strf("Clone %d", i)}, fleet().active_ship_spec(), "Clone")) ++owned;
            break;
        case 7:
            // The flown pilot is left out, as they have no record. Retiring leaves the ship to the
            // player and moves the ore to the hangar, so neither total changes.
            if (pilot && pilot->docked) fleet().retire(id);
            break;
        case 8: fleet().undock(id); break;
        case 9:
            if (AltShip* ship = fleet().ship_of(id)) {
                // Booked before the death, because that empties the hold. A live ship belongs to a
                // pilot with a record, so pilot isn't null here.
                ore -= pilot->cargo_ore.get("Ferrite");
                ship->_die(nullptr);
            }
            break;
        case 10: (pilot ? pilot->cargo_ore : game().cargo_ore)["Ferrite"] += 10, ore += 10; break;
        case 11:
            // Act 11 comes up once in twelve steps and a fifth of those get past this line, so
            // about one step in sixty saves and loads.
            if (i % 5 > 0) break;
            game().save_game();
            restart();
            break;
        }
        step();
        // A set drops doubles: three records and the flown ship must give four different ships,
        // and three would mean that two pilots share one.
        std::set<int> flown{game().active_ship};
        for (const auto& other : fleet().alts) flown.insert(other->ship);
        ASSERT_EQ(flown.size(), fleet().alts.size() + 1) << "two in one ship after act " << act;
        for (const int uid : flown) ASSERT_TRUE(game().find_ship(uid)) << "act " << act;
        ASSERT_EQ(game().ships.size(), owned) << "act " << act;
        ASSERT_EQ(all_ore(), ore) << "act " << act;
        ASSERT_TRUE(ok(game().player)) << "act " << act;
        ASSERT_LE(fleet().count(), Multibox::MAX_PILOTS);
    }
}

TEST_F(MultiboxTest, WhoIsDockedAtAStructureLaunchesBeforeItGoes) {
    game().structures.push_back({.uid = 1, .type = "outpost", .system = "Halcyon", .name = "Post"});
    AltRecord& pilot = join("Mira");
    // Post is both where Mira is docked and her home, so taking it down must put right both.
    pilot.station = pilot.home_station = "Post";
    pilot.mode = FleetMode::HOLD;
    undock();
    fly("ox");
    // So far the structure is just an entry in a list; entering the system puts it into the world,
    // where find_obj() can find it.
    game().enter_system("Halcyon");
    SpaceObject& post = *game().find_obj("Post", ObjectKind::STATION);
    put_near(post, 100);
    Structures::unanchor(game(), &post);
    EXPECT_FALSE(pilot.docked) << last_message();
    EXPECT_EQ(pilot.home_station, "Meridian Trade Hub");

    pilot.docked = true; // as a damaged save may tell
    // Now the record says docked though its structure is gone. Taking the pilot over must still
    // end in a station that exists.
    game().structures.clear();
    const int id = pilot.id;
    switch_to(id);
    EXPECT_EQ(game().docked_station_name, "Meridian Trade Hub");
}

TEST_F(MultiboxTest, DamagedRecordsAreMended) {
    const int mine = game().active_ship, theirs = join("Theirs").ship;
    // Of the eight entries, 7 is no record and is skipped. Seven are left, but the fleet takes six
    // pilots with the flown one, so five are kept. Among them ids and ships are claimed twice, and
    // the first one claims the ship that the player flies.
    Json saved;
    parse_json(strf(R"({"active_id": 3, "next_id": -5, "active_mode": "sleep", "active_pos": [1, 2], "alts": [
        {"id": 3, "ship": %d, "system": "Nowhere", "station": "Lost", "home_system": "Gone", "docked": false},
        7, {"id": 4, "ship": %d, "system": "Halcyon", "docked": false, "pos": [1e99, "x", 5], "hp": [9, -1, 0.5, 1]},
        {"id": 4, "ship": %d, "focus": 8, "cargo_ore": {"Ferrite": -3, "Cobaltine": 2}}, {}, {}, {}, {}]})",
                    mine, theirs, theirs),
               saved);
    fleet().from_save(saved);
    EXPECT_EQ(fleet().count(), Multibox::MAX_PILOTS);
    EXPECT_EQ(fleet().active_mode, FleetMode::FOLLOW);
    EXPECT_FALSE(fleet().active_pos);
    // Starts with the id and ship of the flown pilot, so a record that shares one of them fails to
    // insert as well.
    std::set<int> ids{fleet().active_id}, ships{mine};
    for (const auto& pilot : fleet().alts) {
        EXPECT_TRUE(ids.insert(pilot->id).second);
        EXPECT_TRUE(ships.insert(pilot->ship).second);
        EXPECT_TRUE(game().find_ship(pilot->ship));
    }
    const AltRecord &first = *fleet().alts[0], &second = *fleet().alts[1], &third = *fleet().alts[2];
    // Nowhere isn't a system, so this pilot ends up docked in Halcyon, although the record says in
    // space.
    EXPECT_TRUE(first.docked);
    EXPECT_EQ(first.system, "Halcyon");
    // The first to claim a ship keeps it; the third record named the same one and had to get
    // another.
    EXPECT_EQ(second.ship, theirs);
    // Values out of range are cut to the limit: a shield of 9 becomes 1, and 1e99 at most 1e7.
    EXPECT_EQ(second.hp->shield, 1);
    EXPECT_LE(second.pos->x, 1e7);
    // The count of -3 is dropped as a whole, while the good entry beside it stays.
    EXPECT_EQ(third.cargo_ore, (ItemCounts{{"Cobaltine", 2}}));
}

// ---- flying by themselves

TEST_F(MultiboxTest, FollowersCircleThePlayerAndFollowIntoWarp) {
    AltRecord& other = join("Mira");
    undock();
    run_for(20);
    EXPECT_LT(flying(other).surface_distance_to(ship()), 400);
    SpaceObject& gate = nearest("gate");
    game().cmd_warp(&gate);
    // Mira gets no order of her own: the warp command goes to the player, and following has to
    // carry it over to her.
    ASSERT_TRUE(run_until([&] { return flying(other).is_warping(); }, 30));
    ASSERT_TRUE(run_until([&] { return ship().nav == Nav::STOP && !flying(other).is_warping(); }, 120));
    EXPECT_LT(flying(other).surface_distance_to(gate), 500);
}

TEST_F(MultiboxTest, AssistantsDefendThePlayerAndShootWhatThePlayerAimsAt) {
    const Fit guns{"pulse_laser_1", "pulse_laser_1"};
    AltRecord &assists = join("Assists", "wren", guns), &follows = join("Follows", "wren", guns);
    assists.mode = FleetMode::ASSIST;
    undock();
    go_to_lawless_space();
    // The player came here alone, so the records are moved by hand. Leaving and entering then
    // makes the live ships anew from them.
    for (AltRecord* pilot : {&assists, &follows}) pilot->system = game().current_system;
    fleet().on_leave_system();
    fleet().on_enter_system(game().current_system);
    for (AltRecord* pilot : {&assists, &follows}) flying(*pilot).set_position(ship().position() + Vec3(0, 60, 0));
    Ship &first = pirate(100), &second = pirate(150);

    ship().take_damage(1, &first);
    ASSERT_TRUE(run_until([&] { return flying(assists).active_target == &first; }, 20));
    EXPECT_TRUE(flying(follows).locked.empty()) << "nobody shot at them";
    ASSERT_TRUE(lock(second));
    // What the player aims at goes before whoever shot at the player, so the assistant turns from
    // the first pirate to the second.
    ship().active_target = second;
    ASSERT_TRUE(run_until([&] { return flying(assists).active_target == &second; }, 20));

    // A follower does fight back, but over a shot at their own ship.
    flying(follows).take_damage(1, &second);
    ASSERT_TRUE(run_until([&] { return flying(follows).active_target == &second; }, 20));
    // No step runs between the two readings, so a recharging shield can't blur the exact
    // comparison.
    const double whole = flying(follows).shield;
    flying(follows).take_damage(10, &ship());
    EXPECT_EQ(flying(follows).shield, whole) << "friends do no harm";
}

// The foe with the highest score is the one shot at. The jammer is the farthest at 900 and wins by
// its ewar alone; the hulk wins by 9000 points and mass 9; the frigate is nearest at 100, weakest
// and lightest.
TEST(AltShip, WeighsItsFoesByTheFocus) {
    const AltShip::Foe frigate{.away = 100, .points = 500, .mass = 1, .has_ewar = false},
        jammer{.away = 900, .points = 800, .mass = 2, .has_ewar = true},
        hulk{.away = 400, .points = 9000, .mass = 9, .has_ewar = false};
    const AltShip::Foe* all[] = {&frigate, &jammer, &hulk};
    const std::pair<FleetFocus, const AltShip::Foe*> cases[] = {
        {FleetFocus::CLOSEST, &frigate}, {FleetFocus::EWAR, &jammer},      {FleetFocus::WEAKEST, &frigate},
        {FleetFocus::TOUGHEST, &hulk},   {FleetFocus::SMALLEST, &frigate}, {FleetFocus::LARGEST, &hulk}};
    for (const auto& [focus, chosen] : cases)
        EXPECT_EQ(*std::ranges::max_element(
                      all, {}, [focus = focus](const auto* foe) { return AltShip::foe_score(focus, *foe); }),
                  chosen)
            << text_of(focus);
}

TEST_F(MultiboxTest, AMinerFillsItsHoldAndThenFollows) {
    AltRecord &miner = join("Miner", "wren", {"miner_1"}), &idle = join("Idle", "wren", {"pulse_laser_1"});
    miner.mode = idle.mode = FleetMode::MINE;
    undock();
    fleet().undock(miner.id);
    fleet().undock(idle.id);
    SpaceObject& rock = nearest("asteroid");
    flying(miner).set_position(rock.position() + Vec3(rock.radius + 500, 0, 0));
    flying(miner).velocity = Vec3(0);
    ASSERT_TRUE(run_until([&] { return miner.cargo_ore.size() > 0; }, minutes(3)));
    EXPECT_TRUE(was_told("Idle has no mining lasers fitted - now following you"));
    EXPECT_EQ(idle.mode, FleetMode::FOLLOW);

    // A pirate in reach must not stop the mining, since this ship has no weapon to turn to.
    Ship& attacker = pirate(0);
    attacker.set_position(flying(miner).position() + Vec3(0, 400, 0));
    flying(miner).take_damage(1, &attacker);
    run_for(2);
    EXPECT_TRUE(flying(miner).modules[0].active) << "it has nothing to fight with";
    attacker.remove_quietly();

    const double room = fleet().cargo_free(miner);
    // Fills the hold until a little over 1.05 is free. With 21.2 free and 0.5 per ore, (21.2 -
    // 1.05) / 0.5 = 40.3 is cut to 40, which leaves 1.2. Rounding down keeps the test itself from
    // overfilling the hold.
    miner.cargo_ore["Ferrite"] += static_cast<long long>((room - 1.05) / GameData::item_volume("Ferrite"));
    ASSERT_TRUE(run_until([&] { return miner.mode == FleetMode::FOLLOW; }, minutes(3)));
    // The last load must be cut to what fits; the tiny negative only allows for rounding.
    EXPECT_GE(fleet().cargo_free(miner), -1e-6);
    EXPECT_TRUE(was_told("Miner: cargo hold full of ore - now following you"));
    // Makes sure that the miner starts far away, so that being within 300 a minute later means a
    // real return.
    ASSERT_GT(flying(miner).surface_distance_to(ship()), 10000);
    EXPECT_TRUE(run_until([&] { return flying(miner).surface_distance_to(ship()) < 300; }, minutes(1)));
}

TEST_F(MultiboxTest, ALostPilotWakesUpAtHomeInsured) {
    AltRecord& pilot = join("Mira", "mule");
    // Copied, because pilot.ship names the new ship after the loss.
    const int lost = pilot.ship;
    undock();
    pilot.cargo_ore["Ferrite"] = 5;
    pilot.cargo_items["pulse_laser_1"] = 1;
    const long long credits = game().credits, price = GameData::SHIPS["mule"].price;
    flying(pilot).take_damage(1e9, &pirate(50));
    step();
    EXPECT_TRUE(was_told(strf("Mira's %s was destroyed! They wake up in a fresh Settler at Meridian Trade Hub.",
                              GameData::item_name("mule"))));
    EXPECT_TRUE(pilot.docked);
    EXPECT_TRUE(pilot.cargo_ore.empty() && pilot.cargo_items.empty());
    EXPECT_EQ(game().find_ship(lost), nullptr);
    EXPECT_EQ(game().find_ship(pilot.ship)->type, "wren");
    // The insurance pays 40 percent of the hull's price, cut to whole credits: a price of 1001
    // would give 400.
    EXPECT_EQ(game().credits - credits, static_cast<long long>(0.4 * price));
    restart();
    // The test asks for no save before the restart, so the loss must have been saved by itself.
    EXPECT_EQ(game().credits - credits, static_cast<long long>(0.4 * price)) << "it was saved";
}

// ---- who joins and who leaves

TEST_F(MultiboxTest, ACopyIsPaidForOrReplacedByAFreeShip) {
    const FlightEntry copied{.type = "wren", .fitting = {"pulse_laser_1"}, .drones = {}};
    const long long cost = copy_cost(copied), credits = game().credits;
    ASSERT_GT(cost, 0);
    const AltRecord* rich = fleet().add_with_ship({.name = "Rich"}, copied, "Clone");
    EXPECT_EQ(game().credits, credits - cost);
    EXPECT_EQ(game().find_ship(rich->ship)->fitting, copied.fitting);

    // One credit short. The pilot joins all the same, in a free ship and without a charge.
    game().credits = cost - 1;
    const AltRecord* poor = fleet().add_with_ship({.name = "Poor"}, copied, "Clone");
    EXPECT_EQ(game().credits, cost - 1);
    EXPECT_EQ(game().find_ship(poor->ship)->type, "wren");
    EXPECT_THAT(last_message(), StartsWith("Poor flies a free Settler instead (a copy of the Settler costs "));
    EXPECT_EQ(fleet().copy_refusal({}), "no ship on file");
    EXPECT_THAT(fleet().copy_refusal({.type = "bastion"}), StartsWith("you don't hold the license"));

    // With the flown pilot, Rich and Poor already in, three more make the six that fit.
    for (int i = 0; !fleet().is_full(); ++i) join(strf("More %d", i));
    EXPECT_EQ(fleet().add_pilot({.name = "Late"}), nullptr);
    EXPECT_EQ(last_message(), "Your fleet is full (6 pilots)");
}

// A clone gets the next number even when no name is taken, and II counts on to III instead of
// becoming II II. Names end at 24 letters, so the long one loses its last three to make room for
// the space and II. Umlauts count as one letter each, though they take two bytes.
TEST(PilotFiles, ClonesAreNumbered) {
    const struct {
        const char* name;
        std::vector<std::string> taken;
        const char* next;
    } cases[] = {
        {"Mara Quell", {"Mara Quell"}, "Mara Quell II"},
        {"Mara Quell", {"Mara Quell", "Mara Quell II"}, "Mara Quell III"},
        {"Mara Quell II", {"Mara Quell II"}, "Mara Quell III"},
        {"Abcdefghijklmnopqrstuvwx", {}, "Abcdefghijklmnopqrstu II"},
        {"Öööööööööööööööööööööööö", {}, "Ööööööööööööööööööööö II"},
    };
    for (const auto& c : cases) EXPECT_EQ(clone_name(c.name, c.taken), c.next);
}

TEST_F(MultiboxTest, ARetiredPilotComesBackFromTheirFile) {
    AltRecord& pilot = join("Rin O'Dell", "wren", {"miner_1"});
    pilot.pilot.born = 42;
    pilot.cargo_ore["Ferrite"] = 9;
    pilot.hp = ShipShares{.armor = 0.5};
    const int ship = pilot.ship, id = pilot.id;
    // Copied, since the record leaves the fleet with retire().
    const PilotRecord record = pilot.pilot;
    fleet().retire(id);
    EXPECT_EQ(fleet().count(), 1);
    EXPECT_EQ(game().hangar().get("Ferrite"), 9);
    EXPECT_TRUE(game().ship_here(*game().find_ship(ship)));
    // The damage goes along with the ship, so retiring is no free repair.
    EXPECT_EQ(game().find_ship(ship)->armor, 0.5);

    // The name is made of the pilot's name and born, with the space and the apostrophe turned into
    // underscores.
    const Path file = PilotFiles::folder() / "Rin_O_Dell_42.json";
    const auto pilots = PilotFiles::read(file);
    ASSERT_EQ(pilots.size(), 1u);
    EXPECT_EQ(pilots[0].pilot.name, record.name);
    EXPECT_EQ(pilots[0].pilot.look, record.look);
    // One module was fitted, yet the file gives an entry for each slot of the hull.
    EXPECT_EQ(pilots[0].ship.fitting.size(), GameData::slot_layout("wren").size());
    fleet().import_pilot(pilots[0].pilot, pilots[0].ship);
    EXPECT_TRUE(fleet().in_fleet(record));
    fleet().import_pilot(pilots[0].pilot, pilots[0].ship);
    EXPECT_EQ(fleet().count(), 2) << "nobody is there twice";
}

TEST_F(MultiboxTest, ARetiredPilotIsOnTheDiskBeforeTheSaveWithoutThem) {
    const int id = join("Rin").id;
    // Waits for earlier saves to end, so that none of them uses up the one file that the disk
    // still takes.
    game().finish_saving();
    const FailingDisk disk(FailingDisk::SYNC, 1); // the disk takes one more file
    fleet().retire(id);
    // The pilot's file came first and got through, so it is the save without them that fails. The
    // other way round, a full disk could leave the pilot in neither.
    EXPECT_FALSE(game().finish_saving());
}

TEST_F(MultiboxTest, StrangeFilesHoldNoPilotsAndDoNoHarm) {
    // Files that can't be read or hold something else give no pilot. Where the form is right but
    // the fields are of the wrong kind, the pilots still count: the one with multibox gives two,
    // the flown one and the object in alts, while the 3 there is skipped.
    const struct {
        const char* text;
        size_t pilots;
    } cases[] = {
        {"", 0},
        {"{\"system\": \"Hal", 0},
        {"[1, 2]", 0},
        {"{\"list\": []}", 0},
        {R"({"kt_pilot": 1, "pilot": 7, "ship": {"type": "syn_marauder", "fitting": 3}})", 1},
        {R"({"system": 5, "ships": {"uid": 1}, "multibox": {"alts": [3, {"pilot": [], "ship": "x"}]}})", 2},
        {R"({"ships": [{"uid": 1e300, "type": "wren", "fitting": ["no", 4]}], "active_ship": -9})", 1},
    };
    for (const auto& c : cases) {
        const Path file = user_file("strange.json");
        write_file(file, c.text);
        const auto pilots = PilotFiles::read(file);
        EXPECT_EQ(pilots.size(), c.pilots) << c.text;
        // The ship is dropped rather than guessed at, even where the file names a type.
        for (const auto& pilot : pilots) EXPECT_EQ(pilot.ship.type, "") << c.text;
    }
}

// ---- the window

TEST_F(MultiboxTest, RetiringTakesTwoPressesAndASwitchTakesTheFirstOneBack) {
    const int first = join("First").id, second = join("Second").id;
    key(Key::F9);
    ASSERT_TRUE(window().shown());
    const auto press = [&](std::string_view text, int number) {
        Button* found = labelled(window(), text, number);
        ASSERT_TRUE(found) << text;
        click(*found);
    };
    press("Retire", 0);
    EXPECT_EQ(window().retiring(), first);
    // First's button now says Confirm, so the first one that still says Retire is Second's.
    // Pressing it moves the question on to Second and retires nobody.
    press("Retire", 0);
    EXPECT_EQ(window().retiring(), second) << "the other one's button";
    press("Switch", 0);
    EXPECT_EQ(fleet().active_id, first);
    EXPECT_FALSE(labelled(window(), "Confirm"));
    // First is flown now and can't be retired, so number 0 is the pilot left behind and number 1
    // is Second.
    press("Retire", 1);
    press("Confirm", 0);
    EXPECT_FALSE(fleet().find(second));
    // The flown pilot can be given a mode too, which is kept in active_mode as there is no record
    // for it.
    press("Assist", 1);
    EXPECT_EQ(fleet().active_mode, FleetMode::ASSIST);
    key(Key::F9);
    EXPECT_FALSE(window().shown());
}

// A new player's way: from the first button into the seat of another pilot.
TEST_F(MultiboxTest, ANewPilotIsMadeAndFlownWithTheMouse) {
    key(Key::F9);
    // labelled() compares the whole text, so the spaces around it have to be there.
    click(*labelled(window(), " + Add pilot "));
    click(*labelled(hud().window<AddPilotWindow>(), " Choose ", 1));
    auto* screen = hud().find("PilotCreator");
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->as<PilotScreen>()->name_edit->text(), game().pilot.name + " II");
    click(*labelled(*screen->as<Control>(), "  Begin  "));
    ASSERT_EQ(fleet().count(), 2);
    // The number key picks by place in the fleet, so 2 is the pilot just made.
    key(Key::N2, false, true);
    EXPECT_EQ(game().pilot.name, "Capsuleer II");
}

} // namespace kt
