#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/task.h"

namespace kt {

class Hud;
class Image;
class Node3D;
class SpaceGame;

// A scripted run: it plays the game with nobody at the controls, saves what it shows in the user folder, and ends the
// program, with 1 when something couldn't be written. It plays on the character that was loaded, and nothing of that is
// saved.
class Tour : public Node {
public:
    explicit Tour(Hud& hud);

protected:
    void ready() override { _run(); }
    virtual Task play() = 0;

    Task leave_station(double settling); // a second after the start; `settling` seconds later it is done
    void shot(std::string_view name); // as "shot_<name>.png"
    bool save(const std::string& file, const Image& picture);
    bool save(const std::string& file, std::string_view content);

    // The camera circles the object from the side that the star lights, `turn` radians beside it.
    void look_at(Node3D* object, double distance, double turn = 0.5, double pitch = 0.3);
    // From behind the first, a little beside the line to the second.
    void look_past(const Node3D* first, const Node3D* second, double turn, double pitch = 0.15);

    Hud& hud;
    SpaceGame& g;

private:
    Task _run();
    bool _told(const std::string& file, bool saved);

    bool _failed = false;
};

// All there are. Each is a source of its own.
std::unique_ptr<Tour> default_tour(Hud& hud); // goods, places, mining and a fight
std::unique_ptr<Tour> controls_tour(Hud& hud); // handbook, bindings, and the signs for a pad
std::unique_ptr<Tour> station_tour(Hud& hud);
std::unique_ptr<Tour> gauge_tour(Hud& hud); // the cockpit in need
std::unique_ptr<Tour> ship_sheet(Hud& hud); // every hull
std::unique_ptr<Tour> frame_bench(Hud& hud); // how fast the game runs

} // namespace kt
