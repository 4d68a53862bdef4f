/*
 * Shows a window onto one child that may be larger than it, with a bar for each direction.
 * arrange() finds out which bars are needed, gives them their ranges and then carries out what was
 * asked for since the last layout. _fit() sets _window and _whole, from which _place_content()
 * puts the child in place. The wheel, drags, swipes and calls of the program only change the bars'
 * values; their signal then moves the child.
 */
#include "engine/ui/scroll.h"

namespace kt {

Scroll::Scroll(ScrollMode across, ScrollMode down) : across(this, across), down(this, down) {
    _container = true;
    mouse = MouseFilter::PASS;
    set_clips(true);
    const auto move = [this](double) { _place_content(); };
    _across_bar.changed.connect(this, move);
    _down_bar.changed.connect(this, move);
}

Control* Scroll::_content() const {
    // The first child that takes room is the content; the others are not placed here.
    for (Control* child : controls())
        if (child->takes_room()) return child;
    return nullptr;
}

Vec2 Scroll::content_minimum() const {
    const Control* content = _content();
    const Vec2 least = content ? content->minimum_size() : Vec2{0};
    Vec2 own = _margin().sum();
    // The bar's width counts whether or not it shows now: what stands beside it must not be cut when it appears.
    if (across == ScrollMode::OFF) own.x += least.x + (down == ScrollMode::AUTO ? _down_bar.room() : 0);
    if (down == ScrollMode::OFF) own.y += least.y + (across == ScrollMode::AUTO ? _across_bar.room() : 0);
    return own;
}

void Scroll::_fit(const Vec2& least) {
    const Sides margin = _margin();
    const Vec2 room = rect().size() - margin.sum();
    Vec2 seen = room;
    bool bar_down = false, bar_across = false;
    // For example, content of 95 by 120 in a room of 100 by 100 with bars that take 10: the first
    // round finds the bar down, which leaves a width of 90, and the second finds that 95 no longer
    // fits.
    for (int i = 0; i < 2; ++i) { // one bar may make the other necessary
        bar_down = down == ScrollMode::AUTO && least.y > seen.y + 0.01;
        bar_across = across == ScrollMode::AUTO && least.x > seen.x + 0.01;
        seen = room - Vec2{bar_down ? _down_bar.room() : 0, bar_across ? _across_bar.room() : 0};
    }
    seen = glm::max(seen, Vec2{0});
    _window = {margin.left, margin.top, seen.x, seen.y};
    const double thickness = _down_bar.thickness();
    _down_bar.area = bar_down ? Rect{margin.left + room.x - thickness, margin.top, thickness, seen.y} : Rect{};
    _across_bar.area = bar_across ? Rect{margin.left, margin.top + room.y - thickness, seen.x, thickness} : Rect{};
    // Content smaller than the window is stretched to fill it. A direction that is OFF gets the
    // window's size and no more.
    _whole = seen;
    if (across != ScrollMode::OFF) _whole.x = std::max(_whole.x, least.x);
    if (down != ScrollMode::OFF) _whole.y = std::max(_whole.y, least.y);
}

void Scroll::arrange() {
    // Wrapped texts in there tell their height only when they have their width. The values are kept in range after
    // that, or a list refilled with them would jump.
    Control* content = _content();
    Vec2 least{0};
    for (int pass = 0; pass < 3; ++pass) {
        least = content ? content->minimum_size() : Vec2{0};
        _fit(least);
        _place_content();
        if (!content) break;
        content->settle();
        // Stops when the minimum is still what _fit() worked with. If a new width has made the
        // content higher, another pass decides on the bars again.
        if (content->minimum_size() == least) break;
    }
    _across_bar.set_range(_window.w, _whole.x);
    _down_bar.set_range(_window.h, _whole.y);
    // A wish is applied after the ranges are set, since set_value() would cut it to the old ones.
    // It counts once; -1 means there is none.
    const Vec2 wish = std::exchange(_wish, Vec2{-1, -1});
    if (wish.x >= 0) _across_bar.set_value(wish.x);
    if (wish.y >= 0) _down_bar.set_value(wish.y);
    _place_content();
    redraw();
    // Comes last, because the control's place is right only when the content has been laid out and
    // scrolled.
    if (const Ref<Control> below = std::exchange(_reveal, nullptr)) scroll_to(*below);
}

void Scroll::_place_content() {
    // With the window at 8 and a scroll value of 50, the content begins at -42.
    const Vec2 at = _window.position() - scroll();
    if (Control* content = _content()) place(*content, {at.x, at.y, _whole.x, _whole.y});
}

void Scroll::set_scroll(const Vec2& value) {
    // The value is set at once as far as the present range allows and kept for the next layout.
    // Asking for 300 while nothing scrolls gives 0 now, and 300 once new content is long enough.
    _wish = glm::max(value, Vec2{0});
    _across_bar.set_value(value.x);
    _down_bar.set_value(value.y);
    arrange_later();
}

void Scroll::scroll_to(const Control& below) {
    const Rect area = canvas_rect(), target = below.canvas_rect();
    // Canvas rectangles may be scaled, while the bars count in the control's own units. If 100
    // units cover 200 on the canvas, a distance of 60 there is 30 here. Without a width, 1 avoids
    // dividing by zero.
    const double scale = area.w > 0 && rect().w > 0 ? area.w / rect().w : 1;
    const Vec2 from = scroll() + (target.position() - area.position()) / scale - _window.position();
    const Vec2 to = from + target.size() / scale;
    _across_bar.reveal(from.x, to.x);
    _down_bar.reveal(from.y, to.y);
}

void Scroll::reveal(Control& below) {
    if (!follows_focus) return;
    scroll_to(below);
    _reveal = below;
    arrange_later(); // or the next change would undo what the player has scrolled meanwhile
}

bool Scroll::swipe(const Vec2& by) {
    // Called before the ||, which would otherwise skip one bar when the other has moved; a
    // slanting swipe moves both.
    const bool across = _across_bar.swipe(by.x);
    return _down_bar.swipe(by.y) || across;
}

void Scroll::draw(Canvas& canvas) {
    canvas.style(own_rect(), look(StyleItem::NORMAL));
    _across_bar.draw(canvas);
    _down_bar.draw(canvas);
}

void Scroll::part_input(InputEvent& event) {
    if (!event.is_wheel()) control_input(event);
}

void Scroll::control_input(InputEvent& event) {
    _down_bar.input(event);
    // The bar across gets only what the other one left unused, so one turn of the wheel doesn't
    // move both.
    if (!event.used) _across_bar.input(event);
}

void Scroll::on_press_lost() {
    _across_bar.let_go();
    _down_bar.let_go();
}

} // namespace kt
