/*
 * Draws a flat, zoomable map of the system and lets the mouse drag probes, pan and zoom on it. The
 * view is a centre on the plane and a scale; to_canvas() applies both for drawing as well as for
 * finding what the mouse is on, so picture and picking agree. In control_input() a press picks
 * what a drag moves, motion moves it and release ends it. The probes are the site manager's own
 * and may vanish between events, so a held index is checked before use.
 */
#include "world/probe_map.h"

#include <algorithm>
#include <cmath>

#include "core/game.h"
#include "engine/base/text.h"
#include "hud/widgets.h"
#include "sim/ship.h"
#include "world/site_beacon.h"
#include "world/site_manager.h"

namespace kt {

// Scales are canvas units per unit of space. The first also marks a view that was never fitted,
// which fit_at_first() relies on.
static constexpr double FIRST_SCALE = 0.001, LEAST_SCALE = 0.0002, MOST_SCALE = 0.08;
static constexpr double RING = 50000, LEAST_EXTENT = 30000; // units of space
// In canvas units, so a probe is as easy to hit at any zoom.
static constexpr double GRAB = 10, POINTED = 9;
static constexpr Color C_PROBE{0.35, 0.75, 1.0}, C_HANDLE{1.0, 0.9, 0.3}, C_FOUND{0.45, 1.0, 0.55};

ProbeMap::ProbeMap(SpaceGame& game) : _game(game), _scale(FIRST_SCALE) { set_clips(true); }

Color ProbeMap::strength_color(double strength) {
    // Tested from the strongest down, first match wins: 0.8 gets the second colour, 0.1 falls
    // through to C_HOSTILE, 0 to C_DIM.
    if (strength >= 1) return C_FOUND;
    if (strength >= 0.75) return {1.0, 0.9, 0.35};
    if (strength >= 0.25) return {1.0, 0.6, 0.25};
    return strength > 0 ? C_HOSTILE : C_DIM;
}

// ---- the view

Vec2 ProbeMap::to_canvas(const Vec2& plane) const { return (plane - _center) * _scale + size() / 2.0; }

// Puts the plane's origin in the middle and the farthest planet, station or gate 20 canvas units
// inside the shorter side: 640 by 640 with an extent of 30000 gives (320 - 20) / 30000 = 0.01.
void ProbeMap::fit() {
    double extent = LEAST_EXTENT;
    for (const SpaceObject* object : _game.space_objects())
        if (object->kind == ObjectKind::PLANET || object->kind == ObjectKind::STATION ||
            object->kind == ObjectKind::GATE)
            extent = std::max(extent, length(SiteManager::_v2(object->position())));
    _center = Vec2(0);
    // A control that has no size yet would give a negative scale; the lower limit catches that.
    _scale = std::max((std::min(size().x, size().y) / 2 - 20) / extent, LEAST_SCALE);
    redraw();
}

void ProbeMap::fit_at_first() {
    if (_scale <= FIRST_SCALE * 1.1) fit();
}

void ProbeMap::center_on(const Vec2& place) {
    _center = place;
    redraw();
}

// ---- the mouse

int ProbeMap::_probe_at(const Vec2& at) const {
    int found = -1;
    // Starts at the reach of the mouse, so a probe 10 or farther away never matches and -1
    // remains. Of two equally near, the earlier wins.
    double nearest = GRAB;
    const auto& probes = _game.sites->probes;
    for (int i = 0; i < std::ssize(probes); ++i)
        if (const double away = length(to_canvas(probes[static_cast<size_t>(i)].pos) - at); away < nearest) {
            nearest = away;
            found = i;
        }
    return found;
}

void ProbeMap::control_input(InputEvent& event) {
    event.use();
    if (event.kind == InputKind::MOUSE_MOTION) {
        _pointer = event.position;
        if (_drag != Drag::NONE) _move(event.relative / _scale);
        redraw();
    } else if (event.is_wheel()) {
        // The wheel is handled ahead of plain presses and its releases are dropped, so it neither
        // starts nor ends a drag.
        if (event.pressed) _turn(event);
    } else if (event.pressed) {
        _press(event);
    } else {
        _drag = Drag::NONE;
    }
}

void ProbeMap::_press(const InputEvent& event) {
    // Panning is the fallback: other buttons, and a map without probes, stop here before the
    // probes' centre is asked for.
    _drag = Drag::PAN;
    if (event.button != MouseButton::LEFT || _game.sites->probes.empty()) return;
    _held = _probe_at(event.position);
    const bool on_handle = length(to_canvas(_game.sites->probe_center()) - event.position) < GRAB;
    // A probe under the mouse beats the handle where they overlap: it moves alone, or takes all
    // along with shift.
    if (_held >= 0 ? event.shift : on_handle)
        _drag = Drag::ALL;
    else if (_held >= 0)
        _drag = Drag::PROBE;
}

// A probe may be gone by now: a jump takes all of them.
void ProbeMap::_move(const Vec2& by) {
    auto& probes = _game.sites->probes;
    if (_drag == Drag::PAN) {
        // The centre goes against the mouse, which makes the map follow it.
        _center -= by;
    } else if (_drag == Drag::ALL) {
        for (SiteManager::Probe& probe : probes) probe.pos += by;
    } else if (_held < std::ssize(probes)) {
        probes[static_cast<size_t>(_held)].pos += by;
    } else {
        _drag = Drag::NONE;
    }
}

void ProbeMap::_turn(const InputEvent& event) {
    const bool up = event.button == MouseButton::WHEEL_UP;
    if (const int probe = _probe_at(event.position); probe >= 0)
        return _game.sites->step_range(up ? -1 : 1, event.shift ? -1 : probe);
    // Keeps the place under the mouse fixed. With centre 0, scale 0.01 and the mouse 100 right of
    // the middle, that place is 10000; at 0.0125 the centre becomes 10000 - 8000 = 2000, and
    // (10000 - 2000) * 0.0125 is 100 again.
    const Vec2 from_middle = event.position - size() / 2.0, under = _center + from_middle / _scale;
    _scale = std::clamp(_scale * (up ? 1.25 : 0.8), LEAST_SCALE, MOST_SCALE);
    _center = under - from_middle / _scale;
    redraw();
}

// ---- drawing

void ProbeMap::draw(Canvas& canvas) {
    // Later calls paint over earlier ones, so the probes and their handle end up on top.
    canvas.rect(own_rect(), {0.01, 0.02, 0.035, 0.95});
    for (int i = 1; i <= 6; ++i) canvas.circle(to_canvas(Vec2(0)), i * RING * _scale, 64, C_ACCENT.with_alpha(0.1));
    _draw_places(canvas);
    _draw_sites(canvas);
    if (ok(_game.player) && !_game.docked) {
        const Vec2 at = to_canvas(SiteManager::_v2(_game.player->position()));
        const Vec2 nose[] = {at + Vec2(0, -6), at + Vec2(4.5, 5), at + Vec2(-4.5, 5)};
        canvas.polygon(nose, Color(1, 1, 1));
    }
    _draw_probes(canvas);
    canvas.text({10, 18}, strf("Probes: %d   ·   map ring = %s", _game.sites->probes.size(), GameData::fmt_dist(RING)),
                11, C_DIM);
    if (_game.sites->analyzing >= 0) canvas.text({10, size().y - 12}, "ANALYZING...", 13, C_HANDLE);
}

void ProbeMap::_draw_places(Canvas& canvas) const {
    static constexpr Color PLACE{0.55, 0.65, 0.75}, GATE{0.6, 0.75, 0.95}, STATION{0.85, 0.9, 0.95};
    for (const SpaceObject* object : _game.space_objects()) {
        if (object->removed) continue;
        const Vec2 at = to_canvas(SiteManager::_v2(object->position()));
        const auto name = [&](const Color& color) { canvas.text(at + Vec2(8, 4), object->display_name, 10, color); };
        switch (object->kind) {
        case ObjectKind::STAR: canvas.disc(at, 6, {1.0, 0.9, 0.6}); break;
        case ObjectKind::PLANET:
            canvas.disc(at, 4, PLACE);
            name(PLACE.with_alpha(0.7));
            break;
        case ObjectKind::STATION: canvas.frame({at.x - 4, at.y - 4, 8, 8}, STATION); break;
        case ObjectKind::GATE:
            canvas.circle(at, 5, 16, GATE);
            name(GATE.with_alpha(0.7));
            break;
        case ObjectKind::BELT: canvas.circle(at, 3, 12, C_DIM); break;
        default: break; // too small, or too many, to be drawn
        }
    }
}

void ProbeMap::_draw_sites(Canvas& canvas) const {
    SiteManager& sites = *_game.sites;
    for (const auto& [site, strength, result] : sites.scan_rows()) {
        const bool chosen = site->uid == selected;
        // A beacon gives the exact place and beats any estimate. Without one, only a site with a
        // result and a strength below 1 is drawn, as a circle of uncertainty.
        if (const SiteBeacon* beacon = sites.beacon_of(*site)) {
            const Vec2 at = to_canvas(SiteManager::_v2(beacon->position()));
            const Color color = site->hidden ? C_FOUND : Color(1.0, 0.45, 0.35);
            const Vec2 tips[] = {at + Vec2(0, -6), at + Vec2(6, 0), at + Vec2(0, 6), at + Vec2(-6, 0)};
            canvas.polygon(tips, color);
            canvas.text(at + Vec2(10, 4), beacon->display_name, 11, color);
            if (chosen) canvas.circle(at, 10, 24, {1, 1, 1}, 1.5);
        } else if (result && strength < 1) {
            const Vec2 at = to_canvas(result->est);
            const Color color = strength_color(strength);
            const double radius = std::max(result->unc * _scale, 4.0);
            canvas.disc(at, radius, color.with_alpha(0.1));
            canvas.circle(at, radius, 48, color, chosen ? 2.5 : 1.2);
            canvas.disc(at, 2, color);
            // A strength of 0.004 would read as 0%, so 1% is the least shown.
            canvas.text(at + Vec2(6, -6), strf("%s  %d%%", site->sig, std::max(to_int(strength * 100), 1)), 11, color);
        }
    }
}

void ProbeMap::_draw_probes(Canvas& canvas) const {
    const auto& probes = _game.sites->probes;
    for (int i = 0; i < std::ssize(probes); ++i) {
        const SiteManager::Probe& probe = probes[static_cast<size_t>(i)];
        const Vec2 at = to_canvas(probe.pos);
        canvas.disc(at, probe.range() * _scale, C_PROBE.with_alpha(0.05));
        canvas.circle(at, probe.range() * _scale, 64, C_PROBE.with_alpha(0.45));
        // _held outlives the drag, so it counts only together with Drag::PROBE.
        const bool touched = (_drag == Drag::PROBE && _held == i) || length(at - _pointer) < POINTED;
        canvas.disc(at, touched ? 5 : 3, touched ? Color(1, 1, 1) : C_PROBE);
    }
    if (probes.empty()) return;
    const Vec2 center = to_canvas(_game.sites->probe_center());
    canvas.line(center - Vec2(9, 0), center + Vec2(9, 0), C_HANDLE, 1.5);
    canvas.line(center - Vec2(0, 9), center + Vec2(0, 9), C_HANDLE, 1.5);
    canvas.circle(center, 5, 16, C_HANDLE, 1.5);
}

} // namespace kt
