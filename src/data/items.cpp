/*
 * Holds the tables for ores, loot, anchoring kits, structures and rarities, and joins them with
 * the catalogue's other tables into one index from id to kind, name, volume and sell price. The
 * index is built on the first call of all_items and stays unchanged afterwards; item_kind,
 * item_name, item_volume and sell_price read it through find_item, each with its own fallback for
 * an unknown id. The rarity methods and can_anchor_in go to the tables directly.
 */
#include <unordered_map>

#include "data/data.h"
#include "data/production.h"
#include "engine/base/text.h"

namespace kt {

// clang-format off
constinit const Table<OreDef> GameData::ORES{[] { return std::vector<OreDef>{ // from cheap to dear
    {"Ferrite", {0.55, 0.44, 0.35}, 1.5, 0.1},
    {"Cobaltine", {0.32, 0.47, 0.75}, 4, 0.15},
    {"Lumenite", {0.88, 0.72, 0.3}, 10, 0.2},
    {"Voidglass", {0.58, 0.28, 0.9}, 30, 0.25},
}; }};

constinit const Table<LootItemDef> GameData::ITEMS{[] { return std::vector<LootItemDef>{
    {"salvaged_alloy", "Salvaged Alloy", 800},
    {"syndicate_insignia", "Syndicate Insignia", 6000},
    {"warlord_core", "Warlord Command Core", 60000},
    {"freebooter_tags", "Freebooter Dog Tags", 1500},
    {"corsair_ledger", "Corsair Captain's Ledger", 20000},
    {"hive_fragment", "Hive Logic Fragment", 7000},
    {"hive_heart", "Hive Mother Neural Core", 90000},
    {"veil_sigil", "Covenant Sigil", 9000},
    {"hierarch_relic", "Hierarch's Reliquary", 120000},
    {"encrypted_databank", "Encrypted Databank", 15000},
    {"navigation_relic", "Ancient Navigation Relic", 45000},
}; }};

// Kit and structure name each other by id, here in the last column and in STRUCTURES as .kit, so
// renaming one means changing both.
constinit const Table<KitDef> GameData::KITS{[] { return std::vector<KitDef>{
    {"outpost_kit", "Outpost Anchoring Kit", 1500000, 1000, "outpost"},
    {"citadel_kit", "Citadel Anchoring Kit", 6000000, 8000, "citadel"},
}; }};

// The descriptions repeat numbers by hand: .ore_rate 0.9 is the "90%" and .range 2500 the "25 km"
// of the citadel. Change them together. Fields a row leaves out, such as the outpost's defense,
// keep their defaults.
constinit const Table<StructureDef> GameData::STRUCTURES{[] { return std::vector<StructureDef>{
    {.id = "outpost", .name = "Outpost", .kit = "outpost_kit", .radius = 45, .anchor_time = 60,
     .desc = "A small dockable outpost of your own: board and fit ships, store modules, repair. It has 4 job slots, "
             "runs jobs 20% faster than NPC stations, refines at 88% and charges low fees."},
    {.id = "citadel", .name = "Citadel", .kit = "citadel_kit", .radius = 100, .anchor_time = 180, .ore_rate = 0.9,
     .defense = {.damage = 300, .dmg = {.em = 0.5, .thermal = 0.5}, .range = 2500, .cycle = 2.5,
                 .color = {1.0, 0.45, 0.25}},
     .desc = "Does all an outpost does and buys ore at 90% of the market price. Its battery shoots pirates within "
             "25 km. The best place to build: 8 job slots, 15% less material, 40% faster jobs, 96% refining, no fees."},
}; }};

// Rows stand in the order of the enumerators. NONE has no row, so callers must rule it out before
// indexing.
constinit const ByEnum<Rarity, RarityDef> GameData::RARITIES{{
    {"Deadspace", "DS", {0.35, 0.75, 1.0}},
    {"Faction", "F", {0.4, 1.0, 0.45}},
    {"Officer", "O", {0.85, 0.45, 1.0}},
}};
// clang-format on

// ---- one index over every id

namespace {
// The name is an owned string because blueprint names are put together while the index is built;
// the kind can be a view since it points at a literal.
struct Item {
    std::string_view kind;
    std::string name;
    double volume;
    long long sell_price;
};
struct Items {
    std::vector<std::string_view> ids; // in the order of the tables
    std::unordered_map<std::string_view, Item> by_id;
};
} // namespace

// The ids are views of text held by the table rows, which must therefore stay in place. Nothing
// called while the index is being built may come back to all_items, because re-entering the
// initialisation of a static local is undefined.
static const Items& all_items() {
    static const Items ALL = [] {
        using Data = GameData;
        Items all;
        const auto add = [&all](std::string_view id, std::string_view kind, std::string_view name, double volume,
                                long long sell_price) {
            // Ids must be unique across all tables: emplace keeps the first entry of a duplicate,
            // while this list would name it twice.
            all.ids.push_back(id);
            all.by_id.emplace(id, Item{kind, std::string(name), volume, sell_price});
        };
        // Ore prices are fractions and are rounded up, so 1.5 sells for 2. Modules, ammo, drones
        // and kits below bring half their price, loot its full price and ships nothing.
        for (const auto& row : Data::ORES) add(row.id, "ore", row.id, row.volume, to_int64(std::ceil(row.price)));
        for (const auto& row : Data::MODULES) add(row.id, "module", row.name, Data::ITEM_VOLUME, row.price / 2);
        for (const auto& row : Data::AMMO) add(row.id, "ammo", row.name, row.volume, row.price / 2);
        for (const auto& row : Data::DRONES) add(row.id, "drone", row.name, row.volume, row.price / 2);
        for (const auto& row : Data::ITEMS) add(row.id, "loot", row.name, Data::ITEM_VOLUME, row.price);
        for (const auto& row : Data::KITS) add(row.id, "kit", row.name, row.volume, row.price / 2);
        for (const auto& row : Data::SHIPS) add(row.id, "ship", row.name, Data::ITEM_VOLUME, 0);
        for (const auto& row : Production::MATERIALS)
            add(row.id, "material", row.name, Production::MATERIAL_VOLUME, Production::sell_price(row.id));
        // Has to come after the tables of the products, since at() throws when the product is not
        // indexed yet.
        for (const auto& row : Production::blueprints())
            add(row.id, "blueprint", all.by_id.at(row.product).name + " Blueprint", Production::BLUEPRINT_VOLUME,
                Production::sell_price(row.id));
        return all;
    }();
    return ALL;
}

// Returns null for an unknown id. The pointer stays valid because the index does not change once
// built.
static const Item* find_item(std::string_view id) {
    const auto& by_id = all_items().by_id;
    const auto found = by_id.find(id);
    return found == by_id.end() ? nullptr : &found->second;
}

const std::vector<std::string_view>& GameData::item_ids() { return all_items().ids; }

std::string_view GameData::item_kind(std::string_view id) {
    const Item* item = find_item(id);
    return item ? item->kind : "unknown";
}

// An unknown id is returned as its own name, so a text still has something to show.
std::string GameData::item_name(std::string_view id) {
    const Item* item = find_item(id);
    return item ? item->name : std::string(id);
}

double GameData::item_volume(std::string_view id) {
    const Item* item = find_item(id);
    return item ? item->volume : ITEM_VOLUME;
}

long long GameData::sell_price(std::string_view id) {
    const Item* item = find_item(id);
    return item ? item->sell_price : 0;
}

// ---- rarity

std::string_view GameData::tier(std::string_view id) {
    // The order settles which mark wins: blueprint, then rarity, then the "_2" suffix, then the
    // "F" of npc modules and drones. A rare module whose id ends in "_2" shows its rarity, not
    // "II".
    if (Production::is_blueprint(id)) return "BP";
    const ModuleDef* module = MODULES.find(id);
    if (module && module->rarity != Rarity::NONE) return RARITIES[module->rarity].tier;
    if (id.ends_with("_2")) return "II";
    const DroneDef* drone = DRONES.find(id);
    return (module && module->npc) || (drone && drone->npc) ? "F" : "";
}

Rarity GameData::rarity(std::string_view id) {
    const ModuleDef* module = MODULES.find(id);
    return module ? module->rarity : Rarity::NONE;
}

Color GameData::rarity_color(std::string_view id, const Color& fallback) {
    const Rarity found = rarity(id);
    return found == Rarity::NONE ? fallback : RARITIES[found].color;
}

// An empty faction list means no filter on faction. Asking for NONE finds nothing, so ordinary
// modules are not returned as rare ones.
std::vector<std::string_view> GameData::rare_modules(Rarity rarity, const std::vector<std::string>& factions) {
    std::vector<std::string_view> found;
    for (const ModuleDef& module : MODULES)
        if (module.rarity == rarity && rarity != Rarity::NONE &&
            (factions.empty() || std::ranges::find(factions, module.loot_faction) != factions.end()))
            found.push_back(module.id);
    return found;
}

bool GameData::can_anchor_in(std::string_view system) {
    const SystemDef* found = SYSTEMS.find(system);
    // A security of exactly 0 still allows anchoring, 0.1 does not, and neither does an unknown
    // system.
    return found && found->sec <= 0;
}

} // namespace kt
