#pragma once

#include "game/raids/fight.h"

namespace kt {

class ReactorFire;

// A dreadnought that burns whatever comes near, itself included. It brands ships with torpedoes that hurt everyone around them,
// leaves pools of napalm, and twice its reactor boils over: then it can't be harmed while barges cool it, and if any of them is
// left at the end, the whole group burns.
class Ignis : public Fight {
public:
    std::vector<Ref<RaidBoss>> pylons; // the coolant barges
    double heat_t = -1; // seconds until the reactor is vented; below 0 it is cool
    Ref<Ship> branded; // the torpedo's target

    std::vector<BossBar> bars() const override;

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;

private:
    void _burn();
    void _brand();
    void _pour_napalm();
    void _overheat();
    void _boil(double delta);
    void _settle(); // once the barges are gone or the time is up
    void _vent();
    void _keep_apart(RaidPost& post, const Ship& ship) const;

    Ref<ReactorFire> _fire; // null unless the reactor boils
};

} // namespace kt
