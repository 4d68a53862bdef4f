/*
 * Turns the marks recorded on a canvas into vertices, indices and commands of a draw list.
 * `Canvas::emit` walks the marks in order and hands each to a `Pen`, which holds the current clip,
 * so a clip mark acts on the marks after it. Rectangles, images and glyphs become quads that are
 * cut to the clip here; other shapes get soft edges from a rim of transparent vertices and leave
 * the cutting to their command. Either way `_use` must choose the command before indices are
 * added, since their count goes to the last command.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/ui/canvas.h"
#include "engine/ui/font_face.h"
#include "engine/ui/glyph_atlas.h"

namespace kt {

namespace {

// Red goes in the lowest byte and alpha in the highest, so `& 0xFFFFFF` elsewhere keeps a colour
// and makes it fully transparent. Adding 0.5 rounds: 0.5 * 255 + 0.5 is 128. Clamping keeps a
// component above 1 from spilling into the next byte.
uint32_t packed(const Color& color) {
    const auto byte = [](float f) { return static_cast<uint32_t>(std::clamp(f, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

// The cast cuts towards zero, so a negative fraction needs one less: -1.5 becomes -1, which is
// greater than -1.5, and the result is -2.
int floor_of(double x) {
    const int whole = static_cast<int>(x);
    return whole - (whole > x ? 1 : 0);
}

bool holds(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.right() <= outer.right() &&
           inner.bottom() <= outer.bottom();
}

// Whether every part of a line is upright or level.
bool is_straight(std::span<const Vec2> points) {
    for (size_t i = 1; i < points.size(); ++i)
        if (points[i].x != points[i - 1].x && points[i].y != points[i - 1].y) return false;
    return true;
}

// How far corners are rounded, in pixels: clockwise from the lower right one.
using Radii = std::array<double, 4>;

// Points on a circle of radius 1, clockwise on the screen from the right. Round shapes take every so many of them.
constexpr int QUARTER = 24, WHOLE = 4 * QUARTER;
// The first point stands again at the end, so `_turn` can read the last quarter up to index 96
// without wrapping round.
const std::array<Vec2, WHOLE + 1> CIRCLE = [] {
    std::array<Vec2, WHOLE + 1> points;
    for (int i = 0; i <= WHOLE; ++i) points[i] = {std::cos(TAU * i / WHOLE), std::sin(TAU * i / WHOLE)};
    return points;
}();

// Turns shapes into triangles. It works in pixels; only the finished vertices are in canvas units.
class Pen {
public:
    Pen(DrawList& list, const CanvasPlace& place)
        : _list(list), _place(place), _atlas(GlyphAtlas::instance()), _unit(1 / place.pixels),
          _pixels(place.scale * place.pixels) {
        clip(CanvasPlace::EVERYWHERE);
    }

    // `area` is in the units of the canvas that is drawn.
    void clip(const Rect& area) {
        const double scale = _place.scale, pixels = _place.pixels;
        // Each call starts from the place's clip and not from the last cut, so clips replace each
        // other and never reach outside the view's.
        Rect cut = _place.clip;
        if (area != CanvasPlace::EVERYWHERE) {
            const Vec2 at = _place.origin + area.position() * scale;
            cut = cut.intersection({at.x, at.y, area.w * scale, area.h * scale});
        }
        const Vec2 from = glm::round(cut.position() * pixels), to = glm::round((cut.position() + cut.size()) * pixels);
        _clip = {from.x, from.y, to.x - from.x, to.y - from.y};
    }

    double pixels(double length) const { return length * _pixels; }
    Vec2 pixels(const Vec2& point) const { return (_place.origin + point * _place.scale) * _place.pixels; }
    // Edges on whole pixels; what has a size keeps at least one pixel of it.
    Rect snapped(const Rect& area) const {
        const Vec2 from = pixels(area.position()), to = pixels(Vec2(area.right(), area.bottom()));
        Rect result{std::round(from.x), std::round(from.y), 0, 0};
        // An area from 10.6 to 11.2 rounds to 11 on both sides, yet its 0.6 pixels earn it a width
        // of 1. One from 10.1 to 10.3 is under 0.4 and vanishes.
        result.w = std::max(std::round(to.x) - result.x, to.x - from.x >= 0.4 ? 1.0 : 0.0);
        result.h = std::max(std::round(to.y) - result.y, to.y - from.y >= 0.4 ? 1.0 : 0.0);
        return result;
    }
    double snapped_width(double width) const { return width <= 0 ? 0 : std::max(1.0, std::round(pixels(width))); }

    void rect(const Rect& area, const Color& color) {
        // A region without size gives all four corners the same white texel, so the colour comes
        // out plain and cutting the quad can't shift it.
        _quad(nullptr, area, {GlyphAtlas::WHITE, GlyphAtlas::WHITE, 0, 0}, packed(color));
    }

    void image(const TextureRef& texture, const Rect& area, const Color& color) {
        _quad(&texture, area, {0, 0, 1, 1}, packed(color));
    }

    // Straight bars between its corners, and bends for those that are rounded. Nothing overlaps.
    void frame(const Rect& area, const Sides& width, const Color& color, const Radii& radii = {}) {
        const auto [low_right, low_left, top_left, top_right] = radii;
        const auto bar = [&](double x, double y, double end_x, double end_y) {
            if (end_x > x && end_y > y) rect({x, y, end_x - x, end_y - y}, color);
        };
        // A square corner belongs to the bar above or below.
        const auto top = [&](double radius) { return area.y + (radius > 0 ? radius : width.top); };
        const auto bottom = [&](double radius) { return area.bottom() - (radius > 0 ? radius : width.bottom); };
        bar(area.x + top_left, area.y, area.right() - top_right, area.y + width.top);
        bar(area.x + low_left, area.bottom() - width.bottom, area.right() - low_right, area.bottom());
        bar(area.x, top(top_left), area.x + width.left, bottom(low_left));
        bar(area.right() - width.right, top(top_right), area.right(), bottom(low_right));
        // Corner i bends from `sides[i]` to `sides[i + 1]`: the lower right one leads from the
        // right width to the bottom one. The right side stands again at the end for the last
        // corner.
        const double sides[] = {width.right, width.bottom, width.left, width.top, width.right};
        for (int i = 0; i < 4; ++i)
            if (radii[i] > 0) _bend(area, i, radii[i], sides[i], sides[i + 1], color);
    }

    // Convex. Half a pixel inside its edge a shape is full, half a pixel outside it is gone.
    template <class ColorAt> void polygon(std::span<const Vec2> points, ColorAt color_at) {
        const size_t count = points.size();
        if (count < 3 || !_open(nullptr, _bounds(points, 1))) return;
        double area = 0;
        for (size_t i = 0; i < count; ++i) {
            const Vec2 &a = points[i], &b = points[(i + 1) % count];
            area += a.x * b.y - b.x * a.y;
        }
        // `_corner` points left of the way. With y downwards that is outside for a clockwise
        // shape, whose `area` is positive; the other direction flips the sign, so points may come
        // either way round. The 0.5 makes the rim one pixel wide.
        const double side = area < 0 ? -0.5 : 0.5;
        const uint32_t first = _next();
        for (size_t i = 0; i < count; ++i) {
            const Vec2 out = _corner(points[(i + count - 1) % count], points[i], points[(i + 1) % count]) * side;
            const uint32_t color = color_at(i);
            _vertex(points[i] - out, color);
            _vertex(points[i] + out, color & 0xFFFFFF);
        }
        _fill(first);
    }

    void disc(const Vec2& center, double radius, const Color& color) {
        if (!_open(nullptr, Rect{center.x, center.y, 0, 0}.grown(radius + 1))) return;
        int step = 1; // as coarse as nobody sees: a tenth of a pixel off
        // Each divisor goes into 96 evenly, so the ring closes with equal parts, and the coarsest
        // that passes wins. Radius 4 needs more than 14 points: 96 / 6 = 16 passes, 96 / 8 = 12
        // doesn't, so every sixth point is taken.
        for (const int coarser : {2, 3, 4, 6, 8})
            if (WHOLE / coarser > 7 * std::sqrt(radius)) step = coarser;
        const uint32_t full = packed(color), first = _next();
        for (int i = 0; i < WHOLE; i += step) {
            // Below a radius of half a pixel the inner ring shrinks to the centre; a negative
            // radius would turn it inside out.
            _vertex(center + CIRCLE[i] * std::max(radius - 0.5, 0.0), full);
            _vertex(center + CIRCLE[i] * (radius + 0.5), full & 0xFFFFFF);
        }
        _fill(first);
    }

    // Points and width are in the units of the canvas that is drawn.
    void line(std::span<const Vec2> points, bool closed, double width, const Color& color) {
        const bool straight = is_straight(points);
        if (straight && points.size() == 2) return rect(_bar(points[0], points[1], width), color);
        _path.clear();
        for (const Vec2& point : points) _path.push_back(pixels(point));
        if (!straight) return _line(_path, closed, pixels(width), color);
        // The middle of an odd width must lie on a pixel's centre, that of an even width between
        // two pixels: a width of 1 puts 10.7 at 10.5 and fills pixel 10, a width of 2 puts it at
        // 10 and fills 9 and 10.
        const double half = std::fmod(snapped_width(width), 2) / 2;
        for (Vec2& point : _path) point = glm::floor(point) + half;
        _line(_path, closed, snapped_width(width), color);
    }

    void style(const Rect& area, const FlatStyle& style, const Color& tint) {
        const Sides border(snapped_width(style.border.left), snapped_width(style.border.top),
                           snapped_width(style.border.right), snapped_width(style.border.bottom));
        const Color background = style.background * tint, line = style.border_color * tint;
        // A rounded corner is at least as large as the border that runs through it.
        const double most = std::floor(std::min(area.w, area.h) / 2);
        // Rounds the wanted radius; under one pixel the corner stays square. The limit of half the
        // shorter side keeps neighbouring corners from overlapping: an area of 40 by 11 pixels
        // allows 5.
        const auto radius = [&](double wanted, double side, double other) {
            const double pixels = std::round(this->pixels(wanted));
            return pixels < 1 ? 0 : std::min(std::max({pixels, side, other}), most);
        };
        const Radii radii{radius(style.radius.bottom_right, border.right, border.bottom),
                          radius(style.radius.bottom_left, border.bottom, border.left),
                          radius(style.radius.top_left, border.left, border.top),
                          radius(style.radius.top_right, border.top, border.right)};
        if (style.fill && background.a > 0) {
            const uint32_t color = packed(background);
            if (radii == Radii{})
                rect(area, background);
            else
                polygon(_rounded(area, radii), [&](size_t) { return color; });
        }
        if (line.a > 0 && border.sum() != Vec2(0)) frame(area, border, line, radii);
    }

    void text(const Vec2& at, const GlyphRun& run, double size, double outline, const Color& color) {
        const uint32_t packed_color = packed(color);
        const double baseline = std::round(at.y), reach = 2 * size + outline;
        const Rect whole{at.x - reach, baseline - reach, run.advance * size + 2 * reach, 2 * reach};
        if (!whole.overlaps(_clip)) return;
        const Rect seen = _clip.intersection(whole);
        const FontFace* face = nullptr;
        GlyphAtlas::Set* set = nullptr;
        int page = -1;
        for (const Glyph& glyph : run.glyphs) {
            if (!glyph.face) continue;
            if (glyph.face != face) {
                face = glyph.face;
                set = &_atlas.set(*face, size, outline);
                page = -1; // the pages may be new ones
            }
            // Rounds to the nearest quarter of a pixel; the shift and mask below rely on `SHIFTS`
            // being 4. An x of 10.3 gives 41, so column 10 and the glyph drawn a quarter to the
            // right. With -0.3 it is -1, so column -1 and quarter 3, which is -0.25.
            const int quarters = floor_of((at.x + glyph.x * size) * GlyphAtlas::SHIFTS + 0.5);
            const int column = quarters >> 2;
            const GlyphAtlas::Slot& slot = set->get(glyph.index, quarters & 3);
            if (slot.width == 0) continue;
            if (slot.page != page) {
                page = slot.page;
                _use(&_atlas.page(page), seen, CanvasPlace::EVERYWHERE);
            }
            constexpr float PAGE = GlyphAtlas::PAGE_SIZE;
            const double y = baseline + (glyph.y == 0 ? 0 : std::round(glyph.y * size)) - slot.top;
            _put_quad({static_cast<double>(column + slot.left), y, static_cast<double>(slot.width),
                       static_cast<double>(slot.height)},
                      {slot.x / PAGE, slot.y / PAGE, slot.width / PAGE, slot.height / PAGE}, packed_color);
        }
    }

private:
    uint32_t _next() const { return static_cast<uint32_t>(_list.vertices.size()); }
    void _vertex(const Vec2& at, uint32_t color) {
        _list.vertices.push_back({static_cast<float>(at.x * _unit), static_cast<float>(at.y * _unit), GlyphAtlas::WHITE,
                                  GlyphAtlas::WHITE, color});
    }
    // Makes room for so many triangles, which are put there one after the other.
    uint32_t* _triangles(uint32_t count) {
        const size_t before = _list.indices.size();
        _list.indices.resize(before + 3 * count);
        // The last command gets the count, so `_use` has to run first. The returned pointer holds
        // only until the indices grow again, so it is filled at once.
        _list.commands.back().index_count += 3 * count;
        return _list.indices.data() + before;
    }
    static void _triangle(uint32_t*& to, uint32_t a, uint32_t b, uint32_t c) { *to++ = a, *to++ = b, *to++ = c; }

    void _quad(const TextureRef* texture, const Rect& area, const Rect& region, uint32_t color) {
        if (area.w <= 0 || area.h <= 0 || !area.overlaps(_clip)) return;
        // No clip is asked for, as `_put_quad` cuts the corners itself; that lets rectangles and
        // glyphs under different clips share a command.
        _use(texture, _clip.intersection(area), CanvasPlace::EVERYWHERE);
        _put_quad(area, region, color);
    }

    // An upright or level line on whole pixels, or it would be two faint ones.
    Rect _bar(const Vec2& from, const Vec2& to, double width) const {
        const Vec2 least = glm::min(from, to), size = glm::max(from, to) - least;
        const bool upright = size.x == 0;
        Rect bar = upright ? Rect{least.x - width / 2, least.y, width, size.y}
                           : Rect{least.x, least.y - width / 2, size.x, width};
        // The width is set again after snapping, or it would depend on the place: 1.4 pixels from
        // 10.1 to 11.5 would round to 2, from 10.0 to 11.4 to 1.
        bar = snapped(bar);
        (upright ? bar.w : bar.h) = snapped_width(width);
        return bar;
    }

    void _line(std::span<const Vec2> points, bool closed, double width, const Color& color) {
        const size_t count = points.size();
        if (!_open(nullptr, _bounds(points, std::max(width, 1.0) + 1))) return;
        const uint32_t first = _next();
        for (size_t i = 0; i < count; ++i) {
            const Vec2& at = points[i];
            const Vec2& before = i > 0 ? points[i - 1] : closed ? points[count - 1] : at;
            const Vec2& after = i + 1 < count ? points[i + 1] : closed ? points[0] : at;
            // A negative product is a turn of more than 90 degrees. Two crosses on the same point,
            // one square to each part, take the place of a long spike, and `_join_crosses` fills
            // the wedge between them.
            if (before != at && after != at && glm::dot(at - before, after - at) < 0) { // sharp: the corner is cut off
                _cross(at, _corner(before, at, at), width, color);
                _cross(at, _corner(at, at, after), width, color);
            } else {
                _cross(at, _corner(before, at, after), width, color);
            }
        }
        _join_crosses(first, closed);
    }

    // Cut here where it leaves the clip, so it needs no command of its own.
    void _put_quad(Rect area, Rect region, uint32_t color) {
        if (!holds(_clip, area)) {
            const Rect part = area.intersection(_clip);
            if (part.w <= 0 || part.h <= 0) return;
            // The region is cut in the same proportion: if a quad 10 wide loses its first 4
            // pixels, the region starts 0.4 of its width later and keeps 0.6 of it.
            region = {region.x + region.w * (part.x - area.x) / area.w,
                      region.y + region.h * (part.y - area.y) / area.h, region.w * part.w / area.w,
                      region.h * part.h / area.h};
            area = part;
        }
        const auto x = static_cast<float>(area.x * _unit), x_end = static_cast<float>(area.right() * _unit);
        const auto y = static_cast<float>(area.y * _unit), y_end = static_cast<float>(area.bottom() * _unit);
        const auto u = static_cast<float>(region.x), u_end = static_cast<float>(region.right());
        const auto v = static_cast<float>(region.y), v_end = static_cast<float>(region.bottom());
        const uint32_t first = _next();
        const DrawVertex corners[] = {{x, y, u, v, color},
                                      {x_end, y, u_end, v, color},
                                      {x_end, y_end, u_end, v_end, color},
                                      {x, y_end, u, v_end, color}};
        _list.vertices.insert(_list.vertices.end(), std::begin(corners), std::end(corners));
        _list.indices.insert(_list.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        _list.commands.back().index_count += 6;
    }

    Rect _in_units(const Rect& pixels) const {
        return {pixels.x * _unit, pixels.y * _unit, pixels.w * _unit, pixels.h * _unit};
    }

    // False when nothing of the bounds, in pixels, can be seen.
    bool _open(const TextureRef* texture, const Rect& bounds) {
        // Callers stop on false before they add vertices or indices, which would land in another
        // command. Polygons and discs come with a margin of 1 pixel in `bounds`, so one that lies
        // within the clip still fits the 1.01 below, with 0.01 left for rounding, and asks for no
        // clip.
        if (!bounds.overlaps(_clip)) return false;
        // The faint outer half of an edge that lies on the clip's may stay.
        _use(texture, bounds, holds(_clip.grown(1.01), bounds) ? CanvasPlace::EVERYWHERE : _in_units(_clip));
        return true;
    }

    // Goes on with the last command if that gives the same picture.
    void _use(const TextureRef* texture, const Rect& bounds, const Rect& clip) {
        if (!_list.commands.empty()) {
            const DrawCommand& last = _list.commands.back();
            // Without a texture any atlas page will do for a plain colour, so a rectangle can join
            // the command of the text before it.
            const bool same_texture = texture ? last.texture == *texture : _atlas.is_page(last.texture.get());
            if (same_texture) {
                if (last.clip == clip) return;
                // A shape that asks for no clip may join a clipped command if it lies wholly
                // inside, as that clip takes nothing from it. Only the last command is tried, for
                // joining an earlier one would change what covers what.
                if (clip == CanvasPlace::EVERYWHERE && holds(last.clip, _in_units(bounds))) return;
            }
        }
        _list.commands.push_back(
            {texture ? *texture : _atlas.white_page(), clip, static_cast<uint32_t>(_list.indices.size()), 0});
    }

    static Rect _bounds(std::span<const Vec2> points, double margin) {
        Vec2 least = points[0], most = points[0];
        for (const Vec2& point : points) least = glm::min(least, point), most = glm::max(most, point);
        return Rect{least.x, least.y, most.x - least.x, most.y - least.y}.grown(margin);
    }

    // How the edge of a line of half-width 1 runs through a corner: to the left of the way on the screen.
    static Vec2 _corner(const Vec2& before, const Vec2& at, const Vec2& after) {
        // For a straight way the result is 1 long. At a right angle it is the square root of 2,
        // which moves both edges by 1: right, then down gives a sum of (1, -1), a `square` of 2
        // and (1, -1) again. A `square` below 1 is a turn of more than 120 degrees, where the
        // length stays at 2.
        Vec2 in = normalized(at - before), out = normalized(after - at);
        if (in == Vec2(0)) in = out;
        if (out == Vec2(0)) out = in;
        const Vec2 sum(in.y + out.y, -in.x - out.x);
        const double square = glm::dot(sum, sum);
        if (square < 1) return normalized(sum) * 2.0; // a sharp corner is cut off
        return sum * (2 / square);
    }

    // Four vertices across a line, whose edges are as soft as those of a polygon.
    void _cross(const Vec2& at, const Vec2& out, double width, Color color) {
        // Thinner than a pixel, a line keeps one pixel's width and pales instead: 0.25 wide draws
        // as 1 at a quarter of the alpha.
        if (width < 1) color.a *= static_cast<float>(width), width = 1;
        const uint32_t full = packed(color), gone = full & 0xFFFFFF;
        _vertex(at - out * ((width + 1) / 2), gone);
        _vertex(at - out * ((width - 1) / 2), full);
        _vertex(at + out * ((width - 1) / 2), full);
        _vertex(at + out * ((width + 1) / 2), gone);
    }

    // A convex shape from the vertices since `first`: by turns one inside its edge and one outside.
    void _fill(uint32_t first) {
        const uint32_t count = (_next() - first) / 2;
        // A fan of count - 2 triangles fills the inside and two per side make the rim: four
        // corners take 2 + 8 = 10, which is 3 * 4 - 2.
        uint32_t* to = _triangles(3 * count - 2);
        for (uint32_t i = 0; i < count; ++i) {
            const uint32_t a = first + 2 * i, b = i + 1 < count ? a + 2 : first;
            if (i > 0 && i + 1 < count) _triangle(to, first, a, b);
            _triangle(to, a, a + 1, b + 1);
            _triangle(to, a, b + 1, b);
        }
    }

    void _join_crosses(uint32_t first, bool closed) {
        // Two crosses are joined by three strips of two triangles: a soft edge, the full middle
        // and the other soft edge. An open line of 3 points without sharp corners has 2 joints and
        // 12 triangles.
        const uint32_t count = (_next() - first) / 4, joints = closed ? count : count - 1;
        uint32_t* to = _triangles(6 * joints);
        for (uint32_t i = 0; i < joints; ++i) {
            const uint32_t a = first + 4 * i, b = i + 1 < count ? a + 4 : first;
            for (uint32_t strip = 0; strip < 3; ++strip) {
                _triangle(to, a + strip, a + strip + 1, b + strip + 1);
                _triangle(to, a + strip, b + strip + 1, b + strip);
            }
        }
    }

    // Calls `put(out, part)` along a rounded corner, the finer the larger it is: `out` points away from its centre, and
    // `part` goes from 0 to 1.
    template <class Put> static void _turn(int corner, double radius, Put put) {
        // Each step divides 24, so the last call has a `part` of 1 and lands where the straight
        // side begins. A radius of 5 takes steps of 8, which makes 4 points.
        const int step = radius < 3 ? 12 : radius < 6 ? 8 : radius < 12 ? 4 : 2;
        for (int i = 0; i <= QUARTER; i += step) put(CIRCLE[corner * QUARTER + i], static_cast<double>(i) / QUARTER);
    }

    static Vec2 _center(const Rect& area, int corner, double radius) {
        // Corners count as in `Radii`: 0 and 3 are the right ones, 0 and 1 the lower ones. With a
        // radius of 0 this is the corner itself, which `_rounded` relies on.
        return {corner == 0 || corner == 3 ? area.right() - radius : area.x + radius,
                corner < 2 ? area.bottom() - radius : area.y + radius};
    }

    const std::vector<Vec2>& _rounded(const Rect& area, const Radii& radii) {
        // Fills the same `_path` that `line` uses, so the result holds only until the next call of
        // either.
        _path.clear();
        for (int i = 0; i < 4; ++i) {
            const Vec2 center = _center(area, i, radii[i]);
            if (radii[i] > 0)
                _turn(i, radii[i], [&](const Vec2& out, double) { _path.push_back(center + out * radii[i]); });
            else
                _path.push_back(center);
        }
        return _path;
    }

    // A corner of a frame: one side's width goes over into the next one's.
    void _bend(const Rect& area, int corner, double radius, double from, double to, const Color& color) {
        const Vec2 center = _center(area, corner, radius);
        // Two sides without width leave nothing to draw; with only one of them the bend fades out
        // towards the other.
        if ((from <= 0 && to <= 0) || !_open(nullptr, Rect{center.x, center.y, 0, 0}.grown(radius))) return;
        const uint32_t first = _next();
        _turn(corner, radius, [&](const Vec2& out, double part) {
            const double width = lerp(from, to, part);
            // The middle of the stroke moves inwards by half its width, so the outer edge stays on
            // the area's while the width changes: a radius of 8 puts it at 7 for a width of 2 and
            // at 6.5 for 3.
            _cross(center + out * (radius - std::max(width, 1.0) / 2), out, width, color);
        });
        _join_crosses(first, false);
    }

    DrawList& _list;
    const CanvasPlace& _place;
    GlyphAtlas& _atlas;
    double _unit; // canvas units in a pixel
    double _pixels; // pixels in a unit of the canvas that is drawn
    Rect _clip; // in whole pixels
    std::vector<Vec2> _path;
};

} // namespace

void Canvas::emit(DrawList& list, const CanvasPlace& place) const {
    if (_marks.empty() || place.tint.a <= 0) return;
    Pen pen(list, place);
    GlyphRun run;
    std::vector<Vec2> path;
    const auto points_of = [&](const Mark& mark) { return std::span(_points).subspan(mark.first, mark.count); };
    for (const Mark& mark : _marks) {
        const Color color = mark.color * place.tint;
        switch (mark.kind) {
        case Kind::CLIP: pen.clip(mark.area); break;
        case Kind::RECT: pen.rect(pen.snapped(mark.area), color); break;
        case Kind::FRAME: pen.frame(pen.snapped(mark.area), pen.snapped_width(mark.width), color); break;
        // A style carries colours of its own, so it gets the bare tint and multiplies it in
        // itself.
        case Kind::STYLE: pen.style(pen.snapped(mark.area), _styles[mark.extra], place.tint); break;
        case Kind::TEXTURE: pen.image(_textures[mark.extra], pen.snapped(mark.area), color); break;
        case Kind::TEXT:
        case Kind::OUTLINE:
            mark.font->shape(std::string_view(_chars).substr(mark.first, mark.count), run);
            pen.text(pen.pixels(mark.area.position()), run, pen.pixels(mark.size), pen.pixels(mark.width), color);
            break;
        // Handed on in the canvas's own units, since a line of two points is snapped as an area
        // from there.
        case Kind::LINE: pen.line(points_of(mark), mark.closed, mark.width, color); break;
        case Kind::DISC: pen.disc(pen.pixels(mark.area.center()), pen.pixels(mark.area.w / 2), color); break;
        case Kind::POLYGON:
        case Kind::BLEND:
            path.clear();
            for (const Vec2& point : points_of(mark)) path.push_back(pen.pixels(point));
            // Called once for each point. A blend reads the colour with the point's own number, so
            // it needs at least as many colours as points.
            pen.polygon(path, [&, one = packed(color)](size_t i) {
                return mark.kind == Kind::POLYGON ? one : packed(_colors[mark.extra + i] * place.tint);
            });
            break;
        }
    }
}

} // namespace kt
