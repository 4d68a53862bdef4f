#pragma once

#include "sim/ship.h"

namespace kt {

enum class DroneOrder : uint8_t { IDLE, ENGAGE, MINE, RETURN }; // idle ones stay near their owner

// A ship that another one has launched and that obeys it: a drone, or a frigate of a carrier's flight. What its owner and
// the owner's other escorts shoot never harms it. It doesn't outlive its owner.
class Escort : public Ship {
public:
    Ref<Ship> owner_ship;
    DroneOrder order = DroneOrder::IDLE;
    Ref<SpaceObject> target; // to fight or to mine

    bool is_players() const { return owner_ship && owner_ship->is_player; }
    virtual void command(DroneOrder order, SpaceObject* target = nullptr);
    virtual std::string order_label() const = 0; // what it does, for the player to read

    // The object as a ship that this owner's escorts may be sent at, an enemy or not; null when it is none. They spare
    // their owner and each other, and the player's spare the whole fleet.
    static Ship* attackable(const Ship* owner, SpaceObject* object);

    Ship* controller() override { return owner_ship; }
    std::string type_label() const override;
    void take_damage(const Hit& hit) override;

protected:
    // Whose it is, in its type text: "yours", "Hive Mother's".
    virtual std::string _whose() const = 0;
    virtual std::string_view _reach_name() const = 0; // "drone", "flight": in "drone control range"

    bool _is_adrift() const { return !ok(owner_ship) || owner_ship->dead; }
    // Whether it gave up because the target has been out of its owner's control for too long. The player is told.
    bool _loses_contact(double seconds, double control_range);
    bool _flies_home(double landing_range); // true once it is there

private:
    double _out_of_range = 0; // seconds
};

} // namespace kt
