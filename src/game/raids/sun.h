#pragma once

#include "game/raids/repair_drones.h"

namespace kt {

struct BastionEntry;

// The citadel in front of its star. Twice it hides behind its shield and wakes fortress moons; each of them has to be held
// by a team of its own, or the citadel reels it in. Whoever destroys one gets a wreck to hide behind when the citadel
// discharges, which brings its shield down. After the second discharge there is one after the other until it dies.
//
// Sources by theme: sun (the citadel, orders and what the player reads), sun_moons, sun_discharge.
class Sun : public Fight {
public:
    static constexpr double TETHER = 1600; // who is closer than that to a moon's surface holds it
    static constexpr double UNBIND = 10; // seconds alone until it is reeled in
    static constexpr double GRACE = 40; // seconds after waking in which nobody has to be there
    static constexpr double SYZYGY = 1200; // moons whose surfaces are closer share their shields
    // Seconds of warning before the discharge that ends a wave, and before each of the meltdown.
    static constexpr double NOVA_FIRST = 35, NOVA_LATER = 25;
    static constexpr double LETHAL = 6; // share of its hit points that a discharge takes from a ship
    static constexpr double SCORCH = 0.75; // what it leaves of a wreck's size
    static constexpr double CRUMBLE = 0.45; // the share of its first size below which a wreck falls apart

    int teams_needed() const override;
    std::vector<BossBar> bars() const override;
    bool is_cover(const SpaceObject* object) const override;
    void dev_skip() override;

    // Where the members wait. `light` is the citadel, and members who hide behind something have it between them.
    static Vec3 siege_place(const Vec3& light, const SpaceObject* wreck, int index);
    static Vec3 far_side(const Vec3& light, const SpaceObject& moon, int index);
    static Vec3 shelter(const Vec3& light, const SpaceObject& wreck, int index);
    // The shadow begins at the wreck's centre and has no end.
    static bool shadowed(const Vec3& light, const SpaceObject& wreck, const SpaceObject& ship);

    std::vector<SpaceObject*> wrecks() const;
    bool sheltered(const SpaceObject& ship) const; // a wreck hides it
    bool discharging() const { return _nova_in >= 0; }

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;
    void boss_died(RaidBoss& boss) override;
    void extra_cleanup() override { _hide_shadows(); }

private:
    struct Moon {
        BastionEntry* entry;
        double born; // when it woke, in fight time
        Quat facing; // it turns its nose to nobody
        double first_heave, first_rain; // seconds
        double unheld = 0; // seconds with nobody near
    };

    // ---- the citadel
    bool _late() const { return floors.size() < 2; }
    bool _melting() const { return floors.empty() && _wave.empty() && _novas >= 2; }
    double _hard() const { return 1 + 0.25 * _fury; } // factor on all that the citadel and its moons do
    Vec3 _light() const;
    void _attack();
    void _flare(double share);
    void _pulse();
    void _repulse();
    void _launch_drones();
    void _heal(double share);
    std::string _phase_line() const;

    // ---- moons
    void _awaken(std::initializer_list<int> moons);
    void _wake(BastionEntry& entry, int together);
    std::vector<const Moon*> _awake() const;
    void _run_moon(Moon& moon, double delta);
    void _reel_in(Moon& moon, double delta);
    void _consume(Moon& moon);
    bool _is_held(const RaidBoss& boss) const;
    bool _is_linked(const RaidBoss& boss) const;
    void _bombard(const Moon& moon, RaidBoss& boss, Ship* victim, double strength);
    void _leave_wreck(BastionEntry& entry, const Vec3& at);

    // ---- the discharge
    void _charge(double seconds);
    void _melt_down();
    void _count_down(double delta);
    void _discharge();
    void _wear_wrecks();
    void _show_shadows();
    void _hide_shadows();
    void _swell();
    std::string _advice() const; // for whoever sees a discharge coming

    std::vector<Moon> _wave; // the moons that woke last; empty between waves
    RepairDrones _drones{*this, 14};
    std::vector<Ref<Node3D>> _shadows; // shown while a discharge is coming
    Ref<Node3D> _glare; // the light that the citadel gathers meanwhile
    int _fury = 0; // moons that were reeled in
    int _novas = 0; // discharges so far
    double _nova_in = -1; // seconds until the next; below 0 while none is coming
    bool _breached = false;
};

} // namespace kt
