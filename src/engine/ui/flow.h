#pragma once

#include "engine/ui/control.h"

namespace kt {

// Children in reading order at their minimum size; a new line begins where the next one doesn't fit.
class Flow : public Control {
public:
    explicit Flow(double gap_x = 4, double gap_y = 4);

    LayoutValue<double> gap_x, gap_y;
    LayoutValue<Align> pack{this, Align::BEGIN}; // where each line stands in the width

    ControlKind kind() const override { return ControlKind::WRAP_ROW; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;

private:
    struct Line {
        size_t first, count; // among the children that take room
        double width, height;
    };
    std::vector<Control*> _shown() const;
    std::vector<Line> _lines(const std::vector<Control*>& shown) const;
};

} // namespace kt
