/*
 * A jump starts with the full list of conditions in refusal(), after which start() notes the goal,
 * the ship and the seconds to go. Each update() lets the cooldown run and, while the drive spools,
 * tests a shorter list that can cancel it. At zero, _jump() measures the way again, takes the
 * fuel, sets the cooldown and hands over to Travel. Range and fuel use come from one table, by the
 * class of the hull.
 */
#include "game/core/jump_drive.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/ship.h"

namespace kt {

static constexpr Color VIOLET{0.75, 0.6, 1.0};

namespace {
struct JumpClass {
    std::string_view part; // words that the name of the hull's class contains
    double range; // light-years
    int fuel; // isotopes for each light-year
};
} // namespace

// A hull belongs to the first row that fits it: a jump freighter is a freighter, too.
static constexpr JumpClass CLASS_JUMP[] = {{"Jump Freighter", 22, 60},  {"Supercarrier", 12, 150},
                                           {"Dreadnought", 13, 100},    {"Freighter", 10, 120},
                                           {"Mining Capital", 10, 120}, {"Capital Ferry", 10, 120}};
// These two stand outside the table because their empty part would be found in the name of any
// class.
static constexpr JumpClass CAPITAL_DEFAULT{"", 15, 90}, NO_DRIVE{"", 0, 0};
// 30 + 10 * 22 = 250 seconds. It takes the range of the first row, so the row with the longest
// range has to stay on top.
static constexpr double LONGEST_COOLDOWN = JumpDrive::COOLDOWN_BASE + JumpDrive::COOLDOWN_PER_LY * CLASS_JUMP[0].range;

// No hull and NPC hulls get the row of zeros, so callers need no test for null. Capitals that fit
// no row still jump, 15 light-years at 90 isotopes each.
static const JumpClass& jump_class(HullRef hull) {
    if (!hull || hull->npc) return NO_DRIVE;
    for (const JumpClass& row : CLASS_JUMP)
        if (hull->cls.find(row.part) != std::string_view::npos) return row;
    return GameData::ship_category(hull) == "Capitals" ? CAPITAL_DEFAULT : NO_DRIVE;
}

double JumpDrive::range_ly(HullRef hull) { return jump_class(hull).range; }

// Rounded up once for the whole way: 2.5 light-years at 75 would be 187.5, so 188 are burnt. A
// hull without a drive needs 0.
long long JumpDrive::fuel_for(HullRef hull, double light_years) {
    return to_int64(std::ceil(light_years * jump_class(hull).fuel));
}

std::span<const GalaxyLy::Near> JumpDrive::in_range(HullRef hull, std::string_view from) {
    if (!can_jump(hull)) return {};
    return GalaxyLy::within(from, range_ly(hull));
}

// ---- the player's drive

JumpDrive::JumpDrive(SpaceGame& game) : Manager(game) {
    name = "JumpDrive";
    set_updating();
}

// Gives the first reason that applies, or an empty one if the jump may start. The ship is tested
// before anything is read from it, and the range before the fuel, so nobody is sent for isotopes
// for a way that is too far.
Refusal JumpDrive::refusal(std::string_view system) const {
    const Ship* ship = game.player;
    if (!ok(ship)) return "No ship";
    if (!can_jump(ship->stats)) return "Only capital ships have one";
    if (system == game.pilot.system) return strf("You are already in %s", system);
    if (game.is_docked()) return "Undock first";
    if (game.busy() || ship->is_warping()) return "Can't jump while in warp";
    if (ship->in_siege()) return strf("Siege mode: locked in place for %ds more", std::ceil(ship->siege_left()));
    if (ship->warp_blocked())
        return strf("Disrupted by %s", joined(ship->ewar_sources({EwarEffect::SCRAM, EwarEffect::POINT}), ", "));
    if (cooldown > 0) return strf("Cooling down for %ds more", std::ceil(cooldown));

    const double away = GalaxyLy::ly(game.pilot.system, system), range = range_ly(ship->stats);
    // A system exactly at the limit can be reached.
    if (away > range)
        return strf("%s is %s away; your range is %s", system, GalaxyLy::fmt_ly(away), GalaxyLy::fmt_ly(range));
    const long long need = fuel_for(ship->stats, away), held = game.flown().cargo_items.get(FUEL_ID);
    if (held < need) return strf("Need %s Jump Fuel Isotopes in cargo (you have %s)", thousands(need), thousands(held));
    return {};
}

// Spooling is no ground for refusal: a second start takes the new goal and begins the ten seconds
// again. No fuel is taken yet.
void JumpDrive::start(const std::string& system) {
    if (const Refusal why = refusal(system)) return game.msg("Jump drive: " + why.text, MsgColor::WARNING);
    dest = system;
    spool_left = SPOOL;
    _ship = game.player;
    _note = static_cast<int>(SPOOL);
    const double away = GalaxyLy::ly(game.pilot.system, system);
    game.msg(strf("Jump drive spooling up: %s in %ds (%s, %s isotopes)", system, SPOOL, GalaxyLy::fmt_ly(away),
                  thousands(fuel_for(_ship->stats, away))),
             VIOLET);
}

// Costs neither fuel nor cooldown, as both are settled in _jump(). It does nothing while the drive
// is idle.
void JumpDrive::cancel(std::string_view reason) {
    if (!spooling()) return;
    spool_left = -1;
    dest.clear();
    game.msg(reason.empty() ? "Jump cancelled" : strf("Jump cancelled: %s", reason), MsgColor::WARNING);
}

// Way and fuel aren't tested here; _jump() looks at the fuel once more. Another ship ends the
// spooling because range and fuel were worked out for the first one's hull.
Refusal JumpDrive::_spool_refusal() const {
    const Ship* ship = game.player;
    if (!ok(ship) || ship != _ship) return "ship changed";
    if (game.is_docked() || game.busy() || ship->is_warping()) return "you warped or docked";
    if (ship->in_siege()) return "siege mode";
    return ship->warp_blocked() ? "warp scrambled" : "";
}

void JumpDrive::update(double delta) {
    cooldown = std::max(0.0, cooldown - delta);
    if (!spooling()) return;
    // Tested before the time is counted, so the frame that jumps has passed it too, and _jump()
    // can rely on _ship.
    if (const Refusal why = _spool_refusal()) return cancel(why.text);
    spool_left -= delta;
    if (spool_left > 0)
        _count_down();
    else
        _jump();
}

void JumpDrive::_count_down() {
    const int left = static_cast<int>(std::ceil(spool_left));
    // Calls out 5, 3, 2 and 1, each once: at 2.9 seconds left it says 3 and notes it, and the
    // frames down to 2 stay silent.
    if (left >= _note || left > 5 || left == 4) return;
    _note = left;
    game.msg(strf("Jumping in %d...", left), VIOLET);
}

void JumpDrive::_jump() {
    // The drive is idle before anything else happens, so a failed jump isn't tried again in the
    // next frame.
    spool_left = -1;
    const std::string system = std::exchange(dest, "");
    const double away = GalaxyLy::ly(game.pilot.system, system);
    const long long need = fuel_for(_ship->stats, away);
    if (game.flown().cargo_items.get(FUEL_ID) < need) // some went overboard meanwhile
        return game.msg("Jump failed: not enough Jump Fuel Isotopes", MsgColor::ERROR);
    game.stores.take(Store::HOLD, FUEL_ID, need);
    // A jump of 8 light-years gives 30 + 80 = 110 seconds. The way was measured above, while the
    // pilot was still in the old system.
    cooldown = COOLDOWN_BASE + COOLDOWN_PER_LY * away;
    Travel::change_system(game, system, false);
}

// Picks a planet by chance and a point 15000 units above its surface, so large planets are kept
// clear of too: a radius of 6000 gives 21000 from the centre. Without planets it is 40000 units
// from the origin.
Vec3 JumpDrive::arrival_point() const {
    const Vec3 way = dice().flat_direction(0.15);
    std::vector<const SpaceObject*> planets;
    for (const SpaceObject* object : game.star_system.objects())
        if (object->kind == ObjectKind::PLANET) planets.push_back(object);
    if (planets.empty()) return way * 40000.0;
    const SpaceObject& planet = *dice().pick(planets);
    return planet.position() + way * (planet.radius + 15000);
}

Json JumpDrive::to_save() const { return {{"cooldown", cooldown}}; }

void JumpDrive::from_save(const Json& saved) {
    // Kept within what a jump can cause: a saved 9999 becomes 250, and a negative value 0.
    cooldown = std::clamp(json_real(saved, "cooldown"), 0.0, LONGEST_COOLDOWN);
}

} // namespace kt
