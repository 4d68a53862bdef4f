/*
 * Works back from the points each layer lost to the damage before resists, then splits both by
 * type and sums them over the layers.
 */
#include "screen/core/damage_split.h"

#include "data/data.h"
#include "sim/ship.h"

namespace kt {

DamageSplit damage_split(const Ship& target, const LayerDamage& lost, const DamageProfile& profile) {
    const ResistTable& resists = target.resists();
    DamageSplit split;
    const auto add = [&](Layer layer, double points) {
        if (points <= 0) return;
        // With a combined resist of 0.25, 75 lost points were 100 raw. The floor avoids a division
        // by zero at full resist.
        const double raw = points / std::max(1 - GameData::layer_resist(resists, layer, profile), 0.0001);
        for (const DamageType type : GameData::DMG_TYPES) {
            split.raw[type] += raw * profile[type];
            split.taken[type] += raw * profile[type] * (1 - resists[layer][type]);
        }
    };
    add(Layer::SHIELD, lost.shield);
    add(Layer::ARMOR, lost.armor);
    add(Layer::HULL, lost.hull);
    return split;
}

} // namespace kt
