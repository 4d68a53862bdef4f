/*
 * Checks how a cloned pilot gets a free name, and how pilots are read from files whose contents
 * are broken or of the wrong types.
 */
#include "game/fleet/pilot_files.h"

#include "game/pilot.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

// A numeral already at the end is raised, not followed by another. Names stay within 24
// characters, so a full one loses its last three to make room for " II". The cut counts
// characters, not bytes, or the name in two-byte letters would come out far shorter.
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

TEST_F(FleetTest, StrangeFilesHoldNoPilotsAndDoNoHarm) {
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
    // Text that can't be parsed, or holds nothing of a pilot, gives none. Wrong types inside a
    // pilot's data still give a pilot, but one with an empty ship type.
    for (const auto& c : cases) {
        const Path file = user_file("strange.json");
        write_file(file, c.text);
        const auto pilots = PilotFiles::read(file);
        EXPECT_EQ(pilots.size(), c.pilots) << c.text;
        for (const auto& pilot : pilots) EXPECT_EQ(pilot.ship.type, "") << c.text;
    }
}

} // namespace kt
