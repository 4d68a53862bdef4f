/*
 * A kind of `Fight` that brings only its own setup.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Cantor : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
