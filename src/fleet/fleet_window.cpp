/*
 * Shows the fleet window and rebuilds its rows only when needed. Showing the window or changing
 * the controls goes through changed(), which puts off the work and merges repeated calls; open()
 * refreshes directly. Either way refresh() takes a snapshot from the multibox, rebuilds the list
 * if it differs from the one shown, then updates the header and each row.
 */
#include "fleet/fleet_window.h"

#include "core/game.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "fleet/alt_record.h"
#include "fleet/multibox.h"
#include "fleet/pilot_row.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window_bar.h"
#include "input/controls.h"

namespace kt {

static const std::string ADD_TIP =
    "New pilot, a clone of you, or a pilot loaded from a save. They start docked where you are.";

FleetWindow::FleetWindow(SpaceGame& game) : _game(game) {
    const HudWindow window = game.hud->_window("FLEET", 640, 480);
    win = window.win;
    auto& head = window.body->add<Row>(8);
    _head = &_label(head, "", 12, C_DIM);
    _head->expand = true;
    _head->set_wrap(Wrap::WORDS);
    _add = &_button(head, " + Add pilot ", [this] { _game.multibox->open_add(); });
    _list = &_scroll_area(*window.body, {560, 200}).add<Column>(6);
    win->shown_changed.connect(this, [this](bool) { changed(); });
    Controls::instance->changed.connect(this, [this] { changed(); });
}

void FleetWindow::open() {
    // The window is restored first, because refresh() does nothing while it is hidden.
    _game.hud->winbar->restore(win);
    refresh();
}

void FleetWindow::changed() {
    // The exchange returns the old flag: of three calls in a row the first queues a refresh and
    // the other two return. The flag is cleared before that refresh runs, so a change made during
    // it queues another.
    if (std::exchange(_due, true)) return;
    call_later([this] {
        _due = false;
        refresh();
    });
}

FleetWindow::Content FleetWindow::_now() const {
    const Multibox& fleet = *_game.multibox;
    Content now{fleet.active_id, fleet.retiring(), {}};
    for (const int id : fleet.roster()) {
        // A pilot without a record counts as not docked, which leaves the station empty and `here`
        // false.
        const AltRecord* pilot = fleet.find(id);
        const bool docked = pilot && pilot->docked;
        now.pilots.push_back(
            {id, fleet.name_of(id), docked ? pilot->station : "", docked && pilot->system == _game.current_system});
    }
    return now;
}

void FleetWindow::refresh() {
    if (!win->shown()) return;
    if (Content now = _now(); _shown != now) {
        _shown = std::move(now);
        _rebuild();
    }
    const int count = _game.multibox->count();
    const bool keys = Controls::instance->has_keys();
    _head->set_text(strf("%d / %d pilots  ·  shared wallet, hangar and ships%s", count, Multibox::MAX_PILOTS,
                         keys ? strf("  ·  Ctrl+1-%d switch  ·  F9 this window", count) : ""));
    for (PilotRow* row : _rows) row->refresh();
}

void FleetWindow::_rebuild() {
    // An empty refusal means that a pilot can join; otherwise its text takes the place of the
    // usual tip on the disabled button.
    const std::string refusal = _game.multibox->join_refusal();
    _add->set_disabled(!refusal.empty());
    _add->set_tooltip(refusal.empty() ? ADD_TIP : refusal);
    _list->remove_children();
    // These point at the rows just removed, and refresh() calls each of them after the rebuild.
    _rows.clear();
    for (const auto& pilot : _shown.pilots) _rows.push_back(&_list->add<PilotRow>(_game, pilot.id));
    _label(*_list, "Followers (Follow / Assist) warp, jump, dock and undock with you. Mine and Hold stay put.", 12,
           C_DIM)
        .set_wrap(Wrap::WORDS);
}

} // namespace kt
