#include <algorithm>
#include <cmath>

#include "engine/ui/control.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"

namespace kt {

// --- Popups

void View::_drop_popup(const Control& control) {
    std::erase_if(_popups, [&](const OpenPopup& open) { return !open.control || open.control.get() == &control; });
}

void View::open_popup(Control& control, Popup kind) {
    Ref<Control> before = _focus;
    const auto again = std::ranges::find(_popups, &control, [](const OpenPopup& open) { return open.control.get(); });
    if (before && before->is_inside(control)) before = again == _popups.end() ? nullptr : again->before;
    _drop_popup(control);
    _popups.push_back({&control, kind, before});
    if (kind != Popup::SCOPE) {
        control.set_floating(true);
        // Above the popups that are open already.
        if (std::erase(_tops, &control)) _add_top(control);
    }
    if (_focus && !may_focus(*_focus)) set_focus(nullptr);
    _hover_due = true;
}

void View::close_popup(Control& control) {
    _drop_popup(control);
    control.hide();
}

Control* View::top_popup() const {
    for (size_t i = _popups.size(); i-- > 0;)
        if (_popups[i].kind != Popup::SCOPE && _popups[i].control && _popups[i].control->shown())
            return _popups[i].control;
    return nullptr;
}

bool View::_is_modal(const Control& popup) const {
    return std::ranges::any_of(
        _popups, [&](const OpenPopup& open) { return open.kind == Popup::MODAL && open.control.get() == &popup; });
}

// Whether no open popup of these kinds keeps a control out.
bool View::_is_free(const Control& control, std::initializer_list<Popup> barriers) const {
    for (size_t i = _popups.size(); i-- > 0;) {
        const OpenPopup& open = _popups[i];
        if (!open.control || !open.control->shown()) continue;
        if (control.is_inside(*open.control)) return true;
        if (std::ranges::find(barriers, open.kind) != barriers.end()) return false;
    }
    return true;
}

bool View::_may_point(const Control& control) const { return _is_free(control, {Popup::MODAL}); }
bool View::may_focus(const Control& control) const { return _is_free(control, {Popup::MODAL, Popup::SCOPE}); }

// True when the press ends here.
bool View::_press_popups(InputEvent& event, Control*& hit) {
    const auto inside_menu = [&] {
        return hit && std::ranges::any_of(_popups, [&](const OpenPopup& open) {
                   return open.kind == Popup::MENU && open.control && hit->is_inside(*open.control);
               });
    };
    bool closed = false;
    while (!event.is_wheel() && !inside_menu()) {
        Control* popup = top_popup();
        if (!popup || _is_modal(*popup)) break;
        close_popup(*popup);
        closed = true;
    }
    if (closed) hit = control_at(event.canvas);
    if ((closed && event.button == MouseButton::LEFT) || (hit && !_may_point(*hit)) ||
        (!hit && top_popup() && _is_modal(*top_popup()))) {
        event.use();
        if (!event.is_wheel()) _taken_buttons |= 1u << static_cast<int>(event.button);
        return true;
    }
    return false;
}

// --- Focus

Control* View::focused() const { return _focus; }

Control* View::typing() const {
    if (_focus) {
        const auto* field = _focus->as<TextField>();
        return field && field->editing() ? _focus.get() : nullptr;
    }
    for (const ViewBox* box : _boxes)
        if (Control* control = box->shown() ? box->inner().typing() : nullptr) return control;
    return nullptr;
}

void View::set_focus(Control* control) {
    if (control == _focus) return;
    if (control && (!control->shown() || control->focus_mode == FocusMode::NONE || control->disabled())) return;
    if (control && !may_focus(*control)) return;
    // Whoever hears of it may remove the control, which stays whole until the end of the frame.
    if (Control* before = std::exchange(_focus, control).get()) {
        before->on_focus(false);
        before->redraw();
        before->focus_lost();
    }
    if (!control || _focus.get() != control) return; // a listener has moved it on
    control->on_focus(true);
    control->redraw();
    for (Control* up = control->above(); up; up = up->above()) up->reveal(*control);
    control->focus_gained();
}

// Who gets the focus back from the popups that go with a control.
Control* View::_focus_after(const Control& gone) const {
    for (size_t i = _popups.size(); i-- > 0;) {
        const OpenPopup& open = _popups[i];
        if (open.control && open.control->is_inside(gone) && open.before && !open.before->is_inside(gone))
            return open.before;
    }
    return nullptr;
}

void View::_forget(Control& control) {
    const auto gone = [&](const Ref<Control>& held) { return held && held->is_inside(control); };
    for (Press& press : _presses) {
        if (gone(press.hit)) press.hit = nullptr;
        if (!gone(press.taker)) continue;
        const Press lost = std::exchange(press, {});
        lost.taker->on_press_lost();
    }
    if (gone(_drag_source)) _drag_source = nullptr;
    const Ref<Control> heir = gone(_focus) ? _focus_after(control) : nullptr;
    _drop_popup(control);
    if (gone(_focus)) set_focus(nullptr);
    if (heir && !_focus) set_focus(heir);
    if (gone(_hovered)) _set_hover(nullptr);
    _hover_due = true;
}

void View::_focusables(Control& control, std::vector<Control*>& found) {
    if (!control._visible || control._opacity <= 0) return;
    if (control.focus_mode == FocusMode::ALL && !control._disabled && control._rect.w > 2 && control._rect.h > 2 &&
        control.is_running())
        found.push_back(&control);
    for (Control* child : control.controls()) _focusables(*child, found);
}

std::vector<Control*> View::_all_focusables() const {
    std::vector<Control*> found;
    for (Control* top : _tops)
        if (!top->above()) _focusables(*top, found); // floating ones are found below their parent
    std::erase_if(found, [this](const Control* control) { return !may_focus(*control); });
    return found;
}

namespace {

// Where controls stand on the canvas. Neighbours share a parent, whose own place is looked up once for all of them.
class Places {
public:
    Rect of(const Control& control) {
        if (control.floating()) return control.canvas_rect();
        _look_at(control.above());
        const Rect own = control.rect();
        const Vec2 at = _origin + own.position() * _unit, size = own.size() * control.scale() * _unit;
        return {at.x, at.y, size.x, size.y};
    }
    // Without size where its scroll area hides it.
    Rect seen_part_of(const Control& control) {
        const Rect whole = of(control);
        _look_at(control.above());
        return whole.intersection(_seen);
    }

private:
    void _look_at(const Control* above) {
        if (above == _above) return;
        _above = above;
        _origin = above ? above->to_canvas({0, 0}) : Vec2(0);
        _unit = above ? above->to_canvas({1, 0}).x - _origin.x : 1;
        _seen = CanvasPlace::EVERYWHERE;
        for (const Control* up = above; up; up = up->above())
            if (up->clips()) _seen = _seen.intersection(up->canvas_rect());
    }

    const Control* _above = nullptr;
    Vec2 _origin{0};
    double _unit = 1; // canvas units a unit of the parent
    Rect _seen = CanvasPlace::EVERYWHERE;
};

} // namespace

// What its scroll area hides comes into view with the focus.
bool View::is_covered(const Control& control) const {
    const Rect seen = Places().seen_part_of(control);
    if (seen.w <= 0 || seen.h <= 0 || control.mouse == MouseFilter::IGNORE) return false;
    const Control* hit = control_at(seen.center());
    return hit && !hit->is_inside(control) && !control.is_inside(*hit);
}

bool View::step_focus(int step) {
    const auto all = _all_focusables();
    const int count = static_cast<int>(all.size());
    const auto found = std::ranges::find(all, focused());
    int at = found == all.end() ? (step > 0 ? -1 : 0) : static_cast<int>(found - all.begin());
    for (int tries = 0; tries < count; ++tries) {
        at = ((at + step) % count + count) % count;
        if (is_covered(*all[at])) continue;
        set_focus(all[at]);
        return true;
    }
    return false;
}

// How far it is from one control to another that way; below 0 when it doesn't lie there. `around`: it is the card in
// which the first one stands.
static double way_between(const Rect& start, const Rect& rect, Direction direction, bool around) {
    const bool across = direction == Direction::LEFT || direction == Direction::RIGHT;
    const double sign = direction == Direction::RIGHT || direction == Direction::DOWN ? 1 : -1;
    const Vec2 middle = start.center(), way = rect.center() - middle;
    if (sign * (across ? way.x : way.y) <= 0.5) return -1;
    // Edges are measured from the middle of the first control. Its card is as far away as the border, so that everything
    // within comes before it and everything beyond after it.
    const double begin = across ? rect.x - middle.x : rect.y - middle.y;
    const double end = across ? rect.right() - middle.x : rect.bottom() - middle.y;
    if (around) return sign > 0 ? end : -begin;
    const double edge = sign > 0 ? begin : -end;
    if (edge < 0) return -1;
    const double beside = across ? std::max({0.0, rect.y - start.bottom(), start.y - rect.bottom()})
                                 : std::max({0.0, rect.x - start.right(), start.x - rect.right()});
    // What begins well before the first control ends stands beside it, not that way.
    constexpr double OVERLAP = 4;
    if (beside > 0 && edge + OVERLAP < (across ? start.w : start.h) / 2) return -1;
    const double slant = std::abs(across ? way.y : way.x);
    return edge + 3 * beside + 0.1 * slant;
}

static const Control* scroll_area_of(const Control& control) {
    const Control* up = control.above();
    while (up && !up->clips()) up = up->above();
    return up;
}

// The child of an ancestor that holds a control, or is it.
static const Control& branch_of(const Control& control, const Control& ancestor) {
    const Control* branch = &control;
    while (branch->above() != &ancestor) branch = branch->above();
    return *branch;
}

Control* View::_nearest(const Control& from, Direction direction, const Control* scope,
                        const std::vector<Control*>& among) const {
    struct Candidate {
        bool costs; // and doesn't stand in the same row or card
        double way;
        Control* control;
    };
    std::vector<Candidate> found;
    Places places;
    const Rect start = from.canvas_rect();
    const Control* area = scroll_area_of(from);
    // What a scroll area hides comes into view.
    const bool scrolls = scope && (scope->clips() || (area && scope->is_inside(*area)));
    for (Control* control : among) {
        if (control == &from || (scope && !control->is_inside(*scope))) continue;
        // A card stands for the buttons in it. They follow it in the list.
        const Control* last = found.empty() ? nullptr : found.back().control;
        if (last && control->is_inside(*last) && !from.is_inside(*last)) continue;
        const Rect rect = scrolls ? places.of(*control) : places.seen_part_of(*control);
        if (rect.w <= 0 || rect.h <= 0) continue;
        const bool around = from.is_inside(*control);
        if (scope && scope != &from && !around) {
            // Rows below each other have nothing at their left and right, whatever stands in them.
            const Control &here = branch_of(from, *scope), &there = branch_of(*control, *scope);
            if (&here == &there || way_between(here.canvas_rect(), there.canvas_rect(), direction, false) < 0) continue;
        }
        const double way = way_between(start, rect, direction, around);
        if (way < 0) continue;
        const bool near = scope == &from || control->above() == from.above();
        found.push_back({control->costs && !from.costs && !near, way, control});
    }
    while (!found.empty()) {
        const auto best = std::ranges::min_element(
            found, {}, [](const Candidate& candidate) { return std::pair(candidate.costs, candidate.way); });
        if (!is_covered(*best->control)) return best->control;
        found.erase(best);
    }
    return nullptr;
}

// A window stands freely on ground that lets the mouse through. What does so and takes the focus is a card.
bool View::_is_window(const Control& control) {
    const Control* ground = control.above();
    return control.mouse != MouseFilter::IGNORE && control.focus_mode == FocusMode::NONE &&
           !control._placed_by_parent() && (!ground || ground->mouse == MouseFilter::IGNORE);
}

bool View::move_focus(Direction direction) {
    const Control* from = focused();
    if (!from) return false;
    Control* to = from->neighbor(direction);
    if (to && !to->shown()) to = nullptr;
    const auto all = to ? std::vector<Control*>() : _all_focusables();
    // The buttons of a card come before those of its neighbours. They follow it in the list.
    if (const auto card = std::ranges::find(all, from); card != all.end()) {
        const auto end =
            std::find_if(card + 1, all.end(), [&](const Control* control) { return !control->is_inside(*from); });
        to = _nearest(*from, direction, from, {card + 1, end});
    }
    // Then those in the same row or column, then what stands around that, up to the window.
    for (const Control* scope = from->above(); !to; scope = scope->above()) {
        to = _nearest(*from, direction, scope, all);
        if (!scope || _is_window(*scope)) break;
    }
    if (to) set_focus(to);
    return to != nullptr;
}

} // namespace kt
