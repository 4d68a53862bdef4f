#pragma once

#include "engine/ui/panel.h"

namespace kt {

class Button;
class Hud;
class Label;
class Raids;
class Row;
struct RaidDef;

// A raid in the RAIDS window: what waits there and what it pays, the wingmen to hire for it, and the way in.
class RaidCard : public Panel {
public:
    RaidCard(Hud& hud, const RaidDef& raid);

    void refresh();

private:
    void _add_header(Node& parent);
    void _add_reward(Node& parent);
    void _add_hiring(Node& parent);
    void _hire(int more);
    void _go();
    void _show_status();
    void _open_menu();

    Hud& _hud;
    Raids& _raids;
    const RaidDef& _raid;
    Label* _status = nullptr;
    Row* _hiring = nullptr;
    Label* _wingmen = nullptr;
    Button* _enter = nullptr;
};

} // namespace kt
