/*
 * Turns pixel size, density and scale into a canvas, lays out the controls on it, and draws them
 * into a list of triangles. A frame runs `layout`, then `draw`, then `render`, which only hands
 * over the list that `draw` left. The flags `_layout_due`, `_drawing_due` and `_hover_due` carry
 * the need for work from one step to the next, so a frame without changes does little. Drawn
 * controls keep their picture, from which `_emit` copies unchanged triangles and `texts` and
 * `shapes` read back what was drawn.
 */
#include "engine/ui/view.h"

#include <algorithm>
#include <cmath>

#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"
#include "engine/scene/actions.h"
#include "engine/ui/control.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/view_box.h"

namespace kt {

static constexpr int MOST_LAYOUT_PASSES = 4; // wrapped texts change their height with their width, and so on upwards
static constexpr double CULL_MARGIN = 24; // drawing may reach out of its control by this much and still be seen

// The toolkit's own actions, as far as nobody made them before.
static void make_actions() {
    const struct {
        const char* name;
        std::vector<Key> keys;
        PadButton button;
        bool shift = false;
    } actions[] = {
        {"ui_accept", {Key::ENTER, Key::PAD_ENTER, Key::SPACE}, PadButton::A},
        {"ui_cancel", {Key::ESCAPE}, PadButton::B},
        {"ui_left", {Key::LEFT}, PadButton::LEFT},
        {"ui_right", {Key::RIGHT}, PadButton::RIGHT},
        {"ui_up", {Key::UP}, PadButton::UP},
        {"ui_down", {Key::DOWN}, PadButton::DOWN},
        {"ui_next", {Key::TAB}, PadButton::NONE},
        {"ui_previous", {Key::TAB}, PadButton::NONE, true},
    };
    for (const auto& action : actions) {
        // An action that exists is left whole, with no keys added to it. This also keeps a second
        // view from adding the events twice.
        if (Actions::has(action.name)) continue;
        Actions::add(action.name);
        for (const Key key : action.keys)
            Actions::add_event(action.name, {.kind = InputKind::KEY, .key = key, .shift = action.shift});
        if (action.button != PadButton::NONE)
            Actions::add_event(action.name, {.kind = InputKind::PAD_BUTTON, .pad_button = action.button});
    }
}

View::View() : _root(&add<Control>()) {
    _root->mouse = MouseFilter::IGNORE;
    _root->name = "canvas";
    _root->fill_parent();
    make_actions();
}

View::~View() = default;

void View::entered() { _resize(); }

// --- Size

void View::set_pixel_size(int width, int height, double density) {
    if (width == _pixel_width && height == _pixel_height && density == _density) return;
    _density = density;
    // At least one pixel: with a base canvas, a width of 0 would make `pixels` 0 in `_resize`,
    // which divides by it.
    _pixel_width = std::max(width, 1);
    _pixel_height = std::max(height, 1);
    _resize();
}

void View::set_scale(double scale) {
    _scale = std::clamp(scale, 0.25, 4.0);
    _resize();
}

void View::set_base_canvas(const Vec2& size) {
    _base_canvas = size;
    _resize();
}

void View::_resize() {
    const bool stretched = _base_canvas.x > 0 && _base_canvas.y > 0;
    // The smaller ratio wins, so the base canvas fits whole and the other direction gets room to
    // spare: 1920 by 1080 pixels on a base of 1280 by 800 give min(1.5, 1.35) = 1.35 and a canvas
    // of about 1422 by 800. Density counts only without a base canvas.
    const double pixels =
        _scale * (stretched ? std::min(_pixel_width / _base_canvas.x, _pixel_height / _base_canvas.y) : _density);
    const Vec2 canvas{_pixel_width / pixels, _pixel_height / pixels};
    // The numbers may match the defaults before the root was ever placed, so equality alone is not
    // enough to stop.
    if (canvas == _canvas_size && pixels == _pixels && _root->_standing) return;
    _canvas_size = canvas;
    _pixels = pixels;
    _drawing_due = _hover_due = true;
    _root->_place_self();
    // By index, here and in the loops below, because a call may add to the vector and would break
    // iterators.
    for (size_t i = 0; i < _tops.size(); ++i) _tops[i]->_place_self();
    for (size_t i = 0; i < _boxes.size(); ++i) _boxes[i]->on_size();
    size_changed();
}

Vec2 View::to_canvas(const Vec2& pixel) const { return pixel / _pixels; }
Vec2 View::to_pixel(const Vec2& canvas) const { return canvas * _pixels; }

// Goes outwards one view at a time: from the inner canvas into the box, from the box to the canvas
// of its view, and on from there. A view that is not in a box returns the point unchanged.
Vec2 View::to_window(const Vec2& canvas) const {
    const ViewBox* box = parent() ? parent()->as<ViewBox>() : nullptr;
    const View* outer = box ? box->view() : nullptr;
    return outer ? outer->to_window(box->to_canvas(box->from_inner(canvas))) : canvas;
}

// --- 3D

void View::give_own_world() {
    if (!_world) _world = std::make_shared<World3D>();
}

// Climbs to the nearest view above that has a world. When none has one, the topmost makes it, so
// that views below share it.
World3D& View::world() {
    View* above = !_world && parent() ? parent()->view() : nullptr;
    if (above) return above->world();
    give_own_world();
    return *_world;
}

// --- What stands on the canvas itself

void View::_add_top(Control& control) {
    if (std::ranges::find(_tops, &control) != _tops.end()) return;
    _tops.push_back(&control);
    _sort_tops();
    _layout_due = true;
    control._stale |= Control::PLACE;
}

void View::_sort_tops() {
    _drawing_due = _hover_due = true;
    // Later ones are drawn over earlier ones. False sorts before true, so a floating control on
    // layer 0 still lies above a fixed one on layer 5; with equal rank the one added last is on
    // top.
    std::ranges::stable_sort(_tops, {}, [](const Control* top) { return std::pair(top->_floating, top->_layer); });
}

// --- Layout

void View::layout() {
    for (int pass = 0; pass < MOST_LAYOUT_PASSES && _layout_due; ++pass) {
        // Cleared before the work, so that a change made during the pass asks for another. If the
        // last pass still leaves it set, the next frame goes on.
        _layout_due = false;
        _hover_due = _drawing_due = true;
        for (size_t i = 0; i < _tops.size(); ++i) {
            Control& top = *_tops[i];
            if (!top._was_shown) continue;
            if (top._stale & Control::PLACE) top._place_self();
            // Read after the placing, so that what `_place_self` marks is done in the same pass.
            if (top._stale & Control::BELOW) top._layout_below();
        }
    }
    for (size_t i = 0; i < _boxes.size(); ++i)
        if (_boxes[i]->shown()) _boxes[i]->inner().layout();
    // Comes after the layout because controls may have moved under a resting pointer.
    if (_hover_due) _update_hover();
    _update_tooltip();
}

// --- Drawing

const DrawList& View::draw() {
    // Inner views draw even when this one has nothing due, as their changes do not show in its own
    // flags.
    for (size_t i = 0; i < _boxes.size(); ++i)
        if (_boxes[i]->shown()) _boxes[i]->inner().draw();
    if (!_drawing_due) return _list;
    _drawing_due = false;
    // The list drawn before becomes the source from which `_emit` copies. Both must stay untouched
    // between drawings, since the pictures hold positions in them.
    std::swap(_list, _last_list);
    _list.clear();
    ++_drawing;
    for (size_t i = 0; i < _tops.size(); ++i)
        if (_tops[i]->_was_shown) _draw(*_tops[i], {.pixels = _pixels});
    if (_tooltip_shown) _draw_tooltip();
    return _list;
}

void View::render(Texture* target) {
    if (!Renderer::instance()) return;
    for (const ViewBox* box : _boxes)
        if (box->shown()) box->inner().render(box->texture().get());
    Renderer::instance()->draw(*this, _list, target);
}

void View::_draw(Control& control, const CanvasPlace& above) {
    const Rect& rect = control._rect;
    CanvasPlace own = above;
    // The rectangle is in units of the parent, so its position takes the parent's scale, and only
    // what lies inside takes the control's own. At origin 100 and scale 2, a control at 10 begins
    // at 120.
    own.origin += rect.position() * above.scale;
    own.scale *= control._scale;
    own.tint = above.tint * control._tint;
    own.tint.a *= control._opacity;
    if (own.tint.a <= 0) return;
    const Rect area{own.origin.x, own.origin.y, rect.w * own.scale, rect.h * own.scale};
    // Leaves out the control with all below it. Its DRAWING flag stays set for when it comes into
    // sight, and its picture misses this drawing's number, so it will be emitted anew.
    if (!area.grown(CULL_MARGIN * own.scale).overlaps(own.clip)) return;
    if (control._stale & Control::DRAWING) {
        control._stale &= ~Control::DRAWING; // a callback may ask for the next drawing already
        _scratch.clear();
        control.draw(_scratch);
        for (size_t i = 0; i < control._draws.size(); ++i) control._draws[i](_scratch);
        if (_scratch.empty()) {
            control._picture.reset();
        } else {
            if (!control._picture) control._picture = std::make_unique<Control::Picture>();
            // Swapped, not copied: the scratch canvas gets the old contents and clears them at its
            // next use.
            std::swap(control._picture->canvas, _scratch);
            // Zero forbids copying, as the triangles in the last list show the old canvas.
            control._picture->drawing = 0;
        }
    }
    if (control._clips) own.clip = own.clip.intersection(area);
    if (control._picture) _emit(control, own);
    // The control's own picture may fill its whole rectangle; its children are held to the
    // narrower `clip_area`.
    if (control._clips) {
        const Rect seen = control.clip_area();
        const Vec2 at = own.origin + seen.position() * own.scale;
        own.clip = own.clip.intersection({at.x, at.y, seen.w * own.scale, seen.h * own.scale});
    }
    for (size_t i = 0; i < control.controls().size(); ++i) {
        Control& child = *control._controls[i];
        if (child.takes_room()) _draw(child, own);
    }
}

// Most controls look as they did in the last drawing: their triangles are copied.
void View::_emit(Control& control, const CanvasPlace& place) {
    Control::Picture& picture = *control._picture;
    // Copying needs the picture in the drawing just before, at the same place. The test for zero
    // matters in the first drawing, where `_drawing - 1` is 0 too and would match a fresh picture.
    const bool same = picture.drawing > 0 && picture.drawing == _drawing - 1 && picture.place == place;
    const auto first_vertex = static_cast<uint32_t>(_list.vertices.size());
    const auto first_index = static_cast<uint32_t>(_list.indices.size());
    picture.drawing = _drawing;
    if (!same) {
        picture.place = place;
        const size_t commands = _list.commands.size();
        picture.canvas.emit(_list, place);
        picture.first_vertex = first_vertex;
        picture.vertex_count = static_cast<uint32_t>(_list.vertices.size()) - first_vertex;
        picture.first_index = first_index;
        picture.index_count = static_cast<uint32_t>(_list.indices.size()) - first_index;
        picture.command = static_cast<uint32_t>(commands > 0 ? commands - 1 : 0); // it may go on with that one
        return;
    }
    const uint32_t end = picture.first_index + picture.index_count;
    uint32_t command = picture.command;
    const auto command_now = static_cast<uint32_t>(_list.commands.empty() ? 0 : _list.commands.size() - 1);
    // Walks the old commands that cover the picture's indices. For indices 30 to 90 and commands
    // over 0 to 60 and 60 to 120, it takes 30 from the first and 30 from the second.
    for (uint32_t index = picture.first_index; index < end; ++command) {
        const DrawCommand& from = _last_list.commands[command];
        const uint32_t until = std::min(end, from.first_index + from.index_count);
        // The noted command is only where to start looking; it may end before the picture begins.
        if (until <= index) continue;
        if (_list.commands.empty() || _list.commands.back().texture != from.texture ||
            _list.commands.back().clip != from.clip)
            _list.commands.push_back({from.texture, from.clip, first_index + index - picture.first_index, 0});
        _list.commands.back().index_count += until - index;
        index = until;
    }
    _list.indices.resize(first_index + picture.index_count);
    // May wrap around when the vertices moved forward in the list, which unsigned addition undoes:
    // from 100 to 40 the shift is 2^32 - 60, and 100 plus it gives 40.
    const uint32_t shift = first_vertex - picture.first_vertex;
    std::transform(_last_list.indices.begin() + picture.first_index, _last_list.indices.begin() + end,
                   _list.indices.begin() + first_index, [shift](uint32_t index) { return index + shift; });
    const auto vertices = _last_list.vertices.begin() + picture.first_vertex;
    _list.vertices.insert(_list.vertices.end(), vertices, vertices + picture.vertex_count);
    // From here the picture points into the new list, which is the last one at the next drawing.
    picture.first_vertex = first_vertex;
    picture.first_index = first_index;
    picture.command = command_now;
}

void View::_draw_tooltip() {
    constexpr ControlKind KIND = ControlKind::TOOLTIP;
    // Looks come from the hovered control, so the themes around it count for its tooltip.
    const Control& from = _hovered ? *_hovered : *_root;
    const FlatStyle& style = from.look(KIND, StyleItem::NORMAL);
    const double size = from.look(KIND, SizeItem::FONT);
    const Font& font = Font::regular();
    const std::string text = tooltip_words ? tooltip_words(_tooltip) : _tooltip;
    const auto lines = break_lines(font, text, size, Wrap::WORDS, std::min(420.0, _canvas_size.x - 40));
    double width = 0;
    for (const TextLine& line : lines) width = std::max(width, line.width);
    const double height = font.line_height(size);
    const Vec2 whole = Vec2{std::ceil(width), lines.size() * height} + style.margin.sum();
    Vec2 at = _tooltip_at + Vec2{12, 18};
    // Flips above the pointer at the lower edge: on a canvas 800 high, a tooltip 30 high for a
    // pointer at 770 would end at 818, so it starts at 734.
    if (at.y + whole.y > _canvas_size.y) at.y = _tooltip_at.y - whole.y - 6;
    // The upper bound goes first, so a tooltip larger than the canvas keeps its top left corner in
    // sight.
    at = glm::max(glm::min(at, _canvas_size - whole), Vec2{0});

    Canvas& canvas = _tooltip_canvas;
    canvas.clear();
    canvas.style({at.x, at.y, whole.x, whole.y}, style);
    for (size_t i = 0; i < lines.size(); ++i)
        canvas.text({at.x + style.margin.left, at.y + style.margin.top + i * height + font.ascent(size)},
                    lines[i].of(text), size, from.look(KIND, ColorItem::TEXT));
    canvas.emit(_list, {.pixels = _pixels});
}

// Follows the origins and scales of `_draw` but neither clips nor checks opacity, so a picture
// that is scrolled out of sight is still read if it was drawn once.
void View::_read_pictures(const Control& control, const CanvasPlace& above, const Reader& read) const {
    if (!control._visible) return;
    CanvasPlace own = above;
    own.origin += control._rect.position() * above.scale;
    own.scale *= control._scale;
    if (control._picture) read(control._picture->canvas, own);
    for (const Control* child : control.controls())
        if (!child->_floating) _read_pictures(*child, own, read);
}

void View::_read_pictures(const Reader& read) const {
    for (const Control* top : _tops)
        if (top->_was_shown) _read_pictures(*top, {.pixels = _pixels}, read);
    if (_tooltip_shown) read(_tooltip_canvas, {});
}

std::vector<Canvas::Text> View::texts() const {
    std::vector<Canvas::Text> all;
    _read_pictures([&](const Canvas& canvas, const CanvasPlace& place) {
        std::ranges::move(canvas.texts(place), std::back_inserter(all));
    });
    return all;
}

std::vector<Canvas::Shape> View::shapes() const {
    std::vector<Canvas::Shape> all;
    _read_pictures([&](const Canvas& canvas, const CanvasPlace& place) {
        std::ranges::move(canvas.shapes(place), std::back_inserter(all));
    });
    return all;
}

bool View::shows_text(std::string_view part) const {
    // Looks into one text at a time: words that a tooltip wrapped onto two lines are not found as
    // one phrase. An empty part is found as soon as there is any text.
    return std::ranges::any_of(texts(), [&](const auto& text) { return text.text.find(part) != std::string::npos; });
}

} // namespace kt
