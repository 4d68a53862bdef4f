/*
 * Breaks text into measured lines and shortens a line that is too long. `break_lines` takes one
 * paragraph after another, and collects pieces from `word_end` until the next would pass the
 * width. Its lines are positions in the given text, not copies, so they mean something only
 * together with it.
 */
#include "engine/ui/text_layout.h"

#include <algorithm>

#include "engine/base/text.h"

namespace kt {

namespace {

constexpr double SLACK = 0.001; // a line that was measured before fits its own width

// Where the words of a paragraph end: each goes with the blanks before it, and with a dot that parts it from the next.
size_t word_end(std::string_view text, size_t at) {
    static constexpr std::string_view DOT = "·";
    const size_t word = text.find_first_not_of(' ', at);
    if (word == std::string_view::npos) return text.size();
    // In "one two" the pieces are "one" and " two". In "a · b" the first is "a ·", so a line never
    // starts with such a dot.
    const size_t end = std::min(text.find(' ', word), text.size()), next = text.find_first_not_of(' ', end);
    return next != std::string_view::npos && text.substr(next).starts_with(DOT) ? next + DOT.size() : end;
}

} // namespace

std::vector<TextLine> break_lines(const Font& font, std::string_view text, double size, Wrap wrap, double width) {
    std::vector<TextLine> lines;
    const auto put = [&](size_t first, size_t end) {
        lines.push_back({first, end - first, font.width(text.substr(first, end - first), size)});
    };
    // Empty text still gives one line, and a break at the very end gives an empty last one.
    for (size_t start = 0;;) {
        const size_t stop = std::min(text.find('\n', start), text.size());
        size_t first = start, end = start;
        double used = 0;
        if (wrap == Wrap::OFF || font.width(text.substr(start, stop - start), size) <= width + SLACK) {
            put(start, stop);
        } else {
            while (end < stop) {
                const size_t next = std::min(word_end(text, end), stop);
                const double more = font.width(text.substr(end, next - end), size);
                if (used + more <= width + SLACK) {
                    end = next, used += more;
                    continue;
                }
                if (end > first) {
                    put(first, end);
                    // The blank at the break goes with it.
                    first = end = std::min(text.find_first_not_of(' ', end), stop);
                    used = 0;
                    continue;
                }
                if (wrap == Wrap::WORDS_OR_CUT) {
                    const std::string_view word = text.substr(first, next - first);
                    size_t fits = font.fitting(word, size, width + SLACK);
                    // Without this a width below one character would never get any further.
                    if (fits == 0) fits = char_end(word, 0); // at least one character a line
                    if (fits < word.size()) {
                        put(first, first + fits);
                        first = end = first + fits;
                        continue;
                    }
                }
                // Reached also by a word that is too wide but isn't cut: it gets a line of its own
                // and sticks out.
                end = next, used += more;
            }
            if (end > first || first == start) put(first, end);
        }
        if (stop == text.size()) return lines;
        start = stop + 1;
    }
}

std::string with_ellipsis(const Font& font, std::string_view line, double size, double width, bool more_follows) {
    static constexpr std::string_view DOTS = "…";
    if (!more_follows && font.width(line, size) <= width + SLACK) return std::string(line);
    // The dots' width is set aside first. Blanks before them go, so "one two" cut after "one "
    // becomes "one…"; if nothing fits, the dots stand alone.
    line = line.substr(0, font.fitting(line, size, std::max(0.0, width - font.width(DOTS, size))));
    return std::string(line.substr(0, line.find_last_not_of(' ') + 1)).append(DOTS);
}

} // namespace kt
