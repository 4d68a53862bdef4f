/*
 * Checks that a pilot can be read from any saved data, with defaults for what is missing, and that
 * each origin's region sells the basic modules for a first ship.
 */
#include "game/core/pilot_creator.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <set>

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

TEST(PilotCreator, ReadsFromAnything) {
    const Person usual = PilotCreator::default_pilot();
    const auto read = [](const char* text) {
        Json saved;
        parse_json(text, saved);
        return PilotCreator::from_save(saved);
    };
    EXPECT_EQ(read("[]").name, "Capsuleer");
    EXPECT_EQ(read(R"({"name": "X"})").name, "Capsuleer");
    const Person pilot = read(R"({"name": "  [b]Ada <Lace> {@x} \\ ", "look": {"hair": 7, "skin": -1}, "born": 5})");
    // Brackets, braces, angle brackets and the backslash are dropped and the ends trimmed. Choices
    // out of range wrap around, so a skin of -1 becomes 5 and not 0.
    EXPECT_EQ(pilot.name, "bAda Lace @x");
    EXPECT_EQ(pilot.look[2], 2);
    EXPECT_EQ(pilot.look[1], 5);
    EXPECT_EQ(pilot.look[6], usual.look[6]);
    EXPECT_EQ(pilot.born, 5);
    EXPECT_EQ(char_count(PilotCreator::clean_name(std::string(30, 'x'))), 24);
}

TEST(PilotCreator, OriginsSellWhatArmsAFirstShip) {
    for (const Origin& origin : PilotCreator::ORIGINS) {
        std::set<ModuleKind> sold;
        // A module counts only if players can fit it to the first hull and at least one region is
        // listed as selling it, whatever region_sells_module() says.
        for (const ModuleDef& module : GameData::MODULES)
            if (!module.npc && GameData::module_fits_hull(module, "wren") &&
                !GameData::regions_selling(GameData::Stock::MODULES, module.id).empty() &&
                GameData::region_sells_module(origin.region, module.id))
                sold.insert(module.kind);
        for (const ModuleKind kind : {ModuleKind::WEAPON, ModuleKind::BOOSTER})
            EXPECT_TRUE(sold.contains(kind)) << origin.id << " " << static_cast<int>(kind);
    }
}

} // namespace kt
