/*
 * Walks the rows of GameData::MODULES and checks four sorts of rule: names and references, weapon
 * fields that must agree with each other, the second tier against the first, and numeric ranges.
 * The tests share nothing but that table, so they can run in any order. The tier comparison goes
 * through columns(), which flattens a row into named numbers; the others read the fields directly.
 * Checks use EXPECT where the loop can go on, so one run can report several bad rows, and ASSERT
 * where the lines after it depend on the result.
 */
#include <set>

#include <gmock/gmock.h>

#include "data/data.h"

// The modules as a whole. What a rule, a saved file or another table relies on must hold for every row.
namespace kt {

// The numbers of a module, with a price before all, so that two rows can be compared column by column.
static std::vector<std::pair<std::string_view, double>> columns(const ModuleDef& module) {
    std::vector<std::pair<std::string_view, double>> all{{"price", module.price}};
    // Walking the enum by index gives two rows the same stat order, which the comparison by
    // position relies on.
    for (size_t i = 0; i < count_of<Stat>(); ++i) {
        const auto stat = static_cast<Stat>(i);
        // Zero counts as absent and gets no column. A stat that is zero in one tier and set in the
        // other therefore gives lists of different length, or different names at the same
        // position.
        if (const double value = module.stat(stat)) all.push_back({text_of(stat), value});
    }
    return all;
}

TEST(ModuleTable, HoldsEveryModuleOnceUnderItsOwnName) {
    std::set<std::string_view> names;
    for (const ModuleDef& module : GameData::MODULES) {
        // insert() returns false in second when the name is already in the set, so the later of
        // two rows with the same name is the one reported.
        EXPECT_TRUE(names.insert(module.name).second) << module.id;
        EXPECT_TRUE(module.short_name.size() >= 3 && module.short_name.size() <= 13) << module.id;
        EXPECT_GT(module.price, 0) << module.id;
        // An id has to be unique across the ship, drone and ammo tables as well, not just among
        // the modules.
        EXPECT_FALSE(GameData::SHIPS.has(module.id) || GameData::is_drone(module.id) || GameData::is_ammo(module.id));
        // Only npc rows without a rarity are held to this price band; an npc row with a rarity may
        // cost more or less.
        if (module.npc && module.rarity == Rarity::NONE) {
            EXPECT_EQ(module.cap, 1) << module.id;
            EXPECT_TRUE(module.price >= 4000 && module.price <= 22000) << module.id;
        }
        // A filled icon is the id of another module. That lender has to be of the same kind and
        // must not be an npc module itself.
        if (!module.icon.empty()) {
            const ModuleDef& lender = GameData::MODULES[module.icon];
            EXPECT_EQ(lender.kind, module.kind) << module.id;
            EXPECT_FALSE(lender.npc) << module.id;
        }
    }
}

TEST(ModuleTable, WeaponsAreComplete) {
    for (const ModuleDef& module : GameData::MODULES) {
        if (module.kind != ModuleKind::WEAPON && module.kind != ModuleKind::AOE) continue;
        // The damage shares are fractions of one hit and must add up to 1. The tolerance is there
        // because sums of decimal fractions are rarely exact in binary.
        EXPECT_NEAR(module.dmg.sum(), 1, 1e-9) << module.id;
        EXPECT_GT(module.damage, 0) << module.id;
        EXPECT_GT(module.cycle, 0) << module.id;
        // Comparing two conditions with EXPECT_EQ means "exactly when": it fails if either holds
        // without the other. Here missile, the corrosion type and a positive dot must all come
        // together, so a new corrosion weapon needs all three.
        EXPECT_EQ(module.missile, module.wtype == WeaponType::CORROSION) << module.id;
        EXPECT_EQ(module.missile, module.dot > 0) << module.id;
        EXPECT_EQ(module.ramp_max > 0, module.wtype == WeaponType::CONDUIT) << module.id;
        // Zero tracking is required of missiles and area weapons and forbidden to all other
        // weapons in this loop.
        EXPECT_EQ(module.tracking == 0, module.missile || module.kind == ModuleKind::AOE) << module.id;
        EXPECT_EQ(module.sig > 0, module.aoe == AoeType::BOMB) << module.id;
    }
}

TEST(ModuleTable, TechTwoBeatsItsTwin) {
    // What a better module may lower: its use of capacitor and time, and the penalties of plates and bulkheads.
    const std::set<std::pair<std::string_view, std::string_view>> lower = {
        {"siege_2", "cap"},           {"mjd_2", "cycle"},
        {"mjd_2", "cooldown"},        {"mjd_2", "cap"},
        {"cap_booster_2", "cycle"},   {"armor_plate_2", "speed_mult"},
        {"bulkhead_2", "cargo_mult"},
    };
    for (const ModuleDef& second : GameData::MODULES) {
        if (!second.id.ends_with("_2")) continue;
        // Only the last character is replaced, so "siege_2" looks for "siege_1". The cast to
        // std::string is needed because a string_view cannot be joined with +.
        const std::string twin = std::string(second.id.substr(0, second.id.size() - 1)) + "1";
        const ModuleDef* first = GameData::MODULES.find(twin);
        // Must be ASSERT: the pointer is dereferenced right below, and find() gives null when
        // there is no twin.
        ASSERT_TRUE(first) << twin;
        EXPECT_EQ(first->size, second.size) << second.id;
        EXPECT_EQ(first->dread_only, second.dread_only) << second.id;
        const auto old_columns = columns(*first), new_columns = columns(second);
        // Equal length is needed before the loop indexes both lists with the same i.
        ASSERT_EQ(old_columns.size(), new_columns.size()) << second.id;
        EXPECT_GT(second.price, first->price) << second.id;
        for (size_t i = 0; i < new_columns.size(); ++i) {
            const auto& [column, value] = new_columns[i];
            ASSERT_EQ(column, old_columns[i].first) << second.id;
            // Listed columns must be strictly lower, while the rest may stay equal. A new module
            // whose second tier lowers a number fails here until its id and column are added to
            // the set.
            if (lower.contains({second.id, column}))
                EXPECT_LT(value, old_columns[i].second) << second.id << " " << column;
            else
                EXPECT_GE(value, old_columns[i].second) << second.id << " " << column;
        }
    }
}

TEST(ModuleTable, StaysInBalance) {
    enum Group { PLAYER, PIRATE };
    // Both ends are inclusive. A least of 0 also lets modules pass that lack the stat, such as a
    // weapon without DOT.
    const struct {
        Group group;
        ModuleKind kind;
        Stat stat;
        double least, most;
    } ranges[] = {
        {PLAYER, ModuleKind::WEAPON, Stat::CYCLE, 2, 8},      {PLAYER, ModuleKind::WEAPON, Stat::CAP, 1.5, 50},
        {PLAYER, ModuleKind::WEAPON, Stat::DAMAGE, 13, 780},  {PLAYER, ModuleKind::WEAPON, Stat::OPTIMAL, 170, 1300},
        {PLAYER, ModuleKind::WEAPON, Stat::FALLOFF, 0, 400},  {PLAYER, ModuleKind::WEAPON, Stat::TRACKING, 0, 0.5},
        {PLAYER, ModuleKind::WEAPON, Stat::SPEED, 0, 170},    {PLAYER, ModuleKind::WEAPON, Stat::DOT, 0, 13},
        {PLAYER, ModuleKind::AOE, Stat::CYCLE, 5, 14},        {PLAYER, ModuleKind::AOE, Stat::CAP, 3, 350},
        {PLAYER, ModuleKind::AOE, Stat::DAMAGE, 40, 1220},    {PLAYER, ModuleKind::AOE, Stat::RADIUS, 35, 360},
        {PLAYER, ModuleKind::AOE, Stat::RANGE, 0, 1760},      {PLAYER, ModuleKind::AOE, Stat::SPEED, 0, 150},
        {PLAYER, ModuleKind::EWAR, Stat::CAP, 0, 14},         {PLAYER, ModuleKind::EWAR, Stat::AMOUNT, 0, 45},
        {PLAYER, ModuleKind::EWAR, Stat::RANGE, 250, 1800},   {PIRATE, ModuleKind::WEAPON, Stat::DAMAGE, 12, 55},
        {PIRATE, ModuleKind::WEAPON, Stat::CYCLE, 1.5, 4},    {PIRATE, ModuleKind::WEAPON, Stat::OPTIMAL, 90, 550},
        {PIRATE, ModuleKind::WEAPON, Stat::FALLOFF, 80, 300}, {PIRATE, ModuleKind::WEAPON, Stat::TRACKING, 0.12, 0.7},
        {PIRATE, ModuleKind::EWAR, Stat::STRENGTH, 0, 2},     {PIRATE, ModuleKind::EWAR, Stat::RANGE, 450, 700},
    };
    for (const auto& range : ranges) {
        for (const ModuleDef& module : GameData::MODULES) {
            // Modules with a rarity are left out, so special finds may go beyond these ranges. The
            // npc flag decides which group a row belongs to.
            if (module.kind != range.kind || module.rarity != Rarity::NONE || module.npc != (range.group == PIRATE))
                continue;
            const double value = module.stat(range.stat);
            EXPECT_TRUE(value >= range.least && value <= range.most) << module.id << " " << text_of(range.stat);
        }
    }
}

} // namespace kt
