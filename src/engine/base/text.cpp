/*
 * Works on UTF-8 texts by taking code points off the front of a view and putting changed ones into
 * a new string. Case changes, counting and conversion share `take` and `put`, so they agree on
 * what a character is and how a broken byte reads. Trimming, splitting and replacing compare bytes
 * and leave broken ones as they are. The case tables are fixed in the code, so results are the
 * same under any locale.
 */
#include "engine/base/text.h"

#include <algorithm>

namespace kt {

namespace {

constexpr char32_t BROKEN = 0xFFFD;

// Takes the next code point off the text. A broken sequence costs one byte and reads as U+FFFD.
char32_t take(std::string_view& text) {
    // Bytes past the end read as 0, which is no continuation byte, so a sequence cut off by the
    // end of the text counts as broken.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const unsigned first = byte(0);
    int length = 1;
    char32_t c = first;
    if (first >= 0x80) {
        length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
        // Keeps the payload bits of the first byte. For C3 A9 the length is 2 and the mask 0x1F,
        // which leaves 3; the loop then makes (3 << 6) | 0x29 = 0xE9.
        c = first & (0xFF >> (length + 1));
        for (int i = 1; i < length; ++i) {
            if ((byte(i) & 0xC0) != 0x80) {
                // A mark of its own, because U+FFFD may stand in the text properly and then has to
                // be taken as three bytes, not one.
                c = BROKEN + 1;
                break;
            }
            c = (c << 6) | (byte(i) & 0x3F);
        }
        // The least code point for each length. E0 80 80 decodes to 0, which is below 0x800, so
        // this needlessly long form is refused.
        constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
        const bool surrogate = c >= 0xD800 && c < 0xE000;
        if (first < 0xC2 || first > 0xF4 || c < least[length] || c > 0x10FFFF || surrogate || c == BROKEN + 1) {
            length = 1;
            c = BROKEN;
        }
    }
    text.remove_prefix(length);
    return c;
}

void put(std::string& to, char32_t c) {
    // Surrogates and numbers beyond Unicode have no UTF-8 form, so the output stays valid whatever
    // `change` returns.
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = BROKEN;
    const auto tail = [&](int shift) { to += static_cast<char>(0x80 | ((c >> shift) & 0x3F)); };
    if (c < 0x80) {
        to += static_cast<char>(c);
    } else if (c < 0x800) {
        to += static_cast<char>(0xC0 | (c >> 6));
        tail(0);
    } else if (c < 0x10000) {
        to += static_cast<char>(0xE0 | (c >> 12));
        tail(6), tail(0);
    } else {
        to += static_cast<char>(0xF0 | (c >> 18));
        tail(12), tail(6), tail(0);
    }
}

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

// In these blocks each capital is followed by its small letter; true where the capitals are the odd numbers.
bool in_pairs(char32_t c, bool& odd_capitals) {
    odd_capitals = between(c, 0x139, 0x148) || between(c, 0x179, 0x17E);
    return odd_capitals || between(c, 0x100, 0x12F) || between(c, 0x132, 0x137) || between(c, 0x14A, 0x177) ||
           between(c, 0x460, 0x481) || between(c, 0x48A, 0x4BF) || between(c, 0x4D0, 0x52F);
}

// The letters of the European alphabets. The locale has no say in it.
char32_t small(char32_t c) {
    if (c < 0x80) return between(c, 'A', 'Z') ? c + 32 : c;
    // 0xD7 is the multiplication sign, in the middle of the letters. `capital` leaves out the
    // division sign 0xF7 for the same reason.
    if (between(c, 0xC0, 0xDE) && c != 0xD7) return c + 32;
    if (between(c, 0x391, 0x3A9)) return c + 32;
    if (between(c, 0x410, 0x42F)) return c + 32;
    if (between(c, 0x400, 0x40F)) return c + 80;
    if (c == 0x178) return 0xFF;
    bool odd;
    // `in_pairs` has to run first, as it sets `odd`. 0x100 is an even capital and gives 0x101;
    // 0x139 is an odd one and gives 0x13A.
    return in_pairs(c, odd) && (c % 2 == 1) == odd ? c + 1 : c;
}

char32_t capital(char32_t c) {
    if (c < 0x80) return between(c, 'a', 'z') ? c - 32 : c;
    if (between(c, 0xE0, 0xFE) && c != 0xF7) return c - 32;
    // 0x3C2 is the sigma that ends a word. The place 32 below it holds no letter, so it stays as
    // it is.
    if (between(c, 0x3B1, 0x3C9) && c != 0x3C2) return c - 32;
    if (between(c, 0x430, 0x44F)) return c - 32;
    if (between(c, 0x450, 0x45F)) return c - 80;
    if (c == 0xFF) return 0x178;
    if (c == 0x131) return 'I'; // the Turkish one without a dot
    bool odd;
    return in_pairs(c, odd) && (c % 2 == 1) != odd ? c - 1 : c;
}

template <class Change> std::string changed(std::string_view text, Change change) {
    std::string result;
    // Only a first guess: a broken byte grows to the three bytes of U+FFFD.
    result.reserve(text.size());
    while (!text.empty()) put(result, change(take(text)));
    return result;
}

// Whether a byte goes on with the character before it.
bool is_tail(char c) { return (c & 0xC0) == 0x80; }
bool is_space(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
bool is_digit(char c) { return c >= '0' && c <= '9'; }

// Takes a run of digits off the text, without its leading zeros.
std::string_view take_number(std::string_view& text) {
    size_t end = 0;
    while (end < text.size() && is_digit(text[end])) ++end;
    std::string_view number = text.substr(0, end);
    text.remove_prefix(end);
    while (number.size() > 1 && number[0] == '0') number.remove_prefix(1);
    return number;
}

} // namespace

std::string thousands(long long value) {
    std::string digits = std::to_string(value);
    // Steps over the minus sign, so that -123 doesn't become "-,123".
    const size_t first = value < 0 ? 1 : 0;
    // Goes from the end to the front, so that inserting doesn't move places still to come: 1234567
    // becomes "1234,567" with `at` 4, then "1,234,567" with `at` 1, where it stops.
    for (size_t at = digits.size(); at > first + 3;) digits.insert(at -= 3, 1, ',');
    return digits;
}

std::string_view roman(int number) {
    static constexpr std::string_view NUMBERS[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    // Numbers outside 1 to 10 give the nearest end: 0 gives "I" and 12 gives "X".
    return NUMBERS[std::clamp(number, 1, 10) - 1];
}

int char_count(std::string_view text) {
    int count = 0;
    for (; !text.empty(); take(text)) ++count;
    return count;
}

std::string first_chars(std::string_view text, int count) {
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) take(rest);
    // What was taken off tells where to cut, so the bytes are copied as they were, broken ones
    // included. A count of 0 or less gives an empty text.
    return std::string(text.substr(0, text.size() - rest.size()));
}

std::string to_upper(std::string_view text) { return changed(text, capital); }
std::string to_lower(std::string_view text) { return changed(text, small); }

std::string capitalized(std::string_view text) {
    bool starts = true;
    return changed(text, [&](char32_t c) {
        const bool first = starts;
        // Set for the next character, after `first` has kept the old value. A separator itself
        // becomes a space.
        starts = c == ' ' || c == '_';
        return starts ? U' ' : first ? capital(c) : small(c);
    });
}

std::string trimmed(std::string_view text) {
    while (!text.empty() && is_space(text.front())) text.remove_prefix(1);
    while (!text.empty() && is_space(text.back())) text.remove_suffix(1);
    return std::string(text);
}

std::string replaced(std::string text, std::string_view what, std::string_view with) {
    // An empty text is found at every place, so the loop would never end.
    if (what.empty()) return text;
    // Goes on behind the inserted text, so "a" can be replaced with "aa" without finding its own
    // result again.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    // Empty parts are kept: "a,,b" gives "a", "" and "b", and an empty text gives one empty part.
    // An empty separator gives the whole text.
    for (size_t at; !separator.empty() && (at = text.find(separator)) != std::string_view::npos;) {
        parts.emplace_back(text.substr(0, at));
        text.remove_prefix(at + separator.size());
    }
    parts.emplace_back(text);
    return parts;
}

std::string joined(std::span<const std::string> parts, std::string_view separator) {
    std::string result;
    for (const std::string& part : parts) {
        // Compares addresses, not contents, so a later part equal to the first still gets its
        // separator.
        if (&part != parts.data()) result += separator;
        result += part;
    }
    return result;
}

bool contains_ignoring_case(std::string_view text, std::string_view part) {
    return to_lower(text).find(to_lower(part)) != std::string::npos;
}

int natural_compare(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        if (is_digit(a[0]) && is_digit(b[0])) {
            const std::string_view x = take_number(a), y = take_number(b);
            // Without leading zeros the longer number is the greater one, and equal lengths
            // compare digit by digit. Numbers of any length work this way, and "007" equals "7".
            if (x.size() != y.size()) return x.size() < y.size() ? -1 : 1;
            if (const int order = x.compare(y)) return order < 0 ? -1 : 1;
        } else {
            const char32_t x = small(take(a)), y = small(take(b));
            if (x != y) return x < y ? -1 : 1;
        }
    }
    // One text has run out here: the one with something left comes second, and 0 means that
    // neither has.
    return static_cast<int>(!a.empty()) - static_cast<int>(!b.empty());
}

size_t char_start(std::string_view text, size_t byte) {
    byte = std::min(byte, text.size());
    while (byte > 0 && byte < text.size() && is_tail(text[byte])) --byte;
    return byte;
}

size_t char_end(std::string_view text, size_t byte) {
    // Leaves the current byte first, then passes the continuation bytes: in "aé" byte 1 goes to 3.
    if (byte < text.size()) ++byte;
    while (byte < text.size() && is_tail(text[byte])) ++byte;
    return std::min(byte, text.size());
}

std::u32string code_points(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    while (!text.empty()) characters += take(text);
    return characters;
}

std::string to_utf8(char32_t character) {
    std::string text;
    put(text, character);
    return text;
}

std::string to_utf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t c : characters) put(text, c);
    return text;
}

std::string valid_utf8(std::string_view text) {
    // Changes no character; the way through `take` and `put` does the repair.
    return changed(text, [](char32_t c) { return c; });
}

} // namespace kt
