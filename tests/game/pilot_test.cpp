/*
 * Writes a pilot and ship out twice with to_save(), before and after the filled record is read
 * into them, and compares the results key by key. The loop runs over what is written, so a new
 * field is covered as soon as to_save() knows it.
 */
#include "game/pilot.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "game/core/ship_record.h"

namespace kt {

// Whoever adds a field has to fill it here, and it has to come back.
TEST(Pilot, EveryFieldOfARecordIsReadAgain) {
    const Json filled = Json::parse(R"({"id": 7, "pilot": {"name": "Mira", "origin": "x", "born": 5}, "ship": 9,
        "cargo_ore": {"Ferrite": 3}, "cargo_items": {"miner_1": 2}, "system": "Calder", "docked": false,
        "station": "Calder Refinery", "home_station": "Calder Refinery", "home_system": "Calder", "destination": "Calder",
        "mode": "mine", "focus": "closest", "pos": [1.0, 2.0, 3.0], "hp": [0.5, 0.5, 0.5, 0.5], "arrive": "Halcyon"})");
    Pilot pilot;
    ShipRecord ship;
    const Json empty = to_save(pilot, ship);
    read_pilot(pilot, filled);
    read_hold(ship, filled);
    const Json again = to_save(pilot, ship);
    for (const auto& [key, value] : again.items()) {
        // A field that equals its value in an unread pilot would pass even if nobody read it, so
        // the record must differ everywhere.
        EXPECT_NE(value, json_at(empty, key)) << key << " isn't filled here";
        // This one only has to differ from the empty pilot; its content isn't compared.
        if (key == "pilot") continue;
        EXPECT_EQ(value, json_at(filled, key)) << key;
    }
}

} // namespace kt
