/*
 * Tests how things get from an info page into the comparison window, and what becomes of them when
 * they are sold or destroyed. An info page names its subject, a CompareEntry, and the context menu
 * built from that page offers to add, remove or open on the strength of it. The fixture reads a
 * subject without a window and plays a menu entry from opening to choice. The tests use these to
 * check which subject a page reports, how the count changes, and that menu actions survive the
 * death of their ship.
 */
#include "screen/context_menu.h"
#include "screen/windows/compare_window.h"

#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ships.h"
#include "screen/windows/info_page.h"
#include "screen/windows/ship_preview_window.h"
#include "sim/asteroid.h"
#include "tests/screen/screen_test.h"

namespace kt {

class CompareTest : public ScreenTest {
protected:
    CompareWindow& comparison() { return hud().window<CompareWindow>(); }
    // Lets the page be read rather than shown and returns the subject found on the way. No info
    // window may come of it, which the first test checks after its table.
    CompareEntry probe(const std::function<void(InfoPage&)>& show) {
        InfoPage page = hud().info_page();
        return hud().read_page([&] { show(page); }).subject;
    }
    // Opens a menu about it, as a right click does, and chooses an entry. False when it isn't offered.
    bool choose(std::string_view entry, const std::function<void()>& show) {
        hud().menu->begin("A thing");
        hud().menu->add_info(show);
        hud().menu->popup(Vec2(300, 300));
        step();
        const bool offered = offers(entry);
        // The overloads here hide the base class's choose, so it has to be called by its full
        // name.
        if (offered) ScreenTest::choose(entry);
        // Hidden in both cases, so that an entry that wasn't offered leaves no menu open for the
        // next call.
        hud().menu->hide();
        return offered;
    }
    bool choose(std::string_view entry, std::string_view id) {
        return choose(entry, [this, id] { hud().info_page().show_item(id); });
    }
};

TEST_F(CompareTest, AMenuKnowsWhatItsPageIsAbout) {
    const OwnedShip& parked = game().ships.add("dart");
    undock();
    Ship& pirate = game().pirates.add(GameData::faction_hulls("syndicate", "frigate")[0]);
    auto& rock = static_cast<Asteroid&>(nearest("asteroid"));
    // What is owned is known by its uid, so the flown ship gives the same subject from its own
    // page and from space. A pirate counts as its hull and an asteroid as its ore, while a station
    // and a star system have an empty entry.
    const struct {
        std::string_view what;
        std::function<void(InfoPage&)> show;
        CompareEntry found;
    } cases[] = {
        {"a module", [](InfoPage& page) { page.show_item("pulse_laser_1"); }, ItemSubject{"pulse_laser_1"}},
        {"a parked ship", [&](InfoPage& page) { page.show_owned_ship(parked.uid); }, ShipSubject{parked.uid}},
        {"the flown ship", [](InfoPage& page) { page.show_active_ship(); }, ShipSubject{game().pilot.ship}},
        {"the same in space", [&](InfoPage& page) { page.show_object(ship()); }, ShipSubject{game().pilot.ship}},
        {"a pirate", [&](InfoPage& page) { page.show_object(pirate); }, ItemSubject{pirate.ship_id}},
        {"an asteroid", [&](InfoPage& page) { page.show_object(rock); }, ItemSubject{rock.ore}},
        {"a station", [&](InfoPage& page) { page.show_object(nearest("station")); }, {}},
        {"a star system", [](InfoPage& page) { page.show_system("Halcyon"); }, {}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(probe(c.show), c.found) << c.what;
    }
    EXPECT_TRUE(hud().info_windows().empty());

    // This ship is in no hangar, so its subject must carry the record itself. Equal records
    // compare equal, and a changed fitting makes a different subject.
    ShipRecord frigate{.uid = 900, .type = "dart", .name = "Bee"};
    const auto aboard = [&](InfoPage& page) { page.show_hull(frigate.type, &frigate); };
    const CompareEntry before = probe(aboard);
    EXPECT_EQ(before, probe(aboard));
    frigate.fitting = {"pulse_laser_1"};
    EXPECT_NE(before, probe(aboard)) << "with another fit it is another ship";
}

TEST_F(CompareTest, ShipsAndHullsStandSideBySideUntilTheyAreSold) {
    const OwnedShip& parked = game().ships.add("dart");
    // The uid is copied because the reference to the ship can't be used once it is sold.
    const int uid = parked.uid;
    game().ships.rename(uid, "Bess [b]");
    const auto page = [this, uid] { hud().info_page().show_owned_ship(uid); };
    EXPECT_TRUE(choose("Add to comparison", page));
    EXPECT_EQ(last_message(), strf("Added %s to comparison (1)", Ships::label(parked)));
    EXPECT_FALSE(choose("Add to comparison", page));
    // Three hulls join the parked ship, which makes the four in the next entry's label.
    for (const char* hull : {"wren", "ember", "quill"}) EXPECT_TRUE(choose("Add to comparison", hull));
    EXPECT_TRUE(choose("Open comparison (4)", "wren"));
    EXPECT_TRUE(shows("4 items") && shows("Bess [b]") && shows("HULL BONUSES"));

    game().ships.sell(uid);
    // The sale alone doesn't change the count on screen. Removing the wren then takes it from 4 to
    // 2, as the sold ship drops out at the same time.
    EXPECT_TRUE(shows("4 items"));
    EXPECT_TRUE(choose("Remove from comparison", "wren"));
    EXPECT_TRUE(shows("2 items"));
    EXPECT_FALSE(comparison().has(ShipSubject{uid}));
}

TEST_F(CompareTest, AShipDiesWhileAllOfItIsOpen) {
    undock();
    Ship& pirate = game().pirates.add(GameData::faction_hulls("syndicate", "frigate")[0]);
    const std::string hull = pirate.ship_id;
    // The Ref turns false when the ship is gone, so running the page later shows nothing instead
    // of reaching for a dead ship. The hull's name is copied above for the same reason.
    const auto page = [this, gone = Ref<Ship>(pirate)] {
        if (gone) hud().info_page().show_object(*gone);
    };
    EXPECT_TRUE(choose("Add to comparison", page));
    EXPECT_TRUE(choose("Show Info", page));
    EXPECT_TRUE(choose("Preview", page));
    hud().menu->begin("A pirate");
    hud().menu->add_info(page);
    hud().menu->popup(Vec2(300, 300));
    pirate.vanish();
    run_for(0.2);
    // Runs the actions of the menu that was still open when the ship vanished. The loop goes over
    // a copy, because an action may change the menu's own list; empty actions are skipped.
    for (const auto& run : std::vector(hud().menu->actions))
        if (run) run();
    run_for(0.2);
    EXPECT_EQ(hud().window<ShipPreviewWindow>().hull_id, hull);
    EXPECT_FALSE(hud().info_windows().empty());
}

} // namespace kt
