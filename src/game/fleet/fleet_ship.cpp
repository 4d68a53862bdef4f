/*
 * Flies the ship of a fleet pilot who isn't the flown one. update() moves it on every frame, but
 * _think() decides only once per Helm::THINK_GAP, trying in turn to follow the leader's warp,
 * fight, mine, and orbit the leader or stop. Whichever step takes over ends the thought. Orders
 * are read from the Pilot, found anew by id each time, while `_foe`, `_followed` and
 * `_has_no_rock` carry decisions from one thought to the next. Mined ore goes straight into the
 * cargo of the ship's record.
 */
#include "game/fleet/fleet_ship.h"

#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "sim/asteroid.h"
#include "sim/helm.h"
#include "sim/host.h"
#include "sim/nearest.h"
#include "sim/sides.h"

namespace kt {

static constexpr double MINE_REACH = 3000, ASSIST_REACH = 6000; // between surfaces
static constexpr double REFOCUS_GAP = 3; // seconds

// The random first wait spreads the ships' thoughts over different frames.
FleetShip::FleetShip(Fleet& fleet, int pilot_id)
    : pilot_id(pilot_id), _fleet(fleet), _think_in(dice().range(0.05, Helm::THINK_GAP)) {}

void FleetShip::setup_fleet_ship(const Pilot& pilot, const OwnedShip& ship) {
    // Goes first, because the name reads the ship's stats and the noted damage is laid over the
    // finished ship.
    setup(ship.type, ShipFaction::PLAYER, ship.fitting);
    npc_drone_bay.clear();
    display_name = strf("%s (%s)", Fleet::pilot_name(pilot), stats->name);
    pilot.condition.value_or(ShipShares::noted_in(ship)).apply_to(*this);
}

std::string FleetShip::type_label() const { return strf("%s (your fleet)", stats->cls); }

void FleetShip::update(double delta) {
    if (dead) return;
    Ship::update(delta);
    _think_in -= delta;
    // Checked again, as the ship may have died in Ship::update().
    if (dead || _think_in > 0) return;
    // Set anew instead of added to, so a long frame brings one thought and not several in a row.
    _think_in = Helm::THINK_GAP;
    if (Pilot* pilot = _fleet.find(pilot_id)) _think(*pilot);
}

void FleetShip::_think(Pilot& pilot) {
    if (is_warping()) return;
    Ship* leader = _fleet.leader();
    // Before any foe: a ship that fought on would be left behind.
    if (leader && pilot.follows() && _follow_warp(pilot, *leader)) return;
    // Everything below may steer, which would break off the alignment for a warp under way.
    if (nav == Nav::WARP_ALIGN) return;

    Helm::defend(*this, {}, ok(_foe));
    _foe = _choose_foe(pilot, leader);
    if (_foe && _is_armed()) return _fight(pilot, *_foe);
    _rest(pilot);
    // When _mine() gives up for good it sets the mode to FOLLOW, so the same thought can go on to
    // follow the leader below.
    if (steered || (pilot.mode == FleetMode::MINE && _mine(pilot))) return;
    _stop_modules({ModuleKind::MINER});
    if (leader && pilot.follows()) {
        // The rank gives each follower an orbit of its own: with a radius of 10, rank 0 circles at
        // 60 and rank 2 at 84.
        const double away = surface_distance_to(*leader), range = 40 + 2 * radius + 12 * pilot.rank;
        // From a belt at the other end of the system, flying there would take hours.
        if (away > ASSIST_REACH && command_warp(*leader, range)) return;
        Helm::orbit(*this, *leader, range, away > 300 ? 1 : 0.75);
    } else if ((nav == Nav::ORBIT || nav == Nav::APPROACH || nav == Nav::KEEP_RANGE) &&
               !(ok(nav_target) && nav_target->kind == ObjectKind::ASTEROID)) {
        // Ends an orbit or approach left over from following or fighting.
        stop();
    }
}

// ---- following

bool FleetShip::_follow_warp(const Pilot& pilot, const Ship& leader) {
    SpaceObject* target = leader.nav == Nav::WARP_ALIGN || leader.is_warping() ? leader.warp_target.get() : nullptr;
    if (!ok(target)) {
        _followed = nullptr;
        return false;
    }
    // Each warp of the leader is answered once. Even if the command failed, this returns true, so
    // neither it nor the note is repeated; _followed is cleared when the leader's warp is over.
    if (_followed == target) return true;
    _followed = target;
    _stop_modules(Helm::ARMS);
    _stop_modules({ModuleKind::MINER});
    // Ships that warp together land at different distances, not all at the leader's.
    const double beside = dice().range(8, 30);
    if (!command_warp(*target, leader.warp_land + beside) && warp_blocked())
        _fleet.note(strf("%s can't follow you into warp: warp drive disrupted", Fleet::pilot_name(pilot)));
    return true;
}

// ---- foes

bool FleetShip::_is_armed() const { return has_module(Helm::ARMS); }

// Every choice of a foe passes through here, so one that died, warps or is 6000 or more away drops
// out at the next thought.
Ship* FleetShip::_enemy(SpaceObject* object) const {
    Ship* ship = ok(object) ? object->as_ship() : nullptr;
    if (!ship || ship->dead || ship->is_warping()) return nullptr;
    const Ship* owner = ship->controller(); // null for a drone without one, which goes in this frame
    // The controller's side counts, so a drone is as hostile as its owner.
    const bool hostile = owner && at_war(ShipFaction::PLAYER, *owner);
    return hostile && surface_distance_to(*ship) < ASSIST_REACH ? ship : nullptr;
}

std::vector<Ship*> FleetShip::_attackers() const {
    std::vector<Ship*> attackers;
    for (const Ship* ship : _fleet.fleet_ships()) {
        // The reach in _enemy() is measured from this ship, not from the one being shot at.
        Ship* attacker = _enemy(ship->is_player ? ship->last_attacker : ship->aggressor);
        if (attacker && std::ranges::find(attackers, attacker) == attackers.end()) attackers.push_back(attacker);
    }
    return attackers;
}

// The highest score wins. Distance counts in each focus, but an EWAR ship at 5000 (9,995,000)
// still beats a plain one at 100 (-100). Hit points weigh less: for WEAKEST, 500 points at 1000
// away (-51,000) beat 480 at 5000 (-53,000).
double FleetShip::foe_score(FleetFocus focus, const Foe& foe) {
    double score = -foe.away;
    switch (focus) {
    case FleetFocus::EWAR: score += foe.has_ewar ? 1e7 : 0; break;
    case FleetFocus::SMALLEST: score -= 1e4 * foe.mass; break;
    case FleetFocus::LARGEST: score += 1e4 * foe.mass; break;
    case FleetFocus::WEAKEST: score -= 100 * foe.points; break;
    case FleetFocus::TOUGHEST: score += 100 * foe.points; break;
    default: break;
    }
    return score;
}

Ship* FleetShip::_choose_by(FleetFocus focus) const {
    Ship* best = nullptr;
    double highest = 0;
    const auto weigh = [&](Ship& ship) {
        const double score = foe_score(focus, {.away = surface_distance_to(ship),
                                               .points = ship.shield + ship.armor + ship.hull,
                                               .mass = GameData::ship_mass(ship.stats),
                                               .has_ewar = ship.has_module({ModuleKind::EWAR})});
        // Scores are mostly negative, so the first ship is taken whatever its score; compared with
        // the initial 0 it would lose. On a tie the earlier one stays.
        if (best && score <= highest) return;
        best = &ship;
        highest = score;
    };
    if (focus == FleetFocus::ATTACKERS) {
        for (Ship* attacker : _attackers()) weigh(*attacker);
    } else if (SimHost* host = SimHost::current()) {
        for (SpaceObject* object : host->space_objects())
            if (object->kind == ObjectKind::SHIP)
                if (Ship* ship = _enemy(object)) weigh(*ship);
    }
    return best;
}

Ship* FleetShip::_choose_foe(const Pilot& pilot, const Ship* leader) {
    // Goes before mode, focus and whoever is shooting this ship.
    if (Ship* foe = _enemy(called)) return foe;
    const bool assists = pilot.mode == FleetMode::ASSIST;
    if (assists && pilot.focus == FleetFocus::LEADER) {
        if (Ship* aimed_at = leader ? _enemy(leader->active_target) : nullptr) return aimed_at;
    } else if (assists) {
        // A foe picked by focus is kept for REFOCUS_GAP, so that small changes in score don't make
        // the ship switch at each thought. One that drops out is replaced at once.
        _refocus_in -= Helm::THINK_GAP;
        if (Ship* foe = _refocus_in > 0 ? _enemy(_foe) : nullptr) return foe;
        _refocus_in = REFOCUS_GAP;
        if (Ship* foe = _choose_by(pilot.focus)) return foe;
    }
    if (Ship* attacker = _enemy(aggressor)) {
        // Whoever turned to each attacker would never have one locked.
        Ship* foe = _enemy(_foe);
        const auto reaches = [this](const Ship& ship) { return surface_distance_to(ship) < fight_range(); };
        // The ship turns to its attacker only if that one is within fight range, the present foe
        // isn't, and they have different commanders. With a range of 2000, a foe at 2500 is
        // dropped for an attacker at 1500, but a foe at 1800 is kept.
        const bool stays =
            foe && (&commander_of(*foe) == &commander_of(*attacker) || reaches(*foe) || !reaches(*attacker));
        return stays ? foe : attacker;
    }
    // Outside Assist mode a ship doesn't step in for others; it answers only those who shot at it.
    if (!assists) return nullptr;
    if (Ship* foe = _enemy(_foe)) return foe;
    const std::vector<Ship*> attackers = _attackers();
    return attackers.empty() ? nullptr : attackers.front();
}

static bool is_rock(const SpaceObject& object) { return object.kind == ObjectKind::ASTEROID; }

void FleetShip::_fight(const Pilot& pilot, Ship& foe) {
    _stop_modules({ModuleKind::MINER});
    if (!steered) Helm::close_in(*this, foe, fight_range(), 6, 2000);
    const bool mines = pilot.mode == FleetMode::MINE;
    // The drive goes on with the guns, and then stays on.
    Helm::attack(*this, foe, steered || called ? Helm::ARMS : Helm::ARMS_AND_DRIVE,
                 [mines](const SpaceObject& object) { return mines && is_rock(object); });
}

void FleetShip::_rest(const Pilot& pilot) {
    _stop_modules(Helm::ARMS);
    const bool mines = pilot.mode == FleetMode::MINE;
    // Runs over a copy, as unlock() changes the list. Only a miner's locks on asteroids survive.
    for (const Ref<SpaceObject>& lock : std::vector(locked))
        if (!lock || !mines || !is_rock(*lock)) unlock(lock);
    std::erase_if(locking, [&](const PendingLock& lock) { return !lock.object || !mines || !is_rock(*lock.object); });
}

// ---- mining

Asteroid* FleetShip::_rock() const {
    Asteroid* mined = nullptr;
    for (const ModuleState& module : modules)
        if (module.active && module.kind == ModuleKind::MINER && ok(module.target))
            if (auto* rock = module.target->as<Asteroid>()) mined = rock;
    SimHost* host = SimHost::current();
    if (mined || !host) return mined;
    return static_cast<Asteroid*>(nearest(*this, MINE_REACH, host->space_objects(), [](const SpaceObject* object) {
        return ok(object) && is_rock(*object) && static_cast<const Asteroid*>(object)->amount > 0;
    }));
}

bool FleetShip::_mine(Pilot& pilot) {
    const auto give_up = [&](std::string_view why) {
        _fleet.note(strf("%s%s - now following you", Fleet::pilot_name(pilot), why));
        pilot.mode = FleetMode::FOLLOW;
        _fleet.changed();
        return false;
    };
    if (_fleet.cargo_free(pilot) < 1) return give_up(": cargo hold full of ore");
    // 1e9 stands for no laser found. Otherwise the shortest range counts, so that all of them
    // reach: 1200 and 1500 give 1200.
    double reach = 1e9;
    for (const ModuleState& module : modules)
        if (module.kind == ModuleKind::MINER) reach = std::min(reach, module_stat(module.row, Stat::RANGE));
    if (reach == 1e9) return give_up(" has no mining lasers fitted");
    Asteroid* rock = _rock();
    if (!rock && !_has_no_rock)
        _fleet.note(strf("%s finds no asteroid within %s", Fleet::pilot_name(pilot), GameData::fmt_dist(MINE_REACH)));
    // Remembered so that the note comes once per search, and again only after a rock was found in
    // between.
    _has_no_rock = !rock;
    if (!rock) return false;

    // With a reach of 1200, rank 0 stops within 1020 and rank 3 within 732.
    const double place = 0.85 - 0.08 * pilot.rank; // several ships at one rock don't stand inside each other
    if (surface_distance_to(*rock) > place * reach) {
        nav = Nav::APPROACH;
        nav_target = rock;
        speed_fraction = 1;
        return true;
    }
    stop();
    if (!is_locked(rock)) {
        // Approach, lock and lasers take several thoughts; returning true meanwhile keeps _think()
        // from sending the ship back to its leader.
        if (is_locking(rock)) return true;
        unlock_all(); // earlier rocks would leave no lock for a foe
        try_lock(*rock);
        return true;
    }
    active_target = rock;
    for (ModuleState& module : modules)
        if (module.kind == ModuleKind::MINER && !module.active) switch_on(module);
    return true;
}

void FleetShip::_finish_mining(ModuleState& module) {
    Pilot* pilot = _fleet.find(pilot_id);
    auto* rock = ok(module.target) ? module.target->as<Asteroid>() : nullptr;
    // The rock may be gone or out of range by now, and the pilot no longer in `others`; then
    // nothing is mined.
    if (!pilot || !rock || surface_distance_to(*rock) > module_stat(module.row, Stat::RANGE)) return switch_off(module);
    const long long room = how_many_fit(_fleet.cargo_free(*pilot), GameData::item_volume(rock->ore));
    // The hold and the rock change by the same number: a yield of 40 units with room for 25 moves
    // 25.
    const long long units = std::min(rock->units_in(module_stat(module.row, Stat::YIELD)), room);
    if (units > 0) {
        _fleet.ship(*pilot).cargo_ore[rock->ore] += units;
        rock->mined(units);
    }
    if (units <= 0 || rock->amount <= 0) switch_off(module);
}

// ---- harm

void FleetShip::take_damage(const Hit& hit) {
    // Returns before `aggressor` is set, so a stray shot from the player's side neither harms the
    // ship nor gives it a foe.
    if (hit.source && hit.source->faction == ShipFaction::PLAYER) return;
    Ship::take_damage(hit);
    if (hit.source && !dead) aggressor = hit.source;
}

void FleetShip::die(Ship* killer) {
    if (dead) return;
    // Told while the ship still counts as alive; the check above keeps a loss from being reported
    // twice.
    _fleet.on_ship_lost(*this);
    Ship::die(killer);
}

} // namespace kt
