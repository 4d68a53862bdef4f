/*
 * Draws a box at the left with its text beside it and works out the room both need.
 * `content_minimum` and `draw` share `_box`, the gap and the font size, so a change to one must be
 * made in the other; the ticked state is the toggle state of `Button`.
 */
#include "engine/ui/check_box.h"

#include <cmath>

namespace kt {

static constexpr double AROUND = 2; // free above and below the box

CheckBox::CheckBox(std::string_view text, bool ticked) : Button(text) {
    set_toggles(true);
    set_on_quietly(ticked);
    set_text_align(Align::BEGIN);
}

double CheckBox::_box() const { return std::round(look(SizeItem::FONT) + 1); }

Vec2 CheckBox::content_minimum() const {
    const double size = look(SizeItem::FONT);
    const Vec2 text = Font::regular().measure(this->text(), size);
    const double beside = this->text().empty() ? 0 : look(SizeItem::GAP) + text.x;
    // Taking off 0.01 before rounding up keeps a sum such as 20.005 at 20 and not 21.
    return glm::ceil(Vec2{_box() + beside, std::max(_box(), text.y) + 2 * AROUND} - 0.01);
}

void CheckBox::draw(Canvas& canvas) {
    const double box = _box(), height = rect().h;
    const Rect area{0, std::floor((height - box) / 2), box, box};
    const StyleItem face = disabled() ? StyleItem::DISABLED : hovered() ? StyleItem::HOVER : StyleItem::NORMAL;
    canvas.style(area, look(face));
    if (has_focus()) canvas.style(area, look(StyleItem::FOCUS));
    if (is_on()) {
        const Color color = disabled() ? look(ColorItem::TEXT_DISABLED) : look(StyleItem::FILL).background;
        const Vec2 tick[] = {
            {box * 0.22, area.y + box * 0.52}, {box * 0.42, area.y + box * 0.72}, {box * 0.8, area.y + box * 0.28}};
        canvas.polyline(tick, color, 2);
    }
    const double from = box + look(SizeItem::GAP);
    const double size = look(SizeItem::FONT);
    // Centres the line's height, then goes down by the ascent, because `Canvas::text` wants the
    // baseline.
    const double y = (height - Font::regular().line_height(size)) / 2 + Font::regular().ascent(size);
    const ColorItem color = disabled() ? ColorItem::TEXT_DISABLED : hovered() ? ColorItem::TEXT_HOVER : ColorItem::TEXT;
    if (!text().empty()) canvas.text({from, y}, text(), size, look(color));
}

} // namespace kt
