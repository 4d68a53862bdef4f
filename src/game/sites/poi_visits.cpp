/*
 * Pays out a visit to a landmark. Poi::visit is the way in: it rewards a first discovery, then
 * sends monuments and ore pockets away, then checks the cooldown, and only after that marks the
 * spot as used, hands out the loot of its kind and saves. Derelicts, graveyards and ruins leave
 * containers in space, filled by _roll_loot and placed by _leave; a relay pays credits at once.
 * Lower security raises rewards through danger(), and `found` and `used` are the state that stops
 * a spot from paying twice too soon.
 */
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/sites/places.h"
#include "game/sites/poi.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/mesh_gen.h"

// What the player gets at a landmark.
namespace kt {

static constexpr Color SALVAGE{0.9, 0.8, 0.5};

// A relay plays one of these when its logs are read.
static const std::vector<std::string_view> LORE = {
    "\"If you hear this, don't answer the knocking. We did. There is nobody out there, and it is very patient.\"",
    "\"Manifest, corrected: 40 t of seed grain, 12 t of medicine, 1 piano. The piano stays. Throw out the ore.\"",
    "\"Day 212. Taught the cat to sleep through the alarm. Day 213. Repaired the alarm. The cat is furious.\"",
    "\"Convoy Seven to Convoy Six: we still see your lights ahead. Convoy Six, you left a year ago. Whose lights?\"",
    "\"Claim 1184, sealed by order. The survey found exactly what it was sent for. Do not send another one.\"",
    "\"This relay was built to last five years. It thanks the company for its trust and wishes it had lived to see.\"",
};

// How much lawless space pays on top: 0 at security 1, `most` at 0.
static double danger(const SpaceGame& game, double most) {
    // Below zero it goes on rising, up to twice `most` at security -1, where the clamp ends it.
    return (1 - std::clamp(game.star_system.security(), -1.0, 1.0)) * most;
}

// To the nearest hundred: 1675 becomes 1700.
static long long to_hundreds(double credits) { return 100 * to_int64(std::round(credits / 100)); }

void Poi::visit(Landmark& landmark) {
    const PoiKind& kind = *landmark.spot.kind;
    const std::string &key = landmark.spot.key, &name = landmark.display_name;
    // Comes before the early returns below, so that monuments and ore pockets pay for their
    // discovery, too.
    if (!found.contains(key)) _discover(landmark, kind);
    if (kind.id == "monument") return game.msg(strf("%s: %s", name, kind.desc), kind.color);
    if (kind.id == "ore_pocket") return;
    // Rounded up, so 90 seconds read as 2 min and the last seconds as 1, not 0.
    if (const double left = cooldown_left(key); left > 0)
        return game.msg(strf("%s has been picked clean. Check back in %d min.", name, std::ceil(left / 60)),
                        MsgColor::WARNING);

    // Lives until the end of the function and so spans both the looting and the save.
    const SpaceGame::ActionClaim claim(game);
    // Set before the loot is handed out; the save at the end then holds the reward together with
    // the time that blocks the next one.
    used[key] = to_int64(Clock::unix_time());
    if (kind.id == "derelict") _loot_derelict(landmark);
    if (kind.id == "graveyard") _loot_graveyard(landmark);
    if (kind.id == "relay") _loot_relay(landmark);
    if (kind.id == "ruins") _loot_ruins(landmark);
    game.save();
}

void Poi::_discover(Landmark& landmark, const PoiKind& kind) {
    found.insert(landmark.spot.key);
    // 1000 at security 1, 2500 at 0 and 4000 at -1.
    const long long bonus = to_hundreds(1000 * (1 + danger(game, 1.5)));
    game.account.receive(bonus, strf("Discovery: %s", landmark.display_name));
    game.msg(strf("Discovered %s (%s). Exploration bonus +%s", landmark.display_name, kind.label, credits(bonus)),
             {0.6, 1.0, 0.8});
}

void Poi::_loot_derelict(SpaceObject& derelict) {
    _leave(derelict, derelict.display_name + " Salvage", 120, _roll_loot(6, 14, {0.5, 0.25, 0}));
    game.msg(strf("Salvage pulled from %s into a container.", derelict.display_name), SALVAGE);
}

void Poi::_loot_graveyard(SpaceObject& graveyard) {
    const int wrecks = dice().whole(3, 5);
    // Each wreck has a roll of its own, so a graveyard yields three to five small containers
    // spread wider than the single one of a derelict.
    for (int i = 1; i <= wrecks; ++i) _leave(graveyard, strf("Old Wreck %d", i), 300, _roll_loot(2, 6, {0.25, 0.1, 0}));
    game.msg("The graveyard's wrecks can be looted.", SALVAGE);
}

void Poi::_loot_relay(SpaceObject& relay) {
    // The factor is 1 at security 1, 3 at 0 and 5 at -1, so a relay at 0 pays 9000 to 24000.
    const long long pay = to_hundreds(dice().range(3000, 8000) * (1 + danger(game, 2)));
    game.account.receive(pay, strf("Relay data: %s", relay.display_name));
    game.msg(strf("Relay log: %s", dice().pick(LORE)), KINDS["relay"].color);
    game.msg(strf("Data sold to brokers: +%s", credits(pay)), MsgColor::TRADE);
    // The hold is tried only when the 15% come up, and the message and goods_changed follow only
    // if add reports success.
    if (!dice().chance(0.15) || !game.stores.add(Store::HOLD, "encrypted_databank", 1)) return;
    game.msg("Recovered an Encrypted Databank.", MsgColor::TRADE);
    game.goods_changed();
}

void Poi::_loot_ruins(SpaceObject& ruins) {
    if (game.star_system.security() < 0.5) _wake_guardians(ruins);
    _leave(ruins, ruins.display_name + " Relic Cache", 120, _roll_loot(2, 6, {0.2, 0.5, 0.35}));
    game.msg("A relic cache lies among the monoliths.", KINDS["ruins"].color);
}

void Poi::_wake_guardians(SpaceObject& ruins) {
    const std::string_view faction = GameData::system_faction(game.pilot.system);
    const auto small = GameData::faction_hulls(faction, "frigate");
    auto large = GameData::faction_hulls(faction, "destroyer");
    for (const std::string_view hull : GameData::faction_hulls(faction, "cruiser")) large.push_back(hull);
    // The fraction is cut off: 2 ships at security 0.4, 4 at 0, 8 at -1. The caller's check for
    // less than 0.5 keeps the added part from being negative.
    const int count = 2 + static_cast<int>((0.5 - game.star_system.security()) * 4);
    // The first ship is a destroyer or cruiser if the faction has any, the others are frigates. A
    // ship whose list is empty is left out.
    for (int i = 0; i < count; ++i)
        if (const auto& hulls = i == 0 && !large.empty() ? large : small; !hulls.empty())
            warp_in(game, dice().pick(hulls), ruins, 400, 1100);
    game.msg("Relic guardians warp in to defend the ruins!", MsgColor::ERROR);
}

ItemCounts Poi::_roll_loot(int least_alloy, int most_alloy, const Chances& chances) const {
    static const std::vector<std::string_view> USUAL{"pulse_laser_1", "rail_1", "miner_1"};
    // Scales the alloy and the chances alike: 1 at security 1, 1.5 at 0, 2 at -1. A derelict's
    // module chance of 0.5 is thus certain at -1, while a chance of 0 stays 0 everywhere.
    const double more = 1 + danger(game, 0.5);
    ItemCounts loot{{"salvaged_alloy", to_int64(dice().whole(least_alloy, most_alloy) * more)}};
    const auto& drops = GameData::REGIONS[GameData::system_region(game.pilot.system)].drops;
    if (dice().chance(chances.module * more)) loot[dice().pick(drops.empty() ? USUAL : drops)] = 1;
    if (dice().chance(chances.databank * more)) loot["encrypted_databank"] = 1;
    if (dice().chance(chances.relic * more)) loot["navigation_relic"] = 1;
    return loot;
}

// A container beside the landmark, up to `spread` from its surface.
void Poi::_leave(SpaceObject& landmark, std::string_view name, double spread, ItemCounts loot) {
    const Vec3 side = dice().flat_direction(0.2);
    // `spread` has to be at least 40, the nearest distance drawn below.
    auto model = MeshGen::wreck_model();
    model->set_scale(1.6);
    leave_loot(game, name, landmark.position() + side * (landmark.radius + dice().range(40, spread)), 10,
               std::move(loot), std::move(model));
}

} // namespace kt
