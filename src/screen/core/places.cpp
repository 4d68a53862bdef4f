/*
 * Lets the player drag and resize panels and remembers the result by key. `make_draggable`
 * connects a panel's input to a single `_grip`, which lives from press to release; letting go
 * after a real move writes the place to `_layout` and its file. `_layout` is null until `_load`
 * has run, and until then no place is known or stored. Panels registered before that are placed by
 * `_load`, later ones by `make_draggable`.
 */
#include "screen/core/places.h"

#include <nlohmann/json.hpp>

#include "engine/base/files.h"
#include "engine/scene/task.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/window_layout.h"

namespace kt {

static constexpr std::string_view LAYOUT_FILE = "ui_layout.json";
static constexpr double EDGE = 7; // width of the border by which a window is resized
static constexpr Vec2 LEAST_SIZE{160, 80};
static constexpr double STEADY = 3; // units that a click may take the mouse

// Sized by its content alone.
static bool keeps_size(std::string_view key) { return key == "targets"; }

Places::Places(Hud& hud) : _hud(hud) {}

void Places::ready() { _load(); }

void Places::make_draggable(Control& panel, std::string_view key) {
    const std::string name(key);
    // A new panel under the same key replaces the old one.
    draggables[name] = &panel;
    panel.cursor = Cursor::MOVE;
    panel.pointer_input.connect(this, [this, &panel, name](InputEvent& event) { _on_panel_input(panel, name, event); });
    // No release follows when it is closed under the player's hand.
    panel.shown_changed.connect(this, [this, &panel](bool on) {
        if (!on && _grip.panel == &panel) _let_go();
    });
    _hud.window_layout->track(panel, name);
    // The deferred call looks the panel up by name again, so it does nothing once the name is
    // forgotten.
    if (placed(key)) panel.call_later([this, name] { put_in_place(name); });
}

void Places::forget_draggable(std::string_view key, const Control& panel) {
    // The panel is compared too, so an old one that goes late can't remove its successor under the
    // same key.
    if (draggables.get(key) == &panel) draggables.erase(key);
}

// ---- moving and resizing

void Places::detach_anchors(Control& panel) {
    // Pins the panel to the top left corner with its present area, so it doesn't jump but no
    // longer follows other edges.
    const Rect area = panel.rect();
    panel.set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, area.right(), area.bottom()}});
}

void Places::clamp_on_screen(Control& panel) {
    const Control* screen = panel.above();
    if (!screen) return;
    // A panel larger than the screen gets 0 here, which keeps its top left corner visible.
    const Vec2 most = glm::max(screen->size() - panel.size(), Vec2(0));
    const Vec2 at = glm::clamp(panel.position(), Vec2(0), most);
    // A panel that is inside already keeps its anchors.
    if (at == panel.position()) return;
    detach_anchors(panel);
    panel.set_position(at);
}

// In a width of 200, 3 gives -1 for the near border, 195 gives 1 for the far one, and 100 gives 0.
static int edge_at(double at, double size) { return at < EDGE ? -1 : at > size - EDGE ? 1 : 0; }

static Cursor cursor_for(int edge_x, int edge_y) {
    // Equal signs mean top left or bottom right, whose diagonal falls; the other two corners rise.
    if (edge_x && edge_y) return edge_x == edge_y ? Cursor::SIZE_FALLING : Cursor::SIZE_RISING;
    return edge_x ? Cursor::SIZE_X : edge_y ? Cursor::SIZE_Y : Cursor::MOVE;
}

// Moves one end of a stretch from `begin` to `end` and keeps the other. It stays as long as `least` where there is room.
static void move_end(double& begin, double& end, int edge, double by, double least, double room) {
    // The room is applied last and beats `least`. Pulling the end of 100 to 300 back by 150 leaves
    // 50, held at 160, so it stops at 260. Pulling the beginning out by 150 asks for 350, but only
    // 300 fit, so it stops at 0.
    const auto held = [&](double size, double most) { return std::min(std::max(size, least), most); };
    if (edge > 0) end = begin + held(end - begin + by, room - begin);
    if (edge < 0) begin = end - held(end - begin - by, end);
}

bool Places::is_dragged(const Control& panel) const { return _grip.panel == &panel && panel.view()->is_pressed(panel); }

void Places::_on_panel_input(Control& panel, const std::string& key, InputEvent& event) {
    const Vec2 size = panel.size();
    // With both edges 0 a grip can only move the panel, never resize it.
    const int edge_x = keeps_size(key) ? 0 : edge_at(event.position.x, size.x);
    const int edge_y = keeps_size(key) ? 0 : edge_at(event.position.y, size.y);
    if (event.is_press(MouseButton::LEFT)) {
        panel.raise();
        _grip = {&panel, key, edge_x, edge_y, event.position};
        event.use();
    } else if (event.is_release(MouseButton::LEFT) && _grip.panel == &panel) {
        _let_go();
        event.use();
    } else if (event.kind == InputKind::MOUSE_MOTION) {
        // Without a drag, motion only updates the cursor, and the event stays unused for others.
        if (!is_dragged(panel)) {
            if (_grip.panel == &panel) _let_go(); // a card in it has used the release
            panel.cursor = cursor_for(edge_x, edge_y);
            return;
        }
        event.use();
        Vec2 by = event.relative;
        // The first real move takes the whole way since the press, so the panel catches up with
        // what the threshold held back.
        if (!_grip.moved) {
            by = event.position - _grip.at;
            if (length(by) <= drag_threshold(event, STEADY)) return; // a click isn't quite still
            _grip.moved = true;
            detach_anchors(panel);
        }
        if (_grip.resizes()) {
            // The content's own minimum counts where it is larger than `LEAST_SIZE`.
            const Vec2 least = glm::max(panel.minimum_size(), LEAST_SIZE);
            Rect area = panel.rect();
            double right = area.right(), bottom = area.bottom();
            move_end(area.x, right, _grip.edge_x, by.x, least.x, _hud.size().x);
            move_end(area.y, bottom, _grip.edge_y, by.y, least.y, _hud.size().y);
            panel.set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, right, bottom}});
        } else {
            panel.set_position(panel.position() + by);
            clamp_on_screen(panel);
        }
    }
}

void Places::_let_go() {
    // The grip is emptied before anything is stored, so a second call finds nothing to do. A plain
    // click stores no place.
    const Grip grip = std::exchange(_grip, {});
    if (grip.panel && grip.moved) _store_place(*grip.panel, grip.key, grip.resizes());
}

// ---- the player's layout: key to [x, y] or [x, y, width, height]

std::optional<LayoutEntry> Places::placed(std::string_view key) const {
    if (!_layout) return {};
    const Json& entry = json_at(*_layout, key);
    if (!entry.is_array() || entry.size() < 2) return {};
    // One value that isn't a number discards the whole entry, and the panel stays where its
    // default puts it.
    if (!std::ranges::all_of(entry, [](const Json& value) { return value.is_number(); })) return {};
    LayoutEntry found{.at = {as_real(entry[0]), as_real(entry[1])}};
    if (entry.size() >= 4 && !keeps_size(key)) found.size = {as_real(entry[2]), as_real(entry[3])};
    return found;
}

void Places::_store_place(const Control& panel, const std::string& key, bool sized) {
    if (!_layout) return;
    // A mere move keeps the size chosen earlier: [10, 20, 300, 200] dragged to 50, 60 becomes [50,
    // 60, 300, 200].
    const auto before = placed(key);
    const Rect area = panel.rect();
    Json entry{area.x, area.y};
    if (sized)
        entry.insert(entry.end(), {area.w, area.h});
    else if (before && before->size)
        entry.insert(entry.end(), {before->size->x, before->size->y});
    (*_layout)[key] = std::move(entry);
    write_file_soon(user_file(LAYOUT_FILE), json_to_text(*_layout));
}

void Places::put_in_place(std::string_view key) {
    const auto entry = placed(key);
    const Ref<Control> panel = draggables.get(key);
    if (!entry || !panel) return;
    detach_anchors(*panel);
    // A stored size is cut to the HUD, which may have shrunk since, but the minimum size wins over
    // that. Size goes before position because clamping depends on it.
    if (entry->size)
        panel->set_size(glm::max(glm::min(*entry->size, _hud.size()), panel->minimum_size()));
    else if (panel->as<Window>())
        panel->set_size(_hud.window_layout->size_for(*panel, key));
    panel->set_position(entry->at);
    clamp_on_screen(*panel);
}

void Places::put_all_in_place() {
    for (const auto& [key, panel] : draggables) put_in_place(key);
}

void Places::forget_place(std::string_view key) {
    // Only the copy in memory changes here; the file follows with the next place that is stored.
    if (_layout) _layout->erase(std::string(key));
}

// Two frames after the start every manager has registered its panels.
Task Places::_load() {
    co_await frames(2);
    _layout = std::make_unique<Json>();
    const auto text = read_file(user_file(LAYOUT_FILE));
    // A missing or broken file counts as an empty layout, so that later code can rely on an
    // object.
    if (!text || !parse_json(*text, *_layout) || !_layout->is_object()) *_layout = Json::object();
    put_all_in_place();
    _hud.window_layout->fit_hud();
    _hud.window_layout->relayout_open();
}

void Places::reset() {
    // Before loading there is nothing to empty, but with the file removed `_load` will start from
    // an empty layout as well.
    if (_layout) *_layout = Json::object();
    remove_file(user_file(LAYOUT_FILE));
    _hud.window_layout->reset();
    _hud.game->msg("Window layout reset");
}

} // namespace kt
