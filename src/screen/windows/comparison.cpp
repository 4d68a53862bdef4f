/*
 * Turns written pages into plain rows and lines the rows of several pages up for comparison.
 * sheet_of strips the markup of a page and sorts its lines into labelled rows under their section.
 * compare then gathers equal section and label pairs into lines, picks the text and number that
 * count for each page, drops lines without a difference unless asked not to, and marks the best
 * figures. The intermediate lines hold views and pointers into the given sheets, so the sheets
 * must stay unchanged until the result has been copied out.
 */
#include "screen/windows/comparison.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "screen/windows/info_page.h"

namespace kt {

// ---- reading what pages show

std::string without_tags(std::string_view markup) {
    std::string text;
    while (!markup.empty()) {
        // Without an opening bracket `open` is npos and the search for the closing one fails too,
        // so one test ends the loop. An unclosed "[" stays in the text as it is.
        const size_t open = markup.find('['), close = markup.find(']', open);
        if (close == markup.npos) break;
        text += markup.substr(0, open);
        // "[lb]" stands for a literal bracket: "a[lb]b" becomes "a[b", while other tags vanish.
        if (markup.substr(open, close - open) == "[lb") text += '[';
        markup.remove_prefix(close + 1);
    }
    return trimmed(text += markup);
}

// Reads a page line by line.
class SheetReader {
public:
    explicit SheetReader(const WrittenPage& page) : sheet{page.title, page.subtitle, page.icon} {
        for (const WrittenPage::Line& line : page.lines) {
            std::vector<std::string> texts;
            for (const std::string& cell : line.cells) texts.push_back(without_tags(cell));
            _read(line, texts);
        }
    }
    InfoSheet sheet;

private:
    void _read(const WrittenPage::Line& line, std::vector<std::string>& texts) {
        switch (line.kind) {
        case WrittenPage::Line::Kind::HEADING:
            // "Resistances (base)" and "Resistances (right now)" are the same to the reader of a comparison.
            _section = texts[0].substr(0, texts[0].find(" ("));
            // The columns of a table end with its section. Rows below a new heading would
            // otherwise be read by the old heads.
            _heads.clear();
            _columns = 0;
            break;
        case WrittenPage::Line::Kind::PARAGRAPH:
            if (_section == "Hull bonuses") _read_bonus(texts[0]);
            break;
        case WrittenPage::Line::Kind::TABLE:
            _heads = std::move(texts);
            _columns = line.columns;
            break;
        case WrittenPage::Line::Kind::ROW: _read_row(line, texts); break;
        }
    }

    // Joins the bonus paragraphs of a section into a single row, one bonus a line, so that they
    // are compared as a block. The dot in front is more than one byte long, hence the prefix is
    // cut by its measured size.
    void _read_bonus(std::string_view bonus) {
        if (bonus.starts_with("·")) bonus.remove_prefix(std::string_view("·").size());
        if (!sheet.rows.empty() && sheet.rows.back().section == _section)
            sheet.rows.back().base += "\n" + trimmed(bonus);
        else
            sheet.rows.push_back({_section, "Bonuses", trimmed(bonus)});
    }

    void _read_row(const WrittenPage::Line& line, std::vector<std::string>& texts) {
        // Short rows are padded to three cells, so the fixed indices below are valid whatever the
        // page wrote.
        texts.resize(std::max<size_t>(texts.size(), 3));
        if (texts[0].empty()) return;
        if (const auto& numbers = line.numbers) {
            sheet.rows.push_back(
                {_section, texts[0], texts[1], texts[2], numbers->base, numbers->effective, numbers->lower_is_better});
        } else if (_heads.size() >= 3 && _heads[1] == "Base") {
            sheet.rows.push_back({_section, texts[0], texts[1], texts[2]});
        } else if (_columns <= 2 || static_cast<int>(_heads.size()) != _columns) {
            // Two columns, or heads that do not match the column count, mean a plain label and
            // value. Further cells are not taken over.
            sheet.rows.push_back({_section, texts[0], texts[1]});
        } else { // a table of figures: each cell is a row of its own
            // With the heads "Size", "Cost", "Time" and the row "Small", "5", "10" this gives
            // "Small · Cost" = "5" and "Small · Time" = "10".
            for (size_t i = 1; i < _heads.size() && i < texts.size(); ++i)
                sheet.rows.push_back({_section, strf("%s · %s", texts[0], _heads[i]), texts[i]});
        }
    }

    std::string _section;
    std::vector<std::string> _heads; // of the open table
    int _columns = 0;
};

InfoSheet sheet_of(const WrittenPage& page) { return SheetReader(page).sheet; }

static void skip_blanks(std::string_view& text) {
    // For a text of blanks alone the search gives npos, which the minimum turns into the whole
    // length; the view ends up empty.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
}

// The empty unit is in the list, so a bare number passes. Comparison is exact, which is why the
// caller trims first.
static bool is_unit(std::string_view text) {
    static constexpr std::string_view UNITS[] = {"",      "km",          "m3 per unit", "m3 each", "m3", "m/s", "m",
                                                 "%",     "CR per unit", "CR per m3",   "CR each", "CR", "HP",  "Mbit",
                                                 "dmg/s", "/ s",         "s",           "units",   "ly"};
    return std::ranges::find(UNITS, text) != std::end(UNITS);
}

std::optional<double> shown_number(std::string_view shown) {
    std::string whole = trimmed(shown);
    // Cuts a closing remark: "2,000 CR (at base price)" goes on as "2,000 CR" and yields 2000.
    if (const size_t remark = whole.find('('); remark != whole.npos && whole.ends_with(')'))
        whole = trimmed(std::string_view(whole).substr(0, remark));
    if (whole == "free") return 0;
    std::string_view text = whole;
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('x') || text.starts_with('+')) text.remove_prefix(1);
    skip_blanks(text);

    std::string digits;
    size_t length = 0;
    for (bool point = false; length < text.size(); ++length) {
        const char c = text[length];
        if (c == '.' && point) break;
        if (c == '.') point = true;
        // Commas are skipped as thousands separators only before the decimal point; a later one
        // ends the number and is left to the unit check.
        if (c == ',' && !point) continue;
        if (c != '.' && (c < '0' || c > '9')) break;
        digits += c;
    }
    if (digits.empty() || digits.back() == '.') return {};
    text.remove_prefix(length);
    const std::string unit = trimmed(text);
    // Whatever follows the digits must be a known unit. In "120 / 500" the rest is "/ 500", so
    // there is no number, while "2.5 km" gives 2500.
    if (!is_unit(unit)) return {};
    const double number = std::strtod(digits.c_str(), nullptr) * (unit == "km" ? 1000 : 1);
    return negative ? -number : number;
}

// ---- which value is better

enum class Better { LOWER, HIGHER, NEITHER };

// Decides by falling priority: the page's own word, then neutral sections and labels, then those
// where less is better. Anything unlisted counts as better when higher.
static Better better(const InfoRow& row) {
    static constexpr std::string_view LOWER[] = {
        "Market price", "Price",       "Volume",     "Inertia",        "Signature radius", "Bandwidth",
        "Time",         "Install fee", "Cycle time", "Anchoring time", "Time to strip it", "Jump fuel per ly"};
    static constexpr std::string_view NEUTRAL[] = {"Aggression range", "Preferred orbit", "Velocity", "In your cargo",
                                                   "Started with",     "Progress",        "Distance"};
    static constexpr std::string_view NEUTRAL_SECTIONS[] = {"Fitting",   "Drones",      "Flight hangar", "Found in",
                                                            "Stargates", "Enemy waves", "Status"};
    static constexpr std::string_view LOWER_SECTION = "One run, by facility";
    const auto among = [](std::string_view text, const auto& list) {
        return std::ranges::find(list, text) != std::end(list);
    };
    if (row.lower_is_better) return *row.lower_is_better ? Better::LOWER : Better::HIGHER;
    // Rows made from table cells are judged by the part before the dot, the name of the table row,
    // not by the column head.
    const std::string_view label = std::string_view(row.label).substr(0, row.label.find(" · "));
    if (among(row.section, NEUTRAL_SECTIONS) || among(label, NEUTRAL)) return Better::NEITHER;
    return row.section == LOWER_SECTION || among(label, LOWER) ? Better::LOWER : Better::HIGHER;
}

// The tolerance is relative, with a floor for small values: 10000 and 10001 are the same, 0.5 and
// 0.5002 are not.
static bool same(double a, double b) { return std::abs(a - b) <= 0.0001 * std::max({1.0, std::abs(a), std::abs(b)}); }

// ---- side by side

namespace {

struct Line {
    std::string_view label; // as on the pages
    int number; // of the rows with this label in one page
    Better better;
    // Null where a page has no such row. The pointers lead into the sheets given to compare.
    std::vector<const InfoRow*> rows; // one a page
};
struct Section {
    std::string_view name;
    std::vector<Line> lines;
};

struct Reading {
    std::string_view text;
    std::optional<double> number;

    Reading(const InfoRow* row, bool bonuses) {
        // A missing row leaves the text empty. Since a row that exists gets at least "yes", empty
        // text reliably means missing.
        if (!row) return;
        const bool effective = bonuses && !row->effective.empty();
        text = effective || row->base.empty() ? row->effective : row->base;
        if (text.empty()) text = "yes"; // its label says it all, like "+12% weapon damage"
        number = effective && row->effective_number ? row->effective_number : row->base_number;
        // Falls back on the chosen text when the page supplied no number for it.
        if (!number) number = shown_number(text);
    }
};

} // namespace

// A row stands in the first line of its label where its page has none yet, so that repeated rows meet in their order.
static void place(std::vector<Section>& sections, const InfoRow& row, size_t page, size_t pages) {
    auto section = std::ranges::find(sections, row.section, &Section::name);
    if (section == sections.end()) section = sections.insert(section, {row.section, {}});
    int number = 1;
    for (Line& line : section->lines) {
        if (line.label != row.label) continue;
        if (!line.rows[page]) {
            line.rows[page] = &row;
            return;
        }
        ++number;
    }
    Line& line = section->lines.emplace_back(row.label, number, better(row), std::vector<const InfoRow*>(pages));
    line.rows[page] = &row;
}

// A missing value is a difference in itself. Numbers are compared with tolerance only if all
// values have one; otherwise the texts must match exactly.
static bool differ(std::span<const Reading> values) {
    const auto missing = [](const Reading& value) { return value.text.empty(); };
    if (std::ranges::any_of(values, missing)) return true;
    const bool numbers = std::ranges::all_of(values, [](const Reading& value) { return value.number.has_value(); });
    return std::ranges::any_of(values, [&](const Reading& value) {
        return numbers ? !same(*value.number, *values[0].number) : value.text != values[0].text;
    });
}

// The best number of a line; none when there is nothing to choose.
static std::optional<double> best(std::span<const Reading> values, Better better) {
    std::vector<double> numbers;
    for (const Reading& value : values)
        if (value.number) numbers.push_back(*value.number);
    // One number has no rival. Leaving here also keeps minmax from an empty list, for which it is
    // not defined.
    if (better == Better::NEITHER || numbers.size() < 2) return {};
    const auto [least, most] = std::ranges::minmax(numbers);
    if (same(least, most)) return {};
    return better == Better::LOWER ? least : most;
}

std::vector<ComparedLine> compare(std::span<const InfoSheet> sheets, bool bonuses, bool all) {
    std::vector<Section> sections;
    for (size_t page = 0; page < sheets.size(); ++page)
        for (const InfoRow& row : sheets[page].rows) place(sections, row, page, sheets.size());

    std::vector<ComparedLine> compared;
    for (const Section& section : sections)
        for (const Line& line : section.lines) {
            std::vector<Reading> values;
            for (const InfoRow* row : line.rows) values.emplace_back(row, bonuses);
            // With a single sheet nothing can differ, so its rows are all kept.
            if (sheets.size() > 1 && !all && !differ(values)) continue;
            const std::optional<double> top = best(values, line.better);
            ComparedLine& shown = compared.emplace_back(std::string(section.name), std::string(line.label));
            if (line.number > 1) shown.label += strf(" (%d)", line.number);
            // Ties share the mark: of 100, 100 and 90, where higher is better, both hundreds are
            // marked.
            for (const Reading& value : values)
                shown.values.emplace_back(std::string(value.text), top && value.number && same(*value.number, *top));
        }
    return compared;
}

} // namespace kt
