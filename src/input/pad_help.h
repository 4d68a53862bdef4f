#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Panel;
class RichText;

// The CONTROLLER window: what each button and stick does, with the player's own buttons.
class PadHelp : public Node {
public:
    static const std::string_view TEXT; // lines without an indent are headings
    static std::string page(); // as markup

    Panel* window() const; // null before its first opening in this game
    void toggle();

private:
    void _build();
    void _write();

    Ref<Panel> _win;
    Ref<RichText> _text;
};

} // namespace kt
