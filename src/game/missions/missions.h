#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/signal.h"
#include "game/core/manager.h"
#include "game/missions/mission.h"
#include "sim/refusal.h"

namespace kt {

class Ship;
class SpaceObject;

// Missions that agents offer at the stations of safe systems, those that the player has taken, and what the agents of
// each region think of the player. Sources: missions, mission_fights, mission_records, mission_texts.
class Missions : public Manager {
public:
    explicit Missions(SpaceGame& game);

    static constexpr int MAX_ACTIVE = 5;
    static constexpr double ENGAGE_RANGE = 6000; // from centre to centre; within it a force warps in

    // ---- offers
    static long long offer_period(); // half hours since 1970
    Refusal offers_refusal() const; // why no agent can be met here
    std::vector<Mission> offers_here() const;
    std::vector<Mission> offers_for(const std::string& station, const std::string& system) const; // those still open
    int offer_salt = 0; // another one gives every station other offers, until the game ends

    // ---- what the agents of a region think, from -10 to 10
    std::map<std::string, double, std::less<>> standing;
    double get_standing(std::string_view region) const;
    int max_level(std::string_view region) const;
    void add_standing(std::string_view region, double amount);

    // ---- missions taken, by uid
    std::vector<Mission> active; // the oldest first
    int completed = 0;
    const Mission* mission(int uid) const; // null once it is over
    Refusal accept_refusal() const;
    bool accept(Mission offer);
    Refusal turn_in_refusal(const Mission& mission) const; // what is missing
    void turn_in(int uid);
    void abandon(int uid);
    SpaceObject* beacon_of(int uid) const; // null where none stands
    void warp_to_site(int uid);
    Signal<> changed; // offers, missions or standings

    // ---- texts for the player (mission_texts.cpp)
    static const std::string& goal_system(const Mission& mission); // where to go next
    static std::string describe(const Mission& offer);
    std::string status(const Mission& mission) const;

    // ---- for developers
    void dev_finish(int uid); // what was asked for is done
    void dev_turn_in(int uid); // and paid

    void on_enter_system(const std::string& system) override;
    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    Mission* _find(int uid);
    Mission _end(int uid); // takes it off the list and out of space
    void _complete(int uid);
    void _watch_ship();
    void _lose_packages();
    void _watch_docking();
    long long _ore_held(const Mission& mission) const; // in the hold and in the agent's hangar

    // mission_fights.cpp
    void _add_beacon(const Mission& mission);
    void _update_fight(int uid);
    void _spawn_force(const Mission& mission, SpaceObject& beacon);
    void _on_force_lost(int uid); // one ship of it
    void _fight_won(Mission& mission);
    void _clear_fight(int uid);

    std::set<std::string, std::less<>> _taken; // keys of offers
    int _next_uid = 1;
    struct Fight {
        Ref<SpaceObject> beacon;
        std::vector<Ref<Ship>> force; // who is here of it
    };
    std::map<int, Fight> _fights; // of this system, by uid
    Ref<Ship> _watched; // the player's ship
    std::string _docked_at; // "" in space
    int _docked_pilot = 0; // who was flown then; 0 before the first look
    double _tick = 0; // seconds to the next look at the fights
};

} // namespace kt
