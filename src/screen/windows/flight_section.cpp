/*
 * Lists the frigates of a carrier's flight, one line per slot, with buttons to fit, launch, recall
 * and repair them. Each refresh takes a snapshot of the flight and compares it with the one on
 * display; a difference rebuilds all children from the new snapshot, and after that the rows
 * refresh themselves. Buttons ask the game for its state when pressed and don't rely on the
 * snapshot.
 */
#include "screen/windows/flight_section.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/core/figures.h"
#include "game/core/ship_record.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/flight_menus.h"
#include "screen/hud.h"
#include "screen/windows/escort_row.h"

namespace kt {

FlightSection::FlightSection(Hud& hud) : Column(3), _hud(hud), _game(*hud.game), _flights(*hud.game->flights) {}

// No value counts as undamaged: nothing gives 100, and 0.456 gives 46.
static int percent(std::optional<double> share) { return to_int(std::round(100 * share.value_or(1))); }

void FlightSection::refresh() {
    // Without flight slots the section hides and keeps its old snapshot, which is compared again
    // once there are slots.
    set_visible(_flights.slots() > 0);
    if (!visible()) return;
    // The cost is asked for only while docked. In space it stays 0, which also keeps the repair
    // button away.
    Content now{.carrier = _game.flown().type,
                .docked = _game.is_docked(),
                .repair_cost = _game.is_docked() ? _flights.repair_cost() : 0};
    const auto& hangar = _flights.hangar();
    for (int slot = 0; slot < std::ssize(hangar); ++slot) {
        const ShipRecord& frigate = hangar[slot];
        Line& line = now.lines.emplace_back();
        // An empty slot leaves its blank line in place, so that a line's index is still the number
        // of its slot.
        if (!frigate.uid) continue;
        const FlightFrigate* flown = _flights.frigate_of(slot);
        line = {frigate.type, Flights::entry_label(frigate), "On the flight deck", flown ? flown->id() : 0};
        // Either value is enough to show both: armor 0.5 without a value for the hull reads "armor
        // 50% hull 100%".
        if (frigate.armor || frigate.hull)
            line.status += strf("  ·  armor %d%% hull %d%%", percent(frigate.armor), percent(frigate.hull));
    }
    if (now != _shown) {
        // Has to come before _build, which reads the lines, the dock state and the cost from
        // _shown.
        _shown = std::move(now);
        _build();
    }
    for (EscortRow* row : _rows) row->refresh();
}

void FlightSection::_build() {
    remove_children();
    _rows.clear();
    add_label(*this,
              strf("FLIGHT   %d / %d stored  ·  %d out  ·  control %s", _flights.stored_count(), _flights.slots(),
                   std::ssize(_flights.live()), GameData::fmt_dist(_flights.control_range())),
              11, {1.0, 0.8, 0.45});
    for (int slot = 0; slot < std::ssize(_shown.lines); ++slot) _add_slot(slot, _shown.lines[slot]);
    if (_shown.repair_cost > 0)
        add_costly_button(*this, strf("Repair flight (%s)", credits(_shown.repair_cost)), [this] {
            _flights.repair_all();
        }).set_font_size(11);
}

void FlightSection::_add_slot(int slot, const Line& line) {
    if (line.item.empty()) {
        add_label(*this,
                  strf("  %d  empty slot%s", slot + 1, _shown.docked ? " (load a frigate in the Fitting window)" : ""),
                  11, C_DIM);
        // Nothing goes into _rows here, so an index in _rows need not be the slot number.
        return;
    }
    auto& row = add<EscortRow>(_game, line.item, strf("%d  %s", slot + 1, line.name), _flights.frigate_of(slot));
    if (!line.out) row.status.set_text(line.status);
    // Being docked goes first, then whether the frigate is out. The press below decides in the
    // same order.
    const char* text = _shown.docked ? "Fit" : line.out ? "Recall" : "Launch";
    // Keeps the slot and not the frigate: who flies from it is looked up at the press, as that may
    // have changed since the row was built.
    const auto press = [this, slot] {
        if (_game.is_docked())
            open_flight_fitting(_hud, slot);
        else if (FlightFrigate* flown = _flights.frigate_of(slot))
            _flights.recall({flown});
        else
            _flights.launch(slot);
    };
    add_button(row, text, press, EscortRow::BUTTON_WIDTH).set_font_size(11);
    row.name = strf("flight %d", slot);
    row.pad_enters = true;
    on_right_click(row, [this, slot] { open_flight_menu(_hud, slot); });
    _rows.push_back(&row);
}

} // namespace kt
