/*
 * Translates between keys, their names, and the signs printed on them. One table serves both
 * directions of the names and also names signs by the key that carries them; what the player's own
 * layout prints is asked of SDL.
 */
#include "engine/scene/keyboard.h"

#include <SDL_keyboard.h>
#include <algorithm>

#include "engine/base/text.h"

namespace kt {

// clang-format off
static constexpr struct {
    // Searches take the first entry that fits, so keys, names and signs other than 0 should each
    // occur once.
    Key key;
    std::string_view name;
    // 0 where the table gives none, as for Space, F1 and the number pad.
    char32_t sign = 0;
} KEYS[] = {
    {Key::A, "A", 'A'}, {Key::B, "B", 'B'}, {Key::C, "C", 'C'}, {Key::D, "D", 'D'}, {Key::E, "E", 'E'},
    {Key::F, "F", 'F'}, {Key::G, "G", 'G'}, {Key::H, "H", 'H'}, {Key::I, "I", 'I'}, {Key::J, "J", 'J'},
    {Key::K, "K", 'K'}, {Key::L, "L", 'L'}, {Key::M, "M", 'M'}, {Key::N, "N", 'N'}, {Key::O, "O", 'O'},
    {Key::P, "P", 'P'}, {Key::Q, "Q", 'Q'}, {Key::R, "R", 'R'}, {Key::S, "S", 'S'}, {Key::T, "T", 'T'},
    {Key::U, "U", 'U'}, {Key::V, "V", 'V'}, {Key::W, "W", 'W'}, {Key::X, "X", 'X'}, {Key::Y, "Y", 'Y'},
    {Key::Z, "Z", 'Z'}, {Key::N1, "1", '1'}, {Key::N2, "2", '2'}, {Key::N3, "3", '3'}, {Key::N4, "4", '4'},
    {Key::N5, "5", '5'}, {Key::N6, "6", '6'}, {Key::N7, "7", '7'}, {Key::N8, "8", '8'}, {Key::N9, "9", '9'},
    {Key::N0, "0", '0'},

    {Key::MINUS, "Minus", '-'}, {Key::EQUALS, "Equal", '='}, {Key::LEFT_BRACKET, "BracketLeft", '['},
    {Key::RIGHT_BRACKET, "BracketRight", ']'}, {Key::BACKSLASH, "BackSlash", '\\'},
    {Key::SEMICOLON, "Semicolon", ';'}, {Key::APOSTROPHE, "Apostrophe", '\''}, {Key::GRAVE, "QuoteLeft", '`'},
    {Key::COMMA, "Comma", ','}, {Key::PERIOD, "Period", '.'}, {Key::SLASH, "Slash", '/'},
    {Key::ISO_EXTRA, "Less", '<'},

    {Key::F1, "F1"}, {Key::F2, "F2"}, {Key::F3, "F3"}, {Key::F4, "F4"}, {Key::F5, "F5"}, {Key::F6, "F6"},
    {Key::F7, "F7"}, {Key::F8, "F8"}, {Key::F9, "F9"}, {Key::F10, "F10"}, {Key::F11, "F11"}, {Key::F12, "F12"},

    {Key::ENTER, "Enter"}, {Key::ESCAPE, "Escape"}, {Key::BACKSPACE, "Backspace"}, {Key::TAB, "Tab"},
    {Key::SPACE, "Space"}, {Key::CAPS_LOCK, "CapsLock"}, {Key::PRINT_SCREEN, "PrintScreen"},
    {Key::SCROLL_LOCK, "ScrollLock"}, {Key::PAUSE, "Pause"}, {Key::INSERT, "Insert"}, {Key::HOME, "Home"},
    {Key::PAGE_UP, "PageUp"}, {Key::DELETE, "Delete"}, {Key::END, "End"}, {Key::PAGE_DOWN, "PageDown"},
    {Key::RIGHT, "Right"}, {Key::LEFT, "Left"}, {Key::DOWN, "Down"}, {Key::UP, "Up"}, {Key::MENU, "Menu"},
    {Key::CTRL, "Ctrl"}, {Key::SHIFT, "Shift"}, {Key::ALT, "Alt"}, {Key::META, "Meta"},
    {Key::BACK, "Back"},

    {Key::NUM_LOCK, "NumLock"}, {Key::PAD_DIVIDE, "PadDivide"}, {Key::PAD_MULTIPLY, "PadMultiply"},
    {Key::PAD_MINUS, "PadMinus"}, {Key::PAD_PLUS, "PadPlus"}, {Key::PAD_ENTER, "PadEnter"}, {Key::PAD_1, "Pad1"},
    {Key::PAD_2, "Pad2"}, {Key::PAD_3, "Pad3"}, {Key::PAD_4, "Pad4"}, {Key::PAD_5, "Pad5"}, {Key::PAD_6, "Pad6"},
    {Key::PAD_7, "Pad7"}, {Key::PAD_8, "Pad8"}, {Key::PAD_9, "Pad9"}, {Key::PAD_0, "Pad0"},
    {Key::PAD_PERIOD, "PadPeriod"},
};
// clang-format on

std::string_view key_name(Key key) {
    const auto at = std::ranges::find_if(KEYS, [&](const auto& known) { return known.key == key; });
    return at == std::end(KEYS) ? "" : at->name;
}

// The name has to fit exactly, upper and lower case included; an unknown one gives Key::NONE.
Key key_named(std::string_view name) {
    const auto at = std::ranges::find_if(KEYS, [&](const auto& known) { return known.name == name; });
    return at == std::end(KEYS) ? Key::NONE : at->key;
}

char32_t printed_on(Key key) {
    // The cast works because Key holds USB usage numbers, which SDL's scancodes follow.
    const SDL_Keycode code = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(key));
    // Leaves out control codes, Space and Delete, and keys without a character, such as F1, which
    // SDL marks with the scancode bit.
    const bool prints = code > ' ' && code != SDLK_DELETE && !(code & SDLK_SCANCODE_MASK);
    // In upper case, as in the table: where the layout has q on the key, this gives 'Q'. Should
    // upper case yield several signs, the first one counts.
    return prints ? code_points(to_upper(to_utf8(static_cast<char32_t>(code)))).front() : 0;
}

std::string sign_name(char32_t sign) {
    const auto at = std::ranges::find_if(KEYS, [&](const auto& known) { return known.sign == sign; });
    // A sign of 0 must be caught here, since the search would stop at F1, the first entry without
    // a sign; it becomes "U0000". Signs outside the table get their code in at least four hex
    // digits: 0xE9 gives "U00E9". Lower case letters are not in the table either, so 'a' gives
    // "U0061" while 'A' gives "A".
    return sign && at != std::end(KEYS) ? std::string(at->name) : "U" + to_upper(strf("%04x", sign));
}

} // namespace kt
