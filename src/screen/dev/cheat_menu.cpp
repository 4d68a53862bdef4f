/*
 * Builds sections of controls that put together command lines as text and pass them to the console
 * through _run(). Lists and number boxes supply the arguments and are read at the moment of the
 * click, not when the button is made. In the other direction, update() brings the console's
 * switches back to the two tick boxes, so typed commands show here as well.
 */
#include "screen/dev/cheat_menu.h"

#include "data/data.h"
#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/check_box.h"
#include "engine/ui/number_box.h"
#include "screen/core/widgets.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/id_list.h"

namespace kt {

// The sections appear in the order of these calls. The two tick box pointers have no value before
// _add_switch() returns, and update() follows both without a check, so both must be set before the
// constructor ends.
CheatMenu::CheatMenu(DevConsole& console) : Column(4), _console(console) {
    set_updating();
    _dev_mode = &_add_switch(*this, "Dev mode (Dev submenu in right-click menus: spawn items, ships, NPCs)", "devmode",
                             console.dev_mode());
    _add_credits();
    _add_enemies();
    _add_items();
    _add_ships();
    _add_systems();
    _add_world();
}

// The switches may be thrown by a typed command.
void CheatMenu::update(double) {
    // Were the box to report this change like a click, "devmode on" would be run again for a
    // switch that is already on.
    if (_dev_mode->is_on() != _console.dev_mode()) _dev_mode->set_on_quietly(_console.dev_mode());
    if (_god->is_on() != _console.god) _god->set_on_quietly(_console.god);
}

// ---- what it is made of

// The next letter belongs to the command line, also after a number was typed beside the button.
void CheatMenu::_run(const std::string& line) {
    // The focus moves before the command runs, so if the command moves it elsewhere, it is not
    // taken back.
    _console.window->take_keys();
    _console.menu_run(line);
}

// Returns the row below the heading for the caller to fill. A section that needs more rows adds
// them itself, as _add_world() does.
Row& CheatMenu::_section(std::string_view title) {
    add_label(*this, title, 12, C_ACCENT);
    return add<Row>(6);
}

// For commands with arguments: `line` is called anew at each click and so sees what is chosen
// then. The overload below is for commands whose text is fixed.
void CheatMenu::_add(Row& row, std::string_view text, std::function<std::string()> line) {
    add_button(row, text, [this, line = std::move(line)] { _run(line()); });
}

void CheatMenu::_add(Row& row, std::string_view text, std::string line) {
    add_button(row, text, [this, line = std::move(line)] { _run(line); });
}

CheckBox& CheatMenu::_add_switch(Node& parent, std::string_view text, std::string_view command, bool on) {
    // The command is copied into a string because the view may not outlive this call, while the
    // callback does. Ticking "God mode" runs "god on", clearing it "god off".
    return add_tick_box(parent, text, on, [this, command = std::string(command)](bool ticked) {
        _run(strf("%s %s", command, ticked ? "on" : "off"));
    });
}

static IdList& add_list(Row& row) {
    auto& list = row.add<IdList>();
    list.expand = true;
    return list;
}

static NumberBox& add_number(Row& row, double most) {
    auto& box = row.add<NumberBox>(1, most);
    box.takes_more = true; // the commands know their own limits
    box.set_custom_minimum({90, 0});
    return box;
}

// ---- the sections

void CheatMenu::_add_credits() {
    Row& row = _section("Credits");
    // "100k" is shown as "+100K" but sent as "money 100k"; turning the suffix into a number is
    // left to the command.
    for (const std::string_view amount : {"100k", "1m", "10m", "100m", "1b"})
        _add(row, "+" + to_upper(amount), strf("money %s", amount));
    _add(row, "Zero", "setmoney 0");
}

void CheatMenu::_add_enemies() {
    Row& row = _section("Spawn enemies next to you");
    IdList& faction = add_list(row);
    for (const FactionDef& each : GameData::FACTIONS) faction.add(each.name, each.id);
    IdList& tier = add_list(row);
    tier.add("Mixed tiers", "");
    for (const std::string_view each : DevConsole::TIERS) tier.add(capitalized(each), each);
    NumberBox& count = add_number(row, 50);
    // The captured names are references to controls in the same row, so the lambda reaches the
    // controls themselves and not locals that end with this method.
    _add(row, "Spawn",
         [&faction, &tier, &count] { return strf("spawn %s %s %d", faction.id(), tier.id(), count.value()); });
}

void CheatMenu::_add_items() {
    Row& row = _section("Give item (hangar when docked, cargo in space)");
    IdList& item = add_list(row);
    // Sorts within one group only, so the headings keep the order of the calls below.
    const auto add_group = [&](std::string_view title, const std::vector<std::string_view>& ids) {
        item.add_heading(title);
        for (const auto& [name, id] : by_name(ids)) item.add(name, id);
    };
    add_group("Modules", ids_in("module"));
    add_group("Items", ids_in("loot"));
    add_group("Ores", ids_in("ore"));
    add_group("Anchoring kits", ids_in("kit"));
    // Taken from the table and not from ids_in("material"), which would append the components, and
    // those are already listed among the loot.
    add_group("Materials", ids_of(Production::MATERIALS));
    add_group("Blueprints (unlock)", ids_in("blueprint"));
    NumberBox& count = add_number(row, 100'000);
    _add(row, "Give", [&item, &count] { return strf("give %s %d", item.id(), count.value()); });
}

void CheatMenu::_add_ships() {
    Row& row = _section("Ships");
    IdList& hull = add_list(row);
    // ids_in("ship") holds no NPC hulls, so none can be chosen here.
    for (const auto& [name, id] : by_name(ids_in("ship")))
        hull.add(strf("%s (%s)", name, GameData::ship_category(id)), id);
    _add(row, "Add", [&hull] { return "ship " + hull.id(); });
    _add(row, "Add + board", [&hull] { return strf("ship %s board", hull.id()); });
    _add(row, "Unlock all ships", "unlockships");
}

void CheatMenu::_add_systems() {
    Row& row = _section("Teleport");
    IdList& system = add_list(row);
    // Walks through all systems once per region to group them under its heading. A system whose
    // region is not in REGIONS would not be listed.
    for (const RegionDef& region : GameData::REGIONS) {
        system.add_heading(region.name);
        for (const SystemDef& each : GameData::SYSTEMS)
            if (each.region == region.id) system.add(strf("%s  (%.1f)", each.id, each.sec), each.id);
    }
    _add(row, "Go", [&system] { return "goto " + system.id(); });
    _add(row, "Dock nearest", "dock");
}

void CheatMenu::_add_world() {
    Row& fight = _section("Combat & world");
    _god = &_add_switch(fight, "God mode", "god", _console.god);
    _add(fight, "Repair", "repair");
    _add(fight, "Kill all", "killall");
    _add(fight, "Kill within 50 km", "killall 50");
    Row& world = add<Row>(6);
    _add(world, "Reveal signatures", "reveal");
    _add(world, "Structures online", "anchor");
    _add(world, "Save", "save");
    _add(world, "Clear log", "clear");
    Row& industry = add<Row>(6);
    _add(industry, "Give materials", "mats");
    _add(industry, "Finish industry jobs", "jobs finish");

    Row& speed = _section("Game speed");
    // The factors stay text, so label and command show the same digits: "0.25x" runs "timescale
    // 0.25".
    for (const std::string_view factor : {"0.25", "0.5", "1", "2", "4", "8"})
        _add(speed, strf("%sx", factor), strf("timescale %s", factor));
}

} // namespace kt
