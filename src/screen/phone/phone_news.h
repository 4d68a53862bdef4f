#pragma once

#include "engine/ui/label.h"

namespace kt {

class SpaceGame;

// What the game says while a window covers its messages: the newest of them, in the place of the window's title.
class PhoneNews : public Label {
public:
    explicit PhoneNews(Label& title);

    void follow(SpaceGame& game);

private:
    void _tell(std::string_view text, const Color& color);

    Label& _title;
    Tween _fade;
};

} // namespace kt
