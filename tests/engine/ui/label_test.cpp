/*
 * Checks what a label draws and how large it makes itself. A test changes the label, then reads
 * either its size at once or, through shown(), the texts that the view holds after a wait.
 * Expected widths and heights are computed from the regular font at size 13, so they follow the
 * font's own measures.
 */
#include "engine/ui/label.h"
#include "tests/engine/ui/player.h"

namespace kt {

using testing::ElementsAre;

class LabelTest : public Player {
protected:
    Label& label = root.add<Label>();
    const double line = Font::regular().line_height(13);

    // Waits before it reads, so that changes made just before have reached the view's texts.
    std::vector<Canvas::Text> shown() {
        wait();
        return view.texts();
    }
};

TEST_F(LabelTest, ShowsTheLinesItHasRoomFor) {
    const struct {
        const char* text;
        Wrap wrap;
        int most_lines;
        Overflow overflow;
        std::vector<std::string> lines;
    } cases[] = {
        {" X ", Wrap::OFF, 0, Overflow::NONE, {" X "}},
        {"\nSHIPS", Wrap::OFF, 0, Overflow::NONE, {"SHIPS"}},
        {"Station services", Wrap::OFF, 0, Overflow::NONE, {"Station services"}},
        {"Station services", Wrap::OFF, 0, Overflow::ELLIPSIS, {"Station s…"}},
        {"Station services", Wrap::WORDS, 0, Overflow::ELLIPSIS, {"Station", "services"}},
        {"Station services", Wrap::WORDS, 1, Overflow::ELLIPSIS, {"Station…"}},
        {"Station services are closed", Wrap::WORDS, 2, Overflow::ELLIPSIS, {"Station", "services…"}},
        {"Station services are closed", Wrap::WORDS, 2, Overflow::NONE, {"Station", "services"}},
    };
    for (const auto& c : cases) {
        label.set_text(c.text);
        label.set_wrap(c.wrap);
        label.set_max_lines(c.most_lines);
        label.set_overflow(c.overflow);
        // Too narrow for "Station services" in one line. With an ellipsis even less of the text
        // fits, hence "Station s…".
        label.set_offsets(0, 0, Font::regular().width("Station ser", 13), 0);
        std::vector<std::string> lines;
        for (const auto& text : shown()) lines.push_back(text.text);
        EXPECT_EQ(lines, c.lines) << c.text;
    }
}

TEST_F(LabelTest, IsAsLargeAsItsTextAndNeverLowerThanALine) {
    EXPECT_EQ(label.size(), Vec2(0, line));
    label.set_text("\nSHIPS");
    // The empty first line counts here and gives two lines of height, although shown() has no
    // entry for it.
    EXPECT_EQ(label.size(), Vec2(std::ceil(Font::regular().width("SHIPS", 13)), 2 * line));
    label.set_look(SizeItem::LINE_GAP, 6);
    EXPECT_EQ(label.size().y, 2 * line + 6);
    label.set_overflow(Overflow::CLIP);
    // A text that may be clipped asks for no width of its own.
    EXPECT_EQ(label.size().x, 0);
}

TEST_F(LabelTest, ItsShadowLiesUnderIt) {
    label.set_text("Warp drive active");
    label.set_text_align(Align::CENTER);
    label.set_size({300, 20});
    label.set_look(ColorItem::SHADOW, Color(0, 0, 0, 0.9));
    label.set_look(SizeItem::SHADOW_X, 1);
    label.set_look(SizeItem::SHADOW_Y, 1);
    const auto texts = shown();
    ASSERT_EQ(texts.size(), 2u);
    // The shadow comes first in the list and the text second, so the text is drawn over it.
    EXPECT_EQ(texts[0].color, Color(0, 0, 0, 0.9));
    EXPECT_EQ(texts[0].at, texts[1].at + Vec2(1, 1));
    // Half of the 300 less half of the text's width.
    EXPECT_NEAR(texts[1].at.x, 150 - Font::regular().width("Warp drive active", 13) / 2, 1e-6);
}

} // namespace kt
