/*
 * Sorts space objects into the kinds that the overview can filter by, and holds the rules of a
 * tab: which kinds it lists, how far away and in what order. Tabs go to JSON and back as words.
 * Reading is lenient: unusable parts are dropped or replaced, and with no tab left the defaults
 * take over.
 */
#include "screen/core/overview_tab.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/sites/landmark.h"
#include "sim/ship.h"

namespace kt {

OverviewKind overview_kind(const SpaceObject& object, bool enemy) {
    if (const Ship* ship = object.as_ship()) {
        const bool drone = object.kind == ObjectKind::DRONE;
        // Being an enemy goes before the faction, so a hostile object is never listed as friendly
        // or neutral.
        if (enemy) return drone ? OverviewKind::ENEMY_DRONE : OverviewKind::ENEMY_SHIP;
        if (ship->faction == ShipFaction::PLAYER)
            return drone ? OverviewKind::FRIENDLY_DRONE : OverviewKind::FRIENDLY_SHIP;
        return drone ? OverviewKind::NEUTRAL_DRONE : OverviewKind::NEUTRAL_SHIP;
    }
    switch (object.kind) {
    case ObjectKind::WRECK: return OverviewKind::WRECK;
    case ObjectKind::ASTEROID: return OverviewKind::ASTEROID;
    case ObjectKind::BELT: return OverviewKind::BELT;
    // Landmarks share the object kind of sites, so only the cast tells them apart.
    case ObjectKind::SITE: return object.as<Landmark>() ? OverviewKind::LANDMARK : OverviewKind::SITE;
    case ObjectKind::STATION: return OverviewKind::STATION;
    case ObjectKind::GATE: return OverviewKind::GATE;
    case ObjectKind::PLANET: return OverviewKind::PLANET;
    case ObjectKind::STAR: return OverviewKind::STAR;
    // Ships and drones were dealt with above. Naming the remaining kinds instead of using a
    // default lets the compiler warn about a new one that has no case.
    case ObjectKind::SHIP:
    case ObjectKind::DRONE:
    case ObjectKind::OBJECT:
    case ObjectKind::NONE: break;
    }
    return OverviewKind::OTHER;
}

bool OverviewTab::ok(OverviewKind kind) const { return std::ranges::find(cats, kind) != cats.end(); }

bool OverviewTab::in_range(double distance) const {
    // Both sides are in metres: a range of 5 km admits up to 5000.
    return range_km <= 0 || distance * GameData::UNIT_M <= range_km * 1000;
}

void OverviewTab::sort(std::vector<OverviewEntry>& entries) const {
    // Sorting by distance comes first even for the other orders: the second sort is stable, so
    // entries with equal text stay nearest first.
    std::ranges::stable_sort(entries, {}, &OverviewEntry::distance);
    if (order != OverviewSort::NAME && order != OverviewSort::TYPE) return;
    // The text is fetched once per entry here, not again in every comparison.
    std::vector<std::pair<std::string, OverviewEntry>> named;
    for (const OverviewEntry& entry : entries)
        named.emplace_back(order == OverviewSort::NAME ? entry.object->display_name : entry.object->type_label(),
                           entry);
    std::ranges::stable_sort(named, [](const auto& a, const auto& b) { return natural_compare(a.first, b.first) < 0; });
    std::ranges::transform(named, entries.begin(), [](const auto& entry) { return entry.second; });
}

std::vector<OverviewKind> OverviewTab::all_kinds() {
    std::vector<OverviewKind> all;
    for (size_t i = 0; i < count_of<OverviewKind>(); ++i) all.push_back(static_cast<OverviewKind>(i));
    return all;
}

std::vector<OverviewTab> OverviewTab::defaults() {
    using enum OverviewKind;
    return {{"All", all_kinds()},
            {"Combat", {ENEMY_SHIP, ENEMY_DRONE}},
            {"Mining", {ASTEROID, BELT, STATION}},
            {"Travel", {STATION, GATE, PLANET, BELT, STAR, SITE, LANDMARK}}};
}

std::string OverviewTab::cleaned(std::string_view name) {
    std::string clean = trimmed(name);
    // Line breaks inside the name become spaces, so that it stays on one line.
    for (char& letter : clean)
        if (letter == '\n' || letter == '\r') letter = ' ';
    return clean.empty() ? "Tab" : first_chars(clean, MAX_NAME);
}

// ---- the settings file

Json OverviewTab::to_save(const std::vector<OverviewTab>& tabs) {
    Json saved = Json::array();
    for (const OverviewTab& tab : tabs) {
        Json cats = Json::array();
        // Words rather than numbers keep old files readable when the enum is reordered.
        for (const OverviewKind kind : tab.cats) cats.push_back(text_of(kind));
        saved.push_back({{"name", tab.name}, {"cats", cats}, {"range_km", tab.range_km}, {"sort", text_of(tab.order)}});
    }
    return saved;
}

std::vector<OverviewTab> OverviewTab::from_save(const Json& saved) {
    std::vector<OverviewTab> tabs;
    if (saved.is_array())
        for (const Json& entry : saved) {
            // Anything that isn't an object is skipped, and so are all entries after the twelfth
            // tab.
            if (!entry.is_object() || tabs.size() >= MAX_TABS) continue;
            OverviewTab& tab = tabs.emplace_back();
            tab.name = cleaned(json_text(entry, "name", "Tab"));
            // Unknown words and repeats are dropped. A tab may end up without kinds; it is kept
            // and lists nothing.
            for (const Json& word : json_list(entry, "cats"))
                if (const auto kind = from_text<OverviewKind>(as_text(word));
                    kind != OverviewKind::NONE && !tab.ok(kind))
                    tab.cats.push_back(kind);
            // A negative range becomes 0, which means no limit.
            tab.range_km = std::max(0.0, json_real(entry, "range_km"));
            const auto order = from_text<OverviewSort>(json_text(entry, "sort"));
            // An unknown word leaves the order at distance.
            if (order != OverviewSort::NONE) tab.order = order;
        }
    return tabs.empty() ? defaults() : tabs;
}

} // namespace kt
