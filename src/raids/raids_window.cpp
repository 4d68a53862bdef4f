/*
 * Fills the raids window: the running raid, a line about the group, a card for each raid and a
 * tick box for following calls. `refresh` takes what is shown anew from the raids, twice a second
 * while the window is visible and at once when it appears. Ticking the box goes the other way, to
 * `follow_calls`.
 */
#include "raids/raids_window.h"

#include "core/game.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/check_box.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window_bar.h"
#include "raids/raid_card.h"
#include "raids/raid_data.h"
#include "raids/raids.h"
#include "raids/running_raid.h"

namespace kt {

static constexpr double REFRESH_GAP = 0.5; // seconds

RaidsWindow::RaidsWindow(Raids& raids) : _raids(raids) {
    const HudWindow window = raids.game.hud->_window("RAIDS", 600, 640);
    win = window.win;
    auto& list = _scroll_area(*window.body, {570, 580}).add<Column>(6);
    _running = &list.add<RunningRaid>(raids);
    _group = &_label(list, "", 12, C_DIM);
    _group->set_wrap(Wrap::WORDS);
    for (const RaidDef& raid : RaidData::RAIDS) _cards.push_back(&list.add<RaidCard>(raids, raid));
    _follows = &_tick_box(list, "Follow raid calls with your own ship too", false,
                          [this](bool on) { _raids.follow_calls(on); });
    _label(list, "(it flies to the safe spots and shoots the called target)", 12, C_DIM).set_wrap(Wrap::WORDS);
    // Also comes when the window is hidden, where `refresh` returns at once.
    win->shown_changed.connect(this, [this](bool) { refresh(); });
    set_updating();
}

void RaidsWindow::open() { _raids.game.hud->winbar->restore(win); }

void RaidsWindow::toggle() {
    if (win->visible()) return win->hide();
    open();
}

void RaidsWindow::update(double delta) {
    if (!win->visible()) return;
    _refresh_in -= delta;
    if (_refresh_in <= 0) refresh();
}

std::string RaidsWindow::_group_line() const {
    // Counts the player too: 3 leaves two fleet pilots to name, and 1 while docked gives just
    // "you".
    const size_t group = _raids.group_here().size();
    std::string others;
    if (group > 1)
        others = strf(" + %s on grid", counted(group - 1, "fleet pilot"));
    else if (!_raids.game.docked)
        others = " (dock-free fleet pilots on grid come along)";
    return strf("Raids are entered from space through a raid conduit, anywhere. Your group: you%s.", others);
}

void RaidsWindow::refresh() {
    if (!win->visible()) return;
    // Set on every refresh, whatever led to it, so the next is a full half second away.
    _refresh_in = REFRESH_GAP;
    _running->refresh();
    _group->set_text(_group_line());
    for (RaidCard* card : _cards) card->refresh();
    // Shows what the raids hold, also when something other than the box changed it.
    _follows->set_on_quietly(_raids.auto_self);
}

} // namespace kt
