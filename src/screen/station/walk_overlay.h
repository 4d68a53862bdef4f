#pragma once

#include <string>
#include <string_view>

#include "engine/ui/control.h"

namespace kt {

class Camera;
class Label;
class Panel;
class RichText;
class StationInterior;

// The texts over the walk through a station, and the mark that shows the way to a kiosk.
class WalkOverlay : public Control {
public:
    WalkOverlay(const StationInterior& interior, const Camera& camera, bool on_phone);

    void set_title(std::string_view text);
    void keep_title_beside(const Control& panel); // at the left, which reaches far with large texts
    // Both may name keys, as "{@use}".
    void set_hints(const std::string& text) { _fill(_hints, text); }
    void set_prompt(const std::string& text); // "" hides it
    void show_dot(bool on) { _dot.set_visible(on); }
    void redraw_marker() { _marker.redraw(); }

    // What only a finger can do.
    Signal<> prompt_tapped;
    Signal<> left; // for the station's window

private:
    struct KeyText {
        RichText* label;
        std::string shown;
    };
    void _suit_thumbs();
    KeyText _key_text(Control& parent, double size, const Color& color);
    static void _fill(KeyText& text, const std::string& wanted);
    void _draw_waypoint(Canvas& canvas) const;
    void _waypoint_text(Canvas& canvas, const Vec2& middle, const std::string& text, double size,
                        const Color& color) const;

    const StationInterior& _interior;
    const Camera& _camera;
    Label& _title;
    KeyText _hints;
    Panel& _prompt_panel;
    KeyText _prompt;
    Control& _dot;
    Control& _marker;
};

} // namespace kt
