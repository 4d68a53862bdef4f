/*
 * Lets the pilot walk through a station while docked, and swaps the space view and most of the HUD
 * for a 3D scene in a box. enter() builds that scene on the first walk, and leave() brings back
 * what was hidden. fixed_update() moves the body in fixed steps; update() then draws between two
 * steps, places the camera, finds the terminal in reach and renews the texts. Twice a second
 * update() checks for another station or ship, and a change rebuilds the walls that body and
 * camera share.
 */
#include "screen/station/station_interior.h"

#include <nlohmann/json.hpp>

#include "engine/app.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/trade.h"
#include "screen/hud.h"
#include "screen/hud/brackets.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/pad/gamepad.h"
#include "screen/station/pilot_figure.h"
#include "screen/station/station_rooms.h"
#include "screen/station/station_scene.h"
#include "screen/station/station_stands.h"
#include "screen/station/walk_overlay.h"
#include "screen/window_layout.h"
#include "screen/windows/market_window.h"
#include "screen/windows/station_panel.h"
#include "sim/space_sky.h"

namespace kt {

static constexpr std::string_view SETTINGS = "station_interior.cfg", SECTION = "interior";
// Across and along the station, so the second number is z in the world. The second place is the
// fallback for a pilot who no longer fits where they stood.
static constexpr Vec2 SPAWN{0, 6}, BEFORE_PAD{0, -17};
// Counted from the floor, so the pad that the pilot stands on is part of it.
static constexpr double HEADROOM = PAD_HEIGHT + Walker::HEIGHT + 0.2; // below a ship that bobs
static constexpr double PROBE = 0.2; // metres that the camera keeps from walls
static constexpr Vec3 SHOULDER{0.55, 0.3, 0}; // from the eye to where the camera's arm begins
static constexpr double NEAREST = 0.6; // metres of that arm; on a shorter one the pilot's helmet would fill the picture

StationInterior::StationInterior(Hud& hud) : ScreenPart(hud) {
    name = "StationInterior";
    const Settings settings(SETTINGS);
    prefers_walking = settings.flag(SECTION, "prefer", false);
    first_person = settings.flag(SECTION, "first_person", false);
    set_updating();
    set_fixed_updating();
    listen(InputStage::POINTER);
    listen(InputStage::GAME);
    // Passing false keeps prefers_walking as it is, so the next dock begins on foot again.
    game.fleet->leaving.connect(this, [this] { leave(false); });
    if (Renderer::instance()) prepare_rooms();
}

StationInterior::~StationInterior() = default;

// The view outlives the game: the next character may be in space.
void StationInterior::left() {
    if (active) view()->shows_world = true;
    ScreenPart::left();
}

// toggle_view(), enter() and leave() call this right after they change a flag, so nothing is left
// to save at the end.
void StationInterior::_save_cfg() const {
    Settings settings(SETTINGS);
    settings.set(SECTION, "prefer", prefers_walking);
    settings.set(SECTION, "first_person", first_person);
    settings.save();
}

// ---- getting up and sitting down

void StationInterior::toggle() {
    if (active)
        leave();
    else
        enter();
}

// On foot it is enough to close the station window: _follow_windows() sees in the next frame that
// no window is open and takes the pointer back if the walk had it before.
void StationInterior::walk_button() {
    if (!active) return enter();
    hud.window<StationPanel>().close();
}

void StationInterior::toggle_view() {
    first_person = !first_person;
    _save_cfg();
}

void StationInterior::enter() {
    // update() calls this with a delay, so the state is checked here again and not just by the
    // caller.
    if (active || !game.is_docked() || game.busy()) return;
    if (!_scene) _build();
    // Set before the market's rows are renewed, since at_vendor() is false for a pilot who isn't
    // walking.
    active = prefers_walking = true;
    _save_cfg();
    _show_market_rows();
    _refresh_station();
    _box->show();
    _overlay->show();
    view()->shows_world = false;
    if (auto* panel = hud.opened<StationPanel>()) panel->minimize();
    if (!waypoint.empty())
        for (Window* window : hud.open_windows()) window->minimize(); // they would hide the way
    _hide_hud();
    // Forgets the windows of an earlier walk; otherwise _follow_windows() could take them for
    // windows that were closed just now.
    _ui_was_open = false;
    // Captures even if windows are still open. In that case the next _follow_windows() frees the
    // pointer and sets _want_capture, so it is taken again once the last window closes.
    if (!Gamepad::active) _capture(true);
    game.msg(hud.on_phone
                 ? "Walking the station: tap where to go, or what to use"
                 : strf("Walking the station: {@walk_fwd} move, {@use} at a terminal, {@%s} for the station window",
                        Gamepad::active ? "gp_back" : "walk_toggle"),
             MsgColor::INFO);
}

// With services the player chose to sit down: the preference for walking is dropped and the
// station window opens. Without, the ship is on its way out and both are left alone. A second call
// does nothing, so the fleet's signal and update() may both ask for it.
void StationInterior::leave(bool services) {
    if (!active) return;
    active = false;
    _show_market_rows();
    if (services) {
        prefers_walking = false;
        _save_cfg();
    }
    _capture(false);
    _rmb = _finger = false;
    _stop_going();
    _box->hide();
    _overlay->hide();
    view()->shows_world = true;
    // The exchange empties the list first, so the next walk starts with none. HUD layout comes
    // after this loop because it has to see the panels that are back.
    for (const Ref<Control>& panel : std::exchange(_hidden, {}))
        if (panel) panel->show();
    hud.window_layout->fit_hud();
    if (!services || !game.is_docked()) return;
    hud.window<StationPanel>().open();
}

void StationInterior::_hide_hud() {
    std::vector<Control*> panels = hud.hud_panels;
    panels.insert(panels.end(), {hud.target_strip, hud.brackets});
    for (Control* panel : panels) {
        // Panels that are hidden already are not noted, or leave() would show what was never
        // visible. The location panel stays, as the walk's title is placed beside it.
        if (!panel->visible() || panel == hud.location) continue;
        panel->hide();
        _hidden.emplace_back(panel);
    }
    hud.window_layout->fit_hud(); // the feed makes room for the pilot
}

// ---- the scene

void StationInterior::_build() {
    const bool fine = !hud.on_phone && Renderer::instance() && !Renderer::instance()->in_software();
    _box = &add<ViewBox>();
    _box->fill_parent();
    _box->mouse = MouseFilter::IGNORE;
    _box->hide();
    View& inner = _box->inner();
    // With a world of its own the station doesn't mix with space, which the main view merely stops
    // showing.
    inner.give_own_world();
    inner.samples = view()->samples;
    _scene = &inner.add<StationScene>(fine);
    _overlay = &add<WalkOverlay>(*this, _scene->camera, hud.on_phone);
    _overlay->hide();
    _overlay->prompt_tapped.connect(this, [this] { _on_prompt(); });
    _overlay->left.connect(this, [this] { leave(); });

    // Terminals keep the order of the stands. The scene's highlights use the same index, and
    // _refresh_station() expects the market at index 0. Each action holds a reference to its
    // stand, so the list of stands must outlive the terminals.
    for (const StandDef& stand : station_stands()) {
        const auto act = [this, &stand] {
            if (!stand.vendor.empty()) return open_vendor(stand.vendor);
            if (stand.use) return stand.use(*this);
            open_service(stand.service);
        };
        _terminals.push_back({std::string(stand.title), std::string(stand.description),
                              stand.place.in_front(STAND_SPOT), act, std::string(stand.vendor)});
    }
    _spawn();
    // A waypoint may have been set before there was a scene; its beacon can be shown only now.
    _update_beacon();
}

void StationInterior::_place_at(const Vec2& place) {
    _body.place(place);
    // Without this the camera would glide from the old place to the new one during the next step.
    _body_before = place;
    _stop_going();
}

void StationInterior::_spawn() {
    _place_at(SPAWN);
    _yaw = _figure_yaw = 0;
    // A little below the horizon, about 3 degrees.
    _pitch = -0.05;
}

// Looks whether the pilot is somewhere else now, or has another ship.
void StationInterior::_refresh_station() {
    // The remembered names are empty before the first walk, so both station and ship count as
    // changed then.
    const bool elsewhere = _station != game.pilot.station || _system != game.pilot.system;
    const bool other_ship = _hull != game.flown().type || _ship != game.pilot.ship;
    if (!elsewhere && !other_ship) return;
    if (elsewhere) {
        _station = game.pilot.station;
        _system = game.pilot.system;
        const bool market = !game.trade.at_structure();
        _terminals[0].desc = market ? "Buy and sell" : "Structure overview";
        // Space may have no 3D world; the scene is then given no sky.
        const World3D* space = World3D::of(game.star_system.sky);
        _scene->show_station(_station, market, space ? space->environment.sky : nullptr);
        _overlay->set_title(strf("%s  ·  %s", _station, _system));
        _spawn();
    }
    if (other_ship) {
        _hull = game.flown().type;
        _ship = game.pilot.ship;
        _scene->show_ship(GameData::SHIPS.find(_hull));
    }
    // Needed after either change: kiosks are solid only outside players' structures, and the
    // ship's parts depend on its hull. The check of whether the pilot fits must follow, because it
    // tests against these new walls.
    _find_walls();
    if (!_body.fits()) _place_at(BEFORE_PAD); // a larger ship is there now
}

// Fills two lists: what stops the body, and what stops the camera. The order matters. Rooms and
// stands go to both, while the plinth and the finer boxes of the ship are added for the camera
// after the body has taken its share.
void StationInterior::_find_walls() {
    _sight_walls.clear();
    for (const RoomBox& box : room_boxes())
        if (box.use & RoomBox::SOLID) _sight_walls.push_back(box.box);
    for (const StandDef& stand : station_stands())
        if (stand.vendor.empty() || !game.trade.at_structure()) _sight_walls.push_back(stand.place.turned(STAND_SOLID));
    _body.walls = boxes_around(_scene->ship_faces(), {8, 1}, HEADROOM);
    // Takes what crosses the space between floor and head. A lintel that begins at Walker::HEIGHT
    // or above doesn't stop the pilot, but it still stops the camera.
    for (const Bounds& wall : _sight_walls)
        if (wall.min.y < Walker::HEIGHT && wall.max.y > 0) _body.walls.push_back(wall);
    _body.discs = {{PLINTH, PLINTH_FOOT}};
    const Vec3 plinth(PLINTH.x, 0, PLINTH.y), half(PLINTH_TOP, 0, PLINTH_TOP);
    _sight_walls.push_back({plinth - half, plinth + half + UP * PLINTH_HEIGHT});
    _ship_parts = boxes_around(_scene->ship_faces(), {1, 1}, HANGAR_H);
    _sight_walls.insert(_sight_walls.end(), _ship_parts.begin(), _ship_parts.end());
}

// ---- each frame

void StationInterior::update(double delta) {
    // True for the one frame in which docking is first seen. It is tracked while nobody walks too,
    // or the walk couldn't begin by itself.
    const bool docks = game.is_docked() && !_was_docked;
    _was_docked = game.is_docked();
    if (docks && prefers_walking && !active) call_later([this] { enter(); });
    if (active && !game.is_docked()) leave(false);
    // There is no kiosk to lead to in space or in a player's structure.
    if (!waypoint.empty() && (!game.is_docked() || game.trade.at_structure())) clear_waypoint();
    if (!active) return;

    _check_in -= delta;
    if (_check_in <= 0) {
        _check_in = 0.5;
        _refresh_station();
    }
    // Comes first because _show_texts() reads the _ui_was_open that it sets. Likewise
    // _find_terminal() has to run before the prompt is written.
    _follow_windows();
    // A stick gives a speed, unlike the mouse, which gives a distance; hence the delta. Pushed
    // fully, it turns the pilot halfway round in about 1.2 seconds.
    if (Gamepad::active) look(pad_look * PAD_LOOK * delta);
    _place_camera(delta);
    _find_terminal();
    _follow_way(delta);
    _show_texts();
    _scene->animate(delta);
    _follow_waypoint();
}

// The pointer is free while a window is open.
void StationInterior::_follow_windows() {
    if (_captured && !App::instance()->pointer_captured()) _captured = false; // another window has it
    const bool open = _ui_open();
    // Once the last window is closed, keys that are still held move the pilot again.
    _stands &= open;
    if (open && _captured) {
        _capture(false);
        _want_capture = true;
    } else if (!open && _ui_was_open && _want_capture && !Gamepad::active) {
        _capture(true);
    }
    if (Gamepad::active) _captured = false;
    _ui_was_open = open;
}

void StationInterior::_place_camera(double delta) {
    // Fixed steps and frames don't coincide, so the place is blended from the last two steps.
    // Halfway between z 4.0 and z 4.1 the pilot is drawn at 4.05.
    const Vec2 at = lerp(Vec3(_body_before, 0), Vec3(_body.at, 0), tree()->between_steps());
    // Eases the height, so stepping onto the pad doesn't jolt the eye. The exponent makes it
    // independent of the frame rate; at 60 frames a second about 22% of the gap closes in a frame.
    _lift += (ground_height(at) - _lift) * (1 - std::exp(-15 * delta));
    const Vec3 feet(at.x, _lift, at.y), eye = feet + UP * EYE;
    // Pitch is applied first and yaw around the world's up after it, which keeps the horizon
    // level.
    const Quat turn = glm::angleAxis(_yaw, UP) * glm::angleAxis(_pitch, Vec3(1, 0, 0));
    Camera& camera = _scene->camera;
    camera.set_orientation(turn);
    _scene->pilot.set_visible(!first_person && _arm > NEAREST);
    _scene->place_pilot(feet, _figure_yaw);
    if (first_person) {
        // Back in third person the camera then starts near the eye and draws out gently.
        _arm = 0;
        return camera.set_position(eye);
    }
    // First aside, then back: beside a wall the arm begins in front of it.
    const Vec3 aside = turn * SHOULDER, back = turn * Vec3(0, 0, _arm_len);
    const Vec3 shoulder = eye + aside * free_way(_sight_walls, eye, aside, PROBE);
    const double room = _arm_len * free_way(_sight_walls, shoulder, back, PROBE);
    // With 3.4 m wanted and a wall that leaves 1.7, the arm is 1.7 in the same frame, so the
    // camera doesn't show the far side of the wall. When the wall is gone, a frame at 60 a second
    // brings it to about 1.91.
    _arm = std::min(room, _arm + (room - _arm) * (1 - std::exp(-8 * delta))); // in at once, out gently
    camera.set_position(shoulder + turn * Vec3(0, 0, _arm));
}

Vec3 StationInterior::camera_place() const { return _scene ? _scene->camera.position() : Vec3(0); }

// Nobody sells anything in a player's structure.
bool StationInterior::_is_open(const InteriorTerminal& terminal) const {
    return terminal.vendor.empty() || !game.trade.at_structure();
}

// Measures from the floor, whatever the height of the ground under the pilot. Exactly USE_RANGE is
// out of reach, and of two equally near terminals the earlier one wins.
int StationInterior::_nearest_terminal() const {
    int found = -1;
    double best = USE_RANGE;
    for (size_t i = 0; i < _terminals.size(); ++i) {
        if (!_is_open(_terminals[i])) continue;
        const double away = distance(_terminals[i].pos, Vec3(_body.at.x, 0, _body.at.y));
        if (away < best) best = away, found = static_cast<int>(i);
    }
    return found;
}

const InteriorTerminal* StationInterior::near_terminal() const {
    return _near < 0 ? nullptr : &_terminals[static_cast<size_t>(_near)];
}

void StationInterior::_find_terminal() {
    const int nearest = _nearest_terminal();
    // Going on only after a change spares the market from being renewed in every frame.
    if (nearest == _near) return;
    if (_near >= 0) _scene->highlight(static_cast<size_t>(_near), false);
    _near = nearest;
    if (_near >= 0) _scene->highlight(static_cast<size_t>(_near), true);
    _show_market_rows(); // what can be bought depends on the kiosk
}

void StationInterior::_show_market_rows() const {
    if (auto* market = hud.opened<StationMarket>()) market->renew();
}

std::string StationInterior::_hint_text() const {
    if (hud.on_phone) return "Tap where to go, or what to use  ·  Drag to look around";
    if (Gamepad::active)
        return "{@walk_fwd} move · {@gp_look_up} look · {@run} run · {@use} use · {@camera_view} camera · "
               "{@gp_back} station window · {@gp_menu} menu";
    return strf("{@walk_fwd}{@walk_left}{@walk_back}{@walk_right} move · {@run} run · %s · {@use} use · "
                "{@camera_view} camera · {@walk_toggle} station window · {@undock} undock",
                _captured ? "{@deselect} free cursor" : "Click to look (or hold right mouse)");
}

void StationInterior::_show_texts() {
    std::string prompt;
    // On a phone the waypoint goes before a terminal in reach, as a tap on the prompt follows it.
    if (hud.on_phone && !waypoint.empty() && !_ui_was_open) {
        // No check for null: waypoint_to() takes the key from a row that find_vendor() has found.
        prompt = strf("Walk to %s", find_vendor(waypoint)->title);
    } else if (const InteriorTerminal* near = near_terminal(); near && !_ui_was_open) {
        std::string what = near->desc;
        // Must match the title of the stand, or the ramp shows its plain description.
        if (near->name == "BOARDING RAMP")
            what = strf("%s your %s", game.ships.aboard ? "Leave" : "Board", Ships::label(game.flown()));
        prompt = strf("%s%s  ·  %s", hud.on_phone ? "" : "{@use}   ", near->name, what);
    }
    _overlay->set_prompt(prompt);
    _overlay->set_hints(_hint_text());
    if (hud.on_phone)
        _overlay->set_visible(hud.open_windows().empty()); // it would look out from behind them
    else
        _overlay->keep_title_beside(*hud.location);
    // Marks the middle of the view for the pilot's own eyes, and not while a free mouse pointer is
    // there.
    _overlay->show_dot(first_person && (_captured || Gamepad::active));
}

void StationInterior::fixed_update(double delta) {
    if (!active) return;
    _body_before = _body.at;
    Vec2 wanted = _wanted_velocity();
    // Letting go of the keys ends the standing still, so the next press walks even with the window
    // open.
    _stands &= wanted != Vec2(0);
    // Keys that count take the pilot off the way they were sent on; otherwise that way sets the
    // velocity.
    if (_stands || wanted == Vec2(0))
        wanted = _velocity_on_way();
    else
        _stop_going();
    _body.step(wanted, delta);
    if (length(wanted) > 0.1) {
        // Yaw 0 faces -z, hence the minus signs. The remainder picks the shorter turn: from 3.0 to
        // -3.0 radians it is 0.28 and not -6.
        const double off = std::remainder(std::atan2(-wanted.x, -wanted.y) - _figure_yaw, TAU);
        _figure_yaw += off * (1 - std::exp(-12 * delta));
    }
    // Uses the velocity that the body has after the step, not the one asked for.
    _scene->pilot.walk(length(_body.velocity), delta);
}

} // namespace kt
