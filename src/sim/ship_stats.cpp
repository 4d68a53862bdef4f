/*
 * Turns a hull row and a fit into the numbers a ship flies with, and answers what it can do at the
 * moment. setup() picks the row, trims a pirate's fit and calls set_fit(), which builds the module
 * slots and lets _refit() work out maxima, bonuses and a table of module stats. The getters put on
 * top what changes in flight: running modules, electronic warfare, siege mode and the player's
 * ammo. Resists and drone range are worked out when asked for and kept until _refit() marks them
 * stale, so a change of hull or fit has to go through it.
 */
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/host.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

namespace kt {

// The row gives stats something to point at before setup() has run.
Ship::Ship() : SpaceObject("Ship", ObjectKind::SHIP), stats(&GameData::SHIPS["wren"]) {
    lockable = true;
    set_updating();
}

Ship::~Ship() = default;

// A maximum of 0 counts as full, so a layer that gets its first points in _refit() starts full,
// not empty.
static double share(double now, double max) { return max > 0 ? clamp01(now / max) : 1; }
static double factor(double column) { return column == 0 ? 1 : column; } // a column left out changes nothing

// ---- hull and fit

void Ship::setup(HullRef hull, ShipFaction side, const Fit& fit) {
    // Has to come before set_fit(), since _refit() reads the hull's base values from this row.
    stats = hull ? hull.get() : &GameData::SHIPS["wren"];
    ship_id = stats->id;
    faction = side;
    display_name = stats->name;
    kind = ObjectKind::SHIP;
    lockable = true;
    radius = stats->radius;
    bounty = stats->bounty;
    npc_drone_bay.assign(stats->drones.begin(), stats->drones.end());
    drone_hater = dice().chance(0.5);

    // _trim_pirate_fit() asks the current host for the system's security without a check, so
    // without a host the fit stays as given.
    if (faction == ShipFaction::PIRATE && SimHost::current()) {
        Fit trimmed = fit;
        _trim_pirate_fit(trimmed);
        set_fit(trimmed);
    } else {
        set_fit(fit);
    }
    // _refit() keeps the old shares of shield, armor, hull and cap, so a ship set up again would
    // keep its damage without this.
    make_whole();
    _set_model(MeshGen::ship_model(stats));
}

// Electronic warfare is for the lawless systems, and even there most pirates do without.
void Ship::_trim_pirate_fit(Fit& fit) {
    const double security = SimHost::current()->sys_sec();
    // The scrambler is taken out first and gets its own throw of the dice below, after the other
    // electronic warfare is sorted out. It comes back just where the full fit for this security
    // has one.
    std::erase(fit, GameData::NPC_SCRAM);
    const bool keeps =
        GameData::npc_ewar_in(security) && (stats->tier == "boss" || dice().chance(GameData::NPC_EWAR_CHANCE));
    if (!keeps) std::erase_if(fit, [](const std::string& id) { return GameData::is_ewar_module(id); });
    const Fit fullest = GameData::npc_fit(stats, security);
    if (std::ranges::find(fullest, GameData::NPC_SCRAM) != fullest.end() && dice().chance(GameData::NPC_SCRAM_CHANCE))
        fit.emplace_back(GameData::NPC_SCRAM);
    // Replaces the plain hull name from setup(), and comes last because it depends on the fit that
    // is left.
    display_name = GameData::npc_ewar_name(stats, fit);
}

void Ship::_set_model(std::unique_ptr<Node3D> made) {
    if (model) model->remove();
    model = nullptr;
    engines.clear();
    // No real glow is negative, so the next _update_engines() is sure to scale the new nodes.
    _eng_k = -1;
    if (!made) return;
    // The pointer is taken before add_node() gets the ownership.
    model = made.get();
    add_node(std::move(made));
    const auto plumes = model->marked(ModelMeta::PLUME);
    for (Node3D* engine : model->marked(ModelMeta::ENGINES))
        engines.push_back({engine, std::ranges::find(plumes, engine) != plumes.end()});
}

// Beams go first, as the references to them are in the slots that are cleared here. An id without
// a row still takes up a slot, so idx stays the place in the fit. Pointers to a ModuleState don't
// outlive this call.
void Ship::set_fit(const Fit& fit) {
    _kill_beams();
    modules.clear();
    for (const std::string& id : fit) {
        ModuleState& module = modules.emplace_back();
        module.row = GameData::MODULES.find(id);
        module.kind = module.row ? module.row->kind : ModuleKind::NONE;
        module.idx = static_cast<int>(modules.size()) - 1;
    }
    _fit = FitRows(fit);
    _refit();
}

void Ship::_refit() {
    // The shares are taken before the maxima change: a shield of 300 out of 600 becomes 400 when
    // the new maximum is 800.
    const double shares[] = {share(shield, max_shield), share(armor, max_armor), share(hull, max_hull),
                             share(cap, max_cap)};
    const auto sum = [this](Stat column) { return GameData::fit_bonus(_fit, column); };
    // Comes before the maxima and the table of flown stats, which both read it.
    bonus = GameData::passive_bonuses(_fit);
    warp_stab = sum(Stat::WARP_STAB_ADD);
    max_shield = (stats->shield + sum(Stat::SHIELD_ADD)) * hull_bonus(Bonus::SHIELD_HP);
    max_armor = (stats->armor + sum(Stat::ARMOR_ADD)) * hull_bonus(Bonus::ARMOR_HP);
    max_hull = stats->hull * hull_bonus(Bonus::HULL_HP) * bonus[Stat::HULL_HP_MULT];
    max_cap = (stats->cap + sum(Stat::CAP_ADD)) * hull_bonus(Bonus::CAP);
    shield = max_shield * shares[0];
    armor = max_armor * shares[1];
    hull = max_hull * shares[2];
    cap = max_cap * shares[3];

    _speed_base = stats->speed * hull_bonus(Bonus::SPEED);
    _cap_regen_rate = stats->cap_regen * hull_bonus(Bonus::CAP_REGEN);
    _lock_base = stats->lock_range * GameData::lock_range_class(stats) * hull_bonus(Bonus::LOCK_RANGE);
    // A negative range tells drone_range() to work it out again.
    _drone_range = -1;
    _res_stale = true;
    _fitted = {};
    _flown.clear();
    for (const ModuleDef* row : _fit) {
        _fitted.add(row->kind);
        // Modules of the same row have the same stats, so one entry serves them all.
        if (std::ranges::find(_flown, row, &Flown::row) != _flown.end()) continue;
        Flown& flown = _flown.emplace_back();
        flown.row = row;
        for (size_t i = 0; i < flown.stats.size(); ++i)
            flown.stats[i] = GameData::module_stat(stats, row, static_cast<Stat>(i + FIRST_FLOWN), bonus);
    }
}

std::string Ship::type_label() const {
    switch (faction) {
    case ShipFaction::PIRATE: return strf("Pirate %s", stats->cls);
    case ShipFaction::CAPSULEER: return strf("%s (%s)", stats->name, stats->cls);
    case ShipFaction::PLAYER:
    case ShipFaction::RAID_DORMANT:
    case ShipFaction::NONE: break;
    }
    return std::string(stats->cls);
}

// ---- modules as they are flown

double Ship::_flown_stat(const ModuleDef& module, Stat stat) const {
    const size_t column = static_cast<size_t>(stat) - FIRST_FLOWN; // factors wrap round and are too large
    if (column < std::tuple_size_v<decltype(Flown::stats)>)
        for (const Flown& flown : _flown)
            if (flown.row == &module) return flown.stats[column];
    // Also the way for a module that isn't in the fit: its stats are worked out on the spot.
    return GameData::module_stat(stats, module, stat, bonus);
}

// Running computers multiply: two with a factor of 1.2 give 1.44. Without one the result is 1.
double Ship::tcomp_mult(Stat key) const {
    double total = 1;
    if (!_fitted.has(ModuleKind::TCOMP)) return total;
    for (const ModuleState& module : modules)
        if (module.running(ModuleKind::TCOMP)) total *= GameData::module_stat(stats, module.row, key);
    return total;
}

// Builds up in layers: the fitted value, then computers and disruption for weapons, then siege
// mode for capital weapons. Ammo isn't in it; loaded_stat() and weapon_dps() add that.
double Ship::module_stat(ModuleRef module, Stat stat) const {
    if (!module) return 0;
    double value = _flown_stat(*module, stat);
    if (module->kind == ModuleKind::WEAPON) {
        switch (stat) {
        case Stat::DAMAGE:
        case Stat::DOT: value *= tcomp_mult(Stat::DAMAGE_MULT); break;
        case Stat::OPTIMAL:
        case Stat::FALLOFF: value *= tcomp_mult(Stat::RANGE_MULT) * ewar_mult(EwarEffect::TDISRUPT); break;
        case Stat::TRACKING: value *= tcomp_mult(Stat::TRACKING_MULT) * ewar_mult(EwarEffect::TDISRUPT); break;
        default: break;
        }
    }
    if (stat != Stat::DAMAGE && stat != Stat::DOT && stat != Stat::TRACKING) return value;
    const ModuleState* siege = siege_module();
    if (!siege || !GameData::is_capital_weapon(module)) return value;
    // Damage over time takes the same factor as damage, and a factor missing from the siege row
    // leaves the value as it is.
    return value * factor(stat == Stat::TRACKING ? siege->row->tracking_mult : siege->row->damage_mult);
}

SimHost* Ship::players_host() const { return is_player ? SimHost::current() : nullptr; }

// Charges count for the player's ship alone; for the others this equals module_stat(). The reach
// stats share one factor of the charge, and the blast radius has another.
double Ship::loaded_stat(const ModuleState& module, Stat stat) const {
    const double value = module_stat(module.row, stat);
    const bool reach = stat == Stat::OPTIMAL || stat == Stat::FALLOFF || stat == Stat::RANGE;
    if (!reach && stat != Stat::RADIUS) return value;
    SimHost* host = players_host();
    const WeaponType type = host ? GameData::weapon_ammo_type(module.row) : WeaponType::NONE;
    if (type == WeaponType::NONE) return value;
    return value * GameData::charge_mult(host->ammo_for(type), reach ? &AmmoDef::range_mult : &AmmoDef::radius_mult);
}

DpsPair Ship::weapon_dps(ModuleRef module, AmmoRef charge) const {
    if (!module) return {};
    const double damage = module_stat(module, Stat::DAMAGE) * GameData::charge_mult(charge, &AmmoDef::damage_mult);
    const double cycle = module_stat(module, Stat::CYCLE);
    // A weapon with damage over time is reckoned with its stacks and their duration, and passes 0
    // where others pass their highest ramp.
    if (!GameData::is_dot_weapon(module))
        return GameData::dps_pair(damage, cycle,
                                  GameData::is_ramp_weapon(module) ? module_stat(module, Stat::RAMP_MAX) : 0);
    return GameData::dps_pair(damage, cycle, 0,
                              module_stat(module, Stat::DOT) * GameData::charge_mult(charge, &AmmoDef::dot_mult),
                              GameData::dot_stacks(stats, module), module_stat(module, Stat::DOT_TIME));
}

double Ship::module_ramp(int slot) const {
    // A slot outside the fit has no ramp, so callers needn't check the number.
    return slot >= 0 && slot < static_cast<int>(modules.size()) ? modules[slot].ramp : 0;
}

void Ship::_cool(ModuleState& module) {
    module.ramp = 0;
    module.ramp_tgt = 0;
}

// ---- what the ship can do now

const ResistTable& Ship::resists() const {
    // One bit for each running hardener: slots 0 and 2 give binary 101, which is 5. As long as the
    // key stays the same and no refit came between, the kept table is returned. It is a reference
    // to that table, so a later call can change what the caller sees.
    uint64_t key = 0;
    if (_fitted.has(ModuleKind::HARDENER))
        for (const ModuleState& module : modules)
            if (module.running(ModuleKind::HARDENER)) key |= uint64_t{1} << (module.idx % 64);
    if (_res_stale || key != _res_key) {
        FitRows running;
        for (const ModuleState& module : modules)
            if (module.running(ModuleKind::HARDENER)) running.add(module.row);
        _res = GameData::ship_resists(stats, _fit, running);
        _res_key = key;
        _res_stale = false;
    }
    return _res;
}

// The farthest that a weapon or bomb gets, with the full falloff, while fight_range() looks for
// the distance at which everything works. Without either it is 0.
double Ship::weapon_reach() const {
    double reach = 0;
    for (const ModuleDef* row : _fit) {
        if (row->kind == ModuleKind::WEAPON)
            reach = std::max(reach, module_stat(row, Stat::OPTIMAL) + module_stat(row, Stat::FALLOFF));
        else if (row->aoe == AoeType::BOMB)
            reach = std::max(reach, module_stat(row, Stat::RANGE));
    }
    return reach;
}

// The shortest range in the fit decides, so that nothing is left out of reach. Falloff counts
// half: an optimal of 400 with a falloff of 200 makes 500. Rows without a range are passed over,
// and if none has one the answer is 60.
double Ship::fight_range() const {
    double shortest = 0;
    for (const ModuleDef* row : _fit) {
        double range = 0;
        if (row->kind == ModuleKind::WEAPON)
            range = module_stat(row, Stat::OPTIMAL) + module_stat(row, Stat::FALLOFF) / 2;
        else if (row->kind == ModuleKind::EWAR)
            range = module_stat(row, Stat::RANGE);
        else if (row->kind == ModuleKind::AOE)
            range = module_stat(row, row->aoe == AoeType::BOMB ? Stat::RANGE : Stat::RADIUS);
        if (range > 0 && (shortest == 0 || range < shortest)) shortest = range;
    }
    return shortest > 0 ? shortest : 60;
}

double Ship::lock_range() const { return _lock_base * bonus[Stat::LOCK_RANGE_MULT] * ewar_mult(EwarEffect::DAMP); }

// Siege mode pins the ship whatever else runs. A propulsion module counts from the moment it is
// switched on, even before its cycle has started.
double Ship::max_speed() const {
    if (in_siege()) return 0;
    double speed = _speed_base * tailwind * bonus[Stat::SPEED_MULT] * ewar_mult(EwarEffect::WEB);
    if (_fitted.has(ModuleKind::PROP))
        for (const ModuleState& module : modules)
            if (module.active && module.kind == ModuleKind::PROP) speed *= factor(module.row->speed_mult);
    return speed;
}

// Points into modules, so it holds until the next set_fit(). Null means that the ship isn't in
// siege mode.
const ModuleState* Ship::siege_module() const {
    if (_fitted.has(ModuleKind::SIEGE))
        for (const ModuleState& module : modules)
            if (module.running(ModuleKind::SIEGE)) return &module;
    return nullptr;
}

double Ship::siege_left() const {
    const ModuleState* siege = siege_module();
    return siege ? std::max(0.0, siege->timer) : 0;
}

// Whoever the player doesn't fly does without upgrades, and is given half as much again.
double Ship::drone_range() const {
    if (_drone_range < 0)
        _drone_range = is_player ? GameData::drone_control_range(stats, _fit)
                                 : 1.5 * GameData::drone_control_range(stats, FitRows());
    return _drone_range;
}

} // namespace kt
