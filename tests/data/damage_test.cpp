/*
 * Pins down how GameData turns damage and resistance data into figures and texts. The cases go
 * from damage shares through a hull's own resistances and the stacking of modules to effective hit
 * points, weak spots and descriptions. They read the game's real tables, so a change of balance
 * there can fail them. Unknown ids are passed on purpose, to fix what the lookups fall back to.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;

TEST(DamageProfiles, SumToOne) {
    // Shares are parts of the total: 1 and 3 of 4 make 0.25 and 0.75. Without a positive total
    // there is nothing to divide by, and the even profile stands in.
    EXPECT_EQ(GameData::damage_shares({.thermal = 1, .kinetic = 3}), (DamageProfile{.thermal = 0.25, .kinetic = 0.75}));
    EXPECT_EQ(GameData::damage_shares({}), GameData::OMNI);
    EXPECT_EQ(GameData::damage_shares({.em = -1}), GameData::OMNI);

    const DamageProfile slugs{.thermal = 0.4, .kinetic = 0.6};
    EXPECT_EQ(GameData::dmg_profile("no such item"), GameData::OMNI);
    EXPECT_EQ(GameData::dmg_profile("siege_fuel"), slugs);
    EXPECT_EQ(GameData::dmg_profile("drone_mining_1"), slugs);
    // With no ammunition named, the weapon has a profile of its own; a named one replaces it.
    EXPECT_EQ(GameData::weapon_profile("rail_1", ""), slugs);
    EXPECT_EQ(GameData::weapon_profile("rail_1", "slug_tungsten"), (DamageProfile{.kinetic = 0.75, .explosive = 0.25}));
}

TEST(DamageProfiles, ReadWithTheLargestShareFirst) {
    EXPECT_EQ(GameData::profile_text(GameData::dmg_profile("pulse_laser_1")), "EM 60% · Th 40%");
    EXPECT_EQ(GameData::profile_text(GameData::dmg_profile("pulse_laser_1"), true), "EM 60% · Thermal 40%");
    // Equal shares keep the order of the types, thermal before kinetic.
    EXPECT_EQ(GameData::profile_text(GameData::dmg_profile("slug_sabot")), "Th 50% · Kin 50%");
    EXPECT_EQ(GameData::profile_text(GameData::dmg_profile("slug_plasma")), "Th 70% · EM 30%");
    EXPECT_EQ(GameData::profile_text({}), "");
}

TEST(Resistances, StartFromLineHullOrFaction) {
    const struct {
        const char* hull;
        double shield_em, armor_em, hull_em;
    } cases[] = {
        {"wren", 0, 0.5, 0.33},     {"ember", 0, 0.6, 0.33},       {"hornet", 0, 0.55, 0.4},
        {"aegis", 0.05, 0.5, 0.33}, {"eyrie", 0.1, 0.5, 0.38},     {"mastodon", 0, 0.5, 0.48},
        {"cutter", 0, 0.3, 0.33},   {"hive_mother", 0, 0.5, 0.33}, {"no such hull", 0, 0.5, 0.33},
    };
    for (const auto& c : cases) {
        // An unknown hull gets the same row as "wren" rather than an empty table.
        const ResistTable table = GameData::hull_resists(c.hull);
        EXPECT_NEAR(table.shield.em, c.shield_em, 1e-9) << c.hull;
        EXPECT_NEAR(table.armor.em, c.armor_em, 1e-9) << c.hull;
        EXPECT_NEAR(table.hull.em, c.hull_em, 1e-9) << c.hull;
    }
    // What a hull adds is held between 0 and the cap: -0.2 on EM ends at 0, not below.
    const HullDef tough{.resists = {.shield = {.em = -0.2, .explosive = 0.6}}};
    EXPECT_EQ(GameData::hull_resists(tough).shield.explosive, GameData::RESIST_CAP);
    EXPECT_EQ(GameData::hull_resists(tough).shield.em, 0);
}

TEST(Resistances, OfModulesStackWithDiminishingReturns) {
    // The "wren" has no shield EM resistance of its own, so what comes back is due to the modules
    // alone.
    const auto shield_em = [](const Fit& fit, const Fit& running = {}) {
        return GameData::ship_resists("wren", fit, running).shield.em;
    };
    const double second = GameData::stack_penalty(1), third = GameData::stack_penalty(2);
    EXPECT_NEAR(second, 0.869, 0.0005);
    EXPECT_NEAR(third, 0.571, 0.0005);

    // The strongest counts in full and the next ones by rank: 0.3, then 0.25 * 0.869, then 0.2 *
    // 0.571, each taken from what the former let through. That makes about 0.515.
    const double three = 1 - (1 - 0.3) * (1 - 0.25 * second) * (1 - 0.2 * third);
    EXPECT_NEAR(shield_em({"shield_amp_em_1", "shield_amp_em_2"}, {"shield_hardener_em_1"}), three, 1e-12);
    // Slot order and empty slots must not matter, since the ranking goes by strength.
    EXPECT_NEAR(shield_em({"shield_amp_em_2", "", "shield_amp_em_1"}, {"shield_hardener_em_1"}), three, 1e-12);

    // A damage control comes on top, unpenalised, and only the first one.
    const Fit controlled{"damage_control_2", "shield_amp_em_1", "shield_amp_em_2", "damage_control_1"};
    EXPECT_NEAR(shield_em(controlled, {"shield_hardener_em_1"}), 1 - (1 - three) * (1 - 0.125), 1e-12);

    // Hardeners count only while they run, in the fit or not.
    const Fit hardeners(8, "shield_hardener_em_2");
    EXPECT_EQ(shield_em(hardeners), 0);
    EXPECT_GT(shield_em({}, {"shield_hardener_em_2"}), 0.3);
    EXPECT_EQ(GameData::fit_hardeners(hardeners).size(), 8);

    // Even with penalties three of these would reach about 0.967, so the 0.95 is the cap at work.
    const ModuleDef wall{.kind = ModuleKind::PASSIVE, .resist = {.shield = all_types(0.8)}};
    EXPECT_EQ(GameData::ship_resists("wren", std::vector{&wall, &wall, &wall}).shield.em, 0.95);
}

TEST(Resistances, TellEffectiveHitPointsAndTheWeakSpot) {
    const ResistTable base = GameData::BASE_RESISTS;
    EXPECT_DOUBLE_EQ(GameData::layer_resist(base, Layer::SHIELD, {.thermal = 0.5, .kinetic = 0.5}), 0.3);
    const ResistTable walls{.shield = all_types(0.99), .armor = all_types(0.5)};
    // Each layer is its points divided by what gets through. The shield's 0.99 is cut to 0.95, so
    // 100 / 0.05 = 2000; the armor gives 100 / 0.5 = 200, and the bare hull 100.
    EXPECT_DOUBLE_EQ(GameData::ehp(100, 100, 100, walls), 2000 + 200 + 100);

    const struct {
        const char* faction;
        DamageType weakest;
    } cases[] = {
        {"syndicate", DamageType::EM},       {"freebooters", DamageType::THERMAL}, {"hive", DamageType::KINETIC},
        {"covenant", DamageType::EXPLOSIVE}, {"no such faction", DamageType::EM},
    };
    for (const auto& c : cases)
        EXPECT_EQ(GameData::weakest_type(GameData::faction_resists(c.faction)), c.weakest) << c.faction;
    // With all types equal the first one, EM, is the answer.
    EXPECT_EQ(GameData::weakest_type({}), DamageType::EM);
    EXPECT_EQ(GameData::faction_damage("no such faction"), GameData::OMNI);
}

TEST(Resistances, OfModulesReadByLayer) {
    const struct {
        ResistTable resist;
        const char* text;
    } cases[] = {
        {{}, ""},
        {{.shield = {.em = 0.3}}, "+30% shield EM resist"},
        {{.shield = {.em = 0.2, .thermal = 0.25}}, "+20% shield EM resist · +25% shield Thermal resist"},
        {GameData::MODULES["damage_control_1"].resist, "+7.5% shield resists · +10% armor resists · +40% hull resists"},
    };
    // A layer with the same value for all types is told once, as in "shield resists"; otherwise
    // each type gets its own entry.
    for (const auto& c : cases) EXPECT_EQ(GameData::resist_desc({.resist = c.resist}), c.text);
}
