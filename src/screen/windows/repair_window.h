#pragma once

#include "screen/core/window.h"

namespace kt {

// What the flown ship has lost, and what it costs to mend.
class RepairWindow : public Window {
public:
    explicit RepairWindow(Hud& hud);
    void refresh() override;

private:
    Column& _page;
};

} // namespace kt
