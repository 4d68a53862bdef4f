/*
 * Shows a hull on a stage that the player can turn and zoom, under a line with its main figures.
 * Mouse events and the pad change yaw, pitch and zoom, _touch() restarts the idle time, and
 * _place() bounds the values and aims the camera. When the view has been left alone long enough,
 * update() turns it by itself. show_hull() changes the hull and opens the window, and
 * add_menu_items() offers it in menus about a ship.
 */
#include "screen/windows/ship_preview_window.h"

#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/info_page.h"
#include "sim/ship.h"

namespace kt {

static constexpr double AUTO_SPEED = 0.3; // radians a second
static constexpr double FIRST_YAW = radians(40), FIRST_PITCH = -0.32, MOST_PITCH = 1.45; // radians
static constexpr double DRAG_TURN = 0.01; // radians a unit of the canvas
// One step up multiplies and one step down divides, so they cancel out: 1, 0.9, 1.
static constexpr double WHEEL_ZOOM = 0.9;

// ---- the view

ShipPreviewWindow::View::View(const Control& window) : _window(window) {
    mouse = MouseFilter::STOP;
    cursor = Cursor::DRAG;
    expand = true;
    set_custom_minimum({260, 220});
    reset_view();
}

bool ShipPreviewWindow::View::show_ship(std::string_view hull) {
    const bool another = HullStage::show_ship(hull);
    // Only another hull resets the camera; showing the same one again keeps the player's angle.
    if (another) reset_view();
    return another;
}

void ShipPreviewWindow::View::reset_view() {
    yaw = FIRST_YAW, pitch = FIRST_PITCH, zoom = 1;
    // Counts as already left alone, so the hull starts turning at once instead of after
    // AUTO_RESUME.
    _idle = AUTO_RESUME;
    _place();
}

void ShipPreviewWindow::View::_place() {
    // The bound of 1.45 lies just below a quarter turn (about 1.571), so the cosine stays above 0
    // and the camera can't tip over the top or the bottom.
    pitch = std::clamp(pitch, -MOST_PITCH, MOST_PITCH);
    zoom = std::clamp(zoom, ZOOM_MIN, ZOOM_MAX);
    // The direction has length 1. Yaw 0 and pitch 0 give (0, 0, 1); a negative pitch gives a
    // positive height.
    look({std::sin(yaw) * std::cos(pitch), -std::sin(pitch), std::cos(yaw) * std::cos(pitch)}, zoom);
}

void ShipPreviewWindow::View::_touch() {
    _idle = 0;
    _place();
}

void ShipPreviewWindow::View::control_input(InputEvent& event) {
    if (event.is_press(MouseButton::LEFT) || event.is_release(MouseButton::LEFT)) {
        // True for the press and false for the release, so one branch starts and ends the drag.
        _dragging = event.pressed;
    } else if (event.is_press(MouseButton::WHEEL_UP)) {
        zoom *= WHEEL_ZOOM;
    } else if (event.is_press(MouseButton::WHEEL_DOWN)) {
        zoom /= WHEEL_ZOOM;
    } else if (event.kind == InputKind::MOUSE_MOTION && _dragging) {
        yaw -= event.relative.x * DRAG_TURN;
        pitch += event.relative.y * DRAG_TURN;
    } else {
        // Leaves the event unused for others, such as motion without a drag, and doesn't restart
        // the idle time.
        return;
    }
    event.use();
    _touch();
}

bool ShipPreviewWindow::View::_pad(double delta) {
    if (!Gamepad::active || !Actions::has("gp_look_left")) return false;
    const Control* focused = view()->focused();
    // Several views can be on screen; only the one whose window has the focus follows the stick.
    if (!focused || !focused->is_inside(_window)) return false;
    const Vec2 stick = Actions::vector("gp_look_left", "gp_look_right", "gp_look_up", "gp_look_down");
    const double away =
        Actions::has("gp_mod_high") ? Actions::strength("gp_mod_mid") - Actions::strength("gp_mod_high") : 0;
    // Tiny deflections are ignored. Otherwise a stick that rests slightly off centre would count
    // as a touch in every frame and keep the hull from turning by itself.
    if (length(stick) < 0.01 && std::abs(away) < 0.05) return false;
    yaw -= stick.x * delta * 2.2;
    pitch += stick.y * delta * 1.6;
    // With exp(), two frames of half the length zoom as far as one whole frame, so the speed
    // doesn't depend on the frame rate.
    zoom *= std::exp(away * delta * 1.4);
    return true;
}

void ShipPreviewWindow::View::update(double delta) {
    if (hull().empty() || !shown()) return;
    const bool moved = _pad(delta);
    if (!Actions::is_down(MouseButton::LEFT)) _dragging = false; // it was released elsewhere
    // A held drag counts as a touch even without motion, so the hull doesn't start to turn under
    // the pointer.
    if (moved || _dragging) return _touch();
    _idle += delta;
    if (_idle < AUTO_RESUME || !turns) return;
    yaw += delta * AUTO_SPEED;
    // Not _touch(), which would set the idle time to 0 and stop the turning after one frame.
    _place();
}

// ---- the window

ShipPreviewWindow::ShipPreviewWindow(Hud& hud)
    : Window(hud), _subtitle(add_label(body, "", 12, C_DIM)), _view(body.add<View>(*this)) {
    title.set_custom_minimum({120, 0});
    _subtitle.set_wrap(Wrap::WORDS);
    _subtitle.set_custom_minimum({200, 0});

    auto& bar = body.add<Row>(8);
    // The member is named through this, since plain hud would mean the constructor's parameter,
    // which the lambda doesn't capture.
    add_button(bar, "Show Info", [this] { this->hud.info_page().show_item(hull_id); });
    add_button(bar, "Reset view", [this] { _view.reset_view(); });
    // Nothing to do on a change: update() reads turns in every frame.
    add_option(bar, "Auto-rotate", _view.turns, [] {});
    Label& hint = add_label(bar, "", 10, C_DIM);
    Controls::instance->prompt_label(hint, "Drag: orbit · Wheel: zoom\nPad: right stick · RT / LT");
    hint.set_text_align(Align::END);
    hint.expand = true;
}

static std::string about(const HullDef& hull) {
    std::string text;
    if (const std::string_view line = GameData::ship_line(hull.id); !line.empty())
        text = strf("%s  ·  ", GameData::SHIP_LINES[line].name);
    text += strf("H/M/L %d/%d/%d", hull.high, hull.mid, hull.low);
    // A hull without a price shows no price at all, rather than 0.
    return hull.price > 0 ? text + strf("  ·  %s", credits(hull.price)) : text;
}

void ShipPreviewWindow::show_hull(std::string_view id) {
    const HullDef* hull = GameData::SHIPS.find(id);
    // An unknown id leaves the window as it is, and closed if it was closed.
    if (!hull) return;
    // For the hull already shown the window is only opened, with its texts and camera untouched.
    if (id != hull_id) {
        hull_id = id;
        title.set_text(strf("%s  ·  %s", hull->name, hull->cls));
        title.set_tooltip(title.text());
        for (Control* part : std::initializer_list<Control*>{&title, &head}) part->show(); // on a phone, too
        _subtitle.set_text(about(*hull));
        _view.show_ship(id);
    }
    open();
}

std::string ShipPreviewWindow::_hull_for(const CompareEntry& subject) const {
    std::string id = item_of(game, subject);
    if (GameData::SHIPS.has(id)) return id;
    // The page of an NPC pilot is about the pilot, but the menu is about the ship, too.
    SpaceObject* object = hud.menu->subject.object;
    const Ship* ship = ok(object) && object->kind != ObjectKind::DRONE ? object->as_ship() : nullptr;
    return ship && GameData::SHIPS.has(ship->ship_id) ? ship->ship_id : "";
}

void ShipPreviewWindow::add_menu_items(const CompareEntry& subject) {
    const std::string hull = _hull_for(subject);
    // The entry is picked after this method has returned, so it keeps its own copy of the id.
    if (!hull.empty()) hud.menu->add_item("Preview", [this, hull] { show_hull(hull); });
}

} // namespace kt
