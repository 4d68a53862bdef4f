#include "data/blueprints.h"
#include "data/data.h"
#include "engine/base/text.h"

// Blueprints aren't written down: what a product is worth decides what it takes to build.
namespace kt {

namespace {
struct Product {
    std::string_view id;
    int qty = 1;
    long long value = 0; // of all `qty`
    bool is_hull = false;
    bool rare = false; // Tech II, or a capital hull
};
} // namespace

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
    if (value >= 100000) parts["salvaged_alloy"] = std::clamp(value / 25000, 4ll, 100ll);
    if (value >= 900000) parts["encrypted_databank"] = std::clamp(value / 1000000, 1ll, 10ll);
    if (product.rare) parts["navigation_relic"] = 1;
    return parts;
}

static void add_materials(ItemCounts& mats, double product_value, double worth) {
    static constexpr struct {
        double below;
        double shares[4]; // in the order of the materials
    } BANDS[] = {{10000, {0.75, 0.25}},
                 {100000, {0.45, 0.35, 0.2}},
                 {1000000, {0.2, 0.3, 0.3, 0.2}},
                 {HUGE_VAL, {0.1, 0.2, 0.35, 0.35}}};
    const auto* band = BANDS;
    while (product_value >= band->below) ++band;
    const double* share = band->shares;
    for (const MaterialDef& material : Industry::MATERIALS)
        if (const long long count = to_int64(round_half_away(worth * *share++ / material.price)))
            mats[material.id] = count;
    if (mats.empty()) mats["mat_ferrosteel"] = 1;
}

static BlueprintDef blueprint_for(const Product& product) {
    const auto value = static_cast<double>(product.value);
    const ItemCounts components = components_of(product);
    double component_value = 0;
    for (const auto& [id, count] : components)
        component_value += static_cast<double>(GameData::ITEMS[id].price * count);

    BlueprintDef made{.id = Industry::bp_of(product.id),
                      .product = product.id,
                      .qty = product.qty,
                      .value = product.value,
                      .rare = product.rare};
    add_materials(made.mats, value, std::max(value * 0.6 - component_value, value * 0.3));
    for (const auto& [id, count] : components) made.mats[id] = count;
    made.time = std::floor((30 + 2 * std::sqrt(value)) / 5 + 0.5) * 5;
    const double price = value * (product.is_hull ? 2 : 5) * (product.rare ? Industry::RARE_PRICE_MULT : 1);
    made.price = to_int64(round_half_away(price / 100)) * 100;
    return made;
}

std::vector<BlueprintDef> Industry::_build_blueprints() {
    const auto advanced = [](std::string_view id) { return GameData::tier(id) == "II"; };
    std::vector<BlueprintDef> made;
    made.reserve(400);
    for (const ModuleDef& module : GameData::MODULES)
        if (!module.npc && module.rarity == Rarity::NONE)
            made.push_back(blueprint_for({.id = module.id, .value = module.price, .rare = advanced(module.id)}));
    for (const AmmoDef& charge : GameData::AMMO)
        made.push_back(blueprint_for(
            {.id = charge.id, .qty = AMMO_RUN, .value = static_cast<long long>(charge.price) * AMMO_RUN}));
    for (const DroneDef& drone : GameData::DRONES)
        if (!drone.npc)
            made.push_back(blueprint_for({.id = drone.id, .value = drone.price, .rare = advanced(drone.id)}));
    for (const HullDef& hull : GameData::SHIPS) {
        const bool capital = hull.category == HullCategory::CAPITALS;
        if (!hull.npc && hull.price > 0)
            made.push_back(blueprint_for({.id = hull.id, .value = hull.price, .is_hull = true, .rare = capital}));
    }
    return made;
}

const Table<BlueprintDef>& Industry::blueprints() {
    static constinit const Table<BlueprintDef> TABLE{_build_blueprints};
    return TABLE;
}

std::string Industry::bp_of(std::string_view product) { return "bp_" + std::string(product); }

std::string_view Industry::product_of(std::string_view bp) { return blueprints()[bp].product; }

std::string Industry::bp_name(std::string_view bp) { return GameData::item_name(bp); }

long long Industry::product_value(std::string_view bp) { return blueprints()[bp].value; }

bool Industry::sold_in(std::string_view region, std::string_view bp) {
    const std::string_view product = product_of(bp);
    if (GameData::is_ammo(product)) return true;
    return GameData::SHIPS.has(product) ? GameData::region_sells_ship(region, product)
                                        : GameData::region_sells_module(region, product);
}

} // namespace kt
