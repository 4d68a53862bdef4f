#pragma once

#include "game/fleet/escort.h"

namespace kt {

class Flights;
struct ShipRecord;

// A frigate of a carrier's flight, in space. It flies itself: it guards the carrier, fights what it is sent at, mends its
// friends and comes home. The carrier makes it tougher, faster and stronger, and lets it see and shoot as far as a ship
// of the carrier's own size.
class FlightFrigate : public Escort {
public:
    explicit FlightFrigate(Flights& flights);

    int slot = -1; // in the carrier's flight hangar

    // As it would fly from such a carrier: for its numbers alone, it never joins the world.
    void configure(HullRef hull, const Fit& fit, HullRef carrier);
    void setup_frigate(const ShipRecord& entry, Ship& carrier, int slot);
    void command(DroneOrder order, SpaceObject* target = nullptr) override;
    std::string order_label() const override;

    double module_stat(ModuleRef module, Stat stat) const override;
    double lock_range() const override { return Ship::lock_range() * _range; }
    double max_speed() const override { return Ship::max_speed() * _speed; }
    void update(double delta) override;
    void die(Ship* killer) override;

protected:
    std::string _whose() const override;
    std::string_view _reach_name() const override { return "flight"; }

private:
    void _refit() override;
    void _borrow(HullRef hull, HullRef carrier);
    void _think();
    void _fight(Ship& enemy);
    void _guard();
    void _mend_friends();

    Flights& _flights;
    double _damage = 1, _toughness = 1, _speed = 1, _range = 1; // factors that the carrier lends it
    double _think_t; // seconds to its next thought
};

} // namespace kt
