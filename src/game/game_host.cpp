/*
 * Answers the simulation's questions and takes its reports, mostly by handing them to the part of
 * the game that keeps the matter, such as `charges` for ammunition or `capsuleers` for other
 * pilots. The warp report does more, because the tunnel effect has to be kept from the start of a
 * warp to its end. Parts held by pointer are null until the game starts, and the calls here don't
 * check for that.
 */
#include "engine/render/particles.h"
#include "game/charges.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "sim/ship.h"

// What the simulation asks of the game and tells it.
namespace kt {

Ship* SpaceGame::player_ship() const { return player; }

bool SpaceGame::can_command() const { return ok(player) && !pilot.docked && !busy(); }

bool SpaceGame::is_docked() const { return pilot.docked; }

double SpaceGame::sys_sec() const { return star_system.security(); }

const std::vector<SpaceObject*>& SpaceGame::space_objects() { return star_system.objects(); }

void SpaceGame::msg(std::string_view text, const Color& color) { events.said(text, color); }

Tween SpaceGame::cover(double opacity, double seconds) {
    // With nobody there to draw the cover, a plain wait of the same length takes its place, so a
    // coroutine that awaits it keeps its timing.
    return events.cover ? events.cover(opacity, seconds) : tween().wait(seconds);
}

void SpaceGame::on_player_warp(bool started) {
    camera_rig->warp_fx = started ? 1 : 0;
    // Runs at the start of a warp as well as at its end, so a second start can't leave two tunnels
    // behind. The member is cleared at once, while the old node lives on for another second.
    if (Particles* tunnel = _warp_tunnel) {
        tunnel->emitting = false;
        tunnel->after(1, [tunnel] { tunnel->remove(); }); // its last streaks fade away
        _warp_tunnel = nullptr;
    }
    if (!started) return;
    drones->scoop_all("warp");
    msg("Warp drive active", MsgColor::INFO);
    // There may be no tunnel to show; the warp then goes on without one.
    if (auto tunnel = Effects::warp_tunnel()) {
        // The pointer is taken before std::move hands the node to the ship and leaves `tunnel`
        // empty.
        _warp_tunnel = tunnel.get();
        tunnel->emitting = true;
        player->add_node(std::move(tunnel));
    }
}

Ship* SpaceGame::nearest_npc_pilot(const Ship& from, double range) { return capsuleers->nearest_live(from, range); }

Ship* SpaceGame::nearest_fleet_pilot(const Ship& from, double range) { return fleet->nearest_live(from, range); }

bool SpaceGame::is_hostile(const Ship& ship) const { return capsuleers->is_hostile(ship); }

void SpaceGame::on_mined(Ship& ship, std::string_view ore, long long units) { capsuleers->on_mined(ship, ore, units); }

AmmoRef SpaceGame::ammo_for(WeaponType type) { return charges.next(type); }

AmmoRef SpaceGame::consume_ammo(WeaponType type) { return charges.take(type); }

long long SpaceGame::ammo_count(WeaponType type) { return charges.left(type); }

std::string SpaceGame::ammo_ashore(WeaponType type) const { return charges.ashore(type); }

void SpaceGame::earn_license(long long amount, std::string_view why) { licenses.earn(amount, why); }

void SpaceGame::npc_launch(Ship& owner, Ship& target) { drones->npc_launch(owner, target); }

void SpaceGame::npc_recall(Ship& owner) { drones->npc_recall(owner); }

} // namespace kt
