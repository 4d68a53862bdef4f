#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace kt {

// A small generator that gives the same sequence for the same seed on every system. Worlds, shops and rosters are
// drawn from it, so its numbers are part of the game's data and must never change.
class Random {
public:
    explicit Random(uint64_t seed = 0) { this->seed(seed); }
    void seed(uint64_t seed);

    uint32_t bits();
    double real(); // from 0 up to, but without, 1
    double range(double a, double b); // from a to b
    int whole(int a, int b); // both ends included; b < a gives a
    bool chance(double probability) { return real() < probability; }
    // A unit vector; `flatness` 0 covers the sphere evenly, 1 lies in the plane y = 0.
    Vec3 direction(double flatness = 0);
    // One that as a rule lies near it: its y is drawn from -`height` to `height` before its length becomes 1.
    Vec3 flat_direction(double height);
    template <class List> auto& pick(List& list) { return list[whole(0, static_cast<int>(list.size()) - 1)]; }

private:
    uint64_t _state = 0;
};

// The generator of whatever the game leaves to chance. It starts the same in every run: the game seeds it from the
// clock, tests from a number.
Random& dice();
// Scatter that is only seen: kept apart, so that a fight at a fixed seed doesn't depend on what is drawn.
Random& visual_dice();

// A fixed hash of a text (FNV-1a), to seed what must look the same on every visit.
uint32_t text_hash(std::string_view text);

} // namespace kt
