/*
 * Pins down the state a game comes up in: a first start, a newly made pilot and a return to a
 * saved game. The tests share one pattern. They change the running game, sometimes save it, call
 * `restart()` and then look at the game that comes up, so both the saving and the loading have to
 * be right for them to pass. `game()` is asked for again after a restart, because what was reached
 * through the earlier one may be gone.
 */
#include "tests/game/game_test.h"

#include <set>

#include "engine/base/random.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/characters.h"
#include "game/core/pilot_creator.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"
#include "sim/stargate.h"

namespace kt {

TEST_F(GameTest, AFirstStartIsDockedInHalcyonInASmallShip) {
    const SpaceGame& g = game();
    EXPECT_TRUE(g.is_docked() && g.ships.aboard);
    EXPECT_EQ(g.pilot.system, "Halcyon");
    EXPECT_EQ(g.travel.docked_at->display_name, "Meridian Trade Hub");
    EXPECT_EQ(g.account.credits, 5000);
    EXPECT_TRUE(g.account.journal.empty());
    EXPECT_EQ(ship().display_name, "Your Settler");
    EXPECT_EQ(g.flown().fitting, Fit({"pulse_laser_1", "miner_1", "", "", "", ""}));
    EXPECT_EQ(game().stores.hangar(), PilotCreator::BASE_HANGAR);
    EXPECT_TRUE(g.pilot_pending);

    // The flag has to outlive a restart, or a player who quits before making a pilot would be left
    // with the unnamed one.
    restart(); // closed before the pilot was made
    EXPECT_TRUE(game().pilot_pending);
}

TEST_F(GameTest, EveryNewPlayerIsOfferedAnotherName) {
    std::set<std::string> offered;
    for (int i = 0; i < 4; ++i) {
        // With the same seed before each round, four different names can't come from dice that
        // simply rolled on from the round before.
        visual_dice().seed(0); // as in a program that has just begun
        restart();
        offered.insert(PilotCreator::random_name());
    }
    EXPECT_EQ(offered.size(), 4);
}

TEST_F(GameTest, AnOriginGivesAPlaceAndAKit) {
    const struct {
        const char *origin, *system, *station;
        int credits, miners, items;
        const char* region;
    } cases[] = {
        {"core", "Halcyon", "Meridian Trade Hub", 10000, 1, 3, "core"},
        {"reach", "Calder", "Calder Refinery", 6000, 1, 5, "reach"},
        {"ashen", "Cinder", "Cinder Ore Exchange", 5000, 2, 4, "ashen"},
        {"veil", "Thessaly", "Thessaly Naval Shipyards", 5000, 1, 6, "veil"},
        {"", "Halcyon", "Meridian Trade Hub", 10000, 1, 3, "core"},
    };
    // An empty origin, the last case, has to end exactly like "core": Halcyon, 10,000 credits and
    // three kinds of items.
    for (const auto& c : cases) {
        Characters::switch_to(game(), "");
        step();
        step();
        game().begin_as("Ada Voss", {3, 1}, c.origin);
        restart();
        // Taken only after the restart, so the checks see what was saved and loaded and not what
        // `begin_as` left in memory.
        SpaceGame& g = game();
        EXPECT_EQ(g.pilot.who.name, "Ada Voss");
        EXPECT_EQ(g.pilot.who.look, (PilotLook{3, 1}));
        EXPECT_FALSE(g.pilot_pending);
        EXPECT_EQ(g.pilot.system, c.system);
        EXPECT_EQ(g.travel.docked_at->display_name, c.station);
        EXPECT_EQ(g.pilot.home_station, c.station);
        EXPECT_EQ(g.account.credits, c.credits);
        EXPECT_EQ(g.stores.hangar().get("miner_1"), c.miners);
        EXPECT_EQ(g.stores.hangar().size(), c.items);
        EXPECT_EQ(g.stores.hangars.size(), 1u) << "nothing is left where the character was made";
        EXPECT_TRUE(g.account.journal.empty());
    }
}

TEST_F(GameTest, AGameThatWasPlayedKeepsEverythingWhenItsPilotIsMade) {
    // One purchase is enough to count as having played. From here on `begin_as` may only clear the
    // pending flag: "reach" would otherwise move the pilot to Calder and swap the hangar for that
    // origin's kit.
    game().trade.buy_module("miner_1");
    const ItemCounts owned = game().stores.hangar();
    game().begin_as("Ada Voss", {}, "reach");
    restart();
    EXPECT_FALSE(game().pilot_pending);
    EXPECT_EQ(game().pilot.system, "Halcyon");
    EXPECT_EQ(game().stores.hangar(), owned);
    EXPECT_EQ(game().account.journal.size(), 1u) << "and the credits that are left";
}

TEST_F(GameTest, APilotWhoWalksTheStationStillDoesAfterARestart) {
    game().ships.leave();
    // The second round starts from a state that was itself loaded, so it fails if loading drops
    // what the next save needs.
    for (int i = 0; i < 2; ++i) {
        restart();
        EXPECT_TRUE(game().is_docked());
        EXPECT_FALSE(game().ships.aboard);
    }
}

TEST_F(GameTest, AStartInSpaceIsNearAStationOrAGate) {
    const struct {
        const char *system, *near;
        ObjectKind kind;
    } cases[] = {
        {"Halcyon", "Meridian Trade Hub", ObjectKind::STATION},
        {"Calder", "Calder Refinery", ObjectKind::STATION}, // not the last station, which is in Halcyon
        {"Dusk", "Stargate (Kessel)", ObjectKind::GATE},
    };
    for (const auto& c : cases) {
        visit(c.system);
        put_near(*game().star_system.find(c.near, c.kind), 400);
        game().save();
        restart();
        EXPECT_FALSE(game().is_docked());
        // The ship was put 400 from the surface, and the limit of 401 leaves one unit for drift
        // and rounding.
        EXPECT_LT(ship().surface_distance_to(*game().star_system.find(c.near, c.kind)), 401);
    }
}

TEST_F(GameTest, AStartInSpaceLooksAsItDidAfterUndocking) {
    // Returns copies of both directions, so the pair taken before the restart stays valid once
    // that ship and camera are gone.
    const auto view = [&] { return std::pair(ship().forward(), game().camera_rig->camera.forward()); };
    game().travel.undock();
    step();
    const auto [course, sight] = view();
    game().save();
    restart();
    // Between directions of length 1, a distance of 0.1 is an angle of just under 6 degrees.
    EXPECT_LT(distance(view().first, course), 0.1);
    EXPECT_LT(distance(view().second, sight), 0.1);
}

TEST_F(GameTest, ADockThatIsGoneIsReplaced) {
    game().pilot.station = game().pilot.home_station = "Burnt Out Hulk";
    game().save();
    restart();
    EXPECT_EQ(game().travel.docked_at->display_name, "Meridian Trade Hub");

    // Builds on the first half: the pilot is docked in Halcyon again, and is now put on foot in a
    // system where no station can take them in. The start has to fall back to space near the gate,
    // aboard the ship, with the base still at the hub.
    game().pilot.system = "Dusk"; // without any station
    game().ships.aboard = false;
    game().save();
    restart();
    EXPECT_FALSE(game().is_docked());
    EXPECT_TRUE(game().ships.aboard) << "nobody walks in space";
    EXPECT_EQ(game().pilot.base(), "Halcyon|Meridian Trade Hub") << "not where no dock is";
    EXPECT_LT(ship().surface_distance_to(nearest("gate")), 401);
}

} // namespace kt
