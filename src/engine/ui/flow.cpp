#include "engine/ui/flow.h"

namespace kt {

Flow::Flow(double gap_x, double gap_y) : gap_x(this, gap_x), gap_y(this, gap_y) {
    _container = _width_matters = true;
    mouse = MouseFilter::PASS;
}

std::vector<Control*> Flow::_shown() const {
    std::vector<Control*> shown;
    for (Control* child : controls())
        if (child->visible() && !child->floating()) shown.push_back(child);
    return shown;
}

std::vector<Flow::Line> Flow::_lines(const std::vector<Control*>& shown) const {
    const double width = rect().w;
    std::vector<Line> lines;
    for (size_t i = 0; i < shown.size(); ++i) {
        const Vec2 least = shown[i]->minimum_size();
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
    for (const Control* child : shown) least.x = std::max(least.x, child->minimum_size().x);
    const auto lines = _lines(shown);
    for (const Line& line : lines) least.y += line.height;
    if (!lines.empty()) least.y += (lines.size() - 1) * gap_y;
    return least;
}

void Flow::arrange() {
    const auto shown = _shown();
    double y = 0;
    for (const Line& line : _lines(shown)) {
        const double spare = rect().w - line.width;
        double x = pack == Align::END ? spare : pack == Align::CENTER ? spare / 2 : 0;
        for (size_t i = line.first; i < line.first + line.count; ++i) {
            const Vec2 least = shown[i]->minimum_size();
            const Align align = shown[i]->align;
            const double from = align == Align::CENTER ? (line.height - least.y) / 2
                                : align == Align::END  ? line.height - least.y
                                                       : 0;
            place(*shown[i], {x, y + from, least.x, align == Align::FILL ? line.height : least.y});
            x += least.x + gap_x;
        }
        y += line.height + gap_y;
    }
}

} // namespace kt
