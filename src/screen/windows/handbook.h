#pragma once

#include <string>
#include <string_view>

#include "screen/core/window.h"

namespace kt {

class RichText;

// The pilot's handbook: how the game is played, with the keys that the player has for it.
class Handbook : public Window {
public:
    explicit Handbook(Hud& hud);

    void refresh() override;

    // Headings stand at the left edge, their lines are indented by two blanks. Keys stand in it as "{@action}".
    static const std::string_view TEXT, WITH_MOUSE_AND_KEYS; // handbook_text.cpp
    static std::string page(); // as markup

private:
    RichText& _text;
};

} // namespace kt
