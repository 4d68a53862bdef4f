#pragma once

#include <functional>
#include <string_view>

#include "engine/base/math.h"
#include "engine/scene/signal.h"
#include "engine/scene/tween.h"

namespace kt {

// What a running game tells whoever shows it, and what it asks of them. Nobody has to listen: without a screen it plays
// the same. What belongs to one manager alone is told by that manager.
struct GameEvents {
    Signal<> built; // every part of the game is there, and nothing is loaded yet
    Signal<bool> begun; // it is played from here on; true when it was loaded

    Signal<std::string_view, const Color&> said; // a message for the player
    Signal<bool> docked; // false: the ship is in space again
    Signal<> station_changed; // what a docked player sees there
    Signal<> goods_changed; // in the hold, the hangar or the drone bay
    Signal<> ship_changed; // another one is flown, or it has other modules
    Signal<> pilot_changed; // another one flies, or they have another name or face
    Signal<> probes_wanted; // the probe launcher was switched on

    // Covers the view to this opacity. Without it that only takes its time.
    std::function<Tween(double opacity, double seconds)> cover;
};

} // namespace kt
