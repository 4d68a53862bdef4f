#pragma once

#include <string>

namespace kt {

enum class Key : int;
struct InputEvent;

// The clipboard as fields and texts use it. Without a running app it is a text that only this program sees.
std::string clipboard_text();
void set_clipboard_text(const std::string& text);

// The letter of a command such as Ctrl+C, wherever the player's layout has put it; NONE for all other keys. With Alt
// held too it is no command: some layouts type letters that way.
Key command_letter(const InputEvent& event);

} // namespace kt
