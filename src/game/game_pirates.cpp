/*
 * Decides how many pirates guard a belt, which hulls they fly and where they appear. The count
 * follows from the security of the current system, the hull from its faction and a roll of the
 * dice. A new pirate is anchored to its belt, and that anchor is how _respawn_pirates later counts
 * the guards still there.
 */
#include "game/game.h"
#include "game/pilot.h"
#include "sim/ship.h"

// The pirates of the asteroid belts.
namespace kt {

static constexpr double TOO_CLOSE = 5000; // nearer to the player than this no pirate appears

// Security 0.2 gives 0.65 * 3.5 = 2.275, so 2 pirates; from 0.85 upward the result is 0.
int SpaceGame::pirates_at(double security) { return std::max(0, to_int(round_half_away((0.85 - security) * 3.5))); }

int SpaceGame::pirates_wanted() const { return pirates_at(sys_sec()); }

std::string SpaceGame::pick_pirate_hull() {
    const std::string_view faction = GameData::system_faction(pilot.system);
    const FactionDef& rules = GameData::FACTIONS[faction];
    const auto small = GameData::faction_hulls(faction, "frigate");
    auto medium = GameData::faction_hulls(faction, "destroyer");
    for (const std::string_view hull : GameData::faction_hulls(faction, "cruiser")) medium.push_back(hull);
    const auto bosses = GameData::faction_hulls(faction, "boss");

    // One roll settles both questions, and the boss is tried first. At security 0.4 a roll under
    // 0.25 means a medium hull, unless it is also under boss_chance and the system is low enough
    // for a boss.
    const double security = sys_sec(), luck = dice().real();
    const bool boss = !bosses.empty() && security <= rules.boss_sec && luck < rules.boss_chance;
    const bool large = !medium.empty() && luck < std::clamp(0.65 - security, 0.0, 0.6);
    const auto& pool = boss ? bosses : large ? medium : small;
    // Only the small pool can be empty here, since the other two are chosen only when they hold
    // something.
    return pool.empty() ? "cutter" : std::string(dice().pick(pool));
}

Ship& SpaceGame::add_pirate(HullRef hull) {
    auto& pirate = world->add<Ship>();
    pirate.setup(hull, ShipFaction::PIRATE, Fit(hull->fit.begin(), hull->fit.end()));
    pirate.died.connect(this, [this](Ship& ship, Ship* killer) { on_ship_died(ship, killer); });
    return pirate;
}

Ship& SpaceGame::spawn_pirate(SpaceObject& belt) {
    const HullRef hull = pick_pirate_hull();
    const Vec3 side = flat_direction(dice(), 0.2);
    const double away = dice().range(300, 900);

    Ship& pirate = add_pirate(hull);
    pirate.ai_anchor = belt;
    pirate.set_position(belt.position() + side * away);
    return pirate;
}

// Adds at most one pirate per belt in each call, so a cleared belt fills up step by step.
void SpaceGame::_respawn_pirates() {
    const int wanted = pirates_wanted();
    if (wanted == 0) return;
    for (const Ref<SpaceObject>& belt : belts) {
        if (!ok(belt) || (ok(player) && distance(belt->position(), player->position()) < TOO_CLOSE)) continue;
        const auto guards = std::ranges::count_if(space_objects(), [&](SpaceObject* object) {
            const Ship* ship = object->as_ship();
            return ship && ship->faction == ShipFaction::PIRATE && ship->ai_anchor == belt;
        });
        if (guards < wanted) spawn_pirate(*belt);
    }
}

} // namespace kt
