#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// What a docked player finds first: the station's name, the way out, and a tile for each service.
class StationPanel : public Panel {
public:
    explicit StationPanel(Hud& hud) : _hud(hud) { hide(); }

    void refresh() {}

private:
    Hud& _hud;
};

} // namespace kt
