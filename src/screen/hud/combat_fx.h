#pragma once

#include <vector>

#include "engine/ui/control.h"
#include "sim/sinks.h"

namespace kt {

class Camera;
class Hud;

// What a fight looks like from the pilot's seat: damage as numbers that rise from ships, arcs that point at attackers,
// and a red glow when the hull is hit.
class CombatFX : public Control, public NumberSink {
public:
    explicit CombatFX(Hud& hud);
    ~CombatFX() override;

    void number(Ship& ship, const Number& number) override;
    void miss(Ship& ship) override;
    void incoming(Ship* source, Layer layer) override;

protected:
    void update(double delta) override;
    void draw(Canvas& canvas) override;

private:
    struct Floating {
        Ref<Ship> ship;
        Number told;
        bool miss = false;
        double age = 0, life = 1; // seconds
        Vec2 jitter{0}; // units on the screen
        double height = 0; // of its anchor above the ship's centre
    };
    struct Attacker {
        Ref<Ship> ship;
        double age = 0;
    };

    void _add(Ship& ship, const Number& number, bool miss);
    void _draw_number(Canvas& canvas, const Camera& camera, const Floating& number) const;
    void _draw_arc(Canvas& canvas, const Camera& camera, const Attacker& attacker) const;
    void _draw_glow(Canvas& canvas) const;

    Hud& _hud;
    std::vector<Floating> _numbers; // oldest first
    std::vector<Attacker> _attackers;
    double _glow = 0;
};

} // namespace kt
