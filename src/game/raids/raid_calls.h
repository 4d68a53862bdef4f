#pragma once

#include <map>

#include "game/raids/fight.h"

namespace kt {

// Sends a raid's group about. Again and again the fight has a new post for each member. Hired wingmen see to theirs
// themselves; the fleet's ships are steered from here, and so is the player's if it is to follow.
class RaidCalls {
public:
    explicit RaidCalls(Raids& raids) : _raids(raids) {}

    void update(double delta);
    void steer(Ship& ship, const RaidPost& post); // to its place
    static bool is_sent(const Ship& ship); // it flies where it was steered
    static void release(Ship& ship); // who is sent stops with a resting drive, and has its throttle back
    void let_player_go(); // nobody steers their ship any more, and a drive that the calls run rests
    void end(); // the fleet's pilots think for themselves again

private:
    void _call();
    RaidPost _idle_post(const Ship& ship, int index) const;
    bool _takes_cover(Ship& ship, const RaidPost& post); // for a player who doesn't follow the calls
    void _obey(Ship& ship, const RaidPost& post);
    void _give_back_drive(); // of the player's ship, which circled a target

    Raids& _raids;
    double _call_in = 0; // seconds
    bool _drives = false; // the player's ship, which circles a target
    struct Hideout {
        Ref<SpaceObject> cover;
        bool drove; // whether the ship's drive ran before
    };
    std::optional<Hideout> _hideout; // where a player hides who doesn't follow the calls
    std::map<uint64_t, RaidPost> _posts; // the last call, by ship
    std::map<uint64_t, Ref<SpaceObject>> _markers; // where ships are sent, by ship
};

} // namespace kt
