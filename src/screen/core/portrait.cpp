/*
 * Paints a pilot's face from plain shapes, picked by the seven numbers of a look. `Portrait` keeps
 * the look and, at each drawing, centres a square in its control, clips to it and hands it to a
 * short-lived `Face`. `Face` turns the numbers into colours and shapes once, in its constructor,
 * and then paints from back to front, so that later shapes cover the edges of earlier ones. All
 * its coordinates are fractions of the square; `_at` alone turns them into places on the canvas.
 */
#include "screen/core/portrait.h"

#include <array>
#include <cmath>
#include <vector>

namespace kt {

using Palette = std::array<Color, 6>;

// `Palette` fixes six colours for each table, and `Face::index` wraps by the same six. A palette
// of another length needs both changed.
static constexpr Palette BACKDROPS{{{0.16, 0.2, 0.42},
                                    {0.42, 0.16, 0.1},
                                    {0.05, 0.06, 0.12},
                                    {0.1, 0.3, 0.22},
                                    {0.32, 0.14, 0.38},
                                    {0.24, 0.27, 0.3}}};
static constexpr Palette SKINS{{{0.96, 0.86, 0.8},
                                {0.92, 0.76, 0.64},
                                {0.8, 0.64, 0.48},
                                {0.7, 0.52, 0.36},
                                {0.5, 0.34, 0.24},
                                {0.34, 0.23, 0.17}}};
static constexpr Palette HAIRS{{{0.08, 0.07, 0.07},
                                {0.32, 0.2, 0.12},
                                {0.55, 0.22, 0.1},
                                {0.86, 0.72, 0.42},
                                {0.78, 0.8, 0.84},
                                {0.2, 0.8, 0.86}}};
static constexpr Palette EYES{
    {{0.55, 0.85, 1.0}, {1.0, 0.7, 0.25}, {0.35, 0.9, 0.5}, {0.75, 0.5, 1.0}, {1.0, 0.3, 0.2}, {0.7, 0.72, 0.75}}};
static constexpr Palette SUITS{{{0.14, 0.2, 0.36},
                                {0.45, 0.1, 0.1},
                                {0.26, 0.3, 0.16},
                                {0.18, 0.19, 0.21},
                                {0.78, 0.76, 0.7},
                                {0.08, 0.36, 0.38}}};
static constexpr Color METAL{0.62, 0.66, 0.7};

// Brings any number into 0 to count - 1, negative ones too: for -1 of 6 the remainder is -1, plus
// 6 is 5. `count` has to be above zero.
static int within(int option, int count) { return (option % count + count) % count; }

namespace {

// A look's number is cast to these, so their order decides what a number means, and how many there
// are has to agree with the 5 and 3 in the constructor of `Face`.
enum class Hair { SHAVED, CROPPED, LONG, CREST, HOOD };
enum class Implant { NONE, OCULAR, JAW_PLATE };

// Draws in a square whose sides are 1 long, y growing downwards.
class Face {
public:
    // Each option is wrapped, so a look may hold any number: a hair of -1 becomes 4, the hood.
    Face(Canvas& canvas, const Vec2& corner, double side, const PilotLook& look)
        : _canvas(canvas), _corner(corner), _side(side), _backdrop(BACKDROPS[index(look[0])]),
          _skin(SKINS[index(look[1])]), _hair(static_cast<Hair>(within(look[2], 5))),
          _hair_color(HAIRS[index(look[3])]), _eyes(EYES[index(look[4])]), _suit(SUITS[index(look[5])]),
          _implant(static_cast<Implant>(within(look[6], 3))) {}

    // The order matters: the suit covers the lower ends of hood and long hair, brows lie over the
    // hair, the implant over the eye, and the frame over whatever reaches the border.
    void draw() {
        _draw_backdrop();
        _draw_behind_head();
        _draw_suit();
        _draw_head();
        _draw_hair();
        for (const double x : {0.43, 0.57}) _draw_eye({x, 0.42});
        _line({{0.5, 0.45}, {0.49, 0.5}}, _skin.darkened(0.3), 0.008);
        _line({{0.465, 0.545}, {0.535, 0.545}}, _skin.darkened(0.45), 0.01);
        _draw_implant();
        // At least 1 wide, or the frame of a small portrait would fade: a side of 40 would give
        // 0.4.
        const double frame = std::max(0.01 * _side, 1.0);
        _canvas.frame({_corner.x, _corner.y, _side, _side}, _backdrop.lightened(0.3), frame);
    }

private:
    static constexpr int SEGMENTS = 28;
    static constexpr Vec2 HEAD{0.5, 0.42}, RADII{0.17, 0.215};

    static size_t index(int option) { return static_cast<size_t>(within(option, 6)); }
    // With the corner at (10, 0) and a side of 100, the middle of the head (0.5, 0.42) lands at
    // (60, 42).
    Vec2 _at(const Vec2& point) const { return _corner + point * _side; }

    // The points come by value, so they can be converted in place.
    void _shape(std::vector<Vec2> points, const Color& color) {
        for (Vec2& point : points) point = _at(point);
        _canvas.polygon(points, color);
    }
    // The width is a fraction of the side, too, but never thinner than 1: 0.008 of a side of 100
    // would be 0.8.
    void _line(std::vector<Vec2> points, const Color& color, double width) {
        for (Vec2& point : points) point = _at(point);
        _canvas.polyline(points, color, std::max(width * _side, 1.0));
    }
    // Gives one point more than there are segments, both ends included. As y grows downwards,
    // angles run clockwise: PI to TAU passes over the top, -PI / 2 to PI / 2 down the right side.
    static std::vector<Vec2> _arc(const Vec2& center, const Vec2& radii, double from, double to,
                                  int segments = SEGMENTS) {
        std::vector<Vec2> points;
        for (int i = 0; i <= segments; ++i) {
            const double angle = from + (to - from) * i / segments;
            points.push_back(center + Vec2(std::cos(angle), std::sin(angle)) * radii);
        }
        return points;
    }
    void _ellipse(const Vec2& center, const Vec2& radii, const Color& color) {
        _shape(_arc(center, radii, 0, TAU), color);
    }
    void _disc(const Vec2& center, double radius, const Color& color) {
        _canvas.disc(_at(center), radius * _side, color);
    }
    void _upper_half(const Vec2& center, const Vec2& radii) { _shape(_arc(center, radii, PI, TAU), _hair_color); }

    void _draw_backdrop() {
        _canvas.rect({_corner.x, _corner.y, _side, _side}, _backdrop.darkened(0.55));
        // The discs shrink from 0.5 to 0.15 around the same point, and their faint layers add up
        // to a glow that is brightest behind the head. The largest starts at y -0.08, above the
        // square.
        for (int k = 0; k < 6; ++k) _disc(HEAD, 0.5 - 0.07 * k, _backdrop.with_alpha(0.16));
        for (int k = 0; k < 16; ++k) _canvas.line(_at({0, k / 16.0}), _at({1, k / 16.0}), {1, 1, 1, 0.025}, 1);
    }
    void _draw_behind_head() {
        if (_hair == Hair::HOOD) _ellipse(HEAD + Vec2(0, 0.02), RADII * 1.45, _suit.darkened(0.25));
        if (_hair == Hair::LONG)
            _shape({{0.31, 0.36}, {0.69, 0.36}, {0.72, 0.72}, {0.28, 0.72}}, _hair_color.darkened(0.15));
    }
    void _draw_suit() {
        _shape({{0.08, 1}, {0.16, 0.76}, {0.38, 0.68}, {0.62, 0.68}, {0.84, 0.76}, {0.92, 1}}, _suit);
        _shape({{0.4, 0.68}, {0.6, 0.68}, {0.5, 0.84}}, _suit.darkened(0.35));
        _line({{0.2, 0.8}, {0.4, 0.7}, {0.5, 0.84}, {0.6, 0.7}, {0.8, 0.8}}, _suit.lightened(0.35), 0.012);
        _disc({0.26, 0.88}, 0.022, _eyes);
    }
    void _draw_head() {
        // The neck starts at 0.56, inside the head, which ends at 0.635; the head is painted over
        // it and hides the join.
        _shape({{0.44, 0.56}, {0.56, 0.56}, {0.56, 0.7}, {0.44, 0.7}}, _skin.darkened(0.2));
        _ellipse(HEAD, RADII, _skin);
        // A faint shadow on the right half of the face.
        _shape(_arc(HEAD + Vec2(0.06, 0.02), RADII * Vec2(0.55, 0.95), -PI / 2, PI / 2), {0, 0, 0, 0.08});
    }
    void _draw_hair() {
        switch (_hair) {
        case Hair::SHAVED: return;
        // Its top is at about 0.197, just above the skull's 0.205, so no skin shows over the hair.
        case Hair::CROPPED: return _upper_half(HEAD - Vec2(0, 0.04), RADII * Vec2(1.04, 0.85));
        case Hair::LONG:
            _upper_half(HEAD - Vec2(0, 0.035), RADII * Vec2(1.1, 0.95));
            _shape({{0.33, 0.38}, {0.37, 0.38}, {0.36, 0.6}, {0.31, 0.6}}, _hair_color);
            return _shape({{0.63, 0.38}, {0.67, 0.38}, {0.69, 0.6}, {0.64, 0.6}}, _hair_color);
        case Hair::CREST:
            return _shape({{0.46, 0.22}, {0.5, 0.15}, {0.54, 0.22}, {0.53, 0.33}, {0.47, 0.33}}, _hair_color);
        case Hair::HOOD:
            // Only a rim, a little more than half around: the hood itself is already behind the
            // head.
            return _line(_arc(HEAD + Vec2(0, 0.02), RADII * 1.2, 0.95 * PI, 2.05 * PI), _suit.lightened(0.2), 0.02);
        }
    }
    void _draw_eye(const Vec2& at) {
        // A shaved head has no hair to match, so its brows are a darker skin.
        const Color brow = (_hair == Hair::SHAVED ? _skin : _hair_color).darkened(0.35);
        _line({at + Vec2(-0.035, -0.04), at + Vec2(0.035, -0.045)}, brow, 0.014);
        _ellipse(at, {0.032, 0.014}, {0.95, 0.95, 0.95});
        _disc(at, 0.012, _eyes);
        _disc(at, 0.005, {0.05, 0.05, 0.08});
    }
    void _draw_implant() {
        // Sits on the right eye: `eye` has to stay the same point as the second one in `draw`.
        if (_implant == Implant::OCULAR) {
            const Vec2 eye(0.57, 0.42);
            _line(_arc(eye, Vec2(0.045), 0, TAU, 24), METAL, 0.014);
            _disc(eye, 0.014, {1.0, 0.25, 0.2});
            _line({eye + Vec2(0.045, 0), {0.67, 0.38}}, METAL, 0.01);
        } else if (_implant == Implant::JAW_PLATE) {
            _shape({{0.36, 0.48}, {0.45, 0.5}, {0.47, 0.6}, {0.4, 0.6}}, METAL);
            for (int k = 0; k < 3; ++k) _disc({0.41 + 0.018 * k, 0.53 + 0.02 * k}, 0.006, METAL.darkened(0.5));
        }
    }

    Canvas& _canvas;
    Vec2 _corner;
    double _side;
    Color _backdrop, _skin;
    Hair _hair;
    Color _hair_color, _eyes, _suit;
    Implant _implant;
};

} // namespace

Portrait::Portrait(const PilotLook& look, double size) : _pilot(look) {
    mouse = MouseFilter::PASS;
    align = Align::CENTER;
    set_custom_minimum(Vec2(size));
}

void Portrait::set_pilot(const PilotLook& look) {
    // An equal look costs no redraw, so callers may set it as often as they like.
    if (look == _pilot) return;
    _pilot = look;
    redraw();
}

void Portrait::draw(Canvas& canvas) {
    // A control of 100 by 60 gets a square of 60 that starts at x 20.
    const double side = std::min(size().x, size().y);
    const Vec2 corner = (size() - Vec2(side)) / 2.0;
    canvas.clip({corner.x, corner.y, side, side}); // the glow reaches further
    Face(canvas, corner, side, _pilot).draw();
}

} // namespace kt
