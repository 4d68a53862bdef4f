#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// A card for each locked target.
class TargetStrip : public Panel {
public:
    explicit TargetStrip(Hud& hud);

    void refresh();

private:
    Hud& _hud;
};

} // namespace kt
