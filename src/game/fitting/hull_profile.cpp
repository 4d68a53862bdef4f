/*
 * Works out what a hull is meant to do from its bonuses, its class name and a few base values.
 * hull_profile gathers the answers: role_of adds up points for the roles and takes the highest,
 * and a hull that comes out as AOE is then asked for its kind of area weapon. Tank, electronic
 * warfare and remote repairers are judged on their own, without regard to the role. Nothing is
 * kept between calls, so the same hull data gives the same profile.
 */
#include <array>

#include "game/fitting/fit_plan.h"

namespace kt {

using F = ModuleFamily;

// Counts on MENDER being the last role. One added after it would index past the end of the score
// array and of the names.
static constexpr size_t ROLES = static_cast<size_t>(HullRole::MENDER) + 1;
using RoleScores = std::array<int, ROLES>;

// The names stand in the order of HullRole, because the role is the index. The two area types are
// answered before the table, as both share the role AOE.
std::string_view role_name(const HullProfile& profile) {
    static constexpr std::array<std::string_view, ROLES> NAMES{"Pulse laser turrets",
                                                               "Rail driver turrets",
                                                               "Conduit beams",
                                                               "Corrosion launchers",
                                                               "Area weapons",
                                                               "Drone boat",
                                                               "Mining",
                                                               "Hauling",
                                                               "Exploration",
                                                               "Turrets",
                                                               "Remote repair (healer)"};
    if (profile.aoe == AoeType::SHOCK) return "Shockwave emitters";
    if (profile.aoe == AoeType::BOMB) return "Bomb launchers";
    return NAMES[static_cast<size_t>(profile.role)];
}

static bool is_one_of(std::string_view text, std::initializer_list<std::string_view> list) {
    return std::ranges::find(list, text) != list.end();
}

// Looks for the word anywhere in the class name and minds upper and lower case.
static bool says(const HullDef& hull, std::string_view word) { return hull.cls.find(word) != std::string_view::npos; }

// Points are the percent of the bonus, so a 25% weapon bonus gives its role 25. Remote repair
// counts three times: 10% there gives 30 and beats that weapon bonus.
static void score_bonus(RoleScores& scores, const HullBonus& bonus) {
    const auto add = [&](HullRole role, int times = 1) { scores[static_cast<size_t>(role)] += times * bonus.percent; };
    static constexpr std::pair<std::string_view, HullRole> WEAPONS[] = {
        {"laser", HullRole::LASER},         {"rail", HullRole::RAIL},     {"conduit", HullRole::CONDUIT},
        {"corrosion", HullRole::CORROSION}, {"turret", HullRole::TURRET}, {"aoe", HullRole::AOE},
        {"shock", HullRole::AOE},           {"bomb", HullRole::AOE}};
    // A key without an underscore is its own group: find returns npos, and substr then keeps the
    // whole text.
    const std::string_view key = text_of(bonus.key), group = key.substr(0, key.find('_'));
    for (const auto& [name, role] : WEAPONS)
        if (group == name) return add(role);
    // "drone_mining" belongs to the group "drone" but counts as mining, so a hull that mines with
    // drones isn't taken for a combat drone boat.
    if (is_one_of(key, {"mining", "drone_mining"}) || group == "miner")
        add(HullRole::MINING);
    else if (is_one_of(key, {"drone_damage", "drone_optimal", "drone_tracking", "drone_speed", "drone_range"}))
        add(HullRole::DRONE);
    else if (key == "cargo")
        add(HullRole::HAULER);
    else if (group == "remote" && !is_one_of(key, {"remote_range", "remote_cap"}))
        add(HullRole::MENDER, 3);
}

// A weapon or drone word is worth 15, a nudge that a 20% bonus for another role outweighs.
// Industrial and explorer classes get 100, enough to win over ordinary bonuses.
static void score_class(RoleScores& scores, const HullDef& hull) {
    const auto add = [&](HullRole role, int points) { scores[static_cast<size_t>(role)] += points; };
    static constexpr std::pair<std::string_view, HullRole> WORDS[] = {
        {"Laser", HullRole::LASER},         {"Rail", HullRole::RAIL},   {"Conduit", HullRole::CONDUIT},
        {"Corrosion", HullRole::CORROSION}, {"Blast", HullRole::AOE},   {"Shockwave", HullRole::AOE},
        {"Bombardment", HullRole::AOE},     {"Drone", HullRole::DRONE}, {"Sentry", HullRole::DRONE}};
    for (const auto& [word, role] : WORDS)
        if (says(hull, word)) add(role, 15);
    if (hull.cls.ends_with("Carrier")) add(HullRole::DRONE, 15); // which a "Supercarrier" doesn't
    // One addition for the whole test, so a class that matches two of the words still gets 100,
    // not 200.
    if (says(hull, "Mining") || says(hull, "Barge") || says(hull, "Exhumer") || says(hull, "Prospecting"))
        add(HullRole::MINING, 100);
    if (says(hull, "Hauler") || says(hull, "Freighter") || says(hull, "Blockade Runner") || says(hull, "Transport") ||
        says(hull, "Industrial Capital"))
        add(HullRole::HAULER, 100);
    if (hull.cls == "Explorer") add(HullRole::EXPLORER, 100);
}

static HullRole role_of(const HullDef& hull) {
    RoleScores scores{};
    for (const HullBonus& bonus : hull.bonuses) score_bonus(scores, bonus);
    score_class(scores, hull);
    // max_element returns the first of equal scores, so in a tie the role that stands earlier in
    // HullRole wins.
    const auto best = std::ranges::max_element(scores);
    return *best > 0 ? static_cast<HullRole>(best - scores.begin()) : HullRole::TURRET;
}

static AoeType area_type(const HullDef& hull) {
    int shock = 0, bomb = 0;
    for (const HullBonus& bonus : hull.bonuses) {
        if (text_of(bonus.key).starts_with("shock_")) shock += bonus.percent;
        if (text_of(bonus.key).starts_with("bomb_")) bomb += bonus.percent;
    }
    // A tie, also 0 to 0, goes to bombs unless the class name says "Shockwave".
    return shock > bomb || (shock == bomb && says(hull, "Shockwave")) ? AoeType::SHOCK : AoeType::BOMB;
}

// Bonuses decide first, and "Shield" in the class name weighs as much as a 50% bonus: armor
// bonuses of 40% lose to it. When both sums are equal the larger base layer wins, and shield if
// those are equal, too.
static Layer tank_of(const HullDef& hull) {
    const auto pct = [&](Bonus key) { return GameData::hull_pct(hull, key); };
    const double shield = pct(Bonus::SHIELD_BOOST) + pct(Bonus::SHIELD_HP) + (says(hull, "Shield") ? 50 : 0);
    const double armor = pct(Bonus::ARMOR_REP) + pct(Bonus::ARMOR_HP);
    return shield > armor || (shield == armor && hull.shield >= hull.armor) ? Layer::SHIELD : Layer::ARMOR;
}

// Families are listed in the order of the wishes and may repeat. A hull with bonuses to both
// scrambler and web range gets SCRAM, WEB, WEB. TCOMP is entered twice on purpose of number: its
// limit in family_max is 2.
static std::vector<F> ewar_of(const HullDef& hull) {
    std::vector<F> list;
    const auto pct = [&](Bonus key) { return GameData::hull_pct(hull, key); };
    const auto wish = [&](double bonus, std::initializer_list<F> families) {
        if (bonus > 0) list.insert(list.end(), families);
    };
    wish(pct(Bonus::SCRAM_RANGE), {F::SCRAM, F::WEB});
    wish(pct(Bonus::WEB_RANGE), {F::WEB});
    wish(pct(Bonus::EWAR_STRENGTH) + pct(Bonus::EWAR_RANGE), {F::PAINT, F::TDISRUPT, F::DAMP});
    wish(pct(Bonus::TCOMP_STRENGTH), {F::TCOMP, F::TCOMP});
    wish(pct(Bonus::EWAR_STRENGTH), {F::JAM});
    wish(pct(Bonus::NEUT_AMOUNT), {F::NEUT, F::NOS});
    return list;
}

// The ship line comes before the bonuses. Otherwise shield needs the strictly larger bonus, so a
// hull with neither gets armor repairers.
static F repairers_of(const HullDef& hull) {
    const std::string_view line = GameData::ship_line(hull.id);
    if (line == "grove") return F::REMOTE_REGEN;
    if (line == "kindle") return F::REMOTE_BEAM;
    return GameData::hull_pct(hull, Bonus::REMOTE_SHIELD) > GameData::hull_pct(hull, Bonus::REMOTE_ARMOR)
               ? F::REMOTE_SHIELD
               : F::REMOTE_ARMOR;
}

HullProfile hull_profile(const HullDef& hull) {
    const auto pct = [&](Bonus key) { return GameData::hull_pct(hull, key); };
    const HullRole role = role_of(hull);
    // Designated initializers have to follow the order in which HullProfile declares its fields.
    return {.role = role,
            .tank = tank_of(hull),
            .aoe = role == HullRole::AOE ? area_type(hull) : AoeType::NONE,
            .ewar = ewar_of(hull),
            .drone_mine = pct(Bonus::DRONE_MINING) > pct(Bonus::MINING),
            .barge = hull.category == HullCategory::INDUSTRIAL || says(hull, "Barge") || says(hull, "Exhumer") ||
                     says(hull, "Capital"),
            .remote = repairers_of(hull),
            .dread = GameData::is_dreadnought(hull),
            .cargo_bonus = pct(Bonus::CARGO) > 0,
            .warp_bonus = pct(Bonus::WARP) >= 40,
            .drone_bonus = pct(Bonus::DRONE_DAMAGE) > 0};
}

} // namespace kt
