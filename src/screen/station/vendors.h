#pragma once

#include <span>
#include <string_view>

#include "engine/base/math.h"

namespace kt {

// A kiosk of the trade row that every station has in its hangar.
struct VendorRow {
    std::string_view key, title, description;
    Vec2 at; // metres across and along the station; it faces the hangar
    Color color;
    std::string_view category; // of the market, that it sells
};

extern const std::span<const VendorRow> VENDORS;

struct VendorOf {
    std::string_view kind, vendor;
};
extern const std::span<const VendorOf> VENDOR_OF; // by the kind of a row in the market

std::string_view vendor_for(std::string_view kind); // its key; "" for what no kiosk sells
const VendorRow* find_vendor(std::string_view key); // null without one

} // namespace kt
