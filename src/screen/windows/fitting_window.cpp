/*
 * Lays out the fitting window and keeps it up to date: the browser of modules and drones, the ring
 * with its bars and texts, and the stats. The constructor builds the controls once and keeps plain
 * pointers to those that change; ready() then hooks up the drags; refresh() fills the controls
 * from the game. The page shows either the flown ship or one frigate of its flight, and
 * _flight_edit, settled first in refresh(), decides that for all parts.
 */
#include "screen/windows/fitting_window.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/view.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/fit_sheet.h"
#include "screen/windows/fitting_ring.h"
#include "screen/windows/fitting_rows.h"
#include "screen/windows/group_panel.h"
#include "screen/windows/stat_list.h"

namespace kt {

// The widths are the least that the browser and the stats take; the centre column gets the room
// that is left.
static constexpr double COLUMN_GAP = 10, BROWSER_WIDTH = 240, STATS_WIDTH = 250;

FittingWindow::FittingWindow(Hud& hud) : Window(hud) {
    auto& page = body.add<Box>(on_phone, COLUMN_GAP);
    page.expand = true;
    // What the page draws by itself: texts, and the smaller ones below them.
    Theme theme;
    theme.set(ControlKind::CONTROL, SizeItem::FONT, 13);
    // The ring's type names and the tier badges on its slots ask for NORMAL_FONT.
    theme.set(ControlKind::CONTROL, SizeItem::NORMAL_FONT, 11);
    page.set_theme(std::move(theme));
    if (on_phone) { // upright: the ring above, the rest side by side below it
        _build_center(page);
        // The front control is the centre column just because it was built first; anything added
        // to the page before it would get this stretch instead.
        page.controls().front()->stretch = 1.6; // for slots that a thumb hits
        auto& below = page.add<Row>(COLUMN_GAP);
        below.expand = true;
        _build_browser(below);
        _build_stats(below);
        for (Control* half : below.controls()) half->expand = true;
        return;
    }
    _build_browser(page);
    _build_center(page);
    _build_stats(page);
}

void FittingWindow::ready() {
    // Connected to the view, not to a control of this window, so that a drag which begins
    // elsewhere lights the matching slots as well.
    view()->drag_began.connect(this, [this](Drag& drag) { _drag_began(drag); });
    view()->drag_ended.connect(this, [this](Drag& drag, DragEnd end) { _drag_ended(drag, end); });
    game.fleet->leaving.connect(this, [this] { view()->abort_drag(); }); // it would end on another ship
}

// ---- the columns

void FittingWindow::_build_browser(Node& parent) {
    auto& column = parent.add<Column>(6);
    column.set_custom_minimum({BROWSER_WIDTH, 0});
    add_header(column, "MODULES");
    _src_tabs = &add_tab_bar(column, {"Item Hangar", "Cargo Hold"});
    _src_tabs->changed.connect(this, [this](int) { _fill_browser(); });

    auto& filters = column.add<Row>(3);
    // In the order of Filter, whose values index these names and the buttons.
    static constexpr std::string_view NAMES[] = {"All", "High", "Mid", "Low", "Drones"};
    for (int i = ALL; i <= DRONES; ++i) {
        Button& button = add_button(filters, NAMES[i], [this, i] {
            _filter = static_cast<Filter>(i);
            _fill_browser();
        });
        button.expand = true;
        button.set_toggles(true);
        // HIGH, MID and LOW have to follow each other as they do in Slot: i - HIGH turns them into
        // the slot types 0, 1 and 2.
        const Color color = i == ALL      ? C_TEXT
                            : i == DRONES ? DRONE_GREEN
                                          : GameData::SLOT_COLORS[static_cast<Slot>(i - HIGH)];
        for (const ColorItem item : {ColorItem::TEXT, ColorItem::TEXT_HOVER, ColorItem::TEXT_PRESSED})
            button.set_look(item, color.lightened(0.3));
        _filter_btns[i] = &button;
    }

    _browser = &column.add<Scroll>();
    _browser->expand = true;
    _browser->can_drop = [this](const Vec2&, Drag& drag) { return _takes_back(drag); };
    _browser->drop = [this](const Vec2&, Drag& drag) { _take_back(drag); };
    auto& content = _browser->add<Column>(0);
    // This label and the list share the scroll, so the note can stand where the rows would be.
    _empty = &add_label(content, "", 12, C_DIM);
    _empty->set_wrap(Wrap::WORDS);
    _list = &content.add<Column>(3);
    // Outside the scroll, so the help stays in view however long the list is.
    _hint = &add_label(column, "", 11, C_DIM);
    _hint->set_wrap(Wrap::WORDS);
}

void FittingWindow::_build_center(Node& parent) {
    auto& column = parent.add<Column>(4);
    column.expand = true;
    auto& head = column.add<Row>(6);
    _title = &add_label(head, "", 13, {1, 1, 1});
    _title->expand = true;
    _title->set_overflow(Overflow::ELLIPSIS);
    add_button(head, " Show Info ", [this] { _show_info(); });
    add_button(head, " Autofit ", [this] { autofit_open(); })
        .set_tooltip("Plan a fit from the hull's bonuses and slots: your own modules first, the rest from the market."
                     "\nShows the plan and the cost before anything changes.");
    _slots = &add_label(column, "", 12, C_DIM);
    _flight_bar = &column.add<Flow>(4, 4);
    // The wheel expands, so the ring loses whatever height the texts and bars around it take.
    _wheel = &column.add<Wheel>(*this);
    _bonuses = &add_label(column, "", 12, C_DIM);
    _bonuses->set_wrap(Wrap::WORDS);
    _bonuses->set_text_align(Align::CENTER);
    _bonuses->set_overflow(Overflow::ELLIPSIS);
    _build_drone_bay(column);
}

void FittingWindow::_build_stats(Node& parent) {
    auto& scroll = parent.add<Scroll>();
    scroll.set_custom_minimum({STATS_WIDTH, 0});
    auto& column = scroll.add<Column>(4);
    _stats = &column.add<StatList>();
    // The heading and the panel share this column, so that refresh() can hide both at once while a
    // frigate is edited.
    _groups = &column.add<Column>(4);
    add_label(*_groups, "\nWEAPON GROUPS", 13, C_ACCENT);
    _groups->add<GroupPanel>(hud);
}

// ---- refresh

void FittingWindow::refresh() {
    // These change without a word. The HUD is told of all others, and renews the window.
    if (!changed(game.pilot.system, game.flown().cargo_items, game.flights->repair_cost())) return;
    // Has to come first, as everything below asks for the edited hull. If slot 2 was being edited
    // and its frigate has been unloaded, the window goes back to the flown ship here.
    if (!editing_flight()) _flight_edit = -1;
    _fill_texts();
    // Both benches are temporaries that last until build() returns, which is long enough because
    // the slots copy their module ids.
    _wheel->build(bench().hull(), bench().fit());
    _fill_flight_bar();
    // The drone bay belongs to the flown ship, and so do the weapon groups below; a frigate has
    // neither on this page.
    _bay->set_visible(!editing_flight());
    _fill_drone_bay();
    _fill_browser();
    _stats->set_rows(fit_sheet(game, _flight_edit));
    _groups->set_visible(!editing_flight());
}

void FittingWindow::_fill_texts() {
    // A thumb that moves up from the list scrolls it.
    const std::string_view help =
        !game.is_docked() ? "In space you can only look. Dock to change the fit."
        : on_phone        ? "Double-tap a module or drone to fit it. Hold a slot for its menu."
                          : "Drag onto a slot or double-click to fit.\nDrag a fitted module off the ring to unfit.\n"
                            "Drones go in the drone bay under the ship.";
    Controls::instance->prompt_label(*_hint, help);

    const Workbench ship = bench();
    const HullDef& hull = GameData::SHIPS[ship.hull()];
    const std::string_view carrier = GameData::SHIPS[game.flown().type].name;
    std::string title = strf("%s  ·  %s", cur_label(), hull.cls);
    // Slots count from 0 in the code and from 1 on the screen.
    if (editing_flight()) title += strf("  ·  flight slot %d of your %s", _flight_edit + 1, carrier);
    _title->set_text(title);
    // The label cuts a long title short, so the tooltip has it in full.
    _title->set_tooltip(title);

    const std::vector<Slot> layout = GameData::slot_layout(hull);
    const Fit& fit = ship.fit();
    std::array<int, 3> fitted{};
    // Counts the filled slots by type, as far as both lists reach. A layout of high, high, mid
    // with only the first filled gives "High 1 / 2" and "Mid 0 / 1".
    for (size_t i = 0; i < std::min(layout.size(), fit.size()); ++i)
        if (!fit[i].empty()) ++fitted[static_cast<size_t>(layout[i])];
    _slots->set_text(strf("High %d / %d   ·   Mid %d / %d   ·   Low %d / %d", fitted[0], hull.high, fitted[1], hull.mid,
                          fitted[2], hull.low));

    const auto or_none = [](const std::string& text) { return text.empty() ? std::string("none") : text; };
    const std::string bonuses = GameData::hull_bonus_desc(hull);
    std::string text = "Hull bonuses: " + or_none(bonuses);
    // For a frigate a second line names what the supercarrier adds to its wing.
    if (editing_flight())
        text += strf("\nWing bonuses from your %s: %s", carrier, or_none(wing_bonus_desc(game.flown().type)));
    _bonuses->set_text(text);
    _bonuses->set_tooltip(text);
    // The third line makes room for the wing bonuses. What is cut off can be read in the tooltip.
    _bonuses->set_max_lines(editing_flight() ? 3 : 2); // the ring needs the room more
    // The hull's own bonuses alone decide the color; the wing bonuses don't count.
    _bonuses->set_color(bonuses.empty() ? C_DIM : C_GOLD);
}

} // namespace kt
