/*
 * Sets children side by side and starts a new line where the width runs out, like words in a text.
 * `_lines` does the breaking for both `content_minimum` and `arrange`, so at the same width the
 * height asked for matches the lines that are placed.
 */
#include "engine/ui/flow.h"

namespace kt {

Flow::Flow(double gap_x, double gap_y) : gap_x(this, gap_x), gap_y(this, gap_y) {
    _container = _width_matters = true;
    mouse = MouseFilter::PASS;
}

std::vector<Control*> Flow::_shown() const {
    std::vector<Control*> shown;
    for (Control* child : controls())
        if (child->takes_room()) shown.push_back(child);
    return shown;
}

std::vector<Flow::Line> Flow::_lines(const std::vector<Control*>& shown) const {
    const double width = rect().w;
    std::vector<Line> lines;
    for (size_t i = 0; i < shown.size(); ++i) {
        const Vec2 least = shown[i]->minimum_size();
        // At width 100 and gap 10, children of 40, 40 and 30 break before the third: 90 + 10 + 30
        // is 130. The 0.01 forgives rounding. Without a width yet, all share one line.
        if (lines.empty() || (width > 0 && lines.back().width + gap_x + least.x > width + 0.01)) {
            lines.push_back({i, 1, least.x, least.y});
            continue;
        }
        Line& line = lines.back();
        ++line.count;
        line.width += gap_x + least.x;
        line.height = std::max(line.height, least.y);
    }
    return lines;
}

Vec2 Flow::content_minimum() const {
    const auto shown = _shown();
    Vec2 least{0};
    // The widest child sets the minimum width, so each one fits on a line alone.
    for (const Control* child : shown) least.x = std::max(least.x, child->minimum_size().x);
    const auto lines = _lines(shown);
    for (const Line& line : lines) least.y += line.height;
    // The size is unsigned, so without the check no lines would count as a huge number of gaps.
    if (!lines.empty()) least.y += (lines.size() - 1) * gap_y;
    return least;
}

void Flow::arrange() {
    const auto shown = _shown();
    double y = 0;
    for (const Line& line : _lines(shown)) {
        double x = room_before(pack, rect().w - line.width);
        for (size_t i = line.first; i < line.first + line.count; ++i) {
            const Vec2 least = shown[i]->minimum_size();
            const Align align = shown[i]->align;
            // Widths stay at the minimum; only FILL stretches a child to the height of its line.
            const double height = align == Align::FILL ? line.height : least.y;
            place(*shown[i], {x, y + room_before(align, line.height - height), least.x, height});
            x += least.x + gap_x;
        }
        y += line.height + gap_y;
    }
}

} // namespace kt
