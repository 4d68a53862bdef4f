#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class Button;
class EscortRow;
class FlightSection;

// The DRONES window: what is in space and does what, what waits in the bay, and the flight of a supercarrier.
class DronesWindow : public Window {
public:
    explicit DronesWindow(Hud& hud);
    void refresh() override;

protected:
    void update(double delta) override;

private:
    void _add_buttons();
    void _list_space();
    void _list_bay();

    Label* _facts; // about bay and control
    Column *_space, *_bay;
    FlightSection* _flight;
    std::vector<Button*> _orders; // of no use while docked
    Button* _mode;
    std::vector<EscortRow*> _rows;
    double _refresh_in = 0; // seconds
};

} // namespace kt
