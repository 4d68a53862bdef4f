/*
 * Puts the galaxy map in a window, with an info line and a row of tools below it. The canvas draws
 * and reports clicks and hovering; this class turns a left click into a destination and a right
 * click into a menu. Routes from the map go through set_destination, which hands them to the
 * game's travel object and then refreshes the map if it is open. The info line is worked out anew
 * from the canvas, the pilot and the route each time, and is laid out again only when its text
 * differs.
 */
#include "screen/windows/star_map.h"

#include <nlohmann/json.hpp>

#include "engine/base/counted.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/flow.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/text_field.h"
#include "galaxy/routes.h"
#include "game/core/jump_drive.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/info_page.h"
#include "screen/windows/star_map_canvas.h"
#include "sim/ship.h"

namespace kt {

static constexpr std::string_view SETTINGS_FILE = "star_map.cfg";

StarMap::StarMap(Hud& hud) : Window(hud) {
    canvas = &body.add<StarMapCanvas>(hud);
    canvas->expand = true;
    canvas->set_custom_minimum({600, 300});
    canvas->clicked.connect(this, [this](const SystemDef* system, MouseButton button) {
        // The system is null when the click hit none, so both buttons check it first.
        if (system && button == MouseButton::LEFT) set_destination(system->id);
        if (system && button == MouseButton::RIGHT) _menu(*system);
    });
    canvas->hover_changed.connect(this, [this] { _update_info(); });
    _build_row();
    // The saved view is set on the canvas directly. _set_true_scale would write the settings file
    // again and refresh a window that is still being built.
    if (Settings(SETTINGS_FILE).flag("map", "true_scale", false)) {
        canvas->set_true_scale(true);
        _view->set_text("View: True scale");
    }
}

void StarMap::_build_row() {
    info = &body.add<RichText>();
    info->set_look(SizeItem::NORMAL_FONT, 12);
    info->set_look(ColorItem::TEXT, C_DIM);
    info->set_fits_content(true);
    Controls::instance->changed.connect(this, [this] {
        // The text may be the same while the keys named in it have changed, so _told is emptied to
        // make _update_info lay it out again.
        _told.clear();
        _update_info();
        canvas->redraw();
    });
    auto& row = body.add<Flow>(6, 6);
    auto& search = row.add<TextField>();
    search.set_placeholder("Find system...");
    search.set_custom_minimum({170, 0});
    search.submitted.connect(this, [this, &search](const std::string& typed) {
        _find(typed);
        search.release_focus();
    });
    add_option(row, "Pilots", canvas->shows_pilots, [this] {
        canvas->redraw();
    }).set_tooltip("Show how many capsuleers are in each system");
    _view = &add_button(row, "View: Schematic", [this] { _set_true_scale(!canvas->true_scale()); });
    _view->set_tooltip("Schematic: systems evenly spaced so the gate layout is easy to read.\n"
                       "True scale: systems at their real positions, so you can see how far apart they really are "
                       "(light-years).");
    add_button(row, "Center on me", [this] { canvas->focus(game.pilot.system); });
    add_button(row, "Whole galaxy", [this] { canvas->show_galaxy(); });
    // There is no separate call for clearing: a route to the system where the pilot already is
    // does it. The system menu uses the same way.
    add_costly_button(row, "Clear Route", [this] { set_destination(game.pilot.system); });
}

void StarMap::show_system(std::string_view system) {
    // An unknown name changes nothing and doesn't open the map. The id is taken from the table's
    // entry, so the canvas doesn't depend on the caller's text.
    const SystemDef* known = GameData::SYSTEMS.find(system);
    if (!known) return;
    canvas->selected = known->id;
    canvas->focus(known->id);
    open();
}

void StarMap::refresh() {
    // A zoom of zero or less means that the map hasn't been aimed at anything yet. Only then is it
    // centred on the pilot; later refreshes leave the view where the player has moved it.
    if (canvas->zoom <= 0) canvas->focus(game.pilot.system);
    canvas->redraw();
    _update_info();
}

void StarMap::_set_true_scale(bool on) {
    canvas->set_true_scale(on);
    _view->set_text(on ? "View: True scale" : "View: Schematic");
    Settings settings(SETTINGS_FILE);
    settings.set("map", "true_scale", on);
    settings.save();
    refresh();
}

// ---- finding

const SystemDef* StarMap::search(std::string_view typed) {
    // Case and outer spaces don't count, and input that is blank finds nothing.
    const std::string wanted = to_lower(trimmed(typed));
    if (wanted.empty()) return nullptr;
    // One pass keeps the first name that begins with the text and the first that holds it
    // anywhere. For "ar", with Solara listed before Arden, holds is Solara and begins is Arden, so
    // Arden is found. An exact match ends the search at once, even if a longer name that begins
    // the same came earlier.
    const SystemDef *begins = nullptr, *holds = nullptr;
    for (const SystemDef& system : GameData::SYSTEMS) {
        const std::string name = to_lower(system.id);
        if (name == wanted) return &system;
        if (!begins && name.starts_with(wanted)) begins = &system;
        if (!holds && name.find(wanted) != name.npos) holds = &system;
    }
    return begins ? begins : holds;
}

void StarMap::_find(const std::string& typed) {
    if (trimmed(typed).empty()) return;
    const SystemDef* found = search(typed);
    if (!found) return game.msg(strf("No system matches \"%s\"", typed), MsgColor::WARNING);
    // Found systems are marked as hovered, not selected, so the info line tells of them at once,
    // and no destination is set.
    canvas->hovered = found->id;
    canvas->focus(found->id);
    _update_info();
}

// ---- the way there

void StarMap::set_destination(std::string_view system, bool engage) {
    game.travel.set_destination(std::string(system));
    // Toggling would switch off an autopilot that is already on, hence the check. The route starts
    // with the present system, so one with a single entry has nowhere to fly.
    if (engage && !game.travel.autopilot && game.travel.route.size() > 1) game.travel.toggle_autopilot();
    if (visible()) refresh(); // the first opening shows where the player is by then
}

// Counts below zero are shown as 0, which covers an empty route, where the size less one is -1.
static std::string jumps(int count) { return counted(std::max(count, 0), "jump"); }

void StarMap::_update_info() {
    std::string text = _info_text();
    if (text == _told) return;
    Controls::instance->rich(*info, text, 16);
    _told = std::move(text);
}

std::string StarMap::_info_text() const {
    // The system under the cursor goes before the selected one. If that is the pilot's own system,
    // or there is none, the line falls through to the route, and without a route to the help text.
    const std::string_view at = canvas->hovered.empty() ? canvas->selected : canvas->hovered;
    if (!at.empty() && at != game.pilot.system) {
        const SystemDef& system = GameData::SYSTEMS[at];
        return strf("%s (%.1f)  ·  %s  ·  %s away  ·  %s%s", system.id, system.sec,
                    GameData::region_name(system.region), jumps(Routes::jumps(game.pilot.system, at)),
                    GalaxyLy::fmt_ly(GalaxyLy::ly(game.pilot.system, at)),
                    system.stations.empty() ? "" : "  ·  station");
    }
    // Four systems on the route make three jumps. The size is cast before 1 is taken off, because
    // an unsigned 0 would wrap around to a huge number.
    if (!game.pilot.destination.empty())
        return strf("Route (%s): %s", jumps(static_cast<int>(game.travel.route.size()) - 1),
                    joined(game.travel.route, " > "));
    if (Gamepad::active)
        return "{@gp_cursor} switches a cursor on. {@gp_confirm} on a system plots a route, and in space {@gp_menu} "
               "has the autopilot.";
    const Controls& controls = *Controls::instance;
    // The {@autopilot} mark stays in the text on purpose; Controls::rich replaces such marks when
    // _update_info shows the line.
    return controls.worded("Click a system to plot a route. Gates on your route glow yellow in space; ") +
           (controls.has_keys() ? "press {@autopilot} for autopilot." : "Fly has the autopilot.");
}

// ---- the menu of a system

void StarMap::_menu(const SystemDef& system) {
    // The menu's actions run after this function has returned, so they capture this copy of the id
    // and not the reference to the system.
    const std::string id(system.id);
    // Lines that only inform are menu items without an action, added as disabled.
    const auto tell = [&](std::string_view text) { hud.menu->add_item(text, {}, false); };
    hud.menu->begin(strf("%s (%.1f)", id, system.sec));
    tell(strf("Region: %s", GameData::region_name(system.region)));
    if (Pirates::guards_at(system.sec) > 0) {
        const FactionDef* faction = GameData::FACTIONS.find(GameData::system_faction(id));
        tell(strf("Pirates: %s", faction ? faction->name : "Syndicate"));
    }
    const std::vector<std::string> stations(system.stations.begin(), system.stations.end());
    tell(strf("Station: %s", stations.empty() ? "none" : joined(stations, ", ")));
    const auto counts = canvas->pilot_counts();
    if (const auto count = counts.find(id); count != counts.end() && count->second > 0)
        tell(strf("Capsuleers: %d", count->second));
    hud.menu->add_separator();
    if (id == game.pilot.system) {
        tell("You are here");
    } else {
        tell(strf("Distance: %s", GalaxyLy::fmt_ly(GalaxyLy::ly(game.pilot.system, id))));
        hud.menu->add_item(strf("Set destination (%s)", jumps(Routes::jumps(game.pilot.system, id))),
                           [this, id] { set_destination(id); });
        hud.menu->add_item("Set destination and engage autopilot", [this, id] { set_destination(id, true); });
        _jump_items(system);
    }
    if (!game.pilot.destination.empty()) {
        hud.menu->add_separator();
        hud.menu->add_item("Clear route", [this] { set_destination(game.pilot.system); });
    }
    hud.menu->add_info([this, id] { hud.info_page().show_system(id); });
    hud.menu->popup();
}

void StarMap::_jump_items(const SystemDef& system) {
    JumpDrive* drive = game.jump;
    // The checks run from left to right: the player has to be there before its ship_id is read. A
    // ship that can't jump gets no jump entries at all, not even a separator.
    if (!drive || !ok(game.player) || !JumpDrive::can_jump(game.player->ship_id)) return;
    hud.menu->add_separator();
    // While the drive is spooling, cancelling is the only choice, whichever system was clicked.
    // The entry therefore names the drive's own destination.
    if (drive->spooling()) {
        hud.menu->add_item(strf("Cancel jump to %s", drive->dest), [this, drive] {
            drive->cancel();
            canvas->redraw();
        });
        return;
    }
    const std::string id(system.id);
    // A refusal takes the place of the jump entry as a disabled line with the reason, so distance
    // and fuel are worked out only for a jump that is possible now.
    if (const Refusal why = drive->refusal(id)) return hud.menu->add_item(strf("Jump drive: %s", why.text), {}, false);
    const double far = GalaxyLy::ly(game.pilot.system, id);
    hud.menu->add_item(strf("Jump drive to %s (%s, %s isotopes)", id, GalaxyLy::fmt_ly(far),
                            thousands(JumpDrive::fuel_for(game.player->ship_id, far))),
                       [this, drive, id] {
                           drive->start(id);
                           canvas->redraw();
                       });
}

} // namespace kt
