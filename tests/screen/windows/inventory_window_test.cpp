/*
 * Works the inventory window by mouse, keys and pad, and compares the stores, credits and
 * selection with what should have come of it. The fixture finds tiles and panes by what they can
 * do, starting a drag or taking a drop, so positions follow the current layout and lists have to
 * be fetched again after a change. The early tests check single features such as sorting,
 * selection, prices, drops and menus. StoresTest then plays long random sessions and keeps its own
 * books, so that goods or credits that vanish or double show up at the step that caused it.
 */
#include "screen/context_menu.h"
#include "screen/windows/inventory_window.h"

#include "engine/base/random.h"
#include "engine/ui/option_list.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/fleet/drones.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "screen/hud.h"
#include "screen/windows/item_order.h"
#include "sim/wreck.h"
#include "tests/screen/screen_test.h"

namespace kt {

static std::vector<std::string> ids_of(const Stacks& stacks) {
    std::vector<std::string> ids;
    for (const auto& stack : stacks) ids.push_back(stack.id);
    return ids;
}

class InventoryWindowTest : public ScreenTest {
protected:
    InventoryWindow& window() { return hud().window<InventoryWindow>(); }
    // Toggles only a hidden window, so a second call doesn't close it; the half second lets it
    // fill before tiles are looked up.
    void open() {
        if (!window().visible()) hud().window<InventoryWindow>().toggle();
        run_for(0.5);
    }

    // What of the window passes the test, from its top left to its bottom right pane.
    template <class Test> std::vector<Control*> all(Test test) { return _all(window(), test); }
    // A tile is told by being something that starts drags, whatever pane it is in.
    std::vector<Control*> tiles() {
        return all([](const Control& c) { return c.starts_drags(); });
    }
    // Hidden panes are left out, so index 2 is the hangar only while docked; in space there are
    // two.
    std::vector<Control*> panes() { // hold, drone bay, hangar
        return all([](const Control& c) { return bool(c.can_drop); });
    }
    // Too high an index gives the screen's corner, so a missing tile makes a check fail rather
    // than the test crash.
    Vec2 tile(size_t index) {
        const auto found = tiles();
        return index < found.size() ? found[index]->canvas_rect().center() : Vec2(0);
    }

private:
    // Lists a control before those inside it. A hidden control is skipped with its whole contents,
    // even if these count as visible themselves.
    template <class Test> static std::vector<Control*> _all(const Control& above, Test test) {
        std::vector<Control*> found;
        for (Control* control : above.controls()) {
            if (!control->visible()) continue;
            if (test(*control)) found.push_back(control);
            for (Control* below : _all(*control, test)) found.push_back(below);
        }
        return found;
    }
};

TEST_F(InventoryWindowTest, ItemsAreSortedAndFiltered) {
    using Ids = std::vector<std::string>;
    const ItemCounts items{{"salvaged_alloy", 3}, {"miner_2", 1},   {"slug_iron", 900},   {"outpost_kit", 1},
                           {"armor_plate_1", 2},  {"Ferrite", 900}, {"drone_light_1", 5}, {"miner_1", 1}};
    // Equal amounts fall back on the order by type: Ferrite comes before the slugs at 900 each,
    // and the single miners before the kit. Value puts the dearer one first. The filter ignores
    // case and finds shown names as well as ids, as "MINING beam" and "miner_2" do.
    const struct {
        ItemSort by;
        const char* filter;
        Ids ids;
    } cases[] = {
        {ItemSort::TYPE,
         "",
         {"Ferrite", "miner_1", "miner_2", "armor_plate_1", "slug_iron", "drone_light_1", "salvaged_alloy",
          "outpost_kit"}},
        {ItemSort::QUANTITY,
         "",
         {"Ferrite", "slug_iron", "drone_light_1", "salvaged_alloy", "armor_plate_1", "miner_1", "miner_2",
          "outpost_kit"}},
        {ItemSort::NAME, "MINING beam", {"miner_1", "miner_2"}},
        {ItemSort::TYPE, "miner_2", {"miner_2"}},
        {ItemSort::VALUE, "miner", {"miner_2", "miner_1"}},
        {ItemSort::TYPE, "nothing like it", {}},
    };
    for (const auto& c : cases) EXPECT_EQ(ids_of(sorted_stacks(game(), items, c.by, c.filter)), c.ids) << c.filter;
}

TEST_F(InventoryWindowTest, StacksAreSelectedMovedAndSoldByHand) {
    // Two ores and three items make the five tiles in the hold, the hangar being empty.
    game().flown().cargo_ore = {{"Ferrite", 100}, {"Lumenite", 50}};
    game().flown().cargo_items = {{"salvaged_alloy", 3}, {"hive_heart", 1}, {"syndicate_insignia", 2}};
    game().stores.hangar().clear();
    open();
    ASSERT_EQ(tiles().size(), 5u);
    drag(tile(4) + Vec2(90, 0), tile(0)); // a band from the empty corner
    EXPECT_EQ(window().selection.count(), 5);
    // Pulling one tile of the selection takes the other four along.
    drag(tile(0), panes()[2]->canvas_rect().center());
    EXPECT_EQ(game().stores.items(Store::HOLD).size(), 0);
    EXPECT_EQ(game().stores.hangar().get("Lumenite"), 50);

    drag(tile(2) + Vec2(46, 0), tile(0)); // the first row
    ASSERT_EQ(window().selection.count(), 3);
    const long long before = game().account.credits;
    click(place_of("Sell  (+", &window()));
    EXPECT_EQ(game().account.credits, before) << "it asks first";
    key(Key::ENTER);
    EXPECT_GT(game().account.credits, before);
    // The message has to name the very sum by which the credits rose.
    EXPECT_EQ(last_message(), strf("Sold 3 stacks for %s CR", thousands(game().account.credits - before)));
    // Three of the five stacks are sold, which leaves 2.
    EXPECT_EQ(game().stores.hangar().size(), 2);

    move(tile(0)), press(), release(), press(MouseButton::LEFT, true), release();
    EXPECT_EQ(game().stores.items(Store::HOLD).size(), 1) << "a double click takes it aboard";
    const ItemCounts hold = game().stores.items(Store::HOLD);
    // Width and hold are noted while docked: undocking removes the hangar pane and narrows the
    // window, but must not touch the goods.
    const double width = window().size().x;
    undock();
    run_for(0.5);
    EXPECT_LT(window().size().x, width);
    EXPECT_EQ(game().stores.items(Store::HOLD), hold);
    EXPECT_EQ(panes().size(), 2u) << "in space there is no hangar";
}

TEST_F(InventoryWindowTest, EstimatesFollowThePriceOfOre) {
    game().flown().cargo_ore = {{"Ferrite", 1000}};
    game().flown().cargo_items.clear();
    game().stores.hangar() = {{"Ferrite", 2000}};
    game().stores.hangar_at("Calder|Elsewhere") = {{"Ferrite", 3000}};
    open();
    click(tile(0));
    EXPECT_TRUE(shows("1 selected  ·  100 m3  ·  1,500 CR"));
    // Ferrite goes from 1.50 to 1.65 a unit, so 1,000 units in the hold rise from 1,500 to 1,650
    // and the hangar's 2,000 to 3,300. The open window has to follow without being told to.
    game().ore_prices.trade(GameData::system_region(game().pilot.system), "Ferrite", 100'000);
    EXPECT_TRUE(shows("1 selected  ·  100 m3  ·  1,650 CR"));
    EXPECT_TRUE(shows("1 stack   ·   est. value 3,300 CR"));
    window().hangar_tabs->set_current(InventoryWindow::OTHER_STATIONS);
    EXPECT_TRUE(shows("1 item stack, 3,000 units, est. 4,950 CR"));
    // The opposite trade brings the price back to 1.50, so the 3,000 units elsewhere are worth
    // 4,500 again.
    game().ore_prices.trade(GameData::system_region(game().pilot.system), "Ferrite", -100'000);
    EXPECT_TRUE(shows("1 item stack, 3,000 units, est. 4,500 CR"));
}

TEST_F(InventoryWindowTest, ASelectionOutlivesADelivery) {
    game().stores.hangar() = {{"Ferrite", 9}, {"Lumenite", 9}, {"miner_1", 2}};
    open();
    window().selection.select_all("hangar");
    // One selected stack grows and a new kind arrives. The three stay selected and the newcomer
    // isn't added, so the count is 3 and not 4.
    game().stores.hangar()["Ferrite"] += 100;
    game().stores.hangar()["slug_iron"] = 500;
    game().events.goods_changed();
    run_for(0.5);
    EXPECT_EQ(window().selection.count(), 3);
    window().hangar_tabs->set_current(InventoryWindow::SHIP_HANGAR);
    run_for(0.5);
    EXPECT_EQ(window().selection.count(), 0) << "nobody sells what they don't see";
}

TEST_F(InventoryWindowTest, APressOnASelectionKeepsItForTheDrag) {
    game().stores.hangar() = {{"Ferrite", 9}, {"Lumenite", 9}, {"miner_1", 2}};
    game().flown().cargo_ore.clear(), game().flown().cargo_items.clear();
    open();
    MultiSelect& ms = window().selection;
    // The tiles are in the order Ferrite, Lumenite, miner, so this is the Lumenite. Ctrl+A works
    // on the pane under the pointer.
    move(tile(1));
    key(Key::A, false, true);
    EXPECT_EQ(ms.count(), 3);
    press();
    EXPECT_EQ(ms.count(), 3) << "it may become a drag";
    release();
    // Released without a drag, the press was a plain click after all and narrows the selection to
    // that tile.
    EXPECT_EQ(ms.keys(), std::vector<std::string>{"hangar:Lumenite:0"});

    key(Key::A, false, true);
    // A right click on a selected tile keeps the selection and opens the menu for the three
    // together.
    click(tile(0), MouseButton::RIGHT);
    EXPECT_THAT(hud().menu->title, StartsWith("3 items selected"));
    hud().menu->close();
    key(Key::ESCAPE);
    EXPECT_EQ(ms.count(), 0);
    EXPECT_TRUE(window().visible()) << "the first Escape clears, the second closes";
    // This tile isn't selected, so the right click picks it alone.
    click(tile(2), MouseButton::RIGHT);
    EXPECT_EQ(ms.count(), 1);
    EXPECT_THAT(hud().menu->title, EndsWith("x2"));
    hud().menu->close();

    // Delete asks first and the focus is on "Cancel", so Enter straight after it keeps the three
    // stacks.
    key(Key::DELETE);
    key(Key::ENTER);
    EXPECT_EQ(game().stores.hangar().size(), 3) << "a key too many destroys nothing";
    // The pad adds the first tile to the miner selected before, which makes two.
    EXPECT_TRUE(window().on_pad_press("gp_stop", *tiles()[0]));
    EXPECT_EQ(ms.count(), 2);
    // The first press back is used up by clearing the selection; the second is not taken, so it is
    // left to whoever handles the window.
    EXPECT_TRUE(window().on_pad_press("gp_back", *tiles()[0]));
    EXPECT_FALSE(window().on_pad_press("gp_back", *tiles()[0])) << "now it closes the window";
    key(Key::ESCAPE);
    EXPECT_FALSE(window().visible());
}

TEST_F(InventoryWindowTest, ClosingItLetsGoOfAllThatIsHeldOrOpen) {
    game().flown().cargo_ore = {{"Ferrite", 100}, {"Lumenite", 50}};
    game().stores.hangar().clear();
    open();
    const Vec2 beside = tile(1) + Vec2(90, 0);
    // A band is begun beside the tiles, and the window is closed by its key while the button is
    // still down. The release then comes while nothing is open.
    move(beside);
    press();
    key(Key::C);
    release();
    open();
    // Crosses the tiles as a band would: one left over from before would select them.
    for (const Vec2 at : {beside, tile(1), tile(0)}) move(at);
    EXPECT_EQ(window().selection.count(), 0) << "no button is pressed";

    click(*window().sorting);
    ASSERT_TRUE(window().sorting->menu().shown());
    key(Key::C);
    // Whether the open list or the window takes the first press isn't settled here; either way the
    // window is closed before it opens again.
    if (window().visible()) key(Key::C); // the list took the first one
    open();
    EXPECT_FALSE(window().sorting->menu().shown());
}

TEST_F(InventoryWindowTest, EachPaneTakesWhatItCanHold) {
    // Panes are 0 for the hold, 1 for the drone bay and 2 for the hangar. A pane refuses what
    // comes from itself, the bay takes only drones, the hangar refuses the kit, and in space goods
    // move just between hold and bay.
    const struct {
        Store from;
        const char* id;
        int pane;
        bool docked, in_space;
    } cases[] = {
        {Store::HANGAR, "miner_1", 0, true, false},      {Store::HOLD, "miner_1", 2, true, false},
        {Store::HOLD, "miner_1", 1, false, false},       {Store::HOLD, "drone_light_1", 1, true, true},
        {Store::DRONES, "drone_light_1", 0, true, true}, {Store::DRONES, "drone_light_1", 2, true, false},
        {Store::HOLD, "outpost_kit", 2, false, false},   {Store::HOLD, "miner_1", 0, false, false},
    };
    open();
    // Taken once while docked, since in space the hidden hangar would be missing from the list and
    // index 2 with it.
    const auto all = panes();
    for (const bool docked : {true, false}) {
        if (!docked) undock();
        for (const auto& c : cases) {
            ItemDrag drag(c.from, {{c.id, 1}});
            EXPECT_EQ(all[c.pane]->can_drop({}, drag), docked ? c.docked : c.in_space)
                << text_of(c.from) << " " << c.id << docked;
        }
        FitSlotDrag fitted;
        EXPECT_FALSE(all[2]->can_drop({}, fitted)) << "the fitting screen takes that back itself";
    }
}

TEST_F(InventoryWindowTest, ADroneIsSeenWithItsName) {
    game().flown().drones = {{"drone_light_1", 2}};
    game().flown().cargo_items.clear();
    open();
    const Rect tile = tiles()[0]->canvas_rect(), bay = panes()[1]->canvas_rect();
    // The tile has to begin and end within the bay, or its lower part would be cut off.
    EXPECT_TRUE(bay.contains(tile.position()));
    EXPECT_LE(tile.bottom(), bay.bottom());
}

TEST_F(InventoryWindowTest, ShipsAreBoardedButTakeNoGoods) {
    const int uid = game().ships.add("talon").uid;
    open();
    window().hangar_tabs->set_current(InventoryWindow::SHIP_HANGAR);
    run_for(0.1);
    // Ships don't start drags, so tiles() can't find them; they are the plain controls that take
    // the pointer. There are two, the flown one and the talon.
    const auto ships = all([](const Control& c) { return c.kind() == ControlKind::CONTROL && c.takes_pointer(); });
    ASSERT_EQ(ships.size(), 2u);
    ItemDrag goods(Store::HOLD, {{"Ferrite", 1}});
    // While the tab shows ships, the pane refuses goods that it would take on the item tab.
    EXPECT_FALSE(panes()[2]->can_drop({}, goods));
    move(ships[1]->canvas_rect().center());
    key(Key::A, false, true);
    EXPECT_EQ(window().selection.count(), 0);
    // A click and then a double click on the talon's tile board it.
    press(), release(), press(MouseButton::LEFT, true), release();
    EXPECT_EQ(game().pilot.ship, uid);
}

TEST_F(InventoryWindowTest, EachStackHasItsMenu) {
    // The docked cases come first, because the loop undocks once and doesn't go back.
    const struct {
        bool docked;
        Store store;
        const char* id;
        long long count;
        const char* entries; // up to "Show Info", without amounts; greyed ones with a "-"
    } cases[] = {
        {true, Store::HOLD, "slug_iron", 500,
         "Load into rail weapons|Move to hangar|Move 1 to hangar|Sell all|Sell 1|Select all in cargo hold|"},
        {true, Store::HOLD, "jump_fuel", 1, "Move to hangar|Sell all|Select all in cargo hold|"},
        {true, Store::HOLD, "miner_1", 1, "Move to hangar|Fit to ship|Sell all|Select all in cargo hold|"},
        {true, Store::HANGAR, "miner_1", 2,
         "Fit to ship|Move to cargo|Move 1 to cargo|Sell all|Sell 1|Select all in item hangar|"},
        {true, Store::HANGAR, "drone_light_1", 2,
         "Load into drone bay|Move to cargo|Move 1 to cargo|Sell all|Sell 1|Select all in item hangar|"},
        {true, Store::HANGAR, "fighter_assault_1", 1,
         "-Load into drone bay (no room)|Move to cargo|Sell all|Select all in item hangar|"},
        {false, Store::HOLD, "outpost_kit", 1, "-Can't anchor: No kit in cargo|Jettison all|Select all in cargo hold|"},
        {false, Store::HOLD, "Ferrite", 3, "Jettison all|Jettison half|Select all in cargo hold|"},
    };
    // Empties the first high slot, so the miner has a place and "Fit to ship" isn't grey.
    game().flown().fitting[game().ship_orders.slot_of(Slot::HIGH, 0)].clear();
    for (const auto& c : cases) {
        if (!c.docked && game().is_docked()) undock();
        // The menu is built from these arguments, and the stack needn't exist. That is why the
        // kit's entry is grey with "No kit in cargo".
        window().item_menu(c.store, c.id, c.count);
        const PopupMenu& menu = *Hud::instance->menu;
        // Amounts begin with " (+" and are cut off there, while a reason such as "(no room)" has
        // no plus and stays. Entry 0 is passed over and "Show Info" ends the list.
        std::string entries;
        for (int i = 1; i < menu.item_count() && menu.item_text(i) != "Show Info"; ++i)
            if (!menu.is_separator(i))
                entries += (menu.is_item_enabled(i) ? "" : "-") +
                           menu.item_text(i).substr(0, menu.item_text(i).find(" (+")) + "|";
        EXPECT_EQ(entries, c.entries) << text_of(c.store) << " " << c.id;
    }
}

TEST_F(InventoryWindowTest, TwoHundredStacksAreMovedInOneGo) {
    fly("mule");
    for (const ModuleDef& module : GameData::MODULES)
        if (game().flown().cargo_items.size() < 200) game().flown().cargo_items[module.id] = 1;
    // The kit can't go into the hangar, so it is the one thing that has to stay behind.
    game().flown().cargo_items["outpost_kit"] = 1;
    open();
    int made = 0;
    // Counts the nodes added to the tree during the move. One refill needs about two for each
    // stack, so 450 is ample, while a refill after each of the stacks would make thousands.
    app().tree().node_entered.connect(&window(), [&](Node&) { ++made; });
    click(place_of("Move all cargo to hangar"));
    EXPECT_EQ(game().flown().cargo_items, (ItemCounts{{"outpost_kit", 1}}));
    EXPECT_EQ(last_message(), "1 item type can't go in the item hangar and stayed put");
    EXPECT_LT(made, 2 * 200 + 50) << "the windows are filled once, and the game is saved then";
}

// ---- nothing is lost or doubled

class StoresTest : public InventoryWindowTest {
protected:
    static void count(ItemCounts& all, const ItemCounts& some) {
        for (const auto& [id, units] : some) all[id] += units;
    }
    // Everything that the player owns or has thrown out, in order of name.
    std::map<std::string, long long> goods() {
        game().ships.note_damage();
        ItemCounts all;
        // Hangars of other stations count too, so goods can't slip out of sight there.
        for (const auto& [loc, items] : game().stores.hangars) count(all, items);
        for (const auto& ship : game().ships) {
            // The flown ship's goods are read from its live record and those of parked ships from
            // the list, so no ship is counted twice.
            const bool flown = ship->uid == game().pilot.ship;
            for (const std::string& module : flown ? game().flown().fitting : ship->fitting)
                if (!module.empty()) ++all[module];
            // Drones that are out in space still belong to the ship, so they are added to those in
            // the bay.
            count(all, flown ? game().drones->with_launched() : ship->drones);
            count(all, flown ? game().flown().cargo_ore : ship->cargo_ore);
            count(all, flown ? game().flown().cargo_items : ship->cargo_items);
        }
        // Jettisoned goods lie in wrecks, and without these they would look lost.
        for (const auto& child : game().star_system.world.children())
            if (auto* wreck = child->as<Wreck>(); ok(wreck)) count(all, wreck->loot);
        // An ordered map makes two counts comparable whatever order the goods were met in.
        return {all.begin(), all.end()};
    }
    // Takes from `all` what the journal says was sold; `ore` was in the hold before.
    void book_sales(std::map<std::string, long long>& all, const ItemCounts& ore) {
        // "Sold ore" names neither kinds nor amounts, so the whole ore hold from before is taken
        // off. The other sales read like "Sold 1,200 x Name": the part between "Sold " and " x "
        // becomes 1200 once the comma is gone, and the name is matched with those of the known
        // ids.
        for (const Account::Entry& entry : game().account.journal) {
            if (entry.what == "Sold ore")
                for (const auto& [id, units] : ore) all[id] -= units;
            const size_t times = entry.what.find(" x ");
            if (!entry.what.starts_with("Sold ") || times == std::string::npos) continue;
            const std::string units = replaced(entry.what.substr(5, times - 5), ",", "");
            for (auto& [id, left] : all)
                if (GameData::item_name(id) == entry.what.substr(times + 3)) left -= std::stoll(units);
        }
        // What is sold out would stay here with a 0, while goods() has no entry for it, and the
        // maps would differ.
        std::erase_if(all, [](const auto& entry) { return entry.second == 0; });
    }

    void do_something(Random& random) {
        const auto any = [&](const auto& list) { return random.pick(list); };
        const auto stacks = tiles();
        // Out of a hundred: 2 dock or undock, 2 change the tab, 26 drag, 15 double click, 15
        // select a pane, 20 use a menu and 20 press a button. The first two come before the check
        // for tiles, so an empty window can still get out of that state.
        const int what = random.whole(0, 99);
        if (what < 2) {
            if (game().is_docked())
                undock();
            else
                dock();
            run_for(0.5);
        } else if (what < 4) {
            window().hangar_tabs->set_current(random.whole(0, 2));
        } else if (stacks.empty()) {
            return;
        } else if (what < 30) {
            // Any tile goes to any pane, its own included, so refused drops are tried as well.
            drag(any(stacks)->canvas_rect().center(), any(panes())->canvas_rect().center());
        } else if (what < 45) {
            move(any(stacks)->canvas_rect().center());
            press(MouseButton::LEFT, true), release();
        } else if (what < 60) {
            move(any(stacks)->canvas_rect().center());
            key(Key::A, false, true);
        } else if (what < 80) {
            move(any(stacks)->canvas_rect().center());
            press(MouseButton::RIGHT), release(MouseButton::RIGHT);
            choose(random);
        } else {
            const auto buttons = all([](const Control& c) { return c.kind() == ControlKind::BUTTON && !c.disabled(); });
            // Picked only from buttons that are enabled; one in the upper half ends the turn
            // without a press.
            Control* button = any(buttons);
            if (button->canvas_rect().y < window().canvas_rect().center().y) return; // not those of the window itself
            move(button->canvas_rect().center());
            press(), release();
        }
        // This sells, but nothing is destroyed: there "Cancel" has the focus.
        if (app().view().is_popup_open()) key(Key::ENTER);
    }
    void choose(Random& random) {
        PopupMenu& menu = *Hud::instance->menu;
        if (!menu.visible()) return;
        // Any entry may come up, but only the listed commands are carried out, and only if they
        // aren't grey. The menu is closed in each case, so it can't cover the next step's clicks.
        const int item = random.whole(0, menu.item_count() - 1);
        const auto begins = [&](std::string_view word) { return menu.item_text(item).starts_with(word); };
        constexpr std::string_view COMMANDS[] = {"Move", "Load", "Sell", "Fit", "Jettison", "Merge", "Trash", "Select"};
        if (menu.is_item_enabled(item) && std::ranges::any_of(COMMANDS, begins)) {
            // The entry's rectangle counts from the menu's corner, so the menu's own position is
            // added.
            move(menu.canvas_rect().position() + menu.item_rect(item).center());
            press(), release();
        }
        menu.close();
    }
};

TEST_F(StoresTest, NothingIsLostOrDoubled) {
    // The fixed seed repeats the same session, so the step named by a failure can be reached
    // again.
    Random random(7);
    for (const char* hull : {"talon", "mule", "eyrie"}) {
        fly(hull);
        open();
        std::map<std::string, long long> expected;
        for (int step = 0; step < 1000; ++step) {
            // Refills the stores each 50 steps and counts anew. Between two refills only sales may
            // change what is expected.
            if (step % 50 == 0) { // by then much has been sold
                game().stores.hangar() = {{"Ferrite", 900},      {"miner_1", 3},    {"shield_booster_1", 2},
                                          {"slug_iron", 20000},  {"hive_heart", 1}, {"salvaged_alloy", 30},
                                          {"drone_light_1", 12}, {"miner_2", 1},    {"armor_plate_1", 4}};
                game().flown().cargo_items = {{"outpost_kit", 1}, {"drone_light_1", 2}};
                expected = goods();
            }
            long long credits = game().account.credits;
            // Copied before the step, because a sale of ore empties the hold and its entry doesn't
            // tell what was in it.
            const ItemCounts ore = game().flown().cargo_ore;
            // Emptied so that it holds this step's entries only: the credits before plus their
            // amounts must give the credits after.
            game().account.journal.clear();
            do_something(random);
            for (const Account::Entry& entry : game().account.journal) credits += entry.amount;
            ASSERT_EQ(game().account.credits, credits) << last_message();
            // The sales are booked first, so whatever still differs was lost or doubled in this
            // very step.
            book_sales(expected, ore);
            ASSERT_EQ(goods(), expected) << hull << ", step " << step << ": " << last_message();
        }
        // The last step may have left the ship in space, and the next hull starts docked.
        if (!game().is_docked()) dock();
    }
}

TEST_F(InventoryWindowTest, QuickDoubleClicksUnloadOneStackAfterTheOther) {
    game().flown().cargo_items = {{"miner_1", 1}, {"rail_1", 1}, {"afterburner_1", 1}, {"pulse_laser_1", 1}};
    open();
    move(tile(0));
    // The pointer stays where it is while each unloaded stack makes room for the next. Eight
    // clicks a tenth of a second apart are four double clicks, one for each stack; if the third
    // click were taken as part of the first pair, some would remain.
    for (int i = 0; i < 8; ++i) press(), release(), run_for(0.1);
    EXPECT_TRUE(game().flown().cargo_items.empty());
}

} // namespace kt
