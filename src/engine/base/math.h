#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>

// Vectors, orientations, colours and rectangles. Positions are double throughout: what crawls, 650,000 units
// from the centre, would stand still in 32-bit floats.
namespace kt {

using Vec2 = glm::dvec2;
using Vec3 = glm::dvec3;
using Quat = glm::dquat;

inline constexpr double PI = 3.14159265358979323846;
inline constexpr double TAU = 2 * PI;
inline constexpr Vec3 UP{0, 1, 0};
inline constexpr Vec3 FORWARD{0, 0, -1}; // where a nose points in its own frame

constexpr double radians(double degrees) { return degrees * PI / 180; }
constexpr double degrees(double radians) { return radians * 180 / PI; }
constexpr double lerp(double a, double b, double t) { return a + (b - a) * t; }
constexpr double clamp01(double x) { return x < 0 ? 0 : x > 1 ? 1 : x; }
// `from` moved towards `to` by at most `step`.
constexpr double move_toward(double from, double to, double step) {
    return std::abs(to - from) <= step ? to : from + (to > from ? step : -step);
}
// A share from 0 to 1 as a byte.
inline uint8_t to_byte(double share) { return static_cast<uint8_t>(std::lround(clamp01(share) * 255)); }
// A real as a whole number: cut towards zero, clamped to the range, 0 for what is no number.
int to_int(double x);
long long to_int64(double x);

double length(const Vec3& v);
double length(const Vec2& v);
double distance(const Vec3& a, const Vec3& b);
Vec3 normalized(const Vec3& v); // zero stays zero
Vec2 normalized(const Vec2& v);
Vec3 lerp(const Vec3& a, const Vec3& b, double t);

// The orientation whose nose points along `direction`. A direction along `up` takes another up vector; a zero
// direction gives no rotation.
Quat look_along(const Vec3& direction, const Vec3& up = UP);
// Rotations in degrees, applied z first, then x, then y.
Quat rotation_deg(const Vec3& degrees);
Quat slerp(const Quat& a, const Quat& b, double t);
// Any unit vector at a right angle to `v`.
Vec3 any_perpendicular(const Vec3& v);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(double r, double g, double b, double a = 1)
        : r(static_cast<float>(r)), g(static_cast<float>(g)), b(static_cast<float>(b)), a(static_cast<float>(a)) {}
    bool operator==(const Color&) const = default;

    Color with_alpha(double alpha) const { return {r, g, b, alpha}; }
    Color lerp(const Color& to, double f) const; // all four channels
    Color lightened(double f) const; // red, green and blue go f of the way to 1
    Color darkened(double f) const; // red, green and blue are multiplied by 1 - f
    // "#rrggbb"; the alpha is left out.
    std::string html() const;
    // Reads "#rrggbb" or "#rrggbbaa", with or without the "#"; anything else gives `fallback`.
    static Color from_html(std::string_view text, const Color& fallback);
    // Hue, saturation and value, each from 0 to 1.
    static Color from_hsv(double h, double s, double v, double a = 1);
};
Color operator*(const Color& a, const Color& b);

struct Rect {
    double x = 0, y = 0, w = 0, h = 0;

    bool operator==(const Rect&) const = default;
    Vec2 position() const { return {x, y}; }
    Vec2 size() const { return {w, h}; }
    Vec2 center() const { return {x + w / 2, y + h / 2}; }
    double right() const { return x + w; }
    double bottom() const { return y + h; }
    bool contains(const Vec2& p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    bool overlaps(const Rect& o) const { return x < o.right() && o.x < right() && y < o.bottom() && o.y < bottom(); }
    Rect grown(double by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    Rect intersection(const Rect& o) const; // empty where the two don't meet
};

// How a tween or an animation spends its time; `t` and the result run from 0 to 1.
enum class Ease { LINEAR, OUT_QUAD, OUT_CUBIC, OUT_EXPO, SMOOTH };
double ease(Ease kind, double t);

} // namespace kt
