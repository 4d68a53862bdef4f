/*
 * Derives a blueprint for each product that can be built from the product's price.
 * build_blueprints picks the products out of the module, ammo, drone and hull tables, and
 * blueprint_for turns each one into materials, components, time and price. The finished table is
 * reached through blueprints(), which the lookups at the end use. A changed price in the data
 * therefore changes the recipe, the build time and the blueprint's price together.
 */
#include "data/data.h"
#include "data/production.h"
#include "engine/base/text.h"

// Blueprints aren't written down: what a product is worth decides what it takes to build.
namespace kt {

namespace {
// What the recipe rules need to know of a module, charge, drone or hull, so that one function
// serves all four.
struct Product {
    std::string_view id;
    int per_run = 1;
    long long value = 0; // of all `per_run`
    bool is_hull = false;
    bool rare = false; // Tech II, or a capital hull
};
} // namespace

// Salvage needed on top of the materials. Ordinary modules, charges and drones need none.
static ItemCounts components_of(const Product& product) {
    const long long value = product.value;
    ItemCounts parts;
    if (!product.is_hull) {
        if (!product.rare) return parts;
        if (value >= 25000)
            parts["encrypted_databank"] = 1;
        else
            parts["salvaged_alloy"] = 3;
        return parts;
    }
    // The limits keep the counts sensible at both ends: a hull of 100,000 needs 4 alloys, and from
    // 2,500,000 on it stays at 100. At 900,000 the division for the databank gives 0, which the
    // clamp lifts to 1.
    if (value >= 100000) parts["salvaged_alloy"] = std::clamp(value / 25000, 4ll, 100ll);
    if (value >= 900000) parts["encrypted_databank"] = std::clamp(value / 1000000, 1ll, 10ll);
    if (product.rare) parts["navigation_relic"] = 1;
    return parts;
}

// The product's value picks the band and worth is the amount split by its shares. With a value of
// 5,000 and a worth of 3,000, the first material gets 2,250 and the second 750, each divided by
// its unit price.
static void add_materials(ItemCounts& materials, double product_value, double worth) {
    static constexpr struct {
        double below;
        double shares[4]; // in the order of the materials
    } BANDS[] = {{10000, {0.75, 0.25}},
                 {100000, {0.45, 0.35, 0.2}},
                 {1000000, {0.2, 0.3, 0.3, 0.2}},
                 {HUGE_VAL, {0.1, 0.2, 0.35, 0.35}}};
    // A value right on a limit belongs to the next band, so 10,000 uses the second. The last limit
    // is infinite and ends the search.
    const auto* band = BANDS;
    while (product_value >= band->below) ++band;
    // Moves on with each material, even one whose count rounds to zero, so shares and materials
    // stay in step. A band has four shares, so the material table may not have more rows than
    // that.
    const double* share = band->shares;
    for (const MaterialDef& material : Production::MATERIALS)
        if (const long long count = to_int64(round_half_away(worth * *share++ / material.price)))
            materials[material.id] = count;
    // Something very cheap can round to nothing everywhere; it still costs one piece to build.
    if (materials.empty()) materials["mat_ferrosteel"] = 1;
}

static BlueprintDef blueprint_for(const Product& product) {
    const auto value = static_cast<double>(product.value);
    const ItemCounts components = components_of(product);
    double component_value = 0;
    for (const auto& [id, count] : components)
        component_value += static_cast<double>(GameData::ITEMS[id].price * count);

    BlueprintDef made{.id = Production::blueprint_of(product.id),
                      .product = product.id,
                      .per_run = product.per_run,
                      .value = product.value,
                      .rare = product.rare};
    // Materials make up 60% of the value less what the components are worth, but at least 30%. For
    // a value of 10,000 with components worth 4,000, 2,000 would be left, so 3,000 applies. The
    // components follow afterwards, because add_materials looks for an empty list to add its one
    // piece.
    add_materials(made.materials, value, std::max(value * 0.6 - component_value, value * 0.3));
    for (const auto& [id, count] : components) made.materials[id] = count;
    // Grows with the root of the value and is rounded to a multiple of 5: a value of 1,000 gives
    // 93.2, hence 95.
    made.time = std::floor((30 + 2 * std::sqrt(value)) / 5 + 0.5) * 5;
    // Rounded to whole hundreds: an ordinary module worth 1,230 gives 6,150 and then 6,200.
    const double price = value * (product.is_hull ? 2 : 5) * (product.rare ? Production::RARE_PRICE_MULT : 1);
    made.price = to_int64(round_half_away(price / 100)) * 100;
    return made;
}

std::vector<BlueprintDef> Production::build_blueprints() {
    const auto advanced = [](std::string_view id) { return GameData::tier(id) == "II"; };
    std::vector<BlueprintDef> made;
    made.reserve(400);
    // NPC modules and those with a rarity get no blueprint.
    for (const ModuleDef& module : GameData::MODULES)
        if (!module.npc && module.rarity == Rarity::NONE)
            made.push_back(blueprint_for({.id = module.id, .value = module.price, .rare = advanced(module.id)}));
    for (const AmmoDef& charge : GameData::AMMO)
        made.push_back(blueprint_for(
            {.id = charge.id, .per_run = AMMO_RUN, .value = static_cast<long long>(charge.price) * AMMO_RUN}));
    for (const DroneDef& drone : GameData::DRONES)
        if (!drone.npc)
            made.push_back(blueprint_for({.id = drone.id, .value = drone.price, .rare = advanced(drone.id)}));
    for (const HullDef& hull : GameData::SHIPS) {
        const bool capital = hull.category == HullCategory::CAPITALS;
        // A hull without a price has no value to derive a recipe from.
        if (!hull.npc && hull.price > 0)
            made.push_back(blueprint_for({.id = hull.id, .value = hull.price, .is_hull = true, .rare = capital}));
    }
    return made;
}

const Table<BlueprintDef>& Production::blueprints() {
    static constinit const Table<BlueprintDef> TABLE{build_blueprints};
    return TABLE;
}

std::string Production::blueprint_of(std::string_view product) { return "bp_" + std::string(product); }

// Looks the product up in the table instead of cutting off the prefix.
std::string_view Production::product_of(std::string_view blueprint) { return blueprints()[blueprint].product; }

long long Production::product_value(std::string_view blueprint) { return blueprints()[blueprint].value; }

// Blueprints for charges are sold everywhere, those for hulls where the region sells the ship.
// Everything else, drones included, is asked for as a module.
bool Production::sold_in(std::string_view region, std::string_view blueprint) {
    const std::string_view product = product_of(blueprint);
    if (GameData::is_ammo(product)) return true;
    return GameData::SHIPS.has(product) ? GameData::region_sells_ship(region, product)
                                        : GameData::region_sells_module(region, product);
}

} // namespace kt
