/*
 * Carries a discharge from its warning to its effects, and wears down the wrecks that give
 * shelter. _charge() starts the countdown and draws the shadows, _count_down() runs it on each
 * update, and _discharge() strikes whoever is exposed. A negative _nova_in means that none is
 * coming, and _melt_down() relies on that to keep two from overlapping. Wrecks are looked up anew
 * each time, so one that has crumbled no longer counts anywhere.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_fights.h"
#include "game/raids/raids.h"
#include "game/raids/sun.h"
#include "game/raids/zone_look.h"
#include "game/star_system.h"
#include "sim/aoe.h"
#include "sim/effects.h"

// The stellar discharge, and the wrecks that shelter from it.
namespace kt {

static constexpr double SHADOW = 1.15; // a shadow's radius, in radii of its wreck
static constexpr std::string_view NO_WAY_OUT = "No bastion wrecks left. Nothing will survive this.";

Vec3 Sun::_light() const { return alive(main) ? main->position() : raids->center; }

// ---- wrecks and their shadows

std::vector<SpaceObject*> Sun::wrecks() const {
    std::vector<SpaceObject*> found;
    for (const BastionEntry& moon : raids->arena_data.planets)
        if (ok(moon.corpse)) found.push_back(moon.corpse);
    return found;
}

// The shadow is a cylinder, not a cone, and half the ship's radius has to fit in as well. Behind a
// wreck of radius 200 that lies 3000 from the light, a ship of radius 20 is hidden from 3000
// outward and up to 230 - 10 = 220 from the axis.
bool Sun::shadowed(const Vec3& light, const SpaceObject& wreck, const SpaceObject& ship) {
    const Vec3 axis = normalized(wreck.position() - light), out = ship.position() - light;
    const double along = glm::dot(out, axis);
    return along >= distance(light, wreck.position()) &&
           length(out - axis * along) <= SHADOW * wreck.radius - 0.5 * ship.radius;
}

bool Sun::sheltered(const SpaceObject& ship) const {
    return std::ranges::any_of(wrecks(), [&](const SpaceObject* wreck) { return shadowed(_light(), *wreck, ship); });
}

bool Sun::is_cover(const SpaceObject* object) const {
    return std::ranges::any_of(wrecks(), [&](const SpaceObject* wreck) { return wreck == object; });
}

void Sun::_show_shadows() {
    // Clears the old ones first, so that no shadow is drawn twice.
    _hide_shadows();
    for (const SpaceObject* wreck : wrecks()) {
        const ZoneArea shadow{.shape = ZoneShape::LINE,
                              .center = wreck->position(),
                              .dir = normalized(wreck->position() - _light()),
                              .r = SHADOW * wreck->radius,
                              .r2 = 3000};
        _shadows.emplace_back(raids->arena->add<ZoneLook>(shadow, ZoneLook::Mood::SHELTERS, RaidFights::C_SAFE));
    }
}

void Sun::_hide_shadows() {
    for (const auto& shadow : _shadows)
        if (shadow) shadow->remove();
    _shadows.clear();
}

// ---- the discharge

void Sun::_charge(double seconds) {
    _nova_in = seconds;
    _show_shadows();
    warn("STELLAR DISCHARGE", wrecks().empty() ? NO_WAY_OUT : "Get behind a shattered bastion!", {1.0, 0.95, 0.7}, 6);
}

void Sun::_melt_down() {
    // The timer comes last in the condition, so it is asked only in a meltdown with no discharge
    // under way.
    if (!discharging() && _melting() && every("collapse", 75, 45)) _charge(NOVA_LATER);
    if (!enraged) return;
    // The flag limits the warning to once, while the charges below it repeat.
    if (!_breached)
        warn("CORE BREACH", "The Sunforge's siphon core is failing: discharges every 10 s.", {1.0, 0.2, 0.15}, 6);
    _breached = true;
    if (!discharging() && every("death", 10, 0)) _charge(6);
}

void Sun::_count_down(double delta) {
    _nova_in -= delta;
    // Returns before the banner is drawn, or it would come back right after _discharge() has
    // hidden it.
    if (_nova_in <= 0) return _discharge();
    _swell();
    raids->show_banner(strf("STELLAR DISCHARGE IN %d", std::ceil(_nova_in)), _advice(), {1.0, 0.95, 0.7});
}

// A ship without such a module doesn't count as having its drive off.
static bool drive_is_off(const Ship& ship) {
    return std::ranges::any_of(
        ship.modules, [](const ModuleState& module) { return module.kind == ModuleKind::PROP && !module.active; });
}

std::string Sun::_advice() const {
    if (wrecks().empty()) return std::string(NO_WAY_OUT);
    const Ship* player = game->player;
    const bool drifts = !raids->auto_self && ok(player) && drive_is_off(*player); // the calls see to it themselves
    const std::string_view state = !ok(player)          ? ""
                                   : sheltered(*player) ? "  ·  You are IN SHADOW"
                                   : drifts             ? "  ·  You are EXPOSED, your drive is off"
                                                        : "  ·  You are EXPOSED";
    return strf("Get behind a shattered bastion%s", state);
}

// The brighter the light behind the citadel, the sooner it lets go.
void Sun::_swell() {
    if (!_glare) nodes.emplace_back(_glare = main->add<Glare>(Color(1.0, 0.85, 0.6)));
    // The scale grows from 2 to 9 radii over a full 35 s. Shorter warnings start further along
    // that range: one of 25 s at 4, one of 6 s at 7.8.
    _glare->set_scale(main->radius * lerp(9, 2, _nova_in / NOVA_FIRST));
}

void Sun::_discharge() {
    // Reset first, so that discharging() is false again from here on. The count below it is what
    // lets the meltdown begin after the second one.
    _nova_in = -1;
    ++_novas;
    raids->hide_banner();
    int safe = 0;
    // Shelter is judged before the wrecks are worn down, so each protects at the size its drawn
    // shadow showed. Anyone outside takes six times their hit points.
    for (Ship* ship : members())
        if (sheltered(*ship))
            ++safe;
        else
            hit(ship, LETHAL, main);
    Aoe::shockwave_fx(&game->star_system.world, _light(), 9000, {1.0, 0.95, 0.75}, 1.6);
    Effects::explosion(&game->star_system.world, _light(), 1.2 * main->radius);
    _hide_shadows();
    if (_glare) _glare->remove();
    _wear_wrecks();
    game->msg(strf("The discharge washes over the grid. %s sheltered.", counted(safe, "ship")), {1.0, 0.9, 0.6});
    // In the meltdown the shield is already down, and there is nothing left to open.
    if (!main->is_immune()) return;
    main->dmg_mult = 1;
    warn("Citadel shield down", "The Sunforge is exposed: burn it!", C_CHANCE);
}

// Each wreck shelters from three discharges.
void Sun::_wear_wrecks() {
    for (SpaceObject* wreck : wrecks()) {
        // The radius shrinks along with the model, and the shadow with it: for a radius of 200
        // from 230 to 172.5. The scale goes 1, 0.75, 0.56, 0.42, and the last is below CRUMBLE.
        wreck->radius *= SCORCH;
        wreck->set_scale(wreck->scale() * SCORCH);
        if (wreck->scale().x >= CRUMBLE) continue;
        Effects::explosion(&game->star_system.world, wreck->position(), 2 * wreck->radius);
        wreck->vanish();
    }
}

} // namespace kt
