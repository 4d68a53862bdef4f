/*
 * Draws the galaxy as a map that can be dragged, zoomed and clicked. Positions start in map units,
 * in the schematic or the true view, and _scale() with center turns them into canvas units; the
 * mouse goes the opposite way through to_map() and system_at(). A drawing first puts the place of
 * every system into _places, in the order of the table, so that later steps share one index. Links
 * and the route then collect in _lines and written names in _written, and names look there for
 * free room. The order of steps in draw() therefore decides what gives way to what. Bounds and
 * true region labels are kept until the view changes.
 */
#include "screen/windows/star_map_canvas.h"

#include <algorithm>
#include <limits>

#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/drag_threshold.h"
#include "galaxy/light_years.h"
#include "game/core/jump_drive.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/travel.h"
#include "screen/core/label_places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "sim/ship.h"

namespace kt {

// All names appear from a scale of 45 / 82 on, about 0.55 canvas units a map unit.
static constexpr double LABEL_SPACING = 45, USUAL_GAP = 82; // between neighbours; wider apart, all names are written
// The hit radii are in canvas units, so a system is as easy to hit at any zoom. Four steps of the
// wheel nearly double the zoom: 1.18 to the fourth is about 1.94.
static constexpr double HIT = 13, THUMB_HIT = 60, ZOOM_STEP = 1.18;
static constexpr double DISTANCE_FROM = 70; // length of a link that is long enough for its distance
// How much a name is in the way that lies on them.
static constexpr double LINK = 2, ROUTE = 8, DOT = 8;
static constexpr Color C_JUMP{0.75, 0.55, 1.0}, C_ROUTE{1.0, 0.9, 0.3}, C_GROUND{0.01, 0.02, 0.03};

StarMapCanvas::StarMapCanvas(const Hud& hud) : _hud(hud), _game(*hud.game) {
    set_clips(true);
    all_buttons = true; // each pans
    set_look(SizeItem::FONT, 12); // of names
    set_look(SizeItem::NORMAL_FONT, 11); // of the legend
}

// ---- where everything is

Vec2 StarMapCanvas::_pos(const SystemDef& system) const {
    // Both views give map units, so center, zoom and the bounds work alike in either. The true one
    // drops the depth and divides light years by LY_PER_MAP.
    if (!_true_scale) return system.map;
    const Vec3 at = GalaxyLy::pos_ly(system.id);
    return Vec2(at.x, at.y) / GalaxyLy::LY_PER_MAP;
}

// In the true view a label goes 60 map units above the mean of its region's systems. Systems at
// (0, 0) and (100, 40) have their mean at (50, 20), so the label is at (50, -40).
Vec2 StarMapCanvas::_region_label(const RegionDef& region) const {
    if (!_true_scale) return region.label_at;
    // The entry starts at zero and serves as the sum; one that already existed is a finished
    // result. set_true_scale() has to empty the map, or old places would stay.
    const auto [known, fresh] = _labels.try_emplace(region.id, Vec2(0));
    if (!fresh) return known->second;
    int count = 0;
    for (const SystemDef& system : GameData::SYSTEMS) {
        if (system.region != region.id) continue;
        known->second += _pos(system);
        ++count;
    }
    // A region without systems would divide by zero if the count weren't at least 1.
    known->second = known->second / std::max<double>(count, 1) - Vec2(0, 60);
    return known->second;
}

// A width above 0 marks a stored result. The search starts from the first system, so the table
// must not be empty. Region labels count as well, so that their anchors fit into the full view.
Rect StarMapCanvas::_bounds() const {
    if (_galaxy.w > 0) return _galaxy;
    Vec2 from = _pos(GameData::SYSTEMS.rows().front()), to = from;
    const auto hold = [&](const Vec2& point) {
        from = glm::min(from, point);
        to = glm::max(to, point);
    };
    for (const SystemDef& system : GameData::SYSTEMS) hold(_pos(system));
    for (const RegionDef& region : GameData::REGIONS) hold(_region_label(region));
    return _galaxy = {from.x, from.y, to.x - from.x, to.y - from.y};
}

double StarMapCanvas::_scale() const {
    const Rect all = _bounds();
    const Vec2 room = size() - Vec2(80, 60);
    // to_map() divides by this result. The floor of 0.001 keeps it above zero on a canvas smaller
    // than the margins, and the least zoom does so while zoom is still 0.
    return std::max(std::min(room.x / std::max(all.w, 1.0), room.y / std::max(all.h, 1.0)), 0.001) *
           std::max(zoom, LEAST_ZOOM);
}

// These two are inverse to each other as long as size, center and zoom stay the same; center lies
// in the middle of the canvas.
Vec2 StarMapCanvas::to_canvas(const Vec2& map) const { return size() / 2.0 + (map - center) * _scale(); }
Vec2 StarMapCanvas::to_map(const Vec2& canvas) const { return center + (canvas - size() / 2.0) / _scale(); }

const SystemDef* StarMapCanvas::system_at(const Vec2& canvas) const {
    const SystemDef* found = nullptr;
    // The limit shrinks to the nearest system so far. Of two at the same distance the earlier in
    // the table wins, and one exactly at the radius is not hit.
    double nearest = _hud.on_phone ? THUMB_HIT : HIT;
    for (const SystemDef& system : GameData::SYSTEMS) {
        const double away = length(to_canvas(_pos(system)) - canvas);
        if (away >= nearest) continue;
        nearest = away;
        found = &system;
    }
    return found;
}

void StarMapCanvas::set_true_scale(bool on) {
    // The old center means another place in the new view. The map is centered again on the hovered
    // system, or on the pilot's if none is hovered, so that the eye has something to hold on to.
    const std::string_view keep = hovered.empty() ? std::string_view(_game.pilot.system) : hovered;
    _true_scale = on;
    _galaxy = {};
    _labels.clear();
    // This must come after _true_scale has changed, because _pos() answers for the current view.
    // The zoom stays as it is.
    center = _pos(GameData::SYSTEMS[keep]);
    redraw();
}

void StarMapCanvas::focus(std::string_view system) {
    center = _pos(GameData::SYSTEMS[system]);
    // Comes closer if need be, but doesn't take back a nearer zoom.
    zoom = std::max(zoom, OPEN_ZOOM);
    redraw();
}

void StarMapCanvas::show_galaxy() {
    zoom = 1;
    center = _bounds().center();
    redraw();
}

// ---- the mouse

void StarMapCanvas::control_input(InputEvent& event) {
    const bool presses = event.kind == InputKind::MOUSE_BUTTON;
    // The wheel arrives as a button with a press and a release. Both are used up, but just the
    // press zooms, or a step would count twice.
    if (presses && event.is_wheel()) {
        event.use();
        if (!event.pressed) return;
        if (event.button == MouseButton::WHEEL_UP) _zoom(ZOOM_STEP, event.position);
        if (event.button == MouseButton::WHEEL_DOWN) _zoom(1 / ZOOM_STEP, event.position);
    } else if (presses) {
        event.use();
        // A release counts as a click only if its press is still known here; on_press_lost()
        // forgets it.
        const bool was_pressed = std::exchange(_pressed, event.pressed);
        if (event.pressed) {
            _press = event.position;
            _dragged = false;
        } else if (was_pressed && !_dragged) {
            const SystemDef* system = system_at(event.position);
            // The selection goes before the signal, so that a listener may set a new one without
            // losing it again. A right click keeps it, and so does a click on the selected system
            // itself.
            if (event.button != MouseButton::RIGHT && (!system || system->id != selected)) selected = {};
            redraw();
            clicked(system, event.button);
        }
    } else if (event.kind == InputKind::MOUSE_MOTION && _pressed) {
        event.use();
        // Measured from the press, and it stays set: a drag that returns to its start is still no
        // click. Movement below the threshold doesn't shift the map.
        _dragged |= length(event.position - _press) > drag_threshold(event, 4);
        if (!_dragged) return;
        // The center moves against the pointer, so the map follows it. At scale 1.8, 36 units to
        // the right take the center 20 map units to the left.
        center -= event.relative / _scale();
        redraw();
    } else if (event.kind == InputKind::MOUSE_MOTION) {
        // Reached only with no button held, so what is hovered doesn't change during a drag.
        _point(event.position);
    }
}

// Keeps the map point under the pointer where it is. With the pointer 118 units right of the
// middle, going from scale 1 to 1.18 brings the point at 118 map units in to 100, and the center
// moves by the missing 18. At the limits of the zoom nothing moves.
void StarMapCanvas::_zoom(double factor, const Vec2& at) {
    const Vec2 under = to_map(at);
    zoom = std::clamp(std::max(zoom, LEAST_ZOOM) * factor, LEAST_ZOOM, MOST_ZOOM);
    center += under - to_map(at);
    redraw();
}

void StarMapCanvas::_point(const Vec2& at) {
    const SystemDef* system = system_at(at);
    const std::string_view now = system ? system->id : "";
    // Motion within the same system ends here, without a redraw or a signal.
    if (now == hovered) return;
    hovered = now;
    redraw();
    hover_changed();
}

// Once the pointer has left, no motion would clear the hovered system. Entering needs nothing,
// since _point() finds the system with the next motion.
void StarMapCanvas::on_hover(bool on) {
    if (on || hovered.empty()) return;
    hovered = {};
    redraw();
    hover_changed();
}

// ---- drawing

std::map<std::string, int, std::less<>> StarMapCanvas::pilot_counts() const {
    if (!shows_pilots) return {};
    return _game.capsuleers->counts_by_system();
}

bool StarMapCanvas::_names_all() const {
    // On a low screen, too, the map opens with the names of the neighbours. The wheel doesn't return to quite that zoom.
    return zoom > 0.99 * OPEN_ZOOM || USUAL_GAP * _scale() >= LABEL_SPACING;
}

// Whether a straight line meets the area.
static bool crosses(const Vec2& from, const Vec2& to, const Rect& area) {
    // Along the line, 0 is its start and 1 its end; each axis cuts this range down to the part
    // between its borders. From (0, 0) to (10, 0), an area with x from 4 to 6 leaves 0.4 to 0.6.
    double begin = 0, end = 1; // the part of the line that is inside
    const Vec2 way = to - from, low = area.position(), high(area.right(), area.bottom());
    for (const int axis : {0, 1}) {
        // A line parallel to the borders would divide by zero. It is either between them all the
        // way or misses the area.
        if (way[axis] == 0) {
            if (from[axis] < low[axis] || from[axis] > high[axis]) return false;
            continue;
        }
        const double a = (low[axis] - from[axis]) / way[axis], b = (high[axis] - from[axis]) / way[axis];
        // On a line that runs backwards the far border comes first, hence the smaller and the
        // larger of the two.
        begin = std::max(begin, std::min(a, b));
        end = std::min(end, std::max(a, b));
    }
    return begin < end;
}

// White, and clear towards its edge.
static const TextureRef& glow_picture() {
    // Made at the first call and shared by all glows after that; white, so that the color given
    // when drawing tints it.
    static const TextureRef picture = [] {
        constexpr int SIZE = 64;
        Image image(SIZE, SIZE);
        for (int y = 0; y < SIZE; ++y)
            for (int x = 0; x < SIZE; ++x) {
                // Distance from the middle, with 1 at the rim. Halfway out the opacity is 0.5
                // squared, 0.25; the corners lie beyond 1 and are held at 0.
                const double away = length(Vec2(x + 0.5, y + 0.5) / (SIZE / 2.0) - Vec2(1));
                image.set_pixel(x, y, {1, 1, 1, std::pow(1 - std::min(away, 1.0), 2)});
            }
        return std::make_shared<Texture>(std::move(image));
    }();
    return picture;
}

void StarMapCanvas::draw(Canvas& canvas) {
    canvas.rect(own_rect(), C_GROUND.with_alpha(0.85));
    // Systems a little outside still count, because their rings and names can reach into view.
    const Rect seen = own_rect().grown(60);
    _places.clear();
    // No system may be left out here, even one far off: the steps below look up _places by the row
    // in the table.
    for (const SystemDef& system : GameData::SYSTEMS) _places.push_back(to_canvas(_pos(system)));
    const HullRef hull = ok(_game.player) ? HullRef(_game.player->ship_id) : HullRef(_game.flown().type);
    // These are filled anew in each drawing. Leftovers would block room for names that have since
    // moved.
    _written.clear();
    _lines.clear();
    _in_reach.clear();
    if (JumpDrive::can_jump(hull))
        for (const GalaxyLy::Near& near : JumpDrive::in_range(hull, _game.pilot.system))
            _in_reach.push_back(near.system);

    // Regions glow like clouds that their systems lie in.
    const double glow = std::clamp(150 * _scale(), 30.0, 240.0);
    // The radius is 150 map units within limits: 75 at scale 0.5, but 240 instead of 270 at scale
    // 1.8.
    for (size_t i = 0; i < _places.size(); ++i) {
        const Vec2& at = _places[i];
        if (own_rect().grown(glow).contains(at))
            canvas.texture(glow_picture(), {at.x - glow, at.y - glow, 2 * glow, 2 * glow},
                           GameData::REGIONS[GameData::SYSTEMS.rows()[i].region].color.with_alpha(0.22));
    }
    // Links and route come before all names, which need _lines to keep out of their way, and
    // before the dots, which cover the ends of the lines.
    _draw_links(canvas, seen);
    _draw_way(canvas);
    // In the schematic view distances aren't to scale, so a circle would mean nothing. There the
    // rings around the systems in _in_reach have to do.
    if (JumpDrive::can_jump(hull) && _true_scale) {
        const Vec2 here = to_canvas(_pos(GameData::SYSTEMS[_game.pilot.system]));
        // Light years to map units to canvas units.
        const double reach = JumpDrive::range_ly(hull) / GalaxyLy::LY_PER_MAP * _scale();
        canvas.disc(here, reach, C_JUMP.with_alpha(0.07));
        canvas.circle(here, reach, 96, C_JUMP.with_alpha(0.55), 1.5);
    }
    // Regions choose room before systems, and distances come last because they need all names in
    // _written.
    _draw_regions(canvas, seen);
    _draw_systems(canvas, seen);
    _draw_distances(canvas, seen);
    _draw_legend(canvas);
}

void StarMapCanvas::_draw_legend(Canvas& canvas) const {
    static constexpr double MARGIN = 10, GAP = 14; // around it, and between its entries
    // The first two entries are replaced by position when a gamepad is in use, so they must stay
    // in front.
    std::vector<std::string> entries{"Wheel: zoom",          "Drag: pan",          "Click: set destination",
                                     "Right-click: details", "White ring: you",    "Yellow: route",
                                     "Square: station",      "Blue number: pilots"};
    if (!_in_reach.empty()) entries.push_back("Purple: jump drive range");
    const Controls& controls = *Controls::instance;
    if (Gamepad::active) {
        entries[0] = controls.button_name("gp_cursor") + ": cursor";
        entries[1] = strf("With it, D-pad: zoom · hold %s: pan", controls.button_name("gp_confirm"));
    }
    for (std::string& entry : entries) entry = controls.worded(entry);

    const Font& font = Font::regular();
    const double text = look(SizeItem::NORMAL_FONT), line = font.line_height(text);
    std::vector<Vec2> places;
    Vec2 at{0};
    for (const std::string& entry : entries) {
        const double width = font.width(entry, text);
        // Starts a new line when an entry doesn't fit. At a width of 400 there is room for 380:
        // entries 100 wide go to 0, 114 and 228, and the fourth would end at 442, so it wraps.
        if (at.x + width > size().x - 2 * MARGIN) at = {0, at.y + line};
        places.push_back(at);
        at.x += width + GAP;
    }
    // at.y is now the offset of the last line, so the strip grows upwards with the number of
    // lines.
    const double top = size().y - at.y - line - MARGIN;
    canvas.rect({0, top, size().x, size().y - top}, C_GROUND.with_alpha(0.85));
    for (size_t i = 0; i < entries.size(); ++i)
        canvas.text(places[i] + Vec2(MARGIN, top + MARGIN / 2 + font.ascent(text)), entries[i], text, C_DIM);
}

void StarMapCanvas::_draw_links(Canvas& canvas, const Rect& seen) {
    static constexpr Color WITHIN{0.3, 0.4, 0.5, 0.6}, BETWEEN{0.55, 0.6, 0.7, 0.75};
    const auto& systems = GameData::SYSTEMS.rows();
    for (size_t i = 0; i < systems.size(); ++i)
        for (const std::string_view link : systems[i].links) {
            const int other = GameData::SYSTEMS.index_of(link);
            // A link listed at both ends is drawn once, from the system whose id sorts first; it
            // has to be listed there to appear. Links to unknown systems are skipped. One that
            // merely passes through the view is drawn although both its ends are outside.
            if (other < 0 || systems[i].id > link || !crosses(_places[i], _places[static_cast<size_t>(other)], seen))
                continue;
            const bool same = systems[i].region == systems[static_cast<size_t>(other)].region;
            canvas.line(_places[i], _places[static_cast<size_t>(other)], same ? WITHIN : BETWEEN, same ? 1.5 : 2);
            _lines.push_back({_places[i], _places[static_cast<size_t>(other)], LINK});
        }
}

// The route, and a jump that is being prepared.
void StarMapCanvas::_draw_way(Canvas& canvas) {
    std::vector<Vec2> way;
    for (const std::string& system : _game.travel.route) way.push_back(to_canvas(_pos(GameData::SYSTEMS[system])));
    // A leg that follows a drawn link weighs on a name with both, 2 + 8 = 10.
    for (size_t i = 1; i < way.size(); ++i) _lines.push_back({way[i - 1], way[i], ROUTE});
    if (way.size() > 1) canvas.polyline(way, C_ROUTE, 3);
    // The dashed line isn't added to _lines, so names don't avoid it.
    if (_game.jump->spooling() && GameData::SYSTEMS.has(_game.jump->dest))
        canvas.dashed_line(to_canvas(_pos(GameData::SYSTEMS[_game.pilot.system])),
                           to_canvas(_pos(GameData::SYSTEMS[_game.jump->dest])), C_JUMP, 2.5, 8);
}

// Only where there is room: names and another distance come first.
void StarMapCanvas::_draw_distances(Canvas& canvas, const Rect& seen) const {
    static constexpr double FONT = 10;
    // A copy, which also takes in the distances written here, so that they keep clear of each
    // other. Where two compete, the earlier in the table stays.
    std::vector<Rect> written = _written;
    const auto& systems = GameData::SYSTEMS.rows();
    for (size_t i = 0; i < systems.size(); ++i)
        for (const std::string_view link : systems[i].links) {
            const int other = GameData::SYSTEMS.index_of(link);
            if (other < 0 || systems[i].id > link) continue;
            const Vec2 &a = _places[i], &b = _places[static_cast<size_t>(other)];
            // Both ends must be in view, and the link at least 70 canvas units long; zooming in
            // thus brings out more of them.
            if (!seen.contains(a) || !seen.contains(b) || length(b - a) < DISTANCE_FROM) continue;
            const std::string text = GalaxyLy::fmt_ly(GalaxyLy::ly(systems[i].id, link));
            const double width = Font::regular().width(text, FONT) + 4;
            const Vec2 middle = (a + b) / 2.0;
            const Rect box{middle.x - width / 2, middle.y - 9, width, 12};
            if (is_covered(box, written)) continue;
            written.push_back(box);
            canvas.rect(box, C_GROUND.with_alpha(0.92));
            canvas.text({middle.x - width / 2, middle.y + 1}, text, FONT, {0.6, 0.66, 0.75}, Align::CENTER, width);
        }
}

// The first of those places that cover least of links, dots and the route; none that covers another name.
std::optional<Rect> StarMapCanvas::_clearest(std::span<const Rect> places) const {
    std::optional<Rect> best;
    double least = std::numeric_limits<double>::infinity();
    for (const Rect& area : places) {
        // Another name rules a place out, whereas lines and dots just make it worse.
        if (is_covered(area, _written)) continue;
        double covered = 0;
        for (const auto& [from, to, weight] : _lines)
            if (crosses(from, to, area)) covered += weight;
        for (const Vec2& dot : _places)
            if (area.grown(3).contains(dot)) covered += DOT;
        // A place that covers nothing can't be beaten, so the search ends. Otherwise the least sum
        // wins: one link (2) before the route (8), and that before a dot with a link (10). On a
        // tie the earlier place stays, so callers list their favorites first.
        if (covered == 0) return area;
        if (covered >= least) continue;
        least = covered;
        best = area;
    }
    return best;
}

void StarMapCanvas::_draw_regions(Canvas& canvas, const Rect& seen) {
    for (const RegionDef& region : GameData::REGIONS) {
        const Vec2 at = to_canvas(_region_label(region));
        if (!seen.contains(at)) continue;
        const std::string name = to_upper(region.name);
        const double font = _scale() > 0.6 ? 15 : 12, width = Font::regular().width(name, font);
        std::vector<Rect> places;
        // Fifteen places: the label's own row, then one above, one below, two above and two below,
        // each in the middle, half a width to the left and half a width to the right.
        for (const int lower : {0, -1, 1, -2, 2})
            for (const double beside : {0.0, -0.5, 0.5})
                places.push_back({at.x + (beside - 0.5) * width, at.y - font + lower * (font + 4), width, font + 3});
        // A region is named in any case, in its first place if all are taken.
        const Rect box = _clearest(places).value_or(places[0]);
        canvas.text({box.x, box.y + font}, name, font, region.color.lightened(0.2).with_alpha(0.85));
        _written.push_back(box);
    }
}

void StarMapCanvas::_draw_systems(Canvas& canvas, const Rect& seen) {
    static constexpr Color PILOTS{0.45, 0.9, 1.0}, STATION{0.85, 0.9, 0.95};
    const auto counts = pilot_counts();
    const bool all_names = _names_all();
    // The radius follows the scale within limits: 3.5 at scale 0.5, 8 at scale 1.8.
    const double dot = std::clamp(6 * _scale(), 3.5, 8.0);
    std::vector<Name> names;
    const auto& systems = GameData::SYSTEMS.rows();
    for (size_t i = 0; i < systems.size(); ++i) {
        const SystemDef& system = systems[i];
        const Vec2& at = _places[i];
        if (!seen.contains(at)) continue;
        canvas.disc(at, dot, GameData::sec_color(system.sec));
        if (system.id == _game.pilot.system) canvas.circle(at, dot + 6, 32, {1, 1, 1}, 2);
        if (system.id == _game.pilot.destination) canvas.circle(at, dot + 10, 32, C_ROUTE, 2);
        if (system.id == hovered) canvas.circle(at, dot + 3, 24, {0.6, 0.9, 1.0}, 1.5);
        if (system.id == selected) canvas.circle(at, dot + 14, 40, {0.35, 0.95, 1.0}, 2.5);
        const bool reached = std::ranges::find(_in_reach, system.id) != _in_reach.end();
        if (reached) canvas.circle(at, dot + 3.5, 24, C_JUMP, 2);
        // Asks for the widest ring first, since a system can have several. With a dot of 8, a
        // selected system has its edge at 22, and its name keeps clear of that. The ring for
        // hovering is left out.
        const double edge = dot + (system.id == selected                  ? 14
                                   : system.id == _game.pilot.destination ? 10
                                   : system.id == _game.pilot.system      ? 6
                                   : reached                              ? 4
                                                                          : 0);
        if (!system.stations.empty()) {
            const double side = std::max(0.6 * dot, 3.0);
            canvas.rect({at.x + dot - 1, at.y + 1 - dot - side, side, side}, STATION);
        }
        if (const auto count = counts.find(system.id); count != counts.end() && count->second > 0) {
            // Without all the names there is little room, so a small dot stands for the number.
            if (all_names) {
                const std::string number = std::to_string(count->second);
                canvas.rect({at.x + edge + 2, at.y - 5, Font::regular().width(number, 10) + 2, 11},
                            C_GROUND.with_alpha(0.92));
                canvas.text(at + Vec2(edge + 3, 4), number, 10, PILOTS);
            } else {
                canvas.disc(at + Vec2(dot + 2), 2, PILOTS.with_alpha(0.9));
            }
        }
        const int priority = _priority(system.id);
        // Near enough, every system in view may have a name; from afar, just those of priority 0
        // and 1.
        if (priority <= 1 || all_names) names.push_back({&system, at, edge, priority});
    }
    _draw_names(canvas, names);
}

// Lower goes first: 0 for the pilot's system, the destination, the hovered and the selected one, 1
// for the route, 2 for systems with a station, 3 for the rest.
int StarMapCanvas::_priority(std::string_view system) const {
    if (system == _game.pilot.system || system == _game.pilot.destination || system == hovered || system == selected)
        return 0;
    if (std::ranges::find(_game.travel.route, system) != _game.travel.route.end()) return 1;
    return GameData::SYSTEMS[system].stations.empty() ? 3 : 2;
}

// Those that matter most choose first; who finds no room stays without a name.
void StarMapCanvas::_draw_names(Canvas& canvas, std::vector<Name>& names) {
    const double font = look(SizeItem::FONT);
    // Stable, so equals keep the order of the table and names don't swap places between drawings.
    std::ranges::stable_sort(names, {}, &Name::priority);
    for (const Name& name : names) {
        const std::string text = strf("%s (%.1f)", name.system->id, name.system->sec);
        const double width = Font::regular().width(text, font), height = font + 2;
        const double away = name.edge + 3, beside = name.edge + 20; // the number of pilots is between them
        const Vec2& at = name.at;
        // Below, above, right, left, in order of preference.
        const Rect places[] = {{at.x - width / 2, at.y + away, width, height},
                               {at.x - width / 2, at.y - away - height, width, height},
                               {at.x + beside, at.y - height / 2, width, height},
                               {at.x - beside - width, at.y - height / 2, width, height}};
        auto box = _clearest(places);
        // Priority 0 is written even over another name.
        if (!box && name.priority == 0) box = places[0];
        if (!box) continue;
        // The margin of 2 leaves room for the backgrounds of two neighbors, which reach 1 beyond
        // each name.
        _written.push_back(box->grown(2));
        // Gold marks the destination, the hovered and the selected system, but not the one the
        // pilot is in.
        const bool gold = name.priority == 0 && name.system->id != _game.pilot.system;
        canvas.rect(box->grown(1), C_GROUND.with_alpha(0.7));
        canvas.text({box->x, box->y + font}, text, font, gold ? Color(1.0, 0.92, 0.5) : Color(0.85, 0.9, 0.95));
    }
}

} // namespace kt
