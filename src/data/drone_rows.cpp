/*
 * Supplies the game's drones and fighters and works out how they perform when flown from a given
 * hull. The rows come from a builder function handed to a `constinit` table, so the table object
 * itself is initialised before any dynamic initialiser runs. A stat is read by key from a row,
 * then scaled by the hull's bonus and the fit's passives. Questions about room go to the hull's
 * own row first, then to defaults by class name and by category, with fixed answers for pirate and
 * null hulls. The functions keep no state of their own, so they need no order of calls.
 */
#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

// clang-format off
static std::vector<DroneDef> build_drones() {
    using enum DroneSize;
    using DroneRole::COMBAT, DroneRole::MINING, DroneRole::EWAR, DroneRole::REPAIR;
    return {
        // Drones.
        {.id = "drone_light_1", .name = "Light Scout Drone I", .size = LIGHT, .role = COMBAT, .price = 3000,
         .volume = 5, .bandwidth = 5, .dmg = {.thermal = 1}, .damage = 12, .cycle = 2, .optimal = 60, .falloff = 40,
         .tracking = 0.9, .speed = 70, .shield = 60, .armor = 50, .hull = 50, .radius = 1.2, .model = "light",
         .color = {0.55, 1, 0.65},
         .desc = "A nimble little gunboat with a laser the size of a thermos. Cheap, quick and happiest chasing "
                 "frigates."},
        {.id = "drone_light_2", .name = "Light Scout Drone II", .size = LIGHT, .role = COMBAT, .price = 22000,
         .volume = 5, .bandwidth = 5, .dmg = {.thermal = 1}, .damage = 16, .cycle = 2, .optimal = 70, .falloff = 45,
         .tracking = 1, .speed = 78, .shield = 80, .armor = 65, .hull = 60, .radius = 1.2, .model = "light",
         .color = {0.7, 1, 0.45},
         .desc = "The Tech II version of the Light Scout Drone."},
        {.id = "drone_medium_1", .name = "Medium Combat Drone I", .size = MEDIUM, .role = COMBAT, .price = 9000,
         .volume = 10, .bandwidth = 10, .dmg = {.kinetic = 1}, .damage = 28, .cycle = 2.5, .optimal = 100,
         .falloff = 60, .tracking = 0.55, .speed = 55, .shield = 150, .armor = 130, .hull = 120, .radius = 1.8,
         .model = "medium", .color = {0.45, 0.85, 1},
         .desc = "A sturdy workhorse that throws metal at destroyers and cruisers. Most pilots keep a flight of "
                 "these and never regret it."},
        {.id = "drone_medium_2", .name = "Medium Combat Drone II", .size = MEDIUM, .role = COMBAT, .price = 55000,
         .volume = 10, .bandwidth = 10, .dmg = {.kinetic = 1}, .damage = 38, .cycle = 2.5, .optimal = 115,
         .falloff = 70, .tracking = 0.6, .speed = 60, .shield = 200, .armor = 170, .hull = 150, .radius = 1.8,
         .model = "medium", .color = {0.6, 0.9, 1},
         .desc = "The Tech II version of the Medium Combat Drone."},
        {.id = "drone_heavy_1", .name = "Heavy Assault Drone I", .size = HEAVY, .role = COMBAT, .price = 30000,
         .volume = 25, .bandwidth = 25, .dmg = {.explosive = 1}, .damage = 80, .cycle = 3.5, .optimal = 150,
         .falloff = 90, .tracking = 0.25, .speed = 32, .shield = 400, .armor = 350, .hull = 300, .radius = 2.6,
         .model = "heavy", .color = {1, 0.55, 0.35},
         .desc = "Slow to arrive and hard to ignore: this drone carries a mortar built for big targets. Small ships "
                 "simply fly around its shells."},
        {.id = "drone_heavy_2", .name = "Heavy Assault Drone II", .size = HEAVY, .role = COMBAT, .price = 150000,
         .volume = 25, .bandwidth = 25, .dmg = {.explosive = 1}, .damage = 108, .cycle = 3.5, .optimal = 170,
         .falloff = 100, .tracking = 0.28, .speed = 36, .shield = 520, .armor = 460, .hull = 380, .radius = 2.6,
         .model = "heavy", .color = {1, 0.7, 0.3},
         .desc = "The Tech II version of the Heavy Assault Drone."},
        {.id = "drone_mining_1", .name = "Mining Drone I", .size = LIGHT, .role = MINING, .price = 4000, .volume = 5,
         .bandwidth = 5, .cycle = 8, .speed = 40, .shield = 70, .armor = 60, .hull = 60, .radius = 1.4, .yield = 12,
         .range = 25, .model = "mining", .color = {0.4, 1, 0.6},
         .desc = "Chews on an asteroid and carries the ore home to your hold. It has no gun and no opinion about "
                 "pirates."},
        {.id = "drone_mining_2", .name = "Mining Drone II", .size = LIGHT, .role = MINING, .price = 26000, .volume = 5,
         .bandwidth = 5, .cycle = 8, .speed = 45, .shield = 90, .armor = 75, .hull = 70, .radius = 1.4, .yield = 20,
         .range = 25, .model = "mining", .color = {0.6, 1, 0.85},
         .desc = "The Tech II version of the Mining Drone."},
        {.id = "drone_web_1", .name = "Stasis Web Drone I", .size = MEDIUM, .role = EWAR, .price = 15000, .volume = 10,
         .bandwidth = 10, .cycle = 5, .speed = 60, .shield = 120, .armor = 110, .hull = 100, .radius = 1.7,
         .range = 60, .effect = EwarEffect::WEB, .strength = 0.25, .model = "ewar", .color = {0.35, 0.85, 1},
         .desc = "Wraps its target in a stasis field and slows it down, so that your guns track it and your friends "
                 "catch it."},
        {.id = "drone_repair_1", .name = "Armor Maintenance Drone I", .size = MEDIUM, .role = REPAIR, .price = 12000,
         .volume = 10, .bandwidth = 10, .cycle = 4, .speed = 50, .shield = 130, .armor = 130, .hull = 110,
         .radius = 1.7, .range = 40, .amount = 18, .model = "repair", .color = {1, 0.75, 0.3},
         .desc = "Flies circles around your ship and welds its armor while you fight. It hums when the plates are "
                 "whole again."},

        // Capital fighters.
        {.id = "fighter_assault_1", .name = "Assault Fighter I", .size = FIGHTER, .role = COMBAT, .price = 450000,
         .volume = 50, .bandwidth = 25, .dmg = {.thermal = 0.3, .kinetic = 0.7}, .damage = 205, .cycle = 3,
         .optimal = 220, .falloff = 120, .tracking = 0.3, .speed = 60, .shield = 1500, .armor = 1300, .hull = 1100,
         .radius = 3.4, .model = "fighter_assault", .color = {0.55, 0.85, 1},
         .desc = "The backbone of a carrier's deck: a crewless gunship that hits cruisers and larger ships with "
                 "steady cannon fire."},
        {.id = "fighter_assault_2", .name = "Assault Fighter II", .size = FIGHTER, .role = COMBAT, .price = 2000000,
         .volume = 50, .bandwidth = 25, .dmg = {.thermal = 0.3, .kinetic = 0.7}, .damage = 260, .cycle = 3,
         .optimal = 240, .falloff = 130, .tracking = 0.32, .speed = 64, .shield = 1900, .armor = 1650, .hull = 1400,
         .radius = 3.4, .model = "fighter_assault", .color = {0.7, 0.9, 1},
         .desc = "The Tech II version of the Assault Fighter."},
        {.id = "fighter_lance_1", .name = "Lance Fighter I", .size = FIGHTER, .role = COMBAT, .price = 480000,
         .volume = 50, .bandwidth = 25, .dmg = {.em = 0.6, .thermal = 0.4}, .damage = 300, .cycle = 4, .optimal = 260,
         .falloff = 120, .tracking = 0.2, .speed = 54, .shield = 1600, .armor = 1200, .hull = 1100, .radius = 3.4,
         .model = "fighter_lance", .color = {0.85, 0.5, 1},
         .desc = "Burns through shields with a long-range particle lance. It fires slowly, and once is often enough."},
        {.id = "fighter_lance_2", .name = "Lance Fighter II", .size = FIGHTER, .role = COMBAT, .price = 2100000,
         .volume = 50, .bandwidth = 25, .dmg = {.em = 0.6, .thermal = 0.4}, .damage = 380, .cycle = 4, .optimal = 280,
         .falloff = 130, .tracking = 0.22, .speed = 58, .shield = 2000, .armor = 1500, .hull = 1400, .radius = 3.4,
         .model = "fighter_lance", .color = {0.95, 0.6, 1},
         .desc = "The Tech II version of the Lance Fighter."},
        {.id = "fighter_torpedo_1", .name = "Torpedo Fighter I", .size = FIGHTER, .role = COMBAT, .price = 520000,
         .volume = 50, .bandwidth = 25, .dmg = {.explosive = 1}, .damage = 520, .cycle = 6, .optimal = 280,
         .falloff = 100, .tracking = 0.08, .speed = 46, .shield = 1300, .armor = 1700, .hull = 1300, .radius = 3.6,
         .model = "fighter_torpedo", .color = {1, 0.55, 0.3},
         .desc = "Delivers capital-grade torpedoes by hand. Send it against battleships and capitals; anything "
                 "nimble slips away."},
        {.id = "fighter_torpedo_2", .name = "Torpedo Fighter II", .size = FIGHTER, .role = COMBAT, .price = 2300000,
         .volume = 50, .bandwidth = 25, .dmg = {.explosive = 1}, .damage = 650, .cycle = 6, .optimal = 300,
         .falloff = 110, .tracking = 0.09, .speed = 50, .shield = 1650, .armor = 2150, .hull = 1650, .radius = 3.6,
         .model = "fighter_torpedo", .color = {1, 0.7, 0.35},
         .desc = "The Tech II version of the Torpedo Fighter."},
        {.id = "fighter_interceptor_1", .name = "Interceptor Fighter I", .size = FIGHTER, .role = COMBAT,
         .price = 420000, .volume = 50, .bandwidth = 25, .dmg = {.thermal = 0.8, .kinetic = 0.2}, .damage = 105,
         .cycle = 2, .optimal = 160, .falloff = 120, .tracking = 0.9, .speed = 85, .shield = 1100, .armor = 900,
         .hull = 900, .radius = 3, .model = "fighter_interceptor", .color = {0.5, 1, 0.6},
         .desc = "The fastest fighter on the deck, built to hunt frigates and enemy drones before they reach the "
                 "carrier."},
        {.id = "fighter_interceptor_2", .name = "Interceptor Fighter II", .size = FIGHTER, .role = COMBAT,
         .price = 1900000, .volume = 50, .bandwidth = 25, .dmg = {.thermal = 0.8, .kinetic = 0.2}, .damage = 135,
         .cycle = 2, .optimal = 170, .falloff = 130, .tracking = 1, .speed = 92, .shield = 1400, .armor = 1150,
         .hull = 1150, .radius = 3, .model = "fighter_interceptor", .color = {0.7, 1, 0.55},
         .desc = "The Tech II version of the Interceptor Fighter."},

        // Pirates' own.
        {.id = "npc_swarmling", .name = "Hive Swarmling", .size = LIGHT, .role = COMBAT, .price = 2000, .volume = 5,
         .bandwidth = 5, .dmg = {.thermal = 0.7, .explosive = 0.3}, .damage = 10, .cycle = 2, .optimal = 50,
         .falloff = 40, .tracking = 0.85, .speed = 66, .shield = 40, .armor = 70, .hull = 50, .radius = 1.2,
         .model = "hive", .color = {0.45, 1, 0.35}, .npc = true,
         .desc = "A shard of the hive with wings and a cutting beam. Alone it is a nuisance; it is never alone."},
        {.id = "npc_raider_drone", .name = "Raider Drone", .size = MEDIUM, .role = COMBAT, .price = 6000, .volume = 10,
         .bandwidth = 10, .dmg = {.kinetic = 0.4, .explosive = 0.6}, .damage = 22, .cycle = 2.5, .optimal = 90,
         .falloff = 60, .tracking = 0.5, .speed = 52, .shield = 110, .armor = 120, .hull = 100, .radius = 1.8,
         .model = "medium", .color = {1, 0.45, 0.3}, .npc = true,
         .desc = "A stolen combat drone with its safeties filed off and a skull painted on the nose."},
    };
}
// clang-format on

constinit const Table<DroneDef> GameData::DRONES{build_drones};

// The unnamed pointer is not read: its type alone selects this overload, so that generic code can
// look up a row of any kind by passing a pointer of the wanted type.
const DroneDef* find_row(std::string_view id, const DroneDef*) { return GameData::DRONES.find(id); }

// Turns a stat key into the matching field, so that callers can pick a column at run time. The
// number is the bare one from the row; `drone_stat` puts the hull and the passives on top of it.
double DroneDef::stat(Stat column) const {
    switch (column) {
    case Stat::DAMAGE: return damage;
    case Stat::CYCLE: return cycle;
    case Stat::OPTIMAL: return optimal;
    case Stat::FALLOFF: return falloff;
    case Stat::TRACKING: return tracking;
    case Stat::SPEED: return speed;
    case Stat::SHIELD: return shield;
    case Stat::ARMOR: return armor;
    case Stat::HULL: return hull;
    case Stat::RADIUS: return radius;
    case Stat::YIELD: return yield;
    case Stat::RANGE: return range;
    case Stat::AMOUNT: return amount;
    case Stat::STRENGTH: return strength;
    case Stat::VOLUME: return volume;
    case Stat::BANDWIDTH: return bandwidth;
    // Keys that are no column of a drone, such as the passive factors, read as 0. A new numeric
    // field needs a case of its own above, or `drone_stat` will report 0 for it too.
    default: return 0;
    }
}

std::string GameData::drone_class_label(DroneRef drone) {
    if (!drone) return "";
    // Has to come before the general form, which would call a fighter "Fighter Combat Drone".
    if (is_fighter(drone)) return "Capital Fighter";
    return strf("%s %s Drone", DRONE_SIZES[drone->size], DRONE_ROLES[drone->role]);
}

// ---- what a hull carries

struct DroneRoom {
    // The order matters: the tables below fill both fields by position, and as both are doubles, a
    // swapped pair would still compile.
    double bay, bandwidth; // m3, Mbit
};

// The room of a hull whose own row leaves it open. Callers must pass a real hull, since it is
// taken by reference and not tested.
static DroneRoom drone_default(const HullDef& hull) {
    static constexpr struct {
        // Compared whole and with regard to case, so renaming a hull class means changing it here
        // as well.
        std::string_view cls;
        DroneRoom room;
    } BY_CLASS[] = {{"Mining Barge", {50, 25}},
                    {"Strip Barge", {50, 25}},
                    {"Armored Mining Barge", {75, 50}},
                    {"Exhumer", {75, 50}},
                    {"Mining Capital", {200, 125}}};
    // Class names go first because they are the narrower rule: a listed class gets its own room
    // whatever its category says.
    for (const auto& row : BY_CLASS)
        if (row.cls == hull.cls) return row.room;
    // There is no default label, so a compiler that warns about unhandled enumerators can point
    // out a new category here.
    switch (hull.category) {
    case HullCategory::FRIGATES: return {10, 10};
    // Room for three light drones of 5 m3, but bandwidth for only two of them at 5 Mbit each.
    case HullCategory::DESTROYERS: return {15, 10};
    case HullCategory::CRUISERS: return {25, 25};
    case HullCategory::BATTLECRUISERS: return {50, 50};
    case HullCategory::BATTLESHIPS: return {75, 75};
    // For fighters of 50 m3 and 25 Mbit the bay is the tighter limit: it holds two, while the
    // bandwidth would do for three.
    case HullCategory::CAPITALS: return {100, 75};
    // Hulls of these categories carry drones by default only if their class is listed above; the
    // others drop out of the switch to zero room.
    case HullCategory::INDUSTRIAL:
    case HullCategory::OTHER: break;
    }
    return {0, 0};
}

// A negative value in the hull's row means "not set" and brings in the default; 0 is a real value
// and means no bay. A cruiser of no listed class with -1 gets 25 m3, one with 0 gets none.
double GameData::drone_bay(HullRef hull) {
    if (!hull || hull->npc) return 0;
    return hull->drone_bay >= 0 ? hull->drone_bay : drone_default(*hull).bay;
}

// Falls back separately from the bay, so a hull may set one of the two and take the other from the
// defaults.
double GameData::drone_bandwidth(HullRef hull) {
    if (!hull || hull->npc) return 0;
    return hull->bandwidth >= 0 ? hull->bandwidth : drone_default(*hull).bandwidth;
}

// Pirates and a null hull get the general limit of 5, although their bay and bandwidth read as 0.
// A zero bay therefore doesn't imply a zero count here.
int GameData::max_drones(HullRef hull) { return hull && !hull->npc ? hull->max_drones : DRONE_MAX; }

bool GameData::fighter_ok(HullRef hull) {
    // Either the flag in the row or the class name is enough. The name is searched for "carrier"
    // in any case, so "Supercarrier" passes as well, and a new class with that word in its name
    // takes fighters without further ado.
    return hull && !hull->npc && (hull->fighters || contains_ignoring_case(hull->cls, "carrier"));
}

// Only fighters are restricted. Other drones pass for any hull, even a null one, and so does a
// null drone; whether bay and bandwidth suffice is a separate question that this doesn't answer.
bool GameData::drone_fits_hull(DroneRef drone, HullRef hull) { return !is_fighter(drone) || fighter_ok(hull); }

double GameData::drone_control_range(HullRef hull, const FitRows& fit) {
    // Additions from the fit join the base before the factors, so the hull's bonus raises them
    // too. With 600 added and a hull factor of 1.1 the range is (3000 + 600) * 1.1 = 3960, then
    // times the factor for the hull's size.
    return (DRONE_CONTROL + fit_bonus(fit, Stat::DRONE_CONTROL_ADD)) * hull_mult(hull, Bonus::DRONE_RANGE) *
           class_range(hull, RangeColumn::DRONE_CONTROL);
}

// ---- stats as flown

double GameData::drone_stat(HullRef hull, DroneRef drone, Stat stat, const PassiveBonuses& passives) {
    // Must precede the lookup below, which goes through the drone.
    if (!drone) return 0;
    const double value = drone->stat(stat);
    const auto flown = [&](Bonus bonus, Stat passive) { return value * hull_mult(hull, bonus) * passives[passive]; };
    switch (stat) {
    case Stat::DAMAGE: return flown(Bonus::DRONE_DAMAGE, Stat::DRONE_DAMAGE_MULT);
    // Shield, armor and hull share one bonus and one passive, so their proportions stay as they
    // are in the row.
    case Stat::SHIELD:
    case Stat::ARMOR:
    case Stat::HULL: return flown(Bonus::DRONE_HP, Stat::DRONE_HP_MULT);
    case Stat::SPEED: return flown(Bonus::DRONE_SPEED, Stat::DRONE_SPEED_MULT);
    case Stat::TRACKING: return flown(Bonus::DRONE_TRACKING, Stat::DRONE_TRACKING_MULT);
    case Stat::OPTIMAL:
    // Drones' guns also take the range factor of ship weapons, which includes WEAPON_RANGE_MULT.
    // With all other factors at 1, an optimal of 60 becomes 60 * 1.4 = 84 and a falloff of 40
    // becomes 56.
    case Stat::FALLOFF: return flown(Bonus::DRONE_OPTIMAL, Stat::DRONE_RANGE_MULT) * weapon_range_class(hull);
    case Stat::YIELD: return flown(Bonus::DRONE_MINING, Stat::DRONE_MINING_MULT);
    // Repair has a hull bonus but no passive of its own. Stat::NONE fills that place, and the
    // result relies on `passives` giving 1 for it.
    case Stat::AMOUNT: return flown(Bonus::DRONE_REPAIR, Stat::NONE);
    // What has no bonus comes back as the row has it, among them cycle, web strength and RANGE,
    // the reach of mining, web and repair drones. As the cycle stays fixed, a damage factor raises
    // damage per second by the same share.
    default: return value;
    }
}

} // namespace kt
