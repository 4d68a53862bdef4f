/*
 * Plays a pilot's hand on the ship preview and reads yaw, pitch and zoom straight from its view.
 * The view is found once among the window's controls, and that one reference serves to the end,
 * through closing and a change of hull. Each step starts from the state the last one left, so
 * their order matters.
 */
#include "engine/ui/button.h"
#include "screen/windows/ship_preview_window.h"
#include "tests/screen/screen_test.h"

namespace kt {

class ShipPreviewWindowTest : public ScreenTest {
protected:
    using Stage = ShipPreviewWindow::View;

    ShipPreviewWindow& preview() { return hud().window<ShipPreviewWindow>(); }
    // Depth first: the control itself is tried before its children, and nullptr means that no view
    // lies below it.
    static Stage* stage_in(Control& below) {
        if (auto* stage = below.as<Stage>()) return stage;
        for (Control* child : below.controls())
            if (Stage* found = stage_in(*child)) return found;
        return nullptr;
    }
    bool turns(const Stage& stage) {
        const double before = stage.yaw;
        run_for(0.2);
        return stage.yaw != before;
    }
};

TEST_F(ShipPreviewWindowTest, AHullTurnsUntilItIsTouched) {
    preview();
    EXPECT_FALSE(shows("Ship preview")) << "there is no hull to see yet";
    preview().show_hull("no hull");
    EXPECT_EQ(preview().hull_id, "");

    preview().show_hull("wren");
    run_for(0.3);
    Stage& stage = *stage_in(preview());
    EXPECT_TRUE(turns(stage));
    const Vec2 middle = stage.canvas_rect().center();
    const double yaw = stage.yaw;
    drag(middle, middle + Vec2(30, -40));
    // 30 pixels to the right take about 0.3 off the yaw, 0.01 for each.
    EXPECT_NEAR(stage.yaw, yaw - 0.3, 0.1);
    EXPECT_FALSE(turns(stage));
    run_for(Stage::AUTO_RESUME);
    EXPECT_TRUE(turns(stage));

    // The first drag asks for far more tilt than the view gives. Only if the excess is dropped do
    // the 20 pixels back show at once.
    drag(middle, middle + Vec2(0, -400));
    drag(middle, middle + Vec2(0, 20));
    EXPECT_GT(stage.pitch, -1.3) << "a step back counts at once, however far the drag went";
    turn_wheel(MouseButton::WHEEL_DOWN, 30);
    EXPECT_EQ(stage.zoom, Stage::ZOOM_MAX);
    turn_wheel(MouseButton::WHEEL_UP, 60);
    EXPECT_EQ(stage.zoom, Stage::ZOOM_MIN);
    EXPECT_FALSE(turns(stage));

    const double left_at = stage.yaw;
    preview().close();
    preview().show_hull("wren");
    EXPECT_EQ(stage.yaw, left_at) << "the same hull is shown as it was left";
    preview().show_hull("dart");
    EXPECT_EQ(stage.zoom, 1);
    EXPECT_TRUE(turns(stage));
}

} // namespace kt
