#pragma once

#include <string_view>

#include "engine/ui/box.h"

namespace kt {

class Hud;

// What the game says, the newest line last. Lines fade after some seconds.
class Feed : public Column {
public:
    explicit Feed(Hud& hud);

    // The text may hold "{@action}" and "{#glyph}" for pictures of keys; only then is the rest markup.
    void say(std::string_view text, const Color& color);
    void trim(); // the oldest lines make room for the list of pilots above

protected:
    void update(double delta) override;

private:
    Control& _add_rich(std::string_view text);
    void _wrap_long_lines();

    Hud& _hud;
    double _news_age = 0; // seconds since the newest line appeared, or came again as a warning or an error
};

} // namespace kt
