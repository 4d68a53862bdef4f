#pragma once

#include "game/raids/fight.h"

namespace kt {

class Shell;

// A strongroom behind a shield that three generators keep up. Without them it lies open, for as long as it takes to bring new
// ones. Time and again it holds the whole group fast and calls artillery down on every ship.
class Warden : public Fight {
public:
    std::vector<Ref<RaidBoss>> pylons; // the generators
    double down_t = 0; // seconds until the shield is up again

    std::vector<BossBar> bars() const override;

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;

private:
    void _raise();
    void _tick_shield(double delta);
    void _feed_dome();
    void _lock_down();

    Ref<Shell> _dome; // null while the shield is down
};

} // namespace kt
