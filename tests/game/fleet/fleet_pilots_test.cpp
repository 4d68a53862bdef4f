/*
 * Checks how a pilot joins and leaves the fleet. The tests cover a paid copy of a ship and its
 * free replacement, a full fleet, and the way out through retire() into a file and back through
 * import_pilot(). The last test pins down the order of writes, with the pilot's file before the
 * save.
 */
#include "game/account.h"
#include "game/fleet/pilot_files.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/stores.h"
#include "tests/engine/base/failing_disk.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, ACopyIsPaidForOrReplacedByAFreeShip) {
    const ShipRecord copied{.type = "wren", .fitting = {"pulse_laser_1"}, .drones = {}};
    const long long cost = copy_cost(copied), credits = game().account.credits;
    ASSERT_GT(cost, 0);
    const Pilot* rich = fleet().add_with_ship({.name = "Rich"}, copied, "Clone");
    EXPECT_EQ(game().account.credits, credits - cost);
    EXPECT_EQ(game().ships.find(rich->ship)->fitting, copied.fitting);

    // One credit short, so nothing is charged. The copied ship is a wren as well, so its type
    // can't tell the copy from the free ship; the unchanged credits and the message do.
    game().account.credits = cost - 1;
    const Pilot* poor = fleet().add_with_ship({.name = "Poor"}, copied, "Clone");
    EXPECT_EQ(game().account.credits, cost - 1);
    EXPECT_EQ(game().ships.find(poor->ship)->type, "wren");
    EXPECT_THAT(last_message(), StartsWith("Poor flies a free Settler instead (a copy of the Settler costs "));
    EXPECT_EQ(fleet().copy_refusal({}).text, "no ship on file");
    EXPECT_THAT(fleet().copy_refusal({.type = "bastion"}).text, StartsWith("you don't hold the license"));

    for (int i = 0; !fleet().is_full(); ++i) join(strf("More %d", i));
    EXPECT_EQ(fleet().add_pilot({.name = "Late"}), nullptr);
    EXPECT_EQ(last_message(), "Your fleet is full (6 pilots)");
}

TEST_F(FleetTest, ARetiredPilotComesBackFromTheirFile) {
    Pilot& pilot = join("Rin O'Dell", "wren", {"miner_1"});
    pilot.who.born = 42;
    ship_of(pilot).cargo_ore["Ferrite"] = 9;
    pilot.condition = ShipShares{.armor = 0.5};
    const int ship = pilot.ship, id = pilot.id;
    // Copied before retire() takes the pilot out of the fleet, so nothing below reads through the
    // reference.
    const Person record = pilot.who;
    fleet().retire(id);
    EXPECT_EQ(fleet().count(), 1);
    EXPECT_EQ(game().stores.hangar().get("Ferrite"), 9);
    EXPECT_TRUE(game().ships.is_here(*game().ships.find(ship)));
    EXPECT_EQ(game().ships.find(ship)->armor, 0.5);

    // The space and the apostrophe each become an underscore, and the value of born follows.
    const Path file = PilotFiles::folder() / "Rin_O_Dell_42.json";
    const auto pilots = PilotFiles::read(file);
    ASSERT_EQ(pilots.size(), 1u);
    EXPECT_EQ(pilots[0].pilot.name, record.name);
    EXPECT_EQ(pilots[0].pilot.look, record.look);
    EXPECT_EQ(pilots[0].ship.fitting.size(), GameData::slot_layout("wren").size());
    fleet().import_pilot(pilots[0].pilot, pilots[0].ship);
    EXPECT_TRUE(fleet().in_fleet(record));
    fleet().import_pilot(pilots[0].pilot, pilots[0].ship);
    EXPECT_EQ(fleet().count(), 2) << "nobody is there twice";
}

TEST_F(FleetTest, ARetiredPilotIsOnTheDiskBeforeTheSaveWithoutThem) {
    const int id = join("Rin").id;
    // Pending writes must end first, or an earlier save could use up the one file the disk still
    // takes. Then retire() spends it on the pilot, and the failure falls to the save.
    game().save_file.finish();
    const FailingDisk disk(FailingDisk::SYNC, 1); // the disk takes one more file
    fleet().retire(id);
    EXPECT_FALSE(game().save_file.finish());
}

} // namespace kt
