#pragma once

#include <string>
#include <string_view>

#include "engine/base/clock.h"
#include "engine/ui/control.h"

namespace kt {

// One line of text to type in. Positions are bytes of the text, always between characters.
//
// It is edited while it has the focus, which it loses with Enter, Escape and a press elsewhere. With a pad that would open
// a handheld's keyboard at every field on the way: there the confirm button begins to edit, and the same or the cancel
// button ends it.
class TextField : public Control {
public:
    explicit TextField(std::string_view text = "");

    const std::string& text() const { return _text; }
    void set_text(std::string_view text); // without a signal; the caret goes to its end
    void set_placeholder(std::string text); // shown while the field is empty
    void set_max_length(int characters); // 0 for any length
    void set_clear_button(bool on);
    bool selects_on_focus = false; // all of it, so that the first letter replaces it
    // For a line of commands: uses also the keys it has no use for, except Escape, and is edited on after Enter and while
    // buttons are pressed.
    bool keeps_keys = false;

    size_t caret() const { return _caret; }
    void set_caret(size_t at, bool select = false); // selects what lies between
    void select_all();
    std::string_view selected() const;
    void insert(std::string_view text); // at the caret or over the selection, as if typed
    bool editing() const { return _editing; }
    void stop_editing(); // lets go of the focus too, but not with a pad
    Signal<bool> editing_changed;

    Signal<const std::string&> changed; // by the player
    Signal<const std::string&> submitted; // Enter

    ControlKind kind() const override { return ControlKind::TEXT_FIELD; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    Cursor cursor_at(const Vec2& at) const override;
    void on_focus(bool on) override;
    void on_hover(bool) override { redraw(); }
    void on_press_lost() override { _selecting = _pressed_clear = false; }
    void on_size() override;
    void update(double delta) override;

private:
    Rect _inner() const; // where the text stands
    Rect _clear_area() const;
    size_t _at(double x) const;
    size_t _before(size_t at, bool word) const;
    size_t _after(size_t at, bool word) const;
    void _mouse(InputEvent& event);
    void _point_at(const InputEvent& press); // puts the caret there, or selects the word or all
    void _key(InputEvent& event);
    void _action(InputEvent& event);
    void _edit(bool on);
    bool _command(Key letter); // copies, cuts, pastes or selects all
    void _replace(size_t from, size_t to, std::string_view with);
    void _reveal_caret();
    double _size() const { return look(SizeItem::FONT); }

    std::string _text, _placeholder;
    size_t _caret = 0, _anchor = 0; // the selection lies between them
    int64_t _word_ms = Clock::LONG_AGO; // when a double click selected a word
    int _max_length = 0;
    double _scroll = 0;
    double _blink = 0;
    bool _clear_button = false, _selecting = false, _pressed_clear = false;
    bool _editing = false;
    bool _fresh = false; // everything was selected when the editing began, and nothing happened since
};

} // namespace kt
