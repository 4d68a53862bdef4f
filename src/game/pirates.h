#pragma once

#include <string>

#include "data/rows.h"

namespace kt {

class Ship;
class SpaceGame;
class SpaceObject;

// The pirates of the star system around the player. Those of the asteroid belts come by themselves; sites, missions and
// raids add their own.
class Pirates {
public:
    explicit Pirates(SpaceGame& game);

    Ship& add(HullRef hull); // with the fit of its row, at the origin
    Ship* nearest(const SpaceObject& from, double range) const; // null when none is less than `range` away

    // ---- the asteroid belts
    static int guards_at(double security); // how many guard each belt in a system of that security
    std::string pick_hull() const; // one that may come to a belt here
    Ship& add_guard(SpaceObject& belt);

    void update(double delta); // of the time in space
    double refill_in = 40; // seconds in space until each belt that lacks guards gets one

private:
    void _refill_belts();

    SpaceGame& _game;
};

} // namespace kt
