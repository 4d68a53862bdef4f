#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace kt {

struct WrittenPage;

// A row of a page of SHOW INFO as plain text.
struct InfoRow {
    std::string section, label;
    std::string base, effective; // `effective` is empty where there is one value
    std::optional<double> base_number, effective_number; // where the page gave numbers; else the texts may hold some
    std::optional<bool> lower_is_better; // none: section and label say
};

// A whole page of SHOW INFO, without its looks.
struct InfoSheet {
    std::string title, subtitle, icon;
    std::vector<InfoRow> rows;
};
InfoSheet sheet_of(const WrittenPage& page);

// One row of several pages side by side.
struct ComparedLine {
    std::string section, label;
    struct Value {
        std::string text; // "" where that page has no such row
        bool best = false;
    };
    std::vector<Value> values; // one a page
};

// Every row that any of the pages has, section by section, in the order in which they come up. Rows that are the same
// everywhere are left out unless `all`. With `bonuses` effective values count, else those of the bare thing.
std::vector<ComparedLine> compare(std::span<const InfoSheet> sheets, bool bonuses, bool all);

// The number that a text shows: "2,520 m", "x1.15", "+8%", "2,000 CR (at base price)", "free". Kilometres become
// metres. None for anything else, such as "120 / 500".
std::optional<double> shown_number(std::string_view text);

// Markup as the player reads it.
std::string without_tags(std::string_view markup);

} // namespace kt
