#include "game/pirates.h"

#include "game/death.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/star_system.h"
#include "sim/nearest.h"
#include "sim/ship.h"

namespace kt {

static constexpr double REFILL_EVERY = 45; // seconds in space
static constexpr double TOO_CLOSE = 5000; // nearer to the player than this no pirate appears

Pirates::Pirates(SpaceGame& game) : _game(game) {}

Ship& Pirates::add(HullRef hull) {
    auto& pirate = _game.star_system.world.add<Ship>();
    pirate.setup(hull, ShipFaction::PIRATE, Fit(hull->fit.begin(), hull->fit.end()));
    pirate.died.connect(&_game, [&game = _game](Ship& ship, Ship* killer) { on_ship_died(game, ship, killer); });
    return pirate;
}

Ship* Pirates::nearest(const SpaceObject& from, double range) const {
    SpaceObject* found = kt::nearest(from, range, _game.star_system.objects(), [](const SpaceObject* object) {
        const Ship* ship = object->as_ship();
        return ok(ship) && !ship->dead && ship->faction == ShipFaction::PIRATE;
    });
    return found ? found->as_ship() : nullptr;
}

// ---- the asteroid belts

int Pirates::guards_at(double security) { return std::max(0, to_int(round_half_away((0.85 - security) * 3.5))); }

std::string Pirates::pick_hull() const {
    const std::string_view faction = GameData::system_faction(_game.pilot.system);
    const FactionDef& rules = GameData::FACTIONS[faction];
    const auto small = GameData::faction_hulls(faction, "frigate");
    auto medium = GameData::faction_hulls(faction, "destroyer");
    for (const std::string_view hull : GameData::faction_hulls(faction, "cruiser")) medium.push_back(hull);
    const auto bosses = GameData::faction_hulls(faction, "boss");

    const double security = _game.star_system.security(), luck = dice().real();
    const bool boss = !bosses.empty() && security <= rules.boss_sec && luck < rules.boss_chance;
    const bool large = !medium.empty() && luck < std::clamp(0.65 - security, 0.0, 0.6);
    const auto& pool = boss ? bosses : large ? medium : small;
    return pool.empty() ? "cutter" : std::string(dice().pick(pool));
}

Ship& Pirates::add_guard(SpaceObject& belt) {
    const HullRef hull = pick_hull();
    const Vec3 side = dice().flat_direction(0.2);
    const double away = dice().range(300, 900);

    Ship& pirate = add(hull);
    pirate.ai_anchor = belt;
    pirate.set_position(belt.position() + side * away);
    return pirate;
}

void Pirates::update(double delta) {
    refill_in -= delta;
    if (refill_in > 0) return;
    refill_in = REFILL_EVERY;
    _refill_belts();
}

void Pirates::_refill_belts() {
    const int wanted = guards_at(_game.star_system.security());
    if (wanted == 0) return;
    const Ship* player = _game.player;
    for (const Ref<SpaceObject>& belt : _game.star_system.belts) {
        if (!ok(belt) || (ok(player) && distance(belt->position(), player->position()) < TOO_CLOSE)) continue;
        const auto guards = std::ranges::count_if(_game.star_system.objects(), [&](SpaceObject* object) {
            const Ship* ship = object->as_ship();
            return ship && ship->faction == ShipFaction::PIRATE && ship->ai_anchor == belt;
        });
        if (guards < wanted) add_guard(*belt);
    }
}

} // namespace kt
