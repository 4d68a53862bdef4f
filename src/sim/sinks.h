#pragma once

#include <optional>
#include <string_view>

#include "data/rows.h"

// Who wants to know about every shot installs itself in `Ship`: the combat log, the damage meter and the floating
// numbers. Ships fight as well without them.
namespace kt {

class Ship;

// Harm that comes to a ship. What it sets off is a hit of its own.
struct Hit {
    double amount = 0; // before resistances
    Ship* source = nullptr; // null when no ship did it, or it is gone
    DamageProfile profile = {}; // without one all types share it evenly
    bool crit = false; // `amount` is tripled already
    bool over_time = false; // a tick of corrosion
    bool by_structure = false; // one of the player's, which is no ship
};

struct HitQuality {
    std::optional<double> roll; // the random factor on the damage
    bool crit = false; // tripled
    double ramp = 0; // the fraction that a ramping weapon had built up
    AmmoRef ammo; // the charge fired, null for none
    std::optional<double> chance; // that the shot would hit, 0 to 1
    std::optional<double> sig; // share of a blast that a hull of this size takes
};

struct MissInfo {
    double distance = 0; // from surface to surface
    double optimal = 0, falloff = 0;
    double angular = 0; // how fast the target crosses the sight, radians a second
    double tracking = 0; // of the turret, radians a second
    double paint = 1; // factor of the target painters on the target
};

struct LayerDamage {
    double shield = 0, armor = 0, hull = 0; // hit points lost
    double total() const { return shield + armor + hull; }
};

// The combat log. A hit is reported just before its damage, in the same frame.
class CombatSink {
public:
    // The source may be gone by the time its bomb or canister arrives; it is null then, as for all damage.
    virtual void hit(Ship* source, Ship& target, std::string_view weapon, const HitQuality& quality) = 0;
    virtual void damage(Ship& target, const Hit& hit, const LayerDamage& lost) = 0;
    virtual void miss(Ship& source, Ship& target, std::string_view weapon, double range_factor, double tracking_factor,
                      const MissInfo& info) = 0;
    virtual void no_fire(Ship& source, Ship& target, std::string_view weapon, double distance, double optimal,
                         double falloff) = 0; // the player's turret is out of range
    virtual void jam_failed(Ship& source, Ship& target, std::string_view module, double chance) = 0;
    virtual void ewar(Ship& target, EwarEffect effect, double strength, Ship* source) = 0; // a new sort on that ship
    virtual void died(Ship& ship, const Hit& hit) = 0;
    virtual void note(std::string_view text, std::string_view detail = "") = 0;

protected:
    ~CombatSink() = default;
};

// The damage meter.
class DamageSink {
public:
    virtual void record(Ship& target, const Hit& hit, const LayerDamage& lost) = 0;

protected:
    ~DamageSink() = default;
};

// The numbers that float up from ships, told only what the player's side deals or takes.
class NumberSink {
public:
    struct Number {
        double amount = 0;
        Layer layer = Layer::SHIELD; // the deepest layer that lost anything
        bool incoming = false; // the player's own ship was hit
        bool dot = false; // damage over time
        bool crit = false;
    };
    virtual void number(Ship& ship, const Number& number) = 0;
    virtual void miss(Ship& ship) = 0; // the player's own guns missed it
    virtual void incoming(Ship* source, Layer layer) = 0; // the player's own ship is hit

protected:
    ~NumberSink() = default;
};

} // namespace kt
