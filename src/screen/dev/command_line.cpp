/*
 * Remembers typed lines with a position that moves through them, and completes the last word of a
 * line from a list of candidates. Both work on plain text, and the caller supplies the candidates.
 */
#include "screen/dev/command_line.h"

#include <algorithm>

#include "engine/base/text.h"

namespace kt {

void LineHistory::add(std::string_view line) {
    if (_lines.empty() || _lines.back() != line) _lines.emplace_back(line);
    // Also after a repeated line that was not stored, so the next step back shows the newest line.
    _at = static_cast<int>(_lines.size());
}

std::string_view LineHistory::step(int by) {
    const int count = static_cast<int>(_lines.size());
    // `count` itself is allowed and means no line: with three lines, a step of 1 from 2 leads to 3
    // and gives "".
    _at = std::clamp(_at + by, 0, count);
    return _at < count ? std::string_view(_lines[static_cast<size_t>(_at)]) : "";
}

// How many letters two words begin with in common.
static size_t common_letters(std::string_view a, std::string_view b) {
    const std::string one = to_lower(a), other = to_lower(b);
    return static_cast<size_t>(std::ranges::mismatch(one, other).in1 - one.begin());
}

Completion completed(std::string_view line, std::vector<std::string_view> words) {
    const size_t begin = line.rfind(' ') + 1; // 0 in a line without a blank
    const std::string_view typed = line.substr(begin);
    std::erase_if(words, [&](std::string_view word) { return common_letters(word, typed) < typed.size(); });
    if (words.empty()) return {std::string(line), {}};
    std::ranges::sort(words);
    // A word listed twice would otherwise count as two choices and never get its closing blank.
    words.erase(std::ranges::unique(words).begin(), words.end());

    std::string_view common = words.front();
    // With "repair" and "reveal", "r" grows to "re" without choices; a second try adds nothing, so
    // both are returned as choices.
    for (const std::string_view word : words) common = common.substr(0, common_letters(common, word));
    const std::string whole = std::string(line.substr(0, begin)) + std::string(common);
    if (words.size() == 1) return {whole + " ", {}};
    return {whole, common.size() > typed.size() ? std::vector<std::string_view>() : std::move(words)};
}

} // namespace kt
