#pragma once

#include <string>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Button;
class Column;
class Label;
class Missions;
class Panel;
class SpaceGame;
struct Mission;

// The agents' office: what the station's agents offer, and how the player's missions stand.
class MissionWindow : public Node {
public:
    MissionWindow(SpaceGame& game, Missions& missions);

    Panel* win;
    void open();

protected:
    void update(double delta) override;

private:
    void _refresh();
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

    SpaceGame& _game;
    Missions& _missions;
    Column* _list;
    Label* _countdown = nullptr; // to other offers; null without any
    // What changes on the card of a mission while it stands.
    struct Card {
        int uid;
        Label* status;
        Button* turn_in; // null where there is none
        Button* warp;
    };
    std::vector<Card> _cards;

    // What the list was made for.
    struct Scene {
        std::string system, station;
        long long period = 0;
        double standing = 0;
        bool operator==(const Scene&) const = default;
    };
    Scene _scene() const;
    Scene _shown;
    bool _stale = true;
    double _refresh_in = 0; // seconds
};

} // namespace kt
