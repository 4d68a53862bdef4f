/*
 * Draws repeatable numbers from a 64-bit state that `bits` advances by one step per call. The
 * other draws are built on it, so changing how many a method takes, or in what order, shifts
 * whatever follows from the same generator. `dice` and `visual_dice` hand out two shared
 * generators with states of their own.
 */
#include "engine/base/random.h"

namespace kt {

namespace {

constexpr uint64_t MULTIPLIER = 6364136223846793005ULL;
constexpr uint64_t INCREMENT = 1442695040888963407ULL;

} // namespace

void Random::seed(uint64_t seed) {
    // The step that follows mixes the seed into the upper bits, from which the output is taken.
    _state = INCREMENT + seed;
    bits();
}

// PCG32 (XSH-RR).
uint32_t Random::bits() {
    const uint64_t old = _state;
    _state = old * MULTIPLIER + INCREMENT;
    const auto mixed = static_cast<uint32_t>(((old >> 18) ^ old) >> 27);
    const auto turn = static_cast<uint32_t>(old >> 59);
    // Rotates right by `turn`. The mask keeps the left shift at 0 when `turn` is 0, as shifting by
    // 32 would be undefined.
    return (mixed >> turn) | (mixed << (-turn & 31));
}

double Random::real() { return bits() * 0x1p-32; }
// Divides by 2^32 - 1, not 2^32, so that b itself can come up.
double Random::range(double a, double b) { return a + (b - a) * (bits() / 4294967295.0); }

int Random::whole(int a, int b) {
    // Returns without a draw, so the sequence doesn't advance.
    if (b <= a) return a;
    // One draw whatever the range, so that the sequence stays in step.
    const uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(b) - a) + 1;
    // Scales the draw instead of taking a remainder: for 1 to 6, a draw of 2^31 gives 3, hence 4.
    return static_cast<int>(a + static_cast<int64_t>((bits() * count) >> 32));
}

Vec3 Random::direction(double flatness) {
    // Equal slices of height cover equal areas of a sphere, so an even height gives an even
    // spread.
    const double height = range(-1, 1) * (1 - flatness);
    const double angle = real() * TAU;
    const double across = std::sqrt(std::max(0.0, 1 - height * height));
    return {across * std::cos(angle), height, across * std::sin(angle)};
}

Vec3 Random::flat_direction(double height) {
    // Separate statements fix the order of the draws; C++ leaves the order of arguments in a call
    // open.
    const double x = range(-1, 1);
    const double y = range(-height, height);
    const double z = range(-1, 1);
    return normalized(Vec3(x, y, z));
}

Random& dice() {
    static Random generator(1);
    return generator;
}

Random& visual_dice() {
    static Random generator(2);
    return generator;
}

uint32_t text_hash(std::string_view text) {
    uint32_t hash = 2166136261u;
    // Without the cast, bytes from 128 up would hash differently where char is signed.
    for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return hash;
}

} // namespace kt
