#pragma once

#include "engine/scene/node.h"

namespace kt {

class Raids;
class Control;

// RAIDS: what can be entered, with whom and for how much; during a raid also its teams and the way out.
class RaidsWindow : public Node {
public:
    explicit RaidsWindow(Raids& raids);

    Control* win = nullptr;
    void open();
    void toggle();
    void refresh(); // while it is open, and only when something in it has changed

private:
    Raids& _raids;
};

} // namespace kt
