#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "game/core/manager.h"
#include "sim/refusal.h"

namespace kt {

struct ShipRecord;
class Ship;
struct OwnedShip;
class FlightFrigate;
class SpaceObject;
class Workbench;

// The flight of a supercarrier: whole frigates with their own fits, that ride in its hangar and fight beside it. They stay
// in their slots while they are out. Slots count from 0, and all are those of the flown ship.
//
// Sources by theme: flights_hangar (loading, unloading, repairs), flights (in space).
class Flights : public Manager {
public:
    using List = std::vector<Ref<FlightFrigate>>;

    explicit Flights(SpaceGame& game);
    ~Flights() override;

    // ---- the hangar
    int slots() const;
    static std::vector<ShipRecord>& hangar_of(OwnedShip& ship); // one entry a slot, `uid` 0 in empty ones
    std::vector<ShipRecord>& hangar() const;
    const ShipRecord* entry(int slot) const; // null for an empty slot, and for none
    static std::string entry_label(const ShipRecord& frigate); // "Settler #7"
    static int stored_count(const OwnedShip& ship);
    int stored_count() const;
    std::vector<OwnedShip*> candidates() const; // what may be loaded here
    // The fit that the frigate in a filled slot keeps. What its hull can't take has gone into the item hangar.
    const Fit& fit_of(int slot);
    Workbench workbench(int slot); // for the frigate in a filled slot
    // The frigate as it would fly, for its numbers: null for an empty slot. It is in no scene, so `ok` is false for it,
    // and it lasts until the next one is asked for.
    Ship* stat_ship(int slot);

    void load_frigate(int slot, int ship_uid); // the one that was there comes out
    void unload_frigate(int slot);
    void release_all(OwnedShip& carrier); // each becomes an owned ship of its own, parked here
    long long repair_cost() const;
    void repair_all();

    // ---- in space
    const List& live() const; // in the order of their launch
    FlightFrigate* frigate_of(int slot) const; // null while it isn't out
    double control_range() const;

    // ---- commands; the player is told what comes of them. Given a list, they are for those frigates alone.
    bool launch(int slot, bool quiet = false); // quiet: without a word
    int launch_all(bool quiet = false); // returns how many left the deck; quiet: a refusal stays unsaid
    void recall();
    void recall(const List& only);
    void idle(); // guard the carrier
    void idle(const List& only);
    Refusal engage_refusal(SpaceObject* target) const;
    int engage(SpaceObject* target); // returns how many attack
    int engage(SpaceObject* target, const List& only);

    // ---- what happens to them
    void scoop_all(std::string_view reason = ""); // aboard at once; without a reason, without a word
    void lose_all();
    void on_docked(FlightFrigate& frigate);
    void on_lost(FlightFrigate& frigate, bool destroyed);

protected:
    void update(double delta) override;

private:
    bool _may_load(const OwnedShip& ship) const;
    void _park(ShipRecord frigate); // becomes an owned ship at this station
    void _store_damage(const FlightFrigate& frigate);
    void _auto_defend();

    std::unique_ptr<FlightFrigate> _stat_ship;
    mutable List _out;
    double _acc = 0; // seconds until idle frigates look around again
};

} // namespace kt
