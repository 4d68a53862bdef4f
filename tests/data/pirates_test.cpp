/*
 * Checks the pirate rows of the ship table and what is derived from them. The first two tests look
 * at the table itself: the span of each tier, then the modules, drones and loot of each faction.
 * The others follow one path: npc_fit() picks the modules for a hull and a security level, and the
 * naming functions turn that fit into words, a role and a glossary. The warning a player reads
 * therefore depends on security through the fit alone.
 */
#include <algorithm>
#include <set>

#include <gmock/gmock.h>

#include "data/data.h"

namespace kt {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Returns pointers to the table's own rows, not copies; the loop variable has to stay a reference
// for that.
static std::vector<const HullDef*> pirate_hulls() {
    std::vector<const HullDef*> hulls;
    for (const HullDef& hull : GameData::SHIPS)
        if (hull.npc) hulls.push_back(&hull);
    return hulls;
}

TEST(PirateHulls, StayWithinTheirTier) {
    struct Range {
        double least, most;
    };
    // These are exact extremes, not loose limits: some hull must sit on each end. Rebalancing the
    // hull at the edge of a tier, or adding a row, means changing the numbers here too.
    const struct {
        std::string_view tier;
        int rows;
        Range high, fit, bounty, orbit, aggro, drones;
    } tiers[] = {
        {"frigate", 8, {1, 1}, {1, 2}, {2500, 5200}, {80, 220}, {2200, 3000}, {0, 0}},
        {"destroyer", 6, {2, 2}, {2, 3}, {9000, 15000}, {150, 300}, {2600, 3200}, {0, 1}},
        {"cruiser", 8, {2, 3}, {4, 6}, {20000, 34000}, {200, 480}, {3200, 4000}, {0, 2}},
        {"battlecruiser", 8, {4, 4}, {6, 8}, {55000, 78000}, {220, 440}, {3800, 4400}, {0, 3}},
        {"battleship", 8, {5, 6}, {9, 10}, {130000, 200000}, {360, 600}, {4500, 5600}, {0, 5}},
        {"boss", 6, {3, 6}, {5, 10}, {45000, 220000}, {240, 500}, {3200, 5000}, {0, 4}},
    };
    for (const auto& tier : tiers) {
        std::vector<const HullDef*> hulls;
        for (const HullDef* hull : pirate_hulls())
            if (hull->tier == tier.tier) hulls.push_back(hull);
        EXPECT_THAT(hulls, SizeIs(tier.rows)) << tier.tier;
        // The accessor is a generic parameter because the fields differ in type, from sizes to
        // numbers. Each is cast to double only to find the extremes; the check itself uses the
        // original value.
        const auto spans = [&](const char* what, Range range, auto value) {
            // The projection is applied to each pointer, and the result is a pair of iterators
            // into a vector of pointers. Hence the two stars to reach a hull.
            const auto [least, most] =
                std::ranges::minmax_element(hulls, {}, [&](const HullDef* hull) { return double(value(*hull)); });
            EXPECT_EQ(value(**least), range.least) << (*least)->id << " " << what;
            EXPECT_EQ(value(**most), range.most) << (*most)->id << " " << what;
        };
        spans("high", tier.high, [](const HullDef& hull) { return hull.high; });
        spans("fit", tier.fit, [](const HullDef& hull) { return hull.fit.size(); });
        spans("bounty", tier.bounty, [](const HullDef& hull) { return hull.bounty; });
        spans("orbit", tier.orbit, [](const HullDef& hull) { return hull.orbit; });
        spans("aggro", tier.aggro, [](const HullDef& hull) { return hull.aggro; });
        spans("drones", tier.drones, [](const HullDef& hull) { return hull.drones.size(); });
    }
    for (const HullDef* hull : pirate_hulls()) // what a web makes of them
        EXPECT_TRUE(hull->inertia >= 1.5 && hull->inertia <= 8.3) << hull->id << " " << hull->inertia;
}

TEST(PirateHulls, CarryOnlyWhatTheirFactionHas) {
    const struct {
        std::string_view faction;
        std::set<std::string_view> modules;
        std::string_view drone, loot;
    } factions[] = {
        {"syndicate",
         {"pirate_rail", "pirate_blaster", "npc_web", "npc_tdisrupt", "npc_bomb", "npc_shield_hardener"},
         "npc_raider_drone",
         "syndicate_insignia"},
        {"freebooters",
         {"fb_autocannon", "pirate_rail", "npc_web", "npc_paint", "npc_bomb", "npc_shield_hardener"},
         "npc_raider_drone",
         "freebooter_tags"},
        {"hive",
         {"hive_lance", "hive_spitter", "npc_web", "npc_neut", "npc_shock", "npc_armor_hardener"},
         "npc_swarmling",
         "hive_fragment"},
        {"covenant",
         {"veil_lance", "veil_beam", "npc_point", "npc_damp", "npc_tdisrupt", "npc_neut", "npc_armor_hardener"},
         "",
         "veil_sigil"},
    };
    // Lives outside the loop because it gathers descriptions across all factions. A text used
    // twice counts once, so copying one for a new hull leaves the total as it was.
    std::set<std::string_view> texts;
    for (const auto& faction : factions) {
        std::set<std::string_view> used;
        for (const HullDef* hull : pirate_hulls()) {
            if (hull->faction != faction.faction) continue;
            // Collects what the whole faction carries. The comparison after the loop works both
            // ways: it fails on a foreign module and also on a listed one that no hull of the
            // faction uses.
            used.insert(hull->fit.begin(), hull->fit.end());
            // Each() also holds for an empty list, so hulls without drones pass. The covenant has
            // an empty drone id, which a hull with a real drone would fail.
            EXPECT_THAT(std::vector(hull->drones.begin(), hull->drones.end()), Each(faction.drone)) << hull->id;
            EXPECT_EQ(hull->loot, faction.loot) << hull->id;
            // Boss loot is reserved for the boss tier, with exactly two entries there.
            EXPECT_EQ(hull->boss_loot.size(), hull->tier == "boss" ? 2 : 0) << hull->id;
            EXPECT_EQ(hull->max_locks, 1) << hull->id;
            if (!hull->desc.empty()) texts.insert(hull->desc);
        }
        EXPECT_EQ(used, faction.modules) << faction.faction;
        EXPECT_TRUE(GameData::FACTIONS.has(faction.faction));
    }
    EXPECT_THAT(texts, SizeIs(22));
    EXPECT_THAT(GameData::faction_hulls("hive", "destroyer"), ElementsAre("hive_stinger"));
    EXPECT_THAT(GameData::faction_hulls("syndicate", "boss"), ElementsAre("warlord", "syn_overlord"));
    EXPECT_THAT(GameData::faction_hulls("syndicate", "admiral"), IsEmpty());
}

TEST(PirateFit, DependsOnSecurity) {
    // The fit grows as security falls. The prowler still has only its gun at 0.499, has the web at
    // 0.4 and gains the scrambler at 0.0, while 0.1 is not yet low enough.
    const struct {
        std::string_view hull;
        double security;
        Fit fit;
    } cases[] = {
        {"syn_prowler", 0.5, {"pirate_rail"}},
        {"syn_prowler", 0.499, {"pirate_rail"}},
        {"syn_prowler", 0.4, {"pirate_rail", "npc_web"}},
        {"syn_prowler", 0.1, {"pirate_rail", "npc_web"}},
        {"syn_prowler", 0.0, {"pirate_rail", "npc_web", "npc_scram"}},
        {"enforcer", -1.0, {"pirate_rail", "pirate_blaster", "npc_web"}}, // only frigates get a scrambler
    };
    for (const auto& c : cases) EXPECT_EQ(GameData::npc_fit(c.hull, c.security), c.fit) << c.hull << c.security;
    // Guns and empty slots are no electronic warfare, so they add no word to a name.
    EXPECT_FALSE(GameData::is_ewar_module("pirate_rail"));
    EXPECT_FALSE(GameData::is_ewar_module(""));
}

TEST(PirateName, TellsWhatItDoesToYou) {
    // A name is built from the faction's word, up to two warfare words joined by a hyphen, and the
    // hull's own name. The words do not follow the fit: the prowler carries web before scrambler
    // at 0.0 but is called Shackler-Clamper. Each faction has its own vocabulary, so a web makes a
    // Clamper, a Spinner or a Tangler.
    const struct {
        std::string_view hull;
        double security;
        const char* name;
    } cases[] = {
        {"cutter", 1.0, "Syndicate Cutter"},
        {"cutter", 0.0, "Syndicate Shackler Cutter"},
        {"syn_prowler", 0.5, "Syndicate Prowler"},
        {"syn_prowler", 0.4, "Syndicate Clamper Prowler"},
        {"syn_prowler", 0.0, "Syndicate Shackler-Clamper Prowler"},
        {"hive_brood", 0.4, "Hive Spinner-Leech Brood Warden"},
        {"veil_exarch", 0.4, "Covenant Warden-Shrouder Exarch"},
        {"syn_overlord", 0.4, "Syndicate Clamper-Spoiler Overlord"},
        {"fb_captain", 0.6, "Freebooter Captain"},
        {"fb_captain", 0.4, "Freebooter Tangler Captain"},
        {"fb_manowar", 0.4, "Freebooter Tangler-Lookout Man-o'-War"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(GameData::npc_ewar_name(c.hull, GameData::npc_fit(c.hull, c.security)), c.name);
    // Without a faction there is no leading word, and the warfare word falls back to a general
    // one.
    EXPECT_EQ(GameData::npc_ewar_name(HullDef{.name = "Nomad"}, {"npc_web"}), "Clamper Nomad");
    // Two modules with the same effect give one word, and the order is again not that of the fit.
    EXPECT_EQ(GameData::npc_ewar_role("hive_mite", {"npc_neut", "npc_neut", "npc_web"}), "Spinner-Leech");
    EXPECT_EQ(GameData::npc_ewar_word("no such faction", EwarEffect::WEB), "Clamper");
    // The glossary lists all three effects, while the name of the same hull above stops after
    // Warden-Shrouder.
    EXPECT_THAT(GameData::npc_ewar_glossary("veil_exarch", GameData::npc_fit("veil_exarch", 0.4)),
                ElementsAre("Warden: warp disruptor (warp drive)", "Shrouder: sensor dampener (lock range)",
                            "Dazzler: tracking disruptor (turret range & tracking)"));
}

} // namespace kt
