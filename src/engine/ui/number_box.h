#pragma once

#include <optional>

#include "engine/ui/number_range.h"
#include "engine/ui/text_field.h"

namespace kt {

// Reads a number as people write it: 1,250.50 and 1.250,50 and 1 250.5 and 1'250.5, 15k and 2.5M. The last dot or comma
// begins the decimals, unless it parts thousands. A single dot does that only in `whole` numbers: 1.250 is a price.
std::optional<double> read_number(std::string_view written, bool whole);

// A number to type or to step with the arrows at its end. What is typed counts with Enter or when the focus goes. While a
// pad holds a direction, it goes faster and faster.
class NumberBox : public Control {
public:
    explicit NumberBox(double least = 0, double most = 100, double step = 1);

    double value() const { return _value; }
    void set_value(double value); // to the nearest step; signals when it changed
    double typed() const; // the value that a number still being typed would give; `field().changed` tells of each key
    void set_range(double least, double most, double step);
    void set_most(double most); // a number that stood at the end of the range stays there
    bool takes_more = false; // typed numbers may exceed the range; steps stop at its end
    // For a box beside a button that acts on its number: what is no number stays there, and `typed` gives 0. Elsewhere the
    // last number comes back when the focus goes.
    bool keeps_unread = false;
    void set_prefix(std::string prefix); // before the number, while it isn't being typed
    TextField& field() const { return *_field; }
    Signal<double> changed;

    ControlKind kind() const override { return ControlKind::NUMBER_BOX; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_disabled(bool on) override { _field->set_disabled(on); }

private:
    std::optional<double> _read() const; // nothing while the field holds no number
    bool _unread() const; // the field keeps what is no number
    bool _is_typed() const; // the field holds what the player typed, not the number
    double _most_typed() const;
    void _set(double value, double most);
    void _step(double steps);
    void _take_typed();
    void _show();

    TextField* _field;
    NumberRange _range;
    double _value;
    int _repeats = 0; // by a pad that holds a direction
    std::string _prefix;
};

} // namespace kt
