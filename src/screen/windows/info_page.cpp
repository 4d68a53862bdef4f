/*
 * Chooses the page for an id or a subject and provides the builder that the pages are written
 * with. A page starts with begin, gathers lines in _page through section, text, table, row and the
 * compared forms, and ends with open, which gives it to the HUD. The compared rows also keep their
 * raw numbers beside the text. The rest is wording that several pages share, such as damage types,
 * region links and market rows.
 */
#include "screen/windows/info_page.h"

#include <algorithm>

#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "game/core/figures.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/industry.h"
#include "screen/hud.h"
#include "sim/ship.h"

namespace kt {

const SpaceGame& InfoPage::game() const { return *_hud.game; }

void InfoPage::show_item(std::string_view id) {
    // The first catalogue that knows the id wins, so the order matters if an id could match more
    // than one test.
    if (const ModuleRef module = id) return _module(*module);
    if (GameData::SHIPS.has(id)) return show_hull(id);
    if (const OreDef* ore = GameData::ORES.find(id)) return _ore(*ore);
    if (const AmmoRef charge = id) return _ammo(*charge);
    if (const DroneRef drone = id) return _drone(*drone);
    if (const LootItemDef* item = GameData::ITEMS.find(id)) return _loot(*item);
    if (const KitDef* kit = GameData::KITS.find(id)) return _kit(*kit);
    if (Production::is_blueprint(id)) return _blueprint(id);
    if (Production::is_material(id)) return _material(id);
    // An unknown id still opens a page, with the id as its title, so the call never ends without
    // showing something.
    begin(id);
    text(strf("No information on file for '%s'.", RichText::escape(id)));
    open(id);
}

void InfoPage::show_subject(const CompareEntry& subject) {
    // The subject holds one alternative at a time, so at most one of these three tests succeeds.
    if (const auto* item = std::get_if<ItemSubject>(&subject)) show_item(item->id);
    if (const auto* hull = std::get_if<HullSubject>(&subject)) show_hull(hull->hull, hull->ship.get());
    if (const auto* ship = std::get_if<ShipSubject>(&subject)) show_owned_ship(ship->uid);
}

// ---- the builder

using Kind = WrittenPage::Line::Kind;

void InfoPage::begin(std::string_view item) {
    // Drops whatever an earlier page left behind. Without an item the subject keeps its default
    // value.
    _page = {};
    _page.lines.reserve(64); // most pages have fewer
    if (!item.empty()) _page.subject = ItemSubject{std::string(item)};
}

void InfoPage::_add(Kind kind, std::initializer_list<std::string_view> cells, int columns) {
    _page.lines.push_back({kind, {cells.begin(), cells.end()}, columns});
}

void InfoPage::section(std::string_view heading) { _add(Kind::HEADING, {heading}); }
void InfoPage::text(std::string_view paragraph) { _add(Kind::PARAGRAPH, {paragraph}); }
void InfoPage::table(int columns, std::initializer_list<std::string_view> heads) { _add(Kind::TABLE, heads, columns); }

void InfoPage::row(std::string_view label, std::string_view value) { _add(Kind::ROW, {label, value}); }
void InfoPage::row(std::string_view label, std::string_view base, std::string_view effective) {
    _add(Kind::ROW, {label, base, effective});
}
void InfoPage::row(std::span<const std::string> cells) {
    _page.lines.push_back({Kind::ROW, {cells.begin(), cells.end()}});
}

void InfoPage::open(std::string_view title, std::string_view subtitle, std::string_view icon) {
    _page.title = title;
    _page.subtitle = subtitle;
    _page.icon = icon;
    // The page is moved out, so begin has to run before the next one is written.
    _hud.show_page(std::move(_page));
}

// ---- rows with a base value

static std::string judged(std::string_view text, double base, double effective, bool lower_is_better) {
    // Differences too small to matter stay uncoloured. The limit is 0.0005 of the base but at
    // least 0.0005: for a base of 200 a change below 0.1 is ignored.
    if (std::abs(effective - base) < 0.0005 * std::max(1.0, std::abs(base))) return std::string(text);
    // The != turns the verdict round when lower is better: a cycle going from 5 to 4 is not
    // greater, which differs from true, so it counts as good.
    return colored(text, (effective > base) != lower_is_better ? PageColor::GOOD : PageColor::BAD);
}

// `shown` turns a number into text and is used for both columns, so they share one format. Without
// an effective value the row has only the base cell.
template <class Shown>
void InfoPage::_add_compared(std::string_view label, const ComparedNumbers& numbers, const Shown& shown) {
    const auto& [base, effective, lower_is_better] = numbers;
    if (effective)
        row(label, shown(base), judged(shown(*effective), base, *effective, lower_is_better));
    else
        row(label, shown(base));
    // Attaches the numbers to the row just added, so no other line may be added in between.
    _page.lines.back().numbers = numbers;
}

void InfoPage::compared(std::string_view label, double base, double effective) {
    _add_compared(label, {base, effective}, [](double value) { return whole(value); });
}

void InfoPage::compared(std::string_view label, double base, double effective, std::string_view format,
                        std::string_view ship, bool lower_is_better) {
    // An empty ship id means there is no ship to compare with, so the effective value is discarded
    // and only the base is shown.
    _add_compared(label, {base, ship.empty() ? std::nullopt : std::optional(effective), lower_is_better},
                  [&](double value) { return strf(format, value); });
}

void InfoPage::compared_distance(std::string_view label, double base, double effective, std::string_view ship) {
    _add_compared(label, {base, ship.empty() ? std::nullopt : std::optional(effective)}, GameData::fmt_dist);
}

// ---- what several pages say

std::string damage_types(const DamageProfile& profile) {
    std::vector<DamageType> types;
    for (const DamageType type : GameData::DMG_TYPES)
        if (profile[type] > 0) types.push_back(type);
    // Largest share first. The sort is stable, so equal shares keep the order of DMG_TYPES.
    std::ranges::stable_sort(types, std::greater{}, [&](DamageType type) { return profile[type]; });
    std::vector<std::string> parts;
    for (const DamageType type : types)
        parts.push_back(colored(strf("%s %d%%", GameData::DMG_NAMES[type], round_half_away(profile[type] * 100)),
                                GameData::DMG_COLORS[type]));
    return joined(parts, " · ");
}

std::string InfoPage::region_links(const std::vector<std::string_view>& regions) {
    // An empty list means no restriction, not that the item is sold nowhere.
    if (regions.empty()) return "every region";
    std::vector<std::string> parts;
    for (const std::string_view name : regions) {
        // A name with no matching region is kept as plain text without a link.
        const auto region = std::ranges::find(GameData::REGIONS, name, &RegionDef::name);
        if (region == GameData::REGIONS.end()) {
            parts.emplace_back(name);
            continue;
        }
        // Each region is recorded once for the page, even if its link appears in several rows.
        // This writes to _page, so it must be called between begin and open.
        if (std::ranges::find(_page.links, region->id) == _page.links.end()) _page.links.push_back(region->id);
        parts.push_back(strf("[url=%s%s][hint=Left-click: nearest station on the star map. Right-click: route options.]"
                             "%s[/hint][/url]",
                             LINK_PREFIX, region->id, colored(name, PageColor::LINK)));
    }
    return joined(parts, ", ");
}

void InfoPage::_distance(const SpaceObject& object) {
    const Ship* player = game().player;
    // No distance is written without a usable player ship, or when the object is that ship itself.
    if (!ok(player) || player == &object) return;
    text(colored(strf("\nDistance: %s", GameData::fmt_dist(player->surface_distance_to(object))), PageColor::DIM));
}

InfoPage::OnShip InfoPage::_flown_ship() const {
    const HullRef hull = game().flown().type;
    if (!hull) return {};
    // Uses the bonuses of the ship in space when there is one, and otherwise works them out from
    // the saved fitting. An empty result stands for no ship at all.
    return {hull, ok(game().player) ? game().player->bonus : GameData::passive_bonuses(game().flown().fitting)};
}

void InfoPage::market_rows(std::string_view id, GameData::Stock list, int price, bool loot_only) {
    const bool is_module = list == GameData::Stock::MODULES;
    if (loot_only) {
        row("Market", colored(is_module ? "not sold, loot only" : "not sold", PageColor::DIM));
    } else {
        // A price of zero or less is worded as the free starter hull instead of an amount.
        row("Market price", price > 0 ? credits(price) : "free (starter hull)");
        row("Sold in", region_links(GameData::regions_selling(list, id)));
    }
    // The derived id is checked before use, so an item without a blueprint gets no row.
    if (const std::string blueprint = Production::blueprint_of(id); Production::is_blueprint(blueprint))
        row("Blueprint",
            game().industry.owns(blueprint) ? colored("Unlocked", PageColor::GOOD) : colored("Locked", PageColor::DIM));
    // The sell price and volume are written for modules only; other lists end here.
    if (!is_module) return;
    row("Sells for", credits(GameData::sell_price(id)));
    row("Volume", strf("%.0f m3", GameData::item_volume(id)));
}

} // namespace kt
