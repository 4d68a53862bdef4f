/*
 * Puts the probe map beside a list of sites and the buttons that launch, arrange and resize
 * probes, analyze and warp. The SiteManager holds the probes and results; this window passes on
 * requests and shows what comes of them. The selection is a site's uid in `map->selected`, shared
 * by list, map and buttons, and `_selected` looks up the record each time it is needed.
 * `_fill_list` rebuilds the rows, while `_update_status` sets the texts and decides which buttons
 * can be pressed.
 */
#include "screen/windows/probe_scanner.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/info_page.h"
#include "screen/windows/probe_map.h"
#include "sim/ship.h"

namespace kt {

static constexpr double TIGHT = 0.5, WIDE = 1.4; // ranges between probes and the middle

ProbeScanner::ProbeScanner(Hud& hud) : Window(hud), _sites(game.sites) {
    body.gap = 6;
    auto& halves = body.add<Box>(on_phone, 8);
    halves.expand = true;
    map = &halves.add<ProbeMap>(game);
    map->expand = true;
    map->set_custom_minimum({380, 300});
    auto& side = halves.add<Column>(6);
    side.set_custom_minimum({370, 0});
    side.expand = on_phone;
    _build_side(side);
    _sites->scan_changed.connect(this, [this] { renew(); });
    // Fitting waits for the window to appear, because the map ignores changes of size while it is
    // hidden.
    shown_changed.connect(this, [this](bool on) {
        if (on) map->fit_at_first();
    });
}

void ProbeScanner::_build_side(Column& side) {
    _status = &add_label(side, "", 12, C_DIM);
    _status->set_wrap(Wrap::WORDS);
    _add_list(side);
    _add_probe_buttons(side);
    _add_analysis(side);
    Label& help = add_label(side, "", 11, C_DIM);
    help.set_wrap(Wrap::WORDS);
    // Kept as a function because the wording depends on the controls in use and is written again
    // whenever they change. `help` refers to the label itself, which outlives this method.
    const auto write = [&help] {
        const Controls& controls = *Controls::instance;
        const bool keys = controls.has_keys();
        help.set_text(controls.worded(strf(
            "Drag probes to move · %sThe yellow handle moves all once no probe covers it · Wheel on a probe "
            "resizes it%s · Wheel elsewhere zooms · Drag empty space to pan.\nSmaller probes give stronger signals. "
            "Get several probes over a signature for 100%%, then warp to it.",
            keys ? "Shift+drag moves all · " : "", keys ? " (Shift: all)" : "")));
        // The text was set afresh just above, so the extra line is put in front of it once and
        // does not pile up when this runs again.
        if (Gamepad::active)
            help.set_text(strf("%s switches a cursor on, and with %s held it drags.\n%s",
                               controls.button_name("gp_cursor"), controls.button_name("gp_confirm"), help.text()));
    };
    write();
    // Tied to the label whose text it writes, not to the window.
    Controls::instance->changed.connect(&help, write);
}

void ProbeScanner::_add_list(Column& side) {
    list = &side.add<ColumnList>(4);
    list->set_column(0, {.title = "ID"});
    list->set_column(1, {.title = "Group"});
    list->set_column(2, {.title = "Name", .expand = 1, .clips = true});
    list->set_column(3, {.title = "Signal"});
    list->expand = true;
    list->set_custom_minimum({0, on_phone ? 160.0 : 80.0}); // nearly three rows, however small the screen
    list->focus_mode = FocusMode::NONE;
    list->row_selected.connect(this, [this](ListRow& row) {
        // `_fill_list` clears and selects rows itself; without this, a refill could overwrite the
        // player's selection.
        if (_filling) return;
        // `_fill_row` stored the site's uid in the row.
        map->selected = static_cast<int>(row.value);
        _update_status();
        map->redraw();
    });
    list->row_activated.connect(this, [this](ListRow&) { _activate(); });
    list->row_pressed.connect(this, [this](ListRow&, const Vec2&, MouseButton button) {
        if (button == MouseButton::RIGHT) _menu();
    });
}

void ProbeScanner::_add_probe_buttons(Column& side) {
    auto& out = side.add<Row>(6);
    // The view is fitted only if probes are out afterwards, so a launch that fails leaves it as it
    // was.
    _launch = &add_button(out, "Launch Probes", [this] {
        _sites->launch_probes();
        if (!_sites->probes.empty()) map->fit();
    });
    add_button(out, "Recall", [this] { _sites->recall_probes(); });
    add_button(out, "Fit View", [this] { map->fit(); });

    auto& range = on_phone ? out : side.add<Row>(6); // upright, the side is wide and low
    add_label(range, "Range");
    add_button(range, " - ", [this] {
        // With no index given the step applies to all probes, like the wheel with shift on the
        // map.
        _sites->step_range(-1);
    }).set_tooltip("Shrink all probes: stronger, more precise signal");
    add_button(range, " + ", [this] {
        _sites->step_range(1);
    }).set_tooltip("Grow all probes: covers more space, weaker signal");
    _range = &add_label(range, "", 13, C_ACCENT);

    // Both formations keep the present center and change only the distance from it. At a range of
    // 20000, TIGHT puts probes 10000 away, so each covers the middle; WIDE puts them 28000 away,
    // so none does.
    auto& form = side.add<Row>(6);
    add_button(form, "Pinpoint", [this] {
        _sites->arrange(_sites->probe_center(), TIGHT);
    }).set_tooltip("Tight formation: every probe overlaps the centre");
    add_button(form, "Spread", [this] {
        _sites->arrange(_sites->probe_center(), WIDE);
    }).set_tooltip("Wide formation: covers more area");
    _center = &add_button(form, "Center on Signal", [this] { _center_on_signal(); });
    _center->set_tooltip("Move the formation onto the selected signature's estimated position");
}

void ProbeScanner::_add_analysis(Column& side) {
    auto& run = side.add<Row>(6);
    _analyze = &add_button(run, "ANALYZE", [this] {
        _sites->analyze();
        // Updates the button at once, so that it is disabled while the analysis runs.
        _update_status();
    });
    _analyze->set_font_size(16);
    _analyze->keeps_focus = true; // an analysis is often followed by the next
    _progress = &add_bar(run, C_ACCENT, 80, 6);
    _progress->expand = true;
    _progress->align = Align::CENTER;
    _warp = &add_button(run, "Warp To", [this] {
        if (const Site site = _selected()) _warp_to(*site);
    });
}

void ProbeScanner::refresh() {
    // The rows are rebuilt only when `changed` reports the pilot's system; the status line and
    // buttons are brought up to date every time.
    if (changed(game.pilot.system)) _fill_list();
    _update_status();
}

// ---- the list

void ProbeScanner::_fill_list() {
    // Where the selected row stands, or 0 without one. Comparing this before and after the refill
    // shows whether the row has moved; if not, the list is not scrolled under the player's hand.
    const auto place = [this] { return list->selected() ? list->row_rect(*list->selected()).y : 0; };
    const double before = place();
    // Has to be set before `clear` and stay set until the last `select`, as both may report a
    // selection.
    _filling = true;
    list->clear();
    for (const SiteManager::ScanRow& found : _sites->scan_rows()) {
        ListRow& row = list->add_row();
        _fill_row(row, found);
        // The rows are new, so the old selection is found again by uid. If its site is no longer
        // listed, no row is selected.
        if (found.site->uid == map->selected) list->select(&row);
    }
    _filling = false;
    // An analysis sorts them anew, and a small phone shows two of them.
    if (list->selected() && place() != before) list->scroll_to(*list->selected());
}

void ProbeScanner::_fill_row(ListRow& row, const SiteManager::ScanRow& found) {
    const auto& [site, strength, result] = found;
    const SiteKind& kind = SiteData::SITES[site->type];
    // A site that is not hidden is known from the start; a hidden one shows "?" until its signal
    // reaches IDENTIFIED.
    const bool named = !site->hidden || strength >= SiteManager::IDENTIFIED;
    std::string_view group = !site->hidden ? "Anomaly" : strength >= SiteManager::CLASSED ? "Combat Site" : "Unknown";
    Color color = site->hidden ? ProbeMap::strength_color(strength) : Color(0.85, 0.75, 0.6);
    // Danger is shown only for a named site, so a weak signal does not give it away. The tooltip
    // takes the ordinary group before the next line replaces it.
    if (named && SiteData::is_danger(kind)) {
        row.set_tooltip(1, group);
        group = kind.level >= 7 ? "Deadly" : "Coalition";
        color = {1.0, 0.35, 0.3};
    }
    const std::string name = named ? SiteManager::site_name(*site) : "?";
    row.value = site->uid;
    row.set_text(0, site->sig);
    row.set_text(1, group);
    row.set_text(2, name);
    row.set_tooltip(2, strf("%s · %s", name, named ? SiteData::level_label(kind) : "unidentified"));
    // A signal above zero shows at least 1%, so a faint one cannot be mistaken for none, which is
    // "-".
    row.set_text(3, strength > 0 ? strf("%d%%", std::max(to_int(strength * 100), 1)) : "-");
    row.set_color(color);
}

// Searches only the pilot's present system, so the result is null for -1, for a site that is gone
// and for one left behind in another system. Callers have to test for that.
SiteManager::Site ProbeScanner::_selected() const {
    const auto& here = _sites->site_list(game.pilot.system);
    const auto found = std::ranges::find(here, map->selected, &SiteRecord::uid);
    return found == here.end() ? nullptr : *found;
}

// The null test comes first because `beacon_of` needs a record; callers can therefore pass
// `_selected()` as it is.
bool ProbeScanner::_may_warp(const Site& site) const { return site && !game.is_docked() && _sites->beacon_of(*site); }

// Does not ask `_may_warp` itself: the button and the menu item are disabled by it, and
// `_activate` tests it before coming here.
void ProbeScanner::_warp_to(const SiteRecord& site) {
    _sites->warp_to_site(site);
    make_way_for_warp();
}

// ---- what changes by itself

void ProbeScanner::update(double) {
    // `analyzing` is below zero while nothing runs, which the clamp turns into an empty bar.
    _progress->set_value(clamp01(_sites->analyzing / SiteManager::ANALYZE_TIME));
    // The ship and other objects move without any event reaching the map.
    map->redraw();
}

void ProbeScanner::_update_status() {
    const Refusal why_not = _sites->scan_refusal();
    const auto& probes = _sites->probes;
    if (why_not) {
        _status->set_text(why_not.text);
    } else {
        // Asked for only when there is no refusal, since the launcher is used right away without a
        // test.
        const ModuleRef launcher = _sites->launcher();
        // A launcher that gives no number of its own is shown with 6 probes.
        _status->set_text(strf("%s · %d probes · scan strength x%.2f", launcher->name,
                               launcher->probes > 0 ? launcher->probes : 6, _sites->scan_mult()));
    }
    _launch->set_text(probes.empty() ? "Launch Probes" : "Relaunch");
    // Any one of three things blocks an analysis: a refusal, no probes out, or one already
    // running, which is a value of 0 or more.
    _analyze->set_disabled(why_not || probes.empty() || _sites->analyzing >= 0);
    _center->set_disabled(!_selected() || probes.empty());
    // Without probes `all_of` is true and never runs the test, so `front` is not called on an
    // empty list. The text below checks for empty first for the same reason.
    const bool equal = std::ranges::all_of(probes, [&](const auto& probe) { return probe.r == probes.front().r; });
    _range->set_text(probes.empty() ? "  no probes out"
                     : equal        ? "  " + GameData::fmt_dist(probes.front().range())
                                    : "  mixed");
    _warp->set_disabled(!_may_warp(_selected()));
}

// ---- what the player does with a site

void ProbeScanner::_center_on_signal() {
    const Site site = _selected();
    // Checked again although the button is disabled in these cases, because `_activate` gets here
    // without it.
    if (!site || _sites->probes.empty()) return;
    const std::optional<Vec2> target = _sites->signal_of(*site);
    if (!target)
        return game.msg(strf("No signal on %s yet - widen your probes and analyze", site->sig), MsgColor::WARNING);
    // Moves every probe by the same step, so the formation keeps its shape: from a center at
    // (10000, 0) to a signal at (30000, 0) each goes by (20000, 0).
    _sites->move_probes(*target - _sites->probe_center());
    map->center_on(*target);
}

// Warps where that is possible and otherwise brings the probes to the signal, so the same action
// serves a site before and after it is found.
void ProbeScanner::_activate() {
    if (const Site site = _selected(); _may_warp(site))
        _warp_to(*site);
    else
        _center_on_signal();
}

void ProbeScanner::_menu() {
    const Site site = _selected();
    if (!site) return;
    hud.menu->begin(site->sig);
    // This item keeps the site the menu was opened for, while the one for centering goes by the
    // selection at the time it is chosen.
    hud.menu->add_item(
        "Warp to 0 m", [this, site] { _warp_to(*site); }, _may_warp(site));
    hud.menu->add_item(
        "Center probes here", [this] { _center_on_signal(); }, !_sites->probes.empty());
    // Only a site with a beacon has an object in space that the menu can take as its subject.
    if (SiteBeacon* beacon = _sites->beacon_of(*site))
        hud.menu->subject = {.object = beacon, .pos = beacon->position(), .item = "", .system = "", .build = {}};
    // The beacon is looked up again when the page is opened, as it may have come or gone since the
    // menu was built.
    hud.menu->add_info([this, site] { hud.info_page().show_site(*site, _sites->beacon_of(*site)); });
    hud.menu->popup();
}

} // namespace kt
