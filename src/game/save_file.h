#pragma once

#include <memory>
#include <string>

#include "engine/base/json.h"

namespace kt {

struct Color;
class SaveWriter;
class SpaceGame;

// One file holds a character's whole game. It is written anew each time, beside the last one, and only then takes its
// place; the last one stays as a backup. What can't be read is kept for the player, never overwritten.
//
// Each part and manager of the game serializes what is its own with `to_save` and `from_save`; the order in which that
// happens stands here.
class SaveFile {
public:
    explicit SaveFile(SpaceGame& game);
    ~SaveFile();

    std::string character = "main"; // whose file it is
    bool off = false; // nothing more is saved: another character takes their place, or a script plays

    // In each frame of play. Before the first call nothing is saved: the game stands still while a character is chosen,
    // and who isn't chosen hears what their orders have brought when they play.
    void update();
    void write(); // in the background; `SpaceGame::save` calls it at the right moment
    bool finish(); // waits until the last save is on the disk; false when it isn't, and the player has been told
    bool read(); // false leaves everything as it was
    std::string quit_question(); // what the player loses when the program ends now; "" for nothing. Saves who is docked

private:
    void _report(); // tells the player, once, that a save has failed
    bool _find(Json& save); // false when there is none to read
    void _settle(const Json& save);
    void _grant_starter_ammo();
    void _collect_blueprints();
    void _tell_later(std::string text, const Color& color); // once the start is over

    SpaceGame& _game;
    std::unique_ptr<SaveWriter> _writer;
    std::unique_ptr<Json> _unknown; // what the file holds under keys that this version doesn't know
    bool _played = false; // the first call has come
    bool _due = false; // a save that waits for it
    std::string _whole; // file for a copy of what was read, when later saves lack something of it; or ""
    bool _failed = false; // the player has been told so
};

} // namespace kt
