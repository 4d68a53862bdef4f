#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Box;
class Button;
class Hud;
class Label;
class RepairWindow;
class Shipyard;
class StationTile;

// What a docked player finds first: the station's name, the way out, and a tile for each service. The services that exist
// at stations alone belong to it.
class StationPanel : public Panel {
public:
    explicit StationPanel(Hud& hud);

    Shipyard* shipyard = nullptr;
    RepairWindow* repair = nullptr;

    void refresh(); // with its services, while docked

protected:
    void ready() override;

private:
    void _build_head(Box& head, bool upright);
    void _refresh_head();
    void _refresh_tiles();
    void _open(std::string_view service);

    Hud& _hud;
    Label* _title = nullptr;
    Button* _board = nullptr;
    Label* _place = nullptr; // region and security
    std::vector<StationTile*> _tiles;
};

} // namespace kt
