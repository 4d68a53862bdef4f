#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Hud;
class Panel;
class RichText;

// The pilot's handbook: how the game is played, with the keys that the player has for it.
class Handbook : public Node {
public:
    explicit Handbook(Hud& hud);

    Panel* win;

    // Headings stand at the left edge, their lines are indented by two blanks. Keys stand in it as "{@action}".
    static const std::string_view TEXT, WITH_MOUSE_AND_KEYS; // handbook_text.cpp
    static std::string page(); // as markup

private:
    void _write();

    RichText* _text;
    bool _stale = true;
};

} // namespace kt
