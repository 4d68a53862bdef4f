#pragma once

#include "game/fleet/escort.h"

namespace kt {

class Asteroid;
class Drones;

// A small unmanned ship from a drone bay; capital fighters are drones, too. Its one gun, beam or repairer is built in.
// The hull and the fit of its owner improve it as they were when it was launched.
class Drone : public Escort {
public:
    explicit Drone(Drones& manager);

    std::string drone_id; // in the catalogue
    const DroneDef* dd = nullptr; // set with the rest
    double timer; // seconds to its next shot, pulse, ore or repair

    void setup_drone(DroneRef drone, Ship& owner);
    DroneRole role() const;
    void command(DroneOrder order, SpaceObject* target = nullptr) override;
    std::string order_label() const override;

    double max_speed() const override { return Ship::max_speed() * _transit; }
    void update(double delta) override;
    void die(Ship* killer) override;

protected:
    std::string _whose() const override;
    std::string_view _reach_name() const override { return "drone"; }

private:
    static bool _needs_repair(const Ship& ship);
    void _think(double delta);
    void _guard();
    void _fight(Ship& enemy);
    void _shoot(Ship& enemy, double away);
    void _mine(Asteroid& rock);
    long long _deliver(const Asteroid& rock, long long units); // returns how many found a taker
    void _drop_beam();

    Drones& _manager;
    HullDef _hull; // what it is as a ship
    std::string _class; // to which the hull points
    double _damage = 0, _optimal = 0, _falloff = 0, _tracking = 0;
    double _yield = 0; // m3 a cycle
    double _repair = 0; // armor a cycle
    double _reach = 1; // factor by which the owner's size stretches distances
    double _transit = 1; // on long ways it flies faster
    Ref<BeamFX> _beam; // while it mines
};

} // namespace kt
