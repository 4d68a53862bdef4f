#pragma once

#include "screen/core/window.h"

namespace kt {

class Scroll;

// The ship tree, wherever the player is.
class ShipTreeWindow : public Window {
public:
    explicit ShipTreeWindow(Hud& hud);
    void refresh() override;
    void close() override;

private:
    Scroll& _scroll;
    Column& _page;
};

} // namespace kt
