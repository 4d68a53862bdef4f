/*
 * Shows rows of text of one height under each other, with a bar, a selected row and one under the
 * pointer. row_at(), draw() and _choose() turn rows into heights and back with _height() and the
 * bar's value, so they must agree on both. Adding or clearing rows asks for a layout, in which
 * arrange() gives the bar its range. Presses and the up and down actions meet in _choose(), which
 * selects, scrolls and reports.
 */
#include "engine/ui/row_list.h"

#include <cmath>

namespace kt {

RowList::RowList() {
    _container = true; // its bar is put in place with the layout
    focus_mode = FocusMode::ALL;
    set_clips(true);
}

int RowList::add_row(std::string text, int64_t value) {
    _rows.push_back({.text = std::move(text), .value = value});
    arrange_later();
    redraw();
    return row_count() - 1;
}

void RowList::set_row(int row, Row content) {
    // The row must exist already. Rows are equally high, so new content needs no layout.
    _rows[row] = std::move(content);
    redraw();
}

void RowList::clear_rows() {
    _rows.clear();
    // Both are numbers of rows that are gone now; -1 stands for none.
    _selected = _over = -1;
    arrange_later();
    redraw();
}

void RowList::select(int row) {
    // A number out of range clears the selection. Nothing is emitted here; _choose() does that.
    _selected = row >= 0 && row < row_count() ? row : -1;
    redraw();
}

double RowList::_height() const {
    // Rounded up, so that rows are whole units apart: a line of 17.2 with a gap of 4 makes 22.
    return std::ceil(Font::regular().line_height(look(SizeItem::FONT)) + look(SizeItem::GAP_Y));
}

void RowList::arrange() {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const Vec2 size = rect().size();
    _bar.step = 3 * _height();
    const double page = size.y - margin.sum().y, total = row_count() * _height();
    // The bar keeps one unit off the edges. Without it the area is empty, and draw() gives its
    // width to the rows.
    _bar.area = total > page ? Rect{size.x - _bar.thickness() - 1, 1, _bar.thickness(), size.y - 2} : Rect{};
    _bar.set_range(page, total);
}

int RowList::row_at(const Vec2& at) const {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const double y = at.y - margin.top;
    // The check for y < 0 is needed because the cast below rounds toward zero and would make a
    // point just above the first row count as row 0.
    if (y < 0 || at.y >= rect().h - margin.bottom || at.x < 0 || at.x >= rect().w) return -1;
    // At a row height of 22 and a scroll value of 30, a point 20 below the margin gives 50 / 22,
    // which is row 2.
    const int row = static_cast<int>((y + _bar.value()) / _height());
    return row < row_count() ? row : -1;
}

std::string RowList::tooltip_at(const Vec2& at) const {
    const int row = row_at(at);
    return row >= 0 && !_rows[row].tooltip.empty() ? _rows[row].tooltip : tooltip();
}

void RowList::draw(Canvas& canvas) {
    const FlatStyle& style = look(StyleItem::NORMAL);
    const Vec2 size = rect().size();
    canvas.style({0, 0, size.x, size.y}, style);
    const Rect inner{style.margin.left, style.margin.top, size.x - style.margin.sum().x - _bar.area.w,
                     size.y - style.margin.sum().y};
    const double height = _height(), font_size = look(SizeItem::FONT);
    const Font& font = Font::regular();
    // Centres the line in its row, then goes down from its top to the baseline.
    const double base = (height - font.line_height(font_size)) / 2 + font.ascent(font_size);
    const double left = look(StyleItem::SELECTED).margin.left;
    canvas.clip(inner);
    // Only rows that show are drawn: at a height of 22, a scroll value of 30 and 100 units of
    // room, these are 1 to 5. The clip cuts those that show in part. Without rows, last is -1 and
    // the loop doesn't run.
    const int first = static_cast<int>(_bar.value() / height);
    const int last = std::min(row_count() - 1, static_cast<int>((_bar.value() + inner.h) / height));
    for (int i = first; i <= last; ++i) {
        const double y = inner.y + i * height - _bar.value();
        if (i == _selected) canvas.style({inner.x, y, inner.w, height}, look(StyleItem::SELECTED));
        else if (i == _over) canvas.style({inner.x, y, inner.w, height}, look(StyleItem::HOVER));
        const Color& color = look(i == _selected ? ColorItem::TEXT_SELECTED : ColorItem::TEXT);
        // A colour of the row's own wins even over that of the selection.
        canvas.text({inner.x + left, y + base}, _rows[i].text, font_size, _rows[i].color.value_or(color));
    }
    canvas.clip();
    _bar.draw(canvas);
}

void RowList::on_hover(bool on) {
    if (on) return;
    _over = -1;
    redraw();
}

void RowList::_choose(int row) {
    select(row);
    const double top = row * _height();
    // Scrolls just until the whole row shows: with a page of 100 at value 0, row 5 of height 22
    // ends at 132, so the value becomes 32.
    if (top < _bar.value()) _bar.set_value(top);
    else if (top + _height() > _bar.value() + _bar.page()) _bar.set_value(top + _height() - _bar.page());
    chosen(row);
}

void RowList::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) {
        const int way = event.text == "ui_up" ? -1 : event.text == "ui_down" ? 1 : 0;
        if (event.text == "ui_accept" && _selected >= 0) {
            event.use();
            activated(_selected);
        } else if (way != 0 && _selected + way >= 0 && _selected + way < row_count()) {
            event.use();
            _choose(_selected + way);
        }
        return;
    }
    // The bar comes first, or dragging it would also choose the row at that height.
    _bar.input(event);
    if (event.used) return;
    if (event.kind == InputKind::MOUSE_MOTION) {
        const int over = row_at(event.position);
        if (over != _over) redraw();
        _over = over;
    }
    if (!event.is_press(MouseButton::LEFT) && !event.is_press(MouseButton::RIGHT)) return;
    event.use();
    const int row = row_at(event.position);
    if (row < 0) return;
    // Selects before the signals below, so their listeners find the row selected. A double click
    // thus gives chosen as well as activated.
    _choose(row);
    if (event.button == MouseButton::RIGHT) right_pressed(row);
    else if (event.double_click) activated(row);
}

} // namespace kt
