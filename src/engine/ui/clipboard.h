#pragma once

#include <string>

namespace kt {

enum class Key : int;
struct InputEvent;

// The clipboard as fields and texts use it. Without a running app it is a text that only this program sees.
std::string clipboard_text();
void set_clipboard_text(const std::string& text);

// The letter that is pressed as a command, as C for copying, wherever the player's layout has put it. Else NONE: with Alt
// as well, some layouts type letters of their own.
Key command_letter(const InputEvent& event);

} // namespace kt
