/*
 * Sorts hulls into size categories by their class names and answers questions that depend on the
 * category, such as size steps, ship lists and which hulls may fly from a hangar. The class lists
 * are gathered into one map at the first lookup, and a class missing from them all ends up as
 * `OTHER`. The last two functions replace the ids of retired hulls, and `current_item` relies on
 * `current_hull` for the part behind a blueprint's prefix.
 */
#include <unordered_map>

#include "data/data.h"

namespace kt {

// The classes of each category. The words of a class don't decide it: a "Mining Capital" is an industrial ship.
// clang-format off
static constexpr std::string_view FRIGATES[] = {
    "Armor Mender Frigate", "Assault Frigate", "Beam Frigate", "Blast Frigate", "Conduit Frigate",
    "Corrosion Frigate", "Drone Frigate", "Drone Interceptor", "Eclipse Frigate", "Explorer", "Frigate",
    "Interceptor", "Kindling Frigate", "Laser Frigate", "Laser Interceptor", "Mining Frigate", "Prospecting Frigate",
    "Rail Brawler Frigate", "Rail Frigate", "Rail Interceptor", "Regrowth Frigate", "Sentry Frigate",
    "Shield Frigate", "Shield Mender Frigate", "Shockwave Frigate", "Spotter Frigate", "Strike Frigate"
};
// Names are matched whole and with their capitals, here as in the other lists. A new class has to
// be entered letter for letter, or its hulls count as `OTHER`.
static constexpr std::string_view DESTROYERS[] = {
    "Armor Mender Destroyer", "Armored Mining Destroyer", "Assault Destroyer", "Beam Destroyer", "Blast Destroyer",
    "Conduit Destroyer", "Corrosion Destroyer", "Destroyer", "Drone Attack Destroyer", "Drone Destroyer",
    "Eclipse Destroyer", "Expedition Destroyer", "Fleet Destroyer", "Kindling Destroyer", "Laser Assault Destroyer",
    "Laser Destroyer", "Mining Destroyer", "Rail Attack Destroyer", "Rail Brawler Destroyer", "Regrowth Destroyer",
    "Sentry Destroyer", "Shield Destroyer", "Shield Mender Destroyer", "Shockwave Destroyer", "Sniper Destroyer",
    "Spotter Destroyer", "Strike Destroyer"
};
static constexpr std::string_view CRUISERS[] = {
    "Armor Mender Cruiser", "Attack Cruiser", "Beam Cruiser", "Blast Cruiser", "Conduit Cruiser", "Corrosion Cruiser",
    "Cruiser", "Drone Cruiser", "Drone Support Cruiser", "Eclipse Cruiser", "Expedition Cruiser",
    "Heavy Assault Cruiser", "Heavy Drone Cruiser", "Kindling Cruiser", "Laser Cruiser", "Rail Attack Cruiser",
    "Rail Brawler Cruiser", "Rail Cruiser", "Recon Cruiser", "Regrowth Cruiser", "Sentry Cruiser", "Shield Cruiser",
    "Shield Mender Cruiser", "Shockwave Cruiser", "Spotter Cruiser", "Strike Cruiser"
};
static constexpr std::string_view BATTLECRUISERS[] = {
    "Armor Mender Battlecruiser", "Attack Battlecruiser", "Battlecruiser", "Beam Battlecruiser",
    "Blast Battlecruiser", "Command Battlecruiser", "Conduit Battlecruiser", "Corrosion Battlecruiser",
    "Drone Battlecruiser", "Drone Support Battlecruiser", "Eclipse Battlecruiser", "Expedition Battlecruiser",
    "Fleet Battlecruiser", "Kindling Battlecruiser", "Laser Attack Battlecruiser", "Laser Battlecruiser",
    "Rail Battlecruiser", "Rail Brawler Battlecruiser", "Regrowth Battlecruiser", "Sentry Battlecruiser",
    "Shield Battlecruiser", "Shield Mender Battlecruiser", "Shockwave Battlecruiser", "Spotter Battlecruiser",
    "Strike Battlecruiser"
};
static constexpr std::string_view BATTLESHIPS[] = {
    "Armor Mender Battleship", "Battleship", "Beam Battleship", "Blast Battleship", "Command Battleship",
    "Conduit Battleship", "Corrosion Battleship", "Drone Battleship", "Drone Support Battleship",
    "Eclipse Battleship", "Expedition Battleship", "Fleet Battleship", "Kindling Battleship", "Laser Battleship",
    "Rail Attack Battleship", "Rail Battleship", "Rail Brawler Battleship", "Regrowth Battleship",
    "Sentry Battleship", "Shield Battleship", "Shield Mender Battleship", "Shockwave Battleship",
    "Spotter Battleship", "Strike Battleship"
};
// Most of these names hold no word for their size, so nothing but this list makes a "Carrier" a
// capital.
static constexpr std::string_view CAPITALS[] = {
    "Armor Force Auxiliary", "Beam Dreadnought", "Bombardment Dreadnought", "Carrier", "Conduit Dreadnought",
    "Corrosion Dreadnought", "Dreadnought", "Drone Dreadnought", "Eclipse Dreadnought", "Expedition Carrier",
    "Fleet Carrier", "Fleet Dreadnought", "Kindling Force Auxiliary", "Laser Dreadnought", "Rail Brawler Dreadnought",
    "Regrowth Force Auxiliary", "Shield Dreadnought", "Shield Force Auxiliary", "Shockwave Dreadnought",
    "Siege Dreadnought", "Spotter Dreadnought", "Strike Dreadnought", "Supercarrier"
};
// Ferries carry the word of another category in their names: a "Cruiser Ferry" belongs here and
// not with the cruisers.
static constexpr std::string_view INDUSTRIAL[] = {
    "Armored Exhumer", "Armored Freighter", "Armored Mining Barge", "Armored Transport", "Battlecruiser Ferry",
    "Battleship Ferry", "Blockade Runner", "Bulk Freighter", "Capital Ferry", "Cruiser Ferry", "Destroyer Ferry",
    "Drone Mining Capital", "Exhumer", "Express Freighter", "Express Hauler", "Fast Hauler", "Fortified Freighter",
    "Freighter", "Frigate Ferry", "Hauler", "Heavy Hauler", "Industrial Capital", "Jump Freighter", "Light Hauler",
    "Mining Barge", "Mining Capital", "Mining Command Ship", "Strip Barge"
};
// clang-format on

HullCategory GameData::category_of_class(std::string_view cls) {
    // The map holds views into the constant lists above, which last as long as the program, so no
    // name is copied.
    static const auto CLASS_CATEGORY = [] {
        std::unordered_map<std::string_view, HullCategory> made;
        const auto add = [&made](auto& classes, HullCategory category) {
            // `emplace` keeps what is there, so a class entered in two lists would stay in the one
            // added first.
            for (const std::string_view name : classes) made.emplace(name, category);
        };
        add(FRIGATES, HullCategory::FRIGATES);
        add(DESTROYERS, HullCategory::DESTROYERS);
        add(CRUISERS, HullCategory::CRUISERS);
        add(BATTLECRUISERS, HullCategory::BATTLECRUISERS);
        add(BATTLESHIPS, HullCategory::BATTLESHIPS);
        add(CAPITALS, HullCategory::CAPITALS);
        add(INDUSTRIAL, HullCategory::INDUSTRIAL);
        return made;
    }();
    const auto found = CLASS_CATEGORY.find(cls);
    return found == CLASS_CATEGORY.end() ? HullCategory::OTHER : found->second;
}

// No hull and a hull without a category both give "Other", which `ships_in_category` can search
// for like any other name.
std::string_view GameData::ship_category(HullRef hull) {
    return hull && hull->category != HullCategory::OTHER ? text_of(hull->category) : "Other";
}

// Keeps the order of the hull table and leaves NPC hulls out. The results are views of the hulls'
// own ids, so they hold only as long as the table does.
std::vector<std::string_view> GameData::ships_in_category(std::string_view category) {
    std::vector<std::string_view> found;
    for (const HullDef& hull : SHIPS)
        if (!hull.npc && ship_category(hull) == category) found.push_back(hull.id);
    return found;
}

// Sizes are steps from 0 for frigates to 5 for capitals.
int GameData::hull_size(HullRef hull) {
    constexpr int MIDDLING = 2;
    if (!hull) return MIDDLING;
    // The enum value doubles as the size. That holds only while the categories up to `CAPITALS`
    // stay in order of size and the sizeless ones come after them.
    if (hull->category <= HullCategory::CAPITALS) return static_cast<int>(hull->category);
    const int column = ship_column(hull->id);
    // Industrial and uncategorized hulls take their size from `ship_column`. A negative answer
    // falls back to 2, the step of the cruisers.
    return column < 0 ? MIDDLING : column;
}

// Either sign is enough: the hull's own flag, or a class such as "Siege Dreadnought" that ends in
// the word.
bool GameData::is_dreadnought(HullRef hull) { return hull && (hull->dread || hull->cls.ends_with("Dreadnought")); }

// ---- ferries and flight hangars

int GameData::ship_bays(HullRef hull) { return hull ? hull->ship_bays : 0; }

// The size means something only when there are bays, so -1 stands for "none" whatever the hull's
// field holds.
int GameData::ship_bay_size(HullRef hull) { return ship_bays(hull) > 0 ? hull->bay_size : -1; }

int GameData::flight_slots(HullRef hull) { return hull ? hull->flight : 0; }

double GameData::flight_range(HullRef hull) {
    // The class factor applies to the default range too. With no hull, `lock_range_class` is asked
    // about a null one.
    return (hull ? hull->flight_range : FLIGHT_RANGE) * lock_range_class(hull);
}

bool GameData::flight_ok(HullRef hull) {
    // The last condition keeps out frigates that have flight slots themselves, so one flight can't
    // carry another.
    return hull && !hull->npc && hull->category == HullCategory::FRIGATES && hull->flight == 0;
}

// ---- hulls that others have replaced

std::string GameData::current_hull(std::string_view id) {
    static constexpr std::pair<std::string_view, std::string_view> RETIRED_HULLS[] = {
        {"locust", "wasp"}, {"cicada", "heron"}, {"roost", "aviary"}, {"sanctuary", "eyrie"}};
    // One step only: the successor isn't looked up again. If a successor is retired in its turn,
    // the older entries must be pointed at the newest hull as well.
    for (const auto& [retired, successor] : RETIRED_HULLS)
        if (id == retired) return std::string(successor);
    return std::string(id);
}

std::string GameData::current_item(std::string_view id) {
    constexpr std::string_view BLUEPRINT = "bp_";
    // Only blueprints are translated: "bp_locust" becomes "bp_wasp", but a bare "locust" comes
    // back as it is and needs `current_hull`.
    if (!id.starts_with(BLUEPRINT)) return std::string(id);
    return std::string(BLUEPRINT) + current_hull(id.substr(BLUEPRINT.size()));
}

} // namespace kt
