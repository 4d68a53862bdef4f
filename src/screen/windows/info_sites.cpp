/*
 * Writes the page of a combat site in one of two forms, chosen by how well its signal is known.
 * Below `SiteManager::IDENTIFIED` the page gives the signature and its strength under a neutral
 * title. From there on it tells the facts, the waves and the rewards. The static writers append to
 * the page that `show_site` has begun, and `show_site` opens it at the end.
 */
#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "game/game.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/sites/site_manager.h"
#include "screen/windows/info_page.h"

// The pages of combat sites. A signature tells only what the probes have found out.
namespace kt {

// Sites that are not hidden, or are already scanned, count as fully known without a lookup. For
// others the probe results are searched by `uid`, and a site without a result has strength 0.
static double signal(const SpaceGame& game, const SiteRecord& site) {
    if (!site.hidden || site.scanned) return 1;
    const auto found = game.sites->results.find(site.uid);
    return found == game.sites->results.end() ? 0 : found->second.strength;
}

static std::string cut_percent(double share) { return strf("%d%%", share * 100); }

// Gives an empty text if the site has no allies, so the callers test `site.allies` first where
// they need other words.
static std::string ally_names(const SiteRecord& site) {
    std::vector<std::string> names;
    for (const std::string& ally : site.allies) names.push_back(SiteData::faction_name(ally));
    return joined(names, ", ");
}

// Must not name the kind, the faction or the waves, which the player has yet to find out. The
// percentages in the text are written out by hand, so they have to be kept in step with the limits
// of `SiteManager`.
static void unidentified(InfoPage& page, const SiteRecord& site, double strength) {
    page.section("Cosmic signature");
    page.table(2);
    page.row("Signature", RichText::escape(site.sig));
    page.row("Signal strength", cut_percent(strength));
    page.row("Identified", colored("no", PageColor::BAD) + " (scan to 75% to identify, 100% to warp)");
    page.text(
        colored("Launch probes, shrink their range around the signal and analyze to learn more.", PageColor::DIM));
}

static void site_facts(InfoPage& page, const SiteRecord& site, const SiteKind& kind, double strength) {
    const int waves = static_cast<int>(kind.waves.size());
    page.section("Site");
    page.table(2);
    page.row("Type", kind.hidden ? "Cosmic signature (probe-scanned)" : "Combat anomaly (always visible)");
    page.row("Signature", RichText::escape(site.sig));
    page.row("Difficulty", SiteData::level_label(kind));
    page.row("Pirate faction", SiteData::faction_name(site.faction));
    // The kind says whether allies belong to such a site, the record says which ones. A record
    // without them shows a dash.
    if (kind.allies > 0)
        page.row("Allied factions", colored(site.allies.empty() ? "-" : ally_names(site), PageColor::BAD));
    if (kind.max_sec) page.row("Found in", strf("security %.1f and below", *kind.max_sec));
    if (kind.hidden) {
        page.row("Signature strength", strf("%.2f  (lower is harder to scan down)", kind.sig));
        page.row("Signal strength", cut_percent(strength));
    }
    // The wave is held to the number of waves, so a count of 6 in a site of 5 still reads "wave 5
    // of 5". Wave 0 means that the fight has not begun.
    page.row("Progress", site.wave > 0 ? strf("wave %d of %d", std::min(site.wave, waves), waves) : "not engaged");
}

static void site_waves(InfoPage& page, const SiteRecord& site, const SiteKind& kind) {
    int total = 0, number = 0;
    page.section("Enemy waves");
    page.table(2);
    for (const std::vector<WaveEntry>& wave : kind.waves) {
        std::vector<std::string> parts;
        for (const auto& [count, tier, ally] : wave) {
            // Factions are named only where allies can mix in. The blank belongs to the name, so
            // an entry without one reads "3 x" and the tier with a single space.
            const std::string faction =
                kind.allies > 0 ? SiteData::faction_name(SiteData::ally_faction(site.faction, site.allies, ally)) + " "
                                : "";
            parts.push_back(strf("%d x %s%s", count, faction, tier));
            total += count;
        }
        const std::string label = strf("Wave %d", ++number);
        // `number` was raised just above and counts from 1. With `site.wave` at 3, waves 1 and 2
        // turn green as past, while the third stays plain.
        page.row(number < site.wave ? colored(label, PageColor::GOOD) : label, joined(parts, ", "));
    }
    page.row("Total hostiles", strf("%d", total));
    page.text(colored(strf("Hulls come from the local pirate faction%s. Each wave warps in once the previous one "
                           "is dead and you are within %s of the beacon.",
                           kind.allies > 0 ? " and its allies" : "", GameData::fmt_dist(SiteManager::ENGAGE_RANGE)),
                      PageColor::DIM));
}

static void site_reward(InfoPage& page, const SiteRecord& site, const SiteKind& kind) {
    const CacheChances chances = SiteData::cache_chances(kind);
    const auto line = [&](const std::string& text) { page.text("  · " + text); };
    // Rewards with a share of 0 are not mentioned, so the length of the list depends on the kind
    // of site.
    const auto chance = [&](std::string_view what, double share) {
        if (share > 0) line(strf("%s chance %s", what, cut_percent(share)));
    };
    const auto rare = [](Rarity rarity, std::string_view name) {
        return colored(name, GameData::RARITIES[rarity].color);
    };
    page.section("Reward");
    line(strf("Salvaged Alloy and %s%s tags", SiteData::faction_name(site.faction),
              site.allies.empty() ? "" : ", " + ally_names(site)));
    line("Chance of a regional module drop");
    chance("Encrypted Databank", chances.databank);
    chance("Ancient Navigation Relic", chances.relic);
    chance("Tech II module", chances.tech2);
    chance("Deadspace module", chances.deadspace);
    if (kind.level >= 7) line("Guaranteed deadspace module, extra databanks and Tech II rolls");
    chance("Faction boss trophy", chances.trophy);
    // Rare modules are listed only for dangerous sites, so everything below this line is left out
    // for the others.
    if (!SiteData::is_danger(kind)) return;
    // Rounded to a whole percent, halves upwards: 0.125 becomes 13%. The officer chance below
    // keeps one decimal, so that 0.015 can read 1.5%.
    line(strf("%s module chance %d%%", rare(Rarity::FACTION, "Rare faction"),
              round_half_away(chances.faction_rare * 100)));
    if (kind.level >= 7)
        line(strf("%s module chance %.1f%%", rare(Rarity::OFFICER, "Officer"), chances.officer_rare * 100));
    line("Bosses here can drop rare modules too");
}

// `beacon` may be null, and then the distance is left out. An unidentified site gets no distance
// even with a beacon.
void InfoPage::show_site(const SiteRecord& site, SiteBeacon* beacon) {
    const SiteKind& kind = SiteData::SITES[site.type];
    const double strength = signal(game(), site);
    begin();
    if (strength < SiteManager::IDENTIFIED) {
        unidentified(*this, site, strength);
        // Titles are plain text, so the signature goes in without the escaping that its table row
        // needs.
        return open(site.sig, "Unidentified signature");
    }
    site_facts(*this, site, kind, strength);
    site_waves(*this, site, kind);
    site_reward(*this, site, kind);
    if (ok(beacon)) _distance(*beacon);
    open(SiteData::site_name(kind, site.faction, site.allies),
         strf("%s · %s", kind.hidden ? "Signature" : "Combat Site", SiteData::level_label(kind)));
}

} // namespace kt
