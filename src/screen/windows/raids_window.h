#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class CheckBox;
class RaidCard;
class Raids;
class RunningRaid;
class Scroll;

// What can be entered, with whom and for how much; during a raid also its teams and the way out.
class RaidsWindow : public Window {
public:
    explicit RaidsWindow(Hud& hud);

    void refresh() override;

private:
    std::string _group_line() const;

    Raids& _raids;
    Scroll& _scroll;
    RunningRaid* _running;
    Label* _group;
    std::vector<RaidCard*> _cards;
    CheckBox* _follows;
};

} // namespace kt
