#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/core/records.h"
#include "game/core/ship_record.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;

// All ships that the player owns, in the order in which they came. Each stands here once, flown or not. What is flown has
// a body in space, too: `SpaceGame::player`.
class Ships {
public:
    explicit Ships(SpaceGame& game) : _game(game) {}

    int next_uid = 1;
    std::set<std::string, std::less<>> hull_history; // every hull that the player ever had
    WeaponGroupMap weapon_groups;
    bool aboard = true; // false while the docked pilot walks the station

    auto begin() const { return _all.begin(); }
    auto end() const { return _all.end(); }
    int count() const { return static_cast<int>(_all.size()); }

    OwnedShip& add(std::string_view type, const Fit& fit = {}, const StationKey& loc = ""); // or at `Pilot::base`
    OwnedShip& add_starter(const StationKey& loc = ""); // the free one in which everyone begins
    OwnedShip* find(int uid) const; // null when the player has no such ship
    void lose(int uid); // with everything in its ship bays
    void remove(int uid); // the same for one that goes on elsewhere, and keeps its weapon groups
    void rename(int uid, std::string_view name); // "" takes the name away
    static std::string label(const ShipRecord& ship); // "Mule (Settler)", "Settler #7"

    // ---- where they are
    // "" in space, and for one that another carries. A ship flown by another of the player's pilots is where they are.
    StationKey place_of(const OwnedShip& ship) const;
    bool is_here(const OwnedShip& ship) const; // at the station where the player is docked
    std::vector<OwnedShip*> here() const;
    std::string where(const OwnedShip& ship) const; // "at Meridian Trade Hub (Halcyon)"

    // ---- haulers carry parked ships in their ship bays
    std::vector<OwnedShip*> carried_by(int hauler) const;
    Refusal bay_refusal(const OwnedShip* ship, const OwnedShip* hauler) const;
    bool load_bay(int uid, int hauler);
    Refusal unload_bay_refusal(int uid) const;
    bool unload_bay(int uid);

    // ---- at a station
    Refusal board_refusal(int uid) const;
    void board(int uid); // from the ship hangar here; the one flown so far is parked with its hold
    void leave(); // the pilot steps onto the dock
    void board_flown();
    long long sell_price(const OwnedShip& ship) const;
    Refusal sell_refusal(int uid) const;
    void sell(int uid); // its modules and cargo go into the hangar here

    // ---- the body of the flown one
    void make_body(); // a new one, undamaged, at the origin
    void note_damage(); // in the ship's record, which knows everything else
    void watch(); // turns the camera there, from as far as suits its size

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    Refusal _hangar_refusal(int uid) const; // whatever the player would do with a ship here
    void _put_fit_in_order(); // one entry a slot; what has no slot goes into the hangar

    SpaceGame& _game;
    std::vector<std::unique_ptr<OwnedShip>> _all;
};

} // namespace kt
