/*
 * Sets up a rock from a seed, tells how much ore a given yield takes from it, and shrinks it as it
 * empties. units_in() changes nothing; the units have to be passed to mined(), which does the
 * subtraction and removes the rock at zero.
 */
#include "sim/asteroid.h"

#include "data/data.h"
#include "engine/base/random.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"

namespace kt {

// Mostly rock, with some of the ore's colour.
static Color tinted(const Color& color, double towards_white) {
    // The weight from setup() runs from -0.15 to 0.15, and the channels are clamped to 0..1
    // afterwards.
    const Color tint = color.lerp({1, 1, 1}, towards_white).lerp({0.34, 0.32, 0.3}, 0.55);
    return {clamp01(tint.r), clamp01(tint.g), clamp01(tint.b)};
}

void Asteroid::setup(std::string_view ore_name, double size, uint32_t seed, long long units) {
    ore = display_name = ore_name;
    kind = ObjectKind::ASTEROID;
    lockable = true;
    radius = 1.2 * size;
    amount = max_amount = units;

    // The order of these draws decides what the rock looks like.
    Random random(seed);
    const double tint = random.range(-0.15, 0.15);
    Vec3 proportions;
    proportions.x = random.range(0.8, 1.25);
    proportions.y = random.range(0.7, 1.1);
    proportions.z = random.range(0.8, 1.3);
    Vec3 attitude;
    attitude.x = random.range(0, 360);
    attitude.y = random.range(0, 360);
    attitude.z = random.range(0, 360);

    const MeshRef asset = MeshGen::asteroid_mesh(seed);
    // Lets setup() run again on the same rock without leaving the former model in place.
    if (model) model->remove();
    model = &add<ModelNode>(asset ? asset : MeshGen::shared_rock(seed),
                            MeshGen::stone(tinted(GameData::ORES[ore].color, tint)));
    model->set_scale(proportions * size);
    set_rotation_deg(attitude);
}

// 0.3 m3 at a volume of 0.1 divides to just under 3, and HAIR lifts it back to three units. For an
// NPC a rock of 1000 with 600 left has 100 free, and with 400 left none.
long long Asteroid::units_in(double m3, bool for_npc) const {
    constexpr double HAIR = 1e-9; // a bonus must not cost a unit by its rounding
    const OreDef* def = GameData::ORES.find(ore);
    const double volume = def && def->volume > 0 ? def->volume : 1;
    const long long free = for_npc ? std::max(amount - max_amount / 2, 0LL) : amount;
    return std::min(to_int64(m3 / volume + HAIR), free);
}

void Asteroid::mined(long long units) {
    if (removed) return;
    amount -= units;
    const double left = clamp01(static_cast<double>(amount) / static_cast<double>(std::max(max_amount, 1LL)));
    // Scales the node rather than the model, which keeps its own proportions. Half the ore left
    // gives 0.725; the last bit is still 0.45 of full size.
    set_scale(0.45 + 0.55 * left);
    if (amount > 0) return;
    Effects::spark(parent(), global_position(), {0.8, 0.8, 0.7}, 1.5 * radius);
    vanish();
}

} // namespace kt
