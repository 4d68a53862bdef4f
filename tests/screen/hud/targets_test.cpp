/*
 * Checks the strip of target cards: aiming by click, dragging, effect badges with their tooltip,
 * and the layout beside other panels. The fixture puts an invulnerable ship into space, and foe()
 * adds pirates near it. The tests then look for drawn texts and compare rectangles, so a frame has
 * to be stepped after a change before its result can be seen.
 */
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "screen/hud.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/target_strip.h"
#include "tests/screen/screen_test.h"

namespace kt {

class TargetsTest : public ScreenTest {
protected:
    TargetsTest() {
        fly("wren", {"pulse_laser_1"});
        undock();
        ship().invulnerable = true;
    }
    Control& strip() { return *Hud::instance->target_strip; }
    // Harmless, unarmed, and locked at once.
    Ship& foe(double away = 100) {
        Ship& pirate = game().pirates.add("fb_skiff");
        pirate.faction = ShipFaction::NONE;
        pirate.set_position(ship().position() + Vec3(away, 0, 0));
        // Writing into the lock list skips the locking process, and the step after it lets the HUD
        // take in the new target.
        ship().locked.emplace_back(&pirate);
        step();
        return pirate;
    }
    // Where a text stands within the strip.
    std::optional<Vec2> find(std::string_view text) {
        for (const auto& drawn : app().view().texts())
            if (drawn.text == text && strip().canvas_rect().contains(drawn.at)) return drawn.at;
        return {};
    }
};

TEST_F(TargetsTest, AClickOnACardAimsAtItsShip) {
    Ship& first = foe(100);
    Ship& second = foe(150);
    ship().active_target = &first;
    step();
    // The pirates stand at 100 and 150, so the distance text tells the second card from the first.
    const auto at = find(GameData::fmt_dist(ship().surface_distance_to(second)));
    ASSERT_TRUE(at);
    click(*at);
    EXPECT_EQ(ship().active_target, &second);
    EXPECT_EQ(game().ship_orders.selected, &second);
    const Vec2 place = strip().position();
    drag(place + Vec2(8, 30), place + Vec2(108, 60));
    EXPECT_EQ(strip().position(), place + Vec2(100, 30));
    dock();
    EXPECT_FALSE(strip().visible());
}

TEST_F(TargetsTest, BadgesTellWhatActsOnAShip) {
    Ship& target = foe();
    Ship& other = foe(150);
    // The source is the other pirate, which is why the tooltip below speaks of other pilots.
    target.apply_corrosion(SourceKey(other.id(), 0), 5, 8, 30, {}, &other);
    step();
    EXPECT_TRUE(find("COR 1"));
    move(*find("COR 1") + Vec2(2, -3));
    run_for(1);
    EXPECT_EQ(app().view().tooltip(), "Corrosion: 1 stack from other pilots");
    target.apply_ewar(EwarEffect::WEB, SourceKey(ship().id(), 1), 0.5, 30, &ship());
    ship().active_target = &target;
    game().ship_orders.toggle_module(0);
    run_for(0.1);
    EXPECT_TRUE(find("WEB"));

    // The target already carries corrosion and a web here, so this shows that effects on a target
    // don't count as effects on the player's ship.
    EXPECT_FALSE(app().view().shows_text("ON YOU"));
    ship().apply_corrosion(SourceKey(other.id(), 0), 5, 8, 30, {}, &other);
    step();
    EXPECT_TRUE(app().view().shows_text("ON YOU"));
    ship().apply_ewar(EwarEffect::SCRAM, SourceKey(other.id(), 1), 5, 30, &other);
    step();
    EXPECT_TRUE(app().view().shows_text("EWAR ON YOU"));
    EXPECT_TRUE(app().view().shows_text("Warp blocked"));
}

TEST_F(TargetsTest, CardsWrapBetweenThePanelsBesideThem) {
    Control& left = *Hud::instance->location;
    Control& right = *Hud::instance->selection;
    left.set_anchor_spec({.anchors = 0, .offsets = {10, 10, 360, 120}});
    // Both horizontal anchors sit on the right edge, so the offsets -390 and -10 make a panel 380
    // wide that ends 10 before that edge.
    right.set_anchor_spec({.anchors = {1, 0, 1, 0}, .offsets = {-390, 10, -10, 160}});
    left.show(), right.show();
    for (int i = 0; i < 4; ++i) foe(100 + 20 * i);
    step();
    const Rect area = strip().rect();
    EXPECT_FALSE(area.overlaps(left.rect()) || area.overlaps(right.rect()));
    EXPECT_GT(area.h, 100) << "in two rows";
    EXPECT_FALSE(area.overlaps(hud().status_label->rect()));
}

TEST_F(TargetsTest, FiveCardsLeaveTheShipInSightWithLargeTexts) {
    // The small view is set before the cards exist, so they are laid out for it from the start.
    app().view().set_pixel_size(985, 615);
    for (int i = 0; i < 5; ++i) foe(100 + 20 * i);
    run_for(0.1);
    EXPECT_LT(strip().rect().bottom(), 0.45 * hud().size().y) << "below it flies the ship";
}

} // namespace kt
