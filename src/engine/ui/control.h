#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drag.h"
#include "engine/ui/theme.h"

namespace kt {

// Which edge stays when a control has to be larger than its anchors ask for.
enum class Grow { END, BEGIN, BOTH };
enum class FocusMode {
    NONE,
    CLICK, // takes it from mouse and program only, and leaves arrows and Tab to the game
    ALL,
};
// STOP ends mouse events at a control, PASS hands its parent what it didn't use, IGNORE lets the mouse through it.
enum class MouseFilter : uint8_t { STOP, PASS, IGNORE };
enum class Cursor { ARROW, HAND, MOVE, SIZE_X, SIZE_Y, SIZE_FALLING, SIZE_RISING, DRAG, TEXT };
enum class Direction { LEFT, RIGHT, UP, DOWN };

// Where a control stands in its parent: each edge is anchor x parent size + offset.
struct AnchorSpec {
    Sides anchors;
    Sides offsets;
    Grow grow_x = Grow::END, grow_y = Grow::END;
    bool operator==(const AnchorSpec&) const = default;
};

// A member that is assigned and read like a plain one; the layout follows.
template <class T> class LayoutValue {
public:
    LayoutValue(Control* owner, T value) : _owner(owner), _value(value) {}
    LayoutValue(const LayoutValue&) = delete;
    LayoutValue& operator=(const LayoutValue& other) { return *this = other._value; }
    LayoutValue& operator=(T value);
    operator T() const { return _value; }

private:
    Control* _owner;
    T _value;
};

// Everything of the interface: a rectangle in its parent that may take mouse, keys and focus and draws itself. All
// numbers are canvas units. Sizes can be read at any time, also of hidden controls and before the first frame.
//
// A control whose parent is none stands on the canvas of its view.
class Control : public Node {
public:
    Control();
    ~Control() override;

    // --- Place. Containers place their children themselves; anchors and offsets count for all others.
    const AnchorSpec& anchor_spec() const { return _spec; }
    void set_anchor_spec(const AnchorSpec& spec);
    void set_anchors(double left, double top, double right, double bottom);
    void set_offsets(double left, double top, double right, double bottom);
    void set_grow(Grow x, Grow y);
    void fill_parent(double margin = 0);

    Vec2 position() const { return rect().position(); }
    Vec2 size() const { return rect().size(); }
    Rect rect() const; // in its parent
    Rect own_rect() const; // in itself: from 0, 0
    Rect canvas_rect() const; // on the canvas of its view
    Vec2 to_canvas(const Vec2& local) const;
    Vec2 from_canvas(const Vec2& canvas) const;
    // Written into the offsets, so from then on it no longer shrinks by itself; see `shrink`.
    void set_position(const Vec2& position);
    void set_size(const Vec2& size);
    void shrink(); // takes its minimum size; the grow direction says which edge stays
    Vec2 minimum_size() const; // what its content needs, and at least the custom minimum
    void set_custom_minimum(const Vec2& size);
    Vec2 custom_minimum() const { return _custom_minimum; }
    // Draws and hits itself and everything below larger or smaller, from its top left corner. Text stays sharp.
    void set_scale(double scale);
    double scale() const { return _scale; }
    // Lays out what is due below, for callers that can't wait for the end of the frame.
    void settle();

    // --- What containers ask
    LayoutValue<bool> expand{this, false}; // takes a share of the spare room along its container
    LayoutValue<double> stretch{this, 1}; // how large that share is beside the others'
    LayoutValue<Align> align{this, Align::FILL}; // its place across the container
    bool takes_room() const { return _visible && !_floating; }

    // --- Showing
    bool visible() const { return _visible; } // its own switch, whatever its parents say
    void set_visible(bool on);
    void show() { set_visible(true); }
    void hide() { set_visible(false); }
    bool shown() const; // it stands in the tree, and all its parents are visible too
    // Opacity and tint hold for everything below as well, multiplied with what is set there.
    void set_opacity(double opacity);
    double opacity() const { return _opacity; }
    void set_tint(const Color& tint);
    const Color& tint() const { return _tint; }
    void set_clips(bool on); // cuts children at its rectangle
    bool clips() const { return _clips; }
    // A floating control is placed on the canvas and drawn above all others, wherever it hangs in the tree.
    void set_floating(bool on);
    bool floating() const { return _floating; }
    // Among its siblings, or on the canvas where it has no parent control, higher layers are drawn later and meet the
    // mouse first. Whoever is raised stays in its layer.
    void set_layer(int layer);
    int layer() const { return _layer; }

    // --- Mouse, focus and keys
    MouseFilter mouse = MouseFilter::STOP;
    bool all_buttons = false; // gets the middle and side buttons, too, which others leave to the game like keys
    FocusMode focus_mode = FocusMode::NONE;
    Cursor cursor = Cursor::ARROW;
    void set_tooltip(std::string text); // one that ignores the mouse lets it pass from then on, to be pointed at
    const std::string& tooltip() const { return _tooltip; }
    // Takes it at once. For the end of the frame: `call_later([&] { field.grab_focus(); })`.
    void grab_focus();
    void release_focus();
    bool has_focus() const;
    // Declares where the focus goes in a direction, instead of to the nearest control. Null takes that back.
    void set_neighbor(Direction direction, Control* control);
    Control* neighbor(Direction direction) const;
    // The pointer is on it or on a child that doesn't stop the mouse.
    bool hovered() const { return _hovered; }
    // A disabled control takes no focus and makes nothing of mouse and keys; its callbacks still hear of the mouse.
    void set_disabled(bool on);
    bool disabled() const { return _disabled; }
    bool keeps_focus = false; // even while it is disabled: for what can soon be pressed again
    // Whoever presses it loses something: it sells, spends, drops, resets or ends. Nobody gets here by accident: moves of
    // the focus from other rows pass it by where anything else stands that way, and once it reads another text, it is
    // another thing to a second quick press.
    bool costs = false;

    // --- What a pad does here, for the layer that lets it steer the interface
    bool pad_clicks = false; // its confirm button clicks the control with the mouse
    bool pad_enters = false; // its confirm button goes to what is useful in the control, or else opens the menu
    // Asked for pad presses before the focused control below it; true when it used one.
    std::function<bool(std::string_view action, Control& focused)> on_pad_press;

    // --- Questions of that layer
    const std::vector<Control*>& controls() const; // those of its children that are controls, from back to front
    Control* above() const; // its parent; null when that is no control
    bool takes_pointer() const { return uses_pointer() || pointer_input.listeners() > 0; }
    bool starts_drags() const { return can_start_drag(); }

    // --- Events. `Tree::node_entered` and `node_left` tell of entering and leaving the tree.
    Signal<bool> shown_changed;
    Signal<> resized;
    Signal<> mouse_entered, mouse_left;
    Signal<> focus_gained, focus_lost;
    // Mouse events that meet it. Every callback runs, in order, whatever the others used; the control itself comes last
    // and only gets what they left. `position` is in this control.
    Signal<InputEvent&> pointer_input;
    Signal<InputEvent&> key_input; // while it has the focus, before the control itself
    // Draws above the control's own style, text and icon, and below its children.
    void on_draw(std::function<void(Canvas&)> draw);
    void redraw();

    // --- What is dropped on it; positions are in this control
    std::function<bool(const Vec2& at, Drag& drag)> can_drop;
    std::function<void(const Vec2& at, Drag& drag)> drop;
    // Every control in the tree hears of every drag through `View::drag_began` and `View::drag_ended`.

    // --- The look
    virtual ControlKind kind() const { return ControlKind::CONTROL; }
    // What was set on this control itself, else from the nearest theme above that has it, else the built-in value.
    const FlatStyle& look(StyleItem item) const;
    const Color& look(ColorItem item) const;
    double look(SizeItem item) const;
    // What a part of another kind would look like here: a scroll bar, a tooltip.
    const FlatStyle& look(ControlKind kind, StyleItem item) const;
    const Color& look(ControlKind kind, ColorItem item) const;
    double look(ControlKind kind, SizeItem item) const;
    void set_look(StyleItem item, const FlatStyle& style);
    void set_look(ColorItem item, const Color& color);
    void set_look(SizeItem item, double size);
    // Counts for everything below. What is set on a control itself is an entry of its own theme.
    void set_theme(Theme theme);
    // Lifts every text size below `least` that was set here: by `set_look` or in a theme set on this control.
    void raise_font_sizes(double least);

protected:
    friend class View;
    template <class T> friend class LayoutValue;

    // --- For the kinds of control
    virtual Vec2 content_minimum() const { return {0, 0}; }
    // Containers put each visible child with `place`. They set `_container` when they are made.
    virtual void arrange() {}
    void place(Control& child, const Rect& rect);
    // Where children lie on top of each other: the minimum that holds each of them, and the same place for all.
    Vec2 largest_minimum() const;
    void fill_with_children(const Sides& margin);
    virtual void draw([[maybe_unused]] Canvas& canvas) {}
    // Mouse events that meet it, keys while it has the focus, and the actions "ui_accept", "ui_cancel", "ui_left",
    // "ui_right", "ui_up" and "ui_down" as ACTION events. What it uses goes no further.
    virtual void control_input([[maybe_unused]] InputEvent& event) {}
    // Gets mouse events before all callbacks, for parts that players take for controls of their own: a scroll bar.
    virtual void part_input([[maybe_unused]] InputEvent& event) {}
    virtual bool uses_pointer() const { return false; } // whether its `control_input` makes something of the mouse
    virtual bool can_start_drag() const { return false; }
    virtual std::unique_ptr<Drag> start_drag(const Vec2& at); // null when nothing there can be dragged
    // The text at a point, for kinds whose parts have their own.
    virtual std::string tooltip_at([[maybe_unused]] const Vec2& at) const { return _tooltip; }
    virtual Cursor cursor_at([[maybe_unused]] const Vec2& at) const { return cursor; }
    virtual void on_hover([[maybe_unused]] bool on) {} // with `mouse_entered` and `mouse_left`
    virtual void on_focus([[maybe_unused]] bool on) {}
    virtual void on_disabled([[maybe_unused]] bool on) {}
    virtual void on_press_lost() {} // no release follows the press that it took: it was dragged, hidden or disabled
    virtual void reveal([[maybe_unused]] Control& below) {} // a control below has got the focus
    // Moves its content with a finger. False where there is nothing to scroll that way.
    virtual bool swipe([[maybe_unused]] const Vec2& by) { return false; }
    virtual void on_size() {} // before `resized`
    // Where children are seen while it clips.
    virtual Rect clip_area() const { return {0, 0, _rect.w, _rect.h}; }

    void minimum_changed(); // the content's minimum may be another now
    void arrange_later(); // the children must be put anew although nobody's size changed

    void entered() override;
    void left() override;
    void child_order_changed() override;

    bool _container = false;
    bool _width_matters = false; // its minimum height depends on its width

private:
    enum : uint8_t { MINIMUM = 1, PLACE = 2, ARRANGE = 4, BELOW = 8, DRAWING = 16 };

    // The control whose rectangle it stands in; none where it stands on the canvas.
    Control* _holder() const { return _floating ? nullptr : above(); }
    bool _placed_by_parent() const;
    Rect _wanted_rect() const;
    Rect _grown(Rect rect) const;
    void _place_self();
    void _set_rect(const Rect& rect);
    void _keep_rect(const Rect& rect);
    void _mark_below();
    void _layout_below();
    void _tell_shown(bool on);
    void _measures_changed(); // the look is another now
    void _theme_below();
    template <class Item> const auto* _find_look(ControlKind kind, Item item, bool own) const;
    template <class Item, class Value> bool _set_look(Item item, const Value& value); // false when it was so already
    Vec2 _parent_size() const;

    AnchorSpec _spec;
    Rect _rect;
    Vec2 _custom_minimum{0};
    mutable Vec2 _minimum{0};
    double _scale = 1;
    float _opacity = 1;
    Color _tint;
    int _layer = 0;
    mutable uint8_t _stale = MINIMUM | PLACE | ARRANGE | BELOW | DRAWING;
    mutable bool _controls_stale = false;
    bool _visible = true, _clips = false, _floating = false, _hovered = false, _was_shown = false, _standing = false,
         _disabled = false;
    mutable std::vector<Control*> _controls;
    mutable const Node* _above_of = nullptr; // the parent that `_above` was found for
    mutable Control* _above = nullptr;
    View* _view = nullptr; // while in the tree
    std::string _tooltip;
    std::unique_ptr<Theme> _theme;
    // What it drew last, and where its triangles stand in the view's list.
    struct Picture {
        Canvas canvas;
        CanvasPlace place;
        uint64_t drawing = 0; // the view's, 0 where the triangles are due again
        uint32_t first_vertex = 0, vertex_count = 0, first_index = 0, index_count = 0, command = 0;
    };
    std::unique_ptr<Picture> _picture;
    std::vector<std::function<void(Canvas&)>> _draws;
    std::unique_ptr<std::array<Ref<Control>, 4>> _neighbors; // by direction
};

template <class T> LayoutValue<T>& LayoutValue<T>::operator=(T value) {
    if (value == _value) return *this;
    _value = value;
    if (Control* above = _owner->above()) above->arrange_later();
    if (_owner->_container) _owner->arrange_later();
    return *this;
}

} // namespace kt
