#pragma once

#include <span>
#include <string>
#include <string_view>

#include "data/rows.h"
#include "galaxy/light_years.h"
#include "game/core/manager.h"
#include "sim/refusal.h"

namespace kt {

class Ship;

// Takes capital ships straight to any system within their range, without a gate. It spools up while the ship stays free
// to leave, then burns fuel from the hold, jumps, and cools down for a time that grows with the way.
class JumpDrive : public Manager {
public:
    explicit JumpDrive(SpaceGame& game);

    static constexpr double SPOOL = 10; // seconds
    static constexpr double COOLDOWN_BASE = 30, COOLDOWN_PER_LY = 10; // seconds
    static constexpr std::string_view FUEL_ID = "jump_fuel";

    // What a hull's drive can do. Hulls without one reach nothing and burn nothing.
    static bool can_jump(HullRef hull) { return range_ly(hull) > 0; }
    static double range_ly(HullRef hull);
    static long long fuel_for(HullRef hull, double light_years); // units
    // The systems that a hull reaches, the nearest first.
    static std::span<const GalaxyLy::Near> in_range(HullRef hull, std::string_view from);

    double spool_left = -1; // seconds; below 0 while none runs
    std::string dest; // the system that the drive spools up for
    double cooldown = 0; // seconds

    bool spooling() const { return spool_left >= 0; }
    Refusal refusal(std::string_view system) const; // to follow "Jump drive: "
    void start(const std::string& system);
    void cancel(std::string_view reason = "");

    Vec3 arrival_point() const; // where a ship appears that has just jumped here

    Json to_save() const override; // a drive that spools up forgets it
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    Refusal _spool_refusal() const; // why the spooling must end
    void _count_down();
    void _jump();

    Ref<Ship> _ship; // the ship whose drive spools up
    int _note = 0; // the last second that was called out
};

} // namespace kt
