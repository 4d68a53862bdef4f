/*
 * Tests the pure part of the comparison, without a screen: reading a number from shown text,
 * stripping markup, and turning several info sheets into lines that differ. The last of these
 * relies on numbers to mark the best value. A small helper writes each compared line as one
 * string, so a whole result can be checked at once, its order included.
 */
#include "screen/windows/comparison.h"

#include <gmock/gmock.h>

namespace kt {

TEST(Comparison, ReadsTheNumberOfAText) {
    // Kilometres become metres, so 12.5 km gives 12500 and can be compared with 9,500 m. A closed
    // remark in brackets after the number is ignored, and "free" counts as 0. An unknown unit, a
    // second number or an unclosed bracket gives no number at all, rather than a wrong one.
    const struct {
        const char* text;
        std::optional<double> number;
    } cases[] = {
        {"12.5 km", 12500},
        {"9,500 m", 9500},
        {"x1.15", 1.15},
        {"-10%", -10},
        {"- 10 %", -10},
        {"+.5", 0.5},
        {"2,000 CR (at base price)", 2000},
        {"1.5 m3 per unit", 1.5},
        {"0", 0},
        {"free (starter hull)", 0},
        {"4.5 ly", 4.5},
        {"4.5 parsecs", {}},
        {"120 / 500", {}},
        {"5. CR", {}},
        {"1.2.3", {}},
        {"x", {}},
        {"", {}},
        {"100 (", {}},
    };
    for (const auto& c : cases) EXPECT_EQ(shown_number(c.text), c.number) << c.text;
}

TEST(Comparison, TakesTheMarkupOffAText) {
    // The tag [lb] stands for an opening bracket and must survive as one, while real tags and the
    // spaces at both ends go. A bracket that never closes is plain text.
    EXPECT_EQ(without_tags(" [color=#fff][b]Old [lb]Bess][/b][/color] "), "Old [Bess]");
    EXPECT_EQ(without_tags("an open [ bracket"), "an open [ bracket");
}

static InfoSheet sheet(std::vector<InfoRow> rows) { return {.title = "A thing", .rows = std::move(rows)}; }

// Each line as "SECTION label: a* b -", the best marked.
static std::vector<std::string> lines(const std::vector<InfoSheet>& sheets, bool bonuses = true, bool all = false) {
    std::vector<std::string> texts;
    for (const ComparedLine& line : compare(sheets, bonuses, all)) {
        std::string text = line.section + " " + line.label + ":";
        for (const auto& [value, best] : line.values) text += " " + (value.empty() ? "-" : value) + (best ? "*" : "");
        texts.push_back(text);
    }
    return texts;
}
using Lines = std::vector<std::string>;

TEST(Comparison, ShowsWhatDiffersAndMarksTheBest) {
    // The Damage rows hold the bare text and number as well as those with bonuses: 10 grows to 12
    // here and stays 11 in the other sheet.
    const InfoSheet slow = sheet({{"General", "Price", "500 CR"},
                                  {"General", "Slots", "3"},
                                  {"General", "Drop", "Alloy"},
                                  {"General", "Drop", "Relic"},
                                  {"Stats", "Damage", "10", "12", 10, 12, false},
                                  {"Status", "Shield", "50"}}),
                    quick = sheet({{"General", "Price", "900 CR"},
                                   {"General", "Slots", "3"},
                                   {"General", "Drop", "Alloy"},
                                   {"Stats", "Damage", "11", "11", 11, 11, false},
                                   {"Status", "Shield", "70"},
                                   {"Stats", "Range", "5 km"}});
    // Slots are equal and fall out, as does the Alloy that both drop, which leaves the second Drop
    // line. The lower price wins, the higher damage wins, and Shield under Status gets no mark.
    // Range joins the other Stats although its row comes last.
    EXPECT_EQ(lines({slow, quick}), (Lines{"General Price: 500 CR* 900 CR", "General Drop (2): Relic -",
                                           "Stats Damage: 12* 11", "Stats Range: - 5 km", "Status Shield: 50 70"}));
    EXPECT_EQ(lines({slow, quick}, false)[2], "Stats Damage: 10 11*") << "without bonuses the bare values count";
    EXPECT_EQ(lines({sheet({{"Stats", "+12% damage"}}), sheet({{"Stats", "+8% range"}})}),
              (Lines{"Stats +12% damage: yes -", "Stats +8% range: - yes"}));
    EXPECT_EQ(lines({slow}).size(), 6u) << "one thing alone is listed whole";
    EXPECT_EQ(lines({slow, slow}), Lines());
    // With the last argument set, equal lines stay in as well.
    EXPECT_EQ(lines({slow, slow}, true, true)[0], "General Price: 500 CR 500 CR") << "equals have no best";
}

} // namespace kt
