#pragma once

#include "screen/core/window.h"

namespace kt {

// The ship tree, wherever the player is.
class ShipTreeWindow : public Window {
public:
    explicit ShipTreeWindow(Hud& hud);
    void refresh() override;

private:
    Column& _page;
};

} // namespace kt
