/*
 * Ids turn into save names here, and a JSON registry lists what is known of each character. An
 * operation loads that registry, changes its copy in memory and stores it whole, so an entry from
 * an earlier load may be stale. Loading also merges in the saves that lie in the user folder. A
 * switch finishes the running save, notes the chosen id as the last one and reloads the scene;
 * what these functions keep in memory across that is one flag, which skips the choice of a
 * character.
 */
#include "game/core/characters.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "data/data.h"
#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "game/account.h"
#include "game/core/pilot_creator.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/save_file.h"

namespace kt {

static constexpr std::string_view REGISTRY = "characters.json";
static constexpr std::string_view SAVE = "kestrune_save", JSON_ENDING = ".json";
// Far enough below the limit of an int that counting on from it to find a free number can't
// overflow.
static constexpr int MOST = 1'000'000'000;

// The number of a character; 0 for "main", -1 for what is no id. Ids become file names, so nothing else passes.
static int number_of(std::string_view id) {
    if (id == "main") return 0;
    int number = 0;
    const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
    // The order matters: an empty id fails with an error first, so id[0] is never read from
    // nothing. "12a" stops before its end, and "02" is refused, or it would be a second name for
    // "2". "0" is refused too, which leaves 0 to "main".
    const bool digits_only = error == std::errc() && end == id.data() + id.size() && id[0] != '-' && id[0] != '0';
    return digits_only && number <= MOST ? number : -1;
}

Path Characters::save_path(std::string_view id) {
    // What is no id at all ends up at the main save as well: "main" gives kestrune_save.json, "2"
    // gives kestrune_save_2.json. Check an id before a path from here is written or removed.
    const bool main = number_of(id) <= 0;
    return user_file(main ? strf("%s%s", SAVE, JSON_ENDING) : strf("%s_%s%s", SAVE, id, JSON_ENDING));
}

// Appends to the whole name, as in kestrune_save_2.json.before. It no longer ends in .json, so the
// search for unlisted saves doesn't take it for a character.
Path Characters::path_before(Path save) { return save += ".before"; }

// ---- the registry file

static Json to_save(const CharacterEntry& entry) {
    return {{"id", entry.id},           {"name", entry.name},     {"look", PilotCreator::look_to_save(entry.look)},
            {"system", entry.system},   {"where", entry.where},   {"ship", entry.ship},
            {"credits", entry.credits}, {"played", entry.played}, {"new", entry.is_new}};
}

static std::string id_from_save(const Json& saved) {
    // An id may stand in the registry as a number or as text: 2 and "2" come out the same.
    return saved.is_number() ? std::to_string(as_int64(saved)) : as_text(saved);
}

static CharacterEntry entry_from_save(const Json& saved) {
    return {.id = id_from_save(json_at(saved, "id")),
            .name = json_text(saved, "name", "Capsuleer"),
            .look = PilotCreator::look_from_save(json_at(saved, "look")),
            .system = json_text(saved, "system"),
            .where = json_text(saved, "where"),
            .ship = json_text(saved, "ship"),
            .credits = json_int64(saved, "credits"),
            .played = json_int64(saved, "played"),
            .is_new = json_flag(saved, "new")};
}

// What a character's save tells about it.
static CharacterEntry entry_from_file(const std::string& id) {
    // A save that can't be read or parsed still yields an entry, with its id and the default name,
    // so the character stays in the list.
    CharacterEntry entry{.id = id};
    Json save;
    const auto text = read_file(Characters::save_path(id));
    if (!text || !parse_json(*text, save)) return entry;
    const Person pilot = PilotCreator::from_save(json_at(save, "pilot"));
    entry.name = pilot.name;
    entry.look = pilot.look;
    entry.system = json_text(save, "system");
    entry.where = json_flag(save, "docked") ? json_text(save, "station") : entry.system;
    entry.ship = GameData::SHIPS[GameData::current_hull(json_text(save, "ship_type"))].name;
    entry.credits = json_int64(save, "credits");
    return entry;
}

// Adds characters whose save exists but whose entry is lost. They come after the listed ones, in
// the order in which the folder is read.
static void add_unlisted(CharacterRegistry& registry) {
    for (const std::string& file : list_files(user_folder(), JSON_ENDING)) {
        if (!file.starts_with(SAVE)) continue;
        // What remains between the two fixed parts is "" for the main save and "_2" for character
        // 2; the underscore goes next.
        std::string id = file.substr(SAVE.size(), file.size() - SAVE.size() - JSON_ENDING.size());
        id = id.empty() ? "main" : id.substr(1);
        // Building the name again from the id weeds out lookalikes: kestrune_saveX2.json would
        // also give "2", and kestrune_save_main.json would give "main", but neither is the name
        // that save_path() makes.
        if (number_of(id) >= 0 && Characters::save_path(id).filename() == file && !Characters::find(registry, id))
            registry.list.push_back(entry_from_file(id));
    }
}

// A missing or broken registry is no error: the list then starts empty and is filled from the
// saves alone.
CharacterRegistry Characters::load_reg() {
    CharacterRegistry registry;
    Json saved;
    if (const auto text = read_file(user_file(REGISTRY))) parse_json(*text, saved);
    for (const Json& value : json_list(saved, "list")) {
        CharacterEntry entry = entry_from_save(value);
        // Of two entries with the same id the first wins, since find() and the deletion go by id.
        if (number_of(entry.id) >= 0 && !find(registry, entry.id)) registry.list.push_back(std::move(entry));
    }
    // Without a single valid entry, the defaults "main" and 2 stay. `last` is taken as it stands
    // and may name a character that isn't listed; active_id() copes with that.
    if (!registry.list.empty()) {
        if (const Json& last = json_at(saved, "last"); !last.is_null()) registry.last = id_from_save(last);
        registry.next = std::clamp(json_int(saved, "next", 2), 2, MOST);
    }
    add_unlisted(registry);
    return registry;
}

bool Characters::store_reg(const CharacterRegistry& registry) {
    Json list = Json::array();
    for (const CharacterEntry& entry : registry.list) list.push_back(to_save(entry));
    const Json saved{{"last", registry.last}, {"next", registry.next}, {"list", std::move(list)}};
    return write_file_for_good(user_file(REGISTRY), json_to_text(saved, 1, '\t'));
}

// The pointer leads into the list itself: it is good for changing the entry, but only until the
// list grows or loses one.
CharacterEntry* Characters::find(CharacterRegistry& registry, std::string_view id) {
    const auto found = std::ranges::find(registry.list, id, &CharacterEntry::id);
    return found == registry.list.end() ? nullptr : &*found;
}

// ---- the characters

std::string Characters::active_id() {
    CharacterRegistry registry = load_reg();
    return registry.list.empty() || find(registry, registry.last) ? registry.last : registry.list.front().id;
}

CharacterEntry Characters::entry_of(const SpaceGame& game) {
    return {.id = game.save_file.character,
            .name = game.pilot.who.name,
            .look = game.pilot.who.look,
            .system = game.pilot.system,
            .where = game.is_docked() ? game.pilot.station : game.pilot.system,
            .ship = GameData::item_name(game.flown().type),
            .credits = game.account.credits,
            .played = to_int64(Clock::unix_time()),
            .is_new = game.pilot_pending};
}

// Replaces the entry with the same id or appends a new one. The id is copied to `last` first,
// because the entry is moved away afterwards.
void Characters::note_save(CharacterEntry entry) {
    CharacterRegistry registry = load_reg();
    registry.last = entry.id;
    CharacterEntry* listed = find(registry, entry.id);
    if (!listed) listed = &registry.list.emplace_back();
    *listed = std::move(entry);
    store_reg(registry);
}

bool Characters::switch_to(SpaceGame& game, std::string id, bool save_current) {
    const auto stay = [&] {
        game.msg("You can't switch now: your game could not be saved. Is the disk full?", MsgColor::ERROR);
        return false;
    };
    // A new character without a pilot, who hasn't been played yet, has nothing to lose, so a
    // failed save doesn't hold up the switch.
    const bool worth_saving = !game.pilot_pending || game.played();
    if (save_current && worth_saving) game.save();
    // finish() stands first so that it runs even if no new save was asked for; its failure counts
    // only where one was.
    if (!game.save_file.finish() && save_current && worth_saving) return stay();

    // Loaded after the save is finished, since saving notes the character in the same registry and
    // an older copy would overwrite that.
    CharacterRegistry registry = load_reg();
    // So it is after a deletion. Nobody could stay there, even if the disk took nothing more.
    const bool noted = registry.last == id && find(registry, id);
    if (id.empty()) {
        int number = registry.next;
        // Passes over listed ids and over names that exist on the disk. With next at 2 and "2"
        // taken, the new one becomes "3" and next becomes 4.
        do id = std::to_string(number++);
        while (find(registry, id) || file_exists(save_path(id)));
        registry.next = number;
        registry.list.push_back(
            {.id = id, .name = "New capsuleer", .played = to_int64(Clock::unix_time()), .is_new = true});
    }
    registry.last = id;
    if (!noted && !store_reg(registry)) return stay();

    // Turned off only once the registry is stored: after a refusal above, the running game goes on
    // and can still save.
    game.save_file.off = true;
    _skip_select = true;
    game.tree()->paused = false;
    game.tree()->reload_scene();
    return true;
}

bool Characters::delete_(std::string_view id) {
    SpaceGame* game = SpaceGame::instance;
    if (game) game->save_file.finish();
    CharacterRegistry registry = load_reg();
    // Nothing to delete counts as done. This also stops invalid ids, for which save_path() would
    // name the main save.
    if (!find(registry, id)) return true;
    std::erase_if(registry.list, [&](const CharacterEntry& entry) { return entry.id == id; });
    if (!find(registry, registry.last)) registry.last = registry.list.empty() ? "main" : registry.list.front().id;
    const Path save = save_path(id);
    // The registry goes first. If it can't be written, the save is untouched; if the save can't be
    // removed, load_reg() finds it there and lists the character again.
    if (!store_reg(registry) || !remove_file(save)) return false;
    if (game && game->save_file.character == id) game->save_file.off = true;
    for (const Path& file : with_leftovers(save)) remove_file(file);
    remove_file(path_before(save));
    return true;
}

bool Characters::show_at_start(const SpaceGame& game) {
    // Reading the flag also clears it, so one switch skips the choice once.
    if (std::exchange(_skip_select, false)) return false;
    if (game.pilot_pending || App::instance()->has_argument("--autotest")) return false;
    return !load_reg().list.empty();
}

} // namespace kt
