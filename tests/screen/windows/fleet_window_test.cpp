/*
 * Plays the fleet window and the making of a new pilot through their buttons and shortcut keys,
 * then checks who is in the fleet and who flies. Buttons are found by their exact text and by how
 * many others of that text come before, because the rows of the pilots repeat the same words. A
 * press may change captions and rows, so a button is looked up anew for each press.
 */
#include "screen/windows/fleet_window.h"

#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "game/pilot.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/pilot_screen.h"
#include "tests/game/fleet/fleet_test.h"
#include "tests/screen/screen_test.h"

namespace kt {

class FleetWindowTest : public OnScreen<FleetTest> {
protected:
    FleetWindow& window() { return hud().window<FleetWindow>(); }
    // The button with that text, or the one after so many others of it.
    static Button* labelled(const Control& below, std::string_view text, int skipped = 0) {
        // Goes depth first in the order of the child lists, so the number skipped follows the
        // rows. Null means there are too few.
        std::vector<Button*> found;
        const auto look = [&](auto& again, const Control& in) -> void {
            for (Control* child : in.controls()) {
                if (auto* button = child->as<Button>(); button && button->text() == text) found.push_back(button);
                again(again, *child);
            }
        };
        look(look, below);
        return skipped < static_cast<int>(found.size()) ? found[skipped] : nullptr;
    }
};

TEST_F(FleetWindowTest, RetiringTakesTwoPressesAndASwitchTakesTheFirstOneBack) {
    const int first = join("First").id, second = join("Second").id;
    key(Key::F9);
    ASSERT_TRUE(window().shown());
    const auto press = [&](std::string_view text, int number) {
        Button* found = labelled(window(), text, number);
        ASSERT_TRUE(found) << text;
        click(*found);
    };
    press("Retire", 0);
    EXPECT_EQ(window().retiring(), first);
    // First's button says "Confirm" by now, so the first "Retire" left is Second's.
    press("Retire", 0);
    EXPECT_EQ(window().retiring(), second) << "the other one's button";
    press("Switch", 0);
    EXPECT_EQ(game().pilot.id, first);
    EXPECT_FALSE(labelled(window(), "Confirm"));
    // First flies now and the pilot who flew before has a "Retire" button instead, so number 1 is
    // Second's.
    press("Retire", 1);
    press("Confirm", 0);
    EXPECT_FALSE(fleet().find(second));
    press("Assist", 1);
    EXPECT_EQ(game().pilot.mode, FleetMode::ASSIST);
    key(Key::F9);
    EXPECT_FALSE(window().shown());
}

// A new player's way: from the first button into the seat of another pilot.
TEST_F(FleetWindowTest, ANewPilotIsMadeAndFlownWithTheMouse) {
    key(Key::F9);
    EXPECT_TRUE(shows("F9 this window"));
    EXPECT_FALSE(shows("Ctrl+1")) << "there is nobody to switch to";
    click(*labelled(window(), " + Add pilot "));
    click(*labelled(hud().window<AddPilotWindow>(), " Choose ", 1));
    auto* screen = hud().find("PilotCreator");
    ASSERT_TRUE(screen);
    // The proposed name is built from that of the flown pilot, and "Begin" accepts it unchanged.
    EXPECT_EQ(screen->as<PilotScreen>()->name_edit->text(), game().pilot.who.name + " II");
    click(*labelled(*screen->as<Control>(), "  Begin  "));
    ASSERT_EQ(fleet().count(), 2);
    EXPECT_TRUE(shows("Ctrl+1 to Ctrl+2 switch"));
    key(Key::N2, false, true);
    EXPECT_EQ(game().pilot.who.name, "Capsuleer II");
}

} // namespace kt
