/*
 * Turns the roster into JSON and back. to_save() first lets _note_live() bring the records up to
 * date. from_save() replaces the whole roster and mends ids and ships that clash; the flown
 * pilot's ship must be known by then, as no other may claim it.
 */
#include <nlohmann/json.hpp>
#include <set>

#include "game/core/saved_records.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "sim/ship.h"

namespace kt {

static constexpr int MOST_IDS = 1'000'000'000;

Json Fleet::to_save() const {
    _note_live();
    Json list = Json::array();
    for (const auto& pilot : others) list.push_back(kt::to_save(*pilot, ship(*pilot)));
    Json saved{{"active_id", game.pilot.id},
               {"next_id", _next_id},
               {"active_mode", text_of(game.pilot.mode)},
               {"active_focus", text_of(game.pilot.focus)},
               {"alts", std::move(list)}};
    if (!game.is_docked() && ok(game.player)) {
        const auto& before = game.pilot.before_raid;
        // During a raid the place from before it is saved, not the one in the arena.
        saved["active_pos"] = place_to_save(before ? before->place : game.player->position());
    }
    return saved;
}

template <class E> static E choice_from_save(const Json& saved, std::string_view key) {
    const E choice = from_text<E>(json_text(saved, key));
    return choice == E::NONE ? E{} : choice;
}

// Nobody has a place yet, the flown pilot neither.
void Fleet::from_save(const Json& saved) {
    others.clear();
    live.clear();
    Pilot& flown = game.pilot;
    flown.id = std::clamp(json_int(saved, "active_id"), 1, MOST_IDS);
    // At least one above the flown id: active_id 7 with next_id 3 gives 8.
    _next_id = std::clamp(json_int(saved, "next_id"), flown.id + 1, MOST_IDS + 1);
    flown.mode = choice_from_save<FleetMode>(saved, "active_mode");
    flown.focus = choice_from_save<FleetFocus>(saved, "active_focus");
    flown.place = place_from_save(json_at(saved, "active_pos"));

    std::set<int> taken{flown.ship};
    for (const Json& entry : json_list(saved, "alts")) {
        if (!entry.is_object() || is_full()) continue;
        Pilot pilot;
        pilot.id = 0;
        read_pilot(pilot, entry);
        // If two entries have id 4 and _next_id is 5, the second becomes 5 and _next_id 6. A later
        // entry with id 5 then clashes and becomes 6.
        if (pilot.id <= 0 || pilot.id > MOST_IDS || pilot.id == flown.id || find(pilot.id)) pilot.id = _next_id;
        _next_id = std::max(_next_id, pilot.id + 1);
        // The first to name a ship keeps it; for the next, 0 makes _ship_for() provide another.
        if (taken.contains(pilot.ship)) pilot.ship = 0;
        OwnedShip& ship = _ship_for(pilot);
        ship.bay = 0;
        read_hold(ship, entry);
        taken.insert(ship.uid);
        others.push_back(std::make_unique<Pilot>(std::move(pilot)));
    }
}

} // namespace kt
