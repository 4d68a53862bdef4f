/*
 * Tries the developer tools with keyboard, mouse and pad: the console window, the cheats in
 * context menus, the item picker, and the functions for completion and title lookup beneath them.
 * The fixture turns developer mode on, keeps the last line that the console printed, and reads the
 * Hud's shared menu with its submenus as one flat list of words and numbers. A test opens a menu,
 * picks an entry by its words with choose(), and then looks at the game for the result.
 */
#include "screen/context_menu.h"
#include "screen/dev/dev_menu.h"
#include "screen/object_menus.h"

#include "engine/ui/button.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/missions/missions.h"
#include "game/ships.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/command_line.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_entries.h"
#include "screen/dev/item_picker.h"
#include "screen/hud.h"
#include "screen/windows/inventory_window.h"
#include "sim/asteroid.h"
#include "tests/screen/screen_test.h"

namespace kt {

// Adds to the last word as far as the matches agree, whatever their case: "mi" fits miner_2,
// miner_1 and Miner_1_x and grows to "miner_". Choices come back only when nothing can be added,
// as the three for "miner_". A word with a single match gets a space after it, and the same word
// listed twice counts as one match.
TEST(CommandLine, CompletesAsFarAsItIsClear) {
    const std::vector<std::string_view> words{"miner_2", "money", "miner_1", "Miner_1_x", "money"};
    const struct {
        const char *line, *whole;
        size_t choices;
    } cases[] = {{"MON", "money ", 0},
                 {"give mi", "give miner_", 0},
                 {"give miner_", "give miner_", 3},
                 {"give  x", "give  x", 0},
                 {"", "m", 0},
                 {"give money", "give money ", 0}};
    for (const auto& c : cases) {
        const Completion done = completed(c.line, words);
        // Lowered first, because the words spell miner in two ways and the answer may take either.
        EXPECT_EQ(to_lower(done.line), c.whole) << c.line;
        EXPECT_EQ(done.choices.size(), c.choices) << c.line;
    }
}

// A title is found in any case, with a count such as "x12" behind it, or when it is the id itself.
// One that names nothing here gives an empty id.
TEST(Catalogue, TitlesNameThings) {
    const struct {
        const char *title, *id;
    } cases[] = {{"Mining Beam I", "miner_1"},
                 {"mining beam i  x12", "miner_1"},
                 {"Wren", "wren"},
                 {"MINER_1", "miner_1"},
                 {"Halcyon", ""},
                 {"", ""}};
    for (const auto& c : cases) EXPECT_EQ(id_for_title(c.title), c.id) << c.title;
    const auto rows = hull_rows(true);
    EXPECT_FALSE(matching(rows, " BOSS").empty());
    EXPECT_TRUE(matching(rows, "wren").empty());
}

class DevMenuTest : public ScreenTest {
protected:
    DevConsole& console() { return *hud().console; }
    TextField& command_line() { return *find<TextField>(*console().window); }
    std::string last_line() const { return _said; }
    void SetUp() override {
        console().set_dev_mode(true);
        console().printed.connect(&console(), [this](std::string_view text) { _said = text; });
    }

    // Looks at the node itself and then at its children, depth first, so the first fit in tree
    // order wins. Gives null when nothing fits.
    template <class T> static T* find(
        Node& below, const std::function<bool(T&)>& fits = [](T&) { return true; }) {
        if (T* found = below.as<T>(); found && fits(*found)) return found;
        for (const auto& child : below.children())
            if (T* found = find<T>(*child, fits)) return found;
        return nullptr;
    }

    // Every entry of a menu and its submenus that can be chosen: its words and its number.
    static void entries_of(const PopupMenu& menu, std::vector<std::pair<std::string, int>>& found) {
        // An entry with a submenu counts by what lies below it, not by its own words. Separators
        // and grey entries are left out, so offers() and choose() don't see them.
        for (int i = 0; i < menu.item_count(); ++i)
            if (const PopupMenu* below = menu.submenu(i))
                entries_of(*below, found);
            else if (!menu.is_separator(i) && menu.is_item_enabled(i))
                found.emplace_back(menu.item_text(i), menu.item_id(i));
    }
    std::vector<std::pair<std::string, int>> entries() {
        std::vector<std::pair<std::string, int>> found;
        entries_of(*Hud::instance->menu, found);
        return found;
    }
    bool offers(std::string_view text) {
        return std::ranges::any_of(entries(), [&](const auto& entry) { return entry.first == text; });
    }
    // Runs the first entry with exactly these words and gives false if there is none. The loop
    // walks a copy of the list, so the action may change the menu meanwhile.
    bool choose(std::string_view text) {
        for (const auto& [words, id] : entries())
            if (words == text) {
                hud().menu->run(id);
                step();
                return true;
            }
        return false;
    }

private:
    std::string _said;
};

TEST_F(DevMenuTest, TheConsoleIsTypedAndClicked) {
    hud().window<InventoryWindow>().toggle(); // with its search field
    step();
    // This is the first text field in the Hud's tree. It has the focus when the console opens, and
    // must stay empty while the command is typed.
    TextField& search = *find<TextField>(*Hud::instance);
    search.grab_focus();
    key(Key::GRAVE);
    type("mon");
    // Tab turns "mon" into "money " with its space, so the line becomes "money 1k" and 5,000
    // credits grow to 6,000.
    key(Key::TAB);
    type("1k");
    key(Key::ENTER);
    EXPECT_EQ(search.text(), "");
    EXPECT_EQ(game().account.credits, 6000);
    key(Key::UP);
    EXPECT_EQ(command_line().text(), "money 1k");
    // Leads past the newest line to an empty one, where the next command is typed.
    key(Key::DOWN);
    type("  save  ");
    key(Key::ENTER);
    key(Key::UP);
    // The first Up brings back "save" and the second "money 1k", so each command takes one place
    // in the history.
    key(Key::UP);
    EXPECT_EQ(command_line().text(), "money 1k");

    const auto* button = find<Button>(*console().window, [](Button& each) { return each.text() == "+1M"; });
    ASSERT_TRUE(button);
    click(*button);
    EXPECT_EQ(game().account.credits, 1'006'000);
    // The letter lands behind the recalled command, so the click on the button has not taken the
    // typing away from the command line.
    type("x");
    EXPECT_EQ(command_line().text(), "money 1kx");
    EXPECT_EQ(console().god, false);

    key(Key::ESCAPE);
    EXPECT_FALSE(console().is_open());
    EXPECT_TRUE(hud().window<InventoryWindow>().visible()) << "only the console closed";
    key(Key::F12);
    EXPECT_TRUE(console().is_open());
    pad(PadButton::B);
    EXPECT_FALSE(console().is_open());
}

TEST_F(DevMenuTest, TheConsolesKeyTypesItsLetterWhereOneIsTyped) {
    hud().window<InventoryWindow>().toggle(); // with its search field
    step();
    // The same physical key prints something else on each keyboard. opens_in_field tells whether
    // it opens the console while a text field has the focus, and closes whether it shuts the
    // console again from the command line. Where it prints a letter or digit that people type, the
    // field must get it.
    const struct {
        const char* printed;
        Key key;
        bool opens_in_field, closes;
    } keyboards[] = {
        {"`", Key::GRAVE, true, true},
        {"^", Key::GRAVE, true, true}, // dead in Germany
        {"ё", Key::GRAVE, false, true}, // in Russia
        {"0", Key::N0, false, false}, // in Hungary
    };
    for (const auto& c : keyboards) {
        const auto press_it = [&](bool held = false) {
            InputEvent press{.kind = InputKind::KEY, .pressed = true, .repeat = held, .physical = Key::GRAVE};
            press.key = c.key, press.text = c.printed;
            app().send(press);
            step();
            return console().is_open();
        };
        find<TextField>(*Hud::instance)->grab_focus();
        EXPECT_EQ(press_it(), c.opens_in_field) << c.printed;
        if (console().is_open()) console().toggle();
        // With no field to type in, the key opens the console on every one of these keyboards.
        app().view().set_focus(nullptr);
        EXPECT_TRUE(press_it()) << c.printed;
        // A key that is held repeats its press, which must not shut the console again.
        EXPECT_TRUE(press_it(true)) << c.printed;
        type("0"); // what that prints
        // The text that follows the opening press must be dropped, or the command line would begin
        // with it.
        EXPECT_EQ(command_line().text(), "") << c.printed;
        EXPECT_EQ(press_it(), !c.closes) << c.printed;
        if (console().is_open()) console().toggle();
    }
}

// Runs the actions of a menu after the object that it was opened for has vanished. They must
// neither crash nor hang on it, whichever kind of object it was.
TEST_F(DevMenuTest, MenusOfThingsThatAreGoneDoNothing) {
    undock();
    // Pirates are spawned in every round below, and the ship has to outlive them.
    console().run("god on");
    console().run("reveal");
    for (const std::string_view kind : {"station", "gate", "asteroid", "ship", "site", "planet"}) {
        console().run("spawn hive frigate 2");
        step();
        SpaceObject& object = nearest(kind);
        open_object_menu(hud(), &object);
        const auto list = entries();
        EXPECT_GT(list.size(), 100) << kind;
        EXPECT_TRUE(offers("Teleport my ship next to it")) << kind;
        object.vanish();
        step();
        // A copy, since an action may open another menu and so change the list during the loop.
        const auto actions = hud().menu->actions;
        for (const auto& run : actions) run();
        step();
        // One of the actions may have docked the ship, and the next round needs it in space.
        if (game().is_docked()) undock();
        run_for(3);
        // From here on, whatever the actions opened or spawned is put away before the next kind.
        hud().close_windows();
        console().dev_menu->picker->hide();
        while (Control* popup = game().view()->top_popup()) popup->hide();
        if (console().is_open()) console().toggle();
        console().run("killall");
        run_for(0.1);
    }
}

TEST_F(DevMenuTest, ThingsInSpaceObey) {
    undock();
    auto& rock = *nearest("asteroid").as<Asteroid>();
    const long long before = rock.max_amount;
    // Twenty times tenfold would be a factor of 10^20, more than a long long can hold. The amount
    // has to stop at the limit of 10^15 instead of overflowing.
    for (int i = 0; i < 20; ++i) {
        open_object_menu(hud(), &rock);
        ASSERT_TRUE(choose("Make it a huge rock (x10 ore)"));
    }
    EXPECT_GT(rock.amount, before);
    EXPECT_LE(rock.amount, 1'000'000'000'000'000);

    console().run("spawn enforcer");
    step();
    auto& pirate = *nearest("ship").as_ship();
    open_object_menu(hud(), &pirate);
    ASSERT_TRUE(choose("Strip shields and armor"));
    EXPECT_EQ(pirate.armor, 0);
    open_object_menu(hud(), &pirate);
    // The ship is gone after the next choice, so the plain reference must not be used then. The
    // Ref can still be asked.
    const Ref<Ship> target = pirate;
    ASSERT_TRUE(choose("Destroy " + pirate.display_name));
    EXPECT_FALSE(ok(target));

    open_space_menu(hud(), {200, 300});
    ASSERT_TRUE(offers("Search hulls..."));
    ASSERT_TRUE(choose("Move my ship here"));
    EXPECT_EQ(last_line(), "[color=#8fe39a]Moved your ship[/color]");

    open_object_menu(hud(), &nearest("station"));
    ASSERT_TRUE(choose("Dock instantly"));
    EXPECT_TRUE(game().is_docked());
}

TEST_F(DevMenuTest, TitlesTellWhatAMenuIsAbout) {
    const auto open = [&](std::string_view title) {
        // Gives the menu nothing but a title, so the cheats have to find out from the words alone
        // whether they are about a system, an item or a hull.
        hud().menu->begin(title);
        hud().menu->popup(Vec2(10));
    };
    open("Solace (0.9)");
    EXPECT_TRUE(offers("Dev: Teleport to Solace"));
    open("Mining Beam I  x3");
    ASSERT_TRUE(choose("Spawn 10  Mining Beam I"));
    EXPECT_EQ(game().stores.hangar().get("miner_1"), 11) << "with the one that it began with";
    open("Wren");
    EXPECT_TRUE(offers("Add and board"));
    console().set_dev_mode(false);
    open("Wren");
    // With developer mode off, the same title that offered cheats above leaves the menu empty.
    EXPECT_TRUE(hud().menu->actions.empty());
}

TEST_F(DevMenuTest, PilotsMissionsAndOrdersObey) {
    strangers = true;
    SpaceGame& g = game();
    const auto open = [&](auto add) {
        Hud::instance->menu->begin("Something");
        // The menu keeps this builder after the lambda has returned, so add is captured by value.
        // It is set after begin() and before popup(), so that the entries are there when choose()
        // reads them.
        Hud::instance->menu->subject.build = [&g, add](PopupMenu& menu, DevMenu& dev) { add(menu, dev, g); };
        Hud::instance->menu->popup(Vec2(10));
    };
    g.capsuleers->generate();
    CapsuleerPilot& pilot = *g.capsuleers->pilots[0];
    const long long poor = pilot.wallet;
    // The cheats know the first pilot in the list by the number 1, not 0.
    open([](auto& menu, auto& dev, auto& game) { add_pilot_cheats(menu, dev, game, 1); });
    ASSERT_TRUE(choose("Give pilot 10M CR"));
    EXPECT_EQ(pilot.wallet, poor + 10'000'000);

    const long long before = g.account.credits;
    const Mission offer = g.missions->offers_here().front();
    open([offer](auto& menu, auto& dev, auto& game) { add_offer_cheats(menu, dev, game, offer); });
    ASSERT_TRUE(choose("Accept and complete now"));
    EXPECT_GT(g.account.credits, before);

    // The sell order needs goods behind it, so they go into the hangar first.
    g.stores.hangar()["Ferrite"] = 100;
    const long long order = g.order_market->place("Ferrite", Side::SELL, 100'000, 100);
    open([order](auto& menu, auto& dev, auto& game) { add_order_cheats(menu, dev, game, order); });
    ASSERT_TRUE(choose("Fill my order now"));
    EXPECT_FALSE(g.order_market->find(order));
    open([](auto& menu, auto& dev, auto& game) { add_goods_cheats(menu, dev, game, "Ferrite"); });
    ASSERT_TRUE(choose("Remove all NPC orders for this item"));
    EXPECT_FALSE(g.order_market->here()->best(OrderBook::GOODS["Ferrite"], Side::BUY));
}

TEST_F(DevMenuTest, ThePickerGivesWhatIsSearched) {
    ItemPicker& picker = *console().dev_menu->picker;
    console().toggle();
    picker.open_items();
    type("cruiser");
    picker.hide();
    // The search must start afresh here. With "cruiser" left in it, "talon" would make
    // "cruisertalon" and find nothing.
    picker.open_items("ship");
    type("talon");
    key(Key::ENTER);
    key(Key::ENTER);
    EXPECT_EQ(game().ships.count(), 3);
    // Escape takes the picker away and leaves the console below it open.
    key(Key::ESCAPE);
    EXPECT_FALSE(picker.visible());
    EXPECT_TRUE(console().is_open());

    bool asked = false;
    console().dev_menu->ask("How many?", 7, [&](long long count) { asked = count == 12; });
    // The typed number must replace the proposed 7, as 712 would fail the check.
    type("12");
    key(Key::ENTER);
    EXPECT_TRUE(asked);
}

} // namespace kt
