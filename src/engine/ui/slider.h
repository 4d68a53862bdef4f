#pragma once

#include "engine/ui/control.h"
#include "engine/ui/number_range.h"

namespace kt {

class Slider : public Control {
public:
    explicit Slider(double least = 0, double most = 1, double step = 0.01);

    double value() const { return _value; }
    void set_value(double value); // to the nearest step, without a signal
    Signal<double> chosen; // by the player, also by a press on the value that it has

    ControlKind kind() const override { return ControlKind::SLIDER; }

protected:
    Vec2 content_minimum() const override { return {150, 20}; }
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_hover(bool) override { redraw(); }
    void on_press_lost() override { _held = false; }

private:
    const NumberRange _range;
    double _value;
    bool _held = false;
};

} // namespace kt
