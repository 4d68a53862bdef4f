#pragma once

#include <string>
#include <string_view>
#include <vector>

// What a command line does for those who type in it: it remembers and completes.
namespace kt {

class LineHistory {
public:
    void add(std::string_view line); // once, when the same comes twice in a row
    // The line that is `by` lines later, or earlier below 0; "" behind the newest.
    std::string_view step(int by);
    bool empty() const { return _lines.empty(); }

private:
    std::vector<std::string> _lines; // the oldest first
    int _at = 0; // the line that was shown last; behind the newest, none
};

struct Completion {
    std::string line; // as far as it is clear
    std::vector<std::string_view> choices; // what may follow, where no further letter is clear
};
// Completes the last word of a line to one of these, whatever the case of its letters.
Completion completed(std::string_view line, std::vector<std::string_view> words);

} // namespace kt
