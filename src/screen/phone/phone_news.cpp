/*
 * Shows a message in place of the title for four seconds, fades it out in half a second and brings
 * the title back.
 */
#include "screen/phone/phone_news.h"

#include "game/game.h"
#include "screen/keys/controls.h"

namespace kt {

static constexpr double STAYS = 4, FADES = 0.5; // seconds

PhoneNews::PhoneNews(Label& title) : Label("", 13), _title(title) {
    expand = true;
    set_wrap(Wrap::WORDS);
    hide();
}

void PhoneNews::follow(SpaceGame& game) {
    game.events.said.connect(this, [this](std::string_view text, const Color& color) { _tell(text, color); });
}

void PhoneNews::_tell(std::string_view text, const Color& color) {
    if (!above()->shown()) return;
    set_text(Controls::plain(text));
    set_color(color);
    show();
    _title.hide();
    // A fade still running from the message before would hide this one too early.
    _fade.stop();
    _fade = tween();
    _fade.wait(STAYS).value(1, 0, FADES, [this](double now) { set_opacity(now); }).then([this] {
        hide();
        _title.show();
    });
    // The stopped fade may have left the label half transparent.
    set_opacity(1);
}

} // namespace kt
