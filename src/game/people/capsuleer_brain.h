#pragma once

#include "engine/base/math.h"
#include "engine/scene/ref.h"

namespace kt {

class Asteroid;
class Capsuleers;
class Ship;
class SpaceGame;
class SpaceObject;
struct CapsuleerPilot;

// What an NPC pilot has in mind while the player can see the ship. It ends with the ship; the pilot's record goes on.
// Sources: capsuleer_brain (threats and journeys), capsuleer_jobs.
struct CapsuleerBrain {
    static constexpr double STEP = 0.5; // seconds between two thoughts

    CapsuleerBrain(SpaceGame& game, CapsuleerPilot& pilot, Ship& ship);

    CapsuleerPilot& pilot;
    Ref<SpaceObject> anchor; // where it works; none while it travels
    Ref<Asteroid> rock;
    double idle = 0; // seconds without anything to do at the anchor
    double engaged = 0; // seconds of a hunter's fight with the player
    bool fled = false; // it never fights again

    void think(double seconds);
    SpaceObject* pick_anchor() const; // a place for this pilot's work; null when there is none

private:
    Ship* _threat() const;
    bool _may_hunt() const; // the player, here and now
    bool _face(Ship& threat, double seconds); // false when it only gets away
    void _fight(Ship& target);
    double _reach() const;
    void _flee();
    void _stop_work(); // modules, locks and drones
    double _move_to(SpaceObject& object, double land = 0); // returns how far it is

    void _travel();
    void _work(double seconds);
    void _mine(SpaceObject& belt);
    void _rat(SpaceObject& place, double seconds);
    void _hunt(SpaceObject& place, double seconds);
    void _explore(SpaceObject& place, double seconds);
    Asteroid* _nearest_rock(const SpaceObject& belt) const;

    SpaceGame& _game;
    Capsuleers& _all;
    Ship& _ship;
};

} // namespace kt
