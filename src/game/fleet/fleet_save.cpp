#include <nlohmann/json.hpp>
#include <set>

#include "game/core/saved_records.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "sim/ship.h"

namespace kt {

static constexpr int MOST_IDS = 1'000'000'000;

Json Fleet::to_save() const {
    _note_live();
    Json list = Json::array();
    for (const auto& pilot : alts) list.push_back(kt::to_save(*pilot));
    Json saved{{"active_id", active_id},
               {"next_id", _next_id},
               {"active_mode", text_of(active_mode)},
               {"active_focus", text_of(active_focus)},
               {"alts", std::move(list)}};
    if (!game.docked && ok(game.player)) saved["active_pos"] = place_to_save(game.player->position());
    return saved;
}

template <class E> static E choice_from_save(const Json& saved, std::string_view key) {
    const E choice = from_text<E>(json_text(saved, key));
    return choice == E::NONE ? E{} : choice;
}

// Nobody has a place yet, the flown pilot neither.
void Fleet::from_save(const Json& saved) {
    alts.clear();
    live.clear();
    active_id = std::clamp(json_int(saved, "active_id"), 1, MOST_IDS);
    _next_id = std::clamp(json_int(saved, "next_id"), active_id + 1, MOST_IDS + 1);
    active_mode = choice_from_save<FleetMode>(saved, "active_mode");
    active_focus = choice_from_save<FleetFocus>(saved, "active_focus");
    active_pos = place_from_save(json_at(saved, "active_pos"));

    std::set<int> taken{game.active_ship};
    for (const Json& entry : json_list(saved, "alts")) {
        if (!entry.is_object() || is_full()) continue;
        AltRecord pilot = alt_from_save(entry);
        if (pilot.id <= 0 || pilot.id > MOST_IDS || pilot.id == active_id || find(pilot.id)) pilot.id = _next_id;
        _next_id = std::max(_next_id, pilot.id + 1);
        if (taken.contains(pilot.ship)) pilot.ship = 0;
        OwnedShip& ship = _ship_for(pilot);
        ship.bay = 0;
        taken.insert(ship.uid);
        alts.push_back(std::make_unique<AltRecord>(std::move(pilot)));
    }
}

} // namespace kt
