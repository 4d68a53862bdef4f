/*
 * Puts the handbook together for the device in the player's hands and shows it as markup. page()
 * joins the sections that suit keyboard, thumb or pad; without a keyboard each line also goes
 * through without_keys, which replaces key markers by the way to the command or drops the line.
 * Headings are then coloured, and Controls puts the result into the text view. As all of this
 * depends on the controls, a change in them makes the window renew itself.
 */
#include "screen/windows/handbook.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/rich_text.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/pad_menu.h"
#include "screen/phone/phone_sheets.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/markup.h"

namespace kt {

static constexpr std::string_view BLUE = "7fd0f0"; // of headings, and of what stands for a key

Handbook::Handbook(Hud& hud) : Window(hud), _text(body.add<RichText>()) {
    _text.expand = true;
    _text.set_custom_minimum({610, 0});
    auto& buttons = body.add<Row>(8);
    add_costly_button(buttons, "Reset window layout", [&hud] { hud.places->reset(); });
    Controls& controls = *Controls::instance;
    controls.prompt_button(add_button(buttons, "Controls", [&hud] { hud.window<ControlsWindow>().open(); }),
                           "controls");
    // refresh gives changed() nothing to compare, so a change of keys or device has to be
    // announced here, or the old page would stay.
    controls.changed.connect(this, [this] { renew(); });
}

void Handbook::refresh() {
    if (changed()) Controls::instance->rich(_text, page());
}

// Goes through without_keys like the rest of the page: a line with the word "mouse" in it would be
// left out.
static constexpr std::string_view WITH_A_THUMB = R"(IN ONE HAND
  Drag to look around, and spread two fingers to zoom in.
  Tap what you see in space or in the overview to select it.
  Hold your finger on almost anything for its menu, your ship's gauges too.
  Tap a module below them to switch it on or off.
  Tap empty space twice and your ship flies that way.
  Fly and Combat have the commands for what is selected, Windows the rest.
  More > Local pilots shows the LOCAL list.
  Kiosks sell modules and supplies: choose them in the market, then walk the station.
  There, tap where to go, or what to use.
)";

// A marker here stays one if its action has a button on the pad; otherwise it becomes the entry in
// the pad's menu, and without such an entry the line is dropped.
static constexpr std::string_view WITH_A_PAD = R"(WITH A GAMEPAD
  {@gp_fly_up} flies where you look, {@gp_look_left} {@gp_look_right} turn the camera.
  {@gp_prev} {@gp_next} select what the overview lists.
  {@gp_context} opens the menu of what is selected or has the yellow frame.
  {@gp_windows} gives the next window that frame, {@gp_back} closes it.
  {@gp_menu} opens the menu with everything else.
  {@gp_cursor} switches a cursor on and off, for the star map and the probe scanner.
  "Controller" in the window bar explains every button.
)";

static bool by_thumb() { return Controls::instance->device() == InputDevice::TOUCH; }

// What leads to a command that has no key: a phone's button, an entry in a pad's menu. Empty where nothing does.
static std::string way_to(std::string_view action) {
    // An empty answer takes the whole line out of the handbook, so a thumb doesn't read about the
    // window of keys.
    if (by_thumb()) return action == "controls" ? "" : PhoneSheets::way_to(action); // those are keys
    const ActionDef* known = Controls::definition(action);
    // An action that Controls doesn't know keeps its marker, as does one with a pad button. The
    // pad's menu is asked only for a known action whose first pad binding is empty.
    return !known || !known->pad[0].empty() ? strf("{@%s}", action) : PadMenu::way_to(action);
}

// The same line for a thumb or a pad. Lines about the mouse, or about keys that nothing stands for, are left out: then it
// is empty.
static std::string without_keys(std::string_view line) {
    if (line.find("{#") != line.npos || line.find("mouse") != line.npos) return "";
    // Sticks and shoulders do what a mouse clicks in space.
    if (!by_thumb() && (line.starts_with("  Click") || line.starts_with("  Double-click"))) return "";
    std::string told;
    // Takes the line apart marker by marker. In "  {@stop} stops the ship." the marker begins at 2
    // and its brace closes at 8, so 8 - 2 - 2 = 4 letters from 4 on give "stop"; then 9 characters
    // are cut off and the search goes on in the rest. Every marker needs its closing brace, since
    // that is how the loop moves on.
    for (size_t at; (at = line.find("{@")) != line.npos;) {
        const size_t end = line.find('}', at);
        const std::string way = way_to(line.substr(at + 2, end - at - 2));
        // One marker that leads nowhere is enough to drop the line, even if others in it were
        // already replaced.
        if (way.empty()) return "";
        told += strf("%s%s", line.substr(0, at), colored(way, BLUE));
        line.remove_prefix(end + 1);
    }
    // What is left after the last marker still has to be added; for a line without markers that is
    // the whole line.
    return Controls::instance->worded(told + std::string(line));
}

// No keys: it holds for mouse, pad and thumb.
static constexpr std::string_view FIRST_STEPS = R"(FIRST STEPS
  Some modules wait in your hangar. Double-click them in the fitting window to fill free slots.
  Agents pay best: open Missions, and accept a courier or mining mission.
  To mine, undock, choose Mining in the overview, select an asteroid or a belt and warp to it.
  Once you are there, approach an asteroid, lock it and switch on your mining beam.
  When somebody shoots at you, choose Combat in the overview: there you see who it is.
  When your hold is full, choose Travel, select the station and dock. Its market buys ore.
  Kiosks sell more modules. Choose one in the market, and walk the station to it.
  Market orders has some from other pilots, without a walk.
  With a shield booster you can take on pirates. Begin with sites of level 1.
  Your next ship comes empty: keep credits for its modules.
  Autofit in the fitting window buys what suits it.
)";

std::string Handbook::page() {
    // With keys, the part on mouse and keyboard comes last. Without them it is left out, and the
    // part for thumb or pad stands before the long text, where it is read early.
    const bool keys = Controls::instance->has_keys();
    const std::string text = keys ? strf("%s%s%s", FIRST_STEPS, TEXT, WITH_MOUSE_AND_KEYS)
                                  : strf("%s%s%s", FIRST_STEPS, by_thumb() ? WITH_A_THUMB : WITH_A_PAD, TEXT);
    std::string page;
    for (std::string line : split(text, "\n")) {
        // With keys the markers stay in the line as they are, and refresh hands them to Controls
        // along with the page.
        if (!keys) line = without_keys(line);
        // Drops the lines that without_keys has emptied, and also the empty piece after a final
        // line break.
        if (line.empty()) continue;
        if (!page.empty()) page += '\n';
        // The indent alone tells text from headings: "FLIGHT" becomes bold and blue, "  {@stop}
        // stops the ship." stays plain. A line that lost its blanks would look like a heading.
        page += line.starts_with(' ') ? line : bold(colored(line, BLUE));
    }
    return page;
}

} // namespace kt
