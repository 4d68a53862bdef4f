#include "screen/window_layout.h"

#include <algorithm>

#include "engine/scene/task.h"
#include "game/game.h"
#include "game/raids/raids.h"
#include "screen/core/places.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/self_effects.h"
#include "screen/station/station_interior.h"
#include "screen/window_list.h"

namespace kt {

static constexpr double MARGIN = Surroundings::MARGIN, GAP = Surroundings::GAP;
static constexpr Vec2 FEED_SIZE{470, 260};
static constexpr double MESSAGE = 20, LEAST_MESSAGE = 120; // height of a line in the feed, and its width at least
static constexpr double OWN_SHIP = 90; // free around the middle of the screen, where the camera keeps it
static constexpr Vec2 CARDS{480, 100}; // free at the top for those of the next targets
static constexpr double USEFUL = 300; // the height that a window in space has at least
static constexpr double AMPLE = 440; // which a docked one doesn't give up for messages and the station's buttons
static constexpr double FEED_FLOOR = 200, OVERVIEW_FLOOR = 165; // above the bottom of the screen
static constexpr double BAR_FLOOR = 40;
static constexpr double WALK_FLOOR = 170; // above what is said of a terminal in reach
static constexpr double PILOT = 0.21; // of the screen's height, from its middle to the left arm of who walks
static constexpr double LEAST_ROOM = 190; // for the height of the window bar, and of the list of pilots beside it
static constexpr double LOW = 720; // height of a screen
static constexpr double BESIDE = 4; // free between the panels at the sides and what hangs between them
static constexpr double ASIDE = 80; // from the middle of the screen: nearer ones stand in the middle themselves

static bool in(std::string_view key, std::initializer_list<std::string_view> keys) {
    return std::ranges::find(keys, key) != keys.end();
}

WindowLayout::WindowLayout(Hud& hud) : _hud(hud) {}

void WindowLayout::track(Control& panel, const std::string& key) {
    _home[key] = panel.anchor_spec();
    if (!panel.as<Window>()) {
        _panels.insert(key);
        if (in(key, {"info", "ship", "winbar"})) panel.resized.connect(this, [this] { fit_hud(); });
        return;
    }
    _was_minimized.erase(key); // an earlier page that had this key
    panel.shown_changed.connect(this, [this, &panel, key](bool on) { _on_shown(panel, key, on); });
    panel.resized.connect(this, [this, &panel, key] { _check_fit(panel, key); });
}

// ---- what is where

Rect WindowLayout::area_of(std::string_view key) const {
    const Ref<Control> panel = _hud.places->draggables.get(key);
    return panel && panel->shown() ? panel->rect() : Rect{};
}

Rect WindowLayout::_bar_area() const {
    Rect all;
    for (const std::string& key : _panels) {
        const Rect area = area_of(key);
        // A narrow panel at the left edge is in the way as the window bar is: windows open beside both.
        const bool like_a_bar = area.x < 24 && area.h > 150 && area.w < 220;
        const bool at_the_left = key == "winbar" && area.right() < _hud.size().x / 3; // or the player has moved it
        if (area.w <= 0 || !(at_the_left || like_a_bar)) continue;
        if (all.w <= 0) {
            all = area;
            continue;
        }
        const Vec2 from = glm::min(all.position(), area.position());
        const Vec2 to = glm::max(Vec2(all.right(), all.bottom()), Vec2(area.right(), area.bottom()));
        all = {from.x, from.y, to.x - from.x, to.y - from.y};
    }
    return all;
}

Rect WindowLayout::_cards_area() const {
    const Rect strip = area_of("targets");
    if (strip.w > 0 || _hud.places->placed("targets")) return strip;
    return {(_hud.size().x - CARDS.x) / 2, 0, CARDS.x, CARDS.y};
}

Surroundings WindowLayout::_free_area(const Control& window) const {
    Surroundings around{.screen = _hud.size(), .bar = _bar_area()};
    const Rect beside[] = {area_of("overview"), area_of("selected")};
    const Rect above[] = {_came_along(window) ? _cards_area() : area_of("targets"),
                          _hud.raid_frame->shown() ? _hud.raid_frame->area_in_fight() : Rect{}};
    Rect below = area_of("ship");
    below.y -= MESSAGE; // the newest one stands there, before all windows
    around.measure_free(beside, above, below);
    return around;
}

Vec2 WindowLayout::size_for(const Control& window, std::string_view key) const {
    const Sides& made = _home.find(key)->second.offsets;
    const Surroundings around = _free_area(window);
    Vec2 most = around.screen - 2 * MARGIN;
    if (around.bar.w > 0) most.x -= around.bar.right() + GAP - MARGIN;
    // It shrinks before it hides instruments or, docked, what stands in their place.
    if (!_hud.game->is_docked() || around.free.h >= AMPLE) most.y = std::max(around.free.h, USEFUL);
    return glm::max(window.minimum_size(), glm::min(Vec2(made.right - made.left, made.bottom - made.top), most));
}

// What it costs a window to cover a unit of area. Pilots miss their instruments most, and least what isn't there yet.
struct Weight {
    static constexpr double SHIP_PANEL = 10, RAID_FRAME = 6, TARGETS = 6, WINDOW_BAR = 6, OWN_SHIP = 5, WINDOW = 4,
                            NEWS = 4, OVERVIEW = 2.5, PANEL = 1, MESSAGES = 1, TO_COME = 0.9;
    static constexpr double FIRST = 8; // of overview and cards below a window that came along: no click raises them
    static constexpr double DOCKED = 0.3; // of panels that say nothing there
};

static double panel_weight(std::string_view key, bool docked, bool came_along) {
    if (docked && in(key, {"ship", "selected", "zoom"})) return Weight::DOCKED;
    if (key == "ship") return Weight::SHIP_PANEL;
    if (key == "targets") return Weight::TARGETS;
    if (key == "winbar") return Weight::WINDOW_BAR;
    if (key == "overview") return came_along ? Weight::FIRST : Weight::OVERVIEW;
    return Weight::PANEL;
}

Surroundings WindowLayout::_surroundings(const Control& panel, const Windows& ignored) const {
    const auto is_ignored = [&](const Control& other) { return std::ranges::find(ignored, &other) != ignored.end(); };
    const bool docked = _hud.game->is_docked();
    const bool came_along = _came_along(panel);

    Surroundings around = _free_area(panel);
    const auto avoid = [&](const Rect& area, double weight) { around.obstacles.push_back({area, weight}); };
    const Rect& bar = around.bar;
    if (bar.w > 0) avoid({0, bar.y, bar.right() + GAP, around.screen.y - bar.y}, Weight::WINDOW_BAR);
    for (const auto& [other_key, other] : _hud.places->draggables) {
        const Rect area = area_of(other_key);
        if (area.w <= 0 || other == &panel || is_ignored(*other)) continue;
        if (bar.w > 0 && bar.intersection(area) == area) continue;
        avoid(area, _panels.contains(other_key) ? panel_weight(other_key, docked, came_along) : Weight::WINDOW);
    }
    // However much is said there now, or the window would open somewhere else each time.
    const Rect feed = _hud.feed->rect();
    avoid({feed.x, feed.bottom() - FEED_SIZE.y, FEED_SIZE.x, FEED_SIZE.y}, Weight::MESSAGES);
    // Docked, the whole line: below it the station's panel takes the place of the gauges, and hides them all.
    const double line = docked ? around.screen.x - feed.x : FEED_SIZE.x;
    avoid({feed.x, feed.bottom() - MESSAGE, line, MESSAGE}, Weight::NEWS);
    if (!docked) {
        const Vec2 middle = around.screen / 2.0;
        avoid(Rect{middle.x, middle.y}.grown(OWN_SHIP), Weight::OWN_SHIP);
        if (area_of("targets").w <= 0) avoid(_cards_area(), came_along ? Weight::FIRST : Weight::TO_COME);
        if (_hud.raid_frame->shown()) avoid(_hud.raid_frame->area_in_fight(), Weight::RAID_FRAME);
    }
    // Room for the window that is usually opened with this one. In space the instruments need all there is.
    for (const std::string_view partner : docked ? panel.as<Window>()->row->beside : std::vector<std::string_view>()) {
        const WindowRow& its = *window_row(partner);
        if (its.listed && !its.listed(_hud)) continue; // it can't be opened here
        const Control* other = its.make ? &_hud.window(its) : _hud.places->draggables.get(partner).get();
        if (!other || (other->shown() && !is_ignored(*other))) continue;
        const auto placed = _hud.places->placed(partner);
        const Vec2 size = placed ? other->size() : size_for(*other, partner);
        const Vec2 at = placed ? placed->at : around.home(its.home, size);
        avoid({at.x, at.y, size.x, size.y}, Weight::TO_COME);
    }
    return around;
}

// ---- placing windows

void WindowLayout::_place(Control& panel, const std::string& key, const Windows& ignored) {
    if (!panel.in_tree() || panel.is_leaving()) return;
    _busy = true;
    const Surroundings around = _surroundings(panel, ignored);
    const Vec2 size = size_for(panel, key);
    Places::detach_anchors(panel);
    panel.set_size(size);
    panel.set_position(around.best(around.home(panel.as<Window>()->row->home, size), size));
    Places::clamp_on_screen(panel);
    _busy = false;
}

bool WindowLayout::_is_left_alone(std::string_view key) const {
    if (!_hud.places->loaded() || _hud.places->placed(key) || _panels.contains(key) || _hud.on_phone) return true;
    if (!key.starts_with("win_SHOW INFO")) return false;
    // A further page opens beside the last one.
    return std::ranges::any_of(_hud.places->draggables, [&](const auto& entry) {
        return entry.first != key && entry.first.starts_with("win_SHOW INFO") && entry.second && entry.second->shown();
    });
}

void WindowLayout::_on_shown(Control& panel, const std::string& key, bool on) {
    if (!on) {
        if (panel.as<Window>()->minimized()) _was_minimized.insert(key);
        return;
    }
    if (_was_minimized.erase(key) || _hud.on_phone) return;
    if (_hud.places->placed(key)) return _hud.places->put_in_place(key);
    std::erase_if(_opened, [&](const Opening& opening) { return !opening.panel || opening.panel == &panel; });
    const int number = panel.as<Window>()->row->stays ? 0 : ++_openings;
    _opened.push_back({&panel, number, !_hud.game->is_docked()});
    if (_is_left_alone(key)) return;
    _place(panel, key);
    _place_again(&panel, key, number);
}

const WindowLayout::Opening* WindowLayout::_opening_of(const Control& panel) const {
    const auto opening = std::ranges::find(_opened, &panel, [](const Opening& o) { return o.panel.get(); });
    return opening == _opened.end() ? nullptr : &*opening;
}

bool WindowLayout::_came_along(const Control& window) const {
    if (_hud.game->is_docked() || _hud.places->placed(window.as<Window>()->key)) return false;
    const Opening* opening = _opening_of(window);
    return opening && !opening->in_space;
}

WindowLayout::Windows WindowLayout::_opened_after(int opening) const {
    Windows later;
    for (const Opening& other : _opened)
        if (other.panel && other.number > opening) later.push_back(other.panel);
    return later;
}

// Windows are filled after they were shown, and may have another size by then.
Task WindowLayout::_place_again(Ref<Control> panel, std::string key, int opening) {
    const Vec2 before = panel->size();
    co_await frames(2);
    if (!panel || !panel->shown() || _is_left_alone(key) || _hud.places->draggables.get(key) != panel) co_return;
    if (panel->size() != before || before != size_for(*panel, key)) _place(*panel, key, _opened_after(opening));
}

void WindowLayout::_check_fit(Control& panel, const std::string& key) {
    if (_busy || std::ranges::find(_checks, &panel, &Ref<Control>::get) != _checks.end()) return;
    _checks.emplace_back(&panel);
    panel.call_later([this, &panel, key] {
        std::erase(_checks, &panel);
        if (!panel.shown() || _hud.places->is_dragged(panel) || _hud.on_phone) return;
        if (_hud.places->placed(key)) return _hud.places->put_in_place(key);
        const Rect area = panel.rect(), screen = _hud.own_rect().grown(0.5);
        if (screen.intersection(area) == area) return;
        if (_is_left_alone(key)) return Places::clamp_on_screen(panel);
        const Opening* opening = _opening_of(panel);
        _place(panel, key, _opened_after(opening ? opening->number : _openings));
    });
}

void WindowLayout::relayout_open() {
    _was_minimized.clear(); // their places were for other surroundings
    if (_hud.game->is_docked())
        for (Opening& opening : _opened) opening.in_space = false;
    std::vector<std::pair<Control*, std::string>> open;
    for (const auto& [key, panel] : _hud.places->draggables)
        if (panel && panel->shown() && !_is_left_alone(key)) open.emplace_back(panel, key);
    // In the same order each time, or they would change places.
    std::ranges::stable_sort(open, {}, [&](const auto& entry) {
        const Opening* opening = _opening_of(*entry.first);
        return opening ? opening->number : 0;
    });
    Windows later;
    for (const auto& [panel, key] : open) later.push_back(panel);
    for (const auto& [panel, key] : open) {
        later.erase(later.begin());
        _place(*panel, key, later);
    }
}

void WindowLayout::on_resize() {
    fit_hud();
    relayout_open();
}

// ---- the HUD's own panels

void WindowLayout::fit_hud() {
    if (!_hud.places->loaded() || _fitting || _hud.on_phone) return; // a phone has places of its own for them
    _fitting = true;
    _drop_below_info("winbar");
    _drop_below_info("local");
    _fit_feed();
    _fit_overview();
    _fitting = false;
}

void WindowLayout::_drop_below_info(std::string_view key) {
    const Ref<Control> panel = _hud.places->draggables.get(key);
    const auto home = _home.find(key);
    if (!panel || _hud.places->placed(key) || _hud.places->is_dragged(*panel) || home == _home.end()) return;
    if (panel->anchor_spec().anchors.top != 0) return;
    double top = home->second.offsets.top;
    const Rect info = area_of("info");
    const double bottom = _hud.size().y;
    const bool is_above = info.y - top < bottom - info.bottom(); // or the player has moved it down
    if (info.w > 0 && info.x < 40 && is_above) top = std::max(top, std::min(info.bottom() + GAP, bottom - LEAST_ROOM));
    move_top(*panel, top);
}

void WindowLayout::move_top(Control& panel, double top) {
    AnchorSpec spec = panel.anchor_spec();
    const double by = top - spec.offsets.top;
    if (std::abs(by) <= 0.5) return;
    spec.offsets.top += by;
    spec.offsets.bottom += by;
    panel.set_anchor_spec(spec);
}

void WindowLayout::_fit_feed() {
    const Vec2 screen = _hud.size();
    const Rect bar = _bar_area(), ship = area_of("ship");
    const double left = bar.w > 0 ? bar.right() + GAP : MARGIN;
    double bottom = screen.y - FEED_FLOOR;
    if (ship.w > 0 && ship.y > screen.y / 2 && ship.x < left + FEED_SIZE.x) bottom = ship.y - GAP;
    const Rect effects = _hud.self_effects->rect();
    if (effects.h > 0 && effects.y > screen.y / 2 && effects.x < left + FEED_SIZE.x)
        bottom = std::min(bottom, effects.y - GAP);
    // Where a raid's warnings leave no room for the newest lines below them, the feed stands above. Until the raid is won
    // it stays there between two, but not where it would cover the pilot's panel.
    const Raids& raids = *_hud.game->raids;
    const Rect warning = _hud.raid_banner->rect();
    const bool stays = raids.state != RaidState::WON && warning.y > screen.y / 2;
    const bool makes_room = !raids.active.empty() && (stays || _hud.raid_banner->visible());
    if (makes_room && warning.x < left + FEED_SIZE.x && warning.bottom() > screen.y / 2 &&
        warning.bottom() > bottom - 2 * MESSAGE)
        bottom = std::min(bottom, warning.y - GAP);
    double width = FEED_SIZE.x;
    if (_hud.interior->active) { // beside the pilot
        bottom = screen.y - WALK_FLOOR;
        width = std::clamp(screen.x / 2 - PILOT * screen.y - left, LEAST_MESSAGE, width);
    }
    const bool beside_ship = bottom - MESSAGE < (screen.y + OWN_SHIP) / 2; // above a warning
    if (beside_ship) width = std::min(width, screen.x / 2 - OWN_SHIP - left);
    _hud.feed->set_anchor_spec({.anchors = 0,
                                .offsets = {left, bottom - FEED_SIZE.y, left + width, bottom},
                                .grow_y = Grow::BEGIN}); // longer feeds go on growing upwards
}

void WindowLayout::_fit_overview() {
    Overview& panel = *_hud.overview;
    const auto home = _home.find("overview");
    if (_hud.places->placed("overview") || home == _home.end()) return;
    AnchorSpec spec = panel.anchor_spec();
    if (spec.anchors.bottom != 1) return;
    const Vec2 screen = _hud.size();
    spec.offsets.bottom = home->second.offsets.bottom;
    const Rect ship = area_of("ship");
    const double left = screen.x * spec.anchors.left + spec.offsets.left;
    const double right = screen.x * spec.anchors.right + spec.offsets.right;
    if (ship.w > 0 && ship.x < right && ship.right() > left && ship.y - GAP < screen.y - OVERVIEW_FLOOR)
        spec.offsets.bottom = ship.y - GAP - screen.y;
    panel.set_anchor_spec(spec);
}

double WindowLayout::floor_below(const Control& panel) const {
    const Rect area = panel.rect();
    double floor = _hud.size().y - BAR_FLOOR;
    for (const std::string& key : _panels) {
        const Rect other = area_of(key);
        if (other.w > 0 && other.y > area.y && other.x < area.right() && other.right() > area.x)
            floor = std::min(floor, other.y - GAP);
    }
    return floor;
}

bool WindowLayout::is_low() const { return _hud.size().y < LOW; }

double WindowLayout::free_width(double down_to) const {
    const double screen = _hud.size().x;
    double half = screen / 2;
    for (const Control* panel : std::initializer_list<Control*>{_hud.location, _hud.selection, _hud.overview}) {
        const Rect area = panel->rect();
        const double free = std::max(area.x - screen / 2, screen / 2 - area.right()) - BESIDE;
        if (panel->shown() && area.y < down_to && free > ASIDE) half = std::min(half, free);
    }
    return 2 * half;
}

void WindowLayout::reset() {
    _busy = true;
    for (const auto& [key, panel] : _hud.places->draggables) {
        const auto home = _home.find(key);
        if (!panel || home == _home.end()) continue;
        panel->set_anchor_spec(home->second);
        if (in(key, {"targets", "winbar"})) panel->shrink();
    }
    _busy = false;
    _after_reset();
}

Task WindowLayout::_after_reset() {
    co_await frames(2);
    fit_hud();
    _hud.dps_meter->place_default();
    relayout_open();
}

} // namespace kt
