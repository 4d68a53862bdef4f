#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"

namespace kt {

class Ship;
class SpaceObject;

// What the simulation needs of the running game. Everything in `sim/` works without a game, too: then there is no
// player, no pirate changes its fit, and projectiles vanish.
class SimHost {
public:
    static SimHost* current() { return _current; } // the one made last, null without a game

    virtual Ship* player_ship() const = 0; // null while the player has none
    virtual bool is_docked() const = 0;
    virtual bool busy() const = 0; // a jump, a raid's fade or the player's death runs
    virtual double sys_sec() const = 0; // security of the current system
    virtual const std::vector<SpaceObject*>& space_objects() = 0;

    // Charges in the cargo hold of the player's ship. Other ships never ask.
    virtual AmmoRef ammo_for(WeaponType type) = 0; // the next to be used; null when there is none
    virtual AmmoRef consume_ammo(WeaponType type) = 0; // takes one; null when there is none
    virtual long long ammo_count(WeaponType type) = 0;

    // The player's hold, licence and messages.
    virtual double cargo_free() const = 0; // m3
    virtual long long add_ore(std::string_view ore, long long units) = 0; // returns how many fitted in
    virtual void earn_license(long long amount, std::string_view why) = 0;
    virtual void msg(std::string_view text, const Color& color) = 0;
    virtual void on_player_warp(bool started) = 0; // true when a warp starts, false when it ends

    // The live ship of an NPC pilot, or of one of the player's other pilots, that is nearest to `from`; null when none is
    // less than `range` away.
    virtual Ship* nearest_npc_pilot(const Ship& from, double range) = 0;
    virtual Ship* nearest_fleet_pilot(const Ship& from, double range) = 0;
    virtual bool is_hostile(const Ship& ship) const = 0; // whether that NPC pilot is the player's enemy
    virtual void on_mined(Ship& ship, std::string_view ore, long long units) = 0; // an NPC pilot has mined this

    // The drones of ships that the player doesn't fly.
    virtual void npc_launch(Ship& owner, Ship& target) = 0; // all go out and fight the target
    virtual void npc_recall(Ship& owner) = 0; // all are back aboard at once

    // Where charges lie that the player could bring aboard, as a sentence: "Your hangar at Calder Refinery has 729x Iron
    // Slug."; "" when there are none.
    virtual std::string ammo_ashore(WeaponType type) const = 0;

protected:
    SimHost() { _current = this; }
    ~SimHost() {
        if (_current == this) _current = nullptr;
    }
    SimHost(const SimHost&) = delete;
    SimHost& operator=(const SimHost&) = delete;

private:
    inline static SimHost* _current = nullptr;
};

} // namespace kt
