/*
 * Gives commands to the developer console and compares the answers word for word. run() listens to
 * the printed signal for the length of one command and takes the colour tags off, so that the
 * tables hold plain text. The commands of a test work on one running game, so their order matters:
 * later answers build on the credits, the place and the time scale that earlier ones left.
 * restart() then shows what was saved.
 */
#include "screen/dev/dev_console.h"

#include "game/account.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "tests/screen/screen_test.h"

namespace kt {

class ConsoleTest : public ScreenTest {
protected:
    // The last line that a command answers, without its colour.
    std::string run(std::string_view line) {
        std::string answer;
        DevConsole& console = *hud().console;
        console.printed.connect(&console, [&answer](std::string_view text) { answer = text; });
        console.run(line);
        // The listener writes to a local string, so it has to be gone before that string is.
        console.printed.disconnect(&console);
        // Removes the tags of these three colours and the closing tag. Other markup stays, which
        // is why the expected help text has its [b] and [lb].
        for (const std::string_view color : {DevConsole::C_OK, DevConsole::C_ERR, DevConsole::C_DIM})
            answer = replaced(answer, strf("[color=%s]", color), "");
        return replaced(answer, "[/color]", "");
    }
};

// The suffix multiplies before the fraction is cut: 1.5m is 1500000, while -1.9 becomes -1. Text
// that is not a number as a whole, such as "12 apples" or "+-5", gives 0, and 1e300 is held at
// 1000000000000000. In doubles 8.2 times a million comes out just below 8200000, so plain cutting
// would lose one there.
TEST(DevConsole, AmountsMayBeShort) {
    const struct {
        const char* text;
        long long amount;
    } cases[] = {{"250k", 250000}, {"1.5m", 1500000},
                 {"1_000", 1000},  {"-5k", -5000},
                 {"1,234", 1234},  {"+2B", 2000000000},
                 {"+-5", 0},       {"-1.9", -1},
                 {"1e3", 1000},    {"k", 0},
                 {"", 0},          {"nan", 0},
                 {"12 apples", 0}, {"1e300", 1000000000000000},
                 {"8.2m", 8200000}};
    for (const auto& c : cases) EXPECT_EQ(DevConsole::parse_amount(c.text), c.amount) << c.text;
}

TEST_F(ConsoleTest, EveryCommandAnswers) {
    const struct {
        const char *line, *answer;
    } cases[] = {
        {"MONEY", "Credits: 5,000 CR"},
        {"credits 1k", "Credits: 6,000 CR (+1,000)"},
        {"money -999b", "Credits: 0 CR (-999,000,000,000)"},
        {"setmoney 7", "Credits: 7 CR"},
        {"fly [b]", "Unknown command 'fly'. Type help for the list."},
        {"help tp", "[b]goto <system> [lb]station][/b]  Teleport to a system: docked at its first station if you were "
                    "docked, else in space"},
        {"help x", "No command 'x'"},
        {"help", "Toggle with ` or F12 · Tab completes · Up/Down history"},
        {"give Miner_1 2", "Gave 2 x Mining Beam I (hangar)"},
        {"give outpost_kit hangar", "Gave 1 x Outpost Anchoring Kit (cargo)"},
        {"give bp_miner_1", "Unlocked Mining Beam I Blueprint"},
        {"give miner_1 drones", "Mining Beam I is no drone"},
        {"give finch", "Unknown item 'finch'"},
        {"ship finch board", "Added Pebble #2 to your ship hangar"},
        {"ship enforcer", "enforcer is an NPC hull; it would be dropped from the save. Use spawn to fight it."},
        {"list Kits OUT", "1 kits"},
        {"list planets", "Usage: list <modules|drones|items|ores|kits|ships|systems> [lb]filter]"},
        {"bp slug_iron", "Unlocked Iron Slug Blueprint."},
        {"bp clear", "Cleared every blueprint unlock."},
        {"mats 1k", "Gave 1,000 of each material and 5 of each component (hangar)."},
        {"jobs", "No industry jobs running."},
        {"unlockships", "Every ship license granted: all 14 ship lines are unlocked"},
        {"spawn hive", "Undock first (or wait for the current jump to finish)."},
        {"timescale 100", "Time scale 20.00"},
        {"timescale fast", "Time scale: 20.00"},
        {"timescale 1", "Time scale 1.00"},
        {"goto calder refin", "Teleported to Calder, docked at Calder Refinery"},
        {"tp no where", "Unknown system 'no where'"},
        {"save", "Saved."},
        {"repair", "Ship fully repaired"},
        {"anchor", "0 structures brought online"},
    };
    // Runs the table from top to bottom in one game: 5,000 credits and 1,000 make 6,000, the huge
    // loss stops at 0, and setmoney leaves 7. The time scale is held at 20 and set back to 1
    // before the rest.
    for (const auto& c : cases) EXPECT_EQ(run(c.line), c.answer) << c.line;
    EXPECT_THAT(run("reveal"), StartsWith("Revealed "));
    EXPECT_THAT(run("pilots"), StartsWith("Ore market: "));
    EXPECT_NE(run("pilots here"), "");
    EXPECT_EQ(game().flown().type, "finch");
    // The table's "save" came after "setmoney 7" and the flight to Calder, so both must be there
    // again.
    restart();
    EXPECT_EQ(game().pilot.station, "Calder Refinery");
    EXPECT_EQ(game().account.credits, 7);
}

TEST_F(ConsoleTest, PiratesComeAndGoAtAWord) {
    undock();
    run("god on");
    step();
    EXPECT_TRUE(ship().invulnerable);
    EXPECT_EQ(run("spawn hive big"), "Unknown argument 'big' (tiers: frigate, destroyer, cruiser, battlecruiser, "
                                     "battleship, boss)");
    // The count of 99 is held at 50, and the finch makes 51. "killall 50" destroys all 51, so its
    // number is no count of ships.
    EXPECT_THAT(run("spawn hive boss 99"), StartsWith("Spawned 50: "));
    EXPECT_THAT(run("spawn finch"), StartsWith("Spawned 1: "));
    step();
    EXPECT_EQ(run("killall 1"), "Destroyed 0 hostiles");
    EXPECT_EQ(run("killall 50"), "Destroyed 51 hostiles");
    EXPECT_GT(game().account.credits, 5000);
    run("god");
    step();
    EXPECT_FALSE(ship().invulnerable);
    // God mode must clear the flag once when it ends, not at every step, or it would undo what
    // other code has set.
    ship().invulnerable = true; // by somebody else
    step();
    EXPECT_TRUE(ship().invulnerable);
    // Gives the ship an order and some speed, so that the teleport has something to stop.
    game().ship_orders.orbit(&nearest("station"), 50);
    run_for(2);
    EXPECT_EQ(run("goto Calder"), "Teleported to Calder, in space near Calder Refinery");
    EXPECT_EQ(ship().nav, Nav::STOP);
    EXPECT_EQ(ship().velocity, Vec3(0));
    EXPECT_EQ(run("dock"), "Docked at Calder Refinery");
}

TEST_F(ConsoleTest, WhatACommandDoesBeforeTheGameIsPlayedIsSaved) {
    // Leaves the game at its first question, paused. Commands have to work there too, and what
    // they change must reach the saved game.
    begins = false;
    restart();
    ASSERT_TRUE(app().tree().paused) << "the game asks who plays";
    run("setmoney 7");
    EXPECT_EQ(run("save"), "Saved.");
    restart();
    EXPECT_EQ(run("money"), "Credits: 7 CR");
}

TEST_F(ConsoleTest, DeveloperModeStays) {
    EXPECT_FALSE(hud().console->dev_mode());
    run("devmode");
    restart();
    EXPECT_TRUE(hud().console->dev_mode());
    EXPECT_EQ(run("devmode off"), "Dev mode OFF");
}

} // namespace kt
