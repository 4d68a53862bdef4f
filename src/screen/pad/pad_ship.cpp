/*
 * Turns the buttons and sticks of a pad into orders for the ship, the camera, the windows or the
 * walker in a station. press_chord handles buttons while a trigger is held and tells whether it
 * used up the press; press handles plain buttons. Shoulder buttons are noted in _held when pressed
 * and act on release, so anything done in between can turn them into modifiers. Most ship orders
 * work on the game's current selection, which _cycle_selection moves through the rows of the
 * overview.
 */
#include "screen/pad/pad_ship.h"

#include <algorithm>

#include "engine/scene/actions.h"
#include "engine/ui/column_list.h"
#include "engine/ui/popup_menu.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/overview.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/keys/controls.h"
#include "screen/object_menus.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_focus.h"
#include "screen/ship_menus.h"
#include "screen/station/station_interior.h"
#include "sim/ship.h"

namespace kt {

static constexpr double TRIGGER_HELD = 0.5; // of its way behind the dead zone
static constexpr double STEERS = 0.35, RESEND = 0.25, TURNED = 0.08; // deflection, seconds, radians
static constexpr double LOOK_SPEED = 420; // a full push turns the camera like a drag of so many pixels a second
static constexpr double ZOOMS = 0.25, ZOOM_SPEED = 2.5;
static constexpr double MENU_EDGE = 20;
static constexpr Vec2 MENU_ROOM{220, 260};

static SpaceGame& game() { return *Gamepad::game(); }
static Hud& hud() { return Gamepad::hud(); }

// Gives null also for a selected object that is no longer valid, so callers need just one test.
static SpaceObject* selection() {
    return ok(game().ship_orders.selected) ? game().ship_orders.selected.get() : nullptr;
}

// ---- module slots and weapon groups

std::optional<Slot> PadShip::slots_held(bool left, bool right) {
    // Both triggers have to be tested first, or the pair would be taken for the right one alone.
    if (left && right) return Slot::LOW;
    if (right) return Slot::HIGH;
    return left ? std::optional(Slot::MID) : std::nullopt;
}

std::optional<Slot> PadShip::slots_held() {
    return slots_held(Actions::strength("gp_mod_mid") > TRIGGER_HELD, Actions::strength("gp_mod_high") > TRIGGER_HELD);
}

PadShip::Chord PadShip::chord(SpaceGame& game, Slot type, int button) {
    if (type != Slot::HIGH || !WeaponGroups::any_groups(game)) return {.slot = game.ship_orders.slot_of(type, button)};
    // Buttons count from 0 but groups from 1, because group 0 means that the chord has none.
    if (button < WeaponGroups::COUNT) return {.group = button + 1};
    const std::vector<int> others = WeaponGroups::ungrouped(game);
    // The buttons after the groups work the weapons outside any group: button COUNT gets the first
    // of them, COUNT + 1 the second. Once they run out, the slot is -1. The button is at least
    // COUNT here, so the cast never sees a negative number.
    const auto number = static_cast<size_t>(button - WeaponGroups::COUNT);
    return {.slot = number < others.size() ? others[number] : -1};
}

bool PadShip::press_chord(std::string_view action) {
    const std::optional<Slot> slots = slots_held();
    // Tested before the lookup in QUICK, so with the right trigger alone this button always means
    // siege mode and never a slot.
    if (slots == Slot::HIGH && action == "gp_stop") return game().ship_orders.toggle_siege(), true;
    const auto button = std::ranges::find(Controls::QUICK, action);
    if (!slots || button == Controls::QUICK.end()) return false;
    if (!game().can_command()) return true;
    // A button's number is its place in Controls::QUICK, and the slot list on the screen counts
    // the same way.
    const auto [group, slot] = chord(game(), *slots, static_cast<int>(button - Controls::QUICK.begin()));
    if (group)
        WeaponGroups::fire(game(), group);
    else if (slot >= 0)
        game().ship_orders.toggle_module(slot);
    return true;
}

// ---- buttons

void PadShip::press(std::string_view action) {
    SpaceGame& g = game();
    // While walking, shoulder buttons are not noted in _held, so letting them go selects nothing.
    if (hud().interior->active) return _walk(action);
    if (action == "gp_confirm") {
        _confirm();
    } else if (action == "gp_back") {
        // One press does one thing: the front window closes first, and the selection is dropped
        // when there was none to close.
        if (!Gamepad::instance->focus->close_front()) g.ship_orders.selected = nullptr;
    } else if (action == "gp_secondary") {
        if (_use_shoulders()) return hud().dps_meter->toggle();
        if (g.is_docked()) return Gamepad::instance->focus->next_window();
        g.ship_orders.cycle_target();
        // The selection follows the new target, so that the next order goes to the ship just aimed
        // at.
        if (ok(g.player) && ok(g.player->active_target)) g.ship_orders.select(g.player->active_target);
    } else if (action == "gp_context") {
        if (_use_shoulders()) return hud().tactical->toggle();
        _open_menu();
    } else if (action == "gp_prev" || action == "gp_next") {
        _held.push_back({std::string(action), false});
    } else if (action == "gp_stop") {
        g.ship_orders.stop();
    } else {
        _order(action);
    }
}

void PadShip::_walk(std::string_view action) {
    StationInterior& interior = *hud().interior;
    if (action == "gp_confirm") interior.use();
    if (action == "gp_secondary") interior.toggle_view();
    if (action == "gp_stop") interior.pad_run = !interior.pad_run;
    if (action == "gp_context") _open_menu();
    // A window in front is closed first; a further press then leaves the interior.
    if (action == "gp_back" && !Gamepad::instance->focus->close_front()) interior.leave();
}

void PadShip::_confirm() {
    SpaceObject* object = selection();
    // With nothing selected, this picks the first row of the overview instead of locking.
    if (!object) return _cycle_selection(1);
    // Locking is the fallback for when aim_at reports that it did not take the object.
    if (!game().ship_orders.aim_at(object)) game().ship_orders.lock(object);
}

void PadShip::_order(std::string_view direction) {
    SpaceGame& g = game();
    if (g.is_docked()) return Gamepad::instance->focus->next_window();
    SpaceObject* object = selection();
    if (!object) return g.msg("Select something first {@gp_prev} {@gp_next}", MsgColor::WARNING);
    if (direction == "gp_up") g.ship_orders.approach(object);
    if (direction == "gp_left") g.ship_orders.orbit(object);
    if (direction == "gp_right") g.ship_orders.use(object);
    if (direction == "gp_down") g.ship_orders.warp(object);
}

bool PadShip::_use_shoulders() {
    // With both shoulders down both are marked, so neither changes the selection when it is let
    // go.
    for (Shoulder& shoulder : _held) shoulder.used = true;
    return !_held.empty();
}

bool PadShip::release_shoulder(std::string_view action) {
    const auto held = std::ranges::find(_held, action, &Shoulder::action);
    // Also the case after release() has forgotten the button: its later release then does nothing.
    if (held == _held.end()) return false;
    // Read before the erase, which makes the iterator invalid.
    const bool used = held->used;
    _held.erase(held);
    if (!used) _cycle_selection(action == "gp_next" ? 1 : -1);
    return true;
}

void PadShip::release() { _held.clear(); }

void PadShip::_cycle_selection(int step) {
    SpaceGame& g = game();
    if (g.is_docked()) return Gamepad::instance->focus->next_window();
    std::vector<SpaceObject*> objects;
    // Rows that stand for no valid space object are passed over, so the indices below count
    // objects, not rows.
    for (const auto& row : hud().overview_list->rows())
        if (Node* node = row->object; node && ok(node->as<SpaceObject>())) objects.push_back(node->as<SpaceObject>());
    if (objects.empty()) return;
    const int count = static_cast<int>(objects.size());
    const int now = static_cast<int>(std::ranges::find(objects, selection()) - objects.begin());
    // A missing selection is found at count: stepping forward then starts at the first object,
    // backward at the last. Otherwise it wraps: with five objects, -1 from 0 gives (0 - 1 + 5) % 5
    // = 4, and +1 from 4 gives 0.
    const int next = now == count ? (step > 0 ? 0 : count - 1) : (now + step + count) % count;
    g.ship_orders.select(objects[static_cast<size_t>(next)]);
    // The overview takes over the new selection first, so that the row scrolled to is the new one.
    hud().overview->refresh();
    if (const ListRow* row = hud().overview_list->selected()) hud().overview_list->scroll_to(*row);
}

void PadShip::_open_menu() {
    SpaceGame& g = game();
    const Vec2 screen = hud().size();
    SpaceObject* object = g.is_docked() ? nullptr : selection();
    if (!object) {
        open_ship_menu(hud());
        if (hud().menu->visible()) hud().menu->open(screen / 2.0); // instead of at the hidden pointer
        return;
    }
    const Camera& camera = g.camera_rig->camera;
    const Vec3 place = object->global_position();
    // A point behind the camera has no sensible place on the screen, so the middle serves. Others
    // are clamped to leave room for the menu: on 1280 by 800, an object at (1200, 700) opens it at
    // (1060, 540).
    const Vec2 at = camera.is_behind(place) ? screen / 2.0
                                            : glm::clamp(camera.to_canvas(place), Vec2(MENU_EDGE), screen - MENU_ROOM);
    open_object_menu(hud(), object, at);
}

// ---- sticks

// A push flies where the camera looks, at once on a turn and else now and then: the ship keeps its last direction.
void PadShip::steer(const Vec2& stick, double delta) {
    _resend_in -= delta;
    if (length(stick) < STEERS) {
        // Letting the stick go ends the push, so the next one may report a refusal again.
        _was_refused = false;
        return;
    }
    SpaceGame& g = game();
    if (!g.can_command() || g.player->nav == Nav::WARPING) return;
    const Camera& camera = g.camera_rig->camera;
    const Vec3 ahead = camera.ray_direction(hud().size() / 2.0);
    // Up on the stick is negative y, hence the minus: (0, -1) flies straight ahead and (1, 0) to
    // the camera's right. Normalizing drops how far the stick is pushed.
    const Vec3 way = normalized(ahead * -stick.y + camera.right_axis() * stick.x);
    // Both are unit vectors, so their dot product is the cosine of the angle between them. Within
    // 0.25 seconds, a turn of less than 0.08 radians, about 4.6 degrees, is not sent.
    if (_resend_in > 0 && dot(way, _sent) > std::cos(TURNED)) return;
    const bool refused{g.ship_orders.steer_refusal()};
    const bool told = refused && _was_refused; // once a push is enough
    _was_refused = refused;
    _sent = way;
    _resend_in = RESEND;
    // The first refused order of a push still goes out; repeats are held back until the refusal
    // ends or the stick is let go.
    if (!told) g.ship_orders.fly_towards(way);
}

void PadShip::look(const Vec2& stick, double delta) {
    CameraRig& rig = *game().camera_rig;
    if (_held.empty()) {
        if (stick != Vec2(0)) rig.rotate_by(stick * LOOK_SPEED * delta);
    } else if (std::abs(stick.y) > ZOOMS) {
        // The exponential makes the zoom independent of the frame rate: two frames of 0.01 seconds
        // multiply to the same factor as one of 0.02.
        rig.zoom(std::exp(stick.y * delta * ZOOM_SPEED));
        // Having zoomed, the shoulder no longer selects on release.
        _use_shoulders();
    }
}

} // namespace kt
