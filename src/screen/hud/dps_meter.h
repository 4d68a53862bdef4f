#pragma once

#include <array>
#include <string>

#include "screen/core/screen_part.h"
#include "sim/sinks.h"

namespace kt {

class Canvas;
class Control;

// How much damage the player's ship and what it launched deal and take a second, by type, over the last five seconds.
class DPSMeter : public ScreenPart, public DamageSink {
public:
    explicit DPSMeter(Hud& hud);
    ~DPSMeter() override;

    bool enabled = false; // kept for every later start
    Control* panel;
    void toggle();
    void set_enabled(bool on);
    void reset();
    void place_default(); // where it covers nothing, unless the player moved it

    struct Rates { // damage a second
        DamageProfile out, in;
        DamageProfile raw; // what comes in, before the player's resists
    };
    const Rates& rates() const { return _rates; }
    static std::string fmt(double rate);

    void record(Ship& target, const Hit& hit, const LayerDamage& lost) override;

protected:
    void update(double delta) override;

private:
    static constexpr int BUCKETS = 20;
    static constexpr double BUCKET = 0.25, WINDOW = 5; // seconds

    void _apply();
    void _count();
    void _draw(Canvas& canvas) const;

    std::array<Rates, BUCKETS> _buckets{}; // sums, not rates
    int _now = 0; // the bucket that is being filled
    double _in_bucket = 0, _filled = 0, _refresh_in = 0; // seconds
    Rates _rates;
    Control* _face = nullptr;
};

} // namespace kt
