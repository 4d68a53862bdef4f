/*
 * Lays children out in one line, computing along and across the box so that the same code serves
 * rows and columns. `content_minimum` adds up what the children need; `arrange` starts from the
 * same minimums, lets `share_out` settle the lengths and places the children one by one. Both skip
 * children that take no room, so the two agree on the number of gaps.
 */
#include "engine/ui/box.h"

#include <algorithm>

namespace kt {

Box::Box(bool vertical, double gap) : gap(this, gap), _vertical(vertical) {
    _container = true;
    mouse = MouseFilter::PASS;
}

Vec2 Box::content_minimum() const {
    double along = 0, across = 0;
    int count = 0;
    for (const Control* child : controls()) {
        if (!child->takes_room()) continue;
        const Vec2 least = child->minimum_size();
        along += _vertical ? least.y : least.x;
        across = std::max(across, _vertical ? least.x : least.y);
        ++count;
    }
    // Two children of 40x10 and 60x20 in a column with a gap of 4 need 60x34. The `max` keeps an
    // empty box from counting a negative gap.
    along += std::max(count - 1, 0) * gap;
    return _vertical ? Vec2{across, along} : Vec2{along, across};
}

namespace {

// A child along the box.
struct Part {
    Control* child;
    // Holds the minimum until `share_out` puts the final length here.
    double size;
    double share; // of the spare room; 0 where it keeps its minimum
};

// Whoever needs more than its share keeps its minimum, and the rest is shared again.
void share_out(std::vector<Part>& parts, double spare) {
    double shares = 0;
    for (const Part& part : parts)
        if (part.share > 0)
            shares += part.share;
        else
            spare -= part.size;
    // With 100 to spare, equal shares and minimums of 10 and 70, half is too little for the
    // second, which keeps 70. That leaves 30 for the first, so parts passed earlier must be tested
    // again.
    for (bool again = shares > 0; again;) {
        again = false;
        for (Part& part : parts) {
            if (part.share <= 0 || spare * part.share / shares >= part.size) continue;
            spare -= part.size;
            shares -= part.share;
            part.share = 0;
            // Shares start at 0.001 or more, so a smaller sum is just rounding left after the last
            // one was settled.
            again = shares > 1e-9;
        }
    }
    for (Part& part : parts)
        if (part.share > 0) part.size = spare * part.share / shares;
}

} // namespace

void Box::arrange() {
    const Vec2 room = rect().size();
    const double length = _vertical ? room.y : room.x, depth = _vertical ? room.x : room.y;
    std::vector<Part> parts;
    parts.reserve(controls().size());
    for (Control* child : controls()) {
        if (!child->takes_room()) continue;
        const Vec2 least = child->minimum_size();
        // An expanding child with a stretch of 0 still gets a tiny share, because a share of 0
        // means keeping the minimum.
        parts.push_back(
            {child, _vertical ? least.y : least.x, child->expand ? std::max<double>(child->stretch, 0.001) : 0});
    }
    // The unsigned `size() - 1` below would wrap around for an empty list.
    if (parts.empty()) return;
    const double gaps = (parts.size() - 1) * gap;
    share_out(parts, length - gaps);

    double at = 0;
    // Also true when all expanding children fell back to their minimum. Children that overflow
    // start at 0.
    if (std::ranges::none_of(parts, [](const Part& part) { return part.share > 0; })) {
        double used = gaps;
        for (const Part& part : parts) used += part.size;
        at = room_before(pack, std::max(0.0, length - used));
    }
    for (const Part& part : parts) {
        const Vec2 least = part.child->minimum_size();
        const Align align = part.child->align;
        const double wide = align == Align::FILL ? depth : _vertical ? least.x : least.y;
        const double from = room_before(align, depth - wide);
        place(*part.child, _vertical ? Rect{from, at, wide, part.size} : Rect{at, from, part.size, wide});
        at += part.size + gap;
    }
}

} // namespace kt
