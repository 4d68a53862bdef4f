#pragma once

#include <string>
#include <string_view>

#include "data/rows.h"
#include "sim/refusal.h"

namespace kt {

struct FitPlan;
struct FitSupplies;
struct ShipRecord;
class SpaceGame;
enum class Store : uint8_t;

// A docked ship whose modules the player changes: the flown one, or a frigate in the flight hangar of a supercarrier,
// for which `Flights::workbench` makes one. What comes out of the ship goes into the item hangar. Whatever the player
// can't do changes nothing, and they are told why.
//
// It lasts for one change. Afterwards the ship may be gone.
class Workbench {
public:
    explicit Workbench(SpaceGame& game); // the flown ship
    Workbench(SpaceGame& game, ShipRecord& frigate); // its fit has an entry for each slot

    const std::string& hull() const { return _hull; }
    const Fit& fit() const { return _fit; }

    Refusal change_refusal() const; // any at all
    Refusal put_in_refusal(std::string_view module) const; // also before one lies in the hangar

    // ---- by hand. Nothing happens, without a word, where there is no such module or slot.
    void put_in(Store from, std::string module, int slot = -1); // -1: the first free one
    void take_out(int slot);
    bool can_swap(int a, int b) const;
    void swap(int a, int b); // either may be empty
    void strip();

    // ---- by plan
    FitSupplies supplies() const; // all that is at hand, and what the market has; no Tech II from there
    FitPlan plan(const FitSupplies& supplies) const;
    Refusal refusal(const FitPlan& plan) const;
    // A slot whose module is gone by now stays empty. Nothing happens to another ship than the one it was made for.
    void carry_out(const FitPlan& plan);

private:
    void _empty_slots();
    int _fill_slots(const FitPlan& plan); // returns how many modules are fitted
    void _reload_drones(const FitPlan& plan);
    void _changed();

    SpaceGame& _game;
    const std::string& _hull;
    Fit& _fit;
    bool _frigate;
};

} // namespace kt
