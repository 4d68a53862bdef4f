/*
 * Shows the drones in space and in the bay, with buttons for orders to all of them. Changes
 * reported by the drones refresh the window at once while it is visible, and a short timer asks
 * for further refreshes to keep up with health. refresh separates cheap work from costly work:
 * facts, buttons and bars are updated each time, but the two lists are rebuilt only when their
 * contents or the tooltips' basis have changed.
 */
#include "screen/windows/drones_window.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/drone_menus.h"
#include "screen/keys/controls.h"
#include "screen/windows/escort_row.h"
#include "screen/windows/flight_section.h"

namespace kt {

static constexpr double REFRESH = 0.25; // seconds: health changes sooner than what other windows show

DronesWindow::DronesWindow(Hud& hud) : Window(hud) {
    title.set_font_size(13);
    body.gap = 6;
    _facts = &add_label(body, "", 11, C_DIM);
    _facts->set_wrap(Wrap::WORDS);
    auto& lists = add_scroll_area(body).add<Column>(4);
    add_label(lists, "IN SPACE", 11, {0.55, 1.0, 0.65});
    _space = &lists.add<Column>(3);
    add_label(lists, "IN BAY", 11, C_ACCENT);
    _bay = &lists.add<Column>(3);
    _flight = &lists.add<FlightSection>(hud);
    // The buttons have to exist before the signal below is connected, because refresh writes to
    // _mode.
    _add_buttons();
    game.drones->after_change.connect(this, [this] {
        if (visible()) refresh();
    });
}

void DronesWindow::_add_buttons() {
    auto& grid = body.add<Grid>(3);
    // The order is a plain function pointer, so it can hold no state; the drones are looked up
    // when the button is pressed. An empty key means that no key is shown on the button.
    const auto button = [&](std::string_view text, std::string_view tip, std::string_view key, void (*press)(Drones&)) {
        Button& made = add_button(
            grid, text, [this, press] { press(*game.drones); }, 90);
        made.expand = true;
        made.set_font_size(11);
        made.set_tooltip(std::string(tip));
        if (!key.empty()) Controls::instance->prompt_button(made, key, 15);
        return &made;
    };
    // The entries are made from left to right. With the mode button they are six, which fill two
    // rows of the three columns.
    _orders = {
        button("Launch all", "Launch every drone that fits your bandwidth", "drones_launch",
               [](Drones& drones) { drones.launch_all(); }),
        button("Engage", "Combat drones attack your active target", "drones_order",
               [](Drones& drones) { drones.engage(drones.enemy_meant()); }),
        button("Mine", "Mining drones mine your active asteroid", "drones_order",
               [](Drones& drones) { drones.mine(drones.order_target()); }),
        button("Return", "All drones fly back into the bay", "drones_recall", [](Drones& drones) { drones.recall(); }),
        button("Orbit me", "Drones stop and orbit your ship", "", [](Drones& drones) { drones.idle(); }),
    };
    // Kept out of _orders, so refresh does not disable it and the mode can be set while docked.
    _mode = button("", "Passive: drones only act on orders. Aggressive: idle combat drones attack whatever shoots you.",
                   "", [](Drones& drones) {
                       drones.aggressive = !drones.aggressive;
                       drones.changed();
                   });
}

void DronesWindow::refresh() {
    const Drones& drones = *game.drones;
    const std::string facts =
        strf("Bay %s / %s m3  ·  Bandwidth %d / %d Mbit  ·  %d / %d out  ·  Control %s",
             thousands(to_int64(std::round(drones.bay_used()))), thousands(to_int64(std::round(drones.bay_capacity()))),
             std::round(drones.bandwidth_used()), std::round(drones.bandwidth_max()), std::ssize(drones.live()),
             drones.max_out(), GameData::fmt_dist(drones.control_range()));
    // It breaks behind a dot, never within a fact.
    _facts->set_text(replaced(replaced(facts, " ", "\u00a0"), "·\u00a0\u00a0", "·  "));
    _mode->set_text(drones.aggressive ? "Aggressive" : "Passive");
    _mode->set_look(ColorItem::TEXT, drones.aggressive ? Color(1.0, 0.55, 0.45) : C_TEXT);
    // Set on every refresh, since docking changes whether orders make sense without touching the
    // buttons themselves.
    for (Button* order : _orders) order->set_disabled(game.is_docked());

    Fingerprint out, fit;
    for (const auto& drone : drones.live()) out.add(drone->id());
    for (const std::string& module : game.flown().fitting) fit.add(module); // tooltips tell what it adds
    // Rows are made anew only if the bay, the ship type, the docked state, the drones out or the
    // fitting differ from last time. Docking counts because it swaps "Launch" for "Unload".
    if (changed(game.flown().drones, game.flown().type, game.is_docked(), out.sum(), fit.sum())) {
        _list_space();
        _list_bay();
    }
    _flight->refresh();
    // Runs after the lists, so that _rows holds the rows that exist now. This is what moves the
    // bars between rebuilds.
    for (EscortRow* row : _rows) row->refresh();
}

void DronesWindow::update(double delta) {
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    // Set back to the full span instead of adding to it: a frame of one second leads to one
    // refresh, not four.
    _refresh_in = REFRESH;
    refresh_soon();
}

void DronesWindow::_list_space() {
    _space->remove_children();
    // These pointers lead to the children just removed, and refresh walks through them afterwards.
    _rows.clear();
    for (const auto& drone : game.drones->live()) {
        auto& row = _space->add<EscortRow>(game, drone->drone_id, drone->display_name, drone);
        on_right_click(row, [this, drone] { open_drone_menu(hud, {drone}); });
        _rows.push_back(&row);
    }
    if (_rows.empty()) add_label(*_space, game.is_docked() ? "  Undock to launch drones" : "  none", 11, C_DIM);
}

void DronesWindow::_list_bay() {
    _bay->remove_children();
    std::vector<std::pair<std::string, std::string>> stacks; // name and id
    for (const auto& [id, count] : game.flown().drones) stacks.emplace_back(GameData::item_name(id), id);
    // Pairs are compared by name first, so the bay is in the order of the names shown, with the id
    // deciding between equal ones.
    std::ranges::sort(stacks);
    // Without a valid player object the bonuses are worked out from the fitting, so tooltips can
    // be filled either way.
    const PassiveBonuses passives =
        ok(game.player) ? game.player->bonus : GameData::passive_bonuses(game.flown().fitting);
    for (const auto& [name, id] : stacks) {
        auto& row = _bay->add<Row>(6);
        row.name = id;
        row.set_tooltip(strf("%s\n%s", name, GameData::drone_desc(id, game.flown().type, passives)));
        add_item_icon(row, id, 26);
        const long long count = game.flown().drones.get(id);
        Label& label = add_label(row, strf("%s  x%d", name, count), 11, {0.85, 0.92, 0.97});
        label.expand = true;
        label.set_overflow(Overflow::ELLIPSIS);
        // Id and count are copied because `stacks` is gone by the time of the press. The copied
        // count stays right since a change of the bay rebuilds the rows. Docked, the whole stack
        // goes to the hangar; in space only the id is passed on.
        const auto press = [this, id, count] {
            if (game.is_docked())
                game.stores.move(Store::DRONES, Store::HANGAR, id, count);
            else
                game.drones->launch(id);
        };
        add_button(row, game.is_docked() ? "Unload" : "Launch", press, EscortRow::BUTTON_WIDTH).set_font_size(11);
        on_card_click(row, [this, id] { open_bay_menu(hud, id); });
    }
    // An empty list has two meanings, told apart by the capacity: a bay with nothing in it, or a
    // ship without one.
    if (stacks.empty())
        add_label(*_bay, game.drones->bay_capacity() > 0 ? "  empty" : "  This ship has no drone bay", 11, C_DIM);
}

} // namespace kt
