#pragma once

#include "data/rows.h"
#include "engine/render/light.h"
#include "engine/render/sky.h"

namespace kt {

// What lies behind everything in a star system, and the light that falls on the ships there. The running game has one of
// these; it belongs into the view that shows space.
class SpaceSky : public Node3D {
public:
    SpaceSky();

    // Each system has a sky of its own, the same on every visit.
    void show_system(const SystemDef& system);
    static std::shared_ptr<Sky> sky_of(const SystemDef& system);

    // Every frame. The sun shines from the star on what the camera follows, the fill light from above the viewer.
    void aim(const Vec3& star, const Vec3& focus, const Vec3& eye);

    Light& sun;
    Light& fill_light;

protected:
    void entered() override;

private:
    std::shared_ptr<Sky> _sky;
};

} // namespace kt
