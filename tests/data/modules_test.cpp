/*
 * Checks how a table value turns into the value a pilot gets: bonuses of the hull, stretch by size
 * class, passive modules in the fit, and the charge, slot and hull rules around them. The tests
 * mix made-up hulls, which isolate one bonus, with ids from the real tables, which pin the lookup.
 * Unknown ids are tried throughout, since the lookups answer them with a neutral result. Expected
 * values are often written as products so that the factors stay visible.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;
using enum Bonus;
using testing::ElementsAre;

namespace {
// Fields not named keep their defaults, so a test hull has no influence beyond its bonuses and
// category. Designated initializers must follow the order of declaration in HullDef.
HullDef hull(HullCategory category, HullBonuses bonuses) { return {.bonuses = bonuses, .category = category}; }
} // namespace

TEST(HullBonuses, ActByTheEndingOfTheirKey) {
    // Laser capacitor use falls by the percentage: 25 gives 1 - 0.25 = 0.75, and 120 stops at 0
    // although the text still says -120%. Rate of fire divides instead, 1 / 1.25 = 0.8, because it
    // shortens the cycle. Plain CAP raises the value, 20 giving 1.2, so the key decides the
    // direction and not the sign alone. A negative percentage turns the effect around.
    const struct {
        Bonus key;
        int percent;
        double factor;
        const char* line;
    } cases[] = {
        {LASER_CAP, 25, 0.75, "-25% pulse laser capacitor use"},
        {LASER_CAP, 120, 0, "-120% pulse laser capacitor use"},
        {LASER_CAP, -10, 1.1, "+10% pulse laser capacitor use"},
        {LASER_ROF, 25, 0.8, "+25% pulse laser rate of fire"},
        {RAIL_RANGE, -25, 0.75, "-25% rail driver optimal & falloff"},
        {Bonus::CAP, 20, 1.2, "+20% capacitor capacity"},
    };
    for (const auto& c : cases) {
        const HullDef flown = hull(HullCategory::FRIGATES, {{c.key, c.percent}});
        EXPECT_DOUBLE_EQ(GameData::hull_mult(flown, c.key), c.factor) << c.line;
        EXPECT_THAT(GameData::hull_bonus_lines(flown), ElementsAre(c.line));
    }
    EXPECT_EQ(GameData::hull_bonus_desc("wren"), "+10% pulse laser damage · +10% capacitor recharge");
    // A missing bonus and an unknown hull both give 1, which leaves a product unchanged.
    EXPECT_EQ(GameData::hull_mult("cutter", LASER_DAMAGE), 1);
    EXPECT_EQ(GameData::hull_mult("no such hull", LASER_DAMAGE), 1);
    EXPECT_EQ(GameData::hull_bonus_desc("no such hull"), "");
}

TEST(SizeClasses, StretchRanges) {
    EXPECT_DOUBLE_EQ(GameData::base_lock_range("wren"), 2000);
    // Weapon range has a stretch of 1.4 even without a hull, while lock range starts from 1. The
    // 7.84 below is 5.6 * 1.4, the same pair of factors that the capital hull gets for its shock
    // radius in the next test.
    EXPECT_DOUBLE_EQ(GameData::weapon_range_class("hive_mother"), 4.2);
    EXPECT_DOUBLE_EQ(GameData::shock_radius_class("aviary"), 7.84);
    EXPECT_DOUBLE_EQ(GameData::weapon_range_class(""), 1.4);
    EXPECT_DOUBLE_EQ(GameData::lock_range_class(""), 1);
    EXPECT_DOUBLE_EQ(GameData::base_lock_range("no such hull"), 0);
}

// Every stat below is the table's value times what hull, size and fit make of it.
TEST(ModuleStats, AreTheValuesAsFlown) {
    const HullDef none = hull(HullCategory::OTHER, {});
    const HullDef frigate = hull(HullCategory::FRIGATES, {});
    // The pulse laser has 28 damage in the table, so 15% makes 28 * 1.15 = 32.2. Its optimal range
    // takes the bonus, 1.7 for the cruiser size and the general 1.4, while the cycle stays at 2.
    const HullDef cruiser = hull(HullCategory::CRUISERS, {{LASER_RANGE, 45}, {LASER_DAMAGE, 15}});
    // The damage bonus raises the lasting damage too, which is why dot is multiplied by both 1.3
    // and 1.2. The stack bonus does not show in dot; it only matters to dot_stacks().
    const HullDef corroder =
        hull(HullCategory::FRIGATES, {{CORROSION_DOT, 30}, {CORROSION_DAMAGE, 20}, {CORROSION_STACKS, 25}});
    const HullDef mender = hull(HullCategory::FRIGATES, {{REMOTE_SHIELD, 50}, {REMOTE_HOT, 20}});
    // The bomb takes both range bonuses and the size stretch on its range, but its radius stays at
    // 35. The shock radius grows with size and ignores AOE_RANGE. An EWAR_STRENGTH of 200 means
    // three times the strength, and the ECM result of 1.05 shows that it may pass 1.
    const HullDef spoiler =
        hull(HullCategory::CAPITALS,
             {{EWAR_STRENGTH, 200}, {NEUT_AMOUNT, 50}, {TCOMP_STRENGTH, 30}, {AOE_RANGE, 10}, {BOMB_RANGE, 20}});
    const struct {
        // A reference, so the hulls above must outlive this array.
        const HullDef& hull;
        const char *module, *stat;
        double value;
    } cases[] = {
        {cruiser, "pulse_laser_1", "optimal", 180 * 1.45 * 1.7 * 1.4},
        {cruiser, "pulse_laser_1", "damage", 32.2},
        {cruiser, "pulse_laser_1", "cycle", 2},
        {none, "pulse_laser_1", "optimal", 252},
        {none, "miner_1", "damage", 0},
        {frigate, "sensor_damp_1", "range", 1500},
        {corroder, "corrosion_s_1", "dot", 1.4 * 1.3 * 1.2},
        {corroder, "corrosion_s_1", "speed", 160},
        {mender, "regen_s_1", "hot", 2.8 * 1.5 * 1.2},
        {spoiler, "miner_1", "range", 1000},
        {spoiler, "bomb_s_1", "range", 650 * 1.1 * 1.2 * 8.7 * 1.4},
        {spoiler, "bomb_s_1", "radius", 35},
        {spoiler, "shock_s_1", "radius", 120 * 5.6 * 1.4},
        {spoiler, "energy_neut_1", "amount", 67.5},
        {spoiler, "nosferatu_1", "amount", 45},
        {spoiler, "stasis_web_1", "strength", 0.5},
        {spoiler, "sensor_damp_1", "strength", 0.9},
        {spoiler, "ecm_1", "strength", 0.35 * 3},
        {spoiler, "tracking_computer_1", "tracking_mult", 1.26},
        {spoiler, "tracking_computer_1", "cap", 4},
        {frigate, "tracking_computer_1", "damage_mult", 1.05},
        {frigate, "no such module", "damage", 0},
        {frigate, "pulse_laser_1", "no such stat", 0},
    };
    // Names that match no module or no stat are expected to give 0 rather than fail.
    for (const auto& c : cases)
        EXPECT_NEAR(GameData::module_stat(c.hull, c.module, from_text<Stat>(c.stat)), c.value, 1e-9)
            << c.module << " " << c.stat;
}

TEST(PassiveUpgrades, MultiplyWithoutDiminishing) {
    // Holds two equal amplifiers, an empty slot and an unknown id on purpose. The tracking
    // computer has a damage_mult of 1.05 of its own, yet the expected 1.12 * 1.12 leaves it out:
    // only passive modules count here.
    const Fit fit{"damage_amp_1", "",          "damage_amp_1",  "tracking_computer_1",
                  "siege_1",      "aoe_amp_1", "armor_plate_1", "junk"};
    EXPECT_DOUBLE_EQ(GameData::fit_bonus(fit, Stat::DAMAGE_MULT), 1.12 * 1.12);
    EXPECT_DOUBLE_EQ(GameData::fit_bonus(fit, Stat::ARMOR_ADD), 350);
    // An empty fit gives the neutral value of each sort, 1 for a factor and 0 for an addition.
    EXPECT_DOUBLE_EQ(GameData::fit_bonus({}, Stat::DAMAGE_MULT), 1);
    EXPECT_DOUBLE_EQ(GameData::fit_bonus({}, Stat::ARMOR_ADD), 0);

    // The fit is summed up once and the result handed to each module_stat() call. The laser gets
    // 28 * 1.2544 = 35.1232; the shock weapon gets 40 * 1.1 = 44, so the two damage amplifiers do
    // not reach area weapons.
    const PassiveBonuses passives = GameData::passive_bonuses(fit);
    EXPECT_NEAR(GameData::module_stat("", "pulse_laser_1", Stat::DAMAGE, passives), 35.1232, 1e-9);
    EXPECT_NEAR(GameData::module_stat("", "shock_s_1", Stat::DAMAGE, passives), 44, 1e-9);
    EXPECT_DOUBLE_EQ(GameData::module_stat("", "shield_booster_1", Stat::AMOUNT, passives), 60);
}

TEST(Slots, FollowTheModuleAndTheHull) {
    const struct {
        const char* module;
        Slot slot;
    } cases[] = {
        {"siege_1", Slot::HIGH},
        {"remote_armor_s_1", Slot::HIGH},
        {"energy_neut_1", Slot::HIGH},
        {"drone_link_1", Slot::HIGH},
        {"probe_launcher_1", Slot::HIGH},
        {"shield_amp_em_1", Slot::MID},
        {"omni_link_1", Slot::MID},
        {"stasis_web_1", Slot::MID},
        {"shield_hardener_em_1", Slot::MID},
        {"damage_amp_1", Slot::LOW},
        {"armor_hardener_em_1", Slot::LOW},
        {"armor_membrane_em_1", Slot::LOW},
        {"", Slot::NONE},
        {"no such module", Slot::NONE},
    };
    // The slot follows from the module alone. An empty or unknown id has no slot, so NONE must be
    // handled by callers.
    for (const auto& c : cases) EXPECT_EQ(GameData::module_slot(c.module), c.slot) << c.module;
    using enum Slot;
    // Slots are listed high, mid, low; ElementsAre checks the order as well as the number.
    EXPECT_THAT(GameData::slot_layout("wren"), ElementsAre(HIGH, HIGH, MID, MID, LOW, LOW));
    EXPECT_THAT(GameData::slot_layout("cutter"), ElementsAre(HIGH));
}

TEST(Slots, CapitalModulesNeedTheRightHull) {
    // The four flags stand for one sample hull of each class, in the order used below. An unknown
    // module fits everywhere and has no label, so a positive answer does not prove that the module
    // exists.
    const struct {
        const char* module;
        bool frigate, carrier, supercarrier, dreadnought;
        const char* label;
    } cases[] = {
        {"siege_1", false, false, false, true, "Dreadnoughts only"},
        {"cap_laser_1", false, false, true, true, "Dreadnoughts and supercarriers"},
        {"remote_armor_xl_1", false, true, true, true, "Capital hulls only"},
        {"bomb_c_2", true, true, true, true, ""},
        {"no such module", true, true, true, true, ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::module_fits_hull(c.module, "wren"), c.frigate) << c.module;
        EXPECT_EQ(GameData::module_fits_hull(c.module, "aviary"), c.carrier) << c.module;
        EXPECT_EQ(GameData::module_fits_hull(c.module, "eyrie"), c.supercarrier) << c.module;
        EXPECT_EQ(GameData::module_fits_hull(c.module, "stampede"), c.dreadnought) << c.module;
        EXPECT_EQ(GameData::fits_label(c.module), c.label);
    }
}

TEST(Charges, BelongToTheModulesOfTheirType) {
    // NONE means that the module takes no charges. The damage type of a weapon does not settle
    // this: syn_rail is loaded, pirate_rail is not.
    const struct {
        const char* module;
        WeaponType type;
    } cases[] = {
        {"rail_1", WeaponType::RAIL},
        {"syn_rail", WeaponType::RAIL},
        {"pirate_rail", WeaponType::NONE},
        {"pulse_laser_1", WeaponType::NONE},
        {"conduit_s_1", WeaponType::NONE},
        {"bomb_s_1", WeaponType::BOMB},
        {"npc_bomb", WeaponType::NONE},
        {"siege_1", WeaponType::SIEGE},
        {"cap_booster_1", WeaponType::CAPBOOSTER},
        {"off_vey_capbooster", WeaponType::CAPBOOSTER},
        {"no such module", WeaponType::NONE},
    };
    for (const auto& c : cases) EXPECT_EQ(GameData::weapon_ammo_type(c.module), c.type) << c.module;
    // The order of the charges is part of the expectation, so moving rows in the ammo table can
    // break this test.
    EXPECT_THAT(GameData::ammo_of_type(WeaponType::RAIL),
                ElementsAre("slug_iron", "slug_tungsten", "slug_sabot", "slug_plasma"));
    EXPECT_THAT(GameData::ammo_of_type(WeaponType::JUMP), ElementsAre("jump_fuel"));
    EXPECT_TRUE(GameData::ammo_of_type(WeaponType::LASER).empty());
}
