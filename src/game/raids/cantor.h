#pragma once

#include "game/raids/fight.h"

namespace kt {

class RoseWindow;

// A cathedral that its choir keeps whole: three frigates that circle it and repair it as they sing. Its hymn strikes one ship
// with a blow that kills, unless the others gather around it and each takes a share.
class Cantor : public Fight {
public:
    std::vector<Ref<RaidBoss>> choir;
    Ref<Ship> marked; // whom the hymn will strike
    double hymn_t = -1; // seconds until the hymn strikes; below 0 none is sung

    std::vector<BossBar> bars() const override;

protected:
    void setup() override;
    void update(double delta) override;
    void plan(RaidPost& post, Ship& ship, int index) override;

private:
    Vec3 _stall(size_t singer, size_t singers) const;
    void _choir();
    void _sing();
    void _censure();
    void _begin_hymn();
    void _end_hymn();
    Vec3 _gathering(int index) const;

    Ref<RoseWindow> _rose; // null unless the hymn is sung
};

} // namespace kt
