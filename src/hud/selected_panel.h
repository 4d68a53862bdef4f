#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// The object that the player selected, with the commands for it.
class SelectedPanel : public Panel {
public:
    explicit SelectedPanel(Hud& hud);

    void refresh();

private:
    Hud& _hud;
};

} // namespace kt
