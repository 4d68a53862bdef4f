#pragma once

#include "game/raids/fight.h"

namespace kt {

class Shell;

// A mothership that breeds while it is shot at. Frigates come in swarms, clouds of acid drive the group about, and twice it
// sets pods adrift that hatch into cruisers unless they are destroyed in time.
class Sovereign : public Fight {
public:
    std::vector<Ref<RaidBoss>> eggs; // the pods
    double hatch_t = -1; // seconds until the pods hatch; below 0 there are none

    std::vector<BossBar> bars() const override;

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;

private:
    void _swarm();
    void _spit_acid();
    void _clutch();
    void _ripen(double delta);
    void _beat(double delta);
    void _hatch();

    Ref<Shell> _sac; // the skin around mother and pods; null without pods
    double _beats = 0; // heartbeats so far
};

} // namespace kt
