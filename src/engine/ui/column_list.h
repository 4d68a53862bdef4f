#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/scroll_bar.h"

namespace kt {

class ColumnList;

// A row of a ColumnList, with a cell for each column. Its rows below fold away with it.
class ListRow {
public:
    void set_text(int column, std::string_view text);
    const std::string& text(int column) const { return _cells[column].text; }
    void set_color(int column, const Color& color);
    void set_color(const Color& color); // of all cells
    const Color& color(int column) const { return _cells[column].color; }
    void set_tooltip(int column, std::string_view text);

    // What the row stands for: the list makes nothing of it.
    Ref<Node> object;
    std::string key;
    int64_t value = 0;

    ListRow& add_row(int index = -1); // -1 puts it at the end
    const std::vector<std::unique_ptr<ListRow>>& rows() const { return _rows; }
    ListRow* parent() const; // null at the top
    void remove(); // with all rows below
    void clear(); // removes the rows below

    void set_collapsed(bool on);
    bool collapsed() const { return _collapsed; }
    void set_visible(bool on);
    bool visible() const { return _visible; }

private:
    friend class ColumnList;
    struct Cell {
        std::string text, tooltip;
        Color color;
        bool colored = false;
        double width = -1; // in parts of the font size; below 0 while it isn't measured
    };

    explicit ListRow(ColumnList& list, ListRow* above);
    void _mark_gone();

    ColumnList& _list;
    ListRow* _above; // the hidden root for those at the top
    std::vector<Cell> _cells;
    std::vector<std::unique_ptr<ListRow>> _rows;
    bool _collapsed = false, _visible = true, _gone = false;
};

// A list of rows with titled columns, of which one row can be selected. Rows are changed in place; the place to which
// it is scrolled survives also when it is cleared and filled again within a frame.
class ColumnList : public Control {
public:
    explicit ColumnList(int columns = 1);
    ~ColumnList() override;

    struct Column {
        std::string title;
        double least = 0; // its smallest width
        double expand = 0; // its share of the spare width; without one it is as wide as its longest cell
        bool clips = false; // a long cell is cut instead of widening it
        bool right = false; // figures stand below each other at the right
    };
    int columns() const { return static_cast<int>(_columns.size()); }
    void set_column(int column, const Column& settings);
    void set_titles(bool shown);

    ListRow& add_row(int index = -1) { return _root->add_row(index); }
    const std::vector<std::unique_ptr<ListRow>>& rows() const { return _root->rows(); }
    void clear() { _root->clear(); }
    // The next row that isn't hidden or folded away, up or down; from null the first or the last.
    ListRow* next_row(const ListRow* from, int step) const;

    ListRow* selected() const { return _selected; }
    void select(ListRow* row); // null selects nothing
    ListRow* row_at(const Vec2& at) const;
    Rect row_rect(const ListRow& row) const; // in this control; without size when it is folded away
    void scroll_to(const ListRow& row); // unfolds what it lies in
    ScrollBar& bar() { return _bar; }

    // Listeners may change, remove and select rows.
    Signal<ListRow&> row_selected; // also by `select`
    Signal<ListRow&> row_activated; // by a double click or the accept key
    // With the place in this control. The row is selected by then.
    Signal<ListRow&, const Vec2&, MouseButton> row_pressed;

    ControlKind kind() const override { return ControlKind::COLUMN_LIST; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
    void part_input(InputEvent& event) override;
    bool swipe(const Vec2& by) override { return _bar.swipe(by.y); }
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    std::string tooltip_at(const Vec2& at) const override;
    void on_hover(bool) override { redraw(); }
    void on_press_lost() override { _bar.let_go(); }

private:
    friend class ListRow;

    struct Flat { // a row that can be scrolled to
        ListRow* row;
        int depth;
    };
    // While one stands, rows that listeners remove stay readable.
    struct Listening {
        explicit Listening(ColumnList& list) : list(list) { ++list._listening; }
        ~Listening() {
            if (--list._listening == 0) list._removed.clear();
        }
        ColumnList& list;
    };
    const std::vector<Flat>& _flat() const;
    int _index(const ListRow* row) const; // among the flat ones, below 0 when it isn't there
    void _rows_changed();
    Rect _row_area() const; // below the titles and beside the bar
    double _width(ListRow::Cell& cell) const;
    void _set_widths();
    void _draw_titles(Canvas& canvas);
    void _draw_row(Canvas& canvas, const Flat& flat, const Rect& area);
    void _press(InputEvent& event);
    void _act(InputEvent& event);
    double _title_height() const;
    double _row_height() const;
    double _size() const { return look(SizeItem::FONT); }
    double _indent(const Flat& flat) const;

    std::vector<Column> _columns;
    std::vector<double> _widths;
    std::unique_ptr<ListRow> _root;
    ListRow* _selected = nullptr;
    Vec2 _pointer{-1, -1}, _pressed_at{-1, -1}; // in this control
    ScrollBar _bar{*this};
    mutable std::vector<Flat> _flat_rows;
    mutable bool _flat_stale = true, _is_tree = false;
    bool _titles = true;
    int _listening = 0;
    std::vector<std::unique_ptr<ListRow>> _removed; // by listeners
};

} // namespace kt
