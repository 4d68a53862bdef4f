/*
 * A Fight with one override, the setup that names it.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Twins : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
