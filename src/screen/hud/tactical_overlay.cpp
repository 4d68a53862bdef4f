/*
 * Keeps a list of range circles around the player's ship and paints them on a child control that
 * ignores the mouse. While the overlay is on and the ship flies outside warp, each update asks for
 * a repaint, but the list is worked out anew only every REFRESH seconds. rings_for groups modules
 * of equal reach, sorts the circles by radius and joins those that nearly coincide. Drawing relies
 * on that order: the last circle is the largest and carries the compass. Labels come after the
 * lines, and the compass letters give way to them.
 */
#include "screen/hud/tactical_overlay.h"

#include <nlohmann/json.hpp>

#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/control.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "screen/core/label_places.h"
#include "screen/core/places.h"
#include "screen/hud.h"
#include "screen/hud/brackets.h"
#include "sim/ship.h"

namespace kt {

static constexpr std::string_view SETTINGS_FILE = "tactical_overlay.cfg";
static constexpr double REFRESH = 0.25; // seconds
// TICKS and the step of six in _draw_compass belong together: 24 / 6 gives the four entries of
// LETTERS. SEGMENTS is even, so that a dashed ring ends on a whole dash.
static constexpr int SEGMENTS = 128, TICKS = 24;
static constexpr double FONT = 13, SAME = 1;
static constexpr Color C_LOCK{0.85, 0.9, 1.0, 0.38}, C_DRONE{0.45, 1.0, 0.55, 0.42}, C_MINER{0.5, 1.0, 0.8, 0.45},
    C_EWAR{0.8, 0.55, 1.0, 0.45}, C_TICK{0.75, 0.85, 0.95, 0.22}, C_WEAPON{1.0, 0.6, 0.3};
// Radians away from the right side of the screen at which a label looks for room.
static constexpr double LABEL_TRIES[] = {0, 0.3, -0.3, 0.6, -0.6, 0.9, -0.9, 1.25, -1.25, 1.6, -1.6, 2.2, -2.2, PI};

TacticalOverlay::TacticalOverlay(Hud& hud) : ScreenPart(hud) {
    _face = &add<Control>();
    _face->fill_parent();
    _face->set_layer(0);
    _face->mouse = MouseFilter::IGNORE;
    _face->on_draw([this](Canvas& canvas) { _draw(canvas); });
    enabled = Settings(SETTINGS_FILE).flag("overlay", "enabled", false);
    set_updating();
}

void TacticalOverlay::toggle() {
    set_enabled(!enabled);
    game.msg(strf("Tactical overlay %s", enabled ? "on" : "off"), {0.6, 0.85, 1.0});
}

void TacticalOverlay::set_enabled(bool on) {
    enabled = on;
    // With the countdown at zero, the next active update works out the rings at once instead of
    // waiting for the rest of the interval.
    _refresh_in = 0;
    Settings settings(SETTINGS_FILE);
    settings.set("overlay", "enabled", on);
    settings.save();
    _face->redraw();
}

bool TacticalOverlay::_is_active() const {
    // The ship is asked about its warp only after ok has accepted it, so that check has to stay in
    // front.
    return enabled && !game.is_docked() && ok(game.player) && !game.player->is_warping();
}

void TacticalOverlay::update(double delta) {
    if (!_is_active()) {
        // One redraw takes the rings off the screen. The list is empty from then on, so an
        // inactive overlay asks for no more.
        if (!_rings.empty()) _face->redraw();
        _rings.clear();
        _refresh_in = 0;
        return;
    }
    _refresh_in -= delta;
    if (_refresh_in <= 0) {
        _refresh_in = REFRESH;
        _rings = rings_for(*game.player);
    }
    // Ship and camera move between two recalculations, so the same rings have to be projected
    // afresh each frame.
    _face->redraw();
}

// ---- which rings

namespace {

// Modules that reach equally far share their rings.
struct Reach {
    std::string_view word; // "Optimal"
    double range, falloff;
    Color color;
    OrderedMap<std::string_view, int> names; // with how many there are

    // Two modules named A and one named B give "A x2, B".
    std::string label() const {
        std::vector<std::string> parts;
        for (const auto& [name, count] : names)
            parts.push_back(count > 1 ? strf("%s x%d", name, count) : std::string(name));
        return joined(parts, ", ");
    }
};

// A module whose color equals a default Color counts as having none of its own.
Color color_of(const ModuleDef& module) { return module.color == Color() ? C_WEAPON : module.color; }

// Gives a reach without names, which rings_for fills in. A falloff of 0 means that there is no
// second ring, and nullopt that the kind of module gets no ring at all.
std::optional<Reach> reach_of(const Ship& ship, const ModuleState& module) {
    const ModuleDef& row = *module.row;
    switch (row.kind) {
    case ModuleKind::WEAPON:
        return Reach{"Optimal",
                     ship.loaded_stat(module, Stat::OPTIMAL),
                     ship.loaded_stat(module, Stat::FALLOFF),
                     color_of(row).with_alpha(0.55),
                     {}};
    case ModuleKind::AOE: {
        const bool bomb = row.aoe == AoeType::BOMB;
        return Reach{bomb ? "Range" : "Blast",
                     ship.loaded_stat(module, bomb ? Stat::RANGE : Stat::RADIUS),
                     0,
                     color_of(row).with_alpha(0.5),
                     {}};
    }
    case ModuleKind::MINER: return Reach{"Range", ship.module_stat(&row, Stat::RANGE), 0, C_MINER.with_alpha(0.5), {}};
    case ModuleKind::EWAR: return Reach{"Range", ship.module_stat(&row, Stat::RANGE), 0, C_EWAR.with_alpha(0.5), {}};
    default: return std::nullopt; // reaches nobody
    }
}

} // namespace

std::vector<TacticalOverlay::Ring> TacticalOverlay::rings_for(const Ship& ship) {
    std::vector<Reach> reaches;
    for (const ModuleState& module : ship.modules) {
        if (!module.row) continue;
        auto reach = reach_of(ship, module);
        if (!reach || reach->range <= 0) continue;
        // Whole units are compared: 4999.6 and 5000.4 both round to 5000 and share an entry.
        // 5000.4 and 5000.6 do not, but the merging by SAME below still puts them on one ring. The
        // entry keeps the color of its first module.
        auto known = std::ranges::find_if(reaches, [&](const Reach& other) {
            return other.word == reach->word && std::round(other.range) == std::round(reach->range) &&
                   std::round(other.falloff) == std::round(reach->falloff);
        });
        // Inserting can move the vector's storage, so the iterator has to be taken from insert and
        // not from before it.
        if (known == reaches.end()) known = reaches.insert(known, std::move(*reach));
        const ModuleDef& row = *module.row;
        ++known->names[row.short_name.empty() ? row.name : row.short_name];
    }

    std::vector<Ring> rings;
    const auto add = [&](double radius, const Color& color, bool dashed, std::string_view what) {
        if (radius > 0) rings.push_back({radius, color, dashed, strf("%s %s", what, GameData::fmt_dist(radius))});
    };
    for (const Reach& reach : reaches) {
        const std::string names = reach.label();
        add(reach.range, reach.color, false, strf("%s  %s", names, reach.word));
        // An optimal range of 10000 with a falloff of 5000 gives a solid ring at 10000 and a
        // fainter, dashed one at 15000.
        if (reach.falloff > 0) add(reach.range + reach.falloff, reach.color.with_alpha(0.3), true, names + "  Falloff");
    }
    add(ship.lock_range(), C_LOCK, true, "Lock range");
    if (GameData::drone_bay(ship.ship_id) > 0)
        add(GameData::drone_control_range(ship.ship_id, ship.fit_rows()), C_DRONE, true, "Drone control");
    // Being stable, the sort leaves rings of equal radius as they were added, modules before lock
    // range and drones. The merging below needs neighbors in order and takes the color of the
    // first.
    std::ranges::stable_sort(rings, {}, &Ring::radius);

    std::vector<Ring> merged;
    for (Ring& ring : rings) {
        // The distance is measured from the first ring of a group, whose radius stays as it is, so
        // a chain of close rings cannot creep outward: of 100, 100.6 and 101.2 the second joins
        // the first, and the third starts a new ring.
        if (merged.empty() || ring.radius - merged.back().radius >= SAME) {
            merged.push_back(std::move(ring));
            continue;
        }
        merged.back().label += "  ·  " + ring.label;
        // A joined ring stays dashed only if all its parts are; one solid part makes it solid.
        merged.back().dashed &= ring.dashed;
    }
    return merged;
}

// ---- drawing

Vec3 TacticalOverlay::_at(double angle, double radius) const {
    // The height is that of the ship. Angle 0 points along positive x, a quarter turn along
    // positive z.
    return game.player->global_position() + Vec3(std::cos(angle), 0, std::sin(angle)) * radius;
}

void TacticalOverlay::_draw(Canvas& canvas) const {
    // The rings outlive the moment they were made in, so the ship is checked again before its
    // position is read.
    if (_rings.empty() || !ok(game.player)) return;
    const Camera& camera = game.camera_rig->camera;
    std::vector<Rect> blocked;
    for (const auto& [key, panel] : hud.places->draggables)
        if (panel && panel->shown()) blocked.push_back(panel->canvas_rect());
    if (const Vec3 ship = game.player->global_position(); !camera.is_behind(ship)) {
        const Vec2 at = camera.to_canvas(ship);
        blocked.push_back({at.x - 32, at.y - 32, 64, 64});
    }
    for (const Ring& ring : _rings) _draw_ring(canvas, camera, ring);
    // Flattened into the plane of the rings, the camera's right axis gives the angle at which
    // labels begin their search. Where hardly anything is left of it, the angle is 0.
    Vec3 right = camera.right_axis();
    right.y = 0;
    const double angle = length(right) < 0.01 ? 0 : std::atan2(right.z, right.x);
    LabelPlaces labels(_face->size(), std::move(blocked));
    const std::vector<Rect> names = hud.brackets->names();
    // The first try keeps clear of the names at the brackets. If that finds no room, the second
    // try allows covering them, and if that fails too, the ring goes without a label.
    for (const Ring& ring : _rings)
        if (!_draw_label(canvas, camera, ring, angle, labels, names)) _draw_label(canvas, camera, ring, angle, labels);
    _draw_compass(canvas, camera, _rings.back().radius, labels);
}

void TacticalOverlay::_draw_ring(Canvas& canvas, const Camera& camera, const Ring& ring) const {
    std::vector<Vec2> stretch; // drawn in one go; a dash is a stretch of its own
    const auto end_stretch = [&] {
        if (stretch.size() > 1) canvas.polyline(stretch, ring.color, 1.2);
        stretch.clear();
    };
    // The last point, a full turn on, falls on the first and closes the circle.
    for (int i = 0; i <= SEGMENTS; ++i) {
        const Vec3 point = _at(TAU * i / SEGMENTS, ring.radius);
        // A line must not run through points behind the camera, so the stretch ends here and a new
        // one starts at the next point in front.
        if (camera.is_behind(point)) {
            end_stretch();
            continue;
        }
        // Breaking at each odd point leaves dashes from 1 to 2, 3 to 4 and so on up to 127 to 128,
        // with gaps between. The lone point 0 is dropped, as a stretch needs two.
        if (ring.dashed && i % 2 == 1) end_stretch();
        stretch.push_back(camera.to_canvas(point));
    }
    end_stretch();
}

bool TacticalOverlay::_draw_label(Canvas& canvas, const Camera& camera, const Ring& ring, double angle,
                                  LabelPlaces& labels, std::span<const Rect> avoided) const {
    const Font& font = Font::regular();
    const Vec2 size(font.width(ring.label, FONT), font.line_height(FONT));
    for (const double offset : LABEL_TRIES) {
        const Vec3 anchor = _at(angle + offset, ring.radius);
        if (camera.is_behind(anchor)) continue;
        const Vec2 at = camera.to_canvas(anchor);
        const Rect area = labels.place(at, size, avoided);
        // An area without width means that no room was found at this anchor.
        if (area.w <= 0) continue;
        canvas.disc(at, 2, ring.color.with_alpha(0.95));
        // The area is given by its top left corner, while text is drawn from its baseline.
        const Vec2 baseline(area.x, area.y + font.ascent(FONT));
        canvas.text_outline(baseline, ring.label, FONT, {0, 0, 0, 0.75}, 3);
        canvas.text(baseline, ring.label, FONT, ring.color.with_alpha(0.95));
        return true;
    }
    return false;
}

void TacticalOverlay::_draw_compass(Canvas& canvas, const Camera& camera, double radius,
                                    const LabelPlaces& labels) const {
    static constexpr std::string_view LETTERS[] = {"N", "E", "S", "W"};
    for (int i = 0; i < TICKS; ++i) {
        const bool is_long = i % 6 == 0;
        // Tick 0 points north, tick 6 along positive x, which is east, then south at 12 and west
        // at 18, in the order of LETTERS.
        const double angle = TAU * i / TICKS - PI / 2; // north lies along the negative z axis
        const Vec3 inner = _at(angle, radius), outer = _at(angle, radius * (is_long ? 1.06 : 1.03));
        if (!camera.is_behind(inner) && !camera.is_behind(outer))
            canvas.line(camera.to_canvas(inner), camera.to_canvas(outer), C_TICK.with_alpha(is_long ? 0.45 : 0.22));
        const Vec3 letter = _at(angle, radius * 1.12);
        if (!is_long || camera.is_behind(letter)) continue;
        const Vec2 at = camera.to_canvas(letter) + Vec2(-4, 5);
        // The text starts at its baseline, so the tested box begins one font height above it. A
        // letter that would meet a label is left out.
        if (labels.has_label({at.x, at.y - FONT, FONT, FONT})) continue;
        canvas.text_outline(at, LETTERS[i / 6], FONT, {0, 0, 0, 0.7}, 3);
        canvas.text(at, LETTERS[i / 6], FONT, C_TICK.with_alpha(0.7));
    }
}

} // namespace kt
