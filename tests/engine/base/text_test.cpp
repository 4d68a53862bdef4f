/*
 * Checks formatting, rounding, natural order and the handling of UTF-8 text. Many tests are tables
 * of inputs with their expected results, walked through by one loop. Lengths, widths and cuts
 * count characters, while the stepping functions near the end work with byte positions.
 */
#include "engine/base/text.h"

#include <gmock/gmock.h>
#include <limits>

using namespace kt;
using testing::ElementsAre;

// Halves go away from zero and are judged by the decimal number as written. As doubles 2.675 and
// 1.005 lie just below the half, and plain printf would give 2.67 and 1.00.
TEST(Strf, RoundsAsAPersonWould) {
    // Results that round to zero lose their minus, so -0.04 gives 0.0. %d cuts the fraction off,
    // yet takes 45 * 1.4 as the 63 it is meant to be, and stops at the largest 64-bit number.
    const struct {
        const char* format;
        double value;
        const char* text;
    } cases[] = {
        {"%.1f", 0.25, "0.3"},
        {"%.2f", 2.675, "2.68"},
        {"%.2f", 1.005, "1.01"},
        {"%.0f", 2.5, "3"},
        {"%.0f", 0.5, "1"},
        {"%.0f", 0.49, "0"},
        {"%.1f", -0.25, "-0.3"},
        {"%.1f", 9.96, "10.0"},
        {"%.2f", 0.996, "1.00"},
        {"%.2f", 0.0049, "0.00"},
        {"%.2f", 0.005, "0.01"},
        {"%.1f", -0.04, "0.0"},
        {"%f", 1.5, "1.500000"},
        {"%.1f", 1234567.25, "1234567.3"},
        {"%.0f", 1e15, "1000000000000000"},
        {"%+.1f", 3, "+3.0"},
        {"%06.2f", -1.5, "-01.50"},
        {"%7.1f|", 2.25, "    2.3|"},
        {"%-7.1f|", 2.25, "2.3    |"},
        {"%d", 2.99, "2"},
        {"%d", -2.99, "-2"},
        {"%d", 45 * 1.4, "63"}, // a hair below as a double
        {"%d", 45 * -1.4, "-63"},
        {"%d", 1e30, "9223372036854775807"},
        {"%s", 0.1, "0.1"},
        {"%s", 100000, "100000"},
        {"%s", -0.0, "0"},
        {"%.1f", std::numeric_limits<double>::infinity(), "inf"},
    };
    for (const auto& c : cases) EXPECT_EQ(strf(c.format, c.value), c.text) << c.format << " of " << c.value;
}

TEST(Strf, TakesTextsAndWholeNumbers) {
    EXPECT_EQ(strf("%s: %d of %d", "Ore", 3, 12LL), "Ore: 3 of 12");
    EXPECT_EQ(strf("%02d:%02d", 7, 5), "07:05");
    // The smallest number has no positive counterpart, so it cannot be printed by turning its sign
    // around.
    EXPECT_EQ(strf("%+d %+d %d", 5, -5, std::numeric_limits<long long>::min()), "+5 -5 -9223372036854775808");
    // Each "äö" is two characters in four bytes, so a width of 5 adds three spaces, not one.
    EXPECT_EQ(strf("%5s|%-5s|%.2s", "äö", "äö", "äöü"), "   äö|äö   |äö");
    EXPECT_EQ(strf("%x %04x", 255, 255), "ff 00ff");
    // From a text, %c takes the first whole character, which is three bytes here.
    EXPECT_EQ(strf("%c%c", "▲x", 'b'), "▲b");
    EXPECT_EQ(strf("%.1f", 2), "2.0");
    EXPECT_EQ(strf("{@map} 5%% {0}"), "{@map} 5% {0}");
}

TEST(Strf, SurvivesAWrongFormat) {
    // A missing argument leaves nothing, a text asked for as a number gives 0, and a percent sign
    // that starts no known format stays as it is.
    EXPECT_EQ(strf("%s and %s", "one"), "one and ");
    EXPECT_EQ(strf("%d", "text"), "0");
    EXPECT_EQ(strf("100%"), "100%");
    EXPECT_EQ(strf("5 % of %d", 7), "5 % of 7");
    // The width is limited to 1000, so a wrong format cannot demand gigabytes.
    EXPECT_EQ(strf("%99999999999d", 1).size(), 1000u);
}

TEST(RoundHalfAway, KeepsTheAskedDecimals) {
    EXPECT_EQ(round_half_away(2.5), 3);
    EXPECT_EQ(round_half_away(-2.5), -3);
    EXPECT_EQ(round_half_away(1.005, 2), 1.01);
    EXPECT_EQ(round_half_away(-0.25, 1), -0.3);
    // Negative decimals round before the point: 1250 is 12.5 hundreds, which becomes 13 hundreds.
    EXPECT_EQ(round_half_away(1250, -2), 1300);
    EXPECT_EQ(round_half_away(0.001, 2), 0);
}

TEST(Thousands, AreSetApart) {
    // The minus is no digit, so -999 gets no comma after it.
    const struct {
        long long value;
        const char* text;
    } cases[] = {{0, "0"},           {999, "999"}, {1000, "1,000"}, {-999, "-999"}, {-1234567, "-1,234,567"},
                 {100000, "100,000"}};
    for (const auto& c : cases) EXPECT_EQ(thousands(c.value), c.text);
}

TEST(NaturalCompare, ReadsNumbersAndIgnoresCase) {
    // Runs of digits compare by value, even those too long for any integer type. In x2y and x02z
    // the leading zero does not count, so y and z decide.
    const struct {
        const char *first, *second;
    } in_order[] = {
        {"Laser 2", "Laser 10"},
        {"laser 2", "Laser 3"},
        {"Laser", "Laser 1"},
        {"", "a"},
        {"a99999999999999999999999", "a100000000000000000000000"},
        {"Zeta", "Äther"},
        {"x2y", "x02z"},
    };
    for (const auto& c : in_order) {
        EXPECT_LT(natural_compare(c.first, c.second), 0) << c.first;
        // The reversed pair must give the opposite sign, as sorting relies on it.
        EXPECT_GT(natural_compare(c.second, c.first), 0) << c.first;
    }
    EXPECT_EQ(natural_compare("ÄTHER 07", "äther 7"), 0);
}

TEST(Text, CountsCharactersNotBytes) {
    EXPECT_EQ(char_count("Größe ▲"), 7);
    EXPECT_EQ(first_chars("Größe", 3), "Grö");
    EXPECT_EQ(first_chars("Grö", 30), "Grö");
    EXPECT_EQ(first_chars("Grö", -1), "");
    // The ß has no single capital in common use and stays as it is.
    EXPECT_EQ(to_upper("größe žluť"), "GRÖßE ŽLUŤ");
    EXPECT_EQ(to_upper("ışık"), "IŞIK");
    EXPECT_EQ(to_lower("ÄРЖ Ω"), "äрж ω");
    EXPECT_EQ(capitalized("pulse_laser one"), "Pulse Laser One");
    EXPECT_EQ(trimmed(" \t a b\r\n"), "a b");
}

TEST(Text, IsTakenApartAndJoined) {
    EXPECT_THAT(split("a|b||c", "|"), ElementsAre("a", "b", "", "c"));
    // An empty text is one empty piece, not none.
    EXPECT_THAT(split("", "|"), ElementsAre(""));
    EXPECT_EQ(joined(split("a, b, c", ", "), "-"), "a-b-c");
    // What was put in is not searched again, or this would not end.
    EXPECT_EQ(replaced("aaa", "a", "aa"), "aaaaaa");
    EXPECT_TRUE(contains_ignoring_case("Größe XL", "GRÖ"));
    EXPECT_FALSE(contains_ignoring_case("Größe XL", "XXL"));
}

TEST(Utf8, IsSteppedThroughByWholeCharacters) {
    // The characters take one, three and two bytes, so they start at 0, 1 and 4 and the text ends
    // at 6.
    const std::string_view text = "a▲ö";
    const struct {
        // Byte 3 lies inside the triangle and leads to its bounds, 1 and 4. Positions at or behind
        // the end give 6 for both.
        size_t byte, start, end;
    } cases[] = {{0, 0, 1}, {1, 1, 4}, {3, 1, 4}, {5, 4, 6}, {6, 6, 6}, {99, 6, 6}};
    for (const auto& c : cases) {
        EXPECT_EQ(char_start(text, c.byte), c.start) << c.byte;
        EXPECT_EQ(char_end(text, c.byte), c.end) << c.byte;
    }
}

TEST(Utf8, BrokenTextReadsAsReplacements) {
    // In these cases each byte that cannot be read becomes a replacement of its own, so three bad
    // bytes give three.
    const struct {
        const char *broken, *valid;
    } cases[] = {
        {"a\xFFz", "a\uFFFDz"},
        {"\xC3", "\uFFFD"}, // cut off
        {"\xC0\xAF", "\uFFFD\uFFFD"}, // longer than needed
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // half of a pair
        {"\xF0\x9F\x9A\x80 ok", "\U0001F680 ok"},
    };
    for (const auto& c : cases) EXPECT_EQ(valid_utf8(c.broken), c.valid);
    // There and back through code points, with characters of one to four bytes.
    EXPECT_EQ(to_utf8(code_points("añ▲\U0001F680")), "añ▲\U0001F680");
}
