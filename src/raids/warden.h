/*
 * A Fight that overrides setup and leaves the rest inherited.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Warden : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
