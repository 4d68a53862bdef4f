#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/flight_orders.h"
#include "game/game.h"
#include "game/industry/industry.h"
#include "game/industry/structures.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "sim/ship.h"
#include "sim/space_sky.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

// The game's own clock, the one pending action, and the way to the destination.
namespace kt {

void SpaceGame::update(double delta) {
    star_system.update(delta);
    account.note_adjustment();
    Industry::tick(*this);
    _report_save();

    if (can_command()) flight_orders.update();
    if (!can_command()) return; // it may have docked or jumped
    travel.update();
    Structures::tick(*this, delta);
    pirates.update(delta);
}

void SpaceGame::_station_changed() {
    if (_actions > 0) {
        _refresh_due = true;
        return;
    }
    ships.note_damage();
    events.station_changed();
    save_game();
}

} // namespace kt
