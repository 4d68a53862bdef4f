#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/render/draw_list.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drag.h"
#include "engine/ui/known_control.h"

namespace kt {

class Control;
class ViewBox;
class World3D;
enum class Cursor;
enum class Direction;
enum class MouseButton : uint8_t;
struct InputEvent;

// What an open popup does to the rest of its view.
enum class Popup {
    MENU, // a press outside closes it: a left one is swallowed, others go on
    MODAL, // nothing else gets mouse, keys or focus
    SCOPE, // only it may take the focus; the mouse goes everywhere
};

// A surface with a canvas for controls, a pointer and a focus of its own, and, if wanted, a 3D world. The window is
// one; inner ones draw into a texture that a control shows (`ViewBox`). Code of the game asks its own view for size and
// pointer, never the window.
//
// Sources by theme: view (size and drawing), view_input (mouse and keys), view_focus (and popups), view_drag.
class View : public Node {
public:
    View();
    ~View() override;

    View* as_view() override { return this; }

    // `density`: pixels that a canvas unit covers at scale 1, 2 on a fine screen.
    void set_pixel_size(int width, int height, double density = 1);
    int pixel_width() const { return _pixel_width; }
    int pixel_height() const { return _pixel_height; }
    // How large everything is, 0.25 to 4; can change while the game runs.
    void set_scale(double scale);
    double scale() const { return _scale; }
    // A canvas that keeps its size whatever the pixels, as large as fits. Zero lets it follow the pixels again. The
    // scale still divides it.
    void set_base_canvas(const Vec2& size);
    double pixels_per_unit() const { return _pixels; }
    Vec2 canvas_size() const { return _canvas_size; }
    Signal<> size_changed; // after `root` has its new size

    // Fills the canvas and lets the mouse through. Windows are its children or stand in layers above it.
    Control& root() const { return *_root; }
    Vec2 pointer() const { return _pointer; } // where it is on the canvas
    void lose_pointer() { _pointer = Vec2(-1), _hover_due = true; } // until it moves again, nothing is under it
    Vec2 to_canvas(const Vec2& pixel) const;
    Vec2 to_pixel(const Vec2& canvas) const;
    // From the canvas of an inner view to that of the window, whose own points stay as they are.
    Vec2 to_window(const Vec2& canvas) const;

    // --- 3D
    // A view without a world of its own shows the one of the view above.
    void give_own_world();
    World3D& world();
    bool shows_world = true; // draws it below the canvas
    bool transparent = false;
    int samples = 1; // 2 or 4 smooth the edges

    // --- Focus
    Control* focused() const;
    void set_focus(Control* control); // null takes it away; refused where it may not go now
    // Where the focused control declares, else to the nearest one that way in its window which nothing covers: from a
    // card first to the buttons in it, and from them back to the card before it leaves. False when there is none.
    bool move_focus(Direction direction);
    bool step_focus(int step); // 1 to the next control in order, -1 to the one before; passes by what is covered
    // The text field that is being edited, here or in an inner view.
    Control* typing() const;
    // Whether dialogs and the like leave the focus to this control.
    bool may_focus(const Control& control) const;
    bool is_covered(const Control& control) const; // a click on it would meet another window

    // --- Popups: a stack of controls that stand above all others until they are hidden or removed. One that goes with
    // the focus hands it back to whoever had it when it was opened.
    void open_popup(Control& control, Popup kind);
    void close_popup(Control& control);
    bool is_popup_open() const { return top_popup() != nullptr; } // a menu or a dialog
    Control* top_popup() const;

    // --- Pointer
    Control* control_at(const Vec2& canvas) const; // the one that would get the mouse there
    Control* hovered() const { return _hovered; }
    Cursor cursor() const;
    std::string tooltip() const { return _tooltip_shown ? _tooltip : ""; } // the one that is shown now
    // Says tooltips in the words of what the player holds. Without one they read as they were written.
    static inline std::function<std::string(std::string_view)> tooltip_words;
    // Ends the press of the left button or the finger without a click, and its drag: a second finger came down, or the
    // first one rests. The release still to come is used up and does nothing.
    void give_up_press();
    bool is_pressed(const Control& control) const; // a mouse button or the finger is down on it, or on what it holds
    // Notes that a press does its work here, be it by mouse, key or pad. True when the last one did so too, and just
    // before; the control may have been built anew since.
    bool note_press(const Control& control);
    Signal<Control&> pressed; // a mouse button goes down on a control, which hears of it next

    // --- Drag and drop
    Signal<Drag&> drag_began;
    Signal<Drag&, DragEnd> drag_ended; // after the drop
    Drag* drag() const { return _drag.get(); } // null while nothing is dragged
    void start_drag(std::unique_ptr<Drag> drag); // at the pointer; it ends with the release of the left button
    void abort_drag();

    // --- The frame, called by the app; inner views that are shown follow by themselves
    void layout();
    const DrawList& draw(); // runs the drawing callbacks of what changed
    void render(Texture* target = nullptr); // hands the last drawing to the renderer, inner views first
    // To popups, the control under the pointer, the focus. `canvas` and `relative` are in this view's units already.
    // An event that met a control which stops the mouse comes back used. One that is used already must be a release: it
    // ends the press without a click.
    void dispatch(InputEvent& event);

    // --- What was drawn last, for tests and for those who pick from it
    std::vector<Canvas::Text> texts() const;
    std::vector<Canvas::Shape> shapes() const;
    bool shows_text(std::string_view part) const;

protected:
    void entered() override;

private:
    friend class Control;
    friend class ViewBox;

    struct OpenPopup {
        Ref<Control> control;
        Popup kind;
        Ref<Control> before; // had the focus
    };
    // A press that a control took. Motion and release go the same way: from the control that was hit up to the taker.
    struct Press {
        Ref<Control> hit, taker;
    };

    void _resize();
    void _add_top(Control& control);
    void _sort_tops();
    Control* _focus_after(const Control& gone) const;
    void _forget(Control& control); // it was hidden or is leaving
    Control* _hit(Control& control, const Vec2& at) const;
    void _draw(Control& control, const CanvasPlace& above);
    void _emit(Control& control, const CanvasPlace& place);
    void _draw_tooltip();
    using Reader = std::function<void(const Canvas&, const CanvasPlace&)>;
    void _read_pictures(const Reader& read) const;
    void _read_pictures(const Control& control, const CanvasPlace& above, const Reader& read) const;

    void _mouse_button(InputEvent& event);
    void _press(InputEvent& event, Control* hit);
    void _release(InputEvent& event);
    void _give_up_press(MouseButton button);
    void _miss_release(MouseButton button);
    void _leave_focus(const Control* pressed);
    void _mouse_motion(InputEvent& event);
    void _keys(InputEvent& event);
    bool _navigate(InputEvent& event);
    bool _deliver(Control& control, InputEvent& event); // false when it is paused or gone
    // Hands an event from the hit control upwards, at most to `last`. Returns the control that ended its way, null when
    // it passed all.
    Control* _climb(Control* control, InputEvent& event, const Control* last = nullptr);
    void _follow(const Press& press, InputEvent& event);
    bool _press_popups(InputEvent& event, Control*& hit);
    void _drop_popup(const Control& control);
    bool _is_modal(const Control& popup) const;
    bool _is_free(const Control& control, std::initializer_list<Popup> barriers) const;
    bool _may_point(const Control& control) const; // whether dialogs leave the mouse to it
    void _update_hover();
    void _set_hover(Control* control);
    void _update_tooltip();
    void _begin_drag(const InputEvent& motion);
    bool _begin_swipe(Control& pressed, const Vec2& moved);
    static bool _swipe(Control& area, const Vec2& moved);
    void _start_drag(std::unique_ptr<Drag> drag, Control& look_of);
    void _finish_drag(InputEvent& event);
    std::unique_ptr<Drag> _take_drag();
    Control* _nearest(const Control& from, Direction direction, const Control* scope,
                      const std::vector<Control*>& among) const;
    static bool _is_window(const Control& control);
    static void _focusables(Control& control, std::vector<Control*>& found);
    std::vector<Control*> _all_focusables() const;

    int _pixel_width = 1280, _pixel_height = 800;
    double _scale = 1, _density = 1, _pixels = 1;
    Vec2 _base_canvas{0}, _canvas_size{1280, 800};
    Control* _root;
    std::vector<Control*> _tops; // controls without a parent control, lowest first, floating ones last
    bool _layout_due = true, _drawing_due = true, _hover_due = false;
    DrawList _list, _last_list; // unchanged pictures are copied from the last to the next
    uint64_t _drawing = 0; // the number of the last one
    Canvas _scratch, _tooltip_canvas;

    Vec2 _pointer{-1, -1};
    Ref<Control> _focus;
    Ref<Control> _hovered;
    std::vector<Ref<Control>> _hover_chain;
    std::array<Press, 16> _presses; // by mouse button
    uint32_t _taken_buttons = 0; // those pressed on a control: motion and release end here too, whoever is left
    uint32_t _game_buttons = 0; // those pressed beside all controls: motion and release go to the game too
    struct ForGame { // an event that an inner view let pass
        Ref<Control> box;
        Vec2 canvas, relative;
    };
    ForGame _for_game;
    Ref<Control> _game_box; // where the press that the game got was made
    std::vector<OpenPopup> _popups;
    std::vector<ViewBox*> _boxes; // all that stand in this view
    // The last press of the left or the right button that counted.
    int64_t _press_ms = Clock::LONG_AGO;
    MouseButton _press_button{};
    Vec2 _press_at{0};
    KnownControl _press_on;
    Ref<Control> _press_popup; // was the topmost then
    bool _was_double = false;
    // What `note_press` was told last.
    KnownControl _noted;
    int64_t _noted_ms = Clock::LONG_AGO;

    std::string _tooltip;
    int64_t _tooltip_since = 0;
    Vec2 _tooltip_at{0};
    bool _tooltip_shown = false;

    std::unique_ptr<Drag> _drag;
    Ref<Control> _drag_picture;
    Ref<Control> _drag_source; // pressed, and not moved far enough yet
    Vec2 _drag_from{0}, _drag_picture_offset{0};
    Ref<Control> _swiped; // the area that scrolls with the finger
    bool _finger_lifted = false; // until the next touch nothing is pointed at
    bool _part_pressed = false; // a scroll bar has the press: it neither drags nor swipes

    std::shared_ptr<World3D> _world;
};

} // namespace kt
