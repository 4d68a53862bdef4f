#pragma once

#include "sim/space_object.h"

namespace kt {

class ModelNode;

// A rock that yields one sort of ore and shrinks as it is mined.
class Asteroid : public SpaceObject {
public:
    std::string ore = "Ferrite";
    long long amount = 1000; // ore units left
    long long max_amount = 1000;
    Ref<ModelNode> model;

    // The same seed and size give the same rock.
    void setup(std::string_view ore, double size, uint32_t seed, long long amount);
    // Whole units that a miner's yield gives, at most what is left. NPC pilots leave half of every rock to the player.
    long long units_in(double m3, bool for_npc = false) const;
    void mined(long long units); // gone when nothing is left
    std::string type_label() const override { return "Asteroid"; }
};

} // namespace kt
