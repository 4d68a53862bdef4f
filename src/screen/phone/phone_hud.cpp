#include "screen/phone/phone_hud.h"

#include "engine/scene/tree.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/raids/raids.h"
#include "screen/core/places.h"
#include "screen/core/window_bar.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/self_effects.h"
#include "screen/hud/target_strip.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_look.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/phone/phone_windows.h"
#include "screen/station/station_interior.h"
#include "screen/window_layout.h"
#include "screen/windows/station_panel.h"

namespace kt {

static constexpr double LEAST_FONT = 15;
static constexpr double OVERVIEW_SHARE = 0.45; // of the view, down to where the overview reaches at least
static constexpr double THUMB = 60; // the least side of what is tapped, on a screen of 720
static constexpr double LEFT = 34, EDGE = 6, GAP = 4; // of the panels
static constexpr double TWO_ROWS = 275; // the height of an overview that lists two things
static constexpr double CARDS = 150; // room for the player's ship and a row of targets
static constexpr double WARNING = 260; // room for the ship, and for a raid's warning below its list of bosses
static constexpr double FEED_FLOOR = 200; // room for two rows of targets below the messages
static constexpr double NEWS = 56; // room for the newest message, where a raid with large texts reaches as far down
static constexpr double WALK_HEAD = 118; // of a station's rooms: its name, and the way out

// For eyes and thumbs. Over space there is less room than in a window.
static void enlarge(Control& control, const Hud& hud) {
    constexpr double ROW_GAP = 40;
    const auto holds = [&](const Control* panel) { return control.is_inside(*panel); };
    const bool over_space = std::ranges::any_of(hud.hud_panels, holds) || holds(hud.window_bar->panel);
    const Vec2 least(THUMB, over_space ? THUMB : 68);
    control.raise_font_sizes(LEAST_FONT);
    switch (control.kind()) {
    case ControlKind::BUTTON:
    case ControlKind::OPTION_LIST:
    case ControlKind::CHECK_BOX:
    case ControlKind::TEXT_FIELD:
    case ControlKind::NUMBER_BOX:
    case ControlKind::TAB_BAR: control.set_custom_minimum(glm::max(control.custom_minimum(), least)); break;
    case ControlKind::ROW_LIST:
    case ControlKind::COLUMN_LIST: control.set_look(SizeItem::THICKNESS, THUMB); [[fallthrough]];
    case ControlKind::MENU: control.set_look(SizeItem::GAP_Y, ROW_GAP); break;
    default: break;
    }
}

PhoneHud::PhoneHud(PhoneShell& shell) : _shell(shell) {}

void PhoneHud::ready() {
    Hud& hud = *_shell.hud();
    _enlarge_all(hud);
    Panel& bar = *hud.window_bar->panel;
    make_dense(bar);
    FlatStyle edge = bar.look(StyleItem::NORMAL);
    edge.margin = 0; // folded up, it is a button in the corner
    bar.set_style(edge);
    ColumnList& list = *hud.overview_list;
    list.set_look(SizeItem::GAP_Y, 20);
    list.set_look(SizeItem::FONT, 16);
    list.set_look(SizeItem::TITLE_FONT, 14);
    list.set_column(0, {.title = "Distance", .least = 96});
    tree()->node_entered.connect(this, [this](Node& node) {
        auto* control = node.as<Control>();
        if (!control || !_shell.hud() || !control->is_inside(*_shell.hud())) return;
        if (_entered.empty())
            call_later([this] {
                for (const Ref<Control>& entered : std::exchange(_entered, {}))
                    if (entered) enlarge(*entered, *_shell.hud());
            });
        _entered.emplace_back(control);
    });
}

void PhoneHud::_enlarge_all(Node& node) {
    if (auto* control = node.as<Control>()) enlarge(*control, *_shell.hud());
    for (const auto& child : node.children()) _enlarge_all(*child);
}

static void put(Control& control, const AnchorSpec& spec) {
    if (control.anchor_spec() != spec) control.set_anchor_spec(spec);
}

// As wide as `place`, and higher if its content is. It stays on the screen, drawn smaller if it must. Returns where the
// next one goes.
static double put_panel(Control& panel, const Rect& place) {
    const Vec2 least = panel.minimum_size();
    const double floor = panel.above()->size().y - GAP;
    const double scale = std::min({1.0, place.w / least.x, floor / least.y});
    const double height = std::max(place.h, least.y * scale), y = std::clamp(place.y, 0.0, floor - height);
    if (panel.scale() != scale) panel.set_scale(scale);
    put(panel, {.anchors = 0, .offsets = {place.x, y, place.x + place.w / scale, y + height / scale}});
    return y + height + GAP;
}

// In the middle, `height` above the lower edge of the screen. Returns that of the next one.
static double put_above(Control& panel, double height) {
    put(panel, {.anchors = {0.5, 1, 0.5, 1},
                .offsets = {-20, -height, 20, -height},
                .grow_x = Grow::BOTH,
                .grow_y = Grow::BEGIN});
    return panel.visible() && panel.size().y > 0 ? height + panel.size().y + GAP : height;
}

void PhoneHud::place() {
    Hud& hud = *_shell.hud();
    const PhoneLayout& layout = _shell.layout();
    const double scale = _shell.settings.scale;
    const Rect& button = layout.overview_button;
    const double top = (button.bottom() * layout.pixels - layout.game.y) / scale;
    const double bottom = std::max(top + 120, OVERVIEW_SHARE * hud.size().y);
    const Vec2 screen = hud.size();
    // What a raid says stands below the list, and both above the player's ship.
    RaidFrame& raid = *hud.raid_frame;
    double list = bottom - top - GAP;
    if (raid.visible()) list = std::min(list, std::max(TWO_ROWS, list - raid.size().y - EDGE));
    const double below_list = put_panel(*hud.overview, {LEFT, top + GAP, screen.x - LEFT - EDGE, list});
    raid.spare = hud.overview->visible() ? std::max(0.0, list - TWO_ROWS) : 0;
    const double below_raid = raid.visible() ? std::max(bottom, below_list + raid.size().y) : bottom;
    // Whoever fights sees the targets, and above them what acts on the ship, above the sheet with the orders. A higher
    // sheet covers them, and so does any in a raid where its warnings would find no place.
    const double covered = _shell.sheets->visible() ? _shell.sheets->size().y * layout.pixels / scale : 0;
    const double room = screen.y - covered - bottom, sheet = room > CARDS ? covered : 0;
    raid.crowded = sheet > 0 && room < WARNING;
    const double above_sheet = sheet + 2 * GAP;
    const double above_targets = put_above(*hud.target_strip, raid.visible() && raid.crowded ? 0 : above_sheet);
    const double floor = screen.y - put_above(*hud.self_effects, std::max(above_sheet, above_targets));
    const double head = _shell.windows->visible() ? PhoneLayout::HEADER * layout.pixels / scale : 0; // of a window
    const double edge = head > 0 ? EDGE : 1; // behind a window nothing of the bar looks out
    if (!hud.places->placed("winbar"))
        put(*hud.window_bar->panel, {.anchors = 0, .offsets = {edge, head + edge, edge, head + edge}});
    const double zoom = hud.window_layout->area_of("zoom").right();
    put(*_shell.hud()->console->window->opener,
        {.anchors = {0, 1, 0, 1}, .offsets = {zoom + EDGE, -EDGE, zoom + EDGE, -EDGE}, .grow_y = Grow::BEGIN});
    put(*hud.status_label, {.anchors = 0, .offsets = {THUMB, 0, button.x * layout.pixels / scale, top}});
    // The station is seen above its panel.
    if (!hud.places->placed("station")) put_panel(hud.window<StationPanel>(), {GAP, screen.y, screen.x - 2 * GAP, 0});
    const bool walks = hud.interior->active, docked = _shell.inner_game->is_docked();
    const double first = walks ? WALK_HEAD : (docked ? top : below_raid) + GAP;
    const double below = _place_panels(first);
    const double foot = std::min(floor, std::max(screen.y - FEED_FLOOR, below_raid + NEWS));
    _place_messages(docked ? below : first, foot, floor);
    const bool any_panel = hud.overview->visible() || below > first;
    _place_picture(any_panel ? std::min(below, foot) : 0, any_panel ? foot : screen.y);
}

// What the camera follows stands in the middle of what the panels leave free: the ship below the overview, where what
// lies ahead is seen too, and the station above its panel.
void PhoneHud::_place_picture(double from, double to) {
    Hud& hud = *_shell.hud();
    if (const Control& station = hud.window<StationPanel>(); station.visible() && !hud.places->placed("station"))
        from = 0, to = station.rect().y;
    _shell.inner_game->camera_rig->middle = (from + to) / 2 / hud.size().y;
}

// What the player also wants to see stands side by side below the overview, or where it would be.
double PhoneHud::_place_panels(double top) {
    constexpr double RIGHT_SHARE = 303.0 / 680;
    const Hud& hud = *_shell.hud();
    const double width = hud.size().x - LEFT - EDGE, right = RIGHT_SHARE * width;
    const auto add = [&](std::string_view key, double x, double y, double wide) {
        const Ref<Control> panel = hud.places->draggables.get(key);
        return panel && panel->visible() && !hud.places->placed(key) ? put_panel(*panel, {x, y, wide, 0}) : y;
    };
    const double selected = add("selected", LEFT, top, width - GAP - right);
    const double info = add("info", LEFT + width - right, top, right);
    return std::max(selected, add("local", LEFT + width - right, info, right));
}

// In a station at the top, where they hide neither the pilot nor the station's panel. In space they end at `foot`. The
// newest never lies on a raid's warning: it stands below, or above where it would reach further down than `floor`.
void PhoneHud::_place_messages(double top, double foot, double floor) {
    Hud& hud = *_shell.hud();
    const SpaceGame& game = *_shell.inner_game;
    if (const Control& warning = *hud.raid_banner; warning.visible()) {
        const Rect area = warning.rect();
        const bool fights = game.raids->fight != nullptr;
        foot = std::max(foot, area.bottom() + (fights ? 1 : 2) * NEWS); // what a raid has paid is news, too
        if (foot > floor) foot = area.y - 2 * GAP;
        if (fights) top = area.y; // above it flies the ship
    }
    const double left = hud.window_bar->collapsed ? LEFT : hud.window_bar->panel->rect().right() + GAP;
    double right = hud.size().x - EDGE;
    for (const std::string_view key : {"local", "dps_meter"})
        if (const Rect panel = hud.window_layout->area_of(key); panel.x > hud.size().x / 2)
            right = std::min(right, panel.x - GAP);
    if (game.is_docked()) foot = top;
    put(*hud.feed, {.anchors = 0,
                    .offsets = {left, std::min(top, foot), right, foot},
                    .grow_y = game.is_docked() ? Grow::END : Grow::BEGIN});
}

void PhoneHud::apply_panels() {
    Hud& hud = *_shell.hud();
    const bool docked = _shell.inner_game->is_docked();
    const PhoneSettings::Names& hidden = _shell.settings.hidden;
    for (const auto& [key, panel] : hud.places->draggables) {
        if (!panel || !panel->visible()) continue;
        if (key == "ship" || (key == "overview" && docked) || hidden.contains(key)) panel->hide();
    }
    if (!docked && !hidden.contains("overview")) hud.overview->show();
    place();
}

void PhoneHud::tidy_up() {
    Hud& hud = *_shell.hud();
    if (!hud.window_bar->collapsed) hud.window_bar->toggle_collapsed();
    if (!_shell.settings.hidden.contains("local")) _shell.toggle_panel("local");
}

} // namespace kt
