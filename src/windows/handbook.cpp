#include "windows/handbook.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "input/controls.h"
#include "input/phone_shell.h"

namespace kt {

Handbook::Handbook(Hud& hud) {
    const HudWindow window = hud._window("PILOT'S HANDBOOK", 640, 560);
    win = window.win;
    _text = &window.body->add<RichText>();
    _text->expand = true;
    _text->set_custom_minimum({610, 0});
    auto& buttons = window.body->add<Row>(8);
    _button(buttons, "Reset window layout", [&hud] { hud.reset_layout(); });
    Controls& controls = *Controls::instance;
    controls.prompt_button(_button(buttons, "Controls", [&controls, &hud] { controls.open_window(hud); }), "controls");

    win->shown_changed.connect(this, [this](bool) { _write(); });
    controls.changed.connect(this, [this] {
        _stale = true;
        _write();
    });
}

static constexpr std::string_view WITH_A_THUMB = R"(IN ONE HAND
  Drag to look around, and spread two fingers to zoom in.
  Tap what you see in space or in the overview to select it.
  Hold your finger on almost anything for its menu.
  Tap empty space twice and your ship flies that way.
  Fly and Combat have the commands for what is selected, Windows the rest.
  Kiosks sell modules and supplies: choose them in the market, then walk the station.
  The keys below are those of a keyboard, if you connect one.
)";

// No keys: it holds for mouse, pad and thumb.
static constexpr std::string_view FIRST_STEPS = R"(FIRST STEPS
  Some modules wait in your hangar. Double-click them in the fitting window.
  Agents pay best: open Missions, and accept a courier or mining mission.
  To mine, undock, choose Mining in the overview and double-click an asteroid.
  Once you are there, lock it and switch on your mining beam.
  When your hold is full, choose Travel, select the station and dock. Its market buys ore.
  Kiosks sell more modules. Choose one in the market, and walk the station to it.
  Market orders has some from other pilots, without a walk.
  With a shield booster you can take on pirates. Begin with sites of level 1.
  Your next ship comes empty. Autofit in the fitting window buys what suits it.
)";

std::string Handbook::page() {
    const std::string text = strf("%s%s%s", FIRST_STEPS, PhoneShell::wanted() ? WITH_A_THUMB : "", TEXT);
    std::string page;
    for (const std::string& line : split(text, "\n")) {
        if (!page.empty()) page += '\n';
        page += line.starts_with(' ') ? line : strf("[b][color=#7fd0f0]%s[/color][/b]", line);
    }
    return page;
}

void Handbook::_write() {
    if (!win->visible() || !std::exchange(_stale, false)) return;
    Controls::instance->rich(*_text, page(), 0, InputDevice::KEYS);
}

} // namespace kt
