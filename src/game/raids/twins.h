#pragma once

#include "game/raids/fight.h"

namespace kt {

class BeamFX;

// Two galleons that share their shields while they are close. Each of two teams drags one of them away from the other, and
// both have to die within seconds: a twin that is left alone brings the other back.
class Twins : public Fight {
public:
    int teams_needed() const override { return 2; }
    std::vector<BossBar> bars() const override;

    // Where a member waits while its own galleon and the other both live.
    static Vec3 holding_point(const Vec3& spot, int team, const Vec3& own, const Vec3& other, int index);

    Ref<RaidBoss> morrow, vesper;

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;
    void boss_died(RaidBoss& boss) override;
    void extra_cleanup() override;

private:
    struct Galleon {
        std::string_view tag, name;
        Color color;
    };
    static const Galleon MORROW, VESPER;
    struct Mine {
        Ref<RaidBoss> ship;
        Ref<Ship> prey;
        double life; // seconds
    };

    Ref<RaidBoss> _launch(const Galleon& galleon, const Vec3& at);
    RaidBoss* _galleon_of(int team) const; // once its own is dead, the other one
    bool _linked() const;
    void _share_shields(double delta);
    void _show_link(bool on);
    void _aim_lance();
    void _drain_near();
    void _send_mines();
    void _hunt(double delta);
    void _burst(RaidBoss& mine);
    void _swap_places();
    void _mourn(double delta);
    std::string _phase_line() const;

    std::vector<Mine> _mines;
    bool _swapped = false; // the teams have each other's galleon
    const Galleon* _fallen = nullptr; // whom its twin may still bring back
    double _grief = 0; // seconds until the fallen one is back
    double _note_in = 0; // linked seconds until the next warning
    Ref<BeamFX> _link;
};

} // namespace kt
