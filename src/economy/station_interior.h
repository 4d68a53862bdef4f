#pragma once

#include "core/manager.h"

namespace kt {

// A kiosk that sells some of what the market lists.
struct VendorRow {
    std::string_view title;
};
inline const VendorRow* find_vendor(std::string_view /* key */) { return nullptr; }

// The station's inside, which the pilot can walk through.
class StationInterior : public Manager {
public:
    using Manager::Manager;

    void walk_button() {} // gets up, or back to the station's window

    // Kinds are those of the market's rows: "ammo", "own_ore".
    static std::string_view vendor_for(std::string_view /* kind */) { return ""; } // "" for what no kiosk sells
    bool at_vendor(std::string_view /* kind */) const { return true; }
    void waypoint_to(std::string_view /* kind */, std::string_view /* id */) {}
    std::string wp, wp_item; // the kiosk that the waypoint leads to, and for which item; "" without one
};

} // namespace kt
