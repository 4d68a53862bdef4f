/*
 * Uses the margins of its normal style both for its minimum size and for placing the children, and
 * paints that style behind them.
 */
#include "engine/ui/panel.h"

namespace kt {

Panel::Panel() { _container = true; }

Panel::Panel(const FlatStyle& style) : Panel() { set_style(style); }

Vec2 Panel::content_minimum() const { return largest_minimum() + look(StyleItem::NORMAL).margin.sum(); }

void Panel::arrange() { fill_with_children(look(StyleItem::NORMAL).margin); }

void Panel::draw(Canvas& canvas) { canvas.style(own_rect(), look(StyleItem::NORMAL)); }

} // namespace kt
