#pragma once

#include <string_view>

#include "engine/scene/task.h"

namespace kt {

class SpaceGame;

// Plays a fixed tour of the game without anyone at the controls, saves pictures of it in the user folder as
// "shot_<name>.png", and ends the program: with 0, or with 1 when a picture couldn't be written. It plays on the
// character that was loaded, and nothing of that is saved. With the argument "station" it walks through the station
// instead.
class Autotest : public Node {
public:
    explicit Autotest(SpaceGame& game) : g(game) { set_always_running(); }

protected:
    void ready() override;

private:
    Task _tour();
    Task _station_tour();
    Task _trade();
    Task _show_places();
    Task _show_strangers();
    Task _mine();
    Task _fight();
    void _look_at(Node3D* object, double distance);
    void _shot(std::string_view name);

    SpaceGame& g;
    bool _failed = false;
};

} // namespace kt
