#pragma once

#include "engine/ui/scroll_bar.h"

namespace kt {

// Rows of text, one of them selected.
class RowList : public Control {
public:
    RowList();

    struct Row {
        std::string text;
        std::string tooltip;
        int64_t value = 0; // the owner's own
        std::optional<Color> color;
    };
    int add_row(std::string text, int64_t value = 0); // returns its index
    void set_row(int row, Row content);
    void clear_rows(); // the scroll value survives when rows follow in the same frame
    int row_count() const { return static_cast<int>(_rows.size()); }
    const Row& row(int index) const { return _rows[index]; }

    int selected() const { return _selected; } // -1 for none
    void select(int row);                      // without a signal
    Signal<int> chosen;                        // by the player, with either button
    Signal<int> activated;                     // double click or accept
    Signal<int> right_pressed;                 // after the row was selected
    int row_at(const Vec2& at) const;          // -1 beside them
    ScrollBar& bar() { return _bar; }

    ControlKind kind() const override { return ControlKind::ROW_LIST; }

protected:
    void arrange() override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    std::string tooltip_at(const Vec2& at) const override;
    void on_hover(bool on) override;
    void on_press_lost() override { _bar.let_go(); }

private:
    double _height() const; // of a row
    void _choose(int row);

    std::vector<Row> _rows;
    int _selected = -1, _over = -1;
    ScrollBar _bar{*this};
};

} // namespace kt
