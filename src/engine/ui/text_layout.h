#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/font.h"

namespace kt {

enum class Wrap {
    OFF,
    WORDS, // a word longer than the line sticks out
    WORDS_OR_CUT, // a word longer than the line is cut
};

// A line of a longer text: its bytes, without the line break or the blank where it was wrapped.
struct TextLine {
    size_t first = 0, count = 0;
    double width = 0;

    std::string_view of(std::string_view text) const { return text.substr(first, count); }
};

// The lines of a text: one for each line break and one more, so an empty text has one. Blanks at both ends of a line
// count, except those at which it was wrapped.
std::vector<TextLine> break_lines(const Font& font, std::string_view text, double size, Wrap wrap = Wrap::OFF,
                                  double width = 0);

// The longest beginning of a line that fits together with an "…"; the whole line where it fits and nothing follows it.
std::string with_ellipsis(const Font& font, std::string_view line, double size, double width,
                          bool more_follows = false);

} // namespace kt
