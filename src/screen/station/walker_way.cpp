#include <algorithm>
#include <queue>
#include <unordered_map>

#include "screen/station/walker.h"

// The way on foot around whatever stands there.
namespace kt {

static constexpr double CELL = 0.5, SIGHT = 0.2; // metres between the places that are looked at
static constexpr double BESIDE = 1; // metres from a wall's face, at most, to where one can stand before it
static constexpr Vec2 WAYS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
static constexpr size_t MOST_CELLS = 40000; // a station has some 15,000

namespace {

struct Cell {
    int x = 0, y = 0; // from where the body stands
    bool operator==(const Cell&) const = default;
};
struct CellHash {
    size_t operator()(const Cell& cell) const { return static_cast<size_t>(cell.x) * 7919 + cell.y; }
};
struct Reached {
    Cell from;
    double length; // of the way so far
};
struct Open {
    double length; // of the whole way at best
    Cell cell;
    bool operator<(const Open& other) const { return length > other.length; } // the shortest comes first
};

} // namespace

bool Walker::_is_straight(const Vec2& from, const Vec2& to) const {
    const double steps = std::ceil(kt::length(to - from) / SIGHT);
    for (double i = 1; i <= steps; ++i)
        if (!_is_free(from + (to - from) * (i / steps))) return false;
    return true;
}

std::vector<Vec2> Walker::way_to(const Vec2& there) const {
    if (_is_straight(at, there)) return {there};
    const std::vector<Vec2> steps = _steps_to(there);
    std::vector<Vec2> way;
    Vec2 corner = at;
    for (size_t i = 1; i < steps.size(); ++i)
        if (!_is_straight(corner, steps[i])) way.push_back(corner = steps[i - 1]);
    if (!steps.empty()) way.push_back(steps.back());
    return way;
}

// The shortest way from cell to cell.
std::vector<Vec2> Walker::_steps_to(const Vec2& there) const {
    const auto place = [&](const Cell& cell) { return at + Vec2(cell.x, cell.y) * CELL; };
    const auto left = [&](const Cell& cell) { return kt::length(there - place(cell)); };
    Cell nearest;
    std::unordered_map<Cell, Reached, CellHash> reached{{nearest, {nearest, 0}}};
    std::priority_queue<Open> open;
    open.push({left(nearest), nearest});
    while (!open.empty() && left(nearest) > BESIDE && reached.size() < MOST_CELLS) {
        const Cell cell = open.top().cell;
        open.pop();
        if (left(cell) < left(nearest)) nearest = cell;
        for (const Vec2& way : WAYS) {
            const Cell next{cell.x + static_cast<int>(way.x), cell.y + static_cast<int>(way.y)};
            const double length = reached[cell].length + kt::length(way) * CELL;
            const auto known = reached.find(next);
            if (known == reached.end() ? !_is_free(place(next)) : known->second.length <= length) continue;
            reached[next] = {cell, length};
            open.push({length + left(next), next});
        }
    }

    std::vector<Vec2> steps;
    if (_is_straight(place(nearest), there)) steps.push_back(there);
    for (Cell cell = nearest; cell != Cell{}; cell = reached[cell].from) steps.push_back(place(cell));
    std::ranges::reverse(steps);
    return steps;
}

} // namespace kt
