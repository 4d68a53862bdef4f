#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "engine/scene/signal.h"
#include "game/core/manager.h"
#include "sim/refusal.h"

namespace kt {

class Drone;
enum class DroneOrder : uint8_t;
enum class DroneRole : uint8_t;
struct DroneDef;
class Ship;
class SpaceObject;

// The drones of the player's ship, in its bay and in space, and every order to them; the drones of all other ships, too.
// What the player commands as a whole goes to the flight of a supercarrier first.
//
// Sources by theme: drones (the bay, launching and coming home), drones_orders, drones_npc.
class Drones : public Manager {
public:
    using List = std::vector<Ref<Drone>>;

    explicit Drones(SpaceGame& game);

    bool aggressive = false; // idle drones and frigates attack whoever aims at the player

    // ---- the flown ship
    const List& live() const; // in space, in the order of their launch
    double bay_capacity() const; // m3
    double bay_used() const; // with the room that waits for those in space
    long long room_for(std::string_view drone) const; // more of this drone that fit into the bay
    double bandwidth_max() const; // Mbit
    double bandwidth_used() const;
    int max_out() const; // as many as the hull controls at once
    double control_range() const;
    long long bay_count() const;
    ItemCounts with_launched() const; // the bay, launched drones included
    bool has_kind(DroneRole role) const; // in space

    // ---- commands; the player is told what comes of them. Given a list, they are for those drones alone.
    // Returns how many left the bay. A quiet launch only speaks when none did.
    long long launch(std::string_view drone, long long count = 1, bool quiet = false);
    void launch_all(); // what bandwidth and control allow
    // What that takes from a bay, first to last: combat, electronic warfare, repairs, mining; the largest of each first.
    static ItemCounts launch_plan(const ItemCounts& bay, double bandwidth, long long most);
    void recall();
    void recall(const List& only);
    void idle(); // back to the ship, to fly circles around it
    void idle(const List& only);
    void engage(SpaceObject* target);
    void engage(SpaceObject* target, const List& only);
    void mine(SpaceObject* rock);
    void mine(SpaceObject* rock, const List& only);
    void smart_order(); // engage or mine, whichever suits the target

    SpaceObject* order_target() const; // what the player aims at, else has selected; null for nothing
    Ship* attackable(SpaceObject* object) const; // null when drones and frigates can't be sent at it
    Ship* enemy_meant() const; // whom they are to fight: the order target, or the locked ship that is selected
    Refusal engage_refusal(SpaceObject* target) const;
    static Refusal mine_refusal(const SpaceObject* rock);
    Ship* attacker(double range) const; // the nearest enemy that aims at the player's ship, less than `range` away

    // ---- what happens to them
    void scoop_all(std::string_view reason = ""); // aboard at once; without a reason, without a word
    void on_leave_system() override { scoop_all(); }
    void lose_all(); // gone for good
    void on_scooped(Drone& drone);
    void on_lost(Drone& drone, bool destroyed);

    // ---- ships that the player doesn't fly
    void npc_launch(Ship& owner, Ship& target); // those not yet out, and sends all at the target
    void npc_mine(Ship& owner, SpaceObject& rock);
    void npc_recall(Ship& owner); // at once

    void changed(); // drones, flight or bay have: the player sees it at the end of this frame
    Signal<> after_change; // at that moment, once

protected:
    void update(double delta) override;

private:
    Drone& _spawn(const DroneDef& drone, Ship& owner);
    Refusal _launch_refusal(const DroneDef& drone) const;
    void _engage(SpaceObject* target, const List* only);
    void _mine(SpaceObject* rock, const List* only);
    void _auto_defend();
    void _launch_missing(Ship& owner, std::initializer_list<DroneRole> roles);
    void _send(Ship& owner, std::initializer_list<DroneRole> roles, DroneOrder order, SpaceObject& target);
    static void _forget(Drone& drone, bool destroyed); // by an owner whom the player doesn't fly

    mutable List _out;
    double _aggr_acc = 0; // seconds until idle drones look around again
    bool _stale = false; // `after_change` is about to be sent
};

} // namespace kt
