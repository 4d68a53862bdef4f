/*
 * Gathers the entries of a market and the tree of categories they are listed under. collect()
 * rebuilds the market's part when the region or the kind of place changes, then sets the ore
 * prices and lists the player's own goods anew on each call. While the tree grows, every entry
 * notes the indices of all categories it belongs to, from the root down. _tidy() finally removes
 * needless levels and renumbers the rest, so indices taken before it are void afterwards and
 * categories are looked up by key.
 */
#include "data/module_kinds.h"
#include "data/production.h"
#include "game/game.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/windows/market_list.h"

// What a market lists, and the tree of its categories.
namespace kt {

static constexpr ByEnum<WeaponType, std::string_view> WTYPE_NAMES{{"Lasers", "Rail drivers", "Conduit beams",
                                                                   "Corrosion launchers", "Bombs", "Siege fuel",
                                                                   "Cap booster charges", "Jump"}};

// Families of upgrades. A module belongs to the first one that has a column of it.
struct PassiveFamily {
    // The key becomes a part of the category's path, the label is what is shown.
    std::string_view key, label;
    FixedList<Stat, 7> stats;
};
// The order decides where a module with several bonuses goes: one with both a resistance and added
// armor stands under "Resistance", because that comes before "Armor".
static constexpr PassiveFamily PASSIVE_FAMILIES[] = {
    {"drone_upgrades",
     "Drone upgrades",
     {Stat::DRONE_DAMAGE_MULT, Stat::DRONE_HP_MULT, Stat::DRONE_SPEED_MULT, Stat::DRONE_TRACKING_MULT,
      Stat::DRONE_RANGE_MULT, Stat::DRONE_MINING_MULT, Stat::DRONE_CONTROL_ADD}},
    {"area_weapon_upgrades", "Area weapon upgrades", {Stat::AOE_DAMAGE_MULT, Stat::AOE_RADIUS_MULT}},
    {"weapon_upgrades", "Weapon upgrades", {Stat::DAMAGE_MULT, Stat::TRACKING_MULT, Stat::RANGE_MULT}},
    {"mining_upgrades", "Mining upgrades", {Stat::MINING_MULT}},
    {"resistance", "Resistance", {}}, // has a table instead of columns
    {"armor", "Armor", {Stat::ARMOR_ADD}},
    {"shield", "Shield", {Stat::SHIELD_ADD, Stat::SHIELD_REGEN_MULT}},
    {"capacitor", "Capacitor", {Stat::CAP_ADD, Stat::CAP_REGEN_MULT}},
    {"electronics", "Electronics", {Stat::LOCK_RANGE_MULT, Stat::SCAN_MULT}},
    {"hull_and_warp", "Hull & warp", {Stat::HULL_HP_MULT, Stat::WARP_STAB_ADD, Stat::WARP_MULT}},
    {"cargo_and_speed", "Cargo & speed", {Stat::CARGO_MULT, Stat::SPEED_MULT}},
};

static const PassiveFamily* family_of(const ModuleDef& module) {
    for (const PassiveFamily& family : PASSIVE_FAMILIES) {
        // An empty list of stats marks the family that is recognized by its resistances. The loop
        // below does nothing for it, so a module without any moves on to the next family.
        if (family.stats.empty() && module.has_resist()) return &family;
        for (const Stat stat : family.stats)
            if (module.stat(stat) != 0) return &family;
    }
    // No family fits; sub_category() then returns an empty key, and the module stays directly
    // under its kind.
    return nullptr;
}

// The level below the kind of a module; without a key there is none.
struct SubCategory {
    std::string_view key;
    std::string label;
};
static SubCategory sub_category(const ModuleDef& module) {
    switch (module.kind) {
    case ModuleKind::WEAPON: return {text_of(module.wtype), std::string(WTYPE_NAMES[module.wtype])};
    case ModuleKind::EWAR: return {text_of(module.effect), std::string(GameData::EWAR_EFFECTS[module.effect].name)};
    case ModuleKind::AOE: return {text_of(module.aoe), strf("%ss", GameData::AOE_TYPES[module.aoe].name)};
    case ModuleKind::PASSIVE:
        if (const PassiveFamily* family = family_of(module)) return {family->key, std::string(family->label)};
        return {};
    default: return {};
    }
}

// ---- the builder

int MarketList::_category(int above, std::string_view part, std::string_view label) {
    std::string key = above < 0 ? "" : _categories[above].key + '/';
    key += part;
    // The index is the size before the push below, so the map and the list agree. The key has been
    // moved into the map, hence it is read back from there.
    const auto [place, added] = _places.try_emplace(std::move(key), static_cast<int>(_categories.size()));
    if (added) _categories.push_back({.key = place->first, .label = std::string(label), .above = above});
    return place->second;
}

void MarketList::_add(ListingKind kind, std::string_view id, std::string_view name, long long price,
                      const FixedList<int, 7>& categories) {
    _market.push_back({kind, std::string(id), std::string(name), price, categories, ""});
}

void MarketList::collect(const SpaceGame& game, MarketPlace place) {
    const std::string_view region = GameData::system_region(game.pilot.system);
    // The stock depends on nothing but region and place, so it is kept while both stay the same.
    // An empty tree means that nothing was collected yet.
    if (_categories.empty() || place != _place || region != _region) _collect_market(region, place);
    // Ore entries are created with the price 0 and get their real one here, on each call, without
    // a rebuild.
    for (MarketEntry& entry : _market)
        if (entry.kind == ListingKind::ORE)
            entry.price = to_int64(round_half_away(game.ore_prices.price(region, entry.id)));
    _collect_own(game);
}

void MarketList::_collect_market(std::string_view region, MarketPlace place) {
    _region = region;
    _place = place;
    _market.clear();
    _categories.clear();
    _places.clear();
    // Created first and, as a root, never dropped, so it has index 0 before and after _tidy() and
    // _all stays valid.
    _all = _category(-1, "all", "All items");
    if (place != MarketPlace::VIEW) {
        const int own = _category(-1, "own", "Your items");
        _category(own, "ore", "Ore hold");
        _category(own, "hangar", "Item hangar");
    }
    // A structure lists nothing but the player's own goods, so its tree has only "all" and the
    // branch "own".
    if (place != MarketPlace::STRUCTURE) {
        _collect_hulls();
        _collect_modules();
        _collect_drones_and_charges();
        _collect_blueprints_and_kits();
        _collect_goods();
    }
    // Has to follow all collecting, since it judges a category by the entries that use it.
    _tidy();
}

// ---- the player's own

void MarketList::_collect_own(const SpaceGame& game) {
    _own.clear();
    if (_place == MarketPlace::VIEW) return;
    const auto add = [&](ListingKind kind, const std::string& id, long long price, std::string_view category) {
        // Looked up by key, because _tidy() may have changed the indices. It keeps the categories
        // under "own" even when empty, so they are there to be found.
        FixedList<int, 7> categories{find("own"), find(category)};
        // Elsewhere "all" is left to what the market sells; in a structure nothing else would fill
        // it.
        if (_place == MarketPlace::STRUCTURE) categories.push_back(find("all"));
        _own.push_back({kind, id, GameData::item_name(id), price, categories, ""});
    };
    // The price here is that of the whole stack, not of one unit as with the entries for sale.
    for (const auto& [id, units] : game.flown().cargo_ore)
        add(ListingKind::OWN_ORE, id, game.trade.ore_value(id, units), "own/ore");
    for (const auto& [id, count] : game.stores.hangar())
        add(ListingKind::OWN_ITEM, id, game.trade.market_value(id, count), "own/hangar");
}

// ---- what stations sell

void MarketList::_collect_hulls() {
    const int ships = _category(-1, "ship", "Ships");
    const int lines = _category(ships, "line", "By line");
    // Lines and classes are created up front to give them the order of the game data, not that of
    // the first hull found. Those that stay without a hull are dropped by _tidy().
    for (const ShipLineDef& line : GameData::SHIP_LINES) _category(lines, line.id, line.name);
    const int classes = _category(ships, "class", "By class");
    for (const std::string_view category : GameData::SHIP_CATEGORIES) _category(classes, category, category);

    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc || !GameData::region_sells_ship(_region, hull.id)) continue;
        const std::string_view line = GameData::ship_line(hull.id), category = GameData::ship_category(hull);
        // Hulls without a line are gathered under "Other hulls", which therefore comes behind the
        // named lines.
        const int of_line = line.empty() ? _category(lines, "other", "Other hulls") : _category(lines, line, "");
        const int of_category = _category(classes, category, category);
        const int of_class = _category(of_category, hull.cls, hull.cls);
        // A hull stands in two branches, by line and by class. These seven indices fill the list
        // completely; a further level would need a larger FixedList, here and wherever else it is
        // used.
        _add(ListingKind::SHIP, hull.id, hull.name, hull.price,
             {_all, ships, lines, of_line, classes, of_category, of_class});
    }
}

void MarketList::_collect_modules() {
    const int modules = _category(-1, "module", "Modules");
    // All slots come first, in their fixed order, so the call in the loop below finds them and can
    // pass an empty label.
    for (const Slot slot : GameData::SLOT_TYPES)
        _category(modules, text_of(slot), strf("%ss", GameData::SLOT_NAMES[slot]));
    for (const ModuleDef& module : GameData::MODULES) {
        if (module.npc || !GameData::region_sells_module(_region, module.id)) continue;
        const int slot = _category(modules, text_of(GameData::module_slot(module)), "");
        const int kind = _category(slot, text_of(module.kind), MODULE_KINDS[module.kind].category);
        // Four levels, or five when the module has a subcategory.
        FixedList<int, 7> categories{_all, modules, slot, kind};
        if (const SubCategory sub = sub_category(module); !sub.key.empty())
            categories.push_back(_category(kind, sub.key, sub.label));
        _add(ListingKind::MODULE, module.id, module.name, module.price, categories);
    }
}

void MarketList::_collect_drones_and_charges() {
    const int drones = _category(-1, "drone", "Drones");
    for (const DroneDef& drone : GameData::DRONES) {
        if (drone.npc || !GameData::region_sells_module(_region, drone.id)) continue;
        // Fighters get a category of their own, whatever their role.
        const int role = GameData::is_fighter(drone) ? _category(drones, "fighter", "Capital fighters")
                                                     : _category(drones, text_of(drone.role),
                                                                 strf("%s drones", GameData::DRONE_ROLES[drone.role]));
        _add(ListingKind::DRONE, drone.id, drone.name, drone.price, {_all, drones, role});
    }
    const int charges = _category(-1, "ammo", "Ammunition");
    // Unlike hulls, modules and drones, ammunition is listed in every region.
    for (const AmmoDef& charge : GameData::AMMO) {
        const bool canister = charge.wtype == WeaponType::CORROSION;
        // The shared names speak of the launchers for this type, which wouldn't suit what is
        // loaded into them.
        const int type =
            _category(charges, text_of(charge.wtype), canister ? "Corrosion canisters" : WTYPE_NAMES[charge.wtype]);
        _add(ListingKind::AMMO, charge.id, charge.name, charge.price, {_all, charges, type});
    }
}

void MarketList::_collect_blueprints_and_kits() {
    const int blueprints = _category(-1, "bp", "Blueprints");
    for (const BlueprintDef& blueprint : Production::blueprints()) {
        if (!Production::sold_in(_region, blueprint.id)) continue;
        const std::string_view product = GameData::item_kind(blueprint.product);
        // Grouped by the kind of what the blueprint makes, so new kinds of products get their
        // category by themselves.
        const int kind = _category(blueprints, product, strf("%s blueprints", capitalized(product)));
        _add(ListingKind::BP, blueprint.id, GameData::item_name(blueprint.id), blueprint.price,
             {_all, blueprints, kind});
    }
    const int kits = _category(-1, "kit", "Structure kits");
    for (const KitDef& kit : GameData::KITS) _add(ListingKind::KIT, kit.id, kit.name, kit.price, {_all, kits});
}

// ---- what they only buy

void MarketList::_collect_goods() {
    // These goods aren't filtered by region. Ore has no name apart from its id, so the id is
    // shown.
    const int ores = _category(-1, "ore", "Ore");
    for (const OreDef& ore : GameData::ORES) _add(ListingKind::ORE, ore.id, ore.id, 0, {_all, ores}); // its price moves
    const int materials = _category(-1, "material", "Materials");
    for (const MaterialDef& material : Production::MATERIALS)
        _add(ListingKind::MATERIAL, material.id, material.name, GameData::sell_price(material.id), {_all, materials});
    const int salvage = _category(-1, "loot", "Salvage");
    for (const LootItemDef& item : GameData::ITEMS)
        _add(ListingKind::LOOT, item.id, item.name, GameData::sell_price(item.id), {_all, salvage});
}

// ---- the tree

// A level with a single child says nothing: what the child holds stands under its parent.
void MarketList::_drop_single_children(std::string_view prefix, std::vector<bool>& dropped) const {
    // The number of children that are still kept, and the latest of them, which is the only one
    // where the number is 1.
    std::vector<int> children(_categories.size()), last(_categories.size());
    for (size_t i = 0; i < _categories.size(); ++i) {
        const int above = _categories[i].above;
        // The prefix is matched against the parent's key. As it ends in a slash, "module/" spares
        // the root "module" itself: even a single slot stays visible below it.
        if (dropped[i] || above < 0 || !_categories[above].key.starts_with(prefix)) continue;
        ++children[above];
        last[above] = static_cast<int>(i);
    }
    // Dropping starts after all counting, so a chain goes at once: if a slot has one kind and that
    // has one subcategory, both are dropped and the modules stand directly under the slot.
    for (size_t i = 0; i < _categories.size(); ++i)
        if (children[i] == 1) dropped[last[i]] = true;
}

// Takes out the categories that nobody needs. What they held stays in those above.
void MarketList::_tidy() {
    // Everything counts as unused until an entry names it. Entries name all levels above them too,
    // so no used category loses its parent here.
    std::vector<bool> dropped(_categories.size(), true);
    for (const MarketEntry& entry : _market)
        for (const int at : entry.categories) dropped[at] = false;
    // Roots and the player's own branch stay even without entries; the own goods are only
    // collected after this.
    for (size_t i = 0; i < _categories.size(); ++i)
        if (_categories[i].above < 0 || _categories[i].key.starts_with("own")) dropped[i] = false;
    _drop_single_children("ship/class/", dropped);
    _drop_single_children("module/", dropped);

    // Parents stand before their children, so what is above has its final place already.
    std::vector<int> places(_categories.size(), -1);
    std::vector<MarketCategory> kept;
    _places.clear();
    for (size_t i = 0; i < _categories.size(); ++i) {
        MarketCategory& category = _categories[i];
        // For three nested categories 0, 1 and 2 with 1 dropped, the places become 0, 0 and 1: the
        // dropped one passes on its parent's place, and category 2 hangs under 0.
        const int above = category.above < 0 ? -1 : places[category.above];
        if (dropped[i]) {
            places[i] = above;
            continue;
        }
        places[i] = static_cast<int>(kept.size());
        // The key has to be copied before the category is moved away below.
        _places.emplace(category.key, places[i]);
        category.above = above;
        kept.push_back(std::move(category));
    }
    for (MarketEntry& entry : _market) {
        FixedList<int, 7> categories;
        // Dropped indices are left out, not translated: they would yield the parent's place, which
        // the entry lists already, and so name it twice.
        for (const int at : entry.categories)
            if (!dropped[at]) categories.push_back(places[at]);
        entry.categories = categories;
    }
    _categories = std::move(kept);
}

} // namespace kt
