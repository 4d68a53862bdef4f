#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/table.h"
#include "data/vocab.h"
#include "engine/base/math.h"

// The rows of the catalogue and the galaxy. They are written as `{.id = "wren", .name = "Settler", ...}`, members in the
// order in which they stand here. Texts are constants: a row made while the game runs points to them too.
//
// Units: one world unit is 10 metres; seconds; m3; whole credits; hit points; colours are red, green and blue from 0
// to 1. A number that is left out reads 0, which says that the row doesn't have that column.
namespace kt {

// One number for each damage type.
struct ByDamage {
    double em = 0, thermal = 0, kinetic = 0, explosive = 0;

    constexpr double operator[](DamageType type) const { return const_cast<ByDamage&>(*this)[type]; }
    constexpr double& operator[](DamageType type) {
        switch (type) {
        case DamageType::EM: return em;
        case DamageType::THERMAL: return thermal;
        case DamageType::KINETIC: return kinetic;
        case DamageType::EXPLOSIVE:
        case DamageType::NONE: break;
        }
        return explosive;
    }
    constexpr double sum() const { return em + thermal + kinetic + explosive; }
    bool operator==(const ByDamage&) const = default;
};
constexpr ByDamage all_types(double value) { return {value, value, value, value}; }

// The share of each damage type. In rows the shares may have any sum; `dmg_profile` gives them with the sum 1.
using DamageProfile = ByDamage;

// The fraction of damage that each layer removes, or an addition to it.
struct ResistTable {
    ByDamage shield, armor, hull;

    constexpr const ByDamage& operator[](Layer layer) const { return const_cast<ResistTable&>(*this)[layer]; }
    constexpr ByDamage& operator[](Layer layer) {
        return layer == Layer::SHIELD ? shield : layer == Layer::ARMOR ? armor : hull;
    }
    bool operator==(const ResistTable&) const = default;
};

// ---- hulls

struct HullBonus {
    Bonus key = Bonus::NONE;
    int percent = 0;
    bool operator==(const HullBonus&) const = default;
};
using HullBonuses = FixedList<HullBonus, 8>; // in the order in which texts list them

// What a hull's model is built from when the assets hold no model file for it. Sizes are world units.
struct HullModelSpec {
    // "wedge", "dart", "block", "spine", "hauler", "barge", "carrier", "bomber", "mender", "grove", "kindle" or "raider";
    // left out, a plain wedge is built from the radius.
    std::string_view style;
    double len = 0, w = 0, h = 0;
    int engines = 2;
    int turrets = 0;
    int pods = 0;
    bool wings = false;
    int rings = 0, bays = 0, racks = 0, vents = 0, tanks = 0;
    bool armor = false;
};

struct HullDef {
    std::string_view id, name;
    std::string_view cls; // the class that the player reads; rules follow from its words
    int price = 0;
    int high = 0, mid = 0, low = 0; // slots
    double speed = 0;
    double inertia = 3; // seconds; also the hull's mass for stasis webs
    double shield = 0, armor = 0, hull = 0;
    double cap = 0, cap_regen = 0;
    double cargo = 0;
    double lock_range = 0;
    int max_locks = 1;
    double radius = 5;
    double drone_bay = -1, bandwidth = -1; // m3 and Mbit; left out, class and category decide
    int max_drones = 5;
    bool fighters = false;
    int flight = 0; // places in a supercarrier's flight hangar
    double flight_range = 6000;
    Color color{0.5, 0.5, 0.5}, accent{0.3, 0.85, 1.0}, engine{0.45, 0.75, 1.0};
    HullModelSpec model;
    int ship_bays = 0, bay_size = -1; // of ferries; the largest hull size that a bay takes
    ResistTable resists; // added to the resistances of the hull's line
    HullBonuses bonuses;
    std::string_view desc;
    bool dread = false; // the hull is a dreadnought, whatever its class says
    std::string_view icon; // left out, the id names the picture

    // Pirates only.
    bool npc = false;
    std::string_view faction = "syndicate";
    std::string_view tier; // "frigate", "destroyer", "cruiser", "battlecruiser", "battleship", "boss"
    int bounty = 0;
    FixedList<std::string_view, 12> fit; // modules; a pirate needs no slots
    FixedList<std::string_view, 8> drones;
    double orbit = 0; // fighting distance before the range factor of its class; 0: its weapons decide
    double aggro = 2500; // distance up to which it attacks
    std::string_view loot = "syndicate_insignia";
    FixedList<std::string_view, 4> boss_loot;

    // Set when the table is built, from the class.
    HullCategory category = HullCategory::OTHER;
};

struct ShipTreeRow {
    std::string_view id, parent; // the root's parent is ""
    int column = 0; // hull size, from 0 (frigate) to 5 (capital)
};
struct ShipLineDef {
    std::string_view id, name;
    Color color;
    std::string_view desc;
    std::vector<ShipTreeRow> tree; // every parent stands before its children
};

// ---- modules and charges

struct ModuleDef {
    std::string_view id, name;
    std::string_view short_name; // fits on a button
    ModuleKind kind = ModuleKind::NONE;
    WeaponType wtype = WeaponType::NONE;
    AoeType aoe = AoeType::NONE;
    EwarEffect effect = EwarEffect::NONE; // electronic warfare only
    Layer repairs = Layer::NONE; // the layer that a remote repairer restores
    ModuleSize size = ModuleSize::NONE;
    Slot slot = Slot::NONE; // left out, the kind decides
    int price = 0;
    double cycle = 0, cap = 0; // seconds, and capacitor for each cycle

    double damage = 0;
    DamageProfile dmg;
    double optimal = 0, falloff = 0;
    double tracking = 0; // radians per second
    double speed = 0; // how fast a canister or bomb flies
    double radius = 0; // reach of a blast
    double sig = 0; // hull radius from which a bomb does full damage
    double ramp_step = 0, ramp_max = 0; // fractions added for each cycle and at most; 0: the module doesn't ramp
    double dot = 0; // damage a second for each Corrosion stack; only corrosion launchers have it
    double stacks = 0, dot_time = 0;

    double yield = 0; // m3 a cycle
    double range = 0;
    double amount = 0; // hit points or capacitor a cycle
    double strength = 0;
    double hot = 0, hot_time = 0; // shield a second for each regeneration stack, and its seconds
    double jump = 0, cooldown = 0;
    double probes = 0, scan_strength = 0;

    // Factors. On passives they act always, on tracking computers, siege modules and propulsion while they run.
    double speed_mult = 0, damage_mult = 0, range_mult = 0, tracking_mult = 0, mining_mult = 0, cap_regen_mult = 0;
    double lock_range_mult = 0, warp_mult = 0, cargo_mult = 0;
    double drone_damage_mult = 0, drone_hp_mult = 0, drone_speed_mult = 0, drone_tracking_mult = 0;
    double drone_range_mult = 0, drone_mining_mult = 0, aoe_damage_mult = 0, aoe_radius_mult = 0;
    double hull_hp_mult = 0, shield_regen_mult = 0, scan_mult = 0;
    // Additions of passives.
    double shield_add = 0, armor_add = 0, cap_add = 0, warp_stab_add = 0, drone_control_add = 0;
    ResistTable resist; // passives always give it, hardeners while they run
    bool dc = false; // the module is a damage control: only the first in a fit counts

    bool missile = false; // the weapon fires canisters instead of shots
    bool scram_stops = false; // a warp scrambler shuts it down
    bool dread_only = false, capital_only = false;
    bool npc = false; // only pirates have it: it is never sold or built
    Rarity rarity = Rarity::NONE; // rare modules are found, never bought
    std::string_view loot_faction; // the faction whose wrecks hold the module
    std::string_view icon; // the module whose icon it borrows
    Color color;

    double stat(Stat column) const; // 0 for a column that modules don't have
    AimsAt aims_at() const;
    bool has_resist() const { return resist != ResistTable(); }
};

struct AmmoDef {
    std::string_view id, name;
    WeaponType wtype = WeaponType::NONE; // the modules that burn it
    int price = 0;
    double volume = 0;
    double damage_mult = 1, range_mult = 1, radius_mult = 1, dot_mult = 1;
    DamageProfile dmg; // instead of the weapon's own; left out, that one holds
    std::string_view desc;
};

struct DroneDef {
    std::string_view id, name;
    DroneSize size = DroneSize::NONE;
    DroneRole role = DroneRole::NONE;
    int price = 0;
    double volume = 0, bandwidth = 0;
    DamageProfile dmg;
    double damage = 0, cycle = 0;
    double optimal = 0, falloff = 0, tracking = 0;
    double speed = 0;
    double shield = 0, armor = 0, hull = 0;
    double radius = 0;
    double yield = 0, range = 0, amount = 0;
    EwarEffect effect = EwarEffect::NONE;
    double strength = 0;
    std::string_view model;
    Color color;
    bool npc = false; // only pirates fly it
    std::string_view desc;

    double stat(Stat column) const; // 0 for a column that drones don't have
};

struct EwarEffectDef {
    std::string_view name;
    std::string_view code; // three letters, for badges
    Color color;
    std::string_view what; // what it acts on, as words within a text
    bool takes_share = false; // its strength is the share that it takes off that, at most EWAR_MAX_STRENGTH
};

// ---- items

struct OreDef {
    std::string_view id; // also its name
    Color color;
    double price = 0; // at a regional factor of 1
    double volume = 0;
};
struct LootItemDef {
    std::string_view id, name;
    int price = 0;
};
struct KitDef {
    std::string_view id, name;
    int price = 0;
    double volume = 0;
    std::string_view structure; // the structure that is anchored with it
};
struct StructureDef {
    std::string_view id, name, kit;
    double radius = 0;
    double anchor_time = 0;
    double ore_rate = 0; // the share of the ore price that it pays; 0: it buys none
    struct Defense {
        double damage = 0; // 0: no battery
        DamageProfile dmg;
        double range = 0, cycle = 0;
        Color color;
    } defense;
    std::string_view desc;
};
struct RarityDef {
    std::string_view name, tier; // the tier is its badge on icons
    Color color;
};

// ---- the galaxy

struct FactionDef {
    std::string_view id, name;
    double boss_sec = 0.05; // bosses wait at belts up to this security
    double boss_chance = 0.15; // the chance of each pirate there to be one
};

// What a system or its region says about combat sites; left out: by security.
struct SiteSettings {
    int site_level_bonus = 0;
    std::vector<std::string_view> sites; // kinds; empty allows all
    int anomalies = -1, signatures = -1;
};

struct SystemDef {
    std::string_view id; // also its name
    std::string_view region;
    double sec = 0;
    Vec2 map; // y grows to the south
    Color tint, star; // of its nebulas, and of its sun
    FixedList<std::string_view, 8> links;
    int planets = 1, belts = 0;
    FixedList<std::string_view, 4> stations;
    FixedList<std::string_view, 4> ores; // an ore named twice is twice as likely
    std::string_view faction; // left out, the region's holds
    SiteSettings site_settings;
};

struct RegionDef {
    std::string_view id, name;
    std::string_view faction = "syndicate";
    Color color;
    Vec2 label_at;
    std::string_view desc;
    std::vector<std::string_view> stock_from; // regions whose three lists hold here, too
    std::vector<std::string_view> ships, modules, drops;
    SiteSettings site_settings;
};

// ---- references

const HullDef* find_row(std::string_view id, const HullDef*);
const ModuleDef* find_row(std::string_view id, const ModuleDef*);
const AmmoDef* find_row(std::string_view id, const AmmoDef*);
const DroneDef* find_row(std::string_view id, const DroneDef*);

using HullRef = RowRef<HullDef>; // "" or null: no hull
using ModuleRef = RowRef<ModuleDef>;
using AmmoRef = RowRef<AmmoDef>;
using DroneRef = RowRef<DroneDef>;

// The modules of a player's ship, one id a slot, "" in empty ones.
using Fit = std::vector<std::string>;

// The modules of any fit as rows, in its order, without empty slots and unknown ids. Functions that read a fit take it;
// a ship that asks often keeps one.
class FitRows {
public:
    FitRows() = default;
    FitRows(std::initializer_list<std::string_view> ids) { add_all(ids); }
    template <class List>
    requires requires(const List& list) { ModuleRef(*std::begin(list)); }
    FitRows(const List& fit) { add_all(fit); }
    void add(ModuleRef module) {
        if (module && _rows.size() < MAX) _rows.push_back(module.get());
    }
    auto begin() const { return _rows.begin(); }
    auto end() const { return _rows.end(); }
    int size() const { return _rows.size(); }
    bool empty() const { return _rows.empty(); }

private:
    template <class List> void add_all(const List& list) {
        for (const auto& module : list) add(module);
    }
    static constexpr int MAX = 64; // hulls have up to 25 slots
    FixedList<const ModuleDef*, MAX> _rows;
};

// The products of a fit's passive factors, 1 where nothing changes.
class PassiveBonuses {
public:
    // Stat begins with the factors. The last one is for scanning, which asks `GameData::fit_bonus` for it.
    static constexpr int COUNT = static_cast<int>(Stat::SCAN_MULT);
    PassiveBonuses() { _factors.fill(1); }
    double operator[](Stat key) const { return static_cast<int>(key) < COUNT ? _factors[static_cast<int>(key)] : 1; }
    void multiply(Stat key, double factor) { _factors[static_cast<int>(key)] *= factor; }
    bool operator==(const PassiveBonuses&) const = default;

private:
    std::array<double, COUNT> _factors;
};

// Damage or repair a second: in the first cycle, and once fully ramped or stacked.
struct DpsPair {
    double base = 0, top = 0;
};

} // namespace kt
