/*
 * Turns a collected market into what its window shows: the place and path of a category, and the
 * entries that pass the player's filter. `filter` sends the entries through `passes`, which tries
 * words and prices first and asks `has_tech`, `size_of` and `fits_ship` just for choices that are
 * set. What passes raises the counts of its categories, and is returned if it belongs to the
 * wanted one. The result points into `_own` and `_market`, so it goes stale once these are filled
 * anew.
 */
#include "screen/windows/market_list.h"

#include <algorithm>

#include "data/module_kinds.h"
#include "data/production.h"
#include "game/game.h"
#include "game/stores.h"

namespace kt {

int MarketList::find(std::string_view key) const {
    const auto place = _places.find(key);
    return place == _places.end() ? -1 : place->second;
}

std::string MarketList::path(std::string_view key) const {
    std::string path;
    // Climbs from the node to the top and puts each label in front, so "High slots" becomes
    // "Modules › High slots". An unknown key starts at -1 and skips the loop.
    for (int at = find(key); at >= 0; at = _categories[at].above)
        path = path.empty() ? _categories[at].label : strf("%s › %s", _categories[at].label, path);
    return path;
}

std::string MarketList::signature() const {
    // Keys go in by their order, labels and counts don't: a filter that merely changes counts
    // leaves the signature as it was.
    std::string text = strf("%d|%s|", _place, _region);
    for (const MarketCategory& category : _categories) text += category.key + ',';
    return text;
}

// ---- the filter

enum Tech { ANY_TECH, TECH_1, TECH_2, SPECIALITY };
// Both enums follow the order of `MarketList::TECHS` and `SORTS`. The filter holds the choices as
// plain ints, so a new one needs the same place in both.
enum Sort { AS_LISTED, BY_NAME, CHEAPEST, DEAREST };

bool MarketFilter::any() const { return !trimmed(search).empty() || least || most || tech || size || fits; }

static std::string kind_words(const MarketEntry& entry) {
    const std::string& id = entry.id;
    switch (entry.kind) {
    case ListingKind::SHIP: return strf("%s ship %s", GameData::SHIPS[id].cls, GameData::ship_category(id));
    case ListingKind::MODULE: {
        const ModuleDef& module = GameData::MODULES[id];
        return strf("%s %s %s", GameData::SLOT_NAMES[GameData::module_slot(module)], MODULE_KINDS[module.kind].category,
                    text_of(module.wtype));
    }
    case ListingKind::DRONE: return GameData::drone_class_label(id);
    case ListingKind::AMMO: return strf("ammo charge %s", text_of(GameData::AMMO[id].wtype));
    case ListingKind::BP: return "blueprint";
    case ListingKind::KIT: return "anchoring kit structure";
    case ListingKind::ORE:
    case ListingKind::OWN_ORE: return "ore";
    case ListingKind::MATERIAL: return "refined material";
    case ListingKind::LOOT: return "salvage loot";
    case ListingKind::OWN_ITEM: return std::string(GameData::item_kind(id));
    case ListingKind::NONE: break;
    }
    return "";
}

// Goods that are no hull, module, drone or charge fail whatever tech is chosen. A tier other than
// "" and "II" passes neither of the first two choices.
static bool has_tech(std::string_view id, int tech) {
    const bool hull = GameData::SHIPS.has(id);
    if (!hull && !GameData::is_module(id) && !GameData::is_drone(id) && !GameData::is_ammo(id)) return false;
    if (tech == TECH_1) return GameData::tier(id).empty();
    if (tech == TECH_2) return GameData::tier(id) == "II";
    // At most a quarter of the regions may sell a speciality, rounded down but never below one:
    // with 10 regions that is 2. What no region sells is none.
    const int most = std::max(GameData::REGIONS.size() / 4, 1);
    const auto regions =
        std::ssize(GameData::regions_selling(hull ? GameData::Stock::SHIPS : GameData::Stock::MODULES, id));
    return regions >= 1 && regions <= most;
}

// Hulls, drones and area weapons have one.
static ModuleSize size_of(std::string_view id) {
    using enum ModuleSize;
    if (const ModuleDef* module = GameData::MODULES.find(id)) return module->size;
    if (const DroneDef* drone = GameData::DRONES.find(id)) {
        static constexpr ByEnum<DroneSize, ModuleSize> SIZES{{SMALL, MEDIUM, LARGE, NONE}};
        return drone->size == DroneSize::NONE ? NONE : SIZES[drone->size];
    }
    const HullDef* hull = GameData::SHIPS.find(id);
    if (!hull) return NONE;
    // Frigates and destroyers, cruisers and battlecruisers, battleships, capitals.
    static constexpr ModuleSize BY_COLUMN[] = {SMALL, SMALL, MEDIUM, MEDIUM, LARGE, CAPITAL};
    // Columns past the table count as capitals: 7 becomes 5. Without a column the category indexes
    // the same table, so `HullCategory` has to keep this order up to CAPITALS.
    if (const int column = GameData::ship_column(id); column >= 0) return BY_COLUMN[std::min(column, 5)];
    return hull->category <= HullCategory::CAPITALS ? BY_COLUMN[static_cast<int>(hull->category)] : NONE;
}

// Asks what the hull could take, not what is free now: an occupied slot still counts, and so does
// a full drone bay or hold. Charges depend on the weapons fitted. Hulls and ore never fit.
static bool fits_ship(const SpaceGame& game, std::string_view id) {
    const std::string& hull = game.flown().type;
    if (const ModuleDef* module = GameData::MODULES.find(id)) {
        const std::vector<Slot> slots = GameData::slot_layout(hull);
        return std::ranges::find(slots, GameData::module_slot(*module)) != slots.end() &&
               GameData::module_fits_hull(*module, hull);
    }
    if (const DroneDef* drone = GameData::DRONES.find(id))
        return GameData::drone_fits_hull(*drone, hull) && GameData::drone_bay(hull) >= drone->volume &&
               GameData::drone_bandwidth(hull) >= drone->bandwidth;
    if (const AmmoDef* charge = GameData::AMMO.find(id))
        return std::ranges::any_of(game.flown().fitting, [&](const std::string& module) {
            return GameData::weapon_ammo_type(module) == charge->wtype;
        });
    const KitDef* kit = GameData::KITS.find(id);
    return kit && kit->volume <= game.stores.hold_size();
}

static bool passes(const SpaceGame& game, const MarketFilter& by, const std::vector<std::string>& words,
                   MarketEntry& entry) {
    if (!words.empty()) {
        // Written once per entry, in lower case like the search. The space between the two parts
        // keeps it from being empty, so it isn't built again.
        if (entry.words.empty()) entry.words = to_lower(strf("%s %s", entry.name, kind_words(entry)));
        for (const std::string& word : words)
            if (entry.words.find(word) == std::string::npos) return false;
    }
    // Both bounds include the step itself, and step 0 sets none: `least` 2 lets 10'000 pass and
    // stops 9'999.
    if (by.least && entry.price < MarketList::PRICE_STEPS[by.least]) return false;
    if (by.most && entry.price > MarketList::PRICE_STEPS[by.most]) return false;
    if (!by.tech && !by.size && !by.fits) return true;
    // A blueprint is judged by what it makes.
    const std::string_view id = entry.kind == ListingKind::BP ? Production::product_of(entry.id) : entry.id;
    if (by.tech && !has_tech(id, by.tech)) return false;
    if (by.size && size_of(id) != static_cast<ModuleSize>(by.size - 1)) return false;
    return !by.fits || entry.owned() || fits_ship(game, id); // what doesn't fit can still be sold
}

std::vector<const MarketEntry*> MarketList::filter(const SpaceGame& game, const MarketFilter& by,
                                                   std::string_view category) {
    std::vector<std::string> words = split(to_lower(by.search), " ");
    // Doubled spaces can leave empty words. They would match everything, yet make `passes` write
    // search texts for nothing.
    std::erase(words, "");
    const int wanted = find(category);
    for (MarketCategory& each : _categories) each.count = 0;

    std::vector<const MarketEntry*> found;
    for (std::vector<MarketEntry>* entries : {&_own, &_market})
        for (MarketEntry& entry : *entries) {
            if (!passes(game, by, words, entry)) continue;
            // Counted before the category is looked at, so the whole tree shows its hits and not
            // just the open branch.
            for (const int at : entry.categories) ++_categories[at].count;
            if (entry.categories.has(wanted)) found.push_back(&entry);
        }
    // Stable sorts leave equals as listed, with the player's own things ahead of the market's.
    if (by.sort == BY_NAME)
        std::ranges::stable_sort(found, [](auto* a, auto* b) { return natural_compare(a->name, b->name) < 0; });
    if (by.sort == CHEAPEST) std::ranges::stable_sort(found, {}, &MarketEntry::price);
    if (by.sort == DEAREST) std::ranges::stable_sort(found, std::ranges::greater(), &MarketEntry::price);
    return found;
}

} // namespace kt
