#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Hud;
class Label;
class PhoneShell;

// What the game says while a window covers its messages: the newest of them, on a strip above the bar.
class PhoneNews : public Panel {
public:
    explicit PhoneNews(PhoneShell& shell);

    void follow(Hud& hud);

private:
    void _tell(std::string_view text, const Color& color);

    PhoneShell& _shell;
    Label& _line;
    Tween _fade;
};

} // namespace kt
