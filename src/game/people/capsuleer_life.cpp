/*
 * Moves NPC pilots without a ship from dock to journey to work and back, with death as a detour
 * that ends docked at home. In each state t counts down, and pass_time() takes the next step when
 * it runs out. The route starts with the system the pilot is in, followed by those still ahead.
 * update() spreads the pilots over ten slices, and pass_time() calls spawn() when a step brings a
 * pilot before the player's eyes; from then on the ship's brain leads.
 */
#include <algorithm>

#include "data/data.h"
#include "engine/base/random.h"
#include "galaxy/routes.h"
#include "game/game.h"
#include "game/ore_prices.h"
#include "game/people/capsuleer_brain.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"

// The life of NPC pilots whom nobody sees: a few numbers that change each second.
namespace kt {

static constexpr double SLICE = 0.1, MOST_BACKLOG = 1, RELAX_GAP = 5; // seconds
// SLICES times SLICE must stay one second, because update() credits each pilot with a flat second
// per round.
static constexpr size_t SLICES = 10; // each takes a tenth of the pilots one second further

static double jump_time() { return dice().range(16, 34); }
static double dock_time() { return dice().range(40, 260); }

static const OreDef* draw_ore(const SystemDef& system) {
    return GameData::ORES.find(system.ores.empty() ? "Ferrite" : dice().pick(system.ores));
}

static std::vector<const SystemDef*> route_to(const SystemDef& from, const SystemDef& to) {
    std::vector<const SystemDef*> route;
    for (const std::string_view id : Routes::find(from.id, to.id)) route.push_back(GameData::SYSTEMS.find(id));
    // The route is never empty, as arrive() and jump() rely on a current system. Without a way the
    // pilot simply arrives where it is.
    if (route.empty()) route.push_back(&from);
    return route;
}

void Capsuleers::update(double delta) {
    if (!initialized) return;
    _slice += delta;
    for (size_t lived = 0; lived < SLICES && _slice >= SLICE; ++lived) {
        _slice -= SLICE;
        // Slice 3 takes pilots 3, 13, 23 and so on.
        for (size_t i = _next_slice; i < pilots.size(); i += SLICES) pass_time(*pilots[i], 1, true);
        _next_slice = (_next_slice + 1) % SLICES;
    }
    // After a frame of 5 seconds, ten slices use up one, and the other four are cut to one. A long
    // pause thus isn't caught up in full.
    _slice = std::min(_slice, MOST_BACKLOG);
    _since_relaxed += delta;
    if (_since_relaxed >= RELAX_GAP) {
        game.ore_prices.relax(_since_relaxed);
        _since_relaxed = 0;
    }
    _since_thought += delta;
    if (_since_thought < CapsuleerBrain::STEP) return;
    // Brains get the time that really passed, not STEP. While the game is busy the thought is
    // dropped along with its time.
    if (!game.busy()) _run_brains(_since_thought);
    _since_thought = 0;
}

void Capsuleers::pass_time(CapsuleerPilot& pilot, double seconds, bool allow_spawn) {
    using enum CapsuleerState;
    // Time for a pilot with a ship is not counted here, or it would be moved on twice.
    if (pilot.live) return;
    // This is a function because the answer changes: it must be asked after the step that moves
    // the pilot to another system.
    const auto seen = [&] { return allow_spawn && pilot.system->id == game.pilot.system; };
    pilot.t -= seconds;
    // Work comes before the test of t because it yields something in every second; _work() looks
    // at t itself.
    if (pilot.state == WORK) return _work(pilot, seconds);
    if (pilot.t > 0) return;
    if (pilot.state == DEAD) {
        pilot.state = DOCKED;
        pilot.system = pilot.home;
        pilot.t = dock_time();
        pilot.refit(dice());
    } else if (pilot.state == DOCKED) {
        _plan_trip(pilot);
        if (seen()) spawn(pilot, Entry::UNDOCK);
    } else if (pilot.route.size() >= 2) {
        // jump() changes the system, and spawn() needs the old one to find the gate the pilot
        // comes out of.
        const SystemDef* from = pilot.system;
        jump(pilot);
        if (seen()) spawn(pilot, Entry::GATE, from);
    } else {
        arrive(pilot);
        // arrive() may also dock the pilot or send it on, so only one that really works gets a
        // ship.
        if (pilot.state == WORK && seen()) spawn(pilot, Entry::WORK);
    }
}

void Capsuleers::jump(CapsuleerPilot& pilot) {
    // The route must hold at least two systems, since the first is dropped and the next becomes
    // the current one.
    pilot.route.erase(pilot.route.begin());
    pilot.system = pilot.route.front();
    pilot.t = jump_time();
}

void Capsuleers::_work(CapsuleerPilot& pilot, double seconds) {
    const double security = pilot.system->sec;
    bool done = pilot.t <= 0;
    if (pilot.role == PilotRole::MINER) {
        if (!pilot.ore) pilot.ore = draw_ore(*pilot.system);
        pilot.cargo = std::min(pilot.hold, pilot.cargo + pilot.mining * seconds);
        done |= pilot.cargo >= 0.98 * pilot.hold;
    } else if (pilot.role == PilotRole::RATTER) {
        // At security 0.4 and tier 1 a second brings 0.5 * 60 * 2 = 60. Above 0.7 the factor stays
        // at 0.2. The cast drops fractions at each call.
        pilot.wallet += static_cast<long long>(seconds * std::max(0.2, 0.9 - security) * 60 * (1 + pilot.tier));
    } else if (pilot.role == PilotRole::EXPLORER) {
        if (dice().chance(seconds * 0.004)) pilot.wallet += dice().whole(5000, 60000);
    }
    if (security < UNSAFE_SEC) {
        if (pilot.role == PilotRole::HUNTER) {
            // Hunters gain kills in unsafe space and are exempt from the loss drawn below.
            pilot.kills += dice().chance(seconds * 0.002);
        } else if (dice().chance(seconds * (UNSAFE_SEC - security) * 0.0006)) {
            std::vector<CapsuleerPilot*> hunters;
            for (CapsuleerPilot* other : in_system(pilot.system->id))
                if (other->role == PilotRole::HUNTER && other->state == CapsuleerState::WORK) hunters.push_back(other);
            // The kill goes to a hunter at work in the same system, or to nobody. The return
            // matters: heading for a station would overwrite the DEAD state.
            return lose_ship(pilot, hunters.empty() ? nullptr : dice().pick(hunters));
        }
    }
    if (done) head_to_station(pilot);
}

// ---- plans

// A system up to so many jumps away; of two that were drawn, the nearer one.
const SystemDef& Capsuleers::_pick_system(const SystemDef& from, int jumps, const Test& test) {
    std::vector<std::pair<const SystemDef*, int>> found;
    for (const SystemDef* system : Routes::outward(from.id)) {
        const int away = Routes::jumps(from.id, system->id);
        // The break relies on outward() listing the nearest systems first.
        if (away > jumps) break;
        if (test(*system)) found.emplace_back(system, away);
    }
    // Finding nothing gives back the start itself, which callers recognise by its address.
    if (found.empty()) return from;
    // Both draws may hit the same entry. If they are 5 and 2 jumps away, the second wins, so near
    // systems come up more often.
    const auto &one = dice().pick(found), &other = dice().pick(found);
    return other.second < one.second ? *other.first : *one.first;
}

void Capsuleers::_plan_trip(CapsuleerPilot& pilot) {
    const SystemDef& here = *pilot.system;
    const SecurityBand band = security_band(*pilot.home);
    // The pilot's home, not its present place, sets its taste: HIGH keeps to safe systems, LAWLESS
    // goes anywhere, and the rest avoid -0.3 and below.
    const auto likes = [&](const SystemDef& system) {
        if (band == SecurityBand::HIGH) return system.sec >= UNSAFE_SEC;
        return band == SecurityBand::LAWLESS || system.sec > -0.3;
    };
    const SystemDef* to = &here;
    pilot.next = PilotPlan::WORK;
    switch (pilot.role) {
    case PilotRole::MINER:
        to = &_pick_system(here, 3, [&](const SystemDef& system) { return system.belts > 0 && likes(system); });
        break;
    case PilotRole::HUNTER:
        to = &_pick_system(here, 5, [](const SystemDef& system) { return system.sec < UNSAFE_SEC; });
        break;
    case PilotRole::HAULER: {
        const auto other = [&](const SystemDef& system) { return &system != &here && !system.stations.empty(); };
        to = &_pick_system(here, 8, [&](const SystemDef& system) {
            return other(system) && system.region != here.region && likes(system);
        });
        // Another region within 8 jumps is preferred; failing that, any other system with a
        // station within 5 will do.
        if (to == &here) to = &_pick_system(here, 5, other);
        pilot.next = PilotPlan::DOCK;
        pilot.ore = draw_ore(here);
        pilot.cargo = pilot.hold * dice().range(0.4, 1);
        // Loading is booked with a plus at the start, and dock() books the delivery with a minus.
        game.ore_prices.trade(here.region, pilot.ore->id, pilot.cargo);
        break;
    }
    default:
        to = &_pick_system(here, pilot.role == PilotRole::RATTER ? 4 : 6,
                           [&](const SystemDef& system) { return system.sec < 0.85 && likes(system); });
    }
    pilot.route = route_to(here, *to);
    pilot.state = CapsuleerState::TRAVEL;
    pilot.t = dice().range(4, 12);
}

void Capsuleers::arrive(CapsuleerPilot& pilot) {
    pilot.route = {pilot.system};
    // A system without a station can't take the pilot in, so it plans another way to one.
    if (pilot.next == PilotPlan::DOCK) return pilot.system->stations.empty() ? head_to_station(pilot) : dock(pilot);
    pilot.state = CapsuleerState::WORK;
    pilot.t = dice().range(180, 600);
    if (pilot.role == PilotRole::MINER) pilot.ore = draw_ore(*pilot.system);
}

void Capsuleers::head_to_station(CapsuleerPilot& pilot) {
    const auto has_station = [](const SystemDef& system) { return !system.stations.empty(); };
    const SystemDef* to = pilot.system;
    if (!has_station(*to)) {
        const int home = Routes::jumps(pilot.system->id, pilot.home->id);
        // Home is preferred within 3 jumps; a negative count is not taken as near. Otherwise a
        // station within 6 jumps is drawn, and if that fails too, home is the goal even without
        // one.
        to = home >= 0 && home <= 3 ? pilot.home : &_pick_system(*pilot.system, 6, has_station);
        if (!has_station(*to)) to = pilot.home;
    }
    // When the pilot's own system has a station, the route is that system alone and the next step
    // is arrive().
    pilot.route = route_to(*pilot.system, *to);
    pilot.next = PilotPlan::DOCK;
    pilot.state = CapsuleerState::TRAVEL;
    pilot.t = dice().range(3, 8);
}

void Capsuleers::dock(CapsuleerPilot& pilot) {
    pilot.state = CapsuleerState::DOCKED;
    pilot.route.clear();
    pilot.t = dock_time();
    if (pilot.ore && pilot.cargo > 0) {
        const std::string_view region = pilot.system->region, ore = pilot.ore->id;
        // A cargo of 500 with an ore volume of 0.5 is 1000 units, worth 3000 at a price of 3. The
        // price is read before the delivery is booked.
        pilot.wallet += static_cast<long long>(pilot.cargo / pilot.ore->volume * game.ore_prices.price(region, ore));
        game.ore_prices.trade(region, ore, -pilot.cargo);
    }
    pilot.cargo = 0;
    // Tier 3 is the top, and this return also keeps the index tier + 1 within reach.
    if (pilot.tier >= 3) return;
    const long long next = CapsuleerPilot::TIER_VALUES[pilot.tier + 1];
    // The pilot needs more than one and a half times the next tier's value but pays it once: at
    // 100000 it must own over 150000 and keeps over 50000. Each docking raises it by one tier at
    // most.
    if (pilot.wallet <= next + next / 2) return;
    ++pilot.tier;
    pilot.wallet -= next;
    pilot.refit(dice());
}

void Capsuleers::lose_ship(CapsuleerPilot& pilot, CapsuleerPilot* killer) {
    ++pilot.losses;
    if (killer) ++killer->kills;
    pilot.state = CapsuleerState::DEAD;
    // Between 105 and 210 seconds pass before the pilot is back. A tier lost here shows in the
    // refit at that point.
    pilot.t = 150 * dice().range(0.7, 1.4);
    pilot.cargo = 0;
    pilot.route.clear();
    if (pilot.tier > 0 && dice().chance(0.4)) --pilot.tier;
}

} // namespace kt
