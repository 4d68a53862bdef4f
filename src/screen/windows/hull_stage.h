#pragma once

#include <string>
#include <string_view>

#include "engine/ui/view_box.h"

namespace kt {

class Camera;
class Node3D;

// A hull in a world of its own, lit from three sides. From wherever the camera looks, the hull is as large as it can be
// without being cut while it turns. It lets the mouse through and draws only while it is seen.
class HullStage : public ViewBox {
public:
    HullStage();

    const std::string& hull() const { return _hull; } // "" while the stage is empty
    // False when nothing changes: the hull stands there already, or there is none of this id.
    virtual bool show_ship(std::string_view hull);

    double spin = 0; // radians a second by which the hull turns about its vertical axis
    // `from` points from the hull to the camera; a `zoom` of 2 is twice as far away.
    void look(const Vec3& from, double zoom = 1);

protected:
    void update(double delta) override;
    void on_size() override;
    bool uses_pointer() const override { return false; }

private:
    void _place_camera();

    std::string _hull;
    Node3D* _pivot;
    Camera* _camera;
    double _reach = 3, _height = 3; // of the hull from its middle: to the farthest side, and up
    Vec3 _from{0.75, 0.5, 1};
    double _zoom = 1;
};

} // namespace kt
