/*
 * Stacks the running raid, a line about the player's group and a card for each raid in one scroll
 * area. The widgets are made once; a change in Raids calls renew(), and refresh() passes the
 * update on to the panel and the cards.
 */
#include "screen/windows/raids_window.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/check_box.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "game/game.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "screen/core/widgets.h"
#include "screen/windows/raid_card.h"
#include "screen/windows/running_raid.h"

namespace kt {

RaidsWindow::RaidsWindow(Hud& hud) : Window(hud), _raids(*game.raids), _scroll(add_scroll_area(body, {570, 280})) {
    auto& list = _scroll.add<Column>(6);
    _running = &list.add<RunningRaid>(hud);
    _group = &add_label(list, "", 12, C_DIM);
    _group->set_wrap(Wrap::WORDS);
    for (const RaidDef& raid : RaidData::RAIDS) _cards.push_back(&list.add<RaidCard>(hud, raid));
    _follows = &add_tick_box(list, "Follow raid calls with your own ship too", false,
                             [this](bool on) { _raids.follow_calls(on); });
    add_label(list, "(it flies to the safe spots and shoots the called target)", 12, C_DIM).set_wrap(Wrap::WORDS);
    _raids.changed.connect(this, [this] { renew(); });
    shown_changed.connect(this, [this](bool on) {
        if (on && _running->visible()) _scroll.set_scroll(Vec2(0)); // the way out comes first
    });
}

std::string RaidsWindow::_group_line() const {
    const size_t group = _raids.group_here().size();
    std::string others;
    // group_here() counts the player too: a group of 3 is shown as you and 2 others.
    if (group > 1)
        others = strf(" + %s on grid", counted(group - 1, "fleet pilot"));
    else if (!game.is_docked())
        others = " (fleet pilots on grid come along)";
    return strf("Raids are entered from space through a raid conduit, anywhere. Your group: you%s.", others);
}

void RaidsWindow::refresh() {
    // Read before the panel refreshes itself, so that only its appearance scrolls to the top.
    // Otherwise every refresh during a raid would throw the player back there.
    const bool ran = _running->visible();
    _running->refresh();
    if (_running->visible() && !ran) _scroll.set_scroll(Vec2(0)); // it comes before what was scrolled to
    _group->set_text(_group_line());
    for (RaidCard* card : _cards) card->refresh();
    // The tick follows what Raids holds; the window keeps no setting of its own.
    _follows->set_on_quietly(_raids.auto_self);
}

} // namespace kt
