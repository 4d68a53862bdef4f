/*
 * Shows the pilot's portrait and name above a text on the star system, wallet, cargo and route.
 * refresh() gathers a LocationReading each time and sets new text only when it differs from the
 * one shown. The pilot's part stands apart from that: show_pilot() has to be called after a
 * change. ready() creates the controls, so both need it to have run.
 */
#include "screen/hud/location_panel.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/core/places.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/first_screens.h"
#include "screen/hud.h"

namespace kt {

static constexpr double PORTRAIT = 44, PHONE_PORTRAIT = 60, TEXT_WIDTH = 330, PHONE_TEXT_WIDTH = 280;

std::string LocationReading::text() const {
    const double security = GameData::SYSTEMS[system].sec;
    std::string text = strf("[font_size=20][b]%s[/b][/font_size]   [color=%s][b]%.1f[/b][/color]\n", system,
                            GameData::sec_color(security).html(), security);
    // A system without a known region simply has one line less.
    if (const RegionDef* region = GameData::REGIONS.find(GameData::system_region(system)))
        text += strf("[color=%s]%s[/color]\n", region->color.html(), GameData::region_name(region->id));
    // The kt:: is needed, since the member `credits` hides the function of that name here.
    text += strf("Wallet: [color=#ffd36b]%s[/color]\n", kt::credits(credits));
    text += strf("Cargo: %s / %s m3\n", thousands(cargo), thousands(hold));
    // A route outranks the station: with jumps ahead "Docked" is not shown, even while docked.
    // AUTOPILOT appears only along with a route.
    if (jumps > 0) {
        text += strf("Route: [color=#ffe066]%s to %s[/color]", counted(jumps, "jump"), destination);
        if (autopilot) text += "  [color=#7fd0f0]AUTOPILOT[/color]";
    } else if (docked) {
        text += "[color=#7fd0f0]Docked[/color]";
    }
    return text;
}

void LocationPanel::ready() {
    set_offsets(10, 10, 360, 10);
    auto& column = add<Column>(6);
    // Comes before the text, so that the pilot stands on top.
    _add_pilot(column);
    _text = &column.add<RichText>();
    _text->mouse = MouseFilter::IGNORE;
    _text->set_fits_content(true);
    // The width is set, and the height follows the content.
    _text->set_custom_minimum({_hud.on_phone ? PHONE_TEXT_WIDTH : TEXT_WIDTH, 0});
    resized.connect(this, [this] {
        AnchorSpec spec = anchor_spec();
        spec.offsets.bottom = spec.offsets.top; // no higher than its text: what stands below has to make room for it
        set_anchor_spec(spec);
    });
    _hud.places->make_draggable(*this, "info");
}

void LocationPanel::refresh() {
    const SpaceGame& game = *_hud.game;
    // Cargo and hold are cut to whole numbers first, so a change too small to be seen sets no new
    // text.
    LocationReading now{.system = game.pilot.system,
                        .credits = game.account.credits,
                        .cargo = to_int64(game.stores.hold_used()),
                        .hold = to_int64(game.stores.hold_size()),
                        .autopilot = game.travel.autopilot,
                        .docked = game.is_docked()};
    // The route counts the system it starts from: four systems are three jumps, and a route of one
    // leaves no destination to show.
    if (!game.pilot.destination.empty() && game.travel.route.size() > 1) {
        now.destination = game.pilot.destination;
        now.jumps = game.travel.route.size() - 1;
    }
    if (now == _shown) return;
    _shown = std::move(now);
    // Reads _shown, because `now` has been moved from.
    _text->set_text(_shown.text());
}

// ---- the pilot

void LocationPanel::_add_pilot(Node& parent) {
    auto& chip = parent.add<Row>(8);
    _portrait = &chip.add<Portrait>();
    _portrait->set_custom_minimum(Vec2(_hud.on_phone ? PHONE_PORTRAIT : PORTRAIT));
    _portrait->set_tooltip("Edit pilot name and look\nRight-click: switch character");
    _portrait->cursor = Cursor::HAND;
    // The left button has to pass is_click(), while the right one acts as soon as it is pressed.
    // Both mark the event as used before they open anything.
    _portrait->pointer_input.connect(this, [this](InputEvent& event) {
        if (is_click(event, MouseButton::LEFT)) {
            event.use();
            open_pilot_screen(_hud, true);
        } else if (event.is_press(MouseButton::RIGHT)) {
            event.use();
            _open_pilot_menu();
        }
    });
    _name = &add_label(chip, "", 16, C_GOLD);
    _name->align = Align::CENTER;
    _name->expand = true;
    _name->set_overflow(Overflow::ELLIPSIS);
    // Fills the portrait and the label, so both must exist by now.
    show_pilot();
}

void LocationPanel::show_pilot() {
    _portrait->set_pilot(_hud.game->pilot.who.look);
    _name->set_text(_hud.game->pilot.who.name);
}

void LocationPanel::_open_pilot_menu() {
    SpaceGame& game = *_hud.game;
    // A pilot without a name still gets a title.
    _hud.menu->begin(game.pilot.who.name.empty() ? "Pilot" : game.pilot.who.name);
    _hud.menu->add_item("Edit pilot", [this] { open_pilot_screen(_hud, true); });
    _hud.menu->add_item("Switch character...", [this] { open_character_select(_hud); });
    _hud.menu->popup();
}

} // namespace kt
