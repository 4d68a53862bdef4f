/*
 * Holds the choices for a new pilot and turns pilots into JSON records and back. A `PilotLook` is
 * read side by side with `FEATURES`: the number at place i is an option of feature i. Reading
 * starts from the default pilot and replaces only what the record gives in usable form, so a
 * damaged record still yields a whole pilot.
 */
#include "game/core/pilot_creator.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/core/pilot_names.h"
#include "game/pilot.h"

namespace kt {

// Records name a feature by its key but an option only by its number. Moving options about would
// therefore change the faces of saved pilots. The list needs an entry for each of the 7 places in
// a `PilotLook`, since the loops below run over the look and index this list.
const std::vector<PilotFeature> PilotCreator::FEATURES{
    {"bg", "Backdrop", {"Nebula", "Ember", "Abyss", "Verdant", "Dusk", "Steel"}},
    {"skin", "Skin", {"Porcelain", "Fair", "Olive", "Tan", "Umber", "Deep"}},
    {"hair", "Hair", {"Shaved", "Cropped", "Long", "Crest", "Hood"}},
    {"hair_col", "Hair colour", {"Black", "Brown", "Auburn", "Blond", "Silver", "Cyan"}},
    {"eyes", "Eyes", {"Ice", "Amber", "Jade", "Violet", "Ember", "Grey"}},
    {"suit", "Flight suit", {"Navy", "Crimson", "Olive", "Graphite", "Ivory", "Teal"}},
    {"aug", "Implants", {"None", "Ocular", "Jaw plate"}},
};

const ItemCounts PilotCreator::BASE_HANGAR{{"miner_1", 1}, {"afterburner_1", 1}, {"cargo_expander_1", 1}};
const Fit PilotCreator::STARTER_FIT{"pulse_laser_1", "miner_1", "", "", "", ""};

const std::vector<Origin> PilotCreator::ORIGINS{
    {.id = "core",
     .name = "Halcyon Merchant",
     .region = "core",
     .system = "Halcyon",
     .station = "Meridian Trade Hub",
     .credits = 10000,
     .desc = "Raised among the traders of Halcyon. You start at the Meridian Trade Hub with more credits than others."},
    {.id = "reach",
     .name = "Reach Free-runner",
     .region = "reach",
     .system = "Calder",
     .station = "Calder Refinery",
     .credits = 6000,
     .items = {{"warp_stab_1", 1}, {"overdrive_1", 1}},
     .desc =
         "You ran cargo past the pirates of the Reach. You start at the Calder Refinery with a warp stabilizer and an "
         "overdrive."},
    {.id = "ashen",
     .name = "Ashen Prospector",
     .region = "ashen",
     .system = "Cinder",
     .station = "Cinder Ore Exchange",
     .credits = 5000,
     .items = {{"miner_1", 1}, {"mining_upgrade_1", 1}},
     .desc = "You learned to read rocks in the Ashen belts. You start at the Cinder Ore Exchange with a second mining "
             "laser and a mining upgrade."},
    {.id = "veil",
     .name = "Veil Militia",
     .region = "veil",
     .system = "Thessaly",
     .station = "Thessaly Naval Shipyards",
     .credits = 5000,
     .items = {{"pulse_laser_1", 1}, {"armor_plate_1", 1}, {"damage_amp_1", 1}},
     .desc =
         "You stood watch over the Veil. You start at the Thessaly Naval Shipyards with a second pulse laser, an armor "
         "plate and a damage amplifier."},
};

// The result points into `ORIGINS`, so nobody has to free it.
const Origin* PilotCreator::origin(std::string_view id) {
    const auto found = std::ranges::find(ORIGINS, id, &Origin::id);
    return found == ORIGINS.end() ? nullptr : &*found;
}

Person PilotCreator::default_pilot() {
    // The fixed seed makes the portrait the same on every call.
    Random random(7);
    return {.name = std::string(DEFAULT_NAME), .look = random_look(random)};
}

PilotLook PilotCreator::random_look(Random& random) {
    PilotLook look;
    // One draw for each feature, in list order: a change to the order or to the number of options
    // gives other faces for the same seed.
    for (size_t i = 0; i < look.size(); ++i) look[i] = static_cast<int>(random.bits() % FEATURES[i].options.size());
    return look;
}

std::string PilotCreator::random_name() {
    // Drawn in a statement of its own, because C++ leaves open in which order the arguments of a
    // call are worked out.
    const std::string_view first = visual_dice().pick(PilotNames::FIRST);
    return strf("%s %s", first, visual_dice().pick(PilotNames::LAST));
}

// Trims again after dropping characters, since that can bare new spaces: "[ Ann ]" has none at its
// ends at first, becomes " Ann " without the brackets, and ends as "Ann". Working on code points
// keeps letters of several bytes whole.
std::string PilotCreator::clean_name(std::string_view typed) {
    std::u32string name;
    for (const char32_t c : code_points(trimmed(typed)))
        if (c >= 32 && std::u32string_view(U"[]{}<>\\").find(c) == std::u32string_view::npos) name += c;
    return first_chars(trimmed(to_utf8(name)), NAME_MOST);
}

// ---- records in files

Json PilotCreator::look_to_save(const PilotLook& look) {
    Json saved;
    for (size_t i = 0; i < look.size(); ++i) saved[std::string(FEATURES[i].key)] = look[i];
    return saved;
}

PilotLook PilotCreator::look_from_save(const Json& saved, PilotLook look) {
    for (size_t i = 0; i < look.size(); ++i) {
        const auto options = static_cast<long long>(FEATURES[i].options.size());
        // Wraps a number from outside the list back into it. With 6 options, 8 becomes 2, and -1
        // stays -1 here and becomes 5 on the next line. The remainder is taken in 64 bits, before
        // the cast to int could cut off a large number.
        const long long option = json_int64(saved, FEATURES[i].key, look[i]) % options;
        look[i] = static_cast<int>(option < 0 ? option + options : option);
    }
    return look;
}

Json PilotCreator::to_save(const Person& pilot) {
    Json saved{{"name", pilot.name}, {"look", look_to_save(pilot.look)}, {"origin", pilot.origin}};
    if (pilot.born) saved["born"] = *pilot.born;
    return saved;
}

Person PilotCreator::from_save(const Json& saved) {
    Person pilot = default_pilot();
    const std::string name = clean_name(json_text(saved, "name"));
    // The length is measured after cleaning, so a name made only of markup characters counts as
    // empty and the default name stays.
    if (char_count(name) >= NAME_LEAST) pilot.name = name;
    pilot.look = look_from_save(json_at(saved, "look"), pilot.look);
    pilot.origin = json_text(saved, "origin");
    // Without a number the birth time stays unset instead of becoming 0, which would be a real
    // moment in Unix time.
    if (json_at(saved, "born").is_number()) pilot.born = json_int64(saved, "born");
    return pilot;
}

} // namespace kt
