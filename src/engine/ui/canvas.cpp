/*
 * Records drawing calls as a list of marks instead of drawing them. A mark holds its own area,
 * color and width, while points, colors, styles, textures and characters lie in shared arrays that
 * it refers to by index. Marks are therefore added together with their data, and all the arrays
 * are cleared at once. `texts` and `shapes` read the record back, moved, scaled and tinted by a
 * place.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

namespace kt {

void Canvas::rect(const Rect& area, const Color& color) {
    _marks.push_back({.kind = Kind::RECT, .area = area, .color = color});
}

void Canvas::frame(const Rect& area, const Color& color, double width) {
    _marks.push_back({.kind = Kind::FRAME, .area = area, .color = color, .width = width});
}

void Canvas::style(const Rect& area, const FlatStyle& style) {
    // A default style would show nothing, so it leaves no mark.
    if (style == FlatStyle()) return;
    // `extra` is the index that the style gets from the `push_back` below, so the size must be
    // read first.
    _marks.push_back(
        {.kind = Kind::STYLE, .extra = static_cast<uint32_t>(_styles.size()), .area = area, .color = style.background});
    _styles.push_back(style);
}

void Canvas::line(Vec2 from, Vec2 to, const Color& color, double width) {
    const Vec2 points[] = {from, to};
    polyline(points, color, width);
}

void Canvas::dashed_line(Vec2 from, Vec2 to, const Color& color, double width, double dash) {
    const double length = distance(Vec3(from, 0), Vec3(to, 0));
    // A dash of 0 would never advance the loop below.
    if (length <= 0 || dash <= 0) return;
    const Vec2 step = (to - from) / length;
    // Dashes and gaps are equally long, and the last dash is cut at the end: length 10 with dashes
    // of 4 draws 0 to 4 and 8 to 10.
    for (double at = 0; at < length; at += 2 * dash)
        line(from + step * at, from + step * std::min(at + dash, length), color, width);
}

void Canvas::_shape(Kind kind, size_t points, const Color& color, double width) {
    // Must run before the points are appended, because `first` is the present end of `_points`.
    // The caller then adds exactly `points` of them.
    _marks.push_back({.kind = kind,
                      .first = static_cast<uint32_t>(_points.size()),
                      .count = static_cast<uint32_t>(points),
                      .color = color,
                      .width = width});
}

void Canvas::polyline(std::span<const Vec2> points, const Color& color, double width) {
    if (points.size() < 2) return;
    _shape(Kind::LINE, points.size(), color, width);
    _points.insert(_points.end(), points.begin(), points.end());
}

void Canvas::arc(Vec2 center, double radius, double from, double to, int points, const Color& color, double width) {
    points = std::max(points, 2);
    _shape(Kind::LINE, static_cast<size_t>(points), color, width);
    // Both ends are included, so 3 points from 0 to a quarter turn lie an eighth of a turn apart.
    // At least 2 points keep the divisor above zero.
    const double step = (to - from) / (points - 1);
    const Vec2 turn(std::cos(step), std::sin(step));
    Vec2 out = Vec2(std::cos(from), std::sin(from)) * radius;
    for (int i = 0; i < points; ++i) {
        _points.push_back(center + out);
        // Turns the offset by one step as a rotation, which spares a sine and cosine per point.
        out = {out.x * turn.x - out.y * turn.y, out.x * turn.y + out.y * turn.x};
    }
}

void Canvas::circle(Vec2 center, double radius, int points, const Color& color, double width) {
    points = std::max(points, 3);
    // Stops one step short of the full turn, since the closed line joins the last point to the
    // first: 4 points lie at 0, 90, 180 and 270 degrees.
    arc(center, radius, 0, TAU * (points - 1) / points, points, color, width);
    _marks.back().closed = true;
}

void Canvas::disc(Vec2 center, double radius, const Color& color) {
    if (radius <= 0) return;
    _marks.push_back({.kind = Kind::DISC, .area = Rect{center.x, center.y, 0, 0}.grown(radius), .color = color});
}

void Canvas::polygon(std::span<const Vec2> points, const Color& color) {
    if (points.size() < 3) return;
    _shape(Kind::POLYGON, points.size(), color);
    _points.insert(_points.end(), points.begin(), points.end());
}

void Canvas::polygon(std::span<const Vec2> points, std::span<const Color> colors) {
    if (colors.empty()) return;
    const size_t before = _marks.size();
    polygon(points, colors.front());
    // Fewer than 3 points add no mark, and `back()` would then change an earlier one.
    if (_marks.size() == before) return;
    _marks.back().kind = Kind::BLEND;
    _marks.back().extra = static_cast<uint32_t>(_colors.size());
    // One color is stored per point. When there are too few, the last is repeated: 4 points with
    // colors A and B get A, B, B, B.
    for (size_t i = 0; i < points.size(); ++i) _colors.push_back(colors[std::min(i, colors.size() - 1)]);
}

void Canvas::texture(const TextureRef& texture, const Rect& area, const Color& tint) {
    if (!texture) return;
    _marks.push_back(
        {.kind = Kind::TEXTURE, .extra = static_cast<uint32_t>(_textures.size()), .area = area, .color = tint});
    _textures.push_back(texture);
}

void Canvas::text(Vec2 at, std::string_view text, double size, const Color& color, Align align, double width,
                  const Font& font) {
    _text(Kind::TEXT, at, text, size, color, 0, align, width, font);
}

void Canvas::text_outline(Vec2 at, std::string_view text, double size, const Color& color, double width, Align align,
                          double within) {
    // The mark keeps half the width: an outline of 4 is stored as 2.
    _text(Kind::OUTLINE, at, text, size, color, width / 2, align, within, Font::regular());
}

void Canvas::_text(Kind kind, Vec2 at, std::string_view text, double size, const Color& color, double width,
                   Align align, double within, const Font& font) {
    if (text.empty()) return;
    const double advance = font.width(text, size);
    // Alignment needs spare width. With 100 given and 60 used, `room_before` divides up the other
    // 40; a text that is too long, or has no width given, starts at `at`.
    if (within > advance) at.x += room_before(align, within - advance);
    // `first` and `count` are bytes in `_chars`, not letters. The area holds the start and the
    // measured width, with no height. The font is kept by address and must outlive the mark.
    _marks.push_back({.kind = kind,
                      .first = static_cast<uint32_t>(_chars.size()),
                      .count = static_cast<uint32_t>(text.size()),
                      .area = {at.x, at.y, advance, 0},
                      .color = color,
                      .width = width,
                      .size = size,
                      .font = &font});
    _chars += text;
}

void Canvas::clip(const Rect& area) { _marks.push_back({.kind = Kind::CLIP, .area = area}); }

void Canvas::clear() {
    // Marks index into the other arrays, so none of them may be emptied alone.
    _marks.clear();
    _points.clear();
    _colors.clear();
    _styles.clear();
    _textures.clear();
    _chars.clear();
}

std::vector<Canvas::Text> Canvas::texts(const CanvasPlace& place) const {
    std::vector<Text> texts;
    for (const Mark& mark : _marks) {
        // Outlines are left out, so a text drawn with one is listed once.
        if (mark.kind != Kind::TEXT) continue;
        // Scaled first, then moved: a text at 10, 5 with scale 2 and origin 100, 50 lands at 120,
        // 60.
        texts.push_back({_chars.substr(mark.first, mark.count), place.origin + mark.area.position() * place.scale,
                         mark.size * place.scale, mark.color * place.tint});
    }
    return texts;
}

std::vector<Canvas::Shape> Canvas::shapes(const CanvasPlace& place) const {
    std::vector<Shape> shapes;
    for (const Mark& mark : _marks) {
        Shape shape{Shape::RECT, mark.area, mark.color * place.tint};
        switch (mark.kind) {
        // These are no shapes, and `continue` goes on to the next mark. A recorded clip doesn't
        // shrink the bounds of the shapes after it.
        case Kind::CLIP:
        case Kind::TEXT:
        case Kind::OUTLINE: continue;
        case Kind::RECT: break;
        case Kind::FRAME: shape.kind = Shape::FRAME; break;
        case Kind::DISC: shape.kind = Shape::POLYGON; break;
        case Kind::STYLE: shape.kind = Shape::STYLE; break;
        case Kind::TEXTURE: shape.kind = Shape::TEXTURE; break;
        case Kind::LINE:
        case Kind::POLYGON:
        case Kind::BLEND:
            shape.kind = mark.kind == Kind::LINE ? Shape::LINE : Shape::POLYGON;
            // These marks have no area, so the bounds come from their points: 2, 3 and 12, 7 give
            // a 10x4 box at 2, 3. Line width isn't added. The first point exists, since shorter
            // lists were never recorded.
            Vec2 least = _points[mark.first], most = least;
            for (const Vec2& point : std::span(_points).subspan(mark.first, mark.count))
                least = glm::min(least, point), most = glm::max(most, point);
            shape.bounds = {least.x, least.y, most.x - least.x, most.y - least.y};
        }
        const Vec2 at = place.origin + shape.bounds.position() * place.scale;
        shape.bounds = {at.x, at.y, shape.bounds.w * place.scale, shape.bounds.h * place.scale};
        shapes.push_back(shape);
    }
    return shapes;
}

} // namespace kt
