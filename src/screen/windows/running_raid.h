#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Grid;
class Hud;
class Label;
class OptionList;
class Raids;
class Ship;

// The raid that runs, in the RAIDS window: how far it is, who flies in which team, and the way out.
class RunningRaid : public Panel {
public:
    explicit RunningRaid(Hud& hud);

    void refresh(); // hidden outside of a raid

private:
    struct Member {
        Ref<Ship> ship;
        Control* cell;
        Label* name;
        OptionList* team;
    };
    std::string _status() const;
    void _follow_group();
    void _add_member(Ship& ship);
    void _open_menu(Ship* ship);
    void _leave();

    Hud& _hud;
    Raids& _raids;
    Label *_title, *_progress;
    Grid* _group;
    std::vector<Member> _members;
};

} // namespace kt
