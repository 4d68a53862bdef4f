/*
 * Shows the industry window as one scrolling page that is thrown away and built anew when a small
 * snapshot of the game has changed. tick() compares the snapshot from _now() with the one in
 * _seen, and _fill() writes the facility's lines and then the chosen view. Progress bars and
 * remaining times change all the time, so they are left out of the snapshot and moved by
 * _move_bars() on the rows that exist. open() empties the snapshot to force a new page.
 */
#include "economy/industry_ui.h"

#include <algorithm>

#include "core/game.h"
#include "core/industry.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "hud/fingerprint.h"
#include "hud/goods_row.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window_bar.h"
#include "windows/info_window.h"

namespace kt {

// The key is for open(), the title for the tab. The position is the tab's index and must match
// FILL in _fill(); the constructor's 1 and the title set for tab 0 count on it too.
static constexpr std::pair<std::string_view, std::string_view> VIEWS[] = {
    {"jobs", "Jobs"}, {"blueprints", "Blueprints"}, {"refinery", "Refinery"}, {"materials", "Materials"}};

IndustryUI::IndustryUI(Hud& hud) : _hud(hud) {
    const HudWindow window = hud._window("INDUSTRY", 860, 600);
    win = window.win;
    _views = &window.body->add<TabBar>();
    for (const auto& [key, title] : VIEWS) _views->add_tab(std::string(title));
    // Comes before the handler is connected, because that one uses _scroll, which is made further
    // down.
    _views->set_current(1);
    _views->changed.connect(this, [this](int) {
        _scroll->set_scroll({0, 0});
        // Fills the page for the new tab at once instead of at the next regular tick; the tab is
        // part of the snapshot, so the change is noticed.
        tick();
    });
    _scroll = &_scroll_area(*window.body, {600, 300});
    _page = &_scroll->add<Column>(4);
}

SpaceGame& IndustryUI::_game() const { return *_hud.game; }

void IndustryUI::open(std::string_view view) {
    // Naming a view keeps an open window open and switches it: "refinery" selects tab 2. A name
    // that isn't in VIEWS leaves the tab as it was.
    if (view.empty() && win->visible()) return win->hide();
    if (const auto* named = std::ranges::find(VIEWS, view, [](const auto& entry) { return entry.first; });
        named != std::end(VIEWS))
        _views->set_current(static_cast<int>(named - VIEWS));
    // An empty snapshot has view -1, which no tab has, so the next tick with the window visible
    // fills the page.
    _seen = {};
    _hud.winbar->restore(win);
}

IndustryUI::Seen IndustryUI::_now() const {
    const SpaceGame& game = _game();
    Fingerprint goods;
    // Goods in the hangar, the cargo and the ore hold are folded into one number, which spares
    // keeping copies of the three lists for the comparison.
    for (const ItemCounts* items : {&game.hangar(), &game.cargo_items, &game.cargo_ore}) goods.add(*items);
    return {.view = _views->current(),
            .credits = game.credits,
            .place = game.docked ? game.docked_station_name : "",
            .jobs = game.industry_jobs.size(),
            .goods = goods.sum()};
}

void IndustryUI::tick() {
    if (!win->visible()) return;
    if (Seen now = _now(); now != _seen) {
        _seen = std::move(now);
        _fill();
    }
    // Runs after a new fill as well, which gives the fresh rows their first values: _jobs() leaves
    // the time label empty.
    _move_bars();
}

void IndustryUI::_fill() {
    const SpaceGame& game = _game();
    // Read before the sections are built, as _facility() chooses its text by it.
    _type = Industry::facility_type(game);
    // The entries refer to widgets on the page, so they go together with its rows.
    _bars.clear();
    _page->remove_children();
    _views->set_title(0, game.industry_jobs.empty() ? "Jobs" : strf("Jobs (%d)", game.industry_jobs.size()));
    _facility();
    static constexpr void (IndustryUI::*FILL[])() = {&IndustryUI::_jobs, &IndustryUI::_blueprints,
                                                     &IndustryUI::_refinery, &IndustryUI::_materials};
    (this->*FILL[_views->current()])();
}

void IndustryUI::_facility() {
    const SpaceGame& game = _game();
    if (_type.empty()) {
        _row(*_page,
             "In space: you can watch your jobs here. Dock at a station or one of your structures to start jobs or "
             "refine ore.",
             C_DIM);
    } else {
        const FacilityDef& here = Industry::facility(_type);
        _header(*_page, strf("FACILITY: %s  (%s)", to_upper(game.docked_station_name), here.name));
        _row(*_page,
             strf("%s  ·  jobs running here %d / %d", Industry::facility_summary(_type),
                  Industry::jobs_at(game, game.docked_station_name), here.slots),
             _type == "citadel" ? C_GOLD : C_NEUTRAL);
    }
    std::vector<std::string> kinds;
    for (const std::string_view id : {"citadel", "outpost", "station"}) {
        const FacilityDef& kind = Industry::facility(id);
        // "%ss" is the name with a plural s. A kind with mat 0.9, time 0.8, refine 0.5 and no fee
        // reads "materials x0.90, time x0.80, refining 50%, no fees".
        kinds.push_back(strf("%ss: materials x%.2f, time x%.2f, refining %d%%%s", kind.name, kind.mat, kind.time,
                             std::round(100 * kind.refine), kind.fee > 0 ? ", fees" : ", no fees"));
    }
    _row(*_page, joined(kinds, "  ·  "), C_DIM);
}

// ---- jobs

void IndustryUI::_jobs() {
    SpaceGame& game = _game();
    _header(*_page, strf("\nACTIVE JOBS (%d)", game.industry_jobs.size()));
    if (game.industry_jobs.empty()) {
        _row(*_page,
             "No jobs running. Start one from the Blueprints view. Finished jobs deliver to your hangar on their own.",
             C_DIM);
        return;
    }
    // Sorts pointers, so the game's own list keeps its order. The job that ends first comes first,
    // and jobs with the same end stay in list order. The pointers aren't kept beyond this method.
    std::vector<const IndustryJob*> jobs;
    for (const IndustryJob& job : game.industry_jobs) jobs.push_back(&job);
    std::ranges::stable_sort(jobs, {}, &IndustryJob::end);
    for (const IndustryJob* job : jobs) {
        const BlueprintDef& bp = Industry::blueprints()[job->bp];
        // The amount is for the whole job: 100 per run and 3 runs make x300.
        const GoodsText text{.name = GameData::item_name(bp.product),
                             .note = strf("x%s  ·  %s", thousands(bp.qty * job->runs), counted(job->runs, "run")),
                             .story = strf("%s (%s, %s)", job->fac, job->system, Industry::facility(job->ftype).name)};
        auto& row = _page->add<GoodsRow>(text, bp.product, 36);
        ProgressBar& bar = _bar(row, {0.45, 0.85, 0.6}, 140, 8);
        bar.align = Align::CENTER;
        Label& left = _label(row, "", 13, C_DIM);
        left.set_custom_minimum({90, 0});
        // Keeps the job's uid and not the pointer, since the list of jobs can have changed by the
        // time of the click.
        Button& cancel = _button(row, "Cancel", [&game, uid = job->uid] { Industry::cancel_job(game, uid); });
        cancel.align = Align::CENTER;
        cancel.set_tooltip("Get the materials back. The install fee isn't refunded.");
        _bars.push_back({bar, left, job->uid});
    }
}

void IndustryUI::_move_bars() {
    const auto& jobs = _game().industry_jobs;
    // Looks the job up again by uid at each tick. A job that is no longer in the list, or a bar
    // that is gone, is passed over until the page is filled again.
    for (const JobBar& entry : _bars)
        if (const auto job = std::ranges::find(jobs, entry.uid, &IndustryJob::uid); job != jobs.end() && entry.bar) {
            entry.bar->set_value(Industry::job_progress(*job));
            entry.left->set_text(strf("%s left", Industry::fmt_time(job->end - Industry::now())));
        }
}

void IndustryUI::_info_menu(Row& row, std::string_view id, std::function<void()> first) {
    // Runs at a later click, so it holds its own copy of the id; the string_view may no longer be
    // valid then. The order inside is the order in the menu: the caller's entries stand between
    // the title and "Show Info", and the subject for developers is set before the menu pops up.
    _on_right_click(row, [this, id = std::string(id), first = std::move(first)] {
        _hud._menu_begin(GameData::item_name(id));
        if (first) first();
        _hud._menu_info([&hud = _hud, id] { hud.info_panel().show_item(id); });
        _hud.dev_subject.item = id;
        _hud._menu_popup();
    });
}

} // namespace kt
