/*
 * Runs the industry window: a tab bar above a scrolled page that is emptied and built again when
 * something it shows has changed. refresh() compares the game's state with what was last shown and
 * calls _fill(), which writes the facility lines and then the part of the current tab. The time
 * left on jobs changes constantly, so _move_bars() updates just the bars and labels noted in
 * _bars, without a new page. _info_menu() gives rows of several tabs their context menu.
 */
#include "screen/windows/industry_window.h"

#include <algorithm>

#include "data/production.h"
#include "engine/base/clock.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/goods_row.h"
#include "screen/windows/info_page.h"

namespace kt {

// Members are initialised in the order of their declaration, and _page is made inside _scroll, so
// _scroll must be declared before it. The titles must stand in the order of the Tab values.
IndustryWindow::IndustryWindow(Hud& hud)
    : Window(hud), _tabs(add_tab_bar(body, {"Jobs", "Blueprints", "Refinery", "Materials"})),
      _scroll(add_scroll_area(body, {600, 300})), _page(_scroll.add<Column>(4)) {
    // Chosen before the handler is connected, so it can't call renew() while the window is still
    // being constructed.
    _tabs.set_current(BLUEPRINTS);
    _tabs.changed.connect(this, [this](int) {
        _scroll.set_scroll({0, 0});
        renew();
    });
}

// The tab is set before the window opens, since refresh() and _fill() go by the current one.
void IndustryWindow::show_tab(Tab tab) {
    _tabs.set_current(tab);
    open();
}

void IndustryWindow::refresh() {
    // The page isn't made anew under a number that is being typed.
    if (const Control* field = view()->typing(); field && field->is_inside(_page)) return _move_bars();
    // Sums up the hangar and both cargo holds, so that a change in the goods is noticed without
    // keeping a copy of them. While a number is being typed this isn't reached, and the change is
    // found after that.
    Fingerprint goods;
    for (const ItemCounts* items : {&game.stores.hangar(), &game.flown().cargo_items, &game.flown().cargo_ore})
        goods.add(*items);
    if (changed(_tabs.current(), game.account.credits, game.is_docked() ? game.pilot.station : "",
                game.industry.jobs.size(), game.industry.blueprints.size(), game.licenses.held.size(), goods.sum()))
        _fill();
    // Comes after _fill(), as new bars and labels are made without a value and get their first one
    // here.
    _move_bars();
}

void IndustryWindow::_fill() {
    // Must come first: the facility lines and the tabs read _type.
    _type = game.industry.facility_type();
    // The entries refer to controls on the page, so they go before those controls do.
    _bars.clear();
    _page.remove_children();
    _tabs.set_title(JOBS, game.industry.jobs.empty() ? "Jobs" : strf("Jobs (%d)", game.industry.jobs.size()));
    _facility();
    // Indexed by the current tab, so the order must be that of the tab bar; a new tab needs an
    // entry here too.
    static constexpr void (IndustryWindow::*FILL[])() = {&IndustryWindow::_jobs, &IndustryWindow::_blueprints,
                                                         &IndustryWindow::_refinery, &IndustryWindow::_materials};
    (this->*FILL[_tabs.current()])();
}

void IndustryWindow::_facility() {
    if (_type.empty()) {
        add_row(_page,
                "In space: you can watch your jobs here. Dock at a station or one of your structures to start jobs or "
                "refine ore.",
                C_DIM);
    } else {
        const FacilityDef& here = Production::facility(_type);
        add_header(_page, strf("FACILITY: %s  (%s)", to_upper(game.pilot.station), here.name));
        add_row(_page,
                strf("%s  ·  jobs running here %d / %d", Production::facility_summary(_type),
                     game.industry.jobs_at(game.pilot.station), here.slots),
                _type == "citadel" ? C_GOLD : C_NEUTRAL);
    }
    // Shown in space as well, so that facilities can be compared before docking.
    std::vector<std::string> kinds;
    for (const std::string_view id : {"citadel", "outpost", "station"}) {
        const FacilityDef& kind = Production::facility(id);
        kinds.push_back(strf("%ss: materials x%.2f, time x%.2f, refining %d%%%s", kind.name, kind.materials, kind.time,
                             std::round(100 * kind.refine), kind.fee > 0 ? ", fees" : ", no fees"));
    }
    add_row(_page, joined(kinds, "  ·  "), C_DIM);
}

// ---- jobs

void IndustryWindow::_jobs() {
    add_header(_page, strf("\nACTIVE JOBS (%d)", game.industry.jobs.size()));
    if (game.industry.jobs.empty()) {
        add_row(
            _page,
            "No jobs running. Start one from the Blueprints view. Finished jobs deliver to your hangar on their own.",
            C_DIM);
        return;
    }
    // Pointers are sorted instead of the jobs, which leaves the game's own list in its order. They
    // are used only within this call; what lasts longer keeps the uid.
    std::vector<const IndustryJob*> jobs;
    for (const IndustryJob& job : game.industry.jobs) jobs.push_back(&job);
    // The job that ends first is on top.
    std::ranges::stable_sort(jobs, {}, &IndustryJob::end);
    for (const IndustryJob* job : jobs) {
        const BlueprintDef& blueprint = Production::blueprints()[job->blueprint];
        // Shows the output of the whole job: 3 runs of a blueprint that makes 100 per run give
        // x300.
        const GoodsText text{
            .name = GameData::item_name(blueprint.product),
            .note = strf("x%s  ·  %s", thousands(blueprint.per_run * job->runs), counted(job->runs, "run")),
            .story = strf("%s (%s, %s)", job->place, job->system, Production::facility(job->facility).name)};
        auto& row = _page.add<GoodsRow>(text, blueprint.product, 36);
        row.name = strf("job %d", job->uid); // several may make the same
        ProgressBar& bar = add_bar(row, {0.45, 0.85, 0.6}, 140, 8);
        bar.align = Align::CENTER;
        Label& left = add_label(row, "", 13, C_DIM);
        left.set_custom_minimum({90, 0});
        // Holds the uid and not the job, because the list of jobs may have changed by the time of
        // the click.
        Button& cancel = add_costly_button(row, "Cancel", [this, uid = job->uid] { game.industry.cancel_job(uid); });
        cancel.align = Align::CENTER;
        cancel.set_tooltip("Get the materials back. The install fee isn't refunded.");
        _bars.push_back({bar, left, job->uid});
    }
}

// Finds each job again by its uid. An entry whose job has left the list is passed over and keeps
// its last display until the page is filled again.
void IndustryWindow::_move_bars() {
    const auto& jobs = game.industry.jobs;
    for (const JobBar& entry : _bars)
        if (const auto job = std::ranges::find(jobs, entry.uid, &IndustryJob::uid); job != jobs.end() && entry.bar) {
            entry.bar->set_value(job->progress());
            entry.left->set_text(strf("%s left", duration(job->end - Clock::unix_time())));
        }
}

// `first` may be empty; otherwise it runs at each click between begin() and popup(), so its
// entries stand above the information entry and reflect the game at that moment. The id is copied
// into a string, as the view passed in may not last until the click.
void IndustryWindow::_info_menu(Row& row, std::string_view id, std::function<void()> first) {
    on_card_click(row, [this, id = std::string(id), first = std::move(first)] {
        hud.menu->begin(GameData::item_name(id));
        if (first) first();
        hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
        hud.menu->subject.item = id;
        hud.menu->popup();
    });
}

} // namespace kt
