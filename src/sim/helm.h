#pragma once

#include <functional>

#include "data/vocab.h"

namespace kt {

class Ship;
class SpaceObject;

// The moves of ships that nobody sits at the controls of: a carrier's frigates, fleet pilots, NPC pilots, hired raiders.
// Each of them decides for itself, a few times a second, and brings its own numbers.
class Helm {
public:
    static constexpr double THINK_GAP = 0.3; // seconds; NPC pilots take longer
    static const ModuleKinds ARMS; // all that is used against an enemy
    static const ModuleKinds ARMS_AND_DRIVE; // the same for ships that also steer themselves

    // Flies circles around it; the range is from surface to surface.
    static void orbit(Ship& ship, SpaceObject& around, double range, double speed_fraction = 1);
    // Circles a target well within reach of what the ship shoots with.
    static void close_in(Ship& ship, SpaceObject& target, double reach, double nearest, double farthest);
    static void head_for(Ship& ship, const SpaceObject& object); // straight for its centre, at full speed
    static void drive(Ship& ship, bool far); // runs its drive only on a long way, and while the capacitor allows

    // Locks the target, then turns all modules of these kinds on it. False as long as there is no lock. Other locks are
    // dropped, but for those that `keeps` wants. What the capacitor can't pay for rests.
    static bool attack(Ship& ship, Ship& target, ModuleKinds kinds,
                       const std::function<bool(const SpaceObject&)>& keeps = nullptr);

    // Shield boosters, armor repairers and hardeners run while they are needed.
    struct Defence {
        double boost_below = 0.8, repair_below = 0.95; // shares of full shield and armor
        double spare_cap = 0.15; // share of the capacitor that must be left to switch one on; below 0 any will do
        bool rests = true; // switches off what isn't needed any more
    };
    static void defend(Ship& ship, const Defence& habits, bool hardens);
};

} // namespace kt
