#pragma once

#include "engine/ui/control.h"

namespace kt {

class LabelPlaces;
class SiteBeacon;
class SpaceGame;

// The plane of the star system with its places, the signals and the probes, which the player drags and resizes here.
class ProbeMap : public Control {
public:
    explicit ProbeMap(SpaceGame& game);

    int selected = -1; // uid of a site, -1 for none
    void fit(); // the whole system
    void fit_at_first(); // unless the player has chosen a view
    void center_on(const Vec2& place);
    static Color strength_color(double strength);

    Vec2 to_canvas(const Vec2& plane) const;

protected:
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_press_lost() override { _drag = Drag::NONE; }
    void on_size() override;

private:
    enum class Drag { NONE, PAN, PROBE, ALL };
    int _probe_at(const Vec2& at) const; // -1 where there is none
    void _press(const InputEvent& event);
    void _move(const Vec2& by);
    void _turn(const InputEvent& event);

    void _draw_name(Canvas& canvas, LabelPlaces& names, const Vec2& mark, std::string_view name,
                    const Color& color) const;
    void _draw_places(Canvas& canvas, LabelPlaces& names) const;
    void _draw_beacon(Canvas& canvas, LabelPlaces& names, const SiteBeacon& beacon) const;
    void _draw_signals(Canvas& canvas, LabelPlaces& names) const;
    void _draw_probes(Canvas& canvas) const;

    SpaceGame& _game;
    Vec2 _center{0};
    double _scale; // canvas units a unit of space
    bool _fitted = false; // the whole system is seen, and stays so in another size
    Drag _drag = Drag::NONE;
    int _held = -1; // the probe that is dragged
    Vec2 _pointer{-100, -100};
};

} // namespace kt
