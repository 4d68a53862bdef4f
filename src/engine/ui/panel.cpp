#include "engine/ui/panel.h"

namespace kt {

Panel::Panel() { _container = true; }

Panel::Panel(const FlatStyle& style) : Panel() { set_style(style); }

Vec2 Panel::content_minimum() const {
    Vec2 least{0};
    for (const Control* child : controls())
        if (child->visible() && !child->floating()) least = glm::max(least, child->minimum_size());
    return least + look(StyleItem::NORMAL).margin.sum();
}

void Panel::arrange() {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const Vec2 room = rect().size() - margin.sum();
    for (Control* child : controls())
        if (child->visible() && !child->floating()) place(*child, {margin.left, margin.top, room.x, room.y});
}

void Panel::draw(Canvas& canvas) { canvas.style({0, 0, rect().w, rect().h}, look(StyleItem::NORMAL)); }

} // namespace kt
