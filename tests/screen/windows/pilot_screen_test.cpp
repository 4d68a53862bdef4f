/*
 * Starts the game without a ready pilot and goes through making, choosing, editing and deleting
 * characters as a player would. Closing and starting again within a test shows what was saved, and
 * moving the clock in between shows what happened meanwhile. The fixture's helpers look up the two
 * screens by node name and get null while one isn't open, which the tests use to tell whether it
 * is there. Most answers are read from the game's pilot, account and stores, or from the register
 * of characters.
 */
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/core/characters.h"
#include "game/core/pilot_creator.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/first_screens.h"
#include "screen/windows/character_select.h"
#include "screen/windows/handbook.h"
#include "tests/engine/ui/find.h"
#include "tests/screen/phone/phone.h"
#include "tests/screen/screen_test.h"

namespace kt {

class WhoAreYouTest : public ScreenTest {
protected:
    // The flag has to be cleared before the restart: the base fixture has already started a game,
    // and only a new start can stop at the making of a pilot.
    WhoAreYouTest() {
        begins = false;
        restart();
    }
    PilotScreen* creator() { return _find<PilotScreen>("PilotCreator"); }
    CharacterSelect* select() { return _find<CharacterSelect>("CharacterSelect"); }
    // Searches only the topmost popup, so a word such as "Delete" is found in the question and not
    // on the screen beneath it. It hides the base's press() without arguments.
    void press(std::string_view text) { click(place_of(text, app().view().top_popup())); }
    void write_name(std::string_view name) {
        creator()->name_edit->grab_focus();
        // Selects what is there, so that typing replaces the suggested name instead of adding to
        // it.
        creator()->name_edit->select_all();
        type(name);
    }

private:
    template <class T> T* _find(std::string_view name) {
        Node* found = hud().find(name);
        // Null both when there is no such node and when it has another type.
        return found ? found->as<T>() : nullptr;
    }
};

TEST_F(WhoAreYouTest, APlayerMakesPilotsAndPlaysAnyOfThem) {
    ASSERT_TRUE(creator());
    EXPECT_TRUE(app().tree().paused);
    // Typed without a click, so the name field must already have the focus and its text selected.
    // One letter is then too short for a name.
    type("x"); // in place of the suggested name
    EXPECT_TRUE(app().view().shows_text("Enter a name (2 to 24 characters)"));
    key(Key::ESCAPE);
    ASSERT_TRUE(creator()) << "a new character always gets a pilot";
    // The brackets are dropped from the name, so they can't act as markup: "Ilse [b] Quill" is
    // kept as "Ilse b Quill".
    write_name("Ilse [b] Quill");
    press("Ashen Prospector");
    const PilotLook look = creator()->look;
    press("Begin");
    EXPECT_FALSE(app().tree().paused);
    EXPECT_EQ(game().pilot.who.name, "Ilse b Quill");
    EXPECT_EQ(game().pilot.who.look, look);
    EXPECT_EQ(game().pilot.station, "Cinder Ore Exchange");
    EXPECT_EQ(game().stores.hangar().get("miner_1"), 2);
    EXPECT_TRUE(hud().window<Handbook>().visible()) << "the handbook welcomes a new pilot";

    restart(); // now the game asks who plays
    ASSERT_TRUE(select());
    key(Key::ENTER);
    EXPECT_FALSE(select()) << "the same as before";
    open_character_select(hud());
    key(Key::ESCAPE);
    EXPECT_FALSE(select()) << "opened by mistake";
    open_character_select(hud());
    // Raises the signal twice with no step between, as two clicks in one picture would. The second
    // must not add another character.
    for (int i = 0; i < 2; ++i) find_shown<Button>(*select(), "New character")->pressed(); // within one slow frame
    run_for(0.2);
    // The new character is in the register already, while its pilot is still being made.
    EXPECT_EQ(Characters::load_reg().list.size(), 2u);
    ASSERT_TRUE(creator());
    write_name("Bram Lund");
    key(Key::ENTER);
    step();
    EXPECT_EQ(game().pilot.who.name, "Bram Lund");
    EXPECT_EQ(game().pilot.system, "Halcyon");

    open_character_select(hud());
    press("Ilse b Quill");
    press("Play");
    run_for(0.2);
    EXPECT_EQ(game().pilot.who.name, "Ilse b Quill");
    EXPECT_EQ(game().pilot.station, "Cinder Ore Exchange");
    EXPECT_FALSE(select()) << "nobody is asked twice";

    open_character_select(hud());
    press("Bram Lund");
    press("Delete");
    key(Key::ENTER); // "Cancel" has the focus
    EXPECT_EQ(Characters::load_reg().list.size(), 2u);
    press("Delete");
    press("Delete"); // the question's
    EXPECT_EQ(Characters::load_reg().list.size(), 1u);
}

// Orders trade while the game is closed, and each start loads who was played last.
TEST_F(WhoAreYouTest, WhoIsOnlyLookedAtHearsTheirNewsWhenTheyPlay) {
    const auto make = [&](std::string_view name) {
        write_name(name);
        press("Begin");
    };
    const auto play = [&](std::string_view name) {
        press(name);
        press("Play");
        run_for(0.2);
        EXPECT_EQ(game().pilot.who.name, name);
    };
    // Sells 10,000 units at a price of 1, which is a hundredth of a credit, so the complete order
    // brings 100 credits. The balance is read after the order is placed, so that anything placing
    // it costs is already paid. The clock moves on 40 days while the game is closed; the result is
    // the balance expected once she plays.
    const auto sell_and_leave = [&] {
        game().stores.hangar()["Ferrite"] = 10'000;
        game().order_market->place("Ferrite", Side::SELL, 1, 10'000);
        const long long credits = game().account.credits;
        close();
        Clock::advance(40 * 86400);
        start();
        return credits + 100;
    };
    make("Ilse Quill");
    open_character_select(hud());
    press("New character");
    run_for(0.2);
    make("Bram Lund");
    open_character_select(hud());
    play("Ilse Quill");

    long long earned = sell_and_leave();
    // Time passes on the selection before anyone is chosen. The news must wait for her and not run
    // out unseen behind that screen.
    run_for(20);
    key(Key::ENTER);
    EXPECT_TRUE(shows("Your sell order for Ferrite is complete.")) << "she has taken her time to choose";
    EXPECT_EQ(game().account.credits, earned);

    earned = sell_and_leave();
    // Leaves from the selection without playing. Her order has been loaded by then, yet neither
    // its news nor the time she last played may be used up by that.
    app().ask_to_close();
    EXPECT_TRUE(app().quits());
    restart();
    EXPECT_TRUE(shows("last played 40 days ago"));
    play("Bram Lund");
    EXPECT_FALSE(shows("Your sell order")) << "it isn't his";
    restart();
    // Bram has just played, while Ilse was only looked at, so her 40 days still stand.
    EXPECT_TRUE(shows("last played just now"));
    EXPECT_TRUE(shows("last played 40 days ago"));
    play("Ilse Quill");
    EXPECT_TRUE(shows("Your sell order for Ferrite is complete."));
    EXPECT_EQ(game().account.credits, earned);
}

TEST_F(WhoAreYouTest, NoScreenAndNoTextSizePutsItsButtonsOutOfReach) {
    const struct {
        int width, height;
        double scale; // of all texts
        bool phone = false;
    } cases[] = {{1366, 768, 1.3}, {960, 600, 1.3}, {540, 741, 1.5, true}, {360, 640, 1.5, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(strf("%d x %d", c.width, c.height));
        // Made before the restart, so that the screens are built with the phone in place, and gone
        // at the end of the round, so that the next size starts without it.
        std::optional<Phone> phone;
        if (c.phone) phone.emplace();
        restart();
        app().view().set_pixel_size(c.width, c.height);
        hud().view()->set_scale(c.scale);
        // Both corners are checked in canvas coordinates, so a button cut off at one edge fails
        // too. A failed ASSERT leaves just this lambda, and the next text is still tried.
        const auto expect_in_reach = [&](std::string_view text) {
            run_for(0.5);
            const auto* button = find_shown<Button>(hud(), text);
            ASSERT_TRUE(button) << text;
            const Rect place = button->canvas_rect(), screen = hud().canvas_rect();
            EXPECT_TRUE(screen.contains(place.position())) << text;
            EXPECT_TRUE(screen.contains({place.right(), place.bottom()})) << text;
        };
        for (const char* text : {">", "Quit", "Begin"}) expect_in_reach(text);
        creator()->close();
        open_character_select(hud());
        for (const char* text : {"New character", "Play"}) expect_in_reach(text);
    }
}

TEST_F(WhoAreYouTest, EditingChangesTheFaceAndNothingElse) {
    // The fixture has stopped before any pilot was made, so a game is begun here for the editor to
    // have someone to edit.
    begin(game());
    begins = true;
    undock();
    step();
    open_pilot_screen(hud(), true);
    ASSERT_TRUE(creator());
    EXPECT_FALSE(app().tree().paused);
    // Without the focus in a field, the next two keys would reach the shortcuts of the game if the
    // screen let them through.
    creator()->release_focus();
    key(Key::S); // warps elsewhere
    key(Key::U);
    creator()->look = {1, 2, 3, 4, 5, 0, 1};
    creator()->refresh();
    press("Save");
    EXPECT_EQ(game().pilot.who.look, (PilotLook{1, 2, 3, 4, 5, 0, 1}));
    EXPECT_FALSE(game().is_docked());

    std::vector<Person> made;
    // With a function to call, the screen hands over the new person and leaves the current pilot
    // alone. Giving up calls it as well, with an empty name.
    open_pilot_screen(hud(), false, [&](const Person& pilot) { made.push_back(pilot); });
    creator()->name_edit->set_text("Wen Sato");
    creator()->refresh();
    press("Begin");
    open_pilot_screen(hud(), false, [&](const Person& pilot) { made.push_back(pilot); });
    key(Key::ESCAPE); // ends the typing
    key(Key::ESCAPE);
    ASSERT_EQ(made.size(), 2u);
    EXPECT_EQ(made[0].name, "Wen Sato");
    EXPECT_EQ(made[1].name, "") << "none was made";
    EXPECT_NE(game().pilot.who.name, "Wen Sato");
}

TEST(CharacterSelect, TellsHowLongAgoInWords) {
    // The unit changes at two of the larger one, and the rest is cut off: 7199 s are 119 whole
    // minutes, while 7200 s are 2 h.
    const struct {
        long long seconds;
        const char* text;
    } cases[] = {
        {119, "just now"}, {120, "2 min ago"}, {7199, "119 min ago"}, {7200, "2 h ago"}, {172800, "2 days ago"}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(CharacterSelect::ago(seconds), text);
}

TEST_F(ScreenTest, AScriptStartsWithoutAPilotToMake) {
    // The fixture's game is already running, and the argument is read at a start.
    close();
    start({"--autotest"});
    EXPECT_TRUE(was_told("Welcome to the Kestrune, Capsuleer."));
}

} // namespace kt
