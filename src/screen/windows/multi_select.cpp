/*
 * Keeps the selected keys of one list or pane at a time and changes them by click, range, toggle,
 * select-all or a drawn band. set_order() tells which keys a scope lists, and ranges, select_all()
 * and keys() rely on that order. Turning to another scope drops the old selection. For the band,
 * attach_band() reports the drag as a rectangle, hits() turns a rectangle into keys, and
 * band_begin() followed by band_update() applies such keys to the selection.
 */
#include "screen/windows/multi_select.h"

#include <algorithm>

#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"

namespace kt {

static constexpr double BAND_STARTS = 5; // units from the press
static constexpr double SCROLL_EDGE = 16, SCROLL_STEP = 12;

// Makes `next` the scope that has the selection. It sends no signal itself: the callers do so once
// they have finished their own change.
void MultiSelect::_enter(std::string_view next) {
    if (next == scope) return;
    _selected.clear();
    _anchor.clear();
    scope = next;
}

bool MultiSelect::has(std::string_view key) const { return std::ranges::find(_selected, key) != _selected.end(); }

void MultiSelect::set_order(std::string_view of, std::vector<std::string> keys) {
    std::vector<std::string>& order = _order[std::string(of)];
    order = std::move(keys);
    if (of != scope) return;
    // Keys that are no longer listed drop out of the selection, with a signal only if there were
    // any. The anchor may stay behind, so click() checks that it is still listed.
    if (std::erase_if(_selected, [&](const auto& key) { return std::ranges::find(order, key) == order.end(); }))
        changed();
}

std::vector<std::string> MultiSelect::keys() const {
    std::vector<std::string> found;
    // Walks the list and not _selected, which gives the order on screen instead of the order of
    // choosing. A scope without a known order gives nothing.
    if (const auto order = _order.find(scope); order != _order.end())
        std::ranges::copy_if(order->second, std::back_inserter(found), [&](const auto& key) { return has(key); });
    return found;
}

void MultiSelect::click(std::string_view in, std::string_view key, bool ctrl, bool shift) {
    _enter(in);
    const std::vector<std::string>& order = _order[scope];
    auto from = std::ranges::find(order, _anchor), to = std::ranges::find(order, key);
    // A range needs both ends in the list; otherwise the click counts as one without shift. In a,
    // b, c, d with the anchor on b, shift on d selects b, c, d. Shift on a then gives a, b,
    // because a range leaves the anchor where it is.
    if (shift && !_anchor.empty() && from != order.end() && to != order.end()) {
        if (!ctrl) _selected.clear();
        if (to < from) std::swap(from, to);
        for (; from <= to; ++from)
            if (!has(*from)) _selected.push_back(*from);
    } else if (ctrl) {
        // toggle() sends the signal itself, so the one at the end must be skipped.
        return toggle(in, key);
    } else {
        _selected = {std::string(key)};
        _anchor = key;
    }
    changed();
}

void MultiSelect::toggle(std::string_view in, std::string_view key) {
    _enter(in);
    // erase() returns how many it removed: none means that the key was not selected and is to be
    // added.
    if (!std::erase(_selected, key)) _selected.emplace_back(key);
    _anchor = key;
    changed();
}

void MultiSelect::select_all(std::string_view in) {
    _enter(in);
    _selected = _order[scope];
    changed();
}

void MultiSelect::clear() {
    if (_selected.empty()) return;
    _selected.clear();
    _anchor.clear();
    changed();
}

void MultiSelect::band_begin(std::string_view in, bool additive) {
    // Noted before _enter(), which may already empty the selection. The signal at the end is due
    // only if something was selected and now nothing is.
    const bool had = !_selected.empty();
    _enter(in);
    if (!additive) _selected.clear();
    _band_base = _selected;
    if (had && _selected.empty()) changed();
}

void MultiSelect::band_update(const std::vector<std::string>& hits) {
    // Starts from the base at each update, so rows that the band has left are dropped again. With
    // base a, hits b and c give a, b, c; hits of b alone then give a, b.
    std::vector<std::string> next = _band_base;
    for (const std::string& key : hits)
        if (std::ranges::find(next, key) == next.end()) next.push_back(key);
    if (next == _selected) return;
    _selected = std::move(next);
    changed();
}

namespace {

// The band itself, above everything that the area holds.
class Band : public Panel {
public:
    Band(Control& area, std::function<void(bool)> begin, std::function<void(const Rect&)> box,
         std::function<void()> empty_click)
        : _area(area), _begin(std::move(begin)), _box(std::move(box)), _empty_click(std::move(empty_click)) {
        mouse = MouseFilter::IGNORE;
        FlatStyle style;
        style.background = {0.45, 0.8, 1.0, 0.12};
        style.border_color = {0.6, 0.9, 1.0, 0.8};
        style.border = 1;
        set_style(style);
        set_floating(true);
        hide();
        area.pointer_input.connect(this, [this](InputEvent& event) { _input(event); });
        // No release follows when the window is closed under the player's hand.
        area.shown_changed.connect(this, [this](bool on) {
            if (!on) _held = false, hide();
        });
    }

private:
    void _input(InputEvent& event) {
        // Press, motion and release form one drag, held together by _held. The second press of a
        // double click starts none, and its release is then left unused too.
        if (event.is_press(MouseButton::LEFT) && !event.double_click) {
            _held = true;
            _moved = false;
            _from = event.canvas;
            event.use();
        } else if (event.is_release(MouseButton::LEFT) && _held) {
            _held = false;
            hide();
            event.use();
            if (!_moved && _area.own_rect().contains(event.position)) _empty_click();
        } else if (event.kind == InputKind::MOUSE_MOTION && _held) {
            event.use();
            _stretch(event);
        }
    }
    void _stretch(const InputEvent& event) {
        if (!_moved) {
            // A shaky click stays a click up to this distance. Once beyond it _moved remains set,
            // so the band may shrink again, and _begin runs once per drag, ahead of the first box.
            if (length(event.canvas - _from) <= BAND_STARTS) return;
            _moved = true;
            _begin(event.ctrl || event.meta || event.shift);
        }
        // Allows drawing in any direction: from (50, 80) to (20, 100) gives the corner (20, 80)
        // and the size (30, 20).
        const Vec2 at = glm::min(_from, event.canvas), size = glm::abs(event.canvas - _from);
        const Rect box{at.x, at.y, size.x, size.y}, area = _area.canvas_rect();
        // Only the visible band is cut to the area. The callback gets the full rectangle.
        const Rect seen = box.intersection(area);
        set_position(seen.position());
        set_size(seen.size());
        show();
        _box(box);
        auto* scroll = _area.as<Scroll>();
        if (!scroll) return;
        if (event.canvas.y > area.bottom() - SCROLL_EDGE) scroll->set_scroll(scroll->scroll() + Vec2(0, SCROLL_STEP));
        if (event.canvas.y < area.y + SCROLL_EDGE) scroll->set_scroll(scroll->scroll() - Vec2(0, SCROLL_STEP));
    }

    Control& _area;
    std::function<void(bool)> _begin;
    std::function<void(const Rect&)> _box;
    std::function<void()> _empty_click;
    Vec2 _from{0};
    bool _held = false, _moved = false;
};

} // namespace

void MultiSelect::attach_band(Control& area, std::function<void(bool additive)> begin,
                              std::function<void(const Rect& canvas)> box, std::function<void()> empty_click) {
    area.add<Band>(area, std::move(begin), std::move(box), std::move(empty_click));
}

std::vector<std::string> MultiSelect::hits(const OrderedMap<Ref<Control>, std::string>& rows, const Rect& canvas) {
    std::vector<std::string> found;
    for (const auto& [control, key] : rows) {
        // A row's control may be gone or hidden by now, and neither can be hit. Edges that just
        // touch count, so a band without width or height still finds rows.
        if (!control || !control->shown()) continue;
        const Rect area = control->canvas_rect();
        if (area.x <= canvas.right() && area.right() >= canvas.x && area.y <= canvas.bottom() &&
            area.bottom() >= canvas.y)
            found.push_back(key);
    }
    return found;
}

} // namespace kt
