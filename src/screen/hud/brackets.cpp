/*
 * Draws marks over the objects in the camera's view, frames the selected and locked ones, names
 * some of them, and tells which object lies at a point of the screen. `update` asks for a redraw,
 * and `draw` rebuilds the picture: `_find` projects objects into `_hits`, `_add_label` picks a
 * side for a name, and `place_labels` moves names apart before they are painted. Picking reads
 * `_hits` and `_labels` as the last drawing left them, so it agrees with what the player sees. An
 * object may die between two drawings, which is why picking checks its reference with `ok`.
 */
#include "screen/hud/brackets.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <optional>

#include "engine/ui/view.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/core/label_places.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/target_strip.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

static constexpr double BEYOND = 20; // pixels beyond the edge of the screen where brackets still count
static constexpr double LABEL_SIZE = 12, LABEL_HEIGHT = 14, LABEL_ASCENT = 11;
// Heights tried for a name, each one LABEL_HEIGHT further down: 0, 14, 28 and 42 pixels below
// where it wanted to stand.
static constexpr int LABEL_PLACES = 4;
static constexpr Vec2 LABEL_OFFSET{15, 5};
static constexpr double PLATE_MARGIN = 4; // left and right of a name on its plate
static constexpr double SELECTION = 13, LOCK = 19, AIM = 24; // from the middle of an object to what frames it
static constexpr Color LOCKING{1.0, 0.9, 0.3}, AIMED_THING{1.0, 0.75, 0.3}, PLATE{0.02, 0.035, 0.05, 0.78};

Brackets::Brackets(Hud& hud) : _hud(hud) {
    // This control spans its whole parent, so it leaves the mouse alone; what lies under a point
    // is asked through `pick`.
    mouse = MouseFilter::IGNORE;
    fill_parent();
    set_updating();
}

void Brackets::update(double) {
    // After docking one more drawing is needed: it empties `_hits` and so wipes the brackets. From
    // then on nothing is redrawn until the ship undocks.
    if (!_hud.game->is_docked() || !_hits.empty()) redraw();
}

// ---- picking

SpaceObject* Brackets::pick_bracket(std::span<const BracketHit> hits, const Vec2& at, double reach) {
    SpaceObject* found = nullptr;
    double nearest = reach;
    for (const BracketHit& hit : hits) {
        const double away = length(hit.at - at);
        // `nearest` starts as the reach, so one comparison serves both limits: a bracket exactly
        // at the reach is missed, and of two equally near ones the first in the list wins.
        if (away >= nearest || !ok(hit.object)) continue;
        nearest = away;
        found = hit.object;
    }
    return found;
}

// Planets, the sun, belts and beacons are too large or have no body: only their brackets are hit.
static bool has_body(ObjectKind kind) {
    using enum ObjectKind;
    return kind == SHIP || kind == DRONE || kind == ASTEROID || kind == STATION || kind == GATE || kind == WRECK;
}

// Treats each body as a sphere and the pointer as a ray from the eye. `direction` must have length
// 1, or `along` is no distance. Among the spheres that the ray meets, the one whose centre is
// least far along it wins.
SpaceObject* Brackets::pick_body(std::span<const BracketHit> hits, const Vec3& eye, const Vec3& direction) {
    SpaceObject* found = nullptr;
    double nearest = std::numeric_limits<double>::infinity();
    for (const BracketHit& hit : hits) {
        if (!ok(hit.object) || !has_body(hit.object->kind)) continue;
        const Vec3 away = hit.object->global_position() - eye;
        const double along = glm::dot(away, direction);
        if (along <= 0 || along >= nearest) continue;
        // Pythagoras gives the squared distance of the centre from the ray, without a root. For a
        // centre 3 units aside and 4 ahead that is 25 - 16 = 9, so a radius of 3 is still hit.
        if (glm::dot(away, away) - along * along > hit.object->radius * hit.object->radius) continue;
        nearest = along;
        found = hit.object;
    }
    return found;
}

// A label is placed by its baseline, but overlaps need a box: a baseline at y = 100 gives one from
// 89 to 103.
static Rect area_of(const BracketLabel& label) {
    return {label.at.x, label.at.y - LABEL_ASCENT, label.width, LABEL_HEIGHT};
}

// A label keeps an id and no reference, so its object is looked up among the hits of the same
// drawing. An object that has died since is passed over, and the search goes on with the next
// label.
SpaceObject* Brackets::_pick_name(const Vec2& at) const {
    for (const BracketLabel& label : _labels) {
        if (!area_of(label).contains(at)) continue;
        const auto hit = std::ranges::find_if(
            _hits, [&](const BracketHit& hit) { return ok(hit.object) && hit.object->id() == label.object; });
        if (hit != _hits.end()) return hit->object;
    }
    return nullptr;
}

// The order decides who wins where things overlap: a bracket lies on top of bodies, and a name
// yields to both. The wide reach of a thumb comes last, so that it can't take a touch that met
// something exactly.
SpaceObject* Brackets::pick(const Vec2& at) const {
    const SpaceGame& game = *_hud.game;
    if (game.is_docked() || game.busy()) return nullptr;
    if (SpaceObject* object = pick_bracket(_hits, at)) return object;
    const Camera& camera = game.camera_rig->camera;
    if (SpaceObject* object = pick_body(_hits, camera.global_position(), camera.ray_direction(at))) return object;
    if (SpaceObject* object = _pick_name(at)) return object;
    return _hud.on_phone ? pick_bracket(_hits, at, THUMB_REACH) : nullptr;
}

// ---- what is in view

namespace {

// The camera's picture, worked out once for all objects of a frame.
class Lens {
public:
    // `_scale` is the number of pixels that one unit covers at depth 1; dividing it by the depth
    // gives the scale further out. With a scale of 800, a point 5 units to the right at depth 100
    // lands 40 pixels right of the centre.
    Lens(const Camera& camera, const Vec2& screen)
        : _eye(camera.global_position()), _right(camera.right_axis()), _ahead(camera.ray_direction(screen / 2.0)),
          _down(glm::cross(_ahead, _right)), _center(screen / 2.0), _scale(camera.pixels_per_unit(1)),
          _near(camera.near_plane) {}

    // Nothing for a point behind the camera.
    std::optional<Vec2> project(const Vec3& point) const {
        const Vec3 away = point - _eye;
        const double depth = glm::dot(away, _ahead);
        // This also keeps the division below away from a depth of zero, as long as the near plane
        // lies before the eye.
        if (depth < _near) return {};
        return _center + Vec2(glm::dot(away, _right), glm::dot(away, _down)) * (_scale / depth);
    }

private:
    // The order of these members matters: they are initialised as declared here, and `_down` is
    // computed from `_ahead` and `_right`.
    Vec3 _eye, _right, _ahead, _down;
    Vec2 _center;
    double _scale, _near;
};

} // namespace

// Clears the hits before it checks anything, so that docking, a busy game or a lost player leaves
// none behind. `draw` relies on this: where there are hits, there is a player.
void Brackets::_find() {
    _hits.clear();
    SpaceGame& game = *_hud.game;
    if (game.is_docked() || game.busy() || !ok(game.player)) return;
    const Lens lens(game.camera_rig->camera, size());
    const Rect screen = own_rect().grown(BEYOND);
    for (SpaceObject* object : game.star_system.objects()) {
        if (object == game.player || !ok(object)) continue;
        const auto at = lens.project(object->global_position());
        // The margin lets a bracket slide off the screen instead of vanishing when its middle
        // crosses the edge.
        if (!at || !screen.contains(*at)) continue;
        const double distance = game.player->surface_distance_to(*object);
        if (Overview::is_in_sight(*object, distance)) _hits.push_back({*at, object, distance});
    }
}

// ---- drawing

// The corners of a square, each with a line along both of its sides.
static void draw_corners(Canvas& canvas, const Vec2& at, double half, const Color& color, double width) {
    for (const double x : {-1, 1})
        for (const double y : {-1, 1}) {
            const Vec2 corner = at + Vec2(x, y) * half;
            // Each line runs from the corner back towards the middle of its side. With a half of
            // 20 it is 9 pixels long, which leaves a gap of 22 in a side of 40.
            canvas.line(corner, corner - Vec2(x * 0.45 * half, 0), color, width);
            canvas.line(corner, corner - Vec2(0, y * 0.45 * half), color, width);
        }
}

static void draw_diamond(Canvas& canvas, const Vec2& at, double half, const Color& color, double width) {
    // The first point comes again at the end, because a polyline doesn't close itself.
    const Vec2 points[] = {at + Vec2(0, -half), at + Vec2(half, 0), at + Vec2(0, half), at + Vec2(-half, 0),
                           at + Vec2(0, -half)};
    canvas.polyline(points, color, width);
}

static void draw_star(Canvas& canvas, const Vec2& at, const Color& color) {
    canvas.disc(at, 6, color);
    for (int ray = 0; ray < 8; ++ray) {
        // Eight rays, 45 degrees apart, start 2 pixels outside the disc.
        const Vec2 way{std::cos(ray * TAU / 8), std::sin(ray * TAU / 8)};
        canvas.line(at + way * 8.0, at + way * 12.0, color, 1.2);
    }
}

static void draw_mark(Canvas& canvas, ObjectKind kind, const Vec2& at, const Color& color) {
    switch (kind) {
    case ObjectKind::SHIP: {
        const Vec2 points[] = {at + Vec2(-6, -4), at + Vec2(6, -4), at + Vec2(0, 6)};
        return canvas.polygon(points, color);
    }
    case ObjectKind::DRONE: {
        // An outline where a ship is filled, so the first point is repeated to close it.
        const Vec2 points[] = {at + Vec2(-4, -3), at + Vec2(4, -3), at + Vec2(0, 4), at + Vec2(-4, -3)};
        return canvas.polyline(points, color, 1.2);
    }
    case ObjectKind::ASTEROID: return draw_diamond(canvas, at, 5, color, 1.2);
    case ObjectKind::STATION:
        canvas.frame({at.x - 7, at.y - 7, 14, 14}, color, 1.5);
        return canvas.rect({at.x - 3, at.y - 3, 6, 6}, color);
    case ObjectKind::GATE:
        canvas.circle(at, 7, 20, color, 1.5);
        return canvas.line(at - Vec2(0, 10), at + Vec2(0, 10), color, 1.2);
    case ObjectKind::PLANET: canvas.disc(at, 7, color.with_alpha(0.35)); return canvas.circle(at, 7, 20, color, 1.2);
    case ObjectKind::STAR: return draw_star(canvas, at, color);
    case ObjectKind::BELT: canvas.circle(at, 5, 12, color, 1.2); return canvas.disc(at, 1.5, color);
    case ObjectKind::WRECK:
        canvas.line(at - Vec2(5, 5), at + Vec2(5, 5), color, 1.6);
        return canvas.line(at + Vec2(5, -5), at + Vec2(-5, 5), color, 1.6);
    case ObjectKind::SITE: draw_diamond(canvas, at, 7, color, 1.5); return canvas.disc(at, 2, color);
    // These get no mark of their own, though frames and names are still drawn for them.
    case ObjectKind::OBJECT:
    case ObjectKind::NONE: break;
    }
}

// The selection, locks, and locks under way, which close in on their object.
void Brackets::_draw_aims(Canvas& canvas, const BracketHit& hit) const {
    const SpaceGame& game = *_hud.game;
    const Ship& player = *game.player;
    // These frames may all surround one object: their sizes differ, so that selection, lock and
    // the circle of the active target stay apart.
    if (hit.object == game.ship_orders.selected) draw_corners(canvas, hit.at, SELECTION, {1, 1, 1}, 1.5);
    if (player.is_locked(hit.object)) {
        const bool active = player.active_target == hit.object;
        const Color color = hit.object->as_ship() ? C_HOSTILE : AIMED_THING;
        draw_corners(canvas, hit.at, LOCK, color, active ? 2.5 : 1.5);
        if (active) canvas.circle(hit.at, AIM, 32, color.with_alpha(0.6), 1);
    }
    // The frame shrinks from 42 pixels to the size of a finished lock: at a progress of 0.5 it
    // stands at 30.5, and at 1 it meets the lock's own frame at 19.
    for (const PendingLock& lock : player.locking)
        if (lock.object == hit.object) draw_corners(canvas, hit.at, lerp(42, LOCK, lock.progress), LOCKING, 1.5);
}

// A square around the ship as it is seen: its radius in pixels at its present distance from the
// camera, laid around its middle. Names try to stay out of it.
static Rect area_of_ship(const SpaceGame& game, const Vec2& screen) {
    const Camera& camera = game.camera_rig->camera;
    const Vec3 place = game.player->global_position();
    const Vec2 at = camera.to_canvas(place, screen);
    const double away = length(place - camera.global_position());
    return Rect{at.x, at.y}.grown(game.player->radius * camera.pixels_per_unit(away, screen));
}

void Brackets::draw(Canvas& canvas) {
    _find();
    // The previous labels are kept for their measured widths, which `_add_label` takes over.
    // Swapping must come before clearing, or they would be lost.
    _last_labels.swap(_labels);
    _labels.clear();
    // From here on the player exists, as `_find` finds nothing without one. The labels are already
    // cleared, so `names` is empty too.
    if (_hits.empty()) return;
    _find_covered();
    SpaceGame& game = *_hud.game;
    _own_ship = area_of_ship(game, size());
    const SpaceObject* next_gate = game.travel.next_gate();
    // Looks at the hits just found, so the name under the pointer belongs to this frame. Brackets
    // alone count here, not bodies or names.
    const SpaceObject* pointed_at = pick_bracket(_hits, from_canvas(view()->pointer()));
    for (const BracketHit& hit : _hits) {
        const SpaceObject& object = *hit.object;
        const bool on_route = &object == next_gate;
        const Color color = on_route ? Overview::ROUTE : _hud.obj_color(object);
        draw_mark(canvas, object.kind, hit.at, color);
        _draw_aims(canvas, hit);

        const bool chosen = &object == game.ship_orders.selected || &object == pointed_at;
        const bool aimed_at = on_route || game.player->is_locked(&object);
        const bool place =
            object.kind == ObjectKind::GATE || object.kind == ObjectKind::STATION || object.kind == ObjectKind::SITE;
        if (chosen || aimed_at || place)
            _add_label(hit, color,
                       chosen     ? BracketLabel::ALWAYS
                       : aimed_at ? BracketLabel::AIMED_AT
                                  : BracketLabel::PLACE);
    }
    place_labels(_labels);
    // Behind a name may be a sun or an explosion.
    for (const BracketLabel& label : _labels) {
        const Rect area = area_of(label);
        canvas.rect({area.x - PLATE_MARGIN, area.y, area.w + 2 * PLATE_MARGIN, area.h}, PLATE);
    }
    for (const BracketLabel& label : _labels) canvas.text(label.at, label.text, LABEL_SIZE, label.color.lightened(0.5));
}

// ---- names

void Brackets::_find_covered() {
    // Collected anew for each drawing with hits, since panels can be moved, shown or hidden. Those
    // that are missing or hidden cover nothing.
    _covered.clear();
    const auto cover = [&](const Control* panel) {
        if (panel && panel->shown()) _covered.push_back(panel->canvas_rect());
    };
    for (const Control* panel : _hud.hud_panels) cover(panel);
    cover(_hud.target_strip);
    cover(_hud.raid_frame);
    cover(_hud.raid_banner);
    for (const std::string_view key : {"winbar", "local"}) cover(_hud.places->draggables.get(key));
}

// Half the width of the marks around an object that is aimed at.
static double frame_around(const SpaceGame& game, const SpaceObject* object) {
    // A lock is asked for before the selection because its frame is the wider one when an object
    // has both.
    if (game.player->is_locked(object)) return game.player->active_target == object ? AIM : LOCK;
    return object == game.ship_orders.selected ? SELECTION : 0;
}

void Brackets::_add_label(const BracketHit& hit, const Color& color, int rank) {
    const double frame = frame_around(*_hud.game, hit.object);
    // The plate begins PLATE_MARGIN left of the text, and 3 more pixels part it from the frame.
    // Without a frame the usual 15 hold; a selection gives 13 + 4 + 3 = 20, an active target 31.
    const Vec2 aside(std::max(LABEL_OFFSET.x, frame + PLATE_MARGIN + 3), LABEL_OFFSET.y);
    BracketLabel label{.at = hit.at + aside, .rank = rank, .distance = hit.distance, .color = color};
    label.text = hit.object->display_name + "  " + GameData::fmt_dist(hit.distance);
    label.object = hit.object->id();
    // Few texts change from one frame to the next, and measuring is what takes time.
    const auto last = std::ranges::find(_last_labels, label.object, &BracketLabel::object);
    label.width = last != _last_labels.end() && last->text == label.text
                      ? last->width
                      : Font::regular().width(label.text, LABEL_SIZE);
    // Reads `label` by reference, so it judges whichever side is being tried. Of the screen's
    // edges it looks at the left and right ones.
    const auto is_cut = [&] {
        const Rect area = area_of(label);
        return area.x < 0 || area.right() > own_rect().w || is_covered(area, _covered);
    };
    // An object whose middle lies under a panel gets no name, which would otherwise stick out
    // beside the panel without its bracket.
    if (is_covered({hit.at.x, hit.at.y, 1, 1}, _covered)) return;
    // Beside a panel or the edge the name stands on the other side; below a panel or between two, nowhere. It leaves the
    // player's ship and its beams in sight where it can.
    const double right = label.at.x, left = hit.at.x - aside.x - label.width;
    // Four tries: right, then left, both clear of the ship; then right and left again, now allowed
    // over it. For an object at x = 500 with an offset of 15 and a name 100 wide, the name starts
    // at 515 or at 385. If all four fail, no label is added, whatever its rank.
    for (const bool may_hide_ship : {false, true}) {
        for (const double x : {right, left}) {
            label.at.x = x;
            if (is_cut() || (!may_hide_ship && area_of(label).overlaps(_own_ship))) continue;
            _labels.push_back(std::move(label));
            return;
        }
    }
}

std::vector<Rect> Brackets::names() const {
    std::vector<Rect> areas;
    std::ranges::transform(_labels, std::back_inserter(areas), area_of);
    return areas;
}

void Brackets::place_labels(std::vector<BracketLabel>& labels) {
    // Those sorted first take their places first, so a later name has to give way to an earlier
    // one. The sort is stable, so equals keep the order in which they came.
    std::ranges::stable_sort(labels, {},
                             [](const BracketLabel& label) { return std::pair(label.rank, label.distance); });
    std::vector<Rect> taken;
    std::erase_if(labels, [&](BracketLabel& label) {
        for (int place = 0; place < LABEL_PLACES; ++place) {
            const double lower = place * LABEL_HEIGHT;
            Rect area = area_of(label);
            area.y += lower;
            if (is_covered(area, taken)) continue;
            taken.push_back(area);
            label.at.y += lower;
            return false;
        }
        // Reached when all heights are taken. A label of rank ALWAYS then stays where it was, over
        // others, and its area isn't added to `taken`.
        return label.rank != BracketLabel::ALWAYS;
    });
}

} // namespace kt
