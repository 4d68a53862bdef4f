/*
 * Feeds markup to a rich text control and checks its plain text, the pieces it draws, and its
 * scrolling, links and selection. The fixture's helpers run a frame and then read the texts the
 * view has drawn, so a test can change the control and ask for the result directly. A change of
 * style or a new line starts a new piece, and expected texts are split accordingly. Most positions
 * are computed from font widths at size 13, the size of normal text here.
 */
#include "engine/render/image.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/clipboard.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/text_layout.h"
#include "tests/engine/ui/player.h"

namespace kt {

using testing::ElementsAre;

class RichTextTest : public Player {
protected:
    RichText& text = root.add<RichText>();

    RichTextTest() { text.set_size({300, 200}); }

    // Lists the drawn pieces in the order of drawing. The frame comes first, because without it
    // the view would still hold the texts from before the last change.
    std::vector<std::string> shown() {
        wait();
        std::vector<std::string> texts;
        for (const auto& part : view.texts()) texts.push_back(part.text);
        return texts;
    }
    // Finds the first piece whose whole text matches; a part of a piece isn't enough. When there
    // is none the test fails but runs on with an empty piece, so a bare call also serves as a
    // check that something is shown.
    Canvas::Text part(std::string_view wanted) {
        wait();
        for (const auto& part : view.texts())
            if (part.text == wanted) return part;
        ADD_FAILURE() << "not shown: " << wanted;
        return {};
    }
};

TEST_F(RichTextTest, KnowsItsTagsExactlyAndPrintsAllElse) {
    // A tag counts only when it is spelled exactly, in lower case and with a valid value;
    // otherwise it is printed as it stands. Known closing tags without an opening one vanish. In
    // plain text a tab parts the cells of a row and a line break the rows, so three cells in a
    // two-column table give "a\tb\nc".
    const struct {
        const char* markup;
        const char* plain;
    } cases[] = {
        {"[b]bold[/b] plain", "bold plain"},
        {"[color=#ffd36b]gold[/color]", "gold"},
        {"[SOL] Solar Traders", "[SOL] Solar Traders"},
        {"[B]x[/B]", "[B]x[/B]"},
        {"[color=red]x", "[color=red]x"},
        {"[color=#12345]x", "[color=#12345]x"},
        {"[font_size=big]x", "[font_size=big]x"},
        {"[ b]x [", "[ b]x ["},
        {"[i]x [[b]y[/b]", "[i]x [y"},
        {"stray[/color][/table][/url] tags", "stray tags"},
        {"[lb]b] and []", "[b] and []"},
        {" two  blanks \n\nand lines\n", " two  blanks \n\nand lines\n"},
        {"head\n[table=2][cell]a[/cell] [cell expand=3]b[/cell][cell]c[/cell][/table]\nfoot", "head\na\tb\nc\nfoot"},
    };
    for (const auto& c : cases) {
        text.set_text(c.markup);
        EXPECT_EQ(text.plain_text(), c.plain);
    }
    // Escaped text must come back unchanged as plain text, with its tags shown and not obeyed.
    text.set_text(RichText::escape("[b]as typed[/b]"));
    EXPECT_EQ(text.plain_text(), "[b]as typed[/b]");
    text.markup = false;
    text.set_text("[b]raw");
    EXPECT_EQ(text.plain_text(), "[b]raw");
}

TEST_F(RichTextTest, AppendedTextGoesOnInTheOpenStyle) {
    text.append("[color=#ff0000]Press ");
    // The picture is 32 by 16 and drawn 18 high, so it takes 32 * 18 / 16 = 36 units of the line.
    // That is the 36 in the last check.
    text.append_image(std::make_shared<Texture>(Image(32, 16)), 18);
    text.append(" [font_size=20][b]now[/color]!");
    EXPECT_EQ(part("Press ").color, Color(1, 0, 0));
    EXPECT_EQ(part("now").color, Color(1, 0, 0));
    EXPECT_EQ(part("now").size, 20);
    EXPECT_EQ(part("!").size, 20); // closed out of order, the others stay open
    EXPECT_NE(part("!").color, Color(1, 0, 0));
    // Two blanks follow "Press": one ends the first text and one begins the third, before the
    // larger font size starts.
    EXPECT_NEAR(part("now").at.x - part("Press ").at.x, Font::regular().width("Press  ", 13) + 36, 0.5);
}

TEST_F(RichTextTest, WrapsWordsAcrossStyles) {
    // Leaves room for "ac" but not for "act". Since "active" is one word in two colours, both
    // pieces must go to the next line together.
    text.set_size({Font::regular().width("Warp drive ac", 13), 200});
    text.set_text("Warp drive [color=#00ff00]act[/color]ive");
    EXPECT_THAT(shown(), ElementsAre("Warp drive", "act", "ive"));
    EXPECT_EQ(part("act").at.y, part("ive").at.y);
    EXPECT_EQ(part("act").at.x, 0);
    EXPECT_GT(part("act").at.y, part("Warp drive").at.y);
    // The width stays that of the smaller font, so now even "Warp drive" doesn't fit and each word
    // gets a line of its own.
    text.set_look(SizeItem::NORMAL_FONT, 19);
    EXPECT_THAT(shown(), ElementsAre("Warp", "drive", "act", "ive"));
}

TEST_F(RichTextTest, TableColumnsTakeWhatTheyNeedAndShareTheRest) {
    text.set_text("[table=3][cell expand=3]Shield[/cell][cell]1,200[/cell][cell]1,450[/cell]"
                  "[cell]Capacitor recharge[/cell][cell]9[/cell][cell]8[/cell][/table]");
    EXPECT_EQ(part("1,200").at.x, part("9").at.x);
    // The last column is as wide as its text, rounded up to whole units, so its right edge should
    // meet the 300 of the control.
    const double right = part("1,450").at.x + std::ceil(Font::regular().width("1,450", 13));
    EXPECT_NEAR(right, 300, 1e-6); // the first column has taken all that was left
    text.set_size({160, 200}); // too narrow for the long label, which wraps, and nothing else does
    EXPECT_THAT(shown(), ElementsAre("Shield", "1,200", "1,450", "Capacitor", "recharge", "9", "8"));
    // The label now takes two lines, and the short cells of that row stay level with its first.
    EXPECT_EQ(part("9").at.y, part("Capacitor").at.y);
    text.set_size({132, 200}); // too narrow for its longest word, which is cut rather than another lost beyond the edge
    const auto last = part("1,450");
    EXPECT_LE(last.at.x + Font::regular().width("1,450", 13), 132);
}

TEST_F(RichTextTest, FiguresStandAtTheRightAndValuesBelowEachOther) {
    text.set_text("[table=2][cell]Hold[/cell][cell right]1,450[/cell][cell]Bay[/cell][cell right]9[/cell][/table]\n"
                  "[table=2][cell least=8]Size[/cell][cell]small[/cell][/table]"
                  "[table=2][cell least=8]Condition[/cell][cell]new[/cell][/table]");
    // The right end of a piece: where it starts plus its width in the regular font.
    const auto end = [&](std::string_view what) { return part(what).at.x + Font::regular().width(what, 13); };
    EXPECT_NEAR(end("9"), end("1,450"), 1);
    // These are two separate tables with labels of different lengths. Their values line up because
    // least=8 makes both label columns at least 8 font sizes wide, 8 * 13 = 104 units.
    EXPECT_EQ(part("small").at.x, part("new").at.x);
    EXPECT_GE(part("small").at.x, 8 * 13);
}

TEST_F(RichTextTest, IsAsHighAsItsTextWhenItFitsIt) {
    text.remove();
    auto& column = root.add<Column>(0);
    // The column sets the width of 200, and the page finds its own height from that.
    column.set_size({200, 0});
    auto& page = column.add<RichText>("one line");
    page.set_fits_content(true);
    wait();
    const double line = Font::regular().line_height(13);
    EXPECT_EQ(page.size().y, line);
    const std::string_view tale = "a text that is much too long for a single line of only 200 units, and longer still";
    page.set_text(tale);
    wait();
    // The height is one line height for each line that breaking the same text at 200 units gives.
    EXPECT_EQ(page.size().y, line * break_lines(Font::regular(), tale, 13, Wrap::WORDS, 200).size());
    // Empty text takes no height at all, not that of one empty line.
    page.set_text("");
    wait();
    EXPECT_EQ(page.size().y, 0);

    auto& prompt = root.add<RichText>("[b]E[/b] open the market\nEsc close");
    // Without wrapping the width comes from the longest line. That is the first one, a bold piece
    // and a regular one measured apart and rounded up together.
    prompt.wraps = false;
    prompt.set_fits_content(true);
    wait();
    EXPECT_THAT(shown(), ElementsAre("E", " open the market", "Esc close"));
    EXPECT_EQ(prompt.size().x, std::ceil(Font::bold().width("E", 13) + Font::regular().width(" open the market", 13)));
}

TEST_F(RichTextTest, FollowsTheEndUntilThePlayerScrollsBack) {
    text.follows_end = true;
    // Each text begins with a line break, so 100 of them make 101 lines, the first one empty.
    for (int i = 0; i < 100; ++i) text.append("\nline " + std::to_string(i));
    EXPECT_EQ(text.line_count(), 101);
    part("line 99");
    text.append("\nline 100");
    part("line 100");
    move({100, 100});
    // Leaving the end by hand stops the following, so the next line must not move the bar.
    turn_wheel(MouseButton::WHEEL_UP, 5);
    const double before = text.bar().value();
    text.append("\nline 101");
    wait();
    EXPECT_EQ(text.bar().value(), before);
    text.scroll_to_end();
    part("line 101");
}

TEST_F(RichTextTest, LinksTellOfPointerAndClick) {
    std::vector<std::string> heard;
    text.link_entered.connect(&root, [&](const std::string& link) { heard.push_back("in " + link); });
    text.link_left.connect(&root, [&](const std::string& link) { heard.push_back("out " + link); });
    text.link_clicked.connect(&root, [&](const std::string& link) {
        heard.push_back("click " + link);
        // Replaces the text, and the link with it, while the click is still being told. The
        // control must still know the link's name later, as it reports leaving it once the pointer
        // has moved away.
        text.set_text("gone");
    });
    text.set_text("Sold in [url=sold:north][hint=Show it][color=#6fc8ff]The North[/color][/hint][/url].");
    // A little to the right of where the piece starts and above its baseline, which puts the
    // pointer on the letters.
    const Vec2 link = part("The North").at + Vec2(10, -4);
    move(link);
    wait(1);
    EXPECT_EQ(view.tooltip(), "Show it");
    EXPECT_EQ(view.cursor(), Cursor::HAND);
    click(link);
    move({290, 190});
    EXPECT_THAT(heard, ElementsAre("in sold:north", "click sold:north", "out sold:north"));
}

TEST_F(RichTextTest, MovesReadOnAndThenLeadOut) {
    text.focus_mode = FocusMode::ALL;
    // Thirty lines are more than the 200 units of height can show, so there is something to
    // scroll.
    for (int i = 0; i < 30; ++i) text.append("line " + std::to_string(i) + "\n");
    auto& below = root.add<Button>("Close");
    below.set_position({0, 300});
    wait();
    text.grab_focus();
    key(Key::DOWN);
    EXPECT_GT(text.bar().value(), 0);
    // The first moves scroll the text. Once it is at its end, a further DOWN passes the focus to
    // the button below.
    for (int i = 0; i < 9; ++i) key(Key::DOWN);
    EXPECT_EQ(text.bar().value(), text.bar().most());
    EXPECT_TRUE(below.has_focus());
}

TEST_F(RichTextTest, OnlyOneWithSomethingToClickTakesThePointer) {
    // A hint alone doesn't make the text take the pointer, so whatever lies behind a paragraph
    // with hints can still be clicked. A link or selectable text changes that.
    text.set_text("[b]A paragraph[/b] of the [hint=every key]handbook[/hint]");
    EXPECT_FALSE(text.takes_pointer());
    text.append(" with a [url=map]link[/url]");
    EXPECT_TRUE(text.takes_pointer());
    text.set_text("plain again");
    EXPECT_FALSE(text.takes_pointer());
    text.set_selectable(true);
    EXPECT_TRUE(text.takes_pointer());
}

TEST_F(RichTextTest, BlanksLineUpInCode) {
    // Both lines have seven characters before the coloured word, "ill" with four blanks and
    // "money" with two. In a font of equal widths they line up only if no blank is dropped.
    text.set_text(
        "[code]ill    [color=#ff0000]one[/color][/code]\n[code]money  [color=#ff0000]two[/color][/code] after");
    EXPECT_NEAR(part("one").at.x, part("two").at.x, 0.01);
    EXPECT_NEAR(part(" after").at.x - part("two").at.x, Font::mono().width("two", 13), 0.01);
}

TEST_F(RichTextTest, SelectedTextIsCopied) {
    text.set_selectable(true);
    text.set_text("first [b]line[/b]\nsecond line");
    const Vec2 from = part("line").at, to = part("second line").at;
    // The drag runs from the start of the bold word to the end of "second" one line below, four
    // units above the baseline so that it stays on the letters. The selection holds plain text,
    // with the line break but without tags.
    drag(from + Vec2(0, -4), to + Vec2(Font::regular().width("second", 13), -4));
    EXPECT_EQ(text.selected_text(), "line\nsecond");
    app.send({.kind = InputKind::KEY, .pressed = true, .ctrl = true, .physical = Key::C, .key = Key::C});
    wait();
    EXPECT_EQ(clipboard_text(), "line\nsecond");
}

} // namespace kt
