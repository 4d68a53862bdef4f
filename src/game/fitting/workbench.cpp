/*
 * Changes the modules of a docked ship, by hand or by a plan, and moves them between its slots and
 * the stores. _hull and _fit refer to the ship's own record, so an edit takes effect there at
 * once. A change runs through its checks first, then moves the goods, and ends in _changed, which
 * tells the rest of the game. _frigate marks a ship that isn't the flown one: its changes don't
 * touch the player's ship in space, and its plans leave drones alone.
 */
#include "game/fitting/workbench.h"

#include "engine/base/counted.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fitting/fit_plan.h"
#include "game/fitting/slots.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade.h"
#include "sim/ship.h"

namespace kt {

Workbench::Workbench(SpaceGame& game)
    : _game(game), _hull(game.flown().type), _fit(game.flown().fitting), _frigate(false) {}

Workbench::Workbench(SpaceGame& game, ShipRecord& frigate)
    : _game(game), _hull(frigate.type), _fit(frigate.fitting), _frigate(true) {}

// Call it once after a change is complete, as it hands the whole fit to the player's ship. Goods
// are announced for a frigate, too, because modules moved in or out of the stores.
void Workbench::_changed() {
    if (!_frigate) {
        if (_game.player) _game.player->set_fit(_fit);
        _game.events.ship_changed();
    }
    _game.goods_changed();
}

// ---- by hand

Refusal Workbench::change_refusal() const { return _game.is_docked() ? "" : "Dock to refit your ship"; }

Refusal Workbench::put_in_refusal(std::string_view module) const {
    if (const Refusal no = change_refusal()) return no;
    return slot_refusal(_hull, _fit, module);
}

void Workbench::put_in(Store from, std::string module, int slot) {
    if (!GameData::is_module(module) || _game.refused(change_refusal())) return;
    // A chosen slot may be occupied, as its module gets replaced, so only the hull is asked.
    // Without a choice there must be a free slot, and free_slot below then can't return -1.
    if (_game.refused(slot < 0 ? slot_refusal(_hull, _fit, module) : hull_refusal(_hull, module))) return;
    if (slot < 0) slot = free_slot(_hull, _fit, module);
    if (slot >= std::ssize(_fit) || !slot_takes(_hull, slot, module)) return;
    // Comes after the other checks: once the module has left the store, nothing may stop it from
    // reaching the slot, or it would be lost.
    if (_game.stores.take(from, module, 1) == 0) return;
    // `module` is moved from here on and must not be read again. The old module goes to the
    // hangar, even if the new one came from another store.
    const std::string before = std::exchange(_fit[slot], std::move(module));
    if (!before.empty()) _game.stores.add(Store::HANGAR, before, 1);
    _changed();
}

void Workbench::take_out(int slot) {
    if (slot < 0 || slot >= std::ssize(_fit) || _fit[slot].empty() || _game.refused(change_refusal())) return;
    _game.stores.add(Store::HANGAR, std::exchange(_fit[slot], ""), 1);
    _changed();
}

bool Workbench::can_swap(int a, int b) const {
    const std::vector<Slot> layout = GameData::slot_layout(_hull);
    const auto slots = std::min(std::ssize(layout), std::ssize(_fit));
    // Either slot may be empty, but both must be of the same type, or a module would land where it
    // doesn't fit.
    return a != b && std::min(a, b) >= 0 && std::max(a, b) < slots && layout[a] == layout[b];
}

void Workbench::swap(int a, int b) {
    if (!can_swap(a, b) || _game.refused(change_refusal())) return;
    std::swap(_fit[a], _fit[b]);
    _changed();
}

// Clears the entries but keeps their number, since the index is the slot. The caller has to call
// _changed.
void Workbench::_empty_slots() {
    for (std::string& module : _fit)
        if (!module.empty()) _game.stores.add(Store::HANGAR, std::exchange(module, ""), 1);
}

void Workbench::strip() {
    if (_game.refused(change_refusal())) return;
    _empty_slots();
    _changed();
}

// ---- the plan

FitSupplies Workbench::supplies() const {
    FitSupplies supplies;
    for (const Store store : {Store::HANGAR, Store::HOLD})
        for (const auto& [id, count] : _game.stores.items(store)) supplies.add(id, count);
    // Fitted modules count as at hand, because carry_out puts them into the hangar before it fills
    // the slots.
    for (const std::string& module : _fit)
        if (!module.empty()) supplies.add(module, 1);
    supplies.fitted = _fit;
    if (!_frigate)
        for (const auto& [id, count] : _game.flown().drones) supplies.add(id, count);
    supplies.market = _game.is_docked() && !_game.trade.at_structure();
    supplies.region = GameData::system_region(_game.pilot.system);
    // Holds a reference to the game's trade, so the supplies must not outlive the game.
    supplies.in_stock = [&trade = _game.trade](std::string_view id) { return trade.in_stock(id); };
    return supplies;
}

FitPlan Workbench::plan(const FitSupplies& supplies) const {
    return make_fit_plan(GameData::SHIPS[_hull], supplies, _frigate);
}

// ---- carrying it out

Refusal Workbench::refusal(const FitPlan& plan) const {
    if (const Refusal no = change_refusal()) return no;
    // A plan that costs nothing needs no market, so it can be carried out where none is open.
    if (plan.cost <= 0) return {};
    if (const Refusal no = _game.trade.market_refusal()) return no;
    if (_game.account.credits < plan.cost) return {"Not enough credits for the missing modules", Refusal::MONEY};
    // One item that can't be bought refuses the whole plan, before any credits are spent.
    for (const auto& [id, count] : purchases(plan))
        if (const Refusal no = _game.trade.buy_refusal(id, count)) return no;
    return {};
}

void Workbench::carry_out(const FitPlan& plan) {
    // The refusal is asked again, since credits, stock or place may have changed after the plan
    // was made.
    if (plan.hull != _hull || plan.flight != _frigate || _game.refused(refusal(plan))) return;
    if (plan.cost > 0)
        _game.trade.buy_goods(
            purchases(plan), plan.cost,
            strf("Autofit: %s for your %s", counted(plan.n_buy, "item"), GameData::item_name(plan.hull)));
    // Must come before _fill_slots, which draws on hangar and hold: a module that stays in the
    // plan is taken out here and put back there.
    _empty_slots();
    // This line does the fitting as well as the text: _fill_slots runs while its argument is
    // built.
    std::string text = strf("Autofit: %s fitted", counted(_fill_slots(plan), "module"));
    if (plan.cost > 0) text += strf(" · bought %s for %s", counted(plan.n_buy, "item"), credits(plan.cost));
    if (!plan.flight && !plan.drones.empty()) _reload_drones(plan);
    _game.msg(text, MsgColor::GAIN);
    _changed();
}

int Workbench::_fill_slots(const FitPlan& plan) {
    int fitted = 0;
    for (size_t i = 0; i < std::min(_fit.size(), plan.slots.size()); ++i) {
        const std::string_view id = plan.slots[i].id;
        if (id.empty() || _game.stores.take(Store::HANGAR, Store::HOLD, id, 1) == 0) continue;
        _fit[i] = id;
        ++fitted;
    }
    return fitted;
}

void Workbench::_reload_drones(const FitPlan& plan) {
    for (const auto& [id, count] : _game.stores.items(Store::DRONES))
        _game.stores.add(Store::HANGAR, id, _game.stores.take(Store::DRONES, id, count));
    for (const PlanDrone& line : plan.drones) {
        long long wanted = line.n;
        for (const Store source : {Store::HANGAR, Store::HOLD}) {
            // Only as many as the bay accepted are taken from the source, so what doesn't fit
            // stays there. With 5 wanted, 3 in the hangar, 4 in the hold and room enough, 3 are
            // loaded from the first and 2 from the second.
            const long long loaded =
                _game.stores.add(Store::DRONES, line.id, std::min(wanted, _game.stores.count(source, line.id)));
            wanted -= _game.stores.take(source, line.id, loaded);
        }
    }
}

} // namespace kt
