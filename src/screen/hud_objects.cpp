/*
 * Decides who counts as an enemy and which colour an object gets. obj_color() goes by the object's
 * kind and leaves ships, drones and sites to helpers of their own, where the first matching rule
 * wins. Whatever can't be told more closely ends up in the neutral colour.
 */
#include "game/game.h"
#include "game/sites/landmark.h"
#include "game/sites/site_beacon.h"
#include "game/structures/structure.h"
#include "screen/core/overview_tab.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/brackets.h"
#include "sim/asteroid.h"
#include "sim/ship.h"
#include "sim/sides.h"

// Whose side things are on, how that looks, and what lies under the pointer.
namespace kt {

static constexpr Color PILOT{0.55, 0.82, 1.0}, OURS{0.45, 1.0, 0.65}, GREY{0.7, 0.7, 0.7};

// Wrecked ships and things that aren't ships are no enemies. A capsuleer who is not at war with
// the player becomes one just while the player's ship is the active target.
bool Hud::is_enemy(const SpaceObject& object) {
    const Ship* ship = object.as_ship();
    if (!ship || ship->dead) return false;
    if (at_war(ShipFaction::PLAYER, *ship)) return true;
    const bool pilot = ship->faction == ShipFaction::CAPSULEER;
    // The player is tested first, or a missing player could match a pilot who has no target.
    return pilot && ok(game->player) && commander_of(*ship).active_target == game->player;
}

// NPC pilots who only aim at the player keep their colour, although they count as enemies.
static Color ship_color(const SpaceGame& game, const Ship& ship) {
    if (at_war(ShipFaction::PLAYER, ship)) return C_HOSTILE;
    if (ship.faction == ShipFaction::CAPSULEER) return PILOT;
    // The ship being flown stays neutral; the player's other ships get the colour for ours.
    return ship.faction == ShipFaction::PLAYER && &ship != game.player ? OURS : C_NEUTRAL;
}

static Color drone_color(const SpaceGame& game, const Ship& drone) {
    const Ship* owner = drone.controller();
    if (!ok(owner) || owner == &drone) return C_NEUTRAL;
    // Other drones look like their owner's ship, a fifth of the way to grey: a pilot's red of 0.55
    // becomes 0.55 + 0.2 * 0.15 = 0.58.
    return owner == game.player ? OURS : ship_color(game, *owner).lerp(GREY, 0.2);
}

static Color site_color(const SpaceObject& object) {
    if (const auto* landmark = object.as<Landmark>()) return landmark->spot.kind->color;
    const auto* beacon = object.as<SiteBeacon>();
    // Anything here that is no hidden beacon gets the second colour, even if it is no beacon at
    // all.
    return beacon && beacon->site->hidden ? Color(0.8, 0.55, 1.0) : Color(1.0, 0.5, 0.35);
}

Color Hud::obj_color(const SpaceObject& object) {
    switch (object.kind) {
    case ObjectKind::SHIP: return object.as_ship() ? ship_color(*game, *object.as_ship()) : C_NEUTRAL;
    case ObjectKind::DRONE: return object.as_ship() ? drone_color(*game, *object.as_ship()) : C_NEUTRAL;
    case ObjectKind::ASTEROID: {
        const auto* rock = object.as<Asteroid>();
        // An ore missing from the table leaves the rock neutral.
        const OreDef* ore = rock ? GameData::ORES.find(rock->ore) : nullptr;
        return ore ? ore->color.lightened(0.35) : C_NEUTRAL;
    }
    case ObjectKind::WRECK: return {0.85, 0.72, 0.45};
    case ObjectKind::STATION: return object.as<Structure>() ? C_GOLD : C_ACCENT;
    case ObjectKind::GATE: return {0.75, 0.9, 1.0};
    case ObjectKind::STAR: return {1.0, 0.85, 0.5};
    case ObjectKind::PLANET: return {0.7, 0.8, 0.9};
    case ObjectKind::BELT: return {0.75, 0.7, 0.6};
    case ObjectKind::SITE: return site_color(object);
    case ObjectKind::OBJECT:
    case ObjectKind::NONE: break;
    }
    return C_NEUTRAL;
}

SpaceObject* Hud::pick(const Vec2& at) { return brackets->pick(at); }

} // namespace kt
