/*
 * A Fight that adds nothing but its own setup step.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Sovereign : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
