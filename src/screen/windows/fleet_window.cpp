/*
 * Shows the player's pilots as a list of rows, under a line with their count and a button that
 * adds one. Fleet signals ask for a refresh, which sums up what the rows are built from and
 * rebuilds the list when that sum, the flown pilot or the pilot waiting to be retired differs;
 * otherwise the rows just refresh themselves. The pending retirement is shared state: ask_retire
 * sets it, a change of seats clears it, and the rows can read it through retiring().
 */
#include "screen/windows/fleet_window.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/pilot_row.h"

namespace kt {

static const std::string ADD_TIP = "New pilot, a clone of you, or a pilot loaded from a save. They start where you are "
                                   "docked, else at your home station.";

// With the keys of somebody who has a keyboard.
static std::string summary(int pilots) {
    // With 3 pilots and a keyboard the line goes on with "{@pilot_1} to {@pilot_3} switch"; a
    // single pilot has nobody to switch to. Without keys it returns before any marker is added, so
    // there is nothing to spell.
    std::string text = strf("%d / %d pilots  ·  shared wallet, hangar and ships", pilots, Fleet::MAX_PILOTS);
    Controls& controls = *Controls::instance;
    if (!controls.has_keys()) return text;
    if (pilots > 1) text += strf("  ·  {@pilot_1} to {@pilot_%d} switch", pilots);
    return controls.spelled(text + "  ·  {@fleet} this window");
}

FleetWindow::FleetWindow(Hud& hud) : Window(hud), _fleet(*game.fleet) {
    auto& line = body.add<Row>(8);
    _summary = &add_label(line, "", 12, C_DIM);
    _summary->expand = true;
    _summary->set_wrap(Wrap::WORDS);
    _add = &add_button(line, " + Add pilot ", [this] { _add_pilot(); });
    _list = &add_scroll_area(body, {560, 200}).add<Column>(6);
    _fleet.changed.connect(this, [this] { refresh_soon(); });
    // The keys are no part of the fingerprint in refresh, so the summary has to be written anew
    // here when they change.
    Controls::instance->changed.connect(this, [this] { _summary->set_text(summary(_fleet.count())); });
    // A question about retiring somebody doesn't outlast a change of seats.
    _fleet.switched.connect(this, [this](int, int) { _retiring = 0; });
}

void FleetWindow::_add_pilot() {
    // Asked again at the click, as the button shows the refusal of the last rebuild.
    if (game.refused(_fleet.join_refusal())) return;
    auto& window = hud.window<AddPilotWindow>();
    window.show_choices();
    window.open();
}

void FleetWindow::ask_retire(int id) {
    // Set before the window opens, so that a refresh from then on already sees who is to be
    // confirmed.
    _retiring = id;
    open();
}

void FleetWindow::refresh() {
    Fingerprint pilots;
    for (const int id : _fleet.roster()) {
        const Pilot* pilot = _fleet.find(id);
        // A pilot that find doesn't know counts as not docked, with an empty station.
        const bool docked = pilot && pilot->docked;
        pilots.add(id);
        pilots.add(_fleet.name_of(id));
        pilots.add(docked ? pilot->station : "");
        pilots.add(docked && pilot->system == game.pilot.system);
        for (const int feature : _fleet.pilot(id).who.look) pilots.add(feature);
    }
    if (changed(game.pilot.id, _retiring, pilots.sum())) _rebuild();
    for (PilotRow* row : _rows) row->refresh();
}

void FleetWindow::_rebuild() {
    _summary->set_text(summary(_fleet.count()));
    set_refusal(*_add, _fleet.join_refusal(), ADD_TIP);
    _list->remove_children();
    // These point to the rows just removed, and refresh calls each of them: list and pointers have
    // to be emptied together.
    _rows.clear();
    for (const int id : _fleet.roster()) _rows.push_back(&_list->add<PilotRow>(*this, hud, id));
    add_label(*_list, "Followers (Follow / Assist) warp, jump, dock and undock with you. Mine and Hold stay put.", 12,
              C_DIM)
        .set_wrap(Wrap::WORDS);
}

} // namespace kt
