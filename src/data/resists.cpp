/*
 * Works out what share of each damage type a ship's layers hold back, and what that is worth in
 * hit points. A hull starts from BASE_RESISTS, to which the points of its faction, line or own row
 * are added; ship_resists then lets modules cut down what still gets through. The two steps
 * combine differently, by sum and by product, and have separate caps. ehp and weakest_type read a
 * finished table, while resist_desc describes a single module.
 */
#include <array>
#include <cmath>

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

// Fractions of damage held back. Additions are points on top of these: a shield's thermal 0.2 with
// 0.1 from its line makes 0.3.
constinit const ResistTable GameData::BASE_RESISTS{
    .shield = {.em = 0.0, .thermal = 0.2, .kinetic = 0.4, .explosive = 0.5},
    .armor = {.em = 0.5, .thermal = 0.35, .kinetic = 0.25, .explosive = 0.1},
    .hull = all_types(0.33),
};

namespace {
// The id is that of a ship line, a hull or a faction, depending on the list that holds the row.
struct Addition {
    std::string_view id;
    ResistTable resists;
};

// Looked up by what ship_line returns for a hull's id, and only when the hull has no row of its
// own in HULL_RESISTS.
constexpr Addition LINE_RESISTS[] = {
    {"solar", {.armor = {.em = 0.1, .thermal = 0.1}}},
    {"longshot", {.shield = {.thermal = 0.1, .kinetic = 0.1}}},
    {"ironclad", {.armor = all_types(0.05), .hull = all_types(0.07)}},
    {"prospector", {.hull = all_types(0.1)}},
    {"freight", {.hull = all_types(0.15)}},
    {"swarm", {.shield = {.em = 0.1}}},
    {"nova", {.shield = {.explosive = 0.1}, .armor = {.explosive = 0.15}}},
    {"furnace", {.armor = {.thermal = 0.1}}},
    {"blight", {.shield = {.explosive = 0.1}}},
    {"grove", {.shield = {.thermal = 0.1}}},
    {"kindle", {.armor = {.em = 0.1}}},
    {"mender", {.shield = {.em = 0.05, .thermal = 0.05}, .armor = {.kinetic = 0.05, .explosive = 0.05}}},
};

// Hulls that leave what their line does and defend in another way.
constexpr Addition HULL_RESISTS[] = {
    {"aegis", {.shield = all_types(0.05)}},   {"bulwark", {.shield = all_types(0.05)}},
    {"paladin", {.shield = all_types(0.05)}}, {"palisade", {.shield = all_types(0.05)}},
    {"buckler", {.shield = all_types(0.05)}}, {"pavise", {.shield = all_types(0.05)}},
};

// For NPC hulls, in place of a line. Negative points open a weak spot: a hive shield holds back
// 0.4 - 0.2 = 0.2 of kinetic damage.
constexpr Addition FACTION_RESISTS[] = {
    {"syndicate", {.shield = {.thermal = 0.1, .kinetic = 0.15}, .armor = {.em = -0.2}}},
    {"freebooters", {.shield = {.thermal = -0.1, .explosive = 0.15}, .armor = {.thermal = -0.15, .explosive = 0.2}}},
    {"hive", {.shield = {.thermal = 0.15, .kinetic = -0.2}, .armor = {.thermal = 0.2, .kinetic = -0.15}}},
    {"covenant", {.shield = {.em = 0.2, .explosive = -0.2}, .armor = {.em = 0.1, .thermal = 0.1}}},
};

// The result points into one of the constant lists and so stays valid. Null means no row, which
// with_additions skips.
const ResistTable* addition(std::span<const Addition> list, std::string_view id) {
    for (const Addition& entry : list)
        if (entry.id == id) return &entry.resists;
    return nullptr;
}

ResistTable with_additions(std::initializer_list<const ResistTable*> additions) {
    ResistTable table = GameData::BASE_RESISTS;
    for (const Layer layer : GameData::LAYERS) {
        for (const DamageType type : GameData::DMG_TYPES) {
            double& cell = table[layer][type];
            for (const ResistTable* added : additions)
                if (added) cell += (*added)[layer][type];
            // Clamped after all additions are in, so that their order does not matter and a
            // negative one can offset a large one before the cap cuts it.
            cell = std::clamp(cell, 0.0, GameData::RESIST_CAP);
        }
    }
    return table;
}
} // namespace

ResistTable GameData::hull_resists(HullRef hull) {
    if (!hull) return BASE_RESISTS;
    // One row at most applies: the faction's for an NPC, otherwise the hull's own, and the line's
    // only if there is none. The resists written in the hull's definition are added in every case.
    const ResistTable* line = nullptr;
    if (hull->npc)
        line = addition(FACTION_RESISTS, hull->faction);
    else if (!(line = addition(HULL_RESISTS, hull->id)))
        line = addition(LINE_RESISTS, ship_line(hull->id));
    return with_additions({line, &hull->resists});
}

ResistTable GameData::faction_resists(std::string_view faction) {
    // A faction without a row gets the plain base table.
    return with_additions({addition(FACTION_RESISTS, faction)});
}

// The share of its bonus that a module keeps at a place in the order, counted from 0: 1, then
// about 0.87, 0.57 and 0.28. The values are computed on the first call and kept; a negative
// position counts as 0.
double GameData::stack_penalty(int position) {
    static const auto PENALTIES = [] {
        std::array<double, 16> made;
        for (size_t n = 0; n < made.size(); ++n) made[n] = std::exp(-std::pow(static_cast<double>(n) / 2.67, 2));
        return made;
    }();
    // What comes after is below a millionth of a percent.
    return position < static_cast<int>(PENALTIES.size()) ? PENALTIES[std::max(position, 0)] : 0;
}

// Passive modules count as soon as they are fitted, hardeners only when they are in `running`.
ResistTable GameData::ship_resists(HullRef hull, const FitRows& fit, const FitRows& running) {
    constexpr double FITTED_CAP = 0.95;
    FixedList<const ModuleDef*, 128> sources;
    const ModuleDef* damage_control = nullptr;
    // A module with dc set is kept apart, because its bonus escapes the stacking penalty, and just
    // the first one found counts. Passives are added before hardeners, so a passive one wins.
    const auto add = [&](const ModuleDef* module) {
        if (!module->dc)
            sources.push_back(module);
        else if (!damage_control)
            damage_control = module;
    };
    for (const ModuleDef* module : fit)
        if (module->kind == ModuleKind::PASSIVE && module->has_resist()) add(module);
    for (const ModuleDef* module : running)
        if (module->kind == ModuleKind::HARDENER) add(module);

    ResistTable table = hull_resists(hull);
    for (const Layer layer : LAYERS) {
        for (const DamageType type : DMG_TYPES) {
            std::array<double, 128> bonuses; // the strongest first
            int count = 0;
            for (const ModuleDef* module : sources) {
                const double bonus = module->resist[layer][type];
                // Skipped so that a module without this resist does not take a place in the order
                // and weaken the others.
                if (bonus == 0) continue;
                int at = count++;
                // Moves weaker bonuses back to make room. The penalty goes by position, so this
                // order is what gives the strongest bonus its full effect.
                for (; at > 0 && bonuses[at - 1] < bonus; --at) bonuses[at] = bonuses[at - 1];
                bonuses[at] = bonus;
            }
            // The share of damage that gets through, cut by one module after another. A base of
            // 0.2 with two bonuses of 0.3 leaves 0.8 x 0.7 x (1 - 0.3 x 0.87), about 0.41, so a
            // resist of about 0.59.
            double left = 1 - table[layer][type];
            for (int i = 0; i < count; ++i) left *= 1 - bonuses[i] * stack_penalty(i);
            if (damage_control) left *= 1 - damage_control->resist[layer][type];
            table[layer][type] = std::clamp(1 - left, 0.0, FITTED_CAP);
        }
    }
    return table;
}

// Passing the result to ship_resists as `running` gives the resists with all fitted hardeners
// switched on.
FitRows GameData::fit_hardeners(const FitRows& fit) {
    FitRows hardeners;
    for (const ModuleDef* module : fit)
        if (module->kind == ModuleKind::HARDENER) hardeners.add(module);
    return hardeners;
}

// Divides a layer's points by the share of damage it takes: 1000 points at a resist of 0.5 count
// as 2000. LEAST_TAKEN keeps the divisor above zero and so limits the gain to twentyfold.
double GameData::ehp(double shield, double armor, double hull, const ResistTable& table, const DamageProfile& profile) {
    constexpr double LEAST_TAKEN = 0.05;
    const auto layer = [&](double points, Layer which) {
        return points / std::max(LEAST_TAKEN, 1 - layer_resist(table, which, profile));
    };
    return layer(shield, Layer::SHIELD) + layer(armor, Layer::ARMOR) + layer(hull, Layer::HULL);
}

DamageType GameData::weakest_type(const ResistTable& table) {
    DamageType weakest = DamageType::EM;
    // The hull layer is left out of the sum. In the base table EM is weakest with 0 + 0.5, against
    // 0.55 for thermal; on a tie the type found earlier stays.
    const auto sum = [&](DamageType type) { return table.shield[type] + table.armor[type]; };
    for (const DamageType type : DMG_TYPES)
        if (sum(type) < sum(weakest)) weakest = type;
    return weakest;
}

// ---- texts

// "7.5", "40"
static std::string percent_text(double fraction) {
    // Within 0.05 of a whole number the decimal is dropped, which also hides floating-point
    // remainders: 0.07 prints as "7", 0.075 as "7.5".
    const double percent = fraction * 100, whole = round_half_away(percent);
    return std::abs(percent - whole) <= 0.05 ? strf("%d", whole) : strf("%.1f", percent);
}

std::string GameData::resist_desc(const ModuleDef& module) {
    std::vector<std::string> parts;
    // Compares in tenths of a percent, so that tiny floating-point differences do not keep four
    // equal resists from merging into one phrase.
    const auto snapped = [](double value) { return std::lround(value * 1000); };
    for (const Layer layer : LAYERS) {
        const ByDamage& row = module.resist[layer];
        // A layer that the module leaves alone gets no text; without this test it would pass as
        // four equal values and read as "+0%".
        if (row == ByDamage()) continue;
        if (snapped(row.em) == snapped(row.thermal) && snapped(row.em) == snapped(row.kinetic) &&
            snapped(row.em) == snapped(row.explosive)) {
            parts.push_back(strf("+%s%% %s resists", percent_text(row.em), text_of(layer)));
            continue;
        }
        for (const DamageType type : DMG_TYPES)
            if (row[type] != 0)
                parts.push_back(strf("+%s%% %s %s resist", percent_text(row[type]), text_of(layer), DMG_NAMES[type]));
    }
    return joined(parts, " · ");
}

} // namespace kt
