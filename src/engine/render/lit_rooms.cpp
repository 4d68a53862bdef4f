/*
 * Turns boxes and plinths into meshes whose corners carry measured light. Each side of a box
 * becomes a grid: its cells are matched to the parts of the rooms, light is measured at the
 * corners, lines that interpolation can replace are left out, and the remaining rectangles go to
 * the piece for their part and look. These steps must run in this order, as each reads what the
 * last one stored. Plinths skip the grid and are built from rings of corners. Both kinds put their
 * geometry into the same `Pieces`, which are closed at the end.
 */
#include "engine/render/lit_rooms.h"

#include <algorithm>
#include <array>
#include <glm/gtc/packing.hpp>
#include <set>
#include <tuple>

#include "engine/render/mesh_shapes.h"

namespace kt {

namespace {

constexpr double STEP = 0.75; // between two corners, at the least
constexpr double LIFT = 0.04; // from a surface to where its light is measured
constexpr int LONGEST = 14; // steps between two corners, at most

// What falls on a corner; alpha is the share of the one lamp that may change.
void set_light(MeshVertex& vertex, const glm::vec4& light) {
    // Half floats can hold light brighter than 1; the lamp's share is kept in 8 bits, which span 0
    // to 1.
    vertex.r = glm::packHalf1x16(light.r), vertex.g = glm::packHalf1x16(light.g), vertex.b = glm::packHalf1x16(light.b);
    vertex.a = glm::packHalf1x16(1);
    vertex.lit = glm::packUnorm1x8(light.a);
}

// Whether light may pass for a straight change between two others.
bool is_between(const glm::vec4& light, const glm::vec4& a, const glm::vec4& b, float share) {
    // The allowance grows with the light: at 0.5 it is 0.058, in the dark 0.008. All four channels
    // must pass, the lamp's share included.
    const glm::vec4 off = glm::abs(light - glm::mix(a, b, share));
    return glm::all(glm::lessThan(off, light * 0.1f + 0.008f));
}

} // namespace

// What is built so far: a piece for each part and look.
class LitRooms::Pieces {
public:
    // Keys and pieces run in step. The reference holds until a later call adds a piece, which may
    // move the others.
    Piece& at(int part, int look) {
        for (size_t i = 0; i < _pieces.size(); ++i)
            if (_keys[i] == std::pair(part, look)) return _pieces[i];
        _keys.emplace_back(part, look);
        _pieces.push_back({.look = look});
        _pieces.back().geometry.holds_light = true;
        return _pieces.back();
    }
    // Indices are counted here because sides may add to a piece until the last one is built. The
    // pieces are moved out, so this works once.
    std::vector<Piece> finished() {
        for (Piece& piece : _pieces) {
            const auto count = static_cast<uint32_t>(piece.geometry.indices.size());
            piece.geometry.surfaces = {{0, count, nullptr, 0}};
        }
        return std::move(_pieces);
    }

private:
    std::vector<std::pair<int, int>> _keys;
    std::vector<Piece> _pieces;
};

// One side of a box, as a grid of corners.
class LitRooms::Side {
public:
    // The other two axes follow in cyclic order (2 and 0 for axis 1), so that across, along and
    // axis are right-handed. The winding in `_add` rests on this.
    Side(const LitRooms& rooms, const Box& box, int axis, bool upper)
        : _rooms(rooms), _box(box), _axis(axis), _across((axis + 1) % 3), _along((axis + 2) % 3), _upper(upper) {
        _normal[axis] = upper ? 1 : -1;
        _columns = _lines(_across);
        _rows = _lines(_along);
    }

    void build(Pieces& pieces) {
        _find_parts();
        // A buried side stops here, before any light is measured. So does a side without width,
        // which has no cells; `_needed` counts on at least two lines.
        if (std::ranges::all_of(_part, [](int part) { return part < 0; })) return;
        _find_light();
        const std::vector<size_t> columns = _needed(true), rows = _needed(false);
        for (size_t c = 0; c + 1 < columns.size(); ++c)
            for (size_t r = 0; r + 1 < rows.size(); ++r) _add(pieces, columns[c], columns[c + 1], rows[r], rows[r + 1]);
    }

private:
    // Where corners may be: at even steps, and wherever a part of the rooms ends.
    std::vector<double> _lines(int axis) {
        const double from = _box.bounds.min[axis], to = _box.bounds.max[axis];
        std::set<double> lines = {from, to};
        for (const Bounds& part : _rooms._parts) {
            if (!_touches(part)) continue;
            // Edges strictly inside the side are also noted in `_edges`, which makes `_needed`
            // keep their lines and `_beyond` look for a wall there.
            for (const double edge : {part.min[axis], part.max[axis]})
                if (edge > from && edge < to) lines.insert(edge), _edges[axis].insert(edge);
        }
        std::vector<double> result;
        for (const double line : lines) {
            if (!result.empty()) {
                const double begin = result.back();
                // A gap of 2 gets 3 steps of about 0.67; one of 0.3 rounds to 0 and is raised to a
                // single step.
                const int steps = std::max(static_cast<int>(std::lround((line - begin) / STEP)), 1);
                for (int i = 1; i < steps; ++i) result.push_back(begin + (line - begin) * i / steps);
            }
            result.push_back(line);
        }
        return result;
    }

    bool _touches(const Bounds& part) const {
        const double at = _upper ? _box.bounds.max[_axis] : _box.bounds.min[_axis];
        // The side may lie up to LIFT outside the part, but must overlap it by some area: sharing
        // just an edge is not enough.
        if (at < part.min[_axis] - LIFT || at > part.max[_axis] + LIFT) return false;
        for (const int axis : {_across, _along})
            if (part.max[axis] <= _box.bounds.min[axis] || part.min[axis] >= _box.bounds.max[axis]) return false;
        return true;
    }

    Vec3 _point(double across, double along) const {
        Vec3 point;
        point[_axis] = _upper ? _box.bounds.max[_axis] : _box.bounds.min[_axis];
        point[_across] = across, point[_along] = along;
        return point;
    }

    void _find_parts() {
        for (size_t c = 0; c + 1 < _columns.size(); ++c) {
            for (size_t r = 0; r + 1 < _rows.size(); ++r) {
                int part = -1;
                // A cell that pokes out of a wall anywhere is seen.
                for (const double x : {0.1, 0.5, 0.9})
                    for (const double y : {0.1, 0.5, 0.9})
                        if (part < 0)
                            part = _rooms._part_at(
                                _point(lerp(_columns[c], _columns[c + 1], x), lerp(_rows[r], _rows[r + 1], y)) +
                                _normal * LIFT);
                _part.push_back(part);
            }
        }
    }
    // Cells number one less than lines in each direction. With 5 row lines, cell (2, 1) is at 2 *
    // 4 + 1 = 9, while corner (2, 1) in `_light` is at 2 * 5 + 1 = 11.
    int _part_of(size_t column, size_t row) const { return _part[column * (_rows.size() - 1) + row]; }

    // At a corner the light is measured a little inside of the cells that are seen.
    void _find_light() {
        for (size_t c = 0; c < _columns.size(); ++c) {
            for (size_t r = 0; r < _rows.size(); ++r) {
                Vec2 inwards(0);
                int part = -1;
                for (const int x : {-1, 0}) {
                    for (const int y : {-1, 0}) {
                        const size_t column = c + x, row = r + y;
                        if (column >= _columns.size() - 1 || row >= _rows.size() - 1 || _part_of(column, row) < 0)
                            continue;
                        inwards += Vec2(x * 2 + 1, y * 2 + 1);
                        part = _part_of(column, row);
                    }
                }
                // Four seen cells cancel out and the corner is measured where it is. One seen cell
                // gives (1, 1), two side by side (2, 0), which is clamped: the shift is at most
                // 0.08 each way.
                const Vec2 to(std::clamp(inwards.x, -1.0, 1.0) * LIFT * 2, std::clamp(inwards.y, -1.0, 1.0) * LIFT * 2);
                const Vec3 point = _point(_columns[c] + to.x, _rows[r] + to.y) + _normal * LIFT;
                _light.push_back(part < 0 ? glm::vec4(-1) : _rooms._light_at(part, point, _normal));
            }
        }
    }
    // Lets `_needed` thin out columns and rows with the same code: `line` counts the lines being
    // thinned, `place` runs along them.
    const glm::vec4& _light_at(bool columns, size_t line, size_t place) const {
        return columns ? _light[line * _rows.size() + place] : _light[place * _rows.size() + line];
    }

    // The lines without which the light would look different.
    std::vector<size_t> _needed(bool columns) const {
        const std::vector<double>& lines = columns ? _columns : _rows;
        const std::set<double>& edges = _edges[columns ? _across : _along];
        const size_t places = columns ? _rows.size() : _columns.size();
        std::vector<size_t> needed = {0};
        for (size_t next = 2; next < lines.size(); ++next) {
            const size_t last = needed.back();
            bool straight = next - last <= LONGEST && !edges.contains(lines[next - 1]);
            for (size_t line = last + 1; straight && line < next; ++line) {
                // Taken from positions, not from line numbers, since the lines are unevenly
                // spaced.
                const double share = (lines[line] - lines[last]) / (lines[next] - lines[last]);
                for (size_t place = 0; straight && place < places; ++place) {
                    const glm::vec4 &a = _light_at(columns, last, place), &b = _light_at(columns, next, place),
                                    &light = _light_at(columns, line, place);
                    // Corners that nobody sees have no light to compare. A span may cross them if
                    // all three are unseen; a mix of seen and unseen ends it.
                    const bool known = a.r >= 0 && b.r >= 0 && light.r >= 0;
                    straight =
                        known ? is_between(light, a, b, static_cast<float>(share)) : a.r < 0 && b.r < 0 && light.r < 0;
                }
            }
            if (!straight) needed.push_back(next - 1);
        }
        needed.push_back(lines.size() - 1);
        return needed;
    }

    void _add(Pieces& pieces, size_t left, size_t right, size_t low, size_t high) {
        int part = -1;
        // The first seen cell decides the part for the whole rectangle; one with no seen cell is
        // left out.
        for (size_t c = left; c < right && part < 0; ++c)
            for (size_t r = low; r < high && part < 0; ++r) part = _part_of(c, r);
        if (part < 0) return;
        MeshGeometry& to = pieces.at(part, _box.look).geometry;
        const std::array<uint32_t, 4> own = {_corner(to, part, left, low), _corner(to, part, right, low),
                                             _corner(to, part, right, high), _corner(to, part, left, high)};
        // The shorter diagonal in terms of light: no zigzag runs along the edge of a shadow.
        const auto sum = [&](size_t c, size_t r) {
            const glm::vec4& light = _light[c * _rows.size() + r];
            return light.r + light.g + light.b;
        };
        // With sums of 3 at three corners and 0 at (right, high), the differences are 3 and 0: the
        // cut then runs between the two equal corners and the dark one has a triangle to itself.
        const bool turned = std::abs(sum(left, low) - sum(right, high)) > std::abs(sum(right, low) - sum(left, high));
        const uint32_t corners[2][6] = {{0, 1, 2, 0, 2, 3}, {0, 1, 3, 1, 2, 3}};
        // The lower side takes each triangle backwards, so that its winding agrees with a normal
        // that points the other way.
        for (int i = 0; i < 6; i += 3)
            for (const int k : {0, 1, 2}) to.indices.push_back(own[corners[turned][i + (_upper ? k : 2 - k)]]);
    }

    // Neighbours share it.
    uint32_t _corner(MeshGeometry& to, int part, size_t column, size_t row) {
        // The index offered is that of the vertex about to be added; if the key is known, the old
        // index stays. The part belongs to the key because each part has its own vertex list.
        const auto [known, is_new] =
            _made.emplace(std::tuple(part, column, row), static_cast<uint32_t>(to.vertices.size()));
        if (!is_new) return known->second;
        const Vec3 at = _point(_columns[column] + _beyond(column, row, true), _rows[row] + _beyond(column, row, false));
        MeshVertex& vertex = to.vertices.emplace_back(mesh_vertex(at, _normal, _picture_at(at, part)));
        // Unseen corners hold -1 and can still belong to a rectangle that is partly seen; they
        // count as black.
        set_light(vertex, glm::max(_light[column * _rows.size() + row], glm::vec4(0)));
        return known->second;
    }

    // A face that ends at another wall goes on a little way into it: no gap shows between them.
    double _beyond(size_t column, size_t row, bool across) const {
        const std::vector<double>& lines = across ? _columns : _rows;
        const size_t line = across ? column : row;
        const bool ends = line == 0 || line == lines.size() - 1;
        if (!ends && !_edges[across ? _across : _along].contains(lines[line])) return 0;
        for (const double way : {-0.02, 0.02}) {
            const Vec3 next = _point(_columns[column] + (across ? way : 0), _rows[row] + (across ? 0 : way));
            const bool outwards = line == 0 ? way < 0 : line == lines.size() - 1 ? way > 0 : true;
            // The place in front must be out of sight and the one just behind the surface solid.
            // Otherwise the face would stick out into the open.
            if (outwards && _rooms._part_at(next + _normal * LIFT) < 0 && _rooms.light.is_solid(next - _normal * 0.01))
                return way;
        }
        return 0;
    }

    // Upright on walls. Whole tiles are taken off: small numbers are exact.
    Vec2 _picture_at(const Vec3& at, int part) const {
        // With tiles of 4 and a part that begins at 101, 25 tiles go: a point at 103 gets 0.75
        // instead of 25.75. Only whole numbers are taken off, so a repeating picture still lines
        // up between parts.
        const Vec3 from = glm::floor(_rooms._parts[static_cast<size_t>(part)].min / _box.tile),
                   place = at / _box.tile - from;
        return _axis == 1 ? Vec2(place.x, place.z) : Vec2(_axis == 0 ? place.z : place.x, -place.y);
    }

    const LitRooms& _rooms;
    const Box& _box;
    const int _axis, _across, _along;
    const bool _upper; // the side at the box's larger end
    Vec3 _normal{0};
    std::vector<double> _columns, _rows;
    std::set<double> _edges[3]; // where parts of the rooms end within the side
    std::vector<int> _part; // of each cell
    std::vector<glm::vec4> _light; // of each corner; below 0 where nobody sees it
    std::map<std::tuple<int, size_t, size_t>, uint32_t> _made; // by part, column and row
};

void LitRooms::add_box(const Bounds& box, int look, double tile) { _boxes.push_back({box, look, tile}); }

void LitRooms::add_changing(const Vec3& at, double range) {
    // A lamp outside all parts is dropped, and a second one in the same part replaces the first.
    // The parts must be known by now, which the constructor sees to.
    const auto part = std::ranges::find_if(_parts, [&](const Bounds& each) { return _is_in(each, at); });
    if (part != _parts.end()) _changing[static_cast<int>(part - _parts.begin())] = {.at = at, .range = range};
}

bool LitRooms::_is_in(const Bounds& part, const Vec3& p) {
    for (int i = 0; i < 3; ++i)
        if (p[i] < part.min[i] || p[i] > part.max[i]) return false;
    return true;
}

int LitRooms::_part_at(const Vec3& point) const {
    // Borders count as inside, so a point may lie in two parts; the first in the list decides,
    // even if the point is solid there.
    for (size_t i = 0; i < _parts.size(); ++i)
        if (_is_in(_parts[i], point)) return light.is_solid(point) ? -1 : static_cast<int>(i);
    return -1;
}

glm::vec4 LitRooms::_light_at(int part, const Vec3& point, const Vec3& normal) const {
    const auto lamp = _changing.find(part);
    return {light.at(point, normal), lamp == _changing.end() ? 0 : light.from(lamp->second, point, normal).r};
}

void LitRooms::_build(const Round& plinth, Pieces& pieces) const {
    const auto& [at, top_radius, foot_radius, height] = plinth.shape;
    // Grows with the root of the radius, from 48 up: a foot of radius 4 still has 48 corners, one
    // of radius 9 has 72.
    const auto corners = static_cast<uint32_t>(std::max(24 * std::sqrt(foot_radius), 48.0));
    // The whole plinth goes to the part above the middle of its top, or to part 0 if nobody can
    // look there.
    const int part = std::max(_part_at(at + UP * (height + LIFT)), 0);
    MeshGeometry& to = pieces.at(part, plinth.look).geometry;
    const auto add_corner = [&](const Vec3& out, double radius, double up, const Vec3& normal) {
        const Vec3 point = at + out * radius + UP * up;
        MeshVertex& vertex = to.vertices.emplace_back(
            mesh_vertex(point, normal, Vec2(point.x - at.x, normal.y > 0.9 ? point.z - at.z : -up) / plinth.tile));
        set_light(vertex, _light_at(part, point + normal * LIFT, normal));
    };
    // Each ring has one corner more than `corners`, the last at the place of the first, so `i + 1`
    // needs no wrapping.
    const auto join = [&](uint32_t inner, uint32_t outer) {
        for (uint32_t i = 0; i < corners; ++i) {
            const uint32_t a = inner + i, b = outer + i;
            to.indices.insert(to.indices.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    };
    const int rings = std::max(static_cast<int>(top_radius / 1.2), 2);
    uint32_t last = 0;
    // With `rings` at 2, passes 0 to 2 make the top, 3 repeats its rim with the normals of the
    // side, and 4 is the foot. The two rims are not joined: they share their place, and separate
    // normals keep the edge sharp.
    for (int ring = 0; ring <= rings + 2; ++ring) {
        const auto first = static_cast<uint32_t>(to.vertices.size());
        for (uint32_t i = 0; i <= corners; ++i) {
            const double turn = i * TAU / corners;
            // The minus makes the ring run anticlockwise seen from above, so that the triangles of
            // `join` face up on the top and outwards on the side.
            const Vec3 out(std::cos(turn), 0, -std::sin(turn));
            // Square to the slope: with height 2 and a foot wider by 1, it leans 2 outwards for 1
            // up.
            const Vec3 side = normalized(out * height + UP * (foot_radius - top_radius));
            if (ring <= rings)
                add_corner(out, top_radius * ring / rings, height, UP);
            else
                add_corner(out, ring > rings + 1 ? foot_radius : top_radius, ring > rings + 1 ? 0 : height, side);
        }
        if (ring > 0 && ring != rings + 1) join(last, first);
        last = first;
    }
}

std::vector<LitRooms::Piece> LitRooms::build() const {
    Pieces pieces;
    // All six sides are tried; those that no part can see add nothing.
    for (const Box& box : _boxes)
        for (const int axis : {0, 1, 2})
            for (const bool upper : {false, true}) Side(*this, box, axis, upper).build(pieces);
    for (const Round& plinth : _plinths) _build(plinth, pieces);
    return pieces.finished();
}

} // namespace kt
