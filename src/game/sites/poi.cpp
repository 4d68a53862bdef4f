/*
 * Works out a system's landmarks from its name, builds them when the player enters, and notices
 * when the player comes near one. `layout` needs no running game and gives the same spots each
 * time; `on_enter_system` turns them into objects in `here`. `update` then looks at these twice a
 * second and calls `visit` once for each approach, with `_near` remembering which approaches are
 * under way. Only `used` and `found` go into the save.
 */
#include "game/sites/poi.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "sim/asteroid.h"
#include "sim/ship.h"

namespace kt {

static constexpr double LOOK_GAP = 0.5; // seconds

Poi::Poi(SpaceGame& game) : Manager(game) { set_updating(); }

// ---- what stands where

// Every number drawn here is part of the galaxy: another order would move all landmarks.
std::vector<PoiSpot> Poi::layout(std::string_view system) {
    Random random(text_hash(std::string(system) + "|poi"));
    const double security = GameData::SYSTEMS[system].sec;
    // From 2 to 5: security 0.8 gives 2 or 3, 0.3 gives 3 or 4, and 0 or less gives 4 or 5.
    const int count = 2 + random.whole(0, 1) + (security < 0.5) + (security <= 0);
    const std::string_view stem = system.substr(0, system.find(' '));
    std::vector<const PoiKind*> kinds;
    for (const PoiKind& kind : KINDS)
        if (kind.id != "ruins" || security < 0.7) kinds.push_back(&kind);

    std::vector<PoiSpot> spots;
    for (int i = 0; i < count; ++i) {
        const auto drawn = kinds.begin() + random.whole(0, static_cast<int>(kinds.size()) - 1);
        const PoiKind& kind = **drawn;
        // Each kind stands at most once in a system, so there must be at least as many kinds as
        // landmarks. `kind` refers to the entry in `KINDS` and outlasts this.
        kinds.erase(drawn);
        const std::string name = strf(random.pick(kind.names), stem);
        const double angle = random.range(0, TAU), away = random.range(50000, 200000);
        const double height = random.range(-5000, 5000);
        spots.push_back({strf("%s|%d", system, i),
                         &kind,
                         name,
                         {std::cos(angle) * away, height, std::sin(angle) * away},
                         random.bits()});
    }
    return spots;
}

void Poi::on_enter_system(const std::string& system) {
    here.clear();
    _near.clear();
    for (const PoiSpot& spot : layout(system)) {
        auto& landmark = game.star_system.world.add<Landmark>(spot);
        // The spot may lie in a planet, so the final position can differ from the one in the
        // layout. Rocks go by the final one, and are added after it is set.
        landmark.set_position(game.star_system.clear_of_planets(spot.pos));
        // Model and rocks draw from one sequence in this order; another draw in the model would
        // change the rocks.
        Random random(spot.seed);
        landmark.add_node(model(spot.kind->id, random));
        if (spot.kind->id == "ore_pocket") _add_rocks(landmark, random);
        here.emplace_back(landmark);
    }
}

// Mostly the ore that is one step dearer than the best of the system's belts.
void Poi::_add_rocks(Landmark& pocket, Random& random) {
    std::vector<const OreDef*> ores;
    for (const OreDef& ore : GameData::ORES) ores.push_back(&ore);
    std::ranges::stable_sort(ores, {}, &OreDef::price);
    // The pilot's system must already be the one being entered, as the belts are looked up by it.
    const auto& belt = GameData::SYSTEMS[game.pilot.system].ores;
    // Ends as the dearest ore in the belts. If these have the first two of the ores sorted by
    // price, `best` is 1 and the pocket is rich in the third. Where the belts already have the
    // dearest, `rich` is that same one.
    size_t best = 0;
    for (size_t i = 0; i < ores.size(); ++i)
        if (belt.has(ores[i]->id)) best = i;
    const std::string_view rich = ores[std::min(best + 1, ores.size() - 1)]->id;
    for (int rocks = random.whole(8, 13); rocks > 0; --rocks) {
        // Two of three draws give the rich ore, on average.
        const std::string_view ore = random.whole(0, 2) < 2 ? rich : ores[best]->id;
        const double size = random.range(18, 50);
        const uint32_t seed = random.bits();
        const double richness = random.range(6, 10);
        const double angle = random.range(0, TAU), away = random.range(120, 900), height = random.range(-150, 150);
        auto& rock = game.star_system.world.add<Asteroid>();
        // The stock grows with the square of the size: size 20 with richness 8 holds 3200 units.
        rock.setup(ore, size, seed, to_int64(size * size * richness));
        rock.set_position(pocket.position() + Vec3(std::cos(angle) * away, height, std::sin(angle) * away));
    }
    pocket.main_ore = rich;
}

// ---- the player comes by

void Poi::update(double delta) {
    _tick -= delta;
    if (_tick > 0) return;
    _tick = LOOK_GAP;
    if (game.busy() || game.is_docked() || !ok(game.player)) return;
    const Ship& player = *game.player;
    // Goes through a copy, so the loop stays valid even if a visit changes `here`.
    for (const Ref<Landmark>& landmark : std::vector(here)) {
        if (!ok(landmark)) continue;
        const std::string& key = landmark->spot.key;
        const double away = player.surface_distance_to(*landmark);
        // A visit counts once until the player has been more than three times the trigger distance
        // away. With a trigger of 1000, going out to 2000 and back brings no second visit, but
        // going out to 3100 does. Passing by in warp starts none.
        if (!player.is_warping() && away <= TRIGGER) {
            if (_near.insert(key).second) visit(*landmark);
        } else if (away > 3 * TRIGGER) {
            _near.erase(key);
        }
    }
}

// A clock that was set back must not lock a landmark for longer than usual.
double Poi::cooldown_left(std::string_view spot) const {
    const auto looted = used.find(spot);
    if (looted == used.end()) return 0;
    // With a cooldown of 3600 seconds, a landmark looted 600 seconds ago has 3000 left.
    return std::clamp(COOLDOWN - (Clock::unix_time() - static_cast<double>(looted->second)), 0.0, COOLDOWN);
}

// ---- the save file

Json Poi::to_save() const { return {{"used", used}, {"found", found}}; }

void Poi::from_save(const Json& saved) {
    used.clear();
    found.clear();
    const long long now = to_int64(Clock::unix_time()); // what is later comes from a clock that was set back
    for (const auto& [key, when] : json_object(saved, "used").items()) used[key] = std::min(as_int64(when), now);
    for (const Json& key : json_list(saved, "found")) found.insert(as_text(key));
}

} // namespace kt
