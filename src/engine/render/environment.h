#pragma once

#include <memory>
#include <optional>

#include "engine/render/sky.h"

namespace kt {

enum class ToneCurve { LINEAR, FILMIC, ACES };

// How a world is lit and shown as a whole. Colours are display values.
struct Environment {
    Color background{0, 0, 0}; // shows where there is no sky; a transparent view stays clear
    std::shared_ptr<Sky> sky; // several worlds may share one
    Color ambient{1, 1, 1};
    double ambient_energy = 0.3;
    // What metals mirror: a plain gradient from below to above, as bright as this share of ambient and suns.
    double reflection = 1;

    ToneCurve tone = ToneCurve::ACES;
    double exposure = 1;

    bool glow = false;
    double glow_threshold = 1; // only what is brighter glows
    double glow_intensity = 0.8;
    double bloom = 0; // the share of all darker light that glows too

    // The height of a level floor that mirrors the world above it, on materials that ask for that.
    std::optional<double> mirror;

    double fog_density = 0; // the share of the light that is lost with each unit of distance
    Color fog{0.5, 0.6, 0.7};
};

} // namespace kt
