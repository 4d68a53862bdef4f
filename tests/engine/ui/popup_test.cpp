/*
 * Drives popup menus, option lists and dialogs through simulated mouse, finger, key and pad input,
 * and checks what they report, show and focus. The fixture puts one menu under the root and
 * gathers the ids it reports in a shared list, to which tests add the choices of submenus and
 * option lists. A test fills and opens a menu first and points at its items afterwards, since
 * their places are asked for at that moment. Canvas checks count on a size of 1280 by 800.
 */
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/dialog.h"
#include "engine/ui/file_picker.h"
#include "engine/ui/option_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "tests/engine/ui/player.h"

namespace kt {

class Popups : public Player {
protected:
    PopupMenu& menu = root.add<PopupMenu>();
    std::vector<int> chosen;

    Popups() {
        // Hears the top menu alone. A submenu has a signal of its own, so a test that chooses
        // inside one must connect that as well.
        menu.chosen.connect(&root, [this](int id) { chosen.push_back(id); });
    }
    // An item's rectangle is relative to its menu, while the pointer moves in canvas units. Ask
    // again after the menu has scrolled or moved, because an older point may then lie on another
    // item.
    Vec2 item(const PopupMenu& menu, int index) const { return menu.to_canvas(menu.item_rect(index).center()); }
};

TEST_F(Popups, AMenuThatOpensOnAPressChoosesOnTheNextClick) {
    auto& tile = root.add<Panel>();
    tile.set_offsets(100, 100, 300, 300);
    menu.add_separator("MIRA OSEKO");
    menu.add_item("Warp to 0 m", 7);
    auto& more = menu.add_submenu("Warp to", 3);
    // The separator counts as an item: it has index 0, "Warp to 0 m" has 1 and the submenu 2,
    // which carries the id 3 given to it.
    EXPECT_EQ(menu.item_id(2), 3);
    more.add_item("10 km", 8);
    auto& deep = more.add_submenu("Further");
    deep.add_item("100 km", 9);
    // All three menus write to the same list, so a choice that was also reported by a parent level
    // would show up as an extra entry at the end.
    for (PopupMenu* each : {&more, &deep})
        each->chosen.connect(&root, [this](int id) {
            EXPECT_FALSE(menu.visible()) << "all levels close first";
            chosen.push_back(id);
        });
    tile.pointer_input.connect(&tile, [&](InputEvent& event) {
        if (event.is_press(MouseButton::RIGHT)) menu.open(event.canvas), event.use();
    });
    root.add<Panel>().set_offsets(0, 0, 1280, 800); // raised above everything else
    // Without this the panel that fills the canvas would take the right press, and nothing would
    // open the menu.
    tile.raise();

    move({200, 200});
    press(MouseButton::RIGHT);
    move(item(menu, 1));
    // The pointer is already over item 1. If this release counted as a click, id 7 would be in the
    // list.
    release(MouseButton::RIGHT);
    EXPECT_TRUE(menu.visible());
    EXPECT_THAT(chosen, testing::IsEmpty()) << "that release belongs to the press before";
    EXPECT_TRUE(view.is_popup_open());

    move(item(menu, 2));
    ASSERT_TRUE(more.visible()) << "opened by pointing at it";
    move(item(more, 1));
    ASSERT_TRUE(deep.visible());
    // Nothing is clicked on the way here, since pointing opened both submenus. The single 9 shows
    // that the choice is told once, by the level that holds the item.
    click(item(deep, 0));
    EXPECT_THAT(chosen, testing::ElementsAre(9));
    EXPECT_FALSE(view.is_popup_open());
}

TEST_F(Popups, APressOutsideClosesAMenu) {
    int left = 0, right = 0;
    auto& panel = root.add<Panel>();
    panel.set_offsets(0, 0, 400, 400);
    panel.pointer_input.connect(&panel, [&](InputEvent& event) {
        // The bool adds 1 for a press of that button and 0 for other events, such as its release.
        left += event.is_press(MouseButton::LEFT);
        right += event.is_press(MouseButton::RIGHT);
    });
    menu.add_item("Orbit", 1);
    // Only 10 units from the right and lower edges, so the menu has to shift to stay inside 1280
    // by 800.
    menu.open({1270, 790});
    EXPECT_LE(menu.canvas_rect().right(), 1280) << "moved inside the canvas";
    EXPECT_LE(menu.canvas_rect().bottom(), 800);
    click(panel);
    EXPECT_FALSE(menu.visible());
    EXPECT_EQ(left, 0) << "a left press only closes it";
    menu.open({600, 600});
    // The menu stands at 600, 600, beyond the panel that ends at 400, so this press is outside the
    // menu and on the panel.
    click(panel, MouseButton::RIGHT);
    EXPECT_FALSE(menu.visible());
    EXPECT_EQ(right, 1) << "a right press goes on, and may open the next menu";
}

TEST_F(Popups, AMenuIsEditedWhileShownAndClearedFromInsideItsChoice) {
    menu.add_item("Buy 10", 0);
    menu.add_item("Disabled", 1, nullptr, false);
    menu.add_item("Gone", 2);
    menu.open({100, 100});
    const double width = menu.size().x;
    menu.set_item_text(0, "Set a waypoint to the station that sells it");
    menu.remove_item(2);
    // Fits the menu to its present items. It ends up wider than before, although an item is gone,
    // because the new text is longer than the old ones.
    menu.shrink();
    EXPECT_GT(menu.size().x, width);
    // Empties the menu while it is still reporting the choice, so the menu must not rely on the
    // chosen item once its listeners have run. The one item left at the end is the new one.
    menu.chosen.connect(&root, [&](int) {
        menu.clear_items();
        menu.add_item("again", 3);
    });
    click(item(menu, 1));
    EXPECT_TRUE(menu.visible()) << "a disabled item can't be chosen";
    click(item(menu, 0));
    // Zero is an ordinary id here and is reported like the others; it doesn't mean that nothing
    // was chosen.
    EXPECT_THAT(chosen, testing::ElementsAre(0));
    EXPECT_EQ(menu.item_count(), 1);
}

TEST_F(Popups, AMenuWorksByKeysAlone) {
    menu.add_separator("title");
    menu.add_item("first", 1);
    menu.add_item("off", 2, nullptr, false);
    auto& more = menu.add_submenu("more");
    more.add_item("inside", 5);
    more.chosen.connect(&root, [this](int id) { chosen.push_back(id); });
    menu.open({100, 100});
    // The focus skips what can't be chosen: it starts at 1, past the title at 0, and DOWN goes
    // from 1 to 3, past the disabled item at 2.
    menu.focus_item();
    EXPECT_EQ(menu.focused_item(), 1);
    key(Key::DOWN);
    EXPECT_EQ(menu.focused_item(), 3);
    key(Key::RIGHT);
    EXPECT_TRUE(more.visible());
    // LEFT closes just the submenu. The parent stays open with its focus on the same item, which
    // is why the next RIGHT opens the submenu again.
    key(Key::LEFT);
    EXPECT_FALSE(more.visible());
    key(Key::RIGHT);
    // Works without another arrow key, because opening the submenu with RIGHT has already focused
    // its first item.
    key(Key::ENTER);
    EXPECT_THAT(chosen, testing::ElementsAre(5));
    menu.open({100, 100});
    key(Key::ESCAPE);
    EXPECT_FALSE(menu.visible());
}

TEST_F(Popups, AMenuHandsTheFocusBack) {
    auto& dialog = root.add<Dialog>("Sell");
    auto& list = dialog.body().add<OptionList>(std::vector<std::string>{"one", "all"});
    dialog.open();
    list.grab_focus();
    wait();
    // Opens the list's menu, which takes the focus from the list. Both ways out of it, choosing
    // with A and leaving with B, must return the focus to the list.
    pad(PadButton::A);
    ASSERT_TRUE(list.menu().has_focus());
    pad(PadButton::DOWN);
    pad(PadButton::A);
    EXPECT_EQ(list.selected(), 1);
    EXPECT_TRUE(list.has_focus());
    pad(PadButton::A);
    pad(PadButton::B);
    EXPECT_TRUE(list.has_focus()) << "also when nothing was chosen";

    // Takes the focus away altogether, so that the next DOWN has no control to start from and must
    // find one inside the dialog.
    list.release_focus();
    pad(PadButton::DOWN);
    ASSERT_NE(view.focused(), nullptr) << "a dialog never leaves a pad without focus";
    EXPECT_TRUE(view.focused()->is_inside(dialog));
}

TEST_F(Popups, AMenuLongerThanTheCanvasScrollsToEachOfItsItems) {
    menu.add_separator("HULLS");
    for (int i = 1; i <= 600; ++i) {
        if (i % 100 == 0) menu.add_separator();
        menu.add_item("hull " + std::to_string(i), i);
    }
    // Removes "hull 1", as index 0 is the title. That makes "hull 2" the first item that can take
    // the focus.
    menu.remove_item(1);
    menu.open({100, 100});
    EXPECT_EQ(menu.size().y, 800);
    menu.focus_item();
    wait();
    EXPECT_TRUE(view.shows_text("hull 2"));
    // UP from the first item goes round to the last one, and the menu must scroll to show it.
    key(Key::UP);
    EXPECT_EQ(menu.item_id(menu.focused_item()), 600);
    EXPECT_TRUE(view.shows_text("hull 600"));
    EXPECT_FALSE(view.shows_text("hull 300")) << "what is scrolled away isn't drawn";
    EXPECT_LE(menu.item_rect(menu.focused_item()).bottom(), 800);
    move({150, 400});
    turn_wheel(MouseButton::WHEEL_UP, 3);
    const double top = menu.item_rect(0).y;
    finger = true;
    // The list follows the finger one to one, so 300 units of drag move item 0 by 300. Neither
    // drag may choose an item, as the list at the end holds a single id.
    drag({150, 400}, {150, 700});
    EXPECT_EQ(menu.item_rect(0).y, top + 300);
    drag({150, 700}, {150, 400});
    finger = false;
    // With one title, six separators and 599 hulls there are 606 items, so last is 605, "hull
    // 600". Below it comes the separator at 604, then "hull 599" at 603. Index 585 is thus "hull
    // 581", the id expected at the end.
    const int last = menu.item_count() - 1;
    for (const int index : {last - 8, last - 20}) {
        move(item(menu, index));
        EXPECT_EQ(menu.focused_item(), index);
    }
    click(item(menu, last - 20));
    EXPECT_THAT(chosen, testing::ElementsAre(581));
}

TEST_F(Popups, AnOptionListTellsOnlyOfThePlayersChoice) {
    auto& list = root.add<OptionList>(std::vector<std::string>{"Sort: type", "Sort: name", "Sort: price"});
    list.chosen.connect(&root, [this](int index) { chosen.push_back(index); });
    // Selecting from code changes the text but stays silent, so a listener can set the list itself
    // without hearing its own change.
    list.select(2);
    EXPECT_EQ(list.text(), "Sort: price");
    EXPECT_THAT(chosen, testing::IsEmpty());
    click(list);
    ASSERT_TRUE(list.menu().visible());
    click(item(list.menu(), 1));
    EXPECT_THAT(chosen, testing::ElementsAre(1));
    EXPECT_EQ(list.selected(), 1);
}

TEST_F(Popups, BesideAnOpenMenuOnlyItsOwnEntriesExplainThemselves) {
    auto& list = root.add<OptionList>();
    list.set_tooltip("What comes first");
    list.add_entry("Sort: type", "Ore, modules, ships");
    list.add_entry("Sort: name");
    wait();
    const Vec2 button = list.canvas_rect().center();
    // Waits before it asks, since a tooltip shows only after the pointer has rested.
    const auto explained = [&] {
        wait(0.6);
        return view.tooltip();
    };
    move(button);
    EXPECT_EQ(explained(), "What comes first");
    click(button);
    EXPECT_EQ(explained(), "") << "it would cover the first entry";
    // One list height below the middle of the button lies the first entry, because the menu opens
    // right under the button.
    move(button + Vec2(0, list.size().y));
    EXPECT_EQ(explained(), "Ore, modules, ships");
    press(), release();
    move(button);
    EXPECT_EQ(explained(), "What comes first");
}

TEST_F(Popups, ADialogOverAPausedGameGetsAllInput) {
    int game_clicks = 0, screen_clicks = 0, confirmed = 0, hidden = 0;
    auto& below = root.add<Button>("game");
    below.pressed.connect(&root, [&] { ++game_clicks; });
    auto& screen = view.add<Control>();
    screen.set_always_running();
    screen.set_layer(10);
    // The screen fills the canvas on a higher layer. As it lets the mouse through, the game button
    // misses its click because of the pause, not because something covers it.
    screen.mouse = MouseFilter::IGNORE;
    screen.fill_parent();
    auto& beside = screen.add<Button>("New pilot");
    beside.set_position({300, 0});
    beside.pressed.connect(&root, [&] { ++screen_clicks; });
    tree.paused = true;
    click(below);
    click(beside);
    EXPECT_EQ(game_clicks, 0);
    EXPECT_EQ(screen_clicks, 1);

    auto& dialog = screen.add<Dialog>("Rename", "A new name for your ship:");
    auto& field = dialog.body().add<TextField>("Wren");
    // The old name is selected when the field gets the focus, so typing "Nova" replaces "Wren"
    // instead of adding to it.
    field.selects_on_focus = true;
    // Lets ENTER in the field confirm the dialog, with no need to go to its button first.
    dialog.confirm_with(field);
    std::string name;
    dialog.confirmed.connect(&root, [&] { ++confirmed, name = field.text(); });
    dialog.hidden.connect(&root, [&] { ++hidden; });
    dialog.open();
    field.grab_focus();
    wait();
    const Rect place = dialog.canvas_rect();
    EXPECT_NEAR(place.center().x, 640, 1);
    EXPECT_NEAR(place.center().y, 400, 1);
    click(beside);
    EXPECT_EQ(screen_clicks, 1) << "nothing else gets input";
    beside.grab_focus();
    EXPECT_FALSE(beside.has_focus());
    field.grab_focus();
    type("Nova");
    key(Key::ENTER);
    EXPECT_EQ(name, "Nova");
    EXPECT_EQ(confirmed, 1);
    EXPECT_EQ(hidden, 1);
    // Only the button beside is left. The references to the dialog and its field dangle from here
    // on, which is why the name was copied while the dialog confirmed.
    EXPECT_EQ(screen.controls().size(), 1u) << "it has freed itself";

    // A single word of 3000 letters has no blank to break at, yet the dialog must stay within nine
    // tenths of the canvas height, 720 units.
    auto& second = screen.add<Dialog>("Delete?", std::string(3000, 'w'));
    second.confirmed.connect(&root, [&] { ++confirmed; });
    second.open();
    wait();
    EXPECT_LE(second.size().y, 0.9 * 800);
    EXPECT_TRUE(second.ok_button().has_focus());
    key(Key::ESCAPE);
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(view.is_popup_open());
    click(beside);
    EXPECT_EQ(screen_clicks, 2);

    auto& grave = screen.add<Dialog>("Delete character", "This can't be undone.");
    // ENTER now falls on the cancel button, so the count stays at the 1 from the first dialog.
    grave.starts_at_cancel = true;
    grave.confirmed.connect(&root, [&] { ++confirmed; });
    grave.open();
    wait();
    key(Key::ENTER);
    EXPECT_EQ(confirmed, 1) << "the same key once more ends no life";
    EXPECT_FALSE(view.is_popup_open());

    auto& poor = screen.add<Dialog>("Buy", "You can't pay for that.");
    // The button that would get the focus at first is disabled, so the dialog must give it to
    // something else inside.
    poor.ok_button().set_disabled(true);
    poor.open();
    EXPECT_TRUE(view.focused() && view.focused()->is_inside(poor));
}

} // namespace kt
