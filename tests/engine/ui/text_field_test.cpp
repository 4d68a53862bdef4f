/*
 * Types, clicks, taps and uses a pad on text fields, and checks the text, the selection, the
 * signals and who gets the keys. The fixture's field has the focus from the start, so a test can
 * type at once, and one that needs it idle releases it first. Focus and editing are two states:
 * keys and the mouse start both together, while a pad can focus a field without editing it, which
 * the view shows through typing().
 */
#include "engine/ui/box.h"
#include "engine/ui/clipboard.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "tests/engine/ui/player.h"

namespace kt {

using testing::ElementsAre;

class TextFieldTest : public Player {
protected:
    TextField& field = root.add<TextField>();

    TextFieldTest() {
        field.set_size({200, 28});
        field.grab_focus();
        wait();
    }
    // Presses a letter with Ctrl, given both as the place on the keyboard and as the letter
    // itself.
    void command(Key letter) {
        app.send({.kind = InputKind::KEY, .pressed = true, .ctrl = true, .physical = letter, .key = letter});
        wait();
    }
};

TEST_F(TextFieldTest, TakesTypingAndTellsOfIt) {
    std::vector<std::string> heard;
    field.changed.connect(&root, [&](const std::string& text) { heard.push_back(text); });
    field.submitted.connect(&root, [&](const std::string& text) { heard.push_back("! " + text); });
    field.set_text("not heard");
    field.select_all();
    type("ab");
    key(Key::LEFT);
    // The line break becomes a blank, as the field has a single line, and the insertion is told as
    // one change. The text is then "aé b" with the caret before the b.
    field.insert("é\n");
    key(Key::BACKSPACE);
    // Removes the whole é, although it takes two bytes in UTF-8.
    key(Key::BACKSPACE);
    key(Key::DELETE);
    key(Key::DELETE); // nothing is left to delete there
    key(Key::ENTER);
    EXPECT_THAT(heard, ElementsAre("a", "ab", "aé b", "aéb", "ab", "a", "! a"));
}

TEST_F(TextFieldTest, QuickPressesSelectAWordAndThenAll) {
    field.set_text("warp drive");
    const auto press_at = [&](double x) { move({x, 14}), press(), release(); };
    // The first press only sets the caret, a second at the same place selects the word there, and
    // a third selects everything.
    for (const std::string_view selected : {"", "warp", "warp drive"}) {
        press_at(12);
        EXPECT_EQ(field.selected(), selected);
    }
    // Long enough for the next press to start a new count, not to go on as a fourth.
    wait(0.5);
    for (const double x : {12, 12, 150}) press_at(x);
    EXPECT_EQ(field.selected(), "") << "the third was for another place";
}

TEST_F(TextFieldTest, CutsAndPastesWithinItsLength) {
    field.set_max_length(8);
    field.set_text("warp drive");
    EXPECT_EQ(field.text(), "warp dri");
    key(Key::HOME);
    // Ctrl with Shift selects up to the next word, so the blank after "warp" is taken too.
    app.send({.kind = InputKind::KEY, .pressed = true, .shift = true, .ctrl = true, .physical = Key::RIGHT});
    wait();
    EXPECT_EQ(field.selected(), "warp ");
    command(Key::X);
    EXPECT_EQ(field.text(), "dri");
    command(Key::V);
    // Three letters and the five pasted ones fill the limit of 8, so this changes nothing.
    command(Key::V);
    EXPECT_EQ(field.text(), "warp dri"); // no room for a second time
    command(Key::A);
    command(Key::C);
    EXPECT_EQ(clipboard_text(), "warp dri");
    key(Key::END);
    app.send({.kind = InputKind::KEY, .pressed = true, .ctrl = true, .alt = true, .physical = Key::A, .key = Key::A});
    wait();
    EXPECT_EQ(field.selected(), "") << "with Alt it is a letter of some layouts, no command";
}

TEST_F(TextFieldTest, KeysThatItUsesNeverReachTheGame) {
    struct Game : Node {
        // Listens at the game's stage, where a key arrives only if the field has left it unused.
        // Of the five keys below that is F2 alone.
        Game() { listen(InputStage::GAME); }
        void input(InputEvent& event, InputStage) override {
            if (event.kind == InputKind::KEY && event.pressed) heard.push_back(event.physical);
        }
        std::vector<Key> heard;
    };
    auto& game = tree.root().add<Game>();
    for (const Key used : {Key::W, Key::SPACE, Key::N1, Key::LEFT, Key::F2}) key(used);
    EXPECT_THAT(game.heard, ElementsAre(Key::F2));
    for (const Key last : {Key::ESCAPE, Key::ENTER}) { // both let go of the field
        game.heard.clear();
        field.grab_focus();
        // The key that ends the editing is used up by the field. Only the W after it reaches the
        // game.
        key(last);
        key(Key::W);
        EXPECT_THAT(game.heard, ElementsAre(Key::W));
    }
    field.grab_focus();
    // A key press alone adds no letter, since text arrives as separate input. So one "w" is
    // expected, not two.
    key(Key::W);
    type("w"); // the letter of the key that it used is its own
    EXPECT_EQ(field.text(), "w");
    click({600, 600}); // elsewhere: the flight keys are back
    key(Key::W);
    EXPECT_EQ(game.heard.back(), Key::W);
}

// A handheld shows its keyboard for every field that is edited.
TEST_F(TextFieldTest, IsEditedOnRequestWithAPad) {
    auto& other = root.add<TextField>("Nova");
    other.set_offsets(0, 40, 200, 68);
    other.selects_on_focus = true;
    // Moves the focus down to the other field, but doesn't start to edit it, so the letter typed
    // next has no effect.
    pad(PadButton::DOWN);
    EXPECT_TRUE(other.has_focus());
    EXPECT_EQ(view.typing(), nullptr);
    type("x");
    EXPECT_EQ(other.text(), "Nova");

    pad(PadButton::A);
    EXPECT_EQ(view.typing(), &other);
    EXPECT_EQ(other.selected(), "Nova");
    key(Key::W); // of the keyboard on the screen
    type("Wren");
    // While the field is edited, LEFT moves its caret and not the focus, so the dash lands before
    // the last letter.
    pad(PadButton::LEFT);
    type("-");
    EXPECT_EQ(other.text(), "Wre-n");
    // Ends the editing but keeps the focus on the field, so that UP can move on from there.
    pad(PadButton::B);
    EXPECT_EQ(view.typing(), nullptr);
    EXPECT_TRUE(other.has_focus());
    pad(PadButton::UP);
    EXPECT_TRUE(field.has_focus());

    click(other);
    EXPECT_EQ(view.typing(), &other) << "a mouse edits at once";
    other.stop_editing();
    EXPECT_EQ(view.focused(), nullptr) << "and wants its keys back afterwards";
}

TEST_F(TextFieldTest, SelectsAllOnTheClickThatBringsTheFocus) {
    field.release_focus();
    field.selects_on_focus = true;
    field.set_clear_button(true);
    field.set_text("Spotter");
    click({12, 14});
    EXPECT_EQ(field.selected(), "Spotter");
    // The field has the focus by now, so this click only places the caret and clears the
    // selection.
    click({12, 14});
    EXPECT_EQ(field.selected(), "");
    EXPECT_LT(field.caret(), 3u);
    // Hits the clear button at the right end of the field, which is 200 wide.
    click({190, 14});
    EXPECT_EQ(field.text(), "");
}

TEST_F(TextFieldTest, AFingerScrollsPastItAndOpensItWithATap) {
    auto& scroll = root.add<Scroll>();
    scroll.set_offsets(0, 100, 200, 200);
    auto& form = scroll.add<Column>();
    auto& name = form.add<TextField>("Iron Wren");
    // Makes the form taller than the 100 units of the scroll area; otherwise there would be
    // nothing to scroll.
    form.add<Control>().set_custom_minimum({0, 300});
    const Vec2 place{100, 110};
    wait();
    finger = true;
    // Starts on the name field but moves up, so it scrolls by its 60 units and doesn't open the
    // field.
    drag(place, place - Vec2(0, 60));
    EXPECT_EQ(scroll.scroll().y, 60);
    EXPECT_EQ(view.typing(), &field) << "what was typed in before is still open";
    scroll.set_scroll({0, 0});
    wait();

    click(place);
    EXPECT_EQ(view.typing(), &name);
    // The tap that opens a field puts the caret at the end, wherever in the field it lands.
    EXPECT_EQ(name.caret(), name.text().size());
    click({4, 110});
    EXPECT_EQ(name.caret(), 0u) << "a tap in an open field puts the caret there";
    drag({4, 110}, {190, 110});
    EXPECT_EQ(name.selected(), "Iron Wren") << "nothing scrolls across";

    field.set_clear_button(true);
    field.set_text("Spotter");
    // One tap on the clear button both empties the field and opens it, while another field was
    // being edited.
    click({190, 14});
    EXPECT_EQ(field.text(), "");
    EXPECT_EQ(view.typing(), &field);
}

} // namespace kt
