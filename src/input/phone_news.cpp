/*
 * Shows the HUD's newest message for four seconds and then fades it out; it hears nothing until
 * follow() has connected it to a HUD.
 */
#include "input/phone_news.h"

#include "engine/ui/label.h"
#include "hud/hud.h"
#include "input/controls.h"
#include "input/phone_look.h"
#include "input/phone_shell.h"
#include "input/phone_windows.h"

namespace kt {

static constexpr double STAYS = 4, FADES = 0.5; // seconds

PhoneNews::PhoneNews(PhoneShell& shell) : Panel(phone_panel(PHONE_BAR, 10)), _shell(shell), _line(add<Label>("", 15)) {
    mouse = MouseFilter::IGNORE;
    _line.set_wrap(Wrap::WORDS);
    hide();
}

void PhoneNews::follow(Hud& hud) {
    hud.said.connect(this, [this](std::string_view text, const Color& color) { _tell(text, color); });
}

void PhoneNews::_tell(std::string_view text, const Color& color) {
    if (!_shell.windows->visible()) return;
    _line.set_text(Controls::plain(text));
    _line.set_color(color);
    show();
    _shell.put_on_bar(*this);
    // Without this, a message that comes 3 seconds after another would be hidden 1.5 seconds later
    // by the older fade.
    _fade.stop();
    _fade = tween();
    _fade.wait(STAYS).value(1, 0, FADES, [this](double now) { set_opacity(now); }).then([this] { hide(); });
    // The stopped fade may have left the strip half transparent.
    set_opacity(1);
}

} // namespace kt
