/*
 * Draws the star system from above with its places, signals, probes and the player's ship, and
 * turns the mouse into panning, zooming and changes to the probes. Positions are kept in units of
 * space, and `to_canvas` converts them with `_center` and `_scale`; the input code divides by
 * `_scale` to go back. A press picks the mode in `_drag`, motion passes its steps to `_move`, and
 * a release ends it. The probes belong to the game's SiteManager and are read afresh each time, as
 * their number can change between two events.
 */
#include "screen/windows/probe_map.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "engine/ui/font.h"
#include "game/game.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "screen/core/label_places.h"
#include "screen/core/widgets.h"
#include "sim/ship.h"

namespace kt {

// In canvas units for each unit of space: a ring of 50000 has a radius of 50 at the first scale,
// 10 at the least and 4000 at the most.
static constexpr double FIRST_SCALE = 0.001, LEAST_SCALE = 0.0002, MOST_SCALE = 0.08;
static constexpr double RING = 50000, LEAST_EXTENT = 30000; // units of space
// Distances on the canvas, so a probe is as easy to hit at any zoom.
static constexpr double GRAB = 10, POINTED = 9;
static constexpr Color GROUND{0.01, 0.02, 0.035, 0.95}, C_PROBE{0.35, 0.75, 1.0}, C_HANDLE{1.0, 0.9, 0.3},
    C_FOUND{0.45, 1.0, 0.55};

ProbeMap::ProbeMap(SpaceGame& game) : _game(game), _scale(FIRST_SCALE) {
    // Rings and probe ranges can reach far beyond the edges of the map.
    set_clips(true);
    all_buttons = true; // each pans
    set_look(SizeItem::FONT, 11); // of names
}

// The limits are tested from the top down, so each return covers the band below the one before.
// Zero, meaning no signal, gets the dim color.
Color ProbeMap::strength_color(double strength) {
    if (strength >= 1) return C_FOUND;
    if (strength >= SiteManager::IDENTIFIED) return {1.0, 0.9, 0.35};
    if (strength >= SiteManager::CLASSED) return {1.0, 0.6, 0.25};
    return strength > 0 ? C_HOSTILE : C_DIM;
}

// ---- the view

Vec2 ProbeMap::to_canvas(const Vec2& plane) const { return (plane - _center) * _scale + size() / 2.0; }

void ProbeMap::fit() {
    // A floor for the extent, so that a system with few or close places is not blown up, and the
    // division below never meets zero.
    double extent = LEAST_EXTENT;
    for (const SpaceObject* object : _game.star_system.objects())
        if (object->kind == ObjectKind::PLANET || object->kind == ObjectKind::STATION ||
            object->kind == ObjectKind::GATE)
            extent = std::max(extent, length(SiteManager::from_above(object->position())));
    _center = Vec2(0);
    // Leaves 20 canvas units around the farthest place. On a map of 380 by 300 with an extent of
    // 65000 this is (150 - 20) / 65000 = 0.002. The lower limit also catches a map too small for
    // its margin, where the result would be negative.
    _scale = std::max((std::min(size().x, size().y) / 2 - 20) / extent, LEAST_SCALE);
    _fitted = true;
    redraw();
}

void ProbeMap::fit_at_first() {
    // Once the player has panned or zoomed, `_fitted` is false and the view is kept, unless the
    // scale is still at or below 0.0011, close to where it started.
    if (_fitted || _scale <= FIRST_SCALE * 1.1) fit();
}

void ProbeMap::on_size() {
    // A view the player chose is left alone. A change of size while hidden is made up for by
    // `fit_at_first`, which fits again as long as `_fitted` is set.
    if (_fitted && shown()) fit();
}

void ProbeMap::center_on(const Vec2& place) {
    _center = place;
    // Panning and zooming come through here too, so either one stops the map from fitting itself
    // to a new size.
    _fitted = false;
    redraw();
}

// ---- the mouse

int ProbeMap::_probe_at(const Vec2& at) const {
    int found = -1;
    // The limit shrinks to the nearest distance so far, so the closest probe within GRAB wins, and
    // the first of two equally close.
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
        // Canvas units become units of space: 10 at a scale of 0.001 are 10000.
        if (_drag != Drag::NONE) _move(event.relative / _scale);
        // Needed without a drag as well, since the probe under the pointer is highlighted.
        redraw();
    } else if (event.is_wheel()) {
        // The wheel is sorted out before presses and releases, so turning it neither starts nor
        // ends a drag.
        if (event.pressed) _turn(event);
    } else if (event.pressed) {
        _press(event);
    } else {
        _drag = Drag::NONE;
    }
}

void ProbeMap::_press(const InputEvent& event) {
    _drag = Drag::PAN;
    // Any other button pans, and so does the left one while no probes are out; no center of probes
    // is asked for then.
    if (event.button != MouseButton::LEFT || _game.sites->probes.empty()) return;
    _held = _probe_at(event.position);
    const bool on_handle = length(to_canvas(_game.sites->probe_center()) - event.position) < GRAB;
    // A probe under the pointer goes before the handle: with shift it drags all, without it
    // itself. The handle counts only where no probe is hit, and anywhere else the drag stays a
    // pan.
    if (_held >= 0 ? event.shift : on_handle)
        _drag = Drag::ALL;
    else if (_held >= 0)
        _drag = Drag::PROBE;
}

// A probe may be gone by now: a jump takes all of them.
void ProbeMap::_move(const Vec2& by) {
    SiteManager& sites = *_game.sites;
    // The center moves against the pointer, so the plane seems to follow it. When one probe is
    // dragged, `_held` is compared with the current count at every step, and the drag ends if it
    // lies past the end.
    if (_drag == Drag::PAN)
        center_on(_center - by);
    else if (_drag == Drag::ALL)
        sites.move_probes(by);
    else if (_held < std::ssize(sites.probes))
        sites.move_probes(by, _held);
    else
        _drag = Drag::NONE;
}

void ProbeMap::_turn(const InputEvent& event) {
    const bool up = event.button == MouseButton::WHEEL_UP;
    // Over a probe the wheel changes ranges instead of the zoom: up shrinks, down grows. The index
    // -1 stands for all probes.
    if (const int probe = _probe_at(event.position); probe >= 0)
        return _game.sites->step_range(up ? -1 : 1, event.shift ? -1 : probe);
    // `under` is taken with the old scale and used with the new one, which keeps that place
    // beneath the pointer. With the center at 0 and the pointer 100 to the right, 0.001 gives
    // 100000; at 0.00125 the center becomes 100000 - 80000 = 20000, and (100000 - 20000) * 0.00125
    // is 100 again.
    const Vec2 from_middle = event.position - size() / 2.0, under = _center + from_middle / _scale;
    _scale = std::clamp(_scale * (up ? 1.25 : 0.8), LEAST_SCALE, MOST_SCALE);
    center_on(under - from_middle / _scale);
}

// ---- drawing

void ProbeMap::draw(Canvas& canvas) {
    const double text = look(SizeItem::FONT);
    const std::string head =
        strf("Probes: %d   ·   map ring = %s", _game.sites->probes.size(), GameData::fmt_dist(RING));
    const Vec2 sun = to_canvas(Vec2(0));
    // The heading and the sun are reserved from the start, so that no name is put over them.
    LabelPlaces names(size(), {{0, 0, 20 + Font::regular().width(head, text), 26}, {sun.x - 8, sun.y - 8, 16, 16}});
    canvas.rect(own_rect(), GROUND);
    for (int i = 1; i <= 6; ++i) canvas.circle(sun, i * RING * _scale, 64, C_ACCENT.with_alpha(0.1));
    // Probes come first because their wide discs would otherwise tint what lies inside them.
    // Places claim room for their names before signals do.
    _draw_probes(canvas);
    _draw_places(canvas, names);
    _draw_signals(canvas, names);
    if (ok(_game.player) && !_game.is_docked()) {
        const Vec2 at = to_canvas(SiteManager::from_above(_game.player->position()));
        const Vec2 nose[] = {at + Vec2(0, -6), at + Vec2(4.5, 5), at + Vec2(-4.5, 5)};
        canvas.polygon(nose, Color(1, 1, 1));
    }
    canvas.text({10, 18}, head, text, C_DIM);
    if (_game.sites->analyzing >= 0) canvas.text({10, size().y - 12}, "ANALYZING...", text + 2, C_HANDLE);
}

// Beside its mark, where no other name stands.
void ProbeMap::_draw_name(Canvas& canvas, LabelPlaces& names, const Vec2& mark, std::string_view name,
                          const Color& color) const {
    static constexpr double GAP = 4;
    const Font& font = Font::regular();
    const double text = look(SizeItem::FONT);
    const Rect area = names.place(mark, font.measure(name, text) + Vec2(2 * GAP, 0));
    // No width means that no free spot was found, and the name is left out.
    if (area.w <= 0) return;
    canvas.rect(area, GROUND.with_alpha(0.6)); // rings of probes end there
    canvas.text({area.x + GAP, area.y + font.ascent(text)}, name, text, color);
}

void ProbeMap::_draw_places(Canvas& canvas, LabelPlaces& names) const {
    static constexpr Color PLACE{0.55, 0.65, 0.75}, GATE{0.6, 0.75, 0.95}, STATION{0.85, 0.9, 0.95};
    for (const SpaceObject* object : _game.star_system.objects()) {
        if (object->removed) continue;
        const Vec2 at = to_canvas(SiteManager::from_above(object->position()));
        // Used for planets and gates; stars, stations and belts are drawn without a name.
        const auto name = [&](const Color& color) { _draw_name(canvas, names, at, object->display_name, color); };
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
        case ObjectKind::SITE:
            if (const auto* beacon = object->as<SiteBeacon>()) _draw_beacon(canvas, names, *beacon);
            break;
        default: break; // too small, or too many, to be drawn
        }
    }
}

// Also of a site that was cleared and has left the list: beside it lies the loot.
void ProbeMap::_draw_beacon(Canvas& canvas, LabelPlaces& names, const SiteBeacon& beacon) const {
    const Vec2 at = to_canvas(SiteManager::from_above(beacon.position()));
    // Tells hidden sites, which had to be scanned down, from those open to everyone.
    const Color color = beacon.site->hidden ? C_FOUND : Color(1.0, 0.45, 0.35);
    const Vec2 tips[] = {at + Vec2(0, -6), at + Vec2(6, 0), at + Vec2(0, 6), at + Vec2(-6, 0)};
    canvas.polygon(tips, color);
    _draw_name(canvas, names, at, beacon.display_name, color);
    if (beacon.site->uid == selected) canvas.circle(at, 10, 24, {1, 1, 1}, 1.5);
}

void ProbeMap::_draw_signals(Canvas& canvas, LabelPlaces& names) const {
    for (const auto& [site, strength, result] : _game.sites->scan_rows()) {
        // Without a result there is no estimate to draw, and at full strength no uncertainty is
        // left to show.
        if (!result || strength >= 1) continue;
        const Vec2 at = to_canvas(result->est);
        const Color color = strength_color(strength);
        // The uncertainty is drawn to scale but never smaller than 4: 2000 units at a scale of
        // 0.001 would be only 2.
        const double radius = std::max(result->unc * _scale, 4.0);
        canvas.disc(at, radius, color.with_alpha(0.1));
        canvas.circle(at, radius, 48, color, site->uid == selected ? 2.5 : 1.2);
        canvas.disc(at, 2, color);
        // At the rim: probes crowd the middle.
        _draw_name(canvas, names, at + Vec2(std::min(radius, 60.0), 0),
                   strf("%s  %d%%", site->sig, std::max(to_int(strength * 100), 1)), color);
    }
}

void ProbeMap::_draw_probes(Canvas& canvas) const {
    const auto& probes = _game.sites->probes;
    for (int i = 0; i < std::ssize(probes); ++i) {
        const SiteManager::Probe& probe = probes[static_cast<size_t>(i)];
        const Vec2 at = to_canvas(probe.pos);
        canvas.disc(at, probe.range() * _scale, C_PROBE.with_alpha(0.05));
        canvas.circle(at, probe.range() * _scale, 64, C_PROBE.with_alpha(0.45));
        // The dragged probe stays highlighted even if the pointer gets ahead of it.
        const bool touched = (_drag == Drag::PROBE && _held == i) || length(at - _pointer) < POINTED;
        canvas.disc(at, touched ? 5 : 3, touched ? Color(1, 1, 1) : C_PROBE);
    }
    if (probes.empty()) return;
    // This cross marks the spot that `_press` tests as the handle.
    const Vec2 center = to_canvas(_game.sites->probe_center());
    canvas.line(center - Vec2(9, 0), center + Vec2(9, 0), C_HANDLE, 1.5);
    canvas.line(center - Vec2(0, 9), center + Vec2(0, 9), C_HANDLE, 1.5);
    canvas.circle(center, 5, 16, C_HANDLE, 1.5);
}

} // namespace kt
