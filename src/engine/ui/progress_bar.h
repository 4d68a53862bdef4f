#pragma once

#include "engine/ui/control.h"

namespace kt {

// A bar from 0 to 1, without text, as high as it is asked to be. It ignores the mouse.
class ProgressBar : public Control {
public:
    ProgressBar() { mouse = MouseFilter::IGNORE; }

    double value() const { return _value; }
    void set_value(double value); // in steps of a thousandth

    ControlKind kind() const override { return ControlKind::PROGRESS_BAR; }

protected:
    void draw(Canvas& canvas) override;

private:
    double _value = 0;
};

} // namespace kt
