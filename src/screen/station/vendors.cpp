/*
 * Holds the fixed table of kiosks and a second one that says which kiosk sells which kind of
 * goods. The two are joined by the kiosk's key: a kind gives a key, and the key gives the row.
 */
#include "screen/station/vendors.h"

#include <algorithm>

namespace kt {

static constexpr VendorRow KIOSKS[] = {
    {"munitions", "MUNITIONS", "Ammunition and charges", {-27, -2.9}, {1.0, 0.62, 0.3}, "ammo"},
    {"outfitter", "OUTFITTER", "Ship modules", {-20.5, -2.9}, {0.4, 0.8, 1.0}, "module"},
    {"drones", "DRONE DEPOT", "Combat and mining drones", {-14, -2.9}, {0.7, 1.0, 0.45}, "drone"},
    {"hulls", "HULL BROKER", "Ships", {14, -2.9}, {0.55, 1.0, 0.75}, "ship"},
    {"archive", "BLUEPRINT ARCHIVE", "Blueprints and structure kits", {20.5, -2.9}, {0.85, 0.6, 1.0}, "bp"},
    {"commodities", "COMMODITIES", "Ore, materials and salvage", {27, -2.9}, {1.0, 0.85, 0.4}, "ore"},
};

// Several kinds may share a kiosk, as "bp" and "kit" do. Each vendor here must be spelt like a key
// in KIOSKS, or find_vendor gives null for it.
static constexpr VendorOf SELLERS[] = {
    {"ammo", "munitions"},   {"module", "outfitter"},    {"drone", "drones"},         {"ship", "hulls"},
    {"bp", "archive"},       {"kit", "archive"},         {"ore", "commodities"},      {"material", "commodities"},
    {"loot", "commodities"}, {"own_ore", "commodities"}, {"own_item", "commodities"},
};

const std::span<const VendorRow> VENDORS = KIOSKS;
const std::span<const VendorOf> VENDOR_OF = SELLERS;

std::string_view vendor_for(std::string_view kind) {
    const auto found = std::ranges::find(SELLERS, kind, &VendorOf::kind);
    return found == std::end(SELLERS) ? "" : found->vendor;
}

// The pointer leads into the constant table, so it stays good for the whole run and nobody has to
// free it.
const VendorRow* find_vendor(std::string_view key) {
    const auto found = std::ranges::find(KIOSKS, key, &VendorRow::key);
    return found == std::end(KIOSKS) ? nullptr : found;
}

} // namespace kt
