#pragma once

#include "engine/ui/button.h"

namespace kt {

// Text that can be clicked, underlined while somebody points at it.
class LinkButton : public Button {
public:
    explicit LinkButton(std::string_view text = "");

    ControlKind kind() const override { return ControlKind::LINK; }

protected:
    void draw(Canvas& canvas) override;
};

} // namespace kt
