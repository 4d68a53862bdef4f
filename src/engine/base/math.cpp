/*
 * Conversions, vector and orientation helpers, colours, rectangles and easing curves, all computed
 * from their arguments without shared state. Awkward input gets a defined result instead of
 * spreading NaN: `clamped_to_whole` limits what a whole number can't hold, and `unit_or_zero`
 * gives zero where a vector has no usable length. `look_along` and `any_perpendicular` compare
 * with that exact zero to choose a substitute.
 */
#include "engine/base/math.h"

#include <glm/geometric.hpp>
#include <limits>

namespace kt {

namespace {

// Casting a real that is out of range is undefined in C++, so the limits are tested before the
// cast. For int, 3e9 gives 2147483647, and -2.9 is cut to -2.
template <class Whole> Whole clamped_to_whole(double x) {
    if (std::isnan(x)) return 0;
    // The upper limit of 64 bits isn't a double: the next one up is, so everything from there on is too large.
    constexpr double limit = -static_cast<double>(std::numeric_limits<Whole>::min());
    if (x >= limit) return std::numeric_limits<Whole>::max();
    if (x <= -limit) return std::numeric_limits<Whole>::min();
    return static_cast<Whole>(x);
}

// The length is a root of squares, so it overflows for components around 1e200 and vanishes around
// 1e-200; both give zero, like NaN.
template <class Vec> Vec unit_or_zero(const Vec& v) {
    const double long_side = length(v);
    return long_side > 0 && std::isfinite(long_side) ? v / long_side : Vec(0);
}

// The value of a hexadecimal digit, -1 for anything else.
int hex_digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

} // namespace

int to_int(double x) { return clamped_to_whole<int>(x); }
long long to_int64(double x) { return clamped_to_whole<long long>(x); }

double length(const Vec3& v) { return glm::length(v); }
double length(const Vec2& v) { return glm::length(v); }
double distance(const Vec3& a, const Vec3& b) { return glm::length(b - a); }
Vec3 normalized(const Vec3& v) { return unit_or_zero(v); }
Vec2 normalized(const Vec2& v) { return unit_or_zero(v); }

Vec3 lerp(const Vec3& a, const Vec3& b, double t) { return a + (b - a) * t; }

// Builds the columns right, up and back of a rotation matrix. The nose is -z, so +z has to point
// backwards; with `up` along y and `back` along z, `right` comes out as x.
Quat look_along(const Vec3& direction, const Vec3& up) {
    const Vec3 back = -normalized(direction);
    // The real part comes first: this is no rotation.
    if (back == Vec3(0)) return {1, 0, 0, 0};
    Vec3 right = glm::cross(normalized(up), back);
    // The squared sine of the angle between the two: below about a millionth of a radian, or with
    // a zero `up`, the cross product gives no reliable direction.
    if (glm::dot(right, right) < 1e-12) right = any_perpendicular(back);
    right = normalized(right);
    return glm::normalize(glm::quat_cast(glm::dmat3(right, glm::cross(back, right), back)));
}

// The rightmost factor acts first. The turn about y comes last and so stays about the upright
// axis, whatever the other two are.
Quat rotation_deg(const Vec3& degrees) {
    return glm::angleAxis(radians(degrees.y), Vec3(0, 1, 0)) * glm::angleAxis(radians(degrees.x), Vec3(1, 0, 0)) *
           glm::angleAxis(radians(degrees.z), Vec3(0, 0, 1));
}

Quat slerp(const Quat& a, const Quat& b, double t) { return glm::normalize(glm::slerp(a, b, t)); }

Vec3 any_perpendicular(const Vec3& v) {
    // Takes an axis that `v` can't lie along, so the cross product vanishes for no ordinary vector
    // but zero. For (0, 0, 1) it is y, and the result is (-1, 0, 0).
    const Vec3 other = std::abs(v.x) < std::abs(v.y) ? Vec3(1, 0, 0) : Vec3(0, 1, 0);
    const Vec3 across = normalized(glm::cross(v, other));
    return across == Vec3(0) ? Vec3(0, 0, 1) : across;
}

Color Color::lerp(const Color& to, double f) const {
    // `kt::` is needed, because the member of the same name hides the function. `f` isn't clamped.
    return {kt::lerp(r, to.r, f), kt::lerp(g, to.g, f), kt::lerp(b, to.b, f), kt::lerp(a, to.a, f)};
}

Color Color::lightened(double f) const { return {kt::lerp(r, 1, f), kt::lerp(g, 1, f), kt::lerp(b, 1, f), a}; }
Color Color::darkened(double f) const { return {r * (1 - f), g * (1 - f), b * (1 - f), a}; }

std::string Color::html() const {
    std::string text = "#";
    for (const float channel : {r, g, b}) {
        // 0.5 becomes 128, written as "80".
        const int value = to_byte(channel);
        text += "0123456789abcdef"[value / 16];
        text += "0123456789abcdef"[value % 16];
    }
    return text;
}

Color Color::from_html(std::string_view text, const Color& fallback) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return fallback;
    // Alpha starts at 1, so six digits give an opaque colour.
    double channels[4] = {0, 0, 0, 1};
    for (size_t i = 0; i < text.size(); i += 2) {
        const int high = hex_digit(text[i]), low = hex_digit(text[i + 1]);
        // A single bad digit discards the whole text; no half-read colour gets out.
        if (high < 0 || low < 0) return fallback;
        channels[i / 2] = (high * 16 + low) / 255.0;
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

// The hue wraps around, so -0.25 equals 0.75. Each channel runs the same curve, shifted: for hue 0
// at full saturation and value, k is 5, 3 and 1, which gives 1, 0 and 0, pure red.
Color Color::from_hsv(double h, double s, double v, double a) {
    const auto channel = [&](double shift) {
        const double k = std::fmod(shift + (h - std::floor(h)) * 6, 6.0);
        return v - v * s * clamp01(std::min(k, 4 - k));
    };
    return {channel(5), channel(3), channel(1), a};
}

Color operator*(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Rect Rect::intersection(const Rect& o) const {
    // What lies within comes back to the last bit: callers compare, to ask whether it does.
    if (x <= o.x && y <= o.y && right() >= o.right() && bottom() >= o.bottom()) return o;
    const double left = std::max(x, o.x), top = std::max(y, o.y);
    // Where they don't meet the difference is negative and becomes 0: spans from 0 to 2 and from 5
    // to 6 give left 5 and width 0.
    return {left, top, std::max(0.0, std::min(right(), o.right()) - left),
            std::max(0.0, std::min(bottom(), o.bottom()) - top)};
}

double ease(Ease kind, double t) {
    t = clamp01(t);
    switch (kind) {
    case Ease::LINEAR: return t;
    case Ease::OUT_QUAD: return 1 - (1 - t) * (1 - t);
    case Ease::OUT_CUBIC: return 1 - (1 - t) * (1 - t) * (1 - t);
    // The curve itself ends at 1 - 2^-10, about 0.999, so the end is set to exactly 1.
    case Ease::OUT_EXPO: return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case Ease::SMOOTH: return t * t * (3 - 2 * t);
    }
    return t;
}

} // namespace kt
