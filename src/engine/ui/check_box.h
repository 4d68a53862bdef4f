#pragma once

#include "engine/ui/button.h"

namespace kt {

// A box to tick, with its text. `is_on` says whether it is ticked.
class CheckBox : public Button {
public:
    explicit CheckBox(std::string_view text = "", bool ticked = false);

    ControlKind kind() const override { return ControlKind::CHECK_BOX; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;

private:
    double _box() const;
};

} // namespace kt
