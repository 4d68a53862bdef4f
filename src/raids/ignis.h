/*
 * A `Fight` that differs from its base only in `setup`.
 */
#pragma once

#include "raids/fight.h"

namespace kt {

class Ignis : public Fight {
public:
protected:
    void setup() override;
};

} // namespace kt
