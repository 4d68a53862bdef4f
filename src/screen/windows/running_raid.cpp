/*
 * Shows the raid under way: its progress, a cell for each group member with a choice of team, and
 * the button to leave. refresh() hides the panel without a raid, and otherwise first brings the
 * cells in line with the group and then updates their texts and choices. The choices themselves
 * are stored in Raids; each cell only passes them on and shows them.
 */
#include "screen/windows/running_raid.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "game/game.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/object_menus.h"
#include "screen/ship_menus.h"

namespace kt {

RunningRaid::RunningRaid(Hud& hud)
    : Panel(framed({0.09, 0.065, 0.04, 0.9}, Raids::C_RAID.with_alpha(0.45))), _hud(hud), _raids(*hud.game->raids) {
    // Hidden until refresh() finds an active raid; RaidsWindow compares the visibility before and
    // after to notice a start.
    hide();
    auto& lines = add<Column>(6);
    auto& head = lines.add<Row>();
    _title = &add_label(head, "", 16, Raids::C_RAID);
    _title->expand = true;
    _title->set_overflow(Overflow::ELLIPSIS);
    add_costly_button(head, "  Leave raid  ", [this] {
        _leave();
    }).set_tooltip("Fade back to where you entered (abandons the raid unless it's cleared)");
    _progress = &add_label(lines, "", 13, C_GOLD);
    _progress->set_wrap(Wrap::WORDS);
    add_label(lines, "Teams for split mechanics (Auto spreads the group evenly):", 12, C_DIM).set_wrap(Wrap::WORDS);
    _group = &lines.add<Grid>(2, 16, 4);
}

std::string RunningRaid::_status() const {
    // A win is checked first, because without a fight the next line would announce another one.
    if (_raids.state == RaidState::WON) return "Cleared! Loot the cache and leave through the exit conduit.";
    if (!_raids.fight) return "Next: " + _raids.countdown();
    // fight_i counts from 0: with fight_i at 1 and four fights it reads 2/4.
    return strf("Fighting %s (%d/%d)", _raids.fight->title(), _raids.fight_i + 1, _raids.raid().fights.size());
}

void RunningRaid::refresh() {
    set_visible(!_raids.active.empty());
    if (!visible()) return;
    _title->set_text(strf("IN RAID: %s", _raids.raid().name));
    _progress->set_text(_status());
    _follow_group();
    // Between fights, or in a fight that needs fewer, the automatic choice is still shown for two
    // teams.
    const int teams = std::max(2, _raids.fight ? _raids.fight->teams_needed() : 0);
    for (const Member& member : _members) {
        member.name->set_text(_raids.member_name(*member.ship));
        const std::string automatic = strf("Auto (%d)", _raids.auto_team(*member.ship, teams));
        // Entries and selections are touched only when they differ, so a refresh leaves a list
        // alone that is already right.
        if (member.team->entry(0) != automatic) member.team->set_entry(0, automatic);
        const int team = _raids.chosen_team(*member.ship);
        if (member.team->selected() != team) member.team->select(team);
    }
}

// ---- the group

// Whoever is lost goes alone: a list that is open for somebody else stays so.
void RunningRaid::_follow_group() {
    // The cell is removed together with its record, as the record holds the pointer to it.
    std::erase_if(_members, [this](const Member& member) {
        const bool gone = !_raids.is_member(member.ship);
        if (gone) member.cell->remove();
        return gone;
    });
    // Order counts too. When B leaves A, B, C, the rest equals the group and stays; when D joins,
    // or the order changes, all cells are built anew.
    if (std::ranges::equal(_members, _raids.members(), {}, [](const Member& member) { return member.ship.get(); }))
        return;
    _group->remove_children();
    _members.clear();
    for (Ship* ship : _raids.members()) _add_member(*ship);
}

void RunningRaid::_add_member(Ship& ship) {
    auto& cell = _group->add<Row>();
    cell.expand = true;
    Label& name = add_label(cell, "");
    name.expand = true;
    name.set_overflow(Overflow::ELLIPSIS);
    name.mouse = MouseFilter::PASS;
    name.pad_enters = true;
    // The callback holds a Ref, because the ship can be gone while its name is still on the panel;
    // _open_menu() checks it.
    on_right_click(name, [this, ship = Ref(ship)] { _open_menu(ship); });
    // The place in the list is the team's number, with 0 for Auto, so the choice goes to
    // choose_team() as it is.
    OptionList& team = add_choice(cell, {"Auto"}, [this, ship = Ref(ship)](int choice) {
        if (ok(ship)) _raids.choose_team(*ship, choice);
    });
    // Added in rising order right after Auto, which is what makes the place equal to the number.
    for (int i = 1; i <= RaidData::TEAMS; ++i) team.add_entry(strf("Team %d", i));
    _members.push_back({ship, &cell, &name, &team});
}

void RunningRaid::_open_menu(Ship* ship) {
    if (!ok(ship)) return;
    if (ship->is_player)
        open_ship_menu(_hud);
    else
        open_object_menu(_hud, ship);
}

void RunningRaid::_leave() {
    // Both the words and the raid's name are read before leave() ends the raid.
    const char* words = _raids.state == RaidState::WON ? "You leave %s." : "You abandon %s.";
    _raids.leave(strf(words, _raids.raid().name));
}

} // namespace kt
