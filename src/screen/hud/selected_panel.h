#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Button;
class Hud;
class Label;

// The object that the player selected, with the commands for it.
class SelectedPanel : public Panel {
public:
    explicit SelectedPanel(Hud& hud) : _hud(hud) {}

    void refresh(); // each frame

protected:
    void ready() override;

private:
    Hud& _hud;
    Label* _name = nullptr;
    Label* _facts = nullptr;
    std::vector<Button*> _buttons; // one a command
    uint64_t _shown = 0; // id of the object in it, 0 for none
};

} // namespace kt
