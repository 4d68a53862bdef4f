/*
 * Turns pointer and accept events into presses and draws the face that goes with them. A left
 * press sets `_held`, motion keeps `_inside` up to date, and a release inside ends in `press`,
 * which toggles and signals. `state` reads these flags together with `_on` to choose face and text
 * color. Setters ask for a new layout when the minimum may change, and otherwise just for a
 * redraw.
 */
#include "engine/ui/button.h"

#include <cmath>

#include "engine/render/image.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/view.h"

namespace kt {

Button::Button(std::string_view text) : _text(text) { focus_mode = FocusMode::ALL; }

void Button::set_text(std::string_view text) {
    if (text == _text) return;
    _text = text;
    minimum_changed();
    redraw();
}

void Button::set_text_align(Align align) {
    _text_align = align;
    redraw();
}

void Button::set_clip_text(bool on) {
    _clip_text = on;
    minimum_changed();
    redraw();
}

void Button::set_icon(TextureRef icon, const Vec2& size) {
    _icon = std::move(icon);
    _icon_size = size;
    minimum_changed();
    redraw();
}

void Button::set_icon_stretched(bool on) {
    _icon_stretched = on;
    minimum_changed();
    redraw();
}

void Button::set_flat(bool on) {
    _flat = on;
    redraw();
}

void Button::set_toggles(bool on) {
    _toggles = on;
    // `lies_pressed` counts `_on`, so a button left on would keep its pressed face with no
    // toggling to release it.
    if (!on) set_on_quietly(false);
}

void Button::set_on_quietly(bool on) {
    if (on == _on) return;
    _on = on;
    redraw();
}

void Button::set_on(bool on) {
    if (on == _on) return;
    // The state changes before the signal, so that listeners read the new value from `is_on`.
    set_on_quietly(on);
    toggled(on);
}

// --- Measures

Vec2 Button::_icon_room() const {
    if (!_icon) return {0, 0};
    // The width alone decides whether a size was given.
    return _icon_size.x > 0 ? _icon_size : Vec2{_icon->width(), _icon->height()};
}

Vec2 Button::_text_size() const {
    if (_text.empty()) return {0, 0};
    const double size = look(SizeItem::FONT);
    const Font& font = Font::regular();
    if (_text.find('\n') == std::string::npos) return font.measure(_text, size);
    Vec2 whole{0};
    for (const TextLine& line : break_lines(font, _text, size)) {
        whole.x = std::max(whole.x, line.width);
        whole.y += font.line_height(size);
    }
    return whole;
}

Vec2 Button::content_minimum() const {
    Vec2 least = _text_size();
    if (_clip_text) least.x = 0;
    // With neither text nor icon the button stays as tall as one line.
    if (_text.empty() && !_icon) least.y = Font::regular().line_height(look(SizeItem::FONT));
    // A stretched icon adapts to the room it finds and so asks for none.
    if (_icon && !_icon_stretched) {
        const Vec2 icon = _icon_room();
        least.x += icon.x + (_text.empty() ? 0 : look(SizeItem::GAP));
        least.y = std::max(least.y, icon.y);
    }
    least.x += room_at_end;
    // Rounded up to whole units, with 0.01 taken off so that a tiny excess doesn't cost one more:
    // 40.004 becomes 40, while 40.3 becomes 41.
    return glm::ceil(least + look(StyleItem::NORMAL).margin.sum() - 0.01);
}

// --- Drawing

StyleItem Button::state() const {
    // The order is the precedence: disabled hides pressed, and pressed hides hover. A toggle that
    // is on looks pressed without being held.
    if (disabled()) return StyleItem::DISABLED;
    if (lies_pressed()) return StyleItem::PRESSED;
    return hovered() ? StyleItem::HOVER : StyleItem::NORMAL;
}

const Color& Button::text_color() const {
    switch (state()) {
    case StyleItem::DISABLED: return look(ColorItem::TEXT_DISABLED);
    case StyleItem::PRESSED: return look(ColorItem::TEXT_PRESSED);
    case StyleItem::HOVER: return look(ColorItem::TEXT_HOVER);
    default: return look(has_focus() ? ColorItem::TEXT_FOCUS : ColorItem::TEXT);
    }
}

void Button::draw_text(Canvas& canvas, const Rect& area) const {
    if (_text.empty()) return;
    const double size = look(SizeItem::FONT);
    const Font& font = Font::regular();
    const double step = font.line_height(size);
    const Color& color = text_color();
    const auto lines = break_lines(font, _text, size);
    // Centers the block of lines, then goes down to the first baseline. Two lines of 20 in a
    // height of 60 start 10 below the top; a block that is too tall sticks out equally above and
    // below.
    double y = area.y + (area.h - lines.size() * step) / 2 + font.ascent(size);
    for (const TextLine& line : lines) {
        canvas.text({area.x, y}, line.of(_text), size, color, _text_align, area.w);
        y += step;
    }
}

void Button::draw(Canvas& canvas) {
    const Rect whole = own_rect();
    const StyleItem face = state();
    if (!_flat || face == StyleItem::PRESSED || face == StyleItem::HOVER) canvas.style(whole, look(face));
    if (has_focus()) canvas.style(whole, look(StyleItem::FOCUS));

    // The normal margin serves all states, as in `content_minimum`, so the content doesn't shift
    // when the face changes.
    const Sides& margin = look(StyleItem::NORMAL).margin;
    Rect room{margin.left, margin.top, whole.w - margin.sum().x - room_at_end, whole.h - margin.sum().y};
    if (_icon) {
        Vec2 size = _icon_room();
        // The smaller ratio keeps the proportions: a 32x32 icon in a room of 60x20 is scaled by
        // 0.625 to 20x20.
        if (_icon_stretched) size *= std::min(room.w / size.x, room.h / size.y);
        Vec2 at{room.x, room.y + (room.h - size.y) / 2};
        if (_text.empty()) at.x += (room.w - size.x) / 2;
        const Color tint = disabled() ? Color(1, 1, 1, 0.4) : Color();
        canvas.texture(_icon, {std::round(at.x), std::round(at.y), size.x, size.y}, tint);
        const double used = size.x + look(SizeItem::GAP);
        room.x += used;
        room.w -= used;
    }
    if (_clip_text) canvas.clip(room);
    draw_text(canvas, room);
    if (_clip_text) canvas.clip();
}

// --- Input

void Button::press() {
    if (once && view()->note_press(*this)) return;
    // `toggled` goes out before `pressed`, whose listeners therefore find the new state. A press
    // that `note_press` claims does neither.
    if (_toggles) set_on(!_on);
    pressed();
}

void Button::on_press_lost() {
    _held = false;
    redraw();
}

void Button::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) {
        // Repeats are ignored, so keeping the key down presses once.
        if (event.text != "ui_accept" || event.repeat) return;
        event.use();
        return press();
    }
    if (event.is_press(MouseButton::LEFT)) {
        _held = _inside = true;
        event.use();
        redraw();
    } else if (event.kind == InputKind::MOUSE_MOTION && _held) {
        const bool inside = own_rect().contains(event.position);
        // Redraws just when the pointer crosses the edge. Dragging out lifts the button, and
        // coming back pushes it down again.
        if (inside != _inside) redraw();
        _inside = inside;
    } else if (event.is_release(MouseButton::LEFT) && _held) {
        // Let go before `press` runs, so listeners don't find the button still held. A release
        // outside is used up too, but presses nothing.
        _held = false;
        event.use();
        redraw();
        if (own_rect().contains(event.position)) press();
    }
}

} // namespace kt
