#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/core/manager.h"
#include "game/core/station_key.h"
#include "sim/refusal.h"

namespace kt {

// The limited stock of the stations: modules, drones, charges, hulls and anchoring kits. A shelf refills by itself, from
// empty to full in three hours of real time, also while the game is closed.
//
// Operations that name no station are about the one where the player is docked. In space and at the player's own
// structures nothing is limited.
class Stock : public Manager {
public:
    using Manager::Manager;

    static constexpr double RESTOCK_TIME = 3 * 3600; // seconds
    static constexpr long long UNLIMITED = 1 << 30; // units

    static bool limited(std::string_view id);
    // Units on a full shelf: always the same for an item at a station.
    static long long capacity(std::string_view station, std::string_view id);

    long long left(std::string_view id, std::string_view station = "") const; // 0 or less on an empty shelf
    StationKey nearest(std::string_view id) const; // of the other stations that have one; "" when none has
    double restock_in(std::string_view id, std::string_view station = "") const; // seconds until there is one
    Refusal refusal(std::string_view id, long long count) const; // to buy that many here
    void take(std::string_view id, long long count);
    std::string label(std::string_view id) const; // "3 in stock"; "" where nothing is limited

    void refill(std::string_view id = ""); // without one every shelf here
    void set_level(std::string_view id, double units);

    Json to_save() const override;
    void from_save(const Json& saved) override;

private:
    struct Shelf {
        double units; // the fraction is the part of the next one that has grown back
        double since; // Unix seconds of `units`
    };
    using Shelves = std::map<std::string, Shelf, std::less<>>; // by item; one that is missing is full

    bool _sells_here() const;
    double _level(std::string_view station, std::string_view id) const;
    double _level(std::string_view station, std::string_view id, const Shelf& shelf) const;
    long long _minutes_to_next(std::string_view id) const;

    std::map<std::string, Shelves, std::less<>> _stations;
};

} // namespace kt
