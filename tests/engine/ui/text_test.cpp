/*
 * Follows text from glyphs to drawn vertices: shaping and measuring with a Font, breaking and
 * shortening lines, what a Canvas records, and how a theme's text sizes are raised. Most expected
 * widths are measured with the same Font, so they don't depend on its proportions. The Canvas
 * tests draw first, then read the record back through a CanvasPlace or emit it into a DrawList and
 * inspect its vertices, indices and commands.
 */
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/theme.h"

namespace kt {

using testing::ElementsAre;

TEST(Text, EverySymbolOfTheGameHasAGlyph) {
    for (const Font* font : {&Font::regular(), &Font::bold(), &Font::mono()}) {
        GlyphRun run;
        font->shape("·«»×✕⚙●→›…³é", run);
        // One glyph for each of the twelve characters, though they take 30 bytes in UTF-8. Index 0
        // is the glyph a font shows for what it lacks.
        ASSERT_EQ(run.glyphs.size(), 12u);
        for (const Glyph& glyph : run.glyphs) EXPECT_NE(glyph.index, 0u) << "at byte " << glyph.byte;
    }
}

TEST(Text, IsMeasuredWithItsBlanksAndAtEverySize) {
    const Font& font = Font::regular();
    const double blank = font.width(" ", 13);
    EXPECT_GT(blank, 2);
    EXPECT_NEAR(font.width("   X ", 13), font.width("X", 13) + 4 * blank, 0.2); // letters may lean on blanks
    // Widths grow in step with the size, so nothing may be rounded to whole pixels on the way.
    EXPECT_NEAR(font.width("Warp drive", 26), 2 * font.width("Warp drive", 13), 1e-6);
    EXPECT_EQ(font.width("", 13), 0);
    EXPECT_LT(font.width("AV", 13), font.width("A", 13) + font.width("V", 13)); // kerning
    EXPECT_GT(font.line_height(13), font.ascent(13));
    // A symbol from the other font doesn't change its neighbours.
    EXPECT_NEAR(font.width("3 ⚙ 4", 13), font.width("3 ", 13) + font.width("⚙", 13) + font.width(" 4", 13), 0.2);
}

TEST(Text, IsBrokenIntoLines) {
    const Font& font = Font::regular();
    // The limit is given as a text and measured, so a case says what just fits without naming a
    // width.
    const auto lines = [&](std::string_view text, Wrap wrap, std::string_view as_wide_as) {
        std::vector<std::string> result;
        for (const TextLine& line : break_lines(font, text, 13, wrap, font.width(as_wide_as, 13)))
            result.emplace_back(line.of(text));
        return result;
    };
    EXPECT_THAT(lines("", Wrap::WORDS, "x"), ElementsAre(""));
    // With wrapping off the limit of 0 is ignored; just the line ends break, and one at either end
    // gives an empty line.
    EXPECT_THAT(lines("\nSHIPS\n", Wrap::OFF, ""), ElementsAre("", "SHIPS", ""));
    EXPECT_THAT(lines("one two three", Wrap::WORDS, "one two"), ElementsAre("one two", "three"));
    EXPECT_THAT(lines("one  two", Wrap::WORDS, "one "), ElementsAre("one", "two"));
    // "one two" would fit, but then the dot would begin the next line, so "two" goes down with it.
    EXPECT_THAT(lines("one two · three", Wrap::WORDS, "one two"), ElementsAre("one", "two ·", "three"));
    EXPECT_THAT(lines("  two three", Wrap::WORDS, "  three"), ElementsAre("  two", "three"));
    EXPECT_THAT(lines("a wonderful day", Wrap::WORDS, "wonder"), ElementsAre("a", "wonderful", "day"));
    // The rest of a cut word shares its line with the next word.
    EXPECT_THAT(lines("a wonderful day", Wrap::WORDS_OR_CUT, "wonder"), ElementsAre("a", "wonder", "ful day"));
    // Even with no room a line takes one whole character, not one byte, or the breaking would
    // never end.
    EXPECT_THAT(lines("×××", Wrap::WORDS_OR_CUT, ""), ElementsAre("×", "×", "×"));
}

TEST(Text, TooLongALineEndsInDots) {
    const Font& font = Font::regular();
    const double width = font.width("Spotter Cruiser", 13);
    EXPECT_EQ(with_ellipsis(font, "Spotter Cruiser", 13, width), "Spotter Cruiser");
    EXPECT_EQ(with_ellipsis(font, "Spotter", 13, width, true), "Spotter…"); // there is another line
    const std::string cut = with_ellipsis(font, "Spotter Battlecruiser", 13, width);
    EXPECT_TRUE(cut.starts_with("Spotter Bat") && cut.ends_with("…")) << cut;
    EXPECT_LE(font.width(cut, 13), width);
    EXPECT_EQ(with_ellipsis(font, "anything", 13, 0), "…");
}

TEST(Canvas, KeepsWhatWasDrawnReadable) {
    Canvas canvas;
    canvas.text({10, 20}, "OK", 13, {1, 0, 0}, Align::END, 100);
    canvas.text({10, 40}, "wider than its place", 13, {}, Align::END, 20);
    canvas.rect({0, 0, 10, 5}, {0, 1, 0});
    const CanvasPlace place{.origin = {100, 0}, .scale = 2, .tint = {1, 1, 1, 0.5}};
    const auto texts = canvas.texts(place);
    ASSERT_EQ(texts.size(), 2u);
    EXPECT_EQ(texts[0].text, "OK");
    // Ending at 10 + 100 = 110, the text starts its own width before that; the place then doubles
    // this and adds 100.
    EXPECT_NEAR(texts[0].at.x, 100 + 2 * (110 - Font::regular().width("OK", 13)), 1e-6);
    EXPECT_EQ(texts[0].size, 26);
    EXPECT_EQ(texts[0].color, Color(1, 0, 0, 0.5));
    EXPECT_EQ(texts[1].at.x, 120); // from the left, uncut
    EXPECT_EQ(canvas.shapes(place).at(0).bounds, Rect(100, 0, 20, 10));
}

TEST(Canvas, AWholeInterfaceIsOneDrawCall) {
    Canvas canvas;
    for (int i = 0; i < 50; ++i) {
        canvas.style({0, i * 20.0, 200, 20}, Theme::standard_style(ControlKind::BUTTON, StyleItem::NORMAL));
        canvas.text({5, i * 20.0 + 15}, "Undock ⚙", 13, {});
        canvas.disc({190, i * 20.0 + 10}, 5, {1, 0, 0});
    }
    DrawList list;
    canvas.emit(list, {.pixels = 1.6});
    // Boxes, letters, a symbol from another font and discs must share one command, or each change
    // between them would cost a draw call.
    EXPECT_EQ(list.commands.size(), 1u);
    EXPECT_EQ(list.commands[0].index_count, list.indices.size());
}

TEST(Canvas, NothingReachesBeyondTheClip) {
    Canvas canvas;
    canvas.rect({0, 0, 100, 100}, {});
    canvas.text({0, 20}, "Alignment", 20, {});
    const CanvasPlace place{.pixels = 1.5, .clip = {10, 10, 20, 20}};
    DrawList list;
    canvas.emit(list, place);
    ASSERT_FALSE(list.vertices.empty());
    for (const DrawVertex& vertex : list.vertices) {
        // The clip runs from 10 to 30 both ways, and the vertices themselves must stop there.
        EXPECT_GE(vertex.x, 10 - 1e-3);
        EXPECT_LE(vertex.y, 30 + 1e-3);
    }
}

// A disc that leaves its clip needs a command of its own; what follows may not be cut by that.
TEST(Canvas, AClipCutsOnlyWhatWasDrawnInIt) {
    Canvas canvas;
    canvas.clip({0, 0, 40, 40});
    canvas.disc({40, 20}, 10, {});
    canvas.clip();
    canvas.text({10, 20}, "Alignment", 20, {});
    DrawList list;
    canvas.emit(list, {});
    for (const DrawCommand& command : list.commands) {
        double right = 0;
        for (uint32_t i = command.first_index; i < command.first_index + command.index_count; ++i)
            right = std::max<double>(right, list.vertices[list.indices[i]].x);
        // For the disc this allows 40 + 12 = 52; letters running on past that would show that they
        // had been put in its command.
        EXPECT_LT(right, command.clip.right() + 12); // the disc itself goes on for 11
    }
}

TEST(Canvas, ADiscIsRoundAndSoftAtItsEdge) {
    for (const double radius : {0.3, 2.0, 9.0, 60.0, 300.0}) {
        Canvas canvas;
        canvas.disc({400, 400}, radius, {1, 1, 1});
        DrawList list;
        canvas.emit(list, {});
        double covered = 0; // each triangle's area, by how much its corners cover
        for (size_t i = 0; i < list.indices.size(); i += 3) {
            const DrawVertex &a = list.vertices[list.indices[i]], &b = list.vertices[list.indices[i + 1]],
                             &c = list.vertices[list.indices[i + 2]];
            const double area = std::abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2;
            // The top byte is the alpha. Its mean over the corners, times the area, is what a
            // triangle covers when alpha runs evenly between them.
            covered += area * ((a.color >> 24) + (b.color >> 24) + (c.color >> 24)) / 3 / 255;
        }
        // At radius 9 the area is about 254.5 and the leeway 5.7; the fixed 0.6 matters for the
        // tiny discs.
        EXPECT_NEAR(covered, PI * radius * radius, 0.02 * PI * radius * radius + 0.6) << radius;
    }
}

TEST(ThemeTest, RaisesOnlyTheTextSizesThatItHas) {
    Theme theme;
    theme.set(ControlKind::LABEL, SizeItem::FONT, 13);
    theme.set(ControlKind::COLUMN_LIST, SizeItem::TITLE_FONT, 9);
    theme.set(ControlKind::BOX, SizeItem::GAP, 2);
    EXPECT_TRUE(theme.raise_font_sizes(12));
    // False, as nothing is below 12 any more: 9 became 12 the first time and 13 was left alone.
    EXPECT_FALSE(theme.raise_font_sizes(12));
    EXPECT_EQ(*theme.find(ControlKind::LABEL, SizeItem::FONT), 13);
    EXPECT_EQ(*theme.find(ControlKind::COLUMN_LIST, SizeItem::TITLE_FONT), 12);
    EXPECT_EQ(*theme.find(ControlKind::BOX, SizeItem::GAP), 2);
    EXPECT_EQ(theme.find(ControlKind::BUTTON, SizeItem::FONT), nullptr);
}

TEST(ThemeTest, WithAllTextSizesItLooksAsBeforeUntilTheyAreRaised) {
    Control root;
    auto& small = root.add<TabBar>();
    auto& own = root.add<Label>("12,400 CR", 10);
    const double before = small.look(SizeItem::FONT);
    // Raising touches just the sizes that a theme holds, so this one holds them all, at the values
    // in use without it.
    root.set_theme(Theme::with_font_sizes());
    EXPECT_EQ(small.look(SizeItem::FONT), before);
    root.raise_font_sizes(15);
    EXPECT_EQ(small.look(SizeItem::FONT), 15);
    EXPECT_EQ(small.look(ControlKind::TOOLTIP, SizeItem::FONT), 15);
    EXPECT_EQ(small.look(ControlKind::RICH_TEXT, SizeItem::MONO_FONT), 15);
    EXPECT_EQ(own.look(SizeItem::FONT), 10) << "what a control has of its own is raised there";
}

} // namespace kt
