/*
 * Flies a hired ship by its own judgement between the raid's calls. Ship::update runs every tick,
 * but decisions wait for _think_in and then go in order: defend, repair, choose a target, move,
 * shoot. The call in post ranks first, with the nearest enemy as the fallback.
 */
#include "game/raids/wingman.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "sim/helm.h"

namespace kt {

// A random first wait keeps wingmen that are hired together from all thinking in the same tick.
Wingman::Wingman(Raids& raids) : _raids(raids), _think_in(dice().range(0.05, Helm::THINK_GAP)) {}

void Wingman::setup_wingman(const WingmanLoadout& loadout, std::string_view given_name) {
    const HullDef& hull = GameData::SHIPS[loadout.hull];
    // One counter per slot type walks its pool and wraps round: two modules in three slots give
    // the first, the second and the first again. A pool must not be empty if the hull has slots
    // that draw on it.
    int next[count_of<Slot>()] = {};
    Fit fit;
    for (const Slot type : GameData::slot_layout(hull)) {
        const auto& pool = type == Slot::HIGH ? loadout.high : type == Slot::MID ? loadout.mid : loadout.low;
        fit.emplace_back(pool[next[static_cast<size_t>(type)]++ % pool.size()]);
    }
    setup(hull, ShipFaction::PLAYER, fit);
    npc_drone_bay.clear();
    _name = given_name;
    display_name = strf("%s (Raid %s)", given_name, loadout.name);
}

std::string Wingman::type_label() const { return strf("%s (raid wingman)", stats->cls); }

bool Wingman::is_healer() const { return has_module({ModuleKind::REMOTE}); }

void Wingman::update(double delta) {
    if (dead) return;
    Ship::update(delta);
    _think_in -= delta;
    // Asked again because Ship::update may have killed it.
    if (dead || _think_in > 0) return;
    _think_in = Helm::THINK_GAP;
    _think();
}

void Wingman::_think() {
    if (is_warping()) return;
    Helm::defend(*this, {.boost_below = 0.85, .spare_cap = 0.12}, true);
    ai_remote_reps(_raids.members());
    Ship* target = post.target;
    if (!_raids.is_enemy(target)) target = _raids.nearest_enemy(position(), Fight::SIGHT);
    _move(target);
    _shoot(target);
}

void Wingman::_move(Ship* target) {
    if (post.pos) return _raids.steer(*this, post);
    if (target)
        Helm::close_in(*this, *target, fight_range(), 40, 2000);
    else
        RaidCalls::release(*this);
    Helm::drive(*this, target && surface_distance_to(*target) > 1.3 * fight_range());
}

void Wingman::_shoot(Ship* target) {
    if (!target) return _stop_modules({ModuleKind::WEAPON});
    const bool aims =
        Helm::attack(*this, *target, {ModuleKind::WEAPON, ModuleKind::TCOMP},
                     [this](const SpaceObject& object) { return _raids.is_member(&object) || object.as<RaidBoss>(); });
    if (!aims) return;
    // Whom the fight will call next is locked by then.
    for (Ship* next : _raids.enemies())
        if (next->as<RaidBoss>()) try_lock(*next);
}

void Wingman::take_damage(const Hit& hit) {
    // Hits from the player's faction are dropped here; a hit without a source still counts.
    if (!hit.source || hit.source->faction != ShipFaction::PLAYER) Ship::take_damage(hit);
}

void Wingman::die(Ship* killer) {
    // Told before Ship::die, and only while it still lives, so that the raid hears of one death
    // once.
    if (!dead) _raids.on_ally_died(*this);
    Ship::die(killer);
}

} // namespace kt
