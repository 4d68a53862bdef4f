#include "engine/ui/box.h"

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
    along += std::max(count - 1, 0) * gap;
    return _vertical ? Vec2{across, along} : Vec2{along, across};
}

void Box::arrange() {
    struct Place {
        Control* child;
        double least, size, share; // share 0: it keeps its minimum
    };
    std::vector<Place> places;
    places.reserve(controls().size());
    const Vec2 room = rect().size();
    const double length = _vertical ? room.y : room.x, depth = _vertical ? room.x : room.y;
    double spare = length, shares = 0;
    for (Control* child : controls()) {
        if (!child->takes_room()) continue;
        const Vec2 minimum = child->minimum_size();
        const double least = _vertical ? minimum.y : minimum.x;
        const double share = child->expand ? std::max<double>(child->stretch, 0.001) : 0;
        places.push_back({child, least, least, share});
        if (share > 0)
            shares += share;
        else
            spare -= least;
    }
    if (places.empty()) return;
    spare -= (places.size() - 1) * gap;
    // Whoever needs more than its share keeps its minimum, and the rest is shared again.
    for (bool again = shares > 0; again;) {
        again = false;
        for (Place& place : places) {
            if (place.share <= 0 || spare * place.share / shares >= place.least) continue;
            spare -= place.least;
            shares -= place.share;
            place.share = 0;
            again = shares > 1e-9;
        }
    }
    bool shared = false;
    for (Place& place : places) {
        if (place.share <= 0) continue;
        place.size = spare * place.share / shares;
        shared = true;
    }

    double at = 0;
    if (!shared) {
        double used = (places.size() - 1) * gap;
        for (const Place& place : places) used += place.size;
        at = room_before(pack, std::max(0.0, length - used));
    }
    for (const Place& place : places) {
        const Vec2 least = place.child->minimum_size();
        const Align align = place.child->align;
        const double wide = align == Align::FILL ? depth : _vertical ? least.x : least.y;
        const double from = room_before(align, depth - wide);
        this->place(*place.child, _vertical ? Rect{from, at, wide, place.size} : Rect{at, from, place.size, wide});
        at += place.size + gap;
    }
}

} // namespace kt
