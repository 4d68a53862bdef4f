#pragma once

#include "engine/ui/control.h"

namespace kt {

// A thin line: across a column, or upright in a row.
class Separator : public Control {
public:
    explicit Separator(bool upright = false);

    ControlKind kind() const override { return ControlKind::SEPARATOR; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;

private:
    bool _upright;
};

// Takes the spare room between its neighbours, or a fixed size.
class Spacer : public Control {
public:
    Spacer();
    explicit Spacer(double size);
};

} // namespace kt
