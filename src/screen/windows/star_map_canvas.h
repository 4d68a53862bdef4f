#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Hud;
class SpaceGame;
struct RegionDef;
struct SystemDef;

// The drawn galaxy, to drag and to zoom. Map units are those of the schematic view, in which systems are evenly spaced;
// the other one shows them where they really are.
class StarMapCanvas : public Control {
public:
    explicit StarMapCanvas(const Hud& hud);

    static constexpr double LEAST_ZOOM = 0.8, MOST_ZOOM = 14, OPEN_ZOOM = 3.6;
    double zoom = 0; // 0 until the map was opened
    Vec2 center{0}; // the map point in its middle
    std::string_view hovered, selected; // systems, "" for none
    bool shows_pilots = true;

    bool true_scale() const { return _true_scale; }
    void set_true_scale(bool on);
    void focus(std::string_view system); // in the middle, and near enough to read its neighbours' names
    void show_galaxy(); // all of it

    Vec2 to_canvas(const Vec2& map) const;
    Vec2 to_map(const Vec2& canvas) const;
    const SystemDef* system_at(const Vec2& canvas) const; // null where there is none
    std::map<std::string, int, std::less<>> pilot_counts() const; // by system; none while they are switched off

    Signal<const SystemDef*, MouseButton> clicked; // null beside all systems
    Signal<> hover_changed;

protected:
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_hover(bool on) override;
    void on_press_lost() override { _pressed = false; }

private:
    struct Name { // of a system, waiting for a place
        const SystemDef* system;
        Vec2 at; // its dot
        double edge; // from there to the outermost ring around it
        int priority; // 0 is always written
    };
    struct Line {
        Vec2 from, to;
        double weight; // how much a name is in its way
    };

    Vec2 _pos(const SystemDef& system) const;
    Vec2 _region_label(const RegionDef& region) const;
    Rect _bounds() const; // of the whole galaxy, in map units
    double _scale() const; // canvas units a map unit
    void _zoom(double factor, const Vec2& at);
    void _point(const Vec2& at);

    void _draw_links(Canvas& canvas, const Rect& seen);
    void _draw_way(Canvas& canvas);
    void _draw_distances(Canvas& canvas, const Rect& seen) const;
    void _draw_regions(Canvas& canvas, const Rect& seen);
    void _draw_systems(Canvas& canvas, const Rect& seen);
    void _draw_legend(Canvas& canvas) const;
    void _draw_names(Canvas& canvas, std::vector<Name>& names);
    std::optional<Rect> _clearest(std::span<const Rect> places) const;
    bool _names_all() const; // near enough to write every name
    int _priority(std::string_view system) const;

    const Hud& _hud;
    const SpaceGame& _game;
    bool _true_scale = false;
    mutable Rect _galaxy; // without a size until somebody asks
    mutable std::map<std::string_view, Vec2> _labels; // of regions at their true places
    // Of the drawing under way: where the systems of the table lie, and which areas have a name.
    std::vector<Vec2> _places;
    std::vector<Rect> _written;
    std::vector<Line> _lines; // links and the route
    std::vector<std::string_view> _in_reach; // of the jump drive
    bool _pressed = false, _dragged = false;
    Vec2 _press{0};
};

} // namespace kt
