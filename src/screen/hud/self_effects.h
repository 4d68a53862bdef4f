#pragma once

#include <vector>

#include "data/vocab.h"
#include "engine/ui/box.h"

namespace kt {

class Hud;
class Label;
class Panel;
class Ship;

// What the player must know about their own ship in a fight: hostile effects on it, and siege mode. It stands above the
// ship panel and follows it.
class SelfEffects : public Column {
public:
    explicit SelfEffects(Hud& hud);

protected:
    void update(double delta) override;

private:
    struct Effects {
        std::vector<std::pair<EwarEffect, int>> ewar; // with their strength in per cent
        int corrosion = 0; // stacks
        bool warp_blocked = false;

        bool operator==(const Effects&) const = default;
    };
    void _show_effects(const Ship* ship);
    void _show_siege(const Ship* ship);
    void _stand_above_ship_panel();

    Hud& _hud;
    Panel* _siege;
    Label* _siege_text;
    Panel* _strip;
    Row* _badges;
    Effects _shown;
};

} // namespace kt
