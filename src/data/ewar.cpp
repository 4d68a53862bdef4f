/*
 * Words the electronic warfare effects for display and works out how strongly jammers and stasis
 * webs act on a given hull. The web functions build on one another: `web_vs_classes` feeds
 * `ship_mass` and `class_mass` into `web_strength`, which scales by `web_mass_mult` and then caps
 * the result. The mean masses behind `class_mass` are worked out once, at its first call, so the
 * hull table must be complete by then.
 */
#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

static constexpr bool TAKES_SHARE = true;

// Rows are looked up by enum value, so their order must follow `EwarEffect`. The fourth column
// also ends the text of the effects that `ewar_effect_text` words as a percentage cut.
constinit const ByEnum<EwarEffect, EwarEffectDef> GameData::EWAR_EFFECTS{{
    {"Stasis web", "WEB", {0.35, 0.85, 1.0}, "max speed", TAKES_SHARE},
    {"Warp scrambled", "SCR", {1.0, 0.3, 0.3}, "warp drive and MWD"},
    {"Warp disrupted", "DSR", {1.0, 0.55, 0.3}, "warp drive"},
    {"Target painted", "PNT", {1.0, 0.85, 0.3}, "signature"},
    {"Sensors dampened", "DMP", {0.55, 0.65, 1.0}, "lock range", TAKES_SHARE},
    {"Tracking disrupted", "TDS", {0.85, 0.5, 1.0}, "turret range & tracking", TAKES_SHARE},
    {"Energy neutralized", "NEU", {1.0, 0.7, 0.2}, "capacitor"},
    {"ECM jammed", "ECM", {0.45, 1.0, 0.6}, "target locks"},
    {"Energy drained", "NOS", {1.0, 0.45, 0.75}, "capacitor"},
}};

// Strength has two meanings here: a fraction for effects shown in percent (0.55 gives 55) and a
// plain amount for warp points and capacitor. Both readings are prepared, and the effect picks
// one.
std::string GameData::ewar_effect_text(EwarEffect effect, double strength) {
    const double percent = round_half_away(strength * 100);
    const double whole = round_half_away(strength);
    switch (effect) {
    case EwarEffect::WEB:
    case EwarEffect::DAMP:
    case EwarEffect::TDISRUPT: return strf("-%d%% %s", percent, EWAR_EFFECTS[effect].what);
    case EwarEffect::SCRAM: return strf("%d warp points · shuts down microwarp drives", whole);
    case EwarEffect::POINT: return strf("%d warp point%s", whole, whole == 1 ? "" : "s");
    case EwarEffect::PAINT: return strf("+%d%% signature (easier to hit and lock)", percent);
    case EwarEffect::NEUT: return strf("drains %d capacitor", whole);
    case EwarEffect::NOS: return strf("drains %d capacitor into your own", whole);
    case EwarEffect::JAM: return strf("%d%% chance per cycle to break all target locks (less on big hulls)", percent);
    case EwarEffect::NONE: break;
    }
    // `NONE` has no wording, so callers get an empty text.
    return "";
}

double GameData::jam_chance(double strength, double radius) {
    constexpr double FULL_EFFECT_UP_TO = 6; // the radius of the largest frigate
    // The square root softens the loss on large targets: radius 24 gives sqrt(6 / 24) = 0.5, and
    // the floor of 0.2 is reached at radius 150. Raising the radius to at least 0.1 keeps a zero
    // from dividing.
    const double size_factor = std::clamp(std::sqrt(FULL_EFFECT_UP_TO / std::max(radius, 0.1)), 0.2, 1.0);
    // The cap comes last, so even strength 1 against a frigate leaves a 5% chance to escape the
    // jam.
    return std::min(0.95, strength * size_factor);
}

// ---- stasis webs: a heavy hull holds a light one better

double GameData::ship_mass(HullRef hull) { return hull ? hull->inertia : DEFAULT_INERTIA; }

// Equal masses give 1, and a webber four times as heavy as its target gives 2 before the limits
// apply. Both masses are raised to at least 0.1 so that neither the division nor the root meets
// zero or a negative number.
double GameData::web_mass_mult(double own_mass, double target_mass) {
    return std::clamp(std::sqrt(std::max(own_mass, 0.1) / std::max(target_mass, 0.1)), WEB_MASS_MIN, WEB_MASS_MAX);
}

// The cap follows the mass factor, so a heavy hull can't push a web beyond `EWAR_MAX_STRENGTH`.
double GameData::web_strength(double strength, double own_mass, double target_mass) {
    return std::min(strength * web_mass_mult(own_mass, target_mass), EWAR_MAX_STRENGTH);
}

double GameData::class_mass(std::string_view category) {
    static const auto MEANS = [] {
        ByEnum<HullCategory, double> sums;
        ByEnum<HullCategory, int> counts;
        for (const HullDef& hull : SHIPS) {
            // NPC hulls would shift the mean that players are shown, and `OTHER` is kept out of
            // the sums altogether.
            if (hull.npc || hull.category == HullCategory::OTHER) continue;
            sums.values[static_cast<size_t>(hull.category)] += ship_mass(hull);
            ++counts.values[static_cast<size_t>(hull.category)];
        }
        // Turns the sums into means in place. A category without a single counted hull gets the
        // default instead of a division by zero.
        for (size_t i = 0; i < sums.values.size(); ++i)
            sums.values[i] = counts.values[i] ? sums.values[i] / counts.values[i] : DEFAULT_INERTIA;
        return sums;
    }();
    const auto known = from_text<HullCategory>(category);
    // `OTHER` has no mean, so it is answered before the table is indexed.
    return known == HullCategory::OTHER ? DEFAULT_INERTIA : MEANS[known];
}

std::string GameData::web_vs_classes(double strength, HullRef hull) {
    std::vector<std::string> parts;
    for (const std::string_view category : {"Frigates", "Cruisers", "Battleships", "Capitals"}) {
        const double slowed = web_strength(strength, ship_mass(hull), class_mass(category));
        // Dropping the last letter makes the singular, "Frigates" to "Frigate", so a category
        // added to the list needs a plain plural in s.
        parts.push_back(strf("-%d%% vs %s", round_half_away(slowed * 100), category.substr(0, category.size() - 1)));
    }
    return joined(parts, " · ");
}

} // namespace kt
