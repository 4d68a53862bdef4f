#pragma once

#include <functional>

namespace kt {

class CharacterSelect;
class Hud;
class PilotScreen;
struct Person;

// Who plays, and with what: once the game has begun. A scripted run is asked nothing.
void show_first_screens(Hud& hud, bool loaded);

CharacterSelect* open_character_select(Hud& hud); // or the one that is open; null while the game is busy
// With `done` the chosen record goes there and nothing here changes; an empty name means none was made.
PilotScreen& open_pilot_screen(Hud& hud, bool editing = false, std::function<void(const Person&)> done = {});

} // namespace kt
