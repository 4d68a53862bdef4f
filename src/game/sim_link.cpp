/*
 * Passes the questions and reports of ships on to the parts of the game that handle them: stores,
 * charges, licenses, drones, fleet and capsuleers. Most methods just forward; the start and end of
 * a warp and the loading of ore take work of their own. The only state kept here is the reference
 * to the current warp tunnel, which links one warp report to the next.
 */
#include "game/sim_link.h"

#include "engine/render/particles.h"
#include "game/charges.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/people/capsuleers.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/effects.h"
#include "sim/ship.h"

namespace kt {

Ship* SimLink::player_ship() const { return _game.player; }

bool SimLink::is_docked() const { return _game.is_docked(); }

bool SimLink::busy() const { return _game.busy(); }

double SimLink::sys_sec() const { return _game.star_system.security(); }

const std::vector<SpaceObject*>& SimLink::space_objects() { return _game.star_system.objects(); }

void SimLink::on_player_warp(bool started) {
    _game.camera_rig->warp_fx = started ? 1 : 0;
    // Runs at the start as well as at the end, so a warp that begins while an old tunnel is left
    // doesn't get two. The pointer is captured by value, because the member is cleared before the
    // second is over.
    if (Particles* tunnel = _warp_tunnel) {
        tunnel->emitting = false;
        tunnel->after(1, [tunnel] { tunnel->remove(); }); // its last streaks fade away
        _warp_tunnel = nullptr;
    }
    if (!started) return;
    if (const Ship& ship = *_game.player; ok(ship.warp_target))
        _game.camera_rig->turn_to(*ship.warp_target, ship.warp_to);
    _game.drones->scoop_all("warp");
    _game.msg("Warp drive active", MsgColor::INFO);
    if (auto tunnel = Effects::warp_tunnel()) {
        // The reference is taken before the move below hands the tunnel to the player's body and
        // leaves the local pointer empty.
        _warp_tunnel = tunnel.get();
        tunnel->emitting = true;
        _game.player->add_node(std::move(tunnel));
    }
}

double SimLink::cargo_free() const { return _game.stores.hold_free(); }

long long SimLink::add_ore(std::string_view ore, long long units) {
    // Only whole units: what `add` would round up stays in the rock.
    const double fit = std::floor(cargo_free() / GameData::item_volume(ore));
    return _game.stores.add(Store::HOLD, ore, std::min(units, to_int64(fit)));
}

void SimLink::msg(std::string_view text, const Color& color) { _game.msg(text, color); }

Ship* SimLink::nearest_npc_pilot(const Ship& from, double range) { return _game.capsuleers->nearest_live(from, range); }

Ship* SimLink::nearest_fleet_pilot(const Ship& from, double range) { return _game.fleet->nearest_live(from, range); }

bool SimLink::is_hostile(const Ship& ship) const { return _game.capsuleers->is_hostile(ship); }

void SimLink::on_mined(Ship& ship, std::string_view ore, long long units) {
    _game.capsuleers->on_mined(ship, ore, units);
}

AmmoRef SimLink::ammo_for(WeaponType type) { return _game.charges.next(type); }

AmmoRef SimLink::consume_ammo(WeaponType type) { return _game.charges.take(type); }

long long SimLink::ammo_count(WeaponType type) { return _game.charges.left(type); }

std::string SimLink::ammo_ashore(WeaponType type) const { return _game.charges.ashore(type); }

void SimLink::earn_license(long long amount, std::string_view why) { _game.licenses.earn(amount, why); }

void SimLink::npc_launch(Ship& owner, Ship& target) { _game.drones->npc_launch(owner, target); }

void SimLink::npc_recall(Ship& owner) { _game.drones->npc_recall(owner); }

} // namespace kt
