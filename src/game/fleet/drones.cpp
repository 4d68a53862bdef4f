/*
 * Keeps the books of the player's drones: a drone is either a count in the flown ship's bay or an
 * entry in _out, and launching and scooping move it from one to the other. Limits are worked out
 * from both on demand, so there are no totals to keep in step. Drones report back through
 * on_scooped and on_lost, which also serve those of other ships. Whatever alters the books ends in
 * changed(), which gathers the news of a frame into one signal.
 */
#include "game/fleet/drones.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/fleet/drone.h"
#include "game/fleet/fleet_msg.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/star_system.h"
#include "game/stores.h"

// The bay of the flown ship, and the way out of it and back.
namespace kt {

static constexpr double HAIR = 0.001; // Mbit, by which rounding may exceed the bandwidth

Drones::Drones(SpaceGame& game) : Manager(game) { set_updating(); }

const Drones::List& Drones::live() const {
    // Refs to drones that are gone are dropped here, on reading, which is why _out is mutable. The
    // caller gets the list itself and not a copy.
    std::erase_if(_out, [](const auto& drone) { return !ok(drone); });
    return _out;
}

// ---- room and reach

double Drones::bay_capacity() const { return GameData::drone_bay(game.flown().type); }

double Drones::bay_used() const {
    double used = volume_of(game.flown().drones);
    // A launched drone keeps its room, so that it can come home to a bay filled up in the
    // meantime.
    for (const auto& drone : live()) used += drone->dd->volume;
    return used;
}

long long Drones::room_for(std::string_view id) const {
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone || !GameData::drone_fits_hull(drone, game.flown().type)) return 0;
    return how_many_fit(bay_capacity() - bay_used(), drone->volume);
}

double Drones::bandwidth_max() const { return GameData::drone_bandwidth(game.flown().type); }

double Drones::bandwidth_used() const {
    double used = 0;
    for (const auto& drone : live()) used += drone->dd->bandwidth;
    return used;
}

int Drones::max_out() const { return GameData::max_drones(game.flown().type); }

double Drones::control_range() const { return GameData::drone_control_range(game.flown().type, game.flown().fitting); }

long long Drones::bay_count() const {
    long long total = 0;
    for (const auto& [id, count] : game.flown().drones) total += count;
    return total;
}

ItemCounts Drones::with_launched() const {
    ItemCounts all = game.flown().drones;
    for (const auto& drone : live()) ++all[drone->drone_id];
    return all;
}

bool Drones::has_kind(DroneRole role) const {
    return std::ranges::any_of(live(), [role](const auto& drone) { return drone->role() == role; });
}

// ---- out

Drone& Drones::_spawn(const DroneDef& drone, Ship& owner) {
    auto& made = game.star_system.world.add<Drone>(*this);
    made.setup_drone(drone, owner);
    const Vec3 away = dice().flat_direction(0.4);
    // Starts 6 outside the owner's radius and drifts outward at 12 on top of the owner's own
    // velocity.
    made.set_position(owner.position() + away * (owner.radius + 6));
    made.velocity = owner.velocity + away * 12.0;
    return made;
}

Refusal Drones::_launch_refusal(const DroneDef& drone) const {
    if (game.flown().drones.get(drone.id) <= 0) return strf("No %s left in your drone bay", drone.name);
    if (std::ssize(live()) >= max_out())
        return strf("Your %s controls at most %s at once", GameData::item_name(game.flown().type),
                    counted(max_out(), "drone"));
    // With 50 Mbit, a drone of 10 still goes out when 40 are used, and the next one is refused.
    if (bandwidth_used() + drone.bandwidth > bandwidth_max() + HAIR)
        return strf("Not enough drone bandwidth (%d of %d Mbit used, %s needs %d)", std::round(bandwidth_used()),
                    std::round(bandwidth_max()), drone.name, drone.bandwidth);
    return {};
}

long long Drones::launch(std::string_view id, long long count, bool quiet) {
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone || !game.can_command()) return 0;
    if (game.player->is_warping()) {
        game.msg("Cannot launch drones while in warp", MsgColor::WARNING);
        return 0;
    }
    long long launched = 0;
    Refusal refusal;
    for (; launched < count; ++launched) {
        // Asked again for each drone, as the one before has changed stock, number and bandwidth.
        // Asked for 5 with control for 3, it launches 3 and keeps the refusal of the fourth.
        refusal = _launch_refusal(*drone);
        if (refusal) break;
        _out.emplace_back(_spawn(*drone, *game.player));
        game.stores.take(Store::DRONES, drone->id, 1);
    }
    if (launched > 0 && !quiet) game.msg(strf("Launched %d x %s", launched, drone->name), FleetColor::NOTICE);
    if (launched > 0 && Ship::combat_log) Ship::combat_log->note(strf("LAUNCH  %d x %s", launched, drone->name));
    if (refusal && (launched == 0 || !quiet)) game.msg(refusal.text, MsgColor::WARNING);
    changed();
    return launched;
}

// ---- and back

void Drones::scoop_all(std::string_view reason) {
    game.flights->scoop_all(reason);
    // A copy, because _out is emptied before the drones are removed. A report that came in for one
    // of them would then find no entry, and couldn't put it into the bay twice.
    const List scooped = live();
    if (scooped.empty()) return;
    _out.clear();
    for (const auto& drone : scooped) {
        ++game.flown().drones[drone->drone_id];
        drone->remove_quietly();
    }
    if (!reason.empty())
        game.msg(strf("%s pulled back into the drone bay (%s)", counted(std::ssize(scooped), "drone"), reason),
                 FleetColor::NOTICE);
    changed();
}

void Drones::lose_all() {
    game.flights->lose_all();
    for (const auto& drone : live()) drone->remove_quietly();
    _out.clear();
    changed();
}

void Drones::on_scooped(Drone& drone) {
    // An entry in _out marks the drone as the player's. For those of other ships nothing is erased
    // here, and _forget does the work.
    if (std::erase(_out, &drone) > 0) {
        ++game.flown().drones[drone.drone_id];
        changed();
    }
    _forget(drone, false);
}

void Drones::on_lost(Drone& drone, bool destroyed) {
    if (std::erase(_out, &drone) > 0) {
        if (destroyed) game.msg(strf("Your %s was destroyed", drone.display_name), FleetColor::LOSS);
        changed();
    }
    _forget(drone, destroyed);
}

void Drones::changed() {
    // Five calls in one frame lead to one signal: the first schedules it, the others return here.
    if (std::exchange(_stale, true)) return;
    call_later([this] {
        // Cleared before the signals go out, so that a listener that calls changed() gets a new
        // round instead of being ignored.
        _stale = false;
        after_change();
        game.events.goods_changed();
    });
}

} // namespace kt
