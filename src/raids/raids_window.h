#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace kt {

class CheckBox;
class Label;
class Panel;
class RaidCard;
class Raids;
class RunningRaid;

// RAIDS: what can be entered, with whom and for how much; during a raid also its teams and the way out.
class RaidsWindow : public Node {
public:
    explicit RaidsWindow(Raids& raids);

    Panel* win;
    void open();
    void toggle();
    void refresh(); // costs nothing while it is closed, and hardly anything while all stays as it was

protected:
    void update(double delta) override;

private:
    std::string _group_line() const;

    Raids& _raids;
    RunningRaid* _running;
    Label* _group;
    std::vector<RaidCard*> _cards;
    CheckBox* _follows;
    double _refresh_in = 0; // seconds
};

} // namespace kt
