/*
 * Takes a mission from offer to reward and keeps the standings that go with it. accept() moves an
 * offer into active; from there it leaves through _end(), whether paid by _complete(), given up by
 * abandon() or lost with the ship. Combat and mining wait for turn_in() at the agent's station,
 * while a courier mission is paid by _watch_docking() on arrival. update() drives the watching:
 * ship and docking on each call, the fights at intervals. Pointers and references into active hold
 * only until the list changes, so methods that end missions work on copies.
 */
#include "game/missions/missions.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/missions/mission_data.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade.h"
#include "sim/ship.h"

namespace kt {

static constexpr double UPDATE_GAP = 0.5; // seconds
static constexpr Color STANDING_COLOR{0.6, 0.9, 1.0}, GIVEN_UP{1.0, 0.6, 0.4};

Missions::Missions(SpaceGame& game) : Manager(game) { set_updating(); }

// ---- offers

long long Missions::offer_period() { return to_int64(Clock::unix_time()) / MissionData::OFFER_PERIOD; }

// An empty Refusal means that agents can be met. The first obstacle found is the one the player is
// told about.
Refusal Missions::offers_refusal() const {
    if (!game.is_docked())
        return strf("Dock at an NPC station in high-security space (%.1f or higher) to see its agents' missions.",
                    MissionData::HIGHSEC);
    if (game.trade.at_structure())
        return "There are no agents at your own structures. Missions are offered at NPC stations in high-security "
               "space.";
    if (!MissionData::is_highsec(game.pilot.system))
        return strf("No agents here: missions are only offered in high-security systems (%.1f or higher).",
                    MissionData::HIGHSEC);
    return {};
}

std::vector<Mission> Missions::offers_here() const {
    if (offers_refusal()) return {};
    return offers_for(game.pilot.station, game.pilot.system);
}

std::vector<Mission> Missions::offers_for(const std::string& station, const std::string& system) const {
    const double liked = get_standing(GameData::system_region(system));
    // The list is made anew on each call, so an offer already taken would turn up again; its key
    // in _taken is what filters it out.
    std::vector<Mission> offers = MissionData::offers(station, system, offer_period(), offer_salt, liked);
    std::erase_if(offers, [this](const Mission& offer) { return _taken.contains(offer.key); });
    return offers;
}

// ---- standings

double Missions::get_standing(std::string_view region) const {
    // A region without an entry counts as neutral, 0, and looking it up doesn't create one.
    const auto known = standing.find(region);
    return known == standing.end() ? 0 : known->second;
}

int Missions::max_level(std::string_view region) const { return MissionData::max_level(get_standing(region)); }

// Held within the limits on both sides: at a standing of 9.8 a gain of 0.5 gives 10, not 10.3.
void Missions::add_standing(std::string_view region, double amount) {
    static constexpr double MOST = MissionData::STANDING_MAX;
    standing[std::string(region)] = std::clamp(get_standing(region) + amount, -MOST, MOST);
    changed();
}

// ---- from an offer to the reward

Mission* Missions::_find(int uid) {
    // The pointer leads into the vector active and is good only until a mission is added or
    // removed.
    const auto found = std::ranges::find(active, uid, &Mission::uid);
    return found == active.end() ? nullptr : &*found;
}

// The cast lets both versions share one lookup; _find() itself changes nothing.
const Mission* Missions::mission(int uid) const { return const_cast<Missions*>(this)->_find(uid); }

Refusal Missions::accept_refusal() const {
    return std::ssize(active) < MAX_ACTIVE ? "" : strf("You already have %d missions", MAX_ACTIVE);
}

bool Missions::accept(Mission offer) {
    if (const Refusal full = accept_refusal()) {
        game.msg(full.text + ". Finish or abandon one first.", MsgColor::WARNING);
        return false;
    }
    // The same offer can't be taken twice, for instance from a list fetched before the first time.
    // Unlike a full list, this is refused without a message.
    if (_taken.contains(offer.key)) return false;
    // Keys that don't carry the current period between bars are dropped, as offers_for() asks only
    // for offers of the current period. That keeps _taken from growing without end.
    const std::string now = strf("|%d|", offer_period());
    std::erase_if(_taken, [&](const std::string& key) { return key.find(now) == key.npos; });
    // The key moves to _taken and the mission goes on with an empty one; from here on the uid
    // identifies it.
    _taken.insert(std::exchange(offer.key, ""));
    offer.uid = _next_uid++;
    const Mission& taken = active.emplace_back(std::move(offer));
    game.msg(strf("Mission accepted: %s", taken.title), MsgColor::DESTINATION);
    if (taken.type == MissionType::COURIER)
        game.msg(strf("Package loaded. Deliver it to %s (%s). Losing your ship loses the package.", taken.dest_station,
                      taken.dest_sys),
                 MsgColor::INFO);
    // Needed for a fight in the system where the player already is: on_enter_system() has run by
    // then and won't place this beacon.
    _add_beacon(taken);
    changed();
    game.save();
    return true;
}

long long Missions::_ore_held(const Mission& mission) const {
    // Looked up with find, so that asking about a station where nothing is stored doesn't create a
    // hangar there.
    const auto hangar = game.stores.hangars.find(station_key(mission.system, mission.station));
    const long long stored = hangar == game.stores.hangars.end() ? 0 : hangar->second.get(mission.ore);
    return game.stores.count(Store::HOLD, mission.ore) + stored;
}

Refusal Missions::turn_in_refusal(const Mission& mission) const {
    // The place is checked before the goods, and it must be the very station of the agent, not
    // just the same system.
    if (!game.is_docked() || game.trade.at_structure() || game.pilot.station != mission.station ||
        game.pilot.system != mission.system)
        return strf("Return to %s to turn this in", mission.station);
    switch (mission.type) {
    case MissionType::COMBAT: return mission.done ? "" : "Destroy the pirates first";
    // Refused even at the agent's station: a package is handed over in _watch_docking(), never
    // through turn_in().
    case MissionType::COURIER: return strf("Deliver the package to %s", mission.dest_station);
    case MissionType::MINING:
        if (const long long held = _ore_held(mission); held < mission.units)
            return strf("You have %s / %s %s", thousands(held), thousands(mission.units), mission.ore);
        break;
    case MissionType::NONE: break;
    }
    return {};
}

void Missions::turn_in(int uid) {
    // The pointer stays good while the ore is taken, but _complete() removes the mission, so
    // nothing may use it after that call.
    const Mission* mission = _find(uid);
    if (!mission || turn_in_refusal(*mission)) return;
    const SpaceGame::ActionClaim claim(game);
    if (mission->type == MissionType::MINING) {
        game.stores.take(Store::HOLD, Store::HANGAR, mission->ore, mission->units);
        game.goods_changed();
    }
    _complete(uid);
}

// The uid must be in active: the result of the search is used without a test, and callers make
// sure of it first. The mission is moved out before its place is erased, and the caller gets it
// for messages and standing. changed fires when it is already off the list.
Mission Missions::_end(int uid) {
    const auto found = std::ranges::find(active, uid, &Mission::uid);
    Mission over = std::move(*found);
    active.erase(found);
    _clear_fight(uid);
    changed();
    return over;
}

// Pays without asking whether the goal was reached; that is up to the caller.
void Missions::_complete(int uid) {
    const SpaceGame::ActionClaim claim(game);
    const Mission paid = _end(uid);
    ++completed;
    game.account.receive(paid.reward, strf("Mission reward: %s", paid.title));
    game.licenses.earn(paid.reward, "from missions");

    const std::string_view region = MissionData::region(paid), name = GameData::region_name(region);
    // Must be read before add_standing(), or the comparison below could never notice a new level.
    const int level_before = max_level(region);
    add_standing(region, MissionData::STANDING_GAIN[paid.level]);
    game.msg(strf("Mission complete: %s. +%s", paid.title, credits(paid.reward)), MsgColor::TRADE);
    game.msg(strf("Standing with %s agents: %.2f", name, get_standing(region)), STANDING_COLOR);
    if (const int level = max_level(region); level > level_before)
        game.msg(strf("%s agents now offer you level %d missions.", name, level), MsgColor::DESTINATION);
    game.save();
}

void Missions::abandon(int uid) {
    if (!_find(uid)) return;
    // The mission has left the list by now, so region and title come from the returned copy.
    const Mission left = _end(uid);
    add_standing(MissionData::region(left), -MissionData::ABANDON_LOSS);
    game.msg(strf("Mission abandoned: %s (standing -%.2f)", left.title, MissionData::ABANDON_LOSS), GIVEN_UP);
    game.save();
}

// ---- what the missions watch

void Missions::update(double delta) {
    // These two run on each call, so that a new ship or a docking is noticed at once; the fights
    // below wait for the timer.
    _watch_ship();
    _watch_docking();
    _tick -= delta;
    if (_tick > 0) return;
    // Set before the test below, so while the player is docked or busy the next look still comes
    // only after the full gap.
    _tick = UPDATE_GAP;
    if (game.busy() || game.is_docked() || !ok(game.player)) return;
    // The uids are copied first because _update_fight() may erase its entry, which would break a
    // loop over the map itself.
    std::vector<int> here;
    for (const auto& [uid, fight] : _fights) here.push_back(uid);
    for (const int uid : here) _update_fight(uid);
}

void Missions::_watch_ship() {
    // Does nothing while the same ship is flown. After a change the old ship is disconnected
    // first, so that one signal at most is being listened to.
    if (!ok(game.player) || _watched == game.player) return;
    if (_watched) _watched->died.disconnect(this);
    _watched = game.player;
    _watched->died.connect(this, [this](Ship& ship, Ship*) {
        // Packages are lost only if the ship that died is still the one being flown.
        if (game.player == &ship) _lose_packages();
    });
}

void Missions::_lose_packages() {
    // Goes through a copy, as _end() erases from active. That also keeps mission valid for the
    // standing and the message after it has ended.
    for (const Mission& mission : std::vector(active)) {
        if (mission.type != MissionType::COURIER) continue;
        _end(mission.uid);
        add_standing(MissionData::region(mission), -MissionData::FAIL_LOSS);
        game.msg(strf("Mission failed: %s. The package was lost with your ship.", mission.title), MsgColor::ERROR);
    }
}

void Missions::_watch_docking() {
    // Empty in space and also at the player's own structures, so docking at one of those counts as
    // no arrival.
    const std::string now = game.is_docked() && !game.trade.at_structure() ? game.pilot.here() : "";
    // Both memories, pilot and place, are updated before either return below; otherwise the same
    // change would be noticed again on the next call.
    const int before = std::exchange(_docked_pilot, game.pilot.id);
    // Undocking gets past this line too, with an empty place, but then turn_in_refusal() refuses
    // and no destination matches, so nothing happens.
    if (std::exchange(_docked_at, now) == now) return;
    if (before != game.pilot.id) return; // who was there already, after a switch or a start, has brought nothing
    const SpaceGame::ActionClaim claim(game); // however many packages there are
    for (const Mission& mission : std::vector(active)) {
        // No refusal means that the mission is ready here. Couriers are always refused, so this
        // speaks only of fights and ore.
        if (!turn_in_refusal(mission)) // said before the player sells its ore with the rest
            game.msg(strf("\"%s\" can be turned in under Missions.", mission.title), MsgColor::INFO);
        if (mission.type != MissionType::COURIER || station_key(mission.dest_sys, mission.dest_station) != now)
            continue;
        game.msg(strf("Package delivered to %s.", mission.dest_station), MsgColor::INFO);
        _complete(mission.uid);
    }
}

// ---- for developers

void Missions::dev_finish(int uid) {
    Mission* mission = _find(uid);
    if (!mission) return;
    // A package has no state between aboard and delivered, so finishing the mission means paying
    // it.
    if (mission->type == MissionType::COURIER) return _complete(uid);
    if (mission->type == MissionType::COMBAT) {
        _fight_won(*mission);
    } else if (const long long missing = mission->units - _ore_held(*mission); missing > 0) {
        // Adds just what is lacking in the agent's hangar, so that _ore_held() meets the demand:
        // with 500 asked and 120 held, 380 are added.
        game.stores.hangar_at(station_key(mission->system, mission->station))[mission->ore] += missing;
        game.goods_changed();
    }
    mission->done = true;
    game.msg(strf("Dev: objective complete for %s", mission->title), {0.56, 0.89, 0.6});
    changed();
}

void Missions::dev_turn_in(int uid) {
    // Only a fight needs finishing first, to clear its ships from space. A mining mission is paid
    // as it stands, and no ore is taken for it.
    if (const Mission* mission = _find(uid); mission && mission->type == MissionType::COMBAT) dev_finish(uid);
    if (_find(uid)) _complete(uid);
}

} // namespace kt
