/*
 * Builds the drones window and keeps it in step with the game while it is shown. The constructor
 * lays out the header, the two lists, the flight section and the buttons, and ties updating to
 * visibility. From then on a timer in update() leads to refresh(), which rewrites the header and
 * button states, and has the lists built again only when their content differs from the last
 * snapshot. Buttons and rows act through the game's drone manager or by moving items, and the next
 * refresh shows the result.
 */
#include "fleet/drones_window.h"

#include "core/game.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "fleet/drone.h"
#include "fleet/drones.h"
#include "fleet/escort_row.h"
#include "fleet/flight_section.h"
#include "hud/widgets.h"
#include "input/controls.h"

namespace kt {

// In seconds, so an open window refreshes about four times a second; at 60 frames a second that is
// every 15 frames or so.
static constexpr double REFRESH_GAP = 0.25;

DronesWindow::DronesWindow(SpaceGame& game) : _game(game) {
    hide();
    set_anchors(1, 1, 1, 1);
    set_offsets(-330, -630, -20, -130);
    set_style(_window_style());
    auto& body = add<Column>(6);
    auto& title = body.add<Row>();
    _label(title, "DRONES", 13, C_ACCENT).expand = true;
    _button(title, " X ", [this] { hide(); });
    _head = &_label(body, "", 11, C_DIM);
    _head->set_wrap(Wrap::WORDS);
    auto& lists = _scroll_area(body).add<Column>(4);
    _label(lists, "IN SPACE", 11, {0.55, 1.0, 0.65});
    _space = &lists.add<Column>(3);
    _label(lists, "IN BAY", 11, C_ACCENT);
    _bay = &lists.add<Column>(3);
    _flight = &lists.add<FlightSection>(game);
    _add_buttons(body);
    // Connected last: the hide() at the top cannot reach refresh() while _mode, _flight and the
    // other pointers are still unset. Showing the window refreshes it at once; hiding it stops the
    // updates, and refresh() then returns early.
    shown_changed.connect(this, [this](bool on) {
        set_updating(on);
        refresh();
    });
}

void DronesWindow::_add_buttons(Column& body) {
    auto& grid = body.add<Grid>(3);
    const auto button = [&](std::string_view text, std::string_view tip, std::string_view key, void (*press)(Drones&)) {
        // The handler copies the function pointer and looks up the drone manager when pressed, so
        // it needs nothing local to this function, which is long over by then.
        Button& made = _button(
            grid, text, [this, press] { press(*_game.drones); }, 90);
        made.expand = true;
        made.set_font_size(11);
        made.set_tooltip(std::string(tip));
        if (!key.empty()) Controls::instance->prompt_button(made, key, 15);
        return &made;
    };
    // Kept as a list because refresh() disables these together while docked. The mode button stays
    // out of it and can be pressed in a station too.
    _orders = {
        button("Launch all", "Launch every drone that fits your bandwidth", "drones_launch",
               [](Drones& drones) { drones.launch_all(); }),
        button("Engage", "Combat drones attack your active target", "drones_order",
               [](Drones& drones) { drones.engage(drones._order_target()); }),
        button("Mine", "Mining drones mine your active asteroid", "drones_order",
               [](Drones& drones) { drones.mine(drones._order_target()); }),
        button("Return", "All drones fly back into the bay", "drones_recall", [](Drones& drones) { drones.recall(); }),
        button("Orbit me", "Drones stop and orbit your ship", "", [](Drones& drones) { drones.idle(); }),
    };
    // Made without a text, which refresh() fills in with the mode that holds.
    _mode = button("", "Passive: drones only act on orders. Aggressive: idle combat drones attack whatever shoots you.",
                   "", [](Drones& drones) {
                       drones.aggressive = !drones.aggressive;
                       drones.refresh();
                   });
}

void DronesWindow::update(double delta) {
    // refresh() itself sets the timer back, so one called from elsewhere also puts off the next
    // timed one by a full gap.
    _refresh_in -= delta;
    if (_refresh_in <= 0) refresh();
}

void DronesWindow::refresh() {
    if (!shown()) return;
    _refresh_in = REFRESH_GAP;
    const Drones& drones = *_game.drones;
    const std::string facts =
        strf("Bay %s / %s m3  ·  Bandwidth %d / %d Mbit  ·  %d / %d out  ·  Control %s",
             thousands(to_int64(std::round(drones.bay_used()))), thousands(to_int64(std::round(drones.bay_capacity()))),
             std::round(drones.bandwidth_used()), std::round(drones.bandwidth_max()), std::ssize(drones.live()),
             drones.max_out(), GameData::fmt_dist(drones.control_range()));
    // It breaks behind a dot, never within a fact.
    _head->set_text(replaced(replaced(facts, " ", "\u00a0"), "·\u00a0\u00a0", "·  "));
    _mode->set_text(drones.aggressive ? "Aggressive" : "Passive");
    _mode->set_look(ColorItem::TEXT, drones.aggressive ? Color(1.0, 0.55, 0.45) : C_TEXT);
    for (Button* order : _orders) order->set_disabled(_game.docked);

    // Everything that decides which rows exist and what their buttons say. One drone launched
    // changes both the bay count and the ids in space, and either is enough to rebuild.
    Content now{_game.drone_bay, _game.ship_type, _game.docked, {}};
    for (const auto& drone : drones.live()) now.out.push_back(drone->id());
    // _shown holds nothing before the first refresh, so that one differs even if bay and space are
    // both empty, and the lists get their placeholder texts.
    if (_shown != now) {
        _shown = std::move(now);
        _list_space();
        _list_bay();
    }
    _flight->refresh();
    for (EscortRow* row : _rows) row->refresh();
}

void DronesWindow::_list_space() {
    // _rows points at children of _space, so both are emptied together; refresh() goes through
    // _rows right after and must not meet a removed row.
    _space->remove_children();
    _rows.clear();
    for (const auto& drone : _game.drones->live()) {
        auto& row = _space->add<EscortRow>(_game, drone->drone_id, drone->display_name, drone);
        _on_right_click(row, [this, drone] { _game.drones->drone_menu({drone}); });
        _rows.push_back(&row);
    }
    if (_rows.empty()) _label(*_space, _game.docked ? "  Undock to launch drones" : "  none", 11, C_DIM);
}

void DronesWindow::_list_bay() {
    _bay->remove_children();
    // With the name first, the pairs sort by name, and by id where two names are the same.
    std::vector<std::pair<std::string, std::string>> stacks; // name and id
    for (const auto& [id, count] : _game.drone_bay) stacks.emplace_back(GameData::item_name(id), id);
    std::ranges::sort(stacks);
    // Without a valid player ship the bonuses for the tooltips are worked out from the fitting
    // instead.
    const PassiveBonuses passives = ok(_game.player) ? _game.player->bonus : GameData::passive_bonuses(_game.fitting);
    for (const auto& [name, id] : stacks) {
        auto& row = _bay->add<Row>(6);
        row.set_tooltip(strf("%s\n%s", name, GameData::drone_desc(id, _game.ship_type, passives)));
        item_icon(row, id, 26);
        const long long count = _game.drone_bay.get(id);
        Label& label = _label(row, strf("%s  x%d", name, count), 11, {0.85, 0.92, 0.97});
        label.expand = true;
        label.set_overflow(Overflow::ELLIPSIS);
        // Id and count are copied, since the stacks are gone when the button is pressed. With 5 in
        // a stack, unloading asks for all 5, while launching passes no count and so gets the
        // default of 1. Docking or undocking rebuilds the list, which keeps the button's text in
        // line with what it does.
        const auto press = [this, id, count] {
            if (_game.docked)
                _game.move_item("drones", "hangar", id, count);
            else
                _game.drones->launch(id);
        };
        _button(row, _game.docked ? "Unload" : "Launch", press, EscortRow::BUTTON_WIDTH).set_font_size(11);
        _on_right_click(row, [this, id] { _game.drones->bay_menu(id); });
    }
    if (stacks.empty())
        _label(*_bay, _game.drones->bay_capacity() > 0 ? "  empty" : "  This ship has no drone bay", 11, C_DIM);
}

} // namespace kt
