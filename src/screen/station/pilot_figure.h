#pragma once

#include <vector>

#include "engine/scene/node_3d.h"

namespace kt {

// The pilot in a suit, on foot: 1.8 m high, the feet at the origin.
class PilotFigure : public Node3D {
public:
    PilotFigure();
    void walk(double speed, double seconds); // metres a second; each arm swings with the opposite leg

private:
    struct Limb {
        Node3D* joint;
        double weight; // of its swing, 1 or -1
        double angle = 0; // radians
    };

    Node3D& _torso;
    std::vector<Limb> _limbs;
    double _stride = 0; // the phase of the walk in radians
};

} // namespace kt
