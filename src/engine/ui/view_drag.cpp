/*
 * Carries a drag from the first motion beyond the threshold to its end. A finger's motion may
 * become a swipe instead; otherwise the pressed control and those above it are asked for a `Drag`.
 * While `_drag` is set, motions move its picture and the left release looks for a taker under the
 * pointer. Finishing and aborting both empty the state through `_take_drag` before `drag_ended`.
 */
#include <algorithm>
#include <cmath>

#include "engine/ui/control.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"

namespace kt {

void View::_begin_drag(const InputEvent& motion) {
    // Taken out at once, so that a press which yields no drag isn't asked again at the next
    // motion.
    Ref<Control> source = std::exchange(_drag_source, nullptr);
    // Along an area that scrolls, a finger scrolls it; across, it drags what it has pressed.
    if (motion.by_finger && _begin_swipe(*source, motion.canvas - _drag_from)) return;
    std::unique_ptr<Drag> drag;
    for (Control* at = source; at && !drag; at = at->above()) {
        if (at->is_running()) drag = at->start_drag(at->from_canvas(_drag_from));
        if (drag) source = at;
        if (at->mouse == MouseFilter::STOP) break;
    }
    if (!drag) return;
    // The pressed control gets no click: its release belongs to the drag.
    const Press press = std::exchange(_presses[static_cast<size_t>(MouseButton::LEFT)], {});
    if (press.taker) press.taker->on_press_lost();
    Control* above = source;
    while (above && above->above()) above = above->above();
    _start_drag(std::move(drag), above ? *above : *_root);
}

bool View::_swipe(Control& area, const Vec2& moved) {
    // Canvas units to one unit of the area: at a scale of 2, a motion of 30 scrolls it by 15.
    const double scale = (area.to_canvas({1, 0}) - area.to_canvas({0, 0})).x;
    return area.swipe(moved / scale);
}

bool View::_begin_swipe(Control& pressed, const Vec2& moved) {
    // Only the longer axis counts: (12, -5) becomes (12, 0). A tie goes to the vertical.
    const Vec2 way = std::abs(moved.x) > std::abs(moved.y) ? Vec2{moved.x, 0} : Vec2{0, moved.y};
    Control* area = &pressed;
    while (area && !_swipe(*area, way)) area = area->_holder();
    if (!area) return false;
    // This clears `_swiped`, so the area is set after it.
    give_up_press();
    _swiped = area;
    return true;
}

void View::start_drag(std::unique_ptr<Drag> drag) { _start_drag(std::move(drag), *_root); }

void View::_start_drag(std::unique_ptr<Drag> drag, Control& look_of) {
    // The drag before gets its `drag_ended` before `_drag` is overwritten.
    abort_drag();
    _drag = std::move(drag);
    if (_drag->picture) {
        auto& picture = static_cast<Control&>(look_of.add_node(std::move(_drag->picture)));
        picture.mouse = MouseFilter::IGNORE;
        // The picture's own position is its offset from the pointer, read before it is overwritten
        // below: (-16, -16) with the pointer at (100, 80) shows it at (84, 64).
        _drag_picture_offset = picture.position();
        picture.set_floating(true);
        picture.set_layer(1000);
        picture.set_position(_pointer + _drag_picture_offset);
        _drag_picture = picture;
    }
    drag_began(*_drag);
}

void View::_finish_drag(InputEvent& event) {
    event.use();
    // `_release` hands over before it clears these bits itself; if they stayed, the button would
    // count as held.
    const uint32_t others = ~(1u << static_cast<int>(MouseButton::LEFT));
    _taken_buttons &= others;
    _game_buttons &= others;
    const std::unique_ptr<Drag> drag = _take_drag();
    drag->shift = event.shift, drag->ctrl = event.ctrl, drag->alt = event.alt;
    DragEnd end = DragEnd::REFUSED;
    for (Control* at = control_at(event.canvas); at; at = at->_holder()) {
        if (!_may_point(*at)) break;
        const Vec2 local = at->from_canvas(event.canvas);
        if (at->is_running() && at->can_drop && at->can_drop(local, *drag)) {
            end = DragEnd::TAKEN;
            if (at->drop) at->drop(local, *drag);
            break;
        }
        if (at->mouse == MouseFilter::STOP) break;
    }
    drag_ended(*drag, end);
}

void View::abort_drag() {
    // Indexed, because a listener that hears of an inner drag's end may change `_boxes`.
    for (size_t i = 0; i < _boxes.size(); ++i) _boxes[i]->inner().abort_drag();
    if (const std::unique_ptr<Drag> drag = _take_drag()) drag_ended(*drag, DragEnd::ABORTED);
}

// It is over before anybody hears of that: a listener may begin the next one.
std::unique_ptr<Drag> View::_take_drag() {
    if (const Ref<Control> picture = std::exchange(_drag_picture, nullptr)) picture->remove();
    _hover_due = true;
    return std::move(_drag);
}

} // namespace kt
