/*
 * Breaks a text into lines, reports the room they need and draws them with shadow and outline.
 * `_broken` keeps the lines for the last width and font size, and both measuring and drawing start
 * from it. Setters that change the breaking itself must void these lines; the others only ask for
 * a new minimum or drawing.
 */
#include "engine/ui/label.h"

#include <cmath>

namespace kt {

Label::Label(std::string_view text) : _text(text) { mouse = MouseFilter::IGNORE; }

Label::Label(std::string_view text, double font_size) : Label(text) { set_font_size(font_size); }

Label::Label(std::string_view text, double font_size, const Color& color) : Label(text, font_size) { set_color(color); }

void Label::set_text(std::string_view text) {
    if (text == _text) return;
    _text = text;
    // No width asked for equals -1, so the next `_broken` starts afresh. It compares only width
    // and size and wouldn't notice a new text.
    _lines_width = -1;
    minimum_changed();
    redraw();
}

void Label::set_text_align(Align across, Align down) {
    _across = across;
    _down = down;
    redraw();
}

void Label::set_wrap(Wrap wrap) {
    _wrap = wrap;
    _width_matters = wrap != Wrap::OFF;
    _lines_width = -1;
    minimum_changed();
    redraw();
}

void Label::set_overflow(Overflow overflow) {
    _overflow = overflow;
    set_clips(overflow == Overflow::CLIP);
    minimum_changed();
    redraw();
}

void Label::set_max_lines(int lines) {
    _max_lines = lines;
    minimum_changed();
    redraw();
}

const std::vector<TextLine>& Label::_broken() const {
    // Without wrapping the width counts as 0, so resizing the label doesn't measure the text
    // again.
    const double width = _wrap == Wrap::OFF ? 0 : rect().w, size = look(SizeItem::FONT);
    if (width == _lines_width && size == _lines_size) return _lines;
    _lines_width = width;
    _lines_size = size;
    const Font& font = Font::regular();
    // Not laid out yet: as if there were room for all of it.
    const Wrap wrap = width > 0 ? _wrap : Wrap::OFF;
    // A single line needs no breaking, only its width.
    if (wrap == Wrap::OFF && _text.find('\n') == std::string::npos) {
        _lines.assign(1, {0, _text.size(), font.width(_text, size)});
    } else {
        _lines = break_lines(font, _text, size, wrap, width);
    }
    return _lines;
}

Vec2 Label::content_minimum() const {
    const auto& lines = _broken();
    size_t count = lines.size();
    if (_max_lines > 0) count = std::min(count, static_cast<size_t>(_max_lines));
    // `_lines_size` is set by `_broken`, which therefore has to run first.
    Vec2 least{0, count * Font::regular().line_height(_lines_size)};
    if (count > 1) least.y += (count - 1) * look(SizeItem::LINE_GAP);
    // Only a text that can neither wrap nor be cut claims its full width; otherwise the label may
    // become narrower than its lines.
    if (_wrap == Wrap::OFF && _overflow == Overflow::NONE)
        for (const TextLine& line : lines) least.x = std::max(least.x, line.width);
    return glm::ceil(least - 0.01);
}

void Label::draw(Canvas& canvas) {
    if (_text.empty()) return;
    const Font& font = Font::regular();
    const auto& lines = _broken();
    const double size = _lines_size, gap = look(SizeItem::LINE_GAP), width = rect().w;
    const double step = font.line_height(size) + gap;
    size_t count = lines.size();
    if (_max_lines > 0) count = std::min(count, static_cast<size_t>(_max_lines));
    // The last line has no gap below: three lines of 20 with a gap of 4 take 3 * 24 - 4 = 68.
    const double spare = rect().h - (count * step - gap);
    double y = room_before(_down, spare) + font.ascent(size);

    const Color& color = look(ColorItem::TEXT);
    const Color& shadow = look(ColorItem::SHADOW);
    const Color& outline = look(ColorItem::OUTLINE);
    const Vec2 shadow_at = shadow.a > 0 ? Vec2{look(SizeItem::SHADOW_X), look(SizeItem::SHADOW_Y)} : Vec2{0};
    const double outline_width = outline.a > 0 ? look(SizeItem::OUTLINE) : 0;
    for (size_t i = 0; i < count; ++i, y += step) {
        std::string_view text = lines[i].of(_text);
        std::string cut;
        // The last line shown gets an ellipsis even if it fits, when `_max_lines` hides others
        // after it.
        const bool more_follow = i + 1 == count && count < lines.size();
        // `cut` owns the shortened text that `text` then views, so it has to live until the line
        // is drawn. Half a unit of excess is tolerated.
        if (_overflow == Overflow::ELLIPSIS && (more_follow || lines[i].width > width + 0.5))
            text = cut = with_ellipsis(font, text, size, width, more_follow);
        if (text.empty()) continue;
        // Shadow first, then outline, so that the text itself ends up on top.
        if (shadow.a > 0) canvas.text(Vec2{0, y} + shadow_at, text, size, shadow, _across, width);
        if (outline_width > 0) canvas.text_outline({0, y}, text, size, outline, outline_width, _across, width);
        canvas.text({0, y}, text, size, color, _across, width);
    }
}

} // namespace kt
