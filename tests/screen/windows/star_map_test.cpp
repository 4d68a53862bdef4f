/*
 * Tests the star map by pointing at it: a system is brought to the middle, its place on the screen
 * is worked out, and clicks, drags and wheel turns are sent there. Results are read from the
 * pilot's destination, the route and the canvas, whose centre and zoom make up the view. The
 * canvas converts between its own coordinates and those of the map, and the pointer needs the
 * canvas's position on the screen added. The search by name is tested without a screen.
 */
#include "galaxy/routes.h"
#include "game/pilot.h"
#include "game/travel.h"
#include "screen/windows/star_map.h"
#include "screen/windows/star_map_canvas.h"
#include "tests/screen/screen_test.h"

namespace kt {

class StarMapTest : public ScreenTest {
protected:
    StarMap& map() { return hud().window<StarMap>(); }
    StarMapCanvas& canvas() { return *map().canvas; }
    // Moves the map as a side effect: after focusing, the map's centre is the system, and that
    // centre is what is converted. A point from an earlier call is therefore stale after the next
    // one.
    Vec2 on_screen(std::string_view system) {
        canvas().focus(system);
        step();
        return canvas().to_canvas(canvas().center) + canvas().canvas_rect().position();
    }
};

TEST_F(StarMapTest, AClickSetsTheDestinationAndTheMenuFliesThere) {
    key(Key::M);
    ASSERT_TRUE(map().visible());
    EXPECT_EQ(canvas().zoom, StarMapCanvas::OPEN_ZOOM);
    const std::string next(GameData::SYSTEMS["Halcyon"].links[0]);
    click(on_screen(next));
    EXPECT_EQ(game().pilot.destination, next);
    EXPECT_EQ(game().travel.route, (std::vector<std::string>{"Halcyon", next}));
    // Choosing the system one is already in clears the destination.
    click(on_screen("Halcyon"));
    EXPECT_EQ(game().pilot.destination, "");

    click(on_screen(next), MouseButton::RIGHT);
    choose("Set destination and engage autopilot");
    EXPECT_TRUE(game().travel.autopilot);
    EXPECT_EQ(game().pilot.destination, next);
}

TEST_F(StarMapTest, ItFirstOpensWhereThePlayerIsByThen) {
    const std::string next(GameData::SYSTEMS["Halcyon"].links[0]);
    // The map exists and has a destination before the player changes systems, so a centre picked
    // at this moment would be the wrong one when it opens.
    map().set_destination(next); // from the page about it
    game().pilot.system = next;
    map().open();
    step();
    EXPECT_EQ(canvas().system_at(canvas().size() / 2.0)->id, next);
}

TEST_F(StarMapTest, ItOpensWithTheNamesOfAllNeighboursOnALowScreen) {
    app().view().set_pixel_size(985, 615); // as large texts leave it
    undock();
    map().open();
    for (const std::string_view next : GameData::SYSTEMS["Halcyon"].links)
        EXPECT_TRUE(shows(strf("%s (%.1f)", next, GameData::SYSTEMS[next].sec))) << next;
}

TEST_F(StarMapTest, EveryButtonPansIt) {
    map().toggle();
    step();
    for (const auto button : {MouseButton::LEFT, MouseButton::RIGHT, MouseButton::MIDDLE}) {
        const Vec2 before = canvas().center, at = canvas().canvas_rect().center();
        move(at);
        press(button);
        move(at + Vec2(60, 0));
        release(button);
        // The map goes along with the hand: 60 pixels to the right bring what lies further left
        // into the middle, so the centre's x falls.
        EXPECT_LT(canvas().center.x, before.x) << static_cast<int>(button);
    }
}

TEST_F(StarMapTest, ThePointUnderThePointerStaysWhileItZooms) {
    map().toggle();
    step();
    const Vec2 at = canvas().canvas_rect().position() + Vec2(200, 150);
    // The same point in two systems: `at` counts from the screen's corner for the pointer, {200,
    // 150} from the canvas's corner for the conversion.
    const Vec2 under = canvas().to_map({200, 150});
    move(at);
    turn_wheel(MouseButton::WHEEL_UP, 20);
    EXPECT_EQ(canvas().zoom, StarMapCanvas::MOST_ZOOM);
    EXPECT_LT(length(canvas().to_map({200, 150}) - under), 1e-6);
    turn_wheel(MouseButton::WHEEL_DOWN, 40);
    EXPECT_EQ(canvas().zoom, StarMapCanvas::LEAST_ZOOM);
    EXPECT_LT(length(canvas().to_map({200, 150}) - under), 1e-6);

    drag(at, at + Vec2(50, 0));
    // After 50 pixels to the right, the map point that was at 200 has to be found at 250.
    EXPECT_LT(length(canvas().to_map({250, 150}) - under), 1e-6) << "it follows the hand";
    EXPECT_EQ(game().pilot.destination, "") << "and a drag is no click";
}

TEST_F(StarMapTest, TheChosenViewOutlivesTheProgram) {
    map().toggle();
    click(place_of("View: Schematic"));
    EXPECT_TRUE(canvas().true_scale());
    restart();
    EXPECT_TRUE(canvas().true_scale());
}

TEST(StarMap, FindsWhatIsTyped) {
    const std::string_view first = GameData::SYSTEMS.rows()[0].id;
    // Spaces around the name and its case don't matter, and a part from the beginning or the
    // middle is enough. Blank text finds nothing, although it could be said to be part of each
    // name.
    const struct {
        std::string typed;
        std::string_view found;
    } cases[] = {{" halCYON ", "Halcyon"}, {std::string(first.substr(0, 4)), first}, {"alcy", "Halcyon"}};
    for (const auto& [typed, found] : cases) EXPECT_EQ(StarMap::search(typed)->id, found) << typed;
    EXPECT_EQ(StarMap::search("no such place"), nullptr);
    EXPECT_EQ(StarMap::search("  "), nullptr);
}

} // namespace kt
