/*
 * Shows a whole fit for the hull on the fitting screen, slot by slot with its prices, and has it
 * carried out once the player confirms. open() builds the dialog the first time, and _refresh()
 * makes the plan, there and when an option changes. _plan holds what is on show: the list, the
 * summary, the button and the refusal are taken from it, and confirming carries out that same
 * plan. Supplies, plans, refusals and the fitting itself come from the workbench of the fitting
 * window, so the ship and the wallet are not changed here directly.
 */
#include "screen/windows/autofit_dialog.h"

#include "engine/base/counted.h"
#include "engine/ui/check_box.h"
#include "engine/ui/dialog.h"
#include "engine/ui/scroll.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/fitting_window.h"

namespace kt {

static constexpr Color GREEN{0.55, 1, 0.65}, RED{1, 0.5, 0.4}, NAME{0.88, 0.94, 0.98};
static constexpr double WIDTH = 560;

AutofitDialog::AutofitDialog(FittingWindow& window, Hud& hud) : _window(window), _hud(hud), _game(*hud.game) {}

void AutofitDialog::open() {
    if (!_game.is_docked()) return _game.msg("Dock at a station to autofit", MsgColor::WARNING);
    if (!_dialog) _build_dialog();
    _refresh();
    _list->set_scroll(Vec2(0)); // it is still where the last plan was read
    _dialog->open({640, 600});
}

void AutofitDialog::_build_dialog() {
    auto& dialog = _hud.add<Dialog>("Autofit"); // in its look
    _dialog = dialog;
    // The dialog is built once and opened again later, so it must not free itself when it closes.
    dialog.frees_itself = false;
    _header = &add_label(dialog.body(), "", 13, C_ACCENT);
    _options = &dialog.body().add<Row>(16);
    const auto refresh = [this] { _refresh(); };
    add_option(*_options, "Only modules I own", _owned_only, refresh)
        .set_tooltip("Plan with what's in your item hangar, cargo hold and on the ship. Nothing is bought.");
    add_option(*_options, "Buy Tech II", _tech2, refresh)
        .set_tooltip("Allow Tech II modules and drones when buying what you don't own (off: Tech I only)");

    _list = &add_scroll_area(dialog.body(), {WIDTH, 340});
    _body = &_list->add<Column>(2);
    _footer = &add_label(dialog.body(), "", 12, C_GOLD);
    for (Label* label : {_header, _footer}) {
        label->set_wrap(Wrap::WORDS);
        label->set_custom_minimum({WIDTH, 0});
    }
    // Carries out the plan that was read, not a new one, so the player gets what the list and the
    // price said.
    dialog.confirmed.connect(this, [this] { _window.bench().carry_out(_plan); });
    _fit_owned = &dialog.add_button("Fit owned only", [this] {
        _dialog->close();
        // This plans anew with the market off instead of leaving the purchases out of _plan, so
        // the result can differ from the list in more than empty slots.
        Workbench ship = _window.bench();
        FitSupplies owned = ship.supplies();
        owned.market = false;
        ship.carry_out(ship.plan(owned));
    });
    _fit_owned->set_tooltip("Fit the modules you own and leave the slots that need a purchase empty");
}

void AutofitDialog::_refresh() {
    const Workbench ship = _window.bench();
    FitSupplies supplies = ship.supplies();
    if (_owned_only) supplies.market = false;
    supplies.tech2 = _tech2;
    // The shown plan has to be made before the next line swaps the stock for full shelves. The
    // second plan is never shown; it only tells what the station is short of.
    _plan = ship.plan(supplies);
    supplies.in_stock = full_shelves;
    _sold_out.clear();
    for (const auto& [id, count] : purchases(ship.plan(supplies)))
        if (const long long left = _game.trade.in_stock(id); left < count) _sold_out[id] = count - left;
    const HullDef& hull = GameData::SHIPS[_plan.hull];
    const std::string bonuses = GameData::hull_bonus_desc(hull);
    const bool sieges = std::ranges::any_of(_plan.slots, [](const PlanSlot& slot) {
        // An empty slot has no module to find, so the result is checked for null before its kind
        // is read.
        const ModuleDef* module = GameData::MODULES.find(slot.id);
        return module && module->kind == ModuleKind::SIEGE;
    });
    _header->set_text(strf("%s (%s): %s · %s tank%s\nHull bonuses: %s", hull.name, hull.cls, role_name(_plan.profile),
                           text_of(_plan.profile.tank), sieges ? " · siege module" : "",
                           bonuses.empty() ? "none" : bonuses));
    _list_plan();

    const Refusal refusal = ship.refusal(_plan);
    // The prices say themselves what the wallet lacks; what the station lacks has to be said.
    const bool poor = _plan.cost > _game.account.credits;
    // With a cost of 5000 and a wallet of 4000 the summary already shows both numbers, so the text
    // of the refusal is left out. The footer still turns red and the button still gets the
    // refusal.
    _footer->set_text(refusal && !poor ? strf("%s\n%s", _summary(), refusal.text) : _summary());
    _footer->set_color(refusal ? RED : C_GOLD);
    Button& confirm = _dialog->ok_button();
    // A plan that costs nothing is a plain "Fit", and the button isn't marked as one that costs.
    confirm.set_text(_plan.cost > 0 ? strf("Buy & fit (%s)", credits(_plan.cost)) : "Fit");
    confirm.costs = _plan.cost > 0;
    set_refusal(confirm, refusal);
    _fit_owned->set_visible(_plan.cost > 0);
    // A pad passes by what costs, but this is what the plan is for.
    for (Control* option : _options->controls()) option->set_neighbor(Direction::DOWN, refusal ? _fit_owned : &confirm);
}

static std::string price_text(long long price) { return "buy " + credits(price); }

void AutofitDialog::_list_plan() {
    _body->remove_children();
    const Fit& fit = _window.bench().fit();
    // One counter for each kind of slot, indexed by the kind, so the numbering starts at 1 within
    // each: two slots of one kind and one of another read 1, 2 and 1.
    std::array<int, 3> numbers{};
    for (size_t i = 0; i < _plan.slots.size(); ++i) {
        const PlanSlot& slot = _plan.slots[i];
        const std::string label =
            strf("%s %d", GameData::SLOT_NAMES[slot.slot], ++numbers[static_cast<size_t>(slot.slot)]);
        const Color& color = GameData::SLOT_COLORS[slot.slot];
        // "fitted now" needs the same module in the same position. One that moves from another
        // slot reads "owned", and so does a slot beyond the end of the current fit.
        if (slot.src == PlanSlot::OWNED)
            _row(color, label, slot.id, i < fit.size() && fit[i] == slot.id ? "fitted now" : "owned", GREEN);
        else if (slot.src == PlanSlot::BUY)
            _row(color, label, slot.id, price_text(slot.price), C_GOLD);
        else
            _row(color, label, "", "empty", C_DIM);
    }

    if (!_plan.drones.empty()) add_label(*_body, "\nDRONE BAY", 12, C_ACCENT);
    for (const PlanDrone& line : _plan.drones) {
        // The label counts all drones of the line, the price only those to buy: for 5 drones with
        // 2 to buy at 1000 each it says x5 and a price of 2000.
        const std::string price = price_text(line.buy * GameData::DRONES[line.id].price);
        _row(GREEN, strf("x%d", line.n), line.id, line.buy > 0 ? price : "owned", line.buy > 0 ? C_GOLD : GREEN);
    }
    // Said only where drones could have been planned: not for the flight frigate, and not for a
    // hull without a drone bay.
    if (_plan.drones.empty() && !_plan.flight && GameData::drone_bay(_plan.hull) > 0)
        add_label(*_body, strf("\nDrone bay: no suitable drones owned%s", _plan.market ? "" : " (market off)"), 11,
                  C_DIM);

    if (!_plan.ammo.empty()) add_label(*_body, "\nAMMO (none in your cargo or hangar)", 12, C_ACCENT);
    for (const PlanAmmo& line : _plan.ammo)
        _row(GREEN, "x" + thousands(line.n), line.id, price_text(line.price), C_GOLD);
}

// An empty id stands for an empty slot: the row then has no icon and a dim dash for a name.
void AutofitDialog::_row(const Color& color, std::string_view label, std::string_view id, std::string_view status,
                         const Color& status_color) {
    auto& row = _body->add<Row>(8);
    add_label(row, label, 11, color).set_custom_minimum({86, 0});
    if (!id.empty()) add_item_icon(row, id, 24);
    Label& name = add_label(row, id.empty() ? "-" : GameData::item_name(id), 12, id.empty() ? C_DIM : NAME);
    // The name takes the spare width and is cut off if it is too long, so the status stays at the
    // right edge.
    name.expand = true;
    name.set_overflow(Overflow::ELLIPSIS);
    add_label(row, status, 11, status_color);
    // Drones and ammo pass through here as well, but only modules get a description.
    if (GameData::is_module(id)) row.set_tooltip(GameData::module_desc(id, _plan.hull));
}

std::string AutofitDialog::_summary() const {
    const auto empty = std::ranges::count(_plan.slots, PlanSlot::NOTHING, &PlanSlot::src);
    const bool has_something = empty < std::ssize(_plan.slots) || !_plan.drones.empty();
    // Holds for a plan without costs; as soon as something has to be bought, the next step
    // replaces it with the bill.
    std::string text = has_something ? "Everything in this plan is already yours." : "This plan is empty.";
    if (_plan.cost > 0)
        text = strf("To buy: %s for %s  ·  wallet %s", counted(_plan.n_buy, "item"), credits(_plan.cost),
                    credits(_game.account.credits));
    std::vector<std::string> better;
    for (const auto& [id, count] : _sold_out) {
        better.push_back(strf("%dx %s", count, GameData::item_name(id)));
        // If no station is found that sells the item, it is listed without a place.
        if (const StationKey seller = _game.stock->nearest(id); !seller.empty())
            better.back() += strf(" (at %s in %s)", station_of(seller), system_of(seller));
    }
    if (!better.empty()) text += strf("\nBetter, but out of stock here: %s.", joined(better, ", "));
    const std::string_view where = _owned_only                  ? "owned"
                                   : _game.trade.at_structure() ? "owned, and no market at this structure"
                                                                : "owned or sold here";
    if (empty > 0)
        text +=
            strf("\n%s %s empty (nothing suitable %s).", counted(empty, "slot"), empty == 1 ? "stays" : "stay", where);
    if (_plan.flight) text += "\nFitting the flight frigate on the ring. Its pilot brings their own ammo.";
    return text;
}

} // namespace kt
