/*
 * Runs the fights in the system the player is in. Entering a system rebuilds _fights from the
 * active missions, with one beacon for each combat mission that is aimed here and still open.
 * Missions::update() then calls _update_fight(), which brings in the force once the player is
 * near, and the died signal of each ship counts mission.left down until _fight_won() marks the
 * mission done. The missions live in active and the space objects in _fights, joined by uid, so
 * progress outlasts the beacon and its ships.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/missions/mission_beacon.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/star_system.h"
#include "sim/ship.h"

// The fights of combat missions: their beacons, and the forces that warp in when the player comes near.
namespace kt {

MissionBeacon::MissionBeacon(const Mission& mission)
    : SpaceObject(strf("Mission: %s", mission.title), ObjectKind::SITE, 30), mission_uid(mission.uid) {
    add_node(SiteBeacon::model(false, static_cast<uint32_t>(mission_uid)));
}

void Missions::on_enter_system(const std::string&) {
    _fights.clear();
    for (const Mission& mission : active) _add_beacon(mission);
}

SpaceObject* Missions::beacon_of(int uid) const {
    const auto fight = _fights.find(uid);
    return fight != _fights.end() && ok(fight->second.beacon) ? fight->second.beacon.get() : nullptr;
}

// Where the fight is here and still to be won.
void Missions::_add_beacon(const Mission& mission) {
    // These three tests decide whether a fight gets an entry at all: beacon_of(), warp_to_site()
    // and _update_fight() act only on what is in _fights.
    if (mission.type != MissionType::COMBAT || mission.done || mission.target_sys != game.pilot.system) return;
    auto& beacon = game.star_system.world.add<MissionBeacon>(mission);
    beacon.set_position(game.star_system.clear_of_planets(mission.pos));
    _fights[mission.uid].beacon = beacon;
}

void Missions::warp_to_site(int uid) {
    SpaceObject* beacon = beacon_of(uid);
    if (!beacon) return;
    game.ship_orders.select(beacon);
    game.ship_orders.warp(beacon);
}

void Missions::_update_fight(int uid) {
    Fight& fight = _fights[uid];
    const Mission* mission = _find(uid);
    if (!mission || !ok(fight.beacon)) {
        // The erase ends the life of what fight refers to, so the method must return at once.
        _fights.erase(uid);
        return;
    }
    std::erase_if(fight.force, [](const Ref<Ship>& ship) { return !ok(ship); });
    // A force that is still here blocks a second one. Once its list is empty and the mission is
    // still open, coming near brings in another, of no more than mission.left ships.
    if (mission->done || !fight.force.empty()) return;
    const Ship& player = *game.player;
    // Flying past in warp doesn't start the fight; the player has to be out of warp within the
    // range.
    if (!player.is_warping() && distance(player.position(), fight.beacon->position()) <= ENGAGE_RANGE)
        _spawn_force(*mission, *fight.beacon);
}

void Missions::_spawn_force(const Mission& mission, SpaceObject& beacon) {
    // The cap is mission.left, not the full force, so ships already destroyed don't come back:
    // with entries of 3 and 2 and left at 2, two ships of the first entry appear and none of the
    // second.
    std::vector<Ref<Ship>>& force = _fights[mission.uid].force;
    for (const ForceEntry& entry : mission.force)
        for (int i = 0; i < entry.count && std::ssize(force) < mission.left; ++i) {
            Ship& pirate = warp_in(game, SiteData::pick_ship(mission.faction, entry.tier, dice()), beacon, 450, 1300);
            // The uid is captured instead of the mission, because active is a vector and its
            // elements move when missions are added or removed.
            pirate.died.connect(this, [this, uid = mission.uid](Ship&, Ship*) { _on_force_lost(uid); });
            force.emplace_back(pirate);
        }
    game.msg(strf("Mission site: %s warped in!", counted(std::ssize(force), "hostile")), MsgColor::ERROR);
}

void Missions::_on_force_lost(int uid) {
    Mission* mission = _find(uid);
    // The count goes down only for a mission that is still open. With left at 2, the first loss
    // makes it 1 and returns, the second makes it 0 and goes on to the win.
    if (!mission || mission->done || --mission->left > 0) return;
    _fight_won(*mission);
    game.msg(strf("Objective complete: %s. Return to %s for your reward.", mission->title, mission->station),
             MsgColor::DESTINATION);
    changed();
}

void Missions::_fight_won(Mission& mission) {
    mission.left = 0;
    mission.done = true;
    const auto fight = _fights.find(mission.uid);
    if (fight == _fights.end()) return;
    // The list is emptied before the first removal, so the fight holds none of these ships while
    // they go. In a normal win none is left; dev_finish() can get here with the whole force alive.
    for (const Ref<Ship>& ship : std::exchange(fight->second.force, {}))
        if (ok(ship)) ship->remove_quietly();
    if (ok(fight->second.beacon)) fight->second.beacon->display_name = strf("Mission: %s (cleared)", mission.title);
}

void Missions::_clear_fight(int uid) {
    const auto found = _fights.find(uid);
    if (found == _fights.end()) return;
    // The entry is taken out of the map before beacon and ships are removed, so a lookup by uid
    // during the removal finds no fight.
    const Fight over = std::move(found->second);
    _fights.erase(found);
    if (ok(over.beacon)) over.beacon->vanish();
    for (const Ref<Ship>& ship : over.force)
        if (ok(ship)) ship->remove_quietly();
}

} // namespace kt
