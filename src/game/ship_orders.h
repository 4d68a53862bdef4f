#pragma once

#include "data/vocab.h"
#include "engine/base/math.h"
#include "engine/scene/ref.h"
#include "sim/refusal.h"

namespace kt {

enum class Nav : uint8_t;
class SpaceGame;
class SpaceObject;

// What the ship does as soon as it is near enough to an object. There is at most one.
struct PendingAction {
    enum Type { NONE, DOCK, JUMP, LOOT } type = NONE;
    Ref<SpaceObject> object;
};

// What the player orders the flown ship to do in space. Orders that come while docked or busy are ignored without a
// word. When any other can't be carried out, or is about no object, the player is told why.
class ShipOrders {
public:
    explicit ShipOrders(SpaceGame& game) : _game(game) {}

    static constexpr double ACTION_RANGE = 250; // between surfaces; the pending action fires within it

    Ref<SpaceObject> selected;
    PendingAction pending;

    void select(SpaceObject* object);
    void drop(); // what is selected and pending
    Refusal command_refusal() const; // while docked or busy

    // ---- steering
    Refusal steer_refusal() const;
    void approach(SpaceObject* object);
    void orbit(SpaceObject* object, double range = 50);
    void keep_distance(SpaceObject* object, double range = 250);
    void fly_towards(const Vec3& direction);
    void set_speed(double fraction); // of the ship's highest
    void stop();
    Refusal warp_refusal(const SpaceObject& object) const;
    void warp(SpaceObject* object, double land = 0); // `land`: distance from its surface
    Refusal use_refusal(const SpaceObject& object) const;
    void use(SpaceObject* object); // docks, jumps or loots, whatever suits it

    // ---- targets and modules
    void lock(SpaceObject* object);
    void unlock(SpaceObject* object);
    bool aim_at(SpaceObject* object); // makes it the active target; false when it isn't locked
    void cycle_target();
    void toggle_module(int slot);
    Refusal switch_module(int slot); // in space; the caller tells the player why not
    void toggle_siege();
    int slot_of(Slot type, int number) const; // -1 where the hull has fewer

    void update(); // carries out the pending action once the ship is there

private:
    bool _steer(Nav nav, SpaceObject* object, double range); // false when refused
    bool _can_order(const SpaceObject* object) const; // in space, and there is something to order about

    SpaceGame& _game;
};

} // namespace kt
