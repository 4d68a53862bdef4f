/*
 * Keeps the place, minimum size, visibility and look of a control within its tree. Setters mostly
 * just set bits in `_stale`, and the marks climb to the view, whose next layout follows them down
 * again through `_layout_below`. Minimum sizes are measured on demand and cached. A control inside
 * a container gets its rectangle from there; others work theirs out from anchors, offsets and the
 * size of what holds them. Looks are searched upwards through the themes and end at the standard
 * values.
 */
#include "engine/ui/control.h"

#include <algorithm>

#include "engine/ui/view.h"

namespace kt {

Drag::~Drag() = default;

Control::Control() = default;
Control::~Control() = default;

// --- The tree

Control* Control::above() const {
    // The cast is repeated only when the parent has changed. `entered` and `left` reset
    // `_above_of` to force it.
    if (_above_of != parent()) {
        _above_of = parent();
        _above = parent() ? parent()->as<Control>() : nullptr;
    }
    return _above;
}

const std::vector<Control*>& Control::controls() const {
    if (!_controls_stale) return _controls;
    _controls_stale = false;
    _controls.clear();
    _controls.reserve(children().size());
    // Inserting behind equal layers keeps the order of the children among them: A, B and C on
    // layers 0, 1 and 0 become A, C, B. Later ones are thus behind in the list.
    for (const auto& child : children())
        if (auto* control = child->as<Control>())
            _controls.insert(std::ranges::upper_bound(_controls, control->_layer, {}, &Control::_layer), control);
    return _controls;
}

void Control::child_order_changed() {
    _controls_stale = true;
    arrange_later();
}

void Control::entered() {
    _above_of = nullptr;
    Control* up = above();
    // Relies on the control above having entered first, as its `_view` and `_was_shown` are copied
    // here.
    _view = up ? up->_view : view();
    _was_shown = _visible && (!up || up->_was_shown);
    // The view keeps its own list of those that start a tree of controls: the ones with no control
    // above, and the floating ones.
    if (_view && (!up || _floating)) _view->_add_top(*this);
    if (!(_stale & MINIMUM)) minimum_changed(); // it was measured without the themes above
    redraw();
}

void Control::left() {
    // The view has to let go of this control before the pointer to it is cleared.
    if (_view) {
        _view->_forget(*this);
        if (_floating || !above()) std::erase(_view->_tops, this);
        _view->_drawing_due = true;
    }
    _view = nullptr;
    _was_shown = false;
    _above_of = nullptr;
}

// --- Place

Vec2 Control::_parent_size() const {
    if (const Control* up = _holder()) return up->size();
    return _view ? _view->canvas_size() : Vec2{0};
}

// Decides which rectangle counts: the stored one that a container has given, or the one that
// follows from the anchors.
bool Control::_placed_by_parent() const {
    const Control* up = _holder();
    return up && up->_container;
}

Rect Control::_grown(Rect rect) const {
    const Vec2 least = minimum_size();
    // Widens to the least size, and the grow way tells which edge stays. At 100 with size 50 and
    // least 80, BEGIN moves to 70, BOTH to 85, and otherwise it stays at 100.
    const auto grow = [](double& at, double& size, double least, Grow way) {
        const double more = least - size;
        if (more <= 0) return;
        size = least;
        if (way == Grow::BEGIN) at -= more;
        if (way == Grow::BOTH) at -= more / 2;
    };
    grow(rect.x, rect.w, least.x, _spec.grow_x);
    grow(rect.y, rect.h, least.y, _spec.grow_y);
    return rect;
}

Rect Control::_wanted_rect() const {
    const Vec2 parent = _parent_size();
    const auto& [anchors, offsets, grow_x, grow_y] = _spec;
    // Anchors are parts of the parent's size. With a parent 400 wide, anchors of 0.5 and offsets
    // of -50 and 50, the left is 150 and the width 100.
    const double left = anchors.left * parent.x + offsets.left, top = anchors.top * parent.y + offsets.top;
    return _grown(
        {left, top, anchors.right * parent.x + offsets.right - left, anchors.bottom * parent.y + offsets.bottom - top});
}

// Without a container this is worked out afresh on each call, so it is right even before the next
// layout.
Rect Control::rect() const { return _placed_by_parent() ? _rect : _wanted_rect(); }

Rect Control::own_rect() const {
    const Vec2 size = this->size();
    return {0, 0, size.x, size.y};
}

void Control::set_anchor_spec(const AnchorSpec& spec) {
    _spec = spec;
    _place_self();
}

void Control::set_anchors(double left, double top, double right, double bottom) {
    _spec.anchors = {left, top, right, bottom};
    _place_self();
}

void Control::set_offsets(double left, double top, double right, double bottom) {
    _spec.offsets = {left, top, right, bottom};
    _place_self();
}

void Control::set_grow(Grow x, Grow y) {
    _spec.grow_x = x;
    _spec.grow_y = y;
    _place_self();
}

void Control::fill_parent(double margin) {
    _spec.anchors = {0, 0, 1, 1};
    _spec.offsets = {margin, margin, -margin, -margin};
    _place_self();
}

// Turns `_wanted_rect` around: the anchors stay, and offsets are found that lead to this
// rectangle. With a right anchor of 1 in a parent 400 wide, a right edge at 390 gives -10, so the
// distance survives when the parent is resized.
void Control::_keep_rect(const Rect& rect) {
    const Vec2 parent = _parent_size();
    const Sides& anchors = _spec.anchors;
    _spec.offsets = {rect.x - anchors.left * parent.x, rect.y - anchors.top * parent.y,
                     rect.right() - anchors.right * parent.x, rect.bottom() - anchors.bottom * parent.y};
    _place_self();
}

void Control::set_position(const Vec2& position) {
    const Vec2 size = this->size();
    _keep_rect({position.x, position.y, size.x, size.y});
}

void Control::set_size(const Vec2& size) {
    const Vec2 position = this->position(), least = minimum_size();
    // Raised to the minimum beforehand, as `_grown` would otherwise do it and might shift the
    // position.
    _keep_rect({position.x, position.y, std::max(size.x, least.x), std::max(size.y, least.y)});
}

void Control::shrink() {
    Rect rect = this->rect();
    const Vec2 least = minimum_size();
    // The counterpart to `_grown`: at 100 with size 80 and least 50, BEGIN moves to 130 and BOTH
    // to 115.
    const auto shrink = [](double& at, double& size, double least, Grow way) {
        if (way == Grow::BEGIN) at += size - least;
        if (way == Grow::BOTH) at += (size - least) / 2;
        size = least;
    };
    shrink(rect.x, rect.w, least.x, _spec.grow_x);
    shrink(rect.y, rect.h, least.y, _spec.grow_y);
    _keep_rect(rect);
}

void Control::_place_self() {
    // In a container, new anchors and offsets are stored but have no effect on the place.
    if (_placed_by_parent()) return;
    // Cleared first, so that a mark set while placing isn't lost.
    _stale &= ~PLACE;
    _set_rect(_wanted_rect());
}

void Control::place(Control& child, const Rect& rect) { child._set_rect(rect); }

Vec2 Control::largest_minimum() const {
    Vec2 least{0};
    for (const Control* child : controls())
        if (child->takes_room()) least = glm::max(least, child->minimum_size());
    return least;
}

void Control::fill_with_children(const Sides& margin) {
    const Vec2 room = size() - margin.sum();
    for (size_t i = 0; i < controls().size(); ++i) // listeners of `resized` may add and remove
        if (_controls[i]->takes_room()) place(*_controls[i], {margin.left, margin.top, room.x, room.y});
}

void Control::_set_rect(const Rect& rect) {
    const bool wider = rect.w != _rect.w;
    // The first placing counts as a change even at size zero, so that children and listeners hear
    // of it.
    const bool changed = wider || rect.h != _rect.h || !_standing;
    if (!changed && rect.x == _rect.x && rect.y == _rect.y) return;
    _rect = rect;
    _standing = true;
    if (_view) _view->_drawing_due = _view->_hover_due = true;
    // After a mere move the children can stay, since their places are relative to this control.
    if (!changed) return;
    _stale |= DRAWING;
    // For contents whose height depends on their width, such as wrapped text, the cached minimum
    // no longer holds.
    if (wider && _width_matters) minimum_changed();
    if (_container) {
        // A container waits for the layout pass, when the minimum sizes are known. Otherwise the
        // children follow their anchors at once.
        _stale |= ARRANGE;
        _mark_below();
    } else {
        for (size_t i = 0; i < controls().size(); ++i) {
            Control& child = *_controls[i];
            if (child._floating) continue;
            // A hidden child is placed when it is shown, so its listeners aren't called for sizes
            // that nobody sees.
            if (child._visible)
                child._place_self();
            else
                child._stale |= PLACE;
        }
    }
    on_size();
    resized();
}

Vec2 Control::to_canvas(const Vec2& local) const {
    const Control* up = _holder();
    // The scale works from the top left corner: at position 10 with scale 2, a local 5 becomes 20
    // in what holds it.
    const Vec2 outer = rect().position() + local * _scale;
    return up ? up->to_canvas(outer) : outer;
}

Vec2 Control::from_canvas(const Vec2& canvas) const {
    const Control* up = _holder();
    // Undoes `to_canvas` from the outside in, so what lies above has to be undone first.
    const Vec2 outer = up ? up->from_canvas(canvas) : canvas;
    return (outer - rect().position()) / _scale;
}

Rect Control::canvas_rect() const {
    // Both corners are converted, so that the scales of everything above go into the size.
    const Vec2 from = to_canvas({0, 0}), to = to_canvas(size());
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void Control::set_scale(double scale) {
    // Zero has to be kept out because `from_canvas` divides by the scale.
    if (scale == _scale || scale <= 0) return;
    _scale = scale;
    if (_view) _view->_drawing_due = _view->_hover_due = true;
}

// --- Minimum sizes and layout

Vec2 Control::minimum_size() const {
    if (!(_stale & MINIMUM)) return _minimum;
    _stale &= ~MINIMUM;
    // The larger one counts for each direction by itself: a content of 40 by 20 with a custom
    // minimum of 100 by 0 gives 100 by 20.
    const Vec2 least = glm::max(content_minimum(), _custom_minimum);
    // An unchanged result stops here, so no layout follows from measuring again.
    if (least == _minimum) return _minimum;
    _minimum = least;
    // A new minimum concerns the container, which may have to arrange anew; without one, the
    // control has to place itself again.
    if (_placed_by_parent())
        above()->_stale |= ARRANGE;
    else
        _stale |= PLACE;
    return _minimum;
}

void Control::set_custom_minimum(const Vec2& size) {
    if (size == _custom_minimum) return;
    _custom_minimum = size;
    minimum_changed();
}

// Marks everything above whose minimum may follow, and the way on to the view, so that its next layout finds down here.
void Control::minimum_changed() {
    bool follows = true;
    for (Control* control = this; control;) {
        // Read before the marks are set. If they stood already, an earlier call has marked the way
        // up, and the climb can end.
        const bool known = (control->_stale & BELOW) && (!follows || (control->_stale & MINIMUM));
        control->_stale |= BELOW;
        Control* up = control->_holder();
        if (follows) {
            control->_stale |= MINIMUM;
            // A minimum can carry on through containers only. Beyond the first control that isn't
            // one, just the way to the view is marked.
            follows = up && up->_container;
            if (!follows) control->_stale |= PLACE;
        }
        if (known) return;
        if (!up && control->_view) control->_view->_layout_due = true;
        control = up;
    }
}

void Control::arrange_later() {
    _stale |= ARRANGE;
    // A container's minimum may depend on its children, so it is measured again as well.
    if (_container)
        minimum_changed();
    else
        _mark_below();
    if (_view) _view->_drawing_due = _view->_hover_due = true;
}

void Control::_mark_below() {
    // Its own mark is no reason to stop, unlike one further up: `_layout_below` clears a parent
    // but skips hidden children, which keep theirs until they are shown.
    _stale |= BELOW;
    Control* control = this;
    while (true) {
        Control* up = control->_holder();
        if (!up) break;
        if (up->_stale & BELOW) return;
        up->_stale |= BELOW;
        control = up;
    }
    if (control->_view) control->_view->_layout_due = true;
}

void Control::_layout_below() {
    // The marks are cleared before the work, so that what listeners mark meanwhile is seen by a
    // further pass.
    _stale &= ~BELOW;
    // Measured before the test for ARRANGE, as a child with a new minimum sets that very mark on
    // its container.
    for (Control* child : controls())
        if (child->_visible && (child->_stale & MINIMUM)) child->minimum_size();
    if (_stale & ARRANGE) {
        _stale &= ~ARRANGE;
        if (_container) arrange();
    }
    // Listeners of `resized` may add and remove; a removed child is still there until the end of the frame.
    for (size_t i = 0; i < controls().size(); ++i) {
        Control& child = *_controls[i];
        if (!child._visible || child._floating) continue;
        if ((child._stale & PLACE) && !_container) child._place_self();
        if (child._stale & BELOW) child._layout_below();
    }
}

void Control::settle() {
    // Placing can change a width, and with it a minimum, so one pass may not be enough. The limit
    // of 4 ends it when controls keep marking each other; what is left stays marked.
    for (int pass = 0; pass < 4 && (_stale & (BELOW | PLACE)); ++pass) {
        if (!_placed_by_parent()) _place_self();
        _layout_below();
    }
}

// --- Showing

bool Control::shown() const { return _was_shown && in_tree(); }

void Control::set_visible(bool on) {
    if (on == _visible) return;
    _visible = on;
    if (_placed_by_parent()) above()->arrange_later();
    if (on) {
        // Catches up with the size changes that were only marked while it was hidden.
        if (!_placed_by_parent()) _place_self();
        _mark_below();
    } else if (_view) {
        _view->_forget(*this);
    }
    if (_view) _view->_drawing_due = _view->_hover_due = true;
    // Being visible isn't enough to be shown: below a hidden control, nothing changes for this one
    // yet.
    if (in_tree()) _tell_shown(on && (!above() || above()->_was_shown));
}

void Control::_tell_shown(bool on) {
    if (on == _was_shown) return;
    _was_shown = on;
    for (size_t i = 0; i < controls().size(); ++i)
        if (_controls[i]->_visible) _controls[i]->_tell_shown(on);
    shown_changed(on);
}

void Control::set_opacity(double opacity) {
    const auto value = static_cast<float>(clamp01(opacity));
    if (_view && value != _opacity) _view->_drawing_due = true;
    _opacity = value;
}

void Control::set_tint(const Color& tint) {
    if (_view && tint != _tint) _view->_drawing_due = true;
    _tint = tint;
}

void Control::set_clips(bool on) {
    if (_view && on != _clips) _view->_drawing_due = true;
    _clips = on;
}

void Control::set_floating(bool on) {
    if (on == _floating) return;
    _floating = on;
    // One with no control above is in the view's list anyway, floating or not.
    if (_view && above()) {
        if (on)
            _view->_add_top(*this);
        else
            std::erase(_view->_tops, this);
    }
    // It now takes up room among its siblings, or no longer does.
    if (Control* up = above()) up->arrange_later();
    _place_self();
    _mark_below();
}

void Control::set_layer(int layer) {
    if (layer == _layer) return;
    _layer = layer;
    if (Control* up = above()) up->child_order_changed();
    if (_view) _view->_sort_tops();
}

void Control::redraw() {
    // The mark is kept even while hidden, but the view is troubled only for what is shown.
    _stale |= DRAWING;
    if (_view && _was_shown) _view->_drawing_due = true;
}

void Control::on_draw(std::function<void(Canvas&)> draw) {
    _draws.push_back(std::move(draw));
    redraw();
}

// --- Mouse and focus

void Control::set_tooltip(std::string text) {
    _tooltip = std::move(text);
    // A control that ignores the mouse would never show its tooltip. Clearing the text later
    // doesn't turn this back.
    if (!_tooltip.empty() && mouse == MouseFilter::IGNORE) mouse = MouseFilter::PASS;
}

void Control::set_disabled(bool on) {
    if (on == _disabled) return;
    _disabled = on;
    if (on && has_focus() && !keeps_focus) release_focus();
    // Ends a press that is under way, such as a held scroll bar.
    if (on) on_press_lost();
    on_disabled(on);
    redraw();
}

void Control::grab_focus() {
    if (_view) _view->set_focus(this);
}

void Control::release_focus() {
    if (has_focus()) _view->set_focus(nullptr);
}

bool Control::has_focus() const { return _view && _view->focused() == this; }

void Control::set_neighbor(Direction direction, Control* control) {
    // Made with the first neighbor, so that controls without any don't carry the array.
    if (!_neighbors) _neighbors = std::make_unique<std::array<Ref<Control>, 4>>();
    (*_neighbors)[static_cast<size_t>(direction)] = control;
}

Control* Control::neighbor(Direction direction) const {
    return _neighbors ? (*_neighbors)[static_cast<size_t>(direction)].get() : nullptr;
}

std::unique_ptr<Drag> Control::start_drag(const Vec2&) { return nullptr; }

// --- The look

template <class Item> const auto* Control::_find_look(ControlKind kind, Item item, bool own) const {
    // Values set on this control itself come before those that themes hold for its kind.
    if (own && _theme)
        if (const auto* found = _theme->find(ControlKind::ANY, item)) return found;
    // The nearest theme that has the item wins, beginning with this control's own.
    for (const Control* control = this; control; control = control->above())
        if (control->_theme)
            if (const auto* found = control->_theme->find(kind, item)) return found;
    // The cast gives the null pointer the same type as the other returns, which `auto` needs.
    return decltype(_theme->find(kind, item))(nullptr);
}

const FlatStyle& Control::look(StyleItem item) const {
    const FlatStyle* found = _find_look(kind(), item, true);
    return found ? *found : Theme::standard_style(kind(), item);
}

const Color& Control::look(ColorItem item) const {
    const Color* found = _find_look(kind(), item, true);
    return found ? *found : Theme::standard_color(kind(), item);
}

double Control::look(SizeItem item) const {
    const double* found = _find_look(kind(), item, true);
    return found ? *found : Theme::standard_size(kind(), item);
}

// Looks up the items of another kind, so this control's own values are left out of it.
const FlatStyle& Control::look(ControlKind kind, StyleItem item) const {
    const FlatStyle* found = _find_look(kind, item, false);
    return found ? *found : Theme::standard_style(kind, item);
}

const Color& Control::look(ControlKind kind, ColorItem item) const {
    const Color* found = _find_look(kind, item, false);
    return found ? *found : Theme::standard_color(kind, item);
}

double Control::look(ControlKind kind, SizeItem item) const {
    const double* found = _find_look(kind, item, false);
    return found ? *found : Theme::standard_size(kind, item);
}

template <class Item, class Value> bool Control::_set_look(Item item, const Value& value) {
    if (!_theme) _theme = std::make_unique<Theme>();
    // The version tells whether `set` has changed something, so that setting the same value again
    // costs no layout.
    const uint32_t before = _theme->version();
    _theme->set(item, value);
    return _theme->version() != before;
}

void Control::set_look(StyleItem item, const FlatStyle& style) {
    if (_set_look(item, style)) _measures_changed();
}

void Control::set_look(ColorItem item, const Color& color) {
    if (_set_look(item, color)) redraw();
}

void Control::set_look(SizeItem item, double size) {
    if (_set_look(item, size)) _measures_changed();
}

void Control::_measures_changed() {
    if (_container)
        arrange_later(); // within new margins
    else
        minimum_changed();
    redraw();
}

void Control::set_theme(Theme theme) {
    _theme = std::make_unique<Theme>(std::move(theme));
    _theme_below();
}

void Control::raise_font_sizes(double least) {
    // A control without a theme of its own is left as it is; the call doesn't search upwards or
    // below.
    if (_theme && _theme->raise_font_sizes(least)) _theme_below();
}

void Control::_theme_below() {
    // Goes through children with their own themes too, because items missing there are looked up
    // further above.
    for (Control* child : controls()) child->_theme_below();
    _measures_changed();
}

} // namespace kt
