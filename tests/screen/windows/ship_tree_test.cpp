/*
 * Checks the ship tree from its data up to the clicks of a pilot. The plain tests look at how
 * lines are grouped into pages and how hulls are spread over lanes; the screen tests buy through
 * the window and then read the result from the game's licences and the flown ship. What may be
 * bought depends on where the pilot is docked, so the last test changes that place between two
 * equal attempts.
 */
#include "screen/windows/ship_tree.h"

#include "game/account.h"
#include "game/licenses.h"
#include "game/travel.h"
#include "screen/windows/ship_tree_window.h"
#include "tests/game/own_structure.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST(ShipTreePages, SmallLinesShareAPage) {
    EXPECT_EQ(ShipTree::pages().size(), 11u);
    EXPECT_EQ(ShipTree::page_of("kindle"), (ShipTree::Page{"furnace", "kindle"}));
    size_t lines = 0;
    // Summing the page sizes shows a line that was left out or put on two pages, as the total
    // would then differ from the number of rows.
    for (const ShipTree::Page& page : ShipTree::pages()) lines += page.size();
    EXPECT_EQ(lines, GameData::SHIP_LINES.rows().size());
}

TEST(ShipTreeLanes, BranchesGoDownToTheFirstFreeLane) {
    const struct {
        const char* what;
        std::vector<ShipTreeRow> rows;
        std::vector<int> lanes;
    } cases[] = {
        {"the first child goes on beside its parent",
         {{"a", "", 0}, {"b", "a", 1}, {"c", "a", 1}, {"d", "a", 1}},
         {0, 0, 1, 2}},
        {"a branch needs the columns between free, too",
         {{"a", "", 0}, {"b", "a", 1}, {"c", "a", 1}, {"d", "a", 2}},
         {0, 0, 1, 2}},
        {"a first child doesn't", {{"a", "", 0}, {"b", "a", 0}, {"c", "b", 1}, {"d", "c", 3}}, {0, 1, 1, 1}},
        {"who stands before its parent begins at the top", {{"b", "a", 1}, {"a", "", 0}}, {0, 0}},
    };
    for (const auto& c : cases) EXPECT_EQ(ShipTree::lanes(c.rows), c.lanes) << c.what;
    for (const ShipLineDef& line : GameData::SHIP_LINES) {
        // A set keeps equal pairs of lane and column once, so it is smaller than the tree as soon
        // as two hulls share a cell.
        std::set<std::pair<int, int>> cells;
        const std::vector<int> lanes = ShipTree::lanes(line.tree);
        for (size_t i = 0; i < lanes.size(); ++i) cells.emplace(lanes[i], line.tree[i].column);
        EXPECT_EQ(cells.size(), line.tree.size()) << line.id << " has two hulls in one place";
    }
}

class ShipTreeTest : public ScreenTest {
protected:
    // The selection belongs to no window object, so the choice of an earlier test would still be
    // in force here.
    ShipTreeTest() { ShipTree::selected.clear(); }

    void open() {
        hud().window<ShipTreeWindow>().toggle();
        run_for(0.3);
    }
};

TEST_F(ShipTreeTest, APilotBuysALicenceAndThenTheHull) {
    game().account.receive(2'000'000, "Found on the dock");
    open();
    EXPECT_TRUE(shows("FRONTIER")) << "the line of the flown hull comes first";
    click(place_of("Buy 60,000"));
    EXPECT_TRUE(game().licenses.has("frontier:1"));
    EXPECT_TRUE(shows("Held"));

    click(place_of("Deputy"), MouseButton::RIGHT);
    choose("Buy and board");
    EXPECT_EQ(game().flown().type, "lancer");
    EXPECT_TRUE(shows("Owned"));

    click(place_of("Furnace / Kindle"));
    // The page is remembered by the first of its lines, though it shows both.
    EXPECT_EQ(ShipTree::selected, "furnace");
    EXPECT_TRUE(shows("FURNACE LINE") && shows("KINDLE LINE"));
}

TEST_F(ShipTreeTest, NothingIsSoldAwayFromAMarket) {
    game().account.receive(2'000'000, "Found on the dock");
    // Tries both ways to buy, the button and the hull's menu, and expects the menu to give the
    // reason instead of the sales. Escape closes the menu, so that the next call begins without
    // one.
    const auto sells_nothing = [&](std::string_view why) {
        click(place_of("Buy 60,000"));
        EXPECT_FALSE(game().licenses.has("frontier:1"));
        click(place_of("Beachcomber"), MouseButton::RIGHT);
        EXPECT_TRUE(offers(why)) << why;
        for (const char* sale : {"Buy into ship hangar", "Buy blueprint"}) EXPECT_FALSE(offers(sale)) << sale;
        key(Key::ESCAPE);
    };
    // Only the place of docking is swapped, and the old station is kept to be put back before
    // undocking. The pilot has money enough, so the place alone can forbid the sale.
    const Ref<SpaceObject> station = std::exchange(game().travel.docked_at, own_structure(game(), "outpost"));
    open();
    EXPECT_TRUE(shows("20,000 CR")) << "prices can be read anywhere";
    sells_nothing("Not sold at this station");
    game().travel.docked_at = station;
    undock();
    sells_nothing("Dock at a station to buy");
}

} // namespace kt
