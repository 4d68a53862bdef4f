/*
 * Shows one of several pages below a tab bar. The page at an index of `_pages` belongs to the tab
 * with the same index, so tabs must be added through `add_page` and not on the bar itself. The bar
 * holds the current index; its `changed` signal makes `_show_page` switch the visibility.
 */
#include "engine/ui/tab_container.h"

namespace kt {

TabContainer::TabContainer() : _bar(&add<TabBar>()) {
    _container = true;
    mouse = MouseFilter::PASS;
    _bar->set_look(SizeItem::FONT, look(SizeItem::FONT));
    _bar->changed.connect(this, [this](int) { _show_page(); });
}

Column& TabContainer::add_page(std::string title) {
    auto& page = add<Column>();
    _pages.push_back(&page);
    _bar->add_tab(std::move(title));
    // Needed here because the bar takes its first tab without a signal; later pages get hidden by
    // it.
    _show_page();
    return page;
}

Control* TabContainer::page() const { return _bar->current() < 0 ? nullptr : _pages[_bar->current()]; }

void TabContainer::_show_page() {
    for (Column* other : _pages) other->set_visible(other == page());
}

// All pages count: the window keeps its size from tab to tab.
Vec2 TabContainer::content_minimum() const {
    Vec2 least{0};
    for (const Column* page : _pages) least = glm::max(least, page->minimum_size());
    least += look(StyleItem::NORMAL).margin.sum();
    const Vec2 bar = _bar->minimum_size();
    return {std::max(least.x, bar.x), least.y + bar.y};
}

void TabContainer::arrange() {
    const double bar = _bar->minimum_size().y;
    place(*_bar, {0, 0, rect().w, bar});
    const Sides& margin = look(StyleItem::NORMAL).margin;
    // With a height of 300, a bar of 24 and margins of 8, the page starts at 32 and is 260 high.
    const Vec2 room = Vec2{rect().w, rect().h - bar} - margin.sum();
    if (page()) place(*page(), {margin.left, bar + margin.top, room.x, room.y});
}

void TabContainer::draw(Canvas& canvas) {
    const double bar = _bar->minimum_size().y;
    canvas.style({0, bar, rect().w, rect().h - bar}, look(StyleItem::NORMAL));
}

} // namespace kt
