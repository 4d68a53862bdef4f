/*
 * Places children row by row in columns, each as wide as its widest child and each row as high as
 * its highest. `_lines` gathers these sizes for both the minimum and the arrangement, and both
 * passes skip children that take no room, so their cells agree.
 */
#include "engine/ui/grid.h"

#include <numeric>

namespace kt {

Grid::Grid(int columns, double gap_x, double gap_y) : columns(this, columns), gap_x(this, gap_x), gap_y(this, gap_y) {
    _container = true;
    mouse = MouseFilter::PASS;
}

Grid::Lines Grid::_lines() const {
    Lines lines;
    // At least one column, as the count divides below.
    const size_t count = std::max<int>(columns, 1);
    size_t i = 0;
    for (const Control* child : controls()) {
        if (!child->takes_room()) continue;
        const size_t column = i % count, row = i / count;
        // Columns come into being when a child reaches them: three children in a grid of five make
        // three widths and two gaps.
        if (column >= lines.widths.size()) lines.widths.push_back(0), lines.expands.push_back(false);
        if (row >= lines.heights.size()) lines.heights.push_back(0);
        const Vec2 least = child->minimum_size();
        lines.widths[column] = std::max(lines.widths[column], least.x);
        lines.heights[row] = std::max(lines.heights[row], least.y);
        if (child->expand) lines.expands[column] = true;
        ++i;
    }
    return lines;
}

static double sum(const std::vector<double>& sizes, double gap) {
    // The empty case goes first because `size() - 1` would wrap around.
    return sizes.empty() ? 0 : std::accumulate(sizes.begin(), sizes.end(), (sizes.size() - 1) * gap);
}

Vec2 Grid::content_minimum() const {
    const Lines lines = _lines();
    return {sum(lines.widths, gap_x), sum(lines.heights, gap_y)};
}

void Grid::arrange() {
    Lines lines = _lines();
    if (lines.widths.empty()) return;
    const double spare = rect().w - sum(lines.widths, gap_x);
    const auto expanding = std::ranges::count(lines.expands, true);
    // Expanding columns share the spare width equally. With 30 and 50, a gap of 4 and a width of
    // 200, 116 are spare, so two of them become 88 and 108.
    for (size_t i = 0; i < lines.widths.size(); ++i)
        if (lines.expands[i] && spare > 0) lines.widths[i] += spare / static_cast<double>(expanding);
    size_t column = 0, row = 0;
    double x = 0, y = 0;
    for (Control* child : controls()) {
        if (!child->takes_room()) continue;
        const double room = lines.heights[row];
        const double height = child->align == Align::FILL ? room : child->minimum_size().y;
        const double from = room_before(child->align, room - height);
        place(*child, {x, y + from, lines.widths[column], height});
        x += lines.widths[column] + gap_x;
        // Compared with the columns in use, the same count that `_lines` filled.
        if (++column < lines.widths.size()) continue;
        column = 0;
        x = 0;
        y += lines.heights[row++] + gap_y;
    }
}

} // namespace kt
