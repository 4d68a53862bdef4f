#pragma once

#include "engine/ui/control.h"

namespace kt {

// Children one after the other. Each gets its minimum; the spare room goes to those with `expand`, by their `stretch`.
class Box : public Control {
public:
    Box(bool vertical, double gap);

    LayoutValue<double> gap;
    // Where the children stand together when none expands.
    LayoutValue<Align> pack{this, Align::BEGIN};

    ControlKind kind() const override { return ControlKind::BOX; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;

private:
    bool _vertical;
};

class Row : public Box {
public:
    explicit Row(double gap = 4) : Box(false, gap) {}
};

class Column : public Box {
public:
    explicit Column(double gap = 4) : Box(true, gap) {}
};

} // namespace kt
