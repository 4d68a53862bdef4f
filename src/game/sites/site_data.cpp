/*
 * Holds the rules for combat sites: how many a system has, which kinds occur, who fights there and
 * what the cache contains. pick_site filters the table by security and settings and draws by
 * weight; pick_allies, pick_ship and site_name then give the site its sides, ships and name.
 * roll_cache takes its odds from cache_chances and rolls them into item counts. Apart from static
 * tables nothing is remembered here: randomness comes in through the caller's generator, so the
 * same seed and arguments give the same result as long as the order of draws stays.
 */
#include "game/sites/site_data.h"

#include <algorithm>

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

// From small to large, with the boss last. pick_ship walks this order in both directions, and
// faction_tag takes the first entry for the smallest hulls.
static constexpr std::string_view TIERS[] = {"frigate", "destroyer", "cruiser", "battlecruiser", "battleship", "boss"};

double SiteData::ship_scan_bonus(std::string_view hull) { return hull == "nomad" ? 1.4 : hull == "specter" ? 1.25 : 1; }

// ---- where which kinds occur

static double security_of(std::string_view system) { return GameData::SYSTEMS[system].sec; }

// The value that a system sets, else its region, else the default.
template <class T> static T setting(std::string_view system, T SiteSettings::*key) {
    static const SiteSettings DEFAULTS;
    const SystemDef& row = GameData::SYSTEMS[system];
    // "Set" means different from the default. A system that gives exactly the default value
    // therefore still takes that of its region.
    if (row.site_settings.*key != DEFAULTS.*key) return row.site_settings.*key;
    return GameData::REGIONS[row.region].site_settings.*key;
}

int SiteData::max_level_for_sec(double security) {
    if (security <= -0.5) return 8;
    if (security < 0) return 7;
    if (security >= 0.9) return 2;
    if (security >= 0.7) return 3;
    if (security >= 0.5) return 4;
    return security >= 0.25 ? 5 : 6;
}

// The pointers lead into SITES and aren't owned by the caller. The list may be empty.
std::vector<const SiteKind*> SiteData::allowed_sites(std::string_view system, bool hidden) {
    const double security = security_of(system);
    const int most = max_level_for_sec(security) + setting(system, &SiteSettings::site_level_bonus);
    const auto only = setting(system, &SiteSettings::sites);
    std::vector<const SiteKind*> allowed;
    for (const SiteKind& kind : SITES) {
        if (kind.hidden != hidden || kind.level > most) continue;
        // The small margin keeps a system at exactly the limit from dropping out through rounding.
        if (kind.max_sec && security > *kind.max_sec + 0.001) continue;
        // An empty list of sites is no restriction.
        if (only.empty() || std::ranges::find(only, kind.id) != only.end()) allowed.push_back(&kind);
    }
    return allowed;
}

double SiteData::site_weight(const SiteKind& kind, double security) {
    // Security of 0 or more leaves the weight as it is. Below that it grows with `deep`: with deep
    // 2 it is doubled at -0.5 and tripled at -1.
    return kind.weight * (1 + kind.deep * clamp01(-security));
}

// Null if no kind is allowed, and then nothing is drawn from the generator.
const SiteKind* SiteData::pick_site(std::string_view system, bool hidden, Random& random) {
    const auto allowed = allowed_sites(system, hidden);
    if (allowed.empty()) return nullptr;
    const double security = security_of(system);
    double sum = 0;
    for (const SiteKind* kind : allowed) sum += site_weight(*kind, security);
    // A point on the line of all weights laid end to end. With weights 1 and 3 and a draw of 0.5,
    // rest starts at 2, is 1 after the first and -2 after the second, which is picked.
    double rest = random.real() * sum;
    for (const SiteKind* kind : allowed) {
        rest -= site_weight(*kind, security);
        if (rest <= 0) return kind;
    }
    // Reached if rounding leaves a trace of `rest` after the last weight.
    return allowed.back();
}

// The order of the steps decides between two numbers at some security levels.
int SiteData::site_count(std::string_view system, bool hidden) {
    const int fixed = setting(system, hidden ? &SiteSettings::signatures : &SiteSettings::anomalies);
    // Zero is a valid setting and means none; a negative one asks for the calculation below.
    if (fixed >= 0) return fixed;
    const double security = security_of(system);
    // At security 0.5 both sorts come to 3: 1 + round(1.5) in the open, and 1 + round(1.25) + 1
    // for hidden ones. At -0.8 the open ones are 1 + 5 + 1 + 1 = 8.
    int count = 1 + static_cast<int>(std::round((1.0 - security) * (hidden ? 2.5 : 3.0)));
    if (hidden) ++count;
    if (security <= -0.4) ++count;
    if (security <= -0.8) ++count;
    return count;
}

// ---- who fights

std::string SiteData::faction_name(std::string_view faction) {
    const FactionDef* known = GameData::FACTIONS.find(faction);
    // A faction without a row is named by its id with a capital letter.
    return known ? std::string(known->name) : capitalized(faction);
}

std::vector<std::string> SiteData::pick_allies(const SiteKind& kind, std::string_view home, Random& random) {
    std::vector<std::string> pool, allies;
    for (const FactionDef& faction : GameData::FACTIONS)
        if (faction.id != home) pool.emplace_back(faction.id);
    // Whoever is drawn leaves the pool, so no ally comes twice. With too few factions the list
    // ends up shorter than kind.allies.
    while (std::ssize(allies) < kind.allies && !pool.empty()) {
        const auto drawn = pool.begin() + random.whole(0, static_cast<int>(pool.size()) - 1);
        allies.push_back(std::move(*drawn));
        pool.erase(drawn);
    }
    return allies;
}

std::string SiteData::ally_faction(std::string_view home, const std::vector<std::string>& allies, int ally) {
    // Allies count from 1. Numbers outside the list, and allies without a row in FACTIONS, fall
    // back to the home faction.
    const bool named = ally >= 1 && ally <= std::ssize(allies);
    if (named && GameData::FACTIONS.has(allies[static_cast<size_t>(ally) - 1]))
        return allies[static_cast<size_t>(ally) - 1];
    return std::string(home);
}

std::string_view SiteData::pick_ship(std::string_view faction, std::string_view tier, Random& random) {
    // Smaller ones stand in for a tier that a faction lacks, then larger ones; a boss never does.
    const auto wanted = std::ranges::find(TIERS, tier) - std::begin(TIERS);
    std::vector<std::string_view> order;
    // For a cruiser the order is cruiser, destroyer, frigate, battlecruiser, battleship.
    for (auto i = std::min(wanted, std::ssize(TIERS) - 1); i >= 0; --i) order.push_back(TIERS[i]);
    for (auto i = wanted + 1; i < std::ssize(TIERS) - 1; ++i) order.push_back(TIERS[i]);
    // The faction's own ships are tried in all these sizes before the syndicate's, so a wrong size
    // is preferred to a foreign hull. The cutter below is left if neither has any.
    for (const std::string_view from : {faction, std::string_view("syndicate")})
        for (const std::string_view size : order) {
            const auto hulls = GameData::faction_hulls(from, size);
            if (!hulls.empty()) return random.pick(hulls);
        }
    return "cutter";
}

// ---- words

std::string SiteData::site_name(const SiteKind& kind, std::string_view home, const std::vector<std::string>& allies) {
    std::string name = replaced(std::string(kind.name), "{f}", faction_name(home));
    // With fewer allies than the name has places for, ally_faction fills in the home faction, so
    // no marker stays in the text.
    name = replaced(name, "{a}", faction_name(ally_faction(home, allies, 1)));
    return replaced(name, "{b}", faction_name(ally_faction(home, allies, 2)));
}

std::string SiteData::level_label(const SiteKind& kind) {
    std::string_view mark = kind.allies > 0 ? " · Coalition" : "";
    // Replaces the coalition mark, so a level 7 site with allies reads as deadly only.
    if (kind.level == 7) mark = " · Deadly";
    if (kind.level == 8) mark = " · Apocalyptic";
    return strf("Level %d%s", kind.level, mark);
}

// ---- loot

static double rare_chance(double base, int levels, double bonus) {
    // `levels` counts the levels above the threshold; at zero or less there is no chance at all.
    return levels > 0 ? std::min(SiteData::RARE_CAP, base * levels * bonus) : 0;
}

static double cache_bonus(const SiteKind& kind) { return (kind.hidden ? 1.6 : 1.0) * kind.loot_mult; }

CacheChances SiteData::cache_chances(const SiteKind& kind) {
    const double bonus = kind.hidden ? 1.6 : 1.0, loot = kind.loot_mult;
    const int level = kind.level;
    const auto from = [&](int least, double chance) { return level >= least ? std::min(chance, 1.0) : 0; };
    const bool danger = is_danger(kind);
    return {.databank = from(1, 0.15 * level * bonus * loot),
            .relic = kind.hidden ? from(1, 0.12 * level) : 0,
            .tech2 = from(3, 0.1 * level * bonus * loot),
            .deadspace = from(4, 0.07 * level * bonus * loot),
            .trophy = kind.allies > 0 ? from(1, 0.12 * (level - 4) * loot) : 0,
            .faction_rare = danger ? rare_chance(RARE_FACTION, level - 5, cache_bonus(kind)) : 0,
            .officer_rare = danger ? rare_chance(RARE_OFFICER, level - 6, cache_bonus(kind)) : 0};
}

// If several frigates of the faction carry loot, the last one listed decides.
std::string SiteData::faction_tag(std::string_view faction) {
    std::string_view tag = "syndicate_insignia";
    for (const std::string_view hull : GameData::faction_hulls(faction, TIERS[0]))
        if (const std::string_view loot = GameData::SHIPS[hull].loot; !loot.empty()) tag = loot;
    return std::string(tag);
}

std::vector<std::string> SiteData::rare_rolls(int level, double bonus, const std::vector<std::string>& factions,
                                              Random& random, double faction_chance, double officer_chance) {
    std::vector<std::string> won;
    const auto roll = [&](Rarity rarity, double chance) {
        const auto modules = GameData::rare_modules(rarity, factions);
        // No draw is spent when the chance is zero or there is nothing to win, so the draws that
        // follow depend on level and factions, too.
        if (chance > 0 && !modules.empty() && random.chance(chance)) won.emplace_back(random.pick(modules));
    };
    // Faction modules begin at level 6 and officer modules at 7; one call wins at most one of
    // each.
    roll(Rarity::FACTION, rare_chance(faction_chance, level - 5, bonus));
    roll(Rarity::OFFICER, rare_chance(officer_chance, level - 6, bonus));
    return won;
}

const std::vector<std::string_view>& SiteData::common_drops(std::string_view system) {
    static const std::vector<std::string_view> USUAL{"pulse_laser_2",    "rail_1",      "miner_2",
                                                     "shield_booster_1", "armor_rep_1", "afterburner_1"};
    const auto& drops = GameData::REGIONS[GameData::system_region(system)].drops;
    return drops.empty() ? USUAL : drops;
}

ItemCounts SiteData::roll_cache(const SiteKind& kind, std::string_view home, std::string_view system, Random& random,
                                const std::vector<std::string>& allies) {
    static const std::vector<std::string_view> TECH_2{"rail_2",           "mwd_1",     "damage_amp_2", "armor_plate_2",
                                                      "probe_launcher_2", "scan_rig_1"};
    static const std::vector<std::string_view> DEADSPACE{"deadspace_dmg_amp", "deadspace_booster", "deadspace_plate"};
    const int level = kind.level;
    const CacheChances chances = cache_chances(kind);
    // Home comes first, then allies that have a row, without repeats. A repeat would count its tag
    // twice and raise its share of the trophies.
    std::vector<std::string> factions{std::string(home)};
    for (const std::string& ally : allies)
        if (GameData::FACTIONS.has(ally) && std::ranges::find(factions, ally) == factions.end())
            factions.push_back(ally);

    ItemCounts loot;
    // At level 4 with loot_mult 1 this is 8 to 12.
    loot["salvaged_alloy"] = to_int64(random.whole(2, 3) * level * kind.loot_mult);
    // Added, not assigned, since factions can share a tag, such as the default one.
    for (const std::string& faction : factions) loot[faction_tag(faction)] += random.whole(1, level);
    // Half the level is 0 at level 1, so the upper end is held at 1 to keep the range valid.
    if (random.chance(chances.databank)) loot["encrypted_databank"] = random.whole(1, std::max(1, level / 2));
    if (kind.hidden && random.chance(chances.relic)) loot["navigation_relic"] = 1;
    if (random.chance(0.5)) loot[random.pick(common_drops(system))] = 1;
    if (level >= 3 && random.chance(chances.tech2)) loot[random.pick(TECH_2)] = 1;
    if (level >= 4 && random.chance(chances.deadspace)) loot[random.pick(DEADSPACE)] = 1;
    // On top of the rolls above, hence adding instead of setting. Level 7 brings a sure deadspace
    // module, one try for tech 2 and 1 or 2 databanks; level 8 has two tries and 1 to 3 databanks.
    if (level >= 7) {
        ++loot[random.pick(DEADSPACE)];
        for (int i = 6; i < level; ++i)
            if (random.chance(0.6)) ++loot[random.pick(TECH_2)];
        loot["encrypted_databank"] += random.whole(1, level - 5);
    }
    if (is_danger(kind))
        for (const std::string& module :
             rare_rolls(level, cache_bonus(kind), factions, random, RARE_FACTION, RARE_OFFICER))
            ++loot[module];
    if (kind.allies > 0 && random.chance(chances.trophy)) {
        // A trophy listed by several bosses is in here several times and is drawn more often.
        std::vector<std::string_view> trophies;
        for (const std::string& faction : factions)
            for (const std::string_view boss : GameData::faction_hulls(faction, "boss"))
                for (const std::string_view trophy : GameData::SHIPS[boss].boss_loot) trophies.push_back(trophy);
        if (!trophies.empty()) ++loot[random.pick(trophies)];
    }
    // Done last, so it covers whatever was added above: entries whose item kind is neither module
    // nor loot don't reach the caller.
    loot.erase_if([](const auto& entry) {
        const std::string_view what = GameData::item_kind(entry.first);
        return what != "module" && what != "loot";
    });
    return loot;
}

} // namespace kt
