/*
 * Overrides the setup of `Fight` and inherits everything else.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Leviathan : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
