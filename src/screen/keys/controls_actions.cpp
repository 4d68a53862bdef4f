/*
 * Holds the tables of the player's actions and of the pad's changeable actions, with the lookups
 * that need no more than these tables. Actions go by two kinds of name: the short id of the table,
 * "stop", and the full name, "kt_stop". action() turns the first into the second and id_of() goes
 * the other way, so each lookup must be given the kind of name it expects. Unknown names raise no
 * error here: they give null, themselves or the default context.
 */
#include <algorithm>

#include "engine/base/text.h"
#include "engine/scene/keyboard.h"
#include "screen/keys/controls.h"

namespace kt {

// Marks the rows of the table below that count on foot; rows without a context get SPACE from
// ActionDef. This is why "W" can stand there twice, for orbit and for walk_fwd. Keys and pad
// actions that a row leaves out are empty texts. Several pad actions in a row belong together:
// low_1 needs both gp_mod_mid and gp_mod_high held along with gp_confirm. Ids must be unique and
// must not begin with "kt_", "gp_" or "ui_", or the lookups below would mistake them.
static constexpr auto WALK = BindingContext::WALK;

// clang-format off
static constexpr ActionDef ACTION_TABLE[] = {
    {"stop", "Stop ship", "Flight", {"Space"}, {"gp_stop"}},
    {"approach", "Approach", "Flight", {"Q"}, {"gp_up"}},
    {"orbit", "Orbit (500 m)", "Flight", {"W"}, {"gp_left"}},
    {"keep_range", "Keep at range (2.5 km)", "Flight", {"E"}, {}},
    {"warp", "Warp to", "Flight", {"S"}, {"gp_down"}},
    {"action", "Dock / jump / loot", "Flight", {"D"}, {"gp_right"}},
    {"autopilot", "Autopilot on / off", "Flight", {"A"}, {}},
    {"undock", "Undock", "Flight", {"U"}, {}},

    {"lock", "Lock target", "Targeting", {"R"}, {"gp_confirm"}},
    {"cycle_target", "Cycle active target", "Targeting", {"Tab"}, {"gp_secondary"}},
    {"deselect", "Close windows / clear selection", "Targeting", {"Escape"}, {"gp_back"}},

    {"high_1", "High slot 1", "Modules", {"F1"}, {"gp_mod_high", "gp_confirm"}},
    {"high_2", "High slot 2", "Modules", {"F2"}, {"gp_mod_high", "gp_back"}},
    {"high_3", "High slot 3", "Modules", {"F3"}, {"gp_mod_high", "gp_secondary"}},
    {"high_4", "High slot 4", "Modules", {"F4"}, {"gp_mod_high", "gp_context"}},
    {"high_5", "High slot 5", "Modules", {"F5"}, {"gp_mod_high", "gp_up"}},
    {"high_6", "High slot 6", "Modules", {"F6"}, {"gp_mod_high", "gp_right"}},
    {"high_7", "High slot 7", "Modules", {"F7"}, {"gp_mod_high", "gp_down"}},
    {"high_8", "High slot 8", "Modules", {"F8"}, {"gp_mod_high", "gp_left"}},
    {"mid_1", "Mid slot 1", "Modules", {"Shift+F1"}, {"gp_mod_mid", "gp_confirm"}},
    {"mid_2", "Mid slot 2", "Modules", {"Shift+F2"}, {"gp_mod_mid", "gp_back"}},
    {"mid_3", "Mid slot 3", "Modules", {"Shift+F3"}, {"gp_mod_mid", "gp_secondary"}},
    {"mid_4", "Mid slot 4", "Modules", {"Shift+F4"}, {"gp_mod_mid", "gp_context"}},
    {"mid_5", "Mid slot 5", "Modules", {"Shift+F5"}, {"gp_mod_mid", "gp_up"}},
    {"mid_6", "Mid slot 6", "Modules", {"Shift+F6"}, {"gp_mod_mid", "gp_right"}},
    {"mid_7", "Mid slot 7", "Modules", {"Shift+F7"}, {"gp_mod_mid", "gp_down"}},
    {"mid_8", "Mid slot 8", "Modules", {"Shift+F8"}, {"gp_mod_mid", "gp_left"}},
    {"low_1", "Low slot 1 (active)", "Modules", {"Ctrl+F1"}, {"gp_mod_mid", "gp_mod_high", "gp_confirm"}},
    {"low_2", "Low slot 2 (active)", "Modules", {"Ctrl+F2"}, {"gp_mod_mid", "gp_mod_high", "gp_back"}},
    {"low_3", "Low slot 3 (active)", "Modules", {"Ctrl+F3"}, {"gp_mod_mid", "gp_mod_high", "gp_secondary"}},
    {"low_4", "Low slot 4 (active)", "Modules", {"Ctrl+F4"}, {"gp_mod_mid", "gp_mod_high", "gp_context"}},
    {"low_5", "Low slot 5 (active)", "Modules", {"Ctrl+F5"}, {"gp_mod_mid", "gp_mod_high", "gp_up"}},
    {"low_6", "Low slot 6 (active)", "Modules", {"Ctrl+F6"}, {"gp_mod_mid", "gp_mod_high", "gp_right"}},
    {"low_7", "Low slot 7 (active)", "Modules", {"Ctrl+F7"}, {"gp_mod_mid", "gp_mod_high", "gp_down"}},
    {"low_8", "Low slot 8 (active)", "Modules", {"Ctrl+F8"}, {"gp_mod_mid", "gp_mod_high", "gp_left"}},
    {"group_1", "Weapon group 1", "Modules", {"1"}, {"gp_mod_high", "gp_confirm"}},
    {"group_2", "Weapon group 2", "Modules", {"2"}, {"gp_mod_high", "gp_back"}},
    {"group_3", "Weapon group 3", "Modules", {"3"}, {"gp_mod_high", "gp_secondary"}},
    {"group_4", "Weapon group 4", "Modules", {"4"}, {"gp_mod_high", "gp_context"}},
    {"siege", "Siege module on / off", "Modules", {}, {"gp_mod_high", "gp_stop"}},

    {"drones_order", "Drones: engage / mine target", "Drones", {"F"}, {}},
    {"drones_launch", "Launch all drones", "Drones", {"Shift+F"}, {}},
    {"drones_recall", "Return all drones", "Drones", {"Shift+R"}, {}},
    {"drones_window", "Drones window", "Drones", {"G"}, {}},

    {"cargo", "Inventory", "Windows", {"C", "I"}, {}},
    {"map", "Star map", "Windows", {"M"}, {}},
    {"scanner", "Probe scanner", "Windows", {"P"}, {}},
    {"tactical", "Tactical overlay", "Windows", {"O"}, {"gp_prev", "gp_context"}},
    {"dps", "DPS meter", "Windows", {"K"}, {"gp_prev", "gp_secondary"}},
    {"ship_tree", "Ship tree", "Windows", {"T"}, {}},
    {"wallet", "Wallet", "Windows", {"L"}, {}},
    {"industry", "Industry", "Windows", {"J"}, {}},
    {"help", "Pilot's handbook", "Windows", {"H"}, {}},
    {"raids", "Raids", "Windows", {"F10"}, {}},
    {"controls", "Controls (this window)", "Windows", {"F11"}, {}},

    {"fleet", "Fleet window", "Fleet", {"F9"}, {}},
    {"pilot_1", "Switch to pilot 1", "Fleet", {"Ctrl+1"}, {}},
    {"pilot_2", "Switch to pilot 2", "Fleet", {"Ctrl+2"}, {}},
    {"pilot_3", "Switch to pilot 3", "Fleet", {"Ctrl+3"}, {}},
    {"pilot_4", "Switch to pilot 4", "Fleet", {"Ctrl+4"}, {}},
    {"pilot_5", "Switch to pilot 5", "Fleet", {"Ctrl+5"}, {}},
    {"pilot_6", "Switch to pilot 6", "Fleet", {"Ctrl+6"}, {}},

    {"walk_toggle", "Walk the station / station window", "Station interior", {"B"}, {}, WALK},
    {"walk_fwd", "Walk forward", "Station interior", {"W"}, {"gp_fly_up"}, WALK},
    {"walk_back", "Walk back", "Station interior", {"S"}, {"gp_fly_down"}, WALK},
    {"walk_left", "Walk left", "Station interior", {"A"}, {"gp_fly_left"}, WALK},
    {"walk_right", "Walk right", "Station interior", {"D"}, {"gp_fly_right"}, WALK},
    {"run", "Run", "Station interior", {"Shift"}, {"gp_stop"}, WALK},
    {"use", "Use terminal", "Station interior", {"E"}, {"gp_confirm"}, WALK},
    {"camera_view", "First / third person", "Station interior", {"V"}, {"gp_secondary"}, WALK},
};

// The first eight rows stand in the order of Controls::QUICK, and the slot numbers in their texts
// follow it; a change to one needs the other changed too. Names that the action table uses but
// this one lacks, such as gp_fly_up, can't be changed by the player and have no text here.
static constexpr PadActionDef PAD_TABLE[] = {
    {"gp_confirm", "Confirm / lock target / slot 1"},
    {"gp_back", "Back / close / slot 2"},
    {"gp_secondary", "Cycle target / double-click / slot 3"},
    {"gp_context", "Action menu / slot 4"},
    {"gp_up", "Approach / slot 5"},
    {"gp_right", "Dock, jump, loot / slot 6"},
    {"gp_down", "Warp to / slot 7"},
    {"gp_left", "Orbit / slot 8"},
    {"gp_prev", "Previous object / tab (hold: zoom, overlays)"},
    {"gp_next", "Next object / tab (hold: zoom, overlays)"},
    {"gp_mod_high", "Hold for high slots"},
    {"gp_mod_mid", "Hold for mid slots (both: low)"},
    {"gp_stop", "Stop ship / run"},
    {"gp_cursor", "Virtual cursor"},
    {"gp_menu", "Game menu"},
    {"gp_windows", "Cycle windows"},
};
// clang-format on

constinit const std::span<const ActionDef> Controls::ACTIONS = ACTION_TABLE;
// Both spans only point to the tables above, which last as long as the program. With constinit
// they are set before any code runs, so initializers in other files can already use them.
constinit const std::span<const PadActionDef> Controls::PAD_ACTIONS = PAD_TABLE;

// "kt_stop" becomes "stop"; names with other prefixes stay whole. The result is a view into the
// argument and must not outlive it.
static std::string_view id_of(std::string_view action) { return action.starts_with("kt_") ? action.substr(3) : action; }

// Expects the short id: "stop" is found, "kt_stop" gives null. The pointer leads into the table,
// so it may be kept.
const ActionDef* Controls::definition(std::string_view id) {
    const auto at = std::ranges::find(ACTIONS, id, &ActionDef::id);
    return at == ACTIONS.end() ? nullptr : &*at;
}

// A full name isn't found either and comes back as it is, which is why display_name() shortens it
// first.
std::string Controls::label(std::string_view id) {
    const ActionDef* known = definition(id);
    return std::string(known ? known->label : id);
}

std::string Controls::display_name(std::string_view action) {
    // The pad's table is asked first, by full name: "gp_stop" gives "Stop ship / run", while
    // "kt_stop" goes on to the action table and gives "Stop ship". A name in neither table, such
    // as "ui_up", comes back unchanged.
    const auto pad = std::ranges::find(PAD_ACTIONS, action, &PadActionDef::name);
    return pad == PAD_ACTIONS.end() ? label(id_of(action)) : std::string(pad->text);
}

std::string Controls::action(std::string_view id) {
    // Any of the three prefixes marks a full name, so it does no harm to call this twice: "stop"
    // becomes "kt_stop" and then stays so.
    const bool full = id.starts_with("kt_") || id.starts_with("gp_") || id.starts_with("ui_");
    return (full ? "" : "kt_") + std::string(id);
}

BindingContext Controls::context_of(std::string_view action) {
    // The prefix alone decides, so pad actions missing from the pad's table count as well. No row
    // of the action table says PAD itself.
    if (action.starts_with("gp_")) return BindingContext::PAD;
    const ActionDef* known = definition(id_of(action));
    // "kt_walk_fwd" gives WALK. Names that the table doesn't know, those with "ui_" among them,
    // count as SPACE.
    return known ? known->context : BindingContext::SPACE;
}

ActionEvent Controls::key_event(std::string_view keys) {
    // The last part is the key and those before it are modifiers, in any order: "Ctrl+F1" gives
    // the key F1 with ctrl set. As "+" divides the parts, it can't itself be written as the key.
    std::vector<std::string> parts = split(keys, "+");
    ActionEvent event{.key = key_named(parts.back())};
    // The key must be gone before the modifiers are looked for. The binding for running is "Shift"
    // alone: it is the key there, and the event's shift stays false.
    parts.pop_back();
    // Spelling and case must match exactly; a part that is none of the three modifiers is passed
    // over without notice.
    const auto has = [&](const char* modifier) { return std::ranges::find(parts, modifier) != parts.end(); };
    event.shift = has("Shift");
    event.ctrl = has("Ctrl");
    event.alt = has("Alt");
    return event;
}

} // namespace kt
