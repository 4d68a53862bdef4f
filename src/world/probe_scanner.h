#pragma once

#include "engine/ui/control.h"

namespace kt {

class SpaceGame;

// The window in which signatures are scanned down with probes.
class ProbeScanner : public Control {
public:
    void setup(SpaceGame&) { hide(); }
    void toggle() {}
};

} // namespace kt
