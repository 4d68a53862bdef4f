#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/signal.h"
#include "game/core/manager.h"
#include "game/core/station_key.h"
#include "game/pilot.h"
#include "sim/refusal.h"

namespace kt {

class FleetShip;
enum class FleetFocus : uint8_t;
enum class FleetMode : uint8_t;
struct ShipRecord;
struct Person;
class Ship;
struct OwnedShip;
class SpaceObject;

// The player's pilots: one is flown, up to five others fly along, fight, mine or wait in ships of their own. They share
// wallet, hangars and ships; and the player can turn into any of them.
//
// Sources by theme: fleet (the roster and its orders), fleet_travel (docking, jumps, loss), fleet_switch, fleet_pilots
// (who joins and who leaves), fleet_save.
class Fleet : public Manager {
public:
    static constexpr int MAX_PILOTS = 6; // with the flown one
    static constexpr Color C_FLEET{0.45, 1.0, 0.65};

    explicit Fleet(SpaceGame& game);
    ~Fleet() override;

    // ---- the roster; a pilot's id is never another's
    std::vector<std::unique_ptr<Pilot>> others; // all but the flown one, in the order in which they joined
    std::vector<Ref<FleetShip>> live; // their ships in this system, in the order in which they appeared

    int count() const { return static_cast<int>(others.size()) + 1; }
    bool is_full() const { return count() >= MAX_PILOTS; }
    std::vector<int> roster() const; // the ids of all, lowest first: the places in it are the player's numbers
    int number_of(int id) const; // that place, from 1
    Pilot* find(int id) const; // null for the flown one, too
    Pilot& pilot(int id) const; // anybody; the flown one for an id that nobody has
    static std::string pilot_name(const Pilot& pilot);
    std::string name_of(int id) const; // also of the flown one

    bool in_raid = false; // set by the raid that runs: its arena is a place to come back to

    // ---- their ships
    Pilot* pilot_of(int ship_uid) const; // null when none of the others flies it
    std::string flown_by(int ship_uid) const; // the pilot's name, or ""
    OwnedShip& ship(const Pilot& pilot) const;
    FleetShip* ship_of(int id) const; // null unless it flies in this system
    bool any_in_space() const; // in space now
    bool is_fleet_ship(const Ship& ship) const;
    std::vector<Ship*> fleet_ships() const; // in space here, the player's first
    Ship* nearest_live(const Ship& from, double range) const; // null when none is less than `range` away
    Ship* leader() const; // whom followers follow; null while there is nobody to follow
    double cargo_cap(const Pilot& pilot) const; // m3
    double cargo_used(const Pilot& pilot) const;
    double cargo_free(const Pilot& pilot) const { return cargo_cap(pilot) - cargo_used(pilot); }

    // ---- orders; for the flown pilot they count later
    void set_mode(int id, FleetMode mode);
    void set_focus(int id, FleetFocus focus);
    void order_all(FleetMode mode); // those who are in space here
    void undock(int id);
    void undock_pilot(Pilot& pilot, SpaceObject* station = nullptr, bool announce = true);

    void note(std::string_view text, const Color& color = C_FLEET);
    Signal<> changed; // pilots, their places or their orders

    // ---- travel (fleet_travel.cpp)
    void start(); // at the start of the game, once the flown ship stands in its system
    void on_leave_system() override;
    void on_enter_system(const std::string& system) override;
    void jump_followers(const std::string& to, const std::string& from);
    // Before a station goes: who is docked there launches, and whose home it is has theirs in Halcyon again.
    void leave_station(const std::string& system, const std::string& station);
    void on_ship_lost(FleetShip& ship);

    // ---- turning into another pilot (fleet_switch.cpp)
    void switch_index(int place); // in the roster, from 0
    Refusal switch_refusal(int id) const;
    void switch_to(int id);
    Signal<> leaving; // the flown pilot is about to be another one
    Signal<int, int> switched; // from whom to whom

    // ---- who joins and who leaves (fleet_pilots.cpp)
    Refusal join_refusal() const;
    // Null when there is no room. Without a ship they fly a free one.
    Pilot* add_pilot(const Person& pilot, const ShipRecord* ship = nullptr);
    Refusal copy_refusal(const ShipRecord& ship) const; // as the end of a sentence
    // In a bought copy of the ship, or in a free one when that can't be had. The wallet's journal says `why`.
    Pilot* add_with_ship(const Person& pilot, const ShipRecord& ship, std::string_view why);
    void import_pilot(const Person& pilot, const ShipRecord& ship);
    bool in_fleet(const Person& pilot) const;
    ShipRecord active_ship_spec() const; // the flown ship, launched drones included
    std::string next_clone() const; // the name for a copy of the flown pilot
    void export_pilot(int id); // into a file, from which any character can take them in
    void retire(int id); // one who is docked

    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    OwnedShip& _ship_for(Pilot& pilot); // a free one when theirs is gone
    StationKey _berth(const Pilot& pilot) const; // where they can dock
    void _note_live() const; // writes down where the ships are and what is left of them
    void _take_in(FleetShip& ship); // out of space, its record up to date
    FleetShip& _spawn(Pilot& pilot, const Vec3& at);
    // For a ship that appears in this system: at the gate through which it came `from` another, or where it was last.
    Vec3 _place(const std::optional<Vec3>& last, const std::string& from) const;
    void _dock(Pilot& pilot, const SpaceObject& station);
    void _dock_followers(const SpaceObject& station);
    void _undock_followers();
    void _remember_dock();
    bool _write_file(int id) const;

    int _next_id = 2; // above every id that was ever given
    bool _was_docked = true; // the player, when the followers last looked
    std::string _dock_name; // where
};

} // namespace kt
