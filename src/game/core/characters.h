#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"
#include "game/core/person.h"

namespace kt {

class SpaceGame;

// What is known of a character without opening its save.
struct CharacterEntry {
    std::string id; // "main", "2", "3", ...
    std::string name = "Capsuleer";
    PilotLook look{};
    std::string system;
    std::string where; // the station, or the system while in space
    std::string ship; // the hull's name
    long long credits = 0;
    long long played = 0; // Unix seconds of the last save; 0 when unknown
    bool is_new = false; // the pilot still has to be made
};

struct CharacterRegistry {
    std::string last = "main"; // to be loaded next
    int next = 2; // the first number to try for another character
    std::vector<CharacterEntry> list;
};

// The player's characters, each with a save file of its own, and the registry file that lists them. Every call reads
// the file anew.
class Characters {
public:
    static Path save_path(std::string_view id);
    static Path path_before(Path save); // where the save before this one is kept

    static CharacterRegistry load_reg(); // with every character that has a save, also one that the file forgot
    static bool store_reg(const CharacterRegistry& registry);
    static CharacterEntry* find(CharacterRegistry& registry, std::string_view id); // null when there is none

    static std::string active_id(); // the one to load
    static CharacterEntry entry_of(const SpaceGame& game);
    static void note_save(CharacterEntry entry); // after each save; it is then the last character that was played
    // Restarts the running game as another character, a new one for "". From now on the old game saves nothing. False
    // when the disk takes no save: then nothing changes, and the player has been told why.
    static bool switch_to(SpaceGame& game, std::string id, bool save_current = true);
    // With its save, for good. Whoever deletes the character being played switches to another at once. False when the
    // disk refuses: then the character stays.
    static bool delete_(std::string_view id);

    // Whether the game begins with the screen on which a character is chosen: at each launch, not after a switch.
    static bool show_at_start(const SpaceGame& game);

private:
    inline static bool _skip_select = false; // outlives the game that is switched away from
};

} // namespace kt
