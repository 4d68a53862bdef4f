/*
 * Pins how GameData classifies, prices and describes items, and how Production draws icons for
 * materials and blueprints. One id space serves ores, modules, ammo, drones, hulls and blueprints,
 * so the same lookups are run over ids of many kinds, including unknown ones. Texts are compared
 * in full, separators and rounding included, or by their start where only the opening words
 * matter. The icon tests sample single pixels through expect_pixel(), which allows for rounding.
 */
#include <gmock/gmock.h>

#include "data/data.h"
#include "data/production.h"
#include "engine/render/image.h"

using namespace kt;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Item, KnowsWhatItIs) {
    // Ids are case-sensitive: Ferrite is an ore, ferrite is unknown. An unknown id falls back to
    // its own text as name, a volume of 5, a price of 0 and no tier. Prices are whole numbers, so
    // Ferrite's 1.5 CR in the item text sells for 2 here.
    const struct {
        std::string_view id, kind, name;
        double volume;
        long long sells_for;
        std::string_view tier;
    } cases[] = {
        {"Ferrite", "ore", "Ferrite", 0.1, 2, ""},
        {"ferrite", "unknown", "ferrite", 5, 0, ""},
        {"pulse_laser_1", "module", "Pulse Laser I", 5, 1250, ""},
        {"pulse_laser_2", "module", "Pulse Laser II", 5, 9000, "II"},
        {"cap_charge", "ammo", "Cap Booster Charge", 0.05, 12, ""},
        {"drone_light_2", "drone", "Light Scout Drone II", 5, 11000, "II"},
        {"npc_swarmling", "drone", "Hive Swarmling", 5, 1000, "F"},
        {"hive_heart", "loot", "Hive Mother Neural Core", 5, 90000, ""},
        {"citadel_kit", "kit", "Citadel Anchoring Kit", 8000, 3000000, ""},
        {"finch", "ship", GameData::SHIPS["finch"].name, 5, 0, ""},
        {"mat_void", "material", "Void Matrix", 0.05, 300, ""},
        {"bp_pulse_laser_1", "blueprint", "Pulse Laser I Blueprint", 0.1, 6250, "BP"},
        {"bp_wren", "unknown", "bp_wren", 5, 0, ""}, // nobody builds what is free
        {"", "unknown", "", 5, 0, ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::item_kind(c.id), c.kind) << c.id;
        EXPECT_EQ(GameData::item_name(c.id), c.name);
        EXPECT_EQ(GameData::item_volume(c.id), c.volume) << c.id;
        EXPECT_EQ(GameData::sell_price(c.id), c.sells_for) << c.id;
        EXPECT_EQ(GameData::tier(c.id), c.tier) << c.id;
    }
}

TEST(Item, IsRareOnlyAsLoot) {
    EXPECT_THAT(GameData::rare_modules(Rarity::DEADSPACE),
                ElementsAre("deadspace_dmg_amp", "deadspace_booster", "deadspace_plate"));
    // The second argument keeps only modules of the given factions, and no deadspace module
    // belongs to this one. Left out, as above, it filters nothing.
    EXPECT_THAT(GameData::rare_modules(Rarity::DEADSPACE, {"syndicate"}), IsEmpty());
    EXPECT_THAT(GameData::rare_modules(Rarity::FACTION, {"syndicate"}),
                ElementsAre("syn_rail", "syn_scram", "syn_dmg_amp"));
    EXPECT_EQ(GameData::tier("deadspace_plate"), "DS");
    EXPECT_EQ(GameData::tier("syn_rail"), "F");
    EXPECT_EQ(GameData::tier("off_kessran_amp"), "O");
    EXPECT_EQ(GameData::tier("pirate_rail"), "F");
    EXPECT_EQ(GameData::rarity_color("syn_rail"), GameData::RARITIES[Rarity::FACTION].color);
    // An item without a rarity gets the colour passed in as the fallback.
    EXPECT_EQ(GameData::rarity_color("rail_1", {0, 0, 0}), Color(0, 0, 0));
}

TEST(Structure, IsAnchoredInNullSecOnly) {
    // The limit itself counts as null-sec, so exactly 0.0 is enough. A system that isn't known is
    // refused.
    EXPECT_TRUE(GameData::can_anchor_in("Morrow Deep")); // 0.0
    EXPECT_FALSE(GameData::can_anchor_in("Halcyon"));
    EXPECT_FALSE(GameData::can_anchor_in("nowhere"));
}

TEST(ItemText, DescribesEveryKind) {
    // A module's text is its slot line, a line break and then its stats without any hull's
    // bonuses, hence 28 damage here and 30 on the wren further down. An unknown id gives an empty
    // text.
    const struct {
        std::string_view id, text;
    } cases[] = {
        {"Ferrite", "Ore · 0.10 m3 per unit · 1.5 CR per unit"},
        {"pulse_laser_1", "High slot module · Weapon\n"
                          "28 dmg / 2.0s  ·  optimal 2,520 m + 1,680 m falloff  ·  2.5 cap  ·  EM 60% · Th 40%"},
        {"hive_heart", "Salvage · sells for 90,000 CR"},
        {"mat_void", "Refined material · from Voidglass ore · 300 CR per unit · used in manufacturing"},
        {"bp_slug_iron", "Blueprint · makes 500 x Iron Slug per run · buy once, unlocked for good"},
        {"bp_pulse_laser_2", "Blueprint · makes 1 x Pulse Laser II per run · buy once, unlocked for good · rare"},
        {"nosuch", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(GameData::item_desc(c.id), c.text);

    const struct {
        std::string_view id, start;
    } starts[] = {
        {"siege_1", "High slot module · Siege module · dreadnoughts only\nx2.0 capital weapon damage"},
        {"cap_laser_1", "High slot module · Weapon · dreadnoughts and supercarriers\n"},
        {"remote_armor_xl_1", "High slot module · Remote\n"},
        {"syn_rail", "High slot module · Weapon · Faction (loot only)\n"},
        {"slug_sabot", "Rail ammo · -15% damage · +30% range · Th 50% · Kin 50% damage\n"},
        {"fighter_lance_1", "Capital Fighter · goes in a drone bay · carriers and supercarriers only\n"},
        {"outpost_kit", "Anchoring kit · 1,000 m3 · anchor in null-sec (0.0 and below)\n"},
        {"wren", "Frigate · "},
    };
    for (const auto& c : starts) EXPECT_THAT(GameData::item_desc(c.id), testing::StartsWith(c.start));
}

TEST(ItemText, ShowsModulesAsFlown) {
    // An empty hull gives the plain module, a named one applies its bonuses: 28 damage grows by a
    // tenth to 30.8 and is shown as 30, not 31. Only with a hull can the stasis web list its
    // strength against each category, since that depends on the webbing ship's mass. The
    // mendbeam's 36 armor in 6 s makes 6 HP/s, and +150% turns that into 15.
    const struct {
        std::string_view module, hull, text;
    } cases[] = {
        {"pulse_laser_1", "wren",
         "30 dmg / 2.0s  ·  optimal 2,520 m + 1,680 m falloff  ·  2.5 cap  ·  EM 60% · Th 40%"}, // 30.8, cut
        {"miner_1", "", "25 m3 / 6s  ·  range 10 km"},
        {"tracking_computer_1", "",
         "while active: +5% weapon damage · +15% weapon range · +20% tracking  ·  4 cap / 10s"},
        {"warp_stab_1", "", "-20% lock range · +1 warp core strength"},
        {"regen_s_1", "",
         "+10 shield to a locked friendly ship / 4s  ·  range 2,800 m  ·  10 cap  ·  each cycle adds 3 shield/s "
         "regeneration for 12s, stacking to 5  ·  3 HP/s, 17 at full stacks"},
        {"mendbeam_s_1", "",
         "+36 armor to a locked friendly ship / 6s  ·  range 2,800 m  ·  11 cap  ·  ramps +25% per cycle on one "
         "target, "
         "up to +150%  ·  6 HP/s, 15 at full ramp"},
        {"stasis_web_1", "wren",
         "-50% max speed (heavier than the target: stronger; -50% vs Frigate · -36% vs Cruiser · -26% vs Battleship · "
         "-25% vs Capital)  ·  range 5,000 m  ·  5 cap / 5s"},
        {"stasis_web_1", "", "-50% max speed  ·  range 5,000 m  ·  5 cap / 5s"},
    };
    for (const auto& c : cases) EXPECT_EQ(GameData::module_desc(c.module, c.hull), c.text);
    EXPECT_THAT(GameData::module_desc("afterburner_1"), testing::StartsWith("+75% max speed  ·  "));
    // Fields left out add nothing to the text, but a speed_mult set to 1 still prints as +0%.
    // Cargo comes before speed whatever the order in the braces, and 1500 units of control range
    // read as 15 km.
    EXPECT_EQ(GameData::passive_desc({.speed_mult = 1, .cargo_mult = 1.3, .drone_control_add = 1500}),
              "+30% cargo · +0% max speed · +15 km drone control range");
}

TEST(ItemText, SumsUpCharges) {
    // Modifiers that change nothing are left out, and a charge with none at all says so. Fuel and
    // booster charges deal no damage and get a sentence of their own instead.
    const struct {
        std::string_view id, text;
    } cases[] = {
        {"slug_iron", "Rail ammo · no modifiers · Kin 60% · Th 40% damage"},
        {"bomb_shrapnel", "Bomb ammo · -20% damage · +35% blast radius · Kin 60% · Exp 40% damage"},
        {"bomb_emp", "Bomb ammo · -5% damage · EM 80% · Th 20% damage"},
        {"canister_lingering",
         "Corrosion ammo · -30% damage · -10% range · +12% Corrosion damage · Exp 70% · Kin 30% damage"},
        {"siege_fuel", "Siege fuel · 10 blocks per siege cycle"},
        {"jump_fuel", "Jump fuel · burned per light-year by capital jump drives"},
        {"cap_charge", "Capacitor booster charge · 1 per cycle"},
    };
    for (const auto& c : cases) EXPECT_EQ(GameData::ammo_desc(c.id), c.text);
}

TEST(Icon, IsNamedAfterTheItem) {
    // Ores and ships get a prefix and the ore's name turns lowercase, while a material's id is
    // already its file name. A faction module may borrow another's picture, as syn_rail does with
    // rail_2.
    const struct {
        std::string_view id, file;
    } cases[] = {
        {"Voidglass", "ore_voidglass"}, {"wren", "ship_wren"}, {"mat_void", "mat_void"}, {"syn_rail", "rail_2"}};
    for (const auto& c : cases) EXPECT_EQ(GameData::icon_file(c.id), c.file);
    // Text that is no item id gives a null pointer, so callers must check before they draw.
    EXPECT_EQ(GameData::icon("../../secret"), nullptr);
    EXPECT_EQ(GameData::icon(""), nullptr);
}

// Turns a channel from 0 to 1 into the nearest of 256 steps: 0.45 * 255 = 114.75 becomes 115.
static int byte(double fraction) { return static_cast<int>(std::lround(fraction * 255)); }

// Compares all four channels, alpha included, and lets each differ by one step, so a colour
// rounded on its way into the image still matches. The first pair names its type, which the braced
// ones after it take on.
static void expect_pixel(const Image& image, int x, int y, const Color& color) {
    const Color found = image.pixel(x, y);
    for (const auto& [a, b] : {std::pair{found.r, color.r}, {found.g, color.g}, {found.b, color.b}, {found.a, color.a}})
        EXPECT_NEAR(byte(a), byte(b), 1) << x << ", " << y;
}

TEST(Icon, IsDrawnForMaterials) {
    const Image icon = Production::make_icon("mat_void");
    const Color ore = GameData::ORES["Voidglass"].color;
    // ASSERT ends the test here, since the pixel positions below mean nothing in an image of
    // another width.
    ASSERT_EQ(icon.width(), 96);
    expect_pixel(icon, 0, 0, {0, 0, 0, 0});
    expect_pixel(icon, 8 + 8, 50, ore.lightened(0.35)); // the left ingot's top row runs from column 8 to 35
    // One pixel left of the coloured one above and already transparent, which pins the exact start
    // of that row.
    expect_pixel(icon, 8 + 7, 50, {0, 0, 0, 0});
    expect_pixel(icon, 8 + 35, 51, ore.lightened(0.35).lightened(0.4));
    expect_pixel(icon, 8, 58, ore.darkened(0.1));
    // Positions are an ingot's corner plus an offset, here 44 + 43 = 87 and 50 + 23 = 73. The two
    // darkenings apply in turn, the second by 15 / 40 = 0.375.
    expect_pixel(icon, 44 + 43, 50 + 23, ore.darkened(0.4).darkened(15 / 40.0));
}

TEST(Icon, IsDrawnForBlueprints) {
    const Image drawn = Production::make_icon("bp_finch"); // its grid and frame stand around any picture of the hull
    ASSERT_EQ(drawn.width(), 128);
    // These three points lie within eight pixels of the left or top edge, clear of the middle
    // where the hull's picture goes, so new artwork doesn't break the test.
    expect_pixel(drawn, 2, 64, {0.45, 0.7, 1});
    expect_pixel(drawn, 8, 8, {0.09, 0.2, 0.4});
    expect_pixel(drawn, 112, 5, {0.2, 0.38, 0.62});
    // An ore is neither a material nor a blueprint, so nothing is drawn and the image comes back
    // empty.
    EXPECT_TRUE(Production::make_icon("Ferrite").empty());
}
