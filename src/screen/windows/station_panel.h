#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class Box;
class Button;
class StationTile;

// What a docked player finds first: the station's name, the way out, and a tile for each service.
class StationPanel : public Window {
public:
    explicit StationPanel(Hud& hud);
    void refresh() override;

private:
    void _build_head(Box& head);
    void _refresh_head();
    void _refresh_tiles();
    void _open(std::string_view service, bool closes);

    Label* _station = nullptr;
    Button* _board = nullptr;
    Label* _place = nullptr; // region and security
    std::vector<StationTile*> _tiles;
};

} // namespace kt
