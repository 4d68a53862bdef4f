#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// Brings the camera nearer to the ship or takes it further away.
class ZoomButtons : public Panel {
public:
    explicit ZoomButtons(Hud& hud) : _hud(hud) {}

protected:
    void ready() override;

private:
    Hud& _hud;
};

} // namespace kt
