#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class Button;
class Column;
class Label;
class Missions;
struct Mission;

// The agents' office: what the station's agents offer, and how the player's missions stand.
class MissionWindow : public Window {
public:
    explicit MissionWindow(Hud& hud);
    void refresh() override;

private:
    void _rebuild();
    void _add_office();
    void _add_active();
    void _add_offers();
    Column& _add_card(const Mission& mission);
    void _add_active_card(const Mission& mission);
    void _add_offer_card(const Mission& offer);
    void _active_menu(int uid);
    void _offer_menu(const Mission& offer);
    void _set_texts();

    Missions& _missions;
    Column& _list;
    Label* _countdown = nullptr; // to other offers; null without any
    // What changes on the card of a mission while it stands.
    struct Card {
        int uid;
        Label* status;
        Button* turn_in; // null where there is none
        Button* warp;
    };
    std::vector<Card> _cards;
};

} // namespace kt
