#pragma once

#include <set>

#include "game/raids/repair_drones.h"

namespace kt {

// A carrier whose beam sweeps once around it: only those close under its hull or far out are safe. Between sweeps it fires
// flak that shoves ships away, and once it is half beaten, repair drones are on their way to it.
class Leviathan : public Fight {
public:
    static constexpr double HUG = 300, REACH = 3500; // where the sweep begins and ends, from the carrier's hull

    std::vector<BossBar> bars() const override;

    // Whether the beam at that bearing, in radians, catches a ship at that offset from the carrier's centre.
    static bool is_swept(const Vec3& offset, double carrier_radius, double bearing);
    // The nearest place under the hull for a ship of that radius.
    static Vec3 below_hull(const Vec3& carrier, double carrier_radius, const Vec3& ship, double radius);

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;

private:
    enum class Sweep : uint8_t { NONE, ANNOUNCED, RUNNING };

    void _sweep(double delta);
    void _announce_sweep();
    void _begin_sweep();
    void _turn_beam(double delta);
    void _end_sweep();
    void _place_beam();
    void _aim_flak();
    void _wisps();
    void _steer_drones();
    void _frenzy();
    std::string _phase_line() const;

    Sweep _stage = Sweep::NONE;
    double _left = 0; // seconds of this stage
    double _bearing = 0; // where the beam points, in radians
    std::set<uint64_t> _swept; // ids: each ship is hit once a sweep
    Ref<Node3D> _beam_begin, _beam_end;
    Ref<Zone> _ring;
    RepairDrones _drones{*this, 12};
    bool _frenzied = false;
};

} // namespace kt
