/*
 * Shows a tree of rows as a scrolling list with columns. Changes to the tree mark a cached flat
 * list of the unfolded, visible rows as stale, and `_flat` rebuilds it when next asked. Hit tests,
 * scrolling and drawing then work with a row's index in that list, times one common row height,
 * less the bar's value. Column widths are worked out while drawing, and `tooltip_at` reads those
 * of the last drawing. Signals are sent while a `Listening` stands, so a row that a listener
 * removes stays in memory until the outermost one ends.
 */
#include "engine/ui/column_list.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/drag_threshold.h"
#include "engine/ui/text_layout.h"

namespace kt {

namespace {

constexpr double INDENT = 14; // of a row below another one

} // namespace

// --- Rows

ListRow::ListRow(ColumnList& list, ListRow* above) : _list(list), _above(above), _cells(list.columns()) {}

void ListRow::set_text(int column, std::string_view text) {
    Cell& cell = _cells[column];
    if (cell.text == text) return;
    cell.text = text;
    // Below 0 makes `_width` measure the new text when it is next needed. A redraw is enough,
    // since drawing sets the column widths too.
    cell.width = -1;
    _list.redraw();
}

void ListRow::set_color(int column, const Color& color) {
    Cell& cell = _cells[column];
    // `colored` is checked as well: a cell without its own color may happen to hold an equal one,
    // and must still stop following the row's color.
    if (cell.colored && cell.color == color) return;
    cell.color = color;
    cell.colored = true;
    _list.redraw();
}

void ListRow::set_color(const Color& color) {
    for (int i = 0; i < static_cast<int>(_cells.size()); ++i) set_color(i, color);
}

void ListRow::set_tooltip(int column, std::string_view text) { _cells[column].tooltip = text; }

ListRow& ListRow::add_row(int index) {
    // An index outside the present rows appends: with 3 rows, -1, 3 and 7 all put the new one at
    // the end.
    const auto at = index < 0 || index >= static_cast<int>(_rows.size()) ? _rows.end() : _rows.begin() + index;
    ListRow& row = **_rows.insert(at, std::unique_ptr<ListRow>(new ListRow(_list, this)));
    _list._rows_changed();
    return row;
}

// The hidden root is the one row with nothing above it, so a row directly below it reports null
// instead of exposing the root.
ListRow* ListRow::parent() const { return _above && _above->_above ? _above : nullptr; }

// Marks the row with everything below it, so that pointers still held by `select` or `_press` can
// be recognized. The selection is dropped without a signal.
void ListRow::_mark_gone() {
    _gone = true;
    if (_list._selected == this) _list._selected = nullptr;
    for (const auto& row : _rows) row->_mark_gone();
}

void ListRow::remove() {
    if (!_above || _gone) return;
    _mark_gone();
    auto& siblings = _above->_rows;
    const auto own = std::ranges::find(siblings, this, &std::unique_ptr<ListRow>::get);
    // Taking over the ownership keeps this object alive through `erase`, which would otherwise
    // destroy it while its own method runs.
    std::unique_ptr<ListRow> self = std::move(*own);
    siblings.erase(own);
    ColumnList& list = _list;
    list._rows_changed();
    // Without a listener at work, `self` destroys the row and those below it at the end of this
    // method.
    if (list._listening > 0) list._removed.push_back(std::move(self));
}

void ListRow::clear() {
    if (_rows.empty()) return;
    for (const auto& row : _rows) row->_mark_gone();
    // Moving leaves null pointers behind in `_rows`, which the `clear` that follows drops.
    if (_list._listening > 0) std::ranges::move(_rows, std::back_inserter(_list._removed));
    _rows.clear();
    _list._rows_changed();
}

void ListRow::set_collapsed(bool on) {
    if (on == _collapsed) return;
    _collapsed = on;
    _list._rows_changed();
}

void ListRow::set_visible(bool on) {
    if (on == _visible) return;
    _visible = on;
    _list._rows_changed();
}

// --- The list

ColumnList::ColumnList(int columns) : _columns(columns), _widths(columns), _root(new ListRow(*this, nullptr)) {
    _container = true; // its bar is put when it is arranged
    focus_mode = FocusMode::ALL;
    set_clips(true);
    _bar.changed.connect(this, [this](double) { redraw(); });
}

ColumnList::~ColumnList() = default;

void ColumnList::set_column(int column, const Column& settings) {
    _columns[column] = settings;
    minimum_changed();
    redraw();
}

void ColumnList::set_titles(bool shown) {
    _titles = shown;
    minimum_changed();
    arrange_later();
    redraw();
}

// The bar gets its new range in `arrange`, not here. Several changes before the next layout
// therefore cost one rebuild, and a list that is briefly empty doesn't lose its scroll position.
void ColumnList::_rows_changed() {
    _flat_stale = true;
    arrange_later();
    redraw();
}

const std::vector<ColumnList::Flat>& ColumnList::_flat() const {
    if (!_flat_stale) return _flat_rows;
    // Both are reset before the walk: `_is_tree` becomes true again once a listed row has rows
    // below, even if those are folded away or invisible.
    _flat_stale = _is_tree = false;
    _flat_rows.clear();
    // Walks depth first, so the order is that on screen. An invisible row takes its whole branch
    // with it, while a collapsed one is listed without its branch: a collapsed A holding B,
    // followed by C, gives A and C, both at depth 0.
    const auto collect = [this](const auto& self, const ListRow& above, int depth) -> void {
        for (const auto& row : above._rows) {
            if (!row->_visible) continue;
            _flat_rows.push_back({row.get(), depth});
            _is_tree |= !row->_rows.empty();
            if (!row->_collapsed) self(self, *row, depth + 1);
        }
    };
    collect(collect, *_root, 0);
    return _flat_rows;
}

int ColumnList::_index(const ListRow* row) const {
    // `_flat` has to be called first, as it brings `_flat_rows` up to date for the comparison
    // below.
    const auto found = std::ranges::find(_flat(), row, &Flat::row);
    return found == _flat_rows.end() ? -1 : static_cast<int>(found - _flat_rows.begin());
}

ListRow* ColumnList::next_row(const ListRow* from, int step) const {
    const auto& rows = _flat();
    const int now = _index(from);
    // There is no wrapping: from index 4 of 5 rows, a step of 1 gives 5 and so null. An empty list
    // gives 0 or -1, which are both out of range too.
    const int next = now < 0 ? (step > 0 ? 0 : static_cast<int>(rows.size()) - 1) : now + step;
    return next >= 0 && next < static_cast<int>(rows.size()) ? rows[next].row : nullptr;
}

void ColumnList::select(ListRow* row) {
    if (row && row->_gone) row = nullptr; // a listener was given it before another removed it
    if (row == _selected) return;
    _selected = row;
    redraw();
    // The selection is already in place when listeners run, so they may select again from within.
    // Selecting nothing sends no signal.
    const Listening listening(*this);
    if (row) row_selected(*row);
}

double ColumnList::_title_height() const {
    if (!_titles) return 0;
    return Font::regular().line_height(look(SizeItem::TITLE_FONT)) + look(StyleItem::TITLE).margin.sum().y;
}

double ColumnList::_row_height() const { return Font::regular().line_height(_size()) + look(SizeItem::GAP_Y); }

Rect ColumnList::_row_area() const {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    // The bar takes room only once `arrange` has given it a width. Top and height don't depend on
    // it, so `arrange` can use them to decide whether a bar is needed.
    const double top = margin.top + _title_height(), bar = _bar.area.w > 0 ? _bar.room() : 0;
    return {margin.left, top, std::max(0.0, size().x - margin.sum().x - bar),
            std::max(0.0, size().y - margin.bottom - top)};
}

double ColumnList::_indent(const Flat& flat) const {
    // As soon as one listed row has rows below, every row leaves room for the fold mark, so that
    // texts of equal depth line up. Depth 2 adds 28 to that.
    return _is_tree ? look(SizeItem::THICKNESS) + flat.depth * INDENT : 0;
}

Rect ColumnList::row_rect(const ListRow& row) const {
    const int index = _index(&row);
    if (index < 0) return {};
    const Rect area = _row_area();
    // The result may lie outside the row area, as rows scrolled out of view are not cut off here.
    return {area.x, area.y + index * _row_height() - _bar.value(), area.w, _row_height()};
}

ListRow* ColumnList::row_at(const Vec2& at) const {
    const Rect area = _row_area();
    if (!area.contains(at)) return nullptr;
    // `contains` has ruled out places above the area, so the cast gets no negative number. With
    // rows 20 high, scrolled by 50, a place 15 below the top gives 65 / 20, row 3.
    const auto index = static_cast<size_t>((at.y - area.y + _bar.value()) / _row_height());
    return index < _flat().size() ? _flat_rows[index].row : nullptr;
}

void ColumnList::scroll_to(const ListRow& row) {
    for (ListRow* above = row.parent(); above; above = above->parent()) above->set_collapsed(false);
    // Unfolding has only marked the layout. It has to run now, so that the bar knows the longer
    // range before `reveal` is asked for a place in it.
    settle();
    const int index = _index(&row);
    // A row that is invisible itself, or lies below an invisible one, has no place to scroll to.
    if (index < 0) return;
    _bar.reveal(index * _row_height(), (index + 1) * _row_height());
}

// Asks for the least column widths and a single row; whatever doesn't fit is scrolled or cut.
Vec2 ColumnList::content_minimum() const {
    double width = 0;
    for (const Column& column : _columns) width += column.least;
    return look(StyleItem::NORMAL).margin.sum() + Vec2(width, _title_height() + _row_height());
}

void ColumnList::arrange() {
    const Rect area = _row_area();
    const double height = _flat().size() * _row_height(), thickness = _bar.thickness();
    const double right = size().x - look(StyleItem::NORMAL).margin.right;
    // The half unit of tolerance keeps rounding from bringing up a bar: 200 of rows in an area of
    // 199.6 get none.
    _bar.area = height > area.h + 0.5 ? Rect{right - thickness, area.y, thickness, area.h} : Rect{};
    _bar.step = 3 * _row_height();
    _bar.set_range(area.h, height);
    redraw();
}

double ColumnList::_width(ListRow::Cell& cell) const {
    // Measured at font size 1 and scaled afterwards, so a cached width survives a change of the
    // font size: 6.5 becomes 104 at size 16.
    if (cell.width < 0) cell.width = Font::regular().width(cell.text, 1);
    return cell.width * _size();
}

// First gives each column the width it asks for, then either shares out what is left or takes back
// what is missing. It must run before rows are drawn, since changed texts do no more than ask for
// a redraw.
void ColumnList::_set_widths() {
    const double gap = look(SizeItem::GAP), title_size = look(SizeItem::TITLE_FONT);
    double spare = _row_area().w, shares = 0, cut = 0;
    for (size_t i = 0; i < _columns.size(); ++i) {
        const Column& column = _columns[i];
        double width = column.least;
        if (_titles && !column.clips) width = std::max(width, Font::regular().width(column.title, title_size) + gap);
        // Takes in the rows scrolled out of view as well, so that the columns don't jump while
        // scrolling.
        if (!column.clips && column.expand <= 0) {
            for (const Flat& flat : _flat())
                width = std::max(width, std::ceil(_width(flat.row->_cells[i]) + (i == 0 ? _indent(flat) : 0)) + gap);
        }
        _widths[i] = width;
        spare -= width;
        shares += column.expand;
        // Counts how much could be taken back if the columns turn out too wide.
        cut += width - column.least;
    }
    // Shares are of the whole width that such columns have together, so that 3 : 2 is what one sees.
    if (spare > 0 && shares > 0) {
        // Two columns at 100 with shares 3 and 2 and 300 to spare have 500 together, which makes
        // them 300 and 200.
        double together = spare, left = shares;
        for (size_t i = 0; i < _columns.size(); ++i)
            if (_columns[i].expand > 0) together += _widths[i];
        // With widths 50 and 200, shares 3 and 1 and 150 to spare, the second would get 100 of
        // 400. It keeps its 200 and leaves the other 200 to the first.
        for (size_t i = 0; i < _columns.size(); ++i) { // one whose share is below its least width keeps that
            if (_columns[i].expand <= 0 || _widths[i] <= together * _columns[i].expand / left) continue;
            together -= _widths[i];
            left -= _columns[i].expand;
        }
        // `max` holds the columns taken out above at their width, and `left` is checked because it
        // divides.
        for (size_t i = 0; i < _columns.size(); ++i)
            if (_columns[i].expand > 0 && left > 0)
                _widths[i] = std::max(_widths[i], together * _columns[i].expand / left);
    } else if (spare < 0 && cut > 0) {
        // Each column gives up the same part of what it has above its least width. For widths 200
        // and 100, least widths of 100 and a room of 250, the part is 0.5, which gives 150 and
        // 100. At 1 they stop at their least widths, even if that is still too wide.
        const double part = std::min(1.0, -spare / cut);
        for (size_t i = 0; i < _columns.size(); ++i) _widths[i] -= (_widths[i] - _columns[i].least) * part;
    }
}

// --- Drawing

void ColumnList::draw(Canvas& canvas) {
    canvas.style(own_rect(), look(StyleItem::NORMAL));
    // `_draw_titles` and `_draw_row` read the widths set here.
    _set_widths();
    const Rect area = _row_area();
    const double height = _row_height();
    const auto& rows = _flat();
    canvas.clip(area);
    // Starts at the first row that is at least partly in view: scrolled by 50 with rows 20 high,
    // that is row 2, drawn 10 above the area and clipped there.
    for (auto i = static_cast<size_t>(_bar.value() / height); i < rows.size(); ++i) {
        const double y = area.y + i * height - _bar.value();
        if (y >= area.bottom()) break;
        _draw_row(canvas, rows[i], {area.x, y, area.w, height});
    }
    canvas.clip();
    if (_titles) _draw_titles(canvas);
    _bar.draw(canvas);
}

void ColumnList::_draw_titles(Canvas& canvas) {
    const Font& font = Font::regular();
    const FlatStyle& style = look(StyleItem::TITLE);
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const double size = look(SizeItem::TITLE_FONT), baseline = margin.top + style.margin.top + font.ascent(size);
    double x = margin.left;
    for (size_t i = 0; i < _columns.size(); ++i) {
        // The last title reaches to the right margin, and so covers the strip above the bar, which
        // `_widths` leaves out.
        const double width = i + 1 < _columns.size() ? _widths[i] : this->size().x - margin.right - x;
        canvas.style({x, margin.top, width, _title_height()}, style);
        canvas.text({x + style.margin.left, baseline},
                    with_ellipsis(font, _columns[i].title, size, width - style.margin.sum().x), size,
                    look(ColorItem::TITLE));
        x += width;
    }
}

// A long cell keeps what stands behind a dot, if that is short: "Mountain…Level 2". It tells similar rows apart.
static std::string shortened(const Font& font, std::string_view text, double size, double room) {
    static constexpr std::string_view DOT = " · ";
    const size_t dot = text.rfind(DOT);
    const std::string_view end = dot == text.npos ? "" : text.substr(dot + DOT.size());
    const double width = font.width(end, size);
    // An ending wider than half the room would leave too little of the beginning, so the text is
    // then cut as a whole, like one without a dot.
    if (end.empty() || width > room / 2) return with_ellipsis(font, text, size, room);
    return with_ellipsis(font, text.substr(0, dot), size, room - width, true).append(end);
}

void ColumnList::_draw_row(Canvas& canvas, const Flat& flat, const Rect& area) {
    const Font& font = Font::regular();
    ListRow& row = *flat.row;
    const double size = _size(), gap = look(SizeItem::GAP);
    if (&row == _selected)
        canvas.style(area, look(StyleItem::SELECTED));
    else if (hovered() && area.contains(_pointer))
        canvas.style(area, look(StyleItem::HOVER));
    const Color& color = look(disabled()          ? ColorItem::TEXT_DISABLED
                              : &row == _selected ? ColorItem::TEXT_SELECTED
                                                  : ColorItem::TEXT);
    const double baseline = area.y + std::floor(look(SizeItem::GAP_Y) / 2) + font.ascent(size);
    const double indent = _indent(flat);
    if (!row._rows.empty()) {
        // The mark is centred in the strip that `_indent` keeps free before the text; `_press`
        // tests the same strip.
        const Vec2 at(area.x + indent - look(SizeItem::THICKNESS) / 2, area.center().y);
        const Vec2 right[] = {at + Vec2(-2, -4), at + Vec2(3, 0), at + Vec2(-2, 4)};
        const Vec2 down[] = {at + Vec2(-4, -2), at + Vec2(4, -2), at + Vec2(0, 3)};
        canvas.polygon(row._collapsed ? right : down, look(ColorItem::LINE).with_alpha(0.9));
    }
    double x = area.x;
    for (size_t i = 0; i < _columns.size(); ++i) {
        ListRow::Cell& cell = row._cells[i];
        // Half the gap is left free on both sides: a column 100 wide with a gap of 8 and no indent
        // has a room of 92.
        const double left = x + (i == 0 ? indent : 0) + gap / 2, room = x + _widths[i] - left - gap / 2;
        x += _widths[i];
        if (cell.text.empty() || room <= 0) continue;
        // A disabled list ignores the cells' own colors, so that it looks disabled throughout.
        const Color& own = cell.colored && !disabled() ? cell.color : color;
        if (const double width = _width(cell); width <= room + 0.5)
            canvas.text({_columns[i].right ? left + room - width : left, baseline}, cell.text, size, own);
        else
            canvas.text({left, baseline}, shortened(font, cell.text, size, room), size, own);
    }
}

// --- Input

std::string ColumnList::tooltip_at(const Vec2& at) const {
    ListRow* row = row_at(at);
    double x = _row_area().x;
    for (size_t i = 0; row && i < _columns.size(); ++i) {
        x += _widths[i];
        if (at.x >= x) continue;
        ListRow::Cell& cell = row->_cells[i];
        // The cell's own tooltip comes first, then the full text of a cut cell, but only if the
        // list has no tooltip of its own.
        if (!cell.tooltip.empty()) return cell.tooltip;
        const bool cut = _width(cell) + look(SizeItem::GAP) > _widths[i] + 0.5;
        return cut && tooltip().empty() ? cell.text : tooltip();
    }
    return tooltip();
}

void ColumnList::part_input(InputEvent& event) {
    // The wheel is left to `control_input`, which hands it to the bar.
    if (!event.is_wheel()) _bar.input(event);
}

void ColumnList::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) return _act(event);
    if (event.kind == InputKind::KEY && event.pressed) {
        const auto& rows = _flat();
        if (rows.empty()) return;
        // One row less than fits, so that a row of the old page stays in view: 200 with rows 20
        // high gives 9. It is at least 1, or the keys would do nothing in a low list.
        const int page = std::max(1, static_cast<int>(_bar.page() / _row_height()) - 1);
        // Without a selection, or with the selected row folded away, paging counts from the first
        // row.
        const int last = static_cast<int>(rows.size()) - 1, now = std::max(0, _index(_selected));
        int next = now;
        switch (event.physical) {
        case Key::HOME: next = 0; break;
        case Key::END: next = last; break;
        case Key::PAGE_UP: next = std::max(0, now - page); break;
        case Key::PAGE_DOWN: next = std::min(last, now + page); break;
        default: return;
        }
        event.use();
        ListRow* row = rows[next].row;
        scroll_to(*row);
        return select(row);
    }
    if (event.kind != InputKind::MOUSE_BUTTON && event.kind != InputKind::MOUSE_MOTION) return;
    if (event.is_wheel()) return _bar.input(event);
    if (event.kind == InputKind::MOUSE_MOTION) {
        // Has to be compared before `_pointer` moves on; within the same row nothing looks
        // different.
        if (row_at(event.position) != row_at(_pointer)) redraw();
        _pointer = event.position;
        return;
    }
    if (is_click(event, event.button)) _press(event);
}

void ColumnList::_press(InputEvent& event) {
    ListRow* row = row_at(event.position);
    if (!row) return;
    event.use();
    // Remembers this press for the next one, which may be the second half of a double click.
    const Vec2 at = event.position, before = std::exchange(_pressed_at, at);
    const MouseButton button = event.button;
    const double indent = _row_area().x + _indent(_flat()[_index(row)]), mark = look(SizeItem::THICKNESS);
    // A press on the fold mark folds without selecting. The strip ends where the row's text
    // begins: with a mark of 16 at depth 1, it runs from 14 to 30 within the row.
    if (button == MouseButton::LEFT && !row->_rows.empty() && at.x >= indent - mark && at.x < indent)
        return row->set_collapsed(!row->_collapsed);

    // The first half of a double click has selected its row, which may have moved on since.
    if (event.double_click && row_at(before) != _selected) return;
    // Has to be read before `select`, after which the row would pass as selected in either case.
    const bool twice = event.double_click && row == _selected;
    // Spans all three signals. With just the one inside `select`, a row removed by its listener
    // would be destroyed before `_gone` is read here.
    const Listening listening(*this);
    if (button == MouseButton::LEFT || button == MouseButton::RIGHT) select(row);
    if (!row->_gone) row_pressed(*row, at, button);
    if (!row->_gone && twice) row_activated(*row);
}

void ColumnList::_act(InputEvent& event) {
    const Listening listening(*this);
    ListRow* row = _selected;
    ListRow* next = nullptr;
    if (event.text == "ui_up") next = next_row(row, -1);
    if (event.text == "ui_down") next = next_row(row, 1);
    if (event.text == "ui_left" && row) {
        // Left folds an open row first, and moves to the row above it the next time.
        if (!row->_rows.empty() && !row->_collapsed) return event.use(), row->set_collapsed(true);
        next = row->parent();
    }
    if (event.text == "ui_right" && row && !row->_rows.empty() && row->_collapsed)
        return event.use(), row->set_collapsed(false);
    if (event.text == "ui_accept" && row) return event.use(), row_activated(*row);
    // At either end of the list the event stays unused.
    if (!next) return;
    event.use();
    scroll_to(*next);
    select(next);
}

} // namespace kt
