#pragma once

#include "engine/ui/column_list.h"

namespace kt {

// Rows of text: a list with one column and without a title.
class RowList : public ColumnList {
public:
    RowList() : ColumnList(1) {
        set_column(0, {.expand = 1, .clips = true});
        set_titles(false);
    }

    ListRow& add_row(std::string_view text) {
        ListRow& row = ColumnList::add_row();
        row.set_text(0, text);
        return row;
    }

    ControlKind kind() const override { return ControlKind::ROW_LIST; }
};

} // namespace kt
