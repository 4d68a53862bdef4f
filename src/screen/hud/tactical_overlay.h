#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "screen/core/screen_part.h"

namespace kt {

class Camera;
class Canvas;
class Control;
class LabelPlaces;
class Ship;

// Range rings around the player's ship, in the plane through it: what its weapons, lasers and locks reach.
class TacticalOverlay : public ScreenPart {
public:
    explicit TacticalOverlay(Hud& hud);

    bool enabled = false; // kept for every later start
    void toggle();
    void set_enabled(bool on);

    struct Ring {
        double radius;
        Color color;
        bool dashed;
        std::string label;
    };
    static std::vector<Ring> rings_for(const Ship& ship); // the smallest first

protected:
    void update(double delta) override;

private:
    bool _is_active() const;
    void _draw(Canvas& canvas) const;
    void _draw_ring(Canvas& canvas, const Camera& camera, const Ring& ring) const;
    // False where there is no room for it that is clear of the avoided areas.
    bool _draw_label(Canvas& canvas, const Camera& camera, const Ring& ring, double angle, LabelPlaces& labels,
                     std::span<const Rect> avoided = {}) const;
    void _draw_compass(Canvas& canvas, const Camera& camera, double radius, const LabelPlaces& labels) const;
    Vec3 _at(double angle, double radius) const; // a point on a ring

    Control* _face;
    std::vector<Ring> _rings;
    double _refresh_in = 0; // seconds
};

} // namespace kt
