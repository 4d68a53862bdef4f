#pragma once

#include "game/pilot.h"
#include "sim/ship.h"

namespace kt {

class Asteroid;
enum class FleetFocus : uint8_t;
class Fleet;
struct OwnedShip;

// The ship of one of the player's pilots, in space in the player's system. It obeys the pilot's orders by itself:
// follows, assists, mines or waits, and always defends itself. Nobody on the player's side harms it.
class FleetShip : public Ship {
public:
    FleetShip(Fleet& fleet, int pilot_id);

    const int pilot_id; // the ship may outlast the pilot's record until the end of a frame
    bool steered = false; // somebody else writes its steering: the pilot only shoots
    // Shot before all others while it is within reach, whatever the orders. Whoever calls it also runs the drive.
    Ref<Ship> called;

    void setup_fleet_ship(const Pilot& pilot, const OwnedShip& ship);
    void refocus() { _refocus_in = 0; } // the pilot picks another foe at once

    // What a pilot weighs before choosing a foe.
    struct Foe {
        double away; // between the surfaces
        double points; // shield, armor and hull together
        double mass;
        bool has_ewar;
    };
    static double foe_score(FleetFocus focus, const Foe& foe); // the highest is chosen

    std::string type_label() const override;
    void update(double delta) override;
    void take_damage(const Hit& hit) override;
    void die(Ship* killer) override;

private:
    void _finish_mining(ModuleState& module) override;
    void _think(Pilot& pilot);
    bool _follow_warp(const Pilot& pilot, const Ship& leader); // true while the leader aligns or warps
    bool _is_armed() const; // who isn't goes on with their orders under fire
    Ship* _enemy(SpaceObject* object) const; // null unless it is hostile and within reach
    Ship* _choose_foe(const Pilot& pilot, const Ship* leader);
    Ship* _choose_by(FleetFocus focus) const;
    std::vector<Ship*> _attackers() const; // of the fleet, each once
    void _fight(const Pilot& pilot, Ship& foe);
    void _rest(const Pilot& pilot);
    bool _mine(Pilot& pilot); // false when there is nothing to mine, or no room for it
    Asteroid* _rock() const;

    Fleet& _fleet;
    double _think_in; // seconds
    double _refocus_in = 0; // seconds for which a foe stays chosen
    bool _has_no_rock = false; // to mine; the player has been told
    Ref<Ship> _foe;
    Ref<SpaceObject> _followed; // where the leader's warp goes that this ship has answered
};

} // namespace kt
