#pragma once

#include <map>
#include <memory>

#include "sim/ship.h"

namespace kt {

class Fight;

struct BossSpec {
    std::string name = "Raid Boss";
    std::string cls = "Raid Boss"; // shown as its type
    double hp = 10000; // all layers together, at least 100
    double shield_share = 0.3, armor_share = 0.4; // the rest of `hp` is hull
    double speed = 6, inertia = 6, radius = 40;
    double resist = 0.3; // against everything, 0 to 0.9
    Color accent{1.0, 0.5, 0.2};
    std::string tag = ""; // by which its fight knows it
};

// A boss of a raid, or a helper of one. Its fight moves it and attacks for it; what harms it is counted, so that it knows
// whom it hates most.
class RaidBoss : public Ship {
public:
    explicit RaidBoss(Fight& fight);

    std::string tag;
    double dmg_mult = 1; // factor on all that it takes; at 0 it is immune
    bool dormant = false;
    Color accent;
    std::map<uint64_t, double> threat; // damage, by id of whoever commands the ship that did the damage

    void setup_boss(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> made);
    bool is_immune() const { return dormant || dmg_mult <= 0; }
    double hp_frac() const; // 0 to 1
    double hp_total() const; // all layers, unharmed
    void heal_frac(double share); // 1 would mend all; hull first, then armor, then shield
    void set_hp_frac(double share);
    void set_dormant(bool on); // nobody can lock or hurt it then
    // Who has done it the most harm, or the nearest while nobody has; null when none of them can be used.
    Ship* top_threat(const std::vector<Ship*>& ships) const;

    const ResistTable& resists() const override { return _flat; }
    std::string type_label() const override;
    void update(double delta) override;
    void take_damage(const Hit& hit) override;
    void die(Ship* killer) override;

private:
    void _fly_as_pirate(double) override {} // its fight steers it
    void _glance_off();

    Fight& _fight; // outlives it
    std::string _name, _class;
    HullDef _row; // its texts are the two above
    ResistTable _flat;
    double _spark_in = 0; // seconds until another hit may glance off visibly
};

} // namespace kt
