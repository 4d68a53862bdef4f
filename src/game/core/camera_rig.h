#pragma once

#include <vector>

#include "engine/render/camera.h"

namespace kt {

class SpaceObject;

// The camera of the game in space: it circles what it follows, at a yaw, a pitch and a distance. The node itself is the
// point it looks at.
class CameraRig : public Node3D {
public:
    CameraRig();

    Camera& camera;
    Ref<Node3D> target; // without one it stays where it is, and can still be turned and zoomed
    double yaw = 2.5, pitch = 0.22; // radians
    double dist = 45, target_dist = 45; // units; the first follows the second, as far as there is room
    double middle = 0.5; // where in the picture the target shall stand, from its top to its bottom
    // How strongly a warp shakes it and widens its view, from 0 to 1. It ends with the target.
    double warp_fx = 0;

    void rotate_by(const Vec2& pixels);
    void zoom(double factor); // within 6 and 8000 units, and never into the hull
    void zoom_in() { zoom(0.88); }
    void zoom_out() { zoom(1.14); }
    void set_distance(double distance); // at once, and without limits
    // To the side of who flies that way: behind a large ship is the station that it left.
    void stand_beside(const Vec3& course);
    // Turns the shortest way until the goal is seen beside the target, as soon as that is at `from`: at once, or within two
    // seconds unless a hand is on the camera.
    void show(const SpaceObject& goal, const Vec3& from);
    void turn_to(const SpaceObject& goal, const Vec3& from);
    void keep_view(); // ends its own turn, as a hand on it does

protected:
    void ready() override;
    void update(double delta) override;

private:
    double _angle_to(const SpaceObject& goal, const Vec3& from) const; // radians to turn
    double _nearest() const; // outside of the target's hull
    Vec3 _way_at(double angle) const; // from the target to the camera, if that were its yaw
    double _room_at(double angle) const; // units up to what it would stand in there
    bool _is_free(double angle) const; // more is seen from there than the own hull
    double _to_free_side(double angle) const; // radians from there to where it is free, 0 if that is nowhere
    void _find_room(); // it also turns to a free side where only the own hull would be seen

    double _turn = 0; // what it still turns by itself, in radians
    double _middle = 0.5; // follows `middle`
    double _untouched = 1; // seconds since a hand turned it
    bool _kept = false; // a hand chose this view: it stays, also where only the own hull is seen
    double _room = HUGE_VAL; // units up to a rock or a station in which it would stand
    double _look_in = 0; // seconds until it looks for those again
    std::vector<const SpaceObject*> _near; // what might be in its way; only good while it looks for room
    uint64_t _passed = 0; // id of what the target flies through, and the camera after it
    uint64_t _followed = 0; // id of the last frame's target, 0 for none
};

} // namespace kt
