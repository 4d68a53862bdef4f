#pragma once

#include "engine/scene/node_3d.h"

namespace kt {

class World3D;

// A light; it shines along its nose. Energy and colour can change at any time.
class Light : public Node3D {
public:
    enum class Kind { SUN, POINT, SPOT };

    explicit Light(Kind kind, const Color& color = {1, 1, 1}, double energy = 1, double range = 10);
    ~Light() override;

    const Kind kind;
    Color color;
    double energy;
    double range; // of a point or spot light: nothing beyond it is lit
    double cone = 45; // of a spot: degrees from its axis to its edge
    bool shadows = false; // spots only, two at a time

protected:
    void entered() override;
    void left() override;

private:
    friend class World3D;
    World3D* _world = nullptr;
    int _place = -1;
};

} // namespace kt
