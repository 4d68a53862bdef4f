#pragma once

#include "engine/ui/control.h"

namespace kt {

// Children in rows of `columns`. A column is as wide as its widest child, and takes spare room when one of them
// expands.
class Grid : public Control {
public:
    explicit Grid(int columns, double gap_x = 4, double gap_y = 4);

    LayoutValue<int> columns;
    LayoutValue<double> gap_x, gap_y;

    ControlKind kind() const override { return ControlKind::GRID; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;

private:
    struct Lines {
        std::vector<double> widths, heights;
        std::vector<bool> expands;
    };
    Lines _lines() const;
};

} // namespace kt
