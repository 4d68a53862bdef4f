/*
 * Shows a fixed help text for the pad in a window, with the signs of the buttons as they are set
 * at the moment. page() turns the plain text into markup by making its headings bold and colored,
 * and Controls::rich() then writes it to the text field, given the current style of pad. The
 * placeholders in braces stay in the text until that last step. A change in the controls renews
 * the window, and refresh() builds the page again only when changed() says so.
 */
#include "screen/windows/pad_help.h"

#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "screen/keys/controls.h"
#include "screen/windows/markup.h"

namespace kt {

// Lines in capitals are headings.
static constexpr std::string_view TEXT = R"(FLIGHT
  {@gp_fly_up} flies where you look, {@gp_fly_left} {@gp_fly_right} turn. Let go and the ship flies on; {@gp_stop} stops it.
  {@gp_look_left} {@gp_look_right} turn the camera. With {@gp_prev} or {@gp_next} held, {@gp_look_up} {@gp_look_down} zoom.
  {@gp_prev} {@gp_next} select the previous and the next object of the overview.
  {@gp_confirm} locks what is selected. Pressed again, it makes that your active target.
  {@gp_secondary} makes the next locked target the active one.
  {@gp_up} flies to the selected object, {@gp_left} orbits it at 500 m, {@gp_down} warps to it.
  {@gp_right} docks, jumps through the gate or loots the wreck, and flies there first.
  {@gp_context} opens a menu with everything that can be done with it.
  {@gp_back} closes the window in front. Without one, nothing is selected any more.

MODULES
  Hold {@gp_mod_high} for the high slots, {@gp_mod_mid} for the mid slots, both for the low slots.
  A list shows which button works which module. In order of the slots they are
  {@gp_confirm} {@gp_back} {@gp_secondary} {@gp_context} {@gp_up} {@gp_right} {@gp_down} {@gp_left}
  With weapon groups, {@gp_mod_high} and {@gp_confirm} {@gp_back} {@gp_secondary} {@gp_context} fire the groups 1 to 4,
  and {@gp_up} {@gp_right} {@gp_down} {@gp_left} work the first four high slots that are in no group.
  {@gp_mod_high} and {@gp_stop} switch siege mode. A cycle that has begun always runs to its end.

RANGES AND DAMAGE
  Hold {@gp_prev} or {@gp_next} and press {@gp_context}: rings show how far weapons, beams, drones and locks reach.
  Hold {@gp_prev} or {@gp_next} and press {@gp_secondary}: the DPS meter shows the damage of the last 5 seconds by type.
  OUT is what you and your drones deal, IN is what your ship takes.
  Both can be switched in the menu, too: {@gp_menu}

WINDOWS
  {@gp_menu} opens the menu: all windows, your ship, text size and buttons.
  {@gp_windows} gives the next window or panel the focus, a yellow frame.
  {@gp_up} {@gp_down} {@gp_left} {@gp_right} or the left stick move it, the right stick scrolls.
  {@gp_confirm} presses, {@gp_context} opens the menu of a thing, {@gp_secondary} is a double click.
  {@gp_prev} {@gp_next} turn the pages. {@gp_back} closes the window. After the last one the sticks fly again.
  In a text field {@gp_confirm} begins to type and {@gp_back} ends it.
  In the inventory and the market {@gp_stop} adds a thing to a selection, and {@gp_back} clears that.
  In the market {@gp_right} leads from a category to its goods, and {@gp_up} from the first one to the search.
  Drones and the frigates of a supercarrier get their orders in the menu; the fitting window fits those frigates.

STATION INTERIOR
  {@gp_menu} and "Walk the station" let you get up. The left stick walks, the right one looks, {@gp_stop} runs.
  {@gp_confirm} uses the terminal before you: market, shipyard, fitting, repair, industry, item hangar,
  agents, station services, navigation, and undocking at the gangway.
  What the market offers is sold at the kiosks, on the hangar's side of the doorway.
  {@gp_secondary} changes between your own eyes and a view from behind. {@gp_context} opens the menu of your ship.
  {@gp_back} closes the window in front, then leads back to the station's window.

WINDOW BAR
  It stands at the left edge and lists every window. Get there by "Windows..." in the menu.
  {@gp_confirm} opens a window or brings it to the front. In front already, it waits in the bar.

VIRTUAL CURSOR
  {@gp_cursor} switches a mouse cursor on and off, for the star map, the probe scanner and dragging.
  The right stick moves it. {@gp_confirm} clicks; hold it to drag. {@gp_context} is a right click.
  {@gp_secondary} is a double click, {@gp_up} {@gp_down} turn the wheel.

Mouse and keyboard work at any time. Touch them and the pad's signs are gone until its next button.)";

// Splits the text into lines, marks the headings and joins them again. Everything else passes
// through as it stands, with the indents and the placeholders.
static std::string page() {
    std::string page;
    for (const std::string& line : split(TEXT, "\n")) {
        // The break goes before each line but the first, so the page doesn't end with one. Blank
        // lines between the sections survive, because by then the page holds the first heading.
        if (!page.empty()) page += '\n';
        // A heading equals its own upper-case form. A blank line does too and has to be ruled out.
        // A line of nothing but placeholders is no heading, since the names in the braces are in
        // small letters: "{@gp_up}" would become "{@GP_UP}". This must therefore be tested before
        // the signs are put in, and a normal line needs at least one small letter.
        const bool heading = !line.empty() && line == to_upper(line);
        page += heading ? bold(colored(line, PageColor::HEAD)) : line;
    }
    return page;
}

// The text field is made in the initializer list because _text is a reference. The base class
// comes first, so body is there by then.
PadHelp::PadHelp(Hud& hud) : Window(hud), _text(body.add<RichText>()) {
    _text.expand = true;
    _text.set_custom_minimum({280, 200});
    // Without this an open window would go on showing the former buttons after a change of the
    // controls.
    Controls::instance->changed.connect(this, [this] { renew(); });
}

void PadHelp::refresh() {
    Controls& controls = *Controls::instance;
    // The style is read here and not kept, so each rebuild uses the one that holds now.
    if (changed()) controls.rich(_text, page(), 0, controls.pad_style());
}

} // namespace kt
