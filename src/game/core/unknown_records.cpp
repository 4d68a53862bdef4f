/*
 * Compares a loaded save with what would be written in its place, in two ways. `unknown_records`
 * looks only at top-level keys, while `loses_records` gathers the words within the player's
 * belongings into sets and looks for any that are gone.
 */
#include "game/core/unknown_records.h"

#include <nlohmann/json.hpp>
#include <set>
#include <string>

#include "data/data.h"

namespace kt {

Json unknown_records(const Json& loaded, const Json& written) {
    Json unknown = Json::object();
    for (const auto& [key, value] : loaded.items())
        if (!written.contains(key)) unknown[key] = value;
    return unknown;
}

// Every id, name and key in a record. Counts of 0 stand for nothing, and ids that were renamed count as the present ones.
static void collect_words(const Json& record, std::set<std::string>& words) {
    // Both sides pass through the same renaming, so an item that merely got a new id isn't taken
    // for a lost one.
    const auto add = [&](const std::string& word) {
        if (!word.empty()) words.insert(GameData::current_item(GameData::current_hull(word)));
    };
    if (record.is_string()) return add(as_text(record));
    if (record.is_object())
        for (const auto& [key, value] : record.items()) {
            if (value == 0 || value.is_null()) continue;
            add(key);
            collect_words(value, words);
        }
    if (record.is_array())
        for (const Json& value : record) collect_words(value, words);
}

static std::set<std::string> words_of_belongings(const Json& save) {
    std::set<std::string> words;
    for (const char* key : {"system", "ships", "hangars", "cargo_ore", "cargo_items", "structures", "industry_jobs",
                            "bp_unlocks", "licenses", "hull_history", "ammo_pref"})
        collect_words(json_at(save, key), words);
    return words;
}

bool loses_records(const Json& loaded, const Json& written) {
    const std::set<std::string> before = words_of_belongings(loaded), after = words_of_belongings(written);
    // Sets are sorted, as `includes` requires. With "wren" and "miner_1" before and only "wren"
    // after, the answer is true. New words do no harm, and amounts aren't compared.
    return !std::ranges::includes(after, before);
}

} // namespace kt
