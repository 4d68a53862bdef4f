/*
 * Checks the overview list and the brackets in space, first as plain rules and then played with
 * the mouse. The rule tests feed tabs, labels and hits straight to OverviewTab and Brackets
 * without a game. The played ones undock, let time run so that the list and the brackets catch up,
 * click on rows, names or menu entries, and read the outcome from the selection, the modules, the
 * last message or the drawn texts. Rows are found by their object and buttons by their text, so
 * both must be on the screen before they are clicked.
 */
#include <nlohmann/json.hpp>

#include "engine/scene/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/text_field.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/stores.h"
#include "screen/core/overview_filters.h"
#include "screen/core/widgets.h"
#include "screen/hud/brackets.h"
#include "screen/hud/overview.h"
#include "screen/hud/target_strip.h"
#include "screen/object_menus.h"
#include "screen/windows/overview_editor.h"
#include "sim/stargate.h"
#include "tests/engine/ui/find.h"
#include "tests/game/own_structure.h"
#include "tests/game/raids/begin_raids.h"
#include "tests/screen/screen_test.h"

namespace kt {

// ---- rules

TEST(OverviewTab, ReadsWhatItCanOfASettingsFile) {
    // Nothing saved and nothing usable lead to the same four default tabs.
    EXPECT_EQ(OverviewTab::from_save({}).size(), 4u);
    EXPECT_EQ(OverviewTab::from_save(Json::array({7, "x"}))[0].name, "All") << "without a usable tab the defaults stay";

    const Json one = {{"name", "  A very long name for a tab\n"},
                      {"cats", {"asteroid", "comet", 5, "asteroid"}},
                      {"range_km", -3},
                      {"sort", "colour"}};
    Json saved = Json::array({"no tab"});
    // Fifteen copies follow an entry that isn't a tab. That entry is skipped and the rest is cut
    // to twelve, the most that are kept.
    for (int i = 0; i < 15; ++i) saved.push_back(one);
    const auto tabs = OverviewTab::from_save(saved);
    ASSERT_EQ(tabs.size(), 12u);
    // The blanks around the name go first, then it is cut to 16 characters.
    EXPECT_EQ(tabs[0].name, "A very long name");
    // The unknown word, the number and the repeated asteroid are dropped one by one, without
    // giving up the tab.
    EXPECT_EQ(tabs[0].cats, std::vector{OverviewKind::ASTEROID});
    EXPECT_EQ(tabs[0].range_km, 0);
    // An unknown order falls back to distance, as the negative range above falls back to 0.
    EXPECT_EQ(tabs[0].order, OverviewSort::DISTANCE);
    // Reading and writing once more must change nothing, or the settings would drift with each
    // start.
    EXPECT_EQ(OverviewTab::to_save(OverviewTab::from_save(OverviewTab::to_save(tabs))), OverviewTab::to_save(tabs));
}

TEST(OverviewTab, SortsNamesAsPeopleDo) {
    SpaceObject ten("Rock 10"), two("rock 2"), far("Rock 2"), other("Anchor");
    std::vector<OverviewEntry> entries{{1, &ten}, {9, &far}, {5, &two}, {7, &other}};
    const auto sorted = [&](OverviewSort order) {
        // Sorts the shared entries in place, so the second call starts from the order by name that
        // the first one left.
        OverviewTab{.order = order}.sort(entries);
        std::vector<const SpaceObject*> objects;
        for (const OverviewEntry& entry : entries) objects.push_back(entry.object);
        return objects;
    };
    // Case doesn't matter and digits count as numbers, so 2 comes before 10. Both rocks numbered 2
    // have the same name then, and the nearer one at 5 precedes the one at 9.
    EXPECT_EQ(sorted(OverviewSort::NAME), (std::vector<const SpaceObject*>{&other, &two, &far, &ten}));
    EXPECT_EQ(sorted(OverviewSort::DISTANCE), (std::vector<const SpaceObject*>{&ten, &two, &other, &far}));
}

TEST(OverviewTab, EndsAtItsRange) {
    const OverviewTab near{.range_km = 10}, open;
    // Positions count 100 units to a kilometre, so 10 km end at 1000, and the border itself still
    // belongs to the range.
    EXPECT_TRUE(near.in_range(1000));
    EXPECT_FALSE(near.in_range(1000.1));
    EXPECT_TRUE(open.in_range(1e9));
}

TEST(Brackets, NamesMakeRoomForEachOther) {
    std::vector<BracketLabel> labels;
    // Six names want the same spot, with distances from 50 down to 45, so the last one added is
    // the nearest.
    for (int i = 0; i < 6; ++i) labels.push_back({.at = {100, 100}, .width = 80, .rank = 2, .distance = 50.0 - i});
    labels.push_back({.at = {150, 100}, .width = 80, .rank = 0});
    labels.push_back({.at = {400, 100}, .width = 80, .rank = 2});
    Brackets::place_labels(labels);
    // The list is sorted by rank and distance and shortened in place. The chosen name and the one
    // at 400 keep their spots, and three of the six find room further down, from y 114 to 142.
    ASSERT_EQ(labels.size(), 5u) << "whoever finds no place is left out";
    EXPECT_EQ(labels[0].at, Vec2(150, 100)) << "what was chosen goes first";
    EXPECT_EQ(labels[1].at, Vec2(400, 100));
    EXPECT_EQ(labels[2].distance, 45) << "then the nearest";
    // The chosen name begins at x 150, within the 80 pixels that this one needs from x 100, so it
    // has to move down.
    EXPECT_EQ(labels[2].at.y, 114);
    EXPECT_EQ(labels[4].at.y, 142);
}

TEST(Brackets, AreHitNearTheirPointAndBodiesWhereTheyAre) {
    Tree tree;
    // Uses the x of the place in space as the offset from pixel 100 as well, so the three marks
    // stand at 100, 160 and 170.
    const auto put = [&](ObjectKind kind, const Vec3& at, double radius) {
        auto& object = tree.root().add<SpaceObject>("", kind, radius);
        object.set_position(at);
        return BracketHit{.at = {100 + at.x, 100}, .object = &object};
    };
    const std::vector<BracketHit> hits{put(ObjectKind::PLANET, {0, 0, -900}, 500),
                                       put(ObjectKind::STATION, {60, 0, -700}, 80),
                                       put(ObjectKind::SHIP, {70, 0, -500}, 80)};
    // A mark is hit up to 15 pixels away: 85 is 15 from the planet's mark, 84 is 16. At 166 the
    // ship is 4 away and the station 6, so the ship wins.
    EXPECT_EQ(Brackets::pick_bracket(hits, {85, 100}), hits[0].object);
    EXPECT_EQ(Brackets::pick_bracket(hits, {84, 100}), nullptr);
    EXPECT_EQ(Brackets::pick_bracket(hits, {166, 100}), hits[2].object) << "the nearest one";
    // The ray passes the station at 60 and the ship at 70, both within their radius of 80. The
    // ship is at 500 and the station at 700, so the ship is met first.
    EXPECT_EQ(Brackets::pick_body(hits, Vec3(0), FORWARD), hits[2].object) << "the one in front";
    hits[2].object->vanish();
    EXPECT_EQ(Brackets::pick_body(hits, Vec3(0), FORWARD), hits[1].object);
    EXPECT_EQ(Brackets::pick_body(hits, Vec3(0), Vec3(0, 1, 0)), nullptr);
    // This ray passes the planet's centre at 300, well inside its radius of 500, and still finds
    // nothing.
    EXPECT_EQ(Brackets::pick_body(hits, Vec3(-300, 0, 0), FORWARD), nullptr) << "planets have no body to hit";
}

// ---- played with the mouse

class OverviewTest : public ScreenTest {
protected:
    ColumnList& list() { return *hud().overview_list; }
    std::vector<const Node*> listed() {
        // The list follows the world with a delay, so it gets half a second before its rows are
        // read.
        run_for(0.5);
        std::vector<const Node*> objects;
        for (const auto& row : list().rows()) objects.push_back(row->object);
        return objects;
    }
    // Clicks on an object's row.
    void click_row(const SpaceObject& object, MouseButton button = MouseButton::LEFT) {
        run_for(0.5);
        for (const auto& row : list().rows())
            if (row->object == &object) return click(list().to_canvas(list().row_rect(*row).center()), button);
        ADD_FAILURE() << object.display_name << " isn't listed";
    }
    // The search stays within one control, because texts such as "Combat" stand in the overview
    // and in its editor at once.
    void press_on(std::string_view text, const Control& within) { click(place_of(text, &within)); }
};

TEST_F(OverviewTest, NamesStandBesideTheOwnShip) {
    app().view().set_pixel_size(1920, 1080); // with room at both sides
    undock();
    ship().set_position({0, 300000, 0}); // where nothing else has a name
    Ship& other = game().pirates.add("fb_skiff");
    // Keeps the other ship from moving by itself, so it stays where each round puts it.
    other.set_updating(false);
    game().ship_orders.select(&other);
    for (const double aside : {-6, 6}) {
        ship().stop();
        // The ship and the camera come to rest first. The other ship is placed afterwards, just
        // one step before the names are read.
        run_for(1);
        other.set_position(ship().position() + game().camera_rig->camera.right_axis() * aside);
        step();
        const std::vector<Rect> names = hud().brackets->names();
        ASSERT_EQ(names.size(), 1u);
        const Vec2 middle = hud().size() / 2.0;
        // The own ship is in the middle of the screen, and the empty area grown by 30 stands for
        // the space around it, 60 pixels wide and high.
        EXPECT_FALSE(names[0].overlaps(Rect{middle.x, middle.y}.grown(30))) << aside;
    }
    app().view().set_pixel_size(1280, 800);
    // Now the name is too long and the screen too small for a place at either side. The name must
    // still be shown, even across the ship.
    other.display_name = "A pirate who reaches below the overview";
    other.set_position(ship().position() + game().camera_rig->camera.right_axis());
    run_for(0.1);
    EXPECT_EQ(hud().brackets->names().size(), 1u) << "rather before the ship than nowhere";
}

TEST_F(OverviewTest, ARockIsFoundLockedAndMinedAndLeftBehind) {
    undock();
    SpaceObject& rock = nearest("asteroid");
    put_near(rock, 60);
    click_row(rock);
    EXPECT_EQ(game().ship_orders.selected, &rock);
    // The mouse still rests on the row, so this press makes a double click of the last one, and
    // that means approach.
    press(MouseButton::LEFT, true);
    release();
    EXPECT_EQ(last_message(), "Approaching " + rock.display_name);

    click_row(rock, MouseButton::RIGHT);
    EXPECT_FALSE(offers("Warp to 0 m")) << "it is too near for that";
    choose("Lock and mine");
    EXPECT_TRUE(hud().target_strip->visible());
    EXPECT_TRUE(app().view().shows_text("Locking... "));
    // One menu entry does both steps: the miner starts by itself once the lock is complete, which
    // takes some seconds.
    ASSERT_TRUE(run_until([&] { return ship().modules[1].active; }, 20));
    EXPECT_EQ(ship().modules[1].target, &rock);
    // Called for its half second of waiting, so that the row shows the new state.
    listed();
    EXPECT_TRUE(app().view().shows_text("[T*] " + rock.display_name));

    press_on("Travel", *hud().overview);
    Stargate& gate = nearest<Stargate>();
    click_row(gate, MouseButton::RIGHT);
    EXPECT_TRUE(offers("Set destination: " + gate.destination));
    choose("Warp to 0 m");
    EXPECT_EQ(last_message(), "Aligning to warp: " + gate.display_name);
    // The ship has to turn towards the gate before it warps, so the wait is generous.
    ASSERT_TRUE(run_until([&] { return ship().is_warping(); }, 60));
    run_for(0.1);
    EXPECT_FALSE(hud().target_strip->visible()) << "a warp drops all locks";
}

TEST_F(OverviewTest, TheMenuOfATargetKnowsWhatWorksOnIt) {
    fly("wren", {"pulse_laser_1", "pulse_laser_1", "", "stasis_web_1"});
    undock();
    Ship& foe = game().pirates.add(game().pirates.pick_hull());
    foe.set_position(ship().position() + Vec3(100, 0, 0));
    ASSERT_TRUE(lock(foe));
    open_object_menu(hud(), &foe, Vec2(400, 100));
    EXPECT_TRUE(offers("Activate all weapons"));
    // One stasis web is fitted, and that alone doesn't bring the entry for a whole set.
    EXPECT_FALSE(offers("Activate all electronic warfare"));
    EXPECT_TRUE(offers("Unlock target"));
    choose("Activate all weapons");
    EXPECT_TRUE(ship().modules[0].active && ship().modules[1].active);

    // From here on both lasers act as one, and the menu has to offer the group in place of its
    // members.
    WeaponGroups::group_all(game());
    open_object_menu(hud(), &foe, Vec2(400, 100));
    int entries = 0;
    for (int i = 0; i < hud().menu->item_count(); ++i) entries += hud().menu->item_text(i).starts_with("Deactivate");
    EXPECT_EQ(entries, 1) << "for the group, not for each laser";
    choose("Deactivate 2x Pulse");
    // The lasers get time to stop, while switching them on shows at once in the check at the end.
    run_for(5);
    EXPECT_FALSE(ship().modules[0].active || ship().modules[1].active);
    open_object_menu(hud(), &foe, Vec2(400, 100));
    choose("Activate 2x Pulse");
    EXPECT_TRUE(ship().modules[0].active && ship().modules[1].active);
}

TEST_F(OverviewTest, UnanchoringAsksBeforeAnythingIsOutOfReach) {
    visit("Scarrow");
    fly("ox");
    Structure& outpost = own_structure(game(), "outpost");
    // One thing left in the outpost's hangar gives the player something to lose access to, and the
    // "1 item type" of the message.
    game().stores.hangar_at("Scarrow|Home") = {{"miner_1", 1}};
    put_near(outpost, 100);
    // The first round cancels and the second goes through with it. In both, choosing the menu
    // entry alone must leave the structure standing until the question is answered.
    for (const std::string_view answer : {"Cancel", "Unanchor"}) {
        open_object_menu(hud(), &outpost, Vec2(400, 100));
        choose("Unanchor (kit back to cargo)");
        EXPECT_FALSE(outpost.removed);
        click(*find_shown<Button>(hud(), answer));
    }
    EXPECT_THAT(last_message(), StartsWith("What you had there (1 item type) waits"));
}

TEST_F(OverviewTest, SidesAreToldApart) {
    undock();
    const auto join = [&](ShipFaction side) -> Ship& {
        Ship& other = game().pirates.add("fb_skiff");
        other.faction = side;
        return other;
    };
    Ship& hunter = join(ShipFaction::CAPSULEER);
    // A capsuleer is neutral until it aims at the player. Then it counts as an enemy but keeps the
    // colour of its side, as the third case shows.
    hunter.active_target = &ship();
    const struct {
        Ship& ship;
        OverviewKind kind;
        Color color;
    } cases[] = {
        {join(ShipFaction::PIRATE), OverviewKind::ENEMY_SHIP, C_HOSTILE},
        {join(ShipFaction::CAPSULEER), OverviewKind::NEUTRAL_SHIP, {0.55, 0.82, 1.0}},
        {hunter, OverviewKind::ENEMY_SHIP, {0.55, 0.82, 1.0}},
        {join(ShipFaction::PLAYER), OverviewKind::FRIENDLY_SHIP, {0.45, 1.0, 0.65}},
        {join(ShipFaction::RAID_DORMANT), OverviewKind::NEUTRAL_SHIP, C_NEUTRAL},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(overview_kind(c.ship, hud().is_enemy(c.ship)), c.kind);
        EXPECT_EQ(hud().obj_color(c.ship), c.color);
    }
    // A dead ship is no enemy, even though it still has the player as its target.
    hunter.dead = true;
    EXPECT_FALSE(hud().is_enemy(hunter));
}

TEST_F(OverviewTest, GreenAloneSaysWhoseADroneIs) {
    fly("bastion");
    undock();
    // The drone must be in the bay of the ship being flown before it can be launched.
    game().flown().drones["drone_light_1"] = 1;
    ASSERT_EQ(game().drones->launch("drone_light_1"), 1);
    const Ship& drone = *game().drones->live().front();
    ASSERT_THAT(drone.type_label(), EndsWith(" (yours)"));
    run_for(0.5);
    const auto row = std::ranges::find(list().rows(), &drone, [](const auto& row) { return row->object.get(); });
    ASSERT_NE(row, list().rows().end());
    // The label of the type ends with "(yours)", but the row shows the bare class, because its
    // colour tells whose the drone is.
    EXPECT_EQ((*row)->text(2), drone.stats->cls);
}

TEST_F(OverviewTest, PiratesOnTheScreenAreClickedWhereTheyAre) {
    undock();
    put_near(nearest("asteroid"), 3000);
    Ship& foe = game().pirates.add(game().pirates.pick_hull());
    // Sends a ray through pixel 500, 300 and puts the pirate 300 along it, so that its mark
    // appears there.
    foe.set_position(ship().position() + game().camera_rig->camera.ray_direction({500, 300}) * 300.0);
    run_for(0.1);
    const auto hit = std::ranges::find(hud().brackets->hits(), &foe, &BracketHit::object);
    ASSERT_NE(hit, hud().brackets->hits().end());
    EXPECT_TRUE(hud().is_enemy(foe));
    click(hit->at);
    EXPECT_EQ(game().ship_orders.selected, &foe);
    const auto& station = nearest("station");
    // The two blanks are part of the text beside a mark, which tells it from the plain name in a
    // row of the list.
    click(place_of(station.display_name + "  "));
    EXPECT_EQ(game().ship_orders.selected, &station) << "a name is as good as its mark";
    // In the dock the same spot on the screen picks nothing and the list is empty.
    dock();
    run_for(0.1);
    EXPECT_EQ(hud().pick(hit->at), nullptr);
    EXPECT_THAT(listed(), testing::IsEmpty());
}

// By name it is the same list as before.
TEST_F(OverviewTest, AListByDistanceBeginsWithWhatIsNearAfterAWarp) {
    undock();
    ScrollBar& bar = hud().overview_list->bar();
    // Two different destinations, so that the second round has a way to warp as well.
    for (const auto& [order, destination] :
         {std::pair(OverviewSort::DISTANCE, "star"), std::pair(OverviewSort::NAME, "station")}) {
        hud().overview_filters->tabs.front().order = order;
        run_for(0.5);
        bar.set_value(200);
        // The bar may stop short of 200, so its real value is what has to survive the warp. It has
        // to be above 0, or staying and jumping to the top would look alike.
        const double before = bar.value();
        ASSERT_GT(before, 0);
        game().ship_orders.warp(&nearest(destination));
        // Waits for the start before the end. While the ship is still aligning it isn't warping,
        // and the second wait alone would be over at once.
        ASSERT_TRUE(run_until([&] { return ship().is_warping(); }));
        ASSERT_TRUE(run_until([&] { return !ship().is_warping(); }));
        run_for(0.5);
        EXPECT_EQ(bar.value(), order == OverviewSort::NAME ? before : 0);
    }
}

TEST_F(OverviewTest, ItBeginsWithWhatIsNearInEachNewPlace) {
    // Has to come first, as the raids are entered and left below.
    begin_raids(game());
    Raids& raids = *game().raids;
    ScrollBar& bar = hud().overview_list->bar();
    const struct {
        const char* what;
        // The order matters: leaving a raid needs the one entered before it.
        std::function<void()> go;
    } ways[] = {{"into a raid", [&] { raids.enter("brood"); }},
                {"out of it", [&] { raids.leave(); }},
                {"into another system", [&] { game().star_system.enter("Solace"); }}};
    for (const auto& [what, go] : ways) {
        run_for(0.5);
        // Scrolls away from the top each time, so that a value of 0 afterwards can come from the
        // new place alone.
        bar.set_value(60);
        ASSERT_GT(bar.value(), 0) << what;
        go();
        run_for(3);
        EXPECT_EQ(bar.value(), 0) << what;
    }
}

TEST_F(OverviewTest, TabsAreEditedAndKept) {
    undock();
    OverviewFilters& filters = *hud().overview_filters;
    EXPECT_THAT(listed(), testing::Contains(&nearest("planet")));
    press_on("Combat", *hud().overview);
    EXPECT_THAT(listed(), testing::IsEmpty());

    Control& win = hud().window<OverviewEditor>();
    hud().window<OverviewEditor>().open();
    run_for(0.3);
    EXPECT_TRUE(find_shown<TextField>(win, "Combat")) << "it opens on the overview's tab";
    win.set_position({20, 60}); // not over the overview's own tabs
    press_on("Add tab", win);
    // The name is stored without the blanks at its end, but the text field must not be rewritten
    // with it, or a name of two words could not be typed.
    type("Big  ");
    EXPECT_EQ(filters.tabs.back().name, "Big");
    type("x");
    EXPECT_EQ(filters.tabs.back().name, "Big  x") << "the field keeps the blanks";
    press_on("Planets", win);
    // The new tab is open in the editor, while the overview itself still shows Combat, the tab at
    // index 1.
    EXPECT_EQ(filters.current, 1) << "it is only edited";
    // The new tab moves from index 4 to 3. When Combat is deleted below, it slides to 2, where it
    // is found after the restart.
    press_on("Move up", win);
    press_on("Combat", win);
    move(place_of("Delete", &win));
    for (int i = 0; i < 2; ++i) press(), release(); // a double click deletes one
    EXPECT_EQ(filters.tab().name, "Mining") << "the next one takes the place of the deleted";

    // The tabs must come back from the saved settings. Four remain: the four defaults, one added
    // and one deleted.
    restart();
    ASSERT_EQ(hud().overview_filters->tabs.size(), 4u);
    EXPECT_EQ(hud().overview_filters->tabs[2].name, "Big  x");
    EXPECT_EQ(hud().overview_filters->tabs[2].cats, std::vector{OverviewKind::PLANET});
}

} // namespace kt
