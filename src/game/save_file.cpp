/*
 * Gathers the game's state into one JSON object for a background writer, and puts it back when a
 * character is loaded. write() takes the parts, the managers' records and the unknown ones in
 * turn, and is put off until the first update() when play hasn't begun. read() finds a usable
 * file, loads the parts before the managers and those before the pilot, then settles and converts
 * what older saves hold. At its end it compares the file with what a save would now contain; what
 * it draws from that, _unknown and _whole, goes into later writes.
 */
#include "game/save_file.h"

#include <nlohmann/json.hpp>
#include <set>

#include "engine/app.h"
#include "engine/base/counted.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/charges.h"
#include "game/core/characters.h"
#include "game/core/jump_drive.h"
#include "game/core/save_writer.h"
#include "game/core/station_key.h"
#include "game/core/unknown_records.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/missions/missions.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/raids/raids.h"
#include "game/ships.h"
#include "game/sites/poi.h"
#include "game/sites/site_manager.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade/order_market.h"
#include "game/trade/stock.h"

namespace kt {

// The managers with a record of their own, in the order in which they are read.
static auto saved_managers(const SpaceGame& g) {
    // write(), read() and the list of known keys all use this table, so a manager added here is
    // saved, loaded and not taken for an unknown record.
    return std::to_array<std::pair<const char*, Manager*>>({{"sites", g.sites},
                                                            {"capsuleers", g.capsuleers},
                                                            {"missions", g.missions},
                                                            {"poi", g.poi},
                                                            {"orders", g.order_market},
                                                            {"stock", g.stock},
                                                            {"multibox", g.fleet},
                                                            {"jump_drive", g.jump},
                                                            {"raids", g.raids}});
}

// ---- writing

// The flown pilot's record lies open among everything else, but for what came with the fleet and stands there.
static void add_flown_pilot(Json& save, const SpaceGame& g) {
    // Values copied below replace those that earlier parts have written under the same key, so a
    // key that means something else at the top level has to be listed here.
    static const std::set<std::string> WITH_THE_FLEET{"id", "ship", "mode", "focus", "pos", "hp", "arrive"};
    const Json record = to_save(g.pilot, g.flown());
    for (const auto& [key, value] : record.items())
        if (!WITH_THE_FLEET.contains(key)) save[key] = value;
}

// Everything but the managers' records.
static Json state_to_save(const SpaceGame& g) {
    Json save = Json::object();
    save.get_ref<Json::object_t&>().reserve(40); // growing would copy everything in it
    g.account.to_save(save);
    g.ships.to_save(save);
    g.licenses.to_save(save);
    g.structures.to_save(save);
    g.industry.to_save(save);
    g.stores.to_save(save);
    add_flown_pilot(save, g);
    g.charges.to_save(save);
    // Its presence alone tells read() that the starter ammunition has been dealt with; without it
    // a later load could grant it again.
    save["ammo_v"] = 1; // rail weapons burn charges
    save["pilot_pending"] = g.pilot_pending;
    return save;
}

SaveFile::SaveFile(SpaceGame& game) : _game(game), _writer(std::make_unique<SaveWriter>()) {}
// SaveWriter is only declared in the header, and the unique_ptr needs its full type to delete it,
// so the destructor has to stand here.
SaveFile::~SaveFile() = default;

void SaveFile::update() {
    // exchange() sets _played before write() looks at it; otherwise write() would only put the
    // save off again.
    if (!std::exchange(_played, true) && _due) write();
    _report();
}

void SaveFile::write() {
    // A call before play begins is remembered rather than lost; however many there are, they lead
    // to a single save at the first update().
    _due = !_played;
    if (off || _due) return;
    _game.ships.note_damage();
    _game.account.note_adjustment();
    Json save = state_to_save(_game);
    for (const auto& [key, manager] : saved_managers(_game)) save[key] = manager->to_save();
    // Unknown records are added last, at the top level, so that a save by this version hands them
    // on.
    if (_unknown) save.update(*_unknown);
    // The text is made here, before the writer gets it, so the game may go on changing while it is
    // written.
    _writer->write({Characters::save_path(character), json_to_text(save), Characters::entry_of(_game), _whole});
}

bool SaveFile::finish() {
    const bool saved = _writer->wait();
    _report();
    return saved;
}

void SaveFile::_report() {
    const bool failed = _writer->failed();
    // Only the change from good to failed is told. After a save that works, _failed is false again
    // and the next failure gets its own message.
    if (failed && !_failed)
        _game.msg("Your game could not be saved; the last save is kept. Is the disk full?", MsgColor::ERROR);
    _failed = failed;
}

// ---- the end of the program

std::string SaveFile::quit_question() {
    if (off) return "";
    if (_game.pilot.docked) write(); // not all that is bought or chosen there is saved at once
    if (!finish()) return "Your game could not be saved: what happened since your last save will be lost.";
    const double unsaved = _writer->since_last();
    const bool raids = !_game.raids->active.empty(); // which no save keeps
    if (_game.pilot.docked || (unsaved <= 0 && !raids)) return "";
    const auto minutes = to_int64(unsaved / 60);
    return strf("You are in %s what happened since your last save, %s ago, will be lost.",
                raids ? "a raid: its hired wingmen, its loot and" : "space:",
                minutes > 0 ? counted(minutes, "minute") : "less than a minute");
}

// ---- reading

// A system that isn't on the map is no damage: a save with ships in it may come from a version that has more systems.
static bool read_save(const Path& file, Json& save) {
    const auto text = read_file(file);
    if (!text || !parse_json(*text, save)) return false;
    const std::string system = json_text(save, "system");
    return GameData::SYSTEMS.has(system) || (!system.empty() && !json_list(save, "ships").empty());
}

// The first name beside a file that nothing has yet: "kestrune_save.json.damaged1".
static Path free_name(const Path& file, std::string_view why) {
    std::error_code error;
    for (int number = 1;; ++number) {
        Path name = file;
        name += strf(".%s%d", why, number);
        if (!std::filesystem::exists(name, error)) return name;
    }
}

// The character's save. In place of a damaged one, what an interrupted save left beside it, or the save before it.
bool SaveFile::_find(Json& save) {
    const Path file = Characters::save_path(character), before = Characters::path_before(file);
    // A file that may not be read isn't treated as damaged: saving is turned off, and the file is
    // neither moved nor replaced.
    if (!may_read(file)) {
        off = true;
        App::instance()->fail(strf(
            "Your saved game may not be read. Nothing was changed. Please check the rights of\n%s", file.string()));
        return false;
    }
    if (read_save(file, save)) return true;
    std::error_code error;
    const bool damaged = std::filesystem::exists(file, error);
    std::vector<Path> copies = with_leftovers(file);
    copies.erase(copies.begin());
    if (damaged) copies.push_back(before); // a save that was deleted stays deleted
    // The order of the copies is the order of preference: leftovers first, the earlier save last.
    // The search stops at the first that reads well, which leaves its content in `save`.
    const auto copy = std::ranges::find_if(copies, [&](const Path& copy) { return read_save(copy, save); });
    const bool rescued = copy != copies.end();
    if (off) return rescued; // what won't be saved moves no files either
    if (damaged) {
        const Path kept = free_name(file, "damaged");
        std::filesystem::rename(file, kept, error);
        off = !!error; // better not saved than overwritten
        _tell_later(off ? "Your saved game can't be read. It is in the way of a new one, so this game won't be saved."
                        : strf("Your saved game could not be read. It is kept as %s. %s", kept.filename().string(),
                               !rescued          ? "A new game begins."
                               : *copy == before ? "You go on from the save before it."
                                                 : "You go on from its last copy."),
                    MsgColor::ERROR);
    }
    // A damaged file has been moved away by now, or `off` is set. So the copy takes a free name
    // and becomes the character's save.
    if (rescued && !off) std::filesystem::rename(*copy, file, error);
    return rescued;
}

void SaveFile::_tell_later(std::string text, const Color& color) {
    // The message is sent after this function has returned, so the lambda holds its own text and
    // colour.
    _game.call_later([this, text = std::move(text), color] { _game.msg(text, color); });
}

bool SaveFile::read() {
    // A save still under way may be of the very file that is read next.
    finish();
    Json save;
    if (!_find(save)) return false;

    _game.account.from_save(save);
    _game.ships.from_save(save);
    _game.licenses.from_save(save);
    _game.structures.from_save(save);
    _game.industry.from_save(save);
    // Before the managers: orders that were filled while the game was closed deliver as they are read.
    _game.stores.from_save(save);
    for (const auto& [key, manager] : saved_managers(_game)) manager->from_save(json_at(save, key));
    // The pilot's place has to be known before _settle() can send stray goods and ships there.
    read_pilot(_game.pilot, save);
    read_hold(_game.flown(), save);
    _game.pilot_pending = json_flag(save, "pilot_pending");
    _settle(save);

    _game.charges.from_save(save);
    if (json_at(save, "ammo_v").is_null()) _grant_starter_ammo();
    _collect_blueprints();

    // Built after all conversions, this is what a save would hold now, apart from the managers.
    // What the file has beyond it is kept in a whole copy or carried along in _unknown.
    Json written = state_to_save(_game);
    _whole.clear();
    if (!off && loses_records(save, written)) {
        const Path whole = free_name(Characters::save_path(character), "whole");
        _whole = whole.string();
        _tell_later(
            strf("Your saved game has things in it that this version of the game doesn't know. It is kept as %s.",
                 whole.filename().string()),
            MsgColor::WARNING);
    }
    // Null marks a key as known. Without it the managers' old records would count as unknown, and
    // write() would lay them over the new ones.
    for (const auto& [key, manager] : saved_managers(_game)) written[key] = nullptr;
    _unknown = std::make_unique<Json>(unknown_records(save, written));
    return true;
}

// The pilot has a place now, and what has none goes there.
void SaveFile::_settle(const Json& save) {
    if (!GameData::SYSTEMS.has(json_text(save, "system")))
        _tell_later("The system where you were isn't on the map of this version. You wake up at home.",
                    MsgColor::WARNING);
    // Who isn't docked is in space and so must be aboard; for who is docked, the value that was
    // read stands.
    _game.ships.aboard |= !_game.pilot.docked;

    for (const auto& [id, count] : _game.stores.hangars[""]) _game.stores.hangar()[id] += count;
    _game.stores.hangars.erase("");
    for (const auto& ship : _game.ships) {
        const OwnedShip* hauler = _game.ships.find(ship->bay);
        // Bays don't nest. If ship 3 lies in ship 2 and ship 2 in ship 1, ship 3 comes out. So
        // does a ship that is said to lie in itself, since its own bay isn't 0.
        if (!hauler || hauler->bay || GameData::ship_bays(hauler->type) == 0) ship->bay = 0;
        if (!ship->bay && !GameData::SYSTEMS.has(system_of(ship->loc))) ship->loc = _game.pilot.base();
    }
}

// ---- what older saves lack

void SaveFile::_grant_starter_ammo() {
    constexpr long long COUNT = 2000;
    const auto is_rail = [](std::string_view id) { return GameData::weapon_ammo_type(id) == WeaponType::RAIL; };
    const auto among = [&](const ItemCounts& items) {
        return std::ranges::any_of(items, [&](const auto& item) { return is_rail(item.first); });
    };
    const auto fitted = [&](const auto& ship) { return std::ranges::any_of(ship->fitting, is_rail); };
    if (!among(_game.stores.hangar()) && !among(_game.flown().cargo_items) && std::ranges::none_of(_game.ships, fitted))
        return;
    // The inner call runs first and fills the hold; its result is what went in. If 300 fit, the
    // hangar gets the other 1700.
    _game.stores.add(Store::HANGAR, "slug_iron", COUNT - _game.stores.add(Store::HOLD, "slug_iron", COUNT));
    _tell_later(
        strf("Rail drivers now use ammo. You've been issued %s Iron Slugs (cargo hold / hangar).", thousands(COUNT)),
        MsgColor::TRADE);
}

void SaveFile::_collect_blueprints() {
    const auto [unlocked, spare, refund] = _game.industry.collect_blueprints(
        {&_game.stores.hangar(), &_game.flown().cargo_items, &_game.flown().cargo_ore});
    if (unlocked == 0 && spare == 0) return;
    if (refund > 0) _game.account.receive(refund, strf("Refund: %d spare blueprint copies", spare));
    std::string text = strf("Blueprints are now permanent unlocks: %s moved out of your hangar into "
                            "Industry {@industry}.",
                            counted(unlocked, "blueprint"));
    if (spare > 0)
        text += strf(" %d spare cop%s refunded for %s CR.", spare, spare == 1 ? "y" : "ies", thousands(refund));
    _tell_later(std::move(text), MsgColor::TRADE);
}

} // namespace kt
