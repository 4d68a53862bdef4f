#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "screen/core/screen_part.h"
#include "screen/station/vendors.h"
#include "screen/station/walker.h"

namespace kt {

class Control;
class StationScene;
class ViewBox;
class WalkOverlay;

// A terminal or kiosk that the pilot can use.
struct InteriorTerminal {
    std::string name, desc;
    Vec3 pos; // where one stands to use it
    std::function<void()> act;
    std::string vendor; // the key of its kiosk; "" for a terminal
};

// The walk through the station while docked: along terminals that open its services, around the ship on its pad, and to
// the kiosks, where the market's rows can be bought. Its parts by theme: station_interior (getting up, sitting down and
// each frame), station_interior_input (mouse and keys), station_interior_touch, station_interior_services (what terminals
// do, and the way to a kiosk).
//
// Yaw 0 looks along -z, from the concourse towards the hangar and space.
class StationInterior : public ScreenPart {
public:
    static constexpr double WALK_SPEED = 4.2, RUN_SPEED = 8; // metres a second
    static constexpr double EYE = 1.62; // metres above the feet
    static constexpr double USE_RANGE = 1.7; // metres to where one stands to use something
    static constexpr double MOUSE_SENS = 0.0028; // radians a pixel
    static constexpr double PAD_LOOK = 2.6; // radians a second

    explicit StationInterior(Hud& hud);
    ~StationInterior() override;

    bool active = false; // the pilot is walking
    // Whoever walked last begins on foot at the next dock. This and `first_person` have a file of their own.
    bool prefers_walking = false;
    bool first_person = false;

    void toggle();
    void enter(); // does nothing in space and while the game is busy
    void leave(bool services = true); // to the station's window, or because the ship has left
    void walk_button(); // gets up, or goes back to the walk from the station's window
    void toggle_view(); // from behind the pilot, or through their eyes
    void look(const Vec2& turn); // radians to the right and down

    // ---- terminals, kiosks and the way there (station_interior_services.cpp)
    void use(); // what is in reach
    void open_service(std::string_view title); // by its name in the window bar
    void open_vendor(std::string_view key);
    void open_inventory();
    void open_missions();
    void open_map();
    void board_or_leave();
    void undock();

    // Kinds are those of the market's rows: "ammo", "own_ore".
    static std::string_view vendor_for(std::string_view kind) { return kt::vendor_for(kind); }
    bool at_vendor(std::string_view kind) const; // on foot, at the kiosk that sells it
    void waypoint_to(std::string_view kind, std::string_view id); // the player is told where to go
    void clear_waypoint();
    std::string waypoint, waypoint_item; // the kiosk that the waypoint leads to, and for which item; "" without one

    // ---- what the pad does; x to the right, y down, each from -1 to 1
    Vec2 pad_move{0}, pad_look{0};
    bool pad_run = false;

    // ---- where the pilot is
    const std::vector<InteriorTerminal>& terminals() const {
        return _terminals;
    } // kiosks last; empty before the first walk
    const InteriorTerminal* near_terminal() const; // in reach; null without one
    Vec2 place() const { return _body.at; } // across and along
    Vec3 camera_place() const;
    struct Route {
        Vec2 next; // the kiosk, or first the doorway
        double length; // metres of the whole way
        bool by_door;
    };
    Route waypoint_route() const;

protected:
    void left() override;
    void update(double delta) override;
    void fixed_update(double delta) override;
    void input(InputEvent& event, InputStage stage) override;

private:
    void _build();
    void _refresh_station();
    void _find_walls();
    void _place_at(const Vec2& place);
    void _spawn();
    void _save_cfg() const;
    void _hide_hud();
    void _show_market_rows() const;

    void _follow_windows();
    void _place_camera(double delta);
    void _find_terminal();
    void _show_texts();
    void _follow_waypoint();
    bool _is_open(const InteriorTerminal& terminal) const;
    int _nearest_terminal() const; // below 0 when none is in reach
    std::string _hint_text() const;

    bool _ui_open() const;
    void _capture(bool on);
    void _zoom(const InputEvent& wheel);
    void _on_captured(InputEvent& event);
    void _on_free_mouse(InputEvent& event);
    void _on_key(InputEvent& event);
    Vec2 _wanted_velocity() const;

    void _on_finger(InputEvent& event);
    void _on_tap(const Vec2& at);
    void _on_prompt(); // it was tapped: follows the waypoint, or uses what is in reach
    void _go_to_use(int terminal);
    void _stop_going();
    Vec2 _velocity_on_way() const;
    void _follow_way(double delta);

    void _open(const std::function<void()>& open);
    void _update_beacon();
    Vec2 _vendor_spot(std::string_view key) const;

    ViewBox* _box = nullptr; // made for the first walk, as is all that stands in it
    StationScene* _scene = nullptr;
    WalkOverlay* _overlay = nullptr;
    std::vector<InteriorTerminal> _terminals;
    int _near = -1;
    std::string _searched_for; // the kiosk that the market's filters were set for, there or on the way to it

    Walker _body;
    Vec2 _body_before{0}; // a fixed step ago
    std::vector<Bounds> _ship_parts; // of the ship on the pad, metre by metre
    std::vector<Bounds> _sight_walls; // what the camera doesn't go through, those among them
    double _yaw = 0, _pitch = -0.08; // radians, of the eye
    double _figure_yaw = 0;
    double _arm_len = 3.4, _arm = 0; // metres from the eye to the camera, as wanted and as it is
    double _lift = 0; // metres; the pad is higher than the floor
    std::vector<Vec2> _way; // corners still ahead of a pilot who was sent somewhere
    int _to_use = -1; // the terminal at its end; below 0 without one

    bool _captured = false, _want_capture = false, _rmb = false, _ui_was_open = false, _was_docked = false;
    bool _stands = false; // at a terminal's open window, though the keys that led there are still held
    bool _finger = false, _finger_moved = false; // it rests on the station
    Vec2 _finger_at{0}; // where it began
    std::vector<Ref<Control>> _hidden; // panels of the HUD that come back after the walk
    double _check_in = 0; // seconds until the station is looked at again
    std::string _station, _system, _hull;
    int _ship = 0;
};

} // namespace kt
