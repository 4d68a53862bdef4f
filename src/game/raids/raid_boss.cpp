/*
 * Runs a ship whose numbers come from a `BossSpec` instead of a fit, and which its fight steers.
 * `setup_boss` has to come first: it fills the hull row that the base ship then reads through
 * `stats`. A hit passes through `take_damage`, which may drop it, books it as threat, lets the
 * fight change the amount and hands the rest to the base ship. `top_threat` later reads what was
 * booked there.
 */
#include "game/raids/raid_boss.h"

#include <algorithm>

#include "engine/base/random.h"
#include "game/raids/fight.h"
#include "game/ships.h"
#include "sim/effects.h"

namespace kt {

static constexpr double SPARK_GAP = 0.6; // seconds between two hits that glance off visibly

RaidBoss::RaidBoss(Fight& fight) : _fight(fight) {}

void RaidBoss::setup_boss(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> made) {
    _name = spec.name;
    _class = spec.cls;
    tag = spec.tag;
    accent = spec.accent;
    const ByDamage resist = all_types(std::clamp(spec.resist, 0.0, 0.9));
    _flat = {resist, resist, resist};

    const double hp = std::max(100.0, spec.hp);
    // A copy, so that the changes below stay with this boss and leave the shared ship table as it
    // is.
    _row = hull ? *hull : GameData::SHIPS["hive_mother"];
    _row.name = _name;
    _row.cls = _class;
    _row.shield = hp * spec.shield_share;
    _row.armor = hp * spec.armor_share;
    // The default shares of 0.3 and 0.4 split 10000 hp into 3000 shield, 4000 armor and 3000 hull.
    // Hull keeps at least 5 percent, so shares that add up to 1 give 1.05 times `hp` in all.
    _row.hull = hp * std::max(0.05, 1 - spec.shield_share - spec.armor_share);
    _row.bonuses = {}; // its numbers are final
    _row.cap = 1'000'000;
    _row.cap_regen = 10'000;
    _row.speed = spec.speed;
    _row.inertia = spec.inertia;
    _row.radius = spec.radius;
    _row.lock_range = 40'000;
    _row.max_locks = 12;
    _row.bounty = 0;
    _row.drones = {};

    stats = &_row;
    ship_id = _row.id;
    faction = ShipFaction::PIRATE;
    display_name = _name;
    radius = spec.radius;
    set_fit({});
    bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
    make_whole();
    _set_model(std::move(made));
    engines.clear(); // no plumes
}

double RaidBoss::hp_total() const { return max_shield + max_armor + max_hull; }

double RaidBoss::hp_frac() const { return clamp01((shield + armor + hull) / std::max(hp_total(), 1.0)); }

// With layers of 3000 shield, 4000 armor and 3000 hull, a share of 0.2 is worth 2000. If the hull
// lacks 500 it takes those, and the other 1500 go on to the armor. A negative share changes
// nothing.
void RaidBoss::heal_frac(double share) {
    double rest = share * hp_total();
    const auto fill = [&rest](double& layer, double full) {
        const double taken = std::clamp(full - layer, 0.0, std::max(rest, 0.0));
        layer += taken;
        rest -= taken;
    };
    fill(hull, max_hull);
    fill(armor, max_armor);
    fill(shield, max_shield);
}

void RaidBoss::set_hp_frac(double share) {
    shield = armor = 0;
    // Starts from a hull of 1, not 0, and mends on top of it: half of 10000 ends at 5001.
    hull = 1;
    heal_frac(std::clamp(share, 0.01, 1.0));
}

void RaidBoss::set_dormant(bool on) {
    dormant = on;
    lockable = !on;
    faction = on ? ShipFaction::RAID_DORMANT : ShipFaction::PIRATE;
}

Ship* RaidBoss::top_threat(const std::vector<Ship*>& ships) const {
    Ship *hated = nullptr, *nearest = nullptr;
    double most = 0, away = 0;
    for (Ship* ship : ships) {
        if (!ok(ship)) continue;
        const auto harm = threat.find(ship->id());
        // Strictly more, so of two with equal harm the earlier in the list is kept.
        if (harm != threat.end() && harm->second > most) {
            most = harm->second;
            hated = ship;
        }
        const double distance = kt::distance(ship->position(), position());
        if (!nearest || distance < away) {
            away = distance;
            nearest = ship;
        }
    }
    return hated ? hated : nearest;
}

std::string RaidBoss::type_label() const { return dormant ? "Dormant " + _class : _class; }

void RaidBoss::update(double delta) {
    _spark_in -= delta;
    Ship::update(delta);
}

void RaidBoss::take_damage(const Hit& hit) {
    if (dead || dormant || (hit.source && hit.source->faction == ShipFaction::PIRATE)) return;
    const double taken = hit.amount * dmg_mult;
    // Written this way round, it also turns away an amount that is not a number.
    if (!(taken > 0)) {
        if (hit.amount > 0) _glance_off();
        return;
    }
    // Booked before the fight has its say, so damage that the fight then takes away still draws
    // hatred. A drone's harm counts for the ship that controls it.
    if (hit.source) {
        const Ship* commander = hit.source->controller();
        threat[(commander ? commander : hit.source)->id()] += taken;
    }
    Hit rest = hit;
    rest.amount = _fight.on_boss_hit(*this, taken);
    Ship::take_damage(rest);
}

void RaidBoss::_glance_off() {
    if (_spark_in > 0) return;
    _spark_in = SPARK_GAP;
    Effects::spark(parent(), position() + visual_dice().direction() * radius, {0.6, 0.9, 1.0}, 0.25 * radius);
}

void RaidBoss::die(Ship* killer) {
    if (dead) return;
    // The fight hears of it while `dead` is still unset.
    _fight.on_boss_died(*this);
    Ship::die(killer);
}

} // namespace kt
