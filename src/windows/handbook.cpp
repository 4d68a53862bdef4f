/*
 * Builds the handbook's window and composes its text for the device in use. `page` joins the
 * chapters, passes each line through `for_thumbs` on a phone, and marks up the headings. `_write`
 * puts the result into the window, but not before it is visible and `_stale` says that the text is
 * out of date. Opening the window and changing the controls both lead there.
 */
#include "windows/handbook.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "input/controls.h"
#include "input/phone_sheets.h"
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
    // Dereferenced without a test: the controls must exist before the handbook is made.
    Controls& controls = *Controls::instance;
    controls.prompt_button(_button(buttons, "Controls", [&controls, &hud] { controls.open_window(hud); }), "controls");

    win->shown_changed.connect(this, [this](bool) { _write(); });
    controls.changed.connect(this, [this] {
        // If the window is hidden, the flag stays set and the text is written when it next opens.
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
  There, tap where to go, or what to use.
)";

// With the buttons of a phone in the place of keys. Lines about the mouse, or about keys without such a button, are left
// out: then it is empty.
static std::string for_thumbs(std::string line) {
    // The search heeds case: "mouse" drops a line, "MOUSE" doesn't.
    if (line.find("{#") != line.npos || line.find("mouse") != line.npos) return "";
    for (size_t at; (at = line.find("{@")) != line.npos;) {
        const size_t end = line.find('}', at);
        // In "Press {@dock} now" `at` is 6 and `end` 12, so 4 characters from 8 on name the
        // action, and 7 characters from 6 on are replaced.
        const std::string way = PhoneSheets::way_to(line.substr(at + 2, end - at - 2));
        // One action without a button drops the whole line, even if others in it have been
        // replaced already.
        if (way.empty()) return "";
        line.replace(at, end + 1 - at, strf("[color=#7fd0f0]%s[/color]", way));
    }
    return Controls::instance->worded(line);
}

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
    const bool phone = PhoneShell::wanted();
    // The parts are joined with nothing between them, so each must end in a line break, or the
    // next heading would run into its last line.
    const std::string text = phone ? strf("%s%s%s", FIRST_STEPS, WITH_A_THUMB, TEXT)
                                   : strf("%s%s%s", FIRST_STEPS, TEXT, WITH_MOUSE_AND_KEYS);
    std::string page;
    for (std::string line : split(text, "\n")) {
        if (phone) line = for_thumbs(std::move(line));
        // Skips the lines that `for_thumbs` dropped and the empty piece after the last line break.
        // The page therefore has no blank lines.
        if (line.empty()) continue;
        if (!page.empty()) page += '\n';
        // The leading blank alone tells text from headings, so the indentation in the chapters
        // matters.
        page += line.starts_with(' ') ? line : strf("[b][color=#7fd0f0]%s[/color][/b]", line);
    }
    return page;
}

void Handbook::_write() {
    // The order counts: while the window is hidden, the test stops before `exchange`, and `_stale`
    // survives until the text is really written.
    if (!win->visible() || !std::exchange(_stale, false)) return;
    Controls::instance->rich(*_text, page(), 0, InputDevice::KEYS);
}

} // namespace kt
