/*
 * Edits a single line of text with keys, mouse, finger or pad. `control_input` hands each event to
 * `_key`, `_mouse`, `_action` or `insert`; edits by these end in `_replace`, which sends
 * `changed`, while `set_text` sends nothing. The selection is whatever lies between `_caret` and
 * `_anchor`, and moves of the caret end in `_reveal_caret`, which scrolls and restarts the
 * blinking. Focus and editing are separate states: `_edit` switches the second, and with a pad the
 * focus alone doesn't start it.
 */
#include "engine/ui/text_field.h"

#include <algorithm>
#include <cmath>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/clipboard.h"
#include "engine/ui/drag_threshold.h"

namespace kt {

namespace {

constexpr double BLINK = 0.55; // seconds on, and as many off

// Keys that put a character on the screen.
bool is_typing(Key key) {
    // Relies on the order of the `Key` values; a key moved or added within these ranges changes
    // what counts as typing.
    const auto between = [key](Key first, Key last) { return key >= first && key <= last; };
    return between(Key::A, Key::N0) || between(Key::SPACE, Key::SLASH) || between(Key::PAD_DIVIDE, Key::PAD_PLUS) ||
           between(Key::PAD_1, Key::ISO_EXTRA);
}

// A single line: breaks and tabs become blanks, other control characters go.
std::string cleaned(std::string_view text) {
    std::string result;
    // Bytes of longer characters are 128 and up, so the unsigned comparison keeps them. "a", tab,
    // "b", carriage return, newline becomes "a b ".
    for (const char c : valid_utf8(text)) {
        if (c == '\n' || c == '\t')
            result += ' ';
        else if (static_cast<unsigned char>(c) >= 32 && c != 127)
            result += c;
    }
    return result;
}

} // namespace

TextField::TextField(std::string_view text) {
    focus_mode = FocusMode::ALL;
    cursor = Cursor::TEXT;
    set_text(text);
}

void TextField::set_text(std::string_view text) {
    std::string fresh = cleaned(text);
    if (_max_length > 0) fresh = first_chars(fresh, _max_length);
    _text = std::move(fresh);
    _caret = _anchor = _text.size();
    _reveal_caret();
}

void TextField::set_placeholder(std::string text) {
    _placeholder = std::move(text);
    redraw();
}

void TextField::set_max_length(int characters) {
    _max_length = characters;
    // Cuts through `set_text`, so the caret jumps to the end and no signal is sent. A text that is
    // short enough keeps its caret.
    if (characters > 0 && char_count(_text) > characters) set_text(_text);
}

void TextField::set_clear_button(bool on) {
    _clear_button = on;
    redraw();
}

void TextField::set_caret(size_t at, bool select) {
    // Moves a position inside a character back to its start, so that no edit can split one.
    _caret = char_start(_text, at);
    if (!select) _anchor = _caret;
    _reveal_caret();
}

void TextField::select_all() {
    _anchor = 0;
    _caret = _text.size();
    _reveal_caret();
}

// A view into `_text`: it ends with the next change of the text, which is why `_command` copies
// it.
std::string_view TextField::selected() const {
    const auto [from, to] = std::minmax({_caret, _anchor});
    return std::string_view(_text).substr(from, to - from);
}

void TextField::insert(std::string_view text) {
    const auto [from, to] = std::minmax({_caret, _anchor});
    std::string fresh = cleaned(text);
    if (_max_length > 0) {
        // The selection is about to go, so its characters count as room: a limit of 10 with 9
        // characters, 3 of them selected, leaves 4. A text set longer than that is simply cut.
        const int room = _max_length - char_count(_text) + char_count(selected());
        fresh = first_chars(fresh, std::max(room, 0));
    }
    // Empty text over a selection deletes it, which is how cutting works. With neither there is no
    // change and no signal.
    if (!fresh.empty() || from != to) _replace(from, to, fresh);
}

void TextField::_replace(size_t from, size_t to, std::string_view with) {
    _text.replace(from, to - from, with);
    _caret = _anchor = from + with.size();
    // Caret and scroll are settled before the signal, since a listener may call back into the
    // field.
    _reveal_caret();
    const std::string now = _text; // a listener may set another
    changed.emit(now);
}

Vec2 TextField::content_minimum() const {
    const Vec2 margin = look(StyleItem::NORMAL).margin.sum();
    return Vec2(48, Font::regular().line_height(_size())) + margin;
}

Rect TextField::_inner() const {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    // The clear button stands in for the right margin while there is text, so the room for the
    // text changes with the first character.
    const double right = _clear_button && !_text.empty() ? _clear_area().w : margin.right;
    return {margin.left, margin.top, std::max(0.0, size().x - margin.left - right),
            std::max(0.0, size().y - margin.top - margin.bottom)};
}

Rect TextField::_clear_area() const {
    const double width = std::min(size().y, 26.0);
    return {size().x - width, 0, width, size().y};
}

void TextField::_reveal_caret() {
    const Font& font = Font::regular();
    // One pixel is kept for the caret at the very end of the text.
    const double room = _inner().w - 1;
    const double at = font.width(std::string_view(_text).substr(0, _caret), _size());
    // Without room the bounds below would be reversed, which `std::clamp` doesn't allow.
    if (room > 0) {
        // First the least move that shows the caret, then no blank left behind the end. With room
        // 100, the caret at 150 and a text 180 wide, a scroll of 0 becomes 50; if the text shrinks
        // to 90 it returns to 0. The second clamp can't hide the caret, which is never beyond the
        // text's end.
        _scroll = std::clamp(_scroll, at - room, at);
        _scroll = std::clamp(_scroll, 0.0, std::max(0.0, font.width(_text, _size()) - room));
    }
    _blink = 0;
    redraw();
}

void TextField::on_size() { _reveal_caret(); }

static bool played_by_pad() {
    const App* app = App::instance();
    return app && app->played_by_pad();
}

void TextField::on_focus(bool on) { _edit(on && !played_by_pad()); }

void TextField::stop_editing() {
    if (played_by_pad())
        _edit(false);
    else
        release_focus();
}

void TextField::_edit(bool on) {
    // Presses in a field that is already edited come here too; without this they would select
    // everything again.
    if (on == _editing) return;
    _editing = on;
    if (on && selects_on_focus) select_all();
    _fresh = on && selects_on_focus;
    // Leaving drops the selection but keeps the caret in its place.
    if (!on) _anchor = _caret;
    _blink = 0;
    set_updating(on);
    redraw();
    editing_changed(on);
}

void TextField::update(double delta) {
    const bool shown = _blink < BLINK;
    // Runs from 0 to 1.1 seconds, with the caret shown in the first half; only a step over a
    // border redraws.
    _blink = std::fmod(_blink + delta, 2 * BLINK);
    if (shown != (_blink < BLINK)) redraw();
}

void TextField::draw(Canvas& canvas) {
    const Rect whole = own_rect();
    canvas.style(whole, look(disabled() ? StyleItem::DISABLED : StyleItem::NORMAL));
    if (has_focus()) canvas.style(whole, look(StyleItem::FOCUS));

    const Font& font = Font::regular();
    const double size = _size(), height = font.line_height(size);
    const Rect inner = _inner();
    const double top = inner.y + (inner.h - height) / 2, baseline = top + font.ascent(size);
    const double left = inner.x - _scroll;
    const auto x_of = [&](size_t at) { return left + font.width(std::string_view(_text).substr(0, at), size); };

    canvas.clip({inner.x, 0, inner.w, whole.h});
    if (_text.empty()) canvas.text({inner.x, baseline}, _placeholder, size, look(ColorItem::PLACEHOLDER));
    if (_caret != _anchor) {
        // The braces make `minmax` return copies. Its form with two arguments would return
        // references to temporaries that are gone by the next line.
        const auto [from, to] = std::minmax({x_of(_caret), x_of(_anchor)});
        canvas.style({from, top, to - from, height}, look(StyleItem::SELECTED));
    }
    canvas.text({left, baseline}, _text, size, look(disabled() ? ColorItem::TEXT_DISABLED : ColorItem::TEXT));
    if (_editing && _blink < BLINK) canvas.rect({x_of(_caret), top + 1, 1, height - 2}, look(ColorItem::CARET));
    canvas.clip();
    if (_clear_button && !_text.empty()) {
        const Rect area = _clear_area();
        canvas.text({area.x, baseline}, "×", size + 2, look(ColorItem::PLACEHOLDER), Align::CENTER, area.w);
    }
}

Cursor TextField::cursor_at(const Vec2& at) const {
    return _clear_button && !_text.empty() && _clear_area().contains(at) ? Cursor::ARROW : cursor;
}

size_t TextField::_at(double x) const { return Font::regular().caret_at(_text, _size(), x - _inner().x + _scroll); }

// Over the blanks first, then over the word: from the end of "one two " to 4. Stopping only beside
// a blank keeps the position between characters.
size_t TextField::_before(size_t at, bool word) const {
    if (at == 0) return 0;
    if (!word) return char_start(_text, at - 1);
    while (at > 0 && _text[at - 1] == ' ') --at;
    while (at > 0 && _text[at - 1] != ' ') --at;
    return at;
}

// The other way round, the word and then its blanks: from the start of "one two" to 4, where the
// next word begins.
size_t TextField::_after(size_t at, bool word) const {
    if (!word) return char_end(_text, at);
    while (at < _text.size() && _text[at] != ' ') ++at;
    while (at < _text.size() && _text[at] == ' ') ++at;
    return at;
}

void TextField::control_input(InputEvent& event) {
    switch (event.kind) {
    case InputKind::MOUSE_BUTTON:
    case InputKind::MOUSE_MOTION: _mouse(event); break;
    case InputKind::KEY:
        if (event.pressed && _editing) _key(event);
        break;
    case InputKind::TEXT:
        if (!_editing) break;
        insert(event.text);
        event.use();
        break;
    case InputKind::ACTION: _action(event); break;
    default: break;
    }
}

// What a pad says. Keys mean the same only while the field isn't edited.
void TextField::_action(InputEvent& event) {
    // A key can arrive both as a key and as an action; without this check an arrow would move the
    // caret twice.
    const bool by_key = event.physical != Key::NONE;
    if (_editing && by_key) return; // `_key` has had its turn
    if (event.text == "ui_accept")
        _edit(!_editing);
    else if (!_editing)
        return;
    else if (event.text == "ui_cancel")
        _edit(false);
    else if (event.text == "ui_left")
        set_caret(_before(_caret, false));
    else if (event.text == "ui_right")
        set_caret(_after(_caret, false));
    else
        return;
    event.use();
}

void TextField::_mouse(InputEvent& event) {
    if (event.kind == InputKind::MOUSE_MOTION) {
        if (!_selecting) return;
        set_caret(_at(event.position.x), true);
        event.use();
        return;
    }
    if (event.button != MouseButton::LEFT) return;
    event.use();
    const bool on_clear = _clear_button && !_text.empty() && _clear_area().contains(event.position);
    if (event.pressed) {
        // Remembered even when a finger's press is put off below, as the release clears only if
        // both were on the button.
        _pressed_clear = on_clear;
        if (event.by_finger && !has_focus()) return; // it may have come to scroll
        // With a pad in use the field may have the focus without being edited; a press on it
        // starts that.
        if (has_focus()) _edit(true);
        if (!on_clear) _point_at(event);
        return;
    }
    const bool clears = std::exchange(_pressed_clear, false) && on_clear;
    if (event.by_finger && !has_focus() && is_click(event, MouseButton::LEFT)) {
        // Comes before `_point_at`: gaining the focus may select everything, and `_point_at` then
        // has to see `_fresh` to leave that alone.
        grab_focus();
        if (!clears) _point_at(event);
    }
    // After `_point_at`, which may have begun a selection that this release must end.
    _selecting = false;
    if (clears) _replace(0, _text.size(), "");
}

void TextField::_point_at(const InputEvent& event) {
    const size_t at = _at(event.position.x);
    const auto [from, to] = std::minmax({_caret, _anchor});
    // Only a double click leaves its time here; any other press resets it, so a third press counts
    // only right after one.
    const int64_t word_ms = std::exchange(_word_ms, event.double_click ? Clock::ticks_msec() : Clock::LONG_AGO);
    if (is_quick_after(word_ms) && at >= from && at <= to) return select_all(); // the third press there
    if (event.double_click) { // the word there
        // In "one two three" a press at 5 finds the end 7 and the blank at 3, and selects 4 to 7.
        // Without a blank before it, `rfind` gives `npos`, and adding 1 wraps to 0.
        const size_t end = std::min(_text.find(' ', at), _text.size());
        _anchor = at > 0 ? _text.rfind(' ', at - 1) + 1 : 0;
        set_caret(end, true);
        return;
    }
    if (std::exchange(_fresh, false)) return; // the press that gave the focus leaves everything selected
    set_caret(at, event.shift);
    _selecting = true;
}

bool TextField::_command(Key letter) {
    switch (letter) {
    case Key::A: select_all(); return true;
    case Key::C:
    case Key::X:
        // Nothing to copy, but the shortcut still counts as used, and the clipboard keeps its
        // content.
        if (selected().empty()) return true;
        set_clipboard_text(std::string(selected()));
        if (letter == Key::X) insert("");
        return true;
    case Key::V: insert(clipboard_text()); return true;
    default: return false;
    }
}

void TextField::_key(InputEvent& event) {
    _fresh = false;
    const bool selected = _caret != _anchor;
    const auto [from, to] = std::minmax({_caret, _anchor});
    // Left unused, so that whoever handles Escape outside the field gets it.
    if (event.physical == Key::ESCAPE) return;
    if (_command(command_letter(event))) return event.use();
    switch (event.physical) {
    // With a selection and no shift, an arrow only goes to its edge: 2 to 6 becomes 2 with left
    // and 6 with right.
    case Key::LEFT: set_caret(selected && !event.shift ? from : _before(_caret, event.ctrl), event.shift); break;
    case Key::RIGHT: set_caret(selected && !event.shift ? to : _after(_caret, event.ctrl), event.shift); break;
    case Key::HOME: set_caret(0, event.shift); break;
    case Key::END: set_caret(_text.size(), event.shift); break;
    case Key::BACKSPACE:
        if (selected)
            _replace(from, to, "");
        else if (_caret > 0)
            _replace(_before(_caret, event.ctrl), _caret, "");
        break;
    case Key::DELETE:
        if (selected)
            _replace(from, to, "");
        else if (_caret < _text.size())
            _replace(_caret, _after(_caret, event.ctrl), "");
        break;
    case Key::ENTER:
    case Key::PAD_ENTER: {
        const std::string now = _text;
        submitted.emit(now);
        // After the signal, so that a listener still finds the field being edited.
        if (!keeps_keys) stop_editing();
        break;
    }
    // Other shortcuts and keys that type nothing go on to the rest of the program, unless
    // `keeps_keys` claims them.
    default:
        // The letter itself comes as a text of its own; its key must not steer the game.
        if (!keeps_keys && (command_letter(event) != Key::NONE || !is_typing(event.physical))) return;
    }
    event.use();
}

} // namespace kt
