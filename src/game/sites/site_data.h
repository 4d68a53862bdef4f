#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "data/table.h"
#include "engine/base/random.h"

namespace kt {

// Pirates of one size in a wave. `ally` 1 or 2 takes them from a faction that joins the home faction.
struct WaveEntry {
    int count;
    std::string_view tier;
    int ally = 0;
};

struct SiteKind {
    std::string_view id;
    std::string_view name; // with "{f}" for the home faction, and "{a}" and "{b}" for its allies
    bool hidden = false; // a signature that probes have to find; others are seen at once
    int level = 1; // 1 to 8
    double sig = 1; // strength of a signature: the weaker, the harder to find
    double weight = 1; // how often it is chosen
    double deep = 0; // how much more often in lawless space
    std::optional<double> max_sec; // it occurs up to this security
    int allies = 0; // how many other factions join in
    double loot_mult = 1;
    std::vector<std::vector<WaveEntry>> waves;
};

// The chances of what a cleared site's cache may hold, from 0 to 1. The loot is rolled with them, and its page shows them.
struct CacheChances {
    double databank, relic, tech2, deadspace, trophy, faction_rare, officer_rare;
};

// What combat sites there are, where they occur, who fights in them and what their cache holds.
class SiteData {
public:
    static const Table<SiteKind> SITES; // in the order in which kinds are listed and drawn

    static constexpr double RARE_FACTION = 0.04, RARE_OFFICER = 0.012, RARE_CAP = 0.5;
    static constexpr double BOSS_RARE_FACTION = 0.05, BOSS_RARE_OFFICER = 0.015; // in the wreck of a site's boss
    static constexpr double PROBE_RANGES[] = {2000, 4000, 8000, 16000, 32000, 64000, 128000, 256000}; // units
    static constexpr double SCAN_K = 0.035; // scale of a probe's signal
    static double ship_scan_bonus(std::string_view hull);

    static std::string faction_name(std::string_view faction);
    static int max_level_for_sec(double security);
    static std::vector<const SiteKind*> allowed_sites(std::string_view system, bool hidden);
    static double site_weight(const SiteKind& kind, double security);
    static const SiteKind* pick_site(std::string_view system, bool hidden, Random& random); // null when none is allowed
    static int site_count(std::string_view system, bool hidden);

    // ---- who fights; factions by id
    static std::vector<std::string> pick_allies(const SiteKind& kind, std::string_view home, Random& random);
    static std::string ally_faction(std::string_view home, const std::vector<std::string>& allies, int ally);
    static std::string_view pick_ship(std::string_view faction, std::string_view tier, Random& random);

    // ---- words
    static std::string site_name(const SiteKind& kind, std::string_view home,
                                 const std::vector<std::string>& allies = {});
    static std::string level_label(const SiteKind& kind);
    static bool is_danger(const SiteKind& kind) { return kind.level >= 7 || kind.allies > 0; }

    // ---- loot
    // Modules that pirates carry there: those of the region, or a few that all have.
    static const std::vector<std::string_view>& common_drops(std::string_view system);
    static CacheChances cache_chances(const SiteKind& kind);
    static ItemCounts roll_cache(const SiteKind& kind, std::string_view home, std::string_view system, Random& random,
                                 const std::vector<std::string>& allies = {});
    // Up to one module of faction and one of officer rarity that these factions may leave.
    static std::vector<std::string> rare_rolls(int level, double bonus, const std::vector<std::string>& factions,
                                               Random& random, double faction_chance, double officer_chance);
    static std::string faction_tag(std::string_view faction); // the item by which its kills are proved
};

} // namespace kt
