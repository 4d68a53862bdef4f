#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "data/table.h"
#include "game/core/manager.h"
#include "game/sites/landmark.h"

namespace kt {

class Random;

// Points of interest: hulks, relays, ruins and ore pockets to find in every system. Whoever flies close to one for the
// first time is paid for the discovery; most of them then hold something, and again some hours after they were emptied.
// Sources: poi, poi_kinds, poi_models, poi_visits.
class Poi : public Manager {
public:
    explicit Poi(SpaceGame& game);

    static constexpr double TRIGGER = 400; // from surface to surface; who is nearer visits a landmark
    static constexpr double COOLDOWN = 3 * 3600; // seconds until one that was looted has something again
    static const Table<PoiKind> KINDS;

    static std::vector<PoiSpot> layout(std::string_view system);
    static std::unique_ptr<Node3D> model(std::string_view kind, Random& random);

    std::vector<Ref<Landmark>> here; // the landmarks of this system
    std::map<std::string, long long, std::less<>> used; // by spot: when it was looted, in Unix seconds
    std::set<std::string, std::less<>> found; // spots of all systems

    void visit(Landmark& landmark);
    double cooldown_left(std::string_view spot) const; // seconds; 0 where there is something to have

    void on_enter_system(const std::string& system) override;
    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    void _add_rocks(Landmark& pocket, Random& random);

    // poi_visits.cpp
    void _discover(Landmark& landmark, const PoiKind& kind);
    void _loot_derelict(SpaceObject& derelict);
    void _loot_graveyard(SpaceObject& graveyard);
    void _loot_relay(SpaceObject& relay);
    void _loot_ruins(SpaceObject& ruins);
    void _wake_guardians(SpaceObject& ruins);
    struct Chances {
        double module, databank, relic; // from 0 to 1, in a system of security 1
    };
    ItemCounts _roll_loot(int least_alloy, int most_alloy, const Chances& chances) const;
    void _leave(SpaceObject& landmark, std::string_view name, double spread, ItemCounts loot);

    std::set<std::string, std::less<>> _near; // spots that the player has to leave before they count again
    double _tick = 0; // seconds until the next look around
};

} // namespace kt
