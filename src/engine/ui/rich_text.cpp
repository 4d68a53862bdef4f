/*
 * Shows a styled text in a box that either scrolls or grows to fit. The document sets the lines
 * and answers what lies at a point; this code hands it text, a width and a look, and shifts it by
 * the bar's value. Changes of the text end in _changed(), which asks for a layout. arrange() then
 * sets the lines and decides on the bar, and drawing and the mouse work from the result. Points
 * from events pass through _in_text() before the document is asked about them.
 */
#include "engine/ui/rich_text.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/clipboard.h"

namespace kt {

RichText::RichText(std::string_view text) {
    _container = true; // its lines are set when it is arranged
    set_clips(true);
    if (!text.empty()) set_text(text);
    _bar.changed.connect(this, [this](double) { redraw(); });
}

void RichText::set_text(std::string_view text) {
    clear();
    append(text);
}

void RichText::clear() {
    // Goes first, so that listeners of link_left still find the old text in place.
    _hover_link("");
    _document.clear();
    // Places in the old text mean nothing in the next one. append() keeps the selection, as what
    // stands before the new text stays.
    _from = _to = {};
    _changed();
}

void RichText::append(std::string_view text) {
    _document.append(text, markup);
    _changed();
}

void RichText::append_image(const TextureRef& image, double height) {
    _document.append_image(image, height);
    _changed();
}

// The opening bracket is enough, since no tag begins without it: "[b]" becomes "[lb]b]" and shows
// as "[b]" again.
std::string RichText::escape(std::string_view text) { return replaced(std::string(text), "[", "[lb]"); }

std::string RichText::plain_text() const { return _document.plain_text({}, _document.end()); }

void RichText::_changed() {
    // Without fitting, content_minimum() is just the margin, which no text can alter.
    if (_fits) minimum_changed();
    arrange_later();
    redraw();
}

void RichText::set_fits_content(bool on) {
    _fits = _width_matters = on;
    minimum_changed();
    arrange_later();
}

void RichText::set_selectable(bool on) {
    _selectable = on;
    // A focus mode that was chosen before stays. Turning selection off later doesn't take the
    // focus mode back.
    if (on && focus_mode == FocusMode::NONE) focus_mode = FocusMode::CLICK;
    if (!on) _from = _to = {};
    redraw();
}

// _to lies before _from when the mouse was dragged backwards, so the two are put in order here and
// in draw().
std::string RichText::selected_text() const { return _document.plain_text(std::min(_from, _to), std::max(_from, _to)); }

void RichText::scroll_to_end() {
    // Where the end lies is known only when the lines are set, so arrange() carries this out.
    _to_end = true;
    arrange_later();
}

RichDocument::Look RichText::_look() const {
    return {.size = look(SizeItem::NORMAL_FONT),
            .bold_size = look(SizeItem::BOLD_FONT),
            .mono_size = look(SizeItem::MONO_FONT),
            .gap_across = look(SizeItem::GAP),
            .gap_down = look(SizeItem::GAP_Y),
            .line_gap = look(SizeItem::LINE_GAP),
            .align = text_align,
            .wraps = wraps};
}

Vec2 RichText::content_minimum() const {
    const Vec2 margin = look(StyleItem::NORMAL).margin.sum();
    if (!_fits) return margin;
    // Until a layout has given it a width, the custom minimum stands in.
    const double width = (rect().w > 0 ? rect().w : custom_minimum().x) - margin.x;
    const double height = _document.lay_out(width, _look());
    // A text that wraps asks for no width beyond the margin, since it takes what it gets. width()
    // is read after lay_out(), which sets the lines.
    return margin + Vec2(wraps ? 0 : std::ceil(_document.width()), height);
}

void RichText::arrange() {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const Vec2 room = glm::max(rect().size() - margin.sum(), Vec2(0));
    // Read before the bar gets its new range. The last unit counts as the end: with most() at 200,
    // a value of 199 still follows. A text that didn't scroll yet has 0 for both and so counts as
    // at its end.
    const bool had_bar = _bar.area.w > 0, at_end = _bar.value() >= _bar.most() - 1;
    const auto height_with = [&](bool bar) { return _document.lay_out(room.x - (bar ? _bar.room() : 0), _look()); };
    // A text that was too long most likely still is: its lines are set only once.
    bool bar = had_bar && !_fits;
    double height = height_with(bar);
    // The lines are set again only when the guess was wrong. In a room 100 high, a text of 130
    // without a bar gets one and is laid out once more, narrower. The second result stands, so a
    // layout can't flip back and forth.
    if (!_fits && (height > room.y + 0.5) != bar) {
        bar = !bar;
        height = height_with(bar);
    }
    _bar.area = bar ? Rect{rect().w - _bar.thickness(), 0, _bar.thickness(), rect().h} : Rect{};
    _bar.step = 3 * Font::regular().line_height(look(SizeItem::NORMAL_FONT));
    // A total of 0 makes needed() false, so a fitted text neither scrolls nor draws its bar.
    _bar.set_range(room.y, _fits ? 0 : height);
    // Comes after set_range(), on which most() depends. The exchange lets a call of
    // scroll_to_end() count for one layout.
    if (std::exchange(_to_end, false) || (follows_end && at_end)) _bar.set_value(_bar.most());
    redraw();
}

Vec2 RichText::_in_text(const Vec2& at) const {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    // With a top margin of 8 and a scroll value of 50, a point at 20 in the control is at 20 - (8
    // - 50) = 62 in the text.
    return at - Vec2(margin.left, margin.top - _bar.value());
}

void RichText::draw(Canvas& canvas) {
    const FlatStyle& style = look(StyleItem::NORMAL);
    const double width = rect().w, height = rect().h;
    canvas.style({0, 0, width, height}, style);
    const RichDocument::Ink ink{
        look(ColorItem::TEXT),     look(ColorItem::SHADOW), {look(SizeItem::SHADOW_X), look(SizeItem::SHADOW_Y)},
        look(StyleItem::SELECTED), std::min(_from, _to),    std::max(_from, _to)};
    const double scroll = _bar.value();
    // The strip to draw is given in the text's own coordinates. With a margin of 8 and a scroll
    // value of 50 it begins at 42, which lies at the upper edge of the box.
    _document.draw(canvas, {style.margin.left, style.margin.top - scroll}, scroll - style.margin.top, scroll + height,
                   ink);
    _bar.draw(canvas);
}

std::string RichText::tooltip_at(const Vec2& at) const {
    const std::string& hint = _document.hint_at(_in_text(at));
    return hint.empty() ? tooltip() : hint;
}

Cursor RichText::cursor_at(const Vec2& at) const {
    // Asked first, so that a link at the same height doesn't show a hand over the bar.
    if (_bar.area.contains(at)) return Cursor::ARROW;
    if (!_document.link_at(_in_text(at)).empty()) return Cursor::HAND;
    return _selectable && cursor == Cursor::ARROW ? Cursor::TEXT : cursor;
}

void RichText::on_hover(bool on) {
    if (!on) _hover_link("");
}

void RichText::on_press_lost() {
    _selecting = false;
    // With the link forgotten, a release that still comes can't count as a click.
    _pressed_link.clear();
    _bar.let_go();
}

void RichText::_hover_link(const std::string& link) {
    if (link == _hovered_link) return;
    const std::string now = link; // it may lie in a text that a listener replaces
    // The new link is stored before the signals go out, so a listener that leads back here with
    // the same link causes no second round.
    const std::string before = std::exchange(_hovered_link, now);
    if (!before.empty()) link_left.emit(before);
    if (!now.empty()) link_entered.emit(now);
}

void RichText::part_input(InputEvent& event) {
    // The wheel is left to control_input(), which hands it to the bar itself.
    if (!_fits && !event.is_wheel()) _bar.input(event);
}

void RichText::_key(InputEvent& event) {
    // Stays NONE unless the text is selectable, so the key remains unused for others. The same
    // goes for copying with nothing selected, which leaves the clipboard as it is.
    const Key letter = _selectable && event.pressed ? command_letter(event) : Key::NONE;
    if (letter == Key::C && _from != _to) {
        set_clipboard_text(selected_text());
        event.use();
    } else if (letter == Key::A) {
        _from = {};
        _to = _document.end();
        redraw();
        event.use();
    }
}

void RichText::control_input(InputEvent& event) {
    if (event.kind == InputKind::KEY) return _key(event);
    if (event.kind == InputKind::ACTION) {
        // Up and down read on, and at its end the focus goes on.
        const double before = _bar.value(), half = size().y / 2;
        // set_value() keeps the value in range, so comparing it with the one before tells whether
        // anything moved. Other actions add 0 and stay unused.
        _bar.set_value(before + (event.text == "ui_down" ? half : event.text == "ui_up" ? -half : 0));
        if (_bar.value() != before) event.use();
        return;
    }
    if (event.kind != InputKind::MOUSE_BUTTON && event.kind != InputKind::MOUSE_MOTION) return;
    if (event.is_wheel()) {
        if (!_fits) _bar.input(event);
        return;
    }

    const Vec2 at = _in_text(event.position);
    if (event.kind == InputKind::MOUSE_MOTION) {
        // A drag moves only the end of the selection, and links aren't entered or left meanwhile.
        if (_selecting) {
            _to = _document.place_at(at);
            redraw();
            return event.use();
        }
        return _hover_link(_document.link_at(at));
    }
    if (event.is_press(MouseButton::LEFT)) {
        _pressed_link = _document.link_at(at);
        if (_selectable) {
            // _from stays where the press was; until the mouse moves, the selection is empty.
            _from = _to = _document.place_at(at);
            _selecting = true;
            redraw();
        }
        if (_selectable || !_pressed_link.empty()) event.use();
    } else if (event.is_release(MouseButton::LEFT)) {
        _selecting = false;
        const std::string link = std::exchange(_pressed_link, "");
        if (link.empty()) return;
        event.use();
        // A click needs its press and release on the same link with nothing selected between them,
        // so dragging over a link selects its text without following it.
        if (_from == _to && _document.link_at(at) == link) link_clicked.emit(link);
    }
}

} // namespace kt
