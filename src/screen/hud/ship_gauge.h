#pragma once

#include <array>
#include <cstdint>

#include "engine/ui/control.h"

namespace kt {

class Hud;
enum class Nav : uint8_t;

// Keeps in sight what a layer has just lost: the lost part stays for a moment, then drains. Times are milliseconds.
class DamageGhost {
public:
    static constexpr int64_t HOLD = 400, DRAIN = 500, SHAKE = 320;

    void update(double share, int64_t now);
    double share() const { return _share; }
    double reaches() const { return _ghost; } // never below the share
    int64_t since_hit(int64_t now) const { return std::min(now - _hit, SHAKE); } // SHAKE: long ago

private:
    double _share = -1; // before the first update
    double _ghost = 0;
    double _peak = 0; // where the ghost began at the last hit
    int64_t _hit = -100'000;
};

// Everything that the gauge shows.
struct GaugeReading {
    struct Layer {
        double share = 1, ghost = 1;
        int64_t since_hit = DamageGhost::SHAKE;
        bool operator==(const Layer&) const = default;
    };
    Nav nav{};
    double speed = 0, top_speed = 1; // units a second
    double throttle = 1;
    std::array<Layer, 3> layers; // shield, armor, hull
    double cap = 1, max_cap = 1;
    double cargo = 0, hold = 1; // m3
    int64_t now = 0; // milliseconds, for what blinks; it stands still while nothing does

    static constexpr double CRITICAL = 0.35, CAP_LOW = 0.25;
    bool critical() const { return layers[2].share < CRITICAL; }
    double cap_share() const { return clamp01(cap / std::max(max_cap, 0.001)); }
    bool operator==(const GaugeReading&) const = default;
};
void draw_gauge(Canvas& canvas, const Vec2& size, const GaugeReading& reading);

// The instrument of the flown ship: speed, hit points, hold and capacitor.
class ShipGauge : public Control {
public:
    explicit ShipGauge(Hud& hud);

    void refresh(); // each frame; draws only what has changed

protected:
    void draw(Canvas& canvas) override;

private:
    GaugeReading _read();

    Hud& _hud;
    std::array<DamageGhost, 3> _ghosts;
    GaugeReading _shown;
    bool _on = false; // there is a ship
};

} // namespace kt
