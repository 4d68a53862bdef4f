/*
 * Drives a raid from frame to frame: a countdown runs out, a fight is made and ticked until it
 * reports done, and then either the next countdown starts or the raid is won. `active` says
 * whether a raid runs at all, and `state` picks the branch in `update`. Winning pays out, drops
 * the cache and opens the portal, but the raid stays active until the group leaves or `_fail` ends
 * it.
 */
#include "game/raids/raids.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/raids/raid_data.h"
#include "game/raids/wingman.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "sim/mesh_gen.h"
#include "sim/wreck.h"

// The run: countdowns, one fight after the other, and what a beaten raid pays.
namespace kt {

static constexpr double REFRESH_GAP = 0.15; // seconds between two looks at the group
static constexpr double SHOWS_CLEARED = 8; // seconds

Raids::Raids(SpaceGame& game) : Manager(game) { set_updating(); }
Raids::~Raids() = default;

void Raids::ready() {
    game.fleet->switched.connect(this, [this](int from, int to) { _on_switched(from, to); });
}

// ---- every frame

void Raids::update(double delta) {
    if (active.empty()) return;
    const Ship* player = game.player;
    if (!ok(player) || player->dead) return _fail("your ship was destroyed");
    // Checked after the death of the ship, so that a loss while the game is busy still ends the
    // raid; all else waits.
    if (game.busy()) return;
    RaidFights::tick_arena(*this, delta);
    if (game.is_docked() || distance(player->position(), center) > ARENA_LEAVE) return _fail("you left the arena");

    switch (state) {
    case RaidState::INTRO:
    case RaidState::INTERMISSION: _count_down(delta); break;
    case RaidState::FIGHT:
        fight->tick(delta);
        // `_fight_done` destroys the fight, so nothing behind it may use `fight`.
        if (fight->done) _fight_done();
        break;
    case RaidState::WON:
        if (ok(exit_portal) && distance(player->position(), exit_portal->position()) < exit_portal->radius + 300) {
            leave(strf("You leave %s through the exit conduit.", raid().name));
            return;
        }
        break;
    case RaidState::NONE: break;
    }
    _calls.update(delta);

    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = REFRESH_GAP;
    changed();
}

const RaidDef& Raids::raid() const { return RaidData::RAIDS[active]; }

std::string_view Raids::next_fight() const {
    const auto& fights = raid().fights;
    // `fight_i` starts at -1, so the first call gives fight 0. With three fights, 2 is the last
    // place and the answer is "".
    return fight_i + 1 < fights.size() ? fights[fight_i + 1] : "";
}

// Rounded up: 6.2 seconds left read as 7, and it doesn't show 0 while `wait` is above 0.
std::string Raids::countdown() const { return strf("%s in %ds", RaidData::fight_name(next_fight()), std::ceil(wait)); }

void Raids::_count_down(double delta) {
    wait -= delta;
    if (wait > 0)
        show_banner(countdown(), RaidData::FIGHTS[next_fight()].tip);
    else
        _next_fight();
}

void Raids::_next_fight() {
    const std::string_view id = next_fight();
    if (id.empty()) return;
    // Raised only after the id is read, since `next_fight` looks one place beyond `fight_i`.
    ++fight_i;
    hide_banner();
    fight = RaidFights::make(id);
    state = RaidState::FIGHT;
    game.msg(strf("%s engages! %s", RaidData::fight_name(id), RaidData::FIGHTS[id].tip), {1.0, 0.45, 0.35});
    fight->start(*this);
}

static void patch_up(Ship& ship) {
    ship.make_whole();
    ship.corrosion.clear();
    ship.ewar.clear();
}

void Raids::_fight_done() {
    // A copy, because the fight is gone by the time the messages name it.
    const std::string beaten = fight->title();
    fight->cleanup();
    fight.reset();
    for (Ship* ship : members()) patch_up(*ship);
    const std::string_view next = next_fight();
    if (next.empty()) return _win(beaten);
    state = RaidState::INTERMISSION;
    wait = INTERMISSION;
    game.msg(strf("%s defeated! Your group is patched up. Next: %s.", beaten, RaidData::fight_name(next)),
             {1.0, 0.85, 0.4});
}

// ---- what it pays

std::string Raids::fmt_time(double seconds) {
    const long long whole = to_int64(seconds);
    // 247 seconds give 4 whole minutes and a rest of 7: "4:07".
    return strf("%d:%02d", whole / 60, whole % 60);
}

static ItemCounts roll_loot(const RaidDef& raid) {
    std::vector<std::string> factions;
    if (!raid.faction.empty()) factions.emplace_back(raid.faction);
    ItemCounts loot;
    const auto roll = [&](Rarity rarity, int count) {
        const auto pool = GameData::rare_modules(rarity, factions);
        // The same module can come up twice and is then counted up. An empty pool gives nothing.
        for (int i = 0; i < count && !pool.empty(); ++i) ++loot[dice().pick(pool)];
    };
    roll(Rarity::FACTION, raid.faction_rares);
    roll(Rarity::OFFICER, raid.officer_rares);
    for (const std::string_view trophy : raid.loot) ++loot[trophy];
    // A raid of level 5 gives 20 + 4 * 5 = 40.
    loot["salvaged_alloy"] = 20 + 4 * raid.level;
    return loot;
}

void Raids::_win(const std::string& beaten) {
    const SpaceGame::ActionClaim claim(game);
    const RaidDef& raid = this->raid();
    state = RaidState::WON;
    // Counted from `_begin`, so the countdowns are part of the time.
    const double time = Clock::ticks_msec() / 1000.0 - _began;
    const bool first = ++cleared[active] == 1;
    // A first clear enters its own time; later ones find the old record, and the smaller stays:
    // 300, then 280, leaves 280.
    double& record = best.try_emplace(active, time).first->second;
    record = std::min(record, time);
    game.account.receive(raid.reward, strf("Raid cleared: %s", raid.name));
    game.licenses.earn(raid.reward / 10, "from raids");

    // The cache lies 400 units from the entry towards the centre and the portal 600 the other way,
    // so 1000 units separate them.
    const Vec3 entry = entry_pos(), inward = normalized(center - entry);
    auto wreck = MeshGen::wreck_model();
    wreck->set_scale(2.6);
    game.ship_orders.select(&leave_loot(game, strf("%s Raid Cache", raid.name), entry + inward * 400.0, 14,
                                        roll_loot(raid), std::move(wreck)));
    exit_portal = RaidFights::make_portal(*this, entry - inward * 600.0);
    // The wingmen return to the entry. Whoever still follows one of them would end in the conduit, without the loot.
    if (Ship& player = *game.player; player.nav != Nav::FREE && is_member(player.nav_target.get())) player.stop();

    game.msg(
        strf("%s defeated! %s CLEARED in %s. +%s", beaten, to_upper(raid.name), fmt_time(time), credits(raid.reward)),
        {1.0, 0.85, 0.3});
    game.msg("Loot the raid cache, then fly into the exit conduit (or press Leave raid in the RAIDS window {@raids}).",
             C_RAID);
    show_banner("RAID CLEARED", strf("%s · %s", raid.name, fmt_time(time)), {1.0, 0.85, 0.3}, SHOWS_CLEARED);
    // The count was raised above, so this clear is already part of what `open_refusal` looks at.
    if (first && active != "hollow_sun" && !open_refusal("hollow_sun"))
        game.msg("All three raids cleared: the Siege of the Sunforge is open.", {1.0, 0.6, 0.2});
    game.save();
}

} // namespace kt
