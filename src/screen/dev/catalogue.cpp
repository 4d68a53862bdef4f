/*
 * Collects ids from the game's tables in three shapes: lists by category, lists sorted by display
 * name, and an index that leads from a title's text back to an id. The index and the word list
 * draw on ids_in(), but each names its categories itself, so a new one has to be entered there
 * too. Ids are passed around as views and own no text.
 */
#include "screen/dev/catalogue.h"

#include <algorithm>
#include <unordered_map>

#include "data/data.h"
#include "data/production.h"
#include "engine/base/text.h"
#include "screen/dev/dev_console.h"

namespace kt {

static void append(std::vector<std::string_view>& ids, const std::vector<std::string_view>& more) {
    ids.insert(ids.end(), more.begin(), more.end());
}

static std::vector<std::string_view> player_hulls() {
    std::vector<std::string_view> ids;
    for (const HullDef& hull : GameData::SHIPS)
        if (!hull.npc) ids.push_back(hull.id);
    return ids;
}

std::vector<std::string_view> ids_in(std::string_view category) {
    if (category == "module") return ids_of(GameData::MODULES);
    if (category == "ammo") return ids_of(GameData::AMMO);
    if (category == "drone") return ids_of(GameData::DRONES);
    if (category == "loot") return ids_of(GameData::ITEMS);
    if (category == "ore") return ids_of(GameData::ORES);
    if (category == "kit") return ids_of(GameData::KITS);
    if (category == "blueprint") return ids_of(Production::blueprints());
    if (category == "ship") return player_hulls();
    // Whatever matches no line above ends here, "material" and unknown categories alike; there is
    // no empty answer for a wrong word.
    auto materials = ids_of(Production::MATERIALS);
    append(materials, {std::begin(Production::COMPONENTS), std::end(Production::COMPONENTS)});
    return materials;
}

std::vector<NamedId> by_name(const std::vector<std::string_view>& ids) {
    std::vector<NamedId> list;
    for (const std::string_view id : ids) list.push_back({GameData::item_name(id), id});
    // Stable, so things of the same name stay in the order in which their ids came.
    std::ranges::stable_sort(list, {}, &NamedId::name);
    return list;
}

// Names in lower case, and ids. Where two things share a name, the later one has it.
static std::unordered_map<std::string, std::string_view> make_index() {
    std::unordered_map<std::string, std::string_view> index;
    for (const std::string_view category : {"module", "ammo", "drone", "loot", "ore", "kit", "material", "blueprint"})
        for (const std::string_view id : ids_in(category)) index[to_lower(GameData::item_name(id))] = id;
    // Hulls come after the items and so win a shared name. NPC hulls are included here, though the
    // category "ship" leaves them out.
    for (const HullDef& hull : GameData::SHIPS) index[to_lower(hull.name)] = hull.id;
    // The ids are gathered first because adding to the map while walking through it could rehash
    // it and invalidate the iterator.
    std::vector<std::string_view> ids;
    for (const auto& [name, id] : index) ids.push_back(id);
    for (const std::string_view id : ids) index[to_lower(id)] = id;
    return index;
}

std::string_view id_for_title(std::string_view title) {
    static const auto INDEX = make_index();
    // In "Mining Beam I  x3" the two blanks stand at 13, so the first 13 letters are looked up.
    // Without a count find() gives npos, and substr() keeps the whole title.
    const auto found = INDEX.find(to_lower(trimmed(title.substr(0, title.find("  x")))));
    return found == INDEX.end() ? "" : found->second;
}

std::vector<std::string_view> catalogue_words() {
    std::vector<std::string_view> words(std::begin(DevConsole::TIERS), std::end(DevConsole::TIERS));
    for (const std::string_view category : {"module", "drone", "loot", "ore", "kit", "material", "blueprint"})
        append(words, ids_in(category));
    append(words, ids_of(GameData::SHIPS));
    append(words, ids_of(GameData::SYSTEMS));
    append(words, ids_of(GameData::FACTIONS));
    return words;
}

} // namespace kt
