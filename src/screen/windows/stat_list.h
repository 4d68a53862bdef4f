#pragma once

#include "engine/ui/control.h"
#include "screen/windows/fit_sheet.h"

namespace kt {

// Figures below each other, under headings. A value too long for the line of its label stands below it.
class StatList : public Control {
public:
    StatList();
    void set_rows(std::vector<StatRow> rows);

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    std::string tooltip_at(const Vec2& at) const override;

private:
    double _height(size_t row) const;
    bool _breaks(const StatRow& row) const;
    void _draw_resists(Canvas& canvas, const ResistTable& resists, double top) const;

    std::vector<StatRow> _rows;
};

} // namespace kt
