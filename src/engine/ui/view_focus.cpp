#include <algorithm>
#include <cmath>

#include "engine/ui/control.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"

namespace kt {

// --- Popups

void View::_drop_popup(const Control& control) {
    std::erase_if(_popups, [&](const OpenPopup& open) { return !open.control || open.control.get() == &control; });
}

void View::open_popup(Control& control, Popup kind) {
    _drop_popup(control);
    _popups.push_back({&control, kind});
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
    if (_focus) return _focus->kind() == ControlKind::TEXT_FIELD ? _focus.get() : nullptr;
    for (const ViewBox* box : _boxes)
        if (Control* control = box->shown() ? box->inner().typing() : nullptr) return control;
    return nullptr;
}

void View::set_focus(Control* control) {
    if (control == _focus) return;
    if (control && (!control->shown() || control->focus_mode == FocusMode::NONE || control->disabled())) return;
    if (control && !may_focus(*control)) return;
    const Ref<Control> before = std::exchange(_focus, control);
    if (before) {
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

void View::_forget(Control& control) {
    const auto gone = [&](const Ref<Control>& held) { return held && held->is_inside(control); };
    for (Press& press : _presses) {
        if (gone(press.hit)) press.hit = nullptr;
        if (!gone(press.taker)) continue;
        const Press lost = std::exchange(press, {});
        lost.taker->on_press_lost();
    }
    if (gone(_drag_source)) _drag_source = nullptr;
    if (gone(_focus)) set_focus(nullptr);
    if (gone(_hovered)) _set_hover(nullptr);
    _drop_popup(control);
    _hover_due = true;
}

void View::_focusables(Control& control, std::vector<Control*>& found) {
    if (!control._visible) return;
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

bool View::step_focus(int step) {
    const auto all = _all_focusables();
    if (all.empty()) return false;
    const auto at = std::ranges::find(all, focused());
    const int count = static_cast<int>(all.size());
    const int from = at == all.end() ? (step > 0 ? -1 : 0) : static_cast<int>(at - all.begin());
    set_focus(all[((from + step) % count + count) % count]);
    return true;
}

// What can be seen of a control; without size where its scroll area hides it.
static Rect seen_part(const Control& control) {
    Rect rect = control.canvas_rect();
    for (const Control* up = control.above(); up; up = up->above())
        if (up->clips()) rect = rect.intersection(up->canvas_rect());
    return rect;
}

bool View::move_focus(Direction direction) {
    Control* from = focused();
    if (!from) return false;
    Control* declared = from->neighbor(direction);
    if (declared && declared->shown()) {
        set_focus(declared);
        return true;
    }

    const bool across = direction == Direction::LEFT || direction == Direction::RIGHT;
    const double sign = direction == Direction::RIGHT || direction == Direction::DOWN ? 1 : -1;
    const Rect start = from->canvas_rect();
    const auto all = _all_focusables();

    // Among the neighbours in the innermost scroll area first, those included that it hides now; then further out.
    const Control* scope = from->above();
    while (true) {
        while (scope && !scope->clips()) scope = scope->above();
        Control* best = nullptr;
        double best_score = 0;
        for (Control* control : all) {
            if (control == from || control->is_inside(*from) || (scope && !control->is_inside(*scope))) continue;
            const Rect rect = scope ? control->canvas_rect() : seen_part(*control);
            if (rect.w <= 0 || rect.h <= 0) continue;
            const Vec2 way = rect.center() - start.center();
            const double ahead = sign * (across ? way.x : way.y);
            // Its middle lies that way, and so does its near edge, as seen from the middle of this one.
            const double edge = across ? (sign > 0 ? rect.x - start.center().x : start.center().x - rect.right())
                                       : (sign > 0 ? rect.y - start.center().y : start.center().y - rect.bottom());
            if (ahead <= 0.5 || edge < 0) continue;
            const double beside = across ? std::max({0.0, rect.y - start.bottom(), start.y - rect.bottom()})
                                         : std::max({0.0, rect.x - start.right(), start.x - rect.right()});
            const double slant = std::abs(across ? way.y : way.x);
            const double score = edge + 3 * beside + 0.1 * slant;
            if (best && score >= best_score) continue;
            best = control;
            best_score = score;
        }
        if (best) {
            set_focus(best);
            return true;
        }
        if (!scope) return false;
        scope = scope->above();
    }
}

} // namespace kt
