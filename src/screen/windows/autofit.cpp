/*
 * Plans a fit for the hull on the fitting screen from what the player owns and may buy, and
 * carries it out. Planning changes nothing; apply() checks the plan again, pays and stores the
 * purchases, strips the ship, fits it, and then reloads the drones. These steps hand items on
 * through the inventory, so what is bought has to be stored before the fitting starts.
 */
#include "screen/windows/autofit.h"

#include "engine/base/counted.h"
#include "game/core/figures.h"
#include "game/core/game.h"
#include "game/core/refusals.h"
#include "game/trade/stock.h"
#include "screen/windows/fitting_window.h"

namespace kt {

Autofit::Autofit(FittingWindow& window, SpaceGame& game) : _window(window), _game(game) {}

// ---- the plan

bool Autofit::market_ok() const { return _game.docked && !_game.at_structure() && !owned_only; }

FitSupplies Autofit::_supplies() const {
    FitSupplies supplies;
    for (const std::string_view container : {"hangar", "cargo"})
        for (const auto& [id, count] : _game.inv_items(container)) supplies.add(id, count);
    // Fitted modules count as owned because they come off before the new fit goes on: one in the
    // hangar and one on the ship make two.
    for (const std::string& module : _window.cur_fit())
        if (!module.empty()) supplies.add(module, 1);
    if (!_window.editing_flight())
        for (const auto& [id, count] : _game.drone_bay) supplies.add(id, count);
    supplies.market = market_ok();
    supplies.tech2 = tech2;
    supplies.region = GameData::system_region(_game.current_system);
    return supplies;
}

FitPlan Autofit::make_plan() const {
    return make_fit_plan(GameData::SHIPS[_window.cur_hull()], _supplies(), _window.editing_flight());
}

// ---- carrying it out

static ItemCounts purchases(const FitPlan& plan) {
    ItemCounts bought;
    for (const PlanSlot& slot : plan.slots)
        if (slot.src == PlanSlot::BUY) ++bought[slot.id];
    for (const PlanDrone& line : plan.drones)
        if (line.buy > 0) bought[line.id] += line.buy;
    for (const PlanAmmo& line : plan.ammo) bought[line.id] += line.n;
    return bought;
}

// Returns the first reason against the plan, or an empty text. Without a purchase the market, the
// wallet and the stock don't matter.
std::string Autofit::apply_refusal(const FitPlan& plan, bool buy) const {
    if (const std::string why = refit_refusal(_game); !why.empty()) return why;
    if (!buy || plan.cost <= 0) return "";
    if (const std::string why = market_refusal(_game); !why.empty()) return why;
    if (_game.credits < plan.cost) return "Not enough credits for the missing modules";
    // Counts are summed per item, so two slots that need the same module ask the stock for two at
    // once.
    for (const auto& [id, count] : purchases(plan))
        if (const std::string why = _game.stock->refusal(id, count); !why.empty()) return why;
    return "";
}

void Autofit::apply(const FitPlan& plan, bool buy) {
    if (plan.hull != _window.cur_hull() || plan.flight != _window.editing_flight()) return; // another ship by now
    if (_game.refused(apply_refusal(plan, buy))) return;
    const SpaceGame::ActionClaim claim(_game);
    const bool pays = buy && plan.cost > 0;
    if (pays) _buy(plan);
    const int fitted = _fit_modules(plan, buy);
    if (!plan.flight && !plan.drones.empty()) _reload_drones(plan, buy);
    _window._apply();
    std::string text = strf("Autofit: %s fitted", counted(fitted, "module"));
    if (pays) text += strf(" · bought %d items for %s", plan.n_buy, credits(plan.cost));
    _game.msg(text, MsgColor::GAIN);
}

void Autofit::_buy(const FitPlan& plan) {
    _game.tx(-plan.cost, strf("Autofit: %d items for your %s", plan.n_buy, GameData::item_name(plan.hull)));
    for (const auto& [id, count] : purchases(plan)) {
        _game.stock->take(id, count);
        // Ammo goes into the hold as far as it fits: of 1000 rounds with room for 600, the other
        // 400 go to the hangar.
        const long long in_hold = GameData::is_ammo(id) ? _game.inv_add("cargo", id, count) : 0;
        _game.inv_add("hangar", id, count - in_hold);
    }
}

int Autofit::_fit_modules(const FitPlan& plan, bool buy) {
    Fit& fit = _window.cur_fit();
    // Every slot is cleared first, so a module that the plan keeps goes through the hangar and can
    // return to a different slot.
    for (std::string& module : fit)
        if (!module.empty()) _game.inv_add("hangar", std::exchange(module, ""), 1);
    int fitted = 0;
    for (size_t i = 0; i < std::min(fit.size(), plan.slots.size()); ++i) {
        const PlanSlot& slot = plan.slots[i];
        if (slot.src == PlanSlot::NOTHING || (slot.src == PlanSlot::BUY && !buy)) continue;
        // The hangar is tried before the hold. If neither gives the module up, the slot stays
        // empty and isn't counted.
        if (_game.inv_remove("hangar", slot.id, 1) == 0 && _game.inv_remove("cargo", slot.id, 1) == 0) continue;
        fit[i] = slot.id;
        ++fitted;
    }
    return fitted;
}

void Autofit::_reload_drones(const FitPlan& plan, bool buy) {
    for (const auto& [id, count] : _game.inv_items("drones"))
        _game.inv_add("hangar", id, _game.inv_remove("drones", id, count));
    for (const PlanDrone& line : plan.drones) {
        long long wanted = buy ? line.n : line.own;
        for (const std::string_view source : {"hangar", "cargo"}) {
            // What the bay accepted is what leaves the source. With 5 wanted, 3 in the hangar and
            // 4 in the hold, it loads 3, then 2, if there is room.
            const long long loaded =
                _game.inv_add("drones", line.id, std::min(wanted, _game.inv_count(source, line.id)));
            wanted -= _game.inv_remove(source, line.id, loaded);
        }
    }
}

} // namespace kt
