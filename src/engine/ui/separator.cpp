/*
 * Draws a line through the middle of its box, and provides empty controls that take up room in a
 * layout, either growing or of a fixed size.
 */
#include "engine/ui/separator.h"

namespace kt {

Separator::Separator(bool upright) : _upright(upright) { mouse = MouseFilter::IGNORE; }

Vec2 Separator::content_minimum() const {
    // Asked for both ways, so the minimum is the same whether it is upright or not.
    const double room = look(SizeItem::THICKNESS) + look(SizeItem::GAP);
    return {room, room};
}

void Separator::draw(Canvas& canvas) {
    const double thickness = look(SizeItem::THICKNESS);
    const Vec2 size = rect().size();
    // Rounded down to a whole unit: a thickness of 1 in a room of 8 begins at 3, not 3.5.
    const Rect line = _upright ? Rect{std::floor((size.x - thickness) / 2), 0, thickness, size.y}
                               : Rect{0, std::floor((size.y - thickness) / 2), size.x, thickness};
    canvas.rect(line, look(ColorItem::LINE));
}

Spacer::Spacer() {
    mouse = MouseFilter::IGNORE;
    expand = true;
}

Spacer::Spacer(double size) {
    mouse = MouseFilter::IGNORE;
    set_custom_minimum({size, size});
}

} // namespace kt
