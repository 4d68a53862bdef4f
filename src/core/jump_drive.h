#pragma once

#include "core/manager.h"

namespace kt {

// Takes capital ships to systems that no gate leads to.
class JumpDrive : public Manager {
public:
    using Manager::Manager;

    Vec3 arrival_point() const { return {40000, 0, 0}; } // of a ship that has just jumped here
};

} // namespace kt
