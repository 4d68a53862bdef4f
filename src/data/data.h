#pragma once

#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"

namespace kt {

class Texture;

// Licences that a player holds, each named by a line and a column: "frontier:2".
using LicenseKeys = std::set<std::string, std::less<>>;

// The catalogue and the galaxy: constant tables, and the rules that give their columns meaning. Nothing here changes
// while the game runs.
//
// Rows are given by id or, where time matters, by address (`HullRef`, `ModuleRef`, `FitRows`). An id that no table holds
// is no error: it has no bonuses, no stats, no texts.
class GameData {
public:
    // ---- hulls (hull_classes.cpp, their trees and licences ship_lines.cpp, rows hull_rows_*.cpp and line_rows.cpp)
    static const Table<HullDef> SHIPS; // the player's hulls, then the pirates'
    static const Table<ShipLineDef> SHIP_LINES;
    static constexpr std::span<const std::string_view> SHIP_CATEGORIES = Words<HullCategory>::LIST;
    static constexpr std::string_view SHIP_TREE_COLUMNS[] = {"Frigate",       "Destroyer",  "Cruiser",
                                                             "Battlecruiser", "Battleship", "Capital"};
    static constexpr auto& LICENSE_SIZES = SHIP_TREE_COLUMNS;
    // In credits, or in experience gained with hulls of the line.
    static constexpr int LICENSE_PRICE[] = {0, 60000, 350000, 1200000, 3500000, 15000000};
    static constexpr bool SHIP_TREE_LOCKS = true;

    static HullCategory category_of_class(std::string_view cls);
    static std::string_view ship_category(HullRef hull); // "Frigates" to "Industrial", or "Other"
    static std::vector<std::string_view> ships_in_category(std::string_view category); // without pirates
    static int hull_size(HullRef hull); // 0 (frigate) to 5 (capital)
    static bool is_dreadnought(HullRef hull);

    static std::string_view ship_line(std::string_view hull); // "" for a hull in no tree
    static std::string_view ship_parent(std::string_view hull);
    static int ship_column(std::string_view hull); // -1 for a hull in no tree
    static std::vector<std::string> ship_ancestors(std::string_view hull); // itself first, the root last
    static std::string license_key(std::string_view line, int column);
    static std::string ship_license(std::string_view hull); // "" where none is needed
    static int license_col(std::string_view key);
    static std::string_view license_line(std::string_view key);
    static std::string license_name(std::string_view key);
    static int license_price(std::string_view key);
    static bool ship_unlocked(std::string_view hull, const LicenseKeys& owned);

    static int ship_bays(HullRef hull);
    static int ship_bay_size(HullRef hull); // -1 without bays
    static constexpr double FLIGHT_RANGE = 6000;
    static int flight_slots(HullRef hull);
    static bool is_supercarrier(HullRef hull) { return flight_slots(hull) > 0; }
    static double flight_range(HullRef hull);
    static bool flight_ok(HullRef hull); // whether a flight hangar takes it
    // Ids in old saves may name a hull that another has replaced.
    static std::string current_hull(std::string_view id);
    static std::string current_item(std::string_view id);

    // ---- hull bonuses and ranges by size (hull_bonuses.cpp)
    static const ByEnum<Bonus, std::string_view> HULL_BONUS_LABELS;
    static constexpr double WEAPON_RANGE_MULT = 1.4; // holds for every hull, and for weapons without one
    static constexpr double EWAR_RANGE_BASE = 2;
    enum class RangeColumn { WEAPON, LOCK, DRONE_CONTROL, SHOCKWAVE, EWAR };

    static double hull_pct(HullRef hull, Bonus key);
    // The bonus as a factor: on capacitor use for keys that end in "_cap", on the cycle time for "_rof".
    static double hull_mult(HullRef hull, Bonus key);
    static std::vector<std::string> hull_bonus_lines(HullRef hull);
    static std::string hull_bonus_desc(HullRef hull);
    static double class_range(HullRef hull, RangeColumn column); // a factor, by the hull's size
    static double weapon_range_class(HullRef hull) {
        return class_range(hull, RangeColumn::WEAPON) * WEAPON_RANGE_MULT;
    }
    static double shock_radius_class(HullRef hull) {
        return class_range(hull, RangeColumn::SHOCKWAVE) * WEAPON_RANGE_MULT;
    }
    static double lock_range_class(HullRef hull) { return class_range(hull, RangeColumn::LOCK); }
    static double base_lock_range(HullRef hull); // world units
    static double cargo_hold(HullRef hull, const FitRows& fit); // m3
    // The hull's factor on one stat of a module: its bonuses and its size class.
    static double module_hull_mult(HullRef hull, ModuleRef module, Stat stat);

    // ---- modules and slots (module_stats.cpp, rows module_rows_*.cpp)
    static const Table<ModuleDef> MODULES;
    static constexpr Slot SLOT_TYPES[] = {Slot::HIGH, Slot::MID, Slot::LOW};
    static constexpr ByEnum<Slot, std::string_view> SLOT_NAMES{{"High slot", "Mid slot", "Low slot"}};
    static constexpr ByEnum<Slot, Color> SLOT_COLORS{{{1.0, 0.45, 0.35}, {0.45, 0.75, 1.0}, {0.75, 0.75, 0.6}}};

    // A stat of a module as flown on a hull with a fit's passives.
    static double module_stat(HullRef hull, ModuleRef module, Stat stat, const PassiveBonuses& passives = {});
    // The passive factor that a stat of this kind of module takes; NONE when it takes none.
    static Stat passive_for_stat(ModuleKind kind, Stat stat);
    // Over the fitted passives: the product of a factor, the sum of an addition.
    static double fit_bonus(const FitRows& fit, Stat key);
    static PassiveBonuses passive_bonuses(const FitRows& fit);
    static Slot module_slot(ModuleRef module);
    static std::vector<Slot> slot_layout(HullRef hull); // one entry a slot: high, mid, low
    static bool module_fits_hull(ModuleRef module, HullRef hull);
    static std::string_view fits_label(ModuleRef module); // "" without a restriction

    // ---- damage and resistances (damage_types.cpp, resists.cpp)
    static constexpr DamageType DMG_TYPES[] = {DamageType::EM, DamageType::THERMAL, DamageType::KINETIC,
                                               DamageType::EXPLOSIVE};
    static constexpr ByEnum<DamageType, std::string_view> DMG_NAMES{{"EM", "Thermal", "Kinetic", "Explosive"}};
    static constexpr ByEnum<DamageType, std::string_view> DMG_SHORT{{"EM", "Th", "Kin", "Exp"}};
    static constexpr ByEnum<DamageType, Color> DMG_COLORS{
        {{0.45, 0.75, 1.0}, {1.0, 0.5, 0.3}, {0.82, 0.82, 0.78}, {1.0, 0.8, 0.3}}};
    static constexpr Layer LAYERS[] = {Layer::SHIELD, Layer::ARMOR, Layer::HULL};
    static constexpr ByEnum<Layer, std::string_view> LAYER_NAMES{{"Shield", "Armor", "Hull"}};
    static constexpr ByEnum<Layer, Color> LAYER_COLORS{{{0.55, 0.78, 1.0}, {0.95, 0.7, 0.4}, {0.85, 0.85, 0.85}}};
    static constexpr DamageProfile OMNI = all_types(0.25);
    static constexpr double RESIST_CAP = 0.9; // no bare hull resists more
    static const ResistTable BASE_RESISTS;

    static DamageProfile dmg_profile(std::string_view item); // of a module, charge or drone
    static DamageProfile dmg_profile(const ModuleDef& module);
    static DamageProfile dmg_profile(const DroneDef& drone);
    static DamageProfile weapon_profile(ModuleRef module, AmmoRef charge = {}); // of a shot
    static DamageProfile damage_shares(const DamageProfile& raw); // they add up to 1
    static std::string profile_text(const DamageProfile& profile, bool long_names = false); // "EM 60% · Th 40%"
    static ResistTable hull_resists(HullRef hull);
    static ResistTable faction_resists(std::string_view faction);
    static double stack_penalty(int position); // factor on a bonus; the strongest stands at 0
    // The resistances of a ship in flight. Hardeners count only when they are among `running`.
    static ResistTable ship_resists(HullRef hull, const FitRows& fit, const FitRows& running = {});
    static FitRows fit_hardeners(const FitRows& fit);
    static double layer_resist(const ResistTable& table, Layer layer, const DamageProfile& profile = OMNI) {
        const ByDamage& r = table[layer];
        return profile.em * r.em + profile.thermal * r.thermal + profile.kinetic * r.kinetic +
               profile.explosive * r.explosive;
    }
    static double ehp(double shield, double armor, double hull, const ResistTable& table,
                      const DamageProfile& profile = OMNI);
    static DamageType weakest_type(const ResistTable& table);
    static const DamageProfile& faction_damage(std::string_view faction); // what its pirates deal
    static std::string resist_desc(const ModuleDef& module);

    // ---- special weapons, repair rates, siege (special_weapons.cpp)
    struct AoeTypeDef {
        std::string_view name, where;
        bool needs_target;
    };
    static constexpr ByEnum<AoeType, AoeTypeDef> AOE_TYPES{
        {{"Shockwave emitter", "around your ship", false}, {"Bomb launcher", "at the bomb's impact point", true}}};
    static constexpr ByEnum<ModuleSize, std::string_view> AOE_SIZES{{"Small", "Medium", "Large", "Capital"}};
    static constexpr double AOE_MIN_SIG_MULT = 0.25;
    static constexpr double RAMP_GRACE = 3; // seconds that a ramp outlives its module
    static constexpr struct {
        int fuel; // blocks a cycle
    } SIEGE{10};

    static bool is_aoe(ModuleRef module) { return module && module->kind == ModuleKind::AOE; }
    // The share of a blast's damage that a hull of this radius takes. `paint` is the factor of target painters on it.
    static double aoe_sig_mult(ModuleRef module, double target_radius, double paint = 1);
    static bool is_ramp_weapon(ModuleRef module) { return module && module->ramp_max > 0; } // or mending beam
    static bool is_dot_weapon(ModuleRef module) { return module && module->dot > 0; }
    static int dot_stacks(HullRef hull, ModuleRef module); // the most Corrosion stacks on one target
    static DpsPair dps_pair(double damage, double cycle, double ramp_max = 0, double dot = 0, double stacks = 0,
                            double dot_time = 0);
    static DpsPair weapon_dps(HullRef hull, ModuleRef module, const PassiveBonuses& passives = {}, AmmoRef charge = {});
    static DpsPair remote_hps(HullRef hull, ModuleRef module,
                              const PassiveBonuses& passives = {}); // hit points a second
    static std::string aoe_desc(ModuleRef module, HullRef hull = {}, const PassiveBonuses& passives = {});
    static std::string special_weapon_desc(ModuleRef module, HullRef hull = {}, const PassiveBonuses& passives = {});
    static std::string siege_desc(ModuleRef module);
    static bool is_capital_weapon(ModuleRef module); // siege mode boosts these

    // ---- charges (ammo.cpp)
    static const Table<AmmoDef> AMMO;
    static constexpr int AMMO_BATCH = 1000; // charges bought at once
    static bool is_ammo(std::string_view id) { return AMMO.has(id); }
    static WeaponType weapon_ammo_type(ModuleRef module); // NONE when it burns no charge
    static std::vector<std::string_view> ammo_of_type(WeaponType type);
    // What the charge does to its weapon: 1 without a charge.
    static double charge_mult(AmmoRef charge, double AmmoDef::*factor) { return charge ? (*charge).*factor : 1; }

    // ---- drones and fighters (drone_rows.cpp)
    static const Table<DroneDef> DRONES;
    static constexpr ByEnum<DroneSize, std::string_view> DRONE_SIZES{{"Light", "Medium", "Heavy", "Fighter"}};
    static constexpr ByEnum<DroneRole, std::string_view> DRONE_ROLES{{"Combat", "Mining", "Stasis Web", "Repair"}};
    static constexpr int DRONE_MAX = 5;
    static constexpr double DRONE_CONTROL = 3000; // world units, before bonuses

    static bool is_drone(std::string_view id) { return DRONES.has(id); }
    static bool is_fighter(DroneRef drone) { return drone && drone->size == DroneSize::FIGHTER; }
    static std::string drone_class_label(DroneRef drone);
    static double drone_bay(HullRef hull); // m3
    static double drone_bandwidth(HullRef hull); // Mbit
    static int max_drones(HullRef hull); // as many may be in space at once
    static bool fighter_ok(HullRef hull);
    static bool drone_fits_hull(DroneRef drone, HullRef hull);
    static double drone_control_range(HullRef hull, const FitRows& fit);
    // A stat of a drone as flown from a hull with a fit's passives.
    static double drone_stat(HullRef hull, DroneRef drone, Stat stat, const PassiveBonuses& passives = {});

    // ---- electronic warfare (ewar.cpp)
    static const ByEnum<EwarEffect, EwarEffectDef> EWAR_EFFECTS;
    static constexpr EwarEffect EWAR_ORDER[] = {EwarEffect::SCRAM, EwarEffect::POINT,    EwarEffect::JAM,
                                                EwarEffect::WEB,   EwarEffect::NEUT,     EwarEffect::NOS,
                                                EwarEffect::DAMP,  EwarEffect::TDISRUPT, EwarEffect::PAINT};
    static_assert(std::size(EWAR_ORDER) == count_of<EwarEffect>(), "an effect without a place is never shown");
    static constexpr double EWAR_MAX_STRENGTH = 0.9; // one source takes no larger share off a stat
    static constexpr double WEB_MASS_MIN = 0.5, WEB_MASS_MAX = 1.6;
    static constexpr double DEFAULT_INERTIA = 3;

    static std::string ewar_effect_text(EwarEffect effect, double strength);
    static double jam_chance(double strength, double radius);
    static double ship_mass(HullRef hull); // the inertia; drones have that of no hull
    static double web_mass_mult(double own_mass, double target_mass);
    static double web_strength(double strength, double own_mass, double target_mass);
    static double class_mass(std::string_view category); // the mean of the player's hulls
    static std::string web_vs_classes(double strength, HullRef hull);

    // ---- items: everything that can be held, bought or sold has an id (items.cpp)
    static const Table<OreDef> ORES;
    static const Table<LootItemDef> ITEMS;
    static const Table<KitDef> KITS;
    static const Table<StructureDef> STRUCTURES;
    static const ByEnum<Rarity, RarityDef> RARITIES;
    static constexpr double ITEM_VOLUME = 5; // m3, for items without a volume of their own
    static constexpr std::string_view ANCHOR_SPACE_LABEL = "null-sec (0.0 and below)";

    static const std::vector<std::string_view>& item_ids(); // every id with a kind, table by table
    // "ore", "module", "ammo", "drone", "loot", "kit", "ship", "material", "blueprint" or "unknown".
    static std::string_view item_kind(std::string_view id);
    static std::string item_name(std::string_view id); // the id itself for an ore and for what no table holds
    static double item_volume(std::string_view id); // m3 a unit
    static bool is_module(std::string_view id) { return MODULES.has(id); }
    static bool is_kit(std::string_view id) { return KITS.has(id); }
    static long long sell_price(std::string_view id); // credits that a station pays for one
    static bool can_anchor_in(std::string_view system);
    static std::string_view tier(std::string_view id); // the badge: "BP", "DS", "F", "O", "II" or ""
    static Rarity rarity(std::string_view id);
    static Color rarity_color(std::string_view id, const Color& fallback = {});
    // The modules that wrecks of these factions hold, in table order. Without factions, those of all.
    static std::vector<std::string_view> rare_modules(Rarity rarity, const std::vector<std::string>& factions = {});

    // ---- texts (item_texts.cpp, formatting.cpp) and pictures (icons.cpp)
    static std::string item_desc(std::string_view id);
    static std::string module_desc(ModuleRef module, HullRef hull = {}, const PassiveBonuses& passives = {});
    static std::string ammo_desc(AmmoRef charge);
    static std::string drone_desc(DroneRef drone, HullRef hull = {}, const PassiveBonuses& passives = {});
    static std::string passive_desc(const ModuleDef& module);
    static std::string icon_file(std::string_view id); // the file's name without its ending
    static std::shared_ptr<Texture> icon(std::string_view id); // null when there is none
    // Makes every icon beside the game, so that a long list opens without a wait. Without it `icon` makes each when it
    // is first asked for.
    static void prepare_icons();

    static constexpr double UNIT_M = 10; // metres in a world unit
    static std::string fmt_dist(double units); // "2,520 m", from 10 km up "12 km"
    static Color sec_color(double security);

    // ---- the galaxy (galaxy/galaxy.cpp)
    static const Table<RegionDef> REGIONS;
    static const Table<SystemDef> SYSTEMS;
    static const Table<FactionDef> FACTIONS;

    static std::string_view system_region(std::string_view system); // "" for an unknown system
    static std::string_view region_name(std::string_view region);
    static std::string_view system_faction(std::string_view system);

    enum class Stock { SHIPS, MODULES };
    static bool region_sells_ship(std::string_view region, std::string_view hull);
    static bool region_sells_module(std::string_view region, std::string_view id);
    static std::vector<std::string_view> regions_selling(Stock list, std::string_view id); // names; none: all do

    // ---- pirates (pirates.cpp)
    static constexpr double NPC_SCRAM_CHANCE = 0.1;
    static constexpr double NPC_EWAR_CHANCE = 0.35;
    static constexpr double NPC_EWAR_MAX_SEC = 0.5;
    static constexpr std::string_view NPC_SCRAM = "npc_scram"; // no hull's fit names it: some frigates get one
    static bool npc_ewar_in(double security) { return security < NPC_EWAR_MAX_SEC - 0.001; }
    static std::vector<std::string_view> faction_hulls(std::string_view faction, std::string_view tier);
    static Fit npc_fit(HullRef hull, double security); // everything that the pirate may carry there
    static bool is_ewar_module(ModuleRef module) { return module && module->kind == ModuleKind::EWAR; }
    static std::vector<EwarEffect> ewar_effects(const FitRows& fit); // each once, in EWAR_ORDER
    static std::string npc_ewar_word(std::string_view faction, EwarEffect effect);
    static std::string npc_ewar_role(HullRef hull, const FitRows& fit); // "" without electronic warfare
    static std::string npc_ewar_name(HullRef hull, const FitRows& fit);
    static std::vector<std::string> npc_ewar_glossary(HullRef hull, const FitRows& fit);
};

} // namespace kt
