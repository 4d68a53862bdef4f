#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/signal.h"
#include "game/core/manager.h"
#include "game/people/capsuleer_pilot.h"
#include "game/pilot.h"
#include "sim/space_object.h"

namespace kt {

// The NPC pilots who live, travel, mine, trade and hunt in the galaxy. Their life goes on wherever the player is; who is
// in the player's system may fly a real ship there. Sources: capsuleers (the roster), capsuleer_life, capsuleer_fleet,
// pilot_corps.
class Capsuleers : public Manager {
public:
    explicit Capsuleers(SpaceGame& game);

    // ---- the roster
    static constexpr int COUNT = 360;
    static const Table<PilotCorp> CORPS;
    std::vector<std::unique_ptr<CapsuleerPilot>> pilots; // by id, from 1
    bool initialized = false;
    void generate(); // into a galaxy where nobody lives
    void clear(); // nobody lives in the galaxy any more, or has ever traded there
    CapsuleerPilot* find_pilot(int id) const; // null when there is none
    CapsuleerPilot* pilot_of(const SpaceObject& object) const; // null when no NPC pilot flies it
    std::vector<CapsuleerPilot*> in_system(std::string_view system) const; // those alive
    std::map<std::string, int, std::less<>> counts_by_system() const;
    // Who signs an order on a market: "[KIT] Mira Oseko". "" without pilots.
    std::string trader_name(Random& random) const;

    // ---- their life (capsuleer_life.cpp)
    void pass_time(CapsuleerPilot& pilot, double seconds, bool allow_spawn);
    // What happens to a pilot, seen or not.
    void jump(CapsuleerPilot& pilot); // to the next system of its route
    void arrive(CapsuleerPilot& pilot);
    void head_to_station(CapsuleerPilot& pilot);
    void dock(CapsuleerPilot& pilot);
    void lose_ship(CapsuleerPilot& pilot, CapsuleerPilot* killer);

    // ---- their ships in the player's system (capsuleer_fleet.cpp)
    enum class Entry { UNDOCK, GATE, WORK, TRANSIT }; // where a ship appears
    void spawn(CapsuleerPilot& pilot, Entry how, const SystemDef* from = nullptr); // unless there are too many
    void despawn(CapsuleerPilot& pilot); // the ship goes, the pilot lives on
    std::vector<Ship*> live_ships() const;
    Ship* nearest_live(const Ship& from, double range) const; // null when none is less than `range` away
    bool is_hostile(const Ship& ship) const; // an NPC pilot's, to the player
    SpaceObject* random_object(std::initializer_list<ObjectKind> kinds) const; // null when there is none here
    void on_mined(Ship& ship, std::string_view ore, long long units);
    void on_pirate_killed(Ship& killer, Ship& victim); // the killer's pilot earns the bounty

    Signal<> local_changed; // other pilots are in the player's system, or the player is another one

    void on_enter_system(const std::string& system) override;
    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    std::string _new_name(Random& random) const;
    std::unique_ptr<CapsuleerPilot> _pilot_from_save(const Json& saved) const;
    void _plan_trip(CapsuleerPilot& pilot);
    void _work(CapsuleerPilot& pilot, double seconds);
    using Test = std::function<bool(const SystemDef&)>;
    static const SystemDef& _pick_system(const SystemDef& from, int jumps, const Test& test);

    void _run_brains(double seconds);
    void _on_ship_died(Ship& ship, Ship* killer);

    std::vector<CapsuleerPilot*> _live; // those with a ship in the player's system
    double _since_thought = 0; // seconds
    double _slice = 0; // seconds that wait to be lived
    size_t _next_slice = 0; // whose turn it is: one pilot in ten
    double _since_relaxed = 0; // seconds
};

} // namespace kt
