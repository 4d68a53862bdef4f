/*
 * Ties enums to words by position: a value's number is the index of its word, and NONE, right
 * behind the last word, is at once the number of words and the answer for anything unknown.
 * count_of checks that rule at compile time, and text_of, from_text and ByEnum all take their
 * bounds from it. The check compares lengths alone, so two words in the wrong order still compile;
 * whoever adds a value must put its word at the same place in the list. ModuleKinds uses the
 * numbers in another way, as bit positions in a set.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>

// The words of the catalogue. Code compares the enums; files, saved games and the player's texts use the words:
// `text_of(Slot::HIGH)` is "high", `from_text<Slot>("high")` is Slot::HIGH, and a text that is no such word gives NONE.
namespace kt {

// clang-format off
enum class Slot : uint8_t { HIGH, MID, LOW, NONE };
enum class Layer : uint8_t { SHIELD, ARMOR, HULL, NONE }; // in the order in which damage is taken
enum class DamageType : uint8_t { EM, THERMAL, KINETIC, EXPLOSIVE, NONE };

enum class ModuleKind : uint8_t {
    WEAPON, AOE, MINER, LAUNCHER, PROP, BOOSTER, REPAIRER, EWAR, TCOMP, HARDENER, CAPBOOSTER, JUMP, PASSIVE, SIEGE,
    REMOTE, NONE
};
// Has neither a word list nor a NONE, so text_of, from_text and ByEnum don't compile for it.
enum class AimsAt : uint8_t { NOTHING, ROCK, FRIEND, ENEMY }; // whom or what a module works on
// A family of weapons, and of the charges that they burn.
enum class WeaponType : uint8_t { LASER, RAIL, CONDUIT, CORROSION, BOMB, SIEGE, CAPBOOSTER, JUMP, NONE };
enum class AoeType : uint8_t { SHOCK, BOMB, NONE };
enum class ModuleSize : uint8_t { SMALL, MEDIUM, LARGE, CAPITAL, NONE };
enum class Rarity : uint8_t { DEADSPACE, FACTION, OFFICER, NONE };
enum class EwarEffect : uint8_t { WEB, SCRAM, POINT, PAINT, DAMP, TDISRUPT, NEUT, JAM, NOS, NONE };

enum class DroneSize : uint8_t { LIGHT, MEDIUM, HEAVY, FIGHTER, NONE };
enum class DroneRole : uint8_t { COMBAT, MINING, EWAR, REPAIR, NONE };

// OTHER and NONE are one value, 7, right behind the seven words. So OTHER has no word: text_of
// gives "" for it, an unknown text becomes OTHER, and the ship table takes it as "not given" and
// derives the category from the hull's class.
enum class HullCategory : uint8_t {
    FRIGATES, DESTROYERS, CRUISERS, BATTLECRUISERS, BATTLESHIPS, CAPITALS, INDUSTRIAL, OTHER, NONE = OTHER
};

// The numeric columns of modules and drones. The first 19 are the factors that a fit's passive upgrades multiply.
// The last five belong to drones alone.
enum class Stat : uint8_t {
    // The order matters beyond the words: SPEED_MULT is 0 and SHIELD_REGEN_MULT is 18, which makes
    // the 19 factors. SCAN_MULT is 19 and so not one of them, in spite of its name. A factor put
    // in between moves that border, and a value put behind HULL changes which five are the last.
    SPEED_MULT, DAMAGE_MULT, RANGE_MULT, TRACKING_MULT, MINING_MULT, CAP_REGEN_MULT, LOCK_RANGE_MULT, WARP_MULT,
    CARGO_MULT, DRONE_DAMAGE_MULT, DRONE_HP_MULT, DRONE_SPEED_MULT, DRONE_TRACKING_MULT, DRONE_RANGE_MULT,
    DRONE_MINING_MULT, AOE_DAMAGE_MULT, AOE_RADIUS_MULT, HULL_HP_MULT, SHIELD_REGEN_MULT, SCAN_MULT, SHIELD_ADD,
    ARMOR_ADD, CAP_ADD, WARP_STAB_ADD, DRONE_CONTROL_ADD, CYCLE, CAP, DAMAGE, OPTIMAL, FALLOFF, TRACKING, SPEED,
    RADIUS, SIG, RAMP_STEP, RAMP_MAX, DOT, STACKS, DOT_TIME, YIELD, RANGE, AMOUNT, STRENGTH, HOT, HOT_TIME, JUMP,
    COOLDOWN, PROBES, SCAN_STRENGTH, SHIELD, ARMOR, HULL, VOLUME, BANDWIDTH, NONE
};

// The keys of the hull bonuses, in the order of their labels.
enum class Bonus : uint8_t {
    // A new key goes to the same place here and in the word list: TURRET_DAMAGE is 24, and
    // "turret_damage" has the index 24. A key added here at one place and there at another would
    // shift the words of those in between.
    LASER_DAMAGE, LASER_RANGE, LASER_TRACKING, LASER_ROF, LASER_CAP, RAIL_DAMAGE, RAIL_RANGE, RAIL_TRACKING,
    RAIL_ROF, RAIL_CAP, CONDUIT_DAMAGE, CONDUIT_RANGE, CONDUIT_TRACKING, CONDUIT_ROF, CONDUIT_CAP, CONDUIT_RAMP,
    CONDUIT_SPOOL, CORROSION_DAMAGE, CORROSION_RANGE, CORROSION_ROF, CORROSION_CAP, CORROSION_DOT, CORROSION_STACKS,
    CORROSION_DURATION, TURRET_DAMAGE, TURRET_RANGE, TURRET_TRACKING, TURRET_ROF, TURRET_CAP, MINING, MINER_RANGE,
    MINER_CAP, SHIELD_BOOST, ARMOR_REP, SHIELD_HP, ARMOR_HP, HULL_HP, CAP, CAP_REGEN, SPEED, CARGO, LOCK_RANGE,
    WARP, PROP_CAP, WEB_RANGE, SCRAM_RANGE, EWAR_RANGE, EWAR_STRENGTH, NEUT_AMOUNT, NEUT_RANGE, TCOMP_STRENGTH,
    DRONE_DAMAGE, DRONE_HP, DRONE_SPEED, DRONE_TRACKING, DRONE_OPTIMAL, DRONE_MINING, DRONE_REPAIR, DRONE_RANGE,
    AOE_DAMAGE, AOE_RADIUS, AOE_ROF, AOE_CAP, AOE_RANGE, SHOCK_DAMAGE, SHOCK_RADIUS, SHOCK_ROF, SHOCK_CAP,
    BOMB_DAMAGE, BOMB_RADIUS, BOMB_RANGE, BOMB_ROF, BOMB_CAP, WING_DAMAGE, WING_HP, WING_SPEED, REMOTE_SHIELD,
    REMOTE_ARMOR, REMOTE_RANGE, REMOTE_CAP, REMOTE_HOT, REMOTE_STACKS, REMOTE_DURATION, REMOTE_RAMP, REMOTE_SPOOL,
    NONE
};

// Has no body on purpose: an enum without a specialization fails to compile as soon as its words
// are asked for.
template <class E> struct Words;
template <> struct Words<Slot> { static constexpr std::string_view LIST[] = {"high", "mid", "low"}; };
template <> struct Words<Layer> { static constexpr std::string_view LIST[] = {"shield", "armor", "hull"}; };
template <> struct Words<DamageType> {
    static constexpr std::string_view LIST[] = {"em", "thermal", "kinetic", "explosive"};
};
template <> struct Words<ModuleKind> {
    static constexpr std::string_view LIST[] = {
        "weapon", "aoe", "miner", "launcher", "prop", "booster", "repairer", "ewar", "tcomp", "hardener",
        "capbooster", "jump", "passive", "siege", "remote"
    };
};
template <> struct Words<WeaponType> {
    static constexpr std::string_view LIST[] = {
        "laser", "rail", "conduit", "corrosion", "bomb", "siege", "capbooster", "jump"
    };
};
template <> struct Words<AoeType> { static constexpr std::string_view LIST[] = {"shock", "bomb"}; };
template <> struct Words<ModuleSize> {
    static constexpr std::string_view LIST[] = {"small", "medium", "large", "capital"};
};
template <> struct Words<Rarity> { static constexpr std::string_view LIST[] = {"deadspace", "faction", "officer"}; };
template <> struct Words<EwarEffect> {
    static constexpr std::string_view LIST[] = {
        "web", "scram", "point", "paint", "damp", "tdisrupt", "neut", "jam", "nos"
    };
};
template <> struct Words<DroneSize> {
    static constexpr std::string_view LIST[] = {"light", "medium", "heavy", "fighter"};
};
template <> struct Words<DroneRole> {
    static constexpr std::string_view LIST[] = {"combat", "mining", "ewar", "repair"};
};
// These words begin with a capital, unlike those of the other enums. from_text compares exactly,
// so "Frigates" is found and "frigates" gives OTHER.
template <> struct Words<HullCategory> {
    static constexpr std::string_view LIST[] = {
        "Frigates", "Destroyers", "Cruisers", "Battlecruisers", "Battleships", "Capitals", "Industrial"
    };
};
template <> struct Words<Stat> {
    static constexpr std::string_view LIST[] = {
        "speed_mult", "damage_mult", "range_mult", "tracking_mult", "mining_mult", "cap_regen_mult",
        "lock_range_mult", "warp_mult", "cargo_mult", "drone_damage_mult", "drone_hp_mult", "drone_speed_mult",
        "drone_tracking_mult", "drone_range_mult", "drone_mining_mult", "aoe_damage_mult", "aoe_radius_mult",
        "hull_hp_mult", "shield_regen_mult", "scan_mult", "shield_add", "armor_add", "cap_add", "warp_stab_add",
        "drone_control_add", "cycle", "cap", "damage", "optimal", "falloff", "tracking", "speed", "radius", "sig",
        "ramp_step", "ramp_max", "dot", "stacks", "dot_time", "yield", "range", "amount", "strength", "hot",
        "hot_time", "jump", "cooldown", "probes", "scan_strength", "shield", "armor", "hull", "volume", "bandwidth"
    };
};
template <> struct Words<Bonus> {
    static constexpr std::string_view LIST[] = {
        "laser_damage", "laser_range", "laser_tracking", "laser_rof", "laser_cap", "rail_damage", "rail_range",
        "rail_tracking", "rail_rof", "rail_cap", "conduit_damage", "conduit_range", "conduit_tracking",
        "conduit_rof", "conduit_cap", "conduit_ramp", "conduit_spool", "corrosion_damage", "corrosion_range",
        "corrosion_rof", "corrosion_cap", "corrosion_dot", "corrosion_stacks", "corrosion_duration",
        "turret_damage", "turret_range", "turret_tracking", "turret_rof", "turret_cap", "mining", "miner_range",
        "miner_cap", "shield_boost", "armor_rep", "shield_hp", "armor_hp", "hull_hp", "cap", "cap_regen", "speed",
        "cargo", "lock_range", "warp", "prop_cap", "web_range", "scram_range", "ewar_range", "ewar_strength",
        "neut_amount", "neut_range", "tcomp_strength", "drone_damage", "drone_hp", "drone_speed", "drone_tracking",
        "drone_optimal", "drone_mining", "drone_repair", "drone_range", "aoe_damage", "aoe_radius", "aoe_rof",
        "aoe_cap", "aoe_range", "shock_damage", "shock_radius", "shock_rof", "shock_cap", "bomb_damage",
        "bomb_radius", "bomb_range", "bomb_rof", "bomb_cap", "wing_damage", "wing_hp", "wing_speed",
        "remote_shield", "remote_armor", "remote_range", "remote_cap", "remote_hot", "remote_stacks",
        "remote_duration", "remote_ramp", "remote_spool"
    };
};

// clang-format on

// How many words there are; `E(count_of<E>())` is NONE.
template <class E> constexpr size_t count_of() {
    // Slot has three words and NONE is 3, so it passes. A value added before NONE without a word
    // makes NONE 4 against three words and stops the build.
    static_assert(std::size(Words<E>::LIST) == static_cast<size_t>(E::NONE), "each value needs its word");
    return std::size(Words<E>::LIST);
}

template <class E> constexpr std::string_view text_of(E word) {
    // The bound catches NONE as well as a number cast to the enum from outside its range; both
    // give an empty text instead of a read past the list.
    const auto i = static_cast<size_t>(word);
    return i < count_of<E>() ? Words<E>::LIST[i] : std::string_view();
}

// Looks through the words from the front and takes the index where it stops. For Layer, "hull"
// stops at 2, which is HULL; "Hull" matches nothing, runs to 3 and so becomes NONE without a case
// of its own.
template <class E> constexpr E from_text(std::string_view text) {
    size_t i = 0;
    while (i < count_of<E>() && Words<E>::LIST[i] != text) ++i;
    return static_cast<E>(i);
}

// One value for each word of an enum: `SLOT_NAMES[Slot::MID]`. NONE gives an empty value. A list of another length
// doesn't compile.
template <class E, class T> struct ByEnum {
    // The braces give a table that was built without a list empty values, not undefined ones.
    std::array<T, count_of<E>()> values{};

    constexpr ByEnum() = default;
    // The length is deduced from the list and then compared. With a parameter of fixed length, a
    // list that is too short would be accepted and its missing values silently filled with empty
    // ones.
    template <size_t Count>
    requires(Count == count_of<E>()) constexpr ByEnum(const T (&list)[Count]) {
        std::copy(std::begin(list), std::end(list), values.begin());
    }

    constexpr const T& operator[](E word) const {
        const auto i = static_cast<size_t>(word);
        // NONE is equal to the size, so it lands on EMPTY. The result is a reference, which is why
        // the empty value has to be a lasting object and not a temporary.
        return i < values.size() ? values[i] : EMPTY;
    }
    // A loop over the table visits the values in the order of the enum, without one for NONE.
    constexpr auto begin() const { return values.begin(); }
    constexpr auto end() const { return values.end(); }

private:
    // Because of this, T needs a default value that can be built at compile time.
    static constexpr T EMPTY{};
};

// Some kinds of modules: `{ModuleKind::WEAPON, ModuleKind::AOE}`.
class ModuleKinds {
public:
    constexpr ModuleKinds() = default;
    constexpr ModuleKinds(std::initializer_list<ModuleKind> kinds) {
        for (const ModuleKind kind : kinds) add(kind);
    }
    // The kind's number is its bit: WEAPON is 0 and AOE is 1, so the two together make 3. Adding a
    // kind twice changes nothing. NONE is 15 and has a bit like the others; the 32 bits suffice
    // while no kind's number goes above 31.
    constexpr void add(ModuleKind kind) { _bits |= uint32_t{1} << static_cast<int>(kind); }
    constexpr bool has(ModuleKind kind) const { return _bits >> static_cast<int>(kind) & 1; }

private:
    uint32_t _bits = 0;
};

} // namespace kt
