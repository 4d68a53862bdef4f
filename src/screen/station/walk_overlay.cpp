/*
 * Lays the title, key hints, prompt, aiming dot and kiosk mark over the view of somebody walking
 * through a station. The texts are pushed in through the setters, while the mark asks the interior
 * and the camera afresh whenever it is drawn. Hints and prompt remember what they last showed, so
 * that an unchanged text is not built again, and a change of controls wipes that memory. On a
 * phone the prompt can be tapped and a button is added; both only send signals.
 */
#include "screen/station/walk_overlay.h"

#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "screen/core/widgets.h"
#include "screen/keys/controls.h"
#include "screen/station/station_interior.h"

namespace kt {

// Keeps a text legible on any background.
static void add_shadow(Control& label) {
    label.set_look(ColorItem::SHADOW, {0, 0, 0, 0.9});
    label.set_look(SizeItem::SHADOW_X, 1);
    label.set_look(SizeItem::SHADOW_Y, 1);
}

// The constructor and keep_title_beside share these, so that the strip tested for overlap is the
// one where the title stands.
static constexpr double TITLE_TOP = 12, TITLE_FOOT = 40, TITLE_GAP = 12;
static constexpr double ROOM = 0.12; // share of the picture at each side where a mark becomes an arrow

// Members are initialised in the order the header declares them. `_prompt_panel` has to stay ahead
// of `_prompt` there, because the prompt's label is made inside the panel.
WalkOverlay::WalkOverlay(const StationInterior& interior, const Camera& camera, bool on_phone)
    : _interior(interior), _camera(camera), _title(add<Label>("", 18, Color(0.75, 0.9, 1))),
      _hints(_key_text(*this, 13, {0.7, 0.82, 0.9, 0.9})),
      _prompt_panel(add<Panel>(FlatStyle{.background = {0.03, 0.06, 0.08, 0.88},
                                         .border_color = {0.45, 0.8, 0.95, 0.8},
                                         .border = 1,
                                         .radius = 3,
                                         .margin = 10})),
      _prompt(_key_text(_prompt_panel, 16, {0.9, 0.97, 1})), _dot(add<Control>()), _marker(add<Control>()) {
    mouse = MouseFilter::IGNORE;
    fill_parent();
    add_shadow(_title);
    _title.set_look(ColorItem::OUTLINE, {0, 0, 0, 0.7});
    _title.set_look(SizeItem::OUTLINE, 4);
    // Both side anchors are in the middle and the offsets start at 0, so the title grows evenly to
    // both sides and stays centred whatever its length.
    _title.set_anchors(0.5, 0, 0.5, 0);
    _title.set_offsets(0, TITLE_TOP, 0, TITLE_FOOT);
    _title.set_grow(Grow::BOTH, Grow::END);
    _hints.label->text_align = Align::CENTER;
    _hints.label->set_anchors(0.5, 1, 0.5, 1);
    _hints.label->set_offsets(-500, -34, 500, -12);
    _prompt.label->wraps = false;
    _prompt.label->set_fits_content(true);
    _prompt_panel.mouse = MouseFilter::IGNORE;
    _prompt_panel.set_anchors(0.5, 1, 0.5, 1);
    _prompt_panel.set_offsets(0, -120, 0, -120);
    // The box starts without height, 120 above the lower edge, and grows upwards, so a longer
    // prompt does not sink towards the hints.
    _prompt_panel.set_grow(Grow::BOTH, Grow::BEGIN);
    _prompt_panel.hide();
    for (Control* over : {&_dot, &_marker}) {
        over->mouse = MouseFilter::IGNORE;
        over->fill_parent();
    }
    _dot.on_draw([this](Canvas& canvas) { canvas.disc(_dot.size() / 2.0, 2.5, {0.85, 0.95, 1, 0.8}); });
    // Another key, or a pad instead of keys: the texts are written anew.
    Controls::instance->changed.connect(this, [this] {
        // This only forgets the texts. The labels change when set_hints or set_prompt is next
        // called, which would otherwise skip a text equal to the last one.
        _hints.shown.clear();
        _prompt.shown.clear();
    });
    _marker.on_draw([this](Canvas& canvas) { _draw_waypoint(canvas); });
    if (on_phone) _suit_thumbs();
}

void WalkOverlay::_suit_thumbs() {
    static constexpr double TEXT = 18, MARGIN = 20;
    FlatStyle face = _prompt_panel.look(StyleItem::NORMAL);
    face.margin = MARGIN;
    _prompt_panel.set_style(face);
    // The constructor made the panel ignore the pointer; it has to take it here for the handler
    // below to hear of a tap.
    _prompt_panel.mouse = MouseFilter::STOP;
    _prompt_panel.pointer_input.connect(this, [this](InputEvent& event) {
        // A tap counts when the finger lifts, and only over the panel, so sliding off it cancels
        // the tap.
        if (event.is_release(MouseButton::LEFT) && _prompt_panel.own_rect().contains(event.position)) prompt_tapped();
    });
    _hints.label->set_look(SizeItem::NORMAL_FONT, 15);
    _prompt.label->set_look(SizeItem::NORMAL_FONT, TEXT);
    Button& out = add_button(*this, "Station window", [this] { left(); });
    out.set_font_size(TEXT);
    out.set_anchors(1, 0, 1, 0);
    out.set_offsets(-190, 50, -10, 110);
}

WalkOverlay::KeyText WalkOverlay::_key_text(Control& parent, double size, const Color& color) {
    auto& label = parent.add<RichText>();
    label.mouse = MouseFilter::IGNORE;
    label.set_look(SizeItem::NORMAL_FONT, size);
    label.set_look(ColorItem::TEXT, color);
    add_shadow(label);
    return {&label, ""};
}

// The comparison is with the text as it was passed in, key names still in braces, and not with
// what the label shows.
void WalkOverlay::_fill(KeyText& text, const std::string& wanted) {
    if (text.shown == wanted) return;
    text.shown = wanted;
    Controls::instance->rich(*text.label, wanted);
}

void WalkOverlay::set_title(std::string_view text) { _title.set_text(text); }

// The shift is reckoned from the centred place each time, so repeated calls do not add up. With a
// picture 1000 wide and a title of 200, the title spans 400 to 600; a panel from 0 to 450 over
// that strip gives 450 + 12 - 400 = 62, and the title starts at 462. A panel that begins right of
// the title's left edge does not move it.
void WalkOverlay::keep_title_beside(const Control& panel) {
    const double half = _title.minimum_size().x / 2, middle = size().x / 2;
    const Rect area = panel.canvas_rect();
    const bool covers = panel.shown() && area.overlaps({middle - half, TITLE_TOP, 2 * half, TITLE_FOOT - TITLE_TOP});
    const double aside = covers && area.x < middle - half ? area.right() + TITLE_GAP - (middle - half) : 0;
    _title.set_offsets(aside, TITLE_TOP, aside, TITLE_FOOT);
}

void WalkOverlay::set_prompt(const std::string& text) {
    _prompt_panel.set_visible(!text.empty());
    // An empty text leaves the old one in the hidden panel, so the same prompt can come back
    // without being built again.
    if (!text.empty()) _fill(_prompt, text);
}

// ---- the way to a kiosk

void WalkOverlay::_draw_waypoint(Canvas& canvas) const {
    const VendorRow* vendor = find_vendor(_interior.waypoint);
    if (!vendor || !_interior.active) return;
    const Color color = vendor->color.lightened(0.25);
    const auto [next, length, by_door] = _interior.waypoint_route();
    const Vec3 point(next.x, 2.2, next.y);
    const std::string text =
        strf("%s  ·  %d m%s", vendor->title, std::lround(length), by_door ? "  (via the doorway)" : "");
    const Vec2 size = _marker.size(), at = _camera.to_canvas(point, size);
    const bool behind = _camera.is_behind(point);
    // In a picture of 1000 by 600 this is 120 to 880 across and 72 to 528 down. Within it a
    // diamond marks the spot itself; outside it, or behind the camera, an arrow near the middle
    // shows where to turn.
    const Rect middle{size.x * ROOM, size.y * ROOM, size.x * (1 - 2 * ROOM), size.y * (1 - 2 * ROOM)};
    if (!behind && middle.contains(at)) {
        const Vec2 corners[] = {at + Vec2(0, -11), at + Vec2(9, 0), at + Vec2(0, 11), at + Vec2(-9, 0)};
        canvas.polygon(corners, color.with_alpha(0.35));
        const Vec2 edge[] = {corners[0], corners[1], corners[2], corners[3], corners[0]};
        canvas.polyline(edge, color, 2);
        return _waypoint_text(canvas, at + Vec2(0, -18), text, 15, color);
    }
    // Turns the point into the camera's own axes, where x is to its right and y up.
    const Vec3 seen = glm::inverse(_camera.orientation()) * (point - _camera.position());
    // Canvas y grows downwards, hence the minus. For a point behind, the height is made small and
    // always downward, so that the arrow mainly says left or right: (4, 2) becomes (4, 0.6).
    Vec2 way(seen.x, behind ? std::abs(seen.y) * 0.3 : -seen.y);
    // A way this short has no usable direction, and dividing by its length could fail, so the
    // arrow points straight down.
    way = kt::length(way) < 0.01 ? Vec2(0, 1) : normalized(way);
    // The arrow keeps 150 from the middle, or less in a low picture: a height of 600 gives 132.
    const Vec2 center = size / 2.0 + way * std::min(150.0, size.y * 0.22), side(-way.y, way.x);
    const Vec2 arrow[] = {center + way * 18.0, center - way * 8.0 + side * 12.0, center - way * 8.0 - side * 12.0};
    canvas.polygon(arrow, color);
    const Vec2 edge[] = {arrow[0], arrow[1], arrow[2], arrow[0]};
    canvas.polyline(edge, {0, 0, 0, 0.7}, 1.5);
    _waypoint_text(canvas, center + Vec2(0, 40), text, 14, color);
}

// `middle` is that of its baseline; the text stays within the picture.
void WalkOverlay::_waypoint_text(Canvas& canvas, const Vec2& middle, const std::string& text, double size,
                                 const Color& color) const {
    const Vec2 room = _marker.size();
    const double width = Font::regular().width(text, size);
    // The lower limit is applied last, so a text wider than the picture starts at 8 and runs out
    // at the right instead of losing its beginning.
    const Vec2 at(std::max(std::min(middle.x - width / 2, room.x - width - 8), 8.0),
                  std::max(std::min(middle.y, room.y - 8), 20.0));
    // The outline goes first, so that the letters lie on top of it.
    canvas.text_outline(at, text, size, {0, 0, 0, 0.85}, 4);
    canvas.text(at, text, size, color);
}

} // namespace kt
