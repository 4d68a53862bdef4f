/*
 * Builds the blueprint tab: the unlocked blueprints with a box for the number of runs and a button
 * to start a job, then a line about running jobs and, at an NPC station, the blueprints for sale.
 * _blueprints() goes through these parts and leaves the entries to _owned_row() and _shop_row(),
 * which ask game.industry what it refuses and hand it the job or the purchase. _type must be set
 * before, as _fill() does. _runs keeps the chosen numbers, because the rows themselves are thrown
 * away whenever the page is filled again.
 */
#include <algorithm>

#include "data/data.h"
#include "data/production.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/rich_text.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/goods_row.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/market_offers.h"
#include "screen/windows/markup.h"

namespace kt {

void IndustryWindow::_blueprints() {
    ItemCounts running; // as the jobs were started
    // Jobs of one blueprint share an entry: two of them give a count of 2, shown as "2 running" in
    // its row and "(2)" in the line of running jobs.
    for (const IndustryJob& job : game.industry.jobs) ++running[job.blueprint];
    const std::vector<std::string> owned = game.industry.blueprints_by_name();
    add_header(_page, strf("\nYOUR BLUEPRINTS (%d unlocked)", owned.size()));
    if (owned.empty())
        add_row(_page,
                "You haven't unlocked any blueprints yet. Buy one once at an NPC station (below, while docked at one) "
                "and you can build its product for good. Tier II and capital blueprints are rare and cost more.",
                C_DIM);
    else
        add_row(_page, MATERIALS_FROM, C_DIM);
    for (const std::string& id : owned) _owned_row(Production::blueprints()[id], running.get(id));
    if (!running.empty()) {
        std::vector<std::string> names;
        for (const auto& [id, jobs] : running) names.push_back(strf("%s (%d)", GameData::item_name(id), jobs));
        add_row(_page, "Running jobs: " + joined(names, ", "), C_DIM);
    }
    // In space _type is empty and neither part appears; docked at one of the player's structures,
    // only the hint does.
    if (_type == "station")
        _shop();
    else if (!_type.empty())
        add_row(_page, "\nThere is no blueprint market at your structure. Buy blueprints at NPC stations.", C_DIM);
}

// The row's text and button are set by show() alone, once at the start and again after a change,
// so they can't disagree about the number of runs.
void IndustryWindow::_owned_row(const BlueprintDef& blueprint, long long running) {
    // The handlers below run long after this call, so they hold the id by value.
    const std::string id = blueprint.id;
    const GoodsText text{.name = GameData::item_name(id),
                         .note = strf("makes %s x %s per run%s", thousands(blueprint.per_run),
                                      GameData::item_name(blueprint.product),
                                      running ? strf("  ·  %d running", running) : "")};
    auto& row = _page.add<GoodsRow>(text, id, 40);
    auto& runs = row.add<NumberBox>(1, Production::MAX_RUNS, 1);
    runs.set_prefix("runs ");
    runs.set_custom_minimum({110, 0});
    runs.field().focus_mode = FocusMode::CLICK;
    runs.align = Align::CENTER;
    runs.keeps_unread = true;
    // Looked up when it is called, not when the row is made, so "Start job" takes the latest
    // number. A blueprint with no entry in _runs counts as 1 run.
    const auto chosen = [this, id] {
        const auto known = _runs.find(id);
        return known == _runs.end() ? 1 : known->second;
    };
    // Set before the signals are connected below, so filling in the remembered number doesn't
    // write to _runs.
    runs.set_value(static_cast<double>(chosen()));
    Button& start = add_button(
        row, "Start job", [this, id, chosen] { game.industry.start_job(id, chosen()); }, 100);
    start.align = Align::CENTER;
    start.once = true;
    auto& materials = row.lines->add<RichText>();
    materials.set_look(SizeItem::FONT, 12);
    materials.set_fits_content(true);
    materials.mouse = MouseFilter::IGNORE;

    // The reasons come in the order in which the player can act on them: dock, set a number, then
    // whatever the industry itself objects to. A count below 1 doesn't get as far as
    // start_refusal().
    const auto why_not = [this, id](long long count) -> Refusal {
        if (!game.is_docked()) return "Dock to start jobs";
        return count < 1 ? "Set the number of runs" : game.industry.start_refusal(id, count);
    };
    // Holds references to controls of this row. That works because its callers are this function
    // and the signals of the row's own number box; don't hand it to anything that outlives the
    // row.
    const auto show = [this, &start, &materials, &runs, id, chosen, why_not] {
        const long long count = chosen();
        materials.set_text(_needs_text(id, count));
        // What stands in the field can differ from the stored number. With 5 in _runs and 0 typed,
        // the materials are still those for 5 runs, but why_not(0) refuses the start.
        set_refusal(start, why_not(runs.typed() < 1 ? 0 : count), strf("Start %s here", counted(count, "run")));
    };
    show();
    // This signal brings the raw text and only renews the display; the one below brings the number
    // and also stores it, before show() reads it back through chosen().
    runs.field().changed.connect(this, [show](const std::string&) { show(); });
    runs.changed.connect(this, [this, id, show](double value) {
        _runs[id] = to_int64(value);
        show();
    });
    // The menu starts 1 run whatever the box says, and why_not(1) is asked when the menu opens,
    // not when the row is made.
    _info_menu(row, id, [this, id, why_not] {
        hud.menu->offer("Start 1 run here", why_not(1), [this, id] { game.industry.start_job(id, 1); });
    });
}

// In space the player sees what an NPC station would ask.
std::string IndustryWindow::_needs_text(std::string_view blueprint, long long runs) const {
    const std::string_view type = _type.empty() ? std::string_view("station") : _type;
    std::vector<std::string> needs;
    for (const auto& [id, count] : Production::job_materials(blueprint, runs, type)) {
        // The need is for all runs together, and having exactly enough counts as good: 50 / 50 is
        // GOOD, 49 / 50 is BAD.
        const long long have = game.stores.on_hand(id);
        const std::string_view color = have >= count ? PageColor::GOOD : PageColor::BAD;
        needs.push_back(strf("%s %s / %s", GameData::item_name(id), colored(thousands(have), color), thousands(count)));
    }
    const std::string time = duration(Production::job_time(blueprint, runs, type));
    const std::string terms = strf("Time %s %s  ·  install fee %s", _type.empty() ? "at an NPC station" : "here", time,
                                   credits(Production::job_fee(blueprint, runs, type)));
    return strf("%s  %s\n%s", colored("Needs", PageColor::DIM), joined(needs, "  ·  "), colored(terms, PageColor::DIM));
}

// ---- for sale

void IndustryWindow::_shop() {
    const std::string_view region = GameData::system_region(game.pilot.system);
    add_header(_page, strf("\nBLUEPRINTS FOR SALE IN %s", to_upper(GameData::region_name(region))));
    add_row(
        _page,
        "Buy a blueprint once to unlock it for good: run as many jobs with it as you have slots. Tier II and capital "
        "blueprints are rare and cost more.",
        C_DIM);
    const std::pair<std::string_view, std::string_view> groups[] = {
        {"module", "MODULES"}, {"ammo", "AMMO"}, {"ship", "SHIPS"}};
    // Blueprints are grouped by the kind of their product. One whose product is of another kind
    // isn't listed, so a new kind needs a line here.
    for (const auto& [kind, title] : groups) {
        std::vector<const BlueprintDef*> sold;
        for (const BlueprintDef& blueprint : Production::blueprints())
            if (GameData::item_kind(blueprint.product) == kind && Production::sold_in(region, blueprint.id))
                sold.push_back(&blueprint);
        if (sold.empty()) continue;
        // Cheapest first; blueprints of the same price keep the order of the blueprint table.
        std::ranges::stable_sort(sold, {}, &BlueprintDef::price);
        add_label(_page, strf("\n%s", title), 13, C_ACCENT);
        for (const BlueprintDef* blueprint : sold) _shop_row(*blueprint);
    }
}

void IndustryWindow::_shop_row(const BlueprintDef& blueprint) {
    const bool owned = game.industry.owns(blueprint.id);
    const std::string id = blueprint.id, price = credits(blueprint.price);
    const auto buy = [this, id] { game.industry.buy_blueprint(id); };
    GoodsText text = market_text(game, {.kind = ListingKind::BP, .id = id, .name = GameData::item_name(id)}, "");
    text.price.clear(); // stands on the button
    auto& row = _page.add<GoodsRow>(text, id, 32);
    // An owned blueprint isn't put to buy_refusal(), which is why the button below checks `owned`
    // as well as the refusal.
    const Refusal refusal = owned ? "" : game.industry.buy_refusal(id);
    Button& button = add_costly_button(row, owned ? "Owned" : price, buy, 130);
    button.align = Align::CENTER;
    button.set_disabled(owned || refusal);
    button.set_tooltip(refusal.text);
    // The menu reuses the refusal found when the row was made. It stays in step with a purchase
    // because refresh() fills the page again when the credits or the number of blueprints change.
    _info_menu(row, id, [this, owned, price, refusal, buy] {
        if (owned)
            hud.menu->add_item("Already unlocked", {}, false);
        else
            hud.menu->offer(strf("Buy  (%s)", price), refusal, buy);
    });
}

} // namespace kt
