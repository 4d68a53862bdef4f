#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Hud;
class SpaceObject;

// Where an object stands on the screen.
struct BracketHit {
    Vec2 at{0};
    Ref<SpaceObject> object;
    double distance = 0; // units between its surface and the player's ship
};

// A name beside a bracket. Low ranks find their place first, and among equals the nearest.
struct BracketLabel {
    static constexpr int ALWAYS = 0, AIMED_AT = 1, PLACE = 2; // ranks; the first is drawn even over others

    Vec2 at{0}; // the left end of its baseline
    double width = 0;
    int rank = ALWAYS;
    double distance = 0;
    std::string text;
    Color color;
    uint64_t object = 0; // its id
};

// Marks and names over the objects in space: what they are, whose side they are on, and which are aimed at.
class Brackets : public Control {
public:
    explicit Brackets(Hud& hud);

    // What the last drawing shows at a point: the object with the nearest bracket, the nearest body there, or the one
    // whose name it is. A thumb that meets none gets the nearest bracket around it.
    SpaceObject* pick(const Vec2& at) const;
    const std::vector<BracketHit>& hits() const { return _hits; }
    std::vector<Rect> names() const; // the areas of those that it shows

    static constexpr double REACH = 16, THUMB_REACH = 36; // pixels around a bracket in which it is hit
    static SpaceObject* pick_bracket(std::span<const BracketHit> hits, const Vec2& at, double reach = REACH);
    static SpaceObject* pick_body(std::span<const BracketHit> hits, const Vec3& eye, const Vec3& direction);
    // Sorts the labels and moves them down until none covers another. Drops those that find no place.
    static void place_labels(std::vector<BracketLabel>& labels);

protected:
    void update(double delta) override;
    void draw(Canvas& canvas) override;

private:
    SpaceObject* _pick_name(const Vec2& at) const;
    void _find();
    void _find_covered();
    void _draw_aims(Canvas& canvas, const BracketHit& hit) const;
    void _add_label(const BracketHit& hit, const Color& color, int rank);

    Hud& _hud;
    std::vector<BracketHit> _hits; // of the last drawing
    std::vector<BracketLabel> _labels, _last_labels;
    std::vector<Rect> _covered; // by the HUD's own panels
    Rect _own_ship; // where the player's ship is seen
};

} // namespace kt
