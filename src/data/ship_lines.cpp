/*
 * Answers where a hull stands in the ship lines and which licence it needs. Lookups go through one
 * index from hull id to line and tree row. A licence key is text made of line id and column, such
 * as "abc:2", which the licence functions take apart again.
 */
#include <charconv>
#include <unordered_map>

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

namespace {
struct Place {
    const ShipLineDef* line = nullptr;
    const ShipTreeRow* row = nullptr;
};
// The index is built on the first call and points into the rows of SHIP_LINES, which never change
// once built. A hull named twice keeps its first place; an unknown one gives two nulls.
Place place_of(std::string_view hull) {
    static const auto PLACES = [] {
        std::unordered_map<std::string_view, Place> made;
        for (const ShipLineDef& line : GameData::SHIP_LINES)
            for (const ShipTreeRow& row : line.tree) made.try_emplace(row.id, Place{&line, &row});
        return made;
    }();
    const auto found = PLACES.find(hull);
    return found == PLACES.end() ? Place{} : found->second;
}
} // namespace

std::string_view GameData::ship_line(std::string_view hull) {
    const Place place = place_of(hull);
    return place.line ? place.line->id : std::string_view();
}

std::string_view GameData::ship_parent(std::string_view hull) {
    const Place place = place_of(hull);
    return place.row ? place.row->parent : std::string_view();
}

int GameData::ship_column(std::string_view hull) {
    const Place place = place_of(hull);
    return place.row ? place.row->column : -1;
}

// Starts with the hull itself, even an unknown one, and ends at the root, whose parent is empty.
// The parents must not form a circle, or the loop would not end.
std::vector<std::string> GameData::ship_ancestors(std::string_view hull) {
    std::vector<std::string> found;
    while (!hull.empty()) {
        found.emplace_back(hull);
        hull = ship_parent(hull);
    }
    return found;
}

// ---- licences

std::string GameData::license_key(std::string_view line, int column) { return strf("%s:%d", line, column); }

std::string GameData::ship_license(std::string_view hull) {
    const Place place = place_of(hull);
    return place.line ? license_key(place.line->id, place.row->column) : std::string();
}

// Gives 0 without a colon or a readable number.
int GameData::license_col(std::string_view key) {
    const size_t colon = key.find(':');
    int column = 0;
    if (colon != key.npos) std::from_chars(key.data() + colon + 1, key.data() + key.size(), column);
    return column;
}

std::string_view GameData::license_line(std::string_view key) { return key.substr(0, key.find(':')); }

// Keeps the index within the six sizes: "abc:9" counts as 5.
static int known_column(std::string_view key) { return std::clamp(GameData::license_col(key), 0, 5); }

std::string GameData::license_name(std::string_view key) {
    const std::string_view id = license_line(key);
    const ShipLineDef* line = SHIP_LINES.find(id);
    const std::string_view name = line ? line->name : id;
    return strf("%s%s %s license", name, name.ends_with("Line") ? "" : " Line", LICENSE_SIZES[known_column(key)]);
}

int GameData::license_price(std::string_view key) { return LICENSE_PRICE[known_column(key)]; }

// Hulls outside all lines and those in column 0 need no licence.
bool GameData::ship_unlocked(std::string_view hull, const LicenseKeys& owned) {
    if (!SHIP_TREE_LOCKS) return true;
    const std::string key = ship_license(hull);
    return key.empty() || license_col(key) == 0 || owned.contains(key);
}

} // namespace kt
