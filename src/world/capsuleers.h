#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/manager.h"
#include "world/capsuleer_pilot.h"

namespace kt {

class SpaceObject;

// The NPC pilots who live, travel, mine, trade and hunt in the galaxy. Their life goes on wherever the player is; who is
// in the player's system may fly a real ship there. Sources: capsuleers (the roster), capsuleer_life, capsuleer_ships.
class Capsuleers : public Manager {
public:
    explicit Capsuleers(SpaceGame& game);

    // ---- the roster
    static constexpr int COUNT = 360;
    static const std::array<std::string_view, 48> FIRST; // names that go with any of the next
    static const std::array<std::string_view, 40> LAST;
    static const Table<PilotCorp> CORPS;
    using Pilot = std::unique_ptr<CapsuleerPilot>;
    std::vector<Pilot> pilots; // by id, from 1
    bool initialized = false;
    void generate();
    CapsuleerPilot* find_pilot(int id) const; // null when there is none
    CapsuleerPilot* pilot_of(const SpaceObject& object) const; // null when no NPC pilot flies it
    std::vector<CapsuleerPilot*> in_system(std::string_view system) const; // those alive
    std::map<std::string, int, std::less<>> counts_by_system() const;
    // Who signs an order on a market: "[KIT] Mira Oseko". "" without pilots.
    std::string trader_name(Random& random) const;

    // ---- their life (capsuleer_life.cpp)
    void _tick_abstract(CapsuleerPilot& pilot, double seconds, bool allow_spawn);
    void _market_relax(double seconds); // ore prices go back to normal
    // What happens to a pilot, seen or not.
    void arrive(CapsuleerPilot& pilot);
    void head_to_station(CapsuleerPilot& pilot);
    void dock(CapsuleerPilot& pilot);
    void lose_ship(CapsuleerPilot& pilot, CapsuleerPilot* killer);

    // ---- their ships in the player's system
    void refresh_local() {}
    // Null when none is less than `range` away.
    Ship* nearest_live(const Vec3&, double, const Ship*) const { return nullptr; }
    void on_mined(Ship&, std::string_view, long long) {}
    bool is_hostile(const Ship&) const { return false; }
    void context_items(SpaceObject& /* object */) {} // adds entries to the open menu
    void on_pirate_killed(Ship&, Ship&) {} // the killer's pilot earns the bounty

    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    std::string _new_name(Random& random) const;
    Pilot _pilot_from_save(const Json& saved) const;
    void _plan_trip(CapsuleerPilot& pilot);
    void _work(CapsuleerPilot& pilot, double seconds);
    using Test = std::function<bool(const SystemDef&)>;
    static const SystemDef& _pick_system(const SystemDef& from, int jumps, const Test& test);

    double _slice = 0; // seconds that wait to be lived
    size_t _next_slice = 0; // whose turn it is: one pilot in ten
    double _since_relaxed = 0; // seconds
};

} // namespace kt
