/*
 * Draws a button as left-aligned text inside the normal style's margins, with a focus style behind
 * it and, while it is hovered and enabled, an underline.
 */
#include "engine/ui/link_button.h"

namespace kt {

LinkButton::LinkButton(std::string_view text) : Button(text) {
    cursor = Cursor::HAND;
    set_text_align(Align::BEGIN);
}

void LinkButton::draw(Canvas& canvas) {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const Rect room{margin.left, margin.top, rect().w - margin.sum().x, rect().h - margin.sum().y};
    if (has_focus()) canvas.style(own_rect(), look(StyleItem::FOCUS));
    draw_text(canvas, room);
    if (!hovered() || disabled()) return;
    const double size = look(SizeItem::FONT);
    const Font& font = Font::regular();
    const double y = room.y + (room.h - font.line_height(size)) / 2 + font.ascent(size) + 2;
    // The line ends with the room, even where the text is wider.
    canvas.rect({room.x, std::round(y), std::min(font.width(text(), size), room.w), 1}, text_color());
}

} // namespace kt
