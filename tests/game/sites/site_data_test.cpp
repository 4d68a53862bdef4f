/*
 * Checks the rules for sites without starting a game: how many a system has and of which kinds,
 * what they are called, what their caches hold and which hulls their waves use. The questions are
 * put by system id or by an entry of the SITES table. Functions that involve luck take a Random
 * from the caller, so a constant seed repeats the same rolls on each run.
 */
#include "game/sites/site_data.h"

#include <gmock/gmock.h>

#include "data/data.h"

namespace kt {

// Lets the table below name a system by its security; the first one within 0.01 is taken.
static std::string_view system_at(double security) {
    for (const SystemDef& system : GameData::SYSTEMS)
        if (std::abs(system.sec - security) < 0.01) return system.id;
    throw std::runtime_error("no such system");
}

TEST(SiteData, LawlessSpaceHoldsMoreAndWorse) {
    const struct {
        double security;
        int anomalies, signatures, anomaly_kinds, signature_kinds;
    } cases[] = {{1.0, 1, 2, 2, 4},   {0.8, 2, 2, 3, 6},   {0.0, 4, 5, 7, 15},
                 {-0.1, 4, 5, 8, 17}, {-0.5, 7, 7, 9, 19}, {-0.8, 8, 9, 9, 19}};
    // The flag passed on tells signatures (true) from anomalies (false). Counts and kinds needn't
    // change together: from 0.0 to -0.1 the counts stay at 4 and 5, while the kinds grow from 7 to
    // 8 and from 15 to 17.
    for (const auto& [security, anomalies, signatures, anomaly_kinds, signature_kinds] : cases) {
        const std::string_view system = system_at(security);
        EXPECT_EQ(SiteData::site_count(system, false), anomalies) << security;
        EXPECT_EQ(SiteData::site_count(system, true), signatures) << security;
        EXPECT_EQ(std::ssize(SiteData::allowed_sites(system, false)), anomaly_kinds) << security;
        EXPECT_EQ(std::ssize(SiteData::allowed_sites(system, true)), signature_kinds) << security;
    }
}

TEST(SiteData, NamesSayWhoFights) {
    const struct {
        const char *kind, *name, *label;
    } cases[] = {{"hideaway", "Hive Hideaway", "Level 1"},
                 {"warband_muster", "Hive/Syndicate Warband Muster", "Level 6 · Coalition"},
                 {"coalition_bastion", "Hive/Syndicate Coalition Bastion", "Level 7 · Deadly"},
                 {"grand_armada", "Grand Armada of Hive, Syndicate & Covenant", "Level 8 · Apocalyptic"}};
    for (const auto& [id, name, label] : cases) {
        const SiteKind& kind = SiteData::SITES[id];
        // Each case passes the same two allies, and the kind decides how many the name uses: none
        // for the hideaway, one for the warband, both for the armada.
        EXPECT_EQ(SiteData::site_name(kind, "hive", {"syndicate", "covenant"}), name);
        EXPECT_EQ(SiteData::level_label(kind), label);
    }
    // Without allies the faction itself fills the second place instead of leaving a gap.
    EXPECT_EQ(SiteData::site_name(SiteData::SITES["warband_muster"], "hive"), "Hive/Hive Warband Muster");
}

TEST(SiteData, CachesHoldWhatTheirChancesPromise) {
    const CacheChances armada = SiteData::cache_chances(SiteData::SITES["grand_armada"]);
    EXPECT_NEAR(armada.faction_rare, 0.192, 1e-9);
    EXPECT_NEAR(armada.officer_rare, 0.0384, 1e-9);
    EXPECT_EQ(SiteData::cache_chances(SiteData::SITES["war_council"]).databank, 1);
    EXPECT_EQ(SiteData::cache_chances(SiteData::SITES["hideaway"]).tech2, 0);

    Random random(4);
    const SiteKind& den = SiteData::SITES["den"];
    int databanks = 0;
    constexpr int ROLLS = 4000;
    for (int i = 0; i < ROLLS; ++i) {
        const ItemCounts loot = SiteData::roll_cache(den, "freebooters", "Halcyon", random);
        EXPECT_GE(loot.get("salvaged_alloy"), 6);
        EXPECT_GE(loot.get("freebooter_tags"), 1);
        databanks += loot.has("encrypted_databank");
    }
    // Even for a chance of one half, the share over 4000 rolls typically strays by only about
    // 0.008, so 0.03 leaves room for luck but catches a clearly wrong chance.
    EXPECT_NEAR(databanks / static_cast<double>(ROLLS), SiteData::cache_chances(den).databank, 0.03);
}

TEST(SiteData, EveryWaveFindsItsHulls) {
    Random random(1);
    for (const SiteKind& kind : SiteData::SITES)
        for (const auto& wave : kind.waves)
            for (const WaveEntry& entry : wave)
                EXPECT_TRUE(GameData::SHIPS.has(SiteData::pick_ship("hive", entry.tier, random))) << kind.id;
    // An unknown faction borrows its ships from the syndicate.
    EXPECT_EQ(GameData::SHIPS[SiteData::pick_ship("nobody", "boss", random)].faction, "syndicate");
}

} // namespace kt
