#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Raids;

// The panel at the top of the screen while a raid runs: what the fight asks for now, the bosses' hit points, and how the
// group is.
class RaidFrame : public Panel {
public:
    explicit RaidFrame(Raids& raids);

    void refresh(); // several times a second while a raid runs; hidden outside of one

private:
    Raids& _raids;
};

} // namespace kt
