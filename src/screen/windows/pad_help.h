#pragma once

#include "screen/core/window.h"

namespace kt {

class RichText;

// What each button and stick of a pad does, with the player's own buttons.
class PadHelp : public Window {
public:
    explicit PadHelp(Hud& hud);
    void refresh() override;

private:
    RichText& _text;
};

} // namespace kt
