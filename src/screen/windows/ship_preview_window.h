#pragma once

#include <string>

#include "screen/core/window.h"
#include "screen/windows/compare_entry.h"
#include "screen/windows/hull_stage.h"

namespace kt {

// A hull to turn and to look at from all sides.
class ShipPreviewWindow : public Window {
public:
    // A stage in the player's hand: drags and the right stick turn the camera around the hull, wheel and triggers zoom.
    // Other windows show hulls in it, too.
    class View : public HullStage {
    public:
        static constexpr double AUTO_RESUME = 2.5; // seconds without a touch until it turns again
        static constexpr double ZOOM_MIN = 0.35, ZOOM_MAX = 3;

        explicit View(const Control& window); // a pad turns the view whose window has the focus
        bool turns = true; // by itself, while it is left alone

        bool show_ship(std::string_view hull) override;
        void reset_view();
        double yaw = 0, pitch = 0; // radians; below 0 the camera stands above the hull
        double zoom = 1;

    protected:
        void update(double delta) override;
        void control_input(InputEvent& event) override;
        bool uses_pointer() const override { return true; }

    private:
        void _touch(); // by the player
        void _place();
        bool _pad(double delta); // whether it moved the camera

        const Control& _window;
        double _idle = AUTO_RESUME; // seconds since the last touch
        bool _dragging = false;
    };

    explicit ShipPreviewWindow(Hud& hud);

    std::string hull_id; // shown last; "" until then
    void show_hull(std::string_view hull); // and opens
    // Adds "Preview" to the open menu when it is about a ship.
    void add_menu_items(const CompareEntry& subject);

private:
    // The hull that a menu is about; "" when it is about something else.
    std::string _hull_for(const CompareEntry& subject) const;

    Label& _subtitle;
    View& _view;
};

} // namespace kt
